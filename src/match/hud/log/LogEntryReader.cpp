/*
 * Turns the stream of history items into log entries. Read first brings the game state up to date
 * with the item; then a header opens an entry on the stack, an action adds cards to the innermost
 * one, and a footer closes it. An entry enters the queue either with its header or with its first
 * recorded card. TakeEntries hands the queue out only when the stack is empty, after filling in
 * hidden sources and applying LogEntryRules. Items must be read in order, since headers and
 * footers are matched by position alone.
 */
#include "match/hud/log/LogEntryReader.h"

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/effects/EffectTriggerType.h"
#include "match/hud/log/LogEntryRules.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

using namespace CcgRpc;

namespace {

struct LoggedEvent {
    HistoryType Type;
    SmallIconType Icon = SmallIconType::Play;
    // Without this, the entry is told only when it has changed a card.
    bool IsAlwaysTold = false;
};

// A header whose type isn't listed here gets no entry. A turn start, for example, is listed but
// not always told, so it reaches the queue only if an action inside it records a card.
constexpr LoggedEvent LoggedEvents[] = {
    {EVENT_TURN_START},
    {EVENT_TURN_END},
    {EVENT_PLAY_CARD, SmallIconType::Play, true},
    {EVENT_ACTIVATED_ABILITY, SmallIconType::Activate, true},
    {EVENT_ATTACK, SmallIconType::Attack},
    {EVENT_TRIGGER, SmallIconType::Triggered},
    {EVENT_USE_RING, SmallIconType::Play, true},
    {EVENT_DECK_EMPTY_DRAW},
};

// The cards of these actions join the entry, whatever event they belong to.
constexpr HistoryType RecordedActions[] = {ACTION_DAMAGE,
                                           ACTION_HEAL,
                                           ACTION_CREATE_TOKEN,
                                           ACTION_DRAIN,
                                           ACTION_SILENCE,
                                           ACTION_FREEZE,
                                           ACTION_BUFF,
                                           ACTION_DEBUFF,
                                           ACTION_TRANSFORM_CARD,
                                           ACTION_COVER,
                                           ACTION_REVEAL_CARD,
                                           ACTION_EQUIP_CARD,
                                           ACTION_COPY_KEYWORDS,
                                           ACTION_STEAL_KEYWORDS,
                                           ACTION_GAIN_KEYWORDS,
                                           ACTION_CHANGE_CARD,
                                           ACTION_BANISH,
                                           ACTION_BUFF_SIMULTANEOUS,
                                           ACTION_GAIN_KEYWORDS_SIMULTANEOUS,
                                           ACTION_LOG_CARD_DEATH,
                                           ACTION_CONSUME};

bool IsTriggeredBy(const HistoryItem& header, EffectTriggerType trigger) {
    return header.effect_trigger_type() == static_cast<int32_t>(trigger);
}

// The order of the tests decides: a card played from the Prophecy zone wins over the icon in the
// table, and a trigger that comes from a lane shows Play even if its trigger type is Pilfer or
// LastGaspTrigger.
SmallIconType IconOf(const LoggedEvent& event, const HistoryItem& header, const Ptr<ClientCard>& source) {
    if (event.Type == EVENT_PLAY_CARD && source && source->GameZoneName == GameZoneName::Prophecy)
        return SmallIconType::Prophecy;
    if (event.Type != EVENT_TRIGGER)
        return event.Icon;
    if (header.use_acting_lane())
        return SmallIconType::Play;
    if (IsTriggeredBy(header, EffectTriggerType::Pilfer))
        return SmallIconType::Pilfer;
    return IsTriggeredBy(header, EffectTriggerType::LastGaspTrigger) ? SmallIconType::LastGasp : event.Icon;
}

// Tells whether the affected cards of an action join the entry. The answer covers the whole
// action: outside a trigger, a move of three cards of which one goes to Deathrattle records all
// three, while a move of three cards from deck to hand records none.
bool RecordsCards(const HistoryItem& header, const HistoryItem& action) {
    auto isDying = [](const HistoryCard& card) {
        auto zone = static_cast<GameZoneName>(card.current_position().game_zone_name());
        return zone == GameZoneName::Deathrattle || zone == GameZoneName::RemoveFromGame;
    };
    switch (action.type()) {
        case ACTION_FULL_CARD_REFRESH:
            return !IsTriggeredBy(header, EffectTriggerType::Slay);
        case ACTION_MOVE_CARDS:
        case ACTION_GRAND_BALL:
            return header.type() == EVENT_TRIGGER || std::ranges::any_of(action.affected_cards_array(), isDying);
        default:
            return std::ranges::find(RecordedActions, action.type()) != std::end(RecordedActions);
    }
}

}  // namespace

