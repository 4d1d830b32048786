#pragma once

#include <vector>

#include "engine/draw/Picture.h"
#include "engine/draw/ScreenTiles.h"

// Where the screen's picture is made: in the window itself, or in memory where edges must be smoothed first, or where
// the next frame goes on with it.
class ScreenBuffer {
public:
    // False when it is another one than before, and empty.
    static bool Bind(int width, int height, int samplesAPixel);
    // For a picture with which no other frame goes on.
    static void BindWindow();
    // Another one of that size, for what lies at the bottom and seldom changes. False when it is new and empty.
    static bool BindGround();
    // Over what the screen's picture has there, with its depth.
    static void CopyGround(const std::vector<ScreenArea>& areas);
    // A clear one, for what lies above all that moves.
    static bool BindTop();
    static void LayTopOver(const std::vector<ScreenArea>& areas);
    // Brings these parts of the picture into the window, unless it was made there.
    static void Finish(const std::vector<ScreenArea>& areas);
    // What was finished but not yet shown.
    static Picture Read();
    static void Close();
};
