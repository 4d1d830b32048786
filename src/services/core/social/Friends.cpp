/*
 * Keeps the lists of friends, requests and blocked players up to date and sends what the player
 * does to them. Asking for a list only makes it due; EachFrame starts the query once the rate
 * limit allows it, and the answer replaces the list and gathers news. Sent requests and searches
 * are read on demand, outside that schedule. The endpoint works as the switch: while it is empty,
 * no list is refreshed and actions answer none.
 */
#include "services/core/social/Friends.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "engine/net/Url.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/core/auth/OrvoAuthUtilities.h"

static const ServicePlaceOf<Friends> friendsPlace(ServiceEnum::Friends, &ServicesManager::Friends);

struct ActionBody {
    DESCRIBED(ActionBody)

    std::vector<std::string> ouids;
};

DESCRIBE(ActionBody, ouids);
DESCRIBE(Friends) {}

namespace {

constexpr int MaximumResultsPageSize_ = 50;
constexpr int SearchPageSize = 10;

constexpr RefreshPeriods FriendsPeriods{"FriendsList", 5, 80, 1};
constexpr RefreshPeriods RequestsPeriods{"RequestsList", 60, 240, 5};
// In the background it is read when somebody asks for it.
constexpr RefreshPeriods BlockedPeriods{"BlockedList", 60, INT32_MAX, 5};

// News is a friend who was offline in the old list or was not in it at all, so a new friend who is
// already online counts too. Blocked players never do.
bool CameOnline(const FriendsResponse::Item& item, const std::vector<FriendsResponse::Item>& oldList) {
    if (item.blocked || !item.IsOnline())
        return false;
    auto before = std::ranges::find(oldList, item.ouid, &FriendsResponse::Item::ouid);
    return before == oldList.end() || !before->IsOnline();
}

const std::string& RequesterOf(const RequestsResponse::Item& item) {
    return item.requester.ouid;
}

bool IsNewRequest(const RequestsResponse::Item& item, const std::vector<RequestsResponse::Item>& oldList) {
    // A request without a requester's id could not be told from another one, so it is no news.
    return !RequesterOf(item).empty() && !Lists::Contains(oldList, RequesterOf(item), &RequesterOf);
}

// AutoRefreshList calls its test for each item without checking for null, so a list without news
// needs one as well.
bool IsNeverNews(const BlockedResponse::Item&, const std::vector<BlockedResponse::Item>&) {
    return false;
}

std::string PlainQuery() {
    return Format("?size={0}", MaximumResultsPageSize_);
}

std::string DetailedQuery() {
    return Format("?product_id={0}&size={1}&language={2}&detail={3}", OrvoAuthUtilities::ProductId_,
                  MaximumResultsPageSize_, OrvoAuthUtilities::GetLanguage(), "full");
}

template <class Item>
const Item* FirstOf(const std::vector<Item>& items) {
    return items.empty() ? nullptr : &items.front();
}

}  // namespace

// The lists keep references to their periods, which therefore have to be constants that outlive
// them.
Friends::Friends()
    : _friends(FriendsPeriods, &CameOnline),
      _requests(RequestsPeriods, &IsNewRequest),
      _blocked(BlockedPeriods, &IsNeverNews) {}

// --- Lists ---

std::vector<Friends::FriendItem> Friends::Online() const {
    // These are copies, so they stay valid when a refresh replaces the list.
    std::vector<FriendItem> online;
    std::ranges::copy_if(List(), std::back_inserter(online), &FriendItem::IsOnline);
    return online;
}

// The pointer leads into the list and is good only until the next refresh or a change of account
// replaces it.
const Friends::FriendItem* Friends::Find(std::string_view ouid) const {
    return Lists::Find(List(), ouid, &FriendItem::ouid);
}

Presence::State Friends::FindUserPresenceState(const FriendItem& item) {
    const auto& infos = item.presence.status_info;
    auto own = std::ranges::find_if(infos, [](const FriendsResponse::StatusInfo& info) {
        return Text::EqualIgnoringCase(info.product_id, OrvoAuthUtilities::ProductId_);
    });
    // A friend may have entries for several products. Without one for this product, or with one
    // that carries no data, there is nothing to read.
    if (own == infos.end() || own->custom_data.empty())
        return Presence::State::ConstructInvalid();
    try {
        return Json::Read<Presence::State>(own->custom_data);
    } catch (const Json::Error& error) {
        Log::Info(Format("Exception deserializing Presence.State from a json string: {0}\nResponse: {1}", error.what(),
                         own->custom_data));
        return Presence::State::ConstructInvalid();
    }
}

Routine Friends::WaitToKnow(std::string ouid) const {
    // Three things end the wait: the friend is found, nobody is signed on, or no refresh is wanted
    // or running. A first failed refresh is wanted again at once, so the wait also covers that
    // second try.
    co_await WaitUntil([this, ouid] { return Find(ouid) || _endpoint.empty() || !_friends.IsComing(); });
}

void Friends::ChangeRefreshRate(RefreshRate rate) {
    _friends.ChangeRefreshRate(rate);
    _requests.ChangeRefreshRate(rate);
    _blocked.ChangeRefreshRate(rate);
}

