/*
 * Reads, shapes and writes sound as two equally long lists of samples, Left and Right, at the rate
 * Recording::Rate. Read converts a file to that form, the editing methods change it in place, and
 * Write encodes it as Ogg Vorbis. Levels are measured afresh from the current samples, so the
 * order of calls matters. The editing steps do not clip, so Limit belongs after those that raise
 * the level.
 */
#include "Recording.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>

#include <sndfile.h>

namespace {

size_t Samples(double seconds) {
    return static_cast<size_t>(std::lround(std::max(0., seconds) * Recording::Rate));
}

double ToDecibels(double factor) {
    return factor > 0 ? 20 * std::log10(factor) : -100;
}
double ToFactor(double decibels) {
    return std::pow(10, decibels / 20);
}

// A filter of second order.
struct Filter {
    double B0, B1, B2, A1, A2;
    double X1 = 0, X2 = 0, Y1 = 0, Y2 = 0;

    // The output is computed from the two inputs and outputs before it, and only then do these
    // move on by one. As they carry over, each channel needs a filter of its own.
    double Next(double x) {
        double y = B0 * x + B1 * X1 + B2 * X2 - A1 * Y1 - A2 * Y2;
        X2 = std::exchange(X1, x);
        Y2 = std::exchange(Y1, y);
        return y;
    }
    void Run(std::vector<float>& samples) {
        for (float& sample : samples)
            sample = static_cast<float>(Next(sample));
    }
};

enum class Passes { Low, High };

// A Butterworth filter: about 3 dB down at `hertz`, then falling by about 12 dB an octave. Low
// lets a constant input through unchanged, High brings it to 0.
Filter PassFilter(double hertz, Passes passes) {
    double w = 2 * std::numbers::pi * hertz / Recording::Rate, alpha = std::sin(w) / std::numbers::sqrt2;
    double a0 = 1 + alpha, c = std::cos(w), sign = passes == Passes::High ? 1 : -1, edge = (1 + sign * c) / 2;
    return {edge / a0, -2 * sign * edge / a0, edge / a0, -2 * c / a0, (1 - alpha) / a0};
}

class Echo {
public:
    Echo(size_t length, double feedback) : _line(length), _feedback(feedback) {}

    // An echo that gets darker with every round.
    double Comb(double input) {
        double output = _line[_next];
        _dark = output * 0.7 + _dark * 0.3;
        Store(input + _dark * _feedback);
        return output;
    }
    // Blurs echoes into a room, without a colour of its own.
    double Spread(double input) {
        double delayed = _line[_next];
        Store(input + delayed * 0.5);
        return delayed - input;
    }

private:
    void Store(double value) {
        _line[_next] = value;
        _next = (_next + 1) % _line.size();
    }

    std::vector<double> _line;
    size_t _next = 0;
    double _feedback;
    double _dark = 0;
};

// One side of a room.
std::vector<float> Reverberate(const std::vector<float>& dry, double seconds, size_t offset) {
    // Eight echoes side by side, of different lengths so that they seldom coincide, then four in a
    // row to blur them. The result is as long as the input, so the caller has to append silence
    // for the tail first.
    std::vector<Echo> combs, spreads;
    for (size_t length : {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617}) {
        length += offset;
        // Feedback that brings an echo down by 60 dB after `seconds`. If one round takes a tenth
        // of that, each keeps 0.001^0.1, about 0.5, and ten make 0.001.
        combs.emplace_back(length, std::pow(0.001, static_cast<double>(length) / Recording::Rate / seconds));
    }
    for (size_t length : {556, 441, 341, 225})
        spreads.emplace_back(length + offset, 0);
    std::vector<float> wet(dry.size());
    for (size_t i = 0; i < dry.size(); i++) {
        double sum = 0;
        for (Echo& comb : combs)
            sum += comb.Comb(dry[i]);
        for (Echo& spread : spreads)
            sum = spread.Spread(sum);
        wet[i] = static_cast<float>(sum / 8);
    }
    PassFilter(180, Passes::High).Run(wet);
    return wet;
}

}  // namespace

Recording::Recording(double seconds) {
    SetSeconds(seconds);
}

void Recording::SetSeconds(double seconds) {
    Left.resize(Samples(seconds));
    Right.resize(Left.size());
}

