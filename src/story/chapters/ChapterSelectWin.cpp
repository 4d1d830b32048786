/*
 * Runs the window of a linear campaign: it picks the chapter that is due, draws the row of an
 * act's chapters and shows the controls of the selected one. Show and Resume both fill _selected
 * and pass through Open, but Show goes on with BeginSteps, while Resume goes straight to
 * ShowChapterWithoutCinematic. _selected is the chapter that Play reports, _visibleActId the act
 * whose row is drawn, and _seen what has been shown so far; paging changes only the second. The
 * drawing methods read this state, so it has to be set before they run. _steps holds the running
 * sequence, which is stopped before another begins.
 */
#include "story/chapters/ChapterSelectWin.h"

#include <algorithm>
#include <ranges>

#include "base/Format.h"
#include "base/Log.h"
#include "cinematics/CinematicPlayer.h"
#include "engine/ui/Button.h"
#include "menu/hints/BreadCrumbWidget.h"
#include "menu/hints/NewPlayer.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryWidgets.h"
#include "story/chapters/ChapterSelectIcon.h"
#include "story/chapters/ChapterSelectWidgets.h"
#include "story/dialogue/StoryCardChoiceWin.h"
#include "story/dialogue/StoryMapModalController.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using namespace StoryWidgets;

// Until the main menu is unlocked, a new player sees no chapter after the one that unlocks it.
static bool EndsRowForNewPlayer(int32_t chapterId) {
    return chapterId == NewPlayer::MenuUnlockChapterId && !NewPlayer::CheckProgress_IsMainMenuUnlocked();
}

DESCRIBE(ChapterSelectWin, _campaignTitle, _activeChapterText, _topContainer, _chapterIcons, _previousActButton,
         _nextActButton, _playButton, _replayVideoButton, _infoButton, _cinematicPlayer, _skillsWidget, _rewardsWidget,
         _newAllyWin, _cardChoiceWin);

void ChapterSelectWin::Created() {
    for (const Ref<ChapterSelectIcon>& icon : _chapterIcons) {
        icon->OnSelected.Add(this, &ChapterSelectWin::HandleChapterIconPressed);
        icon->OnGamepadNavigationSelected.Add(this, &ChapterSelectWin::HandleChapterIconGamepadNavigationSelected);
        icon->OnTreasureClicked.Add(this, &ChapterSelectWin::HandleChapterIconTreasureClicked);
    }
    _playButton->OnClick.Add(this, &ChapterSelectWin::HandlePlayPressed);
    _replayVideoButton->OnClick.Add(this, &ChapterSelectWin::ReplayIntro);
    _previousActButton->OnClick.Add(this, [this] { Page(-1); });
    _nextActButton->OnClick.Add(this, [this] { Page(1); });
    _infoButton->OnClick.Add(this, &ChapterSelectWin::ShowRules);
    // PlayChapterCinematic waits for this flag, so the end of a film is what lets the steps go on.
    _cinematicPlayer->OnVideoEnded.Add(this, [this](int32_t) { _isFilmOver = true; });
    _cinematicPlayer->OnPlaybackStarted.Add(this, &ChapterSelectWin::OnCinematicStarted);
    _cinematicPlayer->OnVideoError.Add(
        this, [this] { Log::Warning("ChapterSelectWin CinematicPlayer.OnVideoError() " + DescribeFilm()); });
    // Play's links downwards and to the right are missing here, because they change: the first
    // follows the icon that was navigated to, the second the rewards of the chapter.
    UiSelectableUtils::SetSelectableNavigation(*_playButton, _infoButton, {}, _infoButton, {});
    UiSelectableUtils::SetSelectableNavigation(*_infoButton, {}, _playButton, {}, _playButton);
}

