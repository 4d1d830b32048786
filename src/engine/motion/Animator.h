#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/motion/AnimatorController.h"

class ClipBinding;

// Where a layer of an animator is. Texts live as long as the controller.
struct AnimatorStateInfo {
    // Empty when the layer has no states.
    std::string_view Name;
    // "Layer.State".
    std::string_view FullName;
    int32_t Hash = 0;
    bool Loops = false;
    // 1 when the clip has been played once; goes on above it.
    float NormalisedTime = 0;
};

// Moves an object and what lies below it as a controller tells. Play is reported by `Current` at once; triggers are
// looked at, poses shown, and behaviours and events called in the frame's step for animators. While a layer blends over
// to another state, the old one is the current one.
//
// When its object becomes inactive, all layers go back to their entry states and all triggers are reset; one that is
// set while it is inactive waits.
class Animator : public Component {
    DESCRIBED(Animator, Component)

public:
    const Asset<AnimatorController>& Controller() const { return _controller; }
    // Starts anew with another one.
    void SetController(Asset<AnimatorController> controller);

    static constexpr int AnyLayer = -1;
    // By short or full name or by hash; the layer is the first that has the state unless given. An unknown state is
    // logged and changes nothing.
    void Play(std::string_view state, int layer = AnyLayer, float normalisedTime = 0);
    void Play(int32_t stateHash, int layer = AnyLayer, float normalisedTime = 0);
    // Stays set until a frame in which transitions wait for the trigger: one of each layer then uses it.
    void SetTrigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    float Float(std::string_view name) const;
    void SetFloat(std::string_view name, float value);

    float Speed() const { return _speed; }
    void SetSpeed(float speed);
    // Everything stays as it is until the next Play.
    void StopPlayback();
    // Moves on at once, besides the frame; by 0 it shows what was played in this call.
    void Advance(float seconds);
    // Looks anew for what its clips move, because some may have come later. Layers, triggers and floats are as new.
    void Rebind();

    int LayerCount() const;
    const std::string& LayerName(int layer) const;
    // -1 when there is none.
    int FindLayer(std::string_view name) const;
    bool HasState(std::string_view name, int layer = AnyLayer) const;
    AnimatorStateInfo Current(int layer = 0) const;
    bool IsIn(std::string_view state, int layer = 0) const;

    // What a layer is showing now.
    std::vector<Ptr<AnimationClip>> PlayingClips(int layer = 0) const;
    // Of the first clip whose name ends so; 0 without one.
    float ClipLength(std::string_view nameEnding) const;

    // For routines: until a layer is in a state, or has left it. They end with an error line when there is no such
    // state, and silently when the animator is gone or inactive.
    Routine WaitUntilIn(std::string state, int layer = 0);
    Routine WaitWhileIn(std::string state, int layer = 0);

    // The engine calls it in each frame.
    static void AdvanceAll();

protected:
    void Enabled() override;
    void Disabled() override { Halt(); }
    void ObjectDeactivated() override;
    void FieldsWritten() override;

private:
    struct Shown {
        // -1 = none.
        int State = -1;
        // When it began, on the animator's clock.
        double Since = 0;
    };
    struct Layer {
        Shown Now;
        // What it is blending over to, since when, and how far it has come.
        Shown Coming;
        double BlendsSince = 0;
        float Blended = 0;
        // Events up to so many seconds after the state began have been called.
        double Heard = 0;
        // Grows with each change of state.
        uint32_t Turn = 0;
        // For which turn the behaviours were entered.
        uint32_t EnteredTurn = 0;
        std::vector<Ptr<StateBehaviour>> Behaviours;
    };
    enum class Trigger : uint8_t { Off, Set, Used };

    const AnimatorController& Prepared() const;
    const AnimatorController::State* StateOf(int layer) const;
    template <class Fits>
    void PlayFirst(int layer, float normalisedTime, std::string_view name, Fits fits);
    int FindOrLog(int index, std::string_view what, std::string_view name) const;

    // Seconds that have passed for it, at its speed.
    double Clock() const;
    void SetClock();
    void Resume();
    void Halt();
    void StartOver();
    void Enter(int layer, const Shown& next, double heard);

    // Moves on by a frame. False when everything has come to rest.
    bool Step(bool looksAtTriggers);
    void StepLayer(int layer, bool looksAtTriggers);
    // False when the layer stays in its state.
    bool MoveOn(int layer, bool looksAtTriggers);
    // Where a trigger or the end of its clip leads it.
    Shown FindNext(int layer, const AnimatorController::State& state, bool looksAtTriggers);
    int UseTrigger(const std::vector<AnimatorController::Transition>& transitions);
    void CallEvents(int layer);
    // False when they were entered before.
    bool EnterBehaviours(int layer);
    void LeaveBehaviours(int layer);
    void ShowLayer(int layer);
    void ShowState(const AnimatorController::State& state, double time, float weight);
    void ShowClip(int clip, double time, float weight);

    Asset<AnimatorController> _controller;
    float _speed = 1;

    // The controller that all below belongs to. Lists by layer never shrink: what a layer calls may replace it.
    Asset<AnimatorController> _prepared;
    std::vector<Layer> _layers;
    // Layers with something to do; the others cost nothing.
    std::vector<char> _isAwake;
    std::vector<Trigger> _triggers;
    bool _hasNewTrigger = false;
    std::vector<float> _floats;
    // By clip; made when it is first shown.
    std::vector<Ptr<ClipBinding>> _bindings;

    double _clock = 0;
    double _clockSetAt = 0;
    bool _isRunning = false;
};
