/*
 * Follows the services manager through a client's life: start, sign-on, session refresh, idle
 * disconnect, logout and reboot. Two fake services write each call they get into a shared list,
 * which shows the order in which the manager serves them. An empty RebootScene serves as a marker,
 * since its becoming the active scene shows that the client has given up its session. Time is
 * moved by hand, either by Run, which lets the client work meanwhile, or by setting the clocks
 * forward in one jump.
 */
#include "services/core/ServicesManager.h"

#include <gtest/gtest.h>

#include "base/DeviceSleep.h"
#include "engine/Scenes.h"
#include "engine/input/InputEvents.h"
#include "localserver/accounts/Sessions.h"
#include "services/core/Analytics.h"
#include "services/core/ServicePlace.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/services/core/TestStartUp.h"

using Texts = std::vector<std::string>;

namespace {

// Both fakes write here and nothing empties it between tests, so a test has to clear it before it
// compares.
Texts calls;

}  // namespace

// Stand in for services of a later floor.
class FakeService : public BackendService {
    DESCRIBED(FakeService, BackendService)

public:
    void Init() override { Tell("init"); }
    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>&) override { Tell("at " + endPoint); }
    void OnRebootApplication() override { Tell("reset"); }
    void Refresh(std::function<void()>) override { Tell("refresh"); }

private:
    // The name comes from the described class of the object, so one body yields "Shop init" and
    // "Inventory init". A further fake needs its own DESCRIBED and DESCRIBE for this.
    void Tell(const std::string& what) { calls.push_back(GetClass().Name() + " " + what); }
};
DESCRIBE(FakeService) {}

class Shop : public FakeService {
    DESCRIBED(Shop, FakeService)
};
DESCRIBE(Shop) {}

class Inventory : public FakeService {
    DESCRIBED(Inventory, FakeService)
};
DESCRIBE(Inventory) {}

namespace {

// These constants tie the fakes to the manager's members before any test runs, so the fakes take
// part in every test that starts the services.
const ServicePlaceOf<Shop> shop(ServiceEnum::Shop, &ServicesManager::Shop);
const ServicePlaceOf<Inventory> inventory(ServiceEnum::Inventory, &ServicesManager::Inventory);

// Has a name but no content: nothing to prepare and no objects to build.
class RebootScene : public SceneSource {
    bool Has(std::string_view name) override { return name == "RebootScene"; }
    Ptr<AsyncOperation> Prepare(std::string_view) override { return nullptr; }
    std::vector<SceneObject*> Build(std::string_view) override { return {}; }
} rebootScene;

constexpr auto Refresh = "/Account/orvoRefreshSession";

}  // namespace

TEST(ServicesManager, HandsTheSessionToItsServicesInOrder) {
    calls.clear();
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    // Both services are initialised before either gets its endpoint.
    EXPECT_EQ(calls, (Texts{"Inventory init", "Shop init", "Inventory at http://127.0.0.1:3000/Inventory",
                            "Shop at http://127.0.0.1:3000/Shop"}));
    EXPECT_TRUE(root.Shop);

    calls.clear();
    root.OnRebootApplication();
    EXPECT_EQ(calls, (Texts{"Inventory reset", "Shop reset"}));
}

TEST(ServicesManager, ANewLanguageRefreshesWhatComesWithTexts) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    calls.clear();
    root.SetCurrentLanguage(LanguageCode::en, "en_US");
    // English is set first and refreshes nothing; the change to German does. Shop then comes
    // before Inventory, the reverse of the order at initialisation.
    EXPECT_EQ(calls, Texts{});
    root.SetCurrentLanguage(LanguageCode::de, "de_DE");
    EXPECT_EQ(calls, (Texts{"Shop refresh", "Inventory refresh"}));
}

TEST(ServicesManager, WaitsForTheContentOfTheClient) {
    ClientWithBackend client;
    TestStartUp start;
    start.IsStarting = start.HasLocalResources = false;
    client.StartServices();
    client.Run(10);
    // Ten seconds without local resources must pass without a single request, not even one to sign
    // on.
    EXPECT_TRUE(client.Http.Requests.empty());
    start.HasLocalResources = true;
    client.SignOn();
}

