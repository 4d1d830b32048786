#pragma once

// What holds for all that is heard.
namespace Sounds {

struct Level {
    float Volume = 1;
    bool IsMuted = false;

    float Factor() const { return IsMuted ? 0 : Volume; }
};

// Of everything but music, which has its own: who wants one for both multiplies them.
Level& Master();
Level& Music();

// From the client's start to its end. Without a device everything runs silently in its real length.
bool AreReady();

}  // namespace Sounds
