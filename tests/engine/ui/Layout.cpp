/*
 * Builds small trees of groups, grids and fitters, lets the layout run, and compares where the
 * children end up. Changes are only noted at first and carried out at the end of the next frame,
 * so the tests call Step between a change and its check, or RebuildNow when they must not wait.
 * The fixture makes the parents and children and measures a child from the upper left of its
 * parent. Other tests cover inactive objects, a controller that throws, and rest when nothing
 * changes.
 */
#include "engine/ui/Layout.h"

#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/ui/AspectFitter.h"
#include "engine/ui/ContentFitter.h"
#include "engine/ui/Grid.h"
#include "engine/ui/HorizontalGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/VerticalGroup.h"
#include "tests/support/engine/TestClient.h"

namespace {

// Groups are made with a given size, and a child is 10 x 10 unless told otherwise, which explains
// the many offsets of 10 in the tests.
struct LayoutTest : testing::Test {
    template <class Group>
    Ref<Group> AddGroup(Vector2 size) {
        auto group = client.Add<Group>("Group");
        Rectangle::Of(*group).SetSize(size);
        return group;
    }
    Ref<Rectangle> AddChild(const Component& parent, Vector2 size = {10, 10}) {
        auto child = client.Add<Rectangle>("Child", &parent.Object());
        child->SetSize(size);
        return child;
    }
    Ref<LayoutElement> AddElement(const Component& parent, float minimum, float preferred) {
        auto element = AddChild(parent)->Object().AddComponent<LayoutElement>();
        element->SetMinimumWidth(minimum);
        element->SetPreferredWidth(preferred);
        return element;
    }
    // From the upper left of the parent.
    static Rect PlaceOf(const Ref<Rectangle>& child) {
        // Corner 1 is the upper left one. World heights grow upwards, so y is negated to count
        // down from the top of the parent, which must have a Rectangle itself.
        Vector3 corner =
            child->WorldCorners()[1] - child->Object().Parent()->GetComponent<Rectangle>()->WorldCorners()[1];
        return {corner.x, -corner.y, child->Width(), child->Height()};
    }
    static Rect PlaceOf(const Ref<LayoutElement>& child) { return PlaceOf(child->GetComponent<Rectangle>()); }

