#include "engine/FrameSystem.h"

#include <array>
#include <vector>

#include "engine/Guarded.h"

namespace {

// Filled before `main`, by static objects in any order.
std::vector<void (*)()>& SystemsOf(FrameStep step) {
    static std::array<std::vector<void (*)()>, static_cast<size_t>(FrameStep::Count)> systems;
    return systems[static_cast<size_t>(step)];
}

}  // namespace

FrameSystem::FrameSystem(FrameStep step, void (*run)()) {
    SystemsOf(step).push_back(run);
}

void FrameSystem::Run(FrameStep step) {
    for (void (*run)() : SystemsOf(step))
        Guarded({}, run);
}
