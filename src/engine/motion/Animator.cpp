/*
 * Runs the layered states of a controller and poses the object by them. AdvanceAll steps the
 * animators in `awake`; for each layer with something to do, a step enters behaviours, calls
 * events that are due, makes at most one change of state and then shows the pose. States are dated
 * on the animator's own clock, so SetClock has to come before its speed changes or it stops or
 * runs. Behaviours, events and poses may run code that calls back into the animator: `Turn` shows
 * whether a layer has changed meanwhile, and `_prepared` whether the controller has.
 */
#include "engine/motion/Animator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Lists.h"
#include "base/Log.h"
#include "base/Values.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/motion/ClipBinding.h"
#include "engine/motion/RunningList.h"

DESCRIBE(Animator) {
    PROPERTIES(_controller, _speed);
}

namespace {

// Frames rarely add up to a length exactly; what is due but for rounding happens now.
constexpr double Rounding = 1e-6;
// So that events at the very start of a clip are still to come.
constexpr double BeforeStart = -1;

RunningList<Animator> awake;

auto IsNamed(std::string_view name) {
    return [name](const AnimatorController::State& state) { return state.Name == name || state.FullName == name; };
}

}  // namespace

void Animator::AdvanceAll() {
    awake.Run([](Animator& animator) { return animator.Step(true); });
}
static const FrameSystem advancesAnimators(FrameStep::Animators, &Animator::AdvanceAll);

// --- What others ask and tell ---

void Animator::SetController(Asset<AnimatorController> controller) {
    _controller = std::move(controller);
    FieldsWritten();
}

void Animator::FieldsWritten() {
    // Writing other fields leaves the states as they are; only a different controller starts anew.
    if (_prepared == _controller)
        return;
    // Left while `_prepared` is still the old controller, as LayerCount goes by it.
    for (int i = 0; i < LayerCount(); i++)
        LeaveBehaviours(i);
    _prepared = _controller;
    size_t count = std::max(_layers.size(), static_cast<size_t>(LayerCount()));
    _layers.resize(count);
    _isAwake.assign(count, false);
    Rebind();
}

// Triggers, floats and bindings are found by their places in the controller's lists, so all three
// are made anew to its sizes. Bindings start as null and are filled by ShowClip. StartOver wakes
// no layer; Resume does, if the animator runs.
void Animator::Rebind() {
    _bindings.clear();
    _triggers.clear();
    _floats.clear();
    _bindings.resize(Prepared().Clips().size());
    _triggers.resize(Prepared().Triggers().size());
    for (const auto& [name, value] : Prepared().Floats())
        _floats.push_back(value);
    StartOver();
    if (_isRunning)
        Resume();
}

// `index` is a place in a list that has an entry for each name; -1 is logged.
int Animator::FindOrLog(int index, std::string_view what, std::string_view name) const {
    if (index < 0)
        Log::Warning("The animator of " + Name() + " has no " + std::string(what) + " " + std::string(name) + ".",
                     Name());
    return index;
}

template <class Fits>
void Animator::PlayFirst(int layer, float normalisedTime, std::string_view name, Fits fits) {
    // A layer out of range gives an empty loop, which ends in the log line: with 3 layers, 5 gives
    // 5 to 3, and -2 gives 0 to -1.
    int first = layer == AnyLayer ? 0 : std::max(layer, 0);
    int end = layer == AnyLayer ? LayerCount() : std::min(layer + 1, LayerCount());
    for (int i = first; i < end; i++) {
        const auto& states = _prepared->Layers()[i].States;
        auto found = std::ranges::find_if(states, fits);
        if (found == states.end())
            continue;
        double time = double{normalisedTime} * found->Length;
        // The state is dated back, so that it seems to have begun earlier: 0.5 in a state of 2
        // seconds sets `Since` to 1 second ago. Events before that point count as called, but one
        // exactly at 1 second is still to come, because `Heard` is a little less than 1.
        Enter(i, {static_cast<int>(found - states.begin()), Clock() - time}, time > 0 ? time - Rounding : BeforeStart);
        _isAwake[i] = true;
        // After StopPlayback the object may still be active, so the clock has to be started again.
        // On an inactive one the state waits for Enabled.
        if (_isRunning)
            awake.Add(*this);
        else if (IsActiveAndEnabled())
            Resume();
        return;
    }
    FindOrLog(-1, "state", name);
}

