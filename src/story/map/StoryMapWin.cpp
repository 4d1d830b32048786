/*
 * Runs the window over a chapter's map: it plays the intro and ending films, offers those already
 * seen, and opens dialogues. Show reaches HandleCinematicEnded when the intro ends, or at once if
 * there is none to play, and the event raised there lets the listeners go on. Which event that is
 * depends on _currentCinematicType, so it is set before a film starts and cleared in Hide. The
 * dialogue window is requested early in Created, and ShowModalDelayed loads it if it is still not
 * there.
 */
#include "story/map/StoryMapWin.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "cinematics/CinematicPlayer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "story/StoryWidgets.h"
#include "story/dialogue/StoryMapModalController.h"
#include "story/map/ChapterEventRewardsWin.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

using enum DialogueModalType;

DESCRIBE(StoryMapReplayCinematicWidget, TitleText, ReplayButton);
DESCRIBE(StoryMapWin, _titlePlate, _chapterTitle, _replayWidgets, _cinematicPlayer, _rewardsWin, _animDelayChapterModal,
         _animDelayChapterEventModal);

void StoryMapReplayCinematicWidget::Offer(DialogueModalType type, int32_t cinematicId) {
    Ptr<CinematicData> cinematic = FindCinematic(cinematicId);
    Object().SetActive(cinematic != nullptr);
    // An id without a film is kept, but under the type None, so StartCinematic does not take it
    // for one on offer.
    ModalType = cinematic ? type : None;
    CinematicId = cinematicId;
    const bool hasTitle = cinematic && !cinematic->DisplayNameKey.RawKey.empty();
    TitleText->Object().SetActive(hasTitle);
    if (hasTitle)
        TitleText->SetKey(cinematic->DisplayNameKey.RawKey);
}

void StoryMapWin::Created() {
    std::vector<Ref<Selectable>> buttons;
    for (const Ref<StoryMapReplayCinematicWidget>& widget : _replayWidgets) {
        // Type and id are read at the click, because Offer gives the widget other films later.
        widget->ReplayButton->OnClick.Add(
            this, [this, widget] { OnCinematicReplayRequested(widget->ModalType, widget->CinematicId); });
        buttons.push_back(widget->ReplayButton);
    }
    UiSelectableUtils::NavigateInRow(buttons);
    _cinematicPlayer->OnVideoEnded.Add(this, &StoryMapWin::HandleCinematicEnded);
    _cinematicPlayer->OnPlaybackStarted.Add(this, [this] { OnCinematicStarted(); });
    _cinematicPlayer->OnVideoError.Add(this, &StoryMapWin::HideCinematicLoadingWin);
    WinManager::Instance()->PreloadWin(StoryMapModalController::WindowName, Bound(this, &StoryMapWin::TakeModal));
}

void StoryMapWin::TakeModal(SceneObject& window) {
    // Both the early load and ShowModalDelayed may deliver the window. The second delivery stops
    // here, or the handler below would be added twice.
    if (_modal)
        return;
    _modal = window.GetComponent<StoryMapModalController>();
    _modal->OnDialogueUpdated.Add(this, [this](const StoryDialogueData& line, SceneObject& holder, int32_t eventId) {
        if (IsActiveAndEnabled())
            OnModalDialogueUpdated(line, holder, eventId);
    });
    OnModalCoinHolderReady(_modal->GetCoinContainerTransform());
}

void StoryMapWin::Show(const StoryPlace& place) {
    _place = place;
    // A window that is already open does not play its entrance again.
    AnimationUtils::PlayStandardInAnimation(Object(), {.Immediate = Object().IsActiveSelf()});
    if (Ptr<Chapter> chapter = place.FindChapter())
        _chapterTitle->SetKey(chapter->DisplayNameUnlockedKey.RawKey);
    if (!CampaignService::HasChapterIntroBeenShown(place))
        return StartCinematic(Intro);
    // The intro has been seen, so this acts as if it had just ended, and the listeners go on by
    // the same way.
    _currentCinematicType = Intro;
    HandleCinematicEnded(CampaignService::GetChapterCinematicIdToLaunch(place, Intro));
}

