#pragma once

// What holds for all that is heard.
namespace Sounds {

// As sliders show it, from 0 to 1.
struct Level {
    float Volume = 1;
    bool IsMuted = false;
};

// Of everything but music, which has its own: who wants one for both multiplies them.
Level& Master();
Level& Music();

// What the levels make of a sound. Half of the way is the usual loudness, and half of that sounds half as loud. What
// lies above is a little more, because most of the room is used by then.
float MasterGain();
float MusicGain();

// From the client's start to its end. Without a device everything runs silently in its real length.
bool AreReady();

}  // namespace Sounds
