/*
 * Owns the one store client that Steam::Client hands out as a plain pointer. ConnectToSteam
 * replaces it, EachFrame lets it process its callbacks, and quitting or destroying the component
 * releases it. Pointers from Client must not be kept across these calls.
 */
#include "services/core/auth/Steam.h"

#include <cerrno>
#include <cstdlib>
#include <system_error>

#include "base/ClassWide.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/device/Device.h"

DESCRIBE(Steam) {}

static ClassWide<std::unique_ptr<SteamClient>> client;

SteamClient* Steam::Client() {
    return client->get();
}

// The store's library may lie beside the content.
static void AddToSearchPath(const std::string& folder) {
    const char* path = std::getenv("PATH");
    if (path && std::string_view(path).find(folder) == std::string_view::npos)
        setenv("PATH", (std::string(path) + ":" + folder).c_str(), true);
}

void Steam::FirstFrame() {
    AddToSearchPath(Files::Join(Files::ContentFolder(), "Plugins"));
    SteamClient::SetPlatform(ToString(Device::Platform()));
}

bool Steam::ConnectToSteam(uint32_t steamAppId) {
    std::string idFile = Files::Join(Files::WorkingFolder(), "steam_appid.txt");
    if (!Files::Write(idFile, std::to_string(steamAppId)))
        Log::Warning("Couldn't write steam_appid.txt: " + std::generic_category().message(errno));
    // Releases the old client before Start runs; assignment alone would start the new one while
    // the old still exists.
    client->reset();
    *client = SteamClient::Start(steamAppId);
    if (!*client)
        Log::Error("Error starting Steam!");
    return *client != nullptr;
}

void Steam::EachFrame() {
    if (*client)
        (*client)->ProcessCallbacks();
}

// May be called twice, on quitting and from Destroyed: the second call finds no client and
// returns.
void Steam::HandleApplicationQuit() {
    if (!*client)
        return;
    client->reset();
    Log::Info("Steam instance closed");
}
