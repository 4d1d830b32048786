/*
 * Checks that rays find colliders where their transforms put them, and that objects with a
 * MouseHandler hear of mouse and finger in the right order. CollidersTest places shapes and
 * measures along z, and MouseHandlerTest builds on it with a camera and two boxes in line. Touched
 * writes down each call it gets, and a test takes that story after each step of input and compares
 * it whole, so an extra call fails as surely as a lacking one.
 */
#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Graphic.h"
#include "tests/support/engine/TestClient.h"

namespace {

constexpr uint32_t AllLayers = Layers::All;

struct CollidersTest : testing::Test {
    template <class Shape>
    Ref<Shape> Add(const Vector3& position, std::string name = "Thing") {
        auto shape = client.Add<Shape>(std::move(name));
        shape->Transform().SetPosition(position);
        return shape;
    }
    // Along the view of the local player, from z = -10.
    static float DistanceAt(Vector2 point) {
        auto hit = Colliders::CastNearest({Vector3(point, -10), Vector3::Forward}, 100, AllLayers);
        return hit.Collider ? hit.Distance : -1;
    }

    TestClient client;
};

TEST_F(CollidersTest, RaysHitBoxesWhereTheyAre) {
    auto box = Add<BoxCollider>({0, 0, 0});
    box->SetSize({2, 2, 2});
    EXPECT_FLOAT_EQ(DistanceAt({0.9f, 0}), 9);
    EXPECT_EQ(DistanceAt({1.1f, 0}), -1);
    // The half sizes become 2, 1 and 3, which brings the front to z = -3 and the distance to 7.
    // The quarter turn below swaps x and z: the front is then at -2, and the box reaches 3 to the
    // side.
    box->Transform().SetLocalScale({2, 1, 3});
    EXPECT_FLOAT_EQ(DistanceAt({1.9f, 0}), 7);
    box->Transform().SetEulerAngles({0, 90, 0});
    EXPECT_FLOAT_EQ(DistanceAt({2.9f, 0}), 8);
    EXPECT_NEAR(box->WorldBounds().Extents.x, 3, 1e-5f);
    box->SetEnabled(false);
    EXPECT_EQ(DistanceAt({0, 0}), -1);
}

TEST_F(CollidersTest, RaysHitSpheresWhereTheyAre) {
    auto sphere = Add<SphereCollider>({5, 0, 0});
    sphere->SetRadius(2);
    EXPECT_FLOAT_EQ(DistanceAt({5, 0}), 8);
    // The point is 1.9 and 0.9 from the centre, about 2.1 in all: outside the radius of 2, though
    // inside a square around the sphere.
    EXPECT_EQ(DistanceAt({6.9f, 0.9f}), -1);
}

TEST_F(CollidersTest, RaysHitFlatThingsFromBothSides) {
    auto flat = Add<FlatCollider>({-5, 0, 0});
    EXPECT_FLOAT_EQ(DistanceAt({-5.4f, 0.4f}), 10);
    flat->Transform().SetEulerAngles({0, 180, 0});
    EXPECT_FLOAT_EQ(DistanceAt({-5.4f, 0.4f}), 10);
    // Without any size there is nothing to hit, even through its centre.
    flat->Transform().SetLocalScale({});
    EXPECT_EQ(DistanceAt({-5, 0}), -1);
}

TEST_F(CollidersTest, CastsAnswerAllHitsOnTheirLayers) {
    auto near = Add<BoxCollider>({0, 0, 0}), far = Add<BoxCollider>({0, 0, 20}), other = Add<BoxCollider>({0, 0, 5});
    other->Object().SetLayer(Layers::MatchDragging);
    Ray ray{{0, 0, -10}, Vector3::Forward};
    auto cast = [&](float distance) {
        return Colliders::Cast(ray, distance, Layers::MaskOf({Layers::Default})).size();
    };
    EXPECT_EQ(cast(100), 2);
    // From z = -10 a length of 20 ends at z = 10, short of the box at 20. The one at 5 is on
    // another layer and does not count.
    EXPECT_EQ(cast(20), 1);

    // Each change counts for the very next cast.
    near->SetEnabled(false);
    EXPECT_EQ(cast(100), 1);
    near->SetEnabled(true);
    near->Transform().SetPosition({0, 3, 0});
    EXPECT_EQ(cast(100), 1);
    // Raised by 3 and 7 high, the box reaches from -0.5 to 6.5 and meets the ray at height 0
    // again.
    near->SetSize({1, 7, 1});
    EXPECT_EQ(cast(100), 2);
    far->Object().SetActive(false);
    EXPECT_EQ(cast(100), 1);
    EXPECT_EQ(Colliders::Cast({{0, 3, 0}, Vector3::Forward}, 100, AllLayers).size(), 0) << "from inside";
}

class Touched : public Component, public MouseHandler {
    DESCRIBED(Touched, Component)

public:
    std::vector<std::string> Story;

private:
    void OnMouseEnter() override { Story.push_back("enter"); }
    void OnMouseOver() override { Story.push_back("over"); }
    void OnMouseExit() override { Story.push_back("exit"); }
    void OnMouseDown() override { Story.push_back("down"); }
    void OnMouseHeld() override { Story.push_back("held"); }
    void OnMouseClick() override { Story.push_back("click"); }
    void OnMouseUp() override { Story.push_back("up"); }
    void OnMouseCancelled() override { Story.push_back("cancelled"); }
};
DESCRIBE(Touched) {}

// A camera looks at two things, one behind the other.
struct MouseHandlerTest : CollidersTest {
    using Story = std::vector<std::string>;

