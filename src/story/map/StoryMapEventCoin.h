#pragma once

#include <functional>
#include <string>

#include "config/modes/Campaign.h"
#include "engine/Asset.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "ui/display/Button3d.h"

class AnimatorController;

// An event of a chapter on the map. For a dialogue it is tossed out of sight and comes down in the window, where it
// shows who speaks. The coins of hidden events, and that of the chapter itself, are only ever seen in dialogues.
class StoryMapEventCoin : public Component {
    DESCRIBED(StoryMapEventCoin, Component)

public:
    Event<> OnCoinPressed;
    Event<> OnCoinPointerEnter;
    Event<> OnCoinGamepadSelected;
    // Raised only when the coin comes back from a dialogue.
    Event<> OnCoinLandedOnMap;

    void Initialize(const ChapterEvent& chapterEvent, bool isEventComplete, const Vector3& worldPosition,
                    bool isPuzzle);
    void InitializeChapterCoin();

    // A coin that is not for the map calls back at once.
    using Done = std::function<void()>;
    void StartMapIntroAnimation(Done onAnimationComplete);
    void StartMapOutroAnimation(Done onAnimationComplete);
    void StartMapToModalAnimation();
    void StartModalToMapAnimation();
    void SetModalCoinHolderTransform(SceneObject& destination) { _modalDestinationTransform = &destination; }

    void UpdateImage(const std::string& imageName);
    void UpdateCompletedUi(bool isEventComplete);
    void ShowCoinPressed();
    void ShowCoinHover();

    bool IsVisibleOnMap() const;
    bool IsVisibleInUI() const;
    // On its way to or from the map.
    bool IsMoving() const;
    bool CanUserInteract() const { return Object().IsActiveSelf() && !_button3d->IsDisableOverride(); }
    Ref<Selectable> GetSelectable() const { return _button3d->GetSelectable(); }

private:
    void Created() override;
    void Enabled() override;

    void ShowCoinAtRest();
    void SetAnimTrigger(std::string_view triggerName);
    void BeginMove();
    void ComeHome();
    void LayOnMap();
    Routine EnterMap(Done done);
    Routine ExitMap(Done done);
    Routine FlyToModal();
    Routine FlyToMap();
    Routine CallAfter(RoutineHandle move, Done done);

    void TryLoadImage();
    Routine LoadPendingCoinImage();
    // None shows the picture for what is missing.
    void ShowTexture(const Asset<Texture>& texture);

    Ref<Button3d> _button3d;
    Ref<MeshRenderer> _coinImage;
    Ref<SceneObject> _incompleteFx;
    Ref<SceneObject> _hoverFx;
    Ref<SceneObject> _puzzleFrame;
    Ref<SceneObject> _steam;
    Ref<Animator> _animator;
    Asset<AnimatorController> _mapCoinAnimatorController;
    Asset<AnimatorController> _modalOnlyCoinAnimatorController;
    std::string _clickSound = "ui_button_1";
    std::string _hoverSound = "MouseOverBtn";
    float _modalToMapSmoothDuration = 0.75f;

    bool _isModalOnlyCoin = false;
    bool _isEventComplete = false;
    Vector3 _mapWorldPosition;
    // A coin has the size and turn of its parent, on the map as in the dialogue.
    Ref<SceneObject> _3dTransformParent;
    Ref<SceneObject> _modalDestinationTransform;
    RoutineHandle _move;
    RoutineHandle _return;

    std::string _imageName;
    bool _isImagePending = false;
    RoutineHandle _imageLoadCoroutine;
};