void Animator::Play(std::string_view state, int layer, float normalisedTime) {
    PlayFirst(layer, normalisedTime, state, IsNamed(state));
}

void Animator::Play(int32_t stateHash, int layer, float normalisedTime) {
    PlayFirst(layer, normalisedTime, std::to_string(stateHash),
              [&](const auto& state) { return state.Hash == stateHash; });
}

void Animator::SetTrigger(std::string_view name) {
    int trigger = FindOrLog(Prepared().FindTrigger(name), "trigger", name);
    if (trigger < 0)
        return;
    _triggers[trigger] = Trigger::Set;
    // Even layers at rest have to look at the next frame, as any of them may have a transition for
    // this trigger.
    _hasNewTrigger = true;
    if (_isRunning)
        awake.Add(*this);
}

void Animator::ResetTrigger(std::string_view name) {
    int trigger = FindOrLog(Prepared().FindTrigger(name), "trigger", name);
    if (trigger >= 0)
        _triggers[trigger] = Trigger::Off;
}

float Animator::Float(std::string_view name) const {
    int index = FindOrLog(Prepared().FindFloat(name), "float", name);
    return index < 0 ? 0 : _floats[index];
}

void Animator::SetFloat(std::string_view name, float value) {
    int index = FindOrLog(Prepared().FindFloat(name), "float", name);
    if (index < 0 || std::exchange(_floats[index], value) == value)
        return;
    // Only layers whose current state chooses its pose by this float need to be shown again. One
    // that is blending is awake anyway.
    for (int i = 0; i < LayerCount(); i++) {
        const auto* state = StateOf(i);
        _isAwake[i] = _isAwake[i] || (state && state->ChoosingFloat == index);
    }
    if (_isRunning)
        awake.Add(*this);
}

void Animator::SetSpeed(float speed) {
    SetClock();
    _speed = speed;
    // Wakes all layers, because at speed 0 a layer may have gone to rest in the middle of its
    // clip.
    if (_isRunning)
        Resume();
}

void Animator::StopPlayback() {
    Halt();
}

void Animator::Advance(float seconds) {
    if (!IsActiveAndEnabled())
        return;
    // Comes on top of what a running clock gains by itself. Step then leaves triggers alone, so
    // one that is set waits for the next frame.
    _clock += double{seconds} * _speed;
    Step(false);
}

// Stands in for a missing controller with an empty one. LayerCount is then 0, which keeps the
// loops over layers from reaching into a null `_prepared`.
const AnimatorController& Animator::Prepared() const {
    static const AnimatorController nothing;
    return _prepared ? *_prepared : nothing;
}

int Animator::LayerCount() const {
    return static_cast<int>(Prepared().Layers().size());
}

const std::string& Animator::LayerName(int layer) const {
    static const std::string none;
    return layer >= 0 && layer < LayerCount() ? _prepared->Layers()[layer].Name : none;
}

int Animator::FindLayer(std::string_view name) const {
    return Prepared().FindLayer(name);
}

bool Animator::HasState(std::string_view name, int layer) const {
    for (int i = 0; i < LayerCount(); i++) {
        if ((layer == AnyLayer || layer == i) && std::ranges::any_of(_prepared->Layers()[i].States, IsNamed(name)))
            return true;
    }
    return false;
}

// Null for a layer that does not exist or has no states; callers then do nothing. The state
// belongs to the controller, so it is valid only as long as that lives, which Step ensures by
// holding on to it.
const AnimatorController::State* Animator::StateOf(int layer) const {
    if (layer < 0 || layer >= LayerCount() || _prepared->Layers()[layer].States.empty())
        return nullptr;
    return &_prepared->Layers()[layer].States[_layers[layer].Now.State];
}

AnimatorStateInfo Animator::Current(int layer) const {
    const auto* state = StateOf(layer);
    if (!state)
        return {};
    double seconds = Clock() - _layers[layer].Now.Since;
    // What shows nothing is over as soon as it has begun.
    double rounds = state->Length > 0 ? seconds / state->Length : 1 + seconds;
    return {state->Name, state->FullName, state->Hash, state->Loops, static_cast<float>(rounds)};
}

bool Animator::IsIn(std::string_view state, int layer) const {
    const auto* current = StateOf(layer);
    return current && (current->Name == state || current->FullName == state);
}

