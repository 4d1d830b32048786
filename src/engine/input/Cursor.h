#pragma once

#include "engine/draw/Texture.h"

// The mouse's arrow.
namespace Cursor {

// `hotSpot` in pixels from the picture's upper left. No picture = the system's arrow.
void SetPicture(const Asset<Texture>& picture, Vector2 hotSpot = {});
bool IsVisible();
void SetVisible(bool visible);

}  // namespace Cursor
