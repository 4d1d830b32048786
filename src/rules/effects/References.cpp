/*
 * Turns a reference written in the content into a card. EvaluateReference picks a way by the style
 * of the reference and ends at a card of the content, while GetReferenceServerCard ends at a card
 * in the match and knows only two of the styles. Random references go through the collection
 * selectors, less the excluded ids. Null is a normal answer throughout, so callers have to test
 * for it.
 */
#include "rules/effects/References.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Selectors.h"
#include "rules/state/ServerCardCatalog.h"

// The raw pointer keeps nothing alive: the game's content has to go on holding the card for as
// long as the result is used.
static const Card* FindCard(int32_t id) {
    return GameManager::Instance().GetCard(id).Get();
}

// The catalog of the card arguments wins, and that of the player arguments stands in when it is
// null. Both can be null, so the result needs a test.
static ServerCardCatalog* FindCatalog(const ActionArguments& arguments) {
    ServerCardCatalog* catalog = arguments.CardArguments.CardCatalog;
    return catalog ? catalog : arguments.PlayerArguments.CardCatalog;
}

// Takes the excluded ids by value because it adds those of the catalog, and the caller's list must
// not grow with each draw.
static const Card* DrawCard(const EditorCardReference& reference, const ActionArguments& arguments,
                            std::vector<int32_t> excludeCardIds) {
    // Without a catalog the draw still goes ahead, with only the caller's exclusions.
    if (const ServerCardCatalog* catalog = FindCatalog(arguments))
        excludeCardIds.insert(excludeCardIds.end(), catalog->ExcludeCardIds.begin(), catalog->ExcludeCardIds.end());
    else
        Log::Error("Failed to find card catalog for random selector");
    return GetRandomCardFromSelectorPool(reference.RandomCreationSelectors, arguments, excludeCardIds);
}

static const Card* FindChosenCard(const EditorCardReference& reference,
                                  const std::vector<CustomDisplayCard>* customCards) {
    if (!customCards) {
        Log::Error("No custom cards passed to EditorCardReferenceStyle.ChosenCustomUiCard");
        return nullptr;
    }
    if (reference.CustomUiCardIndex >= static_cast<int32_t>(customCards->size())) {
        Log::Error("Not enough custom cards passed to EditorCardReferenceStyle.ChosenCustomUiCard");
        return nullptr;
    }
    // Matches the index against CardOrder and not against the position in the vector. An offer may
    // thus be missing even though the index has passed the test of the size.
    const CustomDisplayCard* offer =
        Lists::Find(*customCards, reference.CustomUiCardIndex, &CustomDisplayCard::CardOrder);
    return offer && offer->HistoryCard ? FindCard(offer->HistoryCard->card_id()) : nullptr;
}

const Card* EvaluateReference(const EditorCardReference& reference, const ActionArguments& arguments,
                              const std::vector<CustomDisplayCard>* customCards,
                              const std::vector<int32_t>& excludeCardIds) {
    switch (reference.ReferenceStyle) {
        case EditorCardReferenceStyle::Specific:
            return FindCard(reference.CardIdReference);
        case EditorCardReferenceStyle::ByRoleType: {
            // The role names a card in the match, and its CardId leads back to the definition in
            // the content.
            const ServerCard* card = arguments.CardArguments.GetEventRoleCard(reference.CardRole);
            return card ? FindCard(card->CardId) : nullptr;
        }
        case EditorCardReferenceStyle::RandomFromSelector:
            return DrawCard(reference, arguments, excludeCardIds);
        case EditorCardReferenceStyle::ChosenCustomUiCard:
            return FindChosenCard(reference, customCards);
    }
    return nullptr;
}

const Card* FindFailureCard(const FailureCard& failureCard) {
    return failureCard.BaseCard.IsInvalid() ? nullptr : FindCard(failureCard.BaseCard.Id);
}

ServerCard* GetReferenceServerCard(const EditorCardReference& reference, const ActionArguments& arguments,
                                   const std::vector<CustomDisplayCard>* customCards) {
    if (reference.ReferenceStyle == EditorCardReferenceStyle::ByRoleType)
        return arguments.CardArguments.GetEventRoleCard(reference.CardRole);
    // A missing list gives null without a log line here, unlike in FindChosenCard.
    if (reference.ReferenceStyle != EditorCardReferenceStyle::ChosenCustomUiCard || !customCards)
        return nullptr;
    const CustomDisplayCard* offer =
        Lists::Find(*customCards, reference.CustomUiCardIndex, &CustomDisplayCard::CardOrder);
    const ServerCardCatalog* catalog = FindCatalog(arguments);
    return offer && catalog ? catalog->FindDynamicCard(offer->CardInstanceId) : nullptr;
}

const Card* GetRandomCardFromSelectorPool(const std::vector<Ptr<ICollectionConditionalExpression>>& selectors,
                                          const ActionArguments& arguments,
                                          const std::vector<int32_t>& excludeCardIds) {
    const ServerCardCatalog* catalog = arguments.CardArguments.CardCatalog;
    // A card may have no id yet, so 0 must not find one.
    if (catalog && catalog->DebugRandomCardId != UniqueResourceId::InvalidResourceId_) {
        // A forced card skips both the selectors and the exclusions. If its id finds nothing, the
        // usual draw follows.
        if (const Card* forced = FindCard(catalog->DebugRandomCardId))
            return forced;
    }
    std::vector<const Card*> pool = CollectionConditionals::EvaluateSelectorsOnCollection(
        selectors, arguments.CardArguments, arguments.PlayerArguments, arguments.TriggerArguments);
    // Excluded cards leave before the draw, so one draw is enough: from ids 4, 7 and 9 with 7
    // excluded, it chooses between 4 and 9.
    std::erase_if(pool, [&](const Card* card) { return Lists::Contains(excludeCardIds, card->ResourceId.Id); });
    return pool.empty() ? nullptr : DrawOne(pool, *arguments.TriggerGameState.RandomGenerator);
}

// Compares addresses, so it finds this very action object. Another action of the same class with
// equal values doesn't count.
static bool HasAction(const TriggeredEffect& triggered, const ICardAction& action) {
    return std::ranges::any_of(triggered.EffectGroup.Effects, [&](const Ptr<Effect>& effect) {
        return std::ranges::any_of(effect->CardActions,
                                   [&](const CardEffectAction& entry) { return entry.Action.Get() == &action; });
    });
}

ServerCard* FindGiver(const ServerCard& card, const ICardAction& action, const ServerCardCatalog& catalog) {
    auto grantsIt = [&](const Ptr<EnchantmentInstance>& instance) {
        return std::ranges::any_of(instance->Enchantment->GrantedEffects,
                                   [&](const Ptr<TriggeredEffect>& effect) { return HasAction(*effect, action); });
    };
    // If several enchantments grant the action, the first in the card's list decides who the giver
    // is.
    auto granting = std::ranges::find_if(card.Enchantments, grantsIt);
    return granting == card.Enchantments.end() ? nullptr : catalog.FindDynamicCard((*granting)->SourceId);
}
