/*
 * Reads and writes the system's clipboard, or a text in memory when there is no window or the
 * client is headless.
 */
#include "engine/device/Clipboard.h"

#include <SDL.h>

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/draw/Window.h"

static ClassWide<std::string> inMemory;

static bool HasSystemClipboard() {
    return Window::IsOpen() && !Engine::Options().IsHeadless;
}

std::string Clipboard::Text() {
    if (!HasSystemClipboard())
        return *inMemory;
    char* text = SDL_GetClipboardText();
    // SDL may answer null, which becomes an empty text; what it returns must be freed by the
    // caller.
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Clipboard::SetText(const std::string& text) {
    if (HasSystemClipboard())
        SDL_SetClipboardText(text.c_str());
    else
        *inMemory = text;
}
