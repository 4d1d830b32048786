/*
 * Plays whole matches through the backend and checks what they leave in the player's account:
 * pending rewards, statistics, ranks, event runs and history. One helper asks for the match, seats
 * a visitor for each human player, ends the match with a chosen result and waits until the backend
 * has let go of it. After that the tests read the account directly, without claiming the rewards,
 * which therefore pile up from match to match.
 */
#include <utility>

#include <gtest/gtest.h>

#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventRuns.h"
#include "tests/localserver/LocalTown.h"

using enum MatchMode;
using enum MatchType;

namespace {

class MatchRewards : public LocalTown, public testing::Test {
protected:
    MatchRewards() { BackendCalls::MakeTester(Backend, Mia); }

    enum class Winner : uint8_t { Mia, Nobody };
    // The assertions in here leave only this method when they fail. The test goes on, and its own
    // checks then fail as well.
    void Play(MatchType type, MatchMode mode, Winner winner = Winner::Mia) {
        ASSERT_EQ(Ask(Mia, type, mode), ResultCode::Ok);
        if (type == Multi)
            ASSERT_EQ(Ask(Ben, type, mode), ResultCode::Ok);
        // Both requests are in by now, so this update can bring the two players together before
        // their seats are asked for.
        Backend.Update();
        auto seat = [this](const std::string& ouid) {
            return Call(ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"];
        };
        Visitor mia(seat(Mia));
        // Stays empty in a solo match, where the backend provides the opponent.
        std::optional<Visitor> ben;
        if (type == Multi)
            ben.emplace(seat(Ben));
        auto until = [&](auto isSo) {
            // The backend and the visitors share this thread, so each has to be moved on in every
            // round for the condition to come true.
            return Client.RunUntil([&] {
                Backend.Update();
                mia.Play();
                if (ben)
                    ben->Play();
                return isSo();
            });
        };
        ASSERT_TRUE(until([&] { return mia.TurnCount > 0; }));
        // An id of -1 stands for no winner, which makes the match a draw.
        mia.EndMatch(winner == Winner::Mia ? mia.Id() : -1);
        // The seat is null once the backend has closed the match. Reading the account before that
        // could miss the results.
        ASSERT_TRUE(until([&] { return seat(Mia).IsNull(); }));
    }

    const LocalServer::Account& Account() { return Backend.AccountOf(Mia); }
    // Bags of gold are a second part, beside what each victory brings.
    int64_t CountBags() {
        return std::ranges::count_if(Account().rewards, [](const LocalServer::PendingReward& reward) {
            return reward.rewardPasses.size() > 1 && reward.rewardPasses[1].gold > 0;
        });
    }
};

}  // namespace

TEST_F(MatchRewards, EachThirdVictoryAgainstPeopleBringsABagOfGold) {
    // The numbers are totals after each match. Victories 1, 3 and 4 are against people and the
    // fourth completes the three, with practice and versus counted together. The solo victories in
    // between neither count nor start the count anew, and the last one against people is only the
    // first of the next three.
    const struct {
        MatchType Type;
        MatchMode Mode;
        int64_t Bags;
    } victories[] = {{Multi, PracticeBattle, 0}, {Solo, PracticeBattle, 0}, {Multi, VersusBattle, 0},
                     {Multi, PracticeBattle, 1}, {Solo, PracticeBattle, 1}, {Multi, PracticeBattle, 1}};
    for (const auto& [type, mode, bags] : victories) {
        Play(type, mode);
        EXPECT_EQ(CountBags(), bags);
    }
}

TEST_F(MatchRewards, AnAttackIsEnoughToHavePlayed) {
    for (bool hasCreature : {false, true}) {
        ASSERT_EQ(Ask(Mia, Solo, PracticeBattle), ResultCode::Ok);
        Backend.Update();
        auto seat = [this] { return Call(Mia, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]; };
        Visitor mia(seat());
        mia.OnlyAttacks = true;
        auto until = [&](auto isSo) {
            return Client.RunUntil([&] {
                Backend.Update();
                mia.Play();
                return isSo();
            });
        };
        int turn = 0;
        // The exchange stores the current turn and returns the one seen before, so the condition
        // holds once per turn and adds a single creature each time. It runs in both rounds, but
        // only the second one adds creatures.
        ASSERT_TRUE(until([&] {
            // The opponent may kill or bind some before they attack.
            if (std::exchange(turn, mia.TurnCount) != mia.TurnCount && hasCreature)
                mia.Cheat(CcgCheat::ADD_CARD_TO_BOARD, mia.Id(), UniqueResourceId::FromName("vellum_golem").Id);
            return mia.TurnCount > 6;
        }));
        mia.Cheat(CcgCheat::FORCE_LOSE, mia.Id());
        ASSERT_TRUE(until([&] { return seat().IsNull(); }));
        // Both rounds are lost in the same way. The only difference is whether there was a
        // creature to attack with, and that decides if the player counts as having sat out.
        EXPECT_EQ(Account().satOutLast, !hasCreature);
    }
}

TEST_F(MatchRewards, OnTheHighestLevelBringGoldAlone) {
    constexpr int64_t XpOfTheHighestLevel = 22'245;
    Backend.ChangeAccount(Mia).owned.xp = XpOfTheHighestLevel;
    // The victory would bring experience on a lower level. Here the first part of the reward must
    // hold gold instead.
    Play(Solo, PracticeBattle);
    const LocalServer::RewardPart& earned = Account().rewards.at(0).rewardPasses.at(0);
    EXPECT_EQ(earned.xp, 0);
    EXPECT_GT(earned.gold, 0);
}

TEST_F(MatchRewards, OfADeckWithoutAttributesCountAsNeutral) {
    // This is the deck that Play uses, as Ask names the first one by default, so changing the
    // stored deck changes what is played.
    LocalServer::StoredDeck& deck = Backend.ChangeAccount(Mia).decks->at(0);
    deck.cards.clear();
    // Three copies each of 17 cards are just enough.
    for (const Ptr<CardSet>& set : LocalServer::Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // Once 17 cards are in, the remaining ones are passed over. With three of each, the
            // deck has 51 cards.
            if (card->MaxCopies < 3 || !card->AvailableInPacks() ||
                std::ranges::count(card->Subtypes, CardSubtype::Neutral) == 0 || deck.cards.size() == 17)
                continue;
            deck.cards.push_back({.typeHash = card->ResourceId.Id, .numRegular = 3});
            // Listing a card in a deck does not make the player own it, so the copies are added to
            // the possessions too.
            LocalServer::Possessions(Backend, Mia).AddCards(card->ResourceId.Id, 3);
        }
    }
    Play(Solo, PracticeBattle);
    EXPECT_EQ(Account().stats.at("wins_neutral"), 1);
    EXPECT_EQ(Account().matchHistory.at(0).deckColors, "Neutral");
}

