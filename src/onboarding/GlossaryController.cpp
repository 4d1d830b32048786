/*
 * Loads the glossary window, shows it in the popup and remembers both in _shown, which hiding and
 * the visibility check read.
 */
#include "onboarding/GlossaryController.h"

#include "engine/Bound.h"
#include "onboarding/glossary/GlossaryWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

void GlossaryController::ShowGlossaryWindow() {
    // The lambda holds its own share of _shown, so it can still write there if the controller is
    // gone when the window arrives.
    auto open = [shown = _shown](SceneObject& object) {
        GlossaryWin* window = object.GetComponent<GlossaryWin>().Get();
        Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
        *shown = {window, popup};
        popup->SetTitleText(Localized("com.gorsefendigital.brisel.data.glossary.title"));
        popup->SetConfirmButtonText(Localized("common.dialog.ok"));
        // Stops the card animation when the dialog begins to hide, whichever way it is closed.
        popup->SetBeginHideCallback(Bound(window, [window] { window->PlayCardRefAnimation(false); }));
        popup->Show(UIPopupWindow::Content{
            .Object = &object, .ShowCloseBtn = true, .ShowConfirmBtn = true, .ClickingBackgroundTriggersHide = true});
        WinManager::Instance()->SetWindowAsLastSibling(popup->Object());
        window->PlayCardRefAnimation(true);
    };
    WinManager::Instance()->ShowWindow("GlossaryWin", open);
}

void GlossaryController::HideGlossaryWin() {
    // The popup is forgotten before it is hidden, so a second call does nothing until the glossary
    // has been opened again.
    if (IsGlossaryWinVisible() && _shown->Popup)
        std::exchange(_shown->Popup, nullptr)->Hide();
}

bool GlossaryController::IsGlossaryWinVisible() const {
    return _shown->Window && _shown->Window->Object().IsActive();
}