void LogEntryReader::Read(const std::shared_ptr<const HistoryItem>& item, PlayerUniqueId localPlayer) {
    // Comes first because the parsing below looks cards up in this state and needs them as they
    // are after the item.
    _gameState.Update(*item);
    if (HistoryUtilities::IsHeader(item->type())) {
        // An event without an entry still pushes a null, so that its footer pops its own place and
        // not that of the event around it.
        _headerStack.push_back(ParseHeader(item));
        if (_headerStack.back())
            _headerStack.back()->SourcePlayer = item->acting_player_instance_id() == localPlayer.Id
                                                    ? PlayerControllerType::Player
                                                    : PlayerControllerType::Opponent;
    } else if (HistoryUtilities::IsFooter(item->type())) {
        if (_headerStack.empty())
            return Log::Error("Footer out of order in history log");
        _headerStack.pop_back();
    } else if (HistoryUtilities::IsAction(item->type()) && !item->ignored_by_client_log() && !_headerStack.empty()) {
        const Ptr<GameHistoryLogData>& entry = _headerStack.back();
        // Actions of an event that isn't logged are dropped; they don't pass to the outer event.
        if (!entry)
            return;
        ParseAction(*entry, *item, localPlayer);
        // Queues the entry once, at its first recorded card. So if a trigger nested in an attack
        // records a card before the attack does, the trigger stands ahead of the attack in the
        // log.
        if (!entry->AffectedCards.empty() && std::find(_logQueue.rbegin(), _logQueue.rend(), entry) == _logQueue.rend())
            _logQueue.push_back(entry);
    }
}

LogEntryReader::Entries LogEntryReader::TakeEntries() {
    // The queue is left as it is, so the entries come out with a later call, once the last footer
    // has been read.
    if (!_headerStack.empty())
        return {};
    Entries entries = std::move(_logQueue);
    for (const Ptr<GameHistoryLogData>& entry : entries) {
        // A source without a BaseCard was hidden when it acted. If the card has been seen openly
        // since, that sight takes its place; otherwise the source stays unnamed.
        if (!entry->SourceCard || entry->SourceCard->BaseCard)
            continue;
        if (auto seen = _accumulatedCards.find(entry->SourceCard->NetUid); seen != _accumulatedCards.end())
            entry->SourceCard = seen->second;
    }
    // Clears the remembered cards too, so it must follow the lookup above.
    Forget();
    // Removal goes before merging because only neighbours are merged: an entry that is dropped no
    // longer separates two that belong together.
    LogEntryRules::RemoveInvalidLogEntries(entries);
    LogEntryRules::MergeLogs(entries);
    LogEntryRules::GatherCreatedByText(entries);
    return entries;
}

void LogEntryReader::Forget() {
    _headerStack.clear();
    _logQueue.clear();
    _accumulatedCards.clear();
}

void LogEntryReader::Rewind() {
    Forget();
    _gameState.Rewind();
}

// Answers null for an event that gets no entry. The header itself is kept in the entry, since
// ParseAction and the rules still ask for its type and trigger later.
Ptr<GameHistoryLogData> LogEntryReader::ParseHeader(const std::shared_ptr<const HistoryItem>& header) {
    const LoggedEvent* event = std::ranges::find(LoggedEvents, header->type(), &LoggedEvent::Type);
    if (event == std::end(LoggedEvents) || header->ignored_by_client_log())
        return nullptr;

    auto entry = Make<GameHistoryLogData>();
    entry->Data = header;
    Ptr<ClientPlayerState> actingPlayer = _gameState.FindPlayer(header->acting_player_instance_id());
    // No card acts here, so the card named "Out of Cards" is made the source. If it can't be
    // found, the event isn't told.
    if (event->Type == EVENT_DECK_EMPTY_DRAW) {
        Ptr<Card> outOfCards = GameManager::Instance().GetCard(UniqueResourceId::FromName("Out of Cards").Id);
        if (!outOfCards)
            return nullptr;
        entry->SourceCard = Make<ClientCard>(outOfCards);
        entry->SourcePlayerState = actingPlayer;
    } else if ((entry->SourceCard = _gameState.FindEntry(header->actor_card_net_uid()).Current)) {
        entry->SourcePlayerState = _gameState.FindPlayer(entry->SourceCard->OwnerNetId.Id);
        Remember(entry->SourceCard);
    }

    // Needs the source card set above, whose zone can turn the icon into Prophecy.
    entry->SmallIconType = IconOf(*event, *header, entry->SourceCard);
    if (event->Type == EVENT_ATTACK)
        entry->ActionIconType = DetailActionIconType::Attack;
    if (event->Type == EVENT_TRIGGER && header->use_acting_lane()) {
        entry->LaneType = static_cast<CardLaneType>(header->acting_lane_type());
        entry->LaneIndex = header->acting_lane_index();
        entry->SourcePlayerState = actingPlayer;
    }
    // Queued before any action is read, so the entry stays even if no card is recorded. Read sets
    // SourcePlayer afterwards on the same shared object.
    if (event->IsAlwaysTold)
        _logQueue.push_back(entry);
    return entry;
}

