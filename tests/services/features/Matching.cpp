/*
 * Checks how the client asks for a match, waits for it, gets its seat and leaves again. The first
 * tests let the test backend run matches: a request is reserved and added, Reach moves client and
 * backend on together until a seat is there, and a Visitor takes that seat and plays. The later
 * ones build on Waiting, whose scripted answers keep the match from coming, so that polls,
 * refusals and cancels can be counted against the clock. What callers hear gathers in Answers,
 * while the state of the search is read from CurrentMatchRequestId and CurrentMatchReady.
 */
#include "services/features/matches/Matching.h"

#include <gtest/gtest.h>

#include <set>

#include "config/GameManager.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/social/Relations.h"
#include "services/core/PubSub.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Rewards.h"
#include "tests/support/localserver/TwoPlayers.h"
#include "tests/support/localserver/Visitor.h"

namespace {

// Mia plays through the full client in Root, while Ben's calls go straight to the backend with
// CallAs. Nothing polls on Ben's behalf, so a test has to ask for his seat itself.
class MatchingClient : public TwoPlayers {
public:
    // The leading colons are needed: the member takes the name of its class, and a plain use of
    // that name here would change its meaning within the class.
    Ref<::Matching> Matching = Root->Matching;
    std::vector<std::string> Answers;

    // The callback holds this, so the client has to outlive the requests it is given to. It notes
    // the name of the result code, such as "Ok".
    Matching::MatchRequested Note() {
        return [this](const ClientMatchRequestResult& answer) { Answers.push_back(ToString(answer.resultCode)); };
    }
    void Add(MatchType type = MatchType::Solo, MatchMode mode = MatchMode::PracticeBattle,
             const std::string& friendOuid = {}) {
        Matching->MatchRequestAdd({.deckId = 1,
                                   .matchType = type,
                                   .matchMode = mode,
                                   .aiDifficulty = IAiDifficulty::Novice,
                                   .matchSeed = 7,
                                   .friendOuid = friendOuid},
                                  Note());
    }
    // From Ben's own client. Answers the request with its id.
    JsonValue AddAsBen(MatchType type, MatchMode mode, JsonValue request = {}) {
        // The id from reserve must be in the request before add is called. The same record is
        // returned because a later refresh has to carry that id as well.
        request.Set("requestId", CallAs(Ben, EndpointType::Matching, "reserve", {})["requestId"])
            .Set("deckId", 1)
            .Set("matchType", static_cast<int>(type))
            .Set("matchMode", static_cast<int>(mode));
        EXPECT_EQ(CallAs(Ben, EndpointType::Matching, "add", request)["resultCode"].AsInt(), 0);
        return request;
    }
    // Asks just once, so the match must have been made by then: call it after Backend.Update or a
    // successful Reach.
    JsonValue SeatOfBen(const JsonValue& request) {
        return CallAs(Ben, EndpointType::Matching, "refresh", request)["gameReadyPlayerClient"];
    }
    // While the backend's matches go on.
    bool Reach(const std::function<bool()>& isSo) {
        // The backend moves on before the condition is tested, so isSo sees the result of the same
        // step.
        return RunUntil([&] {
            Backend.Update();
            return isSo();
        });
    }
    bool IsReady() const { return Matching->CurrentMatchReady() != nullptr; }
    JsonValue Seat() const { return AsJson(*Matching->CurrentMatchReady()); }
    // Turns the client's record into the same form as Ben's raw answer, so that Visitor can take
    // either.
    static JsonValue AsJson(const MatchReady& seat) { return JsonValue::Parse(Json::Write(seat)); }
};

}  // namespace

TEST(Matching, PlaysTheComputerAtARealMatchServer) {
    MatchingClient client;
    client.Add();
    ASSERT_TRUE(client.Reach([&] { return client.IsReady() && !client.Answers.empty(); }));
    EXPECT_EQ(client.Answers, std::vector<std::string>{"Ok"});
    EXPECT_EQ(client.Seat()["requestId"].AsText(), client.Matching->CurrentMatchRequestId());

    Visitor player(client.Seat());
    // Playing is part of the condition: each step lets the visitor act, or the turns would not go
    // on.
    EXPECT_TRUE(client.Reach([&] {
        player.Play();
        return player.TurnCount >= 4;
    }));
    ASSERT_EQ(player.Welcomes.size(), 1u);
    // Add asks for Novice, and this is how it must reach the match server.
    EXPECT_EQ(player.Welcomes[0]->retry_info().ai_difficulty(), 1);
}

