/*
 * Checks a camera's arithmetic and its bookkeeping without looking at a painted picture. The first
 * test sends points from screen to world and back, in perspective and orthographic view, and
 * compares the ray and the matrix with the same points. The others cover which size sets the
 * aspect and how cameras are found and sorted among those a client holds.
 */
#include "engine/draw/Camera.h"

#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "tests/support/engine/TestClient.h"

namespace {

TEST(Camera, TurnsScreenPointsIntoWorldPointsAndBack) {
    TestClient client({.Width = 800, .Height = 400});
    auto camera = client.Add<Camera>();
    camera->Transform().SetPosition({3, 10, -5});
    camera->Transform().SetEulerAngles({50, 20, 0});
    for (bool isFlat : {false, true}) {
        camera->SetOrthographic(isFlat);
        // A point 7 units straight ahead must land on the middle of 800 by 400, which is (400,
        // 200). The z of a screen point is therefore the depth in world units.
        Vector3 middle = camera->Transform().Position() + camera->Transform().Forward() * 7;
        EXPECT_LT(Distance(camera->WorldToScreen(middle), {400, 200, 7}), 1e-3f);
        for (Vector3 screen : {Vector3(0, 0, 1), Vector3(800, 400, 20), Vector3(130, 320, 5)}) {
            Vector3 world = camera->ScreenToWorld(screen);
            EXPECT_LT(Distance(camera->WorldToScreen(world), screen), 0.02f);
            Ray ray = camera->ScreenToRay(static_cast<Vector2>(screen));
            // The world point is looked for on the ray at its own distance from the origin, so a
            // ray that leans aside misses it.
            EXPECT_LT(Distance(ray.At(Distance(ray.Origin, world)), world), 1e-3f);
            // The matrices that shaders get tell the same.
            Vector3 seen = camera->WorldToCamera().TransformPoint(world);
            EXPECT_NEAR(seen.z, screen.z, 1e-3f);
        }
    }
    // Above the middle is up.
    EXPECT_GT(camera->WorldToView(camera->Transform().Position() + camera->Transform().Up()).y, 0.5f);
}

TEST(Camera, FollowsTheSizeOfItsPictureUnlessToldOtherwise) {
    TestClient client({.Width = 800, .Height = 400});
    auto camera = client.Add<Camera>();
    EXPECT_EQ(camera->Aspect(), 2);
    camera->SetTarget(Texture::MakeTarget(256, 256));
    EXPECT_EQ(camera->Aspect(), 1);
    camera->SetAspect(1.5f);
    EXPECT_EQ(camera->Aspect(), 1.5f);
    // Gives up the fixed 1.5 and goes back to the target, 256 / 256 = 1, not to the window's 2.
    camera->ResetAspect();
    EXPECT_EQ(camera->Aspect(), 1);
}

TEST(Camera, MainCameraIsTheActiveOneWithTheTag) {
    TestClient client;
    EXPECT_FALSE(Camera::Main());
    auto first = client.Add<Camera>(), second = client.Add<Camera>();
    EXPECT_FALSE(Camera::Main());
    first->Object().SetTag("MainCamera");
    second->Object().SetTag("MainCamera");
    // With two tagged cameras the one added first wins, until it is disabled.
    EXPECT_EQ(Camera::Main(), first);
    first->SetEnabled(false);
    EXPECT_EQ(Camera::Main(), second);
}

TEST(Camera, HigherNumbersDrawLater) {
    TestClient client;
    auto first = client.Add<Camera>(), second = client.Add<Camera>();
    EXPECT_EQ(Camera::All(), (std::vector<Ref<Camera>>{first, second}));
    // Both orders were equal before, which left the cameras as they were added. Now 2 puts the
    // first one last.
    first->SetOrder(2);
    EXPECT_EQ(Camera::All(), (std::vector<Ref<Camera>>{second, first}));
}

}  // namespace
