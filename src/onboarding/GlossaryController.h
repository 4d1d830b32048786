#pragma once

#include <memory>

#include "engine/Ref.h"

class GlossaryWin;
class UIPopupWindow;

// Opens the glossary in a dialog, for its owner.
class GlossaryController {
public:
    void ShowGlossaryWindow();
    void HideGlossaryWin();
    bool IsGlossaryWinVisible() const;

private:
    struct Shown {
        Ref<GlossaryWin> Window;
        Ref<UIPopupWindow> Popup;
    };

    // Shared, because the window may arrive after the owner has gone.
    std::shared_ptr<Shown> _shown = std::make_shared<Shown>();
};
