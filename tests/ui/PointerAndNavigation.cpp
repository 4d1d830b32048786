/*
 * Checks that small input helpers react to the presses of a test client, and that menus and
 * scrolled lists lead the player to the right place. The tests on scene objects build their own
 * TestClient and read the result back from those objects. Presses and touches go in through the
 * client, while the navigation, scrolling and markup helpers are called directly. The steps of the
 * scrolling test build on each other, so their order matters.
 */
#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "tests/support/engine/TestClient.h"
#include "ui/controls/ClickOrTouchTrigger.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/controls/UiSelectableUtils.h"

TEST(ClickOrTouchTrigger, FiresOnceForEachWait) {
    TestClient client;
    int presses = 0;
    // The button goes down before the trigger exists: a press that is still held counts once the
    // client runs.
    client.PressMouse(Vector2{5, 5}, MouseButton::Right);
    auto trigger = client.Add<ClickOrTouchTrigger>();
    trigger->OnClickOrTouch.Add([&] {
        presses++;
        EXPECT_TRUE(trigger->IsEnabled());
    });
    client.Run(0.1);
    EXPECT_EQ(presses, 1);
    client.ReleaseMouse(Vector2{5, 5}, MouseButton::Right);

    // One firing ends one wait, so the trigger is enabled again. The button is up by now, and
    // nothing fires until the touch begins.
    trigger->SetEnabled(true);
    client.Run(0.1);
    EXPECT_EQ(presses, 1);
    client.Touch(Vector2{5, 5}, TouchPhase::Began);
    EXPECT_EQ(presses, 2);
}

TEST(ClickOrTouchTrigger, HearsAClickThatIsOverWithinAFrameButNotTheOneThatEnablesIt) {
    TestClient client;
    int presses = 0;
    auto trigger = client.Add<ClickOrTouchTrigger>();
    trigger->OnClickOrTouch.Add([&] { presses++; });
    // Starts switched off, so that the button's click is what enables it. That same click must not
    // count as a press.
    trigger->SetEnabled(false);
    auto button = client.Add<Button>("Button", client.Canvas());
    button->Object().AddComponent<Graphic>()->Rectangle().SetSize({50, 50});
    button->OnClick.Add([&] { trigger->SetEnabled(true); });
    client.Step();
    client.Click(button);
    EXPECT_TRUE(trigger->IsEnabled());
    EXPECT_EQ(presses, 0);
    client.Click(Vector2{1, 1});
    EXPECT_EQ(presses, 1);
}

TEST(UiSelectableUtils, ThingsOnATableLeadToTheNearestAndStraightest) {
    TestClient client;
    std::vector<Ref<Selectable>> all;
    auto add = [&](float x, float z) {
        all.push_back(client.Add<Selectable>());
        all.back()->Transform().SetPosition({x, 0, z});
        return all.back();
    };
    // The order matters, as it is the order in the list and decides a tie. Upwards only slanted
    // has a greater z, downwards only behind has a smaller one, and nothing lies to the left.
    auto middle = add(0, 0), far = add(4, 0), slanted = add(2, 2), locked = add(1, 0), behind = add(0, -1);
    locked->SetInteractable(false);

    UiSelectableUtils::Determine3dSelectableNavigation(middle, all);
    // Both score the same: the first one wins.
    EXPECT_EQ(middle->Neighbour(MoveDirection::Right), far);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Up), slanted);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Down), behind);
    EXPECT_FALSE(middle->Neighbour(MoveDirection::Left));
    // With locked things allowed, the one at distance 1 beats far at distance 4.
    UiSelectableUtils::Determine3dSelectableNavigation(middle, all, /*allowNavigationToNonInteractable=*/true);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Right), locked);

    // Sets the left neighbour alone; the others found before must stay.
    UiSelectableUtils::UpdateSelectableNavigationLeft(*middle, far);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Left), far);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Down), behind);
}

TEST(UiSelectableUtils, ScrollsJustFarEnoughToShowAChild) {
    TestClient client;
    // 20 rows of 50 units behind a view of 200.
    auto view = client.Add<ScrollView>("View", client.Canvas());
    Rectangle::Of(*view).SetSize({100, 200});
    auto content = SceneObject::Make("Content", &view->Object())->AddComponent<Rectangle>();
    content->SetPivot({0.5f, 1});
    content->SetSize({100, 1000});
    view->SetContent(content);
    view->SetVerticalPosition(1);
    auto row = SceneObject::Make("Row", &content->Object())->AddComponent<Rectangle>();
    row->SetSize({100, 50});

    // The list can scroll by 1000 - 200 = 800 units, and position 1 is its top. A row at 300 ends
    // at 350, and with 25 units of room the view must end at 375, so it starts at 175. The row at
    // 200 then fits exactly and nothing moves. The row at 950 would need 825, which stops at 800,
    // position 0.
    constexpr struct {
        // Of the row and of the list, which leaves half a row of room beside it.
        float Top, Position;
    } steps[] = {{100, 1}, {300, 1 - 175 / 800.f}, {200, 1 - 175 / 800.f}, {100, 1 - 75 / 800.f}, {950, 0}};
    for (const auto& step : steps) {
        row->SetInsetAndSize(RectangleEdge::Top, step.Top, 50);
        constexpr float HalfARow = 0.5f;
        UiSelectableUtils::SnapScrollRectVertToSelectedChild(*view, *row, HalfARow);
        EXPECT_NEAR(view->VerticalPosition(), step.Position, 1e-4f) << step.Top;
    }
}

TEST(DynamicTextUtilities, MarkupOfTranslatorsBecomesThatOfLabels) {
    // The missing hash is added only where there is none, and the case of the tag stays as
    // written.
    EXPECT_EQ(DynamicTextUtilities::FixupStringTags("<COLOR=FF0000>a</color> <color=#00FF00>b</color>"),
              "<COLOR=#FF0000>a</color> <color=#00FF00>b</color>");
    EXPECT_EQ(DynamicTextUtilities::FixupStringTags("5 <img=TextIcons/Gold/> <img=texticons/Gem/> <img=TextIcons/Ore>"),
              "5 <sprite name=\"Gold\"> <sprite name=\"Gem\"> <sprite name=\"Ore>");
}
