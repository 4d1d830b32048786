/*
 * Keeps the player's settings as a working copy and a backup and carries them to the screen, the
 * quality levels, the sound and the touch input. The setters for the picture change only the
 * working copy; ApplySettings puts it into effect, SaveSettings stores it and RevertSettings
 * returns to the backup. The first registration loads and applies everything, after which
 * EachFrame watches the focus and which input device was used last. The same class remembers the
 * quick play choice, asks before quitting and builds the version text.
 */
#include "ui/settings/SettingsManager.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Engine.h"
#include "engine/draw/QualityLevels.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/sound/Sounds.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/social/Presence.h"
#include "services/features/collection/UnfinishedDecks.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Events.h"
#include "ui/PlatformUtils.h"
#include "ui/display/ShadowDisabler.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/input/InputHardwareManager.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/RunningMatch.h"
#include "ui/settings/FrameRateCounter.h"
#include "ui/settings/Scalability.h"
#include "ui/settings/ScalabilityUtils.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(SettingsManager) {}

// While this is false, UseGamepad answers false even if a gamepad was used last.
ClassWide<bool> SettingsManager::LetsGamepadsLead;

using enum SettingsData::Setting;

namespace {

// Shared by all managers instead of being held in one, so that a later manager finds HasRun set
// and doesn't load and apply again.
struct Start {
    bool HasRun = false;
    bool IsDeviceLikelyToOutOfMemoryCrash = false;
};
ClassWide<Start> start;

// Only a first guess by platform. It stands until CurrentInputType sees a touch, a gamepad action
// or a mouse button.
SettingsManager::InputType InitialInputType() {
    if (PlatformUtils::IsMobilePlatform())
        return SettingsManager::InputType::Touch;
    return PlatformUtils::IsConsolePlatform() ? SettingsManager::InputType::Gamepad : SettingsManager::InputType::Mouse;
}

bool IsGamepadHeld() {
    GamepadInputManager& gamepad = GamepadInputManager::Instance();
    return gamepad.GetDirection() != GamepadInput::Direction::None ||
           gamepad.GetSecondaryDirection() != GamepadInput::Direction::None || gamepad.GetAnyAction();
}

bool HasIncompleteEventRun() {
    auto services = ServicesManager::Instance();
    // The description is dereferenced below, so readiness has to be asked first. Without services
    // or events there is no run.
    if (!services || !services->Events || !services->Events->IsReady())
        return false;
    const EventDescriptionStruct& event = *services->Events->EventDescription();
    return event.eventId != 0 && event.hasIncompleteRun;
}

bool HasArenaRun(ArenaType type) {
    auto services = ServicesManager::Instance();
    auto arena = services && services->Arena ? services->Arena->ArenaClientData() : nullptr;
    return arena && std::ranges::any_of(arena->instances, [&](const auto& run) { return run->arenaTypeEnum == type; });
}

// The tuple holds references, so it can be compared and also assigned to, which writes through to
// the settings. It must not outlive them.
auto PictureOf(auto& settings) {
    return std::tie(settings.ResolutionX, settings.ResolutionY, settings.IsFullScreen, settings.Quality);
}

// HasAskedSize travels with the picture when that is copied, but is left out of PictureOf, so it
// doesn't count as a change by the player.
auto VideoOf(auto& settings) {
    return std::tuple_cat(PictureOf(settings), std::tie(settings.HasAskedSize));
}

bool HasSize(const SettingsData& settings, const Screen::Resolution& size) {
    return settings.ResolutionX == size.Width && settings.ResolutionY == size.Height;
}

void SetSize(SettingsData& settings, const Screen::Resolution& size) {
    settings.ResolutionX = size.Width;
    settings.ResolutionY = size.Height;
}

Screen::Resolution FitScreen(const SettingsData& settings) {
    return Screen::Fit({settings.ResolutionX, settings.ResolutionY, 0}, settings.IsFullScreen);
}

std::string WithVideo(std::string_view pattern, const SettingsData& settings) {
    return Format(pattern, settings.ResolutionX, settings.ResolutionY, settings.IsFullScreen);
}

}  // namespace

