/*
 * Checks the receipts of AssetManager with a stand-alone kind of asset whose loads end only when
 * the test says so. ParcelManager overrides the hooks that the cache calls to construct, start,
 * poll, finish and unload an asset, and notes starts, finishes and unloads in one string that the
 * tests compare. Loads start and finish while the client steps, so a full load takes Load, Step,
 * Deliver and Step in that order.
 */
#include "assets/AssetManager.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// A load that ends when the test says so.
struct Parcel : Record {
    std::string Name;
    bool HasArrived = false;
    // Marks a load that has ended without a result. It counts only together with HasArrived, which
    // is why DeliverEmpty sets both.
    bool IsEmpty = false;
};

class ParcelManager final : public AssetManager<Parcel, std::string> {
    DESCRIBED(ParcelManager, Component)

public:
    using AssetManager::UnloadAsset;

    Receipt Load(const std::string& name, LoadCallback callback = {}) {
        return LoadAsset(name, name, std::move(callback));
    }
    // Throws for a name that has not been constructed, so a parcel must have been asked for before
    // it is delivered.
    void Deliver(const std::string& name) { _parcels.at(name)->HasArrived = true; }
    void DeliverEmpty(const std::string& name) {
        _parcels.at(name)->IsEmpty = true;
        Deliver(name);
    }
    void DeliverAll() {
        for (auto& [name, parcel] : _parcels)
            parcel->HasArrived = true;
    }

    // "+a" for a started load, "a" for a finished one, "-a" for an unload.
    std::string* Story = nullptr;
    // While false, a step starts no waiting load.
    bool IsReady = true;

private:
    Ptr<Parcel> ConstructAsset(const std::string& name) override {
        auto parcel = Make<Parcel>();
        parcel->Name = name;
        // The map shares the parcel with the cache so that tests can reach it by name.
        // Constructing the same name again replaces the entry, and Deliver then reaches the newer
        // parcel.
        return _parcels[name] = parcel;
    }
    void StartLoadingAsset(Parcel& parcel) override { *Story += "+" + parcel.Name + " "; }
    bool IsLoadingFinished(const Parcel& parcel) const override { return parcel.HasArrived; }
    bool CameToNothing(const Parcel& parcel) const override { return parcel.IsEmpty; }
    void PostLoadAsset(Parcel& parcel) override { *Story += parcel.Name + " "; }
    void UnloadAsset(Parcel& parcel) override {
        *Story += "-" + parcel.Name + " ";
        // Clears both marks, so a parcel that is started again waits for a new Deliver instead of
        // counting as arrived.
        parcel.HasArrived = parcel.IsEmpty = false;
    }
    bool IsReadyToStartLoading() const override { return IsReady; }

    std::map<std::string, Ptr<Parcel>> _parcels;
};
DESCRIBE(ParcelManager) {}

class AssetManagerTest : public testing::Test {
protected:
    using Receipt = ParcelManager::Receipt;

    AssetManagerTest() {
        parcels->Story = &story;
        // Without this the manager would go with its scene, and the tests of scene changes could
        // not see what the cache itself drops.
        parcels->Object().KeepOverSceneChanges();
        content.Write("scenes/Other.yaml", "Nothing: {}");
    }

    // What happened since the last call.
    std::string TakeStory() { return std::exchange(story, {}); }

    // The first step starts the load and the second notices that it has arrived. This leaves "+a a
    // " in the story for a fresh "a".
    Receipt LoadToTheEnd(const std::string& name) {
        Receipt receipt = parcels->Load(name);
        client.Step();
        parcels->Deliver(name);
        client.Step();
        return receipt;
    }
    // Pushes out what was released before.
    void ReleaseFiveOthers() {
        // The cache keeps the last five assets given back, so five more push out whatever was
        // given back earlier.
        for (const char* name : {"v", "w", "x", "y", "z"}) {
            Receipt receipt = LoadToTheEnd(name);
            parcels->UnloadAsset(receipt);
        }
        // The last release takes effect only in a step.
        client.Step();
    }
    void ChangeScene() {
        Scenes::Load("Other");
        client.RunUntil([] { return Scenes::Active() == "Other"; });
    }

