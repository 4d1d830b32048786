#pragma once

#include <functional>

#include "services/core/PolledService.h"

// An answer was lost on its way, and only the backend's documents tell whether the call has worked.
namespace LostAnswer {

// Runs `callback` once `witness` has fetched its document anew. A line that was cut often comes back, so the service is
// asked for some seconds; then the callback runs with the old document.
void AskAgain(PolledService& witness, std::function<void()> callback);

}  // namespace LostAnswer
