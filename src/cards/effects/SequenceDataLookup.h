#pragma once

#include <string>
#include <string_view>

#include "config/looks/CardFxDefinition.h"
#include "engine/Routine.h"

class Animator;
class BoardState;
struct Card;
class ClientCard;
class VisualDirector;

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

// One effect for two cards, from the start of its load on. Once it is done, it has a director unless nothing is to be
// shown.
struct FxDefinitionLoadResult : AsyncOperation {
    Ref<VisualDirector> Visual;
    // An effect that has only an animator belongs to the caller.
    Ref<Animator> Anim;
    Ptr<CardFxDefinition> Definition;
    Ptr<ClientCard> SourceCard;
    Ptr<ClientCard> TargetCard;
    // No chained effect, and no voice.
    bool SupressExtras = false;
    RoutineHandle Loading;

    FxDefinitionLoadResult();
    ~FxDefinitionLoadResult() override;
    bool IsDone() const override { return !Loading.IsRunning(); }
    // There is an effect, and the played card speaks with it.
    bool PlaysSummonVO() const { return (Visual || Anim) && Definition->PlaySummonVO && !SupressExtras; }
};

// Finds the definitions of effects, chooses among their templates, and makes objects of those.
namespace SequenceDataLookup {

// ---- Each answers none when there is no such definition ----

Ptr<CardFxDefinition> GetCardFxDefinition(int32_t assetHash);
// Ignores case.
Ptr<CardFxDefinition> FindFxDefinitionByName(std::string_view name);
Ptr<CardFxDefinition> FindDefaultFxDefinition(CardFxAction action);
// The card's own effect for the action; the default when it has none, or without a card.
Ptr<CardFxDefinition> FindOverrideOrDefaultFxDefinition(const Card* card, CardFxAction action);

// ---- Templates: FxVariants.cpp ----

struct FxDefinitionTestResult {
    // Empty when nothing is to be shown.
    std::string Asset;
    bool SupressExtras = false;
};

// The board and the cards may be none.
FxDefinitionTestResult GetMainAsset(Ref<BoardState> board, const CardFxDefinition& definition,
                                    const Ptr<ClientCard>& source, const Ptr<ClientCard>& target,
                                    const FxVariantTestOverrides& overrides);

// ---- Objects: FxLoading.cpp ----

// Also outside of a match, without a board. The effects that follow it by `PlayNext` are chained to it. Its object goes
// by itself after it has played.
//
//     auto effect = SequenceDataLookup::InstantiateDefinitionAssetAsync(nullptr, card, nullptr, definition);
//     co_await effect;
//
Ptr<FxDefinitionLoadResult> InstantiateDefinitionAssetAsync(Ref<BoardState> board, Ptr<ClientCard> source,
                                                            Ptr<ClientCard> target, Ptr<CardFxDefinition> definition,
                                                            const FxVariantTestOverrides& overrides = {});

// The player's template, and with `preloadAll` those of the variants.
Routine PreloadDefinitionAssetAsync(Ptr<CardFxDefinition> definition, bool preloadAll);
Routine PreloadDefinitionAssetAsync(std::string path);
void ClearCache();

}  // namespace SequenceDataLookup
