/*
 * Moves cards to the discard piles and lets history, quests and triggers know. `DiscardCards`
 * first moves all the cards and notes where each came from, then logs them as one item, and last
 * counts and announces them one by one. The noted origin decides what follows, because after the
 * move a card's own zone no longer tells a death from a discard. `DiscardFromFullHand` puts a
 * message in front of that same path, and two small helpers work out how far a hand is over its
 * limit.
 */
#include "rules/effects/DiscardUtilities.h"

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/ServerUserMessage.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/MatchResult.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace DiscardUtilities {

namespace {

// A card that has moved, with the type of zone it left.
struct Discard {
    ServerCard* Card;
    GameZoneType From;

    // Leaving the board is a death, except for a spell, which therefore sets off neither
    // `WhenCardDies` nor a last gasp.
    bool IsDeath() const { return From == GameZoneType::Board && !Card->HasSubtype(CardSubtype::Spell); }
};

// Returns whether the card has newly arrived in the discard pile. A card listed twice counts once,
// since the second time it is already there.
bool MoveToDiscard(const TriggerGameState& gameState, ServerCard& card) {
    // A match ends with its avatar; until then, much depends on it being there.
    if (card.HasSubtype(CardSubtype::Avatar) || card.CurrentGameZoneType == GameZoneType::Deathrattle)
        return false;
    gameState.CardCatalog->MoveToDeathrattle(gameState, &card);
    // The zone is read again instead of trusting the move: a card that ended up elsewhere gets no
    // history, quest count or trigger.
    return card.CurrentGameZoneType == GameZoneType::Deathrattle;
}

// Logs one item, however many last gasp effects the card has, and nothing if it has none.
void ShowLastGasp(HistoryLog& log, const ServerCard& card) {
    if (std::ranges::count(card.TriggeredEffects, EffectTriggerType::LastGaspTrigger, &TriggeredEffect::TriggerType) ==
        0)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DEATHRATTLE, card.OwnerNetId,
                                         card.FindOverrideOrDefaultAssetHash(CardFxAction::Deathrattle));
    item->set_actor_card_net_uid(card.NetUid.Id);
    log.AddInstant(std::move(item));
}

void ShowDiscards(const TriggerGameState& gameState, const std::vector<Discard>& discards, int32_t assetHash) {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, assetHash);
    for (const Discard& discard : discards) {
        // A card that was not on the board is told in full, because one of the players sees it for the first time.
        if (discard.From == GameZoneType::Board)
            AddMinimalCard(*item, *discard.Card, *gameState.CardCatalog);
        else
            AddFullCard(*item, *discard.Card, *gameState.CardCatalog);
    }
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
    // After the last blow of a match, last gasps come to nothing.
    if (MatchResult::IsDecided(gameState))
        return;
    for (const Discard& discard : discards) {
        if (discard.IsDeath())
            ShowLastGasp(*gameState.Log, *discard.Card);
    }
}

// Every moved card counts as entering the discard pile. A creature that died also counts as
// destroyed, with its killer passed in the place of the acting card.
void CountDiscard(const TriggerGameState& gameState, const Discard& discard) {
    using ActiveQuestUtilities::ExecuteCardQuestEvent;
    ServerCard* card = discard.Card;
    ExecuteCardQuestEvent(QuestGoalType::EnteringDiscardCount, gameState, card, card, 1);
    if (discard.IsDeath() && card->HasSubtype(CardSubtype::Creature))
        ExecuteCardQuestEvent(QuestGoalType::DestroyCount, gameState, card->KilledByCard, card, 1);
}

// A card from the hand or deck was discarded, and one that died on the board sets off
// `WhenCardDies` before its own last gasp. A spell leaving the board, or a card from another zone,
// announces nothing.
void AnnounceDiscard(const TriggerGameState& gameState, const Discard& discard) {
    auto event = [&](EffectTriggerType type) {
        return TriggerEvent(type, discard.Card, discard.Card, gameState.Players);
    };
    if (discard.From == GameZoneType::Hand || discard.From == GameZoneType::Deck) {
        ServerEffectUtilities::TriggerEffectEvent(gameState, event(EffectTriggerType::WhenCardDiscarded));
    } else if (discard.IsDeath()) {
        ServerEffectUtilities::TriggerEffectEvent(gameState, event(EffectTriggerType::WhenCardDies));
        ServerEffectUtilities::TriggerDirectEffectEvent(gameState, event(EffectTriggerType::LastGaspTrigger));
    }
}

}  // namespace

// Without a `HandSize` attribute the limit is 0, so the whole hand is then over it.
int32_t FindPlayerHandSize(const std::vector<PlayerAttribute>& playerAttributes) {
    auto handSize = std::ranges::find(playerAttributes, AttributeType::HandSize, &PlayerAttribute::Name);
    return handSize == playerAttributes.end() ? 0 : handSize->Value;
}

int32_t CalculateRequiredDiscardCount(const ServerCardCatalog& catalog, const PlayerState& player) {
    int32_t count = catalog.FindCardCount(GameZoneName::Hand, player.NetId);
    // With a hand size of 10, a hand of 12 has to lose 2, and a hand of 7 gives 0 rather than -3.
    return std::max(0, count - FindPlayerHandSize(player.Attributes));
}

void DiscardCards(const TriggerGameState& gameState, CardSpan discards, int32_t assetHash) {
    std::vector<Discard> moved;
    // All the moves come before the first trigger, so an effect that reacts to one card finds the
    // others of the group already moved.
    for (ServerCard* card : discards) {
        // Has to be read before the move, which changes it.
        GameZoneType from = card->CurrentGameZoneType;
        if (MoveToDiscard(gameState, *card))
            moved.push_back({card, from});
    }
    if (moved.empty())
        return;
    // Without a log nothing is shown, but quests and triggers still run.
    if (gameState.Log)
        ShowDiscards(gameState, moved, assetHash);
    // The triggers of one card run before the next card is counted.
    for (const Discard& discard : moved) {
        CountDiscard(gameState, discard);
        AnnounceDiscard(gameState, discard);
    }
}

void DiscardFromFullHand(const TriggerGameState& gameState, CardSpan discards, HistoryItemPtr burning) {
    if (discards.empty())
        return;
    // The first card stands for all of them: its owner gets the message and it supplies the visual
    // effect, so the cards should share an owner.
    const ServerCard& first = *discards.front();
    HistoryLoggingUtilities::AddToLog(gameState,
                                      NewHistoryItem(CcgRpc::ACTION_DISPLAY_MESSAGE, first.OwnerNetId,
                                                     static_cast<int32_t>(ServerUserMessage::Discard_Hand_Full)));
    if (burning)
        HistoryLoggingUtilities::AddToLog(gameState, std::move(burning));
    DiscardCards(gameState, discards, first.FindOverrideOrDefaultAssetHash(CardFxAction::HandFullDiscard));
}

}  // namespace DiscardUtilities