TEST(ServicesManager, KeepsTheSessionWhileTheLineIsAway) {
    ClientWithBackend client;
    const auto session = client.SignOn().AuthData();
    client.Http.Answer("POST", Refresh, {.Status = 0});
    client.SetClocksForward(LocalServer::Sessions::SecondsToRefresh + 1);
    client.Run(180);
    // At a try about every ten seconds, 180 seconds give some 18 requests. Unlike the refusals in
    // the next test, Status 0 does not count towards a reboot, however often it comes.
    EXPECT_GT(client.Http.RequestsTo(Refresh).size(), 15u);
    EXPECT_EQ(Scenes::Active(), "");
    EXPECT_EQ(ServicesManager::Instance()->AuthData(), session);
}

TEST(ServicesManager, RefreshesTheSessionAndRebootsAfterThreeFailuresInARow) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    auto session = root.AuthData();
    std::string token = session->token;
    // Two failures, a success, then failures again; the last reply also serves the sixth request.
    // Since the success resets the count, the reboot is due at the sixth request and not at the
    // fourth.
    client.Http.Answer("POST", Refresh,
                       {{.Body = R"({"resultCode": 4})"},
                        {.Body = R"({"resultCode": 4})"},
                        {.Body = R"({"timeToRefresh": 60, "sessionToken": "new"})"},
                        {.Body = R"({"resultCode": 4})"},
                        {.Body = "{}"}});
    auto refreshes = [&] { return client.Http.RequestsTo(Refresh).size(); };

    // Somebody sets the clock back.
    DateTime::AdvanceForTest(TimeSpan::FromDays(-1));
    // The refresh falls due although the date is a day behind, so its timing must not hang on
    // DateTime.
    client.SetClocksForward(LocalServer::Sessions::SecondsToRefresh);
    client.Run(1);
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    EXPECT_EQ(refreshes(), 1u);
    // After a failure it tries again in ten seconds.
    client.Run(22);
    EXPECT_EQ(refreshes(), 3u);
    // The refresh changes the session object in place, which is why the pointer taken before sees
    // the new value. The other token stays.
    EXPECT_EQ(session->sessionToken, "new");
    EXPECT_EQ(session->token, token);

    // The success asked for 60 seconds, so the fourth request comes after about 60 and the fifth
    // ten later, both within 75. The sixth follows in the next 12.
    client.Run(75);
    EXPECT_EQ(refreshes(), 5u);
    EXPECT_EQ(Scenes::Active(), "");
    client.Run(12);
    EXPECT_EQ(refreshes(), 6u);
    EXPECT_EQ(Scenes::Active(), "RebootScene");
    root.OnRebootApplication();
    EXPECT_NE(client.SignOn().AuthData(), session);
}

TEST(ServicesManager, DropsARefreshThatIsAnsweredAfterAReboot) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    client.Http.Answer("POST", Refresh, {.Body = R"({"timeToRefresh": 60, "sessionToken": "late"})", .Delay = 5});
    client.SetClocksForward(LocalServer::Sessions::SecondsToRefresh + 1);
    client.Run(1);
    // The refresh is still under way here. Its reply arrives during the ten seconds below and must
    // not write "late" into the new session.
    root.OnRebootApplication();
    auto session = client.SignOn().AuthData();
    client.Run(10);
    EXPECT_NE(session->sessionToken, "late");
}

TEST(ServicesManager, DisconnectsAfterAnHourWithoutInput) {
    ClientWithBackend client;
    client.SignOn();
    client.Player.Seen.clear();
    // One refresh with this reply lasts longer than the 6600 seconds the test covers, so no
    // session trouble mixes with the idle time.
    client.Http.Answer("POST", Refresh, {.Body = R"({"timeToRefresh": 100000, "sessionToken": "new"})"});

    client.MoveMouse(Vector2{3, 3});
    client.SetClocksForward(3000);
    client.Touch(Vector2{3, 3}, TouchPhase::Began);
    client.Touch(Vector2{3, 3}, TouchPhase::Ended);
    // The touch after 3000 seconds restarted the hour, so 6599.9 seconds in all are still 3599.9
    // without input. The 0.1 added below completes the 3600.
    client.SetClocksForward(3599.9);
    client.Step();
    EXPECT_EQ(client.Player.Seen, Texts{});

    // Without the player's eyes on the client nothing counts as use.
    InputEvents::SetFocus(false);
    client.SetClocksForward(0.1);
    client.MoveMouse(Vector2{5, 5});
    EXPECT_EQ(client.Player.Seen, Texts{"disconnect IdleDisconnect"});
    InputEvents::SetFocus(true);

    size_t requests = client.Http.Requests.size();
    client.Run(10);
    EXPECT_EQ(client.Http.Requests.size(), requests);

    // The finger that presses "reconnect" is gone again by then, and the pointer lies where it lay.
    client.MoveMouse(Vector2{3, 3});
    client.Player.Seen.clear();
    // From here to the last check no input arrives, and yet the hour that ran out before must not
    // disconnect the new session.
    ServicesManager::Instance()->OnRebootApplication();
    client.SignOn();
    EXPECT_EQ(client.Player.Seen, Texts{});
}