// Lists all poses of the state, also those that the float gives no weight at the moment.
std::vector<Ptr<AnimationClip>> Animator::PlayingClips(int layer) const {
    std::vector<Ptr<AnimationClip>> clips;
    if (const auto* state = StateOf(layer)) {
        for (const auto& pose : state->Poses)
            clips.push_back(_prepared->Clips()[pose.Clip]);
    }
    return clips;
}

float Animator::ClipLength(std::string_view nameEnding) const {
    auto found = Lists::FindIf(Prepared().Clips(), [&](const auto& clip) { return clip->Name.ends_with(nameEnding); });
    return found ? found->Length : 0;
}

// The name is taken by value, as the routine goes on after the caller's text may be gone. A state
// that does not exist is refused at once, since waiting for it would last as long as the animator
// is active.
Routine Animator::WaitUntilIn(std::string state, int layer) {
    if (!HasState(state, layer)) {
        Log::Error("The animator of " + Name() + " has no state " + state + " to wait for; the game goes on.", Name());
        co_return;
    }
    while (IsActiveAndEnabled() && !IsIn(state, layer))
        co_await NextFrame();
}

Routine Animator::WaitWhileIn(std::string state, int layer) {
    while (IsActiveAndEnabled() && IsIn(state, layer))
        co_await NextFrame();
}

// --- Its clock ---

double Animator::Clock() const {
    // With 2 seconds on the clock, set 1 second ago at speed 0.5, it is 2.5 now. A stopped clock
    // keeps its value.
    return _isRunning ? _clock + (GameTime::ExactNow() - _clockSetAt) * _speed : _clock;
}

// To be called before the speed changes, or the clock stops or runs: what has passed until now counts at the old speed.
void Animator::SetClock() {
    // In this order: with `_clockSetAt` moved first, the time since the last setting would be
    // lost.
    _clock = Clock();
    _clockSetAt = GameTime::ExactNow();
}

void Animator::Resume() {
    // Before `_isRunning` is set, so that the pause does not count.
    SetClock();
    _isRunning = true;
    // The list may be longer than the controller has layers; the rest stays asleep.
    std::fill_n(_isAwake.begin(), LayerCount(), true);
    awake.Add(*this);
}

void Animator::Halt() {
    // Before `_isRunning` is cleared, so that the time up to now is kept.
    SetClock();
    _isRunning = false;
    awake.Remove(*this);
}

void Animator::Enabled() {
    Resume();
}

void Animator::ObjectDeactivated() {
    std::ranges::fill(_triggers, Trigger::Off);
    StartOver();
}

// Puts each layer into its entry state without showing it. As the turn grows, the behaviours of
// that state are entered in the layer's next step, even if it was in the same state before.
void Animator::StartOver() {
    for (int i = 0; i < LayerCount(); i++) {
        LeaveBehaviours(i);
        Enter(i, {_prepared->Layers()[i].EntryState, Clock()}, BeforeStart);
    }
}

void Animator::Enter(int index, const Shown& next, double heard) {
    Layer& layer = _layers[index];
    // `next` may be `Coming` itself, as in MoveOn, so it has to be copied before `Coming` is
    // cleared.
    layer.Now = next;
    layer.Coming = {};
    layer.Heard = heard;
    layer.Turn++;
}

// --- Each frame ---

bool Animator::Step(bool looksAtTriggers) {
    // What it calls may replace it.
    auto controller = _prepared;
    // The flag is taken only by a step that looks at triggers; Advance leaves it for the frame.
    bool looksEverywhere = looksAtTriggers && std::exchange(_hasNewTrigger, false);
    for (int i = 0; i < LayerCount(); i++) {
        if (looksEverywhere || _isAwake[i])
            StepLayer(i, looksAtTriggers);
    }
    // All layers have had their chance to use the triggers.
    std::ranges::replace(_triggers, Trigger::Used, Trigger::Off);
    // Code called in this step may have set a trigger, which needs another frame even if all
    // layers rest.
    return _hasNewTrigger || Lists::Contains(_isAwake, true);
}

