/*
 * Moves values of components and materials over time. Each maker wraps a way to read and write one
 * value in a Motion, which joins a shared list and is advanced by a frame step until its time is
 * up, it is stopped or replaced, or its target is gone. A motion goes from waiting to running to
 * over and never back. Callbacks may start and stop tweens in the middle of this, so the list is
 * walked by index, shrinks only after the frame's loop, and the phase is looked at again after a
 * begin callback.
 */
#include "engine/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <utility>
#include <vector>

#include "base/ClassWide.h"
#include "base/Random.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Path.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace {

// Tweens that move the same value of one target take each other's place. Each float of a material is one of its own.
enum class Moved : int { Place, Turn, Scale, Size, Colour, Alpha, FreeValue, MaterialFloat };

// What a tween acts on: one of the two.
struct Target {
    Ref<Component> Part = {};
    // All tweens of a material hold it together, so that they can tell when nobody else does any more.
    std::shared_ptr<const Asset<Material>> Surface = {};

    // The tweens' common hold counts as one use. A material that one renderer shows has 2 and goes
    // on; when the renderer lets go, 1 is left and its tweens end.
    bool IsThere() const { return Surface ? (*Surface)->Uses() > 1 : static_cast<bool>(Part); }
    bool BelongsTo(const SceneObject& object) const;
    friend bool operator==(const Target&, const Target&) = default;
};

bool Target::BelongsTo(const SceneObject& object) const {
    if (!Surface)
        return Part && &Part->Object() == &object;
    // The components of an object that is being destroyed read as none.
    for (const auto& renderer : object.GetComponents<Renderer>()) {
        if (renderer && std::ranges::find(renderer->SharedMaterials(), *Surface) != renderer->SharedMaterials().end())
            return true;
    }
    auto graphics = object.GetComponents<Graphic>();
    return std::ranges::any_of(graphics,
                               [&](const auto& graphic) { return graphic && graphic->Material() == *Surface; });
}

// A tween on its way. Handles may keep it after it is over.
class Motion : public Record {
public:
    bool IsWaiting() const { return _phase == Phase::Waiting; }
    bool IsRunning() const { return _phase == Phase::Running; }
    bool IsOver() const { return _phase == Phase::Over; }
    const Target& On() const { return _target; }

    void Start();
    void Advance();
    void Stop() { End(false); }
    // Takes effect in the next Advance: the goal is shown and the end callback runs there, not
    // within this call. A tween that still waits begins first.
    void Finish() { _mustFinish = true; }

protected:
    // Moves the curve and the callbacks out of the options but leaves From, which ValueMotion
    // reads afterwards.
    template <class T>
    Motion(Moved moved, Target target, TweenOptions<T>& options)
        : _moved(moved),
          _target(std::move(target)),
          _hasStart(options.From.has_value()),
          _goesBackAndForth(options.GoesBackAndForth && options.Seconds > 0),
          _seconds(options.Seconds),
          _beginsAt(GameTime::ExactNow() + options.Delay),
          _curve(std::move(options.Curve)),
          _onBegin(std::move(options.OnBegin)),
          _onEnd(std::move(options.OnEnd)) {}

private:
    enum class Phase : uint8_t { Waiting, Running, Over };

    virtual void ReadStart() = 0;
    // 0 = at the start, 1 = at the goal; may lie beyond both.
    virtual void Show(float share) = 0;
    virtual void Leave() {}

    // Does not compare which value is moved; Begin does that itself. Free values never match, so
    // one owner may have several of them at once.
    bool SharesTargetWith(const Motion& other) const {
        return _moved != Moved::FreeValue && other._moved != Moved::FreeValue && _target == other._target;
    }
    void Begin();
    void End(bool isDone);

    Moved _moved;
    Phase _phase = Phase::Waiting;
    Target _target;
    bool _hasStart;
    bool _mustFinish = false;
    // Never set for a duration of 0, because Advance would then divide by it. Such a tween ends in
    // its first Advance instead.
    bool _goesBackAndForth;
    float _seconds;
    double _beginsAt;
    Curve _curve;
    std::function<void()> _onBegin, _onEnd;
};

