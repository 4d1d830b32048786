#pragma once

#include "engine/SceneObject.h"

class SettingsWin;
class UIPopupWindow;

// Shows the settings in a dialog. OK saves them, Cancel brings the old ones back; a new picture must be confirmed, lest
// a player who sees nothing is stuck with it.
class SettingsController {
public:
    static constexpr float VideoChangeRevertDuration_ = 10;

    SettingsController() = default;
    SettingsController(const SettingsController&) = delete;
    ~SettingsController();

    void ShowSettingsWindow(SceneObject& window);
    // Also true while the new picture waits to be confirmed.
    bool IsSettingsWinVisible() const { return _phase != Phase::Closed; }

    // Saves the settings, or shows the new picture and asks whether to keep it.
    void HandleOnSettingsOk();
    // Keeps the new picture.
    void HandleOnSettingsConfirm();
    // Brings the old picture back, and saves all other settings.
    void HandleOnSettingsCancel();

private:
    enum class Phase { Closed, Open, ConfirmingPicture };

    void LinkNavigation(UIPopupWindow& popup) const;

    Ref<SettingsWin> _settingsWin;
    // None while the settings are closed: dialogs are lent to others afterwards.
    Ref<UIPopupWindow> _popup;
    Phase _phase = Phase::Closed;
};
