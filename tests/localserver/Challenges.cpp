/*
 * Tests challenges between friends, the search for an opponent and chat, by calling the backend as
 * its clients do. The fixture replaces two hooks of the backend: one answers from Away who is
 * connected, the other writes each push into Heard. A test sets Away, makes calls, lets time pass
 * with Wait or Backend.Update, and compares TakeHeard with the exact news expected, so an extra
 * push fails it as much as a missing one.
 */
#include <set>

#include <gtest/gtest.h>

#include "localserver/social/Relations.h"
#include "tests/localserver/LocalTown.h"

using Kind = LocalServer::Relations::Kind;

namespace {

// Mia and Ben are friends.
class BackendChallenges : public LocalTown, public testing::Test {
protected:
    BackendChallenges() {
        Relations.Add(Kind::Friend, Mia, Ben);
        Backend.IsConnected = [this](const std::string& ouid) { return !Away.contains(ouid); };
        Backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
            // Pushes of type challenge say what happened only in their payload, so its own type is
            // noted for them: a request to Ben becomes "Ben:request ".
            const std::string news = type == "challenge" ? JsonValue::Parse(payload)["type"].AsText() : type;
            Heard += (ouid == Mia ? "Mia:" : "Ben:") + news + " ";
        };
    }
    ResultCode Challenge(const std::string& own, const std::string& other) {
        return Ask(own, MatchType::Challenge, MatchMode::None, JsonValue().Set("friendOuid", other));
    }
    // For anybody's match on the ladder. Answers what "refresh" names the request by.
    JsonValue Search(const std::string& ouid) {
        // The answer holds the requestId; Set adds the rest to the same object, so what is
        // returned can be sent again whole.
        JsonValue request = Call(ouid, EndpointType::Matching, "reserve", {});
        request.Set("deckId", 1).Set("matchType", static_cast<int>(MatchType::Multi));
        Call(ouid, EndpointType::Matching, "add", request.Set("matchMode", static_cast<int>(MatchMode::VersusBattle)));
        return request;
    }
    // Empties the log too, so the next look at it sees only later news.
    std::string TakeHeard() { return std::exchange(Heard, ""); }

    LocalServer::Relations Relations{Backend};
    std::set<std::string> Away;
    std::string Heard;
};

}  // namespace

TEST_F(BackendChallenges, WhoCannotPlayNowIsNoMistakeOfTheChallenger) {
    Away = {Ben};
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::ChallengeFriendInMatch);
    // Players don't hear the reason of every refusal.
    EXPECT_TRUE(Client.HasLogged("/Matching/add is refused: ChallengeFriendInMatch"));
    // Ben is connected again but then blocks Mia, and she gets the same answer as when he was
    // away.
    Away = {};
    Relations.Add(Kind::Blocked, Ben, Mia);
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::ChallengeFriendInMatch);
    EXPECT_EQ(TakeHeard(), "");
    // Without the friendship the request itself is wrong, which has another code.
    Relations.Remove(Kind::Friend, Mia, Ben);
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::BadParameters);
}

TEST_F(BackendChallenges, ALineToWhoHasGoneIsNotSent) {
    const JsonValue line = JsonValue().Set("toOuid", Ben).Set("message", "Are you there?");
    EXPECT_EQ(ResultOf(Mia, EndpointType::Profile, "sendChatMessage", line), ResultCode::Ok);
    Away = {Ben};
    EXPECT_NE(ResultOf(Mia, EndpointType::Profile, "sendChatMessage", line), ResultCode::Ok);
    EXPECT_EQ(TakeHeard(), "Ben:chatmessage ");
}

TEST_F(BackendChallenges, WhoIsBlockedIsNotToldSo) {
    Relations.Add(Kind::Blocked, Ben, Mia);
    const JsonValue line = JsonValue().Set("toOuid", Ben).Set("message", "Are you there?");
    EXPECT_EQ(ResultOf(Mia, EndpointType::Profile, "sendChatMessage", line), ResultCode::Ok);
    // The block remains while the friendship ends, so that asking for friendship is the next thing
    // to be answered as if it had worked.
    Relations.Remove(Kind::Friend, Mia, Ben);
    const JsonValue request = JsonValue().Set("ouids", JsonValue::List{Ben});
    const JsonValue answer = Call(Mia, EndpointType::Beam, "social/v3/friends/requests", request);
    EXPECT_EQ(answer["response_list"][0]["message"].AsText(), "ok");
    EXPECT_EQ(TakeHeard(), "");
}

TEST_F(BackendChallenges, EndWhenTheFriendHasGoneForLong) {
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::Ok);
    Away = {Ben};
    // Who is back within ten seconds is not missed.
    Wait(8);
    Away = {};
    // Eight seconds away and eight back make sixteen, yet the absence ended in time, so Mia hears
    // nothing.
    Wait(8);
    EXPECT_EQ(TakeHeard(), "Ben:request ");
    Away = {Ben};
    Wait(20);
    EXPECT_EQ(TakeHeard(), "Mia:busy ");
}

TEST_F(BackendChallenges, EndWhenTheChallengerFallsSilent) {
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::Ok);
    // Her client would ask after the match every few seconds.
    Wait(40);
    EXPECT_EQ(TakeHeard(), "Ben:request Ben:cancel ");
}

