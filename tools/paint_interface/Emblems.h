#pragma once

#include <vector>

#include "Icons.h"
#include "PaintedFile.h"

// The sign of the game.
inline constexpr const char* Lantern =
    "line 4 A 32 13 6 180 360 ; fill M 22 13 L 42 13 L 46 20 L 18 20 Z ; fill R 19 48 26 7 2 ; "
    "line 4 M 20 20 L 20 49 M 44 20 L 44 49 ; "
    "fill M 32 23 C 34 31 39 34 38 40 C 36 47 28 47 26 40 C 25 35 31 32 32 23 Z";

struct Emblem {
    Icon Sign;
    uint32_t Enamel;
};
// With a rim of brass.
Picture PaintMedal(const Emblem& emblem);

// Signs of the attributes and mechanics, card backs, and where the colours of a card go.
std::vector<PaintedFile> PaintEmblems();
