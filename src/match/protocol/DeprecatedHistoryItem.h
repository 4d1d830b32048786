#pragma once

#include "base/Enum.h"
#include "match/protocol/HistoryUtilities.h"

ENUM(HistoryEventType, int32_t, Invalid, GameStart, GameEnd, MulliganStart, MulliganResponse, TurnStart, TurnEnd,
     PlayCard, ActivatedAbility, Attack, Reposition, Trigger);

// Tells what kind of thing an item of a match's history is. In reserve.
struct DeprecatedHistoryItem {
    NESTED_ENUM(Type, int32_t, Invalid, Header, Action, Footer, FullGameState);

    struct Description {
        DeprecatedHistoryItem::Type Type = DeprecatedHistoryItem::Type::Invalid;
        HistoryEventType EventType = HistoryEventType::Invalid;
        // 0 unless it is an action.
        CcgRpc::HistoryType ActionType = CcgRpc::HistoryType();

        friend bool operator==(const Description&, const Description&) = default;
    };

    static Description DetermineDescription(CcgRpc::HistoryType historyType);
};