TEST_F(BackendChallenges, WhoHasStartedTheGameAnewIsNobodysOpponent) {
    Search(Mia);
    // Stands for a client that starts again: it ends the search, so Ben finds nobody a moment
    // later.
    Call(Mia, EndpointType::Matching, "rejoin", {});
    Search(Ben);
    Wait(1);
    EXPECT_EQ(TakeHeard(), "");
}

TEST_F(BackendChallenges, WhoseLineWasCutIsAnOpponentOnceTheClientIsHeardAgain) {
    Search(Ben);
    Away = {Mia};
    const JsonValue request = Search(Mia);
    Wait(1);
    Away = {};
    Wait(1);
    EXPECT_EQ(TakeHeard(), "");
    // Being connected again was not enough; the request has to be heard of once more, under the
    // same requestId.
    Call(Mia, EndpointType::Matching, "refresh", request);
    Wait(1);
    EXPECT_EQ(TakeHeard(), "Ben:matchready Mia:matchready ");
}

TEST_F(BackendChallenges, WhoWasAwayAtTheEndIsToldOnce) {
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::Ok);
    EXPECT_EQ(Challenge(Ben, Mia), ResultCode::Ok);
    Backend.Update();
    ASSERT_TRUE(MeetInTheMatch());
    // What they sent last would count as news if the host read it after the clock has been set forward.
    Client.RunUntil([this, left = 200]() mutable {
        // Counts 200 rounds down to zero and stops in the next, which gives the host time to read.
        Backend.Update();
        return left-- == 0;
    });
    // Until the host takes both for lost.
    Wait(40);
    EXPECT_TRUE(Backend.HasMatches());
    Call(Ben, EndpointType::Matching, "rejoindeny", {});
    Wait(1);
    // Asking clears the mark, so the same question answers true once and false after that.
    auto hasMissedEnd = [&](const std::string& ouid) {
        return Call(ouid, EndpointType::Matching, "rejoin", {})["hasMissedEnd"].AsBool();
    };
    EXPECT_TRUE(hasMissedEnd(Mia));
    EXPECT_FALSE(hasMissedEnd(Mia));
    // Also long after it.
    Wait(100);
    EXPECT_FALSE(Backend.HasMatches());
    EXPECT_TRUE(hasMissedEnd(Ben));
    EXPECT_FALSE(hasMissedEnd(Ben));
}

TEST_F(BackendChallenges, WhatComesLateEndsNoLaterOne) {
    std::string challengeId;
    // The capture copies the hook before it is replaced, so the log goes on as usual.
    Backend.Push = [&, usual = Backend.Push](auto& ouid, auto& type, auto& payload) {
        const std::string id = JsonValue::Parse(payload)["challengeId"].AsText();
        challengeId = id.empty() ? challengeId : id;
        usual(ouid, type, payload);
    };
    auto challenge = [&] {
        const JsonValue request = Call(Mia, EndpointType::Matching, "reserve", {});
        Call(Mia, EndpointType::Matching, "add",
             JsonValue(request)
                 .Set("deckId", 1)
                 .Set("matchType", static_cast<int>(MatchType::Challenge))
                 .Set("friendOuid", Ben));
        return JsonValue().Set("requestId", request["requestId"]).Set("friendOuid", Ben);
    };
    const JsonValue first = challenge();
    // Must be made before the second challenge, while challengeId still holds the first one's id.
    const JsonValue decline = JsonValue().Set("friendOuid", Mia).Set("type", "decline").Set("challengeId", challengeId);
    challenge();
    EXPECT_EQ(TakeHeard(), "Ben:request Ben:cancel Ben:request ");
    // Both the decline and the cancel name the first challenge, which the second has replaced; the
    // second must survive them.
    Call(Ben, EndpointType::Matching, "respondchallenge", decline);
    Call(Mia, EndpointType::Matching, "cancel", first);
    EXPECT_EQ(TakeHeard(), "");
    Call(Ben, EndpointType::Matching, "respondchallenge", JsonValue(decline).Set("challengeId", challengeId));
    EXPECT_EQ(TakeHeard(), "Mia:decline ");
}

TEST_F(BackendChallenges, LeavingAnEarlierMatchEndsNoLaterOne) {
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::Ok);
    EXPECT_EQ(Challenge(Ben, Mia), ResultCode::Ok);
    Backend.Update();
    // The matchId names another match, so Mia keeps her seat in this one.
    Call(Mia, EndpointType::Matching, "rejoindeny?matchId=another", {});
    Backend.Update();
    EXPECT_TRUE(Call(Mia, EndpointType::Matching, "rejoin", {}).Has("gameReadyPlayerClient"));
}

TEST_F(BackendChallenges, NothingCancelsAMatchThatIsReady) {
    EXPECT_EQ(Challenge(Mia, Ben), ResultCode::Ok);
    EXPECT_EQ(Challenge(Ben, Mia), ResultCode::Ok);
    Backend.Update();
    // Mia hears no request: Ben's challenge back answers hers and makes the match.
    EXPECT_EQ(TakeHeard(), "Ben:request Mia:matchready Ben:matchready ");
    const JsonValue seat = Call(Mia, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"];
    EXPECT_EQ(ResultOf(Mia, EndpointType::Matching, "cancel",
                       JsonValue().Set("requestId", seat["requestId"]).Set("friendOuid", Ben)),
              ResultCode::MatchFailedCancel);
    Wait(1);
    // Ben still has the same match as Mia's seat names, so the refused cancel changed nothing.
    EXPECT_EQ(Call(Ben, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]["matchId"], seat["matchId"]);
    EXPECT_EQ(TakeHeard(), "");
}
