/*
 * Carries a chapter from its intro to the Play button: films, allies and choices are shown one
 * after another, and the backend is told what was seen or chosen. BeginSteps starts ShowSteps,
 * which asks FindNextStep for each step and awaits the routine that belongs to it. These routines
 * leave their results in _seen, and the next round of the loop decides by them and by _selected.
 * WaitFor holds the sequence until a report is answered, and MoveToNextChapter selects another
 * chapter when the current one has no step left. At the end the controls are shown.
 */
#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "base/Log.h"
#include "cinematics/CinematicPlayer.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayerGuide.h"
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
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

// The steps of a chapter, as ChapterSteps.h orders them.

// Plays before the first chapter's own film.
static constexpr const char* StartingTheatrics = "cinematic_starting_theatrics";

// Accepts the rewards without a window, because the player has just chosen them.
static void AcceptCampaignRewards(const std::vector<RewardDescription>& rewards) {
    auto tell = [](const std::string& fact) { Log::Info(">>> HandleOnCampaignRefresh() " + fact); };
    tell(Format("checking _waitForIntroModalREwards count:{0}", rewards.size()));
    // This loop only writes the log. What is accepted is decided by UnclaimedCampaignRewards
    // below.
    for (const RewardDescription& reward : rewards) {
        if (reward.source != RewardSource::Campaign)
            continue;
        tell(Format("found reward campaign source:{0}", reward.rewardId));
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (!pass.claimed)
                tell("accepting reward:" + pass.bundleKey);
        }
    }
    const std::vector<RewardId> ids = UnclaimedCampaignRewards(rewards);
    // With nothing left to claim no request is sent.
    if (ids.empty())
        return;
    // The callback may run after this function has returned, so it holds its own copy of tell. An
    // answer without results becomes an empty list and changes nothing.
    ServicesManager::Instance()->Rewards->AcceptReward(ids, [tell](const auto& results) {
        Ref<Inventory> inventory = ServicesManager::Instance()->Inventory;
        for (const AcceptRewardResult& result : results.value_or(std::vector<AcceptRewardResult>())) {
            tell(Format("acceptResult:{0}", result.bundleTypeHash));
            // Items of the types card, gold and card give 2. The inventory is refreshed just for
            // results that contain cards, and only if it is ready.
            const auto cards = std::ranges::count(result.items, "card", &AcceptRewardResult::ItemType::type);
            if (cards == 0)
                continue;
            tell(Format("accepted cardItems count:{0}", cards));
            if (inventory->IsReady())
                inventory->Refresh();
        }
    });
}

void ChapterSelectWin::BeginSteps(float delaySeconds) {
    // Two sequences at once would both write _seen and share the film player. _selected and _seen
    // must be set before this call, since the new routine decides by them.
    _steps.Stop();
    _steps = StartRoutine(ShowSteps(delaySeconds));
}

Routine ChapterSelectWin::ShowSteps(float delaySeconds) {
    using enum ChapterStep::Kind;
    // Gives the icons time to finish their animation after a press.
    if (delaySeconds > 0)
        co_await WaitSeconds(delaySeconds);
    for (;;) {
        // What the last step has earned may lead a new player out of the story.
        co_await WaitUntil([] { return !NewPlayerGuide::Get().IsLeadingOn(); });
        // Asked anew in every round, because the step before may have changed the chapter or what
        // has been seen of it.
        const ChapterStep step = FindNextStep(_selected, _seen);
        // Each branch returns once its step is over. Play ends the loop; anything else that isn't
        // named here means that the chapter is finished, and the loop goes on only if
        // MoveToNextChapter has found another.
        if (step.What == Intro)
            co_await StartIntroSequence();
        else if (step.What == Ending)
            co_await StartEndingSequence();
        else if (step.What == Choice)
            co_await OfferChoice(step.Event);
        else if (step.What == Ally)
            co_await ShowNewAllyWinWaitToContinue();
        else if (step.What == Play || !MoveToNextChapter())
            break;
    }
    // A film that has just played has left its picture, so only the controls are missing.
    // Otherwise ShowChapterWithoutCinematic provides the picture; it also stops _steps, which is
    // this routine, and so has to stay the last call.
    if (Ptr<Chapter> chapter = _selected.FindChapter(); chapter && (_seen.Intro || _seen.Ending))
        ShowControls(*chapter);
    else
        ShowChapterWithoutCinematic();
}