// Some actions first correct the source or the icons of the entry; only then are their cards
// recorded, if RecordsCards agrees.
void LogEntryReader::ParseAction(GameHistoryLogData& entry, const HistoryItem& action, PlayerUniqueId localPlayer) {
    const HistoryItem& header = *entry.Data;
    const auto& cards = action.affected_cards_array();
    switch (action.type()) {
        case ACTION_PLAY_TO_BOARD:
            // The opponent's card was hidden until now.
            if (header.type() == EVENT_PLAY_CARD && !cards.empty() &&
                cards[0].current_position().owning_player_uid() != localPlayer.Id) {
                SetSourceCard(entry, cards[0].card_net_uid());
                Remember(entry.SourceCard);
            }
            break;
        case ACTION_EQUIP_CARD:
            // Only the entry's own source turns it into an equip entry; an equip by another card
            // inside the same event just records its cards.
            if (entry.SourceCard && entry.SourceCard->NetUid.Id == action.actor_card_net_uid()) {
                entry.ActionIconType = DetailActionIconType::EquipItem;
                entry.SmallIconType = SmallIconType::EquipItem;
            }
            break;
        case ACTION_FIGHT:
            // A fight set off by playing a card is credited to the card that was played, which
            // lets MergeLogs fold this entry into that play. Fights aren't among the recorded
            // actions, so both fighters are added here by hand.
            if (IsTriggeredBy(header, EffectTriggerType::WhenCardIsPlayed) && !_logQueue.empty() &&
                _logQueue.back()->Data->type() == EVENT_PLAY_CARD) {
                entry.SourceCard = _logQueue.back()->SourceCard;
                UpdateLogDetailCard(entry, action.type(), action.actor_card_net_uid());
                UpdateLogDetailCard(entry, action.type(), action.target_card_net_uid());
            }
            break;
        case ACTION_SET_LOG_SOURCE_CARD:
            SetSourceCard(entry, action.actor_card_net_uid());
            break;
        default:
            break;
    }
    if (!RecordsCards(header, action))
        return;
    for (const HistoryCard& card : cards)
        UpdateLogDetailCard(entry, action.type(), card.card_net_uid());
}

// An unknown card leaves the present source in place.
void LogEntryReader::SetSourceCard(GameHistoryLogData& entry, int32_t cardNetUid) {
    if (const Ptr<ClientCard>& card = _gameState.FindEntry(cardNetUid).Current)
        entry.SourceCard = card;
}

void LogEntryReader::UpdateLogDetailCard(GameHistoryLogData& entry, HistoryType action, int32_t cardNetUid) {
    const auto& [current, previous] = _gameState.FindEntry(cardNetUid);
    if (!current)
        return Log::Error(
            Format("History Card is missing from the Client Card Catalog for CardNetUid: {0}", cardNetUid));
    if (current->GameZoneName == GameZoneName::View)
        return;

    GameHistoryLogDetailCard* detail = LogEntryRules::FindAffected(entry, current->NetUid);
    if (!detail) {
        detail = &entry.AffectedCards.emplace_back();
        // Original is fixed at the first record, while Modified follows each later one. If the
        // earlier state has 5 health and two hits leave 3 and then 1, the detail goes from 5 to 1.
        // A card that was hidden or unknown before has no usable earlier state, so its current one
        // serves as both.
        detail->Original = previous && previous->BaseCard ? previous : current;
        detail->PlayerState = _gameState.FindPlayer(current->OwnerNetId.Id);
        Remember(detail->Original);
    }
    detail->Modified = current;
    detail->ActionTypes.insert(action);
}

// The first sight wins, as try_emplace leaves a known card alone. Hidden cards are skipped because
// they couldn't name a source later.
void LogEntryReader::Remember(const Ptr<ClientCard>& card) {
    if (card && card->BaseCard)
        _accumulatedCards.try_emplace(card->NetUid, card);
}