// --- The start ---

void SettingsManager::OnRegistration() {
    Object().KeepOverSceneChanges();
    // Has to be in the map before LoadSettings, which reads only what it finds there, and before
    // DoubleTapToEndTurn, whose at() throws for a missing entry.
    UserSettings[Setting::DoubleTapConfirm] = Make<UserSettingBool>("DoubleTapToEndTurn", false);
    AccountNotes::OnAnother->Add(this, [this] {
        _settings.LoadOfAccount();
        DontShowRegistrationWarningPromptNonPersistent = false;
    });
    // Sets the flag and tests its old value in one step. What stands above runs for each manager,
    // what follows only for the first.
    if (std::exchange(start->HasRun, true))
        return;
    start->IsDeviceLikelyToOutOfMemoryCrash = ScalabilityUtils::IsDeviceLikelyToOutOfMemoryCrash();
    if (start->IsDeviceLikelyToOutOfMemoryCrash)
        Log::Info("This is a Low Memory Device that is more likely to out of memory crash.");
    _currentInputType = InitialInputType();
    LoadSettings();
    // Comes after LoadSettings, which would overwrite the size. HasAskedSize then keeps
    // SaveSettings from storing this size in place of the player's own.
    if (const EngineOptions& options = Engine::Options(); options.KeepsSize) {
        SetSize(_settings, {options.Width, options.Height});
        _settings.IsFullScreen = false;
        _settings.HasAskedSize = true;
    }
    // The backup is taken with the asked size in it, so reverting doesn't bring back the stored
    // one.
    _settingsBack = _settings;
    ApplySettings();
}

bool SettingsManager::IsDeviceLikelyToOutOfMemoryCrash() {
    return start->IsDeviceLikelyToOutOfMemoryCrash;
}

// --- All settings together ---

void SettingsManager::LoadSettings() {
    // The version is kept for settings that are made later, such as ShowExpandedChat.
    LoadedVersion = _settings.LoadFromPrefs();
    for (const auto& [name, setting] : UserSettings)
        setting->LoadFromPrefs(LoadedVersion);
}

void SettingsManager::SaveSettings() {
    _settings.WriteToPrefs();
    for (const auto& [name, setting] : UserSettings)
        setting->WriteToPrefs();
}

void SettingsManager::ApplySettings() {
    ApplyScreen();
    UpdateBrannicQuality(_settings.Quality);
    ApplyAudioSettings();
    ApplyTouchInput();
    *PlatformUtils::IsSwitchPrototypeTest = _settings._isSwitchPrototypeTest;
}

// A window that has been moved to a larger screen keeps its size, and so does the choice.
bool SettingsManager::IsOnScreen(const SettingsData& settings) const {
    auto isShown = [](const Screen::Resolution& size) {
        return size.Width == Screen::Width() && size.Height == Screen::Height();
    };
    // The size matches if the screen shows what the choice is fitted to, or still shows what that
    // choice was given last time. Say 2560 x 1440 was chosen and a small screen gave 1920 x 1040.
    // On a larger screen the fitted size would be 2560 x 1440 again, but the second test still
    // holds and the window is left alone.
    return settings.IsFullScreen == Screen::IsFullScreen() &&
           (isShown(FitScreen(settings)) || (HasSize(settings, _chosenSize) && isShown(_givenSize)));
}

void SettingsManager::ApplyScreen() {
    // A client that draws into memory, without a window, keeps the size that it was started with.
    if (Engine::Options().DrawsInMemory)
        return;
    if (!IsOnScreen(_settings)) {
        const Screen::Resolution size = ResolutionHere();
        Log::Info(WithVideo("SETTING RESOLUTION: {0} x {1}, fullscreen: {2}", _settings));
        Screen::SetResolution(size.Width, size.Height, _settings.IsFullScreen);
    }
    // Chosen and given size are kept as a pair for IsOnScreen. This is done even if nothing had to
    // be set, because SetResolution empties the chosen size.
    _chosenSize = {_settings.ResolutionX, _settings.ResolutionY, 0};
    _givenSize = {Screen::Width(), Screen::Height(), 0};
}

