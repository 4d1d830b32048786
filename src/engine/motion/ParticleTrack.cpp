/*
 * Turns the weights of a track's clips into starts and stops of particle systems. Each frame the
 * mixer reduces the weights to one index, that of the first clip above 0 or else -1, and acts only
 * when it has changed. A stop lets living particles run out, while the start of the graph also
 * clears them.
 */
#include "engine/motion/ParticleTrack.h"

#include <algorithm>
#include <optional>

#include "engine/SceneObject.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"

DESCRIBE(ParticleTrack) {
    PROPERTY(_clips);
}

namespace {

class ParticleMixer final : public TrackMixer {
public:
    explicit ParticleMixer(Ref<SceneObject> object) : _object(object) {}

    void GraphStart() override {
        ForSystems([](ParticleSystem& system) {
            system.StopEmitting(ParticleSystem::Alone);
            system.Clear(ParticleSystem::Alone);
        });
    }
    void GraphStop() override {
        ForSystems([](ParticleSystem& system) { system.StopEmitting(ParticleSystem::Alone); });
    }
    void ProcessFrame(const std::vector<float>& weights) override {
        auto inside = std::ranges::find_if(weights, [](float weight) { return weight > 0; });
        int clip = inside == weights.end() ? -1 : static_cast<int>(inside - weights.begin());
        // Weights {0, 1} give clip 1 and start the systems; {0, 0} then gives -1 and stops them.
        // The unset first value equals no index, so the first frame acts in either case.
        if (std::exchange(_clip, clip) == clip)
            return;
        ForSystems([&](ParticleSystem& system) {
            // Alone, because ForSystems visits the nested systems itself; they would otherwise be
            // started again through those above them.
            clip < 0 ? system.StopEmitting(ParticleSystem::Alone) : system.Play(ParticleSystem::Alone);
        });
    }

private:
    template <class Act>
    void ForSystems(Act act) {
        if (!_object)
            return;
        for (const auto& system : _object->GetComponentsInChildren<ParticleSystem>()) {
            if (system)
                act(*system);
        }
    }

    Ref<SceneObject> _object;
    // The one that plays; -1 = none. Unknown at first: systems that are activated together with the director have
    // started by themselves since the graph did.
    std::optional<int> _clip;
};

}  // namespace

std::unique_ptr<TrackMixer> ParticleTrack::CreateTrackMixer(Director& director) const {
    return std::make_unique<ParticleMixer>(director.BindingOf(*this));
}
