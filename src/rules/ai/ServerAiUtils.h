#pragma once

#include <cstdint>

class PlayerState;
class ServerCard;
class ServerCardCatalog;

namespace ServerAiUtils {

// What a card is worth to its owner, who may be none. A health override of 0 takes the card's own health.
float EvalCardValue(const ServerCard& serverCard, const PlayerState* owner, const ServerCardCatalog& cardCatalog,
                    int32_t healthOverride, bool ignoreWard, bool ignoreWinCheck);

}  // namespace ServerAiUtils