void ChapterSelectWin::Enabled() {
    // HandlePlayPressed has switched the button off, and it must be usable again when the window
    // comes back.
    TogglePlayButtonInteractable(true);
    if (_newAllyWin->Object().IsActiveSelf())
        _newAllyWin->Hide();
    HideAtOnce(_cardChoiceWin->Object());
}

void ChapterSelectWin::Disabled() {
    // With _seen empty, the next visit starts its films and choices afresh. The loading screen
    // goes too, because the window may be disabled before a film has started.
    _seen = {};
    _loadingScreen.reset();
}

// --- Coming and going ---

void ChapterSelectWin::Show(int32_t campaignId) {
    // At first only the campaign is known. FindDueChapter starts from this value and uses the
    // campaign without a check, so both lookups have to succeed before it is called. If one fails,
    // the window isn't opened.
    _selected = {campaignId};
    if (!_selected.UserCampaign())
        return Log::Error(
            Format("ChapterSelectWin Show() failed to find UserCampaignData given campaignId:{0}", campaignId));
    if (!_selected.FindCampaign())
        return Log::Error(
            Format("ChapterSelectWin Show() failed to find campaign content given campaignId:{0}", campaignId));
    _selected = FindDueChapter();
    // Controls left from an earlier visit would otherwise fade in with the window before the steps
    // have decided what to show.
    HideControls();
    Open();
    _seen = {};
    BeginSteps();
}

void ChapterSelectWin::Resume(const StoryPlace& chapter) {
    _selected = chapter;
    Open();
    // Counts as if a film had been seen, so that pressing another chapter with a match shows its
    // controls at once instead of its film.
    _seen.AnyIntro = true;
    ShowChapterWithoutCinematic();
}

void ChapterSelectWin::Open() {
    // Has to be set first: the icons and the act buttons are both drawn for the visible act, not
    // for the selected one.
    _visibleActId = _selected.ActId;
    FadeIn(Object());
    UpdateChapterIcons();
    UpdateActButtons();
}

void ChapterSelectWin::Hide() {
    // A stopped routine doesn't reach the line that drops its loading screen, so that is done here
    // by hand.
    StopAllRoutines();
    _loadingScreen.reset();
    if (_modal)
        _modal->Hide();
    FadeOut(Object());
}

StoryPlace ChapterSelectWin::FindDueChapter() const {
    // An ending that the player hasn't seen yet goes before the highest unlocked chapter.
    return GetHighestChapterIdWithUnseenEnding().value_or(
        HandleLastSelectedChapterIdWithNoEvents(_selected.HighestUnlocked()));
}

// The first of them: endings are seen in the order of the story.
std::optional<StoryPlace> ChapterSelectWin::GetHighestChapterIdWithUnseenEnding() const {
    for (const Ptr<Act>& act : _selected.FindCampaign()->Acts) {
        // Chapter 0 stands for the act alone. The first act without chapter data ends the search,
        // as the acts after it are taken as not reached either.
        const IUserActData* reached = _selected.At(act->ResourceId.Id, 0).UserAct();
        if (!reached || reached->chapterData.empty())
            break;
        for (const Ptr<Chapter>& chapter : act->Chapters) {
            const StoryPlace place = _selected.At(act->ResourceId.Id, chapter->ResourceId.Id);
            if (chapter->GatedEndingCinematics.empty())
                continue;
            // Leaves only this act; the search goes on with the next one. Chapters without a gated
            // ending were skipped before, whether locked or not.
            if (!place.UserChapter())
                break;
            // The first event alone decides whether the ending is due. A chapter without events
            // therefore never matches.
            if (!chapter->ChapterEvents.empty() && place.IsComplete(*chapter->ChapterEvents.front()) &&
                !place.UserChapter()->hasEndingBeenShown)
                return place;
        }
    }
    return std::nullopt;
}

