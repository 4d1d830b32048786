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
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Up});
    client.Step();
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Up, .IsRepeat = true});
    client.Step();
    EXPECT_FALSE(Keyboard::WentDown(Key::Up));
    EXPECT_TRUE(Keyboard::IsHeld(Key::Up));
}

TEST(Devices, AWheelTurnsWithEachNotchAndASwipeOnce) {
    TestClient client;
    auto turns = [&](float notches, int frames) {
        float sum = 0;
        for (int i = 0; i < frames; i++) {
            client.Turn(Vector2{30, 40}, {0, notches});
            sum += Mouse::Wheel().y;
        }
        client.Run(0.2);
        EXPECT_EQ(Mouse::Wheel().y, 0);
        return sum;
    };
    EXPECT_EQ(turns(-1, 3), -3);
    EXPECT_EQ(turns(1.0f / 15, 15), 1);
    EXPECT_EQ(turns(0.4f, 30), 1) << "a long one";
    EXPECT_EQ(turns(-0.4f, 30), -1);
    EXPECT_EQ(turns(1, 1), 1);
}

TEST(Devices, TouchesGoThroughTheirPhases) {
    TestClient client;
    Touches::AllowSeveral(true);
    auto phase = [](size_t index) { return Touches::All().at(index).Phase; };
    client.Touch(Vector2{10, 10}, TouchPhase::Began);
    client.Touch(Vector2{90, 90}, TouchPhase::Began, 1);
    EXPECT_EQ(Touches::Count(), 2);
    EXPECT_EQ(phase(0), TouchPhase::Still);
    EXPECT_EQ(phase(1), TouchPhase::Began);
    client.Touch(Vector2{15, 10}, TouchPhase::Moved);
    EXPECT_EQ(Touches::All()[0].Movement, (Vector2{5, 0}));
    client.Touch(Vector2{15, 10}, TouchPhase::Ended);
    EXPECT_EQ(phase(0), TouchPhase::Ended);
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
        EXPECT_TRUE(InputEvents::OfFrame().empty());
    }
    client.Touch(Vector2{10, 10}, TouchPhase::Ended);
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
    client.Step();
    EXPECT_EQ(Touches::Count(), 0);
    EXPECT_FALSE(InputEvents::HasFocus());
}

}  // namespace
