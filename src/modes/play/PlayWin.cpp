/*
 * Opens the choice of a deck for one play mode, then turns that deck into a request for a match or
 * into the answer to an event. Each opening goes through Reset and Show; a campaign can also be
 * launched without showing the window. Show draws the mode and starts a routine that waits for the
 * decks and fills the picker, whose events store the selection and switch the buttons. Play sends
 * either the event's deck or a request built from the window's fields and the saved settings.
 * _isOpen drops once closing begins, so that later presses of Play and Back do nothing.
 */
#include "modes/play/PlayWin.h"

#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckBox.h"
#include "collection/decks/DeckPickerWin.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "match/session/ChallengeFlow.h"
#include "modes/play/MatchRequest.h"
#include "modes/play/PlayWinDebugPanel.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Events.h"
#include "social/friends/FriendsWin.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/GamepadActionIcon.h"
#include "ui/loading/LoadingForCallback.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

namespace {

using PlayMode = SettingsData::PlayMode;
using PracticeMode = SettingsData::PracticeMode;
using VersusMode = SettingsData::VersusMode;

constexpr const char* PlayKey = "deckSelect.dialog.button.play";

// Empty for a mode without a title.
std::string TitleKeyOf(PlayMode mode) {
    const SettingsData settings = SettingsManager::Instance()->GetSettings();
    // The conditions exclude each other, so at most one row fits. Versus with the setting Ranked
    // gives "playDeckSelect.title.mode.versus.ranked"; Event fits no row and falls through to the
    // end. ShowMode also looks up the picture by this key, so a key changed here must change in
    // _modePictures too.
    const std::pair<bool, const char*> titles[] = {
        {mode == PlayMode::Practice && settings._practiceMode == PracticeMode::Novice,
         "playDeckSelect.title.mode.solo.easy"},
        {mode == PlayMode::Practice && settings._practiceMode == PracticeMode::Adept,
         "playDeckSelect.title.mode.solo.medium"},
        {mode == PlayMode::Practice && settings._practiceMode == PracticeMode::Expert,
         "playDeckSelect.title.mode.solo.hard"},
        {mode == PlayMode::Versus && settings._versusMode == VersusMode::Casual,
         "playDeckSelect.title.mode.versus.casual"},
        {mode == PlayMode::Versus && settings._versusMode == VersusMode::Ranked,
         "playDeckSelect.title.mode.versus.ranked"},
        {mode == PlayMode::Campaign, "playDeckSelect.title.mode.story"},
        {mode == PlayMode::Challenge, "playDeckSelect.title.mode.versus.challenge"},
    };
    for (auto [fits, key] : titles) {
        if (fits)
            return key;
    }
    return "";
}

struct Kind {
    MatchType Type = MatchType::Solo;
    MatchMode Mode = MatchMode::None;
};

// The versus mode counts for Versus only: Casual gives Multi with PracticeBattle, and any other
// value gives Multi with VersusBattle. Modes without a case, such as Event, get the defaults of
// Kind, which are Solo and None.
Kind KindOf(PlayMode mode, VersusMode versusMode) {
    switch (mode) {
        case PlayMode::Practice:
            return {MatchType::Solo, MatchMode::PracticeBattle};
        case PlayMode::Versus:
            // Casual matches are practice battles between two players.
            return {MatchType::Multi,
                    versusMode == VersusMode::Casual ? MatchMode::PracticeBattle : MatchMode::VersusBattle};
        case PlayMode::Campaign:
            return {MatchType::Solo, MatchMode::Campaign};
        case PlayMode::Challenge:
            return {MatchType::Challenge, MatchMode::None};
        default:
            return {};
    }
}

// All players are in the region "na", wherever they live.
std::string Region() {
    const auto& developer = Services().AuthDevSettings();
    return developer && developer->Group == "e3" ? "e3" : "na";
}

// RequestMatch asks this for campaign matches only, because Reset leaves the description blank for
// the other modes. A missing chapter, scenario or intro choice is enough to hold the request back;
// isMastery plays no part.
bool IsComplete(const ICampaignMatchDesc& story) {
    return story.chapterEventId != UniqueResourceId::InvalidResourceId_ && !story.scenarioName.empty() &&
           story.introChoice != IUserCampaignChoice::None;
}

// Inactive children are searched too, since ShowMode hides the edit button for events. A button
// passed in must have a caption among its children, as the result is dereferenced at once.
LocalizeScrivenTelvo& CaptionOf(Button& button) {
    return *button.Object().GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include);
}

}  // namespace

