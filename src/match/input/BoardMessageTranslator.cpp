/*
 * Reads the match history item by item and turns it into action sequences for
 * BoardInputController. Timers, command lists and instant input reach the controller during
 * translation, while sequences gather in `_collected` until Flush hands them over in order.
 * Headers open an event, actions and conditionals belong to the innermost open one, and footers
 * close it; `_headerStack` and `_headerMustBeClosed` have to grow and shrink together. While a
 * sequence is still collected, a later item can merge into it or be chained behind it.
 */
#include "match/input/BoardMessageTranslator.h"

#include "base/Lists.h"
#include "config/GameConfiguration.h"
#include "engine/Guarded.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "match/input/BoardInputController.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

DESCRIBE(BoardMessageTranslator, BoardInputController);

namespace {

using CcgRpc::HistoryItem;
using HistoryUtilities::NameOf;

// Shares the ownership of the whole item. None unless `isThere`.
template <class Part>
std::shared_ptr<const Part> Share(const MatchLogAnimationData::Item& item, bool isThere, const Part& part) {
    // The pointer aims at the part but shares the item's reference count, so `part` has to lie
    // inside the item itself.
    return isThere ? std::shared_ptr<const Part>(item, &part) : nullptr;
}

bool DetermineAiDelay(CcgRpc::HistoryType type) {
    return type == CcgRpc::EVENT_TURN_END || type == CcgRpc::EVENT_AI_DECISION;
}

// Compares the cards by `card_net_uid`. If either item affects no cards, they share none.
bool ShareACard(const HistoryItem& a, const HistoryItem& b) {
    return std::ranges::find_first_of(a.affected_cards_array(), b.affected_cards_array(), {},
                                      &CcgRpc::HistoryCard::card_net_uid,
                                      &CcgRpc::HistoryCard::card_net_uid) != a.affected_cards_array().end();
}

bool Affects(const HistoryItem& action, int32_t card) {
    return std::ranges::count(action.affected_cards_array(), card, &CcgRpc::HistoryCard::card_net_uid) > 0;
}

}  // namespace

// ---- The sequences ----

void BoardMessageTranslator::Created() {
    // Without the authored list no sequences are made at all, not even the simple ones.
    // CollectSequenceData then finds none for any type and gathers nothing.
    auto authored = AssetCache::Load<ObjectTemplate>("SequenceObjectList");
    if (!authored)
        return;
    // `emplace` keeps the first entry of a type. As the authored sequences go in first, a simple
    // one made below can't replace them.
    for (const auto& sequence : SceneObject::Copy(authored, &Object())->GetComponentsInChildren<AnimationSequence>())
        _animationSequences.emplace(sequence->GetHistoryType(), sequence);
    for (const ClassInfo* info : ClassInfo::All()) {
        if (info->CanCreate() && info->Is(AnimationSequence::StaticClass()))
            AddSimpleSequence(*info);
    }
}

void BoardMessageTranslator::AddSimpleSequence(const ClassInfo& sequenceClass) {
    // Compares the exact class, so an authored sequence of a derived class does not count as one
    // of its base class.
    bool isAuthored = std::ranges::any_of(
        _animationSequences, [&](const auto& known) { return &known.second->GetClass() == &sequenceClass; });
    if (isAuthored)
        return;
    auto object = SceneObject::Make(StoredClassName(sequenceClass), &Object());
    auto sequence = object->AddComponent(sequenceClass).As<AnimationSequence>();
    _animationSequences.emplace(sequence->GetHistoryType(), sequence);
}

// The session keeps the history until now: the conductor sets the HUD up in its first frame.
void BoardMessageTranslator::FirstFrame() {
    GetComponent<MatchNetworkClient>()->OnBoardHistory.Add(this, &BoardMessageTranslator::AddHistoryQueue);
}

