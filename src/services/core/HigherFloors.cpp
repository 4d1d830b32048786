/*
 * Makes `Engine::Quit` the way to quit unless another function is set.
 */
#include "services/core/HigherFloors.h"

#include "engine/Engine.h"

void (*HigherFloors::QuitApplication)() = &Engine::Quit;
