#pragma once

#include <cstdint>

// One frame, in order. Where the engine has work of its own in a step, that comes first.
enum class FrameStep : uint8_t {
    SceneChange,
    FixedSteps,
    FirstFrames,
    Input,  // and the pointer and UI events that follow from it
    EachFrame,
    Routines,
    Tweens,
    Animators,
    Timelines,
    Particles,
    AudioNotices,
    LateFrame,
    Destructions,
    Layout,
    Drawing,
    GuiPass,
    GuiDrawing,  // what the GUI pass asked for
    EndOfFrame,
    Presentation,  // the finished picture reaches the screen

    // Outside of frames: once before the first, and once after the last, when all objects are gone.
    Start,
    End,
    Count,
};

// Work that other parts of the engine and later floors add to each frame. Stands as a static object in a `.cpp` file:
//
//     static const FrameSystem advancesTweens(FrameStep::Tweens, [] { Tweens::Advance(); });
//
// What several add to one step runs in no order to rely on.
class FrameSystem {
public:
    FrameSystem(FrameStep step, void (*run)());
    FrameSystem(const FrameSystem&) = delete;

    static void Run(FrameStep step);
};
