/*
 * Carries out player-level effects that move, copy, shuffle, stack or show groups of cards, or
 * that act on the one card a player picked from an offer. The group effects walk ValidTargetList
 * and let the card catalog find and rearrange the cards, with history items built from the cards
 * as they stand afterwards. The custom effects start from FindChosenOffer instead, which needs
 * exactly one entry in CustomUiCards, and then hand the live card to the shared card actions.
 * Triggers and history follow the change they report, so the order of steps matters throughout.
 */
#include "rules/effects/players/CardMoveActions.h"

#include <algorithm>
#include <ranges>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace PlayerActions {

DESCRIBE(MoveCards, NumCards, FromZoneName, FromPosition, ToZoneType, ToPosition);
DESCRIBE(CustomReturnToHand, InsertPosition, VisualizeHiddenCards, RareAttributes, ExtraCardSelector, SameNameAsCustom,
         ExtraCardSort, SkipDrawingToFullHand, RevealCard);
DESCRIBE(CustomSummonToBoard, InsertPosition, UseSummonBuff, SummonBuff);
DESCRIBE(CustomBanishAll, VisualizeHiddenCards, SkipClientMoveFx, IgnoreInClientLog);
DESCRIBE(ShuffleCardsInZone, ZoneName);
DESCRIBE(StackDeck::StackRule, LossStreak, CardIdOrder);
DESCRIBE(StackDeck, StackRules);
DESCRIBE(CopyZoneToOtherPlayer, ZoneToCopy);
DESCRIBE(RevealCards, NumCards, CardRevealSelectors, DeckSelection);

// ---- Whole zones ----

void MoveCards::Execute(const PlayerActionArguments& actionArguments) const {
    // Evaluated once before the loop, so a move for the first target cannot change the number for
    // the next.
    int32_t numCards = EvaluateValue(NumCards, actionArguments);
    for (const PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target, FromZoneName, FromPosition, ToZoneType, ToPosition,
                      numCards, actionArguments.AssetHash);
}

void MoveCards::StaticExecute(const TriggerGameState& gameState, const PlayerState& targetPlayer, GameZoneName fromZone,
                              CardInsertionType fromPosition, GameZoneType toZone, CardInsertionType toPosition,
                              int32_t numCards, int32_t assetHash) {
    // Source and destination both use the target's id, so cards change zone here but not player.
    const auto moved = gameState.CardCatalog->MoveCards(gameState, targetPlayer.NetId, fromZone, fromPosition,
                                                        {targetPlayer.NetId, toZone}, toPosition, numCards);
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, assetHash);
    // In this item the clients read the player from the field for the acting card.
    item->set_actor_card_net_uid(targetPlayer.NetId.Id);
    for (const ServerCardCatalog::MoveCardResult& result : moved)
        AddFullCard(*item, *result.Card, *gameState.CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
    // Only a move to the cemetery counts as a discard, whichever zone the cards came from.
    if (toZone != GameZoneType::Cemetery)
        return;
    // A second pass, so the discard triggers start after all the cards have moved and the move has
    // been handed to the history.
    for (const ServerCardCatalog::MoveCardResult& result : moved)
        ServerEffectUtilities::TriggerEffectEvent(
            gameState, {EffectTriggerType::WhenCardDiscarded, result.Card, result.Card, gameState.Players});
}

void ShuffleCardsInZone::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (const PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(gameState.Log, *gameState.CardCatalog, *target, ZoneName);
}

void ShuffleCardsInZone::StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                                       GameZoneName inZone) {
    cardCatalog.ShuffleCardsInZone(inZone, targetPlayer.NetId);
    // The shuffle has already happened at this point. StackDeck passes a null log to shuffle
    // without a history item.
    if (!log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SHUFFLE_CARDS);
    item->set_actor_card_net_uid(targetPlayer.NetId.Id);
    item->set_game_zone_name(static_cast<int32_t>(inZone));
    // Gathered after the shuffle, so the item lists the cards as the zone returns them now.
    for (const ServerCard* card : cardCatalog.GatherCardsInZone(targetPlayer.NetId, inZone))
        AddMinimalCard(*item, *card, cardCatalog);
    log->AddInstant(std::move(item));
}

