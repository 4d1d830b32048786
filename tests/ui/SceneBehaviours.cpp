/*
 * Checks behaviours that place, turn, animate or sound scene objects over time. Most tests set a
 * component up, let the client run for some frames and then compare transforms, states or voices
 * with expected values. Templates, animators and sounds are written as content first and loaded
 * through AssetCache, so the writing must come before the load. Time passes only through the
 * client, which is why the waits are given in seconds of Run or in single steps.
 */
#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/motion/Animator.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundSource.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"
#include "ui/display/FollowTransform.h"
#include "ui/display/GridLayout3d.h"
#include "ui/display/LookAtTransform.h"
#include "ui/display/RandomizeTransform.h"
#include "ui/display/SoundFX.h"

namespace {

// Compares by distance, so rounding in a transform doesn't fail a test, and prints the actual
// place when it does.
void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_LT(Distance(actual, expected), 0.001f) << actual.x << " " << actual.y << " " << actual.z;
}

// --- The grid ---

class GridLayout3dTest : public testing::Test {
protected:
    GridLayout3dTest() {
        grid->SetCenter({10, 20, 30});
        grid->SetSpacing({2, 3, 0});
    }
    void Fill(int count) {
        for (int i = 0; i < count; i++) {
            objects.push_back(SceneObject::Make("Reward"));
            // No cell of the grid has negative coordinates here, so this place shows that an
            // object hasn't been laid out.
            objects.back()->Transform().SetLocalPosition({-1, -1, -1});
            grid->AddObject(*objects.back());
        }
    }
    Transform& At(size_t index) { return objects[index]->Transform(); }

    // The client must be declared before the grid, whose initializer uses it. Members are
    // destroyed in reverse, so the objects and the grid go first.
    TestClient client;
    Ref<GridLayout3d> grid = client.Add<GridLayout3d>();
    std::vector<Ref<SceneObject>> objects;
};

TEST_F(GridLayout3dTest, CentresWhatItHolds) {
    // Cells are 2 apart in x and 3 apart in z, with three to a row. Four objects reach x = 4 and z
    // = 3, so their centre is (2, 0, 1.5) and the grid moves to (8, 20, 28.5) to bring that centre
    // to (10, 20, 30).
    const struct {
        int Count;
        // Of the last object: the seventh finds none.
        Vector3 LastPlace, CentreMinusGrid;
    } rows[] = {{2, {2, 0, 0}, {1, 0, 0}}, {4, {0, 0, 3}, {2, 0, 1.5f}}, {7, {-1, -1, -1}, {2, 0, 3}}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Count);
        grid->Clear();
        objects.clear();
        Fill(row.Count);
        // Adding an object doesn't move it yet; the layout happens in the step.
        ExpectNear(objects.back()->Transform().LocalPosition(), {-1, -1, -1});
        client.Step();
        ExpectNear(objects.back()->Transform().LocalPosition(), row.LastPlace);
        ExpectNear(grid->Transform().LocalPosition(), Vector3(10, 20, 30) - row.CentreMinusGrid);
    }
    EXPECT_FALSE(grid->IsFull(5));
    EXPECT_TRUE(grid->IsFull(6));
}

TEST_F(GridLayout3dTest, NeighboursStayInTheirRowAndColumn) {
    // The slots are 0 1 2 above 3 4. No step has run, so neighbours come from the order of adding
    // and not from places.
    Fill(5);
    EXPECT_EQ(grid->GetRightNeighbor(At(1)), &At(2));
    EXPECT_EQ(grid->GetRightNeighbor(At(2)), nullptr);
    // Slot 5 would be next but is empty, whereas slot 2 above has the end of its row to its right.
    EXPECT_EQ(grid->GetRightNeighbor(At(4)), nullptr);
    EXPECT_EQ(grid->GetLeftNeighbor(At(4)), &At(3));
    EXPECT_EQ(grid->GetLeftNeighbor(At(3)), nullptr);
    EXPECT_EQ(grid->GetDownNeighbor(At(1)), &At(4));
    EXPECT_EQ(grid->GetDownNeighbor(At(2)), nullptr);
    EXPECT_EQ(grid->GetUpNeighbor(At(4)), &At(1));
    EXPECT_EQ(grid->GetUpNeighbor(At(1)), nullptr);

    Transform& stranger = SceneObject::Make("Stranger")->Transform();
    // The getters are called through member pointers in one braced list, so they must keep the
    // same signature. A transform that was never added has no neighbour in any direction.
    for (auto neighbour : {&GridLayout3d::GetUpNeighbor, &GridLayout3d::GetDownNeighbor, &GridLayout3d::GetLeftNeighbor,
                           &GridLayout3d::GetRightNeighbor})
        EXPECT_EQ((*grid.*neighbour)(stranger), nullptr);
}

