/*
 * Mixes the sounds of a film into one stereo track. MixSounds begins with silence of the film's
 * length, lets Add lay each sound over it, converted to the wanted rate and faded, and clips the
 * sum at the end.
 */
#include "FilmSheet.h"

#include <algorithm>

DESCRIBE(FilmSound) {
    FIELD_AS("clip", Clip);
    FIELD_AS("start", Start);
    FIELD_AS("from", From);
    FIELD_AS("length", Length);
    FIELD_AS("volume", Volume);
    FIELD_AS("fadeIn", FadeIn);
    FIELD_AS("fadeOut", FadeOut);
}

DESCRIBE(FilmSheet) {
    FIELD_AS("seconds", _seconds);
    FIELD_AS("sceneSeconds", _sceneSeconds);
    FIELD_AS("sounds", _sounds);
}

namespace {

std::vector<int16_t> ReadAll(const SoundFile& file) {
    // One moment more than computed, in case the product is rounded down; then cut to what was
    // read.
    std::vector<int16_t> samples(static_cast<size_t>(file.Seconds() * file.Format().Rate + 1) * file.Format().Channels);
    samples.resize(file.Open()->Read(samples));
    return samples;
}

float FadeAt(const FilmSound& sound, float time, float length) {
    const float in = sound.FadeIn > 0 ? time / sound.FadeIn : 1;
    const float out = sound.FadeOut > 0 ? (length - time) / sound.FadeOut : 1;
    return std::min({1.0f, in, out});
}

void Add(const FilmSound& sound, int rate, std::vector<float>& mix) {
    const SoundFormat format = sound.Clip->File()->Format();
    const std::vector<int16_t> samples = ReadAll(*sound.Clip->File());
    const auto channels = static_cast<size_t>(format.Channels);
    const size_t frames = samples.size() / channels;
    const float filmLength = static_cast<float>(mix.size() / 2) / static_cast<float>(rate);
    // A Length of 0 means the rest of the clip. With a clip of 10 s, From 4 and Start 16 in a film
    // of 20 s, 6 s are left of the clip but only 4 are heard, and the fade-out ends there.
    const float length =
        std::min(sound.Length > 0 ? sound.Length : sound.Clip->Length() - sound.From, filmLength - sound.Start);
    const auto start = static_cast<size_t>(sound.Start * static_cast<float>(rate));
    const size_t end = std::min(mix.size() / 2, start + static_cast<size_t>(length * static_cast<float>(rate)));
    for (size_t i = start; i < end; i++) {
        // Between two samples, as the rates may differ.
        const double time = static_cast<double>(i - start) / rate;
        const double position = (static_cast<double>(sound.From) + time) * format.Rate;
        const auto before = static_cast<size_t>(position);
        const auto part = static_cast<float>(position - static_cast<double>(before));
        const float volume = sound.Volume * FadeAt(sound, static_cast<float>(time), length) / 32768;
        for (size_t side = 0; side < 2; side++) {
            auto at = [&](size_t frame) {
                // Past its end the clip goes on from its very beginning, not from From. A clip
                // with one channel is heard on both sides.
                return static_cast<float>(samples[(frame % frames) * channels + std::min(side, channels - 1)]);
            };
            mix[2 * i + side] += volume * (at(before) * (1 - part) + at(before + 1) * part);
        }
    }
}

}  // namespace

std::vector<float> FilmSheet::MixSounds(int rate) const {
    std::vector<float> mix(2 * static_cast<size_t>(_seconds * static_cast<float>(rate)));
    for (const FilmSound& sound : _sounds)
        Add(sound, rate, mix);
    // Only after all sounds are in: 0.8 + 0.7 - 0.6 gives 0.9, while clipping on the way would
    // give 0.4.
    for (float& sample : mix)
        sample = std::clamp(sample, -1.0f, 1.0f);
    return mix;
}
