#pragma once

#include "assets/AssetBundleObject.h"
#include "engine/input/Collider.h"

class PlayableDirectorController;
class TimelineAudioAssetReceiptHelper;

// Something on a mat that answers the pointer, beside its collider. Props know nothing of the match.
class PlaymatInteractableBase : public Component, public MouseHandler {
    DESCRIBED(PlaymatInteractableBase, Component)

public:
    Ref<Camera> InputCamera;

protected:
    // Not called for presses that end over a window.
    virtual void HandleTap() {}
    // Sets the trigger for a second. False when the animator cannot play.
    bool Pulse(const Ref<Animator>& animator, const std::string& trigger);

private:
    // Also off the prop, if the press began on it.
    void OnMouseUp() final;
    Routine ResetLater(Ref<Animator> animator, std::string trigger);
};

// One movement of a prop, and its sound.
struct PMIData {
    DESCRIBED(PMIData)

    Ref<::Animator> Animator;
    std::string TriggerName = "OnClick";
    // A template that brings the sound of its own name.
    Ptr<AssetBundleObject> AudioAsset;
    Ref<Transform> AudioFollowTransform;
};

// Several things that all move at a tap.
class PlayMatInteractableMulti : public PlaymatInteractableBase {
    DESCRIBED(PlayMatInteractableMulti, PlaymatInteractableBase)

protected:
    void Created() override;

    std::vector<PMIData> _animatorList;

private:
    void Destroyed() override;
    void HandleTap() override;
    Routine LoadSounds();
};

// One thing, moved by the animator beside it.
class PlayMatInteractable : public PlayMatInteractableMulti {
    DESCRIBED(PlayMatInteractable, PlayMatInteractableMulti)

private:
    void Created() override;

    Ptr<AssetBundleObject> AudioAsset;
    Ref<::Transform> _audioFollowTransform;
};

struct WeightedTriggerData {
    DESCRIBED(WeightedTriggerData)

    int WeightValue = 0;
    std::string TriggerName = "OnClick";
    Ptr<AssetBundleObject> AudioAsset;
    Ref<Transform> AudioFollowTransform;
};

// One thing with several answers, of which chance picks one by weight.
class PlaymatInteractableRandom : public PlaymatInteractableBase {
    DESCRIBED(PlaymatInteractableRandom, PlaymatInteractableBase)

private:
    void HandleTap() override;
    const WeightedTriggerData* Pick() const;

    Ref<Animator> _animator;
    std::vector<WeightedTriggerData> _triggerData;
};

ENUM(PlaymatDragInputType, int32_t, DragFollow, CreateInstances, All);

// An area in which something follows the held pointer, or small effects are left behind it.
class PlayMatDragInput : public PlaymatInteractableBase {
    DESCRIBED(PlayMatDragInput, PlaymatInteractableBase)

private:
    struct InstanceData {
        Ref<SceneObject> Obj;
        Ptr<PlayableDirectorController> Controller;
        Ptr<TimelineAudioAssetReceiptHelper> Sounds;
    };

    void Created() override;
    void EachFrame() override;
    void Destroyed() override;
    void OnMouseEnter() override { _allowDrag = true; }
    void OnMouseExit() override { _allowDrag = false; }
    void Spawn(const Vector3& point);

    PlaymatDragInputType _dragType = PlaymatDragInputType::DragFollow;
    Ref<SceneObject> _draggableObject;
    bool _enabledOnlyWhenDragging = false;
    Ref<SceneObject> _instanceTemplate;
    int _maxInstances = 0;
    float _createDelaySeconds = 1;

    bool _allowDrag = false;
    float _lastInstanceTime = 0;
    // Inactive instances are free to be shown again.
    std::vector<InstanceData> _instances;
};
