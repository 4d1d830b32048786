/*
 * Checks how pushes reach their handlers, first by calling them directly, then with a scripted
 * token endpoint that refuses, and at last over a running local server that is stopped and started
 * again. Handlers are kept by type, and AddPushHandler returns the id that RemoveHandler needs
 * together with that type.
 */
#include "services/core/PubSub.h"

#include <gtest/gtest.h>

#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/RunningBackend.h"

using Texts = std::vector<std::string>;

TEST(PubSub, CallsHandlersInOrderAndTakesChangesDuringADelivery) {
    TestClient client;
    Texts heard;
    // Declared before the first handler, which captures it by reference and reads the id that is
    // assigned later.
    int32_t second = PubSub::InvalidID;
    auto listen = [&](std::string who) {
        return [&, who](auto&&, const std::string& payload) { heard.push_back(who + payload); };
    };
    int32_t first = PubSub::AddPushHandler("rewards", [&](auto&&...) {
        heard.push_back("first");
        PubSub::RemoveHandler("rewards", second);
        PubSub::AddPushHandler("rewards", listen("new"));
    });
    second = PubSub::AddPushHandler("rewards", listen("second"));
    PubSub::AddPushHandler("rewards", listen("third"));
    PubSub::AddPushHandler("packages", listen("packages"));
    // Neither of these is a handler, whatever the ids of the other type are.
    PubSub::RemoveHandler("packages", first);
    PubSub::RemoveHandler("rewards", PubSub::InvalidID);

    PubSub::CallHandlers("rewards", "!");
    // The second handler was removed before its turn and stays silent; the new one was added
    // during the delivery and is heard from the next one on.
    EXPECT_EQ(heard, (Texts{"first", "third!"}));
    PubSub::RemoveHandler("rewards", first);
    PubSub::CreatePushNotification("rewards");
    EXPECT_EQ(heard, (Texts{"first", "third!", "third{}", "new{}"}));
    PubSub::CallHandlers("nobody listens", "{}");
    PubSub::CallHandlers("packages", "?");
    EXPECT_EQ(heard.back(), "packages?");
}

TEST(PubSub, AsksFiveTimesForATokenAndThenThePlayer) {
    ClientWithBackend client;
    client.Http.Answer("GET", "/PubsubAuth/", {.Body = R"({"resultCode": 3})"});
    client.SignOn();
    client.Player.Seen.clear();
    client.Run(11);
    EXPECT_EQ(client.Http.RequestsTo("/PubsubAuth/").size(), 4u);
    // The player is told after the fifth failure, and no sixth request follows within these 71
    // seconds.
    client.Run(60);
    EXPECT_EQ(client.Http.RequestsTo("/PubsubAuth/").size(), 5u);
    EXPECT_EQ(client.Player.Seen, Texts{"disconnect ServicesDown"});

    // A reboot starts the count again: five more requests, one more message.
    ServicesManager::Instance()->OnRebootApplication();
    client.SignOn();
    client.Run(71);
    EXPECT_EQ(client.Http.RequestsTo("/PubsubAuth/").size(), 10u);
    EXPECT_EQ(client.Player.Seen, Texts(2, "disconnect ServicesDown")) << "once in each session";
}

TEST(PubSub, HearsTheBackendAgainAfterARestart) {
    TestClient client;
    TestPlayer player;
    RunningBackend running;
    auto settings = Make<ServicesSettings>();
    settings->LocalConfigUrl = running.Server.Url() + "/config.json";
    client.Add<HTTPUtils>();
    auto root = client.Add<ServicesManager>();
    root->Init(settings);
    Texts heard;
    PubSub::AddPushHandler("matchready", [&](auto&&, const std::string& payload) { heard.push_back(payload); });

    auto hears = [&](std::string payload) {
        // A push sent while the client is not connected may be lost, so it is repeated until one
        // arrives; a payload can therefore be heard more than once.
        return client.RunUntil([&] {
            running.Push("matchready", payload);
            return std::ranges::count(heard, payload) > 0;
        });
    };
    ASSERT_TRUE(hears("secret one"));
    running.Server.Stop();
    // The loss has to be noticed before the server returns, or the rest would not show a
    // reconnect.
    ASSERT_TRUE(client.RunUntil([&] { return client.HasLogged("Disconnected from PubSub"); }));
    running.Server.Start();
    EXPECT_TRUE(hears("secret two"));
    // The log gives the length instead of the payload: "secret one" has 10 characters.
    EXPECT_TRUE(client.HasLogged("push received (matchready): 10 bytes"));

    for (const LogEntry& entry : client.LogLines()) {
        for (const std::string& secret :
             {std::string("secret"), root->AuthData()->token, root->AuthData()->sessionToken})
            EXPECT_EQ(entry.Text.find(secret), std::string::npos) << entry.Text;
    }
}
