/*
 * Drives the selected chapter from film to choice to the next chapter. UpdateUi picks the ending,
 * the plain view or the intro, and a film runs as the routine in _cinematic. Its end arrives at
 * OnCinematicEnded, which takes the kind of film from _currentCinematicType and then reports it,
 * offers a choice or moves on. Reports are awaited behind a loading screen, and a confirmed one
 * leads to Show, to another film or to a further choice. The steps share _selected, so a change to
 * it decides what the following step finds.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "cinematics/CinematicPlayer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/Rewards.h"
#include "story/StoryReport.h"
#include "story/StoryWidgets.h"
#include "story/chapters/ChapterSelectWidgets.h"
#include "story/chapters/ChapterSelectWin.h"
#include "story/dialogue/StoryCardChoiceWin.h"
#include "story/dialogue/StoryMapModalController.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WinManager.h"

// What a chapter of a linear story needs next: its intro, its ending, a choice, an ally, or only Play.

using enum DialogueModalType;

namespace {

// Plays before the first chapter's own film.
int32_t StartingTheatricsId() {
    return UniqueResourceId::FromName("cinematic_starting_theatrics").Id;
}

// The search is by pointer, after the id has been resolved. An id that the act lacks gives the
// number of chapters, a position past the last one, and MoveToNextChapter then stays where it is.
ptrdiff_t PositionIn(const Act& act, int32_t chapterId) {
    return std::ranges::find(act.Chapters, FindById(act.Chapters, chapterId)) - act.Chapters.begin();
}

// Without a window: the player has just chosen them.
void AcceptCampaignRewards(const std::vector<RewardDescription>& rewards) {
    // Rewards claimed before are left out, and when none remain no request is sent.
    const std::vector<RewardId> ids = UnclaimedCampaignRewards(rewards);
    if (ids.empty())
        return;
    ServicesManager::Instance()->Rewards->AcceptReward(ids, [](const auto& results) {
        Ref<Inventory> inventory = ServicesManager::Instance()->Inventory;
        if (results && inventory->IsReady())
            inventory->Refresh();
    });
}

}  // namespace

void ChapterSelectWin::UpdateUi() {
    UpdateChapterIcons();
    UpdateActButtons();
    Ptr<Chapter> chapter = _selected.FindChapter();
    // The ending is tested first because a chapter with a due ending can also meet the conditions
    // of the plain view. Without a chapter the intro branch is taken, which finds no film and ends
    // in the error of OnCinematicEnded.
    if (chapter && IsEndingDue(*chapter))
        StartEndingSequence();
    else if (chapter && HasMatch(*chapter) && _hasShownIntroCinematic && _selected.HasIntroBeenShown())
        ShowChapterWithoutCinematic();
    else
        StartIntroSequence();
}

// Also when it was seen, but the choice behind it is still open.
bool ChapterSelectWin::IsEndingDue(const Chapter& chapter) const {
    auto isComplete = [this](const Ptr<ChapterEvent>& event) { return _selected.IsComplete(*event); };
    const auto& events = chapter.ChapterEvents;
    // The test for an empty list must come before front(). With two events, the first complete and
    // the second open, the ending is due even if it is not new; with both complete it is due only
    // while HasNewEnding() holds.
    return !chapter.GatedEndingCinematics.empty() && !events.empty() && isComplete(events.front()) &&
           (_selected.HasNewEnding() || !std::ranges::all_of(events, isComplete));
}

// --- Films ---

void ChapterSelectWin::StartIntroSequence(float delaySeconds, Ptr<CinematicData> overrideCinematicData) {
    // Set before the routine starts, because FindChapterCinematic reads it to choose the film and
    // OnCinematicEnded reads it to choose the next step.
    _currentCinematicType = Intro;
    // Noted at the start of the film, not at its end. UpdateUi needs it for the plain view, so
    // until it is set even an intro that was seen earlier is played.
    _hasShownIntroCinematic = true;
    _cinematic.Stop();
    _cinematic = StartRoutine(PlayChapterCinematic(delaySeconds, overrideCinematicData));
}

void ChapterSelectWin::StartEndingSequence() {
    _currentCinematicType = Ending;
    _cinematic.Stop();
    _cinematic = StartRoutine(PlayChapterCinematic(0, nullptr));
}

Routine ChapterSelectWin::PlayChapterCinematic(float delaySeconds, Ptr<CinematicData> cinematic) {
    if (delaySeconds > 0)
        co_await WaitSeconds(delaySeconds);
    // Looked up after the wait, so the film fits the selection as it is now and not as it was when
    // the delay began.
    if (!cinematic)
        cinematic = FindChapterCinematic();
    // A missing film is treated as one that has just ended. The controls come back and the story
    // goes on, where a plain return would leave the window waiting for an end that never comes.
    if (!cinematic) {
        Log::Warning("ChapterSelectWin.PlayChapterCinematic() got null cinematic data. " + DescribeSelection());
        _cinematicPlayer->HideSubtitles();
        OnCinematicEnded(UniqueResourceId::InvalidResourceId_);
        co_return;
    }
    ClearScreenFor(*cinematic);
    // Kept in a member because it must outlast this routine's own steps: OnCinematicStarted
    // removes it, or OnCinematicEnded if the film ends without having started.
    _loadingScreen = std::make_unique<LoadingScreenRequest>(
        Name(), LoadingScreenOptions{.IsImmediate = true, .HasClearBg = !cinematic->IsFullscreen});
    co_await _cinematicPlayer->Initialize(cinematic, true, false, true, true);
}

Ptr<CinematicData> ChapterSelectWin::FindChapterCinematic() const {
    Ptr<Chapter> chapter = _selected.FindChapter();
    if (!chapter)
        return nullptr;
    const Act& firstAct = *_selected.FindCampaign()->Acts.front();
    // True just for the intro of the first chapter in the first act. The starting film then goes
    // first, and HandleIntroCinematicEnded sends the chapter's own film after it; if the starting
    // film cannot be found, the own film is used directly.
    const bool opensStory =
        _currentCinematicType == Intro && !firstAct.Chapters.empty() && firstAct.Chapters.front() == chapter;
    Ptr<CinematicData> theatrics = opensStory ? FindCinematic(StartingTheatricsId()) : nullptr;
    return theatrics ? theatrics : FindCinematic(_selected.CinematicToLaunch(_currentCinematicType));
}

void ChapterSelectWin::ClearScreenFor(const CinematicData& cinematic) {
    // The controls vanish without a fade so that none can be used or seen over the film, while the
    // titles below fade out. ShowControls is called once the film has ended.
    for (SceneObject* control : {_topContainer.Get(), &_playButton->Object(), &_infoButton->Object(),
                                 &_replayVideoButton->Object(), &_skillsWidget->Object(), &_rewardsWidget->Object()})
        StoryWidgets::HideAtOnce(*control);
    _areTitlesActive = !cinematic.IsFullscreen;
    StoryWidgets::FadeOut(_campaignTitle->Object());
    StoryWidgets::FadeOut(_activeChapterText->Object());
    _cardChoiceWin->SetBackgroundAlpha(cinematic.IsFullscreen ? 1 : 0.75f);
}

std::string ChapterSelectWin::DescribeSelection() const {
    return Format(
        "_selectedCampaignId:{0}, _selectedActId:{1}, _selectedChapterId:{2}, _currentCinematicType:{3}, "
        "_isMastery:{4}",
        _selected.CampaignId, _selected.ActId, _selected.ChapterId, ToString(_currentCinematicType),
        _selected.IsMastery);
}

void ChapterSelectWin::OnCinematicStarted() {
    _loadingScreen.reset();
    if (Ptr<Chapter> chapter = _selected.FindChapter())
        SetTitleTexts(*chapter);
}

void ChapterSelectWin::OnCinematicEnded(int32_t cinematicId) {
    _loadingScreen.reset();
    // Taken and cleared before the handlers run, because they may start the next film, which sets
    // the type again. Clearing it afterwards would wipe that new value. An end that arrives with
    // None restores the controls and does nothing more.
    const DialogueModalType type = std::exchange(_currentCinematicType, None);
    Ptr<Chapter> chapter = _selected.FindChapter();
    if (!chapter)
        return Log::Error(
            Format("ChapterSelectWin.HandleIntroCinematicEnded() failed to find act content {0}, ended cinematicId:{1}",
                   DescribeSelection(), cinematicId));
    ShowControls(*chapter);
    if (type == Intro)
        HandleIntroCinematicEnded(*chapter, cinematicId);
    else if (type == Ending)
        HandleEndingCinematicEnded(*chapter, cinematicId);
}

void ChapterSelectWin::HandleIntroCinematicEnded(const Chapter& chapter, int32_t cinematicId) {
    Ptr<CinematicData> own = FindCinematic(_selected.CinematicToLaunch(Intro));
    // The starting film hands over to the chapter's own one. The comparison of ids matters when
    // both are the same film: without it, its end would start it again without limit.
    if (cinematicId == StartingTheatricsId() && own && own->ResourceId.Id != cinematicId)
        return StartIntroSequence(0, own);

    // Null when the intro was reported before. It is built ahead of MoveToNextChapter, which
    // changes the selection that the report describes.
    Ptr<StoryReport> report = _selected.HasIntroBeenShown() ? nullptr : StoryReport::OfIntro(_selected, cinematicId);
    if (chapter.ChapterEvents.empty()) {
        if (MoveToNextChapter())
            return;
        if (report)
            StartRoutine(GoOnAfterIntro(report));
        else
            SettleOnLastChapter();
        return;
    }
    const Ptr<ChapterEvent>& first = chapter.ChapterEvents.front();
    // The order of the tests matters, since TryShowChapterEventIntroModal opens the choice as it
    // answers. It is reached just for an event without a match that the player has data for, and
    // the ending follows only if no choice came up.
    if (!IsMatch(first) && _selected.UserEvent(*first) && !TryShowChapterEventIntroModal(first) &&
        !chapter.GatedEndingCinematics.empty())
        StartEndingSequence();
}

// Needs a chapter with at least one event, as the first is read directly. A new ending is reported
// and GoOnAfterEnding continues from there; one seen before goes straight to the second choice
// after a match, or else to the next chapter.
void ChapterSelectWin::HandleEndingCinematicEnded(const Chapter& chapter, int32_t cinematicId) {
    if (!_selected.HasEndingBeenShown(cinematicId))
        StartRoutine(GoOnAfterEnding(StoryReport::OfEnding(_selected, cinematicId)));
    else if (IsMatch(chapter.ChapterEvents.front()))
        TryOfferSecondChoice(chapter);
    else if (!MoveToNextChapter())
        SettleOnLastChapter();
}

// Steps one chapter ahead if that is unlocked, and returns false with the selection unchanged if
// not. With the highest unlocked chapter at position 2, a player at 1 moves to 2 and a player at 2
// stays.
bool ChapterSelectWin::MoveToNextChapter() {
    if (!_selected.UserAct()) {
        Log::Error(Format("Failed to find any user act data given actId {0}", _selected.ActId));
        return false;
    }
    const Act& act = *_selected.FindAct();
    const int32_t highestId = CampaignService::GetHighestUnlockedChapterId(
        *_selected.FindCampaign(), *_selected.UserCampaign(), _selected.ActId, _selected.IsMastery);
    if (!FindById(act.Chapters, highestId)) {
        Log::Error(
            Format("Failed to find valid positions for highestUnlocked chapterId({0} and/or selected chapter({1})",
                   highestId, _selected.ChapterId));
        return false;
    }
    const ptrdiff_t position = PositionIn(act, _selected.ChapterId);
    if (position >= PositionIn(act, highestId))
        return false;
    // The index is within the list, because the current position lies before that of an unlocked
    // chapter of the same act.
    _selected.ChapterId = act.Chapters[position + 1]->ResourceId.Id;
    _visibleActId = _selected.ActId;
    // Enters the flow again for the new chapter and may start its film, so callers that get true
    // must return without touching the old one.
    UpdateUi();
    return true;
}

// A chapter that stays selected keeps its last picture: its film would only lead here again.
void ChapterSelectWin::SettleOnLastChapter() {
    if (HandleLastSelectedChapterIdWithNoEvents())
        UpdateUi();
}

// --- Waiting for the backend ---

Routine ChapterSelectWin::WaitFor(Ptr<StoryReport> report) {
    // Lives as long as this routine, so the loading screen covers the wait and goes away by itself
    // afterwards. A failure is logged here but not passed on: callers have to ask IsConfirmed()
    // themselves.
    LoadingScreenRequest loadingScreen(Name());
    co_await report;
    if (!report->IsConfirmed())
        Log::Warning(Format("ChapterSelectWin stays at its chapter after a report that failed:{0}", report->Failure()));
}

Routine ChapterSelectWin::GoOnAfterIntro(Ptr<StoryReport> report) {
    co_await WaitFor(report);
    if (report->IsConfirmed())
        Show(_selected.CampaignId);
}

Routine ChapterSelectWin::GoOnAfterEnding(Ptr<StoryReport> report) {
    co_await WaitFor(report);
    Ptr<Chapter> chapter = _selected.FindChapter();
    // The failed report is ruled out first, so no second choice is offered on an ending that was
    // not accepted. If the choice is shown, this routine ends and HandleOptionChosen carries on.
    if (!report->IsConfirmed() || TryOfferSecondChoice(*chapter))
        co_return;
    if (!chapter->NewAllyImage.empty() && !chapter->NewAllyLocKey.RawKey.empty())
        co_await ShowNewAllyWinWaitToContinue(chapter);
    Show(_selected.CampaignId);
}

Routine ChapterSelectWin::ShowNewAllyWinWaitToContinue(Ptr<Chapter> chapter) {
    Log::Info("ChapterSelectWin.HandleOnCampaignsRefresh() going to show _newAllyWin for Chapter:" +
              chapter->ResourceId.UniqueName);
    SetHideOnSecondaryWindowListActive(false);
    _newAllyWin->Show(chapter->NewAllyImage, chapter->NewAllyLocKey.RawKey);
    Focus(*_newAllyWin->GetCloseBtn());
    // Waits for the window's object to become inactive rather than for the click, and only then
    // restores the setting switched off above and lets GoOnAfterEnding open the campaign again.
    co_await WaitUntil([this] { return !_newAllyWin->Object().IsActive(); });
    SetHideOnSecondaryWindowListActive(true);
}

// --- Choices ---

bool ChapterSelectWin::TryOfferSecondChoice(const Chapter& chapter) {
    if (chapter.ChapterEvents.size() < 2)
        return false;
    const Ptr<ChapterEvent>& second = chapter.ChapterEvents[1];
    // The player must have data for the second event and must not have chosen there yet. The modal
    // comes last because asking for it shows it.
    return _selected.UserEvent(*second) && !_selected.HasChoiceBeenMade(*second, Intro, StoryPlace::AnyChoice) &&
           TryShowChapterEventIntroModal(second);
}

// True means that a choice is shown or on its way, so the caller must not go on. False means that
// the event is complete or its dialogue has nothing to begin with.
bool ChapterSelectWin::TryShowChapterEventIntroModal(const Ptr<ChapterEvent>& event) {
    StoryDialogue dialogue{
        .Place = _selected, .ChapterEventId = event->ResourceId.Id, .Modal = event->IntroModal, .Type = Intro};
    if (_selected.IsComplete(*event) || !dialogue.Begin())
        return false;
    SetHideOnSecondaryWindowListActive(false);
    if (TryShowCardChoice(event))
        return true;

    // Has to be set before the call below, whose callback takes a copy of the dialogue; a handler
    // added later would be missing from that copy.
    dialogue.OnChosen = Bound(this, [this, event](int32_t choiceIndex) { HandleOptionChosen(event, choiceIndex); });
    WinManager::Instance()->PreloadWin(StoryMapModalController::WindowName(),
                                       Bound(this, [this, dialogue](SceneObject& window) {
                                           // Preloading takes time, and the player may have left
                                           // this window meanwhile. The choice is then not opened.
                                           if (!IsActiveAndEnabled())
                                               return;
                                           _modal = window.GetComponent<StoryMapModalController>();
                                           _modal->ShowPictures(true);
                                           _modal->Show(dialogue);
                                       }));
    return true;
}

bool ChapterSelectWin::TryShowCardChoice(const Ptr<ChapterEvent>& event) {
    const auto& lines = event->IntroModal->DialogueDataEvents;
    // Two cards can stand for a dialogue of exactly one line that has both options. Anything else
    // is left to the modal window.
    if (lines.size() != 1 || !lines[0]->Option1 || !lines[0]->Option2)
        return false;
    // Finds the film that would follow the choice of a side, so that both are ready before the
    // player decides.
    auto narration = [&](int32_t side) {
        return FindCinematic(CampaignService::GetPostRewardChoiceCinematicIdToPlay(
            _selected.CampaignId, _selected.IsMastery, *_selected.FindChapter(), _selected.IntroChoice(*event, side)));
    };
    return _cardChoiceWin->TryShow(_selected, *lines[0], {narration(0), narration(1)},
                                   [this, event](int32_t side) { HandleOptionChosen(event, side); });
}

void ChapterSelectWin::HandleOptionChosen(const Ptr<ChapterEvent>& event, int32_t choiceIndex) {
    // Choices count from 0, so 0 and 1 are the valid ones and an index of 2 is sent as 1.
    if (choiceIndex > 1) {
        Log::Error(Format(
            "ChapterSelectWin.TryShowChapterEventIntroModal() how was option3 selected? Linear campaigns that use "
            "ChapterSelectWin are assumed at most 2 choices. Chapter:{0}, ChapterEvent:{1}, going to use option2.",
            _selected.ChapterId, event->ResourceId.Id));
        choiceIndex = 1;
    }
    // Null when the choice was made on cards. The member is emptied before Hide runs, so nothing
    // that Hide sets off can find the closing window there.
    if (_modal)
        std::exchange(_modal, nullptr)->Hide();
    SetHideOnSecondaryWindowListActive(true);
    // A choice that is already recorded is not sent a second time.
    if (!_selected.HasChoiceBeenMade(*event, Intro, choiceIndex))
        StartRoutine(SendChoice(event, choiceIndex));
}

// The event is taken by value, because the routine goes on after its caller has returned and still
// needs it for the log and the retry.
Routine ChapterSelectWin::SendChoice(Ptr<ChapterEvent> event, int32_t choiceIndex) {
    Ptr<StoryReport> report = StoryReport::OfChoice(_selected, *event, Intro, choiceIndex);
    co_await WaitFor(report);
    AcceptCampaignRewards(report->Rewards());
    if (!report->IsConfirmed()) {
        Log::Error(
            Format("ChapterSelectWin.TryShowChapterEventIntroModal() OnIntroChoiceMade failure:{0}, chapterEvent:{1}",
                   report->Failure(), event->ResourceId.Id));
        // The player reads what went wrong first.
        co_await WaitUntil([] { return WinManager::Instance()->PopupCount() == 0; });
        // Offers the same choice again, so a failed report does not leave the player stuck.
        TryShowChapterEventIntroModal(event);
    } else if (_selected.FindChapter()->ChapterEvents.size() < 2) {
        StartEndingSequence();
    } else {
        // With two or more events the ending is not started directly. The campaign is opened anew,
        // and its state decides between a match, an ending and another choice.
        Show(_selected.CampaignId);
    }
}
