/*
 * Brings a highlight to the wanted state by a fade or at once. The caller's flag holds the goal,
 * not what is visible yet, so it changes before the fade begins.
 */
#include "ui/controls/HighlightFade.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"

void HighlightFade::Set(const Ref<CanvasGroup>& graphic, bool& isShown, bool isWanted, Speed speed) {
    constexpr float Seconds = 0.3f;
    if (!graphic || isShown == isWanted)
        return;
    isShown = isWanted;
    Tween::StopAll(graphic->Object());
    float alpha = isWanted ? 1 : 0;
    if (speed == Speed::AtOnce) {
        graphic->SetAlpha(alpha);
        graphic->Object().SetActive(isWanted);
        return;
    }
    // The object has to be active while it fades either way, so it is switched on before a fade-in
    // and off only after a fade-out.
    if (isWanted)
        graphic->Object().SetActive(true);
    Tween::Alpha(*graphic, alpha,
                 {.From = 1 - alpha, .Seconds = Seconds, .Curve = Curve::EaseIn, .OnEnd = [graphic, isWanted] {
                      if (!isWanted)
                          graphic->Object().SetActive(false);
                  }});
}