// Goes from the quality to a name and from the name to an index in the engine's list. If any of
// these steps fails, an error is logged and the current level stays.
void SettingsManager::UpdateBrannicQuality(SettingsData::VideoQuality quality) {
    if (quality >= SettingsData::VideoQuality::Count) {
        Log::Error(Format("Attempting to set invalid Quality level {0}", quality));
        return;
    }
    bool isMobile = PlatformUtils::IsMobilePlatform();
    // On mobile devices the recommendation replaces whatever was chosen; elsewhere it does so only
    // for Auto. The name lists have no entry for Auto.
    bool followsDevice = isMobile || quality == SettingsData::VideoQuality::Auto;
    auto level = static_cast<size_t>(followsDevice ? ScalabilityUtils::GetRecommendedVideoQualitySettings() : quality);
    std::span names = isMobile ? SettingsData::MobileVideoQualityNames : SettingsData::PcVideoQualityNames;
    // This also stops a negative quality, which passes the check against Count and turns into a
    // huge number as size_t.
    if (level >= names.size()) {
        Log::Error("Failed to transform VideoQuality into a QualitySetting Name");
        return;
    }
    const auto& all = QualityLevels::All();
    // Searched by name, so the engine's levels need not stand in the order of VideoQuality.
    auto found = std::ranges::find(all, names[level], &QualityLevel::Name);
    if (found == all.end()) {
        Log::Error(Format("Failed to find QualitySetting: {0}", names[level]));
        return;
    }
    auto index = static_cast<int>(found - all.begin());
    Log::Info(Format("Set Quality Level ({0}): {1}.", index, found->Name));
    QualityLevels::Set(index);
    for (const auto& disabler : SceneObject::FindAll<ShadowDisabler>())
        disabler->UpdateShadowSetting();
    // These get the quality as it was chosen, so Auto arrives as Auto and not as the level found
    // for it.
    for (const auto& scalability : SceneObject::FindAll<Scalability>())
        scalability->UpdateQualityLevel(quality);
}

void SettingsManager::ApplyAudioSettings() const {
    const bool isInBackground = Engine::IsPaused() || !InputEvents::HasFocus();
    // Losing the focus mutes as well, unless sound in the background is allowed. EachFrame calls
    // this method again whenever the focus changes.
    const bool isMuted = _settings.IsMasterVolumeMuted || (isInBackground && !_settings.IsPlaySoundInBackground);
    Sounds::Master() = {_settings.MasterVolume, isMuted};
    // The master volume is multiplied in: 0.5 for music under a master of 0.5 gives 0.25. Muting
    // the master mutes the music, but not the other way round.
    Sounds::Music() = {_settings.MusicVolume * _settings.MasterVolume, _settings.IsMusicMuted || isMuted};
}

void SettingsManager::BackupSettings() {
    _settingsBack = _settings;
    UserSettingsBack.clear();
    // The map holds pointers, so each setting is copied as an object of its own. With a shared
    // pointer, later changes would reach the backup too.
    for (const auto& [name, setting] : UserSettings)
        UserSettingsBack[name] = setting->Copy();
}

void SettingsManager::RevertSettings() {
    // Goes through the setter, since presence and a running match have to hear of it. It must come
    // before the assignment below, after which the two values would no longer differ.
    if (_settings.AllowSpectate != _settingsBack.AllowSpectate)
        SetAllowSpectate(_settingsBack.AllowSpectate);
    _settings = _settingsBack;
    for (const auto& [name, setting] : UserSettingsBack)
        UserSettings[name] = setting->Copy();
    // From here on there is no backup of the UserSettings until BackupSettings runs again, while
    // _settingsBack stays usable.
    UserSettingsBack.clear();
    ApplySettings();
}

