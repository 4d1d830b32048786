/*
 * Checks how the client reads, refreshes and drops the messages that the backend has for a player.
 * Some tests script the reply to the fetch, others let the backend keep real messages, and both
 * compare Messages() afterwards. The list is filled by a request, so Run has to come between a
 * cause and its check.
 */
#include "services/core/ServerMessages.h"

#include <gtest/gtest.h>

#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Urgency = ServerMessages::Urgency;
using Type = ServerMessages::Type;

// Matching is by exact spelling: "Restart" with a capital falls back to Popup, and an urgency that
// is absent or unknown, such as "soon", becomes Disable.
TEST(ServerMessages, ReadsUrgencyAndTypeExactly) {
    struct Case {
        std::string Fields;
        Urgency ItsUrgency;
        Type ItsType;
    };
    const Case cases[] = {
        {R"("messageUrgency": "poll", "messageType": "restart")", Urgency::Poll, Type::Restart},
        {R"("messageUrgency": "push", "messageType": "notice")", Urgency::Push, Type::Notice},
        {R"("messageType": "Restart")", Urgency::Disable, Type::Popup},
        {R"("messageUrgency": "soon", "messageType": "popup")", Urgency::Disable, Type::Popup},
    };
    std::string messages;
    for (const Case& row : cases)
        messages += (messages.empty() ? "{" : ", {") + row.Fields + "}";
    ClientWithBackend client;
    client.Http.Answer("GET", "/ServerMessages/fetch", {.Body = "{\"messages\": [" + messages + "]}"});
    auto service = client.SignOn().ServerMessages;
    client.Run(1);
    // The loop indexes Messages() by the rows of the table, so a shorter list must end the test
    // here.
    ASSERT_EQ(service->Messages().size(), std::size(cases));
    for (size_t i = 0; i < std::size(cases); i++) {
        EXPECT_EQ(service->Messages()[i].messageUrgency, cases[i].ItsUrgency) << cases[i].Fields;
        EXPECT_EQ(service->Messages()[i].messageType, cases[i].ItsType) << cases[i].Fields;
    }
}

TEST(ServerMessages, ComeWithAPushAndGoOnceSeen) {
    ClientWithBackend client;
    auto service = client.SignOn().ServerMessages;
    client.Run(1);
    EXPECT_TRUE(service->IsReady());
    int refreshes = 0;
    PubSub::AddPushHandler("server_messages_refresh", [&](auto&&...) { refreshes++; });

    BackendCalls::AsOperator(client.Backend, "message", JsonValue::Parse(R"({"title": "Hello", "balanceChange":
        {"changes": [{"cardTypeHash": 5, "balanceType": "nerf"}, {"cardTypeHash": 6}]}})"));
    // Plays the push by hand; the client fetches the list in answer to it, and the handler above
    // then counts one refresh.
    PubSub::CallHandlers("servermessage", "{}");
    client.Run(1);
    EXPECT_EQ(refreshes, 1);
    ASSERT_EQ(service->Messages().size(), 1u);
    auto& changes = service->Messages()[0].balanceChange->changes;
    EXPECT_EQ(changes[0].balanceType, ServerMessages::BalanceType::Nerf);
    // The second change names no balanceType and reads as Buff.
    EXPECT_EQ(changes[1].balanceType, ServerMessages::BalanceType::Buff);

    service->SetSeen(service->Messages()[0].id);
    client.Run(1);
    EXPECT_TRUE(service->Messages().empty());
    EXPECT_EQ(refreshes, 2);
}

TEST(ServerMessages, TellAnEmptyListOfChangedCardsFromNone) {
    ClientWithBackend client;
    // An empty array still makes a balanceChange; an object without "changes" counts the same as
    // no object at all.
    client.Http.Answer("GET", "/ServerMessages/fetch", {.Body = R"({"messages": [
        {"balanceChange": {"changes": []}}, {"balanceChange": {}}, {}]})"});
    auto service = client.SignOn().ServerMessages;
    client.Run(1);
    ASSERT_EQ(service->Messages().size(), 3u);
    EXPECT_TRUE(service->Messages()[0].balanceChange);
    EXPECT_FALSE(service->Messages()[1].balanceChange);
    EXPECT_FALSE(service->Messages()[2].balanceChange);
}

TEST(ServerMessages, StayWhenAFetchFails) {
    ClientWithBackend client;
    client.Http.Answer("GET", "/ServerMessages/fetch", {{.Body = R"({"messages": [{"id": 1}]})"}, {.Body = "<html>"}});
    auto service = client.SignOn().ServerMessages;
    client.Run(1);
    // The second reply is no JSON. The list from the first fetch has to survive it.
    service->Refresh();
    client.Run(1);
    EXPECT_EQ(service->Messages().size(), 1u);
}

TEST(ServerMessages, ARestartEndsTheMarkingOfAMessage) {
    ClientWithBackend client;
    auto service = client.SignOn().ServerMessages;
    client.Http.Answer("POST", "/ServerMessages/setSeen", {.Delay = 20});
    bool hasEnded = false;
    service->SetSeen(1, [&] { hasEnded = true; });
    client.Run(0.5);
    EXPECT_FALSE(hasEnded);
    // The reply would take 20 seconds and only half a second has passed, so it is the reboot that
    // runs the callback. Whoever waits for the end of the marking is not left hanging.
    ServicesManager::Instance()->OnRebootApplication();
    client.Run(0.5);
    EXPECT_TRUE(hasEnded);
}
