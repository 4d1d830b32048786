#pragma once

#include <string>

#include "engine/draw/Picture.h"
#include "tests/support/engine/TestClient.h"

// A client that draws, in memory and without a display.
class TestScreen : public TestClient {
public:
    TestScreen(int width, int height);
    ~TestScreen();

    // What the player would see now.
    static Picture TakePicture();
    // Compares with tests/pictures/NAME.png, with room for the differences between graphics drivers. The picture seen
    // lies in build/pictures/; with NEW_PICTURES=1 it becomes the one to compare with: look at it first.
    static void ExpectLooksLike(const std::string& name);
};