TEST(Matching, BringsFriendsTogether) {
    MatchingClient client;
    client.BecomeFriends();
    JsonValue challenge;
    // Set up before Ben's request, because the push is expected as soon as AddAsBen returns,
    // without any time running.
    PubSub::AddPushHandler("challenge",
                           [&](auto&, const std::string& message) { challenge = JsonValue::Parse(message); });

    const JsonValue request =
        client.AddAsBen(MatchType::Challenge, MatchMode::None, JsonValue().Set("friendOuid", client.Mia));
    EXPECT_EQ(challenge["ouid"].AsText() + challenge["type"].AsText(), client.Ben + "request");
    // Mia takes up the challenge by naming Ben in a request of her own. The two are brought
    // together although their modes differ.
    client.Add(MatchType::Challenge, MatchMode::PracticeBattle, client.Ben);
    ASSERT_TRUE(client.Reach([&] { return client.IsReady(); }));

    Visitor mia(client.Seat());
    Visitor ben(client.SeatOfBen(request));
    EXPECT_TRUE(client.Reach([&] {
        mia.Play();
        ben.Play();
        return mia.TurnCount >= 3 && ben.TurnCount >= 3;
    }));
    EXPECT_NE(mia.Welcomes[0]->player_instance_id(), ben.Welcomes[0]->player_instance_id());
    // Ben asks who Mia's opponent is, and the answer is Ben himself.
    const JsonValue answer =
        client.CallAs(client.Ben, EndpointType::Matching, "requestOpponent", JsonValue().Set("friendOuid", client.Mia));
    EXPECT_EQ(answer["opponentOuid"].AsText(), client.Ben);
}

TEST(Matching, PairsNobodyWithAPlayerWhoIsGone) {
    MatchingClient client;
    client.AddAsBen(MatchType::Multi, MatchMode::PracticeBattle);
    // Ben's request is never refreshed, and after 31 of silence he must count as gone.
    client.Run(31);

    client.Add(MatchType::Multi);
    client.Run(1);
    // "Ok" only means that the request was taken; it does not promise an opponent.
    EXPECT_EQ(client.Answers, std::vector<std::string>{"Ok"});
    client.Backend.Update();
    client.Run(6);
    EXPECT_FALSE(client.IsReady());
}

TEST(Matching, LetsFriendsWatch) {
    MatchingClient client;
    const JsonValue request = client.AddAsBen(MatchType::Solo, MatchMode::PracticeBattle);
    client.Backend.Update();
    Visitor ben(client.SeatOfBen(request));

    std::optional<MatchReady> seat;
    std::vector<std::string> answers;
    auto watch = [&](const ClientSpectateRequestResult& answer) {
        // Noted before the early return, as a refusal brings no seat but still has to be seen.
        answers.push_back(ToString(answer.resultCode));
        if (!answer.gameReadyPlayerClient)
            return;
        EXPECT_TRUE(client.Matching->IsExpected(*answer.gameReadyPlayerClient));
        seat = *answer.gameReadyPlayerClient;
    };
    // The two are not friends yet, so this attempt is turned down.
    client.Matching->MatchRequestSpectate(client.Ben, watch);
    client.Run(1);
    EXPECT_EQ(answers, std::vector<std::string>{"BadParameters"});

    client.BecomeFriends();
    client.Backend.Presences[client.Ben] = {};
    // The second attempt is refused at once while the first is still under way, which is why
    // "InternalError" comes before "Ok".
    client.Matching->MatchRequestSpectate(client.Ben, watch);
    client.Matching->MatchRequestSpectate(client.Ben, watch);
    client.Run(1);
    EXPECT_EQ(answers, (std::vector<std::string>{"BadParameters", "InternalError", "Ok"}));
    ASSERT_TRUE(seat);
    // The seat was expected while the callback ran, but no longer afterwards. Watching does not
    // count as seeking a match either.
    EXPECT_FALSE(client.Matching->IsExpected(*seat) || client.Matching->IsLocalPlayerMatching());
    Visitor spectator(MatchingClient::AsJson(*seat), "spectatorId");
    EXPECT_TRUE(client.Reach([&] {
        ben.Play();
        spectator.Play();
        return !spectator.Welcomes.empty();
    }));
    EXPECT_TRUE(spectator.Welcomes[0]->is_spectating());
}

