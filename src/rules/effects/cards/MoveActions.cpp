/*
 * Moves cards to the view, between lanes and to hands, decks, discard piles and boards, copies
 * them where asked, and splits double cards into halves. The Execute methods pass their targets to
 * static methods and helpers that work out a position and ask the card catalog for the move. What
 * depends on the old place, such as lane, visibility or origin, is read before the move; history,
 * quest counts and triggers follow after it. Cards bound for the board are split first, so that
 * each half is placed by itself. Where there is no history log the moves still happen.
 */
#include "rules/effects/cards/MoveActions.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/match/LaneSides.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using HistoryLoggingUtilities::AddWithDeckCounts;

namespace CardActions {

DESCRIBE(MoveToView, InsertPosition);
DESCRIBE(ChangeLane) {}
DESCRIBE(ReturnToHand, DrawCopies, AllowOverHandLimit, VisualizeHiddenCards, SkipDrawingToFullHand, RevealCard);
DESCRIBE(ReturnToHandNewOwner, DrawCopies, AllowOverHandLimit, VisualizeHiddenCards, SkipDrawingToFullHand, RevealCard);
DESCRIBE(ReturnToBoard, InsertPosition, DontMoveToFullBoard);
DESCRIBE(ReturnToBoardNewOwner, InsertPosition, NewOwner, DontMoveToFullBoard);
DESCRIBE(ReturnToDeck, InsertPosition, HideFromClient);
DESCRIBE(ReturnToDeckNewOwner, InsertPosition, HideFromClient);
DESCRIBE(ReturnToDiscardNewOwner, CreateCopies, VisualizeHiddenCards);
DESCRIBE(SwapPositions, SwapWithSelector);
DESCRIBE(CreateTokenRelativeToCardOnCreatureBoard, CardReference, Lane);
DESCRIBE(SplitDoubleCard) {}

namespace {

HistoryItemPtr NewMoveItem(const CardActionArguments& arguments, CcgRpc::HistoryType type = CcgRpc::ACTION_MOVE_CARDS) {
    return NewHistoryItem(type, arguments.CardArguments.SelfCard, arguments.AssetHash);
}

// A minimal record that says which card it is.
void AddNamedCard(CcgRpc::HistoryItem& item, const ServerCard& card, const ServerCardCatalog& catalog) {
    AddMinimalCard(item, card, catalog).set_card_id(card.CardId);
}

// True when it lies at the place that `insertPosition` means.
bool MoveTo(const ActionArguments& arguments, ServerCard& card, GameZoneId toZone,
            const InsertPosition& insertPosition) {
    // The position is worked out directly before the move and for the receiving player, so cards
    // moved earlier in the same action are taken into account. The zone name is asked of the card,
    // because one zone type can stand for different zones: the board is one zone for creatures and
    // another for items.
    const TriggerGameState& gameState = arguments.TriggerGameState;
    return gameState.CardCatalog->MoveCard(
        gameState, card, toZone,
        insertPosition.EvaluateValue(arguments.CardArguments, toZone.OwnerUniqueId,
                                     card.FindGameZoneName(toZone.GameZoneType), *gameState.RandomGenerator));
}

// Without a player, each goes to its owner. Answers those that moved; they are told of afterwards, when each lies where
// it stays.
CardList MoveTargets(const CardActionArguments& arguments, GameZoneType zoneType, const InsertPosition& insertPosition,
                     const PlayerState* toPlayer) {
    // Keeps the order of the targets and leaves out those that the catalog refused, so callers
    // never record a move that did not happen.
    CardList moved;
    for (ServerCard* target : arguments.ValidTargetList) {
        if (MoveTo(arguments, *target, {toPlayer ? toPlayer->NetId : target->OwnerNetId, zoneType}, insertPosition))
            moved.push_back(target);
    }
    return moved;
}

void CountQuest(QuestGoalType goal, const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& card) {
    ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, actingCard, &card, 1);
}

}  // namespace

// ---- Between lanes, and to the view ----

void MoveToView::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments, InsertPosition);
}

void MoveToView::StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition) {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // No player is passed, so each card goes to the view of its own owner.
    const CardList moved = MoveTargets(actionArguments, GameZoneType::View, insertPosition, nullptr);
    if (!gameState.Log)
        return;
    // The cards are recorded in full, not in the short form that lane changes and deck returns
    // use, and the card id is set on top of that.
    HistoryItemPtr item = NewMoveItem(actionArguments);
    for (const ServerCard* card : moved)
        AddFullCard(*item, *card, *gameState.CardCatalog).set_card_id(card->CardId);
    AddWithDeckCounts(gameState, std::move(item));
}

