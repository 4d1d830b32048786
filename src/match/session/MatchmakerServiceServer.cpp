/*
 * Loads the matchmaker plugin from the content folder, starts its server on construction and stops
 * it on destruction. If the library or one of its two functions is missing, the server is not
 * started.
 */
#include "match/session/MatchmakerServiceServer.h"

#include "base/Files.h"
#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PluginUtilities.h"

MatchmakerServiceServer::MatchmakerServiceServer()
    : _library(PluginUtilities::LoadDynamicLibrary(Files::ContentFolder() + "/Plugins/CcgMatchmakerService")) {
    if (!_library)
        return;
    _startServer = PluginUtilities::LoadFunctionAsDelegate<void()>(_library, "StartServer");
    _stopServer = PluginUtilities::LoadFunctionAsDelegate<int32_t()>(_library, "StopServer");
    if (IsLibraryFunctional())
        _startServer();
}

MatchmakerServiceServer::~MatchmakerServiceServer() {
    // Stopping comes before freeing, because the function pointer leads into the library's code.
    if (IsLibraryFunctional())
        Log::Info(Format("MatchmakerService Stop Result: {0}", _stopServer()));
    if (_library)
        PluginUtilities::FreeDynamicLibrary(_library);
}
