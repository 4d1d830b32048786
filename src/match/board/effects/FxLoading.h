#pragma once

#include "engine/Routine.h"
#include "match/board/effects/FxVariants.h"

class Animator;
class VisualDirector;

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

// Makes objects of the templates of effects.
namespace SequenceDataLookup {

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
// A template that the client brings with it. None for an empty path.
Asset<ObjectTemplate> LoadDefinitionAsset(const std::string& path);
void ClearCache();

}  // namespace SequenceDataLookup