// The next chapter of the act; the selected one when the next is locked.
StoryPlace ChapterSelectWin::FindChapterAfter() const {
    const Ptr<Act> act = _selected.FindAct();
    if (!act || !_selected.UserAct()) {
        Log::Info(Format("Failed to find any user act data given actId {0}", _selected.ActId));
        return _selected;
    }
    // For the last of 5 chapters, find gives index 4 and next is the end, so the search falls
    // through to the return at the bottom. It doesn't go on into the next act.
    const auto next = std::ranges::find(act->Chapters, _selected.FindChapter()) + 1;
    if (next < act->Chapters.end()) {
        const StoryPlace after = _selected.At(_selected.ActId, (*next)->ResourceId.Id);
        if (after.UserChapter())
            return after;
    }
    return HandleLastSelectedChapterIdWithNoEvents(_selected);
}

// An epilogue that was seen has nothing to play, so the last chapter with events is selected instead.
StoryPlace ChapterSelectWin::HandleLastSelectedChapterIdWithNoEvents(StoryPlace selected) {
    Ptr<Act> act = selected.FindAct();
    // Only the last chapter of an act is ever replaced, and only once its intro has been shown;
    // until then it is returned as it is, so that its film can play.
    if (!act || act->Chapters.empty() || act->Chapters.back()->ResourceId.Id != selected.ChapterId ||
        !CampaignService::HasChapterIntroBeenShown(selected))
        return selected;
    size_t index = act->Chapters.size() - 1;
    // With 2, 1 and 0 events in three chapters, it starts at index 2, finds no events and stops at
    // index 1. A last chapter that has events stays selected, and index 0 is taken even without
    // any.
    while (index > 0 && act->Chapters[index]->ChapterEvents.empty())
        index--;
    selected.ChapterId = act->Chapters[index]->ResourceId.Id;
    return selected;
}

// --- The row ---

void ChapterSelectWin::UpdateChapterIcons() {
    const StoryPlace visible = _selected.At(_visibleActId, 0);
    Ptr<Act> act = visible.FindAct();
    if (!act || !visible.UserAct())
        return;
    const std::vector<Ptr<Chapter>>& chapters = act->Chapters;
    // The check also keeps the unsigned subtraction from wrapping. With 7 chapters and 5 icons the
    // warning names 2.
    if (chapters.size() > _chapterIcons.size())
        Log::Warning(Format("UI needs to make room for more chapters, not showing {0} chapters.",
                            chapters.size() - _chapterIcons.size()));

    const size_t room = std::min(chapters.size(), _chapterIcons.size());
    size_t filled = 0;
    // Fills icons from the left, and filled is the number in use. If the chapter that ends the row
    // stands at index 1 of 4, it takes icon 1, a locked icon drawn from the same chapter takes
    // icon 2, and filled ends at 3, so icon 3 is hidden below. If there is no room, the locked
    // icon is left out.
    while (filled < room) {
        const Chapter& chapter = *chapters[filled];
        UpdateChapterIcon(*_chapterIcons[filled++], chapter);
        if (!EndsRowForNewPlayer(chapter.ResourceId.Id))
            continue;
        if (filled < room)
            _chapterIcons[filled++]->UpdateUI(chapter, {.IsLocked = true, .IsDummyTreasureIcon = true},
                                              chapter.DisplayNameLockedKey.RawKey);
        break;
    }

    // Only icons in use join the gamepad row, because navigation would otherwise lead to hidden
    // ones.
    std::vector<Ref<Selectable>> row;
    for (size_t i = 0; i < _chapterIcons.size(); i++) {
        if (i < filled)
            row.push_back(_chapterIcons[i]->GetSelectable());
        else
            HideAtOnce(_chapterIcons[i]->Object());
    }
    UiSelectableUtils::NavigateInRow(row, {.Up = _playButton});
}

