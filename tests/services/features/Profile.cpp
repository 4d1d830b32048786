/*
 * Tests the profile service, mostly against the local backend, with single answers replaced by
 * failures. The tests change the account on the backend or through the service, call Refresh and
 * Run to bring the profile over, and compare what the service then tells. Several of them look for
 * state that is kept on the client before or in spite of the server's answer, such as onboarding
 * steps and seen ranks. Others move the clock to reach the end of a season.
 */
#include "services/features/progress/Profile.h"

#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "localserver/matches/RankStandings.h"
#include "services/core/neighbours/OwnProfile.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/Outcome.h"
#include "tests/support/services/core/TestStartUp.h"

using Step = Profile::OnboardingProgressType;
using Texts = std::vector<std::string>;

TEST(Profile, TellsWhoThePlayerIs) {
    ClientWithBackend client;
    auto profile = client.SignOn().Profile;
    // Signing on alone does not bring the profile, however long the client runs.
    client.Run(5);
    EXPECT_FALSE(profile->IsReady());

    // While the client starts, the service asks until it has an answer.
    TestStartUp start;
    // The first request fails, so a ready profile after this run proves that the service asked
    // again by itself.
    client.AnswerOnce("/Profile/fetch", {.Status = 500});
    client.Run(5);
    start.IsStarting = false;
    EXPECT_TRUE(profile->IsReady());
    EXPECT_TRUE(profile->ProfileDescription().nickname.starts_with("Guest"));
    EXPECT_GT(profile->ProfileDescription().gold, 0);
    EXPECT_EQ(OwnProfile::Get().Describe().profile.nickname, profile->ProfileDescription().nickname);

    // A later failure must not take away the profile that is already there: the callback runs and
    // the service stays ready.
    client.AnswerOnce("/Profile/fetch", {.Status = 500});
    bool isAnswered = false;
    profile->Refresh([&] { isAnswered = true; });
    client.Run(1);
    EXPECT_TRUE(isAnswered && profile->IsReady());
    profile->OnRebootApplication();
    EXPECT_FALSE(profile->IsReady());
    // Without a profile the answer is no for every step, even for None.
    EXPECT_FALSE(profile->HasOnboardingProgress(Step::None));
}

TEST(Profile, NoFirstStepIsLost) {
    ClientWithBackend client;
    auto profile = client.SignOn().Profile;
    profile->Refresh();
    client.Run(1);
    Texts heard;
    auto hear = [&](const HTTPUtils::BaseResult& answer) { heard.push_back(ToString(answer.resultCode)); };
    // All four are sent without waiting for one another. Each has to get its own answer, and the
    // steps must not overwrite each other.
    profile->SetSeen(hear);
    profile->SetOnboardingProgress(Step::HasSeenIntroVideo, hear);
    profile->SetOnboardingProgress(Step::HasSeenEarlyVsWarning, hear);
    // Count is the end of the enum and not a step, so it is refused. The refusal comes last, in
    // the order of the calls.
    profile->SetOnboardingProgress(Step::Count, hear);
    client.Run(1);
    EXPECT_EQ(heard, (Texts{"Ok", "Ok", "Ok", "BadParameters"}));

    // The first pass reads what the service noted itself, the second what the backend saved and
    // sent back.
    for (int fetch = 0; fetch < 2; fetch++) {
        EXPECT_TRUE(profile->HasOnboardingProgress(Step::HasSeenIntroVideo));
        EXPECT_TRUE(profile->HasOnboardingProgress(Step::HasSeenEarlyVsWarning));
        // Steps are kept as bits, and shifting a 64-bit value by 64 or more is undefined in C++. A
        // step number this high must therefore be caught before the shift, and it counts as done.
        constexpr auto OfANewerBuild = static_cast<Step>(64 + static_cast<int>(Step::HasSeenIntroVideo));
        EXPECT_TRUE(profile->HasOnboardingProgress(OfANewerBuild)) << "There are only 64 bits.";
        EXPECT_FALSE(profile->HasOnboardingProgress(Step::Count));
        profile->Refresh();
        client.Run(1);
    }

    client.AnswerOnce("/Profile/setOnboardingProgress", {.Status = 500});
    profile->SetOnboardingProgress(Step::HasUnlockedMenu, hear);
    client.Run(5);
    EXPECT_EQ(heard.back(), "ClientHttpErrorUnknown");
    // The step stays done on the client although saving it failed, so the player isn't led through
    // it again.
    EXPECT_TRUE(profile->HasOnboardingProgress(Step::HasUnlockedMenu));
}

