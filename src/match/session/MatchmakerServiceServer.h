#pragma once

#include <cstdint>

#include "match/protocol/PluginUtilities.h"

// Runs the matchmaker of a native plugin while it lives, where the client has that plugin. In reserve.
class MatchmakerServiceServer {
public:
    MatchmakerServiceServer();
    MatchmakerServiceServer(const MatchmakerServiceServer&) = delete;
    ~MatchmakerServiceServer();

    bool IsLibraryFunctional() const { return _startServer && _stopServer; }

private:
    PluginUtilities::Library _library = nullptr;
    void (*_startServer)() = nullptr;
    int32_t (*_stopServer)() = nullptr;
};
