#pragma once

#include "engine/draw/Sprite.h"

// A picture that holds several moments of one thing, in columns and rows from the upper left.
class SpriteSheet : public Sprite {
    DESCRIBED(SpriteSheet, Sprite)

public:
    using Sprite::Sprite;

    int Columns = 1;
    int Rows = 1;
};
