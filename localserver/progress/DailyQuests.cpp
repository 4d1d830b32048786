/*
 * Picks new daily quests for a player at random, out of those that the owned cards can fulfil.
 * Roll first sorts the quests into candidates and the givers already in use, then draws one at a
 * time from the candidates with the best rank. Each draw adds its giver, which changes the ranks
 * for the next draw.
 */
#include "localserver/progress/DailyQuests.h"

#include <algorithm>

#include "base/Random.h"
#include "localserver/Content.h"
#include "rules/effects/cards/TreasureHuntActions.h"

namespace LocalServer {

namespace {

// Whoever has only the first decks cannot choose what is in them.
bool SuitsAnyDeck(const Quest& quest) {
    using enum QuestGoalType;
    return quest.Goal.Type == SummonCount || quest.Goal.Type == PlayCount || quest.Goal.Type == RunesBrokenCount;
}

// Looks through all effects of the card for an action that counts towards this type of goal.
bool Advances(const Card& card, QuestGoalType goal) {
    auto isStep = [goal](const CardEffectAction& entry) {
        const auto* step = dynamic_cast<const CardActions::IncrementQuestProgress*>(entry.Action.Get());
        return step && step->QuestType == goal;
    };
    return std::ranges::any_of(card.TriggeredEffects, [&](const Ptr<TriggeredEffect>& text) {
        return std::ranges::any_of(text->EffectGroup.Effects, [&](const Ptr<Effect>& effect) {
            return std::ranges::any_of(effect->CardActions, isStep);
        });
    });
}

bool HasCardsFor(const QuestGoal& goal, const Possessions& owned) {
    auto owns = [&](auto isWanted) {
        return std::ranges::any_of(owned.Cards(), [&](const auto& entry) {
            // An owned id may have no card in the content, or an entry may have no copies left;
            // neither counts.
            const Ptr<Card> card = Content().FindCardById(entry.first);
            return card && owned.CopiesOf(entry.first).Total() > 0 && isWanted(*card);
        });
    };
    // Some goals are counted by the texts of single cards only.
    auto advances = [&](const Card& card) { return Advances(card, goal.Type); };
    // Asks the whole collection, not the player's cards: if no card at all advances the goal, it
    // is counted in some other way and needs no such card.
    const bool needsCard = std::ranges::any_of(Content().CardCollection, [&](const Ptr<CardSet>& set) {
        return std::ranges::any_of(set->Cards, [&](const Ptr<Card>& card) { return advances(*card); });
    });
    if (needsCard && !owns(advances))
        return false;
    // A deck can have three attributes only with a card that has three.
    auto joinsThree = [](const Card& card) {
        return std::ranges::count_if(card.Subtypes, [](CardSubtype each) {
                   return SubtypeUtils::IsColorSubtype(each) && each != CardSubtype::Neutral;
               }) == 3;
    };
    if (goal.WithThreeAttributes && !owns(joinsThree))
        return false;
    // Different cards may cover the attributes. Without attributes this is true.
    return std::ranges::all_of(goal.DeckAttributes, [&](CardSubtype attribute) {
        return owns([&](const Card& card) { return card.HasSubtype(attribute); });
    });
}

}  // namespace

std::vector<int32_t> DailyQuests::Roll(size_t count, const std::vector<int32_t>& taken, const Possessions& owned,
                                       bool isNewcomer) {
    std::vector<Ptr<Quest>> candidates;
    std::vector<QuestGiverType> givers;
    for (const Ptr<Quest>& quest : Content().Quests) {
        if (quest->QuestType != QuestType::Daily)
            continue;
        // A taken quest is never offered again, but its giver is remembered.
        if (std::ranges::count(taken, quest->ResourceId.Id) > 0)
            givers.push_back(quest->QuestGiverType);
        else if (quest->Production && HasCardsFor(quest->Goal, owned))
            candidates.push_back(quest);
    }
    // Quests with the lowest rank are offered first.
    auto rank = [&](const Ptr<Quest>& quest) {
        const bool isTooHard = isNewcomer && !SuitsAnyDeck(*quest);
        // From 0 to 3. Being too hard weighs 2 and a repeated giver 1, so a newcomer gets an easy
        // quest from a known giver (1) before a hard one from a new giver (2).
        return 2 * isTooHard + (std::ranges::count(givers, quest->QuestGiverType) > 0);
    };
    std::vector<int32_t> chosen;
    // Ends early when the candidates run out, so the result can be shorter than `count`.
    while (chosen.size() < count && !candidates.empty()) {
        const int best = rank(*std::ranges::min_element(candidates, {}, rank));
        // Moves the quests of the best rank to the front, so that a random offset below their
        // number hits one of them. With ranks 1, 0, 1, 0 the draw is among the first two places.
        const auto others = std::ranges::partition(candidates, [&](const auto& quest) { return rank(quest) == best; });
        auto place = candidates.begin() + Random::Below(static_cast<int>(others.begin() - candidates.begin()));
        chosen.push_back((*place)->ResourceId.Id);
        givers.push_back((*place)->QuestGiverType);
        // Must come last, because erasing makes `place` invalid.
        candidates.erase(place);
    }
    return chosen;
}

}  // namespace LocalServer
