/*
 * Builds a WAV file byte by byte, and finds a blow in a recording from the power of its hundredths
 * of a second.
 */
#include "tests/support/engine/TestSound.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

std::string ToneFile(double seconds, int pitch, int rate) {
    std::string file;
    // Lowest byte first, as WAV wants it: 8000 in four bytes is 40 1F 00 00.
    auto add = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; i++)
            file += static_cast<char>(value >> (8 * i));
    };
    auto frames = static_cast<uint32_t>(std::lround(seconds * rate)), bytesASecond = static_cast<uint32_t>(2 * rate);
    file += "RIFF";
    // The size of all that follows this field: 8000 frames make 16036.
    add(36 + 2 * frames, 4);
    file += "WAVEfmt ";
    add(16, 4);
    add(1, 2);  // samples as they are
    add(1, 2);  // one channel
    add(static_cast<uint32_t>(rate), 4);
    add(bytesASecond, 4);
    add(2, 2);   // bytes of a sample
    add(16, 2);  // and its bits
    file += "data";
    add(2 * frames, 4);
    for (uint32_t i = 0; i < frames; i++)
        add(static_cast<uint32_t>(std::lround(16384 * std::sin(2 * std::numbers::pi * pitch * i / rate))), 2);
    return file;
}

std::optional<double> BlowIn(const SoundSupply& sound) {
    constexpr int PiecesASecond = 100;
    const SoundFormat format = sound.Format();
    const auto reader = sound.Open();
    std::vector<int16_t> piece(static_cast<size_t>(format.Rate / PiecesASecond * format.Channels));
    // As if two silent pieces came first.
    std::vector<double> powers(2, 1);
    // An incomplete piece at the end is left out.
    while (reader->Read(piece) == piece.size()) {
        powers.push_back(1);
        for (double sample : piece)
            powers.back() += sample * sample;
    }
    // A quarter of the greatest power is half the amplitude.
    const double loud = std::ranges::max(powers) / 4;
    for (size_t i = 2; i < powers.size(); i++) {
        // A blow also has over four times the power of two pieces before. The 1 in each power
        // keeps pure silence from passing. Index 7 means 0.05 seconds.
        if (powers[i] > loud && powers[i] > 4 * powers[i - 2])
            return static_cast<double>(i - 2) / PiecesASecond;
    }
    return std::nullopt;
}
