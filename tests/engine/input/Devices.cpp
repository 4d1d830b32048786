/*
 * Checks how input events become the state that Mouse, Keyboard and Touches report for a frame.
 * Events are queued through TestClient or InputEvents, and a step turns them into that state. What
 * went down or up is told for one frame only, while what is held lasts until its release or the
 * loss of focus.
 */
#include <gtest/gtest.h>

#include "engine/input/InputEvents.h"
#include "tests/support/engine/TestClient.h"

namespace {

TEST(Devices, DownAndUpWithinOneFrameAreBothSeen) {
    TestClient client;
    client.Click(Vector2{30, 40}, MouseButton::Right);
    EXPECT_TRUE(Mouse::WentDown(MouseButton::Right));
    EXPECT_TRUE(Mouse::WentUp(MouseButton::Right));
    EXPECT_FALSE(Mouse::IsHeld(MouseButton::Right));
    // Mouse buttons count as keys for this question.
    EXPECT_TRUE(Keyboard::WentAnyDown());
    EXPECT_EQ(Mouse::Position(), (Vector2{30, 40}));
    client.PressKey(Key::F5);
    EXPECT_FALSE(Mouse::WentDown(MouseButton::Right));
    EXPECT_TRUE(Keyboard::WentDown(Key::F5));
    EXPECT_TRUE(Keyboard::WentUp(Key::F5));
    client.Step();
    EXPECT_FALSE(Keyboard::WentUp(Key::F5));
}

TEST(Devices, RepeatsAreNoNewPresses) {
    TestClient client;
    // The first event is the real press, and its frame has passed before the repeat comes.
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Up});
    client.Step();
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Up, .IsRepeat = true});
    client.Step();
    EXPECT_FALSE(Keyboard::WentDown(Key::Up));
    EXPECT_TRUE(Keyboard::IsHeld(Key::Up));
}

// Whole notches that come slowly count one by one, while a dense stream counts as one turn however
// much it adds up to: 30 times 0.4 is 12, yet the answer is 1. The cases share one client and run
// in order.
TEST(Devices, AWheelTurnsWithEachNotchAndASwipeOnce) {
    TestClient client;
    constexpr double Smooth = 1.0 / 60, Slow = 0.1;
    const struct {
        const char* What;
        float Notches;
        int Count;
        double Between, Frame;
        float Turned;
    } cases[] = {
        {"a wheel", -1, 3, 0.15, Smooth, -3},
        {"one that is turned briskly", -1, 9, 0.06, Smooth, -9},
        {"the same on a slow machine", 1, 9, 0.065, 0.05, 9},
        {"a short swipe", 1.0f / 15, 15, Smooth, Smooth, 1},
        {"a long one", 0.4f, 30, Smooth, Smooth, 1},
        {"one back", -0.4f, 30, Smooth, Smooth, -1},
        {"a notch after it", 1, 1, Smooth, Smooth, 1},
        {"a short swipe under X11", -1, 9, 0.028, Smooth, -1},
        {"a long one", 1, 25, 0.016, Smooth, 1},
        {"one on a slow machine", -1, 25, 0.016, Slow, -1},
    };
    for (const auto& each : cases) {
        float turned = 0;
        for (int told = 0, frame = 0; told < each.Count; frame++) {
            // Tells what is due by the time of this frame. With 0.016 between events and frames of
            // 0.1, the first frame gets one event and the second gets six.
            for (; told < each.Count && told * each.Between <= frame * each.Frame; told++)
                InputEvents::Add({.Kind = InputKind::Wheel, .Position = {0, each.Notches}});
            client.Step(each.Frame);
            turned += Mouse::Wheel().y;
        }
        EXPECT_EQ(turned, each.Turned) << each.What;
        // A pause without events ends the swipe, so the next case begins a new one.
        client.Run(0.2);
        EXPECT_EQ(Mouse::Wheel().y, 0);
    }
}

TEST(Devices, TouchesGoThroughTheirPhases) {
    TestClient client;
    Touches::AllowSeveral(true);
    auto phase = [](size_t index) { return Touches::All().at(index).Phase; };
    client.Touch(Vector2{10, 10}, TouchPhase::Began);
    client.Touch(Vector2{90, 90}, TouchPhase::Began, 1);
    EXPECT_EQ(Touches::Count(), 2);
    // Each call runs a frame, so the first finger rests while the second begins.
    EXPECT_EQ(phase(0), TouchPhase::Still);
    EXPECT_EQ(phase(1), TouchPhase::Began);
    client.Touch(Vector2{15, 10}, TouchPhase::Moved);
    EXPECT_EQ(Touches::All()[0].Movement, (Vector2{5, 0}));
    client.Touch(Vector2{15, 10}, TouchPhase::Ended);
    EXPECT_EQ(phase(0), TouchPhase::Ended);
    // An ended touch is still listed in its last frame and leaves in the next.
    client.Step();
    EXPECT_EQ(Touches::Count(), 1);
    EXPECT_EQ(Touches::All()[0].Finger, 1);
}

TEST(Devices, SecondFingerIsIgnoredUntilTheFirstIsLifted) {
    TestClient client;
    client.Touch(Vector2{10, 10}, TouchPhase::Began);
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended}) {
        client.Touch(Vector2{90, 90}, phase, 1);
        EXPECT_EQ(Touches::Count(), 1);
        // The second finger must leave no trace, neither as a touch nor as an event of the frame.
        EXPECT_TRUE(InputEvents::OfFrame().empty());
    }
    client.Touch(Vector2{10, 10}, TouchPhase::Ended);
    // The finger is accepted only with a new beginning, and it keeps its own number.
    client.Touch(Vector2{90, 90}, TouchPhase::Began, 1);
    ASSERT_EQ(Touches::Count(), 1);
    EXPECT_EQ(Touches::All()[0].Finger, 1);
}

TEST(Devices, WhatIsHeldEndsWithTheFocus) {
    TestClient client;
    client.Touch(Vector2{10, 10}, TouchPhase::Began);
    client.PressMouse(Vector2{5, 5});
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Space});
    client.Step();
    InputEvents::SetFocus(false);
    client.Step();
    EXPECT_FALSE(Keyboard::IsAnyHeld());
    EXPECT_TRUE(Mouse::WentUp(MouseButton::Left));
    // The touch needs one more frame, as it is still listed while it ends.
    client.Step();
    EXPECT_EQ(Touches::Count(), 0);
    EXPECT_FALSE(InputEvents::HasFocus());
}

}  // namespace
