#pragma once

#include <functional>

// Where the network's threads leave what came in. The main thread takes it up at the next step for input, in order of
// arrival.
namespace Arrivals {

void Add(std::function<void()> takeUp);

}  // namespace Arrivals
