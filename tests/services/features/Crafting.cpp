/*
 * Tests Crafting, which lets a player buy or sell copies of one chosen card type and keeps the
 * result pending until it is finalized. Until then count and gems are only calculated from the
 * inventory and the profile; finalizing sends the whole amount in one request, and the reply
 * brings the real numbers. The end of a session sends what is still pending, except for what has
 * already failed. Selling all surplus copies at once is a separate path with its own report.
 */
#include "services/features/collection/Crafting.h"

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "services/core/PubSub.h"
#include "services/features/progress/Profile.h"
#include "tests/support/services/features/TestCollection.h"

using enum Crafting::SoulTrapPriority;

TEST(Crafting, CollectsWhatThePlayerCanPayForOrSell) {
    TestCollection player(
        {{.Name = "wolf", .Regular = 0}, {.Name = "bear", .Regular = 2}, {.Name = "token", .CanCraft = false}},
        {{"bear"}});
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    ServicesManager::Instance()->Profile->SetGems(100);
    auto choose = [&](const char* name) { crafting->SetCardType(player.Inventory->FindCardType(player.Id(name))); };
    auto state = [&] { return std::tuple(crafting->CurrentCount(), crafting->CurrentGems()); };

    choose("wolf");
    for (int i = 0; i < 3; i++)
        crafting->Purchase();
    // A copy costs 40 gems: 100 becomes 60, then 20, and the third purchase cannot be paid for and
    // is ignored.
    EXPECT_EQ(state(), std::tuple(2, 20));
    // A sale has to wait until the purchases are undone.
    crafting->Sell();
    EXPECT_EQ(state(), std::tuple(2, 20));
    crafting->UndoPurchase();
    EXPECT_EQ(state(), std::tuple(1, 60));

    // The wolf's pending purchase does not follow to the next card, so the bear starts from 100
    // gems again.
    choose("bear");
    EXPECT_EQ(crafting->DecksContainingCardType(), std::vector<std::string>{"Mine"});
    for (int i = 0; i < 3; i++)
        crafting->Sell();
    // Only two bears are owned, so the third sale is ignored: 100 + 2 * 5 = 110.
    EXPECT_EQ(state(), std::tuple(0, 110));
    // The same rule the other way round: no purchase while sales are pending. Both have to be
    // undone first, which leads back to 2 copies and 100 gems.
    crafting->Purchase();
    EXPECT_EQ(state(), std::tuple(0, 110));
    crafting->UndoSell();
    crafting->UndoSell();
    for (int i = 0; i < 2; i++)
        crafting->Purchase();
    // Three are enough.
    EXPECT_EQ(state(), std::tuple(3, 60));
    // A type that cannot be crafted is refused, and the earlier choice stays.
    choose("token");
    EXPECT_EQ(crafting->CurrentCardType()->TypeName, "bear");
    choose("wolf");
    EXPECT_FALSE(crafting->IsInDeck());
}

TEST(Crafting, SendsWhatWasCollectedOnce) {
    TestCollection player({{.Name = "wolf"}});
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    std::string heard;
    auto note = [&](bool success) { heard += success ? "yes " : "no "; };
    int refreshes = 0;
    PubSub::AddPushHandler("inventory_refresh", [&](auto&&...) { refreshes++; });
    // The first request fails, the next one succeeds.
    player.Http.Answer("POST", "/Crafting/sell",
                       {{.Status = 500}, {.Body = R"({"gems": 55, "numRegular": 1, "numPremium": 4})"}});

    crafting->SetCardType(player.Inventory->FindCardType(player.Id("wolf")));
    // Nothing is pending, so success is reported at once and no request goes out.
    crafting->FinalizeCrafting(note);
    EXPECT_EQ(heard, "yes ");
    crafting->Sell();
    crafting->Sell();
    crafting->FinalizeCrafting(note);
    // Called while the first request is on its way. It joins that request and hears the same
    // result, which is why two "no" follow but only one call was made.
    crafting->FinalizeCrafting(note);
    player.Run(0.5);
    EXPECT_EQ(heard, "yes no no ");
    // What failed can be tried again, what worked is over.
    crafting->FinalizeCrafting(note);
    // The pending sales survived the failure, so this second request asks for the same amount of
    // 2.
    player.Run(0.5);
    crafting->FinalizeCrafting(note);
    EXPECT_EQ(heard, "yes no no yes yes ");
    // Also after the failure, which may have been a lost answer.
    EXPECT_EQ(refreshes, 2);
    EXPECT_EQ(player["wolf"].numPremium, 4);
    auto calls = player.Calls(EndpointType::Crafting, "sell");
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_EQ(calls[1]["amount"], JsonValue(2));
}

