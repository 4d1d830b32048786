#pragma once

#include "engine/ui/CanvasGroup.h"

// A highlight of a control and whether it is shown. The flag keeps a fade from starting anew.
namespace HighlightFade {

// Nothing when there is no graphic or it is as wanted already.
void Show(const Ref<CanvasGroup>& graphic, bool& isShown, bool show, bool immediate = false);

}  // namespace HighlightFade