Ref<AnimationSequence> BoardMessageTranslator::FindSequence(CcgRpc::HistoryType type) const {
    return Lists::ValueAt(_animationSequences, type);
}

// ---- Reading the history ----

void BoardMessageTranslator::AddHistoryQueue(const MatchNetworkClient::History& queue) {
    // Items are taken in queue order, which the header stack and the merging both depend on.
    for (const Item& item : HistoryUtilities::ShareItems(queue))
        Guarded(Name(), [&] { Translate(item); });
    // Nothing stays collected between two queues, so items never merge across them. The header
    // stack is left alone, however, and an event opened in one queue may be closed in a later one.
    Flush();
}

// The first test that fits decides, so the types named outright never reach the group tests below
// them. A type that fits none is passed over in silence.
void BoardMessageTranslator::Translate(const Item& item) {
    const CcgRpc::HistoryType type = item->type();
    if (type == CcgRpc::CARD_COMMAND_LIST)
        ReceiveCommandList(item);
    else if (type == CcgRpc::TURN_TIMER_UPDATE)
        UpdateTurnTimer(*item);
    else if (type == CcgRpc::FLOATING_CARDS || type == CcgRpc::FULL_GAME_STATE || type == CcgRpc::INITIAL_GAME_STATE)
        ReceiveState(item);
    else if (HistoryUtilities::IsInputInstant(type))
        BoardInputController->ReceiveInputInstantMessage(SequenceUtils::SideOf(item->acting_player_instance_id()), type,
                                                         item->input_visualization());
    else if (HistoryUtilities::IsHeader(type))
        OpenEvent(item);
    else if (HistoryUtilities::IsAction(type))
        ProcessActionHistoryItem(item, "Actions");
    else if (HistoryUtilities::IsConditional(type))
        ProcessActionHistoryItem(item, "Conditionals");
    else if (HistoryUtilities::IsFooter(type))
        CloseEvent(item);
}

void BoardMessageTranslator::ReceiveCommandList(const Item& item) {
    const int32_t local = GameNetworkManager::Instance()->GetLocalPlayerNetId().Id;
    const int32_t acting = item->acting_player_instance_id();
    const CcgRpc::CardCommandItem& lists = item->card_command_item();
    // For the local player a missing list is passed on as none, which withdraws the offer. For the
    // other player a missing list is not passed on at all. A list sent to the wrong side is
    // logged, and the rest of the item still counts.
    if (acting == local) {
        if (lists.has_opponent_command_list())
            Log::Error(Format("OpponentCardCommandList sent to the wrong player; uid: {0}", local));
        BoardInputController->ReceiveCardCommandState(Share(item, lists.has_command_list(), lists.command_list()));
    } else {
        if (lists.has_command_list())
            Log::Error(
                Format("CardCommandList sent to player uid {0}, but the event owner is player uid {1}", local, acting));
        if (auto list = Share(item, lists.has_opponent_command_list(), lists.opponent_command_list()))
            BoardInputController->ReceiveOpponentCardCommandState(list);
    }
    UpdateTurnTimer(*item);
    // A command list needs no open event, so the item serves as its own header.
    CollectSequenceData(item, item);
}

void BoardMessageTranslator::UpdateTurnTimer(const HistoryItem& item) {
    BoardInputController->UpdateTurnTimer(
        SequenceUtils::SideOf(item.acting_player_instance_id()) == PlayerControllerType::Player,
        item.initial_allowed_milliseconds_update(), item.time_remaining_milliseconds_update());
}