Recording Recording::Read(const std::string& path) {
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    if (!file)
        throw std::runtime_error(path + ": " + sf_strerror(nullptr));
    std::vector<float> all(static_cast<size_t>(info.frames * info.channels));
    auto frames = static_cast<size_t>(std::max<sf_count_t>(0, sf_readf_float(file, all.data(), info.frames)));
    sf_close(file);

    // In between, the nearest two are mixed; sources have at least half of our rate.
    Recording recording(static_cast<double>(frames) / info.samplerate);
    auto channels = static_cast<size_t>(info.channels);
    for (size_t i = 0; i < recording.Left.size(); i++) {
        double position = static_cast<double>(i) * info.samplerate / Rate;
        // With a source at half our rate, i = 3 lies at 1.5, halfway between samples 1 and 2.
        // After the last sample there is none to mix with, so it is held.
        size_t before = std::min(static_cast<size_t>(position), frames - 1), after = std::min(before + 1, frames - 1);
        auto share = static_cast<float>(position - std::floor(position));
        auto at = [&](size_t channel) {
            return std::lerp(all[before * channels + channel], all[after * channels + channel], share);
        };
        recording.Left[i] = at(0);
        // The last channel: the same one again for mono, the second for stereo.
        recording.Right[i] = at(channels - 1);
    }
    return recording;
}

void Recording::Write(const std::string& path, bool isStereo, double quality) const {
    SF_INFO info{};
    info.samplerate = Rate;
    info.channels = isStereo ? 2 : 1;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file)
        throw std::runtime_error(path + ": " + sf_strerror(nullptr));
    // Has to be set before the first samples are written.
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    std::vector<float> all;
    for (size_t i = 0; i < Left.size(); i++) {
        if (isStereo)
            all.insert(all.end(), {Left[i], Right[i]});
        else
            all.push_back((Left[i] + Right[i]) / 2);
    }
    // The library wants long sounds in pieces.
    constexpr size_t Piece = 4096;
    auto channels = static_cast<size_t>(info.channels);
    // `i` counts floats, but the library is told frames: 10,000 stereo frames go out as 4096, 4096
    // and 1808.
    for (size_t i = 0; i < all.size(); i += Piece * channels)
        sf_writef_float(file, &all[i], static_cast<sf_count_t>(std::min(Piece, (all.size() - i) / channels)));
    sf_close(file);
}

// --- Levels ---

LoudnessMeter Recording::Measure() const {
    LoudnessMeter meter;
    for (size_t i = 0; i < Left.size(); i++)
        meter.Add(Left[i], Right[i]);
    return meter;
}

double Recording::Loudness() const {
    return Measure().Loudness();
}

double Recording::Peak() const {
    float peak = 0;
    for (const std::vector<float>* side : {&Left, &Right}) {
        for (float sample : *side)
            peak = std::max(peak, std::abs(sample));
    }
    return ToDecibels(peak);
}

void Recording::Amplify(double decibels) {
    auto factor = static_cast<float>(ToFactor(decibels));
    for (std::vector<float>* side : {&Left, &Right}) {
        for (float& sample : *side)
            sample *= factor;
    }
}

// Moves each block towards the loudness of the whole by `share` of the difference, judged by the
// blocks around it. With a share of 0.5, a passage 6 dB too quiet gains 3 dB; one 20 dB too quiet
// would gain 10 and gets 8. All is measured before any sample changes.
void Recording::Even(double share) {
    constexpr size_t SecondsAround = 3, BlocksAround = SecondsAround * 10;
    constexpr double Most = 8;
    const LoudnessMeter meter = Measure();
    const double whole = meter.Loudness();
    std::vector<double> gains;
    for (size_t i = 0; i < meter.Blocks().size(); i++) {
        size_t first = i - std::min(i, BlocksAround);
        double difference = whole - meter.Loudness(first, i + BlocksAround - first);
        gains.push_back(std::clamp(share * difference, -Most, Most));
    }
    // Gains slide from one block to the next, so there is no sudden step. A recording without
    // blocks stays as it is.
    for (size_t i = 0; i < Left.size() && !gains.empty(); i++) {
        double block = static_cast<double>(i) / (Rate * LoudnessMeter::BlockSeconds);
        size_t before = std::min(static_cast<size_t>(block), gains.size() - 1);
        double gain =
            std::lerp(gains[before], gains[std::min(before + 1, gains.size() - 1)], block - std::floor(block));
        Left[i] *= static_cast<float>(ToFactor(gain));
        Right[i] *= static_cast<float>(ToFactor(gain));
    }
}

