#include "social/friends/PlayerEntries.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/FriendsWin.h"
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

void FriendRequestEntry::Created() {
    _acceptBtn->OnClick.Add(this, [this] { Post(&Friends::PostAcceptFriendsRequests, _ouid); });
    _denyBtn->OnClick.Add(this, &FriendRequestEntry::HandleOnDeny);
}

void FriendRequestEntry::SetData(const Friends::RequestItem& item) {
    _ouid = item.requester.ouid;
    ForeignText::Show(*_username, item.requester.username);
}

void FriendRequestEntry::HandleOnDeny() {
    auto reject = [ouid = _ouid, entry = Ref(&Object())] {
        Post(&Friends::PostRejectFriendsRequests, ouid, [entry] { SceneObject::Destroy(entry); });
    };
    Notices::Ask({.TitleText = Localized("social.rejectfriendrequest.header.label"),
                  .BodyText = Localized("social.rejectfriendrequest.body.label"),
                  .ConfirmBtnText = Localized("social.rejectfriendrequest.button.label"),
                  .CancelBtnText = Localized("social.blockfriend.button.label"),
                  .CancelOnlyCloses = true,
                  .ShowCloseBtn = true,
                  .ConfirmCallback = reject,
                  .CancelCallback = [ouid = _ouid] { Post(&Friends::PostBlock, ouid); }});
}

void BlockedUserEntry::Created() {
    _viewProfileBtn->OnClick.Add(this, [this] { FriendsWin::Current()->OnViewProfile(_ouid, _usernameString); });
}

void BlockedUserEntry::SetData(const BlockedResponse::Item& item) {
    _ouid = item.ouid;
    _usernameString = item.username;
    ForeignText::Show(*_username, item.username);
    _viewProfileBtn->GetComponent<TooltipTrigger>()->SetLocalizedMessages(
        {ForeignText::Localized("social.viewfriendprofile.available.label", item.username)});
}

void FriendSearchEntry::SetData(const SearchResponse::Item& item, bool isToggleable) {
    _ouid = item.ouid;
    ForeignText::Show(*_username, item.username);
    GetComponent<Toggle>()->SetInteractable(isToggleable);
}
