#pragma once

#include "rules/state/MatchLists.h"

class HistoryLog;
class ServerCardCatalog;

namespace HistoryLoggingUtilities {

// Brings the clients' copies of the cards up to date without showing anything. Nothing without a log.
void LogFullCardRefresh(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targets,
                        bool ignoredByClientLog);

}  // namespace HistoryLoggingUtilities
