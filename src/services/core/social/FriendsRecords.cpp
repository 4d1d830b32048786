#include "services/core/social/FriendsRecords.h"

#include <algorithm>
#include <limits>

#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/social/Chat.h"

DESCRIBE(FriendsResponse::Status, seconds, timestamp, text);
DESCRIBE(FriendsResponse::StatusInfo, last_activity_timestamp, product_id, platform, main_game_status, player_status,
         custom_data, idle_status, offline_status);
DESCRIBE(FriendsResponse::Presence, status, first_party_status, status_info);
DESCRIBE(FriendsResponse::Item, ouid, username, blocked, friends_since, service_account_id, friendship_type, presence);
DESCRIBE(FriendsResponse::Page, friend_list, total_count);
DESCRIBE(FriendsResponse, code, response);
DESCRIBE(FriendUser, ouid, username, avatar);
DESCRIBE(RequestsResponse::Item, request_date, requester, receiver);
DESCRIBE(RequestsResponse::Page, requests_list);
DESCRIBE(RequestsResponse, code, response);
DESCRIBE(BlockedResponse::Item, ouid, username, service_account_id, platform);
DESCRIBE(BlockedResponse::Page, blocked, total_count);
DESCRIBE(BlockedResponse, code, response);
DESCRIBE(SearchResponse::Page, result);
DESCRIBE(SearchResponse, code, response);
DESCRIBE(ActionResponse::Item, message, code);
DESCRIBE(ActionResponse, response_list);

void FriendsResponse::Item::TakeIn() {
    username = TextLimit::Name(username);
    ReadState();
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
        Log::Info(Format("Exception deserializing Presence.State from a json string: {0}\nResponse: {1}", error.what(),
                         own->custom_data));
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
