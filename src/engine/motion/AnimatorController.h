#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Asset.h"
#include "engine/motion/AnimationClip.h"
#include "engine/motion/StateBehaviour.h"

// What an animator can do: layers with states, the clips that these show, and what leads from one to the next. Lies in
// `content/animators/`; docs/animation.md tells how to write one.
//
// States, clips, triggers and floats are named by their places in the lists below.
class AnimatorController : public LoadedAsset {
    DESCRIBED(AnimatorController, LoadedAsset)

public:
    struct Transition {
        int Trigger;
        int ToState;
    };
    // A clip that is shown alone when the float that chooses has this value.
    struct Pose {
        float At;
        int Clip;
    };
    struct State {
        std::string Name;
        // "Layer.State".
        std::string FullName;
        int32_t Hash;
        float Length;
        bool Loops;
        // Seconds in which what follows takes over.
        float Blend;
        // The state that follows at its end; -1 = it stays.
        int NextState;
        std::vector<Transition> Transitions;
        std::vector<Pose> Poses;
        // The float that chooses between several poses; -1 = none.
        int ChoosingFloat;
        std::vector<Ptr<StateBehaviour>> Behaviours;
        // Once its clip has been shown to the end, nothing changes any more.
        bool ComesToRest;

        // The clip's time so many seconds after the state began.
        double InClip(double seconds) const;
    };
    struct Layer {
        std::string Name;
        int EntryState;
        std::vector<State> States;
        // From any state.
        std::vector<Transition> Transitions;
        // Moves what a layer below it moves, too, and lies over that.
        bool Covers;
    };
    struct NamedFloat {
        std::string Name;
        float InitialValue;
    };

    const std::vector<Layer>& Layers() const { return _layers; }
    const std::vector<Ptr<AnimationClip>>& Clips() const { return _clips; }
    const std::vector<std::string>& Triggers() const { return _triggers; }
    const std::vector<NamedFloat>& Floats() const { return _floats; }

    // All answer -1 when there is none.
    int FindLayer(std::string_view name) const;
    int FindTrigger(std::string_view name) const;
    int FindFloat(std::string_view name) const;
    int FindClip(std::string_view name) const;

private:
    friend class ControllerFile;

    std::vector<std::string> _triggers;
    std::vector<NamedFloat> _floats;
    std::vector<Layer> _layers;
    std::vector<Ptr<AnimationClip>> _clips;
};

// States and triggers that code waits for or sets. A controller of this path that lacks one is logged as it is loaded:
// code that waits for a state which never comes would wait for ever. Stands as a static object in a `.cpp` file:
//
//     static const AnimatorNeeds needs("arena/Coin", {"EndWinIdle", "EndNoWinIdle"}, {"StartEndWin", "StartEndNoWin"});
class AnimatorNeeds {
public:
    AnimatorNeeds(std::string controller, std::initializer_list<std::string> states,
                  std::initializer_list<std::string> triggers = {});
    AnimatorNeeds(const AnimatorNeeds&) = delete;

    const std::string Controller;
    const std::vector<std::string> States;
    const std::vector<std::string> Triggers;

    static const std::vector<const AnimatorNeeds*>& All();
};
