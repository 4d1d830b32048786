/*
 * Checks how assets are loaded by name, shared and let go, using small files written through a
 * TestContent. An asset comes either at once from Load or through an operation from Begin, which
 * ends when the client steps or when Finish is called. Settings and Greeter have Asset fields, so
 * reading one file brings in others. Several tests rewrite a file after loading it: the old text
 * then shows that the loaded asset is still in use, the new text that it was dropped and read
 * again.
 */
#include "engine/content/AssetCache.h"

#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/TextAsset.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

class Settings final : public LoadedAsset {
    DESCRIBED(Settings, LoadedAsset)

public:
    std::string Url;
    Asset<TextAsset> Greeting;
};
DESCRIBE(Settings, Url, Greeting);

// _next lets one template need another, which the tests use to build chains and a circle.
class Greeter : public Component {
    DESCRIBED(Greeter, Component)

public:
    Asset<TextAsset> _greeting;
    Asset<ObjectTemplate> _next;
};
DESCRIBE(Greeter, _greeting, _next);

class AssetTest : public testing::Test {
protected:
    AssetTest() { content.Write("texts/Hello.txt", "Hello!"); }

    // Declared before the client, so it is destroyed after it.
    TestContent content;
    TestClient client;
};

TEST_F(AssetTest, EachFileIsLoadedOnceAndKeptWhileUsed) {
    auto hello = AssetCache::Load<TextAsset>("Hello");
    EXPECT_EQ(hello->Text, "Hello!");
    EXPECT_EQ(hello->Name(), "Hello");
    content.Write("texts/Hello.txt", "Changed");

    // hello still holds the asset, so it has to stay: the next Load gives the same one although
    // the file has changed.
    AssetCache::UnloadUnused();
    EXPECT_EQ(AssetCache::Load<TextAsset>("Hello"), hello);
    hello = nullptr;
    AssetCache::UnloadUnused();
    EXPECT_EQ(AssetCache::Load<TextAsset>("Hello")->Text, "Changed");
}

TEST_F(AssetTest, WhatOnlyTemplatesNeededGoesWithThem) {
    content.Write("templates/First.yaml", "First: {components: {Greeter: {_next: Second}}}");
    content.Write("templates/Second.yaml", "Second: {components: {Greeter: {_greeting: Hello}}}");
    // The result is not kept, so no handle in the test holds First. It needs Second through _next,
    // and Second needs Hello.
    AssetCache::Load<ObjectTemplate>("First");
    content.Write("texts/Hello.txt", "Changed");
    AssetCache::UnloadUnused();
    // The objects of a template go at the end of a frame, and what they needed after them.
    client.Run(1);
    EXPECT_EQ(AssetCache::Load<TextAsset>("Hello")->Text, "Changed");
}

TEST_F(AssetTest, WhatIsMissingReadsAsNoneWithoutAnError) {
    EXPECT_FALSE(AssetCache::Load<TextAsset>("Nowhere"));
    EXPECT_FALSE(AssetCache::Load<TextAsset>(""));
    // This path would lead to a file that exists, but a name may not climb out of the folder of
    // its class.
    EXPECT_FALSE(AssetCache::Load<TextAsset>("../texts/Hello"));
    // There is a text called Hello but no template: the class decides where a name is looked up.
    EXPECT_FALSE(AssetCache::Load<ObjectTemplate>("Hello"));
}

TEST_F(AssetTest, AnOperationEndsInALaterFrame) {
    for (int time = 0; time < 2; time++) {  // the second time it is loaded already
        auto load = AssetCache::Begin<TextAsset>("Hello");
        // This holds for an asset in the cache too, so a caller sees the same order of events both
        // times.
        EXPECT_FALSE(load->IsDone());
        EXPECT_FALSE(load->Get<TextAsset>());
        client.Step();
        EXPECT_TRUE(load->IsDone());
        EXPECT_EQ(load->Get<TextAsset>()->Text, "Hello!");
        // Asking for another class than the one that was loaded gives none.
        EXPECT_FALSE(load->Get<BytesAsset>());
    }
}

