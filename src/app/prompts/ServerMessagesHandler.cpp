/*
 * Works through the backend's messages as a chain. `HandleNext` takes the next one, shows or skips
 * it, and `SetSeen` marks it before the chain goes on, until `Exit` reports the end.
 * `_isMessageUp` stays set for the whole chain: it stops `EachFrame` from starting a second one
 * and makes `HandleWhenFree` wait. The chain also ends at an order to restart or quit, and at a
 * balance change with a refund.
 */
#include "app/prompts/ServerMessagesHandler.h"

#include <algorithm>
#include <map>

#include "app/information/BalanceChangeWin.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/device/Browser.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "store/rewards/RewardsState.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using MessageType = ServerMessages::Type;

DESCRIBE(ServerMessagesHandler) {}

// The messages that this account has seen, by id, and when one that the backend still lists is marked as seen again.
// None is shown twice, also where the backend could not note it.
static std::map<int64_t, double>& Handled() {
    static AccountWide<std::map<int64_t, double>> handled;
    return *handled;
}

static Ref<ServerMessages> Service() {
    auto services = ServicesManager::Instance();
    return services ? services->ServerMessages : nullptr;
}

// None when all are done.
static const ServerMessages::ServerMessageData* NextMessage() {
    // Needs the service, so callers must test `Service()` first.
    const auto& messages = Service()->Messages();
    return Lists::FindIf(messages, [](auto& message) {
        auto handled = Handled().find(message.id);
        // A message marked at second 100 is stored with 160. It is passed over until then, and if
        // the backend still lists it, it comes up once more to be marked, not shown.
        return handled == Handled().end() || handled->second <= GameTime::RealSinceStart();
    });
}

void ServerMessagesHandler::EachFrame() {
    // The order of the tests matters, as `NextMessage` uses the service without a test. This chain
    // has no callback.
    if (_isPolling && !_isMessageUp && Service() && NextMessage())
        HandleServerMessages();
}

// Until the menu is unlocked, a new player only gets orders and urgent messages. The others are never shown.
static bool IsSkipped(const ServerMessages::ServerMessageData& message) {
    auto profile = Services().Profile;
    // Without a profile the menu counts as locked.
    bool isMenuOpen = profile && profile->HasOnboardingProgress(Profile::OnboardingProgressType::HasUnlockedMenu);
    bool isOrder = message.messageType == MessageType::Disconnect || message.messageType == MessageType::Exit ||
                   message.messageType == MessageType::Restart;
    return !isMenuOpen && !isOrder && message.messageUrgency != ServerMessages::Urgency::Push;
}

// Waits while a message is up that was shown as soon as it came.
Routine ServerMessagesHandler::HandleWhenFree(Completed completed) {
    if (_isMessageUp)
        co_await WaitUntil([this] { return !_isMessageUp; });
    // Raises the flag again at once, before anything is shown.
    HandleNext(completed);
}

void ServerMessagesHandler::HandleNext(const Completed& completed) {
    _isMessageUp = true;
    if (!Service() || !WinManager::Instance()) {
        Log::Error("Unexpected null data in ServerMessagesHandler. Exiting.");
        // The caller hears back here too, with an empty state, so the menus are not left waiting.
        return Exit(completed, {});
    }
    const Message* next = NextMessage();
    if (!next)
        return Exit(completed, {});
    // A copy, because the pointer leads into the service's list, while the message is needed over
    // many frames.
    Message message = *next;
    // An id that is already in the map has only come up to be marked again.
    if (IsSkipped(message) || Handled().contains(message.id))
        StartRoutine(SetSeen(message.id, [=, this] { HandleNext(completed); }));
    else if (message.subType == "Balance")
        HandleBalanceChange(message, completed);
    else
        ShowPopup(message, completed);
}

void ServerMessagesHandler::Exit(const Completed& completed, const StateInfo& nextState) {
    // Lowered before the callback, which may then ask for messages again without waiting for
    // itself. Chains started by polling have no callback.
    _isMessageUp = false;
    if (completed)
        completed(nextState);
}

// Goes on once the backend has noted it. A dead line doesn't hold the player.
Routine ServerMessagesHandler::SetSeen(int64_t messageId, std::function<void()> goOn) {
    constexpr double SecondsBetweenMarkings = 60, LongestWait = 5;
    const double now = GameTime::RealSinceStart();
    // Noted before the backend is asked, so the message is not picked again even if no answer
    // comes. Begun at second 100, the wait ends at 105 at the latest, and `goOn` runs in either
    // case.
    Handled()[messageId] = now + SecondsBetweenMarkings;
    Answer<> marked;
    Service()->SetSeen(messageId, marked);
    co_await WaitUntil([=] { return marked.IsGiven() || GameTime::RealSinceStart() >= now + LongestWait; });
    goOn();
}

// --- Texts and orders ---

