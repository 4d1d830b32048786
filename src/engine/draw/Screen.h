#pragma once

#include <vector>

#include "base/Math.h"

// The picture that the player sees. Sizes are in pixels; who must know of a change compares them each frame.
namespace Screen {

struct Resolution {
    int Width = 0;
    int Height = 0;
    int Rate = 0;

    friend bool operator==(const Resolution&, const Resolution&) = default;
};

int Width();
int Height();
float DotsPerInch();
// The part that no notch or rounded corner covers.
Rect SafeArea();

bool IsFullScreen();
// The desktop's resolution, which the screen shows best. Some screens also take larger ones.
Resolution Own();
// From the smallest to the largest.
std::vector<Resolution> Resolutions();
void SetResolution(int width, int height, bool fullScreen = false);
// The wanted size, or the largest that there is room for: a window keeps its shape.
Resolution Fit(const Resolution& wanted, bool fullScreen);

// For tests: no safe area = the whole screen.
void SetSize(int width, int height);
void SetSafeArea(const Rect& area);

}  // namespace Screen
