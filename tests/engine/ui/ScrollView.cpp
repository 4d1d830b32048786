/*
 * Scrolls a list of 1000 pixels in a view of 100 by finger, mouse, wheel, scrollbar and code.
 * Nearly all tests read the result from the place of the content, which runs from 0 at the top to
 * 900 at the bottom, while the view's own position runs from 1 down to 0. Dragging sets a velocity
 * that lives on after the release, so many tests run the client for a while before they look
 * again.
 */
#include "engine/ui/ScrollView.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/ContentFitter.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/VerticalGroup.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// 200 x 100 pixels in the middle of the screen, 1000 of content.
struct ScrollViewTest : testing::Test {
    // The template has to be written before it is loaded. The content hangs with its upper edge on
    // that of the view, so its anchored position tells how far it was scrolled.
    ScrollViewTest() {
        content.Write("templates/List.yaml", R"(
List:
  rect: {size: [200, 100]}
  components: {ScrollView: {}, Graphic: {}}
  children:
    content: {rect: {anchorMin: [0, 1], anchorMax: [1, 1], pivot: [0.5, 1], size: [0, 1000]}}
    verticalScrollbar:
      rect: {anchorMin: [1, 0], anchorMax: [1, 1], pivot: [1, 0.5], size: [10, 0]}
      components: {Scrollbar: {}, Graphic: {}}
      children:
        handle: {rect: {size: [10, 0]}}
)");
        view = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("List"), client.Canvas())->GetComponent<ScrollView>();
        client.Step();
    }

    // Downwards from the top, in pixels.
    float Scrolled() const { return view->Content()->AnchoredPosition().y; }

    TestContent content;
    TestClient client;
    Ref<ScrollView> view;
    // The view reaches from 540 to 740 and from 310 to 410 around it.
    const Vector2 middle{640, 360};
};

TEST_F(ScrollViewTest, FollowsTheFingerAndGlidesOn) {
    // Without this the second finger below might be ignored for another reason than the one
    // tested.
    Touches::AllowSeveral(true);
    EXPECT_EQ(view->VerticalPosition(), 1);
    client.Touch(middle, TouchPhase::Began);
    client.Touch(middle + Vector2{0, 20}, TouchPhase::Moved);
    const float waited = Pointer::DragDistance(Pointer::AnyFinger);
    EXPECT_NEAR(Scrolled(), 20 - waited, 0.01f) << "less the distance that makes it a drag";
    // The 5 pixels to the side must leave the content where it is.
    client.Touch(middle + Vector2{5, 40}, TouchPhase::Moved);
    EXPECT_NEAR(Scrolled(), 40 - waited, 0.01f);
    EXPECT_EQ(view->Content()->AnchoredPosition().x, 0);
    client.Touch(middle - Vector2{0, 40}, TouchPhase::Began, 1);
    client.Touch(middle + Vector2{0, 40}, TouchPhase::Moved, 1);
    EXPECT_NEAR(Scrolled(), 40 - waited, 0.01f) << "one finger at a time";
    // Checked while the finger is still down: the speed is gathered during the drag and only
    // carried on by the release.
    EXPECT_GT(view->Velocity().y, 100);
    client.Touch(middle + Vector2{5, 40}, TouchPhase::Ended);
    float atRelease = Scrolled();
    client.Run(0.5);
    EXPECT_GT(Scrolled(), atRelease + 20);
    client.Run(5);
    EXPECT_EQ(view->Velocity().y, 0);
}

TEST_F(ScrollViewTest, AFingerStopsAGlidingList) {
    // At this speed the list would go on for up to 100 pixels in the next 0.1 seconds. The 20
    // allowed below tell a stopped list from a gliding one.
    view->SetVelocity({0, 1000});
    client.Run(0.1);
    float gliding = Scrolled();
    client.Touch(middle, TouchPhase::Began);
    client.Run(0.1);
    EXPECT_NEAR(Scrolled(), gliding, 20);
}

TEST_F(ScrollViewTest, GlidesOnWhenAWholeDragLiesInOneLongFrame) {
    // All four events wait in the queue and are handled in one step. The speed has to come from
    // the drag within that frame, since no frame lies between press and release.
    for (auto [kind, up] : {std::pair{InputKind::MouseDown, 0.f},
                            {InputKind::MouseMoved, 60.f},
                            {InputKind::MouseMoved, 120.f},
                            {InputKind::MouseUp, 120.f}})
        InputEvents::Add({.Kind = kind, .Position = middle + Vector2{0, up}});
    client.Step(0.2);
    const float atRelease = Scrolled();
    client.Run(0.5);
    EXPECT_GT(Scrolled(), atRelease + 50);
}

