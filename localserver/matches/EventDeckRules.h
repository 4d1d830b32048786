#pragma once

#include "base/JsonValue.h"

namespace LocalServer {

// What a deck may hold that a player builds for an event. Cards need not be owned.
namespace EventDeckRules {

// As fields of the event's description.
JsonValue Describe();
// Of a deck as clients save it.
bool Allow(const JsonValue& deck);

}  // namespace EventDeckRules
}  // namespace LocalServer
