/*
 * Loads bundles, scenes and loose files from a fake server and checks what is requested, cached,
 * reported and closed again. The fixture packs small bundles into a folder and serves its files,
 * and the tests begin loads and move the client's clock until they end. StartCatalog has to come
 * before loads that should succeed, since without the list of bundles they end empty. Several
 * answers for one path are used up in order, one per request, which is how failures and later
 * successes are scripted. A load holds its bundle until it is given to Unload, so tests about
 * closing have to pair the two.
 */
#include "assets/AssetBundleManager.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/CoroutineHandler.h"
#include "engine/Lifecycle.h"
#include "engine/Scenes.h"
#include "engine/content/BundleCache.h"
#include "engine/content/BundleFile.h"
#include "engine/content/TextAsset.h"
#include "engine/content/Workers.h"
#include "engine/device/Device.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/FakeHttp.h"

namespace {

using Load = Ptr<AssetBundleLoadAssetOperation>;

// Any scene "Stage..." is one object of that name.
class Stages : public SceneSource {
public:
    bool Has(std::string_view name) override { return name.starts_with("Stage"); }
    Ptr<AsyncOperation> Prepare(std::string_view) override { return nullptr; }
    std::vector<SceneObject*> Build(std::string_view name) override {
        return {&Lifecycle::MakeAsleep(std::string(name))};
    }
};

// On a phone, with a server that has the bundles "a" to "g", each with one text.
class AssetBundleManagerTest : public testing::Test {
protected:
    // The platform comes first, as the paths in these tests are those of a phone and start with
    // /android/.
    AssetBundleManagerTest() {
        Device::SetPlatform(PlatformKind::Mobile);
        for (std::string name : {"a", "b", "c", "d", "e", "f", "g"})
            content.Write("Pack/" + name + "/Words.json", name);
        content.Pack();
        // Cuts the folder off each name, so the file android/pack/a.bundle in it answers a GET of
        // /android/pack/a.bundle.
        for (const std::string& file : Files::List(content.ServedFolder()))
            http.Answer("GET", file.substr(content.ServedFolder().size()), {.File = file});
        AssetBundleManager::SetSourceAssetBundleURL("http://content/");
    }

    // Folders and files are written with capitals but asked for in small letters:
    // Pack/a/Words.json is words.json in pack/a.bundle.
    static std::string Bundle(const std::string& name) { return "pack/" + name + ".bundle"; }
    static std::string PathOf(const std::string& name) { return "/android/" + Bundle(name); }
    std::string BytesOf(const std::string& name) const {
        return Files::Read(content.ServedFolder() + PathOf(name)).value();
    }
    static Load Begin(const std::string& name) {
        return AssetBundleManager::LoadAssetAsync(Bundle(name), "words.json", TextAsset::StaticClass());
    }
    // Gives the text of the asset, or "none" if the load ended without one. It allows 10,000
    // rounds of 0.1 seconds, so 1000 seconds of game time but at least 10 real ones, before a
    // hanging load fails. The load keeps its bundle afterwards, and who wants it closed has to
    // call Unload.
    std::string Finish(const Load& load) {
        // The pauses between tries pass quickly, but threads need real time.
        for (int i = 0; i < 10'000 && !load->IsDone(); i++) {
            client.Run(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(load->IsDone());
        auto asset = load->GetAsset<TextAsset>();
        return asset ? asset->Text : "none";
    }

    // Members are destroyed in reverse, so the packed files outlast the client that reads them.
    TestBundles content;
    TestClient client;
    FakeHttp http;
};

// Both loads share one download and count as two users: the first Unload leaves one, the second
// none, and the bundle closes. IsAssetBundleDownloaded tells whether it is open now, not whether
// the cache has it.
TEST_F(AssetBundleManagerTest, ABundleIsFetchedOnceAndClosedWithItsLastUser) {
    content.StartCatalog(client);
    Load first = Begin("a"), second = Begin("a");
    EXPECT_EQ(Finish(first) + Finish(second), "aa");
    EXPECT_EQ(http.RequestsTo(PathOf("a")).size(), 1u);
    AssetBundleLoadAssetOperation::Unload(first);
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("a")));
    AssetBundleLoadAssetOperation::Unload(second);
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("a")));

    // One release too many is logged and does no more.
    AssetBundleManager::UnloadAssetBundle(Bundle("a"));
    EXPECT_TRUE(client.HasLogged("pack/a.bundle bundle ref count decrement failed. RefCount was already zero."));
}