void ChangeLane::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    // The other lane is relative to the acting card of the arguments it is evaluated with. That is
    // why the loop passes the target itself as SelfCard: with the real acting card, a target would
    // be sent to the lane opposite that card and not opposite its own.
    const InsertPosition otherLane{.Type = InsertPosition::LaneChoiceType::Relative,
                                   .Comparison = InsertPosition::PositionComparison::OtherLane};
    HistoryItemPtr item = NewMoveItem(actionArguments);
    for (ServerCard* target : actionArguments.ValidTargetList) {
        GameZone::Position position =
            otherLane.EvaluateValue({.CardCatalog = &catalog, .SelfCard = target}, target->OwnerNetId,
                                    target->CurrentGameZoneName, *gameState.RandomGenerator);
        // Owner and zone type stay the same, so this moves the card only within its zone. A target
        // that cannot move is left out of both the record and the quest count.
        if (!catalog.MoveCard(gameState, *target, {target->OwnerNetId, target->CurrentGameZoneType}, position))
            continue;
        if (gameState.Log)
            AddNamedCard(*item, *target, catalog);
        // Checked after the move; a change of place in any zone but the creature board does not
        // count for quests.
        if (target->CurrentGameZoneName == GameZoneName::CreatureBoard)
            CountQuest(QuestGoalType::ChangeLaneCount, gameState, actionArguments.CardArguments.SelfCard, *target);
    }
    HistoryLoggingUtilities::AddToLog(gameState, std::move(item));
}

void SwapPositions::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    const CardList& targets = actionArguments.ValidTargetList;
    // The selectors run over every card in the catalog. Partners are then matched to targets by
    // index, so the order that the selectors answer decides who swaps with whom.
    const CardList partners = CardConditionals::EvaluateSelectorsOnServerCardList(
        SwapWithSelector, catalog.GatherCardList(), actionArguments);
    HistoryItemPtr item = NewMoveItem(actionArguments);
    // Stops at the shorter list: with three targets and two partners, the third target stays where
    // it is.
    for (size_t i = 0; i < std::min(targets.size(), partners.size()); i++) {
        ServerCard& target = *targets[i];
        ServerCard& partner = *partners[i];
        // Must be read before the swap, which exchanges the lanes of the two cards. Swaps within
        // one lane are recorded but do not count as lane changes.
        const bool isOtherLane = target.CurrentLaneIndex != partner.CurrentLaneIndex;
        // A card that is its own partner is skipped before any swap is tried.
        if (&target == &partner || ServerCardCatalog::SwapCreatureCardPositions(gameState, target, partner) !=
                                       GameZoneOperationResult::Succeeded)
            continue;
        // Both cards have moved, so both are recorded and each counts for the quest. A swap across
        // lanes adds 2.
        for (ServerCard* card : {&target, &partner}) {
            if (gameState.Log)
                AddNamedCard(*item, *card, catalog);
            if (isOtherLane && target.CurrentGameZoneName == GameZoneName::CreatureBoard)
                CountQuest(QuestGoalType::ChangeLaneCount, gameState, actionArguments.CardArguments.SelfCard, *card);
        }
    }
    // Cards are added to the record only when there is a log, so a record with cards in it also
    // proves that the log can be used here. An action that swapped nothing leaves no record.
    if (item->affected_cards_array_size() > 0)
        gameState.Log->AddInstant(std::move(item));
}

// ---- To a hand or a discard pile ----

// None when there is no such card or no room for it.
static ServerCard* MakeCopy(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& card,
                            GameZoneId toZone, GameZone::Position position, bool reveal) {
    // Starts from everything the copy takes over from the card; the lines below replace what
    // belongs to the new place and maker. The copy is premium when either the card or its maker
    // is.
    TokenCreation copy = TokenCreation::CopyOf(card);
    copy.Creator = actingCard;
    copy.IsPremium = card.Premium || (actingCard && actingCard->Premium);
    copy.GameZoneType = toZone.GameZoneType;
    copy.InsertionPosition = position;
    copy.NewOwnerNetId = toZone.OwnerUniqueId;
    copy.AssetHash = ServerCard::FindOverrideOrDefaultAssetHash(actingCard, CardFxAction::CreateToken);
    copy.RevealState = reveal;
    copy.CreateAtCard = &card;
    // Whoever asks for the copy sees to the hand limit.
    copy.ObeyHandLimit = false;
    const CardList created = PlayerActions::ExecuteCreateTokenAtPosition(gameState, copy, CcgRpc::ACTION_CREATE_TOKEN);
    // A single copy was asked for, so the first created card is the result.
    return created.empty() ? nullptr : created.front();
}

