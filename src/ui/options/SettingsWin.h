#pragma once

#include <array>
#include <vector>

#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"

class TabGroup;

// Shows the player's settings. Each control changes its setting at once; saving them is up to whoever opened the
// window.
class SettingsWin : public Component {
    DESCRIBED(SettingsWin, Component)

public:
    NESTED_ENUM(SettingsTab, int32_t, Video, Audio, Preferences);

    // Raised when the controls show the settings as they are now.
    Event<> OnUiUpdated;

    void UpdateUi();
    // The first and last control of the tab that is shown.
    Ref<Selectable> GetActivePanelTopSelectable() const;
    Ref<Selectable> GetActivePanelBottomSelectable() const;

private:
    void Created() override;
    void Enabled() override;

    void FindResolutions();
    // -1 = not there.
    int IndexOf(const Screen::Resolution& size) const;
    void ShowResolutionChoice();
    void ShowQualityNames();
    void ListenToControls();

    void HandleOnTabSelected(int tabIndex);
    void HandleResolutionChanged(int index);
    void HandleRunWindowedChanged(bool isWindowed);
    int LargestResolution() const { return static_cast<int>(_uniqueResolutions.size()) - 1; }

    Ref<Dropdown> _resolutionDropdown;
    Ref<SceneObject> _resolutionDropdownContainer;
    Ref<Dropdown> _qualityDropdown;
    Ref<Toggle> _runWindowedToggle;
    Ref<Slider> _masterVolumeSlider;
    Ref<Toggle> _muteMasterVolumeToggle;
    Ref<Slider> _musicSlider;
    Ref<Toggle> _muteMusicToggle;
    Ref<Toggle> _playSoundInBackgroundToggle;
    Ref<Toggle> _allowSpectateToggle;
    Ref<Toggle> _autoMuteEmotesToggle;
    Ref<Toggle> _subtitlesToggle;
    Ref<Toggle> _doubleTapConfirmToggle;
    Ref<SceneObject> _inputContainer;
    Ref<Toggle> _useTouchInputToggle;
    Ref<TabGroup> _tabNavigation;
    // By SettingsTab.
    std::vector<Ref<SceneObject>> _tabPanels;
    Ref<SceneObject> _videoButton;

    SettingsTab _activeTabIndex = SettingsTab::Video;
    std::array<Ref<Selectable>, 3> _tabPanelTopSelectable;
    std::array<Ref<Selectable>, 3> _tabPanelBottomSelectable;
    // Changes of the controls come from the settings, not from the player.
    bool _updatingUi = false;
    std::vector<Screen::Resolution> _uniqueResolutions;
};
