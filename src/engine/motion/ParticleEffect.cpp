/*
 * Describes the fields of an effect for content and reads its maps over life. The first reading
 * turns a map into evenly spaced samples, so that later ones, made for each particle, need only an
 * index.
 */
#include "engine/motion/ParticleEffect.h"

#include <algorithm>
#include <iterator>

DESCRIBE(ParticleEffect) {
    PROPERTIES(Duration, Rate, Bursts, Most, Shape, Extents, Angle, Life, Speed, Size, SizeOverLife, Colour,
               ColourOverLife, Rotation, Spin, Gravity, Drag, Stretch, LiesFlat, Picture);
    FIELD_AS("additive", IsAdditive);
    PROPERTY(Order);
    FIELD_AS("inWorld", IsInWorld);
    PROPERTY(Seed);
}

static constexpr size_t Samples = 64;

template <class T>
static T Between(const std::map<float, T>& values, float time) {
    // The first entry strictly later than the time, so the division below is never by 0. With 1 at
    // 0 and 0 at 1, time 0.25 gives 0.75; outside the entries the nearest one holds.
    auto next = values.upper_bound(time);
    if (next == values.begin())
        return next->second;
    auto from = std::prev(next);
    if (next == values.end())
        return from->second;
    return Lerp(from->second, next->second, (time - from->first) / (next->first - from->first));
}

template <class T>
static const T& ReadOff(std::vector<T>& samples, const std::map<float, T>& values, const T& whenEmpty, float life) {
    if (samples.empty()) {
        for (size_t i = 0; i < Samples; i++)
            samples.push_back(values.empty() ? whenEmpty : Between(values, static_cast<float>(i) / (Samples - 1)));
    }
    // Rounds to the nearest sample: life 0.5 gives 31.5 + 0.5, so sample 32 of 0 to 63.
    return samples[static_cast<size_t>(std::clamp(life, 0.f, 1.f) * (Samples - 1) + 0.5f)];
}

float ParticleEffect::SizeAt(float life) const {
    return ReadOff(_sizes, SizeOverLife, 1.f, life);
}

const Colour& ParticleEffect::ColourAt(float life) const {
    return ReadOff(_colours, ColourOverLife, Colour::White, life);
}
