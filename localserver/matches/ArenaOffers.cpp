/*
 * Draws the random parts of arena runs from the loaded content: classes and cards to choose from,
 * whole drafted decks, and the opponents of a solo run. Nearly everything goes through Draw, which
 * picks without putting back, and AnyOf, which picks one entry. Opponents first settles the
 * special matches, then fills the other places with people and decks that have not come up yet.
 * Nothing is kept between calls, so callers store what they were offered.
 */
#include "localserver/matches/ArenaOffers.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/MurmurHash3.h"
#include "base/Random.h"
#include "localserver/Content.h"

namespace LocalServer {

namespace {

// Also the least number of cards that a rarity needs in Cards to be offered at all.
constexpr size_t OffersAtATime = 3;

// Gives a reference into the list, so the list must outlive it. The list needs at least one entry,
// as an empty one has no valid index.
template <class List>
const auto& AnyOf(const List& list) {
    return list.at(static_cast<size_t>(Random::Below(static_cast<int>(list.size()))));
}

// Picks a few at random, none of them twice.
std::vector<int32_t> Draw(std::vector<int32_t> from, size_t count = OffersAtATime) {
    // The list comes by value, so erasing from it leaves the caller's own untouched. With fewer
    // entries than asked for, all of them come back, in random order.
    std::vector<int32_t> drawn;
    while (drawn.size() < count && !from.empty()) {
        auto place = from.begin() + Random::Below(static_cast<int>(from.size()));
        drawn.push_back(*place);
        from.erase(place);
    }
    return drawn;
}

// Somebody whom the player has not met yet, if there is one, and who plays that deck if possible.
int32_t PickAvatar(const CustomDeck& deck, const std::vector<int32_t>& met) {
    std::vector<int32_t> own;
    for (const UniqueResourceReference& avatar : deck.ValidAvatars)
        own.push_back(avatar.resourceId);
    // The deck's own avatars are tried first, then everybody from practice. The loop works on
    // copies, so own still has the people already met when the last line needs them.
    for (std::vector<int32_t> people : {own, ArenaOffers::People()}) {
        std::erase_if(people, [&](int32_t avatar) { return std::ranges::find(met, avatar) != met.end(); });
        if (!people.empty())
            return AnyOf(people);
    }
    // Everybody has been met, so somebody of this deck comes again. 0 stands for a deck that names
    // no avatars.
    return own.empty() ? 0 : AnyOf(own);
}

// The matches of a solo run that have a scenario, which brings its own opponent and lanes: the boss, and in some runs a
// featured one.
struct SpecialMatches {
    int BossPlace = Content().SoloArenaData->Constants.TotalNumMatches - 1;
    Ptr<Scenario> Boss = Find(AnyOf(Content().SoloArenaData->BossScenarios));
    // No match has this place, so a run without a featured match needs no further check.
    int FeaturedPlace = -1;
    Ptr<Scenario> Featured;

    SpecialMatches() {
        // The chance is in percent: with 30, the draws 0 to 29 of 0 to 99 bring a featured match.
        const auto& features = Content().SoloArenaData->FeatureMatches;
        if (features.empty() || Random::Below(100) >= Content().SoloArenaData->Constants.FeatureMatchChancePerRun)
            return;
        // Draws from the places before the boss, so the two never fall together.
        FeaturedPlace = Random::Below(BossPlace);
        Featured = Find(AnyOf(features).Scenario);
    }
    static Ptr<Scenario> Find(const UniqueResourceReference& scenario) {
        return FindById(Content().Scenarios, scenario.resourceId);
    }
};

}  // namespace

std::vector<int32_t> ArenaOffers::Classes() {
    std::vector<int32_t> classes;
    for (const Ptr<ArenaClass>& arenaClass : Content().SoloArenaData->ArenaClasses)
        classes.push_back(arenaClass->ResourceId.Id);
    return Draw(classes);
}

std::vector<int32_t> ArenaOffers::Cards(const ArenaClass& arenaClass, const std::vector<int32_t>& deck) {
    // Subtypes that are no colours do not matter here, and neutral fits every class. As all
    // subtypes must fit, a card of two colours needs both of them in the class.
    auto fits = [&](CardSubtype attribute) {
        return !SubtypeUtils::IsColorSubtype(attribute) || attribute == CardSubtype::Neutral ||
               std::ranges::find(arenaClass.Colors, attribute) != arenaClass.Colors.end();
    };
    std::map<CardRarity, std::vector<int32_t>> byRarity;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            const bool isTaken = card->Unique && std::ranges::count(deck, card->ResourceId.Id) > 0;
            if (card->Production && card->Source == CardSource::Normal && !card->InvalidArenaPick && !isTaken &&
                std::ranges::all_of(card->Subtypes, fits))
                byRarity[card->Rarity].push_back(card->ResourceId.Id);
        }
    }
    // Each entry is equally likely, so doubling sets the odds: common and rare come in two of six
    // draws each, epic and legendary in one.
    constexpr CardRarity Rarities[] = {CardRarity::Common, CardRarity::Common, CardRarity::Rare,
                                       CardRarity::Rare,   CardRarity::Epic,   CardRarity::Legendary};
    // A rarity without fitting cards becomes an empty list here and falls back to common ones
    // below. The reference survives that second lookup, because a map does not move its entries.
    const std::vector<int32_t>& chosen = byRarity[Rarities[Random::Below(std::size(Rarities))]];
    // A class may have too few legendary cards for a choice.
    return Draw(chosen.size() < OffersAtATime ? byRarity[CardRarity::Common] : chosen);
}

