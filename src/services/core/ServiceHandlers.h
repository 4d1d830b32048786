#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/Enum.h"
#include "services/core/AvailabilityManager.h"
#include "services/core/ProfileRecords.h"
#include "services/core/ResultCode.h"

// How the services speak to the player. Windows of a later floor install themselves with ServicesManager::SetHandlers;
// until then plain dialogs stand in.

ENUM(DisconnectReason, int32_t, IdleDisconnect, LoggedInElsewhere, ServicesDown);
ENUM(ProgressCode, int32_t, None, FetchConfig, AuthDev, AuthSteam, AuthOrvo, AuthiOS, AuthAndroid, Connecting,
     SavingDeck, DeliveringPackage);
ENUM(UserChoice, int32_t, Option_1, Option_2, Cancel);

struct UsernameAndPassword {
    std::string username;
    std::string password;
};

struct ServiceHandlers {
    // The dialog has one button, to retry or just to confirm. It can be pressed once the delay is over, and then the
    // callback runs.
    std::function<void(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                       bool showRetryButton, std::function<void()> completedCallback)>
        Error;
    std::function<void(ProgressCode progressCode)> Progress;
    // Texts are localisation keys. The answer comes with the language that the player has chosen meanwhile, such as
    // "en".
    std::function<void(const std::string& titleText, const std::string& descriptionText,
                       const std::string& firstOptionText, const std::string& secondOptionText,
                       std::function<void(::UserChoice choice, const std::string& language)> selectionCallback)>
        UserChoice;
    std::function<void(const std::string& docName, const std::string& docUrl,
                       std::function<void(bool accepted)> completedCallback)>
        LegalChoice;
    std::function<void(const std::string& titleText, const std::string& descriptionText,
                       const ProfileForOuidResponse& profile1, const ProfileForOuidResponse& profile2,
                       std::function<void(::UserChoice choice)> selectionCallback)>
        ProfileChoice;
    // Both texts as the player has typed them, perhaps empty.
    std::function<void(const std::string& titleText, const std::string& descriptionText,
                       std::function<void(const UsernameAndPassword& credentials)> callback)>
        Login;
    std::function<void(ServiceEnum service)> ServiceUnavailable;
    std::function<void(ServiceEnum service, DisconnectReason reason, float secondsToAllowReconnect)> Disconnect;
};
