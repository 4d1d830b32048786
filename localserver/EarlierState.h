#pragma once

#include <string>

#include "base/JsonValue.h"

namespace LocalServer {

// Earlier builds kept all players in one JSON text.
namespace EarlierState {

// As the database has it. Throws with a sentence when the file cannot be read.
JsonValue Read(const std::string& file);

}  // namespace EarlierState

}  // namespace LocalServer
