/*
 * Collects callbacks from other threads under a lock and runs them on the main thread at the input
 * step.
 */
#include "engine/net/Arrivals.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/FrameSystem.h"
#include "engine/Guarded.h"

namespace {

std::mutex mutex;
std::vector<std::function<void()>> waiting;

std::vector<std::function<void()>> TakeAll() {
    std::lock_guard lock(mutex);
    return std::exchange(waiting, {});
}

const FrameSystem takesUp(FrameStep::Input, [] {
    // The list is emptied first, so a callback may call Add without deadlock; what it adds runs
    // one step later.
    for (const auto& takeUp : TakeAll())
        Guarded("network", takeUp);
});
const FrameSystem forgets(FrameStep::End, [] { TakeAll(); });

}  // namespace

void Arrivals::Add(std::function<void()> takeUp) {
    std::lock_guard lock(mutex);
    waiting.push_back(std::move(takeUp));
}
