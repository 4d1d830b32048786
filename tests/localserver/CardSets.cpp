/*
 * Compares the card sets on sale with the cards in the game's content, and checks that players can
 * get them. Sets with packs are tried by opening packs, and those without have to be complete once
 * the rewards of all story events are claimed. CardsOf is the measure in both tests, so a card
 * that isn't available in packs is left out of either.
 */
#include <gtest/gtest.h>

#include <set>

#include "config/modes/Goods.h"
#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/StoryRewards.h"
#include "tests/localserver/LocalTown.h"

namespace {

// Goes through the whole collection and keeps the ids that match. An unknown set name gives an
// empty result rather than an error, which the first test would report as a missing rarity.
std::set<int32_t> CardsOf(std::string_view setName, CardRarity rarity) {
    std::set<int32_t> cards;
    for (const Ptr<CardSet>& set : LocalServer::Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            if (set->Name == setName && card->AvailableInPacks() && card->Rarity == rarity)
                cards.insert(card->ResourceId.Id);
        }
    }
    return cards;
}

}  // namespace

TEST(CardSets, HaveCardsOfEachRarityAndPacksOfTheirOwn) {
    LocalTown town;
    for (const CardSetGoods& set : CardSetGoods::All()) {
        std::set<int32_t> cards;
        for (CardRarity rarity : {CardRarity::Common, CardRarity::Rare, CardRarity::Epic, CardRarity::Legendary}) {
            EXPECT_FALSE(CardsOf(set.Name, rarity).empty()) << set.Name << " " << ToString(rarity);
            // Collects the four rarities into one pool, against which the opened cards are checked
            // below.
            cards.merge(CardsOf(set.Name, rarity));
        }
        if (!set.HasPacks())
            continue;
        // As many as one call opens.
        LocalServer::Possessions(town.Backend, town.Mia).AddPackages(set.PackKey(), 20);
        const JsonValue opened =
            town.Call(town.Mia, EndpointType::Packages, "massPackOpening", JsonValue().Set("bundleKey", set.PackKey()));
        EXPECT_EQ(opened["remaining"].AsInt(), 0) << set.Name;
        // Without this, an empty delivery would pass, as the loop over its cards would have
        // nothing to check.
        EXPECT_GT(opened["delivered"].Size(), 0u) << set.Name;
        for (const JsonValue& card : opened["delivered"].Items())
            EXPECT_TRUE(cards.contains(static_cast<int32_t>(card["typeHash"].AsInt()))) << set.Name;
    }
}

TEST(CardSets, OfTheStoriesAreCompleteAfterTheActs) {
    LocalTown town;
    LocalServer::StoryRewards rewards;
    // Gathers the bundles of every event in all campaigns, as if Mia had played through them, and
    // grants them together.
    for (const Ptr<Campaign>& campaign : LocalServer::Content().Campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents)
                    rewards.AddBundle(event->RewardsBundleKey);
            }
        }
    }
    // The first reward holds the granted bundles as passes. They still have to be accepted before
    // the cards are hers.
    const JsonValue reward = rewards.Grant(town.Backend, town.Mia)[size_t{0}];
    JsonValue parts{JsonValue::List()};
    for (const JsonValue& part : reward["rewardPasses"].Items())
        parts.Append(JsonValue().Set("rewardId", reward["rewardId"]).Set("passIndex", part["rewardPassIndex"]));
    town.Call(town.Mia, EndpointType::Rewards, "acceptReward", JsonValue().Set("rewards", parts));

    const LocalServer::Possessions owned(town.Backend, town.Mia);
    for (const CardSetGoods& set : CardSetGoods::All()) {
        for (CardRarity rarity : {CardRarity::Common, CardRarity::Rare, CardRarity::Epic, CardRarity::Legendary}) {
            // A set with packs passes without being owned, since its cards can be drawn. For the
            // others a single regular copy is enough, and the message names the card that no story
            // gives.
            for (int32_t card : CardsOf(set.Name, rarity))
                EXPECT_TRUE(set.HasPacks() || owned.CopiesOf(card).Regular > 0)
                    << set.Name << ": " << LocalServer::Content().FindCardById(card)->Name;
        }
    }
}
