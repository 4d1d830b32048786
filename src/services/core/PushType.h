#pragma once

#include <algorithm>
#include <string>
#include <string_view>

// The type of a notice, written as its text: `PubSub::CreatePushNotification("shop_refresh")`. Nobody would hear a
// misspelt one, so a text that isn't listed here doesn't compile.
class PushType {
public:
    // Any other text reads past the end of the list, which the compiler refuses.
    consteval PushType(const char* text) : _text(*std::ranges::find(All, text)) {}
    operator std::string() const { return std::string(_text); }
    bool operator==(const PushType&) const = default;

private:
    static constexpr std::string_view All[] = {
        // From the backend.
        "matchready", "challenge", "chatmessage", "friends_changed", "servermessage", "logged_in_elsewhere", "packages",
        "rewards", "matchrewards", "entitlements", "purchasecompleted", "quests_refresh",
        // From the client's services to its windows.
        "packages_refresh", "quests_refreshed", "campaigns_refresh", "inventory_refresh", "generic_inventory_refresh",
        "server_messages_refresh", "shop_refresh", "purchasecompleted_rewardschecked"};

    std::string_view _text;
};
