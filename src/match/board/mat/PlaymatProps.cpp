/*
 * Lets props on a mat answer taps and drags. A release of the pointer that is not over the
 * interface reaches `HandleTap`, where the tap props set animator triggers through `Pulse` and
 * play sounds. The drag area works each frame instead: it projects the pointer onto a plane, moves
 * an object there or shows effects from a pool filled on creation. It does nothing until
 * `InputCamera` has been set from outside.
 */
#include "match/board/mat/PlaymatProps.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "audio/timeline/PlayableDirectorController.h"
#include "base/Random.h"
#include "engine/GameTime.h"
#include "engine/draw/Camera.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "match/board/targeting/Raycasts.h"
#include "ui/controls/EventSystemUtilities.h"

DESCRIBE(PlaymatInteractableBase) {}

void PlaymatInteractableBase::OnMouseUp() {
    if (!EventSystemUtilities::IsPointerOverUi())
        HandleTap();
}

bool PlaymatInteractableBase::Pulse(const Ref<Animator>& animator, const std::string& trigger) {
    if (trigger.empty() || !animator || !animator->IsActiveAndEnabled())
        return false;
    animator->SetTrigger(trigger);
    // A trigger stays set until a transition uses it. Without the reset, a tap that the current
    // state ignores could set off the movement much later.
    StartRoutine(ResetLater(animator, trigger));
    return true;
}

// Both parameters are copies, because the routine outlives the call that started it. The animator
// may be gone after the wait.
Routine PlaymatInteractableBase::ResetLater(Ref<Animator> animator, std::string trigger) {
    co_await WaitSeconds(1);
    if (animator)
        animator->ResetTrigger(trigger);
}

// ---- Things that move at a tap ----

DESCRIBE(PMIData, Animator, TriggerName, AudioAsset, AudioFollowTransform);
DESCRIBE(PlayMatInteractableMulti, _animatorList);

void PlayMatInteractableMulti::Created() {
    StartRoutine(LoadSounds());
}

Routine PlayMatInteractableMulti::LoadSounds() {
    // `entry` refers into the list across each wait, so `_animatorList` must not be changed while
    // this runs.
    for (const PMIData& entry : _animatorList) {
        if (!entry.AudioAsset || entry.AudioAsset->GetLoadPath().empty())
            continue;
        co_await AssetBundleObject::Load({entry.AudioAsset});
        if (entry.AudioAsset->GetLoadState() == AssetObjectLoadState::Error)
            co_return;
        entry.AudioAsset->CreateNewInstance(&Object());
    }
}

void PlayMatInteractableMulti::Destroyed() {
    for (const PMIData& entry : _animatorList) {
        if (entry.AudioAsset)
            entry.AudioAsset->UnloadAsset();
    }
}

void PlayMatInteractableMulti::HandleTap() {
    // Sound and movement are independent: an entry whose sound is not loaded yet still moves, only
    // silently.
    for (const PMIData& entry : _animatorList) {
        if (entry.AudioAsset && entry.AudioAsset->GetLoadState() == AssetObjectLoadState::Loaded)
            AudioPlaybackManager::PlayGenericEvent(entry.AudioAsset->GetAssetName(), false, entry.AudioFollowTransform);
        Pulse(entry.Animator, entry.TriggerName);
    }
}

DESCRIBE(PlayMatInteractable, AudioAsset, _audioFollowTransform);

void PlayMatInteractable::Created() {
    // The list must be filled before the base method runs, since that starts loading the sounds in
    // it. The entry keeps the default trigger `OnClick`.
    _animatorList = {{.Animator = GetComponent<Animator>(),
                      .AudioAsset = AudioAsset,
                      .AudioFollowTransform = _audioFollowTransform ? _audioFollowTransform : &Transform()}};
    PlayMatInteractableMulti::Created();
}

DESCRIBE(WeightedTriggerData, WeightValue, TriggerName, AudioAsset, AudioFollowTransform);
DESCRIBE(PlaymatInteractableRandom, _animator, _triggerData);

