/*
 * Runs animators and clip players on small controllers written as YAML, and checks states, poses
 * and calls after steps of known length. The fixture builds an object "token" with the parts that
 * the clips move. Key frames call Receiver by name, and states tell Diary when they are entered
 * and left. Both add to the one string story, so a test can compare the order of everything heard.
 * The curves are straight with round numbers, so an expected place follows from the time that has
 * passed.
 */
#include "engine/motion/Animator.h"

#include <stdexcept>

#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/Image.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// Shared by the components here and emptied by the fixture before each test.
std::string story;

ENUM(Side, int32_t, Front, Back);

class Receiver : public Component {
    DESCRIBED(Receiver, Component)

public:
    void ReceiveIntValue(int value) { story += std::to_string(value) + " "; }
    void ShowSide(Side side) { story += ToString(side) + " "; }
    void Say(const std::string& text) { story += text + " "; }
    // A key frame of a clip may send the animator elsewhere.
    void JumpToEnd() {
        GetComponent<Animator>()->SetSpeed(0);
        GetComponent<Animator>()->Play("Enter", 0, 0.75f);
    }
};
// Key frame events find these methods by the names described here, and their values are given as
// an int, an enumerator's name or a text.
DESCRIBE(Receiver) {
    OPERATION(ReceiveIntValue);
    OPERATION(ShowSide);
    OPERATION(Say);
    OPERATION(JumpToEnd);
}

// Notes when its state is entered and left, and for how many frames it was there.
class Diary : public StateBehaviour {
    DESCRIBED(Diary, StateBehaviour)

public:
    void Entered(Animator&) override { story += "+" + Title + " "; }
    void EachFrame(Animator&) override { _frames++; }
    void Left(Animator&) override { story += "-" + Title + std::to_string(_frames) + " "; }

private:
    std::string Title;
    int _frames = 0;
};
DESCRIBE(Diary, Title);

// Enter lowers the coin from 5 to 1 in one second and goes on to Idle, which moves it sideways and
// back in a loop until StartExitMap leads to Exit over a blend of 0.2 seconds. Reset is known to
// two layers, each with its own target. Glow names no entry and begins with its first state.
// Halves has a single state, whose pose depends on the float Blend.
constexpr const char* Coin = R"(
triggers: [StartExitMap, Reset]
floats: {Blend: 0.5}
layers:
  - name: Base
    entry: Enter
    triggers: {Reset: Enter}
    states:
      Enter: {clip: CoinEnter, next: Idle}
      Idle: {clip: CoinIdle, loop: true, triggers: {StartExitMap: Exit}, blend: 0.2}
      Exit: {clip: CoinExit, behaviours: [{class: Diary, Title: Exit}]}
  - name: Glow
    triggers: {Reset: Off}
    states:
      Off: {clip: Dark}
      On: {clip: Bright}
  - name: Halves
    states:
      Apart: {poses: {0: Down, 0.5: Level, 1: Up}, by: Blend}
clips:
  CoinEnter:
    curves: [{path: Coin, field: position.y, keys: [[0, 5], [1, 1]]}]
    events:
      - {time: 0, call: Say, value: rises}
      - {time: 0.5, call: ReceiveIntValue, value: 1}
      - {time: 1, call: ShowSide, value: Back}
  CoinIdle:
    curves: [{path: Coin, field: position.x, keys: [[0, 0], [0.5, 4], [1, 0]]}]
    events: [{time: 0.5, call: ReceiveIntValue, value: 2}]
  CoinExit: {curves: [{path: Coin, field: position, keys: [[0, [10, 10, 0]], [1, [20, 10, 0]]]}]}
  Dark: {curves: [{path: Glow, field: active, keys: [[0, false]]}]}
  Bright: {curves: [{path: Glow, field: active, keys: [[0, true]]}]}
  Down: {curves: [{path: Half, field: rotation, keys: [[0, [0, 0, 0]]]}]}
  Level: {curves: [{path: Half, field: rotation, keys: [[0, [0, 0, 40]]]}]}
  Up: {curves: [{path: Half, field: rotation, keys: [[0, [0, 0, 80]]]}]}
)";

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        story.clear();
        // The file and the parts come first: the controller is loaded from the file, and its
        // curves look for the parts by name.
        content.Write("animators/Coin.yaml", Coin);
        object = SceneObject::Make("token");
        for (const char* part : {"Coin", "Glow", "Half"})
            SceneObject::Make(part, object.Get());
        object->AddComponent<Receiver>();
        animator = object->AddComponent<Animator>();
        animator->SetController(AssetCache::Load<AnimatorController>("Coin"));
    }

    Vector3 CoinPlace() const { return object->FindChild("Coin")->Transform().LocalPosition(); }
    bool IsGlowing() const { return object->FindChild("Glow")->IsActiveSelf(); }
    std::string State(int layer = 0) const { return std::string(animator->Current(layer).Name); }
    float Time(int layer = 0) const { return animator->Current(layer).NormalisedTime; }

    // Declared before the client, so the content is destroyed after it.
    TestContent content;
    TestClient client;
    Ref<SceneObject> object;
    Ref<Animator> animator;
};

