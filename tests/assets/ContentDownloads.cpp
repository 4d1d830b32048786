/*
 * Runs the content catalog against a fake server and checks which bundles and films it asks for,
 * in what order, and what the player is told when something fails. The fixture packs a small set
 * of content, registers each packed file as a server answer and drives the catalog's coroutines
 * frame by frame. A test first calls Start, which fetches the lists, and then BeginPreload,
 * because sizes and download counts rest on those lists. Failures are made by replacing an answer,
 * and Serve puts the good answers back. The last test swaps in a store that delivers what ships
 * with the client.
 */
#include <algorithm>
#include <filesystem>
#include <map>

#include <gtest/gtest.h>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "assets/DownloadFrontEnd.h"
#include "assets/ExpansionFiles.h"
#include "base/Files.h"
#include "engine/GameTime.h"
#include "engine/content/BundleCache.h"
#include "engine/content/TextAsset.h"
#include "engine/device/Device.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/FakeHttp.h"

namespace {

using Stats = AssetCatalog::BundleDownloadStats;

// A phone whose player speaks German. What players meet first is "first", and a voice.
class ContentDownloadsTest : public testing::Test {
protected:
    ContentDownloadsTest() {
        Device::SetPlatform(PlatformKind::Mobile);

        // The table decides what belongs to the minimum. Its voice entry names the English file,
        // yet the German bundle is what the first test expects, so the entry stands for the voice
        // in the player's language. Nothing is packed for pack/gone.json, and the downloads have
        // to put up with that.
        content.Write("texts/PreloadTable.json", R"({"_entries": [{"assetName": "pack/first/words.json"},
            {"assetName": "pack/voice/en_us/hello [en_us].json"}, {"assetName": "pack/videos/first.mp4"},
            {"assetName": "pack/gone.json"}]})");
        // A folder becomes a bundle named in lower case: Pack/First/Words.json ends up in
        // pack/first.bundle, which the server offers below /android.
        for (std::string name : {"First", "Later", "Voice/de_DE", "Voice/fr_FR"})
            content.Write("Pack/" + name + "/Words.json", name);
        content.Write("Pack/Voice/de_DE/Hello [de_DE].json", "Hallo");
        // These bring the number of wanted bundles above 20, so that the save at every tenth
        // bundle is seen twice.
        for (int i = 0; i < 21; i++)
            content.Write("Pack/Many" + std::to_string(i) + "/Words.json", "many");
        for (std::string name : {"First", "A", "B", "C", "D", "E", "F"})
            content.Write("Pack/Videos/" + name + ".mp4", "film " + name);
        Serve();
        client.Add<AssetCatalog>();
    }

    // Packing comes first because the answers are made from the files it leaves in the served
    // folder. Cutting that folder off the front of a file's path leaves the request path, such as
    // /android/pack/first.bundle. Tests call this again to replace the failures they have set up;
    // the content is unchanged, so bundles already fetched stay valid.
    void Serve() {
        content.Pack();
        for (const std::string& file : Files::List(content.ServedFolder()))
            http.Answer("GET", file.substr(content.ServedFolder().size()), {.File = file});
    }
    // Steps the client until the routine ends. The limit of 10,000 frames turns a routine that
    // hangs into a failed expectation instead of a test that never returns.
    void Finish(Routine routine) {
        auto running = AssetCatalog::Instance()->StartRoutine(std::move(routine));
        for (int frames = 0; frames < 10'000 && running.IsRunning(); frames++)
            client.Step();
        EXPECT_FALSE(running.IsRunning());
    }
    void DownloadAll() { Finish(AssetCatalog::Instance()->BeginPreload(true)); }
    void Start() { Finish(AssetCatalog::Instance()->Initialize("http://content")); }

    TestBundles content;
    TestClient client;
    FakeHttp http;

    // Static because the front end below is created without a pointer to the fixture and can reach
    // its results only through the class.
    static ClassWide<bool> hasOnlyMinimum;
    static ClassWide<std::string> message;

private:
    struct German : DownloadFrontEnd {
        std::optional<LocalizedLanguage> GetCurrentLanguage() override { return LocalizedLanguage::de_DE; }
        void SetMinimumAssetsInstalled(bool areInstalled) override { *hasOnlyMinimum = areInstalled; }
        void ShowMessage(const std::string& title, const std::string& text) override { *message = title + " " + text; }
    };
    DownloadFrontEnd::Replaced<German> _frontEnd;
};
ClassWide<bool> ContentDownloadsTest::hasOnlyMinimum;
ClassWide<std::string> ContentDownloadsTest::message;

