/*
 * Tests how FindNextStep chooses the next step of a chapter from two sources: the progress
 * completed on the backend and the SeenSteps of the current visit. The tests set up progress
 * through StoryGame, sometimes edit the chapter itself, and compare the kind of step that comes
 * back.
 */
#include "story/chapters/ChapterSteps.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "localserver/progress/StoryProgress.h"
#include "tests/story/StoryGame.h"

using Kind = ChapterStep::Kind;

// One continuous story: each block builds on the progress and the chapter edits of the blocks
// above it, so their order matters.
TEST(ChapterSteps, FollowFromWhatTheBackendKnowsAndWhatThisVisitHasShown) {
    StoryGame game;
    game.Forget();
    // Looks the place up anew on each call, so it answers for the current state of the chapter.
    auto next = [](const char* event, const SeenSteps& seen) {
        return FindNextStep(StoryGame::PlaceOf(event), seen).What;
    };
    const SeenSteps intro{.Intro = true, .AnyIntro = true};
    const SeenSteps newEnding{.Ending = true, .NewEnding = true, .HasAdvanced = true};

    game.Complete({"event_lesson"});
    EXPECT_EQ(next("event_thief", {}), Kind::Intro);
    EXPECT_EQ(next("event_thief", intro), Kind::Play);
    EXPECT_EQ(next("event_thief", {.AnyIntro = true}), Kind::Intro) << "the player has never seen its film";
    EXPECT_EQ(next("event_lesson", {.AnyIntro = true}), Kind::Play);

    // A completed event goes to its ending, unless the player pressed it, which starts it over
    // with its intro, or has failed, which leads back to the match.
    game.Complete({"event_thief"});
    EXPECT_EQ(next("event_thief", {}), Kind::Ending);
    EXPECT_EQ(next("event_thief", {.IsPressed = true}), Kind::Intro);
    EXPECT_EQ(next("event_thief", {.Intro = true, .IsPressed = true}), Kind::Play);
    EXPECT_EQ(next("event_thief", newEnding), Kind::Choice);
    EXPECT_EQ(next("event_thief", {.Ending = true, .HasFailed = true}), Kind::Play);

    game.Complete({"event_flame"});
    // The same input gave Choice above; completing event_flame alone turns it into NextChapter.
    EXPECT_EQ(next("event_thief", newEnding), Kind::NextChapter);
    EXPECT_EQ(next("event_purse", {}), Kind::Intro);
    EXPECT_EQ(next("event_purse", intro), Kind::Choice);

    game.Complete({"event_purse"});
    EXPECT_EQ(next("event_purse", intro), Kind::Ending);
    EXPECT_EQ(next("event_purse", newEnding), Kind::Ally);
    EXPECT_EQ(next("event_purse", {.Ending = true, .NewEnding = true, .Ally = true}), Kind::NextChapter);
    EXPECT_EQ(next("event_purse", {.Ending = true}), Kind::NextChapter) << "an ally follows only a new ending";

    // Without ending films, the intro alone no longer leads to Ending. Only having advanced does.
    StoryGame::PlaceOf("event_purse").FindChapter()->GatedEndingCinematics.clear();
    EXPECT_EQ(next("event_purse", intro), Kind::Play);
    const SeenSteps answered{.Intro = true, .HasAdvanced = true};
    EXPECT_EQ(next("event_purse", answered), Kind::Ending) << "there is no match to play";
    std::vector<Ptr<ChapterEvent>>& events = StoryGame::PlaceOf("event_purse").FindChapter()->ChapterEvents;
    // Puts another event behind event_purse, so that it is no longer the last of its chapter.
    events.push_back(StoryGame::PlaceOf("event_thief").FindChapter()->ChapterEvents.front());
    EXPECT_EQ(next("event_purse", answered), Kind::NextChapter) << "only the last event leads to the ending";
}

TEST(ChapterSteps, WaitForAnEventThatThePlayerHasNotReached) {
    StoryGame game;
    auto unreached = Make<ChapterEvent>();
    unreached->ResourceId = UniqueResourceId::FromName("event_unreached");
    const StoryPlace place = StoryGame::PlaceOf("event_purse");
    // The chapter now holds a single event made on the spot, for which nothing was ever completed.
    place.FindChapter()->ChapterEvents = {unreached};
    EXPECT_EQ(FindNextStep(place, {.Intro = true}).What, Kind::Play);
}

TEST(ChapterSteps, RestAtAChapterWhoseMatchComesAfterAChoice) {
    StoryGame game;
    game.Forget();
    game.Complete({"event_lesson", "event_thief", "event_flame"});
    const StoryPlace place = StoryGame::PlaceOf("event_thief");
    // Written straight to the backend, so the refresh below has to follow before the client can
    // know of it.
    LocalServer::StoryProgress(game.Backend, game.Ouid, place.IsMastery)
        .See(place.ChapterId, DialogueModalType::Ending, StoryGame::Id("cinematic_something_warm"), true);
    game.RefreshProgress();
    // Reversing the events puts the match behind the choice. Although all three events are
    // complete and an ending film is seen, the step is Play and not NextChapter.
    std::ranges::reverse(place.FindChapter()->ChapterEvents);
    EXPECT_EQ(FindNextStep(place, {.AnyIntro = true}).What, Kind::Play);
}
