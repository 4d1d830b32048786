#include "engine/input/Cursor.h"

#include <vector>

#include <SDL.h>

#include "base/ClassWide.h"
#include "engine/draw/Window.h"

static ClassWide<bool> isVisible{true};

static SDL_Cursor* MakeCursor(const Picture& picture, Vector2 hotSpot) {
    // The system counts rows from above.
    std::vector<uint8_t> rows;
    for (int y = picture.Height - 1; y >= 0; y--)
        rows.insert(rows.end(), picture.At(0, y), picture.At(0, y) + size_t{4} * picture.Width);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(rows.data(), picture.Width, picture.Height, 32,
                                                              picture.Width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_Cursor* cursor = SDL_CreateColorCursor(surface, static_cast<int>(hotSpot.x), static_cast<int>(hotSpot.y));
    SDL_FreeSurface(surface);
    return cursor;
}

void Cursor::SetPicture(const Asset<Texture>& texture, Vector2 hotSpot) {
    static SDL_Cursor* shown = nullptr;
    if (!Window::IsOpen())
        return;
    Picture picture = texture ? texture->ReadPicture() : Picture();
    SDL_Cursor* cursor = picture.IsEmpty() ? nullptr : MakeCursor(picture, hotSpot);
    SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor());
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