void SettingsManager::RevertVideoSettings() {
    VideoOf(_settings) = VideoOf(_settingsBack);
    ApplySettings();
}

// Brings the backup into line with a window whose size or mode was changed outside these settings.
// If the backup is at 1280 x 720 and the window now has 1000 x 700, the backup takes 1000 x 700.
// The working copy follows only if the player has no other choice pending.
void SettingsManager::FollowWindow() {
    // A choice that was taken back is none.
    if (!AreVideoSettingsModified())
        _settings.HasAskedSize = _settingsBack.HasAskedSize;
    // A size for which this screen has no room stays chosen.
    if (IsOnScreen(_settingsBack))
        return;
    Log::Info(
        Format("SettingsWin.OnEnable() device resolution settings don't match SettingsData. "
               "device:[({0},{1}),fullScreen:{2}], settings:[({3},{4}),fullScreen:{5}]. Changing settings to match "
               "device.",
               Screen::Width(), Screen::Height(), Screen::IsFullScreen(), _settingsBack.ResolutionX,
               _settingsBack.ResolutionY, _settingsBack.IsFullScreen));
    // Must be asked before the backup changes, because the comparison is made against it.
    const bool hasChosenAnother = AreVideoSettingsModified();
    SetSize(_settingsBack, {Screen::Width(), Screen::Height()});
    _settingsBack.IsFullScreen = Screen::IsFullScreen();
    if (!hasChosenAnother)
        VideoOf(_settings) = VideoOf(_settingsBack);
}

bool SettingsManager::AreVideoSettingsModified() const {
    return PictureOf(_settings) != PictureOf(_settingsBack);
}

// --- Picture ---

Screen::Resolution SettingsManager::ResolutionHere() const {
    // The real size while the choice counts as shown, otherwise the size that the choice would get
    // on this screen.
    return IsOnScreen(_settings) ? Screen::Resolution{Screen::Width(), Screen::Height(), 0} : FitScreen(_settings);
}

void SettingsManager::SetResolution(const Screen::Resolution& resolution) {
    // A window that was fitted to a smaller screen does not count as having the chosen size any more. Else nothing
    // would change when the player chooses that size again.
    _chosenSize = {};
    // Runs before the new size is set. A window that was changed meanwhile can then still pass its
    // full screen state to both copies, and only the size is replaced below.
    FollowWindow();
    SetSize(_settings, resolution);
    // The size is now the player's own, so SaveSettings may store it.
    _settings.HasAskedSize = false;
    Log::Info(WithVideo("SETTING RESOLUTION: {0} x {1}, fullscreen: {2}, NOT Applying", _settings));
}

void SettingsManager::SetIsFullScreen(bool isFullScreen) {
    _settings.IsFullScreen = isFullScreen;
    _settings.HasAskedSize = false;
    Log::Info(WithVideo("SETTING ISFULLSCREEN: {0} x {1}, fullscreen: {2}, NOT Applying", _settings));
}

void SettingsManager::SetQuality(SettingsData::VideoQuality quality) {
    _settings.Quality = quality;
    Log::Info(Format("SETTING QUALITY: {0}", quality));
}

// --- Sound ---

void SettingsManager::SetIsPlaySoundInBackground(bool plays) {
    // Heard only when ApplyAudioSettings runs next, at the latest with the next change of focus.
    _settings.IsPlaySoundInBackground = plays;
    Log::Info(Format("SETTING SOUND IN BACKGROUND: {0}", plays));
}

// --- Others ---

void SettingsManager::SetUseTouchInput(bool uses) {
    _settings.UseTouchInput = uses;
    // Takes effect at once, unlike the picture, which waits for ApplySettings.
    ApplyTouchInput();
}

