/*
 * Copies a picture into an SDL surface that it owns and frees; Surface() is null when SDL could
 * not create one.
 */
#include "engine/draw/SystemPicture.h"

#include <algorithm>

#include <SDL.h>

#include "engine/draw/Picture.h"

SystemPicture::SystemPicture(const Picture& picture)
    : _surface(SDL_CreateRGBSurfaceWithFormat(0, picture.Width, picture.Height, 32, SDL_PIXELFORMAT_RGBA32),
               &SDL_FreeSurface) {
    if (!_surface)
        return;
    // The system counts rows from above.
    auto* row = static_cast<uint8_t*>(_surface->pixels);
    // Rows of the surface may be padded, so the step is its pitch.
    for (int y = picture.Height - 1; y >= 0; y--, row += _surface->pitch)
        std::copy_n(picture.At(0, y), size_t{4} * picture.Width, row);
}