TEST_F(MatchRewards, ADrawOnTheLadderCostsNothing) {
    // Won first, so that the standing already holds a match when it is noted for the comparison.
    Play(Multi, VersusBattle);
    auto standing = [this] { return LocalServer::StoredForm::ToJson(Account().ranks); };
    const JsonValue before = standing();
    Play(Multi, VersusBattle, Winner::Nobody);
    EXPECT_EQ(standing(), before);
    // The draw leaves the ranks alone but still counts as a match played.
    EXPECT_EQ(Account().stats.at("matches"), 2);
}

TEST_F(MatchRewards, ADrawInAnEventCostsNothing) {
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"];
    // The run has to be bought and its deck chosen before the match, since Ask sends no deck of
    // its own for an event battle.
    Call(Mia, EndpointType::Events, "purchaseEvent",
         JsonValue().Set("eventId", event["eventId"]).Set("purchaseType", "gold"));
    Call(Mia, EndpointType::Events, "selectExplicitDeck",
         JsonValue().Set("eventId", event["eventId"]).Set("deckTypeHash", event["explicitDecks"][size_t{0}]));
    Play(Solo, EventBattle, Winner::Nobody);
    EXPECT_EQ(Account().event.runs.at(0).losses, 0);
    EXPECT_EQ(Account().stats.at("matches"), 1);
}
