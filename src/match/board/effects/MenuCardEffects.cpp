/*
 * Plays the default effect of an action on a card without a board. Play finds the definition,
 * waits for the instance, aims it at the card, starts it and waits for its whole chain. An action
 * without a default effect ends at once.
 */
#include "match/board/effects/MenuCardEffects.h"

#include "cards/Card3D.h"
#include "cards/effects/SequenceDataLookup.h"
#include "match/board/effects/FxLoading.h"
#include "match/board/effects/VisualDirector.h"
#include "ui/animation/AnimationUtils.h"

Routine MenuCardEffects::Play(Ref<Card3D> card, CardFxAction action) {
    Ptr<CardFxDefinition> definition = SequenceDataLookup::FindDefaultFxDefinition(action);
    if (!definition)
        co_return;
    auto effect = SequenceDataLookup::InstantiateDefinitionAssetAsync(nullptr, card->ClientCard, nullptr, definition);
    co_await effect;
    if (Ref<VisualDirector> director = effect->Visual) {
        AnimationUtils::SetLayerRecursive(director->Object(), "3DUI");
        director->SetData(card);
        director->Play();
        // A card or an effect that is gone ends the wait as well, or the routine would never
        // finish.
        co_await WaitUntil([=] { return !card || !director || director->IsTimelineComplete(); });
        // The player has left the card behind.
        if (!card && director)
            director->Discard();
    }
}

Routine MenuCardEffects::Preload(CardFxAction action) {
    if (auto definition = SequenceDataLookup::FindDefaultFxDefinition(action))
        co_await SequenceDataLookup::PreloadDefinitionAssetAsync(definition, true);
}

void MenuCardEffects::ForgetTemplates() {
    SequenceDataLookup::ClearCache();
}
