#pragma once

#include <string>
#include <vector>

#include "base/Enum.h"
#include "engine/SceneObject.h"
#include "engine/motion/StateBehaviour.h"

class SoundClip;

// Turns its object so that it faces another one, perhaps only about one axis.
class LookAtTransform : public Component {
    DESCRIBED(LookAtTransform, Component)

public:
    NESTED_ENUM(AxisType, int32_t, None, X, Y, Z);

    Ref<::Transform> LookAt;
    // Along this axis the target counts as being where this object is.
    AxisType RestrictDirection = AxisType::None;

private:
    void EachFrame() override;
};

// Takes others along that lie elsewhere in the tree.
class FollowTransform : public Component {
    DESCRIBED(FollowTransform, Component)

public:
    std::vector<Ref<::Transform>> Followers;
    // Moves the followers now, as every frame does.
    void UpdateFollowers();

private:
    void Created() override { UpdateFollowers(); }
    void EachFrame() override { UpdateFollowers(); }
};

// Lets the camera beside it order transparent objects by their depth in the view.
class ForceOrthographicSortMode : public Component {
    DESCRIBED(ForceOrthographicSortMode, Component)

private:
    void FirstFrame() override;
};

// In a state of an animator: sets triggers after a time that is drawn anew whenever the state is entered.
class AnimatorStateRandomTimeTrigger : public StateBehaviour {
    DESCRIBED(AnimatorStateRandomTimeTrigger, StateBehaviour)

public:
    float MinTimeSeconds = 0;
    float MaxTimeSeconds = 0;
    std::vector<std::string> TriggerNames;

    void Entered(Animator& animator) override;
    void EachFrame(Animator& animator) override;

private:
    float _randomWaitTime = 0;
    float _startFrameTime = 0;
    bool _triggered = false;
};

// A sound that is heard while its object is active, and only once however many objects ask for it.
class PlayWhileActive : public Component {
    DESCRIBED(PlayWhileActive, Component)

private:
    void Enabled() override;
    void Disabled() override;

    std::string _fxSfxName;
    uint32_t _contentPackIndex = 0;
};

// Plays one clip, also a looping one, and then switches its object off.
class SoundFX : public Component {
    DESCRIBED(SoundFX, Component)

public:
    void Play(const Asset<SoundClip>& clip, bool loop);
    void DisableSoundFX();

private:
    void Created() override;
    Routine DisableAfter(float seconds);

    Ref<SoundSource> audioSource;
    RoutineHandle _disabling;
};
