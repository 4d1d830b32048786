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

// The button can be pressed after the delay: 0, or 3 where it tries again. The callback runs when it was.
using ErrorHandler = std::function<void(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                                        bool showRetryButton, std::function<void()> completedCallback)>;
using ProgressHandler = std::function<void(ProgressCode progressCode)>;
// Texts are localisation keys. The answer comes with the language that the player has chosen meanwhile, such as "en".
using UserChoiceHandler =
    std::function<void(const std::string& titleText, const std::string& descriptionText,
                       const std::string& firstOptionText, const std::string& secondOptionText,
                       std::function<void(UserChoice choice, const std::string& language)> selectionCallback)>;
using LegalChoiceHandler = std::function<void(const std::string& docName, const std::string& docUrl,
                                              std::function<void(bool accepted)> completedCallback)>;
using ProfileChoiceHandler = std::function<void(
    const std::string& titleText, const std::string& descriptionText, const ProfileForOuidResponse& profile1,
    const ProfileForOuidResponse& profile2, std::function<void(UserChoice choice)> selectionCallback)>;
using LoginHandler = std::function<void(const std::string& titleText, const std::string& descriptionText,
                                        std::function<void(const UsernameAndPassword& credentials)> callback)>;
using ServiceUnavailableHandler = std::function<void(ServiceEnum service)>;
using DisconnectHandler =
    std::function<void(ServiceEnum service, DisconnectReason reason, float secondsToAllowReconnect)>;

struct ServiceHandlers {
    ErrorHandler Error;
    ProgressHandler Progress;
    UserChoiceHandler UserChoice;
    LegalChoiceHandler LegalChoice;
    ProfileChoiceHandler ProfileChoice;
    LoginHandler Login;
    ServiceUnavailableHandler ServiceUnavailable;
    DisconnectHandler Disconnect;
};
