#pragma once

#include <functional>
#include <string>

#include "engine/Routine.h"
#include "services/core/Analytics.h"

// One step of the start. Its parts run in this order, and any of them may be missing.
struct InitializationStateStep {
    // For the log.
    std::string LocKey;
    // Its share of the progress bar.
    float ApproximateTimeSecs = 0;
    // Reported when the step begins.
    Analytics::EventType AnalyticsEventType = Analytics::EventType::None;

    std::function<void()> PreStep = {};
    std::function<Routine()> RunStepRoutine = {};
    // Asked once a frame, until it answers true.
    std::function<bool()> RunStep = {};
    std::function<void()> PostStep = {};
};
