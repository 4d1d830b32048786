#pragma once

#include <memory>
#include <string>
#include <vector>

#include "match/protocol/Frame.h"
#include "match/protocol/Messages.h"
#include "rules/state/MatchLists.h"

namespace MatchConfiguration {
struct User;
}

class PlayerServiceClient;
class Socket;
class TcpNetworkServer;

// Who is at the other end of a match: its players and those who watch. Players stay from the start of the match until
// `Stop`, while connections come and go.
class MatchConnections {
public:
    void SetUseHeartbeats(bool use) { _isUsingHeartbeats = use; }
    void SetDualSpectateTest(bool test) { _dualSpectateTest = test; }
    // The server that lets clients in; none in a match without a network.
    void SetServer(std::shared_ptr<TcpNetworkServer> server) { _networkServer = std::move(server); }
    // Adds the end point of the next seat.
    void AddPlayer(int32_t playerUid, const MatchConfiguration::User& user);
    void RegisterDualObservers();
    void Stop();

    // True when the player has just come, or come back.
    bool AdmitPlayer(PlayerServiceClient& client);
    // Reads what has arrived. False when nobody is there any more.
    bool Listen(PlayerServiceClient& client) const;
    // None when nobody has that key.
    PlayerServiceClient* FindPlayer(const std::string& secretKey) const;
    bool AreAllPlayersConnected() const;
    // No person is left at the match, for now.
    bool IsStranded() const;
    // Is away for longer than a client tries to come back, or has let the other player wait in vain. While they play,
    // the computer waits much longer.
    bool HasLeft(size_t seat, bool isPlaying = false) const;
    // The other player was lost clearly earlier.
    bool HasStayedLonger(size_t seat) const;
    bool MayAnybodyComeBack() const;
    // Sends heartbeats where they are due.
    void DetectConnectionLosses() const;
    bool IsAnyPlayerThere() const;

    // Who may watch. What the person's own client says of them counts for nothing.
    struct Invitation {
        // Nobody else has it, so that who was kicked can be told from others.
        std::string SecretKey;
        std::string UserName;
        // The player whose cards the observer sees.
        int32_t PlayerUid = 0;
        bool IsDual = false;
    };
    // Takes the place of an earlier one with the same key.
    void InviteObserver(Invitation invitation);
    // Lets in one observer who waits at the server; none when nobody waits.
    PlayerServiceClient* AdmitObserver(PlayerSpan players);
    // True when somebody has gone.
    bool DropLostObservers();
    void KickSpectators(const CcgRpc::Interrupt& interrupt, PlayerState& player);

    // Sends it to all but the player whom it tells of.
    void SendToOthers(const CcgRpc::HistoryQueue& queue, int32_t playerUid) const;

    // ---- Cheats ----

    // Each player comes back to the other seat.
    void SwitchSides();
    void ToggleShowAll(int32_t playerUid);

    // By seat.
    std::vector<std::shared_ptr<PlayerServiceClient>> PlayerServiceClients;
    std::vector<std::shared_ptr<PlayerServiceClient>> ObserverClients;

private:
    PlayerServiceClient& AddObserver(const Invitation& invitation, size_t seat, bool isDual, Socket connection);

    std::shared_ptr<TcpNetworkServer> _networkServer;
    // By seat.
    std::vector<EncryptionKey> _observerKeys;
    std::vector<Invitation> _invitations;
    bool _isUsingHeartbeats = true;
    bool _dualSpectateTest = false;
};
