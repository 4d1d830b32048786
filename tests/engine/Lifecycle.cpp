/*
 * Drives components through creation, switching, frames, messages and destruction, and compares
 * the exact order of the callbacks they get. A Witness appends its name and the callback to the
 * global story, then runs its React, with which a test can switch, destroy or throw from inside a
 * callback. Tests act, step the client where a change needs a frame, and take the story, which
 * empties it for the next comparison.
 */
#include <functional>

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

namespace {

using Story = std::vector<std::string>;
Story story;

// Notes its callbacks, and does what a test tells it to do in them.
class Witness : public Component {
    DESCRIBED(Witness, Component)

public:
    std::function<void(const std::string& callback)> React;

private:
    void Tell(const std::string& callback) {
        // Written down before React runs, so callbacks that React sets off come after the one that
        // caused them.
        story.push_back(Name() + " " + callback);
        if (React)
            React(callback);
    }

    void Created() override { Tell("created"); }
    void Enabled() override { Tell("enabled"); }
    void Disabled() override { Tell("disabled"); }
    void FirstFrame() override { Tell("first frame"); }
    void EachFrame() override { Tell("frame"); }
    void LateFrame() override { Tell("late"); }
    void Destroyed() override { Tell("destroyed"); }
    void Paused(bool paused) override { Tell(paused ? "paused" : "resumed"); }
    void Quitting() override { Tell("quits"); }
    void LowMemory() override { Tell("low memory"); }
};
DESCRIBE(Witness) {}

class LifecycleTest : public testing::Test {
protected:
    // The story outlives the fixture, so whatever the test before left in it has to go.
    LifecycleTest() { story.clear(); }

    Story TakeStory() { return std::exchange(story, {}); }
    Ref<Witness> AddAsleep(const std::string& name, SceneObject* parent = nullptr) {
        auto object = SceneObject::Make(name, parent);
        // Put to sleep before the component is added, so that even Created waits until the object
        // wakes.
        object->SetActive(false);
        return object->AddComponent<Witness>();
    }

    TestClient client;
};

TEST_F(LifecycleTest, CallbacksFollowTheLifeOfAComponent) {
    auto witness = client.Add<Witness>("a");
    EXPECT_EQ(TakeStory(), (Story{"a created", "a enabled"}));

    client.Step();
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"a first frame", "a frame", "a late", "a frame", "a late"}));

    // Disabled and Enabled come at once and not in a frame. The frame between them brings nothing,
    // and "first frame" is not told again.
    witness->SetEnabled(false);
    client.Step();
    witness->SetEnabled(true);
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"a disabled", "a enabled", "a frame", "a late"}));

    SceneObject::Destroy(&witness->Object());
    // The reference is empty at once, but Disabled and Destroyed wait for the next step, which no
    // longer calls EachFrame.
    EXPECT_FALSE(witness);
    EXPECT_EQ(TakeStory(), Story());
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"a disabled", "a destroyed"}));
}

TEST_F(LifecycleTest, SleepingObjectsHearNothingUntilTheyWake) {
    auto parent = AddAsleep("parent");
    client.Add<Witness>("child", &parent->Object());
    auto off = client.Add<Witness>("off", &parent->Object());
    off->SetEnabled(false);
    client.Step();
    EXPECT_EQ(TakeStory(), Story());

    // First Created for all, also for what is disabled, then Enabled.
    parent->Object().SetActive(true);
    EXPECT_EQ(TakeStory(),
              (Story{"parent created", "child created", "off created", "parent enabled", "child enabled"}));
}

TEST_F(LifecycleTest, WhatIsSwitchedOffBeforeItsTurnIsSkipped) {
    auto parent = AddAsleep("parent");
    auto child = client.Add<Witness>("child", &parent->Object());
    // The parent's Created comes first and puts the child to sleep before its turn, so the child
    // gets neither Created nor Enabled.
    parent->React = [&](const std::string& callback) {
        if (callback == "created")
            child->Object().SetActive(false);
    };
    parent->Object().SetActive(true);
    EXPECT_EQ(TakeStory(), (Story{"parent created", "parent enabled"}));
}

TEST_F(LifecycleTest, ACallbackMayRestartItsOwnObject) {
    auto witness = client.Add<Witness>("a");
    client.Step();
    TakeStory();
    witness->React = [&, object = &witness->Object()](const std::string& callback) {
        if (callback != "frame")
            return;
        // Both calls run their callbacks before they return. The frame is not begun anew: there is
        // no second "a frame", but "a late" still follows.
        object->SetActive(false);
        object->SetActive(true);
        story.push_back("the call goes on");
    };
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"a frame", "a disabled", "a enabled", "the call goes on", "a late"}));
}

TEST_F(LifecycleTest, DestructionInsideTheOwnCallbackLetsItFinish) {
    for (bool now : {false, true}) {
        auto witness = client.Add<Witness>("a");
        client.Step();
        TakeStory();
        witness->React = [&, object = &witness->Object()](const std::string& callback) {
            if (callback != "frame")
                return;
            now ? SceneObject::DestroyNow(object) : SceneObject::Destroy(object);
            // Reads the object after DestroyNow has already told "a destroyed", so it must last
            // until this callback returns. So must the component, in which this very function is
            // stored.
            story.push_back(object->Name() + " goes on");
        };
        client.Step();
        EXPECT_EQ(TakeStory(), now ? (Story{"a frame", "a disabled", "a destroyed", "a goes on"})
                                   : (Story{"a frame", "a goes on", "a disabled", "a destroyed"}));
    }
}

TEST_F(LifecycleTest, NeverCreatedMeansNeverDestroyed) {
    auto witness = AddAsleep("a");
    SceneObject::DestroyNow(&witness->Object());
    EXPECT_EQ(TakeStory(), Story());
}

TEST_F(LifecycleTest, MessagesReachWhatIsOnActiveObjects) {
    auto witness = client.Add<Witness>("a");
    witness->SetEnabled(false);
    // Never woken, so b gets no message and no Destroyed either.
    AddAsleep("b");
    TakeStory();
    Engine::SetPaused(true);
    // Already paused, so nothing is told a second time.
    Engine::SetPaused(true);
    Engine::SetPaused(false);
    Engine::ReportLowMemory();
    Engine::End();
    EXPECT_EQ(TakeStory(), (Story{"a paused", "a resumed", "a low memory", "a quits", "a destroyed"}));
}

TEST_F(LifecycleTest, AFaultEndsOnlyItsOwnCall) {
    auto broken = client.Add<Witness>("broken");
    client.Add<Witness>("sound");
    client.Step();
    TakeStory();
    broken->React = [](const std::string&) { throw std::runtime_error("out of cards"); };
    // The fault in EachFrame costs neither broken its LateFrame nor sound its frame. Both calls to
    // broken throw, hence two errors.
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"broken frame", "sound frame", "broken late", "sound late"}));
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>(2, "std::runtime_error: out of cards"));
    // Callbacks that come while the fixture is taken down would throw too.
    broken->React = nullptr;
}

}  // namespace