// All that are not over, in order of their start.
ClassWide<std::vector<Ptr<Motion>>> motions;

template <class Choose, class Act>
void ForEach(Choose isMeant, Act act) {
    // Callbacks may start more while this runs; what is over is forgotten in the next step.
    for (size_t i = 0; i < motions->size(); i++) {
        // Refers to the tween, not to its entry in the list, and so stays valid when a callback
        // makes the vector grow.
        Motion& motion = *(*motions)[i];
        if (!motion.IsOver() && isMeant(motion))
            act(motion);
    }
}

// Targets are equal when they share the same pointer, not merely the same material. Tweens of one
// material must therefore get one common hold, or they would not replace each other and would
// count one another as users. Tweens that are over have given theirs up and are passed by.
std::shared_ptr<const Asset<Material>> Hold(Asset<Material> material) {
    for (const auto& motion : *motions) {
        const auto& held = motion->On().Surface;
        if (held && *held == material)
            return held;
    }
    return std::make_shared<const Asset<Material>>(std::move(material));
}

void Motion::Start() {
    if (_hasStart)
        ForEach([&](const Motion& other) { return SharesTargetWith(other); }, [](Motion& other) { other.Stop(); });
    // Added only after the others are stopped, so that it cannot stop itself. The list keeps the
    // tween alive even if the caller drops the handle.
    motions->push_back(Ptr<Motion>(this));
    // Without a delay it begins within this call, so that a given start is visible before the next
    // tween step.
    if (GameTime::ExactNow() >= _beginsAt)
        Begin();
}

void Motion::Begin() {
    // This tween is in the list as well, but still waiting, so it is not taken for one of those it
    // replaces.
    auto isReplaced = [&](const Motion& other) {
        return other.IsRunning() && other._moved == _moved && SharesTargetWith(other);
    };
    ForEach(isReplaced, [](Motion& other) { other.Stop(); });
    _phase = Phase::Running;
    // Taken out before the call: a Stop from within the callback clears _onBegin, which would
    // otherwise destroy the function while it runs.
    if (auto onBegin = std::exchange(_onBegin, nullptr))
        Guarded({}, onBegin);
    // The callback may have stopped this tween or destroyed its target.
    if (!IsRunning() || !_target.IsThere())
        return;
    // The start is read only now, after the delay and after the replaced tweens have left. A move
    // that replaces a shake thus starts at the place of rest, not somewhere in the swing.
    if (_hasStart)
        Show(_curve.At(0));
    else
        ReadStart();
}

void Motion::Advance() {
    // Frames rarely add up to a duration exactly; what is due but for rounding happens now.
    constexpr double Rounding = 1e-6;
    double time = GameTime::ExactNow() - _beginsAt;
    if (!_target.IsThere())
        return End(false);
    if (IsWaiting() && (_mustFinish || time >= -Rounding))
        Begin();
    if (!IsRunning() || !_target.IsThere())
        return;

    // With a duration of 0.5, a time of 0.4999995 already counts as the end. A tween that goes
    // back and forth never ends by time, only by Finish, Stop, a replacement or the loss of its
    // target.
    if (_mustFinish || (!_goesBackAndForth && time >= _seconds - Rounding)) {
        Show(_curve.At(1));
        return End(true);
    }
    // One way lasts _seconds. With 2 seconds, time 3 gives 1.5 ways and so 0.5 on the way back;
    // time 5 gives 2.5, which wraps to 0.5 on the way forth. The time may be just below 0 by
    // rounding, hence the max.
    double ways = std::fmod(std::max(time, 0.0) / _seconds, 2);
    Show(_curve.At(static_cast<float>(ways <= 1 ? ways : 2 - ways)));
}

// Leave needs the target and the running phase, so it comes before both are given up. The end
// callback comes last, when the tween is already over, and is dropped uncalled unless the goal was
// reached. A second call finds nothing left to do.
void Motion::End(bool isDone) {
    if (IsRunning() && _target.IsThere())
        Leave();
    _phase = Phase::Over;
    // Nothing is held any longer, also when a handle outlives the tween.
    _target = {};
    _onBegin = nullptr;
    auto onEnd = std::exchange(_onEnd, nullptr);
    if (isDone && onEnd)
        Guarded({}, onEnd);
}