// Phones have no mouse that a finger could be.
void SettingsManager::ApplyTouchInput() const {
    Touches::ActAsMouse(!_settings.UseTouchInput && !PlatformUtils::IsMobilePlatform());
}

// Acts at once on presence and on a running match but stores nothing. Without services the choice
// is still kept in the settings.
void SettingsManager::SetAllowSpectate(bool allows) {
    _settings.AllowSpectate = allows;
    if (auto services = ServicesManager::Instance(); services && services->Presence)
        services->Presence->SetDisallowSpectators(!allows);
    if (!allows)
        RunningMatch::Get().KickSpectators("disallowOn");
    Log::Info(Format("SETTING ALLOW SPECTATE: {0}", allows));
}

// RevertSettings puts new objects into the map, so the reference should be fetched anew each time
// and not be kept.
UserSettingBool& SettingsManager::DoubleTapToEndTurn() {
    return static_cast<UserSettingBool&>(*UserSettings.at(Setting::DoubleTapConfirm));
}

// Made and loaded at the first call. It isn't in UserSettings, so SaveSettings, BackupSettings and
// RevertSettings pass it by.
UserSettingBool& SettingsManager::ShowExpandedChat() {
    if (!_showExpandedChat) {
        _showExpandedChat = Make<UserSettingBool>("ShowExpandedChat", false);
        _showExpandedChat->LoadFromPrefs(LoadedVersion);
    }
    return *_showExpandedChat;
}

void SettingsManager::SetCurrentLanguage(LocalizedLanguage language) {
    _settings.CurrentLanguage = language;
    // Stores all settings that are saved together, so other pending changes are written along with
    // the language.
    SaveSettings();
    LocalizationManager::ChooseLanguage(language);
    Preferences::SetInt(SettingsData::UserHasSetLanguage, 1);
}

// Stores the language alone. It neither switches the localisation nor sets UserHasSetLanguage, so
// this doesn't count as the player's pick.
void SettingsManager::RestoreCurrentLanguage(LocalizedLanguage language) {
    _settings.CurrentLanguage = language;
    _settings.WriteToPrefs({CurrentLanguage});
}

void SettingsManager::SetIsSwitchPrototypeTest(bool isTest) {
    _settings._isSwitchPrototypeTest = isTest;
    _settings.WriteToPrefs({IsSwitchPrototypeTest});
    *PlatformUtils::IsSwitchPrototypeTest = isTest;
}

// --- Quick play ---

void SettingsManager::SetQuickplayData(SettingsData::PlayMode quickplayMode, SettingsData::PracticeMode practiceMode,
                                       SettingsData::VersusMode versusMode, SettingsData::ArenaMode arenaMode,
                                       int32_t campaignId, int32_t actId) {
    _settings._quickplayMode = quickplayMode;
    _settings._quickplayPracticeMode = practiceMode;
    _settings._quickplayVersusMode = versusMode;
    _settings._quickplayArenaMode = arenaMode;
    _settings._quickplayCampaignId = campaignId;
    _settings._quickplayCampaignActId = actId;
    // All six are written at once under the account's keys, as a mode means little without the
    // details that IsPlayable reads with it.
    _settings.WriteToPrefs({QuickplayMode, QuickplayPracticeMode, QuickplayVersusMode, QuickplayArenaMode,
                            QuickplayCampaignId, QuickplayCampaignActId});
}

SettingsData::PlayMode SettingsManager::GetValidQuickPlayMode() {
    // A choice can go stale, for example when its event run has ended. It is then replaced by the
    // defaults, Versus with Casual, in the store too, so the old choice doesn't come back.
    if (!IsPlayable(_settings._quickplayMode)) {
        const SettingsData usual;
        SetQuickplayData(usual._quickplayMode, usual._quickplayPracticeMode, usual._quickplayVersusMode,
                         usual._quickplayArenaMode, usual._quickplayCampaignId, usual._quickplayCampaignActId);
    }
    return _settings._quickplayMode;
}

