/*
 * Moves particles on the processor and draws them as quads. Play starts the emission and enters
 * the running list. A step cuts the frame into slices; in each, the living particles move and the
 * expired ones go before new ones are emitted. The step answers false once nothing is emitted and
 * no particle lives. Particles are kept in world space or in the system's own, as the effect says,
 * so moving, bounds and painting must agree on which it is. Painting turns the living particles
 * into one list of corners and triangles.
 */
#include "engine/motion/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "base/Random.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/SpriteSheet.h"
#include "engine/motion/RunningList.h"

// Holds no data: its rotation turns the pull on world-space particles of the systems below it.
DESCRIBE(GravityFrame) {}

DESCRIBE(ParticleSystem) {
    PROPERTIES(_effect, _playsWhenActivated, _loops, _simulationSpeed, _colour);
}

namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
constexpr float Degree = FullTurn / 360;

RunningList<ParticleSystem> runningSystems;
const FrameSystem advancesParticles(FrameStep::Particles, &ParticleSystem::AdvanceAll);

}  // namespace

void ParticleSystem::AdvanceAll() {
    runningSystems.Run([](ParticleSystem& system) { return system.Step(); });
}

void ParticleSystem::SetEffect(Ptr<ParticleEffect> effect) {
    _effect = std::move(effect);
    // The living particles were made from the old effect, so they go with it, and the system rests
    // until the next Play.
    _isEmitting = false;
    _particles.clear();
    runningSystems.Remove(*this);
}

template <class Act>
void ParticleSystem::ForTree(Reach reach, Act act) const {
    // IsAlive is const and uses this walk as well, hence the cast; its action only reads.
    if (reach == Alone)
        return act(const_cast<ParticleSystem&>(*this));
    for (const auto& system : Object().GetComponentsInChildren<ParticleSystem>()) {
        if (system)
            act(*system);
    }
}

void ParticleSystem::Play(Reach reach) {
    ForTree(reach, [](ParticleSystem& system) {
        // Step reads the effect without checking it, so a system without one must not enter the
        // running list.
        if (!system._effect || !system.IsActiveAndEnabled())
            return;
        system._isEmitting = true;
        // Only the clock of the emission starts again; particles that still live go on.
        system._time = system._due = 0;
        uint32_t seed = system._effect->Seed;
        // Taken anew, or the way from where the system last stood would count as movement in the
        // first step.
        system._place = system.Transform().Position();
        // The same seed starts the same row of random numbers at each Play. Without one, a start
        // above 0 is drawn.
        system._randomState = seed ? seed : static_cast<uint32_t>(Random::Below(std::numeric_limits<int>::max())) + 1;
        // Looked up at Play and kept, so a change of parents takes effect with the next Play.
        system._gravityFrame = system.Object().GetComponentInParents<GravityFrame>();
        runningSystems.Add(system);
    });
}

void ParticleSystem::StopEmitting(Reach reach) {
    // Living particles finish their lives, so IsAlive can stay true for a while after this.
    ForTree(reach, [](ParticleSystem& system) { system._isEmitting = false; });
}

void ParticleSystem::Clear(Reach reach) {
    ForTree(reach, [](ParticleSystem& system) { system._particles.clear(); });
}

bool ParticleSystem::IsAlive(Reach reach) const {
    bool isAlive = false;
    ForTree(reach, [&](const ParticleSystem& system) { isAlive |= system._isEmitting || !system._particles.empty(); });
    return isAlive;
}

void ParticleSystem::Enabled() {
    Renderer::Enabled();
    if (_playsWhenActivated)
        Play(Alone);
}

void ParticleSystem::Disabled() {
    Renderer::Disabled();
    runningSystems.Remove(*this);
    _isEmitting = false;
    _particles.clear();
}

// --- Coming, moving and going ---

