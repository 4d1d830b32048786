/*
 * Moves cards from a deck into a player's hand one at a time and logs the outcome in the order in
 * which it happens. `DrawCards::StaticExecute` is the main loop: it finds the next card, moves it,
 * and then keeps it for the next log item, discards it from an overfull hand, or makes the player
 * pay for an empty deck. `RefreshHand` only works out how many draws to ask of that loop, and the
 * mulligan's replacements share its helpers. The two draw-and-play actions move nothing themselves
 * but queue offers, and `CustomDrawFromDeck` leaves the move of the chosen card to `ReturnToHand`.
 */
#include "rules/effects/players/DrawActions.h"

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/ServerUserMessage.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/players/CardMoveActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/state/PlayerState.h"
#include "rules/triggers/ServerEffectUtilities.h"

using MoveOperationType = ServerCardCatalog::MoveOperationType;
using ServerEffectUtilities::TriggerEffectEvent;

namespace PlayerActions {

DESCRIBE(DrawCards, NumCards, StopAtHandLimit, IgnoreDeckingRule, DrawFrom, OperationType);
DESCRIBE(DrawAndPlayCard, CardSelectors, SelectorSort, RequireProphecyToPlay, IgnoreManaCostRestrictions);
DESCRIBE(DrawAndPlayMultipleCards, CardSelectors, SelectorSort, RequireProphecyToPlay, IgnoreManaCostRestrictions);
DESCRIBE(CustomDrawFromDeck, DrawnCardDefaults, SkipDrawingToFullHand);
DESCRIBE(RefreshHand, NumDrawOverride, OperationType);

// ---- DrawCards ----

namespace {

// How the clients show the draw: the mulligan has a stage of its own, for exactly three cards.
CcgRpc::HistoryType FindDrawType(const PlayerState& drawer, int32_t numCards, bool isOwnDeck) {
    // A redraw is shown as one whatever the number of cards or the deck. During `Mulligan_Draw`,
    // three cards from the player's own deck count as the opening draw, while two cards, or three
    // from the opponent's deck, are logged as plain moves.
    if (drawer.MulliganState == PlayerMulliganState::Mulligan_Redraw)
        return CcgRpc::ACTION_REDRAW_FOR_MULLIGAN;
    const bool isOpening = drawer.MulliganState == PlayerMulliganState::Mulligan_Draw && isOwnDeck && numCards == 3;
    return isOpening ? CcgRpc::ACTION_DRAW_FOR_MULLIGAN : CcgRpc::ACTION_MOVE_CARDS;
}

// Takes the top one of the cards that can be taken.
ServerCard* FindNextCard(const ServerCardCatalog& catalog, PlayerUniqueId deckOwner, const CardList& stuck) {
    // Compares addresses, so `stuck` must hold the catalog's own cards. The search finds nothing
    // when the deck is empty and also when only stuck cards are left in it; callers treat both
    // alike.
    auto isFree = [&](const ServerCard& card) { return std::ranges::find(stuck, &card) == stuck.end(); };
    return catalog.GetFirstMatchingCard(isFree, deckOwner, GameZoneName::Deck);
}

// Does not look at the hand limit; the caller has to check it once the card has arrived. If the
// move fails, the answer is false and no quest counts the card.
bool MoveToHand(const TriggerGameState& gameState, const PlayerState& drawer, ServerCard& card,
                MoveOperationType operationType) {
    if (!gameState.CardCatalog->MoveCard(gameState, card, {drawer.NetId, GameZoneType::Hand}, 0,
                                         CardInsertionType::Bottom, operationType))
        return false;
    // The one card of each turn is no extra.
    if (operationType != MoveOperationType::DefaultDraw &&
        drawer.MulliganState == PlayerMulliganState::Mulligan_Complete)
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::DrawExtraCard, gameState, &card, &card, 1);
    return true;
}

void DiscardDrawnCard(const TriggerGameState& gameState, const PlayerState& drawer, ServerCard* card) {
    HistoryItemPtr burning = NewHistoryItem(CcgRpc::ACTION_DRAW_HAND_FULL, drawer.NetId,
                                            card->FindOverrideOrDefaultAssetHash(CardFxAction::DrawHandFull));
    // The item must be filled before the discard, because the discard takes it over and the card
    // leaves the hand.
    burning->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    AddFullCard(*burning, *card, *gameState.CardCatalog);
    DiscardUtilities::DiscardFromFullHand(gameState, OneCard(card), std::move(burning));
}

// The clients see the loss before the rune breaks.
void ForetellHealth(const TriggerGameState& gameState, const ServerCard& avatar, int32_t health) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DAMAGE);
    CcgRpc::HistoryCard& record = AddMinimalCard(*item, avatar, *gameState.CardCatalog);
    // The avatar still has its old health here, so the coming value is written into the record by
    // hand.
    record.set_current_health(health);
    record.set_use_current_health(true);
    gameState.Log->AddInstant(std::move(item));
}

}  // namespace