bool ChapterSelectWin::MoveToNextChapter() {
    // After progress confirmed by the backend the whole campaign is searched, so the story can go
    // on in another act. Without it, only the next chapter of the same act comes into question.
    const StoryPlace next = _seen.HasAdvanced ? FindDueChapter() : FindChapterAfter();
    // As at a new visit, a match chapter whose ending has opened no other one begins again with its film.
    const bool beginsAgain = _seen.Ending && !_seen.IsEndingLost && _seen.HasAdvanced && !_seen.AnyIntro &&
                             next.FindChapter() && HasMatch(*next.FindChapter());
    // Returning false ends the loop in ShowSteps. Beginning again requires that no intro has been
    // seen, and the intro sets AnyIntro, which is kept below, so the same chapter can't begin
    // again endlessly.
    if (next == _selected && !beginsAgain)
        return false;
    _selected = next;
    // The marks of the old chapter would make the new one skip its own steps. They are read above,
    // so they can't be cleared earlier.
    _seen = {.AnyIntro = _seen.AnyIntro};
    // Brings the row back to the selected chapter if the player has paged away, and has to precede
    // the redraw.
    _visibleActId = next.ActId;
    UpdateChapterIcons();
    UpdateActButtons();
    return true;
}

// --- Films ---

Routine ChapterSelectWin::StartIntroSequence() {
    // Marked before the film starts, so a chapter pressed while it runs already finds that an
    // intro has been seen.
    _seen.Intro = _seen.AnyIntro = true;
    // Used only in the log text of DescribeFilm.
    _currentCinematicType = DialogueModalType::Intro;
    const Ptr<Chapter> chapter = _selected.FindChapter();
    const auto& firstAct = _selected.FindCampaign()->Acts.front()->Chapters;
    const Ptr<CinematicData> own =
        FindCinematic(CampaignService::GetChapterCinematicIdToLaunch(_selected, DialogueModalType::Intro));
    const Ptr<CinematicData> theatrics = FindCinematic(UniqueResourceId::FromName(StartingTheatrics).Id);
    // Only the first chapter of the first act gets this film in front. If it is also the chapter's
    // own film, it is left to the next call, or it would play twice.
    if (theatrics && theatrics != own && !firstAct.empty() && firstAct.front() == chapter)
        co_await PlayChapterCinematic(theatrics);
    co_await PlayChapterCinematic(own);
    // An intro that is already recorded, as on a replay, isn't reported again.
    if (CampaignService::HasChapterIntroBeenShown(_selected))
        co_return;
    Ptr<StoryReport> report = StoryReport::OfIntro(_selected, own ? own->ResourceId.Id : 0);
    // A chapter with events can go on at once. One that is only a film has to wait for what it unlocks, unless the next
    // chapter is open already.
    if (!chapter->ChapterEvents.empty() || FindChapterAfter() != _selected)
        co_return;
    co_await WaitFor(report);
    // Or-ed in, so that progress from an earlier step isn't lost when this report fails.
    _seen.HasAdvanced |= report->IsConfirmed();
}

Routine ChapterSelectWin::StartEndingSequence() {
    _seen.Ending = true;
    _currentCinematicType = DialogueModalType::Ending;
    const Ptr<CinematicData> film =
        FindCinematic(CampaignService::GetChapterCinematicIdToLaunch(_selected, DialogueModalType::Ending));
    // An ending without a film is reported too, with the id 0, because PlayChapterCinematic
    // returns at once when it gets none.
    const int32_t filmId = film ? film->ResourceId.Id : 0;
    co_await PlayChapterCinematic(film);
    if (CampaignService::HasChapterEndingBeenShown(_selected, filmId))
        co_return;
    Ptr<StoryReport> report = StoryReport::OfEnding(_selected, filmId);
    co_await WaitFor(report);
    _seen.NewEnding = report->IsConfirmed();
    // Looked up again after the answer: if the ending still isn't recorded, it is marked as lost,
    // which keeps MoveToNextChapter from beginning the same chapter again.
    _seen.IsEndingLost = !CampaignService::HasChapterEndingBeenShown(_selected, filmId);
    _seen.HasAdvanced |= report->IsConfirmed();
    _seen.HasFailed = !report->IsConfirmed();
}