void Animator::StepLayer(int index, bool looksAtTriggers) {
    // If a behaviour or an event plays another state, the turn differs and the new state is not
    // moved on from in the same step.
    uint32_t turn = _layers[index].Turn;
    bool isNew = EnterBehaviours(index);
    CallEvents(index);
    // Only one change a frame: code that waits for a state must see it, however short it is.
    if (_layers[index].Turn == turn && MoveOn(index, looksAtTriggers)) {
        EnterBehaviours(index);
        CallEvents(index);
    } else if (!isNew) {
        // Works on a copy, because a behaviour may set another controller, which empties the
        // layer's list. Behaviours that were entered in this step get their first EachFrame in a
        // later one.
        for (const auto& behaviour : std::vector(_layers[index].Behaviours))
            Guarded(Name(), [&] { behaviour->EachFrame(*this); });
    }
    // Cleared first, as ShowLayer and the code it runs may set it again. A layer without states is
    // left asleep.
    _isAwake[index] = false;
    ShowLayer(index);
    // What has just changed looks at waiting triggers in the next frame.
    if (_layers[index].Turn != turn)
        _isAwake[index] = true;
}

bool Animator::EnterBehaviours(int index) {
    if (_layers[index].EnteredTurn == _layers[index].Turn)
        return false;
    LeaveBehaviours(index);
    const auto* state = StateOf(index);
    if (!state)
        return false;
    // Noted before the calls below: if one of them plays another state, the turn moves past this
    // number and the next step enters that state's behaviours.
    _layers[index].EnteredTurn = _layers[index].Turn;
    std::vector<Ptr<StateBehaviour>> entered;
    // Each entry works with copies, so that what a behaviour keeps in its fields does not reach
    // the controller's own.
    for (const auto& behaviour : state->Behaviours)
        entered.push_back(Values::CopyRecord(behaviour.Get()).As<StateBehaviour>());
    _layers[index].Behaviours = entered;
    for (const auto& behaviour : entered)
        Guarded(Name(), [&] { behaviour->Entered(*this); });
    return true;
}

void Animator::LeaveBehaviours(int index) {
    // The list is emptied before the calls, so a behaviour that sets another controller while
    // leaving is not left twice.
    for (const auto& behaviour : std::exchange(_layers[index].Behaviours, {}))
        Guarded(Name(), [&] { behaviour->Left(*this); });
}

void Animator::CallEvents(int index) {
    const auto* state = StateOf(index);
    if (!state)
        return;
    uint32_t turn = _layers[index].Turn;
    double until = Clock() - _layers[index].Now.Since + Rounding;
    // Noted before anything is sent, so that a step from within an event does not send the same
    // ones again.
    double from = std::exchange(_layers[index].Heard, until);
    for (const auto& pose : state->Poses) {
        auto clip = _prepared->Clips()[pose.Clip];
        // Of the rounds that have ended within a long frame, only the last one is made up for.
        double rounds = state->Loops && clip->Length > 0 ? std::floor(until / clip->Length) : 0;
        // In a loop of 2 seconds, going from 3.9 to 4.1 sends round 1 from 1.9 to 2.1 and round 2
        // from -0.1 to 0.1. So both an event at 1.95 and one at 0 are called.
        for (double round = std::max(rounds - 1, 0.0); round <= rounds; round++) {
            double start = round * clip->Length;
            clip->SendEvents(Object(), from - start, until - start, [&] { return _layers[index].Turn == turn; });
        }
    }
}

// The first transition in the list whose trigger is not off wins. `Used` still counts as set,
// which lets a higher layer follow a trigger that a lower one has taken in this step.
int Animator::UseTrigger(const std::vector<AnimatorController::Transition>& transitions) {
    for (auto [trigger, state] : transitions) {
        if (_triggers[trigger] == Trigger::Off)
            continue;
        _triggers[trigger] = Trigger::Used;
        return state;
    }
    return -1;
}

// A state's own transitions go before those of its layer, and both before the end of its clip.
Animator::Shown Animator::FindNext(int index, const AnimatorController::State& state, bool looksAtTriggers) {
    int byTrigger = looksAtTriggers ? UseTrigger(state.Transitions) : -1;
    if (looksAtTriggers && byTrigger < 0)
        byTrigger = UseTrigger(_prepared->Layers()[index].Transitions);
    if (byTrigger >= 0)
        return {byTrigger, Clock()};
    // The next state begins at the end of this one, not at the frame that notices it. If a state
    // ends at 5 and the frame comes at 5.02, the next is already 0.02 seconds in, so chains of
    // states do not fall behind.
    double end = _layers[index].Now.Since + state.Length;
    if (state.NextState < 0 || Clock() < end - Rounding)
        return {};
    // What the next state does not move stays where this one has brought it.
    ShowState(state, state.Length, 1);
    return {state.NextState, end};
}