void DrawCards::Execute(const PlayerActionArguments& actionArguments) const {
    // Worked out once, before any card moves, so every target draws the same number even if the
    // first one's draws change what the amount depends on.
    int32_t numCards = EvaluateValue(NumCards, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target, numCards,
                      {.DrawFrom = DrawFrom,
                       .OperationType = OperationType,
                       .IgnoreDeckingRule = IgnoreDeckingRule,
                       .StopAtHandLimit = StopAtHandLimit,
                       .AssetHash = actionArguments.AssetHash});
}

CardList DrawCards::StaticExecute(const TriggerGameState& gameState, PlayerState& player, int32_t numCards,
                                  const Manner& manner) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    const PlayerState* deckOwner =
        manner.DrawFrom == DrawDeck::Self ? &player : gameState.FindOtherPlayer(player.NetId);
    if (!deckOwner)
        return {};
    const CcgRpc::HistoryType type = FindDrawType(player, numCards, deckOwner == &player);
    CardList drawn, stuck;
    // `std::exchange` empties `drawn` while it is logged, so no card is logged twice and later
    // cards start a new item. With nine cards in a hand of ten, a draw of two logs the first card,
    // discards the second and answers an empty list.
    auto logDrawn = [&] { LogDrawnCards(gameState, type, std::exchange(drawn, {}), manner.AssetHash); };
    auto countHand = [&] { return catalog.FindCardCount(GameZoneName::Hand, player.NetId); };

    // The hand is counted anew before each draw, as effects may have changed it. A card that
    // cannot be moved or is discarded uses up a draw as well, so the loop always ends after
    // `numCards` turns at the latest.
    for (int32_t i = 0; i < numCards && !(manner.StopAtHandLimit && countHand() >= player.FindHandSize()); i++) {
        // Effects of a drawn card may have changed the deck.
        ServerCard* card = FindNextCard(catalog, deckOwner->NetId, stuck);
        if (!card && manner.IgnoreDeckingRule)
            break;
        if (!card) {
            // The cards drawn so far are logged first, so that the clients see them arrive before
            // the empty deck takes effect. The loop then goes on, and each remaining draw that
            // finds no card costs the player again.
            logDrawn();
            DrawOutOfCardsCard(gameState, player);
        } else if (!MoveToHand(gameState, player, *card, manner.OperationType)) {
            // The card is still in the deck and would be found again on the next turn, so it is
            // passed over for the rest of this call.
            stuck.push_back(card);
        } else if (card->CurrentGameZoneType == GameZoneType::Hand && countHand() > player.FindHandSize()) {
            // The card is in the hand already, hence the test for more than the limit: with ten
            // allowed, the eleventh goes. One that effects have already taken out of the hand is
            // not discarded but counts as drawn.
            logDrawn();
            DiscardDrawnCard(gameState, player, card);
        } else {
            drawn.push_back(card);
        }
    }
    LogDrawnCards(gameState, type, drawn, manner.AssetHash);
    return drawn;
}

