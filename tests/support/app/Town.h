/*
 * Adds to the whole client a set of helpers for tests with friends, chat and challenges.
 * Friendships and presences are written straight into the backend's data, while chat lines and
 * challenges go through its calls as if from the other player's device. The ids that `AddFriend`
 * answers are what the other helpers take. What the client makes of it is then read and pressed on
 * the screen, with waiting built in.
 */
#pragma once

#include <string>

#include "base/Format.h"
#include "base/Json.h"
#include "localserver/social/Relations.h"
#include "services/core/social/Friends.h"
#include "tests/support/app/TestGame.h"
#include "ui/localisation/LocalizationManager.h"

// The whole client, and other players who are played by calls to the backend.
struct Town : TestGame {
    using Status = Presence::UserPresence;
    using Kind = LocalServer::Relations::Kind;
    using TestGame::TestGame;

    // Skips the request and its acceptance: the two are friends at once.
    std::string AddFriend(const std::string& name, Status status = Status::online) {
        const std::string ouid = AddPlayer(name);
        LocalServer::Relations(Backend).Add(Kind::Friend, Ouid, ouid);
        Tell(ouid, {.Status = status});
        return ouid;
    }

    // The player's own presence serves as the model for the other's, so it must have been posted
    // first. The state and its expiry are then replaced; the rest stays as copied. The build is
    // the client's own, whatever the caller put in.
    void Tell(const std::string& ouid, Presence::State state) {
        Until([this] { return Backend.Presences.contains(Ouid); });
        state.BuildSetId = Services().AuthData()->buildSetId;
        LocalServer::PostedPresence& presence = Backend.Presences[ouid] = Backend.Presences[Ouid];
        presence.State = JsonValue::Parse(Json::Write(state));
        // Nobody renews it.
        presence.Expires += 3600;
    }

    bool Has(Kind kind, const std::string& from, const std::string& to) {
        return LocalServer::Relations(Backend).Has(kind, from, to);
    }

    // What "reserve" answers becomes the body of "add", filled up with deck, friend and match
    // type, so the two calls must come in this order.
    void RequestChallenge(const std::string& from, const std::string& to) {
        JsonValue request = CallAs(from, EndpointType::Matching, "reserve", {});
        request.Set("deckId", 1).Set("friendOuid", to).Set("matchType", static_cast<int>(MatchType::Challenge));
        CallAs(from, EndpointType::Matching, "add",
               request.Set("matchMode", static_cast<int>(MatchMode::PracticeBattle)));
    }

    void Say(const std::string& from, const std::string& line) {
        CallAs(from, EndpointType::Profile, "sendChatMessage", JsonValue().Set("toOuid", Ouid).Set("message", line));
    }

    bool OpenPanel() { return Press("_friendsBtn") && See("_friendsPanel"); }
    // `text` may also be a key, with the values for its gaps: so it is read in every language.
    template <class... Values>
    bool Reads(const char* name, const std::string& text, const Values&... values) {
        // The text is formed once, in the language of that moment, and then waited for. It may be
        // just a part of the label. If `text` is no key, it is taken as it stands and the values
        // are ignored.
        std::string pattern;
        const bool isKey = LocalizationManager::TryGetText(text, pattern);
        const std::string expected = isKey ? FormatLocalized(pattern, values...) : text;
        return Until([&] { return Find(name) && TextOf(name).find(expected) != std::string::npos; });
    }

    // Until the dialog has closed.
    bool Answer(const char* button) {
        // Holds on to the button itself, since a search by name could find nothing or another one
        // after the press. False if it never shows, or is still active a second after the press.
        Ref<SceneObject> pressed = See(button) ? Find(button) : nullptr;
        return pressed && Press(pressed) && Until([&] { return !pressed->IsActive(); }, 1);
    }
};
