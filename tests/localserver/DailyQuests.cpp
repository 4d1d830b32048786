/*
 * Tests how daily quests are handed out, chosen, exchanged and paid. Fetching the quests brings
 * the day's news into the account, so tests set the account's flags before it; AdvanceForTest then
 * moves the clock on, and QuestLog::Add makes progress without a match. A finished quest stays in
 * the account, with its reward, until the reward is accepted, and that makes room for another. The
 * last test follows newcomers' quests about new decks instead.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/DateTime.h"
#include "localserver/Content.h"
#include "localserver/progress/QuestLog.h"
#include "services/core/OnboardingProgress.h"
#include "tests/localserver/LocalTown.h"

namespace {

constexpr int64_t UnlockedMenu = BitOf(OnboardingProgressType::HasUnlockedMenu);
constexpr int64_t HasBuiltDeck = BitOf(OnboardingProgressType::IsDeckBuilderAdvancedTutorialComplete);

// The first quest and the two to choose from.
std::vector<Ptr<Quest>> FirstDay(LocalTown& town, const std::string& name, int64_t flags) {
    const std::string ouid = BackendCalls::AddPlayer(town.Backend, name);
    // Set before the first fetch, which hands out the quests by these flags.
    town.Backend.ChangeAccount(ouid).onboardingProgressFlags = flags;
    const JsonValue log = town.Call(ouid, EndpointType::Quests, "fetch", {});
    std::vector<Ptr<Quest>> quests;
    auto add = [&](const JsonValue& id) {
        Ptr<Quest> quest = FindById(LocalServer::Content().Quests, static_cast<int32_t>(id.AsInt()));
        if (quest->QuestType == QuestType::Daily)
            quests.push_back(quest);
    };
    for (const JsonValue& quest : log["quests"].Items())
        add(quest["typeNameHash"]);
    for (const JsonValue& quest : log["choice"].Items())
        add(quest["questTypeHash"]);
    return quests;
}

// Accepts the first reward of Mia's list, part 0. With no reward listed there would be nothing to
// accept, so finish a quest first.
void TakeMiasReward(LocalTown& town) {
    const JsonValue reward = town.Call(town.Mia, EndpointType::Rewards, "list", {})["rewards"][0];
    const JsonValue part = JsonValue().Set("rewardId", reward["rewardId"]).Set("passIndex", 0);
    town.Call(town.Mia, EndpointType::Rewards, "acceptReward", JsonValue().Set("rewards", JsonValue::List{part}));
}

}  // namespace

TEST(DailyQuests, OfNewcomersSuitAnyDeck) {
    LocalTown town;
    // Repeated for twelve players so that a lucky draw doesn't hide an unsuitable quest.
    for (int player = 0; player < 12; player++) {
        std::set<std::string> names;
        for (const Ptr<Quest>& quest : FirstDay(town, "New" + std::to_string(player), UnlockedMenu))
            names.insert(quest->ResourceId.UniqueName);
        EXPECT_EQ(names, (std::set<std::string>{"break_runes", "play_actions", "summon_creatures"}));
    }
}

TEST(DailyQuests, OfOthersVaryAndEachComesFromSomebodyElse) {
    LocalTown town;
    std::set<std::string> names;
    for (int player = 0; player < 12; player++) {
        std::set<QuestGiverType> givers;
        for (const Ptr<Quest>& quest : FirstDay(town, "Old" + std::to_string(player), UnlockedMenu | HasBuiltDeck)) {
            names.insert(quest->ResourceId.UniqueName);
            givers.insert(quest->QuestGiverType);
        }
        EXPECT_EQ(givers.size(), 3u);
    }
    // Twelve players with three quests each make 36 draws, which must give at least six different
    // quests.
    EXPECT_GT(names.size(), 5u);
    // It needs a rare card that none of them has.
    EXPECT_FALSE(names.contains("light_road_lanterns"));
}

TEST(DailyQuests, TheOneOfTheDayWaitsForRoom) {
    LocalTown town;
    town.Backend.ChangeAccount(town.Mia).onboardingProgressFlags = UnlockedMenu;
    auto fetch = [&] { return town.Call(town.Mia, EndpointType::Quests, "fetch", {}); };
    // Fetches first, because that brings the choice, and takes its first quest.
    auto choose = [&] {
        const JsonValue id = fetch()["choice"][0]["questTypeHash"];
        return town.ResultOf(town.Mia, EndpointType::Quests, "select", JsonValue().Set("questTypeHash", id));
    };
    // The first quest and this one make two; the next day's choice makes three, which leaves no
    // room on the day after.
    EXPECT_EQ(choose(), ResultCode::Ok);
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    EXPECT_EQ(choose(), ResultCode::Ok);
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    EXPECT_EQ(fetch()["choice"].Size(), 0u) << "There are three already.";

    const auto first = static_cast<int32_t>(fetch()["quests"][0]["typeNameHash"].AsInt());
    // 100 is enough to reach the goal, but the quest keeps its place until its reward is taken.
    LocalServer::QuestLog::Add(town.Backend, town.Mia, first, 100);
    TakeMiasReward(town);
    // The third day's choice was only held back, so it can still be made on the same day.
    EXPECT_EQ(choose(), ResultCode::Ok);
    EXPECT_EQ(fetch()["choice"].Size(), 0u) << "A day brings only one.";
}

TEST(DailyQuests, OfAnotherReleaseMakeRoom) {
    LocalTown town;
    town.Backend.ChangeAccount(town.Mia).onboardingProgressFlags = UnlockedMenu;
    // Numbers that belong to no quest of the content, like those left by another release.
    town.Backend.ChangeAccount(town.Mia).quests.daily = {1, 2, 3};
    const JsonValue log = town.Call(town.Mia, EndpointType::Quests, "fetch", {});
    EXPECT_EQ(log["choice"].Size(), 2u);
    // The three unknown ones are gone, and one new quest has come beside the choice of two.
    EXPECT_EQ(town.Backend.AccountOf(town.Mia).quests.daily.size(), 1u);
}

// Whether the goal was lowered below what is achieved, or raised above what is paid.
TEST(DailyQuests, PayOnceWhenTheirGoalHasChanged) {
    for (bool isPaid : {false, true}) {
        SCOPED_TRACE(isPaid);
        LocalTown town;
        const auto& account = town.Backend.AccountOf(town.Mia);
        town.Backend.ChangeAccount(town.Mia).onboardingProgressFlags = UnlockedMenu;
        town.Call(town.Mia, EndpointType::Quests, "fetch", {});
        const int32_t quest = account.quests.daily.at(0);
        if (isPaid)
            LocalServer::QuestLog::Add(town.Backend, town.Mia, quest, 100);
        // The goal itself is fixed here, so the progress is changed instead: 1 achieved after
        // payment looks like a raised goal, 100 without payment like a lowered one.
        town.Backend.ChangeAccount(town.Mia).quests.progress[quest] = {.achieved = isPaid ? 1 : 100, .seen = 1};
        const JsonValue shown = town.Call(town.Mia, EndpointType::Quests, "fetch", {})["quests"][0];
        // Both cases show a finished quest, with the same number on either side.
        EXPECT_EQ(shown["numAchieved"].AsInt(), shown["numRequired"].AsInt());
        EXPECT_EQ(shown["numAchievedSeen"].AsInt(), -1) << "Its end is yet to be shown.";
        LocalServer::QuestLog::Add(town.Backend, town.Mia, quest, 100);
        EXPECT_EQ(account.rewards.size(), 1u);
        TakeMiasReward(town);
        EXPECT_TRUE(account.rewards.empty() && account.quests.daily.empty());
    }
}

TEST(DailyQuests, OfTheNewDayComeAtMidnight) {
    LocalTown town;
    town.Backend.ChangeAccount(town.Mia).onboardingProgressFlags = UnlockedMenu;
    const JsonValue choice = town.Call(town.Mia, EndpointType::Quests, "fetch", {})["choice"];
    // Empties the choice, so that the two quests found at the end are new ones.
    town.Call(town.Mia, EndpointType::Quests, "select", JsonValue().Set("questTypeHash", choice[0]["questTypeHash"]));
    // Lets the backend take in the present day before the hook listens, so that only midnight is
    // told.
    town.Backend.Update();
    std::string told;
    town.Backend.Push = [&](const std::string& ouid, const std::string& type, auto&) { told += ouid + type; };
    // A whole day contains exactly one midnight, at whatever hour the test runs.
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    town.Backend.Update();
    EXPECT_EQ(told, town.Mia + "quests_refresh");
    EXPECT_EQ(town.Backend.AccountOf(town.Mia).quests.choice.size(), 2u);
}

// With three quests, a new day brings no others, which would be told anyway.
TEST(DailyQuests, CanBeExchangedAgainFromMidnightOn) {
    LocalTown town;
    town.Backend.ChangeAccount(town.Mia).onboardingProgressFlags = UnlockedMenu;
    std::vector<int32_t>& daily = town.Backend.ChangeAccount(town.Mia).quests.daily;
    for (const Ptr<Quest>& quest : LocalServer::Content().Quests) {
        // Skipping needs a quest that may be exchanged, so only such ones fill the three places.
        if (quest->QuestType == QuestType::Daily && quest->RerollEligible && daily.size() < 3)
            daily.push_back(quest->ResourceId.Id);
    }
    const JsonValue first = JsonValue().Set("questTypeHash", daily[0]);
    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Quests, "skip", first), ResultCode::Ok);
    town.Backend.Update();
    std::string told;
    town.Backend.Push = [&](const std::string& ouid, const std::string& type, auto&) { told += ouid + type; };
    for (int day = 0; day < 2; day++) {
        DateTime::AdvanceForTest(TimeSpan::FromDays(1));
        town.Backend.Update();
    }
    EXPECT_EQ(told, town.Mia + "quests_refresh") << "Nothing was exchanged on the second day.";
}

TEST(NewcomerQuests, ADeckBuiltForOneIsNewForTheNext) {
    LocalTown town;
    auto find = [](auto isMeant) { return **std::ranges::find_if(LocalServer::Content().Quests, isMeant); };
    const Quest building = find([](const auto& quest) { return quest->Goal.Type == QuestGoalType::BuildNewDecks; });
    const Quest playing = find([](const auto& quest) { return quest->Goal.WithNewDeck; });
    // Opens the building quest by marking what it requires as done.
    town.Backend.ChangeAccount(town.Mia).quests.done[building.RequiredQuests] = true;
    town.Call(town.Mia, EndpointType::Quests, "fetch", {});
    // A minute on each side of building keeps the three times apart, as they are compared in
    // seconds.
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(60));
    const int64_t built = DateTime::UtcNow().ToUnixSeconds();
    LocalServer::QuestLog::Add(town.Backend, town.Mia, QuestGoalType::BuildNewDecks);
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(60));

    // The player may play the next match before the reward is shown.
    for (bool isClaimed : {false, true}) {
        if (isClaimed)
            TakeMiasReward(town);
        const auto active = LocalServer::QuestLog::FindActive(town.Backend, town.Mia);
        const auto next = std::ranges::find(active, playing.ResourceId.Id, &LocalServer::QuestLog::Active::Id);
        ASSERT_NE(next, active.end());
        // The next quest has to count from before the deck was built. Counted from the moment the
        // first was finished or its reward taken, that deck would be too old for it.
        EXPECT_LT(next->Since, built);
    }
}
