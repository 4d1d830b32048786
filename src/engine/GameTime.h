#pragma once

#include <cstdint>

// The frame's clocks. All but `RealSinceStart` stand still within a frame.
namespace GameTime {

// Scaled game time, in seconds, and the part of it that this frame adds. After a week `Now` only moves in steps of
// 1/16 second, so what moves, or measures a moment of the player's, takes `ExactNow`.
float Now();
float Delta();
// Both without the time scale.
double UnscaledNow();
float UnscaledDelta();
// Monotonic and above 0 from the first frame on, because 0 means "not set".
double RealSinceStart();
// 0 in the first frame.
int64_t FrameNumber();

// 0 to 100; at 0 the game stands still.
float Scale();
void SetScale(float scale);

inline constexpr float FixedDelta = 0.02f;

// 30 or 60 while somebody plays.
int TargetFrameRate();
void SetTargetFrameRate(int framesPerSecond);

// The sum behind `Now`, exact also after days.
double ExactNow();
// 0 before the first frame.
int64_t FramesBegun();

// For the engine: sets the clocks of the next frame.
void BeginFrame(double realSeconds);
// How many fixed steps are due in this frame.
int TakeFixedSteps();

}  // namespace GameTime