void ChapterSelectWin::UpdateChapterIcon(ChapterSelectIcon& icon, const Chapter& chapter) {
    const StoryPlace place = _selected.At(_visibleActId, chapter.ResourceId.Id);
    // A chapter without user data is locked. Such a chapter is never drawn as selected, even if
    // _selected names it.
    const bool isLocked = !place.UserChapter();
    const ChapterSelectIcon::Look look{.IsLocked = isLocked,
                                       .IsSelected = !isLocked && place == _selected,
                                       .IsCompleted = CampaignService::IsChapterComplete(place)};
    // The order of the cases matters: the chapter that ends a new player's row gets its completed
    // name even before it is complete.
    const LocalizedStringKey& name = look.IsCompleted || EndsRowForNewPlayer(place.ChapterId)
                                         ? chapter.DisplayNameCompletedKey
                                     : isLocked ? chapter.DisplayNameLockedKey
                                                : chapter.DisplayNameUnlockedKey;
    icon.UpdateUI(chapter, look, name.RawKey);
    if (!look.IsSelected)
        return;
    // The row may be hidden for a film, and its icon doesn't hear then that it is selected.
    HandleChapterIconGamepadNavigationSelected(icon.GetSelectable());
    // Drawing the row moves the focus to the selected icon. ShowControls moves it on to Play
    // later.
    Focus(*icon.GetSelectable());
}

Ptr<Act> ChapterSelectWin::ActBeside(int step) const {
    Ptr<Campaign> campaign = _selected.FindCampaign();
    if (!campaign)
        return nullptr;
    const std::vector<Ptr<Act>>& acts = campaign->Acts;
    // The index is signed, so a step before the first act gives -1 and fails the range check
    // instead of becoming a huge number.
    const auto index = std::ranges::find(acts, FindById(acts, _visibleActId)) - acts.begin() + step;
    return index >= 0 && index < std::ssize(acts) ? acts[index] : nullptr;
}

void ChapterSelectWin::UpdateActButtons() {
    // An act beyond the end has no button, whereas a next act that the player hasn't reached shows
    // one that can't be pressed.
    _previousActButton->Object().SetActive(ActBeside(-1) != nullptr);
    Ptr<Act> next = ActBeside(1);
    _nextActButton->Object().SetActive(next != nullptr);
    const IUserActData* reached = next ? _selected.At(next->ResourceId.Id, 0).UserAct() : nullptr;
    _nextActButton->SetInteractable(reached && !reached->chapterData.empty());
}

void ChapterSelectWin::Page(int step) {
    Ptr<Act> act = ActBeside(step);
    // Gamepad paging calls this without going through the buttons, so their state is checked here;
    // otherwise it could open an act that is still closed.
    if (!act || !(step < 0 ? _previousActButton : _nextActButton)->IsUsable())
        return;
    _visibleActId = act->ResourceId.Id;
    UpdateChapterIcons();
    UpdateActButtons();
    // Comes after the redraw, because it looks for unlocked icons in the new row. Forwards it
    // takes the first of them, backwards the last, as if the row went on across the acts.
    GamepadSelectUnlockedChapterIcon(step > 0);
}

void ChapterSelectWin::OnAdvance(UiEvent&) {
    if (_replayVideoButton->IsUsable())
        ReplayIntro();
}

void ChapterSelectWin::ReplayIntro() {
    // Play and replay sequences share _steps, so a running film or choice has to end before this
    // one takes its place.
    _steps.Stop();
    _steps = StartRoutine(Replay());
}

void ChapterSelectWin::GamepadSelectUnlockedChapterIcon(bool selectLowest) {
    // The view is evaluated anew when it is used, so it sees the icons as they are now. With no
    // unlocked icon the focus stays where it is.
    auto unlocked = _chapterIcons | std::views::filter([](const auto& icon) { return icon->IsUnlockedUiVisible(); });
    if (SettingsManager::UseGamepad() && !unlocked.empty())
        Focus(*(selectLowest ? unlocked.front() : unlocked.back())->GetSelectable());
}

