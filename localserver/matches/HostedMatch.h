#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>

#include "base/Random.h"
#include "localserver/matches/MatchPlayers.h"
#include "localserver/matches/MatchRequest.h"
#include "match/protocol/ZAVOEncryption.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"

namespace LocalServer {

// A match between two seats, hosted by the rules. Whoever plays or watches comes through the door with a key.
class HostedMatch {
public:
    struct Player {
        // Empty for the computer.
        std::string Ouid = {};
        // The key with which the player comes in.
        std::string RequestId = {};
        // The device from which the player came in last.
        std::string Device = {};
        // What the player has asked for. The first player's request decides about the match.
        MatchRequest Request = {};
        MatchPlayers::Description Description = {};
        // In the solo arena: the match of the run, with the deck, scenario and lanes of the computer. In the versus
        // arena only whom the computer plays.
        ArenaMatch Arena = {};
        // How well the computer plays against this player. None where the scenario decides.
        std::optional<DeckDifficulty> Difficulty = {};
        // The player has built the deck for an event, whose rules bind the computer, too.
        bool IsDeckForEvent = false;
        // On the ladder of the match, if it has one.
        int32_t Rank = 0;
        int32_t LegendRank = 0;
        bool MayCheat = false;
    };
    // Without an account, the second player is the computer.
    HostedMatch(std::shared_ptr<TcpNetworkServer> door, const std::array<Player, 2>& players);

    void Update();
    bool IsOver() const { return _host.IsGameOver(); }
    // True once, when it is over. One to which somebody never came has no result.
    bool TakeResult();
    // Nobody is left who could want to see the result.
    bool CanGo() { return _host.TestGameReadyForShutdown() && !_host.MayAnybodyComeBack(); }

    const std::string& Id() const { return _id; }
    const std::array<Player, 2>& Players() const { return _players; }
    bool HasPlayer(const std::string& ouid) const { return FindSeat(ouid) < _players.size(); }
    std::string OpponentOf(const std::string& ouid) const;
    bool IsDraw() const { return !_host.WinnerId.IsValid(); }
    bool HasWon(const std::string& ouid) const;
    // Has played a card or attacked.
    bool HasPlayed(const std::string& ouid) const;
    // The attributes of the deck that was played; the scenario may have given another one than the player chose.
    std::vector<CardSubtype> ColorsOf(const Player& player) const;
    // None in an ordinary match.
    Ptr<Scenario> FindScenario() const;
    // Who was away when it ended, and has not come back since.
    const std::set<std::string>& MissedBy() const { return _missedBy; }
    // True once.
    bool TakeMissedBy(const std::string& ouid) { return _missedBy.erase(ouid) > 0; }
    // What the match has counted for the player's quests, by their ids.
    std::map<int32_t, int32_t> QuestProgressOf(const std::string& ouid) const;
    void Concede(const std::string& ouid);
    void SetDevice(const std::string& ouid, const std::string& device) { _players[FindSeat(ouid)].Device = device; }

    // What lets a client in, as clients get it.
    JsonValue InvitePlayer(const std::string& ouid) const;
    enum class Sight { OneHand, BothHands };
    struct Spectator {
        std::string Ouid;
        std::string Name;
        std::string RequestId;
    };
    // Lets somebody else watch from the seat of a player.
    JsonValue InviteSpectator(const std::string& watchedOuid, const Spectator& spectator, Sight sight);

private:
    struct SeatKeys {
        ZAVOEncryption::Key Players = ZAVOEncryption::GenerateKey();
        ZAVOEncryption::Key Spectators = ZAVOEncryption::GenerateKey();
    };
    MatchConfiguration::User UserAt(size_t seat) const;
    // The number of seats when the account has none.
    size_t FindSeat(const std::string& ouid) const;
    PlayerUniqueId IdOf(const std::string& ouid) const;
    bool IsConnected(const Player& player) const;
    JsonValue Invite(size_t seat, const ZAVOEncryption::Key& key, const std::string& requestId) const;

    const std::string _id;
    const int _port;
    std::array<Player, 2> _players;
    const std::array<SeatKeys, 2> _keys;
    // The keys with which spectators come in, by their accounts. By them the host knows whom a player has sent away.
    std::map<std::string, std::string> _spectatorKeys;
    Simulation _host;
    bool _isResultTaken = false;
    std::set<std::string> _missedBy;
};

}  // namespace LocalServer