TEST_F(AnimatorTest, StatesLeadFromOneToTheNext) {
    EXPECT_EQ(animator->Current().FullName, "Base.Enter");
    client.Step(0.25);
    // A quarter of the way from 5 to 1 is 4.
    EXPECT_FLOAT_EQ(CoinPlace().y, 4);
    EXPECT_EQ(story, "rises ");
    // The clip ends exactly here: its last event is still heard, and Idle begins.
    client.Step(0.75);
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(story, "rises 1 Back ");
    EXPECT_FLOAT_EQ(CoinPlace().y, 1);
    client.Step(1.25);
    // In a loop the time counts on past 1. The pose is that of 0.25, halfway to 4, and the event
    // at 0.5 has been passed once.
    EXPECT_FLOAT_EQ(Time(), 1.25);
    EXPECT_TRUE(animator->Current().Loops);
    EXPECT_FLOAT_EQ(CoinPlace().x, 2);
    EXPECT_EQ(story, "rises 1 Back 2 ");
}

// Meanwhile the old state is the current one, and the new pose takes over bit by bit.
TEST_F(AnimatorTest, ATriggerLeadsOverABlendToAnotherState) {
    client.Step(1);
    client.Step(1.25);
    animator->SetTrigger("StartExitMap");
    EXPECT_EQ(State(), "Idle");
    // The trigger is taken in this frame, and the blend starts from its end.
    client.Step(0.01);
    EXPECT_EQ(State(), "Idle");
    client.Step(0.1);
    // Half of the 0.2 seconds are over, so the height is halfway between the old 1 and the new 10.
    EXPECT_NEAR(CoinPlace().y, 5.5, 0.01);
    client.Step(0.1);
    EXPECT_EQ(State(), "Exit");
    // The clip of Exit has been running since the blend began: 0.2 seconds lead from 10 to 12.
    EXPECT_NEAR(CoinPlace().x, 12, 0.01);
    client.Step(2);
    EXPECT_EQ(State(), "Exit");
    // Exit has no next state, so its last pose stays while the time runs on.
    EXPECT_FLOAT_EQ(CoinPlace().x, 20);
    EXPECT_GT(Time(), 1);
    animator->Play("Idle");
    client.Step();
    // Exit counts as entered when the blend is over, and only the long step after that was a frame
    // of its own.
    EXPECT_TRUE(story.ends_with("+Exit -Exit1 ")) << story;
}

TEST_F(AnimatorTest, PlayCountsAtOnceAndShowsInTheFrame) {
    client.Step(0);
    story.clear();
    animator->Play("Idle", 0, 0.25f);
    EXPECT_TRUE(animator->IsIn("Idle"));
    EXPECT_FLOAT_EQ(Time(), 0.25);
    // The state has changed but the object has not moved. Advance, even by 0, writes the pose.
    EXPECT_EQ(CoinPlace().x, 0);
    animator->Advance(0);
    EXPECT_FLOAT_EQ(CoinPlace().x, 2);

    int32_t hash = animator->Current().Hash;
    animator->Play("Exit");
    // The time is past the event at 0.5, which must stay silent, and Exit was replaced before any
    // frame saw it.
    animator->Play(hash, 0, 0.75f);
    EXPECT_TRUE(animator->IsIn("Idle"));
    client.Step(0);
    // What was jumped over is not heard, nor was a state that never came to a frame.
    EXPECT_EQ(story, "");

    // An unknown name is logged and changes nothing.
    animator->Play("Sideways");
    EXPECT_TRUE(animator->IsIn("Idle"));
    EXPECT_TRUE(client.HasLogged("token has no state Sideways"));
}