DESCRIBE(PlayWin::ModePicture, TitleKey, Sprite);
DESCRIBE(PlayWin, _backgroundBtn, _editDeckBtn, _playBtn, _backBtn, _modeText, _cloth, _modePicture, _modePictures,
         _deckPickerWin, _debugPanel);

void PlayWin::Created() {
    // The lambda reads _selectedDeckId when the button is pressed, so listeners get the deck
    // selected at that moment and not the one known at creation.
    _editDeckBtn->OnClick.Add(this, [this] { OnEditDeck(_selectedDeckId); });
    _playBtn->OnClick.Add(this, &PlayWin::HandleOnPlay);
    _backgroundBtn->OnClick.Add(this, &PlayWin::HandleOnClose);
    _backBtn->OnClick.Add(this, &PlayWin::HandleOnBack);
    _debugPanel->OnCreateMatch.Add(this, [this] { OnCreateMatch(); });

    _deckPickerWin->OnDeckSelected.Add(this, &PlayWin::HandleOnDeckSelected);
    _deckPickerWin->OnCreateNewDeck.Add(this, [this] { OnCreateDeck(); });
    _deckPickerWin->OnNewDeckSubmitTriggered.Add(this, [this] { OnCreateDeck(); });
    _deckPickerWin->OnNewDeckSelected.Add(this, &PlayWin::HandleOnNewDeckSelected);
    // When the tile for a new deck loses the selection, the choice returns to the active deck,
    // which also undoes the "new deck" label and button states once the picker reports that deck
    // again. A window that is inactive or disabled starts no routine.
    _deckPickerWin->OnNewDeckDeselected.Add(this, [this] {
        if (IsActiveAndEnabled())
            StartRoutine(ReselectDeck());
    });
    // Submitting a tile doesn't pass through the play button, so the button's state is checked
    // here. Otherwise an invalid deck could be played this way.
    _deckPickerWin->OnDeckTileSubmitTriggered.Add(this, [this] {
        if (_playBtn->IsInteractable())
            HandleOnPlay();
    });

    if (PlatformUtils::IsGamepadAllowed())
        PrepareForGamepad();
}

void PlayWin::PrepareForGamepad() {
    GamepadActionIcon::DEBUG_AddAndInitializeComponent(_backBtn, GamepadInput::ActionType::Cancel);
    LocalizeScrivenTelvo& edit = CaptionOf(*_editDeckBtn);
    // The tag is appended to the translated text, so the caption gets finished text instead of a
    // key. This runs once, from Created.
    edit.SetLocalizedText(Localized(edit.GetKey()) + " <gamepadAction=Advance>");
    GetComponent<QuorrinWindow>()->UpdateDefaultSelectable(&_deckPickerWin->GetNewDeckToggle()->Object());
}

// --- Opening ---

void PlayWin::Reset(PlayMode mode) {
    // The player chooses a deck for something else now, and has left the challenge.
    if (auto challenges = ChallengeFlow::Instance(); mode != PlayMode::Challenge && challenges)
        challenges->LeaveChoice();
    // Both fields are replaced together, so that the chapter of an earlier campaign can't slip
    // into a request for another mode. SetCampaign therefore has to call Reset before it fills the
    // description.
    _currentPlayMode = mode;
    _campaignDesc = {};
}

// The settings are written before Show, because ShowMode derives the title from them and
// MakeRequest later reads the difficulty from them.
void PlayWin::ShowForPracticeMode(PracticeMode difficulty) {
    Reset(PlayMode::Practice);
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetPlayMode(PlayMode::Practice);
    settings.SetVersusMode(VersusMode::None);
    settings.SetPracticeMode(difficulty);
    Show();
}

// Leaves the practice difficulty in the settings as it is, and MakeRequest still puts it into the
// request. The versus mode must be stored before Show, since the title, the kind of match and
// ModeToReopen all depend on it.
void PlayWin::ShowForVersus(VersusMode mode) {
    Reset(PlayMode::Versus);
    SettingsManager::Instance()->SetPlayMode(PlayMode::Versus);
    SettingsManager::Instance()->SetVersusMode(mode);
    Show();
}

// Writes no settings: for these modes the title and the kind of match follow from _currentPlayMode
// alone.
void PlayWin::ShowFor(PlayMode mode) {
    Reset(mode);
    Show();
}

