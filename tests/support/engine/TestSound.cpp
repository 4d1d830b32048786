#include "tests/support/engine/TestSound.h"

#include <cmath>
#include <numbers>

std::string ToneFile(double seconds, int pitch, int rate) {
    std::string file;
    auto add = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; i++)
            file += static_cast<char>(value >> (8 * i));
    };
    auto frames = static_cast<uint32_t>(std::lround(seconds * rate)), bytesASecond = static_cast<uint32_t>(2 * rate);
    file += "RIFF";
    add(36 + 2 * frames, 4);
    file += "WAVEfmt ";
    add(16, 4);
    add(1, 2);
    add(1, 2);
    add(static_cast<uint32_t>(rate), 4);
    add(bytesASecond, 4);
    add(2, 2);
    add(16, 2);
    file += "data";
    add(2 * frames, 4);
    for (uint32_t i = 0; i < frames; i++)
        add(static_cast<uint32_t>(std::lround(16384 * std::sin(2 * std::numbers::pi * pitch * i / rate))), 2);
    return file;
}
