#pragma once

#include <span>
#include <vector>

#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawList.h"

// The part of a convex polygon that lies in all areas. What fades out is a piece of its own; pieces may be empty.
std::vector<std::vector<DrawVertex>> Clip(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas);
// True when all areas show all of a polygon, at full strength.
bool IsWhole(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas);
// True when certainly nothing is left.
bool IsClippedAway(std::span<const Vector3> corners, std::span<const ClipArea> areas);