TEST(ServicesManager, ANightWithAClosedLidIsAnHourWithoutInput) {
    ClientWithBackend client;
    client.SignOn();
    client.Player.Seen.clear();
    MonotonicClock::SleepForTest(std::chrono::hours(8));
    // What has woken the device.
    client.PressKey(Key::Space);
    // The key press comes after the eight hours and cannot make up for them: the idle time is
    // judged before the press counts as use.
    EXPECT_EQ(client.Player.Seen, Texts{"disconnect IdleDisconnect"});
}

TEST(ServicesManager, IsMadeOnceAndStaysOverSceneChanges) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    Scenes::Load("RebootScene");
    client.Run(1);
    // Brings a second loader into the scene, which must not lead to a second manager.
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ServicesManagerLoader"));
    client.Step();
    EXPECT_EQ(SceneObject::FindAll<ServicesManager>(), std::vector{Ref(&root)});
    EXPECT_TRUE(root.IsReady());

    // Destroys the manager itself, so root is dangling from here on; the test goes through
    // Instance() to find the successor.
    SceneObject::Destroy(&root.Object());
    client.Run(0.1);
    EXPECT_TRUE(ServicesManager::Instance());
    client.SignOn();
}

TEST(ServicesManager, LogsOutOnlyWhenTheBackendForgetsTheDevice) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    client.Player.Seen.clear();
    // The 500 arrives after five seconds, so Progress shows Connecting at four and None at six,
    // and the player stays signed on. The second reply says the device is unknown, which is as
    // good as forgotten, so that logout goes through.
    client.Http.Answer(
        "POST", "/Account/deleteDeviceIdMap",
        {{.Status = 500, .Delay = 5}, {.Body = ClientWithBackend::Refusal(ResultCode::DeviceIdNotFound)}});

    ServicesManager::LogOutOfApplication();
    client.Run(4);
    EXPECT_EQ(client.Player.Progress.back(), ProgressCode::Connecting);
    client.Run(2);
    EXPECT_EQ(client.Player.Progress.back(), ProgressCode::None);
    EXPECT_EQ(client.Player.Seen, Texts{"error ClientHttpErrorUnknown"});
    EXPECT_TRUE(root.IsReady());
    EXPECT_EQ(Scenes::Active(), "");

    ServicesManager::LogOutOfApplication();
    client.Run(1);
    EXPECT_EQ(Scenes::Active(), "RebootScene");
}

// The first sign-on asks on, although the player has pressed "reconnect" meanwhile.
TEST(ServicesManager, LetsOnlyTheLatestSignOnGoOn) {
    ClientWithBackend client;
    // The first sign-on is answered at second 5 and the one after the reboot at second 6. At 5.5
    // the player must have seen nothing, and at 7.5 exactly one question.
    client.Http.Answer("POST", "/Account/orvoDeviceIdLogin",
                       {.Body = ClientWithBackend::Refusal(ResultCode::DeviceIdNotFound), .Delay = 5});
    ServicesManager& root = client.StartServices();
    client.Run(1);
    root.OnRebootApplication();
    client.Run(4.5);
    EXPECT_EQ(client.Player.Seen, Texts{});
    client.Run(2);
    EXPECT_EQ(client.Player.Seen.front(), "choice login.question");
    EXPECT_EQ(std::ranges::count(client.Player.Seen, "choice login.question"), 1);
}

TEST(ServicesManager, MindsNoRefusalOfAnEarlierSession) {
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    client.Run(1);
    // The refusal belongs to a call of the old session but arrives in the new one, about five
    // seconds after the reboot. If it were taken for the new session, the player would lose it.
    client.AnswerOnce("/Analytics/clientEvent",
                      {.Body = ClientWithBackend::Refusal(ResultCode::LoggedInElsewhere), .Status = 401, .Delay = 5});
    root.Analytics->SendEvent(Analytics::EventType::VideoStart);
    client.Step();
    root.OnRebootApplication();
    client.SignOn();
    client.Player.Seen.clear();
    client.Run(6);
    EXPECT_EQ(client.Player.Seen, Texts{});
    EXPECT_TRUE(root.Endpoints());
}
