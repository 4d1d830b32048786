#include "engine/sound/LoudnessMeter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Those of ITU-R BS.1770, for this rate.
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
    std::shift_left(last.begin(), last.end(), 1);
    last.back() = sample;
    // Three places between the middle two samples.
    static const auto weights = [] {
        std::array<std::array<double, std::tuple_size_v<decltype(channel.Last)>>, 3> weights;
        for (size_t place = 0; place < weights.size(); place++) {
            for (size_t i = 0; i < weights[place].size(); i++) {
                double distance = std::numbers::pi * (static_cast<double>(i) - 5 - static_cast<double>(place + 1) / 4);
                weights[place][i] = std::sin(distance) / distance * std::pow(std::cos(distance / 13), 2);
            }
        }
        return weights;
    }();
    _peak = std::max(_peak, static_cast<double>(std::abs(sample)));
    for (const auto& place : weights) {
        double between = 0;
        for (size_t i = 0; i < place.size(); i++)
            between += place[i] * static_cast<double>(last[i]);
        _peak = std::max(_peak, std::abs(between));
    }
}

double LoudnessMeter::ToLoudness(double power) {
    return power > 0 ? std::max(Silence, -0.691 + 10 * std::log10(power)) : Silence;
}

double LoudnessMeter::Loudness(size_t first, size_t count) const {
    constexpr size_t BlocksTogether = 4;
    first = std::min(first, _blocks.size());
    const size_t end = first + std::min(count, _blocks.size() - first), length = std::min(BlocksTogether, end - first);
    std::vector<double> pieces;
    for (size_t i = first; length > 0 && i + length <= end; i++) {
        double sum = 0;
        for (size_t j = 0; j < length; j++)
            sum += _blocks[i + j];
        pieces.push_back(sum / static_cast<double>(length));
    }
    auto mean = [&](double floor) {
        double sum = 0;
        int louder = 0;
        for (double piece : pieces) {
            if (piece > floor) {
                sum += piece;
                louder++;
            }
        }
        return louder > 0 ? sum / louder : 0;
    };
    double heard = mean(std::pow(10, (Silence + 0.691) / 10));
    return ToLoudness(mean(heard / 10));
}

double LoudnessMeter::TruePeak() const {
    return _peak > 0 ? 20 * std::log10(_peak) : -100;
}