Routine ChapterSelectWin::PlayChapterCinematic(Ptr<CinematicData> cinematic) {
    // Without a film no end would ever be signalled, so the routine has to return before the wait
    // below.
    if (!cinematic) {
        Log::Warning("ChapterSelectWin.PlayChapterCinematic() got null cinematic data. " + DescribeFilm());
        _cinematicPlayer->HideSubtitles();
        co_return;
    }
    ClearScreenFor(*cinematic);
    // OnCinematicStarted drops this screen when the picture appears. The reset after the wait
    // covers a film that ended without having started.
    _loadingScreen = std::make_unique<LoadingScreenRequest>(
        Name(), LoadingScreenOptions{.IsImmediate = true, .HasClearBg = !cinematic->IsFullscreen});
    // Cleared before the player is started. A film before this one has left it true, and the wait
    // would end immediately, for instance between the starting film and the chapter's own.
    _isFilmOver = false;
    co_await _cinematicPlayer->Initialize(cinematic);
    co_await WaitUntil([this] { return _isFilmOver; });
    _loadingScreen.reset();
}

std::string ChapterSelectWin::DescribeFilm() const {
    return Format(
        "_selectedCampaignId:{0}, _selectedActId:{1}, _selectedChapterId:{2}, _currentCinematicType:{3}, "
        "_isMastery:{4}",
        _selected.CampaignId, _selected.ActId, _selected.ChapterId, _currentCinematicType, _selected.IsMastery);
}

Routine ChapterSelectWin::Replay() {
    // What follows the film comes again, too.
    _seen = {};
    co_await StartIntroSequence();
    // BeginSteps stops the routine in _steps, which is this one, so nothing may follow. The intro
    // is marked as seen by then, and the sequence goes on with what comes after it.
    BeginSteps();
}

void ChapterSelectWin::HideControls() {
    for (SceneObject* control : {_topContainer.Get(), &_playButton->Object(), &_infoButton->Object(),
                                 &_replayVideoButton->Object(), &_skillsWidget->Object(), &_rewardsWidget->Object()})
        StoryWidgets::HideAtOnce(*control);
}

void ChapterSelectWin::ClearScreenFor(const CinematicData& cinematic) {
    HideControls();
    // The titles fade out for each film, but OnCinematicStarted brings them back only where this
    // flag is set, that is, over a film that isn't fullscreen.
    _areTitlesActive = !cinematic.IsFullscreen;
    StoryWidgets::FadeOut(_campaignTitle->Object());
    StoryWidgets::FadeOut(_activeChapterText->Object());
    _cardChoiceWin->SetBackgroundAlpha(cinematic.IsFullscreen ? 1 : 0.75f);
}

void ChapterSelectWin::OnCinematicStarted() {
    // The picture is there now, so nothing has to be covered any longer.
    _loadingScreen.reset();
    if (Ptr<Chapter> chapter = _selected.FindChapter())
        SetTitleTexts(*chapter);
}

// --- Allies ---

Routine ChapterSelectWin::ShowNewAllyWinWaitToContinue() {
    // Marked first, so that the loop doesn't choose the same step again after the window is
    // closed.
    _seen.Ally = true;
    const Ptr<Chapter> chapter = _selected.FindChapter();
    Log::Info("ChapterSelectWin.HandleOnCampaignsRefresh() going to show _newAllyWin for Chapter:" +
              ToString(chapter->ResourceId));
    // The controls would otherwise stay behind the ally window. They return with the next
    // ShowControls.
    SetHideOnSecondaryWindowListActive(false);
    _newAllyWin->Show(chapter->NewAllyImage, chapter->NewAllyLocKey.RawKey);
    // Puts the focus on the close button, as the routine waits until the window is no longer
    // active.
    Focus(*_newAllyWin->GetCloseBtn());
    co_await WaitUntil([this] { return !_newAllyWin->Object().IsActive(); });
}

// --- Choices ---

Routine ChapterSelectWin::OfferChoice(Ptr<ChapterEvent> event) {
    // A press that was meant for an open window would choose.
    co_await UiInputController::UntilSeen(&Object());
    // Handed to the window that asks, whose callbacks complete it. Until then this routine sleeps.
    Answer<int32_t> chosen;
    if (TryShowCardChoice(*event, chosen)) {
        SetHideOnSecondaryWindowListActive(false);
    } else {
        // The row stays in sight behind a dialogue.
        ShowControls(*_selected.FindChapter());
        ShowDialogue(*event, chosen);
    }
    co_await chosen;
    // Emptied together with hiding, so that a later Hide of this window doesn't touch a dialogue
    // that is over. After a card choice it is empty anyway.
    if (_modal)
        std::exchange(_modal, nullptr)->Hide();

    int32_t choice = chosen.Value();
    // Choices count from 0, so 0 and 1 are valid, and a 2 is logged and reported as 1.
    if (choice > 1) {
        Log::Error(Format(
            "ChapterSelectWin.TryShowChapterEventIntroModal() how was option3 selected? Linear campaigns that use "
            "ChapterSelectWin are assumed at most 2 choices. Chapter:{0}, ChapterEvent:{1}, going to use option2.",
            ToString(_selected.FindChapter()->ResourceId), ToString(event->ResourceId)));
        choice = 1;
    }
    Ptr<StoryReport> report = StoryReport::OfChoice(_selected, *event, DialogueModalType::Intro, choice);
    co_await WaitFor(report);
    // Asks for less than a confirmation: rewards are accepted unless the report was refused, even
    // if IsConfirmed is false.
    if (!report->IsRefused())
        AcceptCampaignRewards(report->Rewards());
    _seen.HasAdvanced |= report->IsConfirmed();
    // Where an ending leads to a choice, no ally follows.
    _seen.NewEnding = false;
    // After a failure the choice is offered again.
    if (!report->IsConfirmed())
        Log::Error(
            Format("ChapterSelectWin.TryShowChapterEventIntroModal() OnIntroChoiceMade failure:{0}, chapterEvent:{1}",
                   report->Failure(), event->ResourceId.Id));
}