// --- Places ---

constexpr const char* Scattered = R"(
Scattered:
  scale: [2, 2, 2]
  children:
    Leaf:
      position: [1, 0, 0]
      components:
        RandomizeTransform:
          {_positionType: Offset, _minPosition: [1, 0, 0], _maxPosition: [2, 0, 0],
           _rotationType: AbsoluteLocal, _rotationUpdate: Constant, _minEulerAngles: [0, 10, 0], _maxEulerAngles: [0, 80, 0],
           _scaleType: AbsoluteWorld, _minScale: [3, 3, 3], _maxScale: [3, 3, 3]}
)";

TEST(RandomizeTransform, DrawsWithinItsRangesAndAgainWhenAsked) {
    TestContent content;
    TestClient client;
    content.Write("templates/Scattered.yaml", Scattered);
    auto parent = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Scattered"));
    Transform& leaf = parent->FindChild("Leaf")->Transform();
    // The values are drawn while the template is copied, before any step. The offset of 1 to 2 is
    // added to the leaf's own x of 1, which gives 2 to 3.
    EXPECT_GE(leaf.LocalPosition().x, 2);
    EXPECT_LE(leaf.LocalPosition().x, 3);
    // The scale of 3 is meant in the world, and the parent already doubles it: 3 / 2 = 1.5.
    ExpectNear(leaf.LocalScale(), {1.5f, 1.5f, 1.5f});
    float turn = leaf.LocalEulerAngles().y;
    EXPECT_GE(turn, 9.99f);
    EXPECT_LE(turn, 80.01f);

    // Both are overwritten to tell them apart: the rotation is constant and comes back with the
    // angle drawn before, while the position is applied once and stays at zero.
    leaf.SetLocalEulerAngles({});
    leaf.SetLocalPosition({});
    client.Step();
    EXPECT_NEAR(leaf.LocalEulerAngles().y, turn, 0.01f);
    EXPECT_EQ(leaf.LocalPosition().x, 0);
    leaf.GetComponent<RandomizeTransform>()->TriggerRandomRecalculate();
    client.Step();
    EXPECT_NE(leaf.LocalEulerAngles().y, turn);
}

TEST(LookAtTransform, KeepsLevelWhileItsTargetRises) {
    TestClient client;
    auto owl = client.Add<LookAtTransform>();
    auto mouse = SceneObject::Make("Mouse");
    mouse->Transform().SetPosition({5, 5, 0});
    owl->LookAt = &mouse->Transform();
    client.Step();
    ExpectNear(owl->Transform().Forward(), Vector3(1, 1, 0).Normalized());
    // Drops the difference in height: the way to the mouse, (5, 5, 0), becomes (5, 0, 0), and the
    // owl looks straight along x.
    owl->RestrictDirection = LookAtTransform::AxisType::Y;
    client.Step();
    ExpectNear(owl->Transform().Forward(), {1, 0, 0});
}

TEST(FollowTransform, TakesOthersAlong) {
    TestClient client;
    auto leader = client.Add<FollowTransform>();
    auto parent = SceneObject::Make("Elsewhere");
    // The parent is moved so that world and local places differ. Copying the leader's place as a
    // local one would put the follower at (8, 9, 10).
    parent->Transform().SetPosition({7, 7, 7});
    auto follower = SceneObject::Make("Follower", parent.Get());
    // An empty entry must be skipped without keeping the next one from following.
    leader->Followers = {nullptr, &follower->Transform()};
    leader->Transform().SetPosition({1, 2, 3});
    leader->Transform().SetEulerAngles({0, 90, 0});
    leader->UpdateFollowers();
    ExpectNear(follower->Transform().Position(), {1, 2, 3});
    ExpectNear(follower->Transform().Forward(), {1, 0, 0});
}

