/*
 * Tells the player about friends through a banner and a button, both of which look at the services
 * in each frame. FriendNotification peeks at the waiting news, checks that it still holds and runs
 * one banner at a time; the news leaves the queue only after its banner has gone. FriendsButton
 * rewrites the online count when it differs, and counts unread messages again when the friends
 * list changes or the chat reports something.
 */
#include "social/friends/FriendAlerts.h"

#include <algorithm>

#include "engine/Answer.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsWin.h"
#include "ui/animation/AnimationUtils.h"

static bool IsAsking(const Friends& friends, const std::string& ouid) {
    return std::ranges::any_of(friends.Requests(), [&](const auto& request) { return request.requester.ouid == ouid; });
}

DESCRIBE(FriendNotification, _container, _label, _height, _heightWithChat);
DESCRIBE(FriendsButton, _onlineCount, _unreadMessageCount, _unreadMessageCountContainer);

void FriendNotification::EachFrame() {
    Ref<ServicesManager> services = ServicesManager::Instance();
    if (!services || !services->IsReady())
        return;
    Friends& friends = *services->Friends;
    // The news is thrown away and not held back, so nothing is caught up on after do not disturb
    // ends.
    if (services->Presence->GetState().DoNotDisturb)
        return friends.RemoveAllNotifications();
    // News that comes meanwhile stays in its queue until the banner is done.
    if (_showing.IsRunning())
        return KeepClearOfChat();
    // News that comes during a match is only told after it. By then the request may have been withdrawn.
    if (const Friends::RequestItem* request = friends.Requests_PeekNotifications()) {
        // Copied, since removing the notification may take away the item that the pointer refers
        // to.
        const FriendUser who = request->requester;
        if (!IsAsking(friends, who.ouid))
            return friends.Requests_RemoveNotifiction(who.ouid);
        _showing =
            StartRoutine(Notify(ForeignText::Localized("social.friendrequest.received.notification", who.username),
                                NotificationType::NewRequest, who.ouid));
    } else if (const Friends::FriendItem* news = friends.List_PeekNotifications()) {
        const std::string ouid = news->ouid;
        const Friends::FriendItem* who = friends.Find(ouid);
        // The friend may have been removed, blocked or gone offline since the news was queued. The
        // next frame then looks at the next news.
        if (!who || who->blocked || !who->IsOnline())
            return friends.List_RemoveNotifiction(ouid);
        _showing = StartRoutine(Notify(ForeignText::Localized("social.friendonlinealert.label", who->username),
                                       NotificationType::FriendIsOnline, ouid));
    }
}

// Takes its strings by value: the routine goes on after the call has returned, when references to
// the caller's strings would no longer hold.
Routine FriendNotification::Notify(std::string text, NotificationType type, std::string ouid) {
    // Moves the notice beside the open friends' panel, which would cover it.
    constexpr float StepAside = 404;
    _label->SetText(std::move(text));
    Ref<FriendsWin> panel = FriendsWin::Current();
    // Settled once for each banner. A panel that opens later does not push it aside.
    const float aside = panel && panel->IsFriendsPanelVisible() ? -StepAside : 0;
    Rectangle& banner = Rectangle::Of(_container->Transform());
    banner.SetAnchoredPosition({aside, _height});
    // Called here too, so that with an open chat the banner does not start at the wrong height and
    // jump in the next frame.
    KeepClearOfChat();
    Answer<> shown, hidden;
    AnimationUtils::PlayStandardInAnimation(*_container, {.CompleteCallback = shown, .Delay = 0.1f});
    co_await shown;
    // The delay is the time for which the banner can be read.
    AnimationUtils::PlayStandardOutAnimation(*_container, {.CompleteCallback = hidden, .Delay = 2.6f});
    co_await hidden;
    Friends& friends = *ServicesManager::Instance()->Friends;
    type == NotificationType::NewRequest ? friends.Requests_RemoveNotifiction(ouid)
                                         : friends.List_RemoveNotifiction(ouid);
}

// The chat may open while a notice shows. Once it has moved, the notice stays there.
void FriendNotification::KeepClearOfChat() {
    Ref<FriendsWin> panel = FriendsWin::Current();
    if (!panel || !panel->IsChatVisible())
        return;
    Rectangle& banner = Rectangle::Of(_container->Transform());
    banner.SetAnchoredPosition({banner.AnchoredPosition().x, _heightWithChat});
}

void FriendsButton::EachFrame() {
    Ref<ServicesManager> services = ServicesManager::Instance();
    Ref<FriendsWin> panel = FriendsWin::Current();
    if (!services || !services->AuthData() || !panel)
        return;
    // The count stored further down replaces the -1, so the handlers are added only once.
    if (_lastCount < 0) {
        services->Chat->OnMessageReceived.Add(this, &FriendsButton::UpdateUnreadMessageCount);
        services->Chat->OnMessageAcknowledged.Add(this, &FriendsButton::UpdateUnreadMessageCount);
    }
    const int32_t friendsId = services->Friends->ListDataId();
    // A changed list can add or drop a writer whose messages count, even when no message has come.
    if (std::exchange(_friendsDataId, friendsId) != friendsId)
        UpdateUnreadMessageCount();
    const AuthData& account = *services->AuthData();
    const int32_t count = account.isLimitedAccount || account.isAnonymousAccount ? 0 : panel->GetOnlineFriendsCount();
    if (std::exchange(_lastCount, count) != count)
        _onlineCount->SetText(std::to_string(count));
}

// Messages of those who are no friends any more don't count, because nobody could read them.
void FriendsButton::UpdateUnreadMessageCount() {
    const ServicesManager& services = *ServicesManager::Instance();
    int count = 0;
    for (const Ptr<ChatHistory>& history : services.Chat->ChatHistories()) {
        // Reads from the last message whose history this is, so a history must hold at least one.
        const auto* writer = services.Friends->Find(history->Messages.back().FriendOuid);
        if (writer && !writer->blocked)
            count += history->GetUnacknowledgedMessageCount();
    }
    _unreadMessageCount->SetText(std::to_string(count));
    _unreadMessageCountContainer->SetActive(count != 0);
}