TEST(Matching, ShowsRanksAndLetsAFriendOfBothSeeBothHands) {
    MatchingClient client;
    const std::string zoe = LocalServer::Accounts::Add(client.Backend, "Zoe", "Secret12");
    const JsonValue request = client.AddAsBen(MatchType::Multi, MatchMode::VersusBattle);
    client.Add(MatchType::Multi, MatchMode::VersusBattle);
    ASSERT_TRUE(client.Reach([&] { return client.IsReady(); }));
    Visitor mia(client.Seat());
    Visitor ben(client.SeatOfBen(request));

    JsonValue answer;
    for (const std::string& player : {client.Mia, client.Ben}) {
        // In the first round nothing has been asked yet. In the second it shows that a friend of
        // Mia alone gets no seat; only after Ben is added may the answer hold one.
        EXPECT_TRUE(answer["gameReadyPlayerClient"].IsNull());
        LocalServer::Relations(client.Backend).Add(LocalServer::Relations::Kind::Friend, zoe, player);
        client.Backend.Presences[player] = {};
        answer = client.CallAs(zoe, EndpointType::Matching, "dualspectate",
                               JsonValue().Set("friendOuidA", client.Mia).Set("friendOuidB", client.Ben));
    }
    Visitor spectator(answer["gameReadyPlayerClient"], "spectatorId");
    // Both players of the intro are awaited before the first of them is read below.
    ASSERT_TRUE(client.Reach([&] {
        spectator.Play();
        return spectator.Intro.match_intro_players_size() == 2;
    }));
    EXPECT_TRUE(spectator.Welcomes[0]->is_dual_spectating());
    EXPECT_EQ(spectator.Intro.match_intro_players(0).rank(), 12);
}

TEST(Matching, TakesTheSeedOfTestersOnly) {
    for (bool isTester : {false, true}) {
        MatchingClient client;
        // Must be set before the request, since the backend decides by the account whether the
        // seed counts.
        client.Backend.ChangeAccount(client.Ben).allowTP = isTester;
        // Three matches ask for the same seed. If it is heeded, the three equal hands leave one
        // entry in the set; otherwise two or three remain. A third match makes it less likely that
        // chance alone deals equal hands.
        std::set<std::vector<int32_t>> hands;
        for (int i = 0; i < 3; i++) {
            const JsonValue request =
                client.AddAsBen(MatchType::Solo, MatchMode::PracticeBattle, JsonValue().Set("matchSeed", 7));
            client.Backend.Update();
            Visitor ben(client.SeatOfBen(request));
            ASSERT_TRUE(client.Reach([&] {
                ben.Play();
                return !ben.OpeningHand.empty();
            }));
            hands.insert(ben.OpeningHand);
        }
        EXPECT_EQ(hands.size() == 1, isTester);
    }
}

TEST(Matching, LeadsBackIntoAMatchAfterARestart) {
    MatchingClient client;
    client.Add();
    ASSERT_TRUE(client.Reach([&] { return client.IsReady(); }));
    // Copied now, because the restart takes the seat away and the id is needed for the comparison
    // later.
    const std::string matchId = client.Matching->CurrentMatchReady()->matchId;
    client.Root->OnRebootApplication();
    EXPECT_FALSE(client.IsReady());

    std::vector<std::string> answers;
    auto note = [&](const ClientMatchRejoinResult& answer) {
        answers.push_back(answer.gameReadyPlayerClient ? answer.gameReadyPlayerClient->matchId : "none");
    };
    // Of two attempts before signing on, one is turned down with "none" and the other is kept. No
    // rejoin call may go out until the client has signed on, and then the old match comes back.
    client.Matching->AttemptRejoin(note);
    client.Matching->AttemptRejoin(note);
    client.Step();
    EXPECT_TRUE(client.Calls(EndpointType::Matching, "rejoin").empty());
    client.SignOn();
    client.Run(1);
    EXPECT_EQ(answers, (std::vector<std::string>{"none", matchId}));
    EXPECT_TRUE(client.IsReady());

    // Once the player has declined, a further attempt finds no match to return to.
    client.Matching->DenyRejoin();
    client.Run(1);
    client.Matching->AttemptRejoin(note);
    client.Run(1);
    EXPECT_EQ(answers.back(), "none");
}

