/*
 * Completes messages with button texts and shows them in the popup window. The forms that take a
 * key build a Message and call those that take one; Tell ends in Insist and Offer in Ask, and
 * these two show the popup. Failures first pass through FailureOf, which may replace their words.
 */
#include "ui/windows/Notices.h"

#include "services/core/LostAnswers.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

namespace Notices {

void Tell(Message notice) {
    // Overrides what the caller has set, while Insist leaves both flags as they come.
    notice.ShowCloseBtn = notice.ClickingBackgroundTriggersHide = true;
    Insist(std::move(notice));
}

void Tell(const std::string& titleKey, const std::string& body, UIPopupWindow::GenericImageType image) {
    // Only the title is a key; the body must already be in the player's language.
    Tell({.TitleText = Localized(titleKey), .BodyText = body, .ImageType = image});
}

void Insist(Message notice) {
    if (notice.ConfirmBtnText.empty())
        notice.ConfirmBtnText = Localized("common.dialog.ok");
    WinManager::Instance()->Popup()->Show(notice);
}

void Insist(const std::string& titleKey, const std::string& body) {
    Insist({.TitleText = Localized(titleKey), .BodyText = body});
}

// When no answer was heard, the backend may have done what was asked, so the text doesn't say that it failed.
static Message FailureOf(Message notice) {
    if (!LostAnswers::WasLast())
        return notice;
    // Title and texts are replaced, but buttons, image and ways to close remain the caller's.
    notice.TitleText = Localized("error.generic.title");
    notice.TopBodyText.clear();
    notice.BodyText = Localized("error.generic.checkInternet", "");
    return notice;
}

void TellOfFailure(Message notice) {
    Tell(FailureOf(std::move(notice)));
}

void TellOfFailure(const std::string& titleKey, const std::string& body) {
    TellOfFailure({.TitleText = Localized(titleKey), .BodyText = body});
}

void InsistOnFailure(Message notice) {
    Insist(FailureOf(std::move(notice)));
}

void InsistOnFailure(const std::string& titleKey, const std::string& body) {
    InsistOnFailure({.TitleText = Localized(titleKey), .BodyText = body});
}

void Ask(Message question) {
    // Each button is filled in on its own, so a message may name one and leave the other as Yes or
    // No.
    if (question.ConfirmBtnText.empty())
        question.ConfirmBtnText = Localized("common.dialog.yes");
    if (question.CancelBtnText.empty())
        question.CancelBtnText = Localized("common.dialog.no");
    WinManager::Instance()->Popup()->Show(question);
}

void Offer(Message question) {
    question.ShowCloseBtn = question.ClickingBackgroundTriggersHide = true;
    Ask(std::move(question));
}

}  // namespace Notices
