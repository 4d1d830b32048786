#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "base/Stopwatch.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/Messages.h"
#include "match/protocol/Socket.h"

// The door of a match that is hosted on this device: reads who comes, and keeps each one until the match claims the
// seat or turns it away.
class TcpNetworkServer {
public:
    struct NewConnection {
        Socket Client;
        std::string UserName;
    };

    TcpNetworkServer(const std::string& address, int port);
    ~TcpNetworkServer() { Stop(); }

    int Port() const { return _door.Port(); }
    // Hands the newest login with this key over, and closes older ones. None when nobody came with it.
    std::optional<NewConnection> AcquireRequestedConnection(const std::string& secretKey);
    // Whoever has come with this key hears that they were sent away.
    void TurnAway(const std::string& secretKey);
    // Hangs up on everybody who is still at the door.
    void Stop();

private:
    struct IncomingClient {
        Socket Client;
        Stopwatch Timer = Stopwatch::StartNew();
        LoginBlock Block = {};
        size_t BytesRead = 0;
    };
    struct AwaitingAcquisition {
        Socket Client;
        LoginData Login;
        Stopwatch Timer = Stopwatch::StartNew();
    };
    struct AwaitingShutdown {
        Socket Client;
        std::string UserName;
        CcgRpc::RejectReason Reason;
    };
    struct DeadConnection {
        Socket Client;
        Stopwatch Timer = Stopwatch::StartNew();
    };

    void Run();
    void AcceptClients();
    size_t CountClients();
    void ReadLogins();
    // True while the client has more to send.
    bool ReadLogin(IncomingClient& incoming);
    void CheckLogin(IncomingClient& incoming);
    void RefuseUnclaimed();
    void AnswerRefused();
    void CloseDead();

    SocketListener _door;
    std::atomic<bool> _isStopped = false;
    std::thread _thread;

    // The listener's thread only.
    std::vector<IncomingClient> _incoming;
    std::vector<DeadConnection> _dead;

    // Guards both lists below.
    std::mutex _lock;
    std::vector<AwaitingAcquisition> _awaiting;
    std::vector<AwaitingShutdown> _refused;
};
