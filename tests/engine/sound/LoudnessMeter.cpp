/*
 * Feeds computed sine tones to the meter and compares its loudness and true peak with known
 * values.
 */
#include "engine/sound/LoudnessMeter.h"

#include <cmath>
#include <numbers>

#include <gtest/gtest.h>

// Decibels are relative to full scale: -20 gives an amplitude of 0.1. Both channels get the same
// sample.
static void Play(LoudnessMeter& meter, double decibels, double pitch, double seconds, double phase = 0) {
    for (int i = 0; i < seconds * LoudnessMeter::Rate; i++) {
        double angle = 2 * std::numbers::pi * pitch * i / LoudnessMeter::Rate + phase;
        auto sample = static_cast<float>(std::pow(10, decibels / 20) * std::sin(angle));
        meter.Add(sample, sample);
    }
}

// The first cases of EBU Tech 3341.
TEST(LoudnessMeter, HearsAsTheStandardWants) {
    LoudnessMeter steady, changing;
    Play(steady, -23, 1000, 20);
    EXPECT_NEAR(steady.Loudness(), -23, 0.1);
    for (auto [decibels, seconds] : {std::pair(-36, 10), {-23, 60}, {-36, 10}})
        Play(changing, decibels, 1000, seconds);
    // Counted in, the 20 quiet seconds would pull the result down to about -24.2.
    EXPECT_NEAR(changing.Loudness(), -23, 0.1) << "quiet stretches don't count";
}

TEST(LoudnessMeter, FindsThePeakBetweenTwoSamples) {
    LoudnessMeter meter;
    // At a quarter of the rate and shifted by 45 degrees, the samples only reach 0.707, or -3
    // decibels, while the wave between them reaches 0.
    Play(meter, 0, LoudnessMeter::Rate / 4.0, 1, std::numbers::pi / 4);
    EXPECT_NEAR(meter.TruePeak(), 0, 0.3);
}