void StoryMapWin::Hide() {
    if (!Object().IsActiveSelf())
        return;
    // Cleared first, so that a film which ends during the fade raises neither of the two end
    // events.
    _currentCinematicType = None;
    // A dialogue that still waits for its delay or its window must not open after this one has
    // gone.
    _modalShowCoroutine.Stop();
    HideModal();
    _rewardsWin->Dismiss();
    // A film fades together with the window. One that still loads would begin meanwhile.
    if (!_cinematicPlayer->IsReady())
        _cinematicPlayer->Object().SetActive(false);
    AnimationUtils::PlayStandardOutAnimation(
        Object(), {.CompleteCallback = [this] { _cinematicPlayer->Object().SetActive(false); }});
}

void StoryMapWin::ShowRewardsWin(const std::vector<AcceptRewardResult>& rewards,
                                 std::function<void()> onRewardsWinHidden) {
    _rewardsWin->Show(rewards, std::move(onRewardsWinHidden));
}

// --- Films ---

void StoryMapWin::StartCinematic(DialogueModalType type, int32_t requestedCinematicId) {
    _currentCinematicType = type;
    ToggleReplayWidgetsVisibility(false);
    // A requested film is played only if a widget offers it under this very type. Otherwise the
    // campaign picks one, and if that yields none either, the end is reported at once.
    const bool isOffered = GetReplayWidgetCinematicTypeFromId(requestedCinematicId) == type;
    if (Ptr<CinematicData> cinematic = FindCinematic(
            isOffered ? requestedCinematicId : CampaignService::GetChapterCinematicIdToLaunch(_place, type)))
        StartRoutine(
            _cinematicPlayer->Initialize(cinematic, {.UseClearLoadingBg = false, .HideLoadingOnInitFinish = false}));
    else
        HandleCinematicEnded(UniqueResourceId::InvalidResourceId_);
}

bool StoryMapWin::ShouldShowChapterIntroCinematic() const {
    // A chapter without an intro film has nothing to show, even if its intro does not count as
    // shown.
    return !CampaignService::HasChapterIntroBeenShown(_place) &&
           FindCinematic(CampaignService::GetChapterCinematicIdToLaunch(_place, Intro));
}

void StoryMapWin::HideCinematicLoadingWin() {
    _cinematicPlayer->HideLoadingWin();
}

void StoryMapWin::HandleCinematicEnded(int32_t cinematicId) {
    // StartCinematic has hidden the widgets, so they are filled again before the listeners go on.
    UpdateReplayWidgets();
    _cinematicPlayer->Object().SetActive(false);
    if (_currentCinematicType == Ending)
        OnEndingCinematicEnded(cinematicId);
    else if (_currentCinematicType == Intro)
        OnIntroCinematicEnded(cinematicId);
}

// Intros take the widgets first, endings what is left. With 3 widgets, 2 intros and 2 endings, the
// second ending finds no place, and the error reports 0 and 1 left over.
void StoryMapWin::UpdateReplayWidgets() {
    size_t used = 0;
    auto offer = [&](DialogueModalType type) {
        size_t leftOver = 0;
        for (int32_t cinematicId : CampaignService::GetSeenChapterCinematics(_place, type)) {
            if (used < _replayWidgets.size())
                _replayWidgets[used++]->Offer(type, cinematicId);
            else
                leftOver++;
        }
        return leftOver;
    };
    const size_t introsLeftOver = offer(Intro);
    const size_t endingsLeftOver = offer(Ending);
    // Takes the films of an earlier chapter off the widgets that are not needed now.
    while (used < _replayWidgets.size())
        _replayWidgets[used++]->Offer(None, UniqueResourceId::InvalidResourceId_);
    if (introsLeftOver + endingsLeftOver > 0)
        Log::Error(
            Format("StoryMapWin.UpdateReplayWidgets() not enough ui elements {0} to show introCinematics {1} or "
                   "endingCinematics {2}",
                   _replayWidgets.size(), introsLeftOver, endingsLeftOver));
}

void StoryMapWin::ToggleReplayWidgetsVisibility(bool toggle) {
    for (const Ref<StoryMapReplayCinematicWidget>& widget : _replayWidgets)
        widget->Object().SetActive(toggle);
}