bool ParticleSystem::Step() {
    // Long frames are made of short steps, or the ways would have corners.
    constexpr float LongestStep = 1 / 30.f;
    // Beyond this the slices grow longer instead of more numerous: 10 seconds at once make 100
    // slices of 0.1.
    constexpr float MostSteps = 100;
    float seconds = GameTime::Delta() * _simulationSpeed;
    Vector3 before = std::exchange(_place, Transform().Position());
    // How fast the system itself moves, needed to spread new particles along its way. A frame
    // without time would divide by 0.
    _movement = _effect->IsInWorld && seconds > 0 ? (_place - before) / seconds : Vector3::Zero;

    // At least one slice, so a frame of no length does not divide by 0. A frame of 0.05 seconds
    // gives ceil(1.5) = 2 slices of 0.025.
    float steps = std::clamp(std::ceil(seconds / LongestStep), 1.f, MostSteps);
    for (float i = 1; i <= steps; i++) {
        // Moving comes before emitting, since AddParticle already moves a new particle by its own
        // age; the other way round it would move twice in this slice.
        Simulate(seconds / steps);
        // The second value is what remains of the frame after this slice: with two slices of
        // 0.025, first 0.025, then 0.
        Emit(seconds / steps, seconds * (1 - i / steps));
    }
    return IsAlive(Alone);
}