void AdvanceAll() {
    // Those that callbacks start get their turn in the next frame.
    size_t count = motions->size();
    for (size_t i = 0; i < count; i++) {
        Motion& motion = *(*motions)[i];
        if (!motion.IsOver())
            motion.Advance();
    }
    // Only here, after the loop, are entries removed; callbacks run loops over the same list by
    // index.
    std::erase_if(*motions, [](const Ptr<Motion>& motion) { return motion->IsOver(); });
}

const FrameSystem advancesTweens(FrameStep::Tweens, AdvanceAll);
// Drops the rest without End, so neither Leave nor end callbacks run.
const FrameSystem forgetsTweens(FrameStep::End, [] { motions->clear(); });

template <class T>
T Between(const T& a, const T& b, float t) {
    // a + (b - a) may miss b by rounding; the goal has to be hit exactly.
    return t == 1 ? b : a + (b - a) * t;
}
Colour Between(const Colour& a, const Colour& b, float t) {
    return {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t), std::lerp(a.a, b.a, t)};
}
Quaternion Between(const Quaternion& a, const Quaternion& b, float t) {
    // A rotation that goes beyond its goal turns on about the same axis.
    return t <= 1 ? Slerp(a, b, t) : b * Slerp(Quaternion::Identity, a.Inverse() * b, t - 1);
}

template <class T, class Read, class Write>
class ValueMotion final : public Motion {
public:
    ValueMotion(Moved moved, Target target, const T& to, TweenOptions<T>& options, Read read, Write write)
        : Motion(moved, std::move(target), options),
          _from(options.From.value_or(to)),
          _to(to),
          _read(std::move(read)),
          _write(std::move(write)) {}

private:
    // Not called when a start was given. Until this has run, _from merely holds the goal.
    void ReadStart() override { _from = _read(); }
    void Show(float share) override { _write(Between(_from, _to, share)); }

    T _from, _to;
    Read _read;
    Write _write;
};

template <class T, class Read, class Write>
Ptr<Record> Move(Moved moved, Target target, const T& to, TweenOptions<T>& options, Read read, Write write) {
    auto motion =
        Make<ValueMotion<T, Read, Write>>(moved, std::move(target), to, options, std::move(read), std::move(write));
    // Without a delay, the begin callback runs in here, before the caller has its handle.
    motion->Start();
    return motion;
}

// Swings a transform about its place of rest, ever less towards the end. It counts as a move of
// the place, so it replaces other such tweens on the same target and is replaced by them.
class ShakeMotion final : public Motion {
public:
    ShakeMotion(Transform& target, const Vector3& strength, TweenOptions<Vector3> options)
        : Motion(Moved::Place, {&target}, options), _shaken(target), _strength(strength) {
        for (float* phase : {&_phases.x, &_phases.y, &_phases.z})
            *phase = Random::Between(0, 2 * std::numbers::pi_v<float>);
        // The whole angle from share 0 to 1: half a second gives 5.5 turns, about 34.6 radians.
        _turns = options.Seconds * TurnsPerSecond * 2 * std::numbers::pi_v<float>;
    }

private:
    static constexpr float TurnsPerSecond = 11;

    void ReadStart() override { _rest = _panel ? _panel->AnchoredPosition3D() : _shaken.LocalPosition(); }
    // Relies on ReadStart having set _rest. That holds because Shake passes no begin callback,
    // which could stop the tween between the change to running and the reading.
    void Leave() override { Lay(_rest); }
    void Show(float share) override {
        // Each axis has its own beat, so that the way never looks like a line.
        Vector3 swing(std::sin(share * _turns + _phases.x), std::sin(share * _turns * 1.3f + _phases.y),
                      std::sin(share * _turns * 0.8f + _phases.z));
        // The swing fades evenly: at share 0.75 a quarter of the strength is left, at 1 nothing.
        Lay(_rest + _strength.ScaledBy(swing) * (1 - share));
    }
    void Lay(const Vector3& place) {
        if (_panel)
            _panel->SetAnchoredPosition3D(place);
        else
            _shaken.SetLocalPosition(place);
    }