// Works in three passes: what each sample allows, the lowest of that in the next 4 ms with a slow
// recovery, and the mean over the last 4 ms. Each value in the mean has already looked ahead to
// the current sample, so none is above what that allows and the peak holds.
void Recording::Limit(double peak) {
    const double most = ToFactor(peak);
    const size_t ahead = Samples(0.004);
    const double recovery = std::exp(-1. / (0.12 * Rate));
    // The gain that each moment allows, looked at a little ahead so that it never jumps.
    std::vector<double> gains(Left.size());
    // With a limit of 0.5, a sample of 2 allows a gain of 0.25, and one of 0.3 keeps 1. The tiny
    // third value avoids a division by 0.
    for (size_t i = 0; i < gains.size(); i++)
        gains[i] = std::min(1., most / std::max({std::abs(Left[i]), std::abs(Right[i]), 1e-9f}));
    double released = 1;
    std::vector<double> smooth(gains.size());
    for (size_t i = 0; i < gains.size(); i++) {
        double lowest = *std::min_element(gains.begin() + static_cast<ptrdiff_t>(i),
                                          gains.begin() + static_cast<ptrdiff_t>(std::min(i + ahead, gains.size())));
        // Drops at once but recovers slowly: after 0.12 s, about 37% of the reduction is left.
        released = std::min(lowest, 1 - (1 - released) * recovery);
        smooth[i] = released;
    }
    double sum = 0;
    for (size_t i = 0; i < smooth.size(); i++) {
        sum += smooth[i] - (i >= ahead ? smooth[i - ahead] : 0);
        auto gain = static_cast<float>(sum / static_cast<double>(std::min(i + 1, ahead)));
        Left[i] *= gain;
        Right[i] *= gain;
    }
}

// --- Colour, room and length ---

void Recording::CutBelow(double hertz) {
    PassFilter(hertz, Passes::High).Run(Left);
    PassFilter(hertz, Passes::High).Run(Right);
}

void Recording::CutAbove(double hertz) {
    PassFilter(hertz, Passes::Low).Run(Left);
    PassFilter(hertz, Passes::Low).Run(Right);
}

void Recording::AddRoom(double share, double seconds) {
    if (share <= 0)
        return;
    SetSeconds(Seconds() + seconds);
    // Echoes 23 samples longer on the right make the two sides differ, which widens the room.
    std::vector<float> left = Reverberate(Left, seconds, 0), right = Reverberate(Right, seconds, 23);
    for (size_t i = 0; i < Left.size(); i++) {
        Left[i] += static_cast<float>(share) * left[i];
        Right[i] += static_cast<float>(share) * right[i];
    }
}

void Recording::TrimSilence(double depth) {
    // Relative to the loudest sample: a peak of -6 dB and a depth of 50 put the border at -56 dB.
    // If all samples are 0, nothing is left.
    const double silence = ToFactor(Peak() - depth);
    auto isHeard = [&](size_t i) { return std::max(std::abs(Left[i]), std::abs(Right[i])) > silence; };
    size_t begin = 0, end = Left.size();
    while (begin < end && !isHeard(begin))
        begin++;
    while (end > begin && !isHeard(end - 1))
        end--;
    for (std::vector<float>* side : {&Left, &Right}) {
        side->resize(end);
        side->erase(side->begin(), side->begin() + static_cast<ptrdiff_t>(begin));
    }
}

void Recording::Wrap(double seconds) {
    size_t length = Samples(seconds);
    for (std::vector<float>* side : {&Left, &Right}) {
        side->resize(std::max(side->size(), length));
        // Folds what sticks out back onto the beginning, so that a loop keeps its tail: with a
        // length of 100, sample 130 is added to sample 30.
        for (size_t i = length; i < side->size(); i++)
            (*side)[i % length] += (*side)[i];
        side->resize(length);
    }
}

void Recording::FadeOut(double seconds) {
    size_t length = std::min(Samples(seconds), Left.size());
    for (size_t i = 0; i < length; i++) {
        // Counts from the end: with a length of 4, the last samples are multiplied by 0.75, 0.5,
        // 0.25 and 0.
        float share = static_cast<float>(i) / static_cast<float>(length);
        Left[Left.size() - 1 - i] *= share;
        Right[Right.size() - 1 - i] *= share;
    }
}