void BoardMessageTranslator::ReceiveState(const Item& item) {
    auto data = Make<MatchLogAnimationData>(nullptr, item);
    if (item->type() != CcgRpc::FLOATING_CARDS) {
        data->FullGameState = Share(item, item->has_full_game_state(), item->full_game_state());
        data->FloatingCards = Share(item, item->has_floating_cards_update(), item->floating_cards_update());
    }
    // Collected even if its type has no sequence; Flush leaves it out then. It has no header, and
    // TryMerge therefore refuses to merge a later item into it.
    _collected.push_back(Make<ActionSequenceInstance>(FindSequence(item->type()), data));

    // Only a state that brings a history of its own can replace the open events; otherwise the
    // stack stays as it is.
    if (!data->FullGameState || data->FullGameState->history_queue().queue().empty())
        return;
    _headerStack.Restore(item);
    // CloseEvent takes one flag for each footer, so there must be as many flags as restored
    // headers. They are false because those headers put no sequence into `_collected` here, and
    // their footers need not flush.
    _headerMustBeClosed.assign(_headerStack.Depth(), false);
}

void BoardMessageTranslator::OpenEvent(const Item& header) {
    _headerStack.Open(header);
    // The offer is withdrawn as soon as the end is read, without waiting for its sequence to be
    // handed over.
    if (header->type() == CcgRpc::EVENT_GAME_END)
        BoardInputController->ReceiveCardCommandState(nullptr);
    // The size tells whether the header gained a sequence of its own. Growing from 2 to 3 sets the
    // flag; a header without a sequence, or one chained to the last sequence, leaves it at 2 and
    // the flag false.
    const size_t countBefore = _collected.size();
    CollectSequenceData(nullptr, header);
    _headerMustBeClosed.push_back(_collected.size() != countBefore);
}

void BoardMessageTranslator::CloseEvent(const Item& footer) {
    // Must be asked first: with no event open there is no flag to read either, and `back()` on an
    // empty vector is undefined. What was collected so far is still handed over.
    if (!_headerStack.Close()) {
        Log::Error(Format("Footers must always follow a valid header: {0}", NameOf(footer->type())));
        return Flush();
    }
    const bool hadSequence = _headerMustBeClosed.back();
    _headerMustBeClosed.pop_back();
    // Handing over at the footer keeps later items from merging with this event or being chained
    // to it.
    if (hadSequence)
        Flush();
}

// An action outside any event is logged and skipped. `kind` serves only the message.
void BoardMessageTranslator::ProcessActionHistoryItem(const Item& item, const char* kind) {
    if (Item header = _headerStack.Current())
        CollectSequenceData(item, header);
    else
        Log::Error(Format("{0} must always follow a valid header: {1}", kind, NameOf(item->type())));
}

// ---- Merging and chaining ----

void BoardMessageTranslator::CollectSequenceData(const Item& item, const Item& header) {
    // For a header's own sequence `item` is none, and the header gives the type.
    const CcgRpc::HistoryType type = (item ? item : header)->type();
    Ref<AnimationSequence> sequence = FindSequence(type);
    if (!sequence)
        return;
    auto data = Make<MatchLogAnimationData>(header, item);
    data->AiDelay = DetermineAiDelay(type);
    data->FollowsBlow = FollowsBlow(*data);
    // Stays set until the next fight, even after its event is closed. That is why FollowsBlow
    // compares the headers before it relies on it.
    if (type == CcgRpc::ACTION_FIGHT)
        _fight = data;

    // What needs no coroutine does not stand as a step of its own if something is already
    // collected; it is chained to the last sequence.
    if (!sequence->RequiresCoroutine(*data))
        return AddLinkedStateUpdate(Make<ActionSequenceInstance>(sequence, data));
    // Merging is tried only if the sequence allows it, since TryMerge changes the items when it
    // succeeds.
    if (!sequence->CanBeMerged() || !TryMerge(*data))
        return _collected.push_back(Make<ActionSequenceInstance>(sequence, data));

    // What remains of a merged item are the counts of its players.
    auto counts = FindSequence(CcgRpc::ACTION_SET_HAND_AND_DECK_COUNTS);
    if (counts && !item->affected_players_array().empty())
        AddLinkedStateUpdate(Make<ActionSequenceInstance>(counts, data));
}

