#pragma once

#include "devtools/panel/tabs/EventLandingPage.h"
#include "devtools/panel/tabs/PanelTab.h"

namespace PanelTabs {

// The present event, in five views.
class EventsTab {
public:
    explicit EventsTab(BackendTestPanel& panel) : _landingPage(panel) {}

    void DrawGUIEvents();

private:
    int _selectedEventsTab = 0;
    Vector2 _eventsScrollPos;
    EventLandingPage _landingPage;
};

// For wins, then for ranks.
void DrawRewardTables(const EventDescriptionStruct& event);

}  // namespace PanelTabs
