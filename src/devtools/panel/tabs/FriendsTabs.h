/*
 * Holds the input and scroll state of two independent views, friends with chat and presence; the
 * lists themselves stay in the services.
 */
#pragma once

#include <string>

#include "devtools/panel/GUIDropdown.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Presence.h"

namespace PanelTabs {

// Friends, requests, chat, and what others see the player do.
class FriendsTabs {
public:
    void DrawGUIFriends();
    void DrawGUIPresence();

private:
    void DrawFriendList();
    void DrawRequests();
    void DrawSentRequests();
    void DrawSearch();

    // Each list scrolls separately, so each needs its own position that outlasts the draw.
    Vector2 _listScrollPosition;
    Vector2 _requestsScrollPosition;
    Vector2 _sentRequestsScrollPosition;
    Vector2 _searchResultsScrollPosition;
    std::string _searchTerm;
    OutgoingMessage _chat;

    // Begins at offline whatever the service reports, until the tester chooses otherwise.
    GUIDropdownEnum<Presence::UserPresence> _userPresenceChoice{Presence::UserPresence::offline, "", 0, 200};
    bool _doNotDisturb = false;
    bool _disallowSpectators = false;
};

}  // namespace PanelTabs