bool BoardMessageTranslator::FollowsBlow(const MatchLogAnimationData& data) const {
    // True for damage between the two cards of a blow. The blow is the last fight if that belongs
    // to the same event, or else the event itself if it is an attack.
    if (!data.ActionData || data.ActionData->type() != CcgRpc::ACTION_DAMAGE)
        return false;
    const bool isFight = _fight && _fight->HeaderContext == data.HeaderContext;
    const Item& blow = isFight ? _fight->ActionData : data.HeaderContext;
    if (!isFight && blow->type() != CcgRpc::EVENT_ATTACK)
        return false;
    // Another card may take the damage for the one that is struck.
    const int32_t fighter = blow->actor_card_net_uid(), rival = blow->target_card_net_uid();
    const int32_t source = data.ActionData->actor_card_net_uid();
    // Damage counts in both directions. If 7 strikes 9, damage from 7 that affects 9 follows the
    // blow, and so does damage from 9 that affects 7; damage from 7 to 12 alone does not.
    return (source == fighter && Affects(*data.ActionData, rival)) ||
           (source == rival && Affects(*data.ActionData, fighter));
}

// Only the last collected sequence is a candidate, so an unlike sequence in between keeps two like
// items apart.
bool BoardMessageTranslator::TryMerge(const MatchLogAnimationData& data) {
    if (_collected.empty() || !data.ActionData)
        return false;
    const MatchLogAnimationData& last = *_collected.back()->MatchLogData;
    if (!last.ActionData || !last.HeaderContext || last.ActionData->type() != data.ActionData->type())
        return false;
    // Separate events can merge too, if their headers have equal contents.
    if (last.HeaderContext != data.HeaderContext &&
        !HistoryUtilities::AreEqual(*last.HeaderContext, *data.HeaderContext))
        return false;

    HistoryItem& earlier = *last.ActionData;
    HistoryItem& later = *data.ActionData;
    // A card that moves twice needs both moves shown in turn; merged, it would stand twice in a
    // single move.
    if (later.type() == CcgRpc::ACTION_MOVE_CARDS && ShareACard(earlier, later))
        return false;
    // The two arrays are left out of the comparison because they are what gets joined. A
    // difference in any other compared field keeps the items apart.
    if (!HistoryUtilities::AreEqual(
            earlier, later,
            {HistoryItem::kAffectedCardsArrayFieldNumber, HistoryItem::kAffectedPlayersArrayFieldNumber}))
        return false;

    // Changes the items of the queue, not copies. Damage to card 4 followed by like damage to card
    // 5 leaves the earlier item with 4 and 5.
    earlier.mutable_affected_cards_array()->MergeFrom(later.affected_cards_array());
    earlier.mutable_affected_players_array()->MergeFrom(later.affected_players_array());
    // The cards now stand in the earlier item alone, so that a reader of the queue does not meet
    // them twice. The players stay, because CollectSequenceData still needs them for the counts.
    later.clear_affected_cards_array();
    return true;
}

void BoardMessageTranslator::AddLinkedStateUpdate(Ptr<ActionSequenceInstance> update) {
    // With nothing to hang on to, the update becomes a sequence in its own right. Otherwise it
    // goes to the end of the chain, which keeps the order of the history: A with B behind it, plus
    // C, gives A, B, C.
    if (_collected.empty())
        return _collected.push_back(std::move(update));
    ActionSequenceInstance* end = _collected.back().Get();
    while (end->LinkedStateUpdateSequence)
        end = end->LinkedStateUpdateSequence.Get();
    end->LinkedStateUpdateSequence = std::move(update);
}

void BoardMessageTranslator::Flush() {
    // `_collected` is emptied before the first hand-over, so the loop runs over a list that
    // nothing else can change.
    for (const auto& instance : std::exchange(_collected, {})) {
        if (instance->SequenceTemplate)
            BoardInputController->ReceiveNewActionSequence(instance);
    }
}