DialogueModalType StoryMapWin::GetReplayWidgetCinematicTypeFromId(int32_t cinematicId) const {
    // Unused widgets carry the invalid id, but their type is None, so finding one of them does no
    // harm to the comparison in StartCinematic.
    const auto widget = Lists::Find(_replayWidgets, cinematicId, [](const auto& each) { return each->CinematicId; });
    return widget ? widget->ModalType : None;
}

void StoryMapWin::UpdateReplayWidgetTo3dNavigation(const Ref<Selectable>& eventCoin) {
    for (const Ref<StoryMapReplayCinematicWidget>& widget : _replayWidgets)
        UiSelectableUtils::UpdateSelectableNavigationUp(*widget->ReplayButton, eventCoin);
}

Ref<Selectable> StoryMapWin::GetFirstReplayWidgetSelectable() const {
    for (const Ref<StoryMapReplayCinematicWidget>& widget : _replayWidgets) {
        if (widget->Object().IsActiveSelf())
            return widget->ReplayButton;
    }
    return nullptr;
}

// --- Dialogues ---

bool StoryMapWin::TryShowModal(StoryDialogue dialogue) {
    dialogue.Place = _place;
    // A dialogue that does not begin leaves one that is already waiting untouched.
    if (!dialogue.Begin())
        return false;
    _modalShowCoroutine.Stop();
    _modalShowCoroutine = StartRoutine(ShowModalDelayed(std::move(dialogue)));
    return true;
}

Routine StoryMapWin::ShowModalDelayed(StoryDialogue dialogue) {
    // Event 0 stands for the dialogue of the chapter itself, which has its own delay.
    co_await WaitSeconds(dialogue.ChapterEventId == 0 ? _animDelayChapterModal : _animDelayChapterEventModal);
    WinManager& windows = *WinManager::Instance();
    if (!_modal) {
        // Goes with this routine, which may be stopped. Shown by the window manager, the book would then stay alone.
        const LoadingScreenRequest loadingScreen(StoryMapModalController::WindowName);
        auto loaded = windows.PreloadWin(StoryMapModalController::WindowName);
        co_await loaded;
        if (!loaded.Value())
            co_return GoOnWithout(dialogue);
        // Does nothing if the early load has delivered the window during the wait.
        TakeModal(*loaded.Value());
    }
    // A press that was meant for an open window would choose.
    co_await UiInputController::UntilSeen(&Object());
    // The dialogue has a title of its own.
    StoryWidgets::FadeOut(*_titlePlate);
    // The caller's callback moves into the new one, so both run: the title returns, then the
    // caller is told. This has to happen before the dialogue is moved into Show.
    dialogue.OnBeginHide = [this, tell = std::move(dialogue.OnBeginHide)] {
        StoryWidgets::FadeIn(*_titlePlate);
        if (tell)
            tell();
    };
    // Done before the window opens, or it could appear with pictures from the dialogue before.
    _modal->ShowPictures(false);
    windows.ShowWindow(StoryMapModalController::WindowName, {}, {.FadeInOnly = true});
    _modal->Show(std::move(dialogue));
}

// The dialogue cannot be shown. A chapter's dialogue has no choice, so the story goes on; an event can be opened again.
void StoryMapWin::GoOnWithout(const StoryDialogue& dialogue) {
    // This is still the caller's own callback. The title has not faded yet at this point, so it
    // need not be brought back.
    if (dialogue.OnBeginHide)
        dialogue.OnBeginHide();
    if (dialogue.ChapterEventId == 0 && dialogue.OnChosen)
        dialogue.OnChosen(0);
}

void StoryMapWin::HideModal() {
    if (_modal)
        _modal->Hide();
}

void StoryMapWin::PutModalBehind() {
    if (_modal)
        _modal->PutBehind();
}

void StoryMapWin::OfferChoiceAgain() {
    if (_modal)
        _modal->OfferChoiceAgain();
}

bool StoryMapWin::IsBusy() const {
    // A dialogue counts only once it is shown; the wait in ShowModalDelayed does not count by
    // itself.
    return IsAnimating() || (_modal && _modal->IsShown()) || _rewardsWin->IsShown() ||
           _cinematicPlayer->Object().IsActive();
}
