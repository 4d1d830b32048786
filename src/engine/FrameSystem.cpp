/*
 * Keeps a list of functions for each frame step and runs them, each guarded.
 */
#include "engine/FrameSystem.h"

#include <array>
#include <vector>

#include "engine/Guarded.h"

// Filled before `main`, by static objects in any order.
static std::vector<void (*)()>& SystemsOf(FrameStep step) {
    // Made on the first call, so it exists for whichever static object registers first.
    static std::array<std::vector<void (*)()>, static_cast<size_t>(FrameStep::Count)> systems;
    return systems[static_cast<size_t>(step)];
}

FrameSystem::FrameSystem(FrameStep step, void (*run)()) {
    SystemsOf(step).push_back(run);
}

void FrameSystem::Run(FrameStep step) {
    for (void (*run)() : SystemsOf(step))
        Guarded({}, run);
}