void DrawCards::DrawReplacements(const TriggerGameState& gameState, PlayerState& player,
                                 const std::vector<int32_t>& places) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    CardList drawn;
    for (int32_t place : places) {
        ServerCard* card = FindNextCard(catalog, player.NetId, {});
        // Replacements stop at an empty deck without any cost to the player, unlike the draws of
        // `StaticExecute`.
        if (!card || !MoveToHand(gameState, player, *card, MoveOperationType::Untyped))
            break;
        // The move cannot aim at a place, so the card is put there afterwards. Rising order keeps
        // earlier cards where they are: with A B kept and places 0 and 1, X and then Y give X Y A
        // B. Starting with place 1 would give X A Y B.
        catalog.FindGameZone(player.NetId, GameZoneName::Hand)->RepositionCard(card->InstanceId, {0, place});
        drawn.push_back(card);
    }
    LogDrawnCards(gameState, CcgRpc::ACTION_REDRAW_FOR_MULLIGAN, drawn, -1);
}

void DrawCards::LogDrawnCards(const TriggerGameState& gameState, CcgRpc::HistoryType actionType, CardSpan drawnCards,
                              int32_t assetHash) {
    // Callers may pass an empty list, as when a draw yielded nothing; no empty item is written.
    if (!gameState.Log || drawnCards.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(actionType, assetHash);
    for (const ServerCard* card : drawnCards)
        AddFullCard(*item, *card, *gameState.CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

void DrawCards::DrawOutOfCardsCard(const TriggerGameState& gameState, PlayerState& player) {
    HistoryLog* log = gameState.Log;
    if (log) {
        // Everything up to `EndEvent` is logged inside this event, so the method must not return
        // in between.
        log->StartEvent({.Type = CcgRpc::EVENT_DECK_EMPTY_DRAW, .ActingPlayer = player.NetId});
        log->AddInstant(NewHistoryItem(CcgRpc::ACTION_DISPLAY_MESSAGE, player.NetId,
                                       static_cast<int32_t>(ServerUserMessage::Deck_Empty)));
    }
    const int32_t runes = player.QueryAttribute(AttributeType::NumRunes).Value;
    // Health falls to what the present runes stand for. With 3 runes of 5 health each, an avatar
    // at 22 drops to 15, while one at 12 keeps its health but still loses a rune. Without runes
    // the floor is 0, so the avatar loses all it has.
    const int32_t floor = runes * player.QueryAttribute(AttributeType::RuneHealth).Value;
    ServerCard* avatar = gameState.CardCatalog->FindAvatar(player.NetId);
    const bool isHurt = avatar && avatar->CurrentHealth > floor;
    if (isHurt)
        ForetellHealth(gameState, *avatar, floor);
    if (runes > 0)
        player.SetAttribute(AttributeType::NumRunes, runes - 1);
    // The condition adds 1 or 0, so the count is written anew but does not grow when there was no
    // rune to lose.
    SetAttribute::StaticExecute(log, player, AttributeType::NumRunesLost,
                                player.QueryAttribute(AttributeType::NumRunesLost).Value + (runes > 0));
    if (isHurt) {
        // Unlike that of a blow, the value of this event is negative.
        const int32_t change = avatar->ModifyCurrentHealth(floor - avatar->CurrentHealth, nullptr, gameState);
        TriggerEffectEvent(gameState,
                           {EffectTriggerType::WhenCardTakesDamage, avatar, nullptr, gameState.Players, change});
    }
    // `runes` is still the count from before this draw; the attribute itself was lowered above,
    // before the damage event, so effects of the damage already see one rune less.
    if (avatar && runes > 0)
        AnnounceBrokenRune(gameState, player, *avatar);
    if (log)
        log->EndEvent();
}

// ---- DrawAndPlayCard ----

template <class Action>
static CardInterruptContext MakeInterrupt(const Action& action, const PlayerActionArguments& arguments,
                                          const PlayerState& player) {
    // Fills only what both actions share. The caller adds either selectors or one specific card.
    return {.PlayerId = player.NetId,
            .PlayerArguments = arguments.PlayerArguments,
            .CardArguments = arguments.CardArguments,
            .TriggerArguments = arguments.TriggerArguments,
            .RequireProphecyToPlay = action.RequireProphecyToPlay,
            .IgnoreManaCostRestrictions = action.IgnoreManaCostRestrictions};
}

static void Queue(const TriggerGameState& gameState, CardInterruptContext interrupt) {
    // Between turns there is no queue in which the offer could wait.
    if (gameState.TriggerQueues)
        gameState.TriggerQueues->CardDrawInterrupt.push_back(std::move(interrupt));
}

void DrawAndPlayCard::Execute(const PlayerActionArguments& actionArguments) const {
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        CardInterruptContext interrupt = MakeInterrupt(*this, actionArguments, *target);
        // The selectors themselves are handed over, so no card is chosen here.
        // `DrawAndPlayMultipleCards` differs in choosing its cards at once.
        interrupt.Selectors = CardSelectors;
        interrupt.SelectorSort = SelectorSort;
        interrupt.AssetHash = actionArguments.AssetHash;
        Queue(actionArguments.TriggerGameState, std::move(interrupt));
    }
}

void DrawAndPlayMultipleCards::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        // The selectors run over the whole catalog, not just a deck, so they have to narrow down
        // the zone themselves. Each match becomes an offer of its own, queued in sorted order.
        CardList cards = CardConditionals::EvaluateSelectorsOnServerCardList(
            CardSelectors, gameState.CardCatalog->GatherCardList(), actionArguments);
        SortList(cards, SelectorSort, actionArguments);
        for (ServerCard* card : cards) {
            CardInterruptContext interrupt = MakeInterrupt(*this, actionArguments, *target);
            interrupt.PlaySpecificCard = true;
            interrupt.SpecificCard = card;
            Queue(gameState, std::move(interrupt));
        }
    }
}

