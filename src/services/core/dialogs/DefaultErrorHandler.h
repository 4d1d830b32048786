#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/ResultCode.h"

// One of the `PlainDialogs`: shows an error, and calls back once the player has closed it.
class DefaultErrorHandler : public Component {
    DESCRIBED(DefaultErrorHandler, Component)

public:
    static void ErrorHandler(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                             bool showRetryButton, std::function<void()> completedCallback);
    static bool IsActive();

private:
    void GuiPass() override;
};