void PlayWin::SetCampaign(const MatchCampaignDesc& chapterEvent, const UniqueResourceId& scenarioId,
                          IUserCampaignChoice introChoice) {
    Reset(PlayMode::Campaign);
    _campaignDesc.chapterEventId = chapterEvent.ChapterEventId;
    _campaignDesc.isMastery = chapterEvent.IsMastery;
    _campaignDesc.scenarioName = scenarioId.UniqueName;
    _campaignDesc.introChoice = introChoice;
}

void PlayWin::Show() {
    // For a challenge the window lies in front of all others, because a friend is waiting.
    WinManager& windows = *WinManager::Instance();
    const bool isUrgent = _currentPlayMode == PlayMode::Challenge;
    // Remembered on the first opening only, before the window is moved. Read later, the parent
    // could be the canvas that a challenge put it under, and the window would never return to its
    // own place.
    if (!_ownParent)
        _ownParent = Object().Parent();
    // The parent is set before the order among siblings, because that order applies within one
    // parent.
    Object().SetParent(isUrgent ? windows.GetCanvasTransform().Get() : _ownParent.Get(), Placement::KeepLocal);
    windows.SetWindowAsLastSibling(Object());
    if (isUrgent)
        FriendsWin::StayInFrontOf(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
    // Set before OnOpen is raised, so that a listener who asks IsOpen gets true.
    _isOpen = true;
    OnOpen();
    ShowMode();
    StartRoutine(WaitForDecks());
}

// Adapts the window to _currentPlayMode. An event hides the edit button, the title and the cloth,
// and its play button says "continue". If no picture has the title as its key, the last sprite
// stays.
void PlayWin::ShowMode() {
    const bool isEvent = _currentPlayMode == PlayMode::Event;
    const std::string title = TitleKeyOf(_currentPlayMode);
    _editDeckBtn->Object().SetActive(!isEvent);
    _modeText->Object().SetActive(!isEvent);
    if (_cloth)
        _cloth->SetActive(!isEvent);
    if (!title.empty())
        _modeText->SetKey(title);
    CaptionOf(*_playBtn).SetKey(isEvent ? "stories.select.button.continue" : PlayKey);
    if (auto picture = std::ranges::find(_modePictures, title, &ModePicture::TitleKey); picture != _modePictures.end())
        _modePicture->SetSprite(picture->Sprite);
    // ShowStart leaves the picture enlarged to 1.05 after a match was requested, so each opening
    // puts it back to its normal size.
    _modePicture->Transform().SetLocalScale({1, 1, 1});
}

// Both buttons stay off until a selection in the picker turns them on, so nothing can be played or
// edited before the inventory is there. The picker and the debug panel read the decks, and are
// filled only after the wait.
Routine PlayWin::WaitForDecks() {
    _playBtn->SetInteractable(false);
    _editDeckBtn->SetInteractable(false);
    // There is an event's description even while no event is on.
    co_await WaitUntil([] { return UIDeckUtils::ReadyInventory() && UIDeckUtils::CurrentEvent(); });

    _deckPickerWin->SetData(_currentPlayMode == PlayMode::Event);
    if (Ref<DeckTile> tile = _deckPickerWin->GetActiveDeckTile())
        GetComponent<QuorrinWindow>()->SelectAsDefault(&tile->DeckTileToggle->Object());
    _debugPanel->UpdateUi();
}

// --- Choosing a deck ---

void PlayWin::HandleOnDeckSelected(int64_t deckId) {
    // For events the picker's id is the hash of a deck type and not the id of an owned deck, hence
    // the narrowing to 32 bits.
    if (_currentPlayMode == PlayMode::Event)
        return SelectEventDeck(static_cast<int32_t>(deckId));
    Ptr<InventoryDeck> deck = UIDeckUtils::FindDeck(deckId);
    if (!deck)
        return;
    // An invalid deck can't be played but is still selected, so that the player can open it in the
    // editor and repair it. A locked deck is the reverse case: it can't be edited, but can be
    // played if it is valid. An id without a deck changes nothing.
    _playBtn->SetInteractable(deck->isValid);
    _editDeckBtn->SetInteractable(!deck->isLocked);
    _selectedDeckId = deckId;
    GameManager::Instance().SelectedDeck = UIDeckUtils::CreateGameConfigDeckFromInventoryDeck(*deck);
    SetGamepadPlayLabel(PlayKey);
}

// Play is switched off first, so every refusal below leaves it off, with the earlier hash still
// stored. Only a deck that the event lists and the game's configuration knows gets through.
void PlayWin::SelectEventDeck(int32_t deckTypeHash) {
    _playBtn->SetInteractable(false);
    Ptr<EventDescriptionStruct> event = UIDeckUtils::CurrentEvent();
    auto refuse = [&](const char* reason) {
        // The reason is joined to the pattern before formatting, so {0} becomes the hash and a {1}
        // inside the reason becomes the event's id.
        Log::Info(
            Format(std::string("PlayWin.HandlenDeckselected() deckId:{0} ") + reason, deckTypeHash, event->eventId));
    };
    if (event->explicitDecks.empty())
        return refuse("selected for event:{1}, but explicitDecks list is null");
    if (std::ranges::count(event->explicitDecks, deckTypeHash) == 0)
        return refuse("not found in event:{1} explicitDecks list");
    if (!UIDeckUtils::FindDeckInfo(deckTypeHash))
        return refuse("not found in GameConfig DeckInfo. eventId:{1}");
    _selectedEventDeckHash = deckTypeHash;
    _playBtn->SetInteractable(true);
}

// While the tile for a new deck has the focus, Confirm makes one, and the label of the play button says so.
void PlayWin::HandleOnNewDeckSelected() {
    _playBtn->SetInteractable(true);
    _editDeckBtn->SetInteractable(false);
    SetGamepadPlayLabel("deckSelect.dialog.button.newDeck");
}

// Looks up the active tile only after the wait, so it takes the one that is current in the next
// frame. Without an active tile nothing is selected.
Routine PlayWin::ReselectDeck() {
    co_await NextFrame();
    if (Ref<DeckTile> tile = _deckPickerWin->GetActiveDeckTile())
        tile->SetToggleIsOn(true);
}

// Without a gamepad the caption keeps the text that ShowMode gave it.
void PlayWin::SetGamepadPlayLabel(const char* key) {
    if (PlatformUtils::IsGamepadAllowed())
        CaptionOf(*_playBtn).SetLocalizedText(Localized(key) + " <gamepadAction=Confirm>");
}

// --- Play ---

void PlayWin::HandleOnPlay() {
    // The first successful press lowers _isOpen while the window is still animating out; this
    // stops a second press from sending another request.
    if (!_isOpen)
        return;
    if (_currentPlayMode != PlayMode::Event)
        return RequestMatch();
    SendEventDeck();
    HandleOnClose();
}

// The window closes without waiting for the answer, and the loading screen covers the time until
// it comes. OnEventDeckAnswered is raised for a failure as well, so listeners can't take it for
// success.
void PlayWin::SendEventDeck() {
    Ref<Events> events = Services().Events;
    if (!events->IsReady())
        return Log::Warning("PlayWin.HandleOnPlay() showing explicit event decks, but Event service is not ready.");
    const LoadingForCallback loadingScreen("PlayWin", {});
    events->SelectExplicitDeck(
        events->EventDescription()->eventId, _selectedEventDeckHash, Bound(this, [this, loadingScreen](bool succeeded) {
            if (!succeeded)
                Log::Warning("PlayWin.HandleOnPlay() SetExplicitDeck() completed callback failed.");
            loadingScreen.End();
            OnEventDeckAnswered();
        }));
}

ClientMatchRequest PlayWin::MakeRequest() const {
    const SettingsData settings = SettingsManager::Instance()->GetSettings();
    // None and Count only mark the ends of the range and are no difficulties; both become
    // IAiDifficulty::None. The cast needs the values of the two enums to agree.
    const bool hasDifficulty =
        settings._practiceMode > PracticeMode::None && settings._practiceMode < PracticeMode::Count;
    const Kind kind = KindOf(_currentPlayMode, settings._versusMode);
    // Requests of all modes carry the difficulty that was last chosen for practice.
    ClientMatchRequest request{
        .deckId = _selectedDeckId,
        .matchType = kind.Type,
        .matchMode = kind.Mode,
        .aiDifficulty = hasDifficulty ? static_cast<IAiDifficulty>(settings._practiceMode) : IAiDifficulty::None,
        .campaignData = _campaignDesc,
        .region = Region()};
    // In challenge mode a ChallengeFlow must exist, because it supplies the friend and the choice
    // of timers.
    if (kind.Type == MatchType::Challenge) {
        const ChallengeFlow& challenge = *ChallengeFlow::Instance();
        request.friendOuid = challenge.FriendOuid();
        request.useChallengeTurnTimers = challenge.UsesTurnTimers();
    }
    return request;
}

// Checks the campaign, sends the request, and only then starts to close. If Send returns false,
// the window stays open and OnMatchSeek isn't raised.
void PlayWin::RequestMatch() {
    const ClientMatchRequest request = MakeRequest();
    if (request.matchMode == MatchMode::Campaign && !IsComplete(request.campaignData))
        return Log::Warning(Format(
            "PlayWin.HandleOnPlay() matchMode is Campaign, but detected invalid CampaignDescription. NOT going to "
            "call MatchRequestAdd(). chapterEventId:{0}, scenarioName:{1}, introChoice:{2}",
            request.campaignData.chapterEventId, request.campaignData.scenarioName, request.campaignData.introChoice));

    Services().Inventory->SortDeckToFront(_selectedDeckId);
    // The answer can arrive after this method has returned, so the callback keeps its own copy of
    // the request.
    if (!MatchRequest::Send(request,
                            Bound(this, [this, request](const auto& answer) { HandleAnswer(request, answer); })))
        return;
    // LaunchCampaign comes here with no open window; the flag is then false and the animations are
    // skipped, but OnMatchSeek is raised all the same.
    if (std::exchange(_isOpen, false)) {
        ShowStart();
        AnimationUtils::PlayStandardOutAnimation(Object());
    }
    OnMatchSeek(request.matchType, request.matchMode, request.friendOuid);
}

// Shuts the box of the chosen deck, and enlarges the picture of the mode.
void PlayWin::ShowStart() {
    constexpr float Risen = 1.05f;
    auto tile = _deckPickerWin->GetActiveDeckTile();
    if (auto box = tile ? tile->GetComponent<DeckBox>() : nullptr)
        box->Shut();
    Tween::Scale(_modePicture->Transform(), {Risen, Risen, 1}, {.Seconds = 0.2f, .Curve = Curve::EaseOut});
}

// A cancelled request ends silently. For a challenge the flow hears of the result first, success
// or not, before a refusal is shown to the player.
void PlayWin::HandleAnswer(const ClientMatchRequest& request, const ClientMatchRequestResult& answer) {
    if (answer.IsCancelled)
        return;
    const bool isOk = answer.resultCode == ResultCode::Ok;
    if (request.matchType == MatchType::Challenge) {
        ChallengeFlow& challenge = *ChallengeFlow::Instance();
        isOk ? challenge.HandleChallengeSent() : challenge.OnChallengeMatchmakingError(answer.resultCode);
        // The flow of the challenge has told the player about this failure already.
        if (answer.resultCode == ResultCode::ChallengeFriendInMatch)
            return;
    }
    if (!isOk)
        MatchRequest::HandleRefusal(request, answer, Bound(this, [this] { OnMatchRequestError(); }));
}

// --- Closing ---

PlayModeType PlayWin::ModeToReopen() const {
    if (_currentPlayMode == PlayMode::Practice)
        return PlayModeType::Practice;
    if (_currentPlayMode == PlayMode::Challenge)
        return PlayModeType::Challenge;
    if (_currentPlayMode != PlayMode::Versus)
        return PlayModeType::None;
    const bool isRanked = SettingsManager::Instance()->GetSettings()._versusMode == VersusMode::Ranked;
    return isRanked ? PlayModeType::RankedPlay : PlayModeType::CasualPlay;
}

void PlayWin::CloseWindow(bool isClosedToEnterDeckEditorState) {
    // Lowered before OnClose is raised, so that listeners already see the window as closed.
    _isOpen = false;
    OnClose(isClosedToEnterDeckEditorState);
    AnimationUtils::PlayStandardOutAnimation(Object());
}

void PlayWin::HandleOnClose() {
    // When a challenge ends, it closes the window itself.
    if (_currentPlayMode != PlayMode::Challenge || !ChallengeFlow::Instance()->HandleFlowCancelled())
        CloseWindow();
}

// Listeners of OnClose are called before those of OnBack when the window closes here.
void PlayWin::HandleOnBack() {
    if (!_isOpen)
        return;
    HandleOnClose();
    OnBack();
}

// Reports the key as handled even when the window is already closing and HandleOnBack does
// nothing.
bool PlayWin::HandleEscape() {
    HandleOnBack();
    return true;
}

void PlayWin::OnAdvance(UiEvent&) {
    if (_editDeckBtn->IsUsable())
        OnEditDeck(_selectedDeckId);
}
