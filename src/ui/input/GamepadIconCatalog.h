#pragma once

#include <functional>

#include "ui/input/GamepadSpriteSetData.h"

namespace GamepadIconCatalog {

// The callback comes once, with an empty set when there is none to load.
void LoadSpriteSet(GamepadSpriteSetData::IconType type, std::function<void(Ref<GamepadSpriteSetData>)> callback);

}  // namespace GamepadIconCatalog
