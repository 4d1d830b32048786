#pragma once

#include <cstdint>

class PlayerState;
class ServerCard;
class ServerCardCatalog;
struct KeywordWorth;

namespace ServerAiUtils {

// In magica, now.
int32_t CostOf(const ServerCard& card);

// What a card is worth to its owner, who may be none. A health override of 0 takes the card's own health.
float EvalCardValue(const ServerCard& serverCard, const PlayerState* owner, const ServerCardCatalog& cardCatalog,
                    int32_t healthOverride, bool ignoreWard, bool ignoreWinCheck);

// The parts of it that a fight changes: what a creature's numbers are worth, and what a keyword adds.
float EvalBody(int32_t power, int32_t health);
float EvalKeyword(const KeywordWorth& worth, int32_t power, int32_t health);

}  // namespace ServerAiUtils
