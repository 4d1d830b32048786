#pragma once

#include <string>

#include "engine/draw/Picture.h"

struct PaintedFile {
    // Below the content folder.
    std::string Path;
    Picture Picture;
};

// As the path's ending says: JPEG, TGA, or else PNG.
std::string Encode(const PaintedFile& file);