// Makes the receiver's copy of one card in the same zone and lane index as the original, at the
// bottom, and records it as a move.
static void CopyCard(const PlayerActionArguments& actionArguments, ServerCard& card, PlayerUniqueId receiver) {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    const int32_t assetHash = actionArguments.AssetHash;
    TokenCreation copy = TokenCreation::CopyOf(card);
    copy.Creator = self;
    // The copy takes its premium state from the copied card, whereas CreateToken takes it from the
    // acting card.
    copy.IsPremium = card.Premium;
    copy.GameZoneType = card.CurrentGameZoneType;
    copy.InsertionPosition = gameState.CardCatalog->FindInsertionPosition(
        receiver, card.CurrentGameZoneName, card.CurrentLaneIndex, CardInsertionType::Bottom);
    copy.NewOwnerNetId = receiver;
    // An asset hash of -1 means that the action brought none, so the acting card's override or the
    // default for CreateToken is looked up.
    copy.AssetHash =
        assetHash != -1 ? assetHash : ServerCard::FindOverrideOrDefaultAssetHash(self, CardFxAction::CreateToken);
    copy.CreateAtCard = &card;
    // A default Position means that no place was found for the receiver. The card is then left out
    // with no history item.
    if (!copy.TokenCard || copy.InsertionPosition == GameZone::Position())
        return;
    // For a copy on the board this also runs the enters-board triggers, so the move item below
    // describes the card as they left it.
    const CardList copies = CreateToken::StaticExecuteWithBuffs(gameState, copy);
    if (copies.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, assetHash);
    AddFullCard(*item, *copies.front(), *gameState.CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

void CopyZoneToOtherPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (const PlayerState* target : actionArguments.ValidTargetList) {
        // The target is the player copied from, and the copies go to the other player. A target
        // without an opponent is skipped.
        const PlayerState* receiver = gameState.FindOtherPlayer(target->NetId);
        if (!receiver)
            continue;
        // The source zone is read once for each target, before the first of its copies is made.
        for (ServerCard* card : gameState.CardCatalog->GatherCardsInZone(target->NetId, ZoneToCopy))
            CopyCard(actionArguments, *card, receiver->NetId);
    }
}

// ---- StackDeck ----

// The rule for the longest row of losses that the player has reached.
static const StackDeck::StackRule* FindStackRule(const std::vector<StackDeck::StackRule>& rules, int32_t lossStreak) {
    const StackDeck::StackRule* best = nullptr;
    for (const StackDeck::StackRule& rule : rules) {
        // With rules for 0, 2 and 5 losses, a streak of 3 rules out 5 and settles on 2. Of two
        // rules with the same LossStreak the earlier one stays, and when no rule is low enough the
        // result is null.
        if (rule.LossStreak <= lossStreak && (!best || rule.LossStreak > best->LossStreak))
            best = &rule;
    }
    return best;
}

// Picks the rule's cards out of the deck in the order of the rule. The deck list comes in by
// value, so erasing from it leaves the real zone alone and merely keeps one card from being picked
// twice: an entry with a Count of 2 yields two different cards.
static CardList FindStackedCards(const TriggerGameState& gameState, const StackDeck::StackRule& rule, CardList deck) {
    CardList stacked;
    for (const DeckCardInfo& entry : rule.CardIdOrder) {
        for (int32_t i = 0; i < entry.Count; i++) {
            auto card = std::ranges::find(deck, entry.Id, &ServerCard::CardId);
            if (card == deck.end()) {
                // A player who brings a deck of his own may have changed it.
                Log::Warning(Format("DeckStacking for {0} is missing an expected card: {1}",
                                    gameState.SelectedScenarioHash, entry.Id));
                // Goes on with the next copy instead of giving up. If an entry wants 3 and the
                // deck holds 1, the result is one card and two warnings.
                continue;
            }
            stacked.push_back(*card);
            deck.erase(card);
        }
    }
    return stacked;
}

void StackDeck::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    for (PlayerState* target : actionArguments.ValidTargetList) {
        // A player whose streak is below the lowest rule keeps both the deck order and the
        // mulligan setting.
        const StackRule* rule = FindStackRule(StackRules, target->ScenarioLossStreak);
        if (!rule)
            continue;
        // Set as soon as a rule applies, even if none of its cards turn up in the deck.
        target->AiNoMulligan = true;
        // The picks are pointers to cards and not places in the deck, so they stay good when the
        // shuffle changes the order.
        const CardList stacked =
            FindStackedCards(gameState, *rule, catalog.GatherCardsInZone(target->NetId, GameZoneName::Deck));
        // Must come before the moves, since a shuffle afterwards would scatter the stacked cards
        // again.
        ShuffleCardsInZone::StaticExecute(nullptr, catalog, *target, GameZoneName::Deck);
        // Each card goes to index 0 and pushes the earlier ones down, so the list is walked
        // backwards. For A, B, C the moves are C, B, A, and the deck then starts with A, B, C.
        for (ServerCard* card : std::views::reverse(stacked))
            catalog.MoveCard(gameState, *card, {target->NetId, GameZoneType::Deck}, {0, 0},
                             ServerCardCatalog::Unnoticed);
    }
}