TEST_F(AssetBundleManagerTest, ASceneWaitsForItsBundle) {
    content.StartCatalog(client);
    auto known = AssetBundleManager::LoadLevelAsync(Bundle("a"), "RebootScene", true);
    auto unknown = AssetBundleManager::LoadLevelAsync("pack/x.bundle", "RebootScene", false);
    EXPECT_FALSE(known->IsDone());
    EXPECT_TRUE(client.RunUntil([&] { return known->IsDone(); }));
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("a")));
    // A bundle that is not in the list must not keep its scene waiting for ever. The load ends,
    // and an error tells of it.
    EXPECT_TRUE(client.RunUntil([&] { return unknown->IsDone(); }));
    EXPECT_GE(client.TakeErrors().size(), 1u);
}

TEST_F(AssetBundleManagerTest, ScenesThatAreLoadedTogetherAllCome) {
    // Has to exist before the loads begin, as it builds the scenes whose names start with "Stage".
    Stages stages;
    content.StartCatalog(client);
    auto first = AssetBundleManager::LoadLevelAsync(Bundle("a"), "StageLeft", true);
    auto second = AssetBundleManager::LoadLevelAsync(Bundle("a"), "StageRight", true);
    EXPECT_TRUE(client.RunUntil([&] { return first->IsDone() && second->IsDone(); }));
    EXPECT_TRUE(SceneObject::Find("StageLeft"));
    EXPECT_TRUE(SceneObject::Find("StageRight"));
    // A scene from elsewhere that comes later must not undo a load that is already done.
    Scenes::Add("StageDoor");
    EXPECT_TRUE(first->IsDone());
    client.Step();
}

TEST_F(AssetBundleManagerTest, ABundleThatNobodyWantsAnyMoreIsNotOpened) {
    content.StartCatalog(client);
    Load load = Begin("a");
    client.Step();
    // The step before has set the load going, so it is given up while its bundle is on the way.
    AssetBundleLoadAssetOperation::Unload(load);
    client.Run(1);
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("a")));
    EXPECT_EQ(Finish(Begin("a")), "a");
    // What was downloaded for the abandoned load is kept, so the second one needs no further
    // request.
    EXPECT_EQ(http.RequestsTo(PathOf("a")).size(), 1u);
}

TEST_F(AssetBundleManagerTest, AFailureIsMadeUpForUnlessItStays) {
    // With real threads at work, moving the clock alone is not enough, and Finish has to sleep
    // between its steps.
    Workers::UseThreads();
    std::string damaged = BytesOf("a");
    // Changes the last byte and keeps the length, so the damage shows only in the content.
    damaged.back()++;
    // Four different failures in a row, a server error, a damaged bundle, something that is no
    // bundle and a lost connection, and only the fifth answer is good. As the load succeeds in the
    // end, no error is left to pop.
    http.Answer("GET", PathOf("a"),
                {{.Status = 500}, {.Body = damaged}, {.Body = "no bundle"}, {.Status = 0}, {.Body = BytesOf("a")}});
    http.Answer("GET", PathOf("b"), {.Body = damaged});
    content.StartCatalog(client);
    EXPECT_EQ(Finish(Begin("a")), "a");
    EXPECT_EQ(AssetBundleManager::PopError(), "");

    EXPECT_EQ(Finish(Begin("b")), "none");
    EXPECT_EQ(AssetBundleManager::PopError(), "pack/b.bundle arrived damaged.");
    // An error is handed out once and is then gone.
    EXPECT_EQ(AssetBundleManager::PopError(), "");
    // Nothing damaged may stay in the cache, or the load below would find it there and not ask the
    // server again.
    EXPECT_TRUE(BundleCache::Versions("b").empty());
    client.TakeErrors();
    http.Answer("GET", PathOf("b"), {.Body = BytesOf("b")});
    EXPECT_EQ(Finish(Begin("b")), "b");
}

TEST_F(AssetBundleManagerTest, ANewStartDoesNotWaitForTheDownloadsOfTheLast) {
    http.Answer("GET", "/android/android", {{.Status = 0}, {.File = content.ServedFolder() + "/android/android"}});
    AssetBundleManager::Initialize("android", content.Versions());
    client.Run(0.1);
    content.StartCatalog(client);
    client.Run(5);
    // One request of the first start, which failed, and one of the second. A third would mean that
    // the first still goes on trying.
    EXPECT_EQ(http.RequestsTo("/android/android").size(), 2u);
}

