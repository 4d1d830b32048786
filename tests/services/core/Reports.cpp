/*
 * Lets a test client talk to a test backend and checks what it reports: usage events, error texts
 * and the files a crash leaves behind. Most tests script the replies, sign on, let time pass with
 * Run and then read the calls that arrived. Events wait behind the batch under way, so reply
 * delays decide which call carries what. The crash test uses no backend and reads files written by
 * a dying child process.
 */
#include <thread>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "services/core/Analytics.h"
#include "services/core/CrashReports.h"
#include "services/core/ErrorReporting.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/localserver/ClientWithBackend.h"

using EventType = Analytics::EventType;

TEST(Analytics, TellsWhichClientReportsBeforeTheSignOn) {
    ClientWithBackend client;
    client.SignOn();
    // Events from before the sign-on go to an endpoint of their own and name platform and version,
    // which no session can tell yet.
    auto before = client.Calls(EndpointType::Analytics, "clientEventPA");
    ASSERT_EQ(before.size(), 1u);
    EXPECT_EQ(before[0].Write(),
              R"({"platformId":4,"clientVersion":317092,"eventData":"","events":[{"eventType":1,"data":""}]})");
}

TEST(Analytics, SendsOneBatchAtATimeUntilTheBackendWantsNoMore) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    client.Http.Answer("POST", "/Analytics/clientEvent", {{.Body = "{}", .Delay = 1}, {.Body = R"({"disable":true})"}});
    client.Run(1);
    // This goes out at once and is answered after a second, so "one" and "two" wait and share the
    // next call. The reply to that call disables sending, which is why "too late" makes no fourth.
    // Index 0 in the list below was sent before "first".
    root.Analytics->SendEvent(EventType::WindowEnable, "first");
    for (const char* data : {"one", "two"})
        root.Analytics->SendEvent(EventType::WindowEnable, data);
    client.Run(2);
    root.Analytics->SendEvent(EventType::WindowEnable, "too late");
    client.Run(1);
    auto sent = client.Calls(EndpointType::Analytics, "clientEvent");
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[1]["events"][0]["data"].AsText(), "first");
    EXPECT_EQ(sent[2]["events"].Size(), 2u);
    EXPECT_EQ(sent[2]["platformId"].AsInt(), 0) << "Only who is not signed on has to say.";
}

TEST(Analytics, StopsWhenItHasNowhereToReportTo) {
    ClientWithBackend client;
    ServicesManager& root = client.StartServices();
    root.OnRebootApplication();
    root.Analytics->SendEvent(EventType::VideoStart);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    root.Analytics->SendEvent(EventType::VideoStart);
}

TEST(Analytics, KeepsWhatWaitsWhileTheClientStartsAnew) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    client.Run(1);
    for (const char* data : {"sent", "waits"})
        root.Analytics->SendEvent(EventType::WindowEnable, data);
    // "sent" is under way and "waits" is queued when the reboot comes; the queue has to lead the
    // first batch of the next sign-on. The earlier sign-on made such a call too, hence back()
    // below.
    root.OnRebootApplication();
    client.Run(0.1);

    client.SignOn();
    const JsonValue first = client.Calls(EndpointType::Analytics, "clientEventPA").back();
    EXPECT_EQ(first["events"][0]["data"].AsText(), "waits");
}

TEST(Analytics, KnowsTheGroupsOfThePlayer) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    auto session = Make<AuthData>(*root.AuthData());
    session->abTestingSets = {{"SkipAvatarOnboarding", "Yes"}};
    root.SetAuthData(session);
    EXPECT_EQ(root.Analytics->GetABTestingGroup("SkipAvatarOnboarding"), "Yes");
    EXPECT_EQ(root.Analytics->GetABTestingGroup("Other"), std::nullopt);
}

