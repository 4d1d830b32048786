/*
 * Plays many rounds of buying, opening, claiming, crafting and saving over a line that keeps
 * breaking. Two things are checked: that one press is never carried out twice, and that client and
 * backend agree in the end. The client reaches the backend through the line, while the test looks
 * into the backend directly, by work handed to the server's thread. The handlers of the costly
 * calls are wrapped to count what is really new, and Press compares that count before and after.
 * Once the line holds, both sides' possessions are compared as maps.
 */
#include <chrono>
#include <map>
#include <set>
#include <thread>

#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/PendingRewards.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "services/features/shop/Shop.h"
#include "tests/support/engine/BrittleLine.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/localserver/RunningBackend.h"
#include "tests/support/services/core/TestPlayer.h"
#include "tests/support/services/core/TestStartUp.h"

namespace {

// Each path serves both as the route whose handler is wrapped and as the key of the counters, so
// the two have to be spelled alike.
constexpr auto BuyPath = "/Shop/purchaseWithGold", OpenPath = "/Packages/deliver", ClaimPath = "/Rewards/acceptReward",
               CraftPath = "/Crafting/purchase", MeltPath = "/Crafting/sell";
constexpr bool UseGold = true;
constexpr const char* Costly[] = {BuyPath, OpenPath, ClaimPath, CraftPath, MeltPath};
using Counts = std::map<std::string, int>;

// A player who goes on while the line to the backend breaks again and again.
class BrokenConnections : public testing::Test {
protected:
    BrokenConnections() {
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        start.IsStarting = false;
        // Done before the client exists, so that no costly call can slip by uncounted.
        running.Server.Run([this] { CountCalls(); });

        auto settings = Make<ServicesSettings>();
        // The client gets the address of the line and not of the server, so its traffic can be cut
        // from the start.
        settings->LocalConfigUrl = line.Url() + "/config.json";
        client.Add<HTTPUtils>();
        root = client.Add<ServicesManager>();
        root->Init(settings);
        Reach([this] { return root->IsReady(); });
        running.Server.Run([this] {
            // Plenty of both, so that a long run of purchases does not fail for want of money.
            Owned().Add(LocalServer::Currency::gold, 1'000'000);
            Owned().Add(LocalServer::Currency::gems, 1'000'000);
        });
        root->Packages->Refresh();
        Reach([this] { return root->Packages->IsReady() && root->Inventory->IsReady(); });
    }

    void CountCalls() {
        // Keeps the original handlers in a copy, which the wrappers share and call. Sharing is
        // needed because they go on living after this function has returned.
        auto usual = std::make_shared<const HttpHandlers>(running.Server.Handlers);
        for (std::string path : Costly) {
            running.Server.Handlers.Add("POST", path, [=, this](const ServerRequest& request) {
                // The same one may come several times.
                done[path] += ids.insert(request.Header("callid")).second;
                return usual->Answer(request);
            });
        }
    }
    // Reads and changes the backend's own state, so use it within Server.Run.
    LocalServer::Possessions Owned() { return {running.Backend, root->AuthData()->ouid}; }