    // A plain reference will do, since Show and Leave are called only after a check that the
    // target is there.
    Transform& _shaken;
    // Keeps its distance from its anchors, which move when its parent grows meanwhile.
    Rectangle* _panel = dynamic_cast<Rectangle*>(&_shaken);
    Vector3 _strength, _rest, _phases;
    float _turns;
};

// The cast is unchecked, so a handle must never hold any other kind of Record.
Motion* MotionOf(const Ptr<Record>& handle) {
    return static_cast<Motion*>(handle.Get());
}

}  // namespace

// Both lambdas outlive this call. They refer to the component itself, and the motion checks that
// it is there before it uses them; capturing a local or the options this way would dangle.
template <auto Get, auto Set, class Target, class T>
static Ptr<Record> MoveProperty(Moved moved, Target& target, const T& to, TweenOptions<T>& options) {
    return Move(
        moved, {&target}, to, options, [&] { return (target.*Get)(); }, [&](const T& value) { (target.*Set)(value); });
}

Tween Tween::Scale(Transform& target, const Vector3& to, TweenOptions<Vector3> options) {
    return Tween(MoveProperty<&Transform::LocalScale, &Transform::SetLocalScale>(Moved::Scale, target, to, options));
}

Tween Tween::LocalPosition(Transform& target, const Vector3& to, TweenOptions<Vector3> options) {
    return Tween(
        MoveProperty<&Transform::LocalPosition, &Transform::SetLocalPosition>(Moved::Place, target, to, options));
}

// Start and goal are in the world, so a parent that moves meanwhile does not shift them, unlike
// with LocalPosition. Both count as Place and replace each other.
Tween Tween::Position(Transform& target, const Vector3& to, TweenOptions<Vector3> options) {
    return Tween(MoveProperty<&Transform::Position, &Transform::SetPosition>(Moved::Place, target, to, options));
}

Tween Tween::LocalRotation(Transform& target, const Quaternion& to, TweenOptions<Quaternion> options) {
    return Tween(
        MoveProperty<&Transform::LocalRotation, &Transform::SetLocalRotation>(Moved::Turn, target, to, options));
}

Tween Tween::Rotation(Transform& target, const Quaternion& to, TweenOptions<Quaternion> options) {
    return Tween(MoveProperty<&Transform::Rotation, &Transform::SetRotation>(Moved::Turn, target, to, options));
}

// Counts as Place, too, so it also takes turns with the position tweens and the shake of the same
// rectangle.
Tween Tween::AnchoredPosition(Rectangle& target, Vector2 to, TweenOptions<Vector2> options) {
    return Tween(
        MoveProperty<&Rectangle::AnchoredPosition, &Rectangle::SetAnchoredPosition>(Moved::Place, target, to, options));
}

Tween Tween::SizeDelta(Rectangle& target, Vector2 to, TweenOptions<Vector2> options) {
    return Tween(MoveProperty<&Rectangle::SizeDelta, &Rectangle::SetSizeDelta>(Moved::Size, target, to, options));
}

Tween Tween::Alpha(CanvasGroup& target, float to, TweenOptions<float> options) {
    return Tween(MoveProperty<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(Moved::Alpha, target, to, options));
}

Tween Tween::Colour(Graphic& target, const ::Colour& to, TweenOptions<::Colour> options) {
    return Tween(MoveProperty<&Graphic::Colour, &Graphic::SetColour>(Moved::Colour, target, to, options));
}
Tween Tween::Colour(SpriteRenderer& target, const ::Colour& to, TweenOptions<::Colour> options) {
    return Tween(MoveProperty<&SpriteRenderer::Colour, &SpriteRenderer::SetColour>(Moved::Colour, target, to, options));
}
Tween Tween::Colour(MeshRenderer& target, const ::Colour& to, TweenOptions<::Colour> options) {
    return Tween(MoveProperty<&MeshRenderer::Colour, &MeshRenderer::SetColour>(Moved::Colour, target, to, options));
}