void ParticleSystem::Simulate(float seconds) {
    // Drag 2 over 0.025 seconds keeps 0.95 of the speed. Without the limit at 0, strong drag in a
    // long slice would turn particles back.
    float kept = std::max(0.f, 1 - _effect->Drag * seconds);
    // World-space particles need the system's scale here; the others get it when they are painted.
    Vector3 pull = _effect->Gravity * (_effect->IsInWorld ? Transform().WorldScale().x : 1) * seconds;
    if (_gravityFrame && _effect->IsInWorld)
        pull = _gravityFrame->Transform().Rotation() * pull;
    for (Particle& particle : _particles) {
        particle.Age += seconds;
        particle.Velocity = (particle.Velocity + pull) * kept;
        particle.Position += particle.Velocity * seconds;
        particle.Angle += particle.Spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
}

void ParticleSystem::Emit(float seconds, float leftInFrame) {
    if (!_isEmitting)
        return;
    float duration = _effect->Duration, from = _time;
    _time += seconds;
    // Without looping, nothing comes after the duration: with duration 1, a slice from 0.99 to
    // 1.015 emits for 0.01 seconds only.
    float until = _loops ? _time : std::min(_time, duration);
    _due += _effect->Rate * (until - from);
    float count = std::floor(_due);
    // The fraction is carried on. At 10 a second, a slice of 0.025 adds 0.25, so about every
    // fourth slice emits one.
    _due -= count;
    for (float i = 0; i < count; i++)
        AddParticle(seconds * i / count, leftInFrame);
    for (auto [time, burst] : _effect->Bursts) {
        // The second part catches bursts just after the wrap: with duration 1 and a slice from
        // 0.99 to 1.015, a burst at 0 is due because 0 < 0.015. The next slice starts at 0.015 and
        // does not repeat it.
        bool isDue = (time >= from && time < until) || (_loops && time < _time - duration);
        for (int i = 0; i < burst && isDue; i++)
            AddParticle(0, leftInFrame);
    }
    if (_time < duration)
        return;
    _isEmitting = _loops;
    // Keeps what runs over the end, so loops do not drift: 1.015 goes on at 0.015.
    _time = _loops && duration > 0 ? std::fmod(_time, duration) : duration;
}

void ParticleSystem::AddParticle(float age, float leftInFrame) {
    // A particle that finds no room is dropped and not made up for later, as it has already been
    // taken from `_due`.
    if (ParticleCount() >= _effect->Most)
        return;
    Particle particle = MakeParticle();
    particle.Age = age;
    // Along the way of the system, which only shows where it is at the end of the frame.
    particle.Position += particle.Velocity * age - _movement * (age + leftInFrame);
    _particles.push_back(particle);
}

// In the range, both ends included.
float ParticleSystem::AnyIn(Vector2 range) {
    // Tens of thousands of numbers a second are wanted, and nothing depends on them. So this counts, and mixes each
    // number with the last steps of a hash.
    uint32_t mixed = _randomState += 0x9E3779B9;
    mixed = (mixed ^ (mixed >> 16)) * 0x85EBCA6B;
    mixed = (mixed ^ (mixed >> 13)) * 0xC2B2AE35;
    // The upper 24 bits fit into a float exactly, so the quotient runs from 0 up to and including
    // 1.
    return range.x + (range.y - range.x) * static_cast<float>((mixed ^ (mixed >> 16)) >> 8) / 0xFFFFFF;
}

Vector3 ParticleSystem::AnyDirection() {
    // An even height and an even angle spread directions evenly over a sphere. `around` is the
    // radius at that height: 0.8 for 0.6.
    float y = AnyIn({-1, 1}), angle = AnyIn({0, FullTurn}), around = std::sqrt(1 - y * y);
    return {std::cos(angle) * around, y, std::sin(angle) * around};
}

ParticleSystem::Start ParticleSystem::AnyStart() {
    switch (_effect->Shape) {
        case ParticleShape::Sphere: {
            Vector3 direction = AnyDirection();
            // The cube root spreads places evenly through the volume. Half the radius holds an
            // eighth of it, and cbrt(0.125) is 0.5; a plain number would crowd the middle.
            return {direction * std::cbrt(AnyIn({0, 1})), direction};
        }
        case ParticleShape::Disc:
        case ParticleShape::Ring:
        case ParticleShape::Cone: {
            float angle = AnyIn({0, FullTurn});
            Vector3 outwards(std::cos(angle), 0, std::sin(angle));
            // The square root does the same for an area: a quarter of it lies within half the
            // radius, and sqrt(0.25) is 0.5. A ring uses its edge only.
            float reach = _effect->Shape == ParticleShape::Ring ? 1 : std::sqrt(AnyIn({0, 1}));
            if (_effect->Shape != ParticleShape::Cone)
                return {outwards * reach, outwards};
            // The lean grows from the axis to the side: at half the reach, an angle of 25 gives
            // 12.5 degrees.
            float lean = reach * _effect->Angle * Degree;
            return {outwards * reach, outwards * std::sin(lean) + Vector3::Up * std::cos(lean)};
        }
        case ParticleShape::Box:
            break;
    }
    // Places lie within -1 to 1 here, as for the other shapes; MakeParticle scales them by the
    // extents.
    return {{AnyIn({-1, 1}), AnyIn({-1, 1}), AnyIn({-1, 1})}, Vector3::Up};
}

ParticleSystem::Particle ParticleSystem::MakeParticle() {
    const ParticleEffect& effect = *_effect;
    const Start start = AnyStart();
    // The values are drawn in the order written, so another order would change how a seeded effect
    // looks.
    Particle particle{.Position = start.Place.ScaledBy(effect.Extents),
                      .Velocity = start.Direction * AnyIn(effect.Speed),
                      .Age = 0,
                      .Life = AnyIn(effect.Life),
                      .Size = AnyIn(effect.Size),
                      .Angle = AnyIn(effect.Rotation) * Degree,
                      .Spin = AnyIn(effect.Spin) * Degree};
    // The system's transform is applied once, at birth, which is why these particles stay behind
    // when it moves on.
    if (effect.IsInWorld) {
        const Matrix4& world = Transform().WorldMatrix();
        particle.Position = world.TransformPoint(particle.Position);
        particle.Velocity = world.TransformDirection(particle.Velocity);
        particle.Size *= Transform().WorldScale().x;
    }
    return particle;
}

// --- Drawing ---

Bounds ParticleSystem::WorldBounds() const {
    std::vector<Vector3> points;
    float largest = 0;
    for (const Particle& particle : _particles) {
        points.push_back(particle.Position);
        largest = std::max(largest, particle.Size);
    }
    if (points.empty())
        return {Transform().Position(), {}};
    Bounds bounds = BoundsOf(points);
    // The points are only the middles of the pictures, so half the largest size is added on each
    // side.
    bounds.Extents += Vector3::One * (largest / 2);
    return _effect->IsInWorld ? bounds : BoundsOf(bounds, Transform().WorldMatrix());
}

// Turns particles into the corners of their pictures, as one camera sees them.
class ParticlePainter {
public:
    ParticlePainter(const DrawList& list, const ParticleEffect& effect, const Transform& place, const Colour& tint)
        : _effect(effect), _tint(effect.Colour.TintedBy(tint)) {
        // World-space particles already carry place and scale from their birth; applying them
        // again would count them twice.
        if (!effect.IsInWorld) {
            _toWorld = place.WorldMatrix();
            _scale = place.WorldScale().x;
        }
        if (effect.LiesFlat) {
            // The right and forward axes of the system span the plane in which flat pictures lie.
            _right = place.Right();
            _up = place.Forward();
        } else if (const Camera* camera = list.ForCamera()) {
            _right = camera->Transform().Right();
            _up = camera->Transform().Up();
        }
        if (effect.Picture)
            _points = effect.Picture->TexturePoints();
        if (auto sheet = effect.Picture.As<SpriteSheet>()) {
            _columns = sheet->Columns;
            _rows = sheet->Rows;
        }
        // The part that one picture takes: on a sheet of 4 columns, a quarter of the width.
        _points.width /= static_cast<float>(_columns);
        _points.height /= static_cast<float>(_rows);
    }

    template <class Particle>
    void Add(const Particle& particle) {
        float life = particle.Age / particle.Life;
        float half = particle.Size * _effect.SizeAt(life) * _scale / 2;
        Colour tint = _tint.TintedBy(_effect.ColourAt(life));
        if (half <= 0 || tint.a <= 0)
            return;

        Vector3 middle = _toWorld.TransformPoint(particle.Position), up, right;
        if (_effect.Stretch > 0) {
            // A particle is drawn longer only by the part of its way that the viewer sees.
            Vector3 velocity = _toWorld.TransformDirection(particle.Velocity);
            Vector2 seen{Dot(velocity, _right), Dot(velocity, _up)};
            float length = seen.Length();
            // A particle that does not move across the view has no direction to point in and
            // stands upright.
            Vector2 along = length > 0 ? seen / length : Vector2{0, 1};
            // Half the size plus half the way: with half 0.5, seen speed 4 and stretch 0.5 this is
            // 1.5, so the picture is 3 long. `Angle` plays no part here.
            up = (_right * along.x + _up * along.y) * (half + length * _effect.Stretch / 2);
            right = (_right * along.y - _up * along.x) * half;
        } else {
            float sine = std::sin(particle.Angle), cosine = std::cos(particle.Angle);
            up = (_up * cosine - _right * sine) * half;
            right = (_right * cosine + _up * sine) * half;
        }

        int frames = _columns * _rows;
        // On a sheet of 4 columns and 2 rows, life 0.5 gives picture 4, the first of the second
        // row. The limit holds the last picture when life reaches 1.
        int frame = std::min(static_cast<int>(life * static_cast<float>(frames)), frames - 1);
        float u = _points.x + static_cast<float>(frame % _columns) * _points.width;
        // Pictures count from the top row down while v grows upwards, so the row is turned round.
        float v = _points.y + static_cast<float>(_rows - 1 - frame / _columns) * _points.height;
        // Taken before the corners are added, as the triangles count from here.
        auto first = static_cast<uint16_t>(Vertices.size());
        Vertices.push_back({middle - right - up, {u, v}, tint});
        Vertices.push_back({middle - right + up, {u, v + _points.height}, tint});
        Vertices.push_back({middle + right + up, {u + _points.width, v + _points.height}, tint});
        Vertices.push_back({middle + right - up, {u + _points.width, v}, tint});
        // Two triangles that share the diagonal from corner 0 to corner 2.
        for (int corner : {0, 1, 2, 0, 2, 3})
            Triangles.push_back(static_cast<uint16_t>(first + corner));
    }

    // As many as a list of triangles can name.
    static constexpr size_t Most = 16000;
    std::vector<MeshVertex> Vertices;
    std::vector<uint16_t> Triangles;

private:
    const ParticleEffect& _effect;
    Colour _tint;
    Matrix4 _toWorld;
    float _scale = 1;
    Vector3 _right = Vector3::Right, _up = Vector3::Up;
    Rect _points{0, 0, 1, 1};
    int _columns = 1, _rows = 1;
};

void ParticleSystem::Paint(DrawList& list, DrawStyle style) {
    if (_particles.empty())
        return;
    ParticlePainter painter(list, *_effect, Transform(), _colour);
    // 16000 particles make 64000 corners, which 16-bit indices can still reach. Those beyond are
    // not drawn but live on.
    size_t count = std::min(_particles.size(), ParticlePainter::Most);
    painter.Vertices.reserve(count * 4);
    painter.Triangles.reserve(count * 6);
    for (size_t i = 0; i < count; i++)
        painter.Add(_particles[i]);

    style.Texture = _effect->Picture ? _effect->Picture->Texture().Get() : nullptr;
    style.IsAdditive = _effect->IsAdditive;
    style.Order = _effect->Order;
    list.Add(painter.Vertices, painter.Triangles, style);
}
