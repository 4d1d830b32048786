#pragma once

#include <string>
#include <vector>

#include "engine/draw/Picture.h"

struct PaintedFile {
    // Below the content folder.
    std::string Path;
    Picture Picture;
};

// Signs of the attributes and mechanics, card backs, and where the colours of a card go.
std::vector<PaintedFile> PaintEmblems();

std::string EncodeTga(const Picture& picture);
