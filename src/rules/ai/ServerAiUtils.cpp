#include "rules/ai/ServerAiUtils.h"

#include "rules/NotBuilt.h"

namespace ServerAiUtils {

float EvalCardValue(const ServerCard& serverCard, const PlayerState* owner, const ServerCardCatalog& cardCatalog,
                    int32_t healthOverride, bool ignoreWard, bool ignoreWinCheck) {
    return NotBuilt<float>("ServerAiUtils.EvalCardValue");
}

}  // namespace ServerAiUtils
