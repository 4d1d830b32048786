/*
 * Writes a match history as one line of text in a single walk over its queue, where headers open a
 * bracket and footers close it.
 */
#include "tests/support/rules/Outline.h"

#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

// "ACTION_DAMAGE" as "DAMAGE".
static std::string ShortName(CcgRpc::HistoryType type) {
    std::string name = CcgRpc::HistoryType_Name(type);
    for (std::string_view prefix : {"EVENT_", "ACTION_"}) {
        if (name.starts_with(prefix))
            return name.substr(prefix.size());
    }
    return name;
}

std::string Outline(const CcgRpc::HistoryQueue& history, const std::function<std::string(int netUid)>& nameOf) {
    std::string outline;
    for (const CcgRpc::HistoryItem& item : history.queue()) {
        // The space goes before each item, and before a closing bracket too, so that none is left
        // at the end of the line.
        outline += outline.empty() ? "" : " ";
        if (HistoryUtilities::IsFooter(item.type())) {
            outline += ")";
            continue;
        }
        outline += ShortName(item.type());
        for (int i = 0; i < item.affected_cards_array_size(); ++i)
            outline += (i == 0 ? ":" : ",") + nameOf(item.affected_cards_array(i).card_net_uid());
        if (HistoryUtilities::IsHeader(item.type()))
            outline += "(";
    }
    return outline;
}