bool SettingsManager::IsPlayable(SettingsData::PlayMode quickplayMode) const {
    // None and Count are members of each of these enumerations but no real choices; decltype finds
    // them for whichever mode is passed.
    auto isChosen = [](auto mode) { return mode != decltype(mode)::None && mode != decltype(mode)::Count; };
    switch (quickplayMode) {
        case SettingsData::PlayMode::Practice:
            return isChosen(_settings._quickplayPracticeMode);
        case SettingsData::PlayMode::Versus:
            // The last choice counts, not that of quick play: a match of another kind has cleared it.
            return isChosen(_settings._versusMode);
        case SettingsData::PlayMode::Campaign:
            return true;
        case SettingsData::PlayMode::Event:
            return HasIncompleteEventRun();
        case SettingsData::PlayMode::Arena:
            // ArenaMode::None has to be ruled out first, since the choice below would treat it as
            // Solo. A mode alone isn't enough: a run of that type must exist.
            return isChosen(_settings._quickplayArenaMode) &&
                   HasArenaRun(_settings._quickplayArenaMode == SettingsData::ArenaMode::Versus ? ArenaType::Versus
                                                                                                : ArenaType::Solo);
        default:
            return false;
    }
}

void SettingsManager::ClearAllLastData() {
    LastMatchCampaignDesc.Clear();
    LastRetryMatchRequestData->Clear();
    LastArenaType = ArenaType::Unknown;
}

// --- Input ---

void SettingsManager::EachFrame() {
    // Mobile devices fill the screen. On desktops the player decides.
    if (PlatformUtils::IsMobilePlatform() && !Screen::IsFullScreen() && !Engine::Options().KeepsSize) {
        const Screen::Resolution own = Screen::Own();
        Screen::SetResolution(own.Width, own.Height, true);
    }
    // The exchange stores the new focus in each frame, while the sound is set only in a frame
    // where it differs from the last.
    if (const bool hasFocus = InputEvents::HasFocus(); std::exchange(_hasFocus, hasFocus) != hasFocus)
        ApplyAudioSettings();
    DetectInput();
}

void SettingsManager::DetectInput() {
    // Stored before the hardware manager is told, since that call passes on whether the gamepad is
    // now the current device.
    _currentInputType = CurrentInputType();
    InputHardwareManager::Instance().Update(GamepadInputManager::Instance().GetHardwareType(),
                                            _currentInputType == InputType::Gamepad);
}

SettingsManager::InputType SettingsManager::CurrentInputType() const {
    // Counts clicks that began and ended within this frame, too.
    auto isPressed = [](MouseButton button) { return Mouse::IsHeld(button) || Mouse::WentDown(button); };
    // Touch is asked first because a finger may also act as the mouse, see ApplyTouchInput, and
    // would then be taken for one. Moving the mouse without a button changes nothing, and if no
    // device is in use the last type stays.
    if (Touches::Count() > 0)
        return InputType::Touch;
    if (IsGamepadHeld())
        return InputType::Gamepad;
    return isPressed(MouseButton::Left) || isPressed(MouseButton::Right) ? InputType::Mouse : _currentInputType;
}

// Can be called without a manager and then answers false.
bool SettingsManager::UseGamepad() {
    auto manager = Instance();
    return *LetsGamepadsLead && manager && manager->_currentInputType == InputType::Gamepad;
}

bool SettingsManager::CanShowTooltips() const {
    // With touch input on, tooltips need a finger on the screen; with it off they may show at any
    // time.
    return !UseTouchInput() || Touches::Count() > 0;
}

// --- The application ---

static std::string WarningOf(const UnfinishedDecks& decks) {
    // An empty deck goes before unsaved changes, because confirming will delete it and the player
    // has to be told. An id of 0 means that there is none.
    if (decks.EmptyDeckId != 0)
        return Localized("deckbuilder.ui.deleteDeck.body", decks.EmptyDeckName);
    return Localized(decks.HasUnsavedChanges ? "logout.confirm.unsavedDeckChangesMessage"
                                             : "exitApplication.confirm.message");
}

