#pragma once

#include <cstdint>
#include <string>

// The bytes of a WAV file with one channel and a plain tone.
std::string ToneFile(double seconds, int pitch = 440, int rate = 8000);
