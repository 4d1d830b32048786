/*
 * Checks the helpers that windows share: the text for remaining time, arithmetic on rectangles and
 * scales, hiding what is covered, hints that close on a click, the object pool and the order of
 * the canvas. The last part covers how gamepad input, cancel and tab events travel between nested
 * windows. Components start working only as frames pass, so many tests step the client before they
 * look. Reported mistakes are collected by the client and counted with TakeErrors().
 */
#include "ui/windows/WindowUtils.h"

#include "engine/ui/Rectangle.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/input/TabGroup.h"
#include "ui/windows/ObjectPool.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UiGamepadInputProcessor.h"
#include "ui/windows/UiHideOnOcclude.h"

namespace {

class WindowUtilsTest : public TestWindows<> {};

TEST_F(WindowUtilsTest, RemainingTimeIsReadable) {
    constexpr double Day = 86400;
    // Up to two full days the text counts hours past 24: 86400 + 3601 seconds is 25:00:01. Beyond
    // that it gives days, rounded up, so a single second more than two days already reads "3
    // days".
    const std::pair<double, const char*> rows[] = {
        {59, "00:00:59"}, {2 * Day, "48:00:00"}, {Day + 3601, "25:00:01"}, {2 * Day + 1, "3 days"}};
    for (const auto& [seconds, text] : rows)
        EXPECT_EQ(WindowUtils::GetQuorrinString(TimeSpan::FromSeconds(seconds)), text);
}

TEST_F(WindowUtilsTest, RectanglesGrowOnAllSides) {
    auto object = SceneObject::Make("Frame", Find("_dynamicUiRoot").Get());
    auto& rectangle = Rectangle::Of(object->Transform());
    // The pivot sits on the left edge, at half the height. Growing by 10 on each side turns a
    // width of 100 into 120, and the position must move by -10, or the frame would grow to the
    // right alone.
    rectangle.SetPivot({0, 0.5f});
    WindowUtils::InflateRectTransform(object, {10, 0});
    EXPECT_EQ(rectangle.SizeDelta(), Vector2(120, 100));
    EXPECT_EQ(rectangle.AnchoredPosition(), Vector2(-10, 0));
    WindowUtils::InflateRectTransform(SceneObject::Make("Plain"), {1, 1});
    EXPECT_EQ(client.TakeErrors().size(), 1u) << "It has no rectangle.";
}

TEST_F(WindowUtilsTest, RectanglesAreCopied) {
    auto object = SceneObject::Make("Frame", Find("_dynamicUiRoot").Get());
    Rectangle::Of(object->Transform()).SetSizeDelta({120, 100});
    auto other = SceneObject::Make("Other", Find("_dynamicUiRoot").Get());
    // Called for its effect: the target needs a rectangle before one can be matched to it.
    Rectangle::Of(other->Transform());
    WindowUtils::MatchRectTransform(object, other);
    EXPECT_EQ(Rectangle::Of(other->Transform()).SizeDelta(), Vector2(120, 100));
    // A missing target is reported as one error and does not throw.
    WindowUtils::MatchRectTransform(object, nullptr);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST_F(WindowUtilsTest, ScaleIsThatOfAllAbove) {
    auto outer = SceneObject::Make("Outer", Find("_dynamicUiRoot").Get());
    auto middle = SceneObject::Make("Middle", outer.Get());
    auto inner = SceneObject::Make("Inner", middle.Get());
    auto stranger = SceneObject::Make("Stranger");
    outer->Transform().SetLocalScale({2, 2, 1});
    middle->Transform().SetLocalScale({3, 3, 1});
    inner->Transform().SetLocalScale({5, 5, 1});
    // The product starts at the parent and includes the named ancestor, so the 5 of the inner
    // object itself is left out and the 3 of the middle one remains.
    EXPECT_EQ(WindowUtils::GetScalingFactorToParent(*inner, *middle), Vector3(3, 3, 1));
    // An object that is no ancestor is never met on the way up, so all scales above count: 3 * 2 =
    // 6.
    EXPECT_EQ(WindowUtils::GetScalingFactorToParent(*inner, *stranger), Vector3(6, 6, 1));
    EXPECT_EQ(WindowUtils::GetScalingFactorToParent(*inner, *inner), Vector3(1, 1, 1));
    EXPECT_EQ(WindowUtils::GetScalingFactorToParent(*stranger, *inner), Vector3(1, 1, 1));
}

TEST_F(WindowUtilsTest, CoveringWindowsHideWhatLiesBehind) {
    Ref<SceneObject> menu = Find("Screen");
    auto rune = client.Add<UiHideOnOcclude>("Rune", menu.Get());
    auto coin = client.Add<UiHideOnOcclude>("Coin", menu.Get());
    // Lets both components start before anything covers them.
    client.Step();
    coin->Object().SetActive(false);

    auto shop = client.Add<UiOccluder>("Shop", Find("_dynamicUiRoot").Get());
    EXPECT_FALSE(rune->Object().IsActive());
    // Order among siblings decides what covers what. As the last sibling the menu is drawn over
    // the shop, so the rune comes back at once, without a frame in between.
    Manager().SetWindowAsLastSibling(*menu);
    EXPECT_TRUE(rune->Object().IsActive());
    Manager().SetWindowAsFirstSibling(*menu);
    EXPECT_FALSE(rune->Object().IsActive());
    shop->Object().SetActive(false);
    EXPECT_TRUE(rune->Object().IsActive());
    // The coin was off before the shop came, so uncovering must not switch it on. What the
    // component did not hide, it does not show.
    EXPECT_FALSE(coin->Object().IsActive()) << "Somebody else has hidden it.";
}

TEST_F(WindowUtilsTest, ClickAnywhereClosesHints) {
    TestContent content;
    content.Write("templates/Hint.yaml", "Hint: {components: {UiHideOnClick: {_CloseStyle: ClickAnywhere}}}");
    auto hint = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Hint"), Find("_dynamicUiRoot").Get());
    // Time alone must not close the hint; that takes the click that follows.
    client.Run(0.5);
    EXPECT_TRUE(hint->IsActive());
    client.Click(Vector2{1, 1});
    client.Run(0.4);
    EXPECT_FALSE(hint->IsActive());

    // The touch begins while the hint is hidden and is not lifted, so no new press happens after
    // the hint opens. It must close all the same.
    client.Touch(Vector2{1, 1}, TouchPhase::Began);
    client.Run(0.5);
    hint->SetActive(true);
    client.Run(0.4);
    EXPECT_FALSE(hint->IsActive()) << "A finger rests on the screen.";
}

TEST_F(WindowUtilsTest, PoolHandsOutWhatIsFree) {
    TestContent content;
    content.Write("templates/Coin.yaml", "Coin: {}");
    content.Write("templates/Coins.yaml", "Coins: {components: {ObjectPool: {Prefab: Coin, InitialSize: 2}}}");
    auto pool = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Coins"))->GetComponent<ObjectPool>();
    // The pool fills itself in its first frame, with the two objects asked for in InitialSize.
    client.Step();
    EXPECT_EQ(pool->Object().ChildCount(), 2);
    pool->GetObject();
    Ref<SceneObject> second = pool->GetObject();
    // Both are in use, so the pool has to make a third instead of returning nothing.
    EXPECT_TRUE(pool->GetObject()->IsActive());
    EXPECT_EQ(pool->Object().ChildCount(), 3);
    // Switching an object off is all it takes to give it back; the next call finds it free.
    second->SetActive(false);
    EXPECT_EQ(pool->GetObject(), second);
}

TEST_F(WindowUtilsTest, WrongOrderOfTheCanvasIsReported) {
    TestContent content;
    // The list expects Menu and then Shop, but New stands between them. So New is reported where
    // Shop was due and again as an addition, and Shop is reported because it comes one place too
    // late.
    content.Write(
        "templates/Canvas.yaml",
        "Canvas: {components: {WinOrder: {WinOrderArray: [Menu, Shop]}}, children: {Menu: {}, New: {}, Shop: {}}}");
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Canvas"));
    std::vector<std::string> errors = client.TakeErrors();
    ASSERT_EQ(errors.size(), 3u);
    EXPECT_TRUE(errors[0].starts_with("Problem Window: New Found unexpectedly."));
    EXPECT_TRUE(errors[1].starts_with("New has been added to the scene"));
    EXPECT_TRUE(errors[2].starts_with("Shop Found unexpectedly."));
}

// --- What only gamepads use ---

class Scrolling : public UiGamepadInputProcessor {
    DESCRIBED(Scrolling, UiGamepadInputProcessor)

public:
    // Counts the frames in which this processor was given the gamepad.
    void ProcessInput() override { Frames++; }
    int Frames = 0;
};
DESCRIBE(Scrolling) {}

TEST_F(WindowUtilsTest, GamepadDrivesTheFrontWindowOnly) {
    auto list = client.Add<QuorrinWindow>("List", Find("_dynamicUiRoot").Get());
    auto scrolling = client.Add<Scrolling>("View", &list->Object());
    client.Run(0.1);
    EXPECT_EQ(scrolling->Frames, 0) << "Without a gamepad.";

    TestGamepad gamepad(client);
    gamepad.Wake();
    // Waking the gamepad may already have run frames, so the count starts afresh before the single
    // step.
    scrolling->Frames = 0;
    client.Step();
    EXPECT_EQ(scrolling->Frames, 1);
    // The new window is now in front, so the list behind it must get no more input and its count
    // stays at 1.
    client.Add<QuorrinWindow>("Dialog", Find("_dynamicUiRoot").Get());
    client.Step();
    EXPECT_EQ(scrolling->Frames, 1);
}

TEST_F(WindowUtilsTest, OnlyCancelsGoUpUntilTheyAreUsed) {
    std::vector<std::string> story;
    auto outer = client.Add<QuorrinWindow>("Outer", Find("_dynamicUiRoot").Get());
    auto inner = client.Add<QuorrinWindow>("Inner", &outer->Object());
    outer->CancelHandler = [&](UiEvent& event) {
        story.push_back("outer");
        event.Use();
    };
    // Leaves the event unused, which is why the cancel goes on to the outer window.
    inner->CancelHandler = [&](UiEvent&) { story.push_back("inner"); };
    // Must not run: a submit stays with the inner window even though that has no handler for it.
    outer->SubmitHandler = [&](UiEvent&) { story.push_back("never"); };
    UiEvent cancel, submit;
    inner->OnCancel(cancel);
    inner->OnSubmit(submit);
    EXPECT_EQ(story, (std::vector<std::string>{"inner", "outer"}));
}

TEST_F(WindowUtilsTest, TabEventsReachTheTabsOfTheWindowAround) {
    auto outer = client.Add<QuorrinWindow>("Outer", Find("_dynamicUiRoot").Get());
    auto inner = client.Add<QuorrinWindow>("Inner", &outer->Object());
    auto tabs = outer->Object().AddComponent<TabGroup>();
    std::vector<Ref<Toggle>> toggles;
    for (const char* name : {"Cards", "Decks", "Runes"}) {
        toggles.push_back(client.Add<Toggle>(name, &outer->Object()));
        toggles.back()->SetGroup(tabs);
    }
    tabs->SetToggles(toggles);
    toggles[1]->SetOn(true);
    // Going left from tab 1 would reach tab 0, but that one is disabled. The search goes on round
    // the end and stops at tab 2.
    toggles[0]->SetInteractable(false);
    UiEvent left;
    // Sent to the inner window, which has no tabs of its own, so the event has to climb to the
    // group of the outer one.
    inner->OnTabLeft(left);
    EXPECT_TRUE(left.IsUsed());
    EXPECT_EQ(tabs->GetActiveIndex(), 2);
    toggles[2]->SetOn(false);
    EXPECT_EQ(tabs->GetActiveIndex(), 2) << "One tab is always on.";
}

}  // namespace
