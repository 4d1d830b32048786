/*
 * Answers the questions about an event that its screens share, without any state of its own. The
 * functions read the event's description, where a limit of 0 stands for no limit and a ranking of
 * 0 for no rank. The picture requests turn a key into a path and hand the callback on to the
 * resource manager.
 */
#include "modes/events/EventUtils.h"

#include <algorithm>

#include "base/Format.h"
#include "collection/UIDeckUtils.h"
#include "engine/SceneObject.h"
#include "store/sales/SaleTimerWidget.h"

constexpr const char* EventBackgroundImageDir_ = "ContentPack010/Images/Events/Backgrounds/";
constexpr const char* EventThumbnailImageDir_ = "ContentPack010/Images/Events/Thumbnails/";
constexpr const char* DefaultBackgroundImageFullPath_ = "ContentPack009/Images/NavLandingWins/Events-BG";
constexpr const char* DefaultThumbnailImageFullPath_ = "ContentPack009/Images/NavLandingWins/Events-Thumbnail";

static std::string OutOf(int32_t count, int32_t limit) {
    // The placeholder for the limit is left out when there is none, so the second argument then
    // goes unused.
    return Format(limit < 1 ? "{0}" : "{0} / {1}", count, limit);
}

bool EventUtils::IsEventValid(const Ptr<EventDescriptionStruct>& event) {
    return event && event->eventId != 0;
}

Ptr<EventDescriptionStruct> EventUtils::FindEvent() {
    // A description with id 0 counts as no event, so callers need to test for null and nothing
    // else.
    Ptr<EventDescriptionStruct> event = UIDeckUtils::CurrentEvent();
    return IsEventValid(event) ? event : nullptr;
}

EventDescriptionStruct::UserRun EventUtils::GetCurrentRun(const EventDescriptionStruct& event) {
    // The newest run is taken to be the last in the list.
    return event.runs.empty() ? EventDescriptionStruct::UserRun() : event.runs.back();
}

std::string EventUtils::GetWinsText(const EventDescriptionStruct& event) {
    return OutOf(GetCurrentRun(event).wins, event.maxWins);
}

std::string EventUtils::GetLossesText(const EventDescriptionStruct& event) {
    return OutOf(GetCurrentRun(event).losses, event.maxLosses);
}

bool EventUtils::HasRankReward(const EventDescriptionStruct& event) {
    // With cutoffs 10 and 50, rank 30 is rewarded by the second tier and rank 51 by none.
    return event.ranking > 0 &&
           std::ranges::any_of(event.rewardTableRanks, [&](const auto& tier) { return event.ranking <= tier.cutoff; });
}

void EventUtils::ShowCountdown(SaleTimerWidget& timer, const Ptr<EventDescriptionStruct>& event, Countdown countdown) {
    // The timer's function holds its own copy of the pointer and asks the event on each call, not
    // once in advance.
    if (countdown)
        timer.SetData([event, countdown] { return static_cast<float>((*event.*countdown)()); });
    timer.Object().SetActive(countdown != nullptr);
}

bool EventUtils::HasPlayedAllRuns(const EventDescriptionStruct& event) {
    // With a limit of 3, a total of 3 runs makes this true.
    return event.maxAllowedRuns > 0 && event.totalRuns >= event.maxAllowedRuns;
}

Routine EventUtils::RequestEventBackgroundImage(const std::string& imageKey,
                                                UIResourceManager::SpriteCallback callback) {
    return UIResourceManager::RequestImageSprite(
        imageKey.empty() ? DefaultBackgroundImageFullPath_ : EventBackgroundImageDir_ + imageKey, std::move(callback),
        "png");
}

Routine EventUtils::RequestEventThumbnailImage(const std::string& imageKey,
                                               UIResourceManager::SpriteCallback callback) {
    return UIResourceManager::RequestImageSprite(
        imageKey.empty() ? DefaultThumbnailImageFullPath_ : EventThumbnailImageDir_ + imageKey, std::move(callback),
        "png");
}