void ChapterSelectWin::HandleChapterIconPressed(int32_t chapterId) {
    const StoryPlace pressed = _selected.At(_visibleActId, chapterId);
    // Pressing the selected chapter again must not restart its steps.
    if (pressed == _selected)
        return;
    _selected = pressed;
    for (const Ref<ChapterSelectIcon>& icon : _chapterIcons) {
        if (icon->ChapterId() != chapterId)
            icon->Deselect();
    }
    UpdateActButtons();
    // Everything noted for the former chapter is dropped; only the fact that some intro has played
    // is kept.
    _seen = {.AnyIntro = _seen.AnyIntro, .IsPressed = true};
    // After one film, a chapter with a match can show its controls at once. Others go through the
    // steps, which wait for twice the icon's animation: 0.3 seconds would make 0.6.
    if (_seen.AnyIntro && HasMatch(*_selected.FindChapter()))
        return ShowChapterWithoutCinematic();
    BeginSteps(2 * _chapterIcons.front()->GetAnimationSec());
}

void ChapterSelectWin::HandleChapterIconGamepadNavigationSelected(const Ref<Selectable>& icon) {
    // Going down from Play or from the rewards leads back to the icon that the player came from.
    UiSelectableUtils::UpdateSelectableNavigationDown(*_playButton, icon);
    _rewardsWidget->UpdateNavigationDown(icon);
}

void ChapterSelectWin::HandleChapterIconTreasureClicked(int32_t chapterId) {
    if (EndsRowForNewPlayer(chapterId))
        StartRoutine(ShowTreasure());
}

// Loads the rewards window behind a loading screen and shows it as a popup. It isn't kept in
// _steps, so beginning a new sequence doesn't stop it, but Hide does. The loading screen is local
// and goes at every exit.
Routine ChapterSelectWin::ShowTreasure() {
    static constexpr const char* WindowName = "ChapterSelectRewardsWin";
    LoadingScreenRequest loadingScreen(Name(), {.IsImmediate = true, .HasClearBg = true, .FgDelay = 0.1f});
    auto window = WinManager::Instance()->PreloadWin(WindowName);
    co_await window;
    auto treasure = window.Value() ? window.Value()->GetComponent<ChapterSelectRewardsWin>() : nullptr;
    if (!treasure) {
        Log::Error("ChapterSelectWin failed to get ChapterSelectRewardsWin component from loaded window.");
        WinManager::Instance()->DestroyWindow(WindowName);
        co_return;
    }
    using enum ChapterSelectRewardsWin::RewardItemType;
    treasure->SetData({{Deck, 1}, {Ticket, 1}, {Gold, 100}}, {"campaign.chapterSelect.rewards.unlock.soloArena",
                                                              "campaign.chapterSelect.rewards.unlock.practice",
                                                              "campaign.chapterSelect.rewards.unlock.ranked"});
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    // The window was loaded just for this popup, so it is destroyed when the popup closes.
    popup->SetHideCallback([] { WinManager::Instance()->DestroyWindow(WindowName); });
    treasure->Show(*popup);
}

// --- The selected chapter ---

void ChapterSelectWin::ShowRules() {
    Notices::Insist("campaign.preview.dialog.title",
                    Localized(_selected.FindChapter()->DisplayRulesDescriptionKey.RawKey));
}

void ChapterSelectWin::SetTitleTexts(const Chapter& chapter) {
    // ClearScreenFor clears this flag for a fullscreen film, which keeps the titles off its
    // picture until ShowControls sets it again.
    if (!_areTitlesActive)
        return;
    _campaignTitle->SetKey(_selected.FindCampaign()->DisplayNameKey.RawKey);
    _activeChapterText->SetLocalizedText(Format("{0} - {1}", Localized(chapter.DisplayChapterNumber.RawKey),
                                                Localized(chapter.DisplaySubTitleKey.RawKey)));
    FadeIn(_campaignTitle->Object());
    FadeIn(_activeChapterText->Object());
}

