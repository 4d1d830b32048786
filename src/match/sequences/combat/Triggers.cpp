/*
 * Announces that a card acts: a trigger fires, an ability is used, a dying card's effect runs, a
 * champion gets its kin, a hunt finds something or a custom effect plays. The sequences find the
 * card, then load and play the effect, mostly through PlayFx and often with a callback that aims
 * it. When the card is off the board, the fallbacks are its bearer, the place where it died, the
 * player's avatar or a model without visuals, depending on the sequence.
 */
#include "cards/Card3D.h"
#include "cards/text/CardKeywords.h"
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirectorData.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

// What shows that a card does something. What it then changes comes with later items.

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// --- A triggered effect begins ---

static UIGameMechanicTypes MechanicOf(const CcgRpc::HistoryItem& trigger) {
    // The trigger type wins over the item's own mechanic for these two; other triggers use
    // mechanic_type, which may be Invalid.
    switch (EffectTriggerType(trigger.effect_trigger_type())) {
        case EffectTriggerType::Pilfer:
            return UIGameMechanicTypes::Pilfer;
        case EffectTriggerType::Slay:
            return UIGameMechanicTypes::Slay;
        default:
            return UIGameMechanicTypes(trigger.mechanic_type());
    }
}

class SequenceEventTrigger : public AnimationSequence {
    SEQUENCE_MEMBERS(SequenceEventTrigger, EVENT_TRIGGER)
    bool RequiresCoroutine(const MatchLogAnimationData& data) const override {
        const CcgRpc::HistoryItem& trigger = *data.HeaderContext;
        // A trigger that the match log leaves out is bookkeeping, and its effect doesn't count.
        const bool hasEffect =
            trigger.asset_hash() != CardFxRelationData::InvalidAssetHash_ && !trigger.ignored_by_client_log();
        // The mechanic alone is enough: a slay that the log leaves out still runs for its flash.
        return hasEffect || MechanicOf(trigger) != UIGameMechanicTypes::Invalid;
    }
};
DESCRIBE(SequenceEventTrigger) {}

Routine SequenceEventTrigger::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const CcgRpc::HistoryItem& trigger = *data->HeaderContext;
    PlayerControllerType owner = SideOf(trigger.acting_player_instance_id());
    Ref<Card3D> source = FindCardOrBearer(*board, trigger.actor_card_net_uid());
    Ref<Card3D> target = board->FindCardByNetUid(trigger.target_card_net_uid());
    UIGameMechanicTypes mechanic = MechanicOf(trigger);
    if (source && mechanic != UIGameMechanicTypes::Invalid)
        source->ShowMechanicFx(mechanic);

    // Runs inside PlayFx after loading. It may capture locals by reference because this routine
    // awaits PlayFx to the end.
    auto aim = [&](VisualDirector& effect) {
        // With no source but a known place of death, the effect goes from there to the target.
        // Without a target, both ends are that same place.
        auto diedAt = FindDeadCardPosition(*board, trigger.actor_card_net_uid());
        // A pilfer whose card has left, and that has no target, comes from its player and not from where the card died.
        if (source)
            effect.SetData(board, owner, source, target);
        else if (diedAt && (target || mechanic != UIGameMechanicTypes::Pilfer))
            effect.SetData(board, owner, *diedAt, target ? target->Transform().Position() : *diedAt);
        else
            effect.SetData(board, owner, board->FindAvatar(owner), target);
    };
    // The models are passed separately, since a card without a Card3D can still have a model for
    // loading.
    co_await PlayFx(board,
                    {.Definition = SequenceDataLookup::GetCardFxDefinition(trigger.asset_hash()),
                     .SourceModel = source ? source->ClientCard : FindModel(*board, trigger.actor_card_net_uid()),
                     .TargetModel = FindModel(*board, trigger.target_card_net_uid()),
                     .Aim = aim});
}

// --- An ability is used ---

SEQUENCE(SequenceActivateAbility, EVENT_ACTIVATED_ABILITY) {
    const CcgRpc::HistoryItem& use = *data->HeaderContext;
    Ref<Card3D> card = board->FindCardByNetUid(use.actor_card_net_uid());
    if (!card)
        co_return;
    // PlayFx isn't used here, because it returns early without a visual and the opponent's line
    // below must be started regardless.
    auto effect =
        LoadCardFx(board, SequenceDataLookup::GetCardFxDefinition(use.asset_hash()), card->ClientCard, nullptr);
    co_await effect;
    if (effect->Visual) {
        effect->Visual->SetData(board, SideOf(card->OwnerNetId), card, nullptr);
        effect->Visual->Play();
    }
    // Abilities have no line of their own. The player's own card has spoken when it was chosen.
    if (SideOf(use.acting_player_instance_id()) == PlayerControllerType::Opponent)
        PlayCardVO(card, CardVOType::Attack);
    co_await VisualDirector::WaitForComplete(effect->Visual);
}

// --- A dying card's last effect ---

SEQUENCE(SequenceActionDeathrattle, ACTION_DEATHRATTLE) {
    if (!data->ActionData)
        co_return;
    int32_t netUid = data->ActionData->actor_card_net_uid();
    // Source is the bearer when an item's last effect runs, and null when neither is on the board.
    CardFx fx{.Definition = FindFxDefinition(*data),
              .Owner = SideOf(data->ActionData->acting_player_instance_id()),
              .Source = FindCardOrBearer(*board, netUid)};
    if (fx.Source) {
        fx.OnStart = [&](auto&) { fx.Source->Object().SetActive(true); };
    } else {
        // The lambda refers to this local fx while PlayFx works on a copy, so fx has to outlive
        // the call; the co_await below ensures that. An unknown place of death becomes the zero
        // vector.
        fx.Aim = [&](VisualDirector& effect) {
            effect.SetData(board, fx.Owner, FindDeadCardPosition(*board, netUid).value_or(Vector3::Zero),
                           Vector3::Zero);
        };
    }
    co_await PlayFx(board, fx);
}