// ---- RevealCards ----

void RevealCards::Execute(const PlayerActionArguments& actionArguments) const {
    StaticExecuteWithSelector(actionArguments, actionArguments.ValidTargetList, CardRevealSelectors,
                              EvaluateValue(NumCards, actionArguments), DeckSelection);
}

void RevealCards::StaticExecuteWithSelector(const ActionArguments& arguments,
                                            const std::vector<PlayerState*>& targetPlayers,
                                            const std::vector<Ptr<ICardConditionalExpression>>& cardDrawSelectors,
                                            int32_t numCards, DrawDeck deckSelection) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    for (const PlayerState* viewer : targetPlayers) {
        // The target is the one who gets to see the cards. The deck selection only decides whose
        // deck is searched, and with Opponent a viewer without an opponent is skipped.
        const PlayerState* owner = deckSelection == DrawDeck::Self ? viewer : gameState.FindOtherPlayer(viewer->NetId);
        if (!owner)
            continue;
        // The selectors see the whole deck before the list is cut to size, so numCards counts
        // matching cards and not cards looked through.
        CardList cards = CardConditionals::EvaluateSelectorsOnServerCardList(
            cardDrawSelectors, catalog.GatherCardsInZone(owner->NetId, GameZoneName::Deck), arguments);
        // A negative number is raised to 0 before the cast, because -1 as size_t would be huge and
        // show every match. The minimum keeps resize from padding the list with null pointers.
        // With 5 matches, asking for 3 gives 3, for 9 gives 5 and for -1 gives none.
        cards.resize(std::min(cards.size(), static_cast<size_t>(std::max(0, numCards))));
        LogRevealedCards(gameState.Log, viewer->NetId, catalog, cards);
    }
}

void RevealCards::LogRevealedCards(HistoryLog* log, PlayerUniqueId viewingPlayerId,
                                   const ServerCardCatalog& cardCatalog, CardSpan revealedCards) {
    // The check for an empty list also guards the call to front() below, which needs at least one
    // card.
    if (!log || revealedCards.empty())
        return;
    // One item covers all the shown cards, and its asset comes from the first of them alone.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_REVEAL_CARD, viewingPlayerId,
                                         revealedCards.front()->FindOverrideOrDefaultAssetHash(CardFxAction::Reveal));
    for (const ServerCard* card : revealedCards)
        AddFullCard(*item, *card, cardCatalog);
    log->AddInstant(std::move(item));
}

// ---- The card that the player chose ----

const CustomDisplayCard* FindChosenOffer(const TriggerGameState& gameState, const std::string& action,
                                         const char* purpose) {
    if (!gameState.CustomUiCards) {
        Log::Error("No customUICards array for " + action + purpose);
        return nullptr;
    }
    // An empty array is refused as well as one with several offers, so front() below has an
    // element to return.
    if (gameState.CustomUiCards->size() != 1) {
        Log::Error("Improper use of " + action);
        return nullptr;
    }
    // Points into CustomUiCards, so the result must not be kept beyond the life of that array.
    return &gameState.CustomUiCards->front();
}

// Gets from the offer to the live card through the net id stored in its HistoryCard. An offer
// without a HistoryCard gives null with no log line, so callers must check the result.
static ServerCard* FindChosenCard(const TriggerGameState& gameState, const std::string& action,
                                  const char* purpose = "") {
    const CustomDisplayCard* offer = FindChosenOffer(gameState, action, purpose);
    return offer && offer->HistoryCard
               ? gameState.CardCatalog->FindDynamicCard(CardNetUid(offer->HistoryCard->card_net_uid()))
               : nullptr;
}

