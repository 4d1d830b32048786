#pragma once

#include <string>

#include "base/JsonValue.h"

namespace LocalServer {

// Earlier builds kept all players in one JSON text.
namespace EarlierState {

// In the form of `Database::Read`. Throws with a sentence when the file cannot be read.
JsonValue Read(const std::string& file);

}  // namespace EarlierState

}  // namespace LocalServer