    TestClient client;
};

TEST_F(LayoutTest, ChildrenShareTheRoom) {
    struct Case {
        float Room;
        // Of elements that want 20 to 60 and 20 to 100, where the second one is flexible or not.
        float First, Second, SecondFlexible;
    };
    // With 100 there are 60 left beyond the minimums of 20 and 20, while the wishes go 40 and 80
    // further. Each gets half of its wish, which makes 40 and 60. With 30 even the minimums do not
    // fit, and they are kept all the same, so the children stick out.
    for (const Case& one : {Case{160, 60, 100, 100}, Case{240, 60, 100, 180}, Case{100, 40, 60, 60},
                            Case{40, 20, 20, 20}, Case{30, 20, 20, 20}}) {
        auto group = AddGroup<HorizontalGroup>({one.Room, 50});
        auto first = AddElement(*group, 20, 60), second = AddElement(*group, 20, 100);
        client.Step();
        EXPECT_FLOAT_EQ(PlaceOf(first).width, one.First) << one.Room;
        EXPECT_FLOAT_EQ(PlaceOf(second).width, one.Second) << one.Room;
        // Only room beyond the preferred widths goes to the flexible one: of 240, 160 are wanted,
        // and the other 80 make 100 into 180. With 160 or less nothing changes.
        second->SetFlexibleWidth(1);
        client.Step();
        EXPECT_FLOAT_EQ(PlaceOf(second).width, one.SecondFlexible) << one.Room;
        EXPECT_FLOAT_EQ(PlaceOf(second).x, one.First);
    }
}

TEST_F(LayoutTest, PaddingSpacingAndAlignmentPlaceThem) {
    auto group = AddGroup<VerticalGroup>({100, 200});
    auto first = AddChild(*group, {40, 30}), second = AddChild(*group, {20, 50});
    group->SetPadding({.Left = 5, .Right = 15, .Top = 10, .Bottom = 20});
    // A negative spacing makes them overlap: the second starts at 10 + 30 - 5 = 35.
    group->SetSpacing(-5);
    client.Step();
    EXPECT_EQ(PlaceOf(first), (Rect{5, 10, 40, 30}));
    EXPECT_EQ(PlaceOf(second), (Rect{5, 35, 20, 50}));

    // Together they are 30 - 5 + 50 = 75 high and end at 200 - 20 = 180, so the first starts at
    // 105. The right edge is at 100 - 15 = 85, which puts the widths of 40 and 20 at 45 and 65.
    group->SetChildAlignment(ChildAlignment::BottomRight);
    client.Step();
    EXPECT_EQ(PlaceOf(first), (Rect{45, 105, 40, 30}));
    EXPECT_EQ(PlaceOf(second), (Rect{65, 130, 20, 50}));

    // The width becomes 100 - 5 - 15 = 80, after which the alignment to the right has no room left
    // to act on.
    group->SetSpreadsWidth(true);
    client.Step();
    EXPECT_EQ(PlaceOf(second), (Rect{5, 130, 80, 50}));
}

TEST_F(LayoutTest, TheLastChildStandsFirstInAReversedLine) {
    auto group = AddGroup<HorizontalGroup>({100, 50});
    auto first = AddChild(*group, {40, 30}), last = AddChild(*group, {20, 30});
    group->SetReversed(true);
    client.Step();
    // The order is turned round but the line still begins at the left, so the first child follows
    // after the 20 of the last.
    EXPECT_EQ(PlaceOf(last).x, 0);
    EXPECT_EQ(PlaceOf(first).x, 20);
}

TEST_F(LayoutTest, LeavesOutWhatDoesNotTakePart) {
    auto group = AddGroup<VerticalGroup>({100, 200});
    auto inactive = AddChild(*group), ignoring = AddChild(*group), destroyed = AddChild(*group),
         last = AddChild(*group);
    // Of the three before the last one only `destroyed` still takes up room, hence 10.
    inactive->Object().SetActive(false);
    ignoring->Object().AddComponent<LayoutElement>()->SetIgnoresLayout(true);
    client.Step();
    EXPECT_EQ(PlaceOf(last).y, 10);

    SceneObject::Destroy(&destroyed->Object());
    client.Step();
    EXPECT_EQ(PlaceOf(last).y, 0);
    inactive->Object().SetActive(true);
    client.Step();
    EXPECT_EQ(PlaceOf(last).y, 10);
    // A change of order alone must also cause a new arrangement.
    last->Object().SetAsFirstSibling();
    client.Step();
    EXPECT_EQ(PlaceOf(last).y, 0);
}

TEST_F(LayoutTest, TextsGrowTheirWindowAtOnce) {
    auto window = AddGroup<VerticalGroup>({300, 10});
    // The height follows the content, while the width of 300 is left alone.
    window->Object().AddComponent<ContentFitter>()->SetFit(ContentFit::Free, ContentFit::Preferred);
    auto row = AddChild(*window)->Object().AddComponent<HorizontalGroup>();
    auto label = AddChild(*row)->Object().AddComponent<Label>();
    label->SetText("One line");
    // Sizes are needed from the inside out: label, row, then window. One call has to settle all
    // three without a frame in between.
    Layout::RebuildNow(*window->GetComponent<Rectangle>());
    float oneLine = PlaceOf(label->GetComponent<Rectangle>()).height;
    EXPECT_EQ(label->LineCount(), 1);
    // More than the 10 that the child and the window started with, so the height really comes from
    // the text.
    EXPECT_GT(oneLine, 10);
    EXPECT_EQ(window->GetComponent<Rectangle>()->Height(), oneLine);

    label->SetText("Many words that certainly do not fit into one single line of this narrow window");
    client.Step();
    EXPECT_GT(label->LineCount(), 2);
    EXPECT_EQ(window->GetComponent<Rectangle>()->Height(), label->PreferredHeight());
}

TEST_F(LayoutTest, WhatGrowsInAGroupWithinAGroupMovesTheNext) {
    auto outer = AddGroup<VerticalGroup>({100, 200});
    auto inner = AddChild(*outer)->Object().AddComponent<VerticalGroup>();
    auto innermost = AddChild(*inner)->Object().AddComponent<VerticalGroup>();
    auto element = AddElement(*innermost, 0, 0);
    auto next = AddChild(*outer);
    // The second round matters most: a change in the innermost group has to travel up through both
    // groups around it before the next child can move from 30 to 70.
    for (float height : {30.f, 70.f}) {
        element->SetPreferredHeight(height);
        client.Step();
        EXPECT_EQ(PlaceOf(next).y, height);
    }
}

TEST_F(LayoutTest, OneThatSizesItselfMovesTheNext) {
    auto group = AddGroup<VerticalGroup>({100, 200});
    // The group leaves the heights to the children, so it has to place the next one by the height
    // that the fitter has set, not by the 10 from before.
    group->SetSizesHeight(false);
    auto element = AddElement(*group, 0, 0);
    auto next = AddChild(*group);
    element->Object().AddComponent<ContentFitter>()->SetFit(ContentFit::Free, ContentFit::Preferred);
    element->SetPreferredHeight(70);
    client.Step();
    EXPECT_EQ(PlaceOf(next).y, 70);
}

TEST_F(LayoutTest, WorksInWindowsThatAreNotShownYet) {
    auto window = client.Add<Rectangle>("Window");
    // Nothing in here is active, yet the children must be placed, so that a window can be ready
    // before it is first shown.
    window->Object().SetActive(false);
    auto group = AddGroup<VerticalGroup>({100, 200});
    group->Object().SetParent(&window->Object(), Placement::KeepLocal);
    AddChild(*group);
    auto second = AddChild(*group);
    // The window has no group of its own; the rebuild has to find the one below it.
    Layout::RebuildNow(*window);
    EXPECT_EQ(PlaceOf(second).y, 10);
}

TEST_F(LayoutTest, GridFillsFromAnyCorner) {
    struct Case {
        GridConstraint Constraint;
        int Count;
        GridCorner Corner;
        Axis Fills;
        // Of the fourth of five cells of 30 x 20 with gaps of 10 and 5, and of the whole grid.
        Vector2 Fourth, Size;
    };
    const Case cases[] = {
        {GridConstraint::FixedColumnCount, 3, GridCorner::UpperLeft, Axis::Horizontal, {0, 25}, {110, 45}},
        {GridConstraint::FixedColumnCount, 3, GridCorner::LowerRight, Axis::Horizontal, {80, 0}, {110, 45}},
        {GridConstraint::FixedRowCount, 2, GridCorner::UpperLeft, Axis::Vertical, {40, 25}, {110, 45}},
        {GridConstraint::FixedRowCount, 2, GridCorner::UpperRight, Axis::Vertical, {40, 25}, {110, 45}},
        // Four columns fit. The size that it prefers has three, the least square that holds all cells.
        {GridConstraint::Flexible, 0, GridCorner::UpperLeft, Axis::Horizontal, {120, 0}, {110, 45}},
    };
    for (const Case& one : cases) {
        // Four columns take 4 * 30 + 3 * 10 = 150 of the 159, and a fifth would need 190. Three
        // columns and two rows make 110 x 45.
        auto grid = AddGroup<Grid>({159, 200});
        grid->SetCellSize({30, 20});
        grid->SetSpacing({10, 5});
        grid->SetConstraint(one.Constraint);
        grid->SetConstraintCount(one.Count);
        grid->SetStartCorner(one.Corner);
        grid->SetStartAxis(one.Fills);
        std::vector<Ref<Rectangle>> cells;
        // The fourth cell tells the cases apart. With three columns from the upper left it begins
        // the second row, at {0, 25}. From the lower right it begins the row above, at the right
        // end, {80, 0}.
        for (int i = 0; i < 5; i++)
            cells.push_back(AddChild(*grid));
        client.Step();
        // Works because `one` refers into the array itself; a copy would have an unrelated
        // address.
        int index = static_cast<int>(&one - cases);
        EXPECT_EQ(PlaceOf(cells[3]), (Rect{one.Fourth.x, one.Fourth.y, 30, 20})) << index;
        EXPECT_EQ(grid->SizeAlong(Axis::Horizontal).Preferred, one.Size.x) << index;
        EXPECT_EQ(grid->SizeAlong(Axis::Vertical).Preferred, one.Size.y) << index;
    }
}

TEST_F(LayoutTest, AspectIsKept) {
    struct Case {
        AspectMode Mode;
        Vector2 Size;
    };
    auto parent = client.Add<Rectangle>("Parent");
    parent->SetSize({400, 100});
    // At a ratio of 2, the parent of 400 x 100 can hold 200 x 100 at most and is covered by no
    // less than 400 x 200. The other two modes keep one side of the child's own 60 x 50 and derive
    // the other side from it.
    for (const Case& one :
         {Case{AspectMode::FitInParent, {200, 100}}, Case{AspectMode::EnvelopeParent, {400, 200}},
          Case{AspectMode::WidthControlsHeight, {60, 30}}, Case{AspectMode::HeightControlsWidth, {100, 50}}}) {
        auto fitter = AddChild(*parent, {60, 50})->Object().AddComponent<AspectFitter>();
        fitter->SetRatio(2);
        fitter->SetMode(one.Mode);
        client.Step();
        EXPECT_EQ(fitter->GetComponent<Rectangle>()->Size(), one.Size) << ToString(one.Mode);
    }
}

// Stands for a controller that fails in the middle of a layout pass.
class BrokenGroup : public Component, public LayoutController {
    DESCRIBED(BrokenGroup, Component)

public:
    void Arrange(Axis) override { throw std::runtime_error("no room"); }
};
DESCRIBE(BrokenGroup) {}

TEST_F(LayoutTest, AFaultEndsOnlyItsOwnGroup) {
    auto before = AddChild(*AddGroup<VerticalGroup>({100, 200}));
    auto broken = client.Add<BrokenGroup>();
    Rectangle::Of(*broken);
    // Marked between the two good groups, so that the fault can come with work both behind and
    // ahead of it.
    Layout::MarkDirty(broken->Object());
    auto after = AddChild(*AddGroup<VerticalGroup>({100, 200}));
    // Neither child is at the left edge yet, so the zeros below can only come from the step.
    EXPECT_TRUE(PlaceOf(before).x > 0 && PlaceOf(after).x > 0);

    client.Step();
    // The fault is reported and not swallowed. Taking the errors also shows that the step itself
    // returned normally.
    EXPECT_FALSE(client.TakeErrors().empty());
    EXPECT_EQ(PlaceOf(before).x, 0);
    EXPECT_EQ(PlaceOf(after).x, 0);
}

TEST_F(LayoutTest, RestsWhenNothingChanges) {
    auto group = AddGroup<VerticalGroup>({100, 200});
    AddChild(*group);
    client.Step();
    // If arranging marked the group as changed again, the count would go on rising during this
    // second.
    int64_t before = Layout::RebuildCount();
    client.Run(1);
    EXPECT_EQ(Layout::RebuildCount(), before);
}

TEST_F(LayoutTest, ArrangesAtTheEndOfTheFrame) {
    auto group = AddGroup<VerticalGroup>({100, 200});
    auto child = AddChild(*group);
    client.Step();
    // Switching the group off and on asks for a new arrangement, which must not happen on the
    // spot, or the position set next would be lost before the check.
    group->SetEnabled(false);
    group->SetEnabled(true);
    child->SetAnchoredPosition({7, 7});
    EXPECT_EQ(PlaceOf(child).x, 7 - 5) << "with its middle, not yet where the group puts it";
    client.Step();
    EXPECT_EQ(PlaceOf(child).x, 0);
}

}  // namespace
