#include <gtest/gtest.h>

#include <set>

#include "localserver/Content.h"
#include "tests/localserver/LocalTown.h"

namespace {

constexpr int64_t UnlockedMenu = 1 << 5, HasBuiltDeck = 1 << 8;

// The first quest and the two to choose from.
std::vector<Ptr<Quest>> FirstDay(LocalTown& town, const std::string& name, int64_t flags) {
    const std::string ouid = BackendCalls::AddPlayer(town.Backend, name);
    town.Backend.ChangeState("accounts").Member(ouid).Set("onboardingProgressFlags", flags);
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

}  // namespace

TEST(DailyQuests, NewcomersCanDoTheirFirstAndEachComesFromSomebodyElse) {
    LocalTown town;
    std::set<std::string> seenLater;
    for (int player = 0; player < 12; player++) {
        std::set<std::string> names;
        std::set<QuestGiverType> givers;
        for (const Ptr<Quest>& quest : FirstDay(town, "New" + std::to_string(player), UnlockedMenu))
            names.insert(quest->ResourceId.UniqueName);
        EXPECT_EQ(names, (std::set<std::string>{"break_runes", "play_actions", "summon_creatures"}));

        for (const Ptr<Quest>& quest : FirstDay(town, "Old" + std::to_string(player), UnlockedMenu | HasBuiltDeck)) {
            seenLater.insert(quest->ResourceId.UniqueName);
            givers.insert(quest->QuestGiverType);
        }
        EXPECT_EQ(givers.size(), 3u);
    }
    EXPECT_GT(seenLater.size(), 5u);
}
