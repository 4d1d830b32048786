/*
 * Loads scenes from a Theatre, a source that makes an object with a Prop for each letter of a
 * scene's name, and checks in which order old and new objects come and go. A call to load or add
 * only asks for the scene; it is built in a later frame, so tests step the client and then compare
 * the story. Further tests cover a singleton added twice and an engine that waits for an operation
 * before it ends.
 */
#include "engine/Scenes.h"

#include <map>

#include <gtest/gtest.h>

#include "engine/Lifecycle.h"
#include "engine/Singleton.h"
#include "tests/support/engine/TestClient.h"

namespace {

using Story = std::vector<std::string>;
Story story;

class Prop : public Component {
    DESCRIBED(Prop, Component)

    void Created() override { story.push_back(Name() + " created"); }
    void Enabled() override { story.push_back(Name() + " enabled"); }
    void Disabled() override { story.push_back(Name() + " disabled"); }
    void Destroyed() override { story.push_back(Name() + " destroyed"); }
};
DESCRIBE(Prop) {}

// Scenes whose names are the names of their objects: "ab" has the objects a and b.
class Theatre : public SceneSource {
public:
    bool Has(std::string_view name) override { return name != "nowhere"; }
    // Null unless a test sets it; the load then has nothing to wait for and is done in the next
    // frame.
    Ptr<AsyncOperation> Prepare(std::string_view) override { return Preparation; }
    std::vector<SceneObject*> Build(std::string_view name) override {
        std::vector<SceneObject*> objects;
        for (char letter : name) {
            // Made asleep, so that callbacks wait until the scene is complete: "b created" comes
            // before "a enabled".
            objects.push_back(&Lifecycle::MakeAsleep(std::string(1, letter)));
            objects.back()->AddComponent<Prop>();
        }
        return objects;
    }

    Ptr<AsyncOperation> Preparation;
};

class ScenesTest : public testing::Test {
protected:
    ScenesTest() { story.clear(); }
    Story TakeStory() { return std::exchange(story, {}); }

    // Declared before client, so that it exists earlier and outlives it.
    Theatre theatre;
    TestClient client;
};

TEST_F(ScenesTest, OneReplacesTheOther) {
    Scenes::Load("ab");
    EXPECT_EQ(Scenes::Active(), "");
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"a created", "b created", "a enabled", "b enabled"}));

    Scenes::OnActiveSceneChanged->Add([] { story.push_back("changed"); });
    // Spares a and with it k, which is put below it; of the old scene only b is destroyed. The
    // handler was added after the first load, so "changed" tells of the second one and comes last.
    SceneObject::Find("a")->KeepOverSceneChanges();
    SceneObject::Make("k", SceneObject::Find("a").Get())->AddComponent<Prop>();
    TakeStory();
    Scenes::Load("cd");
    client.Step();
    EXPECT_EQ(TakeStory(),
              (Story{"b disabled", "b destroyed", "c created", "d created", "c enabled", "d enabled", "changed"}));
    EXPECT_EQ(Scenes::Active(), "cd");
    EXPECT_TRUE(SceneObject::Find("k"));
}

TEST_F(ScenesTest, AnAddedOneJoinsTheCurrentOne) {
    Scenes::Load("ab");
    client.Step();
    TakeStory();
    Scenes::Add("cd");
    EXPECT_TRUE(Scenes::IsLoading());
    client.Step();
    EXPECT_FALSE(Scenes::IsLoading());
    EXPECT_EQ(TakeStory(), (Story{"c created", "d created", "c enabled", "d enabled"}));
    // Adding a scene does not change which one is active.
    EXPECT_EQ(Scenes::Active(), "ab");
}

TEST_F(ScenesTest, AnUnknownNameChangesNothing) {
    Scenes::Load("a");
    client.Step();
    Scenes::Load("nowhere");
    client.Step();
    EXPECT_TRUE(SceneObject::Find("a"));
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"There is no scene \"nowhere\"; the current one stays."});
}

class Delivery : public AsyncOperation {
public:
    bool IsDone() const override { return HasCome; }
    bool HasCome = false;
};

TEST_F(ScenesTest, TheOldOneStaysUntilTheNewOneIsReady) {
    auto delivery = Make<Delivery>();
    theatre.Preparation = delivery;
    Scenes::Load("a");
    client.Run(1);
    EXPECT_FALSE(SceneObject::Find("a"));
    // From here one step is enough, after a whole second of frames in which nothing was built.
    delivery->HasCome = true;
    client.Step();
    EXPECT_TRUE(SceneObject::Find("a"));
}

class Narrator : public Singleton<Narrator> {
    DESCRIBED(Narrator, Component)

    void OnRegistration() override { story.push_back("registered " + Name()); }
};
DESCRIBE(Narrator) {}

TEST_F(ScenesTest, ASecondSingletonDestroysItsOwnObject) {
    EXPECT_FALSE(Narrator::Instance());
    auto first = client.Add<Narrator>("first");
    // The second one is already gone when Add returns, and never gets as far as OnRegistration.
    EXPECT_FALSE(client.Add<Narrator>("second"));
    client.Step();
    EXPECT_EQ(Narrator::Instance(), first);
    EXPECT_FALSE(SceneObject::Find("second"));
    EXPECT_EQ(TakeStory(), Story{"registered first"});

    SceneObject::Destroy(&first->Object());
    // Empty at once, with no step after the destruction.
    EXPECT_FALSE(Narrator::Instance());
}

TEST_F(ScenesTest, TheEndWaitsForALastRequestButNotLong) {
    auto delivery = Make<Delivery>();
    for (bool comes : {true, false}) {
        // The engine has ended after the first round, so the second needs a new start.
        Engine::Start({.IsHeadless = true});
        client.Add<Prop>("a");
        Engine::OnBeforeQuit->Add([&] { Engine::WaitBeforeEnd(delivery); });
        Engine::Quit();
        // Two seconds are the longest wait.
        client.Run(1.9);
        EXPECT_FALSE(Engine::HasEnded());
        // The first round ends after 1.91 seconds because the delivery has come. The second ends
        // without it, as 1.9 + 0.2 passes the limit.
        delivery->HasCome = comes;
        client.Step(comes ? 0.01 : 0.2);
        EXPECT_TRUE(Engine::HasEnded());
        delivery->HasCome = false;
        EXPECT_EQ(TakeStory(), (Story{"a created", "a enabled", "a disabled", "a destroyed"}));
    }
}

}  // namespace