TEST_F(AnimatorTest, StandsStillAtSpeedZero) {
    animator->SetSpeed(0);
    animator->Play("Idle", 0, 0.5f);
    client.Step(1);
    // At speed zero the pose is still written, only the time does not move.
    EXPECT_FLOAT_EQ(CoinPlace().x, 4);
    EXPECT_FLOAT_EQ(Time(), 0.5);
    animator->SetSpeed(2);
    // Twice the speed turns 0.125 seconds into 0.25 of the clip.
    client.Step(0.125);
    EXPECT_FLOAT_EQ(Time(), 0.75);
    animator->StopPlayback();
    client.Step(1);
    EXPECT_FLOAT_EQ(Time(), 0.75);
    EXPECT_FLOAT_EQ(CoinPlace().x, 2);
    // Play ends the standstill, and the speed of 2 still holds: 0.25 seconds lead halfway from 5
    // to 1.
    animator->Play("Enter");
    client.Step(0.25);
    EXPECT_FLOAT_EQ(CoinPlace().y, 3);
}

TEST_F(AnimatorTest, AKeyFrameMayJumpElsewhere) {
    content.Write("animators/Jump.yaml", R"(
layers: [{name: Base, states: {Enter: {clip: Way}}}]
clips:
  Way:
    curves: [{path: Coin, field: position.x, keys: [[0, 0], [4, 4]]}]
    events: [{time: 1, call: JumpToEnd}, {time: 1, call: Say, value: never}, {time: 2, call: Say, value: skipped}]
)");
    animator->SetController(AssetCache::Load<AnimatorController>("Jump"));
    // The event at 1 jumps to 0.75 of a clip of 4 seconds, which is 3, and stops the time. The
    // other event at 1 and the one at 2 belong to the course that was left, so neither may be
    // heard.
    client.Step(1.5);
    client.Step(1.5);
    EXPECT_FLOAT_EQ(CoinPlace().x, 3);
    animator->SetSpeed(1);
    client.Step(2);
    EXPECT_EQ(story, "");
}

TEST_F(AnimatorTest, OneTriggerReachesAllLayersThatWaitForIt) {
    client.Step(0);
    EXPECT_FALSE(IsGlowing());
    // No layer is given, so the name finds it: On belongs to Glow and Idle to Base.
    animator->Play("On");
    animator->Play("Idle");
    client.Step(0);
    EXPECT_TRUE(IsGlowing());
    animator->SetTrigger("Reset");
    // Both layers take the trigger in this frame. Enter starts from 0 at its end, so the next half
    // second gives 0.5.
    client.Step(0.5);
    EXPECT_EQ(State(1), "Off");
    EXPECT_FALSE(IsGlowing());
    client.Step(0.5);
    EXPECT_EQ(State(), "Enter");
    EXPECT_FLOAT_EQ(Time(), 0.5);
}

TEST_F(AnimatorTest, ATriggerStaysSetUntilAStateWaitsForIt) {
    client.Step(0.5);
    // Enter does not wait for this trigger, so it is kept until Idle does.
    animator->SetTrigger("StartExitMap");
    client.Step(0.5);
    // Idle takes the trigger in this step, and the next is longer than the blend of 0.2.
    client.Step(0.25);
    client.Step(0.25);
    EXPECT_EQ(State(), "Exit");
    animator->Play("Idle");
    animator->SetTrigger("StartExitMap");
    // Taken back before a frame could use it, so Idle stays.
    animator->ResetTrigger("StartExitMap");
    client.Step(0.5);
    client.Step(0.5);
    EXPECT_EQ(State(), "Idle");
}

TEST_F(AnimatorTest, AFloatChoosesBetweenPoses) {
    auto angle = [&] {
        client.Step(0);
        return object->FindChild("Half")->Transform().LocalEulerAngles().z;
    };
    EXPECT_NEAR(angle(), 40, 0.01);
    // Between two poses the angle is in proportion: 0.25 is halfway from 0 to 40. Beyond the outer
    // poses it stays at theirs.
    for (auto [blend, expected] :
         {std::pair(0.25f, 20), std::pair(0.75f, 60), std::pair(1.5f, 80), std::pair(-1.f, 0)}) {
        animator->SetFloat("Blend", blend);
        EXPECT_NEAR(angle(), expected, 0.01);
    }
}