Tween Tween::MaterialFloat(Asset<Material> target, const PropertyName& name, float to, TweenOptions<float> options) {
    // Taken before `target` is moved away; the hold in the motion's target keeps the material
    // alive for the lambdas.
    Material& material = *target;
    // MaterialFloat is 7, so a name with the id 3 gets 10. It must stay the last enumerator, or
    // these numbers would run into those after it.
    auto moved = static_cast<Moved>(static_cast<int>(Moved::MaterialFloat) + name.Id());
    return Tween(Move(
        moved, {.Surface = Hold(std::move(target))}, to, options, [&material, name] { return material.Float(name); },
        [&material, name](float value) { material.SetFloat(name, value); }));
}

Tween Tween::AlongPath(Transform& target, const Path& path, float to, bool facesAhead, TweenOptions<float> options) {
    // Without a given start it comes from the other end: a goal of 0 starts at 1, any goal above 0
    // starts at 0.
    float from = options.From.value_or(to > 0 ? 0 : 1);
    return Tween(Move(
        Moved::Place, {&target}, to, options, [from] { return from; },
        [&target, path = Ref(&path), facesAhead, isForward = to >= from](float place) {
            // When the path is gone the target stays where it is, but the tween runs on and still
            // calls its end callback.
            if (!path)
                return;
            target.SetPosition(path->PositionAt(place));
            // On the way from 1 to 0 the path's direction is turned round, so that the target
            // looks where it goes.
            Vector3 ahead = path->DirectionAt(place) * (isForward ? 1.f : -1.f);
            if (facesAhead && ahead != Vector3::Zero)
                target.SetRotation(Quaternion::LookRotation(ahead));
        }));
}

// Runs from 0 unless a start is given. The owner only limits its life: when that is gone, the
// steps stop and no end callback comes.
Tween Tween::Value(Component& owner, float to, std::function<void(float)> onStep, TweenOptions<float> options) {
    return Tween(Move(
        Moved::FreeValue, {&owner}, to, options, [] { return 0.f; },
        [onStep = std::move(onStep)](float value) { Guarded({}, [&] { onStep(value); }); }));
}

Tween Tween::Shake(Transform& target, const Vector3& strength, float seconds, std::function<void()> onEnd) {
    auto motion =
        Make<ShakeMotion>(target, strength, TweenOptions<Vector3>{.Seconds = seconds, .OnEnd = std::move(onEnd)});
    motion->Start();
    return Tween(motion);
}

// An empty handle is neither waiting nor running, and Stop and Finish do nothing with it. The same
// holds for a tween that is over.
bool Tween::IsWaiting() const {
    return _motion && MotionOf(_motion)->IsWaiting();
}
bool Tween::IsRunning() const {
    return _motion && MotionOf(_motion)->IsRunning();
}
void Tween::Stop() const {
    if (_motion)
        MotionOf(_motion)->Stop();
}
void Tween::Finish() const {
    if (_motion)
        MotionOf(_motion)->Finish();
}

// Material tweens have no Part, so a component never matches them.
static auto IsOn(const Component& target) {
    return [&](const Motion& motion) { return motion.On().Part.Get() == &target; };
}
// Also matches tweens of a material that one of the object's renderers or graphics uses, even if
// other objects show the same material.
static auto BelongsTo(const SceneObject& target) {
    return [&](const Motion& motion) { return motion.On().BelongsTo(target); };
}

// Stopped values stay where they are, except that a shake returns to rest; end callbacks do not
// run.
void Tween::StopAll(const Component& target) {
    ForEach(IsOn(target), [](Motion& motion) { motion.Stop(); });
}
void Tween::StopAll(const SceneObject& target) {
    ForEach(BelongsTo(target), [](Motion& motion) { motion.Stop(); });
}
// Waiting tweens are meant as well: in the next step they begin and reach their goal at once, with
// both callbacks.
void Tween::FinishAll(const Component& target) {
    ForEach(IsOn(target), [](Motion& motion) { motion.Finish(); });
}
void Tween::FinishAll(const SceneObject& target) {
    ForEach(BelongsTo(target), [](Motion& motion) { motion.Finish(); });
}
