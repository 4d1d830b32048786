#include "services/core/auth/Steam.h"

#include "base/ClassWide.h"
#include "base/Files.h"
#include "base/Log.h"

DESCRIBE(Steam) {}

static ClassWide<std::unique_ptr<SteamClient>> client;

SteamClient* Steam::Client() {
    return client->get();
}

bool Steam::ConnectToSteam(uint32_t steamAppId) {
    std::string idFile = Files::Join(Files::WorkingFolder(), "steam_appid.txt");
    if (!Files::Write(idFile, std::to_string(steamAppId)))
        Log::Warning("Couldn't write steam_appid.txt: " + idFile);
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

void Steam::HandleApplicationQuit() {
    if (!*client)
        return;
    client->reset();
    Log::Info("Steam instance closed");
}
