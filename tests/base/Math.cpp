/*
 * Checks rotations, matrices, blends, boxes, rays, curves and colours against results that can be
 * worked out by hand. Results that pass through sines or roots are compared with a small
 * tolerance. Those that callers may rely on exactly, such as the ends of a blend, are compared for
 * equality.
 */
#include "base/Math.h"

#include <gtest/gtest.h>

namespace {

void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_LT(Distance(actual, expected), 1e-4f) << actual.x << " " << actual.y << " " << actual.z << " instead of "
                                                 << expected.x << " " << expected.y << " " << expected.z;
}

TEST(Math, TurnsByRollThenPitchThenYawInALeftHandedWorld) {
    ExpectNear(Quaternion::Euler({0, 90, 0}) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler({90, 0, 0}) * Vector3::Forward, -Vector3::Up);
    ExpectNear(Quaternion::Euler({0, 0, 90}) * Vector3::Right, Vector3::Up);
    // Roll takes right to up, pitch takes up to forward, and yaw takes forward to right. Another
    // order would end elsewhere.
    ExpectNear(Quaternion::Euler({90, 90, 90}) * Vector3::Right, Vector3::Right);

    // Angles come back from 0 up to 360. With a pitch of 90 or 270, yaw and roll turn about the
    // same axis, so the whole turn is given as yaw and roll is 0.
    for (const Vector3& angles :
         {Vector3(10, 20, 30), Vector3(350, 200, 359), Vector3(90, 40, 0), Vector3(270, 310, 0)})
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles);
}

TEST(Math, LooksAlongAnyDirection) {
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::Identity);
    for (const Vector3& direction : {Vector3(1, 0, 0), Vector3(0, 0, -1), Vector3(0, 1, 0), Vector3(0, -1, 0),
                                     Vector3(-1, 0.01f, 0), Vector3(1, 2, -3)}) {
        Quaternion look = Quaternion::LookRotation(direction);
        ExpectNear(look * Vector3::Forward, direction.Normalized());
        // The view may look straight up or down but is never upside down. The small margin is for
        // rounding.
        EXPECT_GE((look * Vector3::Up).y, -1e-5f);
    }
}

TEST(Math, PoseMatrixGoesThereAndBack) {
    Matrix4 pose = Matrix4::FromPose({1, 2, 3}, Quaternion::Euler({0, 90, 0}), {2, 1, 1});
    // Scaled to (2, 0, 0), turned to (0, 0, -2), then moved by (1, 2, 3).
    ExpectNear(pose.TransformPoint({1, 0, 0}), {1, 2, 1});
    ExpectNear(pose.Inverse().TransformPoint({1, 2, 1}), {1, 0, 0});

    // Its last entry is 0 where a pose has 1, so Inverse can't take for granted that it was given
    // a pose.
    Matrix4 perspective{{1, 0, 0, 0, 0, 2, 0, 0, 0, 0, 1.1f, 1, 0, 0, -0.2f, 0}};
    Matrix4 identity = perspective.Inverse() * perspective;
    for (int i = 0; i < 16; i++)
        EXPECT_NEAR(identity.m[i], Matrix4().m[i], 1e-5f);

    // A scale of 0 can't be undone. Inverse then gives a matrix that takes points to zero, not one
    // full of infinities.
    Matrix4 flat = Matrix4::FromPose({1, 2, 3}, {}, {0, 1, 1});
    EXPECT_EQ(flat.Inverse().TransformPoint({5, 5, 5}), Vector3::Zero);
}

TEST(Math, BlendsStayBetweenTheirEndsAndMeetThem) {
    // Must be exact, though from + (to - from) * t can miss the end by a rounding error.
    EXPECT_EQ(Lerp(0.1f, 0.7f, 1), 0.7f);
    EXPECT_EQ(Lerp(Vector3(1, 2, 3), Vector3(4, 5, 6), 9), Vector3(4, 5, 6));
    EXPECT_EQ(Lerp(2.0f, 4.0f, -1), 2);

    Quaternion from = Quaternion::Euler({0, 350, 0}), to = Quaternion::Euler({0, 30, 0});
    // From 350 to 30 the short way is 40 degrees across 0, so the middle is 10 and not 190.
    ExpectNear(Slerp(from, to, 0.5f).EulerAngles(), {0, 10, 0});
    // No angle lies between equal rotations, and the usual formula would divide by its sine, 0.
    ExpectNear(Slerp(from, from, 0.5f).EulerAngles(), {0, 350, 0});
}

