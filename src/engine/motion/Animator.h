#pragma once

#include <memory>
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
    // It is used by one transition of each layer that waits for it in the same frame, and set until then.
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
    // Finds the objects that its clips move again, for those that came later. Layers, triggers and floats are as new.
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

protected:
    void Enabled() override;
    void Disabled() override;

private:
    Asset<AnimatorController> _controller;
    float _speed = 1;
};
