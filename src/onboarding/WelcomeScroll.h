#pragma once

#include <vector>

#include "engine/SceneObject.h"

class CanvasGroup;
class Rectangle;

// Content of a dialog: the town crier greets a new player at the gate, and his scroll tells what waits behind it.
class WelcomeScroll : public Component {
    DESCRIBED(WelcomeScroll, Component)

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

    Ref<Rectangle> _scene;
    Ref<Rectangle> _herald;
    std::vector<Ref<Rectangle>> _townsfolk;
    std::vector<Ref<CanvasGroup>> _lines;

    Vector2 _ground;
};
