/*
 * Watches which states a client posts over simulated time, when it repeats or retries them, and
 * how a friend's state is read. Player keeps a reference to the client's Presence and a position
 * in the recorded calls. Tests set a state, let time run and take the new posts, so each check
 * covers the time since the last take.
 */
#include "services/core/social/Presence.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "tests/support/localserver/TwoPlayers.h"

using Status = Presence::UserPresence;

namespace {

struct Player : TwoPlayers {
    Player() : Own(*Root->Presence) {}

    // The states that were posted since the last call.
    std::vector<Status> TakePosts() {
        auto bodies = Calls(EndpointType::Beam, "presence/v1/presence");
        std::vector<Status> posts;
        // custom_data is a JSON text inside the JSON body, so it is parsed a second time. _taken
        // moves past each post, which is therefore handed out once.
        for (; _taken < bodies.size(); _taken++)
            posts.push_back(Json::Read<Presence::State>(bodies[_taken]["custom_data"].AsText()).Status);
        return posts;
    }

    Presence& Own;

private:
    size_t _taken = 0;
};

using Posts = std::vector<Status>;
constexpr auto Address = "/Beam/presence/v1/presence";

}  // namespace

TEST(Presence, PostsWhatIsNewAndRepeatsItBeforeItExpires) {
    Player player;
    player.Http.Answer("POST", Address, {.Body = R"({"response": {"time_to_expire": 121}})"});
    player.Run(1);
    EXPECT_EQ(player.TakePosts(), Posts{});

    player.Own.SetPresence(Status::online);
    player.Run(1);
    EXPECT_EQ(player.TakePosts(), Posts{Status::online});
    auto headers = player.Http.RequestsTo(Address).back().Headers;
    EXPECT_EQ(headers.size(), 5u);
    EXPECT_EQ(headers[0].Value, player.Root->AuthData()->sessionToken);

    player.Own.SetPresence(Status::online);
    // Somebody sets the clock back.
    DateTime::AdvanceForTest(TimeSpan::FromDays(-1));
    // A repeat is due after about half of the 121 seconds: none by second 51, one by second 61.
    // The day that the clock loses does not shift it, so the wait must not be measured by the time
    // of day.
    player.Run(50);
    EXPECT_EQ(player.TakePosts(), Posts{});
    player.Run(10);
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    EXPECT_EQ(player.TakePosts(), Posts{Status::online});

    // Setting the match id posts at once, although the status stays the same.
    player.Own.SetMatchId("");
    player.Run(0.1);
    EXPECT_EQ(player.TakePosts(), Posts{Status::online});
}

TEST(Presence, PausesHoweverSoonItExpires) {
    Player player;
    player.Http.Answer(
        "POST", Address,
        {{.Body = R"({"response": {"time_to_expire": 5}})"}, {.Body = R"({"response": {"time_to_expire": 1}})"}});
    player.Own.SetPresence(Status::online);
    // A life of 5 seconds gives a pause of 2, and one of 1 second still a pause of 1. Each round
    // looks shortly before the next post is due and finds just the previous one.
    for (double pause : {2, 1}) {
        player.Run(pause - 0.2);
        EXPECT_EQ(player.TakePosts().size(), 1u);
        player.Run(0.3);
    }
    EXPECT_EQ(player.TakePosts().size(), 1u);
}

TEST(Presence, WaitsLongerAfterEachFailure) {
    Player player;
    // The first four replies all count as failures, including those that arrive but cannot be read
    // or name no expiry.
    player.Http.Answer("POST", Address,
                       {{.Status = 500},
                        {.Status = 500},
                        {.Body = "<html>"},
                        {.Body = "{}"},
                        {.Body = R"({"response": {"time_to_expire": 60}})"},
                        {.Status = 500}});
    player.Own.SetPresence(Status::online);
    player.Run(0.1);
    // The pause doubles from 5 to 40 seconds. Half of it must bring nothing; 0.5 + 0.6 = 1.1 times
    // the pause is enough to see the next attempt.
    for (double pause : {5, 10, 20, 40}) {
        EXPECT_EQ(player.TakePosts().size(), 1u);
        player.Run(pause * 0.5);
        EXPECT_EQ(player.TakePosts(), Posts{}) << pause;
        player.Run(pause * 0.6);
    }
    EXPECT_EQ(player.TakePosts().size(), 1u);

    player.Own.SetPresence(Status::idle);
    player.Run(0.1);
    player.Own.SetPresence(Status::instore);
    // The success in between has reset the pause, so after this failure it is 5 seconds again
    // instead of growing on from 40.
    player.Run(5.1);
    EXPECT_EQ(player.TakePosts(), (Posts{Status::idle, Status::instore}));
}

