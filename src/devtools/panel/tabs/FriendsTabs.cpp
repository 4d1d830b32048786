/*
 * Draws friends, requests, user search, chat and presence as lists and buttons over the services.
 * The lists are read from the friends service on every draw, so whatever it holds by then is shown
 * and no callback is needed here. The tab itself keeps only typed text, toggles, the presence
 * choice and scroll positions. Actions on a user share one helper that takes the service method as
 * an argument.
 */
#include "devtools/panel/tabs/FriendsTabs.h"

#include "services/core/social/Friends.h"
#include "services/features/matches/Matching.h"

namespace PanelTabs {

namespace {

using FriendsAction = void (Friends::*)(const Friends::Ouids&, Friends::ActionCallback);

// One signature fits the block, unblock, unfriend and request actions alike, so the method is
// passed as a pointer. The dereference binds before the member access, and the single id is
// wrapped in a list because the methods take several.
void ActionButton(std::string_view text, FriendsAction action, const std::string& ouid) {
    if (Gui::Button(text, Wide(100)))
        (*Services().Friends.*action)({ouid}, Ignored);
}

void DrawUser(const FriendUser& user) {
    Line("Username: {0}, Ouid: {1}", user.username, user.ouid);
}

}  // namespace

void FriendsTabs::DrawGUIFriends() {
    Gui::Space(30);
    DrawFriendList();
    DrawRequests();
    DrawSentRequests();
    DrawSearch();
    Gui::Label("Chat ToOuid:");
    _chat.toOuid = Gui::TextField(_chat.toOuid, Wide(300));
    Gui::Label("Chat Message:");
    _chat.message = Gui::TextField(_chat.message, Wide(1000));
    if (Gui::Button("Send Message", Wide(200)))
        Services().Chat->SendChatMessage(_chat, Ignored);
}

void FriendsTabs::DrawFriendList() {
    if (Gui::Button("Refresh Friends", Wide(200)))
        Services().Friends->GetFriends();
    Gui::Scroll scroll(_listScrollPosition);
    for (const auto& other : Services().Friends->List()) {
        Gui::Row row;
        // Blocked friends get Unblock in place of Block and Spectate; Unfriend is offered either
        // way.
        if (other.blocked) {
            ActionButton("Unblock", &Friends::PostUnblock, other.ouid);
        } else {
            ActionButton("Block", &Friends::PostBlock, other.ouid);
            if (Gui::Button("Spectate", Wide(100)))
                Services().Matching->MatchRequestSpectate(other.ouid, Ignored);
        }
        ActionButton("Unfriend", &Friends::PostUnfriend, other.ouid);
        Line("Username: {0}, Blocked: {1}, Ouid: {2}, Presence: {3}", other.username, other.blocked, other.ouid,
             other.State().Status);
    }
}

void FriendsTabs::DrawRequests() {
    if (Gui::Button("Get Friends Requests", Wide(200)))
        Services().Friends->GetFriendsRequests();
    Gui::Scroll scroll(_requestsScrollPosition);
    for (const auto& request : Services().Friends->Requests()) {
        Gui::Row row;
        // Requests are answered by the requester's id, not by an id of their own; sent ones are
        // cancelled by the receiver's.
        ActionButton("Accept", &Friends::PostAcceptFriendsRequests, request.requester.ouid);
        ActionButton("Reject", &Friends::PostRejectFriendsRequests, request.requester.ouid);
        DrawUser(request.requester);
    }
}

void FriendsTabs::DrawSentRequests() {
    if (Gui::Button("Get Sent Friends Requests", Wide(200)))
        Services().Friends->GetSentFriendsRequests(Ignored);
    Gui::Scroll scroll(_sentRequestsScrollPosition);
    for (const auto& request : Services().Friends->SentRequests()) {
        Gui::Row row;
        ActionButton("Cancel", &Friends::PostCancelFriendsRequests, request.receiver.ouid);
        DrawUser(request.receiver);
    }
}

void FriendsTabs::DrawSearch() {
    Gui::Label("Username Search:");
    {
        Gui::Row row;
        _searchTerm = Gui::TextField(_searchTerm, Wide(200));
        if (Gui::Button("Search for Users", Wide(200)))
            Services().Friends->GetFriendsSearch(_searchTerm, Ignored);
    }
    Gui::Scroll scroll(_searchResultsScrollPosition);
    for (const FriendUser& user : Services().Friends->SearchResults()) {
        Gui::Row row;
        ActionButton("Add Friend", &Friends::PostFriendsRequests, user.ouid);
        // Whether the user is blocked is not checked here, so Unblock is offered for each result.
        ActionButton("Unblock", &Friends::PostUnblock, user.ouid);
        DrawUser(user);
    }
}

void FriendsTabs::DrawGUIPresence() {
    Presence& presence = *Services().Presence;
    Gui::Space(30);
    if (Gui::Button("Get Presence", Wide(200)))
        presence.DebugOnly_GetPresence();
    _doNotDisturb = Gui::Toggle(_doNotDisturb, "Do Not Disturb");
    _disallowSpectators = Gui::Toggle(_disallowSpectators, "Disallow Spectators");
    Gui::Row row;
    _userPresenceChoice.DoGUI();
    // The toggles and the choice are only local until this button is pressed. They start from
    // fixed values and are not filled from the service, so a press sends all three as they stand
    // here.
    if (Gui::Button("Post Presence", Wide(200))) {
        presence.SetPresence(_userPresenceChoice.Selected());
        presence.SetDoNotDisturb(_doNotDisturb);
        presence.SetDisallowSpectators(_disallowSpectators);
    }
}

}  // namespace PanelTabs
