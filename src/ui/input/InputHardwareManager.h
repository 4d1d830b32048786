#pragma once

#include <vector>

#include "ui/input/GamepadMappings.h"
#include "ui/input/GamepadSpriteSetData.h"

// Lets buttons and texts show the pictures of the gamepad while the player uses one, and their usual looks otherwise.
class InputHardwareManager {
public:
    class IGamepadActionUi {
    public:
        virtual ~IGamepadActionUi() = default;
        virtual void RestoreDefaultSprite() = 0;
        virtual void SetSprite(const Asset<Sprite>& sprite) = 0;
        virtual GamepadInput::ActionType GetActionType() const = 0;
    };
    class IGamepadActionText {
    public:
        virtual ~IGamepadActionText() = default;
        virtual void RestoreDefault() = 0;
        virtual void SetSpriteAsset(const Asset<ScrivenSpriteAsset>& spriteAsset) = 0;
    };

    static InputHardwareManager& Instance();

    // Both are components, and join while they are enabled.
    void Register(const Ref<IGamepadActionUi>& item);
    void Unregister(const Ref<IGamepadActionUi>& item);
    void Register(const Ref<IGamepadActionText>& item);
    void Unregister(const Ref<IGamepadActionText>& item);

    // To be called in each frame.
    void Update(GamepadInput::HardwareType hardwareType, bool useGamepad);

private:
    using IconType = GamepadSpriteSetData::IconType;

    void SetAllIconSprites();
    void OnSpriteSetLoaded(const Ref<GamepadSpriteSetData>& set);
    void ShowGlyph(IGamepadActionUi& item) const;

    // What is wanted now; the set may still be that of another look.
    IconType _iconType = IconType::Default;
    Ref<GamepadSpriteSetData> _spriteSet;
    std::vector<Ref<IGamepadActionUi>> _iconItems;
    std::vector<Ref<IGamepadActionText>> _textItems;
};
