/*
 * Kills a downloading client at several moments, or keeps it from writing, and checks that the
 * next download carries on with what was kept. Phone holds a real HTTP server, the content and the
 * client, and keeps its cache in a fixed folder that later processes find again. The server counts
 * requests for bundles, which shows whether kept ones are fetched twice.
 */
#include <csignal>
#include <filesystem>

#include <gtest/gtest.h>
#include <sys/resource.h>

#include "assets/AssetCatalog.h"
#include "base/Files.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/BundleCache.h"
#include "engine/content/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/server/HttpServer.h"
#include "tests/support/assets/TestBundles.h"

namespace {

constexpr int Bundles = 15;
constexpr int BundleSize = 100'000;

// A phone and its server on loopback. What the phone keeps outlives the process.
class Phone {
public:
    Phone() {
        Device::SetPlatform(PlatformKind::Mobile);
        // Has to happen before the cache is used, CountKept included, because the cache is looked
        // up below this folder.
        Files::SetPersistentFolder(Folder());
        for (int i = 0; i < Bundles; i++)
            content.Write("Pack/" + std::to_string(i) + "/Words.json", std::string(BundleSize, 'x'));
        content.Pack();
        server.Handlers.Add("GET", "/*", [this](const ServerRequest& request) {
            requests += request.Path.starts_with("/android/pack/") && request.Path.ends_with(".bundle");
            return ServerReply{.File = content.ServedFolder() + request.Path, .Delay = 0.001};
        });
        server.Start();
        client.Add<AssetCatalog>();
    }

    static std::string Folder() { return Files::Join(std::filesystem::temp_directory_path().string(), "phone"); }

    Routine Download() {
        co_await AssetCatalog::Instance()->Initialize(server.Url());
        co_await AssetCatalog::Instance()->BeginPreload(true);
    }
    void DownloadAll() {
        auto running = CoroutineHandler::Start(Download());
        EXPECT_TRUE(client.RunUntil([&] { return !running.IsRunning(); }));
    }
    // The condition runs once per check and counts down, so with 20 it holds at the 21st check.
    // SIGKILL cannot be caught: no destructor runs and no buffer is flushed, as when the system
    // ends an app.
    void DownloadUntilKilled(int frames) {
        CoroutineHandler::Start(Download());
        if (client.RunUntil([&] { return frames-- == 0; }))
            std::raise(SIGKILL);
    }
    // Counts versions rather than names, so a bundle stored twice would push the sum above 15.
    static int CountKept() {
        int count = 0;
        for (int i = 0; i < Bundles; i++)
            count += static_cast<int>(BundleCache::Versions(std::to_string(i)).size());
        return count;
    }

    TestBundles content;
    TestClient client;
    std::atomic<int> requests = 0;
    // Declared last and so destroyed first, before the counter and the content its handler uses.
    HttpServer server;
};

TEST(KilledClientDeathTest, TheNextStartGoesOnWhereverItWasKilled) {
    // Each child process starts the test program anew instead of forking in the middle, which
    // matters with a server running. The children share the folder, so each goes on where the last
    // was killed.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    for (int frames : {20, 70, 130})
        EXPECT_EXIT(Phone().DownloadUntilKilled(frames), testing::KilledBySignal(SIGKILL), "");

    Phone phone;
    int kept = Phone::CountKept();
    EXPECT_GT(kept, 0);
    phone.DownloadAll();
    EXPECT_EQ(Phone::CountKept(), Bundles);
    // With 6 bundles kept, for example, exactly 9 may be requested.
    EXPECT_EQ(phone.requests, Bundles - kept);
    auto load = AssetCatalog::Instance()->LoadAssetFromPathAsync<TextAsset>("Pack/7/Words");
    EXPECT_TRUE(phone.client.RunUntil([&] { return load->IsDone(); }));
    EXPECT_EQ(load->GetAsset<TextAsset>()->Text.size(), BundleSize);
    Files::DeleteFolder(Phone::Folder());
}

TEST(FullDisk, FailuresAreToldAndTheNextStartGoesOn) {
    Phone phone;
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // A write above the limit raises this signal, which ends the process by default. Ignored, it
    // lets the write fail with an error the client can handle.
    std::signal(SIGXFSZ, SIG_IGN);
    // Files may grow to 50,000 bytes, half a bundle. The hard limit stays as it was, so the soft
    // one can be raised again afterwards. The content was packed before this and is not affected.
    rlimit full{BundleSize / 2, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    phone.DownloadAll();
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(Phone::CountKept(), 0);
    EXPECT_NE(AssetBundleManager::PopError().find(HttpRequest::NotWritten), std::string::npos);
    EXPECT_GE(phone.client.TakeErrors().size(), Bundles);

    phone.DownloadAll();
    EXPECT_EQ(Phone::CountKept(), Bundles);
    // The folder has a fixed name, and what stayed in it would count as kept in the next run.
    Files::DeleteFolder(Phone::Folder());
}

}  // namespace
