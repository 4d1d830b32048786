/*
 * Keeps one error in errorDialog, which ErrorHandler replaces as a whole and GuiPass draws until
 * its button is clicked. ErrorCode doubles as the mark that a dialog is open, so an error reported
 * as Ok would show nothing and never call back.
 */
#include "services/core/dialogs/DefaultErrorHandler.h"

#include <utility>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultErrorHandler) {}

namespace {

struct ErrorDialog {
    // Ok while no dialog is shown.
    ResultCode ErrorCode = ResultCode::Ok;
    std::string Endpoint;
    int32_t RetryDelaySeconds = 0;
    bool ShowsRetryButton = false;
    std::function<void()> Completed;
    // When the player saw it first, in real seconds; 0: not yet.
    double ShownSince = 0;

    // Whole elapsed seconds are subtracted, so the full delay has to pass: with 5 seconds, 3.4
    // elapsed leaves 2, and 4.9 still leaves 1.
    int SecondsLeft() const { return RetryDelaySeconds - static_cast<int>(GameTime::RealSinceStart() - ShownSince); }
    // ShowsRetryButton matters only without a delay; with one, the button is always a retry.
    std::string ButtonText() const {
        if (RetryDelaySeconds == 0)
            return ShowsRetryButton ? "Retry" : "Ok";
        return SecondsLeft() > 0 ? "Retry (" + std::to_string(SecondsLeft()) + ")" : "Retry";
    }
};
ClassWide<ErrorDialog> errorDialog;

}  // namespace

void DefaultErrorHandler::ErrorHandler(ResultCode errorCode, const std::string& endpoint, int32_t retryDelaySeconds,
                                       bool showRetryButton, std::function<void()> completedCallback) {
    Log::Warning("Default Error Handler: " + ToString(errorCode));
    *errorDialog = {errorCode, endpoint, retryDelaySeconds, showRetryButton, std::move(completedCallback)};
}

bool DefaultErrorHandler::IsActive() {
    return errorDialog->ErrorCode != ResultCode::Ok;
}

void DefaultErrorHandler::GuiPass() {
    if (!IsActive())
        return;
    if (errorDialog->ShownSince == 0)
        errorDialog->ShownSince = GameTime::RealSinceStart();

    DialogBox box({300, 160});
    box.Text("DEFAULT ERROR HANDLER");
    box.Text(ToString(errorDialog->ErrorCode));
    box.Text(errorDialog->Endpoint);
    bool isClicked = box.Button(errorDialog->ButtonText(), errorDialog->SecondsLeft() <= 0);
    if (!isClicked)
        return;
    // The dialog is closed and its callback taken out before the call, because the callback may
    // report another error, which clearing afterwards would wipe out.
    errorDialog->ErrorCode = ResultCode::Ok;
    if (auto completed = std::exchange(errorDialog->Completed, nullptr))
        completed();
}
