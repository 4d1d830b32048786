#pragma once

#include <array>
#include <chrono>
#include <functional>

#include "match/protocol/LocalConnection.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/TcpNetworkServer.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestCards.h"

// A whole match between Ann, who begins, and Ben. Both sit at the ends of connections within the test.
//
//     TestHost host;
//     ServerCard& wolf = host.Put("Wolf", host.Ann);
//     host.Begin();
//     host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &wolf, &host.Hero(host.Ben)));
//
// Cards that lie on the board before the match begins may attack in its first turn.
class TestHost {
public:
    struct Options {
        std::array<PlayerType, 2> Types = {PlayerType::Normal, PlayerType::Normal};
        // Of the scenario, as JSON with ' in place of ".
        std::string Properties = "'MulliganDisabled': true, 'MainPhaseTimeInSeconds': 75";
        // Repeated until there are thirty cards.
        std::string Deck = "Rat, Wolf, Bear, Sentry, Lancer, Acolyte, Viper, Mammoth, Leech, Troll";
        int32_t Seed = 1;
        ::MatchType MatchType = ::MatchType::Multi;
        // How well the computer plays, also when it decides for a person.
        DeckDifficulty Difficulty = DeckDifficulty::Normal;
        // People come through this door in place of the connections within the test.
        std::shared_ptr<TcpNetworkServer> Server;
        std::vector<uint8_t> EncryptionKey;
        // The game's own, or any other, in place of the small one of the tests. The match then follows no scenario.
        Ptr<GameConfiguration> Content;
        // Changes the content before the match begins.
        std::function<void(GameConfiguration&)> Prepare;
    };

    struct Player {
        PlayerState* State = nullptr;
        std::string Key;
        std::shared_ptr<LocalConnection> Connection = std::make_shared<LocalConnection>();
        // The last one that this player was asked to answer.
        CcgRpc::CardCommandList List;
        // All that has come.
        CcgRpc::HistoryQueue History;

        bool IsAsked() const { return !List.valid_commands().empty(); }
        // The types of what has come since the last call: "EVENT_TURN_START CARD_COMMAND_LIST".
        std::string NewTypes();
        // The last item of that type; none if there is none.
        const CcgRpc::HistoryItem* Find(CcgRpc::HistoryType type) const;
        void Read();

        int32_t ItemsTold = 0;
    };

    // The host waits no longer for anybody who left.
    static constexpr std::chrono::seconds TooLongAway{91};

    TestHost() : TestHost(Options()) {}
    explicit TestHost(const Options& options);
    ~TestHost();

    // Without a zone, on the board. In a deck, it will be drawn next.
    ServerCard& Put(std::string_view name, const Player& owner, GameZoneName zone = GameZoneName::None,
                    int32_t lane = 0);
    // Until somebody is asked.
    void Begin() { Step(3); }
    // Updates the match and lets the players read.
    void Step(int32_t count = 1);
    // Answers the list that is open, and returns what the log says meanwhile.
    std::string Send(Player& player, CcgRpc::Decision decision);
    // Ends the turn.
    void Pass(Player& player);
    std::string Board(const Player& owner) const;
    ServerCard& Hero(const Player& owner) const { return *Match.CardCatalog->FindAvatar(owner.State->NetId); }

    Ptr<GameConfiguration> Configuration;
    LogLines Log;
    Simulation Match;
    Player Ann, Ben;
};

CcgRpc::Decision MakeDecision(CcgRpc::DecisionType type, const ServerCard* actor = nullptr,
                              const ServerCard* target = nullptr, int32_t lane = 0);
