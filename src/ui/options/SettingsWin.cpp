/*
 * Shows the user's settings on tabs and writes each change straight into the settings manager,
 * which holds the values; the panel itself keeps only the active tab and the list of resolutions
 * on offer. Data runs both ways, so UpdateUi raises a flag while it fills the controls, and the
 * listeners ignore what they hear meanwhile. Resolution and window mode depend on each other, so a
 * change of either rebuilds the resolution list. Mobile platforms get fewer controls and no video
 * tab.
 */
#include "ui/options/SettingsWin.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "ui/PlatformUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(SettingsWin, _resolutionDropdown, _resolutionDropdownContainer, _qualityDropdown, _runWindowedToggle,
         _masterVolumeSlider, _muteMasterVolumeToggle, _musicSlider, _muteMusicToggle, _playSoundInBackgroundToggle,
         _allowSpectateToggle, _autoMuteEmotesToggle, _subtitlesToggle, _doubleTapConfirmToggle, _inputContainer,
         _useTouchInputToggle, _tabNavigation, _tabPanels, _videoButton);

static constexpr int SmallestWidth = 1024;

static SettingsManager& UserSettings() {
    return *SettingsManager::Instance();
}

// Leaves everything but width and height out of account, so modes that differ only in something
// else count as one.
static bool HasSameSize(const Screen::Resolution& one, const Screen::Resolution& other) {
    return one.Width == other.Width && one.Height == other.Height;
}

template <class T>
static void SetActive(const Ref<T>& control, bool isActive) {
    control->Object().SetActive(isActive);
}

void SettingsWin::Created() {
    ListenToControls();
    // Both lists are indexed by the number of the tab, so their entries have to stay in the order
    // of the tabs.
    _tabPanelTopSelectable = {_resolutionDropdown, _masterVolumeSlider, _allowSpectateToggle};
    // The last control has to be one that is visible, as the dialog's buttons lead up to it.
    // UpdateUi hides the background sound toggle on mobile platforms.
    Ref<Toggle> lastOfAudio = PlatformUtils::IsMobilePlatform() ? _muteMusicToggle : _playSoundInBackgroundToggle;
    _tabPanelBottomSelectable = {_runWindowedToggle, lastOfAudio, _subtitlesToggle};
}

// Those that the screen can take: with a second one beside it, a full screen keeps its own resolution.
void SettingsWin::FindResolutions() {
    const bool isFullScreen = UserSettings().GetSettings().IsFullScreen;
    _uniqueResolutions.clear();
    for (const Screen::Resolution& resolution : Screen::Resolutions()) {
        // In a window each size is available. On a full screen, a size counts only if fitting it
        // to the screen gives the same size back.
        const bool isAvailable = !isFullScreen || HasSameSize(Screen::Fit(resolution, true), resolution);
        // Looking into the list while it grows drops repetitions: if the screen names 1920 x 1080
        // twice, the second finds the first and is left out. A size of 800 x 600 fails on its
        // width.
        if (isAvailable && resolution.Width >= SmallestWidth && IndexOf(resolution) < 0)
            _uniqueResolutions.push_back(resolution);
    }
}

// Gives -1 for a size that is not in the list, which callers test for before they use it as an
// index.
int SettingsWin::IndexOf(const Screen::Resolution& size) const {
    auto found = std::ranges::find_if(_uniqueResolutions, [&](const auto& known) { return HasSameSize(known, size); });
    return found == _uniqueResolutions.end() ? -1 : static_cast<int>(found - _uniqueResolutions.begin());
}