TEST_F(AnimatorTest, DeactivationSendsItBackToItsEntry) {
    client.Step(1);
    animator->Play("Exit");
    client.Step(0.5);
    animator->SetTrigger("Reset");
    story.clear();
    object->SetActive(false);
    // The state is left at once, without waiting for a frame.
    EXPECT_EQ(story, "-Exit0 ");
    EXPECT_EQ(State(), "Enter");
    client.Step(5);
    EXPECT_FLOAT_EQ(Time(), 0);
    // A trigger that is set meanwhile waits for the activation.
    animator->SetTrigger("StartExitMap");
    object->SetActive(true);
    client.Step(1);
    // The Reset that was set before the deactivation is forgotten, or it would lead back to Enter.
    EXPECT_EQ(State(), "Idle");
    // Idle takes the waiting trigger in this step, and the blend fills the next one.
    client.Step(0);
    client.Step(0.2);
    EXPECT_EQ(State(), "Exit");
}

TEST_F(AnimatorTest, SwitchedOffAloneItGoesOnWhereItWas) {
    animator->Play("Exit");
    client.Step(0.45);
    animator->SetEnabled(false);
    client.Step(1);
    EXPECT_EQ(State(), "Exit");
    // 0.45 of the way from 10 to 20; the second that passed while it was off does not count.
    EXPECT_FLOAT_EQ(CoinPlace().x, 14.5);
    animator->SetEnabled(true);
    client.Step(0.25);
    // Time goes on from 0.45 to 0.7.
    EXPECT_FLOAT_EQ(CoinPlace().x, 17);
    // Unless its object is switched off meanwhile.
    animator->SetEnabled(false);
    object->SetActive(false);
    object->SetActive(true);
    animator->SetEnabled(true);
    EXPECT_EQ(State(), "Enter");
}

TEST_F(AnimatorTest, RebindFindsNewObjectsAndForgetsTheRest) {
    client.Step(0.5);
    SceneObject::DestroyNow(object->FindChild("Coin"));
    SceneObject::Make("Coin", object.Get());
    client.Step(0.1);
    // The curves are still bound to the destroyed object, so the new one of the same name has not
    // moved.
    EXPECT_EQ(CoinPlace().y, 0);

    int32_t state = animator->Current().Hash;
    float time = Time();
    animator->SetFloat("Blend", 1);
    // Looks up the parts by name again, but also returns to the entry and resets the floats, which
    // is why state and time were noted before.
    animator->Rebind();
    EXPECT_FLOAT_EQ(Time(), 0);
    EXPECT_EQ(animator->Float("Blend"), 0.5f);
    animator->Play(state, 0, time);
    animator->Advance(0);
    // The noted time is 0.5 + 0.1, so the coin is at 2.6.
    EXPECT_FLOAT_EQ(CoinPlace().y, 5 - 4 * 0.6f);
}

class Waiter : public Component {
    DESCRIBED(Waiter, Component)

public:
    Routine Follow(Ref<Animator> animator) {
        co_await animator->WaitUntilIn("Idle");
        story += "idle ";
        // There is no such state. The wait must report that and end, or the routine would never
        // come to the next line.
        co_await animator->WaitUntilIn("Gone");
        story += "on ";
        co_await animator->WaitWhileIn("Idle");
        story += "left ";
    }
};
DESCRIBE(Waiter) {}

TEST_F(AnimatorTest, WaitingForAStateNeverLocksTheGame) {
    auto waiter = client.Add<Waiter>();
    waiter->StartRoutine(waiter->Follow(animator));
    client.Run(0.5);
    // Drops what the first half of Enter has told, so the story starts with its end.
    story.clear();
    client.Run(1);
    EXPECT_EQ(story, "Back idle on 2 ");
    // The one error is the wait for the unknown state.
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    // The animator returns to Enter, which ends the last wait. The routine runs on another object
    // and so is not stopped itself.
    object->SetActive(false);
    client.Step();
    EXPECT_EQ(story, "Back idle on 2 left ");
}

