#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/BackendService.h"
#include "services/core/social/AutoRefreshList.h"
#include "services/core/social/FriendsRecords.h"

// The player's friends, with what they are doing, and all that makes and ends friendships. Friends, incoming requests
// and blocked players are kept up to date for players with a full account.
class Friends : public BackendService {
    DESCRIBED(Friends, BackendService)

public:
    using FriendItem = FriendsResponse::Item;
    using RequestItem = RequestsResponse::Item;

    Friends();

    // --- Lists; each has another id once it was read again ---

    const std::vector<FriendItem>& List() const { return _friends.List; }
    const std::vector<RequestItem>& Requests() const { return _requests.List; }
    const std::vector<BlockedResponse::Item>& Blocked() const { return _blocked.List; }
    int32_t ListDataId() const { return _friends.DataId; }
    int32_t RequestsDataId() const { return _requests.DataId; }
    int32_t BlockedDataId() const { return _blocked.DataId; }
    std::vector<FriendItem> Online() const;
    // None for a player who is no friend.
    const FriendItem* Find(std::string_view ouid) const;
    // Reads what the friend's own client tells; offline when it tells nothing. Each item of the list keeps it.
    static Presence::State FindUserPresenceState(const FriendItem& item);
    // Ends when it is certain whether that is a friend: the list that tells of a new one may still be on its way.
    Routine WaitToKnow(std::string ouid) const;

    // Foreground while a window shows the lists.
    using RefreshRate = RefreshSchedule::Rate;
    void ChangeRefreshRate(RefreshRate rate);
    // These ask for the lists as soon as the rate limit allows it.
    void GetFriends() { _friends.RefreshImmediately(); }
    void GetFriendsRequests() { _requests.RefreshImmediately(); }
    void GetBlocked() { _blocked.RefreshImmediately(); }

    // --- News: a friend came online, somebody wants to be a friend ---

    // The oldest; none when there is none.
    const FriendItem* List_PeekNotifications() const;
    const RequestItem* Requests_PeekNotifications() const;
    void List_RemoveNotifiction(std::string_view ouid);
    void Requests_RemoveNotifiction(std::string_view ouid);
    void RemoveAllNotifications();

    // --- On demand ---

    void GetSentFriendsRequests(std::function<void()> callback);
    const std::vector<SentRequestsResponse::Item>& SentRequests() const { return _sentFriendsRequests; }
    // What is searched for last counts: an earlier search is not answered any more.
    void GetFriendsSearch(const std::string& username, std::function<void(bool isAnswered)> callback);
    const std::vector<SearchResponse::Item>& SearchResults() const { return _searchResults; }

    // --- Actions ---

    // Answers none after a failure. The lists show what was done once they are read again.
    using ActionCallback = std::function<void(const std::optional<ActionResponse>& response)>;
    using Ouids = std::vector<std::string>;
    void PostUnfriend(const Ouids& ouids, ActionCallback callback) { PostAction("/unfriend", ouids, callback); }
    void PostBlock(const Ouids& ouids, ActionCallback callback) { PostAction("/block", ouids, callback); }
    void PostUnblock(const Ouids& ouids, ActionCallback callback) { PostAction("/unblock", ouids, callback); }
    void PostFriendsRequests(const Ouids& ouids, ActionCallback callback) { PostAction("/requests", ouids, callback); }
    void PostCancelFriendsRequests(const Ouids& ouids, ActionCallback callback) {
        PostAction("/requests/cancel", ouids, callback);
    }
    void PostAcceptFriendsRequests(const Ouids& ouids, ActionCallback callback) {
        PostAction("/requests/accept", ouids, callback);
    }
    void PostRejectFriendsRequests(const Ouids& ouids, ActionCallback callback) {
        PostAction("/requests/reject", ouids, callback);
    }

    // --- The service ---

    void Init() override;
    void SetEndpoints(const std::string& beamEndpoint, const Ptr<AuthData>& authData) override;
    void OnRebootApplication() override;
    void Abort();

private:
    void EachFrame() override;
    void PostAction(const std::string& path, const Ouids& ouids, const ActionCallback& callback);
    void ForgetEverything();

    // Empty: not signed on.
    std::string _endpoint;
    // The account to which the friends belong.
    std::string _ouid;
    std::vector<SentRequestsResponse::Item> _sentFriendsRequests;
    std::vector<SearchResponse::Item> _searchResults;
    ExpectedAnswer _search;
    PagedQuery _sentRequestsQuery;
    PagedQuery _searchQuery;
    AutoRefreshList<FriendsResponse> _friends;
    AutoRefreshList<RequestsResponse> _requests;
    AutoRefreshList<BlockedResponse> _blocked;
};
