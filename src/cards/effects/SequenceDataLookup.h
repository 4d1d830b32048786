#pragma once

#include <string_view>

#include "config/looks/CardFxDefinition.h"

struct Card;

// Finds the definitions of effects. Each answers none when there is no such definition.
namespace SequenceDataLookup {

Ptr<CardFxDefinition> GetCardFxDefinition(int32_t assetHash);
// Ignores case.
Ptr<CardFxDefinition> FindFxDefinitionByName(std::string_view name);
Ptr<CardFxDefinition> FindDefaultFxDefinition(CardFxAction action);
// The card's own effect for the action; the default when it has none, or without a card.
Ptr<CardFxDefinition> FindOverrideOrDefaultFxDefinition(const Card* card, CardFxAction action);

}  // namespace SequenceDataLookup