// --- The client alone ---

namespace {

// The backend has no match yet, and answers as it is told.
class Waiting : public MatchingClient {
public:
    // Only add and refresh are scripted; reserve still reaches the test backend. The answer to
    // refresh holds no seat, so the search goes on until a test changes it.
    Waiting() {
        AnswerTo("add", R"({"requestId": "1", "poolName": "pool", "refreshPeriodSeconds": 3})");
        AnswerTo("refresh", R"({"estimatedWaitSeconds": 20})");
    }

    void AnswerTo(const char* action, const char* body) {
        Http.Answer("POST", std::string("/Matching/") + action, {.Body = body});
    }
    // Each refusal is used up by one refresh, after which the standing answer applies again.
    void RefuseNext(int count) {
        for (int i = 0; i < count; i++)
            AnswerOnce("/Matching/refresh", {.Body = Refusal(ResultCode::MatchRefreshFailed)});
    }
    size_t Count(const char* action) const { return Calls(EndpointType::Matching, action).size(); }
};

}  // namespace

TEST(Matching, AsksAgainAfterThePeriodOfTheBackend) {
    struct Case {
        int Told;
        int Kept;
    };
    // A period below 3 is raised to 3, while a longer one is kept. For 9, no poll may have gone
    // out at 8.8, and exactly one by 9.3.
    for (const Case& row : {Case{0, 3}, Case{2, 3}, Case{3, 3}, Case{9, 9}}) {
        Waiting client;
        client.AnswerTo("add", JsonValue().Set("refreshPeriodSeconds", row.Told).Write().c_str());
        client.Add();
        client.Run(row.Kept - 0.2);
        EXPECT_EQ(client.Matching->CurrentMatchRefreshPeriodSeconds(), row.Kept);
        EXPECT_EQ(client.Count("refresh"), 0u) << row.Told;
        client.Run(0.5);
        EXPECT_EQ(client.Count("refresh"), 1u) << row.Told;
        EXPECT_EQ(client.Matching->EstimatedWaitSeconds(), 20);
    }
}

TEST(Matching, GivesUpAfterThreeRefusalsInARow) {
    Waiting client;
    client.Add();
    client.RefuseNext(2);
    client.Run(6);
    EXPECT_EQ(client.Count("refresh"), 2u);
    // Polls at 3, 6 and 9 would make only two by now, so a refusal has to bring the next poll
    // forward.
    client.Run(2);
    EXPECT_EQ(client.Count("refresh"), 3u);
    // The third poll got a proper answer, which starts the count of refusals anew. It therefore
    // takes three more to end the search.
    EXPECT_NE(client.Matching->CurrentMatchRequestId(), "");
    client.RefuseNext(3);
    client.Run(8);
    EXPECT_EQ(client.Matching->CurrentMatchRequestId(), "");
    // The search ends on the client's side alone; no cancel is sent for it.
    EXPECT_EQ(client.Count("cancel"), 0u);
    EXPECT_EQ(client.Player.Seen.back(), "error MatchRefreshFailed");

    // A new request starts with a clean count, so two refusals do not end it.
    client.Add();
    client.RefuseNext(2);
    client.Run(8);
    EXPECT_NE(client.Matching->CurrentMatchRequestId(), "");
}

// The backend has heard the cancel, but its answer is late.
TEST(Matching, TellsOfNoRefusalOnceItIsCancelled) {
    Waiting client;
    client.Add();
    client.Run(1);
    // The answer takes longer than the 10 that run below, so all three refusals arrive while the
    // cancel is still open.
    client.Http.Answer("POST", "/Matching/cancel", {.Body = "{}", .Delay = 12});
    client.Matching->MatchRequestCancel();
    client.RefuseNext(3);
    client.Run(10);
    EXPECT_EQ(client.Count("refresh"), 3u);
    EXPECT_EQ(client.Matching->CurrentMatchRequestId(), "");
    EXPECT_EQ(std::ranges::count(client.Player.Seen, "error MatchRefreshFailed"), 0);
}

