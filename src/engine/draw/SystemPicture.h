#pragma once

#include <memory>

struct Picture;
struct SDL_Surface;

// A picture as the system takes it, for its pointer and its lists of windows.
class SystemPicture {
public:
    explicit SystemPicture(const Picture& picture);

    SDL_Surface* Surface() const { return _surface.get(); }

private:
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> _surface;
};