TEST_F(AssetTest, AnAssetBringsWhatItNeeds) {
    content.Write("records/Settings.yaml", "{Url: here, Greeting: Hello}");
    auto settings = AssetCache::Load<Settings>("Settings");
    EXPECT_EQ(settings->Url, "here");
    EXPECT_EQ(settings->Greeting->Text, "Hello!");

    content.Write("templates/Host.yaml", "Host: {components: {Greeter: {_greeting: Hello, _next: Guest}}}");
    content.Write("templates/Guest.yaml", "Guest: {components: {Greeter: {_greeting: Hello}}}");
    auto load = AssetCache::Begin<ObjectTemplate>("Host");
    client.Step();
    auto host = load->Get<ObjectTemplate>()->GetComponent<Greeter>();
    // Equal handles mean one shared asset, not two with the same text.
    EXPECT_EQ(host->_greeting, settings->Greeting);
    EXPECT_EQ(host->_next->GetComponent<Greeter>()->_greeting, settings->Greeting);
}

TEST_F(AssetTest, NeedsAreReadWhileNobodyAsks) {
    content.Write("records/Settings.yaml", "{Url: here, Greeting: Hello}");
    auto load = AssetCache::Begin<Settings>("Settings");
    client.Step();
    // Were Hello read only when Greeting is first followed, the new text would show below.
    content.Write("texts/Hello.txt", "Changed");
    EXPECT_EQ(load->Get<Settings>()->Greeting->Text, "Hello!");
}

TEST_F(AssetTest, TemplatesThatNeedEachOtherAreAnError) {
    content.Write("templates/Egg.yaml", "Egg: {components: {Greeter: {_next: Hen}}}");
    content.Write("templates/Hen.yaml", "Hen: {components: {Greeter: {_next: Egg}}}");
    auto egg = AssetCache::Load<ObjectTemplate>("Egg")->GetComponent<Greeter>();
    // Egg needs Hen, and Hen needs Egg again. The circle is cut at that second mention, so the
    // _next of Hen stays empty and the load can end.
    EXPECT_FALSE(egg->_next->GetComponent<Greeter>()->_next);
    EXPECT_EQ(client.TakeErrors().size(), 2u);
}

TEST_F(AssetTest, ScenesAreBuiltFromContent) {
    content.Write("scenes/Lobby.yaml", R"(
CanvasRoot: {children: {Desk: {components: {Greeter: {_greeting: Hello}}}}}
Camera_Main: {tag: camera}
)");
    Scenes::Load("Lobby");
    client.Step();
    client.Step();
    EXPECT_EQ(Scenes::Active(), "Lobby");
    // Desk is a child of CanvasRoot, so Find also looks below the roots.
    EXPECT_EQ(SceneObject::Find("Desk")->GetComponent<Greeter>()->_greeting->Text, "Hello!");
    EXPECT_EQ(SceneObject::FindByTag("camera")->Name(), "Camera_Main");
}

// Without a client there are real workers.
TEST(AssetWorkers, DecodeManyFilesAtOnce) {
    TestContent content;
    std::vector<Ptr<AssetLoad>> loads;
    for (int i = 0; i < 100; i++) {
        std::string name = std::to_string(i);
        // Number 7 gets a record whose Url and Greeting are both 7, and a text that holds 7, so a
        // mixed-up result would show.
        content.Write("records/" + name + ".yaml", "{Url: \"" + name + "\", Greeting: " + name + "}");
        content.Write("texts/" + name + ".txt", name);
        loads.push_back(AssetCache::Begin<Settings>(name));
    }
    // Nobody waits for half of them any more.
    for (size_t i = 0; i < loads.size(); i += 2)
        loads[i] = nullptr;
    // No client steps here, so Finish brings each load to its end. The odd ones must come out
    // whole although their neighbours were dropped, perhaps halfway.
    for (size_t i = 1; i < loads.size(); i += 2) {
        loads[i]->Finish();
        EXPECT_EQ(loads[i]->Get<Settings>()->Greeting->Text, std::to_string(i));
    }
    AssetCache::UnloadUnused();
}

}  // namespace
