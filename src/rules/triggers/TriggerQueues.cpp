#include "rules/triggers/TriggerQueues.h"

#include "rules/NotBuilt.h"

int32_t TriggerContext::SortComparison(const TriggerContext& lhs, const TriggerContext& rhs) {
    return NotBuilt<int32_t>("TriggerContext.SortComparison");
}
