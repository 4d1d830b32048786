#pragma once

#include <functional>
#include <string>

namespace CcgRpc {
class HistoryQueue;
}

// A history in one line, its items with the cards that they affect: "PLAY_CARD( DAMAGE:3 TRIGGER( HEAL:3,4 ) )". Cards
// are written as `nameOf` calls them.
std::string Outline(
    const CcgRpc::HistoryQueue& history,
    const std::function<std::string(int netUid)>& nameOf = [](int netUid) { return std::to_string(netUid); });
