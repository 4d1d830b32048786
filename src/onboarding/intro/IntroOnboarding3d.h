#pragma once

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"

class Button3d;

// The scroll that drops onto the table, waits for a press and bursts open.
class IntroOnboarding3d : public Component {
    DESCRIBED(IntroOnboarding3d, Component)

public:
    Event<> OnScrollIdle;
    // Never raised while the scroll moves.
    Event<> OnScrollClick;
    Event<> OnScrollAnimationFinished;

    void DropScroll() { StartRoutine(Drop()); }
    void OpenScroll() { StartRoutine(Open()); }

private:
    void Created() override;
    Routine Drop();
    Routine Open();
    void SetMouseOver(bool isOver);

    Ref<SceneObject> _scroll;
    Ref<Button3d> _scrollBtn;
    Ref<Animator> _scrollAnimator;
    Ref<MeshRenderer> _scrollMouseOver;
    Ref<SceneObject> _scrollDoinker;
    float _scrollDropLength = 0.5f;
    float _scrollOpenLength = 1.5f;

    bool _isAnimating = false;
    Tween _glow;
};