TEST_F(AssetBundleManagerTest, BundlesNewerThanTheListOfVersionsAreWhole) {
    content.StartCatalog(client);
    auto old = content.Versions();
    // Hash and checksum now disagree with the bundle on the server, as if it had been replaced
    // since the list was made. It has to load all the same and not count as damaged.
    old->Find(Bundle("a"))->BundleHash = std::string(32, '1');
    old->Find(Bundle("a"))->CRC = 1;
    auto load = AssetBundleManager::Initialize("android", old);
    EXPECT_TRUE(client.RunUntil([&] { return load->IsDone(); }));
    client.Step();
    EXPECT_EQ(Finish(Begin("a")), "a");
}

TEST_F(AssetBundleManagerTest, ADownloadThatWentBadOnTheDiskIsFetchedAnew) {
    content.StartCatalog(client);
    Load load = Begin("a");
    EXPECT_EQ(Finish(load), "a");
    AssetBundleLoadAssetOperation::Unload(load);
    // Clears what is still in memory, so that the next load really has to read the file on the
    // disk.
    AssetCache::UnloadUnused();

    std::string file = *BundleCache::Find(Bundle("a"), BundleCache::Versions("a").at(0));
    std::string damaged = *Files::Read(file);
    damaged.back()++;
    Files::Write(file, damaged);
    EXPECT_EQ(Finish(Begin("a")), "a");
    // The first download and the one that replaces the damaged file. The damage is logged once,
    // and the file has its right bytes again under the same name.
    EXPECT_EQ(http.RequestsTo(PathOf("a")).size(), 2u);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_EQ(Files::Read(file), BytesOf("a"));
}

TEST_F(AssetBundleManagerTest, AssetsWaitForTheBundlesTheyDependOnAndFailWithThem) {
    http.Answer("GET", PathOf("b"), {.Status = 500, .Delay = 1});
    content.StartCatalog(client);
    auto manifest = Make<ContentManifest>();
    // Set by hand after the start, because the packed bundles do not depend on each other.
    manifest->Bundles[Bundle("a")].Dependencies = {Bundle("b")};
    AssetBundleManager::SetAssetBundleManifestObject(manifest);

    Load failed = Begin("a");
    client.Run(0.5);
    // The answer for "b" takes a second, so after half of it "a" still has to wait, whether or not
    // its own bytes have come.
    EXPECT_FALSE(failed->IsDone());
    EXPECT_EQ(Finish(failed), "none");
    client.TakeErrors();
    http.Answer("GET", PathOf("b"), {.Body = BytesOf("b"), .Delay = 1});
    Load load = Begin("a");
    EXPECT_EQ(Finish(load), "a");

    // A failed load is given back like any other. It must not take "b" away from the second load,
    // which closes it with its own Unload.
    AssetBundleLoadAssetOperation::Unload(failed);
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("b")));
    AssetBundleLoadAssetOperation::Unload(load);
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("b")));
}

TEST_F(AssetBundleManagerTest, TheBestActiveVariantIsTaken) {
    content.StartCatalog(client);
    auto manifest = Make<ContentManifest>();
    for (const char* bundle : {"art.sd", "art.hd", "art.4k"})
        manifest->Bundles[bundle].IsVariant = true;
    AssetBundleManager::SetAssetBundleManifestObject(manifest);
    // The order is the preference: "hd" wins although "art.sd" comes first in the manifest, and
    // "art.4k" is out because it is not active.
    AssetBundleManager::SetActiveVariants({"hd", "sd"});
    // The name is settled as the load begins, so none of these bundles has to be served.
    EXPECT_EQ(AssetBundleManager::LoadAssetAsync("art", "x", TextAsset::StaticClass())->AssetBundleName(), "art.hd");
    // Without an active one it is the first, whichever was asked for.
    AssetBundleManager::SetActiveVariants({});
    AssetBundleManager::SetLogMode(AssetBundleManager::LogMode::All);
    EXPECT_EQ(AssetBundleManager::LoadAssetAsync("art.4k", "x", TextAsset::StaticClass())->AssetBundleName(), "art.sd");
    EXPECT_TRUE(client.HasLogged(
        "[AssetBundleManager] Ambigious asset bundle variant chosen because there was no matching active variant: "
        "art.sd"));
}

