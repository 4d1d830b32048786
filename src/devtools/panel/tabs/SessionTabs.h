#pragma once

#include <string>

#include "devtools/panel/tabs/PanelTab.h"

namespace PanelTabs {

// The services layer itself: the session, server messages, usage events and a setting.
class SessionTabs {
public:
    void DrawGUIBasics();
    void DrawGUIServerMessages();
    void DrawGUIAnalytics();
    void DrawGUISettings();

private:
    Vector2 _basicsScrollPos;
    Vector2 _serverMessagesScrollPos;
    Vector2 _analyticsScrollPos;
    std::string _analyticsTestData;
};

}  // namespace PanelTabs
