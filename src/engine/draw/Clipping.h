#pragma once

#include <span>
#include <vector>

#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawList.h"

// What all areas show of a convex polygon, in pieces: one for itself is where it fades out. They may be empty.
std::vector<std::vector<DrawVertex>> Clip(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas);
// True when all areas show all of a polygon, at full strength.
bool IsWhole(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas);
// True when certainly nothing is left.
bool IsClippedAway(std::span<const Vector3> corners, std::span<const ClipArea> areas);
