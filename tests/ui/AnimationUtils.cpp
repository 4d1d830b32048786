/*
 * Checks the animations that windows, and numbers in them, go through, by stepping a client's
 * clock and reading scale, place, opacity and state in between. The fixture owns one window with a
 * canvas group, and a counter that tells how often a completion callback ran. Times are chosen a
 * little before and after the expected end, so that a frame more or less does not matter. Later
 * tests cover interruption, options, phones, bouncing and plain numbers.
 */
#include "ui/animation/AnimationUtils.h"

#include <gtest/gtest.h>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "tests/support/engine/TestClient.h"
#include "ui/windows/MobileUiSizer.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

using State = QuorrinWindow::AnimationState;
using AnimationUtils::Options;

// The order of the members matters: the window is made by the client, and the references below
// point into that window.
class AnimationUtilsTest : public testing::Test {
protected:
    TestClient client;
    Ref<QuorrinWindow> quorrinWindow = client.Add<QuorrinWindow>("Window");
    SceneObject& window = quorrinWindow->Object();
    CanvasGroup& group = *window.AddComponent<CanvasGroup>();
    int completed = 0;

    // Callback for an animation's end; it counts, so a second call or a missing one shows.
    std::function<void()> Count() {
        return [this] { completed++; };
    }
    float Scale() const { return window.Transform().LocalScale().x; }
    float Place() const { return window.Transform().LocalPosition().x; }
};

TEST_F(AnimationUtilsTest, WindowsComeAndGoIn300Milliseconds) {
    // Just the standard animation starts enlarged, at 1.1, and just the slide starts aside, 300 to
    // the right when it comes from LEFT.
    const struct {
        const char* Name;
        std::function<void(const Options&)> In, Out;
        float ScaleAtStart, PlaceAtStart;
    } rows[] = {
        {"standard", [&](auto& options) { AnimationUtils::PlayStandardInAnimation(window, options); },
         [&](auto& options) { AnimationUtils::PlayStandardOutAnimation(window, options); }, 1.1f, 0},
        {"fade", [&](auto& options) { AnimationUtils::PlayFadeInAnimation(window, options); },
         [&](auto& options) { AnimationUtils::PlayFadeOutAnimation(window, options); }, 1, 0},
        {"slide", [&](auto& options) { AnimationUtils::PlaySlideInAnimation(window, SlideDirection::LEFT, options); },
         [&](auto& options) { AnimationUtils::PlaySlideOutAnimation(window, SlideDirection::LEFT, options); }, 1, 300},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Name);
        completed = 0;
        // Starts hidden, so that the animation itself has to activate the window.
        window.SetActive(false);
        row.In({.CompleteCallback = Count()});
        EXPECT_TRUE(window.IsActive());
        EXPECT_EQ(quorrinWindow->AnimState(), State::FadeIn);
        EXPECT_FLOAT_EQ(Scale(), row.ScaleAtStart);
        EXPECT_FLOAT_EQ(Place(), row.PlaceAtStart);
        EXPECT_EQ(group.Alpha(), 0);
        EXPECT_FALSE(group.IsInteractable());
        // 0.28 is just short of 0.3 seconds; with the next 0.04 it is 0.32, just past the end.
        client.Run(0.28);
        EXPECT_EQ(completed, 0);
        client.Run(0.04);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(quorrinWindow->AnimState(), State::Idle);
        EXPECT_EQ(group.Alpha(), 1);
        EXPECT_EQ(Scale(), 1);
        EXPECT_EQ(Place(), 0);
        EXPECT_TRUE(group.IsInteractable());

        row.Out({.CompleteCallback = Count()});
        // A window on its way out lets the pointer through at once. Once it is inactive the group
        // blocks again, ready for the next time.
        EXPECT_FALSE(group.BlocksPointer());
        client.Run(0.32);
        EXPECT_EQ(completed, 2);
        EXPECT_FALSE(window.IsActive());
        EXPECT_TRUE(group.BlocksPointer());
        // The animation's scale and place are undone after the window has gone, so that it does
        // not come back shrunken or shifted.
        EXPECT_EQ(Scale(), 1);
        EXPECT_EQ(Place(), 0);

        row.In({.Immediate = true, .CompleteCallback = Count()});
        // An immediate animation has finished, callback included, before the call returns, without
        // a frame.
        EXPECT_EQ(completed, 3);
        EXPECT_EQ(group.Alpha(), 1);
        EXPECT_EQ(Scale(), 1);
        EXPECT_EQ(Place(), 0);
    }
}

TEST_F(AnimationUtilsTest, NewerAnimationReplacesTheOlder) {
    // Two ways to come back, each animated and immediate, make four cases.
    for (auto* comeBack : {&AnimationUtils::PlayStandardInAnimation, &AnimationUtils::PlayFadeInAnimation})
        for (bool immediate : {false, true}) {
            AnimationUtils::PlayStandardOutAnimation(window, {.CompleteCallback = Count()});
            // A third of the way out, so the older animation is still running when the window is
            // called back.
            client.Run(0.1);
            comeBack(window, {.Immediate = immediate});
            client.Run(0.5);
            // The replaced animation must not report completion, nor hide the window later. Half a
            // second is well past its end.
            EXPECT_EQ(completed, 0);
            EXPECT_TRUE(window.IsActive());
            EXPECT_EQ(group.Alpha(), 1);
            EXPECT_EQ(Scale(), 1);
        }
}