TEST_F(ScrollViewTest, SpringsBackFromItsEnds) {
    client.PressMouse(middle);
    // Pulls the content down although its top is already in sight. It gives way, but by less than
    // the 50 pixels of the mouse.
    client.MoveMouse(middle - Vector2{0, 50});
    EXPECT_LT(Scrolled(), -5);
    EXPECT_GT(Scrolled(), -49);
    client.ReleaseMouse(middle - Vector2{0, 50});
    client.Run(0.5);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);

    // Fast enough to run past the lower end, from where it has to come back to 1000 - 100 = 900.
    view->SetVelocity({0, 20'000});
    client.Run(1);
    EXPECT_NEAR(Scrolled(), 900, 0.01f);
}

TEST_F(ScrollViewTest, TurnsWithTheWheelInTheSameFrame) {
    client.Turn(middle, {0, -1});
    // A good part of the way is done in the frame of the turn; the rest follows within half a
    // second, until one notch has moved the list by the whole sensitivity.
    EXPECT_GT(Scrolled(), 0.2f * view->Sensitivity());
    client.Run(0.5);
    EXPECT_NEAR(Scrolled(), view->Sensitivity(), 0.5f);
    // Five notches back are more than the one that was turned, so the list stops at the top.
    client.Turn(middle, {0, 5});
    client.Run(0.5);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, ScrollbarAndViewMoveEachOther) {
    auto bar = view->VerticalScrollbar();
    int reports = 0;
    view->OnValueChanged.Add([&](Vector2) { reports++; });
    // The handle shows the visible part: 100 of 1000 pixels.
    EXPECT_FLOAT_EQ(bar->Size(), 0.1f);
    view->SetVerticalPosition(0.5f);
    client.Step();
    EXPECT_FLOAT_EQ(bar->Value(), 0.5f);
    EXPECT_FLOAT_EQ(Scrolled(), 450);
    // The view moves the bar, and the bar would move the view. One report shows that this does not
    // go round in circles.
    EXPECT_EQ(reports, 1);
    bar->SetValue(0);
    EXPECT_FLOAT_EQ(Scrolled(), 900);

    // The handle is 10 high and takes the pointer with its middle.
    client.Click(Vector2{735, 310 + 5 + 45});
    // The middle of the handle travels from 315 to 405, so a click at 360 is half way: 0.5 x 900.
    EXPECT_NEAR(Scrolled(), 450, 0.01f);
}

TEST_F(ScrollViewTest, ContentThatShrinksUntilItFitsNeedsNoScrollbar) {
    view->SetVerticalPosition(0.5f);
    client.Step();
    // Less than the 100 pixels of the view, so there is nothing left to scroll and the position
    // counts as the top.
    view->Content()->SetSize(Axis::Vertical, 80);
    client.Run(0.5);
    EXPECT_FALSE(view->VerticalScrollbar()->Object().IsActive());
    EXPECT_EQ(view->VerticalPosition(), 1);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, ScrollsToRowsThatHaveJustCome) {
    view->Content()->Object().AddComponent<VerticalGroup>();
    view->Content()->Object().AddComponent<ContentFitter>()->SetFit(ContentFit::Free, ContentFit::Preferred);
    for (int i = 0; i < 5; i++)
        client.Add<Rectangle>("Row", &view->Content()->Object());
    // No step has run since the rows were added, so the view has to lay them out before it
    // scrolls: 5 x 100 - 100 = 400.
    view->SetVerticalPosition(0);
    EXPECT_EQ(Scrolled(), 400);
}

// The view shows 100 pixels, and moves no farther than it has to.
TEST_F(ScrollViewTest, RevealsRows) {
    auto row = client.Add<Rectangle>("Row", &view->Content()->Object());
    // The rounds build on each other. A row from 300 to 330 needs 330 - 100 = 230; one from 250 to
    // 280 is in sight already, so nothing moves; one at 200 lies above and pulls the view up to
    // its upper edge.
    for (auto [inset, expected] : {std::pair{300.f, 230.f}, {250.f, 230.f}, {200.f, 200.f}}) {
        row->SetInsetAndSize(RectangleEdge::Top, inset, 30);
        view->Reveal(*row);
        EXPECT_NEAR(Scrolled(), expected, 0.01f) << inset;
    }
}

TEST_F(ScrollViewTest, FadesOutWhereMoreIsHidden) {
    // A fade is as long as what is hidden, 10 of 100 pixels making 0.1, but no longer than 0.24.
    for (auto [scrolled, below, above] : {std::tuple{0.f, 0.24f, 0.f}, {10.f, 0.24f, 0.1f}, {900.f, 0.f, 0.24f}}) {
        view->SetVerticalPosition(1 - scrolled / 900);
        client.Step();
        // Parts of the view's height. Below stands before above.
        const auto& fades = view->Viewport().GetComponent<Mask>()->Fades;
        EXPECT_NEAR(fades[2], below, 0.001f) << scrolled;
        EXPECT_NEAR(fades[3], above, 0.001f) << scrolled;
    }
}

TEST_F(ScrollViewTest, RowsLookReleasedOnceTheListMoves) {
    auto row = client.Add<Image>("Row", &view->Content()->Object())->Object().AddComponent<Button>();
    // The row fills the view, so the mouse is still on it after the move. Only the drag can have
    // released it.
    Rectangle::Of(*row).SetInsetAndSize(RectangleEdge::Top, 0, 100);
    int clicks = 0;
    row->OnClick.Add([&] { clicks++; });
    client.PressMouse(row);
    EXPECT_EQ(row->State(), ControlState::Pressed);
    client.MoveMouse(middle + Vector2{0, 15});
    EXPECT_NE(row->State(), ControlState::Pressed);
    client.ReleaseMouse(middle + Vector2{0, 15});
    EXPECT_EQ(clicks, 0);
}

}  // namespace
