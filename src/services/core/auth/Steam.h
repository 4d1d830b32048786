#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/Component.h"

// The running client of the desktop store.
class SteamClient {
public:
    virtual ~SteamClient() = default;

    virtual uint64_t SteamId() const = 0;
    virtual void ProcessCallbacks() = 0;
    // The ticket's bytes; empty when there is none.
    using TicketCallback = std::function<void(const std::string& ticket)>;
    virtual void RequestEncryptedAppTicket(uint32_t userData, TicketCallback callback) = 0;

    // Builds for that store put their own functions here. Start answers none when the store's program does not run.
    inline static void (*SetPlatform)(const std::string& name) = [](const std::string&) {};
    inline static std::unique_ptr<SteamClient> (*Start)(uint32_t steamAppId) = [](uint32_t) {
        return std::unique_ptr<SteamClient>();
    };
};

// Keeps the store's client running.
class Steam : public Component {
    DESCRIBED(Steam, Component)

public:
    // Starts it anew. False when it does not run.
    bool ConnectToSteam(uint32_t steamAppId);
    void HandleApplicationQuit();

    // None unless it runs.
    static SteamClient* Client();

private:
    void FirstFrame() override;
    void EachFrame() override;
    void Destroyed() override { HandleApplicationQuit(); }
};
