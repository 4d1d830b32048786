#pragma once

#include <vector>

#include "engine/SceneObject.h"
#include "engine/draw/Sprite.h"

// Scales something that lies on the ground so that it fills the main camera's view, whatever the screen's shape.
class MenuBackdrop : public Component {
    DESCRIBED(MenuBackdrop, Component)

private:
    void LateFrame() override;

    // At scale 1.
    Vector2 _size{19.2f, 10.8f};
};

// A layer of a drawing that shifts with the pointer, the more the nearer it is.
class PointerShift : public Component {
    DESCRIBED(PointerShift, Component)

private:
    void Created() override { _rest = Transform().LocalPosition(); }
    void LateFrame() override;

    // How far the layer shifts while the pointer moves from one edge of the screen to the other.
    float _reach = 0.1f;

    Vector3 _rest;
};

// Shows the picture that the player has chosen for the menus.
class ChosenMenuBackground : public Component {
    DESCRIBED(ChosenMenuBackground, Component)

private:
    void Created() override;
    void Enabled() override { ShowChosen(); }
    void Destroyed() override;
    void ShowChosen();
    void Show(const Asset<Sprite>& picture);

    Ref<SpriteRenderer> _picture;
    // In place of the default picture.
    Ref<Animator> _lampTown;

    int32_t _handlerId = 0;
    RoutineHandle _loading;
};

// For developers: steps an image through other pictures. In reserve.
class MenuBackgroundHandler : public Component {
    DESCRIBED(MenuBackgroundHandler, Component)

public:
    void HandleMenuBackgroundImageCheat(bool setting);

private:
    void FirstFrame() override;

    std::vector<Asset<Sprite>> _alternateBackgrounds;

    Asset<Sprite> _originalBackground;
    // -1 for the original one.
    int _currentBackground = -1;
};
