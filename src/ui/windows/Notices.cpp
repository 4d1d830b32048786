#include "ui/windows/Notices.h"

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

void TellOfFailure(const std::string& titleKey, const std::string& body) {
    Tell({.TitleText = Localized(titleKey), .BodyText = body, .TellsOfFailure = true});
}

void InsistOnFailure(const std::string& titleKey, const std::string& body) {
    Insist({.TitleText = Localized(titleKey), .BodyText = body, .TellsOfFailure = true});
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
