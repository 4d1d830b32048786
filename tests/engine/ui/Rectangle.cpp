/*
 * Checks where rectangles end up when anchors, pivot, offsets, parent or screen change. The first
 * half sets values on a parent and its child and compares the resulting corners and sizes, without
 * a step in between, so results have to be right as soon as they are asked for. The second half
 * puts a canvas before a camera or under a scaler; there a step has to run before the canvas fits
 * the new view.
 */
#include "engine/ui/Rectangle.h"

#include <gtest/gtest.h>

#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "tests/support/engine/TestClient.h"

namespace {

class Ruler : public Component {
    DESCRIBED(Ruler, Component)

public:
    float WidthWhenCreated = 0;

private:
    // Reads the width right here, so a size that is worked out only later would be missed.
    void Created() override { WidthWhenCreated = Rectangle::Of(*this).Width(); }
};
DESCRIBE(Ruler) {}

struct RectangleTest : testing::Test {
    // From the lower left of the parent.
    Rect Seen() const {
        // Corner 0 is the lower left one. The result holds while the parent is neither turned nor
        // scaled, because width and height are the child's own sizes.
        Vector3 corner = child->WorldCorners()[0] - parent->WorldCorners()[0];
        return {corner.x, corner.y, child->Width(), child->Height()};
    }

    // The order counts: parent needs the client, and child needs both, while they are initialised.
    TestClient client;
    Ref<Rectangle> parent = client.Add<Rectangle>("Parent");
    Ref<Rectangle> child = client.Add<Rectangle>("Child", &parent->Object());
};

TEST_F(RectangleTest, HangsOnItsAnchors) {
    struct Case {
        // Anchors are fractions of the parent, the pivot one of the child. Position leads from the
        // anchors to the pivot, and Size is added to the span between the anchors.
        Vector2 AnchorMin, AnchorMax, Pivot, Position, Size;
        Rect Expected;
    };
    // In the fifth row the anchors span the upper edge, so the width is 400 - 5 = 395. The pivot,
    // the upper left corner, lies at 5, 300, and 60 below it is the lower edge at 240.
    const Case cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {100, 50}, {150, 125, 100, 50}},
        {{0, 0}, {0, 0}, {0, 0}, {10, 20}, {100, 50}, {10, 20, 100, 50}},
        {{1, 1}, {1, 1}, {1, 1}, {-10, -20}, {100, 50}, {290, 230, 100, 50}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -40}, {10, 20, 380, 260}},
        {{0, 1}, {1, 1}, {0, 1}, {5, 0}, {-5, 60}, {5, 240, 395, 60}},
        {{0.25f, 0}, {0.75f, 0.5f}, {1, 0}, {0, 0}, {0, 0}, {100, 0, 200, 150}},
    };
    parent->SetSize({400, 300});
    for (const Case& one : cases) {
        // The child is used for one case after the other, so each value has to be set anew.
        child->SetPivot(one.Pivot);
        child->SetAnchors(one.AnchorMin, one.AnchorMax);
        child->SetSizeDelta(one.Size);
        child->SetAnchoredPosition(one.Position);
        EXPECT_EQ(Seen(), one.Expected) << one.Expected.x;
    }
}

TEST_F(RectangleTest, FollowsItsParent) {
    auto grandchild = client.Add<Rectangle>("Grandchild", &child->Object());
    child->Fill();
    grandchild->SetInsetAndSize(RectangleEdge::Right, 10, 30);
    grandchild->SetInsetAndSize(RectangleEdge::Top, 5, 20);

    parent->SetSize({200, 100});
    EXPECT_EQ(child->Size(), (Vector2{200, 100}));
    // Corner 2 is the upper right one, from which both insets were measured.
    EXPECT_EQ(grandchild->WorldCorners()[2] - parent->WorldCorners()[2], Vector3(-10, -5));

    // The pivot stays where it was and the area moves, so the lower left corner now lies at the
    // origin. The grandchild's position is that of its centre: 175, 85.
    parent->SetPivot({0, 0});
    EXPECT_EQ(grandchild->Position(), Vector3(200 - 10 - 15, 100 - 5 - 10));
}

TEST_F(RectangleTest, OffsetsAreMeasuredFromTheAnchors) {
    parent->SetSize({400, 300});
    child->SetPivot({0.25f, 1});
    child->SetAnchors({0, 0}, {1, 1});
    // The first pair counts from the lower left anchor, the second from the upper right: 400 - 10
    // - 30 = 360 and 300 - 20 - 40 = 240.
    child->SetOffsets({10, 20}, {-30, -40});
    EXPECT_EQ(Seen(), (Rect{10, 20, 360, 240}));

    // This is the whole size, whatever the anchors span. The size delta becomes -300, -250 for it.
    child->SetSize({100, 50});
    EXPECT_EQ(child->Size(), (Vector2{100, 50}));
}

