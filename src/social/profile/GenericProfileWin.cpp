/*
 * Shows a player's profile in a window, with a section for searching and for adding, removing or
 * blocking that player. `Create` has the window loaded and hands it over; `SetData` then fills the
 * profile, `EnableFriendsProfileWin` opens the section, and `Show` brings the window to the front.
 * The section sets its buttons by the data in `Friends` and checks each frame whether that has
 * changed. A successful search replaces the player in the section and in the profile together.
 */
#include "social/profile/GenericProfileWin.h"

#include <algorithm>

#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsSearchWin.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/profile/CollectionProgress.h"
#include "social/profile/ProfileCard.h"
#include "social/profile/ProfileRanks.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

DESCRIBE(FriendProfileWin, _searchStringInputField, _searchClearBtn, _addFriendBtn, _removeFriendBtn, _unblockBtn,
         _blockBtn);
DESCRIBE(GenericProfileWin, _overlay, _closeButton, _profileCard, _ranks, _collectionProgress, _friendProfileWin);

static constexpr const char* GenericWindowName = "GenericProfileWin";

void FriendProfileWin::Created() {
    using namespace FriendsServiceUtilities;
    // The callback hides the whole section, not just this button.
    _addFriendBtn->OnClick.Add(
        this, [this] { PostFriendsRequest(_ouid, Bound(this, [this] { Object().SetActive(false); })); });
    // This handler and the next two read the ouid and the name at the press, so after a search
    // they concern the player who was found.
    _removeFriendBtn->OnClick.Add(this, [this] { AskToRemove(_ouid, _nickname); });
    _unblockBtn->OnClick.Add(this, [this] { AskToUnblock(_ouid, _nickname); });
    _blockBtn->OnClick.Add(this, [this] { AskToBlock(_ouid, _nickname); });
    _searchStringInputField->OnSubmitted.Add(this, &FriendProfileWin::Search);
    _searchClearBtn->OnClick.Add(this, [this] { _searchStringInputField->SetText(""); });
}

void FriendProfileWin::SetData(const std::string& ouid, const std::string& nickname,
                               const Ref<FriendsSearchWin>& searchWin) {
    _ouid = ouid;
    _nickname = nickname;
    _searchWin = searchWin;
    // Needed here because `EachFrame` notices changed lists but not a changed player.
    UpdateUi();
}

void FriendProfileWin::EachFrame() {
    const Friends& friends = *ServicesManager::Instance()->Friends;
    // Comparing the ids avoids a refresh in each frame, yet the buttons follow when a friend or a
    // block is added or removed elsewhere.
    if (friends.ListDataId() != _friendsDataId || friends.BlockedDataId() != _blockedDataId)
        UpdateUi();
}

void FriendProfileWin::UpdateUi() {
    const ServicesManager& services = *ServicesManager::Instance();
    const Friends& friends = *services.Friends;
    // Noted here and not in `EachFrame`, so that a refresh from `SetData` counts too and isn't
    // repeated in the next frame.
    _friendsDataId = friends.ListDataId();
    _blockedDataId = friends.BlockedDataId();

    const Friends::FriendItem* known = friends.Find(_ouid);
    const bool isOther = _ouid != services.AuthData()->ouid;
    // A block can appear as a flag on the known player or in the separate list of blocked players,
    // and either is enough.
    const bool isBlocked =
        (known && known->blocked) || std::ranges::count(friends.Blocked(), _ouid, &BlockedResponse::Item::ouid) > 0;
    // A stranger can be added or blocked, a known player removed or blocked, and a blocked one
    // only unblocked. On the player's own profile all four buttons are hidden.
    _addFriendBtn->Object().SetActive(isOther && !isBlocked && !known);
    _removeFriendBtn->Object().SetActive(isOther && !isBlocked && known);
    _unblockBtn->Object().SetActive(isOther && isBlocked);
    _blockBtn->Object().SetActive(isOther && !isBlocked);
}

void FriendProfileWin::Search(const std::string& name) {
    // Copies the name, since the answer may come after `Search` has returned. Without an answer
    // the present profile stays, and a notice tells the name that was searched for.
    auto found = [this, name](const std::string& ouid, const std::optional<ProfileForOuidResponse>& answer) {
        if (!answer)
            return Notices::Tell("error.generic.title", ForeignText::Localized("profile.errorPopup.body", name));
        SetData(ouid, answer->profile.nickname, _searchWin);
        // The card, the ranks and the collection belong to the window around this section, so the
        // answer has to go there as well.
        Object().GetComponentInParents<GenericProfileWin>(Inactive::Include)->SetData(*answer);
    };
    _searchWin->ShowForGetProfile(name, Bound(this, found));
}

void GenericProfileWin::Create(std::function<void(GenericProfileWin&)> onCreated) {
    // The caller's function is copied into the callback, because the window may be ready only
    // after `Create` has returned.
    WinManager::Instance()->PreloadWin(
        GenericWindowName, [onCreated](SceneObject& window) { onCreated(*window.GetComponent<GenericProfileWin>()); });
}

void GenericProfileWin::Created() {
    _overlay->OnClick.Add(this, &GenericProfileWin::Hide);
    _closeButton->OnClick.Add(this, &GenericProfileWin::Hide);
}

void GenericProfileWin::Show() {
    WinManager::Instance()->MoveToFront(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
}

void GenericProfileWin::SetData(const ProfileForOuidResponse& response) {
    _profileCard->Show(response.profile, response.categories);
    _ranks->Show(response.profile);
    // Uses the numbers from the response, where `ShowOwn` would read those of the player who is
    // logged in.
    _collectionProgress->Show(response.profile.collectionStats);
}

void GenericProfileWin::EnableFriendsProfileWin(const std::string& ouid, const std::string& nickname,
                                                const Ref<FriendsSearchWin>& searchWin) {
    if (!_friendProfileWin)
        return Log::Error("Attempting to enable the friends profile win, but that section is missing from the prefab.");
    // Also brings the section back if a friend request has hidden it before.
    _friendProfileWin->Object().SetActive(true);
    _friendProfileWin->SetData(ouid, nickname, searchWin);
}

// The window is destroyed as well, so showing a profile again starts with `Create`.
void GenericProfileWin::Hide() {
    WinManager::Instance()->HideAndDestroyWindow(GenericWindowName);
}

// Escape closes the window just as the overlay and the close button do.
bool GenericProfileWin::HandleEscape() {
    Hide();
    return true;
}
