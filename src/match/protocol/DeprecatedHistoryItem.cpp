/*
 * Sorts a history type into header, action, footer or full state, and gives headers their event
 * type from a table.
 */
#include "match/protocol/DeprecatedHistoryItem.h"

#include "match/protocol/PlayerService.pb.h"

static HistoryEventType FindEventType(CcgRpc::HistoryType historyType) {
    using enum HistoryEventType;
    // The place in the table is the distance from EVENT_GAME_START, so the order must follow the
    // numbers of HistoryType. Distance 6 gives PlayCard, and distance 8 has no event type of its
    // own.
    constexpr HistoryEventType InOrder[] = {GameStart, GameEnd, MulliganStart, MulliganResponse,
                                            TurnStart, TurnEnd, PlayCard,      ActivatedAbility,
                                            Invalid,   Attack,  Reposition,    Trigger};
    const int index = historyType - CcgRpc::EVENT_GAME_START;
    return index < std::ssize(InOrder) ? InOrder[index] : Invalid;
}

DeprecatedHistoryItem::Description DeprecatedHistoryItem::DetermineDescription(CcgRpc::HistoryType historyType) {
    if (HistoryUtilities::IsHeader(historyType))
        return {.Type = Type::Header, .EventType = FindEventType(historyType)};
    if (HistoryUtilities::IsAction(historyType))
        return {.Type = Type::Action, .ActionType = historyType};
    if (HistoryUtilities::IsFooter(historyType))
        return {.Type = Type::Footer};
    return {.Type = historyType == CcgRpc::FULL_GAME_STATE ? Type::FullGameState : Type::Invalid};
}
