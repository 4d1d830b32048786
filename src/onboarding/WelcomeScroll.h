#pragma once

#include <vector>

#include "engine/SceneObject.h"

// Content of a dialog: the town crier greets a new player at the gate, and his scroll tells what waits behind it.
class WelcomeScroll : public Component {
    DESCRIBED(WelcomeScroll, Component)

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

    Ref<Rectangle> _scene;
    // The town is drawn large enough to fill any screen.
    Ref<Rectangle> _town;
    Ref<Rectangle> _herald;
    Ref<Rectangle> _sheet;
    Ref<Rectangle> _lowerRod;
    std::vector<Ref<Rectangle>> _townsfolk;
    std::vector<Ref<CanvasGroup>> _lines;

    Vector2 _heraldAtRest;
    Vector2 _lowerRodAtRest;
};