    // The members below are initialised before this body runs, so the camera is already there to
    // be tagged.
    MouseHandlerTest() { camera->Object().SetTag("MainCamera"); }
    void TearDown() override { EXPECT_EQ(behind->Story, Story()) << "Only the nearest one hears of the mouse."; }
    // Empties the story as it hands it over, so the next comparison sees only what came after.
    Story TakeStory() { return std::exchange(thing->Story, {}); }

    const Vector2 elsewhere{10, 10};
    Ref<Camera> camera = Add<Camera>({0, 0, -10});
    // Made before the nearer one, so being first does not help it: the distance must decide.
    Ref<Touched> behind = Add<BoxCollider>({0, 0, 5})->Object().AddComponent<Touched>();
    Ref<Touched> thing = Add<BoxCollider>({0, 0, 0})->Object().AddComponent<Touched>();
};

TEST_F(MouseHandlerTest, HearsWhatTheMouseDoes) {
    client.MoveMouse(thing);
    EXPECT_EQ(TakeStory(), (Story{"enter", "over"}));
    client.PressMouse(thing);
    EXPECT_EQ(TakeStory(), (Story{"down", "over", "held"}));
    client.MoveMouse(elsewhere);
    // The press stays with the thing it began on, so it is still held after the mouse has left.
    // The release elsewhere then gives an up but no click.
    EXPECT_EQ(TakeStory(), (Story{"exit", "held"}));
    client.ReleaseMouse(elsewhere);
    EXPECT_EQ(TakeStory(), (Story{"up"}));
}

TEST_F(MouseHandlerTest, HearsNothingBehindAWindow) {
    client.MoveMouse(thing);
    TakeStory();
    // The window comes under a mouse that rests.
    auto window = client.Add<Graphic>("Window", client.Canvas());
    window->Rectangle().SetPosition({640, 360, 0});
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"exit"}));
    client.Click(thing);
    client.Tap(thing);
    EXPECT_EQ(TakeStory(), (Story{}));
    window->Object().SetActive(false);
    client.Click(thing);
    // Press and release fall into one frame here, so no held is told between them.
    EXPECT_EQ(TakeStory(), (Story{"enter", "down", "click", "up", "over"}));
}

TEST_F(MouseHandlerTest, HearsAFingerLikeTheMouse) {
    // The mouse is kept away, so that the enter and exit below come from the finger alone.
    client.MoveMouse(elsewhere);
    client.Tap(thing);
    EXPECT_EQ(TakeStory(), (Story{"enter", "down", "over", "held", "click", "up", "exit"}));
}

TEST_F(MouseHandlerTest, HearsThatAPressIsCancelledWhenTheWindowLosesTheFocus) {
    client.PressMouse(thing);
    TakeStory();
    InputEvents::SetFocus(false);
    client.Step();
    // A cancelled press ends with neither click nor up, while the mouse still rests over the
    // thing.
    EXPECT_EQ(TakeStory(), (Story{"cancelled", "over"}));
}

TEST_F(MouseHandlerTest, HearsNothingWhereTheCameraDoesNotDrawIt) {
    // The boxes are not on the one layer that the camera now draws, so the mouse cannot reach
    // them.
    camera->SetLayerMask(Layers::MaskOf({Layers::UI}));
    client.MoveMouse(thing);
    EXPECT_EQ(TakeStory(), (Story{}));
}

}  // namespace