TEST(Math, BoxesIncludeTheirSides) {
    // The second vector is half the size: the box reaches from -1 to 1 along x. A box around 2
    // with half size 1 therefore just touches it.
    Bounds box{{0, 0, 0}, {1, 2, 3}};
    EXPECT_TRUE(box.Contains({1, -2, 3}));
    EXPECT_FALSE(box.Contains({1.1f, 0, 0}));
    EXPECT_EQ(box.ClosestPoint({5, 0, -9}), Vector3(1, 0, -3));
    EXPECT_TRUE(box.Intersects({{2, 0, 0}, {1, 1, 1}}));
    EXPECT_FALSE(box.Intersects({{2.1f, 0, 0}, {1, 1, 1}}));
}

TEST(Math, RaysTellHowFarAPlaneIs) {
    Plane board({0, 1, 0}, {7, 1, 7});
    struct {
        Vector3 Direction;
        bool Hits;
        float Distance;
    } cases[] = {{{0, -1, 0}, true, 4}, {{0, 1, 0}, false, -4}, {{1, 0, 0}, false, 0}};
    for (auto& [direction, hits, expected] : cases) {
        // Starts at a value no case expects, which shows that the distance is set on a miss too:
        // -4 for a plane behind the ray, 0 for a parallel one.
        float distance = 99;
        EXPECT_EQ((Ray{{0, 5, 0}, direction}.Hits(board, distance)), hits);
        EXPECT_FLOAT_EQ(distance, expected);
    }
}

TEST(Math, CurvesFollowTheirFormulas) {
    for (float t : {0.0f, 0.2f, 0.5f, 0.9f, 1.0f}) {
        float u = t - 1;
        EXPECT_EQ(Curve::Linear.At(t), t);
        EXPECT_NEAR(Curve::EaseIn.At(t), 2 * t * t - t * t * t, 1e-6f);
        EXPECT_NEAR(Curve::EaseOut.At(t), t + t * t - t * t * t, 1e-6f);
        EXPECT_NEAR(Curve::EaseInOut.At(t), 3 * t * t - 2 * t * t * t, 1e-6f);
        // Goes beyond 1 before it settles: about 1.088 at 0.5.
        EXPECT_NEAR(Curve::EaseOutBack.At(t), 1 + 2.70158f * u * u * u + 1.70158f * u * u, 1e-6f);
    }
    // One of its keys.
    EXPECT_FLOAT_EQ(Curve::StrongEaseOut.At(0.1421811f), 0.7066917f);

    // Two keys at time 2 make a jump, and the later one holds from 2 on. Outside its keys the
    // curve keeps the first or last value.
    Curve step{{{1, 5, 0}, {2, 5, 0}, {2, 8, 0}}};
    EXPECT_EQ(step.At(-1), 5);
    EXPECT_EQ(step.At(1.9f), 5);
    EXPECT_EQ(step.At(2), 8);
    EXPECT_EQ(step.At(3), 8);
}

TEST(Math, ReadsColours) {
    EXPECT_EQ(Colour::Parse("#FF0000"), (Colour{1, 0, 0, 1}));
    EXPECT_EQ(Colour::Parse("#00ff0000"), (Colour{0, 1, 0, 0}));
    // "#-10000" has the right length, but a sign is no digit, even if a number parser would take
    // it.
    for (const char* text : {"", "#", "FF0000", "#FF000", "#GG0000", "#-10000", "#FF0000F"})
        EXPECT_FALSE(Colour::Parse(text)) << text;
}

TEST(Math, RoundsHalvesToTheEvenNeighbour) {
    EXPECT_EQ(RoundToInt(0.5f), 0);
    EXPECT_EQ(RoundToInt(1.5f), 2);
    EXPECT_EQ(RoundToInt(-2.5f), -2);
}

}  // namespace
