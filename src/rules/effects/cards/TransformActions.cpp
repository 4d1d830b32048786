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

namespace {

// What takes the place of a card.
struct Replacement {
    // None for the failure card.
    const Card* ToCard = nullptr;
    // The card of the match that it copies, if any.
    const ServerCard* OriginalCard = nullptr;
    int32_t FailurePower = 0;
};

}  // namespace

static HistoryItemPtr NewTransformItem(const CardActionArguments& arguments, const ServerCard& target,
                                       bool showHidden) {
    const ServerCard* inciter = arguments.CardArguments.InciterCard;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_TRANSFORM_CARD, inciter, arguments.AssetHash);
    item->set_target_card_net_uid(target.NetUid.Id);
    if (inciter)
        item->set_acting_player_instance_id(inciter->OwnerNetId.Id);
    if (showHidden)
        item->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    return item;
}

// The card and its items leave the game: the new card begins without any.
static void RemoveWithItems(const TriggerGameState& gameState, ServerCard& target, bool showHidden,
                            CcgRpc::HistoryItem& item) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    for (ServerCard* equipped : catalog.GatherItemsOf(target)) {
        catalog.MoveToPurgatory(gameState, equipped);
        AddMinimalCard(item, *equipped, catalog);
    }
    catalog.MoveToPurgatory(gameState, &target, ServerCardCatalog::MoveOperationType::TransformCard);
    (showHidden ? AddFullCard : AddMinimalCard)(item, target, catalog);
}

// A player who sees what became of one half of a double card knows the other one, too.
static void RevealOtherHalves(const TriggerGameState& gameState, const std::vector<CardNetUid>& halves,
                              ServerCard* inciter) {
    for (CardNetUid netUid : halves) {
        ServerCard* half = gameState.CardCatalog->FindDynamicCard(netUid);
        if (half && !half->IsRevealed && half->CurrentGameZoneType == GameZoneType::Hand)
            SetRevealedState::StaticExecute(gameState, OneCard(half), inciter,
                                            half->FindOverrideOrDefaultAssetHash(CardFxAction::ActionRevealHidden),
                                            true);
    }
}

static void Transform(const TransformCard& action, const CardActionArguments& arguments, ServerCard& target,
                      const Replacement& replacement) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    ServerCard* inciter = arguments.CardArguments.InciterCard;
    const bool isCovered = target.ProtectedByCover();
    std::vector<CardNetUid> otherHalves;
    if (action.ShowHiddenCards && target.CurrentGameZoneType == GameZoneType::Hand)
        otherHalves = target.GetLinkedCards(LinkType::SharedDoubleCard, LinkedCard::LinkRole::Source);
    const TokenCreation creation{.TokenCard = replacement.ToCard,
                                 .IsPremium = target.Premium || (inciter && inciter->Premium),
                                 .GameZoneType = target.CurrentGameZoneType,
                                 .InsertionPosition = catalog.FindCardPosition(target),
                                 .NewOwnerNetId = target.OwnerNetId,
                                 .TokenBuff = action.TokenBuff,
                                 .AssetHash = arguments.AssetHash,
                                 .GenerateLog = false};

    HistoryItemPtr item = NewTransformItem(arguments, target, action.ShowHiddenCards);
    RemoveWithItems(gameState, target, action.ShowHiddenCards, *item);
    const CardList created = CardTransformUtilities::CompleteTransformationAtPosition(
        gameState, creation, replacement.OriginalCard, &action.FailureCard, replacement.FailurePower);
    for (ServerCard* card : created) {
        card->IsRevealed |= action.ShowHiddenCards;
        if (isCovered)
            card->AddCover(gameState, nullptr, {.ExpiresAtStartOfTurn = true, .IsOnTransform = true});
        AddFullCard(*item, *card, catalog);
    }
    HistoryLoggingUtilities::AddToLog(gameState, std::move(item));
    for (ServerCard* card : created)
        TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardIsTransformedInto, inciter, card, gameState.Players});
    RevealOtherHalves(gameState, otherHalves, inciter);
}

void TransformCard::Execute(const CardActionArguments& actionArguments) const {
    std::vector<CustomDisplayCard>* offers = actionArguments.TriggerGameState.CustomUiCards;
    const Card* toCard = nullptr;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        Replacement replacement;
        if (!toCard || EvalPerTarget) {
            toCard = EvaluateReference(CardReference, actionArguments, offers, {target->CardId});
            // Unless it is looked up again, the next target becomes the card as it is printed.
            replacement.OriginalCard = GetReferenceServerCard(CardReference, actionArguments, offers);
            if (!toCard) {
                if (FailureCard.BaseCard.IsInvalid()) {
                    const ServerCard* self = actionArguments.CardArguments.SelfCard;
                    return Log::Error("Failed to find new Card type for TransformCard action. Self: " +
                                      (self ? self->GetCardName() : "lane"));
                }
                replacement.FailurePower = EvaluateValue(FailureCard.Power, actionArguments);
            }
        }
        replacement.ToCard = toCard;
        Transform(*this, actionArguments, *target, replacement);
    }
}

// ---- ChangeCard ----

void ChangeCard::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    const Card* toCard = EvaluateReference(CardReference, actionArguments, gameState.CustomUiCards);
    if (!toCard)
        return;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        target->ChangeCard(toCard->ResourceId.Id);
        if (gameState.Log) {
            HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_CHANGE_CARD, self, actionArguments.AssetHash);
            AddFullCard(*item, *target, *gameState.CardCatalog);
            gameState.Log->AddInstant(std::move(item));
        }
        if (ChangeType == ChangeCardType::BeastForm)
            ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::BeastFormChangeCount, gameState, target, target,
                                                        1);
        TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardChanges, target, self, gameState.Players});
    }
}

// ---- ChangeCardLaneType ----

void ChangeCardLaneType::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCard* self = actionArguments.CardArguments.SelfCard;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        // A card that died there still speaks for its lane.
        if (target->CurrentGameZoneName != GameZoneName::CreatureBoard &&
            target->CurrentGameZoneName != GameZoneName::Deathrattle)
            continue;
        const std::vector<CcgRpc::HistoryLane> lanes =
            gameState.CardCatalog->ChangeCreatureCardLaneType(target->BoardLaneIndex, NewLaneType, ClearExtraLaneType);
        if (!gameState.Log || lanes.empty())
            continue;
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LANE_TYPE_CHANGE, self);
        item->mutable_affected_lanes_array()->Assign(lanes.begin(), lanes.end());
        gameState.Log->AddInstant(std::move(item));
    }
}

}  // namespace CardActions