TEST(Presence, TheNextSessionDoesNotWaitForTheFailuresOfTheLast) {
    Player player;
    player.Http.Answer("POST", Address, {.Status = 401});
    player.Own.SetPresence(Status::online);
    player.Run(100);
    // 100 seconds of refusals may have stretched the pause; it must not hold back what is posted
    // in Ben's session.
    player.SwitchTo(player.Ben);
    player.Http.Answer("POST", Address, {.Body = R"({"response": {"time_to_expire": 60}})"});
    player.Run(1);
    player.TakePosts();
    player.Own.SetPresence(Status::online);
    player.Run(0.1);
    EXPECT_EQ(player.TakePosts(), Posts{Status::online});
}

TEST(Presence, IsOfflineWhileAPhoneIsPaused) {
    Player player;
    player.Own.SetPresence(Status::online);
    player.Run(1);
    player.TakePosts();

    Device::SetPlatform(PlatformKind::Mobile);
    Engine::SetPaused(true);
    player.Run(0.1);
    // Resuming posts the earlier state again without a new SetPresence.
    Engine::SetPaused(false);
    player.Run(0.1);
    Device::SetPlatform(PlatformKind::Desktop);
    EXPECT_EQ(player.TakePosts(), (Posts{Status::offline, Status::online}));
}

TEST(Presence, GoesOfflineWithTheSession) {
    Player player;
    player.Own.SetPresence(Status::online);
    player.Run(1);
    player.TakePosts();

    player.SwitchTo(player.Ben);
    player.Run(1);
    EXPECT_EQ(player.TakePosts(), Posts{Status::offline});
}

TEST(Presence, GoesOfflineBeforeTheClientEnds) {
    Player player;
    player.Own.SetPresence(Status::online);
    player.Run(0.1);
    // The offline post still has to leave after this call, yet it must not keep the engine from
    // ending.
    Engine::Quit();
    player.Run(1);
    EXPECT_EQ(player.TakePosts(), (Posts{Status::online, Status::offline}));
    EXPECT_TRUE(Engine::HasEnded());
}

TEST(Presence, TellsWhatFriendsAreDoing) {
    // Numbers without a state, like -1 and Count, are read as offline.
    const struct {
        Status Status;
        bool IsInAMatch, IsAgainstPlayers, IsObserving;
        const char* Suffix;
    } cases[] = {{Status::inmatch, true, false, false, "inmatch"},
                 {Status::casualmatch, true, true, false, "battling.casual"},
                 {Status::observingevent, false, false, true, "observingevent"},
                 {Status::observingacasualmatch, false, false, true, "observingacasualmatch"},
                 // These two share a text.
                 {Status::observingaversusmatch, false, false, true, "observingamatch"},
                 {Status::observingamatch, false, false, true, "observingamatch"},
                 {static_cast<Status>(-1), false, false, false, "offline"},
                 {Status::Count, false, false, false, "offline"}};
    for (const auto& row : cases) {
        SCOPED_TRACE(ToString(row.Status));
        const Presence::State state{.Status = row.Status};
        EXPECT_EQ(Presence::IsInAMatch(state), row.IsInAMatch);
        EXPECT_EQ(Presence::IsInMPMatch(state), row.IsAgainstPlayers);
        EXPECT_EQ(Presence::IsObserving(state), row.IsObserving);
        EXPECT_EQ(Presence::GetUserPresenceLocKeySuffix(row.Status), row.Suffix);
    }
    // The search ignores case, and of the two states that share this text it gives
    // observingaversusmatch.
    EXPECT_EQ(Presence::FindUserPresenceFromSuffix("ObservingAMatch"), Status::observingaversusmatch);
    EXPECT_EQ(Presence::FindUserPresenceFromSuffix("asleep"), Status::offline);
    EXPECT_EQ(static_cast<int>(Status::observingacasualmatch), 28) << "Friends' clients send numbers.";
}

TEST(Presence, TellsWhoCanBeChallenged) {
    Player player;
    EXPECT_TRUE(Presence::CanBeSentChallenge({.Status = Status::online}));
    EXPECT_FALSE(Presence::CanBeSentChallenge({.Status = Status::online, .DoNotDisturb = true}));
    EXPECT_FALSE(Presence::CanAcceptChallenge({.Status = Status::instore}));
    for (bool isTester : {true, false}) {
        // allowTP of the player's own session decides here: with it, even an offline friend can
        // accept.
        player.Root->AuthData()->allowTP = isTester;
        EXPECT_EQ(Presence::CanAcceptChallenge({.Status = Status::offline}), isTester);
    }
}