// --- A champion learns its kin ---

static std::vector<CardSubtype> ChosenKin(const CcgRpc::HistoryCard& champion) {
    std::vector<CardSubtype> kin;
    HistoryUtilities::ForEachAttribute<RareAttributeType>(
        champion.affected_rare_attribute_name(), champion.affected_rare_attribute_value(),
        [&](RareAttributeType name, int32_t value) {
            using enum RareAttributeType;
            auto subtype = CardSubtype(value);
            bool isKin = subtype == CardSubtype::All_Creature_Types || SubtypeUtils::IsCreatureSubtype(subtype);
            // The range test relies on ManyKinChampion1 to ManyKinChampion4 being consecutive in
            // the enum. Other attributes, and values that aren't creature subtypes, are dropped.
            if (name >= ManyKinChampion1 && name <= ManyKinChampion4 && isKin)
                kin.push_back(subtype);
        });
    return kin;
}

SEQUENCE(SequenceActionManyKinChampionChoice, ACTION_MANY_KIN_CHAMPION_CHOOSE) {
    const auto& records = data->ActionData->affected_cards_array();
    if (auto champion = records.empty() ? nullptr : board->FindCardByNetUid(records[0].card_net_uid())) {
        // One handle for the whole loop, so that LoadCardFx treats the effects as one chain;
        // without it each call would start its own.
        auto repeats = NewRepeatHandle();
        for (CardSubtype kin : ChosenKin(records[0])) {
            auto aim = [&](VisualDirector& effect) {
                effect.SetData(board, SideOf(champion->OwnerNetId), champion, nullptr);
                // Has to be set before the visual starts, and differs on each pass: it carries the
                // localized name of this kin.
                effect.SetCustomComponentData(
                    VisualDirectorKeywordData{CardKeywords::GetLocalizedCardSubtypeValue(kin)});
            };
            co_await PlayFx(
                board, {.Definition = FindFxDefinition(*data), .Source = champion, .Repeats = repeats, .Aim = aim});
        }
    }
    // Runs even without a champion or kin, and otherwise after the last effect.
    FullCardRefresh(*data, *board);
}

// --- A treasure hunt comes along ---

static Routine ShowFind(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    Ref<Card3D> hunter = data->ActionData ? board->FindCardByNetUid(data->ActionData->actor_card_net_uid()) : nullptr;
    if (!hunter)
        co_return;
    // The line hangs on OnStart, so it isn't spoken when no visual loads.
    co_await PlayFx(board, {.Definition = FindFxDefinition(*data),
                            .Owner = SideOf(data->ActionData->acting_player_instance_id()),
                            .Source = hunter,
                            .OnStart = [&](auto&) { PlayCardVO(hunter, CardVOType::Success); }});
}

ONE_STEP_SEQUENCE(SequenceTreasureFindCard, ACTION_TREASURE_HUNT_FIND, ShowFind(data, board))
ONE_STEP_SEQUENCE(SequenceTreasureComplete, ACTION_TREASURE_HUNT_COMPLETE, ShowFind(data, board))

// --- An effect that a card names itself ---

static Routine PlayCustomFx(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    if (!data->ActionData)
        co_return;
    const CcgRpc::HistoryItem &header = *data->HeaderContext, &action = *data->ActionData;
    Ptr<CardFxDefinition> definition = FindFxDefinition(*data);
    PlayHudEffects(*board, definition, SideOf(action.acting_player_instance_id()));
    // Several cards go to the shared PlayCardFx. The lane and voice handling below covers one card
    // or none.
    if (action.affected_cards_array_size() > 1) {
        co_await PlayCardFx(board, data);
        co_return;
    }

    // Zero means that the action names no actor: 0 with a header actor of 42 gives 42.
    int32_t sourceUid = action.actor_card_net_uid() != 0 ? action.actor_card_net_uid() : header.actor_card_net_uid();
    // HiddenSource lets a card without a Card3D speak. It is looked up by the same id, then by the
    // header's actor.
    CardFx fx{.Definition = definition,
              .Owner = SideOf(header.acting_player_instance_id()),
              .Source = board->FindCardByNetUid(sourceUid),
              .SourceSpeaks = true,
              .HiddenSource = board->Piles.FindNonVisualClientCard(sourceUid)};
    if (!fx.HiddenSource)
        fx.HiddenSource = board->Piles.FindNonVisualClientCard(header.actor_card_net_uid());
    if (action.affected_cards_array_size() == 1)
        fx.Target = board->FindCardByNetUid(action.affected_cards_array(0).card_net_uid());
    if (action.use_acting_lane()) {
        // Replaces the plain source and target aim with the lane that the action names.
        fx.Aim = [&](VisualDirector& effect) {
            SetLaneTriggerFxData(*board, effect, fx.Target, fx.Owner, LaneSides::PositionOf(action.acting_lane_index()),
                                 CardLaneType(action.acting_lane_type()));
        };
    }
    co_await PlayFx(board, fx);
}

ONE_STEP_SEQUENCE(SequencePlayCustomFx, ACTION_PLAY_CUSTOM_FX, PlayCustomFx(data, board))
ONE_STEP_SEQUENCE(SequencePlayPossibleCustomFx, ACTION_POSSIBLE_CUSTOM_FX, PlayCustomFx(data, board))