TEST_F(ContentDownloadsTest, WhatPlayersMeetFirstComesFirst) {
    EXPECT_TRUE(AssetCatalog::IsFirstRun());
    Start();
    EXPECT_GT(Stats::GetTotalDownloadSizeInMB(), Stats::GetMinimumDownloadSizeInMB());
    EXPECT_GT(Stats::GetMinimumDownloadSizeInMB(), 0);
    // Reading the lists fetches no bundle yet; that waits for BeginPreload.
    EXPECT_FALSE(AssetBundleManager::HasDownloadingStarted());

    // Without arguments the routine ends once the minimum is there, and the rest is left to the
    // background.
    Finish(AssetCatalog::Instance()->BeginPreload());
    EXPECT_TRUE(AssetCatalog::PreLoadComplete());
    EXPECT_FALSE(AssetCatalog::FullLoadComplete());
    EXPECT_EQ(http.RequestsTo("/android/pack/first.bundle").size(), 1u);
    EXPECT_EQ(http.RequestsTo("/android/pack/voice/de_de.bundle").size(), 1u);
    EXPECT_TRUE(http.RequestsTo("/android/pack/later.bundle").empty());
    EXPECT_FALSE(AssetCatalog::IsFirstRun());

    *hasOnlyMinimum = true;
    // The flag was set to true just before, so finding it false afterwards proves that the end of
    // the background download reported it.
    Finish(AssetCatalog::Instance()->WaitOnBackgroundDownload());
    EXPECT_TRUE(AssetCatalog::FullLoadComplete());
    EXPECT_FALSE(*hasOnlyMinimum);
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 0);
    EXPECT_EQ(http.RequestsTo("/android/pack/later.bundle").size(), 1u);
    EXPECT_TRUE(http.RequestsTo("/android/pack/voice/fr_fr.bundle").empty());

    // Counting from here shows that a second start asks for no bundle again.
    size_t before = http.Requests.size();
    Start();
    EXPECT_EQ(Stats::GetTotalDownloadSizeInMB(), 0);
    DownloadAll();
    // The lists themselves: of versions and of bundles.
    EXPECT_EQ(http.Requests.size() - before, 2u);
    EXPECT_TRUE(client.TakeErrors().empty()) << "though the French voice was never there";
}

TEST_F(ContentDownloadsTest, TheMinimumIsRememberedAndTheRestWaits) {
    Start();
    float all = Stats::GetTotalDownloadSizeInMB(), first = Stats::GetMinimumDownloadSizeInMB();
    // Names for the two bare arguments of BeginPreload; the call passes both negated, thus false
    // and false.
    constexpr bool DownloadsAll = true, GoesOnInBackground = true;
    Finish(AssetCatalog::Instance()->BeginPreload(!DownloadsAll, !GoesOnInBackground));
    EXPECT_TRUE(*hasOnlyMinimum);
    // What is left for later is the total less the minimum, since the minimum has just been
    // fetched.
    EXPECT_FLOAT_EQ(AssetCatalog::Instance()->GetBackgroundAssetsDownloadSizeInMB(), all - first);
    // Gives a background download the time to show itself, if one had been started against the
    // second argument.
    client.Run(1);
    EXPECT_TRUE(http.RequestsTo("/android/pack/later.bundle").empty());
}

