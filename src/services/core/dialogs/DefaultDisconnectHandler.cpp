/*
 * Shows a lost connection and reboots the client when the player clicks. DisconnectHandler fills
 * the shared dialog state, and GuiPass draws from it, first with a countdown and then with the
 * reason.
 */
#include "services/core/dialogs/DefaultDisconnectHandler.h"

#include <algorithm>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultDisconnectHandler) {}

namespace {

struct Dialog {
    bool IsActive = false;
    DisconnectReason Reason = DisconnectReason::IdleDisconnect;
    // In real seconds.
    double ReconnectAllowedTime = 0;

    // Cuts off fractions and never goes below 0. With reconnecting allowed at 20.0, a time of 17.3
    // gives 2, and 19.2 already gives 0.
    int SecondsLeft() const {
        return static_cast<int>(std::max(ReconnectAllowedTime - GameTime::RealSinceStart(), 0.0));
    }
};
ClassWide<Dialog> dialog;

}  // namespace

// The time to wait is turned into a fixed point in time, so GuiPass needs no counter of its own.
void DefaultDisconnectHandler::DisconnectHandler(ServiceEnum, DisconnectReason reason, float secondsToAllowReconnect) {
    *dialog = {true, reason, GameTime::RealSinceStart() + secondsToAllowReconnect};
}

bool DefaultDisconnectHandler::IsActive() {
    return dialog->IsActive;
}

void DefaultDisconnectHandler::GuiPass() {
    if (!IsActive())
        return;
    int left = dialog->SecondsLeft();
    DialogBox box({300, 80});
    if (left > 0)
        box.Text(Format("You've been disconnected. Click to re-connect in {0} seconds.", left));
    else
        box.Text(Format("You've been disconnected ({0}). Click to re-connect.", dialog->Reason));
    bool isClicked = box.Button("Reconnect Now", left == 0);
    if (!isClicked)
        return;
    dialog->IsActive = false;
    ServicesManager::RebootApplication();
}
