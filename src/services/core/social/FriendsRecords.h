#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/TextLimit.h"
#include "services/core/social/Presence.h"

// What the friends service sends. Lists come in pages; a page without its list is no answer. `TakeIn` makes a new item
// ready for the client: names are cut to a length that no player can cover the screen with.

struct FriendsResponse {
    DESCRIBED(FriendsResponse)

    struct Status {
        DESCRIBED(Status)

        int32_t seconds = 0;
        std::string timestamp;
        std::string text;
    };
    // One for each product that the friend uses.
    struct StatusInfo {
        DESCRIBED(StatusInfo)

        std::string last_activity_timestamp;
        std::string product_id;
        std::string platform;
        std::string main_game_status;
        std::string player_status;
        // A Presence::State as JSON.
        std::string custom_data;
        Status idle_status;
        Status offline_status;
    };
    struct Presence {
        DESCRIBED(Presence)

        std::string status;
        std::string first_party_status;
        std::vector<StatusInfo> status_info;
    };
    struct Item {
        DESCRIBED(Item)

        std::string ouid;
        std::string username;
        bool blocked = false;
        std::string friends_since;
        std::string service_account_id;
        std::string friendship_type;
        Presence presence;

        // What the friend's own client tells; offline when it tells nothing.
        const ::Presence::State& State() const { return _state; }
        bool IsOnline() const { return !::Presence::IsOffline(_state); }
        // By the player, since the start of the client.
        bool HasBeenMessaged() const;
        bool HasChatHistory() const;
        // Infinite when not messaged.
        double TimeSinceLastMessaged() const;

        void TakeIn();

    private:
        ::Presence::State _state = ::Presence::State::ConstructInvalid();
    };
    struct Page {
        DESCRIBED(Page)

        std::optional<std::vector<Item>> friend_list;
        int32_t total_count = 0;
    };

    int32_t code = 0;
    Page response;

    std::optional<std::vector<Item>>& GetList() { return response.friend_list; }
};

struct FriendUser {
    DESCRIBED(FriendUser)

    std::string ouid;
    std::string username;
    std::string avatar;

    void TakeIn() { username = TextLimit::Name(username); }
};

struct RequestsResponse {
    DESCRIBED(RequestsResponse)

    struct Item {
        DESCRIBED(Item)

        std::string request_date;
        // Only the other player is named: the requester of one that came, the receiver of one that was sent.
        FriendUser requester;
        FriendUser receiver;

        void TakeIn() {
            requester.TakeIn();
            receiver.TakeIn();
        }
    };
    struct Page {
        DESCRIBED(Page)

        std::optional<std::vector<Item>> requests_list;
    };

    int32_t code = 0;
    Page response;

    std::optional<std::vector<Item>>& GetList() { return response.requests_list; }
};

using SentRequestsResponse = RequestsResponse;

struct BlockedResponse {
    DESCRIBED(BlockedResponse)

    struct Item {
        DESCRIBED(Item)

        std::string ouid;
        std::string username;
        std::string service_account_id;
        std::string platform;

        void TakeIn() { username = TextLimit::Name(username); }
    };
    struct Page {
        DESCRIBED(Page)

        std::optional<std::vector<Item>> blocked;
        int32_t total_count = 0;
    };

    int32_t code = 0;
    Page response;

    std::optional<std::vector<Item>>& GetList() { return response.blocked; }
};

struct SearchResponse {
    DESCRIBED(SearchResponse)

    using Item = FriendUser;
    struct Page {
        DESCRIBED(Page)

        std::optional<std::vector<Item>> result;
    };

    int32_t code = 0;
    Page response;

    std::optional<std::vector<Item>>& GetList() { return response.result; }
};

// The answer to every friend action, with one item for each account.
struct ActionResponse {
    DESCRIBED(ActionResponse)

    struct Item {
        DESCRIBED(Item)

        std::string message;
        int32_t code = 0;
    };
    std::vector<Item> response_list;
};
