#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/sound/SoundSupply.h"

// The bytes of a WAV file with one channel and a plain tone.
std::string ToneFile(double seconds, int pitch = 440, int rate = 8000);

// After how many seconds a recording suddenly gets loud. None for one that only swells, as wind does.
std::optional<double> BlowIn(const SoundSupply& sound);
