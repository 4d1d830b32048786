/*
 * Names the fields that are read from the answers of the friends service, and works out for a
 * friend what the service does not send. Decoding fills an item, `TakeIn` then sets its presence
 * state, and the questions about chats ask the Chat service anew on each call, by the friend's
 * `ouid`.
 */
#include "services/core/social/FriendsRecords.h"

#include <limits>

#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"

DESCRIBE(FriendsResponse::Status, seconds, timestamp, text);
DESCRIBE(FriendsResponse::StatusInfo, last_activity_timestamp, product_id, platform, main_game_status, player_status,
         custom_data, idle_status, offline_status);
DESCRIBE(FriendsResponse::Presence, status, first_party_status, status_info);
// `_state` is not listed because it is not part of the answer; until `TakeIn` has run, the item
// counts as offline.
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
    // Worked out once from the decoded item, so a later change to `presence` shows only after
    // another `TakeIn`.
    _state = Friends::FindUserPresenceState(*this);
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
    // Infinity puts a friend without a message further back than any other. A message stamped 100
    // and asked about at 130 gives 30.
    return found == timestamps.end() ? std::numeric_limits<double>::infinity()
                                     : GameTime::RealSinceStart() - found->second;
}
