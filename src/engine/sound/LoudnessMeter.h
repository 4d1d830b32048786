#pragma once

#include <array>
#include <cstddef>
#include <vector>

// Measures sound as the ear weighs it, after EBU R 128.
class LoudnessMeter {
public:
    static constexpr int Rate = 44100;
    static constexpr double BlockSeconds = 0.1;
    static constexpr double Silence = -70;

    void Add(float left, float right);

    // The power of each block, which may be added up and compared.
    const std::vector<double>& Blocks() const { return _blocks; }
    // In LUFS.
    static double ToLoudness(double power);
    // Of some of the blocks; quiet stretches don't count.
    double Loudness(size_t first = 0, size_t count = static_cast<size_t>(-1)) const;
    // In decibels, also between two samples.
    double TruePeak() const;

private:
    struct Filter {
        double B0, B1, B2, A1, A2;
        double X1 = 0, X2 = 0, Y1 = 0, Y2 = 0;

        double Next(double x);
    };
    struct Channel {
        Channel();

        // What a head does to sound, and then the ear's dullness for bass.
        Filter Head, Bass;
        std::array<float, 12> Last{};
    };

    void Weigh(Channel& channel, float sample);

    std::array<Channel, 2> _channels;
    std::vector<double> _blocks;
    double _power = 0;
    int _samples = 0;
    double _peak = 0;
};
