#pragma once

#include <cstdint>

class ServerCard;
struct KeywordWorth;

namespace ServerAiUtils {

// What playing the card costs now, in magica.
int32_t CostOf(const ServerCard& card);

struct ValueRules {
    // 0 for the card's own health.
    int32_t HealthOverride = 0;
    bool IgnoreWard = false;
    // An avatar without health counts as any other, not as a lost match.
    bool IgnoreWinCheck = false;
};
// What a card is worth to its owner.
float EvalCardValue(const ServerCard& serverCard, const ValueRules& rules);

// The parts of it that a fight changes: what a creature's numbers are worth, and what a keyword adds.
float EvalBody(int32_t power, int32_t health);
float EvalKeyword(const KeywordWorth& worth, int32_t power, int32_t health);

}  // namespace ServerAiUtils