void ChapterSelectWin::ShowControls(const Chapter& chapter) {
    _areTitlesActive = true;
    SetTitleTexts(chapter);
    _skillsWidget->UpdateUi(chapter);
    const bool isComplete = CampaignService::IsChapterComplete(_selected);
    // The rewards of a chapter are given only once, so a completed one shows none.
    _rewardsWidget->UpdatUi(isComplete ? Chapter() : chapter, _playButton);
    // Inactive children are included because the button may still be hidden here; it fades in a
    // few lines below.
    _playButton->Object()
        .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
        ->SetKey(isComplete ? "story.playAgain" : "common.dialog.play");
    SetHideOnSecondaryWindowListActive(true);
    Focus(*_playButton);
    UiSelectableUtils::UpdateSelectableNavigationRight(*_playButton, _rewardsWidget->GetFirstSelectable());

    // The marker stays on while at least one event is open. A chapter without events counts as
    // done, since all_of is true for an empty list. The marker is searched among inactive children
    // because an earlier call may have switched it off.
    auto isOver = [this](const Ptr<ChapterEvent>& event) { return _selected.IsComplete(*event); };
    if (auto marker = _playButton->Object().GetComponentInChildren<BreadCrumbWidget>(Inactive::Include))
        marker->Object().SetActive(!std::ranges::all_of(chapter.ChapterEvents, isOver));
}

void ChapterSelectWin::ShowChapterWithoutCinematic() {
    Ptr<Chapter> chapter = _selected.FindChapter();
    if (!chapter)
        return Log::Error("ChapterSelectWin.ShowChapterWithoutCinematic() called with null chapter content passed.");
    // ShowSteps ends with this call, so _steps can be the very routine that is running. That is
    // why nothing follows the call there.
    _steps.Stop();
    _cinematicPlayer->StopPlayback();
    // No film has just left its last picture here, so the end image of the intro takes its place.
    if (Ptr<CinematicData> intro =
            FindCinematic(CampaignService::GetChapterCinematicIdToLaunch(_selected, DialogueModalType::Intro));
        intro && !intro->EndImageFile.empty())
        _cinematicPlayer->SetEndImage(intro->EndImageFile);
    ShowControls(*chapter);
    // It stands there at once, while the others fade in.
    if (_infoButton->Object().IsActiveSelf())
        AnimationUtils::PlayFadeInAnimation(_infoButton->Object(), {.Immediate = true});
}

void ChapterSelectWin::SetHideOnSecondaryWindowListActive(bool isActive) {
    Ptr<Chapter> chapter = _selected.FindChapter();
    // The flag tells whether a control applies to this chapter at all. One that doesn't is hidden
    // at once in both directions, so the info button never fades in without a rules text.
    const std::pair<SceneObject*, bool> controls[] = {
        {_topContainer.Get(), true},
        {&_replayVideoButton->Object(), true},
        {&_playButton->Object(), true},
        {&_infoButton->Object(), chapter && !Localized(chapter->DisplayRulesDescriptionKey.RawKey).empty()}};
    for (auto [control, applies] : controls)
        (!applies ? HideAtOnce : isActive ? FadeIn : FadeOut)(*control);
    if (isActive) {
        _skillsWidget->TryShow();
        _rewardsWidget->TryShow();
    } else {
        FadeOut(_skillsWidget->Object());
        FadeOut(_rewardsWidget->Object());
    }
}

void ChapterSelectWin::Focus(const Component& control) {
    GetComponent<QuorrinWindow>()->SelectAsDefault(&control.Object());
}

void ChapterSelectWin::HandlePlayPressed() {
    // Switched off before the event is raised, so that a second press can't report the chapter
    // twice and a listener that switches it on again has the last word.
    TogglePlayButtonInteractable(false);
    OnPlayPressed(_selected);
}

void ChapterSelectWin::TogglePlayButtonInteractable(bool isInteractable) {
    _playButton->SetInteractable(isInteractable);
}