    // Declared before the client and so destroyed after it: whatever the manager writes while the
    // client goes still finds a living string.
    std::string story;
    TestContent content;
    TestClient client;
    Ref<ParcelManager> parcels = client.Add<ParcelManager>();
};

TEST_F(AssetManagerTest, AllReceiptsShareOneLoad) {
    int calls = 0;
    auto count = [&](const Receipt&, const Ptr<Parcel>& parcel) { calls += parcel->Name == "a"; };
    Receipt first = parcels->Load("a", count), second = parcels->Load("a", count);
    EXPECT_EQ(first, second);
    EXPECT_FALSE(parcels->IsFinishedLoading(first));
    EXPECT_FALSE(parcels->FindLoadedAsset(first));
    // Starts the load but cannot finish it, so no callback may have run yet.
    client.Step();
    EXPECT_EQ(calls, 0);
    parcels->Deliver("a");
    client.Step();
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(parcels->FindLoadedAsset(second)->Name, "a");
    // The asset is already there, so the callback runs inside Load, without a step. The three
    // loads share one start and one finish.
    parcels->Load("a", count);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(TakeStory(), "+a a ");
}

TEST_F(AssetManagerTest, AnAssetStaysForAWhileAfterItsLastReceiptIsGivenBack) {
    Receipt first = LoadToTheEnd("a");
    const Receipt second = parcels->Load("a");
    TakeStory();

    // The receipts of both loads are equal, so a copy of the first can later give back the second.
    Receipt copy = first;
    parcels->UnloadAsset(first);
    EXPECT_EQ(first.Handle.Hash, AssetHandle::InvalidAssetHash_);
    // The receipt was reset by the first call, so this one must count for nothing. If it counted,
    // no holder would be left and the five others would push "a" out.
    parcels->UnloadAsset(first);
    ReleaseFiveOthers();
    EXPECT_EQ(TakeStory(), "+v v +w w +x x +y y +z z ");

    // Gives back the last hold on "a". The released ones are now v, w, x, y, z and a, one too
    // many, so the oldest, v, goes.
    parcels->UnloadAsset(copy);
    client.Step();
    EXPECT_EQ(TakeStory(), "-v ");
    ReleaseFiveOthers();
    EXPECT_TRUE(TakeStory().starts_with("+v "));
    EXPECT_FALSE(parcels->FindLoadedAsset(second));
}

TEST_F(AssetManagerTest, WhatIsAskedForAgainInTimeIsNotLoadedAnew) {
    Receipt receipt = LoadToTheEnd("a");
    parcels->UnloadAsset(receipt);
    client.Step();
    // Takes "a" back from the released ones while it is still loaded. It is finished at once, and
    // the five others can no longer push it out.
    receipt = parcels->Load("a");
    EXPECT_TRUE(parcels->IsFinishedLoading(receipt));
    ReleaseFiveOthers();
    EXPECT_TRUE(parcels->FindLoadedAsset(receipt));
    EXPECT_EQ(TakeStory(), "+a a +v v +w w +x x +y y +z z ");
}

TEST_F(AssetManagerTest, WhatCameToNothingIsLoadedAnewForAllReceipts) {
    Receipt first = parcels->Load("a");
    client.Step();
    parcels->DeliverEmpty("a");
    client.Step();
    EXPECT_TRUE(parcels->IsFinishedLoading(first));
    // UnloadAsset resets the receipt it is given, so a copy is handed over and first stays as it
    // was.
    Receipt kept = first;
    parcels->UnloadAsset(kept);
    client.Step();

    Receipt second = LoadToTheEnd("a");
    // The empty parcel is unloaded before it is started again, and the second start waits for its
    // own Deliver.
    EXPECT_EQ(TakeStory(), "+a a -a +a a ");
    EXPECT_TRUE(parcels->FindLoadedAsset(second));
    // This time there is a result, so asking once more starts nothing.
    parcels->Load("a");
    client.Step();
    EXPECT_EQ(TakeStory(), "");
}