TEST(Matching, SeeksOnWhileTheBackendIsNotHeard) {
    // None of these replies carries a result code: a broken line, two server errors and a page
    // that is no JSON. Unlike refusals they do not count towards giving up, even over 120.
    for (const ServerReply& reply : {ServerReply{.Status = 0}, ServerReply{.Status = 500}, ServerReply{.Status = 503},
                                     ServerReply{.Body = "<html>Please pay first</html>"}}) {
        Waiting client;
        client.Add();
        // A copy, not a reference, so that the scripted answer can be undone when the line comes
        // back.
        const HttpHandlers usual = client.Http.Handlers;
        client.Http.Answer("POST", "/Matching/refresh", reply);
        client.Run(120);
        client.Http.Handlers = usual;
        client.Run(10);
        EXPECT_NE(client.Matching->CurrentMatchRequestId(), "") << reply.Status;
    }
}

TEST(Matching, TakesOnlyTheMatchThatItAskedFor) {
    Waiting client;
    client.Add();
    client.Run(1);
    const std::string id = client.Matching->CurrentMatchRequestId();
    // Pushes are untrusted input: one for another request and one that cannot be parsed must both
    // leave the search as it is.
    auto push = [&](const std::string& payload) { PubSub::CallHandlers("matchready", payload); };
    push(R"({"requestId": "another", "ip": "127.0.0.1"})");
    push("no record");
    EXPECT_FALSE(client.IsReady());

    auto answer = [&](const char* ip) {
        JsonValue ready = JsonValue().Set("requestId", id).Set("ip", ip);
        client.AnswerTo("refresh", JsonValue().Set("gameReadyPlayerClient", ready).Write().c_str());
        // Longer than one period of 3, so a poll is sure to fetch the new answer. A seat without
        // an address is no seat yet.
        client.Run(3.5);
    };
    answer("");
    EXPECT_FALSE(client.IsReady());
    answer("127.0.0.1");
    EXPECT_TRUE(client.IsReady());
    // With the seat in hand the polling stops, so the number may not grow.
    size_t count = client.Count("refresh");
    client.Run(10);
    EXPECT_EQ(client.Count("refresh"), count);
    // Whoever reads the log must not get into the match.
    EXPECT_FALSE(client.HasLogged(id));

    // Too late to cancel: the seat stays and the backend is not even asked.
    client.Matching->MatchRequestCancel();
    client.Run(1);
    EXPECT_TRUE(client.IsReady());
    EXPECT_EQ(client.Count("cancel"), 0u);
}

TEST(Matching, CancelsUntilTheMatchHasBegun) {
    Waiting client;
    client.Add();
    client.Run(1);
    const std::string id = client.Matching->CurrentMatchRequestId();
    // The backend refuses the first cancel, so the id has to be kept. Without it the second
    // attempt could not name the request.
    client.AnswerOnce("/Matching/cancel", {.Body = ClientWithBackend::Refusal(ResultCode::MatchFailedCancel)});
    client.Matching->MatchRequestCancel();
    client.Run(1);
    EXPECT_EQ(client.Matching->CurrentMatchRequestId(), id);

    client.Matching->MatchRequestCancel();
    client.Run(1);
    EXPECT_EQ(client.Calls(EndpointType::Matching, "cancel").at(1)["requestId"].AsText(), id);
    EXPECT_EQ(client.Matching->CurrentMatchRequestId(), "");
}

