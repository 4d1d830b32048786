/*
 * Provides a backend with two players for tests to inherit or to hold as a local variable, and
 * wraps the requests they make most. Requests go through one call that takes the player, the
 * service, the action and a JSON body, and the other helpers build on it. Time and matches advance
 * only as far as the backend is updated, so the helpers that wait do so themselves.
 */
#pragma once

#include <string>

#include "base/Files.h"
#include "config/match/MatchMode.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/Visitor.h"

// The backend alone, with Mia and Ben in it.
struct LocalTown {
    // What each player begins with.
    static constexpr int64_t StartingGold = 1000;

    TestClient Client;
    const std::string Folder = Files::Join(Files::PersistentFolder(), "server");
    // The order of these members is the order of their construction: the folder is made before the
    // backend is given its path, and the players are added once the backend exists.
    const bool HasFolder = Files::MakeFolders(Folder);
    HttpHandlers Handlers;
    LocalServer::LocalBackend Backend{Handlers, Folder};
    const std::string Mia = BackendCalls::AddPlayer(Backend, "Mia");
    const std::string Ben = BackendCalls::AddPlayer(Backend, "Ben");

    JsonValue Call(const std::string& ouid, EndpointType service, const std::string& action, const JsonValue& body) {
        return BackendCalls::As(Backend, ouid, service, action, body);
    }
    ResultCode ResultOf(const std::string& ouid, EndpointType service, const std::string& action,
                        const JsonValue& body) {
        return static_cast<ResultCode>(Call(ouid, service, action, body)["resultCode"].AsInt());
    }
    // For a match, with the player's first deck unless the request names another.
    ResultCode Ask(const std::string& ouid, MatchType type, MatchMode mode, JsonValue request = {}) {
        // A match is asked for in two steps: the reservation gives an id, and the request that
        // follows has to carry it.
        const JsonValue id = Call(ouid, EndpointType::Matching, "reserve", {})["requestId"];
        request.Set("requestId", id).Set("matchType", static_cast<int>(type)).Set("matchMode", static_cast<int>(mode));
        // Without a deck of the caller's choice, event battles send 0 and other modes send 1.
        if (!request.Has("deckId"))
            request.Set("deckId", mode == MatchMode::EventBattle ? 0 : 1);
        return ResultOf(ouid, EndpointType::Matching, "add", request);
    }
    // Buys a run in the versus arena, and takes the first of all that is offered.
    void DraftForVersus(const std::string& ouid) {
        // Returns the run as it stands after the action, so each choice below is made from the
        // latest offer and not from an outdated one.
        auto step = [&](const char* action, const char* field, const JsonValue& value) {
            return Call(ouid, EndpointType::Arena, action,
                        JsonValue().Set("arenaType", "versus").Set(field, value))["clientData"]["instances"][0];
        };
        JsonValue run = step("purchaseArena", "currencyType", "gold");
        run = step("selectClassType", "classTypeHash", run["potentialClassTypeHashes"][0]);
        while (run["cardSelectionTypeHashes"].Size() > 0)
            run = step("selectCard", "cardTypeHash", run["cardSelectionTypeHashes"][0]);
    }
    void Wait(int seconds) {
        // Goes second by second with an update after each, so Wait(3) gives the backend three
        // updates and not one jump of three seconds.
        for (int second = 0; second < seconds; second++) {
            Client.SetClocksForward(1);
            Backend.Update();
        }
    }
    // Both come to the match that is ready.
    testing::AssertionResult MeetInTheMatch() {
        // Asks for the seat in the match, which must be ready by now.
        auto seat = [&](const std::string& ouid) {
            return Call(ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"];
        };
        Visitor mia(seat(Mia)), ben(seat(Ben));
        return testing::AssertionResult(Client.RunUntil([&] {
            Backend.Update();
            return mia.HasBegun() && ben.HasBegun();
        }));
    }
};
