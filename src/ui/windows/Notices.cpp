#include "ui/windows/Notices.h"

#include "services/core/LostAnswers.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

namespace Notices {

void Tell(Message notice) {
    notice.ShowCloseBtn = notice.ClickingBackgroundTriggersHide = true;
    Insist(std::move(notice));
}

void Tell(const std::string& titleKey, const std::string& body, UIPopupWindow::GenericImageType image) {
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
static Message FailureOf(const std::string& titleKey, const std::string& body) {
    const bool isKnown = !LostAnswers::WasLast();
    return {.TitleText = Localized(isKnown ? titleKey : "error.generic.title"),
            .BodyText = isKnown ? body : Localized("error.generic.checkInternet", ""),
            .TellsOfFailure = true};
}

void TellOfFailure(const std::string& titleKey, const std::string& body) {
    Tell(FailureOf(titleKey, body));
}

void InsistOnFailure(const std::string& titleKey, const std::string& body) {
    Insist(FailureOf(titleKey, body));
}

void Ask(Message question) {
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
