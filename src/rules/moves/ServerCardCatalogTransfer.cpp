// The move itself. It writes no history: each caller shows the move in its own way.

#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using enum GameZoneOperationResult;
using MoveOperationType = ServerCardCatalog::MoveOperationType;

static void Raise(const TriggerGameState& gameState, EffectTriggerType type, ServerCard& card) {
    ServerEffectUtilities::TriggerEffectEvent(gameState, {type, &card, &card, gameState.Players});
}

// Cards that are made, transformed or split come and go without a word.
static bool IsAnnounced(MoveOperationType type, GameZoneType from) {
    return (type == MoveOperationType::Untyped || type == MoveOperationType::DefaultDraw) &&
           from != GameZoneType::Purgatory;
}

// What comes back from the board or the discard pile is put into the hand, not drawn.
static bool IsDraw(const TriggerGameState& gameState, const ServerCard& card, GameZoneType from) {
    using enum GameZoneType;
    const GameZoneType to = card.CurrentGameZoneType;
    const PlayerState* drawer = gameState.FindPlayer(card.OwnerNetId);
    return from != to && (from == Prophecy || (to == Hand && from != Board && from != Cemetery)) && drawer &&
           drawer->MulliganState == PlayerMulliganState::Mulligan_Complete;
}

// What a player never sees in the discard pile leaves it unnoticed: an action that may be played again, and the
// Reanimated, who are banished when they die.
static bool LeavesCemetery(const TriggerGameState& gameState, const ServerCard& card, GameZoneType from) {
    using enum GameZoneType;
    const GameZoneType to = card.CurrentGameZoneType;
    if (from != Cemetery || to == Cemetery || to == Betray)
        return false;
    const ServerCard* dead = gameState.CardCatalog->FindDynamicCard(card.PreviousInstanceId);
    return !dead || !dead->Has(AttributeType::Reanimated);
}

// Looks at everything first, because an effect may move the card on.
static void AnnounceMove(const TriggerGameState& gameState, ServerCard& card, GameZoneType from,
                         const LaneIdentifier& laneBefore) {
    using enum EffectTriggerType;
    const GameZoneType to = card.CurrentGameZoneType;
    const bool ownerChanged = laneBefore.ZonePlayer != card.OwnerNetId;
    const bool isOtherLane = !ownerChanged && laneBefore.ZoneName == GameZoneName::CreatureBoard &&
                             card.CurrentGameZoneName == GameZoneName::CreatureBoard &&
                             laneBefore.LaneIndex != card.CurrentLaneIndex;
    const std::pair<EffectTriggerType, bool> moments[] = {
        {WhenCardLeavesBoard, from == GameZoneType::Board && to != GameZoneType::Board},
        {WhenCardLeavesCemetery, LeavesCemetery(gameState, card, from)},
        {WhenCardChangesOwnership, ownerChanged},
        {WhenCardIsDrawn, IsDraw(gameState, card, from)},
        {WhenCardChangesLane, isOtherLane},
        {WhenCardMoveComplete, true},
    };
    for (auto [type, applies] : moments) {
        if (applies)
            Raise(gameState, type, card);
    }
}

GameZoneOperationResult ServerCardCatalog::MoveCardInternal(const TriggerGameState& gameState, ServerCard& card,
                                                            GameZone* toZone, PlayerUniqueId ownerNetworkId,
                                                            GameZone::Position position,
                                                            MoveOperationType operationType, ServerCard* actingCard) {
    GameZone* fromZone = FindGameZoneThatContainsCardInstance(card);
    PlayerState* owner = gameState.FindPlayer(ownerNetworkId);
    if (!fromZone || !toZone || !owner)
        return Failed;
    const LaneIdentifier laneBefore{fromZone->Name, card.OwnerNetId, card.CurrentLaneIndex};
    const bool isAnnounced = IsAnnounced(operationType, fromZone->ZoneType);

    if (fromZone == toZone) {
        if (toZone->FindCardPosition(card.InstanceId) == position)
            return Succeeded;
        if (!toZone->RepositionCard(card.InstanceId, position))
            return Rejected;
        card.ChangeLane(*toZone, position.LaneIndex);
    } else {
        if (!toZone->IsPositionFree(position))
            return Rejected;
        if (isAnnounced)
            position = AnnounceLeaving(gameState, card, *fromZone, *toZone, position);
        if (position == GameZone::Position())
            return Failed;
        TransferCardToZone(gameState, card, *fromZone, *toZone, *owner, position, operationType, actingCard);
    }

    if (operationType == MoveOperationType::DeathrattleClean)
        Raise(gameState, EffectTriggerType::WhenCardLeavesDeathrattleForDiscard, card);
    if (isAnnounced)
        AnnounceMove(gameState, card, fromZone->ZoneType, laneBefore);
    return Succeeded;
}

