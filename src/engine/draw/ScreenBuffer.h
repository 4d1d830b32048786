#pragma once

#include <vector>

#include "base/FunctionRef.h"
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
    // A buffer for what lies at the bottom of the screen and seldom changes. False when it is new and empty.
    static bool BindGround();
    // Copies the ground over the screen's picture, with its depth.
    static void CopyGround(const std::vector<ScreenArea>& areas);
    // A clear buffer for what lies above all that moves. False when it is new.
    static bool BindTop();
    static void LayTopOver(const std::vector<ScreenArea>& areas);
    // Calls `draw` for one area after another, and cuts off what it draws beyond that.
    static void DrawWithin(const std::vector<ScreenArea>& areas, FunctionRef<void(const ScreenArea&)> draw);
    // Brings these parts of the picture into the window, unless it was made there.
    static void Finish(const std::vector<ScreenArea>& areas);
    // What was finished but not yet shown.
    static Picture Read();
    static void Close();
};
