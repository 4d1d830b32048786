#include "engine/sound/LoudnessMeter.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

// Between the power that is heard and LUFS, after ITU-R BS.1770.
static constexpr double Offset = -0.691;

// What lies between the middle two of the last samples, at one, two and three quarters of the way.
static constexpr size_t SamplesAround = 12;
using Weights = std::array<double, SamplesAround>;
static const std::array<Weights, 3> weightsBetween = [] {
    std::array<Weights, 3> all{};
    for (size_t quarter = 1; quarter <= all.size(); quarter++) {
        for (size_t i = 0; i < SamplesAround; i++) {
            double place = SamplesAround / 2 - 1 + static_cast<double>(quarter) / 4;
            double distance = std::numbers::pi * (static_cast<double>(i) - place);
            // Farther ones count less, down to nothing just behind the last.
            all[quarter - 1][i] = std::sin(distance) / distance * std::pow(std::cos(distance / (SamplesAround + 1)), 2);
        }
    }
    return all;
}();

// The filters of the same standard, for this rate.
LoudnessMeter::Channel::Channel()
    : Head{1.5308412300498355, -2.6509799951536985, 1.1690790799210682, -1.6636551132560204, 0.7125954280732254},
      Bass{1, -2, 1, -1.9891696736297957, 0.9891990357870394} {}

double LoudnessMeter::Filter::Next(double x) {
    double y = B0 * x + B1 * X1 + B2 * X2 - A1 * Y1 - A2 * Y2;
    X2 = X1, X1 = x;
    Y2 = Y1, Y1 = y;
    return y;
}

void LoudnessMeter::Add(float left, float right) {
    Weigh(_channels[0], left);
    Weigh(_channels[1], right);
    constexpr int SamplesABlock = static_cast<int>(Rate * BlockSeconds);
    if (++_samples < SamplesABlock)
        return;
    _blocks.push_back(_power / SamplesABlock);
    _power = 0;
    _samples = 0;
}

void LoudnessMeter::Weigh(Channel& channel, float sample) {
    double heard = channel.Bass.Next(channel.Head.Next(sample));
    _power += heard * heard;

    auto& last = channel.Last;
    static_assert(std::tuple_size_v<decltype(channel.Last)> == SamplesAround);
    std::shift_left(last.begin(), last.end(), 1);
    last.back() = sample;
    _peak = std::max(_peak, static_cast<double>(std::abs(sample)));
    for (const Weights& weights : weightsBetween) {
        double between = 0;
        for (size_t i = 0; i < last.size(); i++)
            between += weights[i] * static_cast<double>(last[i]);
        _peak = std::max(_peak, std::abs(between));
    }
}

double LoudnessMeter::ToLoudness(double power) {
    return power > 0 ? std::max(Silence, Offset + 10 * std::log10(power)) : Silence;
}

// The mean of the powers above `floor`.
static double MeanOf(const std::vector<double>& powers, double floor) {
    double sum = 0;
    int louder = 0;
    for (double power : powers) {
        if (power > floor) {
            sum += power;
            louder++;
        }
    }
    return louder > 0 ? sum / louder : 0;
}

double LoudnessMeter::Loudness(size_t first, size_t count) const {
    constexpr size_t BlocksTogether = 4;
    first = std::min(first, _blocks.size());
    const size_t end = first + std::min(count, _blocks.size() - first), length = std::min(BlocksTogether, end - first);
    std::vector<double> pieces;
    for (size_t i = first; length > 0 && i + length <= end; i++) {
        double sum = std::accumulate(_blocks.begin() + i, _blocks.begin() + i + length, 0.0);
        pieces.push_back(sum / static_cast<double>(length));
    }
    double silence = std::pow(10, (Silence - Offset) / 10);
    // What is ten decibels softer than the rest is a pause in it.
    return ToLoudness(MeanOf(pieces, MeanOf(pieces, silence) / 10));
}

double LoudnessMeter::TruePeak() const {
    return _peak > 0 ? 20 * std::log10(_peak) : -100;
}
