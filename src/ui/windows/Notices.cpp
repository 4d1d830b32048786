#include "ui/windows/Notices.h"

#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

namespace Notices {
namespace {

void Show(const std::string& titleKey, const std::string& body, UIPopupWindow::Message form) {
    form.TitleText = Localized(titleKey);
    form.BodyText = body;
    form.ConfirmBtnText = Localized("common.dialog.ok");
    WinManager::Instance()->Popup()->Show(form);
}

}  // namespace

void Tell(const std::string& titleKey, const std::string& body, UIPopupWindow::GenericImageType image) {
    Show(titleKey, body, {.ImageType = image, .ShowCloseBtn = true, .ClickingBackgroundTriggersHide = true});
}

void Insist(const std::string& titleKey, const std::string& body) {
    Show(titleKey, body, {});
}

void TellOfFailure(const std::string& titleKey, const std::string& body) {
    Show(titleKey, body, {.ShowCloseBtn = true, .ClickingBackgroundTriggersHide = true, .TellsOfFailure = true});
}

void InsistOnFailure(const std::string& titleKey, const std::string& body) {
    Show(titleKey, body, {.TellsOfFailure = true});
}

}  // namespace Notices