TEST_F(AssetManagerTest, LoadsEightAtATimeInOrderAndForgetsWhatWasNeverStarted) {
    std::vector<Receipt> receipts;
    for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k"})
        receipts.push_back(parcels->Load(name));
    parcels->IsReady = false;
    client.Step();
    EXPECT_EQ(TakeStory(), "");
    parcels->IsReady = true;
    client.Step();
    EXPECT_EQ(TakeStory(), "+a +b +c +d +e +f +g +h ");

    // Index 9 is "j", which is still waiting, so it vanishes without a start or an unload. When a
    // and d end, two of the eight places are free and go to i and k.
    parcels->UnloadAsset(receipts[9]);
    parcels->Deliver("a");
    parcels->Deliver("d");
    client.Step();
    // Loads that have ended are finished from the last to the first.
    EXPECT_EQ(TakeStory(), "d a +i +k ");
}

TEST_F(AssetManagerTest, ASceneChangeDropsEverythingAndItsReceipts) {
    Receipt loaded = LoadToTheEnd("a");
    int calls = 0;
    parcels->Load("b", [&](const Receipt&, const Ptr<Parcel>&) { calls++; });
    Receipt revived = parcels->Load("c");
    client.Step();
    TakeStory();

    ChangeScene();
    // Only the loaded "a" can be unloaded now; b and c are still loading and stay until they end.
    EXPECT_EQ(TakeStory(), "-a ");
    EXPECT_FALSE(parcels->FindLoadedAsset(loaded));
    parcels->UnloadAsset(loaded);
    EXPECT_TRUE(client.HasLogged("UnloadAsset called with an outdated receipt"));

    // Its load goes on for the one who asks now.
    Receipt now = parcels->Load("c");
    // The receipt is new although the load is the old one: the story shows no second "+c".
    EXPECT_NE(now, revived);
    parcels->DeliverAll();
    client.Step();
    // The callback of "b" still runs after the scene change, but nobody holds a current receipt
    // for it, so it is unloaded right after it has finished.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(TakeStory(), "c b -b ");
    EXPECT_TRUE(parcels->FindLoadedAsset(now));
}

TEST_F(AssetManagerTest, WhatACallbackAsksForDuringASceneChangeCanBeGivenBack) {
    Receipt next;
    parcels->Load("a", [&](const Receipt&, const Ptr<Parcel>&) { next = parcels->Load("b"); });
    client.Step();
    parcels->Deliver("a");
    // The cache hears of the new scene before it sees that the load has ended.
    Scenes::OnActiveSceneChanged->operator()();
    // The receipt was made while the cache was dealing with the scene change. It must belong to
    // the time after it, or it would be refused as outdated.
    parcels->UnloadAsset(next);
    EXPECT_EQ(next.Handle.Hash, AssetHandle::InvalidAssetHash_);
}

TEST_F(AssetManagerTest, NothingStaysOpenWhenTheCacheGoes) {
    LoadToTheEnd("a");
    parcels->Load("b");
    // Starts "b" without delivering it, so the cache goes with one finished and one unfinished
    // load, and both must be unloaded.
    client.Step();
    TakeStory();
    SceneObject::DestroyNow(&parcels->Object());
    EXPECT_EQ(TakeStory(), "-a -b ");
}

TEST_F(AssetManagerTest, WithoutAnIdentifierThereIsNothingToLoad) {
    // FAIL makes the test fail if the callback is ever called.
    Receipt receipt = parcels->Load("", [](const Receipt&, const Ptr<Parcel>&) { FAIL(); });
    client.Step();
    // Counts as finished without an asset, so whoever waits for the receipt is not held up.
    EXPECT_TRUE(parcels->IsFinishedLoading(receipt));
    EXPECT_FALSE(parcels->FindLoadedAsset(receipt));
    parcels->UnloadAsset(receipt);
    client.Step();
    EXPECT_EQ(TakeStory(), "");
}

}  // namespace