TEST_F(AnimatorTest, ClipsMoveDescribedFieldsAndMaterials) {
    content.Write("animators/Look.yaml", R"(
layers: [{name: Base, states: {Show: {clip: Look}}}]
clips:
  Look:
    curves:
      - {component: Image, field: colour, keys: [[0, "#FFFFFF"], [1, "#000000FF", ease-in]]}
      - {component: Image, field: enabled, keys: [[0, true], [0.5, false], [1, true]]}
      - {field: position, keys: [[0, [0, 0, 0]], [1, [10, 20, 0]]]}
      - {field: size.x, keys: [[0, 100], [1, 200]]}
      - {path: Coin, component: MeshRenderer, field: material._alpha, keys: [[0, 1], [1, 0]]}
)");
    auto image = object->AddComponent<Image>();
    Rectangle& rectangle = image->Rectangle();
    auto coin = object->FindChild("Coin")->AddComponent<MeshRenderer>();
    // Two references to one material: the clip must change a copy that belongs to the coin and
    // leave this one as it is.
    auto shared = Make<Material>("FX/Master_Alpha");
    coin->SetSharedMaterial(shared);
    animator->SetController(AssetCache::Load<AnimatorController>("Look"));
    // The next key of enabled is at 0.5, and a bool cannot lie between two keys.
    client.Step(0.375);
    EXPECT_TRUE(image->IsEnabled()) << "A switch waits for the time of its key.";
    client.Step(0.125);
    // The eased curve has covered 0.375 of its way at half time, while the straight ones below are
    // at half.
    EXPECT_NEAR(image->Colour().r, 1 - 0.375f, 0.001);
    EXPECT_FALSE(image->IsEnabled());
    EXPECT_EQ(rectangle.AnchoredPosition(), (Vector2{5, 10}));
    EXPECT_FLOAT_EQ(rectangle.Width(), 150);
    EXPECT_FLOAT_EQ(coin->OwnMaterial()->Float("_alpha"), 0.5);
    EXPECT_FLOAT_EQ(shared->Float("_alpha"), 1);
}

class Fragile : public Component {
    DESCRIBED(Fragile, Component)

public:
    // Stands for a component that fails when a clip has written its fields.
    void FieldsWritten() override { throw std::runtime_error("broken"); }

private:
    float _strain = 0;
};
DESCRIBE(Fragile) {
    // The clip below names this field without the underscore.
    PROPERTY(_strain);
}

TEST_F(AnimatorTest, GoesOnWhenWhatItMovesFails) {
    content.Write("animators/Strain.yaml", R"(
layers: [{name: Base, entry: Pull, states: {Pull: {clip: Pull, next: Rest}, Rest: {clip: Rest}}}]
clips:
  Pull: {curves: [{component: Fragile, field: strain, keys: [[0, 1], [1, 2]]}]}
  Rest: {curves: [{path: Glow, field: active, keys: [[0, true]]}]}
)");
    object->AddComponent<Fragile>();
    animator->SetController(AssetCache::Load<AnimatorController>("Strain"));
    client.Step(0.5);
    // The step itself must not throw; the failure is only noted as an error.
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    // The failure at its end costs another frame.
    client.Step(0.6);
    client.Step(0.1);
    // Rest moves something else, and reaching it shows that one failing component does not hold up
    // the states.
    EXPECT_EQ(State(), "Rest");
    client.TakeErrors();
}

TEST_F(AnimatorTest, AClipWithARateTakesFewPosesAndReachesItsEnd) {
    content.Write("animators/Slow.yaml", R"(
layers: [{name: Base, states: {Show: {clip: Slow}}}]
clips: {Slow: {rate: 2, curves: [{path: Coin, field: position.x, keys: [[0, 0], [1.2, 12]]}]}}
)");
    animator->SetController(AssetCache::Load<AnimatorController>("Slow"));
    // Two poses a second mean that the coin moves only at 0.5 and 1.0, to 5 and 10. The steps lead
    // to 0.4, 0.6, 0.9, 1.1 and 1.3 seconds. The last is past the end at 1.2, whose pose must be
    // shown though it is no multiple of 0.5.
    for (auto [seconds, place] : {std::pair(0.4, 0.f), {0.2, 5.f}, {0.3, 5.f}, {0.2, 10.f}, {0.2, 12.f}}) {
        client.Step(seconds);
        EXPECT_FLOAT_EQ(CoinPlace().x, place);
    }
}

