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
    FIELDS(seconds, timestamp, text);
}

DESCRIBE(FriendsResponse::StatusInfo) {
    FIELDS(last_activity_timestamp, product_id, platform, main_game_status, player_status, custom_data, idle_status,
           offline_status);
}

DESCRIBE(FriendsResponse::Presence) {
    FIELDS(status, first_party_status, status_info);
}

DESCRIBE(FriendsResponse::Item) {
    FIELDS(ouid, username, blocked, friends_since, service_account_id, friendship_type, presence);
}

DESCRIBE(FriendsResponse::Page) {
    FIELDS(friend_list, total_count);
}

DESCRIBE(FriendsResponse) {
    FIELDS(code, response);
}

DESCRIBE(FriendUser) {
    FIELDS(ouid, username, avatar);
}

DESCRIBE(RequestsResponse::Item) {
    FIELDS(request_date, requester);
}

DESCRIBE(RequestsResponse::Page) {
    FIELD(requests_list);
}

DESCRIBE(RequestsResponse) {
    FIELDS(code, response);
}

DESCRIBE(SentRequestsResponse::Item) {
    FIELDS(request_date, receiver);
}

DESCRIBE(SentRequestsResponse::Page) {
    FIELD(requests_list);
}

DESCRIBE(SentRequestsResponse) {
    FIELDS(code, response);
}

DESCRIBE(BlockedResponse::Item) {
    FIELDS(ouid, username, service_account_id, platform);
}

DESCRIBE(BlockedResponse::Page) {
    FIELDS(blocked, total_count);
}

DESCRIBE(BlockedResponse) {
    FIELDS(code, response);
}

DESCRIBE(SearchResponse::Page) {
    FIELD(result);
}

DESCRIBE(SearchResponse) {
    FIELDS(code, response);
}

DESCRIBE(ActionResponse::Item) {
    FIELDS(message, code);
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