TEST(Profile, RanksAreSeenOnceThePlayerWasShownThem) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    auto profile = services.Profile;
    LocalServer::RankStandings(client.Backend, services.AuthData()->ouid)
        .AddMatch("rankedPvP", LocalServer::Outcome::Won);
    profile->Refresh();
    client.Run(1);
    // This reference is read again after SetSeen, so the service has to change the entry in place.
    // Don't put a Refresh in between, as a new profile may replace the list it points into.
    const ProfileRating& rating = profile->ProfileDescription().ratings.at(0);
    EXPECT_EQ(rating.ratingMode, "rankedPvP");
    EXPECT_EQ(rating.rankStars - rating.rankStarsSeen, 1);

    client.AnswerOnce("/Profile/setSeen", {.Status = 500});
    Texts heard;
    auto hear = [&](const HTTPUtils::BaseResult& answer) { heard.push_back(ToString(answer.resultCode)); };
    // The first call marks the stars as seen before the server answers. The second finds no
    // difference left and is answered at once, so its Ok is heard before the failure of the first.
    profile->SetSeen(hear);
    profile->SetSeen(hear);
    EXPECT_EQ(heard, Texts{"Ok"}) << "The second has nothing to add.";
    client.Run(1);
    EXPECT_EQ(heard, (Texts{"Ok", "ClientHttpErrorUnknown"}));
    // The failed request doesn't undo the mark.
    EXPECT_EQ(rating.rankStars, rating.rankStarsSeen);
}

TEST(Profile, ANewSeasonBringsTheRewardOfTheOldOne) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    auto profile = services.Profile;
    LocalServer::RankStandings(client.Backend, services.AuthData()->ouid)
        .AddMatch("rankedPvP", LocalServer::Outcome::Won);
    profile->Refresh();
    client.Run(1);
    EXPECT_NE(profile->ProfileDescription().seasonRollovers->at(0).status, RolloverStatus::Ready);

    // Forty days are enough to pass the end of the season, which makes its rollover ready.
    DateTime::AdvanceForTest(TimeSpan::FromDays(40));
    profile->Refresh();
    client.Run(1);
    EXPECT_EQ(profile->ProfileDescription().seasonRollovers->at(0).status, RolloverStatus::Ready);
    size_t rewards = client.Backend.AccountOf(services.AuthData()->ouid).rewards.size();
    // Starts with the value that the check below rules out, so the test also fails if the callback
    // never runs.
    RolloverStatus whenDone = RolloverStatus::Ready;
    // The status is read inside the callback: by then the service must already show the rollover
    // as done.
    profile->DoSeasonRollover([&](auto&&) { whenDone = profile->ProfileDescription().seasonRollovers->at(0).status; });
    client.Run(1);
    EXPECT_NE(whenDone, RolloverStatus::Ready);
    EXPECT_EQ(client.Backend.AccountOf(services.AuthData()->ouid).rewards.size(), rewards + 1);
}

TEST(Profile, SecondsOfASeasonAreCountedFromTheAnswer) {
    ClientWithBackend client;
    client.Http.Answer("GET", "/Profile/fetch",
                       {{.Body = R"({"profile": {"seasonRollovers": [{"secondsUntilEnd": 100}]}})"}, {.Status = 500}});
    auto profile = client.SignOn().Profile;
    profile->Refresh([&] {
        // The clock moves only after the answer has come, so the time left is 100 - 10.6 = 89.4,
        // given as the whole number 89.
        client.SetClocksForward(10.6);
        EXPECT_EQ(profile->ProfileDescription().seasonRollovers->at(0).SecondsUntilSeasonEnd(), 89);
    });
    client.Run(1);
    EXPECT_TRUE(profile->IsReady());
}

TEST(Profile, OthersAreShownWithoutTheirPurse) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    std::vector<std::optional<ProfileForOuidResponse>> answers;
    auto hear = [&](const std::optional<ProfileForOuidResponse>& answer) { answers.push_back(answer); };
    // Asking for one's own ouid is answered at once with nothing, which is why one answer is there
    // before the first Run. The request for "somebody" has to wait for the backend.
    services.Profile->GetProfile(services.AuthData()->ouid, hear);
    services.Profile->GetProfile("somebody", hear);
    EXPECT_EQ(answers.size(), 1u);
    client.Run(1);
    services.Profile->GetProfile("nobody", hear);
    client.Run(1);
    ASSERT_EQ(answers.size(), 3u);
    // In order, the answers are nothing for the player, a profile for "somebody" and nothing for
    // "nobody".
    EXPECT_FALSE(answers[0] || answers[2]);
    ASSERT_TRUE(answers[1]);
    EXPECT_FALSE(answers[1]->profile.nickname.empty());
    EXPECT_EQ(answers[1]->profile.gold, 0);
}
