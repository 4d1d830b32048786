#include "rules/history/HistoryLoggingUtilities.h"

#include "rules/NotBuilt.h"

namespace HistoryLoggingUtilities {

void LogFullCardRefresh(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targets,
                        bool ignoredByClientLog) {
    NotBuilt("HistoryLoggingUtilities.LogFullCardRefresh");
}

}  // namespace HistoryLoggingUtilities
