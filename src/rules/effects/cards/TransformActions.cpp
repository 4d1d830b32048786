/*
 * Turns cards into other cards and changes the type of lanes. TransformCard sends the old card to
 * purgatory and creates a new one in its place, while ChangeCard keeps the same card object and
 * gives it another card id. ChangeCardLaneType uses its target only to find a lane. Each Execute
 * reads the content settings and passes the targets one by one to a StaticExecute, which does the
 * work. For a transformed or changed card, the history item is logged before the matching trigger
 * event, so entries made by answering effects come after their cause.
 */
#include "rules/effects/cards/TransformActions.h"

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerEffectEvent;

namespace CardActions {

DESCRIBE(TransformCard, CardReference, FailureCard, EvalPerTarget, TokenBuff, ShowHiddenCards);
DESCRIBE(ChangeCard, CardReference, TokenBuff, ChangeType);
DESCRIBE(ChangeCardLaneType, NewLaneType, ClearExtraLaneType, DontOverrideShadow);

// ---- TransformCard ----

static HistoryItemPtr NewTransformItem(const ServerCard* inciter, const ServerCard& target, int32_t assetHash,
                                       bool showHidden) {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_TRANSFORM_CARD, inciter, assetHash);
    item->set_target_card_net_uid(target.NetUid.Id);
    // Without an inciter the item simply names no acting player.
    if (inciter)
        item->set_acting_player_instance_id(inciter->OwnerNetId.Id);
    // Otherwise the field stays unset and the item keeps its default rule.
    if (showHidden)
        item->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    return item;
}

// The new card begins without any items.
static void RemoveItems(const TriggerGameState& gameState, const ServerCard& target, CcgRpc::HistoryItem& item) {
    // The items are recorded in the history item of the transformation, so one entry tells of
    // both. A card without items adds nothing.
    for (ServerCard* equipped : gameState.CardCatalog->GatherItemsOf(target)) {
        gameState.CardCatalog->MoveToPurgatory(gameState, equipped);
        AddMinimalCard(item, *equipped, *gameState.CardCatalog);
    }
}

// A player who sees what became of one half of a double card knows the other one, too.
static void RevealOtherHalves(const TriggerGameState& gameState, const std::vector<CardNetUid>& halves,
                              ServerCard* inciter) {
    // Works from ids because effects have run since they were gathered and a half may be gone by
    // now. Such a half is skipped, as is one that has left the hand or is already revealed.
    for (CardNetUid netUid : halves) {
        ServerCard* half = gameState.CardCatalog->FindDynamicCard(netUid);
        if (half && !half->IsRevealed && half->CurrentGameZoneType == GameZoneType::Hand)
            SetRevealedState::StaticExecute(gameState, OneCard(half), inciter,
                                            half->FindOverrideOrDefaultAssetHash(CardFxAction::ActionRevealHidden),
                                            true);
    }
}

void TransformCard::Execute(const CardActionArguments& actionArguments) const {
    std::vector<CustomDisplayCard>* offers = actionArguments.TriggerGameState.CustomUiCards;
    // Lives outside the loop so that one lookup can serve all targets.
    const Card* toCard = nullptr;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Built afresh for each target, so OriginalCard and FailurePower are set only in a round
        // that does the lookup.
        Replacement replacement{.FailureCard = &FailureCard,
                                .TokenBuff = TokenBuff,
                                .AssetHash = actionArguments.AssetHash,
                                .ShowHiddenCards = ShowHiddenCards};
        // With three targets and EvalPerTarget off, a successful lookup happens once, for the
        // first. If it finds nothing but there is a failure card, toCard stays null and the next
        // target tries again, which also gives that target its own FailurePower.
        if (!toCard || EvalPerTarget) {
            toCard = EvaluateReference(CardReference, actionArguments, offers, {target->CardId});
            // Unless it is looked up again, the next target becomes the card as it is printed.
            replacement.OriginalCard = GetReferenceServerCard(CardReference, actionArguments, nullptr);
            if (!toCard) {
                // With no failure card to fall back on, the whole action ends here. Under
                // EvalPerTarget, earlier targets may already have been transformed, and they stay
                // so.
                if (FailureCard.BaseCard.IsInvalid()) {
                    const ServerCard* self = actionArguments.CardArguments.SelfCard;
                    return Log::Error("Failed to find new Card type for TransformCard action. Self: " +
                                      (self ? self->GetCardName() : "lane"));
                }
                // Evaluated here because StaticExecute gets no action arguments to evaluate it
                // with.
                replacement.FailurePower = EvaluateValue(FailureCard.Power, actionArguments);
            }
        }
        // May be null, in which case the failure card has to stand in.
        replacement.ToCard = toCard;
        StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.InciterCard, *target,
                      replacement);
    }
}

