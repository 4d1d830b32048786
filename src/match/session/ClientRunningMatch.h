/*
 * Passes the calls of the RunningMatch interface on to the GameNetworkManager. The instance is
 * looked up anew for each call, since there may be none at that moment; the commands then do
 * nothing, and the version is an empty string.
 */
#pragma once

#include "match/session/GameNetworkManager.h"
#include "ui/neighbours/RunningMatch.h"

// What the options and the settings may do to the match.
class ClientRunningMatch : public RunningMatch {
    void KickSpectators(const std::string& reason) override {
        if (auto session = GameNetworkManager::Instance())
            session->KickSpectators({}, reason);
    }
    void PlayerExitGameRequested() override {
        if (auto session = GameNetworkManager::Instance())
            session->PlayerExitGameRequested();
    }
    void StopMatch() override {
        if (auto session = GameNetworkManager::Instance())
            session->StopMatch();
    }
    std::string CurrentGameserverVersion() override {
        auto session = GameNetworkManager::Instance();
        return session ? session->CurrentGameserverVersion() : std::string();
    }
};
