#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"

// Pictures that texts name by <sprite name=x>, as one asset.
class ScrivenSpriteAsset final : public LoadedAsset {
    DESCRIBED(ScrivenSpriteAsset, LoadedAsset)

public:
    // Makes the pictures known to all texts.
    void UseInTexts() const;

private:
    std::map<std::string, Asset<Sprite>> _sprites;
};

// The pictures of a family of gamepads, on a template of their own.
class GamepadSpriteSetData : public Component {
    DESCRIBED(GamepadSpriteSetData, Component)

public:
    NESTED_ENUM(IconType, int32_t, Default, Xbox, PS4, Switch, Count);

    IconType Type = IconType::Default;
    // Named gamepadButton_ and the name of the button.
    Asset<::ScrivenSpriteAsset> ScrivenSpriteAsset;
    // By ButtonType; none where the family has no such button.
    std::vector<Asset<Sprite>> ButtonIcons;
};