static void ShowArrival(const TriggerGameState& gameState, const ServerCard& card, int32_t assetHash,
                        bool visualizeHiddenCards) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, assetHash);
    // Lifts the hiding of this record for both players, so a card that goes to a hand can be seen
    // by the opponent too.
    if (visualizeHiddenCards)
        item->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    AddFullCard(*item, card, *gameState.CardCatalog);
    AddWithDeckCounts(gameState, std::move(item));
}

// A template because the two actions share field names but no common base that holds them. They
// differ only in whose hand receives the card.
template <class Action>
static void ReturnAllToHand(const Action& action, const CardActionArguments& arguments, bool toOwner) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ReturnToHand::Manner manner{.DrawCopies = action.DrawCopies,
                                      .AllowOverHandLimit = action.AllowOverHandLimit,
                                      .VisualizeHiddenCards = action.VisualizeHiddenCards,
                                      .SkipDrawingToFullHand = action.SkipDrawingToFullHand,
                                      .RevealCard = action.RevealCard,
                                      .AssetHash = arguments.AssetHash};
    for (ServerCard* target : arguments.ValidTargetList) {
        // The receiver is looked up for each target from its owner, so targets of both players can
        // go to different hands in one action. A target without a receiver is skipped.
        PlayerState* player =
            toOwner ? gameState.FindPlayer(target->OwnerNetId) : gameState.FindOtherPlayer(target->OwnerNetId);
        if (player)
            ReturnToHand::StaticExecute(gameState, arguments.CardArguments.SelfCard, *target, *player, manner);
    }
}

void ReturnToHand::Execute(const CardActionArguments& actionArguments) const {
    ReturnAllToHand(*this, actionArguments, true);
}

void ReturnToHandNewOwner::Execute(const CardActionArguments& actionArguments) const {
    ReturnAllToHand(*this, actionArguments, false);
}

// Puts the card, or a copy of it, into the hand and answers the card that stays there. Null means
// that nothing remains in the hand, which covers a failed move as well as a card that arrived and
// was discarded for lack of room. Callers must not read null as proof that the card never moved.
ServerCard* ReturnToHand::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                        ServerCard& targetCard, PlayerState& toPlayer, const Manner& manner) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    const GameZoneId hand{toPlayer.NetId, GameZoneType::Hand};
    const int32_t handSize = toPlayer.FindHandSize();
    // Tests for a full hand before anything moves. With a hand size of 10 and 10 cards held, the
    // action ends here and the target stays where it was. Without SkipDrawingToFullHand the card
    // goes on, becomes the eleventh and is discarded at the end.
    if (!manner.AllowOverHandLimit && manner.SkipDrawingToFullHand &&
        catalog.FindCardCount(GameZoneName::Hand, toPlayer.NetId) >= handSize)
        return nullptr;
    // The global switch overrides the request of the single action.
    const bool reveal = manner.RevealCard && !ServerCard::DisableRevealTech_;
    const GameZone::Position position =
        catalog.FindInsertionPosition(toPlayer.NetId, GameZoneName::Hand, 0, CardInsertionType::Bottom);

    ServerCard* returned = &targetCard;
    if (manner.DrawCopies) {
        returned = MakeCopy(gameState, actingCard, targetCard, hand, position, reveal);
        if (!returned)
            return nullptr;
    } else {
        // Read before the move, because afterwards the card's zone is the hand. Copies do not
        // reach this branch, since the original stays on the board and nothing was unsummoned.
        const bool isUnsummoned = targetCard.CurrentGameZoneName == GameZoneName::CreatureBoard;
        if (!catalog.MoveCard(gameState, targetCard, hand, position, ServerCardCatalog::MoveOperationType::Untyped,
                              actingCard))
            return nullptr;
        // Set in both directions: a card that was revealed earlier becomes hidden again when this
        // return does not reveal it.
        targetCard.IsRevealed = reveal;
        if (isUnsummoned)
            CountQuest(QuestGoalType::UnsummonCount, gameState, actingCard, targetCard);
    }
    // Shown before the hand limit is applied, so that players see the card arrive even when it is
    // discarded next.
    ShowArrival(gameState, *returned, manner.AssetHash, manner.VisualizeHiddenCards);
    // The new card is already in the count, so a hand exactly at its limit is fine: 10 of 10
    // stays, 11 of 10 does not.
    if (manner.AllowOverHandLimit || catalog.FindCardCount(GameZoneName::Hand, toPlayer.NetId) <= handSize)
        return returned;
    // The card that just arrived is the one that goes, not an older one in the hand.
    DiscardUtilities::DiscardFromFullHand(gameState, OneCard(returned));
    return nullptr;
}