void PlaymatInteractableRandom::HandleTap() {
    const WeightedTriggerData* chosen = Pick();
    // The sound plays only if the animator took the trigger, unlike in `PlayMatInteractableMulti`.
    if (chosen && Pulse(_animator, chosen->TriggerName) && chosen->AudioAsset)
        AudioPlaybackManager::PlayFxSfxAudio(chosen->AudioAsset->GetAssetName(), 0, chosen->AudioFollowTransform);
}

// Draws a lot below the total and takes weights off it until it turns negative. With weights 1, 3
// and 0 the total is 4: lot 0 picks the first entry, lots 1 to 3 the second, and the third is
// never picked. Negative weights count as 0. The result points into `_triggerData`.
const WeightedTriggerData* PlaymatInteractableRandom::Pick() const {
    int totalWeight = 0;
    for (const WeightedTriggerData& entry : _triggerData)
        totalWeight += std::max(entry.WeightValue, 0);
    int lot = Random::Below(totalWeight);
    for (const WeightedTriggerData& entry : _triggerData) {
        lot -= std::max(entry.WeightValue, 0);
        if (lot < 0)
            return &entry;
    }
    return nullptr;
}

// ---- Areas to drag over ----

DESCRIBE(PlayMatDragInput, _dragType, _draggableObject, _enabledOnlyWhenDragging, _instanceTemplate, _maxInstances,
         _createDelaySeconds);

void PlayMatDragInput::Created() {
    if (_dragType == PlaymatDragInputType::DragFollow || !_instanceTemplate)
        return;
    // The template is only copied from. It is switched off first so that the copies start
    // inactive, which marks them as free for `Spawn`.
    _instanceTemplate->SetActive(false);
    for (int i = 0; i < _maxInstances; i++) {
        Ref<SceneObject> copy = SceneObject::Copy(*_instanceTemplate, Object().Parent().Get());
        auto directors = copy->GetComponentsInChildren<Director>(Inactive::Include);
        auto controller = Make<PlayableDirectorController>(
            directors, copy->GetComponentsInChildren<ParticleSystem>(Inactive::Include));
        // This gives the instance back to the pool once its effect has ended. The object may
        // already be destroyed by then.
        controller->OnReadyForCleanup.Add([copy](auto&) {
            if (copy)
                copy->SetActive(false);
        });
        _instances.push_back({copy, controller, AudioPlaybackManager::LoadPlayableDirectorsAudio(directors)});
    }
}

void PlayMatDragInput::Destroyed() {
    for (const InstanceData& instance : std::exchange(_instances, {})) {
        instance.Controller->Stop();
        instance.Sounds->Unload();
    }
}

void PlayMatDragInput::EachFrame() {
    bool isDragging = _allowDrag && (Mouse::IsHeld(MouseButton::Left) || Touches::Count() > 0) && InputCamera;
    bool follows = isDragging && _dragType != PlaymatDragInputType::CreateInstances && _draggableObject;
    // Without `_enabledOnlyWhenDragging` the object stays visible where the drag left it; with it,
    // it shows only while it follows.
    if (_draggableObject && (follows || _enabledOnlyWhenDragging))
        _draggableObject->SetActive(follows);
    if (!isDragging)
        return;

    // A touch takes precedence over the mouse, and of several touches the first counts.
    Vector2 pointer = Touches::Count() > 0 ? Touches::All().front().Position : Mouse::Position();
    // The plane is level and lies at the height of this object, so the point does not depend on
    // the collider's shape.
    Vector3 point = RaycastToVirtualPlane(InputCamera.Get(), pointer, Vector3::Up, Transform().Position());
    if (follows)
        _draggableObject->Transform().SetPosition(point);
    // In `DragFollow` mode this is reached too, but the pool is empty and `Spawn` returns at once.
    if (GameTime::Now() - _lastInstanceTime >= _createDelaySeconds)
        Spawn(point);
}

void PlayMatDragInput::Spawn(const Vector3& point) {
    auto free = std::ranges::find_if(_instances, [](const auto& instance) { return !instance.Obj->IsActiveSelf(); });
    // With all instances in use nothing is shown and the time is not noted, so the next frame of
    // the drag tries again.
    if (free == _instances.end())
        return;
    free->Obj->Transform().SetPosition(point);
    free->Obj->SetActive(true);
    free->Controller->Play();
    _lastInstanceTime = GameTime::Now();
}
