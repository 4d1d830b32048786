/*
 * Runs the settings dialog from opening to saving. The phase tells which dialog is waiting for an
 * answer: opening leads to Open, and OK leads either straight to Closed or, if the picture
 * changed, through ConfirmingPicture. Changes are made in the shared settings manager while the
 * player edits, so opening takes a backup first and Cancel reverts. A changed picture is applied
 * at once but saved only after the player confirms it.
 */
#include "ui/options/SettingsController.h"

#include "engine/ui/Button.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/options/SettingsWin.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

static void FollowWindow() {
    if (!PlatformUtils::IsMobilePlatform() && !PlatformUtils::IsConsolePlatform())
        SettingsManager::Instance()->FollowWindow();
}

// Settings that are still open when their scene ends count as confirmed, but for a picture that nobody has seen yet.
SettingsController::~SettingsController() {
    // The phase keeps a closed dialog from reverting and saving once more. The manager is checked
    // because it may already be gone when the scene ends.
    if (_phase != Phase::Closed && SettingsManager::Instance())
        HandleOnSettingsCancel();
}

void SettingsController::ShowSettingsWindow(SceneObject& window) {
    // The settings are open already, but the options have come to lie over them.
    if (_popup)
        return WinManager::Instance()->SetWindowAsLastSibling(_popup->Object());
    if (!_settingsWin)
        _settingsWin = window.GetComponent<SettingsWin>();
    SettingsManager::Instance()->BackupSettings();
    FollowWindow();

    _phase = Phase::Open;
    Ref<UIPopupWindow> popup = _popup = WinManager::Instance()->Popup();
    // The settings panel is used again for the next dialog, so the handler of the last one has to
    // go, or it would go on linking to a dialog that is no longer ours.
    _settingsWin->OnUiUpdated.RemoveAll();
    _settingsWin->OnUiUpdated.Add(&*popup, [this, popup] { LinkNavigation(*popup); });

    popup->Object().SetActive(true);
    popup->SetTitleText(Localized("options.menu.button.settings"));
    popup->SetConfirmButtonText(Localized("common.dialog.ok"));
    popup->SetCancelButtonText(Localized("common.dialog.cancel"));
    popup->SetConfirmCallback([this] { HandleOnSettingsOk(); });
    popup->SetCancelCallback([this] {
        _phase = Phase::Closed;
        FollowWindow();
        SettingsManager::Instance()->RevertSettings();
    });
    // Dropping the dialog here lets the next call open a new one instead of raising this one.
    popup->SetHideCallback([this] { _popup = nullptr; });
    popup->Show({.Object = &window,
                 .ShowConfirmBtn = true,
                 .ShowCancelBtn = true,
                 .EscapeCancels = true,
                 .DefaultSelectable = &_settingsWin->GetActivePanelTopSelectable()->Object()});
    // Raised by hand once the buttons are set up, so that the panel and the dialog are linked
    // before the player changes a tab.
    _settingsWin->OnUiUpdated();
    WinManager::Instance()->SetWindowAsLastSibling(popup->Object());
}

// Joins the lowest control of the active tab with the dialog's buttons, in both directions. That
// control differs by tab, hence the call after each update of the panel.
void SettingsController::LinkNavigation(UIPopupWindow& popup) const {
    Ref<Selectable> bottom = _settingsWin->GetActivePanelBottomSelectable();
    // In the other directions it leads where it did.
    Navigation navigation = bottom->Navigation();
    navigation.Down = popup.GetLeftMostButton();
    bottom->SetNavigation(navigation);
    popup.UpdateButtonNavigation(bottom, bottom);
}

void SettingsController::HandleOnSettingsOk() {
    SettingsManager& settings = *SettingsManager::Instance();
    _phase = Phase::Closed;
    FollowWindow();
    if (!settings.AreVideoSettingsModified()) {
        settings.SaveSettings();
        return;
    }
    // Applied but not saved yet: that waits for HandleOnSettingsConfirm, while a refusal or ten
    // seconds without an answer lead to HandleOnSettingsCancel.
    settings.ApplySettings();
    _phase = Phase::ConfirmingPicture;
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->Show({.TitleText = Localized("display.settings.title"),
                 .TopBodyText = Localized("display.settings.doyouwant.text"),
                 .BodyText = Localized("display.settings.revert.text"),
                 .ConfirmBtnText = Localized("display.settings.keepchanges"),
                 .CancelBtnText = Localized("display.settings.revert"),
                 .ConfirmCallback = [this] { HandleOnSettingsConfirm(); },
                 .CancelCallback = [this] { HandleOnSettingsCancel(); }});
    popup->StartProgressQuorrin(VideoChangeRevertDuration_, [this, popup] {
        popup->Hide();
        HandleOnSettingsCancel();
    });
}

void SettingsController::HandleOnSettingsConfirm() {
    _phase = Phase::Closed;
    SettingsManager::Instance()->ApplySettings();
    SettingsManager::Instance()->SaveSettings();
}

void SettingsController::HandleOnSettingsCancel() {
    // Reads the old phase and closes in one step. Open is what the destructor finds if the dialog
    // was never answered; after OK the window is being followed already.
    if (std::exchange(_phase, Phase::Closed) == Phase::Open)
        FollowWindow();
    SettingsManager::Instance()->RevertVideoSettings();
    SettingsManager::Instance()->SaveSettings();
}