void ReturnToDiscardNewOwner::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        if (const PlayerState* player = gameState.FindOtherPlayer(target->OwnerNetId))
            StaticExecute(gameState, actionArguments.CardArguments.SelfCard, *target, *player, CreateCopies,
                          VisualizeHiddenCards, actionArguments.AssetHash);
    }
}

// Answers the card that now lies in the other player's pile, which is the copy when one was made
// and the target otherwise, or null when neither got there. There is no size check, unlike for the
// hand.
ServerCard* ReturnToDiscardNewOwner::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                                   ServerCard& targetCard, const PlayerState& toPlayer, bool createCopy,
                                                   bool visualizeHiddenCards, int32_t assetHash) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    const GameZoneId discard{toPlayer.NetId, GameZoneType::Cemetery};
    const GameZone::Position position =
        catalog.FindInsertionPosition(toPlayer.NetId, GameZoneName::Cemetery, 0, CardInsertionType::Bottom);
    ServerCard* discarded = &targetCard;
    // Here the original stays in its zone, and the copy is not revealed.
    if (createCopy)
        discarded = MakeCopy(gameState, actingCard, targetCard, discard, position, false);
    else if (!catalog.MoveCard(gameState, targetCard, discard, position, ServerCardCatalog::MoveOperationType::Untyped,
                               actingCard))
        return nullptr;
    if (discarded)
        ShowArrival(gameState, *discarded, assetHash, visualizeHiddenCards);
    return discarded;
}

// ---- To a deck ----

void ReturnToDeck::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments, InsertPosition, HideFromClient, CcgRpc::ACTION_MOVE_CARDS, nullptr);
}

// A player given here receives all the targets; with null, each card goes back to the deck of its
// own owner. The history type can be chosen so that other effects can reuse the move under their
// own name.
void ReturnToDeck::StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition,
                                 bool hideFromClient, CcgRpc::HistoryType actionType, PlayerState* toPlayer) {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const CardList moved = MoveTargets(actionArguments, GameZoneType::Deck, insertPosition, toPlayer);
    // Hiding concerns the record alone. The cards have moved by now in either case.
    if (!gameState.Log || hideFromClient)
        return;
    HistoryItemPtr item = NewMoveItem(actionArguments, actionType);
    for (const ServerCard* card : moved)
        AddNamedCard(*item, *card, *gameState.CardCatalog);
    AddWithDeckCounts(gameState, std::move(item));
}

void ReturnToDeckNewOwner::Execute(const CardActionArguments& actionArguments) const {
    // The first target decides the deck below, so an empty list has to be ruled out before it is
    // read.
    if (actionArguments.ValidTargetList.empty())
        return;
    // If the first target belongs to player A and the second to player B, both end up in B's deck.
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // All go to one deck, whoever owns them.
    if (PlayerState* player = gameState.FindOtherPlayer(actionArguments.ValidTargetList.front()->OwnerNetId))
        ReturnToDeck::StaticExecute(actionArguments, InsertPosition, HideFromClient, CcgRpc::ACTION_MOVE_CARDS, player);
}

// ---- To the board ----

// Where a card comes from decides what its arrival on the board means.
struct CardOrigin {
    // Copies the zone out of the card, so it must be built before the move. Built afterwards, it
    // would find each card on the board already and announce nothing.
    explicit CardOrigin(const ServerCard& card)
        : ZoneType(card.CurrentGameZoneType),
          IsOnBoard(card.CurrentGameZoneName == card.FindGameZoneName(GameZoneType::Board)) {}

