#pragma once

#include <string>

#include "config/looks/CardFxDefinition.h"
#include "engine/Ref.h"

class BoardState;
class ClientCard;

// What the variants of an effect are told beyond its cards.
struct FxVariantTestOverrides {
    // The effect shows the result of a condition about this subtype.
    bool IsConditionalSubtypeEffect = false;
    CardSubtype ConditionalSubtype = CardSubtype::Creature;
    bool IsMoveZoneEffect = false;
    GameZoneName MoveFromZone = GameZoneName::None;
    GameZoneName MoveToZone = GameZoneName::None;
    bool ForceRevealed = false;
};

// Chooses among the templates of an effect.
namespace SequenceDataLookup {

struct FxDefinitionTestResult {
    // Empty when nothing is to be shown.
    std::string Asset;
    bool SupressExtras = false;
};

// The board and the cards may be none.
FxDefinitionTestResult GetMainAsset(Ref<BoardState> board, const CardFxDefinition& definition,
                                    const Ptr<ClientCard>& source, const Ptr<ClientCard>& target,
                                    const FxVariantTestOverrides& overrides);

}  // namespace SequenceDataLookup
