#include "services/core/social/FriendsRecords.h"

#include <algorithm>
#include <limits>

#include "base/Json.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/social/Chat.h"

DESCRIBE(FriendsResponse::Status) {
    FIELD(seconds);
    FIELD(timestamp);
    FIELD(text);
}

DESCRIBE(FriendsResponse::StatusInfo) {
    FIELD(last_activity_timestamp);
    FIELD(product_id);
    FIELD(platform);
    FIELD(main_game_status);
    FIELD(player_status);
    FIELD(custom_data);
    FIELD(idle_status);
    FIELD(offline_status);
}

DESCRIBE(FriendsResponse::Presence) {
    FIELD(status);
    FIELD(first_party_status);
    FIELD(status_info);
}

DESCRIBE(FriendsResponse::Item) {
    FIELD(ouid);
    FIELD(username);
    FIELD(blocked);
    FIELD(friends_since);
    FIELD(service_account_id);
    FIELD(friendship_type);
    FIELD(presence);
}

DESCRIBE(FriendsResponse::Page) {
    FIELD(friend_list);
    FIELD(total_count);
}

DESCRIBE(FriendsResponse) {
    FIELD(code);
    FIELD(response);
}

DESCRIBE(FriendUser) {
    FIELD(ouid);
    FIELD(username);
    FIELD(avatar);
}

DESCRIBE(RequestsResponse::Item) {
    FIELD(request_date);
    FIELD(requester);
}

DESCRIBE(RequestsResponse::Page) {
    FIELD(requests_list);
}

DESCRIBE(RequestsResponse) {
    FIELD(code);
    FIELD(response);
}

DESCRIBE(SentRequestsResponse::Item) {
    FIELD(request_date);
    FIELD(receiver);
}

DESCRIBE(SentRequestsResponse::Page) {
    FIELD(requests_list);
}

DESCRIBE(SentRequestsResponse) {
    FIELD(code);
    FIELD(response);
}

DESCRIBE(BlockedResponse::Item) {
    FIELD(ouid);
    FIELD(username);
    FIELD(service_account_id);
    FIELD(platform);
}

DESCRIBE(BlockedResponse::Page) {
    FIELD(blocked);
    FIELD(total_count);
}

DESCRIBE(BlockedResponse) {
    FIELD(code);
    FIELD(response);
}

DESCRIBE(SearchResponse::Page) {
    FIELD(result);
}

DESCRIBE(SearchResponse) {
    FIELD(code);
    FIELD(response);
}

DESCRIBE(ActionResponse::Item) {
    FIELD(message);
    FIELD(code);
}

DESCRIBE(ActionResponse) {
    FIELD(response_list);
}

void FriendsResponse::Item::ReadState() {
    _state = ::Presence::State::ConstructInvalid();
    auto own = std::ranges::find_if(presence.status_info, [](const StatusInfo& info) {
        return Text::EqualIgnoringCase(info.product_id, OrvoAuthUtilities::ProductId_);
    });
    if (own == presence.status_info.end() || own->custom_data.empty())
        return;
    try {
        _state = Json::Read<::Presence::State>(own->custom_data);
    } catch (const Json::Error& error) {
        Log::Warning("The presence of " + ouid + " is unreadable and counts as offline: " + error.what());
    }
}

bool FriendsResponse::Item::HasBeenMessaged() const {
    return ServicesManager::Instance()->Chat->RecentChatTimestamps().contains(ouid);
}

bool FriendsResponse::Item::HasChatHistory() const {
    return ServicesManager::Instance()->Chat->FindChatHistory(ouid) != nullptr;
}

double FriendsResponse::Item::TimeSinceLastMessaged() const {
    auto& timestamps = ServicesManager::Instance()->Chat->RecentChatTimestamps();
    auto found = timestamps.find(ouid);
    return found == timestamps.end() ? std::numeric_limits<double>::infinity()
                                     : GameTime::RealSinceStart() - found->second;
}
