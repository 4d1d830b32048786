#pragma once

#include <string>
#include <vector>

#include "Recording.h"

// One part of a sound, as its line in sounds.txt says it: "0.08 bell 880 1.2 0.4".
struct SoundPart {
    double Start = 0;
    // A thing that is struck, or one of "air", "voice" and "string".
    std::string Kind;
    // In Hz, from its start to its end.
    double From = 0;
    double To = 0;
    // Until it has almost gone.
    double Seconds = 0;
    double Loudness = 1;
    // How long it takes to come.
    double Swell = 0;
    // -1 = left, 1 = right.
    double Pan = 0;
    // Of a voice, from 0 to 1: a purr or a growl.
    double Rough = 0;
    // Heard so often within `Over` seconds, each time a little differently: crackling, rain, applause.
    double Times = 1;
    double Over = 0;
};

struct SoundRecipe {
    // Below `content/sounds/`.
    std::string Path;
    std::vector<SoundPart> Parts;
    double Peak = -6;
    double Room = 0.1;
    // Of a sound that plays on and on; 0 = it ends.
    double LoopSeconds = 0;
};

// Throws std::runtime_error with the line that it does not understand.
std::vector<SoundRecipe> ReadRecipes(const std::string& path);
Recording MakeSound(const SoundRecipe& recipe);
