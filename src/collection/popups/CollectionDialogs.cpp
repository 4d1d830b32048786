/*
 * Builds the collection's shared dialogs on Notices, with Warn as the general question and
 * WarnOfGemOverflow as a use of it with fixed texts; a confirmed action is put off by one frame.
 */
#include "collection/popups/CollectionDialogs.h"

#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

namespace CollectionDialogs {

// Takes the action by value, so that the waiting routine owns a copy and does not depend on the
// dialog's callback, which has returned by then.
static Routine InNextFrame(std::function<void()> action) {
    co_await NextFrame();
    action();
}

void TellSaveFailed() {
    Notices::TellOfFailure("deckbuilder.ui.saveFailed.header", Localized("deckbuilder.ui.saveFailed.body"));
}

void Warn(const std::string& titleKey, const std::string& body, std::function<void()> onConfirmed) {
    Notices::Ask(
        {.TitleText = Localized(titleKey),
         .BodyText = body,
         .ConfirmBtnText = Localized("common.dialog.ok"),
         .CancelBtnText = Localized("common.dialog.cancel"),
         .AwaitsStillHands = true,
         .ConfirmCallback = [onConfirmed] { WinManager::Instance()->StartRoutine(InNextFrame(onConfirmed)); }});
}

void WarnOfGemOverflow(std::function<void()> onConfirmed) {
    Warn("currency.overflowConfirm.title", Localized("currency.overflowConfirm.message"), std::move(onConfirmed));
}

}  // namespace CollectionDialogs
