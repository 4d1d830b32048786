/*
 * Gives the session tests both ends of a match in one process: a signed-on client with its
 * GameNetworkManager, and a door on the local machine where the test plays the host. The usual
 * order is OpenBoard, Enter, Admit, Send and SendHistory, which Play runs through in one go; Admit
 * must come before anything is written, because host is empty until then. What the session passes
 * on to the board lands as short texts in seen, and the tests compare these.
 */
#pragma once

#include <optional>

#include <gtest/gtest.h>

#include "base/Json.h"
#include "engine/Scenes.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/TcpNetworkServer.h"
#include "match/session/GameNetworkManager.h"
#include "services/features/matches/Matching.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestWindows.h"

using Texts = std::vector<std::string>;

// A signed-on client with its session, a host that says what the test wants, and a board that notes what it gets.
class SessionTest : public TestWindows<ClientWithBackend> {
protected:
    // Players and spectators connect with different keys, so Admit finds a visitor only under the
    // one that fits the way the match was entered.
    static constexpr const char* RequestId = "00000000-0000-4000-8000-0123456789ab";
    static constexpr const char* SpectatorId = "11111111-0000-4000-8000-0123456789ab";

    // Members are initialised in the order of their declaration, so the client is signed on before
    // the session is added.
    SessionTest() : services(client.SignOn()), session(client.Add<GameNetworkManager>("GameNetworkManager")) {}

    // ---- The backend ----

    MatchReady Announcement() const {
        MatchReady ready;
        // 43 characters and one "=" are 44 in Base64, which makes a key of 32 bytes.
        ready.encryptionKeyBase64 = std::string(43, 'A') + "=";
        ready.requestId = RequestId;
        ready.spectatorId = SpectatorId;
        ready.ip = "127.0.0.1";
        // The door is opened with port 0, for which the system picks a free one, so the real
        // number has to be asked for.
        ready.port = door.Port();
        ready.opponentAvatarName = "Fox";
        ready.matchId = "match 7";
        return ready;
    }
    // The match becomes that of the current request, as when the client finds it at its start.
    void Enter(const MatchReady& ready, bool spectate = false) {
        // Replaces the loading of the board by a count, so that tests can see whether and how
        // often the menus were left.
        session->LoadGameBoardDelegate = [this] { timesLeftMenus++; };
        client.Http.Answer("GET", "/Matching/rejoin",
                           {.Body = R"({"gameReadyPlayerClient": )" + Json::Write(ready) + "}"});
        // Going through AttemptRejoin makes the match known to the matching service first. An
        // announcement for which this was not done is ignored by the session.
        services.Matching->AttemptRejoin([this, spectate](const ClientMatchRejoinResult& answer) {
            session->ProcessMatchReady(*answer.gameReadyPlayerClient, spectate);
        });
        client.Run(0.1);
    }

    // ---- The host ----

    void Admit(const char* secretKey = RequestId) {
        ASSERT_TRUE(client.RunUntil([&] {
            auto visitor = door.AcquireRequestedConnection(secretKey);
            // After a loss, emplace drops what was left of the old connection and puts the new one
            // in its place.
            if (visitor)
                host.emplace(std::move(visitor->Client), ZAVOEncryption::Key{});
            return visitor.has_value();
        }));
    }
    static CcgRpc::InitClient Welcome() {
        CcgRpc::InitClient welcome;
        welcome.set_player_instance_id(2);
        welcome.set_scenario_id(5);
        return welcome;
    }
    void Send(const CcgRpc::InitClient& welcome) { host->WriteMessage(MatchMessageType::InitClient, welcome); }
    // The number travels as the dialogue id of the first item, where the board reads it back: 2
    // becomes "board 2" and "log 2".
    void SendHistory(int32_t number) {
        CcgRpc::HistoryQueue history;
        history.add_queue()->set_dialogue_id(number);
        host->WriteMessage(MatchMessageType::HistoryQueue, history);
    }
    // The oldest message from the client.
    std::string Receive() {
        std::optional<ReceivedMessage> message;
        // An EXPECT, because ASSERT cannot be used in a function that returns a value. Without a
        // message the result is "nothing", which then fails the comparison in the test.
        EXPECT_TRUE(client.RunUntil([&] { return (message = host->GetNextMessage()).has_value(); }));
        if (!message)
            return "nothing";
        switch (message->Type) {
            case MatchMessageType::Decision:
                return Show<CcgRpc::Decision>(*message);
            case MatchMessageType::Interrupt:
                return Show<CcgRpc::Interrupt>(*message);
            default:
                return ToString(message->Type);
        }
    }

    // ---- The screen of the match ----

    void OpenBoard() {
        auto board = client.Add<MatchNetworkClient>("MatchNetworkClient");
        board->OnScenarioId.Add([this](int32_t id) { seen.push_back("scenario " + std::to_string(id)); });
        auto note = [this](const char* who) {
            return [this, who](const MatchNetworkClient::History& history) {
                seen.push_back(who + std::to_string(history->queue(0).dialogue_id()));
            };
        };
        // The log is added before the board, yet the tests expect the board's note first. That
        // order comes from MatchNetworkClient and not from here.
        board->OnLogHistory.Add(note("log "));
        board->OnBoardHistory.Add(note("board "));
    }
    // A match that goes on.
    void Play(const CcgRpc::InitClient& welcome = Welcome()) {
        OpenBoard();
        Enter(Announcement());
        Admit();
        Send(welcome);
        SendHistory(1);
        // The scenario, and the history on the board and in the log.
        ASSERT_TRUE(client.RunUntil([&] { return seen.size() == 3; }));
        // Only now does the match count as seen, which decides whether a long loss ends in the
        // menu or in an offer to reconnect. The notes are cleared so that tests see only what
        // follows.
        session->OnReadyToShowPlaymat();
        client.Run(0.1);
        seen.clear();
    }

    // A popup that is already closing does not count, so the result is null as soon as a dialog
    // has been answered.
    static Ref<UIPopupWindow> Dialog() {
        for (const auto& popup : SceneObject::FindAll<UIPopupWindow>()) {
            if (!popup->IsClosing())
                return popup;
        }
        return nullptr;
    }
    void Confirm() {
        // The dialog gets half a second before the click, and its consequences, such as a change
        // of scene, a second after it. One has to be open.
        client.Run(0.5);
        client.Click(Button(Dialog(), "_buttonConfirm"));
        client.Run(1);
    }

    ServicesManager& services;
    Ref<GameNetworkManager> session;
    TcpNetworkServer door{"127.0.0.1", 0};
    std::optional<TcpNetworkClient> host;
    int timesLeftMenus = 0;
    Texts seen;

private:
    template <class Message>
    static std::string Show(const ReceivedMessage& received) {
        Message message;
        EXPECT_TRUE(message.ParseFromArray(received.Text().data(), static_cast<int>(received.Text().size())));
        std::string text = message.ShortDebugString();
        // The debug text may end in a space, which would spoil a comparison.
        while (text.ends_with(' '))
            text.pop_back();
        return text;
    }
};
