#pragma once

#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/motion/ParticleEffect.h"

// Many small pictures that come, move and go: sparks, smoke, glitter. Most calls also go to the systems below its
// object, so that one effect may consist of several. Starts when its object is activated, unless content says
// otherwise.
class ParticleSystem : public Renderer {
    DESCRIBED(ParticleSystem, Renderer)

public:
    // From the beginning; what is still there stays.
    void Play(bool withChildren = true);
    // Those that are there live on to their end.
    void StopEmitting(bool withChildren = true);
    // Takes them away at once.
    void Clear(bool withChildren = true);
    // Some are there, or more will come.
    bool IsAlive(bool withChildren = true) const;
    bool IsEmitting() const;
    int ParticleCount() const;

    // Since it began; stays at the duration when it does not loop.
    float Time() const;
    float Duration() const;
    bool Loops() const { return _loops; }
    void SetLoops(bool loops) { _loops = loops; }
    float SimulationSpeed() const { return _simulationSpeed; }
    void SetSimulationSpeed(float speed) { _simulationSpeed = speed; }

    const Ptr<ParticleEffect>& Effect() const { return _effect; }
    void SetEffect(Ptr<ParticleEffect> effect);

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

protected:
    void Enabled() override;
    void Disabled() override;

private:
    Ptr<ParticleEffect> _effect;
    bool _playsWhenActivated = true;
    bool _loops = false;
    float _simulationSpeed = 1;
};
