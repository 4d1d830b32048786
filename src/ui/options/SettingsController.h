#pragma once

#include "engine/SceneObject.h"

class SettingsWin;
class UIPopupWindow;

// Shows the settings in a dialog. OK saves them, Cancel brings the old ones back; a new picture must be confirmed, lest
// a player who sees nothing is stuck with it.
class SettingsController {
public:
    static constexpr float VideoChangeRevertDuration_ = 10;

    void ShowSettingsWindow(SceneObject& window);
    // Also while the new picture waits to be confirmed.
    bool IsSettingsWinVisible() const;

    void HandleOnSettingsOk();
    void HandleOnSettingsConfirm();
    void HandleOnSettingsCancel();

private:
    void LinkNavigation(UIPopupWindow& popup) const;

    Ref<SettingsWin> _settingsWin;
    bool _isConfirmationPopupVisible = false;
};
