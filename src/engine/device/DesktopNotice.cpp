/*
 * Shows a message box without a parent window and blocks until it is closed.
 */
#include "engine/device/DesktopNotice.h"

#include <SDL.h>

void DesktopNotice::Show(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}
