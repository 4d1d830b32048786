/*
 * Carries out what the player decides about other players: asking for friendship, parting,
 * blocking and unblocking. Parting, blocking and unblocking go through Ask, where a yes leads to
 * Post, which sends the posting, fetches the lists anew, reports a failure and then calls back. A
 * friend request needs no question, but is first held against the lists already at hand and posted
 * if they don't settle it. Nothing is stored here between calls, so what a later step needs
 * travels inside the callbacks.
 */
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

// The keys are bare pointers, and the struct is copied into a callback that runs much later. They
// must therefore point to text that lasts, as the string literals below do.
struct Question {
    const char* TitleKey;
    const char* BodyKey;
    const char* ConfirmKey;
    FriendsServiceUtilities::Posting Posting;
};

// Gives none while there is no ServicesManager, so a caller that can run at such a time has to
// check.
Ref<Friends> Service() {
    Ref<ServicesManager> services = ServicesManager::Instance();
    return services ? services->Friends : nullptr;
}

// The confirm callback copies the question, the ouid and `onAnswer`, because it runs long after
// the references passed in here have ended. A no has no callback, so `onAnswer` isn't called after
// it.
void Ask(const Question& question, const std::string& ouid, const std::string& username,
         std::function<void(bool isDone)> onAnswer) {
    Notices::Ask({.TitleText = Localized(question.TitleKey),
                  .BodyText = ForeignText::Localized(question.BodyKey, username),
                  .ConfirmBtnText = Localized(question.ConfirmKey),
                  .CancelBtnText = Localized("common.dialog.no"),
                  .AwaitsStillHands = true,
                  .ConfirmCallback = [=] { FriendsServiceUtilities::Post(question.Posting, ouid, onAnswer); }});
}

// Whoever is no friend any more must not go on watching the player's hand.
void AskToPartFrom(const Question& question, const std::string& ouid, const std::string& username, Action onAnswer) {
    // The kick waits for the service to agree: after a failed posting the other player is still a
    // friend and may go on watching. Outside a match there may be no GameNetworkManager.
    // Spectators are named by username here, not by ouid, which is why the name is captured.
    Ask(question, ouid, username, [username, onAnswer](bool isDone) {
        if (Ref<GameNetworkManager> match = GameNetworkManager::Instance(); match && isDone)
            match->KickSpectators({username}, "kickPlayerBtn");
        // The header lets callers leave the action out, and calling an empty std::function throws.
        if (onAnswer)
            onAnswer();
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

// No response, a response with an empty list and a code other than 0 all count as failure. Looking
// at the first entry is enough, because each posting here names a single ouid.
bool IsDone(const std::optional<ActionResponse>& response) {
    return response && !response->response_list.empty() && response->response_list[0].code == 0;
}

// None unless the player has blocked them.
const std::string* NameOfBlocked(const std::string& ouid) {
    // A block can show up in two places: in the list of blocked players, or as a flag on an entry
    // of the friends list. The result is a pointer and no copy, so use it at once, before the
    // lists can change.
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
    if (!Service())
        return;
    // An action that does nothing stands in for a missing one, so the exits below can call it
    // without a check.
    if (!hideUiCallback)
        hideUiCallback = [] {};
    // This has to come before the search for a friend: a blocked player may still have an entry
    // there, and would otherwise be reported as a request sent.
    if (const std::string* blocked = NameOfBlocked(ouid)) {
        ShowOutcome("social.addfriend.failuredialog.title.label",
                    ForeignText::Localized("social.errors.socialTriedToAddBlockedUser", *blocked));
        return hideUiCallback();
    }
    // For somebody the service already lists, success is reported without a posting.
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

// `posting` is a pointer to a member function of Friends. The outer brackets are needed, since a
// call binds more tightly than `.*`.
void FriendsServiceUtilities::Post(Posting posting, const std::string& ouid, std::function<void(bool)> onAnswer) {
    (*Service().*posting)({ouid}, [onAnswer = std::move(onAnswer)](const std::optional<ActionResponse>& response) {
        const bool isDone = IsDone(response);
        RefreshLists();
        if (!isDone)
            ShowFailure("social.errors.actionFailed");
        // Called without a check, so whoever uses Post must pass a function that isn't empty. Ask
        // hands on the lambdas of its callers, which do their own checking.
        onAnswer(isDone);
    });
}

void FriendsServiceUtilities::AskToRemove(const std::string& ouid, const std::string& username, Action onAnswer) {
    AskToPartFrom({"social.removefriend.header.label", "social.removefriend.body.label",
                   "social.removefriendbutton.label", &Friends::PostUnfriend},
                  ouid, username, std::move(onAnswer));
}

void FriendsServiceUtilities::AskToBlock(const std::string& ouid, const std::string& username, Action onAnswer) {
    AskToPartFrom({"social.blockfriend.header.label", "social.blockfriend.body.label",
                   "social.blockfriend.button.label", &Friends::PostBlock},
                  ouid, username, std::move(onAnswer));
}

void FriendsServiceUtilities::AskToUnblock(const std::string& ouid, const std::string& username, Action onAnswer) {
    // Goes straight to Ask, since unblocking gives no reason to kick a spectator. The flag of
    // success is dropped because the caller's action takes none.
    Ask({"social.unblockfriend.header.label", "social.unblockfriend.body.label", "social.unblockfriend.button.label",
         &Friends::PostUnblock},
        ouid, username, [onAnswer = std::move(onAnswer)](bool) {
            if (onAnswer)
                onAnswer();
        });
}

void FriendsServiceUtilities::RefreshLists() {
    // An answer to Post can arrive when the services are gone, and then there is nothing to
    // refresh. The callers don't wait for the lists: FriendsWin notices new ones by their
    // counters.
    if (Ref<Friends> friends = Service()) {
        friends->GetFriends();
        friends->GetFriendsRequests();
        friends->GetBlocked();
    }
}

Ref<UIPopupWindow> FriendsServiceUtilities::ShowNotice(const std::string& titleKey, const std::string& bodyKey,
                                                       Action onHidden) {
    // Other dialogs use this popup object too, so a caller that keeps the returned reference
    // should drop it once the popup begins to hide.
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->Show(
        {.TitleText = Localized(titleKey), .BodyText = Localized(bodyKey), .ClickingBackgroundTriggersHide = true});
    popup->SetBeginHideCallback(std::move(onHidden));
    return popup;
}
