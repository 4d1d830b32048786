#pragma once

#include <string>

#include "devtools/panel/tabs/PanelTab.h"

namespace PanelTabs {

// The player's progress and statistics.
class ProfileTabs {
public:
    void DrawGUIProfile();
    void DrawGUIStats();

private:
    Vector2 _onboardingFlagsScrollPos;
    Vector2 _collectionsScrollPos;
    Vector2 _statsScrollPos;
    std::string _getProfileOuid;
};

}  // namespace PanelTabs