    // To be called after a successful move. A card that was on the board and only changed lane or
    // side has not entered it, so no trigger is raised. A card from the cemetery does both: it
    // enters the board and counts as a resurrection.
    void AnnounceArrival(const TriggerGameState& gameState, ServerCard* inciter, ServerCard& card) const {
        if (!IsOnBoard)
            ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, card);
        if (ZoneType == GameZoneType::Cemetery)
            CountQuest(QuestGoalType::ResurrectionCount, gameState, inciter, card);
    }

    GameZoneType ZoneType;
    bool IsOnBoard;
};

// Each half of a double card finds a place of its own.
static CardList SplitIfDouble(const TriggerGameState& gameState, ServerCard& card) {
    // Passing no log keeps the split from writing its own record and from applying the hand limit,
    // as the halves are about to leave for the board. A double card that yields no halves gives an
    // empty list and so is not moved at all.
    return card.HasSubtype(CardSubtype::Double) ? SplitDoubleCard::StaticExecute(gameState, card, nullptr)
                                                : CardList{&card};
}

void ReturnToBoard::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // One record gathers all cards of the action; each call of StaticExecute adds its own card to
    // it.
    HistoryItemPtr item = NewMoveItem(actionArguments);
    bool anyReturned = false;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // The combined assignment evaluates the call every time. A logical or would stop moving
        // cards after the first success.
        for (ServerCard* card : SplitIfDouble(gameState, *target))
            anyReturned |= StaticExecute(actionArguments, *card, card->OwnerNetId, InsertPosition, *item);
    }
    if (anyReturned)
        AddWithDeckCounts(gameState, std::move(item));
}

static GameZone::VisibilityRule FindVisibility(const ServerCardCatalog& catalog, const ServerCard& card) {
    const GameZone* zone = catalog.FindGameZone(card.OwnerNetId, card.CurrentGameZoneName);
    // A card without a known zone counts as hidden, so its arrival in a visible zone shows up as
    // an increase.
    return zone ? zone->Visibility : GameZone::VisibilityRule::Hidden;
}

// Moves one card to the board of the given player and adds it to the caller's record, which the
// caller must send. On failure the record is untouched and no trigger or quest count follows.
bool ReturnToBoard::StaticExecute(const ActionArguments& arguments, ServerCard& validTarget, PlayerUniqueId toPlayerId,
                                  const ::InsertPosition& insertPosition, CcgRpc::HistoryItem& item) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    // Origin and visibility both describe the old place and would be lost after the move.
    const CardOrigin origin(validTarget);
    const GameZone::VisibilityRule visibilityBefore = FindVisibility(catalog, validTarget);
    if (!MoveTo(arguments, validTarget, {toPlayerId, GameZoneType::Board}, insertPosition))
        return false;
    if (gameState.Log) {
        // Clients need the full card only when it has become more visible, as when it comes from a
        // hidden zone. For a card that was already as visible, the minimal form is enough.
        bool isNews = GameZone::DidVisibilityIncrease(visibilityBefore, FindVisibility(catalog, validTarget));
        (isNews ? AddFullCard : AddMinimalCard)(item, validTarget, catalog);
    }
    origin.AnnounceArrival(gameState, arguments.CardArguments.InciterCard, validTarget);
    return true;
}

void ReturnToBoardNewOwner::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, actionArguments.AssetHash);
    // Gathered once for all targets and from both players' item boards, since a creature can carry
    // items whoever owns them.
    const CardList items =
        gameState.CardCatalog->GatherCardsInZone([](const ServerCard&) { return true; }, GameZoneName::ItemBoard);
    for (ServerCard* target : actionArguments.ValidTargetList) {
        for (ServerCard* card : SplitIfDouble(gameState, *target))
            ReturnTarget(actionArguments, *item, items, *card);
    }
    AddWithDeckCounts(gameState, std::move(item));
}