TEST_F(ContentDownloadsTest, WhatIsFinishedIsSavedAtEveryTenthBundle) {
    std::vector<size_t> saved;
    // The copy of the handlers is taken before the new one is added, so usual does not contain
    // this handler and cannot call itself. At each request the handler reads the version file on
    // disk and notes the number of entries whenever it differs from the last one noted.
    http.Handlers.Add("GET", "/android/*", [&, usual = http.Handlers](const ServerRequest& request) {
        BundleVersionInfo local;
        local.Load(AssetCatalog::GetVersionJsonPath());
        if (saved.empty() || saved.back() != local._entries.size())
            saved.push_back(local._entries.size());
        return usual.Answer(request);
    });
    Start();
    // Start's own requests for the lists have passed through the handler too, and their counts are
    // not part of the expectation.
    saved.clear();
    DownloadAll();
    // 27 are wanted; the French voice is none of them and counts as there.
    EXPECT_EQ(saved, (std::vector<size_t>{1, 11, 21}));
    EXPECT_TRUE(AssetCatalog::PreLoadComplete() && AssetCatalog::FullLoadComplete());
}

TEST_F(ContentDownloadsTest, WithoutTheServersListThePlayerIsToldAndTheStartGoesOnWithWhatIsThere) {
    // On a first start nothing is stored to fall back on, so the catalog lacks its lists. No
    // message is shown in this case; the later turns, with content in place, do expect one.
    http.Answer("GET", "/android/versions.json", {.Status = 500});
    Start();
    EXPECT_TRUE(AssetCatalog::Instance()->LacksLists()) << "nothing is there yet";
    EXPECT_EQ(*message, "");
    Serve();
    Start();
    DownloadAll();
    // The download just finished has set this to true. Cleared here, it shows that the failing
    // starts below do not set it again.
    AssetCatalog::SetPreLoadComplete(false);

    // The second reply arrives with a good status but is no version list, as from a network that
    // wants a login page seen first. Both replies must lead to the same result.
    for (ServerReply reply : {ServerReply{.Status = 500}, ServerReply{.Body = "<html>Please pay first</html>"}}) {
        *message = "";
        http.Answer("GET", "/android/versions.json", reply);
        Start();
        EXPECT_EQ(*message, "error.generic.title error.generic.checkInternet");
        EXPECT_FALSE(AssetCatalog::Instance()->LacksLists());
        EXPECT_TRUE(AssetCatalog::Instance()->Has<TextAsset>("Pack/First/Words"));
        // Contrast this with the first test: after a good start the flag is still false, while
        // here the start goes straight on with the stored bundles.
        EXPECT_TRUE(AssetBundleManager::HasDownloadingStarted());
        DownloadAll();
        // Without the server's list there is nothing to compare with, so the preload ends with no
        // downloads and does not count as complete.
        EXPECT_EQ(AssetCatalog::TotalDownloads(), 0);
        EXPECT_FALSE(AssetCatalog::PreLoadComplete());
        EXPECT_FALSE(client.TakeErrors().empty());
    }
}

TEST_F(ContentDownloadsTest, WhatFailsIsFetchedAtTheNextStart) {
    // One bundle fails by its status, the other arrives with a body that is no bundle. Neither may
    // be recorded as kept, or the next start would not ask for it.
    http.Answer("GET", "/android/pack/first.bundle", {.Status = 500});
    http.Answer("GET", "/android/pack/later.bundle", {.Body = "damaged"});
    Start();
    DownloadAll();
    // Failed bundles do not hold up the preload: it is complete, and the failures appear as
    // errors.
    EXPECT_TRUE(AssetCatalog::PreLoadComplete());
    EXPECT_FALSE(client.TakeErrors().empty());

    Serve();
    size_t before = http.Requests.size();
    Start();
    DownloadAll();
    // The two lists, and the two that had failed.
    EXPECT_EQ(http.Requests.size() - before, 4u);
    client.TakeErrors();
}

TEST_F(ContentDownloadsTest, ListsThatFailAtFirstAreAskedForAgain) {
    std::map<std::string, int> asked;
    for (std::string list : {"/android/versions.json", "/android/android", "/android/pack/filemanifest"}) {
        http.Handlers.Add("GET", list, [&, list, usual = http.Handlers](const ServerRequest& request) {
            // The first four requests for a list fail and the fifth gets the real file, hence the
            // count of 5 below. The list is captured by value because the loop variable is gone
            // when the handler runs.
            return ++asked[list] < 5 ? ServerReply{.Status = 500} : usual.Answer(request);
        });
    }
    Start();
    EXPECT_TRUE(AssetCatalog::Instance()->Has<TextAsset>("Pack/First/Words"));
    for (const auto& [list, times] : asked)
        EXPECT_EQ(times, 5) << list;
    EXPECT_FALSE(AssetCatalog::Instance()->LacksLists());

    // The manifest came through above and is kept in the cache. Emptying the cache forces a
    // request for it, which now fails at each attempt.
    BundleCache::RemoveAll();
    http.Answer("GET", "/android/pack/filemanifest", {.Status = 500});
    Start();
    EXPECT_TRUE(AssetCatalog::Instance()->LacksLists());
    client.TakeErrors();
}

