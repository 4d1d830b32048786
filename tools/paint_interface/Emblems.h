#pragma once

#include <string>
#include <vector>

#include "Icons.h"
#include "engine/draw/Picture.h"

struct Emblem {
    Icon Sign;
    uint32_t Enamel;
};
// With a rim of brass.
Picture PaintMedal(const Emblem& emblem);

struct PaintedFile {
    // Below the content folder.
    std::string Path;
    Picture Picture;
};

// Signs of the attributes and mechanics, card backs, and where the colours of a card go.
std::vector<PaintedFile> PaintEmblems();

std::string EncodeTga(const Picture& picture);