void ReturnToBoardNewOwner::ReturnTarget(const CardActionArguments& actionArguments, CcgRpc::HistoryItem& historyItem,
                                         const CardList& items, ServerCard& validTarget) const {
    // NewOwner names a role in the event, which the arguments resolve to a player. When nobody
    // fills that role the target stays where it is.
    const PlayerState* owner = actionArguments.PlayerArguments.GetEventRolePlayerState(NewOwner);
    if (!owner)
        return;
    // Items matter only for a creature that is on the board and changes sides. From any other
    // zone, or when the owner stays the same, the list is empty. Zone and owner are compared
    // before the move because the move changes them.
    CardList equipped;
    if (validTarget.CurrentGameZoneName == GameZoneName::CreatureBoard && owner->NetId != validTarget.OwnerNetId)
        std::ranges::copy_if(items, std::back_inserter(equipped),
                             [&](const ServerCard* item) { return item->ItemTarget == validTarget.InstanceId; });
    InternalMoveNewOwner(actionArguments, historyItem, equipped, validTarget, *owner);
}

// Expects the items to have been picked before the move. It moves the creature alone and records
// the items after it, so that clients get their full state together with the creature's new side.
bool ReturnToBoardNewOwner::InternalMoveNewOwner(const CardActionArguments& actionArguments,
                                                 CcgRpc::HistoryItem& historyItem, const CardList& items,
                                                 ServerCard& validTarget, const PlayerState& owner) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Taken before the move, as in ReturnToBoard: a creature that changes sides was on the board
    // already and raises no trigger for entering it.
    const CardOrigin origin(validTarget);
    if (!MoveTo(actionArguments, validTarget, {owner.NetId, GameZoneType::Board}, InsertPosition))
        return false;
    if (gameState.Log) {
        AddFullCard(historyItem, validTarget, *gameState.CardCatalog);
        for (const ServerCard* item : items)
            AddFullCard(historyItem, *item, *gameState.CardCatalog);
    }
    origin.AnnounceArrival(gameState, actionArguments.CardArguments.InciterCard, validTarget);
    return true;
}

void CreateTokenRelativeToCardOnCreatureBoard::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    // The token is resolved once and shared by all targets. If the reference finds no card,
    // nothing is created.
    const Card* tokenCard = EvaluateReference(CardReference, actionArguments, gameState.CustomUiCards);
    if (!tokenCard)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        if (target->CurrentGameZoneName != GameZoneName::CreatureBoard)
            continue;
        // The token goes to the target's lane unless the other one is asked for. It is placed for
        // the target's owner, so a target on the enemy side gets its token on that side.
        int32_t lane = target->CurrentLaneIndex;
        if (Lane == InsertPosition::PositionComparison::OtherLane)
            lane = LaneSides::Other(lane);
        // The zone is asked of the token and not of the target, so a token that is no creature
        // gets a position on its own kind of board.
        GameZone::Position position = gameState.CardCatalog->FindInsertionPosition(
            target->OwnerNetId, tokenCard->FindGameZoneName(GameZoneType::Board), lane, CardInsertionType::Bottom);
        if (position == GameZone::Position())
            return;
        // The acting card may be missing. The token then has no creator and is not premium.
        PlayerActions::CreateToken::StaticExecuteWithBuffs(gameState, {.Creator = self,
                                                                       .TokenCard = tokenCard,
                                                                       .IsPremium = self && self->Premium,
                                                                       .InsertionPosition = position,
                                                                       .NewOwnerNetId = target->OwnerNetId,
                                                                       .AssetHash = actionArguments.AssetHash});
    }
}

// ---- Double cards ----

void SplitDoubleCard::Execute(const CardActionArguments& actionArguments) const {
    // Passes the log on, so this path records the split and applies the hand limit, unlike a split
    // on the way to the board.
    for (ServerCard* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target, actionArguments.TriggerGameState.Log);
}

// Makes one half, with what the double card hands on to it.
static ServerCard* MakeHalf(const TriggerGameState& gameState, const ServerCard& doubleCard, const Card& half) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    // The half is placed in the zone and lane of the double card, which still lies there while its
    // halves are made.
    GameZone::Position position = catalog.FindInsertionPosition(doubleCard.OwnerNetId, doubleCard.CurrentGameZoneName,
                                                                doubleCard.CurrentLaneIndex, CardInsertionType::Bottom);
    ServerCard* card = catalog.CreateCardAtPosition(gameState,
                                                    {.CardId = half.ResourceId.Id,
                                                     .Owner = doubleCard.OwnerNetId,
                                                     .IsPremium = doubleCard.Premium,
                                                     .IsTransformed = true},
                                                    doubleCard.CurrentGameZoneName, position);
    if (!card)
        return nullptr;
    // A half is as revealed as the whole was, so a split neither shows nor hides anything new.
    card->IsRevealed = doubleCard.IsRevealed;
    const EnchantmentList& auras = doubleCard.AuraEnchantments;
    for (const Ptr<EnchantmentInstance>& instance : doubleCard.Enchantments) {
        // Auras are not handed on. Of the other enchantments, each half gets those that the
        // utility allows for that half, so the two halves can end up with different ones.
        if (std::ranges::find(auras, instance) == auras.end() &&
            EnchantmentUtilities::ShouldDistributeOnSplit(*instance->Enchantment, half))
            card->AddEnchantment(
                gameState,
                Make<EnchantmentInstance>(instance->Enchantment, instance->Stacks, instance->SourceCardId, card),
                nullptr);
    }
    // Once, after the last enchantment has been added, so the attributes are worked out from the
    // complete set.
    card->RecalculateEnchantmentsWithTriggers(gameState, card);
    return card;
}

