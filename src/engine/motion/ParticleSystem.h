#pragma once

#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/motion/ParticleEffect.h"

// Particle systems below it fall as if its object were the world: an upright effect can be laid on a table.
class GravityFrame : public Component {
    DESCRIBED(GravityFrame, Component)
};

// Many small pictures that come, move and go: sparks, smoke, glitter. Most calls also go to the systems below its
// object, so that one effect may consist of several. It starts when its object is activated, unless content says
// otherwise, and is cleared when that becomes inactive.
class ParticleSystem : public Renderer {
    DESCRIBED(ParticleSystem, Renderer)

public:
    enum Reach : uint8_t { WithChildren, Alone };

    // From the beginning; what is still there stays.
    void Play(Reach reach = WithChildren);
    // Particles that are there live on to their end.
    void StopEmitting(Reach reach = WithChildren);
    // Takes all particles away at once.
    void Clear(Reach reach = WithChildren);
    // Some particles are there, or more will come.
    bool IsAlive(Reach reach = WithChildren) const;
    void SetPlaysWhenActivated(bool plays) { _playsWhenActivated = plays; }
    bool IsEmitting() const { return _isEmitting; }
    int ParticleCount() const { return static_cast<int>(_particles.size()); }

    // Since it began; stays at the duration when it does not loop.
    float Time() const { return _time; }
    float Duration() const { return _effect ? _effect->Duration : 0; }
    bool Loops() const { return _loops; }
    void SetLoops(bool loops) { _loops = loops; }
    void SetSimulationSpeed(float speed) { _simulationSpeed = speed; }

    // Multiplies the colours of the effect.
    const ::Colour& Colour() const { return _colour; }
    void SetColour(const ::Colour& colour) { _colour = colour; }

    const Ptr<ParticleEffect>& Effect() const { return _effect; }
    // The new effect starts with the next Play.
    void SetEffect(Ptr<ParticleEffect> effect);

    Bounds WorldBounds() const override;

    // The engine calls it in each frame.
    static void AdvanceAll();

protected:
    void Enabled() override;
    void Disabled() override;
    void Paint(DrawList& list, DrawStyle style) override;

private:
    struct Particle {
        // In the world, or in the space of the system.
        Vector3 Position;
        Vector3 Velocity;
        float Age;
        float Life;
        float Size;
        float Angle;
        float Spin;
    };

    // Where a particle begins, within a shape whose extents are 1, and which way it goes.
    struct Start {
        Vector3 Place;
        Vector3 Direction;
    };

    template <class Act>
    void ForTree(Reach reach, Act act) const;

    // False when nothing is left to do.
    bool Step();
    void Simulate(float seconds);
    // `leftInFrame`: the seconds from the end of this step to that of the frame.
    void Emit(float seconds, float leftInFrame);
    void AddParticle(float age, float leftInFrame);
    Particle MakeParticle();
    Start AnyStart();
    float AnyIn(Vector2 range);
    Vector3 AnyDirection();

    Ptr<ParticleEffect> _effect;
    bool _playsWhenActivated = true;
    bool _loops = false;
    float _simulationSpeed = 1;
    ::Colour _colour;

    std::vector<Particle> _particles;
    bool _isEmitting = false;
    float _time = 0;
    // Parts of a particle that are due by the rate.
    float _due = 0;
    uint32_t _randomState = 1;
    // Where it was in the last frame, and how fast it has moved since.
    Vector3 _place;
    Vector3 _movement;
    Ref<GravityFrame> _gravityFrame;
};
