#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

// Tells the player, for the services, that a call has failed. Where it can be tried again, the button comes alive after
// a few seconds.
class ErrorHandler : public Component, public ServiceDialog {
    DESCRIBED(ErrorHandler, Component)

public:
    static void OnError(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                        bool showRetryButton, std::function<void()> completedCallback);

    void AddTo(ServiceHandlers& handlers) override { handlers.Error = &OnError; }

private:
    static void ShowUpgradeClientWin();
};