    // The limit is 30 seconds of real time, while the client is stepped by 0.02 a turn however
    // long the turn took. The short sleep lets the server's thread work. On a miss the assertion
    // leaves this function alone; the caller goes on, and the test's loop ends by HasFailure.
    void Reach(const std::function<bool()>& isSo) {
        const auto giveUp = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!isSo() && std::chrono::steady_clock::now() < giveUp) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            client.Step(0.02);
        }
        ASSERT_TRUE(isSo());
    }
    // Goes on once the client has an answer for the player.
    void Press(const char* path, const std::function<void(std::function<void()> ended)>& action) {
        // The action must call ended once the player has an answer, be it good or bad. A press may
        // come to nothing, so a difference of 0 is fine and just more than 1 is an error.
        bool hasEnded = false;
        pressed[path]++;
        const int before = TimesDone(path);
        action([&] { hasEnded = true; });
        Reach([&] { return hasEnded; });
        EXPECT_LE(TimesDone(path) - before, 1) << path << " was done twice";
    }
    int TimesDone(const char* path) {
        int times = 0;
        // Read on the server's thread, where the count is written. A path that was never counted
        // gives 0.
        running.Server.Run([&] { times = done[path]; });
        return times;
    }

    void Buy() {
        Press(BuyPath, [this](auto ended) { root->Shop->PurchaseItem("packs_core_1", 1, UseGold, ended); });
    }
    void Open() {
        Press(OpenPath, [this](auto ended) {
            root->Packages->DeliverPackageByBundleKey("cardpack_core", [=](auto&&) { ended(); });
        });
    }
    void Claim() {
        // Gives the player something to claim in each round. If an earlier claim came to nothing,
        // its reward may still be first in the list and is taken instead.
        running.Server.Run([this] {
            LocalServer::PendingRewards::Add(running.Backend, root->AuthData()->ouid,
                                             LocalServer::PendingRewards::Source::Quest,
                                             {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 50)});
        });
        root->Rewards->Refresh();
        Reach([this] { return !root->Rewards->RewardDescriptions().empty(); });
        Press(ClaimPath, [this](auto ended) {
            root->Rewards->AcceptReward({{root->Rewards->RewardDescriptions()[0].rewardId, 0}},
                                        [=](auto&&) { ended(); });
        });
    }
    void Craft(bool isSale) {
        // A broken line can leave the inventory without data. The round then goes on without this
        // step.
        if (!root->Inventory->IsReady())
            return;
        // Takes the first card type that can be sold or bought. The choice may not be taken over,
        // hence the look at the current type, and if no card fits nothing is pressed.
        for (const auto& cardType : root->Inventory->InventoryDescription()->cardTypes) {
            root->Crafting->SetCardType(cardType);
            if (root->Crafting->CurrentCardType() != cardType ||
                !(isSale ? root->Crafting->CanSellCard() : root->Crafting->CanPurchaseCard()))
                continue;
            // Sets up the sale or purchase. The count in Press starts after this and covers the
            // finalizing.
            isSale ? root->Crafting->Sell() : root->Crafting->Purchase();
            return Press(isSale ? MeltPath : CraftPath,
                         [this](auto ended) { root->Crafting->FinalizeCrafting([=](auto&&) { ended(); }); });
        }
    }
    void SaveDeck() {
        if (!root->Inventory->IsReady())
            return;
        Ptr<InventoryDeck> deck = root->Inventory->InventoryDescription()->decks[0];
        root->Inventory->OpenDeck(deck->id);
        // The number of cuts so far goes into the name, so that a save which got lost shows up
        // later as a different deck name.
        root->Inventory->RenameDeck(deck->id, "Deck " + std::to_string(line.Cuts()));
        // This name is not among the counted paths, so the check for doubles has nothing to count.
        // Press is used here to wait for the answer, and saving a deck twice costs nothing.
        Press("save", [&](auto ended) { root->Inventory->SaveDeck(deck, [=](auto&&) { ended(); }); });
        // What has not arrived is sent again from now on.
        root->Inventory->CloseDeck();
    }

    using Holdings = std::map<std::string, int64_t>;
    Holdings HeldByBackend() {
        Holdings held;
        // Collects everything in one go on the server's thread, so no call can change the holdings
        // halfway through.
        running.Server.Run([&] {
            held = {{"gold", Owned().Amount(LocalServer::Currency::gold)},
                    {"gems", Owned().Amount(LocalServer::Currency::gems)},
                    {"packages", Owned().Packages("cardpack_core")}};
            for (const auto& [hash, cardType] : root->Inventory->CardTypeLookup()) {
                const auto copies = Owned().CopiesOf(hash);
                held["cards"] += copies.Regular + copies.Premium;
            }
            const JsonValue decks = LocalServer::PlayerDecks(running.Backend, root->AuthData()->ouid).Describe();
            // The deck's name becomes a key, so two maps differ when the names do.
            held[decks.Items().at(0)["displayName"].AsText()] = 1;
        });
        return held;
    }
    Holdings ShownByClient() {
        const ProfileStruct& profile = root->Profile->ProfileDescription();
        Holdings shown{
            {"gold", profile.gold}, {"gems", profile.gems}, {"packages", root->Packages->TotalPackagesRemaining()}};
        // An empty map cannot equal the backend's, which has its gold entry in any case, so the
        // comparison waits until the inventory is back.
        if (!root->Inventory->IsReady())
            return {};
        for (const auto& [hash, cardType] : root->Inventory->CardTypeLookup())
            shown["cards"] += cardType->numRegular + cardType->numPremium;
        shown[root->Inventory->InventoryDescription()->decks.at(0)->displayName] = 1;
        return shown;
    }

    TestClient client;
    TestPlayer player;
    TestStartUp start;
    Ref<ServicesManager> root;
    Counts pressed;
    // Written on the server's thread.
    Counts done;
    // Like done, this is used by the server's handlers and so stands before running: members are
    // destroyed in reverse, and the server goes first.
    std::set<std::string> ids;
    RunningBackend running;
    // Has to follow running, whose port it needs.
    BrittleLine line{running.Server.Port(), 1};
};

}  // namespace

TEST_F(BrokenConnections, CostNothingAndHideNothing) {
    line.SetBad(true);
    // Ends after 1000 cuts or at the first failure, since every later wait might last its full 30
    // seconds.
    for (int round = 0; line.Cuts() < 1000 && !HasFailure(); round++) {
        Buy();
        Open();
        Claim();
        // Sells in even rounds and buys in odd ones, so cards move both ways.
        Craft(round % 2 == 0);
        SaveDeck();
    }
    line.SetBad(false);
    // With the line whole again the client has to catch up by itself; nothing here asks it to
    // refresh.
    Reach([this] { return ShownByClient() == HeldByBackend(); });
    // Reach can only say that the condition was false. This prints both maps when they differ.
    EXPECT_EQ(ShownByClient(), HeldByBackend());
    for (const char* path : Costly)
        std::cout << path << ": pressed " << pressed[path] << ", done " << TimesDone(path) << '\n';
    std::cout << line.Cuts() << " cuts\n";
}
