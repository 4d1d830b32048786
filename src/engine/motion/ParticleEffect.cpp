#include "engine/motion/ParticleEffect.h"

#include <algorithm>
#include <iterator>

DESCRIBE(ParticleEffect) {
    FIELD_AS("duration", Duration);
    FIELD_AS("rate", Rate);
    FIELD_AS("bursts", Bursts);
    FIELD_AS("most", Most);
    FIELD_AS("shape", Shape);
    FIELD_AS("extents", Extents);
    FIELD_AS("angle", Angle);
    FIELD_AS("life", Life);
    FIELD_AS("speed", Speed);
    FIELD_AS("size", Size);
    FIELD_AS("sizeOverLife", SizeOverLife);
    FIELD_AS("colour", Colour);
    FIELD_AS("colourOverLife", ColourOverLife);
    FIELD_AS("rotation", Rotation);
    FIELD_AS("spin", Spin);
    FIELD_AS("gravity", Gravity);
    FIELD_AS("drag", Drag);
    FIELD_AS("stretch", Stretch);
    FIELD_AS("liesFlat", LiesFlat);
    FIELD_AS("picture", Picture);
    FIELD_AS("sheet", Sheet);
    FIELD_AS("additive", IsAdditive);
    FIELD_AS("order", Order);
    FIELD_AS("inWorld", IsInWorld);
    FIELD_AS("seed", Seed);
}

namespace {

constexpr size_t Samples = 64;

template <class T>
T Between(const std::map<float, T>& values, float time) {
    auto next = values.upper_bound(time);
    if (next == values.begin())
        return next->second;
    auto from = std::prev(next);
    if (next == values.end())
        return from->second;
    return Lerp(from->second, next->second, (time - from->first) / (next->first - from->first));
}

template <class T>
const T& ReadOff(std::vector<T>& samples, const std::map<float, T>& values, const T& unless, float life) {
    if (samples.empty()) {
        for (size_t i = 0; i < Samples; i++)
            samples.push_back(values.empty() ? unless : Between(values, static_cast<float>(i) / (Samples - 1)));
    }
    return samples[static_cast<size_t>(std::clamp(life, 0.f, 1.f) * (Samples - 1) + 0.5f)];
}

}  // namespace

float ParticleEffect::SizeAt(float life) const {
    return ReadOff(_sizes, SizeOverLife, 1.f, life);
}

const Colour& ParticleEffect::ColourAt(float life) const {
    return ReadOff(_colours, ColourOverLife, Colour::White, life);
}