// --- Animation and sound ---

// Also when its times are written the wrong way round.
TEST(AnimatorStateRandomTimeTrigger, FiresOnceForEachEntry) {
    TestContent content;
    TestClient client;
    content.Write("animators/Idler.yaml", R"(
triggers: [Yawn]
layers:
  - name: Base
    states:
      Idle:
        clip: Still
        loop: true
        triggers: {Yawn: Yawning}
        behaviours: [{class: AnimatorStateRandomTimeTrigger, MinTimeSeconds: 5, MaxTimeSeconds: 2, TriggerNames: ["", Yawn]}]
      Yawning: {clip: Still, next: Idle}
clips:
  Still: {curves: [{field: position.x, keys: [[0, 0], [1, 0]]}]}
)");
    auto animator = client.Add<Animator>();
    animator->SetController(AssetCache::Load<AnimatorController>("Idler"));
    auto isYawning = [&] { return animator->Current(0).Name == "Yawning"; };
    // The second round shows that coming back to Idle starts a new wait. The limit of 10 seconds
    // ends the loop if the trigger never fires.
    for (int entry = 0; entry < 2; entry++) {
        double seconds = 0;
        for (; !isYawning() && seconds < 10; seconds += TestClient::FrameTime)
            client.Step();
        // The wait lies between 2 and 5 seconds. Yawning takes 1 second of the 1.1 run below, so
        // up to 0.1 of the next wait may already be over when counting starts.
        EXPECT_GE(seconds, 1.9);
        EXPECT_LE(seconds, 5.2);
        client.Run(1.1);
        EXPECT_FALSE(isYawning());
    }
}

TEST(SoundFX, SwitchesItsObjectOffAfterTheLastClip) {
    TestContent content;
    TestClient client;
    content.Write("sounds/Bell.wav", ToneFile(2));
    auto bell = AssetCache::Load<SoundClip>("Bell");
    auto source = client.Add<SoundSource>();
    auto effect = source->Object().AddComponent<SoundFX>();
    constexpr bool Loops = true;
    // A missing clip must not upset the plays that follow.
    effect->Play(nullptr, !Loops);
    effect->Play(bell, !Loops);
    client.Run(1);
    // Played again after 1 second, so the object has to stay on for the length of this second
    // play. Counted from the first one, it would go off a second too early.
    effect->Play(bell, Loops);
    client.Run(2.05);
    EXPECT_TRUE(effect->Object().IsActive());
    client.Run(0.1);
    EXPECT_FALSE(effect->Object().IsActive());
}

TEST(PlayWhileActive, IsHeardOnce) {
    TestContent content;
    TestClient client;
    content.Write("sounds/Stream.wav", ToneFile(30));
    content.Write("templates/Stream.yaml", "Stream: {components: {PlayWhileActive: {_fxSfxName: stream}}}");
    // Four voices are allowed, so the limit of the group isn't what keeps the second copy silent.
    SoundGroup::Add({.Name = "stream", .Clips = {AssetCache::Load<SoundClip>("Stream")}, .Voices = 4});
    auto stream = AssetCache::Load<ObjectTemplate>("Stream");
    auto first = SceneObject::Copy(stream);
    SceneObject::Copy(stream);
    client.Step();
    EXPECT_EQ(SoundGroup::Find("stream")->ActiveVoices(), 1);
    // The first copy holds the voice. When it goes, the sound stops, although the second copy is
    // still active.
    first->SetActive(false);
    client.Step();
    EXPECT_FALSE(SoundGroup::Find("stream")->IsPlaying());
    // The group was added under a global name, so it is taken out again for the tests that follow.
    SoundGroup::Remove("stream");
}

}  // namespace
