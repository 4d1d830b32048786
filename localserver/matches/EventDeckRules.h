#pragma once

#include "base/JsonValue.h"

struct Card;

namespace LocalServer {

// What a deck may hold that a player builds for an event. Cards need not be owned.
namespace EventDeckRules {

inline constexpr int64_t LeastCards = 30;

// As fields of the event's description.
JsonValue Describe();
bool Allow(const Card& card);

}  // namespace EventDeckRules
}  // namespace LocalServer
