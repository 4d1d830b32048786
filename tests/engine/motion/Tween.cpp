/*
 * Starts tweens on transforms, panels, colours, materials and paths, steps the client by exact
 * times and compares the values with hand-worked ones. Beyond the values, the tests fix the rules
 * between tweens: when a start value is read, which tween ends which, when callbacks run, and what
 * remains after a stop, a finish or the end of the target. StepBy is the one way for tests to move
 * time.
 */
#include "engine/motion/Tween.h"

#include <gtest/gtest.h>

#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Path.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "tests/support/engine/TestClient.h"

namespace {

class TweenTest : public testing::Test {
protected:
    Ref<SceneObject> object = SceneObject::Make("thing");
    // Refers into object and so must be declared after it. It is of no use once a test has
    // destroyed the object.
    Transform& place = object->Transform();
    float X() const { return place.LocalPosition().x; }
    void StepBy(double seconds) { client.Step(seconds); }

private:
    TestClient client;
};

TEST_F(TweenTest, EveryValueGoesFromWhereItIsToItsGoal) {
    auto group = object->AddComponent<CanvasGroup>();
    auto sprite = object->AddComponent<SpriteRenderer>();
    sprite->SetSharedMaterial(Make<Material>());
    auto panel = SceneObject::Make("panel")->AddComponent<Image>();
    Rectangle& rectangle = panel->Rectangle();
    auto parent = SceneObject::Make("parent");
    parent->Transform().SetLocalPosition({0, 0, 10});
    Transform& inner = SceneObject::Make("inner", parent.Get())->Transform();
    inner.SetLocalRotation(Quaternion::Euler({0, 0, 0}));

    Tween::Scale(place, {3, 1, 1}, {.Seconds = 1});
    Tween::LocalPosition(place, {4, 0, 0}, {.Seconds = 1});
    Tween::Rotation(place, Quaternion::Euler({0, 90, 0}), {.Seconds = 1});
    // The goal is a place in the world. The parent stands at z 10, so inner has to travel to -10
    // in its own space for its world z to go from 10 to 0.
    Tween::Position(inner, {2, 0, 0}, {.Seconds = 1});
    Tween::LocalRotation(inner, Quaternion::Euler({0, 0, 60}), {.Seconds = 1});
    Tween::AnchoredPosition(rectangle, {0, 60}, {.Seconds = 1});
    Tween::SizeDelta(rectangle, {300, 100}, {.Seconds = 1});
    Tween::Alpha(*group, 0, {.Seconds = 1});
    Tween::Colour(*sprite, Colour::Black, {.Seconds = 1});
    Tween::Colour(*panel, Colour::Clear, {.Seconds = 1});
    Tween::MaterialFloat(sprite->OwnMaterial(), "_Brightness", 0, {.Seconds = 1});
    float counted = 0;
    // From replaces the reading of a current value, which a plain callback has no way to give.
    // Halfway between 4 and 8 it reports 6.
    Tween::Value(*group, 8, [&](float value) { counted = value; }, {.From = 4, .Seconds = 1});

    // Takes the part of the time that has passed, from 0 to 1. Without a curve the values follow
    // it evenly, and tweens of different kinds on the same target run side by side.
    auto expect = [&](float part) {
        EXPECT_FLOAT_EQ(place.LocalScale().x, 1 + 2 * part);
        EXPECT_FLOAT_EQ(X(), 4 * part);
        EXPECT_NEAR(place.EulerAngles().y, 90 * part, 0.01);
        EXPECT_NEAR(inner.Position().z, 10 - 10 * part, 0.0001);
        EXPECT_NEAR(inner.LocalEulerAngles().z, 60 * part, 0.01);
        EXPECT_FLOAT_EQ(rectangle.AnchoredPosition().y, 60 * part);
        EXPECT_FLOAT_EQ(rectangle.Width(), 100 + 200 * part);
        EXPECT_FLOAT_EQ(group->Alpha(), 1 - part);
        EXPECT_FLOAT_EQ(sprite->Colour().r, 1 - part);
        EXPECT_FLOAT_EQ(panel->Colour().a, 1 - part);
        EXPECT_FLOAT_EQ(sprite->OwnMaterial()->Float("_Brightness"), 1 - part);
        EXPECT_FLOAT_EQ(counted, 4 + 4 * part);
    };
    StepBy(0.5);
    expect(0.5f);
    StepBy(0.5);
    expect(1);
}

TEST_F(TweenTest, CallbacksFrameTheMotion) {
    std::string story;
    Tween tween = Tween::LocalPosition(place, {1, 0, 0},
                                       {.Seconds = 0.2f,
                                        .Delay = 0.1f,
                                        .OnBegin = [&] { story += "begins at " + std::to_string(X()).substr(0, 1); },
                                        .OnEnd = [&] { story += ", ends at " + std::to_string(X()).substr(0, 1); }});
    StepBy(0.05);
    EXPECT_TRUE(tween.IsWaiting() && !tween.IsRunning() && story.empty());
    // Moved during the delay, on purpose: the start value is read when the wait is over, so the
    // motion begins at 5.
    place.SetLocalPosition({5, 0, 0});
    StepBy(0.05);
    EXPECT_TRUE(!tween.IsWaiting() && tween.IsRunning());
    // Half of the 0.2 seconds of motion are over, and halfway from 5 to 1 is 3.
    StepBy(0.1);
    EXPECT_FLOAT_EQ(X(), 3);
    StepBy(0.5);
    EXPECT_FALSE(tween.IsRunning());
    EXPECT_EQ(story, "begins at 5, ends at 1");
}

// A slide shoots over its goal and settles: both tweens are started at once.
TEST_F(TweenTest, OneThatWaitsTakesOverFromTheRunningOne) {
    Tween slide = Tween::LocalPosition(place, {33, 0, 0}, {.Seconds = 0.255f});
    // Having a delay, it leaves the running slide alone when it is made. It begins as the slide
    // ends, at 0.255, and takes the 33 reached there as its start.
    Tween settle = Tween::LocalPosition(place, {30, 0, 0}, {.Seconds = 0.045f, .Delay = 0.255f});
    StepBy(0.2);
    EXPECT_TRUE(slide.IsRunning() && settle.IsWaiting());
    StepBy(0.055);
    EXPECT_FLOAT_EQ(X(), 33);
    StepBy(0.0225);
    EXPECT_FLOAT_EQ(X(), 31.5f);
    // A tween of another kind, started halfway through the settling, must not disturb it.
    Tween::Scale(place, Vector3::One, {.Seconds = 1});
    StepBy(0.0225);
    EXPECT_FLOAT_EQ(X(), 30);
}

TEST_F(TweenTest, AStartValueEndsAllOthersOfTheTarget) {
    bool hasEnded = false;
    auto onEnd = [&] { hasEnded = true; };
    auto group = object->AddComponent<CanvasGroup>();
    Tween fade = Tween::Alpha(*group, 0, {.Seconds = 1, .OnEnd = onEnd});
    Tween later = Tween::Alpha(*group, 1, {.Seconds = 1, .Delay = 1, .OnEnd = onEnd});
    Tween other = Tween::Scale(place, {2, 2, 2}, {.Seconds = 1});
    // The start value is set at once, before any step, and both the running and the waiting fade
    // are ended without their OnEnd. The scale tween has another target and goes on.
    Tween::Alpha(*group, 0.5f, {.From = 0.25f, .Seconds = 1});
    EXPECT_TRUE(!fade.IsRunning() && !later.IsWaiting() && other.IsRunning());
    EXPECT_FLOAT_EQ(group->Alpha(), 0.25f);
    // Three seconds are enough for the delayed fade to have run from 1 to 2, had it survived. The
    // alpha would then be 1 and not 0.5.
    StepBy(2);
    StepBy(1);
    EXPECT_FLOAT_EQ(group->Alpha(), 0.5f);
    EXPECT_FALSE(hasEnded);
}

TEST_F(TweenTest, StoppedStaysAndFinishedArrives) {
    int ended = 0;
    auto slide = [&](float delay) {
        place.SetLocalPosition({});
        return Tween::LocalPosition(place, {8, 0, 0}, {.Seconds = 1, .Delay = delay, .OnEnd = [&] { ended++; }});
    };
    slide(0);
    StepBy(0.25);
    // Leaves the value where it is, a quarter of the way to 8, and does not call OnEnd.
    Tween::StopAll(*object);
    StepBy(1);
    EXPECT_FLOAT_EQ(X(), 2);
    EXPECT_EQ(ended, 0);

    for (float delay : {0.f, 5.f}) {
        slide(delay);
        // Finishing takes effect in the next step, not in the call, so X is still 0 here. That
        // step brings even the tween with five seconds of delay to its goal, and OnEnd is called
        // for each.
        Tween::FinishAll(place);
        EXPECT_FLOAT_EQ(X(), 0);
        StepBy(0.01);
        EXPECT_FLOAT_EQ(X(), 8);
    }
    EXPECT_EQ(ended, 2);
}

TEST_F(TweenTest, StoppingAnObjectCoversItsMaterials) {
    auto sprite = object->AddComponent<SpriteRenderer>();
    sprite->SetSharedMaterial(Make<Material>());
    Tween own = Tween::MaterialFloat(sprite->OwnMaterial(), "_Brightness", 0, {.Seconds = 1});
    Tween another = Tween::MaterialFloat(sprite->OwnMaterial(), "_Desaturation", 1, {.Seconds = 1});
    EXPECT_TRUE(own.IsRunning() && another.IsRunning());
    // The target of these tweens is the sprite's own material and not the object, yet stopping the
    // object has to find them. The two run together because they change different values of it.
    Tween::StopAll(*object);
    EXPECT_FALSE(own.IsRunning() || another.IsRunning());
}

TEST_F(TweenTest, GoesOnWhileInactiveAndEndsWithItsTarget) {
    bool hasEnded = false;
    object->SetActive(false);
    Tween tween = Tween::LocalPosition(place, {1, 0, 0}, {.Seconds = 1, .OnEnd = [&] { hasEnded = true; }});
    auto sprite = SceneObject::Make("sprite")->AddComponent<SpriteRenderer>();
    sprite->SetSharedMaterial(Make<Material>());
    auto pulse = [&](const char* name) {
        // Going back and forth has no end of its own, so these two can stop running only because
        // their sprite is destroyed.
        return Tween::MaterialFloat(sprite->OwnMaterial(), name, 0, {.Seconds = 1, .GoesBackAndForth = true});
    };
    Tween light = pulse("_Brightness"), colour = pulse("_Desaturation");
    StepBy(0.5);
    EXPECT_FLOAT_EQ(X(), 0.5f);
    // Halfway through, so the steps below go past the time at which OnEnd would have come. A
    // destroyed target ends the tween without the callback.
    SceneObject::Destroy(object);
    SceneObject::Destroy(&sprite->Object());
    StepBy(1);
    StepBy(1);
    EXPECT_FALSE(tween.IsRunning() || light.IsRunning() || colour.IsRunning() || hasEnded);
}

TEST_F(TweenTest, MayGoBackAndForth) {
    Tween swing = Tween::LocalPosition(place, {4, 0, 0}, {.Seconds = 1, .GoesBackAndForth = true});
    // One way takes a second. The steps reach 0.75, 1.5, 2.25 and 3 seconds: 3 on the way out, 2
    // and 1 on the way back, and 4 at the end of the second way out.
    for (float x : {3.f, 2.f, 1.f, 4.f}) {
        StepBy(0.75);
        EXPECT_NEAR(X(), x, 0.001);
    }
    swing.Stop();
}

TEST_F(TweenTest, TheEndOfOneMayStartTheNext) {
    std::function<void(float)> bounce = [&](float to) {
        // The goal is captured by value, as each tween needs its own, and the function by
        // reference, so that it can start itself again.
        Tween::LocalPosition(place, {to, 0, 0}, {.Seconds = 1, .OnEnd = [&bounce, to] { bounce(-to); }});
    };
    bounce(10);
    StepBy(1);
    // The second tween began at 10 when the first ended. Halfway to -10 it is at 0.
    StepBy(0.5);
    EXPECT_NEAR(X(), 0, 0.001);
    StepBy(0.5);
    EXPECT_FLOAT_EQ(X(), -10);
    // Reaching -10 has already started the next one. It must be stopped here, since its callback
    // refers to the local bounce.
    Tween::StopAll(place);
}

TEST_F(TweenTest, CurvesMayShootOverTheGoal) {
    Tween::LocalPosition(place, {1, 0, 0}, {.Seconds = 1, .Curve = Curve::EaseOutBack});
    Tween::LocalRotation(place, Quaternion::Euler({0, 0, 90}), {.Seconds = 1, .Curve = Curve::EaseOutBack});
    StepBy(0.6);
    // The curve gives 1 - 2.70158 × 0.4³ + 1.70158 × 0.4², about 1.0993, at 0.6. The rotation goes
    // past its goal by the same part: 90 × 1.0993 is about 98.94 degrees.
    EXPECT_NEAR(X(), 1.0993, 0.001);
    EXPECT_NEAR(place.LocalEulerAngles().z, 98.94, 0.1);
    StepBy(0.4);
    EXPECT_EQ(X(), 1);
}

TEST_F(TweenTest, AShakenObjectComesBackToItsPlace) {
    place.SetLocalPosition({7, 7, 7});
    bool hasEnded = false, hasMoved = false;
    // The shake lasts one second. The first round breaks it off halfway, the second lets it end,
    // and both must leave the object exactly at its place.
    for (double seconds : {0.5, 1.0}) {
        Tween shake = Tween::Shake(place, {5, 5, 0}, 1, [&] { hasEnded = true; });
        // Ten additions of 0.1 come to slightly less than 1 in a double, so the second round takes
        // an eleventh step and is surely past the end.
        for (double time = 0; time < seconds; time += 0.1) {
            StepBy(0.1);
            hasMoved |= X() != 7;
            EXPECT_LE(std::abs(X() - 7), 5);
            // The strength in z is 0, so z must not change at all.
            EXPECT_EQ(place.LocalPosition().z, 7);
        }
        EXPECT_EQ(hasEnded, seconds == 1);
        shake.Stop();
        EXPECT_EQ(place.LocalPosition(), Vector3(7, 7, 7));
    }
    EXPECT_TRUE(hasMoved);
}

TEST_F(TweenTest, AShakenPanelStaysAtTheEdgeOfAParentThatGrows) {
    Rectangle& parent = SceneObject::Make("parent")->AddComponent<Image>()->Rectangle();
    Rectangle& panel = SceneObject::Make("panel", &parent.Object())->AddComponent<Image>()->Rectangle();
    panel.SetAnchors({0.5f, 1}, {0.5f, 1});
    panel.SetAnchoredPosition({3, 4});
    Tween::Shake(panel, {5, 5, 0}, 1);
    StepBy(0.5);
    // The panel hangs at the top edge, which moves while it shakes. What is restored has to be its
    // anchored position, as a local position kept from the start would no longer lie at the edge.
    parent.SetSize({100, 300});
    StepBy(0.6);
    EXPECT_EQ(panel.AnchoredPosition(), Vector2(3, 4));
}

TEST_F(TweenTest, APathIsTravelledBothWays) {
    auto path = SceneObject::Make("path")->AddComponent<Path>();
    for (Vector3 at : {Vector3(0, 0, 0), Vector3(0, 4, 3), Vector3(0, 0, 6)})
        SceneObject::Make("anchor", &path->Object())->AddComponent<PathAnchor>()->Transform().SetPosition(at);

    constexpr float Start = 0, End = 1;
    constexpr bool FacesAhead = true;
    Tween::AlongPath(place, *path, End, FacesAhead, {.Seconds = 2});
    StepBy(1);
    EXPECT_NEAR(place.Position().y, 4, 0.01);
    EXPECT_NEAR(place.Position().z, 3, 0.01);
    // The middle anchor is the top of the arc, so the direction of travel is level there and
    // points along z.
    EXPECT_NEAR(place.Forward().z, 1, 0.01);

    // The board moves the ends while something is on its way.
    path->Anchors().back()->Transform().SetPosition({0, 0, 12});
    StepBy(1);
    EXPECT_EQ(place.Position(), Vector3(0, 0, 12));

    // The way back begins at the end of the path. With FacesAhead the object turns to where it is
    // going, so its forward now points towards negative z.
    Tween::AlongPath(place, *path, Start, FacesAhead, {.Seconds = 2});
    StepBy(1);
    EXPECT_LT(place.Forward().z, -0.5);
    StepBy(1);
    EXPECT_EQ(place.Position(), Vector3(0, 0, 0));
}

}  // namespace