// The higher layer lies over the lower one also while it rests.
TEST_F(AnimatorTest, HigherLayersCoverLowerOnes) {
    content.Write("animators/Two.yaml", R"(
layers:
  - {name: Base, states: {Float: {clip: Float, loop: true}}}
  - {name: Hold, states: {Free: {}, Held: {clip: Held}}}
clips:
  Float: {curves: [{path: Coin, field: position.y, keys: [[0, 0], [1, 1]]}]}
  Held: {curves: [{path: Coin, field: position.y, keys: [[0, 7]]}]}
)");
    animator->SetController(AssetCache::Load<AnimatorController>("Two"));
    client.Step(0.5);
    EXPECT_FLOAT_EQ(CoinPlace().y, 0.5);
    animator->Play("Held");
    // Float goes on moving the same field below, so Held has to win again in each frame although
    // its single key never changes.
    for (int i = 0; i < 3; i++) {
        client.Step(0.1);
        EXPECT_FLOAT_EQ(CoinPlace().y, 7);
    }
    animator->Play("Free");
    client.Step(0.1);
    // Free has no clip and covers nothing. Float kept its time meanwhile: 0.5 + 3 * 0.1 + 0.1.
    EXPECT_FLOAT_EQ(CoinPlace().y, 0.9f);
}

// Tells what code expects of the controller "Broken"; loading it compares the two. Idle is there,
// while Exit and Go are not.
const AnimatorNeeds needs("Broken", {"Idle", "Exit"}, {"Go"});

TEST_F(AnimatorTest, MistakesInAControllerAreTold) {
    content.Write("animators/Broken.yaml", R"(
triggers: [Start]
layers:
  - name: Base
    states:
      Idle: {clip: Nowhere, next: Missing, triggers: {Stop: Idle}}
clips:
  Bad:
    curves:
      - {component: Image, field: colour, keys: [[0, 1]]}
      - {field: colour, keys: [[0, 1]]}
      - {field: rotation.x, keys: [[0, 1]]}
      - {field: position.x, keys: [[1, 0], [0, 1]]}
      - {field: scale, keys: [1]}
)");
    // Mistakes do not keep the controller from loading.
    EXPECT_TRUE(AssetCache::Load<AnimatorController>("Broken"));
    auto errors = client.TakeErrors();
    // Two have the same reason: objects have neither a colour nor a part of a rotation.
    EXPECT_EQ(errors.size(), 10u);
    std::string all = Text::Join(errors, "\n");
    for (const char* expected :
         {"expected 4 numbers", "needs its name", "must grow", "expected a key", "Base.Idle: there is no state Missing",
          "there is no trigger Stop", "there is no clip Nowhere", "lacks the state Exit", "lacks the trigger Go"})
        EXPECT_NE(all.find(expected), std::string::npos) << expected << " is not in\n" << all;
}

TEST_F(AnimatorTest, AClipPlayerPlaysOneClipAtATime) {
    content.Write("templates/Ring.yaml", R"(
Ring:
  components: {ClipPlayer: {clips: Coin}, Receiver: {}}
  children: {Coin: {}}
)");
    auto ring = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Ring"));
    auto player = ring->GetComponent<ClipPlayer>();
    auto y = [&] { return ring->FindChild("Coin")->Transform().LocalPosition().y; };
    // Keeps the animator of the fixture from adding to the story, so only the ring is heard.
    object->SetActive(false);

    player->Play("CoinEnter");
    client.Step(0.5);
    EXPECT_TRUE(player->IsPlaying("CoinEnter") && !player->IsPlaying("CoinExit"));
    EXPECT_FLOAT_EQ(y(), 3);
    player->Stop();
    client.Step(0.5);
    EXPECT_FLOAT_EQ(y(), 3);
    // Starts from the beginning after a stop, so the first two events are heard a second time.
    player->Play("CoinEnter");
    client.Step(1);
    // The clip does not loop: it ends by itself and leaves its last pose.
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_FLOAT_EQ(y(), 1);
    EXPECT_EQ(story, "rises 1 rises 1 Back ");
}

}  // namespace
