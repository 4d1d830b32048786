/*
 * Fills the rows for friend requests, blocked players and search results, and connects the buttons
 * of the first two in `Created`. A row keeps the ouid from its latest `SetData`, and the click
 * handlers read it at the press, so a row that is filled anew acts on its new player. Accepting
 * posts at once, while denying first asks in a dialog. Both go through `Answering`, which removes
 * the row only after the post reports success.
 */
#include "social/friends/PlayerEntries.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/FriendsWin.h"
#include "ui/controls/FirstLook.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

using FriendsServiceUtilities::Post;

DESCRIBE(FriendRequestEntry, _username, _acceptBtn, _denyBtn);
DESCRIBE(BlockedUserEntry, _username, _viewProfileBtn);
DESCRIBE(FriendSearchEntry, _username);
DESCRIBE(FriendRequestEntryListGroup) {}
DESCRIBE(BlockedUserEntryListGroup) {}

// The player's answer to a request. It counts also when the row has gone while a dialog asked.
static auto Answering(FriendRequestEntry& entry, FriendsServiceUtilities::Posting posting) {
    return [posting, ouid = entry.GetComparisonKey(), row = Ref(&entry.Object())] {
        Post(posting, ouid, [row](bool isDone) {
            // After a failed post the row stays, so the player can answer again.
            if (!isDone)
                return;
            // Must come before the row is destroyed, since the search for the parent starts from
            // it.
            if (row)
                row->GetComponentInParents<FirstLook>(Inactive::Include)->Await();
            SceneObject::Destroy(row);
        });
    };
}

void FriendRequestEntry::Created() {
    // Builds the answer at the press and not here, so that it takes the ouid which the row has by
    // then.
    _acceptBtn->OnClick.Add(this, [this] { Answering(*this, &Friends::PostAcceptFriendsRequests)(); });
    _denyBtn->OnClick.Add(this, &FriendRequestEntry::HandleOnDeny);
}

void FriendRequestEntry::SetData(const Friends::RequestItem& item) {
    _ouid = item.requester.ouid;
    ForeignText::Show(*_username, item.requester.username);
}

// Confirming rejects the request, while the cancel button carries a second answer, blocking the
// sender. Both callbacks copy the ouid as the dialog opens.
void FriendRequestEntry::HandleOnDeny() {
    Notices::Ask({.TitleText = Localized("social.rejectfriendrequest.header.label"),
                  .BodyText = Localized("social.rejectfriendrequest.body.label"),
                  .ConfirmBtnText = Localized("social.rejectfriendrequest.button.label"),
                  .CancelBtnText = Localized("social.blockfriend.button.label"),
                  .CancelOnlyCloses = true,
                  .ShowCloseBtn = true,
                  .ConfirmCallback = Answering(*this, &Friends::PostRejectFriendsRequests),
                  .CancelCallback = Answering(*this, &Friends::PostBlock)});
}

void BlockedUserEntry::Created() {
    _viewProfileBtn->OnClick.Add(this, [this] { FriendsWin::Current()->OnViewProfile(_ouid, _usernameString); });
}

void BlockedUserEntry::SetData(const BlockedResponse::Item& item) {
    _ouid = item.ouid;
    // Kept beside the label because opening the profile needs the name again.
    _usernameString = item.username;
    ForeignText::Show(*_username, item.username);
    _viewProfileBtn->GetComponent<TooltipTrigger>()->SetLocalizedMessages(
        {ForeignText::Localized("social.viewfriendprofile.available.label", item.username)});
}

void FriendSearchEntry::SetData(const SearchResponse::Item& item, bool isToggleable) {
    _ouid = item.ouid;
    ForeignText::Show(*_username, item.username);
    // Needs a `Toggle` on the same object as this entry.
    GetComponent<Toggle>()->SetInteractable(isToggleable);
}