TEST_F(ContentDownloadsTest, ALineThatIsGoneForAWhileLeavesNothingOut) {
    Start();
    const double begin = GameTime::RealSinceStart();
    http.Handlers.Add("GET", "/android/pack/*", [=, usual = http.Handlers](const ServerRequest& request) {
        const double passed = GameTime::RealSinceStart() - begin;
        // Status 0 is no HTTP status and stands for a request without a reply. The line is gone
        // from 0.1 to 40 seconds after the lists were read, so downloads under way have to be
        // tried again until it is back.
        return passed > 0.1 && passed < 40 ? ServerReply{.Status = 0} : usual.Answer(request);
    });
    DownloadAll();
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 0);
    client.TakeErrors();
    // A new start compares the stored bundles with the list, and a size of 0 means that none was
    // left out.
    Start();
    EXPECT_EQ(Stats::GetTotalDownloadSizeInMB(), 0);
}

TEST_F(ContentDownloadsTest, FilmsFollowTheBundlesFiveAtATime) {
    *BundlePlatform::DownloadsVideos = true;
    // Film c takes 1 second and the others 3, so that exactly one place becomes free early. The
    // body "film" is shorter than the packed films; after the download that does not make them
    // outdated.
    for (std::string film : {"first", "a", "b", "c", "d", "e", "f"})
        http.Answer("GET", "/android/pack/videos/" + film + ".mp4", {.Body = "film", .Delay = film == "c" ? 1.0 : 3.0});
    Start();
    // Sizes come from the packed files: six films of 6 bytes and one of 10 make 46, and the
    // minimum is the 10 bytes of the film in the preload table.
    EXPECT_EQ(*Stats::TotalOutdatedVideoSize,
              6 * std::ssize(std::string("film A")) + std::ssize(std::string("film First")));
    EXPECT_EQ(*Stats::MinimumOutdatedVideoSize, std::ssize(std::string("film First")));

    auto running = AssetCatalog::Instance()->StartRoutine(AssetCatalog::Instance()->BeginPreload(true));
    auto asked = [&] {
        return std::ranges::count_if(http.Requests, [](const auto& request) { return request.Path.ends_with(".mp4"); });
    };
    // The films wait for the bundles, so the clock for the checks below starts at the first
    // request for a film.
    EXPECT_TRUE(client.RunUntil([&] { return asked() > 0; }));
    client.Run(0.5);
    EXPECT_EQ(asked(), 5);
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 7);
    // Now 1.5 seconds have passed. Film c is done, which lowers the remaining count from 7 to 6
    // and lets the sixth request out; the other four are still running.
    client.Run(1);
    EXPECT_EQ(asked(), 6);
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 6);
    EXPECT_TRUE(client.RunUntil([&] { return !running.IsRunning(); }));
    EXPECT_EQ(AssetCatalog::RemainingDownloads(), 0);

    // An emptied film counts as outdated with its full listed size, here 6 bytes.
    Files::Write(AssetBundleManager::GetLocalDataFilePath("pack/videos/a.mp4"), "");
    Start();
    // Start sets the count back to this marker, and it stays until a preload begins.
    EXPECT_EQ(AssetCatalog::TotalDownloads(), AssetBundleManager::NotStarted);
    EXPECT_EQ(*Stats::TotalOutdatedVideoSize, std::ssize(std::string("film A")));
    client.TakeErrors();
}

