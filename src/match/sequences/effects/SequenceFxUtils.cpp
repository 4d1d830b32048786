/*
 * Finds, loads and plays the visual effects for match sequences, and looks up or recycles the
 * cards they touch. LoadCardFx starts a load and swaps in a tracking routine, which registers the
 * visual with the board's tracker. PlayFx awaits that, then aims, starts and watches the visual
 * until its timeline ends. A missing definition gives an empty result instead of a null one, so
 * callers test Visual before they use it.
 */
#include "match/sequences/effects/SequenceFxUtils.h"

#include <algorithm>

#include "base/Lists.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"

namespace SequenceFxUtils {

Ptr<CardFxDefinition> FindFxDefinition(const MatchLogAnimationData& data) {
    const auto& action = data.ActionData;
    if (action && action->asset_hash() != CardFxRelationData::InvalidAssetHash_)
        return SequenceDataLookup::GetCardFxDefinition(action->asset_hash());
    // The action's hash comes first and the header's is the fallback, but these two types must not
    // borrow the header's effect.
    bool needsOwnEffect =
        action && (action->type() == CcgRpc::ACTION_COPY_KEYWORDS || action->type() == CcgRpc::ACTION_START_CUSTOM_UI);
    if (!data.HeaderContext || needsOwnEffect)
        return nullptr;
    return SequenceDataLookup::GetCardFxDefinition(data.HeaderContext->asset_hash());
}

Ptr<CardFxDefinition> FindFxDefinition(const Ref<Card3D>& card, EffectTriggerType trigger) {
    if (!card || !card->ClientCard || !card->ClientCard->BaseCard)
        return nullptr;
    for (const auto* relations :
         {&card->ClientCard->BaseCard->CardFxRelations, &GameManager::Instance().Config->CardFxDefaults}) {
        // The card's own relations come before the defaults; the first match ends the search, even
        // if its hash yields no definition.
        if (const auto* relation = Lists::Find(*relations, trigger, &CardFxRelationData::EffectTriggerType))
            return SequenceDataLookup::GetCardFxDefinition(relation->AssetHash);
    }
    return nullptr;
}

static Routine TrackWhenLoaded(Ptr<FxDefinitionLoadResult> effect, RoutineHandle loading, Ptr<MatchFxTracker> tracker,
                               bool isRepeatable) {
    co_await loading;
    Ref<VisualDirector> director = effect->Visual;
    if (!director)
        co_return;
    director->IsPartOfRepeatableDef = isRepeatable;
    // A visual that the tracker turns down is discarded here, before whoever awaits the load goes
    // on.
    if (!tracker->AddTrackingReference(effect->Definition->Name, director, director->OnlySingleInstance))
        director->Discard();
}

Ptr<FxDefinitionLoadResult> LoadCardFx(Ref<BoardState> board, Ptr<CardFxDefinition> definition, Ptr<ClientCard> source,
                                       Ptr<ClientCard> target, const FxVariantTestOverrides& overrides,
                                       const RepeatHandle& repeats) {
    if (!definition)
        return Make<FxDefinitionLoadResult>();
    RepeatHandle chain = repeats ? repeats : NewRepeatHandle();
    MatchFxTracker::UpdateRepeatableFxInstances(*chain, definition);
    // A valid chain decides the definition, which can differ from the one asked for.
    auto effect = SequenceDataLookup::InstantiateDefinitionAssetAsync(
        board, std::move(source), std::move(target), chain->IsValid() ? chain->Definition : definition, overrides);
    // The old handle is passed to the tracking routine before Loading is overwritten, so awaiting
    // the result covers both load and registration.
    effect->Loading =
        board->StartRoutine(TrackWhenLoaded(effect, effect->Loading, board->MatchFxTracker, chain->IsValid()));
    return effect;
}

Routine PlayFx(Ref<BoardState> board, CardFx fx) {
    auto effect = LoadCardFx(board, fx.Definition, fx.SourceModel ? fx.SourceModel : ModelOf(fx.Source),
                             fx.TargetModel ? fx.TargetModel : ModelOf(fx.Target), fx.Overrides, fx.Repeats);
    co_await effect;
    Ref<VisualDirector> director = effect->Visual;
    if (!director)
        co_return;

    // Aim replaces SetData, so it has to pass on owner, source and target itself.
    if (fx.Aim)
        fx.Aim(*director);
    else
        director->SetData(board, fx.Owner, fx.Source, fx.Target);
    if (fx.SourceSpeaks && effect->PlaysSummonVO()) {
        if (fx.Source)
            SequenceUtils::PlayCardVO(fx.Source, CardVOType::Play);
        else if (fx.HiddenSource && fx.HiddenSource->BaseCard)
            SequenceUtils::PlayCardVO(fx.HiddenSource, CardVOType::Play, nullptr, nullptr);
    }
    director->Play();
    if (fx.OnStart)
        fx.OnStart(*director);

    // The visual may vanish during a wait, so it is tested on each pass. OnComplete runs either
    // way and gets the load result, not the visual.
    while (director && !director->IsTimelineComplete()) {
        if (fx.EachFrame)
            fx.EachFrame(*director);
        co_await NextFrame();
    }
    if (fx.OnComplete)
        fx.OnComplete(*effect);
}

void PlayHudEffects(const BoardState& board, const Ptr<CardFxDefinition>& definition, PlayerControllerType actingSide) {
    using enum PlayerControllerType;
    if (!definition || !board.MatchUI)
        return;
    for (const CardFxDefinitionUiFx& effect : definition->UiFx) {
        // Player acting with OtherPlayer gives true != true, so Opponent; Opponent acting with
        // OtherPlayer gives false != true, so Player. Other requirements keep the acting side.
        bool isLocal = (actingSide == Player) != (effect.OwnerRequirement == OwnerRequirement::OtherPlayer);
        board.MatchUI->PlayFx(effect.Type, isLocal ? Player : Opponent, effect.AudioEvent);
    }
}

Ptr<ClientCard> ModelOf(Ref<Card3D> card) {
    return card ? card->ClientCard : nullptr;
}

Ref<Card3D> FindCardOrBearer(const BoardState& board, int32_t netUid) {
    if (auto card = board.FindCardByNetUid(netUid))
        return card;
    CardNetUid bearer = board.Piles.GetItemOwner(CardNetUid(netUid));
    return bearer.IsValid() ? board.FindCardByNetUid(bearer.Id) : nullptr;
}

Ptr<ClientCard> FindModel(const BoardState& board, int32_t netUid) {
    auto model = ModelOf(board.FindCardByNetUid(netUid));
    // Falls back to cards in the piles that have no visual.
    return model ? model : board.Piles.FindNonVisualClientCard(netUid);
}

std::optional<Vector3> FindDeadCardPosition(const BoardState& board, int32_t netUid) {
    auto dead = std::ranges::find(board.DeadCardCache, netUid, &DeadCardReference::CardNetUid);
    return dead == board.DeadCardCache.end() ? std::nullopt : std::optional(dead->FinalPosition);
}

void PutInSlot(Card3D& card, const IClientGameZone& zone) {
    card.SetAnimating(false);
    // Placed before it is switched on, so that it doesn't appear at its old spot.
    card.Transform().SetPosition(zone.FindCardPosition(card.NetUid().Id));
    card.Object().SetActive(true);
}

void RecycleCard(BoardState& board, Ref<Card3D> card) {
    if (!card)
        return;
    auto zone = board.FindGameZoneWithCard(card);
    if (!zone)
        return board.MatchCardPool->ReturnCard(card);
    // Counts down so that a removal can't shift positions still to be checked: with three
    // positions, i is 2, 1, then 0.
    for (int i = zone->GetPositionCount(); i-- > 0;) {
        if (zone->FindCardAtPosition(i) == card)
            zone->RemoveAndRecycleCardAt(board, i);
    }
}

Routine RemoveCardAfterFx(Ref<BoardState> board, Ref<Card3D> card, Ref<VisualDirector> director) {
    co_await VisualDirector::WaitForComplete(director);
    // The board may be gone after the wait; RecycleCard itself copes with a null card.
    if (board)
        RecycleCard(*board, card);
}

}  // namespace SequenceFxUtils
