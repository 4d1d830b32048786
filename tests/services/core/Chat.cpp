/*
 * Checks the chat of Mia's client with Ben over a local backend: receiving, sending one after
 * another, and forgetting when the account changes. HearFromBen sends through the backend as Ben,
 * while one test calls PubSub directly to deliver odd or unwanted texts. Say sends from Mia's
 * client and notes the outcome in Results. Sent shows what left the client and History what she
 * sees, and the two can differ.
 */
#include "services/core/social/Chat.h"

#include <cmath>

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "services/core/PubSub.h"
#include "services/core/social/Friends.h"
#include "tests/support/localserver/TwoPlayers.h"

using Texts = std::vector<std::string>;

namespace {

constexpr auto Address = "/Profile/sendChatMessage";

struct Player : TwoPlayers {
    Player() : Own(*Root->Chat) {
        BecomeFriends();
        // Until Mia's client has read its friends anew.
        Run(2);
    }
    void HearFromBen(const std::string& text) {
        JsonValue body;
        body.Set("toOuid", Mia).Set("message", text);
        CallAs(Ben, EndpointType::Profile, "sendChatMessage", body);
    }
    void Say(const std::string& text) {
        Own.SendChatMessage({Ben, text},
                            [this](const auto& result) { Results.push_back(ToString(result.resultCode)); });
    }
    Texts Sent() const {
        Texts texts;
        for (const JsonValue& body : Calls(EndpointType::Profile, "sendChatMessage"))
            texts.push_back(body["message"].AsText());
        return texts;
    }
    Texts History() const {
        Texts texts;
        // Own lines carry no user name, so they begin with ": "; one that failed ends with
        // "(unsent)".
        for (const Message& message : Own.FindChatHistory(Ben)->Messages)
            texts.push_back(message.Username + ": " + message.Text + (message.IsUnsent ? " (unsent)" : ""));
        return texts;
    }

    Chat& Own;
    Texts Results;
};

}  // namespace

TEST(Chat, MessagesComeAndGo) {
    Player player;
    // A copy made before the first message. It still answers correctly below, so the chat state is
    // looked up and not kept in the friend.
    const FriendsResponse::Item ben = *player.Root->Friends->Find(player.Ben);
    Texts heard;
    int acknowledged = 0;
    player.Own.OnMessageReceived.Add([&](const std::string& from) { heard.push_back(from); });
    player.Own.OnMessageAcknowledged.Add([&] { acknowledged++; });

    player.HearFromBen("hello");
    EXPECT_EQ(heard, Texts{player.Ben});
    EXPECT_TRUE(ben.HasChatHistory() && !ben.HasBeenMessaged());
    // Infinity stands for never having written to Ben; his own message does not change that.
    EXPECT_TRUE(std::isinf(ben.TimeSinceLastMessaged()));
    player.Say("hi");
    player.Run(1);
    EXPECT_EQ(player.Results, Texts{"Ok"});
    EXPECT_EQ(player.History(), (Texts{"Ben: hello", ": hi"}));
    EXPECT_NEAR(ben.TimeSinceLastMessaged(), 1, 0.1);

    auto history = player.Own.FindChatHistory(player.Ben);
    EXPECT_EQ(history->GetUnacknowledgedMessageCount(), 2) << "Her own line counts, too.";
    history->Acknowledge();
    EXPECT_EQ(acknowledged, 1);
    EXPECT_FALSE(history->HasUnacknowledgedMessages());
    for (const LogEntry& entry : player.LogLines())
        EXPECT_EQ(entry.Text.find("hello"), std::string::npos) << entry.Text;
}

TEST(Chat, WhatIsRecentNoMoreStaysInTheHistoryOfTheFriend) {
    Player player;
    for (const char* text : {"hello", "hi"})
        player.HearFromBen(text);
    // A reference to the live list, so the size below shows the removal without asking again.
    const auto& recent = player.Own.RecentMessages()->Messages;
    player.Own.RemoveFromRecent(recent.front().Id);
    ASSERT_EQ(recent.size(), 1u);
    EXPECT_EQ(recent.front().Text, "hi");
    EXPECT_EQ(player.History(), (Texts{"Ben: hello", "Ben: hi"}));
}

