/*
 * Writes the history of a match as one flat list, in which an event is a header, its contents and
 * a footer. Nesting is not stored but follows from the order of the items and the count of open
 * headers. StartEvent opens an event, AddInstant fills it, and EndEvent closes it or takes it out
 * again. Removing and merging touch only items after the last one sent, since recipients already
 * have the rest. Events on the top level also leave recovery points, from which a returning client
 * is brought up to date.
 */
#include "rules/history/HistoryLog.h"

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

using HistoryUtilities::NameOf;

namespace {

constexpr size_t TypesInErrors = 100;

// Defined by what it is not, so a type that is neither header nor footer counts as an instant.
bool IsInstant(const CcgRpc::HistoryItem& item) {
    return !HistoryUtilities::IsHeader(item.type()) && !HistoryUtilities::IsFooter(item.type());
}

// A newer record of a card takes the place of the older one.
void MergeCards(CcgRpc::HistoryItem& into, const CcgRpc::HistoryItem& from) {
    // With cards 7 and 8 in the target and 8 and 9 in the source, the result is 7, the newer 8,
    // and 9 at the end.
    for (const CcgRpc::HistoryCard& card : from.affected_cards_array()) {
        bool isListed = false;
        for (CcgRpc::HistoryCard& listed : *into.mutable_affected_cards_array()) {
            if (listed.card_net_uid() == card.card_net_uid()) {
                listed = card;
                isListed = true;
            }
        }
        if (!isListed)
            *into.add_affected_cards_array() = card;
    }
}

}  // namespace

void HistoryLog::StartEvent(const HistoryEvent& event) {
    if (!HistoryUtilities::IsHeader(event.Type))
        return Log::Error("Sending a non event type into StartEvent " + NameOf(event.Type));

    // Only an event on the top level starts a recovery point. This must come before the header is
    // pushed: the point records the next free index, which the header then takes, and the match is
    // described as it was before the event.
    if (_openHeaderCount == 0 && event.Type != CcgRpc::EVENT_INPUT_VISUALIZATION)
        AddRecoveryPoint();

    HistoryItemPtr header = NewHistoryItem(event.Type, event.AssetHash);
    header->set_acting_player_instance_id(event.ActingPlayer.Id);
    header->set_actor_card_net_uid(event.Actor.Id);
    header->set_target_card_net_uid(event.Target.Id);
    header->set_ignored_by_client_log(event.IgnoredByClientLog);
    header->set_effect_trigger_type(static_cast<int32_t>(event.TriggerType));
    header->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(event.SanitizeRule));
    header->set_mechanic_type(static_cast<int32_t>(event.MechanicType));
    if (event.IsShownAtLane()) {
        header->set_use_acting_lane(true);
        header->set_acting_lane_index(event.ActingLaneIndex);
        header->set_acting_lane_type(event.ActingLaneType);
    }
    // The records are copied, so the span in the event need only last for this call.
    header->mutable_affected_cards_array()->Add(event.AffectedCards.begin(), event.AffectedCards.end());

    _messageLog.push_back(std::move(header));
    ++_openHeaderCount;
}

void HistoryLog::AddInstant(HistoryItemPtr instantItem) {
    if (!IsInstant(*instantItem))
        return Log::Error("Sending a event type into StartEvent " + NameOf(instantItem->type()));
    if (_openHeaderCount > 0)
        return _messageLog.push_back(std::move(instantItem));

    constexpr std::string_view Reason = "Instants must be added to open event, but no events are open";
    // The item is dropped in both cases. During a cheat this is expected, so a warning is enough
    // and the list of recent types is not logged.
    if (_processingCheat)
        return Log::Warning("HistoryLog.AddInstant Failure During Cheat: " + std::string(Reason) +
                            ", but that happens when cheating sometimes. " + NameOf(instantItem->type()));
    Log::Error("HistoryLog.AddInstant Failure: " + std::string(Reason) + ". " + NameOf(instantItem->type()));
    LogLastTypes();
}

