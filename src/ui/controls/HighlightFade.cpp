#include "ui/controls/HighlightFade.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"

void HighlightFade::Show(const Ref<CanvasGroup>& graphic, bool& isShown, bool show, bool immediate) {
    constexpr float Seconds = 0.3f;
    if (!graphic || isShown == show)
        return;
    isShown = show;
    Tween::StopAll(graphic->Object());
    float alpha = show ? 1 : 0;
    if (immediate) {
        graphic->SetAlpha(alpha);
        graphic->Object().SetActive(show);
        return;
    }
    if (show)
        graphic->Object().SetActive(true);
    Tween::Alpha(*graphic, alpha,
                 {.From = 1 - alpha, .Seconds = Seconds, .Curve = Curve::EaseIn, .OnEnd = [graphic, show] {
                      if (!show)
                          graphic->Object().SetActive(false);
                  }});
}