TEST(Matching, AnswersEveryCallerOnce) {
    using Texts = std::vector<std::string>;
    Waiting client;
    client.Add();
    client.Add();
    // The second request is refused at once, while the first still waits for its answer.
    EXPECT_EQ(client.Answers, Texts{"InternalError"});
    client.Matching->MatchRequestCancel();
    // Cancelling answers the first caller before any time has run. As the request was not yet
    // added, neither an add nor a cancel goes out afterwards.
    EXPECT_EQ(client.Answers, (Texts{"InternalError", "InternalError"}));
    client.Run(1);
    EXPECT_EQ(client.Answers.size(), 2u);
    EXPECT_EQ(client.Count("add") + client.Count("cancel"), 0u);

    // A refusal at either step, add or reserve, ends the search and hands the backend's own code
    // to the caller.
    client.AnswerOnce("/Matching/add", {.Body = ClientWithBackend::Refusal(ResultCode::SeasonRolloverRequired)});
    client.Add();
    client.Run(1);
    EXPECT_EQ(client.Matching->CurrentMatchRequestId(), "");
    client.AnswerOnce("/Matching/reserve", {.Body = ClientWithBackend::Refusal(ResultCode::MatchReserveFailed)});
    client.Add();
    client.Run(1);
    EXPECT_EQ(client.Answers,
              (Texts{"InternalError", "InternalError", "SeasonRolloverRequired", "MatchReserveFailed"}));
    EXPECT_EQ(client.Player.Seen.back(), "unavailable Matching");

    client.Add();
    client.Root->OnRebootApplication();
    client.Run(1);
    // A restart drops the waiting caller without an answer, so the count stays at 4.
    EXPECT_EQ(client.Answers.size(), 4u);
}

TEST(Matching, AnswersChallenges) {
    Waiting client;
    client.BecomeFriends();
    // Returns the number of answers sent so far. If it does not rise between two calls, the client
    // has held the later one back.
    auto respond = [&](const char* type) {
        client.Matching->MatchChallengeRespond(client.Ben, type);
        client.Run(0.1);
        return client.Count("respondchallenge");
    };
    EXPECT_EQ(respond("cancel"), 1u);
    EXPECT_EQ(respond("request"), 1u) << "That is no answer.";
    // While the player seeks a match, a cancel would end that one.
    client.Add();
    EXPECT_EQ(respond("busy"), 2u);
    EXPECT_EQ(respond("cancel"), 2u);
    EXPECT_EQ(client.Answers, std::vector<std::string>{"Ok"});

    client.Add();
    EXPECT_EQ(respond("accept"), 3u);
    // The second request has no answer yet when the accept goes out; the cancel below then
    // supplies it at once.
    EXPECT_EQ(client.Answers.size(), 1u);
    client.Matching->MatchRequestCancel();
    EXPECT_EQ(client.Answers.back(), "InternalError");
}

TEST(Matching, IsPlayedWithTheDeckThatThePlayerSees) {
    for (bool isSaved : {true, false}) {
        Waiting client;
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        Inventory& inventory = *client.Root->Inventory;
        inventory.Refresh();
        client.Run(1);
        // Leaves a change that the backend has not seen, so the search has to wait for the save
        // before it may reserve.
        inventory.RenameDeck(1, "Mine");
        // Both first attempts to save fail. After a broken line the match must still go ahead, but
        // after a 500 it must not, as it would be played with a deck other than the one shown.
        client.AnswerOnce("/Inventory/saveDeck_v2", {.Status = isSaved ? 0 : 500});
        client.Add();
        client.Run(0.5);
        EXPECT_EQ(client.Count("reserve"), 0u);
        client.Run(3);
        EXPECT_EQ(client.Count("add"), isSaved ? 1u : 0u);
        EXPECT_EQ(client.Answers, std::vector<std::string>{isSaved ? "Ok" : "InternalError"});
        EXPECT_EQ(client.Matching->IsLocalPlayerMatching(), isSaved);
    }
}

TEST(Matching, ClaimsOlderRewardsFirst) {
    Waiting client;
    // The refresh makes the reward known to the client, which is what holds up the next request.
    auto reward = [&] {
        LocalServer::PendingRewards::Add(
            client.Backend, client.Mia, LocalServer::PendingRewards::Source::Game,
            {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 5, RewardContainerType::None)});
        client.Root->Rewards->Refresh();
        client.Run(1);
    };
    reward();
    client.Add();
    EXPECT_EQ(client.Count("reserve"), 0u);
    client.Run(3);
    EXPECT_EQ(client.Calls(EndpointType::Rewards, "acceptReward").size(), 1u);
    EXPECT_EQ(client.Answers, std::vector<std::string>{"Ok"});

    reward();
    client.Add();
    // Cancelled while the reward is still being claimed. The end of the claim must not start the
    // search after all, so reserve stays at the one call from the first round.
    client.Matching->MatchRequestCancel();
    client.Run(3);
    EXPECT_EQ(client.Answers.back(), "InternalError");
    EXPECT_EQ(client.Count("reserve"), 1u);
}
