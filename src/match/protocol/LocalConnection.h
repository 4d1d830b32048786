#pragma once

#include "match/protocol/TcpNetworkClient.h"

// A match connection within one thread: each end finds here what the other one wrote.
struct LocalConnection : PlayerInbox, HostInbox {
    // Either end may hang up.
    bool IsConnected = true;
};
