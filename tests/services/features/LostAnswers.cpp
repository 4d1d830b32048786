/*
 * Checks that the client finds out what the backend really did when the connection breaks before
 * the answer arrives. Most tests run one action twice: with LoseAnswerOnce the backend does the
 * work and only its reply is lost, while a scripted Status of 0 stands in for the call, so that
 * nothing is done. The first must end like an ordinary success, the second as a failure. The
 * dialogs in Player.Seen and the client's own view of gold, packs, runs or decks tell the two
 * apart.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/PendingRewards.h"
#include "services/features/collection/Crafting.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "services/features/shop/Shop.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/TestBackend.h"

namespace {

// The backend does what the player asks for, and the connection breaks before its answer arrives.
struct LosingAnswers : TestBackend {
    // SignOn has to run in the initializer list because Services is a reference and must be bound
    // there. The base class is complete by then, so the call is allowed.
    LosingAnswers() : Services(SignOn()) {
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        Run(1);
        Services.Packages->Refresh();
        Run(1);
        // Dialogs from signing on would spoil the counts, so each test starts with an empty list.
        Player.Seen.clear();
    }
    ServicesManager& Services;
};

}  // namespace

TEST(LostAnswers, DoNotHideAPurchase) {
    for (bool isBought : {true, false}) {
        LosingAnswers client;
        // Both numbers are copied before the purchase, as the checks in the callback need the old
        // state to compare with.
        const int32_t gold = client.Services.Profile->ProfileDescription().gold;
        const int32_t packs = client.Services.Packages->TotalPackagesRemaining();
        if (isBought)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Shop/purchaseWithGold");
        else
            client.AnswerOnce("/Shop/purchaseWithGold", {.Status = 0});
        bool hasEnded = false;
        // The checks sit inside the callback: profile and packs must already show the outcome when
        // the caller is told, not some time later. If the callback never came they would be
        // skipped unnoticed, which is why hasEnded is checked below.
        client.Services.Shop->PurchaseItem("packs_core_1", 1, true, [&] {
            hasEnded = true;
            EXPECT_EQ(client.Services.Profile->ProfileDescription().gold < gold, isBought);
            EXPECT_EQ(client.Services.Packages->TotalPackagesRemaining() - packs, isBought ? 1 : 0);
        });
        client.Run(1);
        EXPECT_TRUE(hasEnded);
        EXPECT_EQ(client.Player.Seen.size(), isBought ? 0u : 1u);
    }
}

TEST(LostAnswers, DoNotHideTheCardsOfAPack) {
    LosingAnswers client;
    // The packs go straight into the backend's store, so the client knows of them only after the
    // refresh and the second that follows.
    LocalServer::Possessions(client.Backend, client.Services.AuthData()->ouid).AddPackages("cardpack_core", 3);
    client.Services.Packages->Refresh();
    client.Run(1);
    BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Packages/deliver");
    const int32_t packs = client.Services.Packages->TotalPackagesRemaining();
    size_t shown = 0;
    client.Services.Packages->DeliverPackageByBundleKey("cardpack_core", [&](const DeliverResponse& answer) {
        EXPECT_EQ(answer.resultCode, ResultCode::Ok);
        shown = answer.delivered.items.size();
    });
    client.Run(1);
    EXPECT_EQ(shown, 6u);
    EXPECT_EQ(client.Services.Packages->TotalPackagesRemaining(), packs - 1);

    BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Packages/massPackOpening");
    int32_t copies = 0;
    // Opens all that the first delivery left over. If the account held 3 packs, 2 remain and 12
    // copies are expected. One item can stand for several copies, regular and premium, so the
    // numbers are summed instead of the entries being counted.
    client.Services.Packages->StartMassPackOpening(
        1, "", packs - 1, [](auto&&...) {},
        [&](const auto& items) {
            for (const auto& item : items)
                copies += item.numRegular + item.numPremium;
        });
    client.Run(1);
    EXPECT_EQ(copies, 6 * (packs - 1));
    EXPECT_TRUE(client.Player.Seen.empty());
}

TEST(LostAnswers, DoNotHideAReward) {
    namespace PendingRewards = LocalServer::PendingRewards;
    LosingAnswers client;
    PendingRewards::Add(client.Backend, client.Services.AuthData()->ouid, PendingRewards::Source::Quest,
                        JsonValue().Set("bundleKey", "SingleCardRare").Set("gold", 50));
    client.Services.Rewards->Refresh();
    client.Run(1);
    BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Rewards/acceptReward");
    int32_t gold = 0;
    std::string type;
    // It is not enough to learn that the reward was taken: the caller must also get its contents,
    // the 50 gold and the card from the bundle. The earlier refresh matters, as at(0) throws while
    // the client knows of no reward.
    client.Services.Rewards->AcceptReward({{client.Services.Rewards->RewardDescriptions().at(0).rewardId, 0}},
                                          [&](const auto& results) {
                                              gold = results->at(0).gold;
                                              type = results->at(0).items.at(0).type;
                                          });
    client.Run(1);
    EXPECT_EQ(gold, 50);
    EXPECT_EQ(type, "card");
    EXPECT_TRUE(client.Player.Seen.empty());
}

TEST(LostAnswers, DoNotHideAGift) {
    for (bool isGiven : {true, false}) {
        LosingAnswers client;
        if (isGiven)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Shop/purchaseWithGold");
        else
            client.AnswerOnce("/Shop/purchaseWithGold", {.Status = 0});
        bool hasEnded = false;
        client.Services.Shop->PurchaseItem("gift_of_the_stall", 1, true, [&] { hasEnded = true; });
        client.Run(1);
        EXPECT_TRUE(hasEnded);
        // No balance is compared for a gift; the dialog alone tells the two cases apart.
        EXPECT_EQ(client.Player.Seen.size(), isGiven ? 0u : 1u);
    }
}

TEST(LostAnswers, DoNotHideTheGiftOfTheDay) {
    for (bool isGiven : {true, false}) {
        LosingAnswers client;
        if (isGiven)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/DailyRewards/acceptReward");
        else
            client.AnswerOnce("/DailyRewards/acceptReward", {.Status = 0});
        // Stays empty until the callback runs. An empty optional is not equal to false, so a
        // callback that never comes fails the check even when no gift is expected.
        std::optional<bool> hasGift;
        client.Services.DailyRewards->AcceptReward([&](const auto& result) { hasGift = result.has_value(); });
        client.Run(1);
        EXPECT_EQ(hasGift, isGiven);
        EXPECT_EQ(client.Player.Seen.size(), isGiven ? 0u : 1u);
    }
}

TEST(LostAnswers, DoNotHideAPaidRun) {
    for (bool isPaid : {true, false}) {
        LosingAnswers client;
        if (isPaid)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Arena/purchaseArena");
        else
            client.AnswerOnce("/Arena/purchaseArena", {.Status = 0});
        std::optional<bool> success;
        client.Services.Arena->Purchase("solo", Arena::ArenaPurchaseCurrencyType::Gold,
                                        [&](bool succeeded) { success = succeeded; });
        client.Run(1);
        EXPECT_EQ(success, isPaid);
        // The answer to the caller and the client's own list of runs must agree.
        EXPECT_EQ(client.Services.Arena->FindRun(ArenaType::Solo) != nullptr, isPaid);
    }
}

TEST(LostAnswers, AreLookedForUntilTheLineComesBack) {
    for (bool comesBack : {true, false}) {
        LosingAnswers client;
        BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Shop/purchaseWithGold");
        // The purchase was made in both cases, but the look at the profile fails too: once, or
        // each time. Only the first case can still learn the truth.
        if (comesBack)
            client.AnswerOnce("/Profile/fetch", {.Status = 0});
        else
            client.Http.Answer("GET", "/Profile/fetch", {.Status = 0});
        bool hasEnded = false;
        client.Services.Shop->PurchaseItem("packs_core_1", 1, true, [&] { hasEnded = true; });
        // While the client is still looking, the caller must not be told anything.
        client.Run(0.5);
        EXPECT_FALSE(hasEnded);
        // One failed look is made good within 2.5 in all. With the line down for good, the search
        // has to end within 12.5, and then with one dialog.
        client.Run(comesBack ? 2 : 12);
        EXPECT_TRUE(hasEnded);
        EXPECT_EQ(client.Player.Seen.size(), comesBack ? 0u : 1u);
    }
}

TEST(LostAnswers, DoNotHideAMeltedCard) {
    LosingAnswers client;
    Ref<Crafting> crafting = client.Services.Crafting;
    auto findOwned = [&] {
        for (const Ptr<Crafting::CardType>& type : client.Services.Inventory->InventoryDescription()->cardTypes) {
            // Both rounds use the same client and card. With two copies or more, one is still
            // there for the second round after the first has melted one.
            if (type->CanCraft && type->numRegular > 1)
                return type;
        }
        // An empty pointer of the full type, since both returns of the lambda must deduce the same
        // type; a plain nullptr would not compile.
        return Ptr<Crafting::CardType>();
    };
    const Ptr<Crafting::CardType> card = findOwned();
    ASSERT_TRUE(card);
    for (bool isMelted : {true, false}) {
        if (isMelted)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, "/Crafting/sell");
        else
            client.AnswerOnce("/Crafting/sell", {.Status = 0});
        // Read anew in each round, because the first one raises the balance.
        const int32_t gems = client.Services.Profile->ProfileDescription().gems;
        // Looked up again by its hash, so the second round works with the inventory as it stands
        // after the first sale.
        crafting->SetCardType(client.Services.Inventory->FindCardType(card->TypeHash), false);
        crafting->Sell();
        std::optional<bool> success;
        crafting->FinalizeCrafting([&](bool succeeded) { success = succeeded; });
        client.Run(1);
        EXPECT_EQ(success, isMelted);
        EXPECT_EQ(client.Services.Profile->ProfileDescription().gems > gems, isMelted);
    }
}

TEST(LostAnswers, LeaveNoHalfMadeDecks) {
    // One row loses the answer to Call, with IsDone telling whether the backend carried it out.
    // IsCopied is what CopyDeck must report, and also whether one more deck may exist afterwards.
    struct Case {
        const char* Call;
        bool IsDone;
        bool IsCopied;
    };
    const Case cases[] = {{"createDeck", true, true},
                          {"createDeck", false, false},
                          {"saveDeck_v2", true, true},
                          {"saveDeck_v2", false, false}};
    for (const Case& row : cases) {
        LosingAnswers client;
        Inventory& inventory = *client.Services.Inventory;
        const std::string path = std::string("/Inventory/") + row.Call;
        if (row.IsDone)
            BackendCalls::LoseAnswerOnce(client.Http.Handlers, path);
        else
            client.AnswerOnce(path, {.Status = 0});
        const size_t decks = inventory.InventoryDescription()->decks.size();
        std::optional<bool> success;
        inventory.CopyDeck(inventory.InventoryDescription()->decks.front(), "Twin",
                           [&](bool isCopied) { success = isCopied; });
        client.Run(2);
        EXPECT_EQ(success, row.IsCopied) << row.Call << row.IsDone;
        // The bool counts as 0 or 1. When the save is what fails, the number must be back where it
        // was, so the deck created just before may not stay behind.
        EXPECT_EQ(inventory.InventoryDescription()->decks.size(), decks + row.IsCopied) << row.Call << row.IsDone;
    }
}