// The card's dialog is still open, and more new cards were looked at than one call tells of.
TEST(Crafting, WhatThePlayerHasSeenIsKeptHoweverTheSessionEnds) {
    // Each way must send the purchase by itself, as the test does not call FinalizeCrafting.
    const std::pair<const char*, void (*)()> ends[] = {
        {"quit", &Engine::Quit},
        {"log out", &ServicesManager::LogOutOfApplication},
        {"thrown out", [] { ServicesManager::Instance()->DisconnectAllServices(); }},
    };
    // The wolf and 25 more make 26 seen cards, which take three calls to report.
    std::vector<TestCollection::Kind> cards{{.Name = "wolf", .Regular = 0}};
    for (int i = 0; i < 25; i++)
        cards.push_back({.Name = "card " + std::to_string(i)});
    for (const auto& [name, end] : ends) {
        TestCollection player(cards);
        Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
        player.Http.Answer("POST", "/Crafting/purchase", {.Body = R"({"gems": 55, "numRegular": 1})"});
        player.Http.Answer("POST", "/Inventory/setSeens", {.Body = "{}"});
        // Answered long after the one second that the test runs, so the other calls must not wait
        // for it when the player logs out.
        player.Http.Answer("POST", "/Account/deleteDeviceIdMap", {.Delay = 9});
        ServicesManager::Instance()->Profile->SetGems(100);
        crafting->SetCardType(player.Inventory->FindCardType(player.Id("wolf")));
        crafting->Purchase();
        for (const auto& card : cards)
            player[card.Name].MarkSeen(false);
        end();
        player.Run(1);
        EXPECT_EQ(player.Calls(EndpointType::Crafting, "purchase").size(), 1u) << name;
        EXPECT_EQ(player.Calls(EndpointType::Inventory, "setSeens").size(), 3u) << name;
    }
}

// The player has read that it failed, and the backend may have sold the card all the same.
TEST(Crafting, WhatFailedIsNotSentAgainWhenTheSessionEnds) {
    TestCollection player({{.Name = "wolf"}});
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    player.Http.Answer("POST", "/Crafting/sell", {.Status = 500});
    crafting->SetCardType(player.Inventory->FindCardType(player.Id("wolf")));
    crafting->Sell();
    crafting->FinalizeCrafting([](bool) {});
    player.Run(0.5);
    // The failed sale could still be tried again by hand, but ending the session must not do so.
    ServicesManager::Instance()->DisconnectAllServices();
    player.Run(0.5);
    EXPECT_EQ(player.Calls(EndpointType::Crafting, "sell").size(), 1u);
}

TEST(Crafting, SoulTrapsWhatIsMoreThanADeckTakes) {
    struct Case {
        int32_t Regular;
        int32_t Premium;
        Crafting::SoulTrapPriority Priority;
        int32_t Count;
        int32_t Gems;
    };
    // A deck takes three. A regular copy is worth 5 gems, and a premium one 50.
    const Case cases[] = {
        {5, 2, TrapAll, 2, 10},    {5, 2, TrapNonPremium, 4, 20},  {5, 2, TrapPremium, 4, 110},
        {1, 5, TrapAll, 2, 100},   {1, 5, TrapNonPremium, 3, 105}, {1, 5, TrapPremium, 3, 150},
        {2, 1, TrapPremium, 0, 0},
    };
    // The report depends on the loaded collection, so each row loads its own before asking.
    TestCollection player({{.Name = "wolf"}});
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    for (const Case& row : cases) {
        player.Load({{.Name = "wolf", .Regular = row.Regular, .Premium = row.Premium, .Rarity = "Epic"}});
        crafting->GenerateSoulTrapExtrasReport(row.Priority);
        EXPECT_EQ(crafting->SoulTrapExtrasReport().numEpic, row.Count) << &row - cases;
        EXPECT_EQ(crafting->SoulTrapExtrasReport().numTotalGems(), row.Gems) << &row - cases;
        EXPECT_EQ(crafting->CanSoulTrapAny(), row.Count > 0);
    }
    // Starts at 1 so that the 0 can only come from the callback. The last row left no surplus, so
    // the answer comes at once and without a request.
    uint32_t gems = 1;
    crafting->SoulTrapExtras(TrapAll, [&](uint32_t answer) { gems = answer; });
    EXPECT_EQ(gems, 0u);
    EXPECT_TRUE(player.Calls(EndpointType::Crafting, "soulTrapExtras").empty());
}

TEST(Crafting, KeepsTheCardThatWasChosenMeanwhile) {
    TestCollection player({{.Name = "wolf"}, {.Name = "bear"}});
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    player.Http.Answer("POST", "/Crafting/sell", {.Body = R"({"gems": 55, "numRegular": 1})"});
    crafting->SetCardType(player.Inventory->FindCardType(player.Id("wolf")));
    crafting->Sell();
    crafting->FinalizeCrafting([](bool) {});
    // The choice changes while the wolf's sale is under way. Its reply must update the gems
    // without bringing the wolf back.
    crafting->SetCardType(player.Inventory->FindCardType(player.Id("bear")));
    player.Run(0.5);
    EXPECT_EQ(crafting->CurrentGems(), 55);
    ASSERT_TRUE(crafting->CurrentCardType());
    EXPECT_EQ(crafting->CurrentCardType()->TypeName, "bear");
}