std::vector<int32_t> ArenaOffers::Draft() {
    const Ptr<ArenaClass> arenaClass = FindById(Content().SoloArenaData->ArenaClasses, Classes().front());
    std::vector<int32_t> deck;
    // The deck grows within the loop, so that a unique card taken once is not offered again. There
    // must be a fitting card each time, since front needs one.
    while (std::ssize(deck) < Content().SoloArenaData->Constants.CardsToDraftAtStart)
        deck.push_back(Cards(*arenaClass, deck).front());
    return deck;
}

std::vector<ArenaMatch> ArenaOffers::Opponents() {
    const SpecialMatches special;
    std::vector<int32_t> met;
    // Entered before the first place is filled, so that no ordinary match uses up the people of
    // the special ones.
    for (const Ptr<Scenario>& scenario : {special.Boss, special.Featured}) {
        if (scenario)
            met.push_back(scenario->AiOpponent.resourceId);
    }

    std::vector<Ptr<CustomDeck>> unmet;
    std::vector<ArenaMatch> matches;
    for (int place = 0; place <= special.BossPlace; place++) {
        // Decks repeat only after all have had their turn: with 5 decks, places 0 to 4 use each
        // once and place 5 starts over. At least one deck must be available in the arena.
        if (unmet.empty())
            std::ranges::copy_if(Content().CustomDecks, std::back_inserter(unmet), &CustomDeck::AvailableInArena);
        const Ptr<CustomDeck> deck = AnyOf(unmet);
        std::erase(unmet, deck);
        const Ptr<Scenario> boss = place == special.BossPlace ? special.Boss : nullptr;
        const Ptr<Scenario> featured = place == special.FeaturedPlace ? special.Featured : nullptr;
        const Ptr<Scenario> scenario = boss ? boss : featured;
        const int32_t avatar = scenario ? scenario->AiOpponent.resourceId : PickAvatar(*deck, met);
        met.push_back(avatar);
        CardLaneType lane = scenario ? CardLaneType::Default : AnyOf(Content().SoloArenaData->PossibleLanes);
        // Lanes are stored as hashes of their names, and ArenaRuns::FindLanes compares with the
        // same hash to get the lane back. The two scenario fields hold 0 when the match is not of
        // that sort.
        matches.push_back({.orderIndex = place,
                           .avatarTypeHash = avatar,
                           .deckTypeHash = deck->ResourceId.Id,
                           .scenarioTypeHash = boss ? boss->ResourceId.Id : 0,
                           .featuredMatchTypeHash = featured ? featured->ResourceId.Id : 0,
                           .laneTypeHash1 = MurmurHash3::Hash("Default"),
                           .laneTypeHash2 = MurmurHash3::Hash(ToString(lane))});
    }
    return matches;
}

std::vector<int32_t> ArenaOffers::People() {
    std::set<int32_t> people;
    for (const Ptr<CustomDeck>& deck : Content().CustomDecks) {
        for (const UniqueResourceReference& avatar : deck->ValidAvatars) {
            if (deck->AvailableInPractice)
                people.insert(avatar.resourceId);
        }
    }
    // The set has removed duplicates. Asking for as many as there are makes Draw a shuffle.
    return Draw({people.begin(), people.end()}, people.size());
}

}  // namespace LocalServer
