#pragma once

#include "match/protocol/TcpNetworkClient.h"

// A match connection within one thread: each end finds here what the other one wrote.
struct LocalConnection {
    // For the player.
    Inbox<CcgRpc::InitClient> InitMessages;
    Inbox<CcgRpc::HistoryQueue> HistoryMessages;
    // For the host.
    Inbox<CcgRpc::Interrupt> Interrupts;
    Inbox<CcgRpc::Decision> Decisions;
    Inbox<CcgCheat::CheatRequest> CheatRequests;
    Inbox<CcgRpc::InputVisualization> InputVisualizations;

    // Either end may hang up.
    bool IsConnected = true;
};
