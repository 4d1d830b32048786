/*
 * Works out what a chapter of a linear story needs next, from the player's progress and from what
 * this visit has shown. FindNextStep is a chain of early returns, so the order of its tests is
 * their order of precedence. It changes nothing itself: a different answer takes new progress or a
 * changed SeenSteps. Once the ending is seen, FindStepAfterEnding decides alone, so the same visit
 * doesn't get the ending twice.
 */
#include "story/chapters/ChapterSteps.h"

#include <algorithm>

#include "story/dialogue/StoryDialogue.h"

using Kind = ChapterStep::Kind;

static bool IsChoiceOpen(const StoryPlace& place, const ChapterEvent& event) {
    StoryDialogue dialogue{.Place = place,
                           .ChapterEventId = event.ResourceId.Id,
                           .Modal = event.IntroModal,
                           .Type = DialogueModalType::Intro};
    // The local dialogue is begun just to learn whether the intro modal has a line with an open
    // option. Nothing is shown by it.
    return place.UserEvent(event) && !place.IsComplete(event) && dialogue.Begin() &&
           !CampaignService::HasChapterEventModalChoiceBeenMade(place, event.ResourceId.Id, DialogueModalType::Intro,
                                                                CampaignService::AnyChoice);
}

// An ending that was seen is due again while a choice that follows it is still open.
static bool IsEndingDue(const StoryPlace& place, const Chapter& chapter) {
    auto isComplete = [&](const Ptr<ChapterEvent>& event) { return place.IsComplete(*event); };
    const auto& events = chapter.ChapterEvents;
    return !chapter.GatedEndingCinematics.empty() && !events.empty() && isComplete(events.front()) &&
           (CampaignService::ChapterHasNewEndingCinematicToShow(place) || !std::ranges::all_of(events, isComplete));
}

static ChapterStep FindStepAfterEnding(const StoryPlace& place, const Chapter& chapter, const SeenSteps& seen) {
    const auto& events = chapter.ChapterEvents;
    if (events.size() > 1 && IsChoiceOpen(place, *events[1]))
        return {Kind::Choice, events[1]};
    if (seen.NewEnding && !seen.Ally && !chapter.NewAllyImage.empty() && !chapter.NewAllyLocKey.RawKey.empty())
        return {Kind::Ally};
    // front() relies on the chapter having events, and FindNextStep answers Ending for none that
    // is empty.
    return {seen.HasAdvanced || !IsMatch(events.front()) ? Kind::NextChapter : Kind::Play};
}

ChapterStep FindNextStep(const StoryPlace& place, const SeenSteps& seen) {
    Ptr<Chapter> chapter = place.FindChapter();
    if (!chapter || seen.HasFailed)
        return {Kind::Play};
    if (seen.Ending)
        return FindStepAfterEnding(place, *chapter, seen);
    if (seen.IsPressed && !seen.Intro)
        return {Kind::Intro};
    // Must come before the ending test: a chapter that starts with a match stays on Play once its
    // intro is seen, even if an ending is due.
    if (seen.Intro && !chapter->ChapterEvents.empty() && IsMatch(chapter->ChapterEvents.front()))
        return {Kind::Play};
    if (IsEndingDue(place, *chapter))
        return {Kind::Ending};
    // The intro is skipped only when all three hold: some intro was seen, the chapter has a match,
    // and its own intro was shown before.
    if (!seen.Intro && !(seen.AnyIntro && HasMatch(*chapter) && CampaignService::HasChapterIntroBeenShown(place)))
        return {Kind::Intro};
    if (chapter->ChapterEvents.empty())
        return {Kind::NextChapter};
    const Ptr<ChapterEvent>& first = chapter->ChapterEvents.front();
    if (IsMatch(first) || !place.UserEvent(*first))
        return {Kind::Play};
    if (IsChoiceOpen(place, *first))
        return {Kind::Choice, first};
    // Reached without its film, it waits with a match that comes later.
    if (!seen.Intro)
        return {Kind::Play};
    if (!chapter->GatedEndingCinematics.empty())
        return {Kind::Ending};
    if (!seen.HasAdvanced)
        return {Kind::Play};
    // After a new answer, an ending without a film still leads on, unless more events follow.
    return {chapter->ChapterEvents.size() == 1 ? Kind::Ending : Kind::NextChapter};
}
