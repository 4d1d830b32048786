#pragma once

#include <cstdint>

// How far the sun's light reaches: the depth of all that casts shadows, seen from the sun.
class ShadowMap {
public:
    static constexpr int TextureUnit = 15;

    // Once a frame, before the cameras. Nothing has shadows when the quality level has none or no light is on.
    static void Draw();
    static bool IsOn();
    // Changes with whatever casts shadows. A processor draws them anew only then.
    static uint64_t Number();
    static void Bind(int matrixLocation);
    static void Close();
};
