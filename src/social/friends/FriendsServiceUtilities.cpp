#include "social/friends/FriendsServiceUtilities.h"

#include "base/Lists.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "social/ForeignText.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

using FriendsServiceUtilities::Action;

struct Question {
    const char* TitleKey;
    const char* BodyKey;
    const char* ConfirmKey;
    FriendsServiceUtilities::Posting Posting;
};

Ref<Friends> Service() {
    Ref<ServicesManager> services = ServicesManager::Instance();
    return services ? services->Friends : nullptr;
}

void Ask(const Question& question, const std::string& ouid, const std::string& username, Action onDone) {
    Notices::Ask({.TitleText = Localized(question.TitleKey),
                  .BodyText = ForeignText::Localized(question.BodyKey, username),
                  .ConfirmBtnText = Localized(question.ConfirmKey),
                  .CancelBtnText = Localized("common.dialog.no"),
                  .AwaitsStillHands = true,
                  .ConfirmCallback = [=] { FriendsServiceUtilities::Post(question.Posting, ouid, onDone); }});
}

// Whoever is no friend any more must not go on watching the player's hand.
void AskToPartFrom(const Question& question, const std::string& ouid, const std::string& username, Action onDone) {
    Ask(question, ouid, username, [username, onDone] {
        if (Ref<GameNetworkManager> match = GameNetworkManager::Instance())
            match->KickSpectators({username}, "kickPlayerBtn");
        if (onDone)
            onDone();
    });
}

void ShowOutcome(const std::string& titleKey, const std::string& body) {
    // Between two scenes there is no window to tell the outcome in.
    if (WinManager::Instance())
        Notices::Insist({.TitleText = Localized(titleKey), .BodyText = body, .ShowCloseBtn = true});
}

void ShowFailure(const char* bodyKey) {
    if (WinManager::Instance())
        Notices::TellOfFailure("error.generic.title", Localized(bodyKey));
}

bool IsDone(const std::optional<ActionResponse>& response) {
    return response && !response->response_list.empty() && response->response_list[0].code == 0;
}

// None unless the player has blocked them.
const std::string* NameOfBlocked(const std::string& ouid) {
    if (const auto* blocked = Lists::Find(Service()->Blocked(), ouid, &BlockedResponse::Item::ouid))
        return &blocked->username;
    const Friends::FriendItem* known = Service()->Find(ouid);
    return known && known->blocked ? &known->username : nullptr;
}

void ShowRequestSent() {
    ShowOutcome("social.addfriend.successdialog.title.label", Localized("social.addfriend.successdialog.body.label"));
}

}  // namespace

void FriendsServiceUtilities::PostFriendsRequest(const std::string& ouid, Action hideUiCallback) {
    if (const std::string* blocked = NameOfBlocked(ouid)) {
        ShowOutcome("social.addfriend.failuredialog.title.label",
                    ForeignText::Localized("social.errors.socialTriedToAddBlockedUser", *blocked));
        return hideUiCallback();
    }
    if (Service()->Find(ouid)) {
        ShowRequestSent();
        return hideUiCallback();
    }
    Service()->PostFriendsRequests({ouid}, [hideUiCallback](const std::optional<ActionResponse>& response) {
        if (IsDone(response))
            ShowRequestSent();
        else
            ShowFailure("social.addfriend.failuredialog.body.label");
        hideUiCallback();
    });
}

void FriendsServiceUtilities::Post(Posting posting, const std::string& ouid, Action onDone) {
    (*Service().*posting)({ouid}, [onDone = std::move(onDone)](const std::optional<ActionResponse>& response) {
        RefreshLists();
        if (!IsDone(response))
            ShowFailure("social.errors.actionFailed");
        else if (onDone)
            onDone();
    });
}

void FriendsServiceUtilities::AskToRemove(const std::string& ouid, const std::string& username, Action onDone) {
    AskToPartFrom({"social.removefriend.header.label", "social.removefriend.body.label",
                   "social.removefriendbutton.label", &Friends::PostUnfriend},
                  ouid, username, std::move(onDone));
}

void FriendsServiceUtilities::AskToBlock(const std::string& ouid, const std::string& username, Action onDone) {
    AskToPartFrom({"social.blockfriend.header.label", "social.blockfriend.body.label",
                   "social.blockfriend.button.label", &Friends::PostBlock},
                  ouid, username, std::move(onDone));
}

void FriendsServiceUtilities::AskToUnblock(const std::string& ouid, const std::string& username, Action onDone) {
    Ask({"social.unblockfriend.header.label", "social.unblockfriend.body.label", "social.unblockfriend.button.label",
         &Friends::PostUnblock},
        ouid, username, std::move(onDone));
}

void FriendsServiceUtilities::RefreshLists() {
    if (Ref<Friends> friends = Service()) {
        friends->GetFriends();
        friends->GetFriendsRequests();
        friends->GetBlocked();
    }
}

Ref<UIPopupWindow> FriendsServiceUtilities::ShowNotice(const std::string& titleKey, const std::string& bodyKey,
                                                       Action onHidden) {
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->Show(
        {.TitleText = Localized(titleKey), .BodyText = Localized(bodyKey), .ClickingBackgroundTriggersHide = true});
    popup->SetBeginHideCallback(std::move(onHidden));
    return popup;
}
