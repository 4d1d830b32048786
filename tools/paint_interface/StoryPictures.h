#pragma once

#include "Parts.h"

// Books, straps, puzzle pieces and what else the stories lie on.
std::span<const Part> StoryParts();
