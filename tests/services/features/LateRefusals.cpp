/*
 * Checks how a request ends when the session is over before its outcome is known. The first test
 * restarts the application while the outcome is open, signs on again, and expects the caller to
 * hear one failure and the player to see no dialog about it. The second ends the session through a
 * login elsewhere. Both send the request first and break off the session afterwards, and only then
 * let enough time pass for late news.
 */
#include <gtest/gtest.h>

#include "base/Lists.h"
#include "services/core/LostAnswers.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/Quests.h"
#include "tests/support/localserver/ClientWithBackend.h"

// A restart ends the session before it is known whether something was done.
TEST(LateRefusals, AreNotToldToWhoeverSignsOnNext) {
    const auto buyRun = [](auto hear) {
        Services().Arena->Purchase("solo", Arena::ArenaPurchaseCurrencyType::Gold, hear);
    };
    struct {
        const char* Path;
        std::function<void(std::function<void(bool)> hear)> Act;
        // Longer than the 0.5 before the restart and shorter than the 10 after it, so the refusal
        // falls into the new session.
        double Delay = 6;
    } cases[] = {
        {"/Campaigns/setChapterDialogStatus",
         [](auto hear) { Services().Campaign->SetChapterDialogStatus({}, {}, [hear](ResultCode) { hear(false); }); }},
        {"/Inventory/deleteDeck", [](auto hear) { Services().Inventory->DeleteDeck(Make<InventoryDeck>(), hear); }},
        {"/Arena/purchaseArena", buyRun},
        // The list of runs, which tells whether it was done all the same, comes too late.
        {"/Arena/purchaseArena", buyRun, 0},
    };
    for (const auto& [path, act, delay] : cases) {
        ClientWithBackend client;
        ServicesManager& services = client.SignOn();
        client.Run(1);
        client.Http.Answer("POST", path, {.Status = 500, .Delay = delay});
        client.Http.Answer("GET", "/Arena/fetchActiveArenaInstances", {{.Status = 500, .Delay = 3}, {.Body = "{}"}});
        std::vector<bool> heard;
        act([&](bool succeeded) { heard.push_back(succeeded); });
        client.Run(0.5);
        services.OnRebootApplication();
        client.SignOn();
        client.Run(10);
        // The whole list is compared, so a second call fails the test just as a missing one does.
        EXPECT_EQ(heard, std::vector<bool>{false}) << path;
        EXPECT_FALSE(std::ranges::any_of(client.Player.Seen, [](const std::string& dialog) {
            return dialog.starts_with("unavailable");
        })) << path;
    }
}

// The backend may have taken the fee and replaced the quest all the same.
TEST(LateRefusals, AreNotMadeUpWhenTheAccountSignsOnElsewhere) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    client.Run(1);
    bool isFeeRefused = false, isQuestLost = false;
    services.Arena->Purchase("solo", Arena::ArenaPurchaseCurrencyType::Gold, [&](bool) { isFeeRefused = true; });
    services.Quests->SkipQuest(1, [&](auto&&) { isQuestLost = LostAnswers::WasLast(); });
    services.HandleDuplicateLogin();
    client.Run(1);
    // The flag goes up on a call with either value, so the purchase must stay silent here, unlike
    // after a restart.
    EXPECT_FALSE(isFeeRefused);
    EXPECT_TRUE(isQuestLost);
}
