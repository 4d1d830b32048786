/*
 * Describes the gamepad picture assets to the engine and registers their sprites by name for
 * texts.
 */
#include "ui/input/GamepadSpriteSetData.h"

#include "engine/draw/TextLayout.h"

DESCRIBE(ScrivenSpriteAsset) {
    PROPERTY(_sprites);
}

DESCRIBE(GamepadSpriteSetData, Type, ScrivenSpriteAsset, ButtonIcons);

void ScrivenSpriteAsset::UseInTexts() const {
    for (const auto& [name, sprite] : _sprites)
        TextSprites::Set(name, sprite);
}