TEST_F(AnimationUtilsTest, WindowMayStayActiveWhenItFades) {
    AnimationUtils::PlayFadeOutAnimation(window, {.Delay = 1, .RemainActive = true});
    // The fade waits for a second, so at 0.9 nothing has changed. At 1.4 both the delay and the
    // 0.3 seconds are over.
    client.Run(0.9);
    EXPECT_EQ(group.Alpha(), 1);
    client.Run(0.5);
    EXPECT_EQ(group.Alpha(), 0);
    EXPECT_TRUE(window.IsActive());
    EXPECT_TRUE(group.IsInteractable());
}

TEST_F(AnimationUtilsTest, AWindowThatIsThereCanBeUsedUnlessToldOtherwise) {
    for (bool disablesInteract : {false, true}) {
        // Switched off beforehand by someone else, while the window is already active.
        group.SetInteractable(false);
        AnimationUtils::PlayFadeInAnimation(window, {.DisableInteract = disablesInteract});
        client.Run(0.5);
        // By default the animation leaves the switch alone, and it stays off. With DisableInteract
        // the animation manages it and turns it on at its end.
        EXPECT_EQ(group.IsInteractable(), disablesInteract);
    }
}

TEST_F(AnimationUtilsTest, PhonesHaveTheirOwnScale) {
    // Windows are 1.2 times as large there.
    *MobileUiSizer::debugForceMobile = true;
    window.AddComponent<MobileUiSizer>();
    AnimationUtils::PlayStandardInAnimation(window);
    // 1.2 for the phone times 1.1 for the start of the animation.
    EXPECT_FLOAT_EQ(Scale(), 1.32f);
    // Jumps to the end; the step after it lets the client apply that.
    AnimationUtils::FinishAnimations(*quorrinWindow);
    client.Step();
    EXPECT_FLOAT_EQ(Scale(), 1.2f);
    AnimationUtils::PlayFadeOutShrinkAnimation(window);
    client.Run(0.4);
    // 1.2 times 0.8: unlike the standard way out, this one leaves the window shrunken.
    EXPECT_FLOAT_EQ(Scale(), 0.96f);
    EXPECT_FALSE(window.IsActive());
    AnimationUtils::PlayQuickGrowAnimation(window);
    client.Run(0.15);
    // The growth begins after a pause, in which the window stays hidden.
    EXPECT_FALSE(window.IsActive());
    client.Run(0.5);
    EXPECT_TRUE(window.IsActive());
    // Back at the phone's scale, although it started from the 0.96 left behind.
    EXPECT_FLOAT_EQ(Scale(), 1.2f);
}

TEST_F(AnimationUtilsTest, BouncesUntilStopped) {
    auto& rectangle = Rectangle::Of(*quorrinWindow);
    // A second down and a second up.
    AnimationUtils::Bounce(20, rectangle);
    // One full round takes two seconds, so it is back at the top, at 20; a second later it is at
    // the bottom, at 0.
    client.Run(2.02);
    EXPECT_NEAR(rectangle.AnchoredPosition().y, 20, 0.5f);
    client.Run(1);
    EXPECT_NEAR(rectangle.AnchoredPosition().y, 0, 0.5f);
    AnimationUtils::StopAnimations(*quorrinWindow);
    // Had it gone on, this second would have carried it up to 20 again.
    client.Run(1);
    EXPECT_NEAR(rectangle.AnchoredPosition().y, 0, 0.5f);
}

TEST_F(AnimationUtilsTest, NumbersArriveAtTheirGoal) {
    std::vector<float> values;
    // Notes each value and checks that the fraction stays within 0 and 1, even when a frame
    // overshoots.
    auto note = [&](float value, float fraction) {
        values.push_back(value);
        EXPECT_GE(fraction, 0);
        EXPECT_LE(fraction, 1);
    };
    quorrinWindow->StartRoutine(AnimationUtils::TweenValue(10, 20, 1, {.easeInOut = true}, note));
    // The first value is reported as soon as the routine starts, before a frame has passed.
    EXPECT_EQ(values, std::vector<float>{10});
    client.Step(0.25);
    client.Step(0.25);
    // Half of the time is over, and an ease that is symmetrical passes the middle there: 15
    // between 10 and 20.
    EXPECT_NEAR(values.back(), 15, 0.01f);
    // A single frame far longer than the second that the tween takes must still end exactly on 20.
    client.Step(5);
    client.Step();
    EXPECT_EQ(values.back(), 20);
    size_t count = values.size();
    client.Run(1);
    // Once at the goal, it reports nothing more.
    EXPECT_EQ(values.size(), count);

    values.clear();
    quorrinWindow->StartRoutine(AnimationUtils::TweenValue(3, 3, 1, {.easeInOut = true}, note));
    client.Run(1);
    // With nothing to cover, one report is enough, not one for each frame of the second.
    EXPECT_EQ(values, std::vector<float>{3});
}

}  // namespace
