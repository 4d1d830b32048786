/*
 * Starts an animation later the further back its object stands among its siblings.
 */
#include "ui/display/InTurn.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/motion/Animator.h"

DESCRIBE(InTurn) {
    PROPERTIES(_apart, _perRow, _last);
}

void InTurn::Enabled() {
    Ref<Animator> animator = GetComponent<Animator>();
    // With three per row, sibling 7 has place 2 and starts at -0.3.
    const int place = std::min(Object().SiblingIndex() / _perRow, _last);
    animator->Play("Enter", Animator::AnyLayer, -_apart * static_cast<float>(place));
}