// An effect that answers may move the card, or take its place. Answers where the card can go now.
GameZone::Position ServerCardCatalog::AnnounceLeaving(const TriggerGameState& gameState, ServerCard& card,
                                                      const GameZone& fromZone, const GameZone& toZone,
                                                      GameZone::Position position) {
    if (fromZone.ZoneType != GameZoneType::Board || toZone.ZoneType == GameZoneType::Board)
        return position;
    Raise(gameState, EffectTriggerType::BeforeCardLeavesBoard, card);
    if (!fromZone.IsCardInZone(card.InstanceId))
        return {};
    return toZone.IsPositionFree(position)
               ? position
               : toZone.FindInsertionPosition(position.LaneIndex, CardInsertionType::Bottom, _randomGenerator);
}

// Asks for each kind of link by itself, because each has its own exceptions.
static void BreakLinks(const TriggerGameState& gameState, ServerCardCatalog& catalog, ServerCard& card, GameZoneType to,
                       bool ownerChanges, bool isTransformed) {
    using enum GameZoneType;
    const GameZoneType from = card.CurrentGameZoneType;
    const std::pair<LinkBreakReasons, bool> reasons[] = {
        {LinkBreakReasons::Transformed, isTransformed},
        // On the way to Deathrattle the links stay, because a last gasp may need them.
        {LinkBreakReasons::LeftBoard, !isTransformed && from == Board && to != Board && to != Deathrattle},
        {LinkBreakReasons::SwitchedOwners, ownerChanges},
    };
    for (auto [reason, applies] : reasons) {
        if (applies && !card.LinkedCards.empty())
            card.RemoveLinks(catalog, reason, gameState.Log);
    }
    // The halves of a double card belong together in the hand only. Other cards go on watching a card that is played.
    if (from == Hand && to != Hand && !card.LinkedCards.empty()) {
        for (LinkedCard::LinkRole role : {LinkedCard::LinkRole::Source, LinkedCard::LinkRole::Target})
            card.RemoveLinksByType(catalog, LinkType::SharedDoubleCard, role, LinkBreakReasons::LeftHand,
                                   gameState.Log);
    }
}

void ServerCardCatalog::TransferCardToZone(const TriggerGameState& gameState, ServerCard& card, GameZone& fromZone,
                                           GameZone& toZone, PlayerState& owner, GameZone::Position position,
                                           MoveOperationType operationType, ServerCard* actingCard) {
    const bool isTransformed = operationType == MoveOperationType::TransformCard;
    const bool isStolen = card.OwnerNetId != owner.NetId;
    const CardList items = isStolen && toZone.ZoneType == GameZoneType::Board ? GatherItemsOf(card) : CardList();
    BreakLinks(gameState, *this, card, toZone.ZoneType, isStolen, isTransformed);

    fromZone.RemoveCard(card.InstanceId);
    toZone.InsertCard(card.InstanceId, position);
    const CardNetUid netUid = GenerateNewCardNetUid();
    card.ChangeZone(toZone, position.LaneIndex, owner, netUid, isTransformed);
    if (card.NetUid == netUid)
        RememberNetUid(card);

    if (toZone.ZoneType != GameZoneType::Board)
        ReleaseItem(gameState, card, actingCard);
    for (ServerCard* item : items) {
        if (!MoveCard(gameState, *item, {owner.NetId, GameZoneType::Board}))
            item->RemoveItemTarget(gameState, nullptr);
    }
}

// An item that goes down with its creature still names it until both are out of the game: last gasps ask for it.
void ServerCardCatalog::ReleaseItem(const TriggerGameState& gameState, ServerCard& item, ServerCard* actingCard) {
    if (!item.ItemTarget.IsValid())
        return;
    const ServerCard* bearer = FindDynamicCard(item.ItemTarget);
    const bool isCarried = bearer && bearer->CurrentGameZoneType == GameZoneType::Board && !bearer->IsDying();
    if (isCarried || item.CurrentGameZoneType != GameZoneType::Deathrattle)
        item.RemoveItemTarget(gameState, actingCard, !isCarried);
}
