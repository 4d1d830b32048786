#include "engine/draw/Drawable.h"

#include <algorithm>
#include <utility>

#include "engine/draw/Drawables.h"

namespace {

std::vector<Drawable*>& Shown() {
    static std::vector<Drawable*> shown;
    return shown;
}

}  // namespace

const std::vector<Drawable*>& ShownDrawables() {
    return Shown();
}

Drawable::~Drawable() {
    Hide();
}

void Drawable::Show() {
    if (!std::exchange(_isShown, true))
        Shown().push_back(this);
}

void Drawable::Hide() {
    if (std::exchange(_isShown, false))
        std::erase(Shown(), this);
}