// One card has become two, which may be one too many.
static void DiscardHalfWithoutRoom(const TriggerGameState& gameState, ServerCard& lastHalf) {
    // With a hand size of 10 and 10 cards held, splitting one makes 11 and the last half is
    // discarded. With 9 held the split makes 10 and both stay. This holds only once the double
    // card has left the hand; before that it would be counted too.
    const PlayerState* owner = gameState.FindPlayer(lastHalf.OwnerNetId);
    if (owner && lastHalf.CurrentGameZoneName == GameZoneName::Hand &&
        gameState.CardCatalog->FindCardCount(GameZoneName::Hand, owner->NetId) > owner->FindHandSize())
        DiscardUtilities::DiscardFromFullHand(gameState, OneCard(&lastHalf));
}

// Replaces a double card by its halves and answers them in the order of its references. The list
// is empty when the card is not double or no half could be made, and the card then stays as it is.
// With a null log the split is silent and the hand limit is left alone.
CardList SplitDoubleCard::StaticExecute(const TriggerGameState& gameState, ServerCard& targetCard, HistoryLog* log) {
    if (!targetCard.HasSubtype(CardSubtype::Double)) {
        Log::Error(Format("Invalid card target in SplitDoubleCard: {0}, {1}, {2}", targetCard.GetCardName(), false,
                          targetCard.CurrentGameZoneType));
        return {};
    }
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SPLIT_DOUBLE_CARD, targetCard.OwnerNetId);
    item->set_actor_card_net_uid(targetCard.NetUid.Id);
    CardList halves;
    for (const UniqueResourceReference& reference : targetCard.GetCard()->DoubleCardReferences) {
        Ptr<Card> half = GameManager::Instance().GetCard(reference.resourceId);
        ServerCard* card = half ? MakeHalf(gameState, targetCard, *half) : nullptr;
        // A reference without a card, or a half that could not be placed, is passed over, so the
        // result can hold fewer halves than there are references.
        if (!card)
            continue;
        halves.push_back(card);
        if (log)
            AddFullCard(*item, *card, *gameState.CardCatalog);
    }
    // Checked before the double card is removed, since otherwise it would vanish with nothing in
    // its place. It also guarantees that there is a last half to read below.
    if (halves.empty()) {
        Log::Error(targetCard.GetCardName() + " has no halves and stays whole");
        return {};
    }
    // Links run one way, so each pair is joined twice: with halves A and B, A links to B and B
    // links to A. A single half gets no link.
    for (ServerCard* half : halves) {
        for (ServerCard* other : halves) {
            if (half != other)
                half->CreateLink(other, LinkType::SharedDoubleCard,
                                 {.HiddenFromOwner = true,
                                  .HiddenFromOpponent = true,
                                  .SourceExceptions = LinkBreakExceptions::Transformed,
                                  .TargetExceptions = LinkBreakExceptions::Transformed});
        }
    }
    // Has to come after the halves are made, because they read the zone, lane, owner and
    // enchantments of the double card, and before the hand is counted.
    gameState.CardCatalog->MoveToPurgatory(gameState, &targetCard,
                                           ServerCardCatalog::MoveOperationType::DoubleCardSplit);
    if (log) {
        log->AddInstant(std::move(item));
        // Only the last half is at risk, because a split adds one card to the hand at most when
        // there are two halves.
        DiscardHalfWithoutRoom(gameState, *halves.back());
    }
    return halves;
}

}  // namespace CardActions
