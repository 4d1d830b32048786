#pragma once

#include <cstdint>

namespace LocalServer {

// How a match ended for one of its players. A draw has none.
enum class Outcome : uint8_t { Lost, Won };

}  // namespace LocalServer
