#pragma once

#include <span>
#include <vector>

#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawList.h"

// The part of a convex polygon that all areas show; fewer than three corners when there is none.
std::vector<DrawVertex> Clip(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas);
// True when certainly nothing is left.
bool IsClippedAway(std::span<const Vector3> corners, std::span<const ClipArea> areas);