void SettingsWin::ListenToControls() {
    _tabNavigation->OnTabSelected.Add(this, &SettingsWin::HandleOnTabSelected);

    // Wraps each handler in the check of the flag. Without it, filling the controls could write
    // settings back, and the resolution and window handlers could change the picture just because
    // the panel was shown.
    auto listen = [this](const auto& control, auto change) {
        control->OnValueChanged.Add(this, [this, change](auto value) {
            if (!_updatingUi)
                change(value);
        });
    };
    listen(_resolutionDropdown, [this](int index) { HandleResolutionChanged(index); });
    // The position in the dropdown is taken as the quality itself, so the names have to be in the
    // order of the enum.
    listen(_qualityDropdown,
           [](int quality) { UserSettings().SetQuality(static_cast<SettingsData::VideoQuality>(quality)); });
    listen(_runWindowedToggle, [this](bool isWindowed) { HandleRunWindowedChanged(isWindowed); });
    listen(_masterVolumeSlider, [](float volume) { UserSettings().SetMasterVolume(volume); });
    listen(_muteMasterVolumeToggle, [](bool isMuted) { UserSettings().SetIsMasterVolumeMuted(isMuted); });
    listen(_musicSlider, [](float volume) { UserSettings().SetMusicVolume(volume); });
    listen(_muteMusicToggle, [](bool isMuted) { UserSettings().SetIsMusicMuted(isMuted); });
    listen(_playSoundInBackgroundToggle, [](bool plays) { UserSettings().SetIsPlaySoundInBackground(plays); });
    listen(_allowSpectateToggle, [](bool allows) { UserSettings().SetAllowSpectate(allows); });
    listen(_autoMuteEmotesToggle, [](bool mutes) { UserSettings().SetAutoMuteOpponentEmotes(mutes); });
    listen(_subtitlesToggle, [](bool shows) { UserSettings().SetShowSubtitles(shows); });
    listen(_useTouchInputToggle, [](bool uses) { UserSettings().SetUseTouchInput(uses); });
    listen(_doubleTapConfirmToggle, [](bool confirms) { UserSettings().DoubleTapToEndTurn().SetValue(confirms); });
}

void SettingsWin::Enabled() {
    // The names come first, because UpdateUi picks one of them by its position.
    ShowQualityNames();
    if (PlatformUtils::IsMobilePlatform()) {
        _videoButton->SetActive(false);
        if (_activeTabIndex == SettingsTab::Video) {
            _tabNavigation->ActivateNextTab();
            // The toggle of a hidden tab does not go off by itself.
            _videoButton->GetComponent<Toggle>()->SetOn(false);
        }
    }
    UpdateUi();
}

// Written anew each time, because the window outlives a change of language.
void SettingsWin::ShowQualityNames() {
    std::vector<std::string> names;
    for (std::string_view key : SettingsData::VideoQualityLocKeys)
        names.push_back(Localized(std::string(key)));
    _qualityDropdown->ClearOptions();
    _qualityDropdown->AddOptions(names);
    _qualityDropdown->RefreshShownValue();
}

void SettingsWin::UpdateUi() {
    // The flag stays up until the listeners of OnUiUpdated have run, so controls that they touch
    // write no settings either.
    _updatingUi = true;
    auto activeTab = static_cast<size_t>(_activeTabIndex);
    for (size_t tab = 0; tab < _tabPanels.size(); tab++)
        _tabPanels[tab]->SetActive(tab == activeTab);

    const SettingsData settings = UserSettings().GetSettings();
    bool isMobile = PlatformUtils::IsMobilePlatform();
    SetActive(_playSoundInBackgroundToggle, !isMobile);
    _playSoundInBackgroundToggle->SetOn(settings.IsPlaySoundInBackground);
    _resolutionDropdownContainer->SetActive(!isMobile);
    ShowResolutionChoice();
    _qualityDropdown->SetValue(static_cast<int>(settings.Quality));
    SetActive(_runWindowedToggle, !isMobile);
    // The setting is stored as full screen but shown as windowed, hence the negation here and in
    // HandleRunWindowedChanged.
    _runWindowedToggle->SetOn(!settings.IsFullScreen);

    _masterVolumeSlider->SetValue(settings.MasterVolume);
    _muteMasterVolumeToggle->SetOn(settings.IsMasterVolumeMuted);
    _musicSlider->SetValue(settings.MusicVolume);
    _muteMusicToggle->SetOn(settings.IsMusicMuted);

    _inputContainer->SetActive(!isMobile);
    SetActive(_useTouchInputToggle, !isMobile);
    _useTouchInputToggle->SetOn(settings.UseTouchInput);
    // Confirming by a double tap is offered on mobile platforms only, the choice of touch input
    // everywhere else.
    SetActive(_doubleTapConfirmToggle, isMobile);
    _doubleTapConfirmToggle->SetOn(UserSettings().DoubleTapToEndTurn());
    _allowSpectateToggle->SetOn(settings.AllowSpectate);
    _autoMuteEmotesToggle->SetOn(settings.AutoMuteEmotes);
    _subtitlesToggle->SetOn(settings.ShowSubtitles);

    // Comes after the panels were switched, so that the selected control lies on the visible one.
    GetActivePanelTopSelectable()->Select();
    OnUiUpdated();
    _updatingUi = false;
}