// The further cards that go to the hand together with the chosen one.
static CardList FindExtraCards(const CustomReturnToHand& action, const PlayerActionArguments& arguments,
                               const ServerCard& chosen) {
    // No selector means no extra cards. It is not taken as a selector that matches everything.
    if (action.ExtraCardSelector.empty())
        return {};
    // The search names neither a zone nor an owner, so limits of that kind must come from the
    // selectors.
    CardList cards = CardConditionals::EvaluateSelectorsOnServerCardList(
        action.ExtraCardSelector, arguments.TriggerGameState.CardCatalog->GatherDynamicCardList(), arguments);
    // Execute puts the chosen card in front of this list itself, so keeping it here would return
    // it to the hand twice.
    std::erase_if(cards, [&](const ServerCard* card) { return card == &chosen; });
    // Sorting may use up a random number, which nothing to sort must not.
    if (cards.empty())
        return cards;
    if (action.SameNameAsCustom)
        std::erase_if(cards, [&](const ServerCard* card) { return card->GetCardName() != chosen.GetCardName(); });
    SortList(cards, action.ExtraCardSort, arguments);
    return cards;
}

void CustomReturnToHand::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* chosen = FindChosenCard(gameState, "CustomReturnToHand", " to draw");
    PlayerState* receiver = actionArguments.PlayerArguments.SelfPlayerState;
    // The cards go to SelfPlayerState and not to the targets. ValidTargetList only decides whether
    // the action happens at all.
    if (!chosen || !receiver || actionArguments.ValidTargetList.empty())
        return;
    CardList cards = FindExtraCards(*this, actionArguments, *chosen);
    // The chosen card reaches the hand first, and the extras follow in their sorted order.
    cards.insert(cards.begin(), chosen);
    for (ServerCard* card : cards) {
        CardActions::ReturnToHand::StaticExecute(gameState, actionArguments.CardArguments.SelfCard, *card, *receiver,
                                                 {.VisualizeHiddenCards = VisualizeHiddenCards,
                                                  .SkipDrawingToFullHand = SkipDrawingToFullHand,
                                                  .RevealCard = RevealCard,
                                                  .AssetHash = actionArguments.AssetHash});
        // Done after the return to the hand, with the same attributes for the chosen card and the
        // extras.
        card->SetRareAttributes(RareAttributes);
    }
}

void CustomSummonToBoard::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* chosen = FindChosenCard(gameState, "CustomSummonToBoard");
    if (!chosen || actionArguments.ValidTargetList.empty())
        return;
    // The summon gets this item to write into, so it has to exist beforehand and is handed to the
    // history only at the end.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, actionArguments.AssetHash);
    // The card goes to the side of the first valid target, and further targets are not used.
    const bool isSummoned = CardActions::ReturnToBoard::StaticExecute(
        actionArguments, *chosen, actionArguments.ValidTargetList.front()->NetId, InsertPosition, *item);
    // The buff waits for a successful summon, so a card that did not reach the board stays as it
    // was.
    if (isSummoned && UseSummonBuff)
        CardActions::Buff::StaticExecute(
            gameState, actionArguments.CardArguments.SelfCard, OneCard(chosen), SummonBuff,
            CardActions::Buff::EnchantmentType::Normal,
            {.ActingPlayerState = actionArguments.PlayerArguments.InciterPlayerState, .OnlyFxForVisualZones = true});
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

void CustomBanishAll::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCard* chosen = FindChosenCard(gameState, "CustomBanishAll");
    if (!chosen)
        return;
    CardList namesakes;
    // Copies in the hand or on the board are not looked for. The chosen card matches its own name,
    // so it is banished too if it lies in its owner's deck or cemetery.
    for (GameZoneName zone : {GameZoneName::Deck, GameZoneName::Cemetery}) {
        const CardList found = gameState.CardCatalog->GatherCardsInZone(
            [&](const ServerCard& card) { return card.GetCardName() == chosen->GetCardName(); }, chosen->OwnerNetId,
            zone);
        namesakes.insert(namesakes.end(), found.begin(), found.end());
    }
    // One call takes the whole list, deck cards before cemetery cards, once both zones have been
    // searched. Banishing therefore cannot disturb the search.
    CardActions::Banish::StaticExecute(actionArguments, namesakes, CcgRpc::ACTION_BANISH,
                                       {.VisualizeHiddenCards = VisualizeHiddenCards,
                                        .SkipClientMoveFx = SkipClientMoveFx,
                                        .IgnoreInClientLog = IgnoreInClientLog});
}

}  // namespace PlayerActions