void HistoryLog::RemoveInstant(const HistoryItemPtr& instantItem) {
    if (!instantItem)
        return;
    // Compares pointers, not contents, so the caller must pass the very item it added. With 4 as
    // the last index sent, the search begins at index 5.
    auto found = std::find(_messageLog.begin() + _lastMessageSentIndex + 1, _messageLog.end(), instantItem);
    if (found != _messageLog.end())
        _messageLog.erase(found);
    else
        Log::Error(Format("Unable to find and remove instant history item {0}: -1", _lastMessageSentIndex));
}

bool HistoryLog::EndEvent() {
    if (_openHeaderCount == 0) {
        Log::Error("HistoryLog.EndEvent Failure: Mismatch - there's no open header to close.");
        LogLastTypes();
        return false;
    }
    // The event counts as closed even if it is dropped below, so one call matches one StartEvent
    // either way.
    --_openHeaderCount;
    // Must run before the check for an empty event: a trigger that holds nothing but these items
    // would otherwise not look empty.
    while (IsLastUnsent(CcgRpc::ACTION_POSSIBLE_CUSTOM_FX))
        _messageLog.pop_back();
    // A closed event ends in a footer, so a header in last place belongs to the event being closed
    // and shows that nothing is in it.
    if (IsLastUnsent(CcgRpc::EVENT_TRIGGER)) {
        RemoveEvent(LastIndex());
        return false;
    }
    _messageLog.push_back(NewHistoryItem(CcgRpc::EVENT_FOOTER, 0));
    return true;
}

void HistoryLog::TryEndAllEvents() {
    // Ends because each EndEvent lowers the count by one, even when it returns false.
    while (_openHeaderCount > 0)
        EndEvent();
}

void HistoryLog::AttemptInstantItemMerge() {
    // Both items must be unsent. With 5 as the last index the pair is 4 and 5, so nothing is done
    // once 4 has been sent. A log with fewer than two items stops here as well.
    if (LastIndex() - 1 <= _lastMessageSentIndex)
        return;
    CcgRpc::HistoryItem& earlier = **std::prev(_messageLog.end(), 2);
    const CcgRpc::HistoryItem& later = *_messageLog.back();
    if (!IsInstant(earlier) || !IsInstant(later) ||
        !HistoryUtilities::AreEqual(earlier, later,
                                    {CcgRpc::HistoryItem::kAffectedCardsArrayFieldNumber,
                                     CcgRpc::HistoryItem::kAffectedPlayersArrayFieldNumber}))
        return;
    // This appends without comparing, so a card in both items is listed twice afterwards, unlike
    // in MergeCards.
    earlier.mutable_affected_cards_array()->MergeFrom(later.affected_cards_array());
    earlier.mutable_affected_players_array()->MergeFrom(later.affected_players_array());
    _messageLog.pop_back();
}

void HistoryLog::AttemptEffectEventMerge() {
    if (LastIndex() < 1 || !HistoryUtilities::IsFooter(_messageLog.back()->type()))
        return Log::Error("Incorrect use of AttemptEffectEventMerge");

    // Walks back from the footer over the instants to the nearest header or footer. If the event
    // holds another event, the walk stops at the inner footer, and the type check below then rules
    // out a merge.
    int32_t header = LastIndex() - 1;
    while (header > 0 && IsInstant(*_messageLog[static_cast<size_t>(header)]))
        --header;
    auto closed = std::span(_messageLog).subspan(static_cast<size_t>(header));
    // The earlier event must be just as long to be a repeat. If the closed one takes indices 8 to
    // 10, its size is 3 and the earlier one must begin at 5, which must not have been sent.
    int32_t previousHeader = header - static_cast<int32_t>(closed.size());
    if (closed.front()->type() != CcgRpc::EVENT_TRIGGER || previousHeader <= _lastMessageSentIndex)
        return;

    auto previous = std::span(_messageLog).subspan(static_cast<size_t>(previousHeader), closed.size());
    bool isRepeated = std::ranges::equal(previous, closed, [](const HistoryItemPtr& a, const HistoryItemPtr& b) {
        return HistoryUtilities::AreEqual(*a, *b, {CcgRpc::HistoryItem::kAffectedCardsArrayFieldNumber});
    });
    if (!isRepeated)
        return;
    for (size_t i = 0; i < closed.size(); ++i)
        MergeCards(*previous[i], *closed[i]);
    // Comes after the merge, because the cards are read from the items that are removed here.
    RemoveEvent(header);
}