void SettingsWin::ShowResolutionChoice() {
    // Rebuilds the list of sizes and the dropdown together, because HandleResolutionChanged uses a
    // position in the one as an index into the other.
    const Screen::Resolution chosen = UserSettings().ResolutionHere();
    FindResolutions();
    // A window has any size that the player gave it.
    if (IndexOf(chosen) < 0)
        _uniqueResolutions.insert(_uniqueResolutions.begin(), chosen);

    std::vector<std::string> names;
    for (const Screen::Resolution& resolution : _uniqueResolutions)
        names.push_back(Format("{0} x {1}", resolution.Width, resolution.Height));
    _resolutionDropdown->ClearOptions();
    _resolutionDropdown->AddOptions(names);
    // Set silently because this also runs from the change handlers, when the flag is down; a
    // change event would lead back into HandleResolutionChanged.
    _resolutionDropdown->SetValueSilently(IndexOf(chosen));
}

Ref<Selectable> SettingsWin::GetActivePanelTopSelectable() const {
    return _tabPanelTopSelectable[static_cast<size_t>(_activeTabIndex)];
}

Ref<Selectable> SettingsWin::GetActivePanelBottomSelectable() const {
    return _tabPanelBottomSelectable[static_cast<size_t>(_activeTabIndex)];
}

void SettingsWin::HandleOnTabSelected(int tabIndex) {
    _activeTabIndex = static_cast<SettingsTab>(tabIndex);
    // Besides switching the panel, this selects its top control and has the dialog link to its
    // lowest one.
    UpdateUi();
}

// The largest one always fills the screen.
void SettingsWin::HandleResolutionChanged(int index) {
    // Copied rather than referenced, since the list is rebuilt before this method ends.
    const Screen::Resolution chosen = _uniqueResolutions[static_cast<size_t>(index)];
    // Another screen may have come since the list was made.
    const Screen::Resolution size = UserSettings().GetSettings().IsFullScreen ? Screen::Fit(chosen, true) : chosen;
    UserSettings().SetResolution(size);
    if (index == LargestResolution())
        _runWindowedToggle->SetOn(false);
    ShowResolutionChoice();
}

// A window is smaller than the largest.
void SettingsWin::HandleRunWindowedChanged(bool isWindowed) {
    // Has to be read before the mode changes, as it is compared with the largest size afterwards.
    const Screen::Resolution before = UserSettings().ResolutionHere();
    UserSettings().SetIsFullScreen(!isWindowed);
    // Which sizes are available depends on the mode, so the list is made again after the switch
    // and before the largest is looked up.
    FindResolutions();
    const int largest = LargestResolution();
    // If the largest is number 2 and was in use, the window gets number 1. With the largest at 0
    // there is no entry before it, and the size stays.
    if (isWindowed && largest > 0 && IndexOf(before) == largest)
        UserSettings().SetResolution(_uniqueResolutions[static_cast<size_t>(largest - 1)]);
    // The list made above lacks an odd window size and no longer matches the dropdown, so both are
    // brought in step again.
    ShowResolutionChoice();
}
