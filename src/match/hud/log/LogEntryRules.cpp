/*
 * Tidies finished entries and judges what became of a card. LogEntryReader has the entries cleared
 * of cards and events not worth telling, then merged where neighbours share a source, then given
 * the names of creators. The rules compare a card's Original with its Modified state, so both must
 * be set, and they identify a card by its NetUid.
 */
#include "match/hud/log/LogEntryRules.h"

#include "base/Lists.h"
#include "cards/ClientCard.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"

using namespace CcgRpc;

namespace {

template <class T>
bool IsOneOf(T value, std::initializer_list<T> values) {
    return Lists::Contains(values, value);
}

bool HasLeftPlay(const ClientCard& card) {
    using enum GameZoneName;
    return IsOneOf(card.GameZoneName, {Cemetery, Deathrattle, RemoveFromGame});
}

// True for what only follows from the entry, such as the items of a creature that dies.
bool IsBesideThePoint(const GameHistoryLogDetailCard& card, SmallIconType icon) {
    const ClientCard& before = *card.Original;
    // A card that dies straight from the deck is left out, wherever it is now.
    if (card.ActionTypes.contains(ACTION_LOG_CARD_DEATH) && before.GameZoneName == GameZoneName::Deck)
        return true;
    if (!HasLeftPlay(*card.Modified))
        return false;
    if (before.HasCardSubtype(CardSubtype::Creature) && icon == SmallIconType::EquipItem)
        return true;
    // Spells and items that lay on one of the boards are left out once they have left play, except
    // under three icons. An item lost in an attack is dropped, for example, but the same item
    // stays in a LastGasp entry, and so does one discarded from the hand.
    return (before.HasCardSubtype(CardSubtype::Spell) || before.HasCardSubtype(CardSubtype::Item)) &&
           !IsOneOf(icon, {SmallIconType::LastGasp, SmallIconType::Pilfer, SmallIconType::Prophecy}) &&
           IsOneOf(before.GameZoneName, {GameZoneName::ItemBoard, GameZoneName::SupportBoard, GameZoneName::Board});
}

// Without a named source or a lane only the use of the ring is kept. A trigger whose source is in
// the hand needs a card that moved or fought. Other entries stay even when no affected card is
// left.
bool ShowsNothing(const GameHistoryLogData& entry) {
    if ((!entry.SourceCard || !entry.SourceCard->BaseCard) && entry.LaneType == CardLaneType::None)
        return entry.Data->type() != EVENT_USE_RING;
    auto isSeen = [](const GameHistoryLogDetailCard& card) {
        return card.ActionTypes.contains(ACTION_MOVE_CARDS) || card.ActionTypes.contains(ACTION_FIGHT);
    };
    return entry.Data->type() == EVENT_TRIGGER && entry.SourceCard &&
           entry.SourceCard->GameZoneName == GameZoneName::Hand && std::ranges::none_of(entry.AffectedCards, isSeen);
}

// A trigger of a card just played continues that play, but one that follows its attack doesn't,
// because an earlier Attack icon rules it out. A new play always starts its own entry.
bool Continues(const GameHistoryLogData& later, const GameHistoryLogData& earlier) {
    using enum SmallIconType;
    return later.SourceCard && earlier.SourceCard && later.SourceCard->NetUid == earlier.SourceCard->NetUid &&
           later.LaneType == earlier.LaneType && later.LaneIndex == earlier.LaneIndex &&
           !IsOneOf(later.Data->type(), {EVENT_PLAY_CARD, EVENT_DECK_EMPTY_DRAW}) &&
           IsOneOf(later.SmallIconType, {Triggered, Play}) &&
           !IsOneOf(earlier.SmallIconType, {Attack, LastGasp, Pilfer, EquipItem});
}

std::string CreatorKeyOf(const Ptr<ClientCard>& card) {
    if (!card || card->CreatorCardId == UniqueResourceId::InvalidResourceId_)
        return {};
    Ptr<Card> creator = GameManager::Instance().GetCard(card->CreatorCardId);
    return creator ? creator->NameKey.RawKey : "";
}

}  // namespace

// The pointer leads into AffectedCards, so it must not be kept while cards are added.
GameHistoryLogDetailCard* LogEntryRules::FindAffected(GameHistoryLogData& entry, CardNetUid card) {
    return Lists::Find(entry.AffectedCards, card, [](const auto& each) { return each.Original->NetUid; });
}

void LogEntryRules::RemoveInvalidLogEntries(Entries& entries) {
    for (const Ptr<GameHistoryLogData>& entry : entries) {
        // An action always goes to the discard pile when it is played, which isn't worth telling.
        auto isSpent = [&](const GameHistoryLogDetailCard& card) {
            return entry->SourceCard && card.Original->NetUid == entry->SourceCard->NetUid &&
                   card.Original->HasCardSubtype(CardSubtype::Spell) && HasLeftPlay(*card.Modified);
        };
        std::erase_if(entry->AffectedCards,
                      [&](const auto& card) { return isSpent(card) || IsBesideThePoint(card, entry->SmallIconType); });
    }
    // Runs after the cards are thinned out, since ShowsNothing looks at those that remain.
    std::erase_if(entries, [](const auto& entry) { return ShowsNothing(*entry); });
}

// Backwards, so that a run of entries ends up in its first one.
void LogEntryRules::MergeLogs(Entries& entries) {
    // With three entries that continue each other, the third goes into the second, then the second
    // into the first. The index stops at 1, and an empty list never enters the loop.
    for (size_t i = entries.size(); i-- > 1;) {
        GameHistoryLogData& earlier = *entries[i - 1];
        if (!Continues(*entries[i], earlier))
            continue;
        for (GameHistoryLogDetailCard& card : entries[i]->AffectedCards) {
            if (GameHistoryLogDetailCard* known = FindAffected(earlier, card.Modified->NetUid)) {
                // The earlier Original is kept, so the merged card spans the whole run from first
                // state to last.
                known->Modified = card.Modified;
                known->ActionTypes.merge(card.ActionTypes);
            } else {
                earlier.AffectedCards.push_back(std::move(card));
            }
        }
        // Only marked here and erased after the loop, so that the indices stay valid.
        entries[i] = nullptr;
    }
    std::erase(entries, nullptr);
}

void LogEntryRules::GatherCreatedByText(const Entries& entries) {
    for (const Ptr<GameHistoryLogData>& entry : entries) {
        entry->CreatorNameRawLocKey = CreatorKeyOf(entry->SourceCard);
        for (GameHistoryLogDetailCard& card : entry->AffectedCards)
            card.CreatorNameRawLocKey = CreatorKeyOf(card.Original);
    }
}

// The final zone counts as well, so a card that was banished and has since come back isn't
// reported.
bool LogEntryRules::IsBanished(const GameHistoryLogDetailCard& card) {
    return (card.ActionTypes.contains(ACTION_BANISH) || card.ActionTypes.contains(ACTION_CONSUME)) &&
           card.Modified->GameZoneName == GameZoneName::RemoveFromGame;
}

// Can hold together with IsBanished: a card with both a banish and a move that ends in
// RemoveFromGame satisfies the two.
bool LogEntryRules::IsDead(const GameHistoryLogDetailCard& card) {
    return (card.ActionTypes.contains(ACTION_DAMAGE) && card.Modified->CurrentHealth == 0) ||
           (card.ActionTypes.contains(ACTION_MOVE_CARDS) && HasLeftPlay(*card.Modified)) ||
           card.ActionTypes.contains(ACTION_LOG_CARD_DEATH);
}
