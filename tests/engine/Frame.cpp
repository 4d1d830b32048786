/*
 * Steps a client frame by frame and checks the order of the callbacks, how many fixed steps a
 * frame holds and which clocks move. Systems, component callbacks and a routine append to the one
 * string story, so a frame reads as a sentence. That string outlives a test and has to be cleared
 * just before the frames to be compared.
 */
#include <gtest/gtest.h>

#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "tests/support/engine/TestClient.h"

namespace {

std::string story;

const FrameSystem input(FrameStep::Input, [] { story += "input "; });
const FrameSystem tweens(FrameStep::Tweens, [] { story += "tweens "; });
const FrameSystem layout(FrameStep::Layout, [] { story += "layout "; });
const FrameSystem presentation(FrameStep::Presentation, [] { story += "shown"; });

class Clock : public Component {
    DESCRIBED(Clock, Component)

public:
    Routine Tick() {
        for (;;) {
            co_await NextFrame();
            story += "routine ";
            co_await EndOfFrame();
            story += "end ";
        }
    }
    int FixedSteps = 0;

private:
    void FirstFrame() override { story += "first "; }
    void FixedStep() override {
        story += "fixed ";
        FixedSteps++;
    }
    void EachFrame() override { story += "each "; }
    void LateFrame() override { story += "late "; }
    void GuiPass() override { story += "gui "; }
    void Destroyed() override { story += "destroyed "; }
};
DESCRIBE(Clock) {}

TEST(Frame, StepsComeInOrder) {
    TestClient client;
    auto clock = client.Add<Clock>();
    clock->StartRoutine(clock->Tick());
    story.clear();
    // No fixed step before its first frame.
    client.Step(0.02);
    EXPECT_EQ(story, "first input each routine tweens late layout gui end shown");

    auto doomed = client.Add<Clock>();
    // Destroyed before its first frame, so it adds no "first"; its only word is "destroyed", after
    // the late callbacks.
    SceneObject::Destroy(&doomed->Object());
    story.clear();
    client.Step(0.02);
    EXPECT_EQ(story, "fixed input each routine tweens late destroyed layout gui end shown");
}

TEST(Frame, FixedStepsFollowGameTime) {
    TestClient client;
    auto clock = client.Add<Clock>();
    // Uses up the first frame, in which no fixed step would run.
    client.Step(0);
    struct {
        float Scale;
        double Seconds;
        // One each 0.02 seconds, 17 at most: a frame of a minute does not catch up.
        int Steps;
    } cases[] = {{1, 0.01, 0}, {1, 0.01, 1}, {1, 0.1, 5}, {2, 0.1, 10}, {0, 1, 0}, {1, 60, 17}, {1, 0.02, 1}};
    // Time short of a step carries over: the first 0.01 gives none, the next completes 0.02 and
    // gives one. The last case gives one again, so what the minute left over is dropped and not
    // caught up later.
    for (auto& [scale, seconds, steps] : cases) {
        clock->FixedSteps = 0;
        GameTime::SetScale(scale);
        client.Step(seconds);
        EXPECT_EQ(clock->FixedSteps, steps) << seconds << " s at scale " << scale;
    }
}

TEST(Frame, OnlyTheRealClockMovesWithinAFrame) {
    TestClient client;
    EXPECT_GT(GameTime::RealSinceStart(), 0);
    client.Step(0.5);
    EXPECT_EQ(GameTime::FrameNumber(), 0);
    GameTime::SetScale(500);  // 100 is the most
    client.Step(0.25);
    EXPECT_EQ(GameTime::FrameNumber(), 1);
    EXPECT_FLOAT_EQ(GameTime::Delta(), 25);
    // 0.5 from the frame before, plus 0.25 times the capped scale of 100.
    EXPECT_FLOAT_EQ(GameTime::Now(), 25.5f);
    EXPECT_FLOAT_EQ(GameTime::UnscaledDelta(), 0.25f);
    EXPECT_FLOAT_EQ(GameTime::UnscaledNow(), 0.75f);

    double before = GameTime::RealSinceStart();
    // Moves the real clock by an hour without a frame, so the times of the frame stay.
    client.SetClocksForward(3600);
    EXPECT_DOUBLE_EQ(GameTime::RealSinceStart(), before + 3600);
    EXPECT_FLOAT_EQ(GameTime::UnscaledNow(), 0.75f);
}

}  // namespace
