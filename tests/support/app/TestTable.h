#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/LocalConnection.h"
#include "match/protocol/TcpNetworkClient.h"
#include "match/sequences/BoardConductor.h"
#include "rules/host/Simulation.h"
#include "tests/support/app/TestGame.h"
#include "tests/support/rules/RandomPlayer.h"
#include "ui/settings/SettingsManager.h"

struct MatchOptions {
    // Gives the opponent the first turn, and so the player the ring.
    static constexpr int32_t OpponentBegins = 2;

    int32_t Seed = 1;
    // Unique names. Without a scenario it is an ordinary match.
    std::string Scenario = {};
    // "coal_scrapper, kettle_ram", repeated until the deck is full; "random" for any cards; else a preset deck.
    std::string Deck = {};
    std::string OpponentDeck = {};
    // Ben, who decides by chance, in place of the computer.
    bool IsOpponentHuman = false;
    bool HasIntro = true;
    // Mia plays by chance on another device, and this client comes with `Watch`.
    bool IsWatched = false;
    // In a solo match nobody is shown the pointer.
    ::MatchType MatchType = ::MatchType::Solo;
};

// The whole client in a match whose host the test holds:
//
//     TestTable table;
//     table.Begin({.Deck = "kettle_ram"});
//     table.PlayToTurn(3);
//     Ref<Card3D> ram = table.Put("kettle_ram", PlayerControllerType::Opponent);
//
// The backend does not know the match, so it brings no rewards. HISTORY=1 prints all that the host tells.
class TestTable : public TestGame {
public:
    using Side = PlayerControllerType;

    explicit TestTable(const GameOptions& options = {});

    // From the menu. True once the board shows; the intro has yet to play.
    bool Begin(const MatchOptions& options = {});
    bool Watch();
    // The player who was watched, after a restart of the client.
    bool ComeBack();
    // Somebody else, who watches the player.
    void AddWatcher(const std::string& name);

    Simulation& Host() { return *_match->Host; }
    static BoardConductor& Conductor();
    static BoardState& Board() { return *Conductor().BoardState; }
    static std::vector<Ref<Card3D>> Cards(GameZoneName zone, Side side = Side::Player, int lane = 0);
    int32_t UidOf(Side side);
    // Of the local player's own turns.
    int32_t TurnCount();

    // --- Playing, past the pointer; for a player who is watched, from their own device ---

    // Until all has been shown and the player may decide; dialogs are confirmed. False once the match is over.
    bool UntilAsked();
    bool IsAsked() { return IsAllShown() && _match->List && IsOffered(); }
    // Until the board has shown all that the host has told.
    bool UntilShown();
    // What the player has yet to answer.
    const CcgRpc::CardCommandList& List() const { return _match->List.value(); }
    void Decide(CcgRpc::Decision decision);
    void DecideByChance();
    // Keeps the opening hand, ends the turn, or declines.
    void Pass();
    // Passes until the player is asked in the main phase of that turn of theirs.
    bool PlayToTurn(int32_t turn);
    // By chance, to the end and back to the menu's scene. `whenAsked` may stop it.
    bool PlayToEnd(const std::function<bool()>& whenAsked = {});
    bool UntilBackInMenu();
    // As the match left it for the menus, which forget it.
    SettingsData::EndGameType Result() const { return _match->Result; }

    // --- Cheats: while the player is asked; they are asked again afterwards ---

    void Cheat(CcgCheat::CheatRequest request);
    Ref<Card3D> Give(const std::string& uniqueName, Side side = Side::Player);
    Ref<Card3D> Put(const std::string& uniqueName, Side side = Side::Player, int lane = 0);
    void PutOnDeck(const std::string& uniqueName, Side side = Side::Player);
    void Kill(const Ref<Card3D>& card);
    void SetAttribute(Side side, AttributeType name, int32_t value);

    // --- The other end ---

    // Ben's end of the line, through which a test can speak for him.
    LocalConnection& Opponent() { return *_match->Others.back().Connection; }
    // Those who decide by chance wait meanwhile.
    bool AreOthersPaused = false;
    // What they have been asked meanwhile, once.
    void LetOthersDecide();
    // The session finds its way back by itself.
    void CutConnection();
    // As if the host had sent it.
    static void Tell(const CcgRpc::HistoryQueue& history);

    // How the board differs from the host's state, a line each; also cards that are in no zone or not in their place.
    std::vector<std::string> Differences();

private:
    struct Other {
        std::shared_ptr<LocalConnection> Connection = std::make_shared<LocalConnection>();
        int32_t AnsweredList = 0;
    };
    struct Match {
        std::unique_ptr<Simulation> Host = std::make_unique<Simulation>();
        std::optional<RandomPlayer> Chance;
        std::vector<Other> Others;
        std::optional<CcgRpc::CardCommandList> List;
        SettingsData::EndGameType Result = SettingsData::EndGameType::None;
        int64_t LastHeardInFrame = 0;
    };

    // Answers the key of somebody who may watch Mia.
    std::string Invite(const std::string& name);
    bool Enter(bool isWatching);
    void RunHost();
    void Hear(const CcgRpc::HistoryQueue& history);
    static bool IsOffered();
    bool IsAllShown();
    Ref<Card3D> CheatCard(CcgCheat::CheatType type, const std::string& uniqueName, Side side, int lane = 0);

    std::shared_ptr<TcpNetworkServer> _door;
    std::shared_ptr<Match> _match;
    std::deque<TcpNetworkClient> _watchers;
    // The backend calls the host as long as it lives, which is longer than this.
    std::shared_ptr<TestTable*> _self = std::make_shared<TestTable*>(this);
};