TEST_F(ContentDownloadsTest, FilmsThatAreNotKeptGoAtTheStart) {
    std::string folder = Files::PersistentFolder(), elsewhere = content.Folder() + "/elsewhere";
    const std::string films = folder + "/pack/videos";
    // These must survive: a film outside the films' folder, a file inside a folder that merely
    // ends in .mp4, and a film reached through a symbolic link.
    const std::vector<std::string> own = {folder + "/holiday/sea.mp4", films + "/not.mp4/notes.txt",
                                          elsewhere + "/own.mp4"};
    for (std::string path : {folder + "/holiday", films + "/not.mp4", elsewhere})
        Files::MakeFolders(path);
    for (const std::string& path : own)
        Files::Write(path, "x");
    Files::Write(films + "/old.mp4", "x");
    std::filesystem::create_symlink(elsewhere, films + "/link");
    Start();
    EXPECT_FALSE(Files::Exists(films + "/old.mp4"));
    for (const std::string& path : own)
        EXPECT_TRUE(Files::Exists(path)) << path;
}

TEST_F(ContentDownloadsTest, ADesktopHasItsContentAtOnce) {
    Device::SetPlatform(PlatformKind::Desktop);
    // Packed again because the constructor packed for the phone, and the platform decides where
    // the bundles go.
    content.Pack();
    Finish(AssetCatalog::Instance()->Initialize("http://content"));
    EXPECT_TRUE(AssetCatalog::PreLoadComplete());
    EXPECT_EQ(AssetCatalog::TotalDownloads(), 0);
    EXPECT_TRUE(http.Requests.empty());
    EXPECT_TRUE(AssetCatalog::Instance()->LoadAssetFromPathAsync<TextAsset>("Pack/First/Words"));
}

// --- What ships with the client ---

class Store final : public ExpansionFiles {
public:
    std::string FindFolder() override { return Folder; }
    std::string FindMainFile(const std::string& folder) override { return IsThere ? folder + "/main" : ""; }
    // Finishes a frame later, so the caller really has to wait, and then leaves the main file
    // there or not as the test wishes.
    Routine Fetch() override {
        co_await NextFrame();
        IsThere = CanFetch;
    }
    Routine Validate(std::string mainFile, std::function<void(PermissionStatus)> permissionCallback) override {
        Validated = mainFile;
        permissionCallback(Permission);
        co_return;
    }

    std::string Folder = "/store", Validated;
    bool IsThere = false, CanFetch = true;
};

TEST_F(ContentDownloadsTest, TheStartGoesOnWithAndWithoutWhatTheStoreDelivers) {
    // A cache folder in the old place, with a file named by a hash, which has to be gone after the
    // start.
    std::string old = Files::Join(Files::PersistentFolder(), "bundleCache");
    Files::MakeFolders(old);
    Files::Write(Files::Join(old, ContentHash::Of("a").ToText()), "x");
    struct {
        bool HasFolder, CanFetch;
        const char* Permission;
        size_t Errors;
        const char* Validated;
    } cases[] = {{true, true, "Ok", 0, "/store/main"},
                 {true, true, "Nonsense", 1, "/store/main"},
                 {true, false, "Ok", 1, ""},
                 {false, true, "Ok", 1, ""}};
    // Each row gets a new store where the main file is absent at first, so it has to be fetched.
    // If the fetch fails or there is no folder, nothing is validated and one error is logged. An
    // unknown permission code also costs one error, but the file is validated all the same.
    for (const auto& row : cases) {
        Store store;
        store.Folder = row.HasFolder ? "/store" : "";
        store.CanFetch = row.CanFetch;
        *ExpansionFiles::OfPlatform = &store;
        AssetCatalog::ReceivePermissionStatusCode(row.Permission);
        // Cleared in each turn, since the row before has set it and would hide a start that stops
        // halfway.
        AssetCatalog::SetLocalResourcesAvailable(false);
        Finish(AssetCatalog::Instance()->InitializeLocalResources());
        EXPECT_TRUE(AssetCatalog::LocalResourcesAvailable());
        EXPECT_EQ(store.Validated, row.Validated);
        EXPECT_EQ(client.TakeErrors().size(), row.Errors);
    }
    EXPECT_FALSE(Files::FolderExists(old));
    EXPECT_TRUE(client.HasLogged("Main OBB not found at .  Downloading"));
}

}  // namespace
