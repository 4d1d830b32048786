/*
 * Draws three pages of an immediate-mode panel: pending rewards, the daily calendar and quests.
 * Each pass reads the current lists from the services, draws them and sends a request as soon as a
 * button reports a click. Answers to claims arrive through callbacks that store the result in the
 * tab, and later passes show it above the list. Quest requests ignore their answers, so their
 * effect shows only through the service's own lists.
 */
#include "devtools/panel/tabs/RewardsTabs.h"

#include <span>

#include "services/features/progress/Quests.h"
#include "services/features/shop/Packages.h"

namespace PanelTabs {

namespace {

using TestRewards = Rewards::DebugTestRewardsType;
constexpr std::pair<const char*, TestRewards> TestRewardButtons[] = {
    {"All", TestRewards::ALL},     {"Cards", TestRewards::CARDS},
    {"Decks", TestRewards::DECKS}, {"Onboarding", TestRewards::ONBOARDING},
    {"Packs", TestRewards::PACKS}, {"Titles", TestRewards::TITLES},
    {"Misc", TestRewards::MISC},
};

// A template because reward claims and daily claims answer with two different result types; both
// must have xp, gold and gems.
template <class Result>
void DrawEarnings(const Result& result) {
    Line("XP: {0}", result.xp);
    Line("Gold: {0}", result.gold);
    Line("Gems: {0}", result.gems);
}

template <class Result>
void DrawItems(const Result& result) {
    Gui::Label("**items**");
    for (const auto& item : result.items)
        Line("type: {0}, typeId: {1}, count: {2}, isPremium: {3}", item.type, item.typeId, item.count, item.isPremium);
}

void DrawClaim(const AcceptRewardResult& result) {
    Gui::Label("*** Reward/Pass ***");
    DrawEarnings(result);
    Line("Tickets: {0}", result.tickets);
    Line("Bundle Key: {0}", result.bundleTypeHash);
    Line("Bundle Count: {0}", result.bundleCount);
    DrawItems(result);
}

// The numbers in braces pick arguments by position, so inserting one in the middle shifts what the
// later ones show. {8} puts the bundle count first: 3 is written as 3, while 0 becomes empty text.
std::string Describe(const RewardPassDescription& pass) {
    return Format("{8} {0,-8} {1,-24} XP:{2,-6} GOLD:{3,-6} GEMS:{4,-6} TICKETS: {7,-6} RARITY: {5} TYPE: {6}",
                  pass.claimed ? "Claimed" : "", pass.bundleKey, pass.xp, pass.gold, pass.gems, pass.rarity,
                  pass.rewardContainerType, pass.tickets, pass.bundleCount > 0 ? std::to_string(pass.bundleCount) : "");
}

std::string Describe(const DailyRewardDescription& day) {
    // Today is tested first, since a day with both flags set would otherwise read only as
    // delivered.
    const char* status = day.deliveredToday ? "(Delivered\nToday)" : day.delivered ? "(Delivered)" : "";
    return Format("{0}\nAMT: {3}\n{1}\n\n{2}", day.displayKey, status, day.preRewardedVisibility,
                  day.amount == 0 ? "?" : std::to_string(day.amount));
}

void DrawQuestChoices(Quests& quests) {
    Gui::Column place;
    if (quests.QuestChoices().empty())
        return;
    Gui::Label("**** New Quest To Select ****");
    for (const QuestChoiceStruct& choice : std::vector(quests.QuestChoices())) {
        Gui::Row row;
        if (Gui::Button("Select", Wide(100)))
            quests.SelectQuest(choice.questTypeHash, Ignored);
        Line("{0}  (Gold: {1}, Gems: {2}, Packs: {3}, CardPackType: {4})", choice.questType, choice.numGold,
             choice.numGems, choice.numCardPacks, choice.cardPackType);
    }
}

void DrawQuest(Quests& quests, const QuestDescription& quest) {
    Gui::Row row;
    // A quest that can't be skipped gets an empty cell as wide as the button, which keeps Set Seen
    // in line.
    if (!quest.isSkippable)
        Cell(100, "");
    else if (Gui::Button("Skip", Wide(100)))
        quests.SkipQuest(quest.typeNameHash, Ignored);
    if (Gui::Button("Set Seen", Wide(100)))
        quests.SetSeen({quest.typeNameHash}, Ignored);
    Line("{8}: {0} ({1}): {2} ({7} seen) / {3}  (Gold: {4}, Gems: {5}, Packs: {6}, PackType: {9})", quest.typeName,
         quest.typeNameHash, quest.numAchieved, quest.numRequired, quest.numGold, quest.numGems, quest.numCardPacks,
         quest.numAchievedSeen, quest.questType, quest.cardPackType);
}

}  // namespace

void RewardsTabs::DrawGUIRewards() {
    Gui::Space(30);
    RefreshButton("Refresh Rewards", Services().Rewards);
    {
        Gui::Row row;
        Cell(125, "Give Test Rewards:");
        for (const auto& [text, type] : TestRewardButtons) {
            if (Gui::Button(text, Wide(100)))
                Services().Rewards->DebugGiveTestRewards(type);
        }
    }
    // Lives to the end of the method, so the last result and the pending rewards scroll together
    // while the buttons above stay put.
    Gui::Scroll scroll(_rewardsScrollPos);
    {
        Gui::Column lastClaim;
        Gui::Label("*** Last Claim Result ***");
        for (const AcceptRewardResult& result : _lastRewardResult)
            DrawClaim(result);
    }
    Gui::Space(5);
    Gui::Label("*** Rewards ***");
    if (Services().Rewards->IsReady())
        DrawPendingRewards();
    else
        Gui::Label("Not yet loaded...");
}

void RewardsTabs::DrawPendingRewards() {
    std::vector<RewardId> unclaimed;
    for (const RewardDescription& reward : std::vector(Services().Rewards->RewardDescriptions())) {
        Line("ID: {0} Source: {1}", reward.rewardId, reward.source);
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            Gui::Row row;
            Gui::Space(20);
            if (pass.claimed) {
                Cell(75, "");
            } else {
                // Collected before the button is drawn, because Claim takes this very entry from
                // the back of the list.
                unclaimed.push_back({reward.rewardId, pass.rewardPassIndex});
                if (Gui::Button("Claim", Wide(75)))
                    Claim({unclaimed.back()});
            }
            Columns(Describe(pass));
        }
    }
    // Must follow the loops, as only then does the list hold each pass not yet claimed.
    if (Gui::Button("Claim All", Wide(75)))
        Claim(unclaimed);
}