// Returns true if the card window has taken over the question. Only a modal with exactly one line
// and two options fits it; for everything else, or if the window itself declines, OfferChoice
// falls back to the dialogue.
bool ChapterSelectWin::TryShowCardChoice(const ChapterEvent& event, const Answer<int32_t>& chosen) {
    const auto& lines = event.IntroModal->DialogueDataEvents;
    if (lines.size() != 1 || !lines[0]->Option1 || !lines[0]->Option2)
        return false;
    // Finds the film that would follow a choice, once for side 0 and once for side 1, so that the
    // window has both before the player decides.
    auto narration = [&](int32_t side) {
        return FindCinematic(CampaignService::GetPostRewardChoiceCinematicIdToPlay(
            _selected.CampaignId, _selected.IsMastery, *_selected.FindChapter(), _selected.IntroChoice(event, side)));
    };
    return _cardChoiceWin->TryShow(_selected, *lines[0], {narration(0), narration(1)}, chosen);
}

void ChapterSelectWin::ShowDialogue(const ChapterEvent& event, const Answer<int32_t>& chosen) {
    StoryDialogue dialogue{.Place = _selected,
                           .ChapterEventId = event.ResourceId.Id,
                           .Modal = event.IntroModal,
                           .Type = DialogueModalType::Intro,
                           .OnChosen = chosen};
    // Has to come before the two lambdas, because each of them copies the dialogue as it is at
    // that moment.
    dialogue.Begin();
    auto show = [this, dialogue](SceneObject& window) {
        // The player has left while the window was loaded.
        if (!IsActiveAndEnabled())
            return window.SetActive(false);
        // Kept so that OfferChoice can hide the dialogue after the answer, and Hide if the player
        // leaves before it.
        _modal = window.GetComponent<StoryMapModalController>();
        _modal->ShowPictures(true);
        _modal->Show(dialogue);
    };
    // Takes the place of the dialogue when its window is missing. If the dialogue can be answered
    // without a choice, that answer wakes OfferChoice just as a press would; otherwise the player
    // is led to the main menu and no answer is given.
    auto goOn = [this, dialogue, chosen] {
        if (!IsActiveAndEnabled())
            return;
        if (std::optional<int32_t> answer = StoryDialogue(dialogue).AnswerWithoutChoice())
            return chosen(*answer);
        // Without its dialogue nobody can choose now. The choice is offered again when the player comes back.
        StateMachine::GoTo({"MainMenu"});
    };
    WinManager& windows = *WinManager::Instance();
    auto shown = windows.ShowWindow(StoryMapModalController::WindowName, Bound(this, show), {.FadeInOnly = true});
    windows.WhenMissing(shown, Bound(this, goOn));
}

// --- Waiting for the backend ---

Routine ChapterSelectWin::WaitFor(Ptr<StoryReport> report) {
    // The film or the choice is over, whatever the answer will lead to.
    ShowControls(*_selected.FindChapter());
    // Local to the routine, so the screen is covered exactly until the report is answered. The way
    // back lets the player leave for the main menu if the answer takes too long.
    LoadingScreenRequest loadingScreen(Name());
    loadingScreen.SetWayBack([] { StateMachine::GoTo({"MainMenu"}); });
    co_await report;
    // A failure is only logged here. The callers look at the report themselves and decide what it
    // means for _seen.
    if (!report->IsConfirmed())
        Log::Warning(Format("ChapterSelectWin stays at its chapter after a report that failed:{0}", report->Failure()));
}
