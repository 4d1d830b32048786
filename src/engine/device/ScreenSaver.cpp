#include "engine/device/ScreenSaver.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/scrnsaver.h>

void ScreenSaver::Allow(bool isAllowed) {
    if (!isAllowed)
        return SDL_DisableScreenSaver();
    SDL_EnableScreenSaver();
    // A desktop without a service for this leaves it to the X server, and there SDL never takes back what it has asked.
    SDL_SysWMinfo window;
    SDL_VERSION(&window.version);
    if (SDL_GetWindowWMInfo(SDL_GL_GetCurrentWindow(), &window) && window.subsystem == SDL_SYSWM_X11)
        XScreenSaverSuspend(window.info.x11.display, False);
}