TEST_F(AssetBundleManagerTest, TimeoutsStartAgain) {
    http.Answer("GET", PathOf("a"), {{.Delay = 1000}, {.Body = BytesOf("a")}});
    content.StartCatalog(client);
    Load load = Begin("a");
    // Sends the request first, so that the long step after it counts against its timeout.
    client.Step();
    client.Step(AssetBundleManager::UsualTimeoutInSeconds + 1);
    EXPECT_EQ(Finish(load), "a");
    // Unlike the failures that are made up for above, a timeout is reported even though the next
    // try succeeds.
    EXPECT_EQ(AssetBundleManager::PopError(), "Timeout");
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST_F(AssetBundleManagerTest, ANegativeTimeoutIsTheUsualOne) {
    http.Answer("GET", "/shop/offer", {{.Delay = 1000}, {.Body = BytesOf("b")}});
    content.StartCatalog(client);
    Load load = AssetBundleManager::LoadAssetFromBundleUnmanaged("http://content/shop/", "offer", nullptr, "words",
                                                                 TextAsset::StaticClass(), -1);
    client.Step();
    client.Step(AssetBundleManager::UsualTimeoutInSeconds + 1);
    // The first answer has no content, so the text can only come from a second request, sent after
    // the first was given up.
    EXPECT_EQ(Finish(load), "b");
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST_F(AssetBundleManagerTest, SmallBundlesHaveTimeOnASlowLine) {
    // By its size alone, it would have one second.
    content.Write("Pack/h/Words.json", std::string(80'000, 'x'));
    content.Pack();
    // Packing again makes a new list as well, so all files are answered anew. Only "h" takes 50
    // seconds.
    for (const std::string& file : Files::List(content.ServedFolder())) {
        const std::string path = file.substr(content.ServedFolder().size());
        http.Answer("GET", path, {.File = file, .Delay = path == PathOf("h") ? 50.0 : 0});
    }
    content.StartCatalog(client);
    auto pass = CoroutineHandler::Start(
        AssetBundleManager::ForceDownloadBundles({content.Versions()->Find(Bundle("h"))}, 1, nullptr));
    client.Run(60);
    EXPECT_FALSE(pass.IsRunning());
    // Had the slow answer run into a timeout, there would be a second request within these 60
    // seconds.
    EXPECT_EQ(http.RequestsTo(PathOf("h")).size(), 1u);
}

TEST_F(AssetBundleManagerTest, FiveDownloadsAtATime) {
    content.StartCatalog(client);
    for (std::string name : {"a", "b", "c", "d", "e", "f"})
        http.Answer("GET", PathOf(name), {.Body = BytesOf(name), .Delay = name == "c" ? 0.2 : 0.5});
    // The start has made requests of its own, so only those after this point are counted.
    size_t before = http.Requests.size();
    std::vector<Load> loads;
    for (std::string name : {"a", "b", "c", "d", "e", "f"})
        loads.push_back(Begin(name));
    client.Run(0.1);
    EXPECT_EQ(http.Requests.size() - before, 5u);
    // After 0.3 seconds in all, "c" is done at 0.2 and has made room for "f", while the other four
    // still run until 0.5.
    client.Run(0.2);
    EXPECT_EQ(http.Requests.size() - before, 6u);
    EXPECT_EQ(Finish(loads.back()), "f");
}

TEST_F(AssetBundleManagerTest, LoadsWithoutAListOfBundlesEnd) {
    Load load = Begin("a");
    EXPECT_EQ(Finish(load), "none");
    // It has no bundle to give back.
    AssetBundleLoadAssetOperation::Unload(load);
    EXPECT_TRUE(load);
    // Giving back a load that never got a bundle must not lower a count that was never raised.
    EXPECT_FALSE(client.HasLogged("RefCount was already zero"));
    client.TakeErrors();
}

TEST_F(AssetBundleManagerTest, ABundleFromElsewhereMayFailAndIsTriedAgain) {
    content.StartCatalog(client);
    http.Answer("GET", "/shop/offer", {{.Status = 0}, {.Body = BytesOf("b")}});
    auto begin = [] {
        return AssetBundleManager::LoadAssetFromBundleUnmanaged("http://content/shop/", "offer", nullptr, "words",
                                                                TextAsset::StaticClass());
    };
    // Such a load does not try again by itself: it ends with the lost connection although a good
    // answer is next in line. A new load then gets that one, so the failure is not remembered.
    EXPECT_EQ(Finish(begin()), "none");
    EXPECT_EQ(AssetBundleManager::PopError(), "");
    client.TakeErrors();
    EXPECT_EQ(Finish(begin()), "b");
}

TEST_F(AssetBundleManagerTest, BundlesOfAPlatformsOwnStoreFailAtOnce) {
    content.StartCatalog(client);
    // Only "a" is sent to the other store. The override leaves "b" alone, which shows that one
    // failing bundle does not harm the rest.
    AssetBundleManager::AddBaseDownloadingURLOverride(
        [](const std::string& bundle) { return bundle == Bundle("a") ? "ODR://store/" : ""; });
    EXPECT_EQ(Finish(Begin("a")), "none");
    EXPECT_NE(AssetBundleManager::PopError().find(Bundle("a")), std::string::npos);
    EXPECT_EQ(Finish(Begin("b")), "b");
    client.TakeErrors();
}

TEST_F(AssetBundleManagerTest, NamesFromOutsideLeadNowhere) {
    Device::SetPlatform(PlatformKind::Desktop);
    content.Pack();
    content.StartCatalog(client);
    Load bundle =
        AssetBundleManager::LoadAssetAsync("../served/android/" + Bundle("a"), "words.json", TextAsset::StaticClass());
    EXPECT_EQ(Finish(bundle), "none");
    // The last path climbs out only after entering a folder: films/../../outside.mp4 comes to
    // ../outside.mp4, so a look at the start of a name is not enough. Refused paths are done at
    // once and have no local file.
    for (std::string path : {"../outside.mp4", "/tmp/outside.mp4", "films/../../outside.mp4"}) {
        EXPECT_TRUE(AssetBundleManager::LoadUnbundledAsset(path)->IsDone());
        EXPECT_EQ(AssetBundleManager::GetLocalDataFilePath(path), "");
    }
    // On this platform not even the start asks the server for anything, so any request would come
    // from one of the names above.
    EXPECT_TRUE(http.Requests.empty());
    client.TakeErrors();
}

TEST_F(AssetBundleManagerTest, LooseFilesAreDownloadedUnlessTheyAreThere) {
    content.StartCatalog(client);
    http.Answer("GET", "/android/films/intro.mp4", {{.Delay = 1000}, {.Status = 503}, {.Body = "film"}});
    Load load = AssetBundleManager::LoadUnbundledAsset("films/intro.mp4");
    // While a file is on its way, asking for it again gives the same load and not a second
    // download.
    EXPECT_EQ(AssetBundleManager::LoadUnbundledAsset("films/intro.mp4"), load);
    client.Step();
    client.Step(AssetBundleManager::UsualTimeoutInSeconds + 1);
    Finish(load);
    // The first try times out and the second gets a 503, but only one error is logged for the two.
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_EQ(Files::Read(AssetBundleManager::GetLocalDataFilePath("films/intro.mp4")), "film");
    EXPECT_TRUE(AssetBundleManager::LoadUnbundledAsset("films/intro.mp4")->IsDone());

    Load missing = AssetBundleManager::LoadUnbundledAsset("films/end.mp4");
    Finish(missing);
    // A failed download must leave no file, or the next load would take it for the film.
    EXPECT_FALSE(Files::Exists(AssetBundleManager::GetLocalDataFilePath("films/end.mp4")));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST_F(AssetBundleManagerTest, DownloadsAheadOfUseCountDown) {
    http.Answer("GET", PathOf("b"), {.Status = 404});
    content.StartCatalog(client);
    // Fetching the list of bundles at the start does not count as downloading.
    EXPECT_FALSE(AssetBundleManager::HasDownloadingStarted());
    BundleVersionInfo::Entries wanted;
    for (std::string name : {"a", "b", "c", "d"})
        wanted.push_back(content.Versions()->Find(Bundle(name)));

    std::vector<std::string> finished;
    auto pass = CoroutineHandler::Start(AssetBundleManager::ForceDownloadBundles(
        wanted, 2, [&](const std::string& bundle) { finished.push_back(bundle); }));
    // All four count from the moment the pass starts, also those that still wait for their turn.
    EXPECT_EQ(AssetBundleManager::NumDownloading(), 4);
    client.Step();
    // Two at a time are allowed, and "a" and "b" have taken both places.
    EXPECT_TRUE(http.RequestsTo(PathOf("c")).empty());
    client.Run(30);
    EXPECT_FALSE(pass.IsRunning());

    EXPECT_EQ(AssetBundleManager::NumDownloading(), 0);
    // The callback hears only of bundles that arrived. The missing "b" is left out, yet it still
    // leaves the count, or that would never come down to 0.
    EXPECT_EQ(finished, (std::vector<std::string>{Bundle("a"), Bundle("c"), Bundle("d")}));
    // Downloading ahead fills the cache but opens nothing, so there is no user to release
    // afterwards.
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded(Bundle("a")));
    EXPECT_EQ(BundleCache::Versions("a").size(), 1u);
    client.TakeErrors();
}

}  // namespace