static const char* ButtonKey(MessageType type) {
    switch (type) {
        case MessageType::Disconnect:
            return "common.dialog.disconnect";
        case MessageType::Exit:
            return "common.dialog.exit";
        case MessageType::Restart:
            return "common.dialog.reboot";
        // `ShowPopup` compares with this key to recognise a message that orders nothing, so the
        // two must change together.
        default:
            return "common.dialog.ok";
    }
}

void ServerMessagesHandler::ShowPopup(const Message& message, const Completed& completed) {
    using enum UIPopupWindow::GenericImageType;
    // Runs after the marking. The map is lost when the application ends, so the backend has to
    // hear of an order before it is carried out, or the same order could meet the player again at
    // the next start.
    auto carryOut = [=, this] {
        switch (message.messageType) {
            case MessageType::Disconnect:
            case MessageType::Restart:
                return ServicesManager::RebootApplication();
            case MessageType::Exit:
                return SettingsManager::Instance()->QuitApplication();
            default:
                return HandleNext(completed);
        }
    };
    // The popup can outlive this handler, hence the `Ref` that is tested before the routine
    // starts.
    auto confirm = [=, self = Ref(this)] {
        if (!message.url.empty())
            Browser::Open(message.url);
        if (self)
            self->StartRoutine(self->SetSeen(message.id, carryOut));
    };
    const std::string button = ButtonKey(message.messageType);
    // An image key that can't be parsed gives a popup without a picture.
    UIPopupWindow::Message notice{
        .TitleText = message.title,
        .BodyText = message.message,
        .ImageType = ParseEnum<UIPopupWindow::GenericImageType>(message.imageKey).value_or(NoImage),
        .ConfirmBtnText = Localized(button),
        .AwaitsStillHands = true,
        .AwaitsLonger = true};
    // A message that only tells something is marked when its popup hides. One with a link or an
    // order waits for the button itself: Exit without a link has the key "common.dialog.exit" and
    // so gets the `ConfirmCallback`.
    const bool onlyTells = message.url.empty() && button == "common.dialog.ok";
    (onlyTells ? notice.HideCallback : notice.ConfirmCallback) = confirm;
    Notices::Insist(std::move(notice));
}

// --- Changed cards ---

void ServerMessagesHandler::HandleBalanceChange(const Message& message, const Completed& completed) {
    if (message.balanceChange && !message.balanceChange->changes.empty()) {
        // Marked before the window opens, so a window that fails to load does not bring the
        // message back.
        StartRoutine(SetSeen(message.id,
                             [=, this] { StartRoutine(ShowBalanceChangeWindow(*message.balanceChange, completed)); }));
        return;
    }
    Log::Error(message.balanceChange
                   ? "No actual changes found in balance change data. Aborting balance change message."
                   : "No balance change data found. Aborting balance change message.");
    // Marked all the same, as the chain would otherwise meet this message again and again.
    StartRoutine(SetSeen(message.id, [=, this] { HandleNext(completed); }));
}

static bool HasRefund(const Rewards& rewards) {
    return std::ranges::any_of(rewards.RewardDescriptions(),
                               [](const auto& reward) { return reward.source == RewardSource::Refund; });
}

// Takes its arguments by value, because a coroutine lives on after the caller's references are
// gone.
Routine ServerMessagesHandler::ShowBalanceChangeWindow(ServerMessages::BalanceChange changes, Completed completed) {
    auto loaded = WinManager::Instance()->ShowWindow(BalanceChangeWin::WIN_NAME);
    co_await loaded;
    Ref<SceneObject> window = loaded.Value();
    // Whether the window or its component is missing, the chain goes on with the next message.
    auto view = window ? window->GetComponent<BalanceChangeWin>() : nullptr;
    if (!view) {
        Log::Error(window ? "Missing component on balance change win. Aborting."
                          : "Failed to load BalanceChangeWin. Aborting.");
        co_return HandleNext(completed);
    }
    AnimationUtils::PlayStandardInAnimation(*window, {.CompleteCallback = [=] { view->SetData(changes); }});

    Answer<> dismissed;
    Ref<Rewards> rewards = Services().Rewards;
    // Asked for while the window is still up, so the rewards can arrive as the player reads. Only
    // what is left of the wait gets a loading screen.
    const RoutineWait news = rewards->News();
    view->OnFinished.Add(dismissed);
    // A window that is destroyed without an answer ends the wait as well.
    co_await WaitUntil([=] { return dismissed.IsGiven() || !view; });
    if (!news.IsDone()) {
        LoadingScreenRequest loadingScreen("BalanceChange");
        co_await news;
    }
    // Only a caller with a callback can be sent to the refunded rewards. Messages that remain then
    // are left to polling or to the next call.
    if (!completed || !HasRefund(*rewards))
        co_return HandleNext(completed);
    Exit(completed, RewardsState::InfoFor(RewardsState::RewardDisplayMode::BalanceChange));
}
