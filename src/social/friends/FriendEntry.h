#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "services/core/social/Friends.h"
#include "ui/controls/IUiListEntry.h"
#include "ui/controls/UiListGroup.h"

struct ClientSpectateRequestResult;

// A friend in the panel: name, status, and what the player can do with that friend now.
class FriendEntry : public Component, public IUiListEntry<Friends::FriendItem> {
    DESCRIBED(FriendEntry, Component)

public:
    void SetData(const Friends::FriendItem& item) override;
    std::string GetComparisonKey() const override { return _ouid; }

    const std::string& GetOuid() const { return _ouid; }
    const std::string& GetUsername() const { return _usernameString; }
    bool GetIsOffline() const { return Presence::IsOffline(_state); }
    // The friend's client and the player's fit together.
    bool GetIsSameBuildSetId() const;
    // The other player of the friend's match; empty unless that is a friend, too.
    std::string FindFriendOpponentOuidInFriendsList() const;
    // Also true for somebody who is no friend.
    static bool FriendOpponentDisallowedSpectate(const std::string& ouid);

    void LightWindow(float delay);
    void SetChatAlertVisibility(bool isVisible);
    // Marks the friend's messages as read.
    void DismissChatAlert();

private:
    void Created() override;
    void Enabled() override { UpdateButtonStates(); }

    void CentreTexts();
    void ShowName();
    void UpdateButtonStates();

    void HandleOnPlayMatch();
    void Spectate(bool watchesBothSides);
    Routine ViewOpponent();
    // For both, the row may have gone.
    static void HandleSpectateAnswer(const ClientSpectateRequestResult& answer, const Ref<FriendEntry>& row,
                                     const std::optional<std::string>& matchId);
    static void ShowMatchEndedPopup(const Ref<FriendEntry>& row, const std::optional<std::string>& endedMatchId);

    Ref<Label> _username;
    Ref<Label> _status;
    // Around both, where the status may take two lines.
    Ref<SceneObject> _texts;
    Ref<Button> _viewBtn;
    Ref<Button> _playMatchBtn;
    Ref<Button> _spectateBtn;
    Ref<Button> _dualSpectateBtn;
    Ref<Button> _addOpponentBtn;
    Ref<Image> _view;
    Ref<CanvasGroup> _light;
    Ref<SceneObject> _doNotDisturbBackground;
    Ref<SceneObject> _chatAlertIcon;
    // What is seen through the friend's window, by status. All others show a lit room.
    std::map<Presence::UserPresence, Asset<Sprite>> _views;
    Asset<Sprite> _litRoom;

    std::string _ouid;
    std::string _usernameString;
    Presence::State _state;
    // The match that was over when the player wanted to watch it.
    std::optional<std::string> _failedMatchId;
    RoutineHandle _viewingOpponent;
};

class FriendEntryListGroup : public UiListGroup<FriendEntry> {
    DESCRIBED(FriendEntryListGroup, ToggleGroup)
};
