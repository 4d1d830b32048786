#pragma once

#include "engine/draw/Picture.h"

// Where the screen's picture is made: in the window itself, or in memory where edges must be smoothed first.
class ScreenBuffer {
public:
    static void Bind(int width, int height, int samplesAPixel);
    // Brings the picture into the window, unless it was made there.
    static void Finish();
    // What was finished but not yet shown.
    static Picture Read();
    static void Close();
};
