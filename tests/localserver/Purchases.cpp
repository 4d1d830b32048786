/*
 * Buys offers from the shop as a player would and checks what follows: packs, purses, rewards to
 * be shown, locks on decks and collections, and the texts that describe them. Each test that needs
 * a backend makes its own town, so nothing bought in one is owned in another. Most act through
 * requests and then look at the catalog or the possessions. Where a card or an amount of money is
 * only a precondition, they add it to the possessions directly.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "config/cards/FixedCollection.h"
#include "localserver/Content.h"
#include "localserver/Texts.h"
#include "localserver/collection/Possessions.h"
#include "localserver/shop/Bundles.h"
#include "services/core/OnboardingProgress.h"
#include "services/features/shop/ShopCatalog.h"
#include "tests/localserver/LocalTown.h"

using LocalServer::Currency;
using LocalServer::Possessions;

namespace {

// The language goes to the backend as part of the action, in the form of a query.
JsonValue FindOffer(LocalTown& town, const std::string& key, const std::string& language = "en") {
    const JsonValue catalog = town.Call(town.Mia, EndpointType::Shop, "fetchCatalog?lang=" + language, {})["catalog"];
    for (const JsonValue& item : catalog["items"].Items()) {
        if (item["itemKey"].AsText() == key)
            return item;
    }
    // An unknown key yields an empty value and no failure here, so it is up to the caller's check
    // to notice that the offer is missing.
    return {};
}

void Buy(LocalTown& town, const std::string& offer) {
    // Added on every call, so the price does not depend on what the player has spent before.
    Possessions(town.Backend, town.Mia).Add(Currency::gold, 5000);
    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Shop, "purchaseWithGold",
                            JsonValue().Set("offerId", offer).Set("count", 1)),
              ResultCode::Ok);
}

}  // namespace

TEST(Purchases, NewcomersGetTheirPacksAfterTheyHaveBoughtOne) {
    LocalTown town;
    Possessions owned(town.Backend, town.Mia);
    LocalServer::Bundles::Deliver(owned, "quest_pack_1");
    // The pack of the quest has been delivered but is held back: it does not count until the
    // player has bought one and finished the lesson.
    EXPECT_EQ(owned.Packages("cardpack_core"), 0);
    town.Call(town.Mia, EndpointType::Shop, "purchaseWithGold",
              JsonValue().Set("offerId", "packs_core_1").Set("count", 1));
    EXPECT_EQ(owned.Packages("cardpack_core"), 1);
    // The same progress is reported twice. The second report must change nothing, so the total is
    // 5 both times.
    for (int time = 0; time < 2; time++) {
        town.Call(town.Mia, EndpointType::Profile, "setOnboardingProgress",
                  JsonValue().Set("progressType", static_cast<int>(OnboardingProgressType::IsShopTutorialComplete)));
        // The bought one, that of the quest, and three for the lesson.
        EXPECT_EQ(owned.Packages("cardpack_core"), 5);
    }
}

TEST(Purchases, NoPurseHoldsMoreThanTheClientShows) {
    LocalTown town;
    Possessions owned(town.Backend, town.Mia);
    for (Currency coins : {Currency::gold, Currency::gems}) {
        // The sum is cut to 99,999 when it is stored and not just when it is read. Were the
        // surplus kept, spending 99 would still leave more than 99,900.
        owned.Add(coins, 200'000);
        EXPECT_EQ(owned.Amount(coins), 99'999);
        EXPECT_TRUE(owned.Spend(coins, 99));
        EXPECT_EQ(owned.Amount(coins), 99'900);
    }
}

TEST(Purchases, ShowWhatIsMoreThanPacksAndTickets) {
    LocalTown town;
    Possessions(town.Backend, town.Mia).Add(Currency::gold, 10'000);
    size_t shown = 0;
    // Only the first entry is written as a pair, which gives the list its element type; the others
    // are converted to it.
    for (auto [offer, isShown] : {std::pair("packs_core_1", false),
                                  {"event_ticket", false},
                                  {"story_corvell_act_1", false},
                                  {"gift_of_the_stall", true},
                                  {"cardback_Hearth", true},
                                  {"collection_marsh", true}}) {
        EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Shop, "purchaseWithGold",
                                JsonValue().Set("offerId", offer).Set("count", 1)),
                  ResultCode::Ok)
            << offer;
        // Nothing is claimed in between, so the list keeps growing: 0, 0 and 0 for the first three
        // offers, then 1, 2 and 3.
        shown += isShown;
        EXPECT_EQ(town.Call(town.Mia, EndpointType::Rewards, "list", {})["rewards"].Size(), shown) << offer;
    }
}

TEST(Purchases, ExtraCardsTurnIntoTheGemsThatAreTold) {
    LocalTown town;
    Possessions owned(town.Backend, town.Mia);
    // Nine copies are more than a deck can use, so there are extras to melt.
    owned.AddCards(UniqueResourceId::FromName("kettle_ram").Id, 9);
    const int64_t before = owned.Amount(Currency::gems);
    const int64_t gems = town.Call(town.Mia, EndpointType::Crafting, "soulTrapExtras",
                                   JsonValue().Set("priority", "nonPremiums"))["numGems"]
                             .AsInt();
    // Without this check, an answer of 0 gems and an unchanged purse would pass as a match.
    EXPECT_GT(gems, 0);
    EXPECT_EQ(owned.Amount(Currency::gems), before + gems);
}

TEST(Purchases, WhatACollectionHasUnlockedStaysOpenWhenACardOfItIsMelted) {
    LocalTown town;
    // Looks the offer up anew each time, because the state is worked out for the catalog of that
    // moment.
    auto isLocked = [&] {
        return FindOffer(town, "collection_workshop")["itemState"].AsInt() ==
               static_cast<int>(IChannelCatalogItemState::Locked);
    };
    EXPECT_TRUE(isLocked());
    Buy(town, "collection_marsh");
    EXPECT_FALSE(isLocked());
    const JsonValue card = JsonValue().Set("typeHash", UniqueResourceId::FromName("fisher_queen").Id).Set("amount", 1);
    // The sale must succeed, or the check after it would say nothing about a card that is gone.
    // The lock then has to stay open although the collection is no longer complete.
    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Crafting, "sell", card), ResultCode::Ok);
    EXPECT_FALSE(isLocked());
}

TEST(Purchases, StayOwnedWhenAPremiumCopyTakesThePlaceOfAPlainOne) {
    LocalTown town;
    Buy(town, "collection_marsh");
    Possessions(town.Backend, town.Mia).AddCards(UniqueResourceId::FromName("canal_cutpurse").Id, 1, true);
    // With a premium copy added, the plain ones are melted first. Both offers must still count as
    // owned, so premium copies have to count towards them like plain ones.
    town.Call(town.Mia, EndpointType::Crafting, "soulTrapExtras", JsonValue().Set("priority", "nonPremiums"));
    for (const char* offer : {"collection_marsh", "deck_preset_kettle_charge"})
        EXPECT_EQ(FindOffer(town, offer)["itemState"].AsInt(), static_cast<int>(IChannelCatalogItemState::Owned))
            << offer;
}

TEST(Purchases, ABoughtDeckIsNew) {
    LocalTown town;
    // Taken before the purchase and in whole seconds, so a deck bought within the same second has
    // an equal time and still passes.
    const int64_t before = DateTime::UtcNow().ToUnixSeconds();
    Buy(town, "deck_preset_harvest_home");
    EXPECT_GE(town.Backend.AccountOf(town.Mia).decks->front().modified, before);
}

TEST(Purchases, ABoughtDeckIsNotLockedAgainWhenACardOfItIsMelted) {
    LocalTown town;
    auto hasLockedDeck = [&] {
        const JsonValue decks = town.Call(town.Mia, EndpointType::Inventory, "list_v2", {})["inventory"]["decks"];
        return std::ranges::any_of(decks.Items(), [](const JsonValue& deck) { return deck["isLocked"].AsBool(); });
    };
    // A newcomer starts with a locked deck. After the purchase no deck in the list is locked,
    // which makes any later lock easy to see.
    EXPECT_TRUE(hasLockedDeck());
    Buy(town, "deck_preset_harvest_home");
    EXPECT_FALSE(hasLockedDeck());
    const int32_t card = town.Backend.AccountOf(town.Mia).decks->front().cards.front().typeHash;
    Possessions owned(town.Backend, town.Mia);
    // A negative number takes copies away; here it is the number of plain copies owned, so none of
    // those remain.
    owned.AddCards(card, -owned.CopiesOf(card).Regular);
    EXPECT_FALSE(hasLockedDeck());
}

TEST(Purchases, AreDescribedInThePlayersWords) {
    LocalTown town;
    for (const auto& [language, ticket] : {std::pair("es_ES", "Entrada de arena"), {"es_MX", "Boleto de arena"}}) {
        // This request carries the region, while the catalog below is asked for in plain \"es\".
        // The backend has to remember the region from here to choose between the two words for a
        // ticket.
        town.Call(town.Mia, EndpointType::GenericInventory, std::string("fetch?lang=") + language, {});
        EXPECT_EQ(FindOffer(town, "event_ticket", "es")["summaryTitle"].AsText(), ticket);
    }
}

TEST(Purchases, OfPuzzlesAreEachDescribedByATextOfTheirOwn) {
    LocalTown town;
    for (const auto& [puzzles, text] : {std::pair("puzzle_kitchen_act_1", "story.puzzles.kitchen.text"),
                                        {"puzzle_market_act_2", "story.puzzles.market.text"}})
        EXPECT_EQ(FindOffer(town, puzzles)["detailsDescription"].AsText(), LocalServer::Texts::Get("en", text));
}

// Needs no town: the names in the fixed collections are turned into ids and looked up in the
// content, so a misspelt name fails here and is printed.
TEST(Purchases, CollectionsHoldCardsThatExist) {
    for (const FixedCollection& collection : FixedCollection::All()) {
        for (const FixedCollection::Line& line : collection.Cards)
            EXPECT_TRUE(LocalServer::Content().FindCardById(UniqueResourceId::FromName(std::string(line.CardName)).Id))
                << line.CardName;
    }
}

TEST(Purchases, EachWeekHasAnOfferOfItsOwn) {
    LocalTown town;
    std::string last;
    for (int week = 1; week <= 3; week++) {
        const JsonValue items = town.Call(town.Mia, EndpointType::Shop, "fetchCatalog", {})["catalog"]["items"];
        std::string offers;
        for (size_t i = 0; i < items.Size(); i++) {
            // Each featured key is followed by a space, so the number of spaces is the number of
            // offers, and exactly one is expected.
            if (items[i]["tags"].Write().find("Featured") != std::string::npos)
                offers += items[i]["itemKey"].AsText() + " ";
        }
        EXPECT_EQ(std::ranges::count(offers, ' '), 1) << offers;
        // The exchange returns the offer of the week before and stores the present one. In the
        // first week there is none to compare with, so the check means something from the second
        // week on.
        EXPECT_NE(offers, std::exchange(last, offers)) << "in week " << week;
        DateTime::AdvanceForTest(TimeSpan::FromDays(7));
    }
}

TEST(Purchases, TellOfATitleThatItWasBought) {
    LocalTown town;
    // One that was not bought, to compare.
    Possessions(town.Backend, town.Mia).AddItem("title", "title_toymaker");
    town.Call(town.Mia, EndpointType::Shop, "purchaseWithGold",
              JsonValue().Set("offerId", "gift_of_the_stall").Set("count", 1));
    // The purchase is the only thing waiting here, since the title added directly leaves no reward
    // behind.
    const JsonValue reward = town.Call(town.Mia, EndpointType::Rewards, "list", {})["rewards"][0];
    const JsonValue part = JsonValue().Set("rewardId", reward["rewardId"]).Set("passIndex", 0);
    const JsonValue claimed = town.Call(town.Mia, EndpointType::Rewards, "acceptReward",
                                        JsonValue().Set("lang", "de_DE").Set("rewards", JsonValue::List{part}));
    // The claim names de_DE and is answered with the text kept under de.
    EXPECT_EQ(claimed["results"][0]["items"][0]["description"], LocalServer::Texts::Get("de", "titles.bought"));

    // Titles are the second category. Their ids and descriptions are two lists that belong
    // together by index.
    const JsonValue titles = town.Call(town.Mia, EndpointType::GenericInventory, "fetch", {})["categories"][1];
    // Holds in both directions: the title that was bought must have a description, and the others,
    // among them the one added above, must have none.
    for (size_t i = 0; i < titles["available"].Size(); i++)
        EXPECT_EQ(titles["descriptions"][i].AsText().empty(), titles["available"][i].AsText() != "title_night_trader");
}
