#include "ui/input/GamepadSpriteSetData.h"

#include "engine/draw/TextLayout.h"

DESCRIBE(ScrivenSpriteAsset) {
    FIELD_AS("sprites", _sprites);
}

DESCRIBE(GamepadSpriteSetData) {
    FIELDS(Type, ScrivenSpriteAsset, ButtonIcons);
}

void ScrivenSpriteAsset::UseInTexts() const {
    for (const auto& [name, sprite] : _sprites)
        TextSprites::Set(name, sprite);
}
