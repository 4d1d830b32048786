#pragma once

#include "match/protocol/KnockListener.h"

// A port through which a process that hosts matches is told to shut down. Whoever can connect may do so, hence only
// this device unless the owner says otherwise. The callback runs on the listener's thread. In reserve.
class ShutdownServer {
public:
    explicit ShutdownServer(int port, std::function<void()> onShutdown = {}, const std::string& address = "127.0.0.1")
        : _listener("Shutdown", address, port, std::move(onShutdown)) {}

    int Port() const { return _listener.Port(); }
    void Stop() { _listener.Stop(); }

private:
    KnockListener _listener;
};