TEST(ErrorReporting, SendsOneReportAtATime) {
    ClientWithBackend client;
    ServicesManager& root = client.StartServices();
    std::vector<bool> delivered;
    auto send = [&] { root.ErrorReporting->SendErrorReport("It broke.", [&](bool is) { delivered.push_back(is); }); };
    send();
    EXPECT_EQ(delivered, std::vector{false});

    client.SignOn();
    client.Run(1);
    send();
    send();
    client.Run(1);
    // The first false is from the send before the sign-on. The second belongs to the later of the
    // two sends, refused while the other was under way, and the true is for that other one.
    EXPECT_EQ(delivered, (std::vector{false, false, true}));
    EXPECT_EQ(client.Calls(EndpointType::ErrorReporting, "reportError").size(), 1u);
}

TEST(ErrorReporting, KeepsTheReportOfACrashUntilItHasArrivedAndLeavesOtherTextsAlone) {
    ClientWithBackend client;
    std::string folder = Files::Join(Files::PersistentFolder(), "crashes");
    Files::MakeFolders(folder);
    const std::string report = Files::Join(folder, "1.txt"), own = Files::Join(folder, "2.txt");
    Files::Write(report, "CRASH: here");
    Files::Write(own, "My car.");
    // The replies serve in turn: the 500 meets the first upload, so the file must stay, and "{}"
    // meets the one after Refresh, so the file goes.
    client.Http.Answer("POST", "/ErrorReporting/reportError", {{.Status = 500}, {.Body = "{}"}});

    ServicesManager& root = client.SignOn();
    client.Run(1);
    EXPECT_EQ(client.Calls(EndpointType::ErrorReporting, "reportError").size(), 1u);
    EXPECT_TRUE(Files::Exists(report));
    root.ErrorReporting->Refresh();
    client.Run(1);
    EXPECT_EQ(client.Calls(EndpointType::ErrorReporting, "reportError")[1]["report"].AsText(), "CRASH: here");
    EXPECT_EQ(Files::List(folder), std::vector{own});
}

TEST(CrashReports, NameTheCauseAndNoTextOfTheRun) {
    // In this style googletest runs the binary again for a death test, so the child also passes
    // through the lines above EXPECT_DEATH.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const struct {
        void (*Crash)();
        const char* Cause;
    } cases[] = {{[] { std::abort(); }, "Signal ABRT"},
                 {[] { std::thread([] { throw std::runtime_error("token 123"); }).join(); }, "runtime_error"}};
    // The crashing process runs this test anew, and must find the same folder.
    const std::string before = Files::PersistentFolder();
    Files::SetPersistentFolder(Files::Join(testing::TempDir(), "crashing"));
    Files::MakeFolders(Files::PersistentFolder());
    for (const auto& [crash, cause] : cases) {
        // The handler is installed inside the death statement, so the parent never gets it. The
        // empty pattern accepts whatever the child prints.
        EXPECT_DEATH((CrashReports::WriteOnCrash(), crash()), "");
        const std::vector<std::string> files = Files::List(CrashReports::Folder());
        // Without a file the text is empty, so the search for the cause fails normally instead of
        // calling back() on an empty list.
        const std::string report = files.empty() ? "" : *Files::Read(files.back());
        EXPECT_NE(report.find(cause), std::string::npos) << report;
        EXPECT_EQ(report.find("token"), std::string::npos);
        Files::DeleteFolder(CrashReports::Folder());
    }
    Files::SetPersistentFolder(before);
}

TEST(Analytics, HearsOfWindows) {
    TestContent content;
    content.AddReal("templates");
    content.AddReal("records");
    content.Write("templates/Window.yaml", "Window: {components: {AnalyticsUIComponent: {_analyticsData: Store}}}");
    ClientWithBackend client;
    client.SignOn();
    client.Run(1);
    auto window = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Window"));
    client.Run(1);
    window->SetActive(false);
    client.Run(1);
    auto sent = client.Calls(EndpointType::Analytics, "clientEvent");
    // Index 0 is from before the window; copying and hiding it add one call each.
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[1]["events"].Write(), R"([{"eventType":21,"data":"Store"}])");
    EXPECT_EQ(sent[2]["events"].Write(), R"([{"eventType":22,"data":"Store"}])");
}
