/*
 * Declares the rows for friend requests, blocked players and search results. The first two
 * implement `IUiListEntry`, with the player's ouid as their comparison key, and each has a list
 * group of its own. The search row does without that interface, and its `SetData` also takes
 * whether it can be toggled.
 */
#pragma once

#include <string>

#include "engine/Component.h"
#include "services/core/social/Friends.h"
#include "ui/controls/IUiListEntry.h"
#include "ui/controls/UiListGroup.h"

// The rows of players who are no friends.

// Somebody who would like to be a friend.
class FriendRequestEntry : public Component, public IUiListEntry<Friends::RequestItem> {
    DESCRIBED(FriendRequestEntry, Component)

public:
    void SetData(const Friends::RequestItem& item) override;
    // Empty until the first `SetData`. `Answering` reads it too, to know whose request is meant.
    std::string GetComparisonKey() const override { return _ouid; }

private:
    void Created() override;
    void HandleOnDeny();

    Ref<Label> _username;
    Ref<Button> _acceptBtn;
    Ref<Button> _denyBtn;

    std::string _ouid;
};

// Keeps the name as well as the ouid, because the profile is opened with both.
class BlockedUserEntry : public Component, public IUiListEntry<BlockedResponse::Item> {
    DESCRIBED(BlockedUserEntry, Component)

public:
    void SetData(const BlockedResponse::Item& item) override;
    std::string GetComparisonKey() const override { return _ouid; }

    // Refers to the row's own string, so the next `SetData` changes what the caller sees.
    const std::string& GetOuid() const { return _ouid; }
    const std::string& GetUsername() const { return _usernameString; }

private:
    void Created() override;

    Ref<Label> _username;
    Ref<Button> _viewProfileBtn;

    std::string _ouid;
    std::string _usernameString;
};

// A result of the search.
class FriendSearchEntry : public Component {
    DESCRIBED(FriendSearchEntry, Component)

public:
    void SetData(const SearchResponse::Item& item, bool isToggleable);
    const std::string& GetOuid() const { return _ouid; }

private:
    Ref<Label> _username;

    std::string _ouid;
};

class FriendRequestEntryListGroup : public UiListGroup<FriendRequestEntry> {
    DESCRIBED(FriendRequestEntryListGroup, ToggleGroup)
};

class BlockedUserEntryListGroup : public UiListGroup<BlockedUserEntry> {
    DESCRIBED(BlockedUserEntryListGroup, ToggleGroup)
};
