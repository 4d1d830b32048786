#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "match/protocol/Messages.h"

// What every reader and writer of a match's history needs.
namespace HistoryUtilities {

// The ends of a range are markers and belong to none.
constexpr bool IsWithin(CcgRpc::HistoryType type, int first, int last) {
    return type > first && type < last;
}

constexpr bool IsHeader(CcgRpc::HistoryType type) {
    return IsWithin(type, 10000, 19999);
}
constexpr bool IsFooter(CcgRpc::HistoryType type) {
    return type == 20000;
}
constexpr bool IsAction(CcgRpc::HistoryType type) {
    return IsWithin(type, 30000, 39999);
}
constexpr bool IsInputInstant(CcgRpc::HistoryType type) {
    return IsWithin(type, 40000, 49999);
}
constexpr bool IsConditional(CcgRpc::HistoryType type) {
    return IsWithin(type, 50000, 59999);
}

// "EVENT_TRIGGER" as "EventTrigger": how log lines name the types of messages.
std::string NameOf(std::string_view constant);
std::string NameOf(CcgRpc::HistoryType type);

// The asset hash of an `EVENT_GAME_START` that shows the avatars at once, because no intro brings them. Whoever comes
// back to a match gets it, too.
inline constexpr int32_t StartWithoutIntro = 54321;

// An empty one, which gives back all of its memory at once: queues have many parts and are soon forgotten.
std::shared_ptr<CcgRpc::HistoryQueue> NewQueue();

// The queue's own items, not copies: the board and the match log recognise an item by its address.
std::vector<std::shared_ptr<CcgRpc::HistoryItem>> ShareItems(const std::shared_ptr<CcgRpc::HistoryQueue>& queue);

// By value, nested messages included; the fields with the numbers set aside do not count.
bool AreEqual(const CcgRpc::HistoryItem& a, const CcgRpc::HistoryItem& b, std::initializer_list<int> setAside = {});

// Calls `apply(name, value)` for each pair of two parallel lists. They come from outside: what the shorter list lacks
// and names from `Name::CountOf` on are left out.
template <class Name, class List, class Apply>
void ForEachAttribute(const List& names, const List& values, Apply apply) {
    for (int i = 0; i < std::min(names.size(), values.size()); ++i) {
        if (names[i] >= 0 && names[i] < static_cast<int32_t>(Name::CountOf))
            apply(static_cast<Name>(names[i]), values[i]);
    }
}

}  // namespace HistoryUtilities