// Like the methods after it, this checks the type but not whether an event is open.
void HistoryLog::AddCardCommandItem(HistoryItemPtr item) {
    AddStateItem(std::move(item), CcgRpc::CARD_COMMAND_LIST, "AddCardCommandList");
}

void HistoryLog::AddInitialGamestate(HistoryItemPtr item) {
    AddStateItem(std::move(item), CcgRpc::INITIAL_GAME_STATE, "AddInitialGamestate");
}

void HistoryLog::AddFullGameState(HistoryItemPtr item) {
    AddStateItem(std::move(item), CcgRpc::FULL_GAME_STATE, "AddFullGameState");
}

void HistoryLog::AddFloatingCardItem(HistoryItemPtr item) {
    AddStateItem(std::move(item), CcgRpc::FLOATING_CARDS, "AddFloatingCardItem");
}

void HistoryLog::AddTurnTimingItem(HistoryItemPtr item) {
    AddStateItem(std::move(item), CcgRpc::TURN_TIMER_UPDATE, "AddTurnTimingItem");
}

int32_t HistoryLog::FindEventFooterIndex(std::span<const HistoryItemPtr> itemList, int32_t headerIndex) {
    // Starts at 1 for the given header. For header, header, footer, footer it goes to 2, 1 and 0,
    // so the outer header at index 0 gets index 3.
    int32_t depth = 1;
    for (size_t i = static_cast<size_t>(headerIndex) + 1; i < itemList.size(); ++i) {
        if (HistoryUtilities::IsHeader(itemList[i]->type()))
            ++depth;
        else if (HistoryUtilities::IsFooter(itemList[i]->type()) && --depth == 0)
            return static_cast<int32_t>(i);
    }
    Log::Error("FindEventFooterIndex failure: Header did not have a matching footer.");
    return headerIndex;
}

bool HistoryLog::IsLastUnsent(CcgRpc::HistoryType type) const {
    return LastIndex() > _lastMessageSentIndex && _messageLog.back()->type() == type;
}

// The last event of the log; it must not have been sent.
void HistoryLog::RemoveEvent(int32_t headerIndex) {
    // Cuts off everything from the header on, which is why it must be the last event. The recovery
    // point goes too if it was made for this header, or it would point past the end; a nested
    // event has none of its own.
    _messageLog.resize(static_cast<size_t>(headerIndex));
    if (!_recoveryPoints.empty() && _recoveryPoints.back().HeaderIndex == headerIndex)
        _recoveryPoints.pop_back();
}

void HistoryLog::AddRecoveryPoint() {
    // The points at positions 0, 20 and 40 are described. Trimming takes exactly 20 from the
    // front, so these positions stay multiples of 20: of 41 points 21 are left, and the one from
    // position 20 is now at 0.
    const bool isDescribed = DescribeMatch && _recoveryPoints.size() % RecoveryPoints == 0;
    _recoveryPoints.push_back({LastIndex() + 1, isDescribed ? DescribeMatch() : nullptr});
    // One more than is promised is left, because the newest may be dropped again.
    if (_recoveryPoints.size() > 2 * RecoveryPoints)
        _recoveryPoints.erase(_recoveryPoints.begin(), _recoveryPoints.begin() + RecoveryPoints);
}

void HistoryLog::AddStateItem(HistoryItemPtr item, CcgRpc::HistoryType type, const char* operation) {
    if (item->type() == type)
        return _messageLog.push_back(std::move(item));
    Log::Error("HistoryLog." + std::string(operation) + " called with the wrong item type: " + NameOf(item->type()));
}

void HistoryLog::LogLastTypes() const {
    std::string types;
    // With 250 items this starts at 150; with 100 or fewer it starts at 0.
    size_t first = _messageLog.size() - std::min(_messageLog.size(), TypesInErrors);
    for (const HistoryItemPtr& item : std::span(_messageLog).subspan(first))
        types += NameOf(item->type()) + ", ";
    Log::Info(types);
}