// Runs as a coroutine so that the deletion can be awaited before the client ends. With an id of 0
// it quits without waiting.
Routine SettingsManager::QuitWithout(int64_t emptyDeckId) {
    Log::Info("User confirmed exit");
    if (emptyDeckId != 0) {
        const LoadingScreenRequest deleting("Quit", {.IsImmediate = true});
        Log::Info(Format("...deleting deck id {0}...", emptyDeckId));
        Answer<bool> isDeleted;
        UnfinishedDecks::Delete(emptyDeckId, isDeleted);
        co_await deleting.For(isDeleted);
        // The wait can end without an answer, and Value is read only if there is one. The client
        // quits in either case, even if the deletion failed.
        if (isDeleted.IsGiven())
            Log::Info(Format("DeleteDeck callback success:{0}", isDeleted.Value()));
    }
    QuitApplication();
}

void SettingsManager::ShowQuitConfirmationPopup() {
    // Without a popup the player can't be asked, so the client quits at once and no deck is looked
    // for or deleted.
    if (!WinManager::IsPopupWinAvailable()) {
        Log::Info("Exit Application Immediately: PopupWin Not Available");
        QuitApplication();
        return;
    }
    // Decks are searched only while the deck editor is open; elsewhere the plain question is
    // shown.
    const UnfinishedDecks decks = CurrentState == "DeckEditorState" ? UnfinishedDecks::Find() : UnfinishedDecks();
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    // The callback keeps its own copy of the deck id, since decks is gone by the time the player
    // answers.
    popup->Show({.TitleText = Localized("exitApplication.confirm.title"),
                 .TopBodyText = WarningOf(decks),
                 .ImageType = UIPopupWindow::GenericImageType::ExitGame,
                 .ConfirmBtnText = Localized("common.dialog.ok"),
                 .CancelBtnText = Localized("common.dialog.cancel"),
                 .ShowCloseBtn = true,
                 .ClickingBackgroundTriggersHide = true,
                 .ConfirmCallback = [this, deckId = decks.EmptyDeckId] { StartRoutine(QuitWithout(deckId)); },
                 .CancelCallback = [] { Log::Info("User cancelled exit"); },
                 .HideCallback = [] { Log::Info("User hid exit"); }});
    popup->SetHideImmediate(true);
}

void SettingsManager::QuitApplication() {
    LoadingScreenRequest::UntilSceneEnds("Quit", {.IsImmediate = true});
    Log::Info("QuitApplication");
    Engine::Quit();
}

void SettingsManager::Quitting() {
    Log::Info("OnApplicationQuit");
    Log::Info("HandleApplicationQuit");
    if (auto services = ServicesManager::Instance())
        services->HandleApplicationQuit();
}

std::string SettingsManager::GetVersionString() {
    std::string version = "Version " + SourceControlVersion::GetVersionString();
    auto services = ServicesManager::Instance();
    if (!services)
        return version;
    if (const auto& developer = services->AuthDevSettings(); developer && !developer->ChangelistOverride.empty())
        version += " (" + developer->ChangelistOverride + ")";
    // Outside production the environment's name is added, and asking for the text also switches
    // the frame rate counter on.
    if (!services->IsProductionEnvironment() && services->ServicesSettings()) {
        version += " " + std::string(ToString(services->ServicesSettings()->CurrentEnvironment));
        EnableFPSCounter(true);
    }
    return version;
}

void SettingsManager::EnableFPSCounter(bool isEnabled) {
    // The old counter goes first, so repeated calls, as from GetVersionString, don't pile up
    // counters.
    SceneObject::Destroy(GetComponent<FrameRateCounter>());
    if (isEnabled)
        Object().AddComponent<FrameRateCounter>();
}