TEST(Chat, KeepsTheNewestFiftyMessages) {
    Player player;
    for (int i = 0; i < 52; i++)
        player.HearFromBen(std::to_string(i));
    // 52 messages, "0" to "51", less the two oldest leave "2" in front.
    EXPECT_EQ(player.History().size(), 50u);
    EXPECT_EQ(player.History().front(), "Ben: 2");
}

TEST(Chat, HearsOnlyFriends) {
    Player player;
    // A sender who is no friend, a text that is not JSON, an empty one, an id of the wrong type
    // and an object without fields: none is kept, and the text must not reach the log.
    const Texts payloads{R"({"ouid": "stranger", "message": "psst"})", "psst", "", R"({"ouid": ["psst"]})", "{}"};
    for (const std::string& payload : payloads)
        PubSub::CallHandlers("chatmessage", payload);
    EXPECT_TRUE(player.Own.RecentMessages()->Messages.empty());
    EXPECT_FALSE(player.HasLogged("psst"));

    player.Root->Friends->PostBlock({player.Ben}, [](auto&&) {});
    player.Run(0.1);
    player.Root->Friends->GetFriends();
    player.Run(2);
    PubSub::CallHandlers("chatmessage", JsonValue().Set("ouid", player.Ben).Set("message", "psst").Write());
    EXPECT_TRUE(player.Own.ChatHistories().empty());
}

TEST(Chat, SendsInOrderWhatIsWrittenMeanwhile) {
    Player player;
    // One reply for each message, in order. The second waits for the first, which takes a second,
    // and its failure neither stops the third nor removes its own line from the history.
    player.Http.Answer("POST", Address, {{.Body = "{}", .Delay = 1}, {.Status = 500}, {.Body = "{}"}});
    for (const char* text : {"one", "two", "three"})
        player.Say(text);
    EXPECT_EQ(player.History().size(), 3u);
    player.Run(0.5);
    EXPECT_EQ(player.Sent(), Texts{"one"});
    player.Run(1);
    EXPECT_EQ(player.Sent(), (Texts{"one", "two", "three"}));
    EXPECT_EQ(player.Results, (Texts{"Ok", "ClientHttpErrorUnknown", "Ok"}));
    EXPECT_EQ(player.History(), (Texts{": one", ": two (unsent)", ": three"}));
}

TEST(Chat, SendsWhatWaitsBeforeTheClientEnds) {
    Player player;
    player.Say("one");
    player.Say("two");
    // "two" still waits behind "one" here, and quitting must not cut it off.
    Engine::Quit();
    player.Run(1);
    EXPECT_EQ(player.Sent(), (Texts{"one", "two"}));
}

TEST(Chat, NothingIsLeftForTheNextAccount) {
    Player player;
    player.HearFromBen("hello");
    player.Http.Answer("POST", Address, {.Body = "{}", .Delay = 1});
    player.Say("one");
    player.Say("two");
    player.Own.DraftFor(player.Ben) = "thr";
    // Signing on again as the same player fails the running and the waiting message but keeps
    // history and draft: "hello", "one" and "two" are 3 lines.
    player.SwitchTo(player.Mia);
    EXPECT_EQ(player.Results, (Texts{"HTTPError", "HTTPError"}));
    EXPECT_EQ(player.History().size(), 3u);
    EXPECT_EQ(player.Own.DraftFor(player.Ben), "thr");

    player.SwitchTo(player.Ben);
    EXPECT_EQ(player.Own.DraftFor(player.Ben), "");
    EXPECT_TRUE(player.Own.ChatHistories().empty());
    EXPECT_TRUE(player.Own.RecentMessages()->Messages.empty());
    EXPECT_TRUE(player.Own.RecentChatTimestamps().empty());
    // "two" was still waiting when the account was left and must not go out under the next one.
    EXPECT_EQ(player.Sent(), Texts{"one"});
}
