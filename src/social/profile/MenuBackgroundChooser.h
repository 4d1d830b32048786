#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

// Lets the player choose the picture behind the menus.
class MenuBackgroundChooser : public Component {
    DESCRIBED(MenuBackgroundChooser, Component)

private:
    void Created() override;
    void Enabled() override { FillBackgrounds(); }
    void Destroyed() override;
    void FillBackgrounds();

    Ref<Dropdown> _customMenuBgDropdown;

    int32_t _genericInventoryHandlerId = 0;
    // The keys behind the options.
    std::vector<std::string> _backgrounds;
};