void TransformCard::StaticExecute(const TriggerGameState& gameState, ServerCard* inciterCard,
                                  ServerCard& fromServerCard, const Replacement& replacement) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    const bool showHidden = replacement.ShowHiddenCards;
    // Cover, links, zone, position and owner are all read before the move to purgatory, since the
    // new card has to take them over and the move changes where the old one is.
    const bool isCovered = fromServerCard.ProtectedByCover();
    HistoryItemPtr item = NewTransformItem(inciterCard, fromServerCard, replacement.AssetHash, showHidden);
    // Before the card's place is looked up, because an effect that answers may change it.
    RemoveItems(gameState, fromServerCard, *item);
    std::vector<CardNetUid> otherHalves;
    // Stays empty unless hidden cards are shown and the card is in hand, and then nothing is
    // revealed at the end.
    if (showHidden && fromServerCard.CurrentGameZoneType == GameZoneType::Hand)
        otherHalves = fromServerCard.GetLinkedCards(LinkType::SharedDoubleCard, LinkedCard::LinkRole::Source);
    // The result is premium if either card is: a plain target hit by a premium inciter becomes
    // premium. Creation writes no log of its own, because the new cards go into the item made
    // above.
    const TokenCreation creation{.TokenCard = replacement.ToCard,
                                 .IsPremium = fromServerCard.Premium || (inciterCard && inciterCard->Premium),
                                 .GameZoneType = fromServerCard.CurrentGameZoneType,
                                 .InsertionPosition = catalog.FindCardPosition(fromServerCard),
                                 .NewOwnerNetId = fromServerCard.OwnerNetId,
                                 .TokenBuff = replacement.TokenBuff,
                                 .AssetHash = replacement.AssetHash,
                                 .GenerateLog = false};

    // The old card leaves before the new one arrives, so the two don't stand in the zone together.
    // It is moved, not destroyed, and the next line still reads it.
    catalog.MoveToPurgatory(gameState, &fromServerCard, ServerCardCatalog::MoveOperationType::TransformCard);
    (showHidden ? AddFullCard : AddMinimalCard)(*item, fromServerCard, catalog);
    const CardList created = CardTransformUtilities::CompleteTransformationAtPosition(
        gameState, creation, replacement.OriginalCard, replacement.FailureCard, replacement.FailurePower);
    for (ServerCard* card : created) {
        // Or-ing keeps a card revealed if creation already made it so.
        card->IsRevealed |= showHidden;
        // Cover belonged to the old card object, so the new one needs its own, which expires at
        // the start of a turn.
        if (isCovered)
            card->AddCover(gameState, nullptr, {.ExpiresAtStartOfTurn = true, .IsOnTransform = true});
        AddFullCard(*item, *card, catalog);
    }
    // The item is given away here, so every card must have been added before. The events wait for
    // a second loop, so that no effect answers before all new cards are logged.
    HistoryLoggingUtilities::AddToLog(gameState, std::move(item));
    for (ServerCard* card : created)
        TriggerEffectEvent(gameState,
                           {EffectTriggerType::WhenCardIsTransformedInto, inciterCard, card, gameState.Players});
    RevealOtherHalves(gameState, otherHalves, inciterCard);
}

// ---- ChangeCard ----

void ChangeCard::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Looked up once for all targets. Unlike TransformCard, a reference that finds nothing ends
    // the action without an error.
    const Card* toCard = EvaluateReference(CardReference, actionArguments, gameState.CustomUiCards);
    if (!toCard)
        return;
    for (ServerCard* target : actionArguments.ValidTargetList)
        StaticExecute(gameState, *target, *toCard, actionArguments.CardArguments.SelfCard, ChangeType,
                      actionArguments.AssetHash);
}

void ChangeCard::StaticExecute(const TriggerGameState& gameState, ServerCard& fromServerCard, const Card& toCard,
                               ServerCard* actingCard, ChangeCardType changeType, int32_t assetHash) {
    // Comes first so that the history item, the quest event and the trigger all see the card in
    // its new form.
    fromServerCard.ChangeCard(toCard.ResourceId.Id);
    // There may be no log. The quest event and the trigger below still run then.
    if (gameState.Log) {
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_CHANGE_CARD, actingCard, assetHash);
        AddFullCard(*item, fromServerCard, *gameState.CardCatalog);
        gameState.Log->AddInstant(std::move(item));
    }
    // Other change types don't count for this quest goal. Each card changed adds 1, so three
    // targets add 3.
    if (changeType == ChangeCardType::BeastForm)
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::BeastFormChangeCount, gameState, &fromServerCard,
                                                    &fromServerCard, 1);
    TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardChanges, &fromServerCard, actingCard, gameState.Players});
}

// ---- ChangeCardLaneType ----

void ChangeCardLaneType::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Goes through targets, not lanes, so two targets in the same lane make two calls.
    for (const ServerCard* target : actionArguments.ValidTargetList)
        StaticExecute(gameState.Log, *gameState.CardCatalog, actionArguments.CardArguments.SelfCard, *target,
                      NewLaneType, ClearExtraLaneType);
}

void ChangeCardLaneType::StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const ServerCard* actingCard,
                                       const ServerCard& targetCard, CardLaneType newLaneType,
                                       bool clearExtraLaneType) {
    // A card that died there still speaks for its lane.
    if (targetCard.CurrentGameZoneName != GameZoneName::CreatureBoard &&
        targetCard.CurrentGameZoneName != GameZoneName::Deathrattle)
        return;
    // Done before the log is checked, so the lane changes even when there is no history to write.
    // The result lists the lanes to report.
    const std::vector<CcgRpc::HistoryLane> lanes =
        cardCatalog.ChangeCreatureCardLaneType(targetCard.BoardLaneIndex, newLaneType, clearExtraLaneType);
    // An empty list means there is nothing to show, so no item is made.
    if (!log || lanes.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LANE_TYPE_CHANGE, actingCard);
    // One item carries all the affected lanes.
    item->mutable_affected_lanes_array()->Assign(lanes.begin(), lanes.end());
    log->AddInstant(std::move(item));
}

}  // namespace CardActions