void RewardsTabs::Claim(const std::vector<RewardId>& passes) {
    Services().Rewards->AcceptReward(passes, Answered([this](const auto& results) {
                                         // An answer without results empties the list, so the
                                         // result of an earlier claim doesn't linger.
                                         _lastRewardResult = results.value_or(std::vector<AcceptRewardResult>());
                                     }));
}

void RewardsTabs::DrawGUIDailyRewards() {
    Gui::Space(30);
    RefreshButton("Refresh Daily Rewards", Services().DailyRewards, 250);
    {
        Gui::Column lastClaim;
        Gui::Label("*** Last Claim Result ***");
        if (_lastDailyRewardResult) {
            DrawEarnings(*_lastDailyRewardResult);
            DrawItems(*_lastDailyRewardResult);
        }
    }
    Gui::Space(5);
    Gui::Label("*** Rewards ***");
    if (Services().DailyRewards->IsReady())
        DrawCalendar();
    else
        Gui::Label("Not yet loaded...");
}

void RewardsTabs::DrawCalendar() {
    constexpr size_t DaysInARow = 7;
    const std::vector<DailyRewardDescription> days = Services().DailyRewards->RewardDescriptions();
    // Runs with the answer to a claim, not at the click, so the packages are refreshed once the
    // result is known.
    auto note = [this](const auto& result) {
        _lastDailyRewardResult = result;
        Services().Packages->Refresh();
    };
    Gui::Scroll scroll(_dailyRewardsScrollPos);
    // At most one day can be claimed: the first that is not delivered yet, unless one was delivered today.
    bool isBlocked = false;
    // With 30 days the rows start at 0, 7, 14, 21 and 28; the last takes min(7, 30 - 28) = 2 days,
    // so the span never runs past the end.
    for (size_t first = 0; first < days.size(); first += DaysInARow) {
        Gui::Row row;
        for (const auto& day : std::span(days).subspan(first, std::min(DaysInARow, days.size() - first))) {
            bool isDue = !isBlocked && !day.deliveredToday && !day.delivered;
            // Updated after isDue, or the due day would block itself. If the first two days were
            // delivered earlier, the third is due and sets the flag, and the fourth is disabled.
            isBlocked = isBlocked || isDue || day.deliveredToday;
            Gui::SetEnabled(isDue);
            if (Gui::Button(Describe(day), {.Width = 100, .Height = 100}))
                Services().DailyRewards->AcceptReward(Answered(note));
        }
    }
    // The enabled state outlasts the loop, so without this a disabled last day would also disable
    // what is drawn next.
    Gui::SetEnabled(true);
}

void RewardsTabs::DrawGUIQuests() {
    Quests& quests = *Services().Quests;
    Gui::Space(30);
    Line("Status: {0}", quests.Status());
    RefreshButton("Refresh Quests", Services().Quests);
    Gui::Space(10);
    DrawQuestChoices(quests);
    Gui::Space(10);
    Gui::Scroll scroll(_questScroll);
    // Copies the counted pointers, so each quest stays alive while it is drawn, even if Skip
    // changes the list.
    for (const Ptr<QuestDescription>& quest : std::vector(quests.QuestDescriptions()))
        DrawQuest(quests, *quest);
}

}  // namespace PanelTabs
