#pragma once

#include "engine/ui/CanvasGroup.h"

// A highlight of a control and whether it is shown. The flag keeps a fade from starting anew.
namespace HighlightFade {

enum class Speed { Fade, AtOnce };
// Does nothing when there is no graphic, or when it is as wanted already.
void Set(const Ref<CanvasGroup>& graphic, bool& isShown, bool isWanted, Speed speed = Speed::Fade);
inline void Show(const Ref<CanvasGroup>& graphic, bool& isShown) {
    Set(graphic, isShown, true);
}
inline void Hide(const Ref<CanvasGroup>& graphic, bool& isShown) {
    Set(graphic, isShown, false);
}

}  // namespace HighlightFade
