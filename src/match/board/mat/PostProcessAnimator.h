#pragma once

#include "engine/draw/PostProcessing.h"
#include "engine/motion/Tween.h"

// Fades a camera's post-processing in, up to the values that it was given in the scene, and out again.
class PostProcessAnimator : public Component {
    DESCRIBED(PostProcessAnimator, Component)

public:
    void FadeIn();
    void FadeOut();
    // From `FadeIn` to the end of a fade-out.
    bool IsActive() const { return ppBehaviour && ppBehaviour->IsEnabled(); }

private:
    void Created() override;
    void Fade(float to, TweenOptions<float> options, const std::string& animatorState);
    void Show(float strength);

    Ref<PostProcessing> ppBehaviour;
    Ref<Animator> FXAnimation;
    std::string FadeInAnimationStateName;
    std::string FadeOutAnimationStateName;
    float fadeInTime = 1;
    float fadeOutTime = 1;

    PostProcessing::Settings _full;
    Tween _fading;
};