TEST_F(RectangleTest, AnotherParentKeepsTheWorldPlaceOrTheAnchors) {
    auto other = client.Add<Rectangle>("Other");
    other->SetSize({50, 50});
    other->SetPosition({1000, 0, 0});
    child->SetAnchors({1, 1}, {1, 1});
    child->SetAnchoredPosition({3, 4});

    Vector3 before = child->Position();
    child->Object().SetParent(&other->Object(), Placement::KeepWorld);
    EXPECT_EQ(child->Position(), before);

    // Moves the child to the corner of other, at 1028, 29. Back under its first parent the same
    // anchored position has to lead to the first place again.
    child->SetAnchoredPosition({3, 4});
    child->Object().SetParent(&parent->Object(), Placement::KeepLocal);
    EXPECT_EQ(child->AnchoredPosition(), (Vector2{3, 4}));
    EXPECT_EQ(child->Position(), before);
}

TEST_F(RectangleTest, CopiesHaveTheirSizesWhenTheyAreCreated) {
    child->Fill();
    child->Object().AddComponent<Ruler>();
    // Set only after the Ruler was added, so the 60 has to come from the copy, whose child must be
    // filled before Created runs.
    parent->SetSize({60, 50});
    auto copy = SceneObject::Copy(parent->Object());
    EXPECT_EQ(copy->GetComponentInChildren<Ruler>()->WidthWhenCreated, 60);
}

TEST_F(RectangleTest, FindsScreenPointsOnItsPlane) {
    auto camera = client.Add<Camera>("Camera");
    parent->SetPosition({0, 0, 10});
    parent->SetSize({2, 2});
    Vector2 centre{640, 360};
    EXPECT_TRUE(parent->ContainsScreenPoint(centre, camera.Get()));
    EXPECT_FALSE(parent->ContainsScreenPoint({100, 360}, camera.Get()));
    EXPECT_NEAR(parent->ScreenToWorld(centre, camera.Get())->z, 10, 1e-4f);

    // The line of sight now lies within the plane, so there is no single point to find.
    parent->SetEulerAngles({0, 90, 0});
    EXPECT_FALSE(parent->ScreenToWorld(centre, camera.Get())) << "seen from its edge";
    parent->SetEulerAngles({});
    parent->SetPosition({0, 0, -10});
    EXPECT_FALSE(parent->ScreenToWorld(centre, camera.Get())) << "behind the camera";
}

// --- Canvas ---

struct CanvasTest : testing::Test {
    TestClient client;
    Ref<Canvas> canvas = client.Add<Canvas>("CanvasRoot");
};

TEST_F(CanvasTest, FillsTheViewOfItsCamera) {
    auto camera = client.Add<Camera>("CameraUI");
    // Away from the origin and turned, so that a canvas that does not follow its camera fails.
    camera->Transform().SetPosition({5, 6, 7});
    camera->Transform().SetEulerAngles({0, 90, 0});
    canvas->SetCamera(camera);
    for (bool orthographic : {true, false}) {
        camera->SetOrthographic(orthographic);
        client.Step();
        // Corner 0 has to appear at the lower left pixel and corner 2 at the upper right, in the
        // depth that the canvas keeps.
        auto corners = canvas->Rectangle().WorldCorners();
        EXPECT_NEAR(camera->WorldToScreen(corners[0]).x, 0, 0.01f);
        EXPECT_NEAR(camera->WorldToScreen(corners[0]).y, 0, 0.01f);
        EXPECT_NEAR(camera->WorldToScreen(corners[2]).x, 1280, 0.01f);
        EXPECT_NEAR(camera->WorldToScreen(corners[2]).y, 720, 0.01f);
        EXPECT_NEAR(camera->WorldToScreen(corners[2]).z, canvas->Distance(), 0.01f);
    }
}

TEST_F(CanvasTest, ScalesWithTheScreen) {
    auto scaler = canvas->Object().AddComponent<CanvasScaler>();
    auto child = client.Add<Rectangle>("Child", &canvas->Object());
    child->Fill();
    EXPECT_EQ(scaler->ReferenceSize(), (Vector2{1920, 1080}));

    // The smaller of the two ratios is the scale, so the canvas never gets smaller than its
    // reference. For 2048 x 1536 that is 2048 / 1920 and not 1536 / 1080, which leaves a height of
    // 1440.
    const struct {
        Vector2 Screen, Canvas;
    } rows[] = {{{960, 540}, {1920, 1080}}, {{2048, 1536}, {1920, 1440}}, {{2340, 1080}, {2340, 1080}}};
    for (const auto& row : rows) {
        Screen::SetSize(static_cast<int>(row.Screen.x), static_cast<int>(row.Screen.y));
        client.Step();
        EXPECT_NEAR(canvas->ScaleFactor(), row.Screen.x / row.Canvas.x, 1e-5f);
        EXPECT_NEAR(child->Width(), row.Canvas.x, 0.1f);
        EXPECT_NEAR(child->Height(), row.Canvas.y, 0.1f);
    }
}

}  // namespace
