#pragma once

#include <functional>

// Opens the glossary for its owner.
// STAND-IN
class GlossaryController {
public:
    std::function<void()> OnHide;

    void ShowGlossaryWindow() { OnHide(); }
};
