#pragma once

#include "match/protocol/KnockListener.h"

// Shows a health probe that the process is alive. In reserve.
class TcpHealthServer {
public:
    TcpHealthServer(const std::string& address, int port) : _listener("Health", address, port, {}) {}

    int Port() const { return _listener.Port(); }
    void Stop() { _listener.Stop(); }

private:
    KnockListener _listener;
};
