/*
 * Checks that two opposite calls in quick succession leave the player and the backend of one mind,
 * even if the first call or its answer gets lost. Each Pair names the path on which something is
 * lost, the two calls and a test of whether the second has prevailed. The one test runs each pair
 * twice, once with the request lost and once with the answer, in a fresh Evening. At the end, what
 * the player was told last must match what the backend holds.
 */
#include <gtest/gtest.h>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "localserver/collection/GenericInventory.h"
#include "localserver/social/Relations.h"
#include "services/core/social/Friends.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/TwoPlayers.h"

using Kind = LocalServer::Relations::Kind;

namespace {

// Mia does one thing, and at once thinks better of it.
struct Evening : TwoPlayers {
    Evening() {
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        // Keeps the last type that Ben was sent and not a list, since the question is which answer
        // stands in the end.
        Backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
            if (ouid == Ben && type == "challenge")
                HeardByBen = JsonValue::Parse(payload)["type"].AsText();
        };
        BecomeFriends();
        Services().Inventory->Refresh();
        Services().GenericInventory->Refresh();
        Run(1);
    }

    // Whether the player reads that it has worked.
    auto Hear() {
        // Answers come in three shapes: a value that may be absent, a structure with a result
        // code, or a plain bool. The branches are chosen when compiling, as the code for one shape
        // wouldn't compile for another. Both calls of a pair write to the same IsTold, so the
        // later answer counts.
        return [this](const auto& answer) {
            if constexpr (requires { answer.has_value(); })
                IsTold = answer.has_value();
            else if constexpr (requires { answer.resultCode; })
                IsTold = answer.resultCode == ResultCode::Ok;
            else
                IsTold = answer;
        };
    }
    void SelectAvatar(size_t index) {
        GenericInventory& goods = *Services().GenericInventory;
        goods.SetSelected("avatar", goods.GetAvailable("avatar").at(index), Hear());
    }
    void SaveDeckAs(const char* name) {
        // Renames the deck with the id 1, the one that Deck() looks up in the backend.
        Services().Inventory->RenameDeck(1, name);
        Services().Inventory->SaveDeck(Services().Inventory->GetActiveDeck(), Hear());
    }
    // Points into the account that the backend holds and is null once the deck is deleted, which
    // the pair of saving and deleting relies on.
    const LocalServer::StoredDeck* Deck() {
        return Lists::Find(*Backend.AccountOf(Mia).decks, 1, &LocalServer::StoredDeck::id);
    }
    bool Has(Kind kind) { return LocalServer::Relations(Backend).Has(kind, Mia, Ben); }

    std::string HeardByBen;
    // Starts as true for the calls that report nothing, such as the answers to a challenge: there
    // the backend must simply have what was asked for last.
    bool IsTold = true;
};

// The calls are plain function pointers, so the lambdas in the table can't capture anything and
// get the evening handed in. Where both calls use the same path, the loss still strikes just the
// first, because it is set up for one time.
struct Pair {
    const char* Lost;
    void (*First)(Evening& mia);
    void (*Second)(Evening& mia);
    // What the second call asked for.
    bool (*IsSo)(Evening& mia);
};

const Pair Pairs[] = {
    {"/GenericInventory/setSelected", [](Evening& mia) { mia.SelectAvatar(1); },
     [](Evening& mia) { mia.SelectAvatar(2); },
     [](Evening& mia) {
         return LocalServer::GenericInventory::SelectedBy(mia.Backend.AccountOf(mia.Mia))["avatar"] ==
                Services().GenericInventory->GetAvailable("avatar").at(2);
     }},
    {"/Inventory/saveDeck_v2", [](Evening& mia) { mia.SaveDeckAs("First"); },
     [](Evening& mia) { mia.SaveDeckAs("Second"); }, [](Evening& mia) { return mia.Deck()->displayName == "Second"; }},
    {"/Inventory/saveDeck_v2", [](Evening& mia) { mia.SaveDeckAs("First"); },
     [](Evening& mia) { Services().Inventory->DeleteDeck(Services().Inventory->GetActiveDeck(), mia.Hear()); },
     [](Evening& mia) { return !mia.Deck(); }},
    {"/Profile/requestOptOut", [](Evening& mia) { Services().Profile->RequestOptOut(mia.Hear()); },
     [](Evening& mia) { Services().Profile->RequestOptIn(mia.Hear()); },
     [](Evening& mia) { return mia.Backend.AccountOf(mia.Mia).username == "Mia"; }},
    {"/Beam/social/v3/friends/block", [](Evening& mia) { Services().Friends->PostBlock({mia.Ben}, mia.Hear()); },
     [](Evening& mia) { Services().Friends->PostUnblock({mia.Ben}, mia.Hear()); },
     [](Evening& mia) { return !mia.Has(Kind::Blocked); }},
    {"/Matching/respondchallenge", [](Evening& mia) { Services().Matching->MatchChallengeRespond(mia.Ben, "accept"); },
     [](Evening& mia) { Services().Matching->MatchChallengeRespond(mia.Ben, "decline"); },
     [](Evening& mia) { return mia.HeardByBen == "decline"; }},
};

}  // namespace

TEST(SwappedCalls, WhatThePlayerWasToldLastIsWhatTheBackendHas) {
    for (const Pair& pair : Pairs) {
        // If the request is lost, the backend knows nothing of the first call. If the answer is
        // lost, it has already acted on it. In both cases the client can't tell, and sending the
        // first call again after the second would undo the second.
        for (bool hasArrived : {false, true}) {
            SCOPED_TRACE(std::string(pair.Lost) + (hasArrived ? ", its answer is lost" : ", it is lost itself"));
            Evening mia;
            if (hasArrived)
                BackendCalls::LoseAnswerOnce(mia.Http.Handlers, pair.Lost);
            else
                mia.AnswerOnce(pair.Lost, {.Status = 0});
            pair.First(mia);
            // Short, so that the second call follows while the first is hardly over. The ten
            // seconds after it leave time for whatever is sent again.
            mia.Run(0.2);
            pair.Second(mia);
            mia.Run(10);
            EXPECT_EQ(mia.IsTold, pair.IsSo(mia));
        }
    }
}
