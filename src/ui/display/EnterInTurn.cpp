/*
 * Plays the "Enter" state with a delay that grows with the sibling index.
 */
#include "ui/display/EnterInTurn.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/motion/Animator.h"

DESCRIBE(EnterInTurn) {
    PROPERTIES(_apart, _perRow, _last);
}

void EnterInTurn::Enabled() {
    Ref<Animator> animator = GetComponent<Animator>();
    const int place = std::min(Object().SiblingIndex() / _perRow, _last);
    // A negative start time delays the clip: at 0.15 apart, place 3 waits 0.45 of it.
    animator->Play("Enter", Animator::AnyLayer, -_apart * static_cast<float>(place));
}
