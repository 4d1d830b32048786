#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/core/ProfileRecords.h"
#include "ui/windows/UiInputController.h"

class FriendSearchEntry;

// Finds players by name, to ask them to be a friend or to look at their profile.
class FriendsSearchWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(FriendsSearchWin, Component)

public:
    // The answer is none when the profile could not be fetched.
    using ProfileCallback =
        std::function<void(const std::string& ouid, const std::optional<ProfileForOuidResponse>& answer)>;

    // Raised when a tester has searched with Shift held.
    Event<const std::string&> OnDebugDirectChallenge;

    void ShowForPostFriendRequest();
    // Does nothing for an empty text.
    void ShowForGetProfile(const std::string& searchString, ProfileCallback callback);
    void Hide();
    // For animations of the layout.
    void AlphaZeroEverything();

    bool HandleEscape() override;
    Ref<SceneObject> EscapeFace() const override { return _rootContainer; }

private:
    enum class AcceptAction : uint8_t { None, PostFriendRequest, GetProfile };

    void Created() override;
    void Open(AcceptAction action);
    void Search();
    Routine HoldSearchButtonBack();
    Routine FocusFieldAgain();
    void ShowResults(const std::string& searched, bool isAnswered);
    // Shows a text in place of results; an empty one hides the note.
    void ShowNote(const std::string& text);
    void ClearSelection();
    void Accept();
    Routine FetchProfile(std::string ouid);

    Ref<SceneObject> _rootContainer;
    Ref<ToggleGroup> _entriesToggleGroup;
    Ref<TextField> _searchStringInputField;
    Ref<Button> _closeBtn;
    Ref<Button> _searchBtn;
    Ref<Button> _acceptBtn;
    // The text of the note.
    Ref<Label> _zeroResultsLabel;
    Ref<SceneObject> _note;
    int32_t _SEARCH_STRING_MAX_LENGTH = 36;
    float _SEARCH_RATE_LIMIT = 2;

    std::vector<Ref<FriendSearchEntry>> _entries;
    AcceptAction _acceptAction = AcceptAction::None;
    ProfileCallback _getProfileCallback;
    RoutineHandle _profile;
};
