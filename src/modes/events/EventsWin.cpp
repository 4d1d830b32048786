/*
 * Hands the current event to its pages and looks after two things they share, the player's rank
 * and the background picture. A routine asks for the rank every ten seconds; the answer is not
 * awaited but noticed in EachFrame, which then gives the pages their data again. The picture is
 * loaded only when its key differs from the one loaded last, and one flag guards showing and
 * hiding it, so SetData may be called often.
 */
#include "modes/events/EventsWin.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/ui/Image.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "modes/events/EventRewardPages.h"
#include "modes/events/EventUtils.h"
#include "modes/events/EventsLandingWin.h"
#include "modes/events/EventsLeaderboardWin.h"
#include "services/core/ServicesManager.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(EventsWin, _inactiveEventWin, _players, _pages, _landingWin, _winRewardsWin, _rankRewardsWin, _leaderboardWin,
         _backgroundImage);

void EventsWin::Created() {
    _landingWin->OnRefreshRequest.Add(this, [this] { OnRefreshRequest(); });
    _leaderboardWin->OnRefreshRequest.Add(this, [this] { OnRefreshRequest(); });
}

void EventsWin::SetData(const Ptr<EventDescriptionStruct>& event) {
    _inactiveEventWin->SetActive(!event);
    _pages->SetActive(event != nullptr);
    _players->SetActive(event && event->imageKey.empty());
    // Without an event, the last one's picture stays.
    UpdateBackground(event ? event->imageKey : _loadedBgImage.value_or(""));
    if (!event)
        return;
    _landingWin->SetData(event);
    _winRewardsWin->SetData(*event);
    _rankRewardsWin->SetData(*event);
    _leaderboardWin->SetData(event);
}

// --- The rank ---

Routine EventsWin::UpdateRankRoutine() {
    constexpr float RankUpdateIntervalSec_ = 10;
    for (;; co_await WaitRealSeconds(RankUpdateIntervalSec_)) {
        if (EventUtils::FindEvent())
            Services().Events->UpdateEventLeaderboardRank();
    }
}

void EventsWin::EachFrame() {
    Ptr<EventDescriptionStruct> event = EventUtils::FindEvent();
    if (!event || event->ranking == _ranking)
        return;
    Log::Info(Format("EventsWin.Update() _ranking:{0}, EventDescription.ranking:{1} going to update!", _ranking,
                     event->ranking));
    // Without this, each frame would hand out the data again.
    _ranking = event->ranking;
    SetData(event);
}

// --- The background ---

void EventsWin::UpdateBackground(const std::string& imageKey) {
    if (!IsActiveAndEnabled())
        return;
    // An older load that ends late must not replace the newer picture.
    _bgLoad.Stop();
    if (imageKey == _loadedBgImage)
        return ShowBgImage();
    _bgLoad = StartRoutine(EventUtils::RequestEventBackgroundImage(imageKey, [this, imageKey](Asset<Sprite> sprite) {
        // The key stays unrecorded, so the next SetData tries the load again.
        if (!sprite)
            return;
        _backgroundImage->SetSprite(sprite);
        _loadedBgImage = imageKey;
        // A new picture fades in, also in place of another.
        _isBgShown = false;
        ShowBgImage();
    }));
}

void EventsWin::ShowBgImage() {
    if (std::exchange(_isBgShown, true))
        return;
    // AnimateBg set to false holds for one showing; the exchange turns it back to true.
    if (std::exchange(AnimateBg, true))
        _backgroundImage->GetComponent<MainMenuNavChangeAnimator>()->DoShow(SlideDirection::NONE);
    else
        AnimationUtils::PlayFadeInAnimation(_backgroundImage->Object(), {.Immediate = true});
}

void EventsWin::HideBgImage() {
    _bgLoad.Stop();
    // Clearing the flag lets the same picture come in again later without a new load.
    if (std::exchange(_isBgShown, false) && _backgroundImage)
        MainMenuNavChangeAnimator::EnsureWindowGetsHidden(&_backgroundImage->Object());
}
