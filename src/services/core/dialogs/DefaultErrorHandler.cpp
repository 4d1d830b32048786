#include "services/core/dialogs/DefaultErrorHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultErrorHandler) {}

namespace {

struct Dialog {
    // Ok: no dialog.
    ResultCode ErrorCode = ResultCode::Ok;
    std::string Endpoint;
    int32_t RetryDelaySeconds = 0;
    bool ShowsRetryButton = false;
    std::function<void()> Completed;
    // When the player saw it first, in real seconds; 0: not yet.
    double ShownSince = 0;

    int SecondsLeft() const { return RetryDelaySeconds - static_cast<int>(GameTime::RealSinceStart() - ShownSince); }
    std::string ButtonText() const {
        if (RetryDelaySeconds == 0)
            return ShowsRetryButton ? "Retry" : "Ok";
        return SecondsLeft() > 0 ? "Retry (" + std::to_string(SecondsLeft()) + ")" : "Retry";
    }
};
ClassWide<Dialog> dialog;

}  // namespace

void DefaultErrorHandler::ErrorHandler(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                                       bool showRetryButton, std::function<void()> completedCallback) {
    Log::Warning("Default Error Handler: " + ToString(errorCode));
    *dialog = {errorCode, endpoint, retryDelaySeconds, showRetryButton, std::move(completedCallback)};
}

bool DefaultErrorHandler::IsActive() {
    return dialog->ErrorCode != ResultCode::Ok;
}

void DefaultErrorHandler::GuiPass() {
    if (!IsActive())
        return;
    if (dialog->ShownSince == 0)
        dialog->ShownSince = GameTime::RealSinceStart();

    DialogBox box({300, 160});
    box.Text("DEFAULT ERROR HANDLER");
    box.Text(ToString(dialog->ErrorCode));
    box.Text(dialog->Endpoint);
    bool isClicked = box.Button(dialog->ButtonText(), dialog->SecondsLeft() <= 0);
    if (!isClicked)
        return;
    dialog->ErrorCode = ResultCode::Ok;
    if (auto completed = std::exchange(dialog->Completed, nullptr))
        completed();
}