void Friends::EachFrame() {
    if (_endpoint.empty())
        return;
    // Refresh sets the next times itself, so the list is not due again in the next frame. If
    // GetFriends is called twice within a second, the second query waits until one second after
    // the first began.
    if (_friends.IsDue())
        _friends.Refresh(_endpoint, DetailedQuery());
    if (_requests.IsDue())
        _requests.Refresh(_endpoint + "/requests", PlainQuery());
    if (_blocked.IsDue())
        _blocked.Refresh(_endpoint + "/block", DetailedQuery());
}

// --- News ---

const Friends::FriendItem* Friends::List_PeekNotifications() const {
    return FirstOf(_friends.Notifications);
}

const Friends::RequestItem* Friends::Requests_PeekNotifications() const {
    return FirstOf(_requests.Notifications);
}

void Friends::List_RemoveNotifiction(std::string_view ouid) {
    std::erase_if(_friends.Notifications, [&](const FriendItem& item) { return item.ouid == ouid; });
}

void Friends::Requests_RemoveNotifiction(std::string_view ouid) {
    std::erase_if(_requests.Notifications, [&](const RequestItem& item) { return RequesterOf(item) == ouid; });
}

void Friends::RemoveAllNotifications() {
    _friends.Notifications.clear();
    _requests.Notifications.clear();
}

// --- On demand ---

void Friends::GetSentFriendsRequests(std::function<void()> callback) {
    auto answered = [this, callback](const PagedQuery::Pages& pages) {
        auto items = DecodeQueryResults<SentRequestsResponse>(pages);
        Log::Info(Format("Sent Friend Requests Count: {0}", items ? items->size() : 0));
        // After a failure the earlier list stays, and the callback runs all the same.
        if (items)
            _sentFriendsRequests = std::move(*items);
        callback();
    };
    _sentRequestsQuery.IssueQuery(PagedQuery::MaximumQueryPageCount_, _endpoint + "/requests/sent", PlainQuery(),
                                  answered);
}

void Friends::GetFriendsSearch(const std::string& username, std::function<void(bool isAnswered)> callback) {
    _searchQuery.Abort();
    // The new ticket makes the earlier one worthless, so a late answer to an older search neither
    // changes the results nor runs its callback.
    auto answered = [this, callback, ticket = _search.Expect()](const PagedQuery::Pages& pages) {
        if (!ticket)
            return;
        auto found = DecodeQueryResults<SearchResponse>(pages);
        // A failed search empties the results too. Only the flag tells it from a search that found
        // nobody.
        _searchResults = found.value_or(std::vector<SearchResponse::Item>());
        callback(found.has_value());
    };
    // One page is enough here, so at most ten players are asked for.
    _searchQuery.IssueQuery(1, _endpoint + "/search",
                            Format("?search_term={0}&size={1}", Url::Escape(username), SearchPageSize), answered);
}

// --- Actions ---

void Friends::PostAction(const std::string& path, const Ouids& ouids, const ActionCallback& callback) {
    // The callback runs here at once, before PostAction returns, so callers must be ready for
    // that.
    if (_endpoint.empty())
        return callback(std::nullopt);
    const std::string body = Json::Write(ActionBody{ouids}, HTTPUtils::BodyForm);
    SocialRequest::Send(
        {.Url = _endpoint + path, .Method = "POST", .Body = body, .Sets = "relation to " + body},
        [callback](const std::optional<std::string>& text) { callback(SocialRequest::Read<ActionResponse>(text)); });
}

// --- The service ---

// Until the list is read, a new friend is a stranger, who may neither write nor challenge.
void Friends::Init() {
    // A push only makes both lists due. Several pushes in quick succession therefore lead to few
    // queries, as the rate limit holds the later ones back.
    PubSub::AddPushHandler("friends_changed", this, [this](auto&&...) {
        GetFriends();
        GetFriendsRequests();
    });
}

void Friends::SetEndpoints(const std::string& beamEndpoint, const Ptr<AuthData>& authData) {
    // The path is joined without a slash, so beamEndpoint has to end with one.
    _endpoint = beamEndpoint + "social/v3/friends";
    // The exchange stores the new account and compares the old one, so signing on again with the
    // same account keeps the lists.
    if (std::exchange(_ouid, authData->ouid) != authData->ouid)
        ForgetEverything();
    // For these accounts nothing is asked for here. After a change of account the refresh times
    // stand at Never, so EachFrame starts no query by itself.
    if (authData->isLimitedAccount || authData->isAnonymousAccount)
        return;
    // Sets the periods that follow the reads asked for below: 80 seconds for friends and 240 for
    // requests. For blocked players it is INT32_MAX seconds, some 68 years, so in practice they
    // are read only on request.
    ChangeRefreshRate(RefreshRate::Background);
    GetFriends();
    GetFriendsRequests();
    GetBlocked();
}

void Friends::ForgetEverything() {
    Abort();
    _friends.Clear();
    _requests.Clear();
    _blocked.Clear();
    _sentFriendsRequests.clear();
    _searchResults.clear();
}

// The lists and the account stay, so the same player finds them again after the next sign-on. The
// empty endpoint also ends each WaitToKnow.
void Friends::OnRebootApplication() {
    Abort();
    _endpoint.clear();
}

// Drops running queries and gathered news but keeps the lists. The next answer then only sets a
// new starting point, so friends already online are not reported as news.
void Friends::Abort() {
    _friends.Abort();
    _requests.Abort();
    _blocked.Abort();
    _sentRequestsQuery.Abort();
    _searchQuery.Abort();
}
