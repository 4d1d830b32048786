/*
 * Sets the mouse's picture and visibility through SDL, keeping the visibility wish even while no
 * window is open.
 */
#include "engine/input/Cursor.h"

#include <utility>

#include <SDL.h>

#include "base/ClassWide.h"
#include "engine/draw/SystemPicture.h"
#include "engine/draw/Window.h"

static ClassWide<bool> isVisible{true};

static SDL_Cursor* MakeCursor(const Picture& picture, Vector2 hotSpot) {
    return SDL_CreateColorCursor(SystemPicture(picture).Surface(), static_cast<int>(hotSpot.x),
                                 static_cast<int>(hotSpot.y));
}

void Cursor::SetPicture(const Asset<Texture>& texture, Vector2 hotSpot) {
    static SDL_Cursor* shown = nullptr;
    if (!Window::IsOpen())
        return;
    Picture picture = texture ? texture->ReadPicture() : Picture();
    SDL_Cursor* cursor = picture.IsEmpty() ? nullptr : MakeCursor(picture, hotSpot);
    // A missing or empty picture, or a cursor that SDL could not make, leads to the system's
    // arrow.
    SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor());
    // The old cursor is freed only after another has been set. The system's arrow is not kept in
    // `shown`, so it is not freed here.
    SDL_FreeCursor(std::exchange(shown, cursor));
}

bool Cursor::IsVisible() {
    return *isVisible;
}

void Cursor::SetVisible(bool visible) {
    *isVisible = visible;
    if (Window::IsOpen())
        SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE);
}