bool Animator::MoveOn(int index, bool looksAtTriggers) {
    const auto* state = StateOf(index);
    if (!state)
        return false;
    // While it blends, no other way is looked for; triggers set meanwhile wait until the new state
    // is entered.
    if (_layers[index].Coming.State < 0) {
        uint32_t turn = _layers[index].Turn;
        Shown next = FindNext(index, *state, looksAtTriggers);
        // FindNext may show the last pose, and the code this runs may have changed the state. That
        // change then stands.
        if (next.State < 0 || _layers[index].Turn != turn)
            return false;
        _layers[index].Coming = next;
        _layers[index].BlendsSince = next.Since;
        _layers[index].Blended = 0;
    }
    if (Clock() < _layers[index].BlendsSince + state->Blend - Rounding)
        return false;
    // The new state keeps the time it has run while blending. Its events were held back until now:
    // after a blend of 0.2 seconds, those from 0 to 0.2 are called in this same step.
    Enter(index, _layers[index].Coming, BeforeStart);
    return true;
}

// Decides first whether the layer stays awake: what is shown runs code, which may wake it again or fail.
void Animator::ShowLayer(int index) {
    const auto* state = StateOf(index);
    if (!state)
        return;
    Layer& layer = _layers[index];
    double now = Clock();
    if (layer.Coming.State >= 0) {
        // The old pose stays, and the new one takes over from whatever is there: each step goes its share of the way
        // that is left.
        auto part = static_cast<float>((now - layer.BlendsSince) / state->Blend);
        // With parts of 0.25 and then 0.5, the weights are 0.25 and 0.25 / 0.75 = 1/3. Of the old
        // pose 0.75 is left, then 0.75 * 2/3 = 0.5, as it should be half way.
        float weight = (part - layer.Blended) / (1 - layer.Blended);
        layer.Blended = part;
        _isAwake[index] = true;
        const auto& coming = _prepared->Layers()[index].States[layer.Coming.State];
        return ShowState(coming, coming.InClip(now - layer.Coming.Since), weight);
    }
    double time = now - layer.Now.Since;
    bool isOver = state->Loops || time >= state->Length - Rounding || _speed == 0;
    // A layer that moves what one below moves has to pose in each frame, or the lower one would
    // show through when it poses again.
    bool mustCover = _prepared->Layers()[index].Covers && !state->Poses.empty();
    _isAwake[index] = !state->ComesToRest || !isOver || mustCover;
    ShowState(*state, state->InClip(time), 1);
}

void Animator::ShowState(const AnimatorController::State& state, double time, float weight) {
    const auto& poses = state.Poses;
    if (poses.empty())
        return;
    // Without a float to choose by, the first pose stands for all.
    if (poses.size() == 1 || state.ChoosingFloat < 0)
        return ShowClip(poses.front().Clip, time, weight);

    float value = _floats[state.ChoosingFloat];
    // Finds the first pose above the value; they are sorted, as they come from a map. Below the
    // first and from the last on, one clip is shown alone. With poses at 0 and 10 and a value of
    // 2.5, the first is shown at the full weight and the second over it at 0.25 of that.
    auto next = std::ranges::upper_bound(poses, value, {}, &AnimatorController::Pose::At);
    if (next == poses.begin() || next == poses.end())
        return ShowClip((next == poses.begin() ? poses.front() : poses.back()).Clip, time, weight);
    auto [from, clip] = *std::prev(next);
    auto controller = _prepared;
    ShowClip(clip, time, weight);
    // Showing the first clip may have brought in another controller, in whose lists this place
    // would mean another clip.
    if (_prepared == controller)
        ShowClip(next->Clip, time, weight * (value - from) / (next->At - from));
}

void Animator::ShowClip(int index, double time, float weight) {
    auto& binding = _bindings[index];
    const auto& clip = _prepared->Clips()[index];
    // One binding serves all states and layers that use the clip.
    if (!binding)
        binding = Make<ClipBinding>(clip, clip->Curves, Object());
    // At a rate of 10, the time 0.37 becomes 0.3. From the end of the clip on, the time is left as
    // it is, so the last pose is reached exactly.
    if (clip->Rate > 0 && time < clip->Length)
        time = std::floor(time * clip->Rate) / clip->Rate;
    // Switching objects on and off runs their code, which may bind everything anew.
    Ptr<ClipBinding>(binding)->Pose(static_cast<float>(time), weight);
}