// ---- Others ----

void CustomDrawFromDeck::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const CustomDisplayCard* offer = FindChosenOffer(gameState, "CustomDrawFromDeck", " to draw");
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    if (!offer || !self || actionArguments.ValidTargetList.empty())
        return;
    // `CardOrder` is an index into the deck of the acting card's owner, while the card goes to the
    // first target's hand; further targets are ignored.
    const CardList deck = gameState.CardCatalog->GatherCardsInZone(self->OwnerNetId, GameZoneName::Deck);
    if (offer->CardOrder < 0 || offer->CardOrder >= std::ssize(deck))
        return;
    ServerCard& card = *deck[static_cast<size_t>(offer->CardOrder)];
    CardActions::ReturnToHand::StaticExecute(
        gameState, self, card, *actionArguments.ValidTargetList.front(),
        {.SkipDrawingToFullHand = SkipDrawingToFullHand, .AssetHash = actionArguments.AssetHash});
    card.SetRareAttributes(DrawnCardDefaults);
}

void RefreshHand::Execute(const PlayerActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, OperationType, actionArguments.ValidTargetList, NumDrawOverride);
}

// A double card fills the places of its two cards.
static int32_t CountDraws(const ServerCardCatalog& catalog, const PlayerState& player, int32_t missing) {
    // With 3 places missing, a double card on top and a single one below it give 2 draws. A deck
    // of one single card gives 1 + 2 = 3, so the draws that find no card are still made. If
    // nothing is missing, or the hand is already over the number, the answer is 0.
    int32_t draws = 0;
    for (const ServerCard* card : catalog.GatherCardsInZone(player.NetId, GameZoneName::Deck)) {
        if (missing <= 0)
            break;
        missing -= card->HasSubtype(CardSubtype::Double) ? 2 : 1;
        draws++;
    }
    return draws + std::max(missing, 0);
}

void RefreshHand::StaticExecute(const TriggerGameState& gameState, MoveOperationType operationType, PlayerSpan targets,
                                int32_t drawOverride) {
    for (PlayerState* target : targets) {
        // The override is the hand to reach, not the number to draw: 5 with 3 cards held leaves 2
        // places to fill.
        int32_t wanted = drawOverride > 0 ? drawOverride : target->FindHandSize();
        int32_t held = gameState.CardCatalog->FindCardCount(GameZoneName::Hand, target->NetId);
        int32_t draws = CountDraws(*gameState.CardCatalog, *target, wanted - held);
        DrawCards::StaticExecute(gameState, *target, draws, {.OperationType = operationType});
    }
}

}  // namespace PlayerActions
