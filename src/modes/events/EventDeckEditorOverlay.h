#pragma once

#include <functional>

#include "engine/SceneObject.h"

// The rules of an event, beside the deck that is built for it.
// STAND-IN
class EventDeckEditorOverlay : public Component {
    DESCRIBED(EventDeckEditorOverlay, Component)

public:
    std::function<void()> OnHidden;

    void Show() { OnHidden(); }
};
