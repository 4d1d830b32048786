/*
 * Keeps one list of shown drawables in the order they were shown; each adds itself once, leaves
 * when hidden or destroyed, and draws when CollectShown walks the list.
 */
#include "engine/draw/Drawable.h"

#include <utility>

#include "engine/Guarded.h"
#include "engine/draw/ShownDrawables.h"

static std::vector<Drawable*>& Shown() {
    static std::vector<Drawable*> shown;
    return shown;
}

const std::vector<Drawable*>& ShownDrawables() {
    return Shown();
}

void CollectShown(DrawList& list) {
    // By index, because a drawable may show another one while it draws.
    for (size_t i = 0; i < Shown().size(); ++i)
        Guarded({}, [&] { Shown()[i]->Draw(list); });
}

Drawable::~Drawable() {
    Hide();
}

void Drawable::Show() {
    // The flag makes repeated calls harmless, so nothing is drawn twice.
    if (!std::exchange(_isShown, true))
        Shown().push_back(this);
}

void Drawable::Hide() {
    if (std::exchange(_isShown, false))
        std::erase(Shown(), this);
}
