// How two friends agree on a match: the challenger's match request makes the backend ask the friend, and the answers
// of both sides travel as push messages.
#include <algorithm>

#include "base/ClassWide.h"
#include "base/JsonValue.h"
#include "base/Stopwatch.h"
#include "engine/Bound.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

// Counted from the last restart of the timer: when the friend accepts after 50 seconds, the
// challenge has another 60, not 10.
constexpr int64_t TimeoutMilliseconds = 60'000;
constexpr const char* DialogTitle = "deckSelect.dialog.title.challenge";

// The state of the one challenge that can run at a time, kept outside the window object.
// ForgetChallenge replaces it as a whole, so a field that is added here starts afresh with the
// next challenge, unless it is carried over there as Number is.
struct Challenge {
    // Empty when there is no challenge.
    std::string _inChallengeFlowWithOuid;
    // Decides which word the friend gets when the player backs out: "decline" after the friend's
    // request, "cancel" after the player's own.
    bool _requestWasFromFriend = false;
    bool _useChallengeTurnTimers = false;
    // Restarted when the challenge is sent and again when the friend accepts. It does not run
    // while the player is still looking at a friend's request, so no timeout falls in that time.
    Stopwatch _challengeTimer;
    // Grows when a challenge ends. A dialog acts after it has closed, when its challenge may be over.
    int Number = 0;
};
ClassWide<Challenge> challenge;

struct Ending {
    std::string_view Type;
    const char* NoticeKey;
};
// The message types that end a challenge, each with the notice for it. FindRefusal answers with
// "busy" and "locked", so those words have to stay the same in both places.
constexpr Ending Endings[] = {{"decline", "social.friendchallenge.rejected.body.label"},
                              {"cancel", "social.friendchallenge.challengercanceled.label"},
                              {"busy", "social.friendchallenge.generic.error"},
                              {"locked", "social.friendchallenge.friendintrolocked.label"}};

ServicesManager& Services() {
    return *ServicesManager::Instance();
}

bool IsInChallenge() {
    return !challenge->_inChallengeFlowWithOuid.empty();
}

// One open step is enough to make this false, and FindRefusal then answers "locked".
bool HasFinishedFirstRun() {
    using enum Profile::OnboardingProgressType;
    return std::ranges::all_of(std::array{HasUnlockedMenu, IsShopTutorialComplete, IsPackOpenTutorialComplete},
                               [](auto step) { return Services().Profile->HasOnboardingProgress(step); });
}

// True when the state is a valid one.
bool InValidChallengeState() {
    const Presence::State& state = Services().Presence->GetState();
    // Do not disturb turns away new challenges. During a challenge it doesn't count, or the
    // friend's "accept" would be refused as well.
    return (!state.DoNotDisturb || IsInChallenge()) && Presence::CanAcceptChallenge(state);
}

// None when the player takes messages of that sender.
const char* FindRefusal(const std::string& ouid) {
    if (!HasFinishedFirstRun())
        return "locked";
    // A sender who is not in the friends list is taken only where AllowTP holds.
    if (!InValidChallengeState() || (!Services().Friends->Find(ouid) && !ServicesManager::AllowTP()))
        return "busy";
    return nullptr;
}

}  // namespace

// A match request counts until the MatchReady with its own id is there. With request "b" open, a
// MatchReady left from request "a" still gives true, and one for "b" gives false.
bool FriendsWin::IsLocalPlayerMatching() {
    const Matching& matching = *Services().Matching;
    const Ptr<MatchReady>& ready = matching.CurrentMatchReady();
    return !matching.CurrentMatchRequestId().empty() &&
           (!ready || ready->requestId != matching.CurrentMatchRequestId());
}

// Empties every field but raises Number. A dialog that has remembered 3 then finds 4 and knows
// that its challenge is over.
void FriendsWin::ForgetChallenge() {
    *challenge = {.Number = challenge->Number + 1};
}

// A second call does nothing, because the exchange leaves InvalidID behind.
void FriendsWin::RemovePubSubHandler() {
    if (_pubsubId != PubSub::InvalidID)
        PubSub::RemoveHandler("challenge", std::exchange(_pubsubId, PubSub::InvalidID));
}

// --- Beginning ---

void FriendsWin::OnPlayMatch(const std::string& ouid) {
    // Runs last of the steps here: PreloadWin hands the loaded options to ask, ask puts them into
    // the popup, and the popup's confirm button calls this.
    auto begin = [this, ouid] {
        // Another friend's challenge may have come while the options were open.
        if (IsInChallenge())
            return;
        // Read when the options are confirmed, as they may change the setting while they are open.
        // The value is kept for ReEnterChallengePlayWin.
        challenge->_useChallengeTurnTimers = SettingsManager::Instance()->UseChallengeTurnTimer();
        ShowPlayWinForChallenge(ouid, challenge->_useChallengeTurnTimers);
    };
    auto ask = [begin = Bound(this, begin)](SceneObject& options) {
        Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
        popup->Object().SetActive(true);
        popup->SetTitleText(Localized("social.friendchallenge.options.title"));
        popup->SetConfirmButtonText(Localized("common.dialog.next"));
        popup->SetCancelButtonText(Localized("common.dialog.cancel"));
        popup->AddChildContent(options);
        popup->SetConfirmCallback(begin);
        popup->Show({.Object = &options,
                     .ShowCloseBtn = true,
                     .ShowConfirmBtn = true,
                     .ShowCancelBtn = true,
                     .ClickingBackgroundTriggersHide = true});
    };
    WinManager::Instance()->PreloadWin("FriendsChallengeWin", ask);
}

// Both sides enter a challenge through here, the challenger after the options and the friend after
// accepting. Without a handler nobody would open the play window, so no challenge is marked then.
void FriendsWin::ShowPlayWinForChallenge(const std::string& ouid, bool useTurnTimers) {
    if (!OnChallengeMatch.HasHandlers())
        return;
    HideFriendsPanelAndChatWin();
    // Set before the event is raised, so that its handlers already find the challenge running.
    challenge->_inChallengeFlowWithOuid = ouid;
    OnChallengeMatch({ouid, useTurnTimers, Bound(this, &FriendsWin::OnChallengeMatchmakingError)});
    SettingsManager::Instance()->LastPlayModeTypeWithPlayWinVisible = PlayModeType::Challenge;
}

// Passes a copy of the id. The parameter is a reference, and a handler that forgets the challenge
// would otherwise empty it in the middle of the call.
void FriendsWin::ReEnterChallengePlayWin() {
    if (IsInChallenge())
        ShowPlayWinForChallenge(std::string(challenge->_inChallengeFlowWithOuid), challenge->_useChallengeTurnTimers);
}

void FriendsWin::HandleChallengeSent() {
    challenge->_challengeTimer.Restart();
}

// --- Messages of the other side ---

void FriendsWin::HandleChallengePush(const std::string&, const std::string& payload) {
    const JsonValue message = JsonValue::Parse(payload);
    HandleChallengeMessage({message["ouid"].AsText(), message["type"].AsText()});
}

// Turns this error into the message that a busy friend would send, so that both take the same way
// out. Other result codes change nothing here.
void FriendsWin::OnChallengeMatchmakingError(const std::string& friendOuid, ResultCode resultCode) {
    if (resultCode == ResultCode::ChallengeFriendInMatch)
        HandleChallengeMessage({friendOuid, "busy"});
}

// Pushes and the matchmaking error both come through here. The end of the running challenge passes
// first, then refusals are sorted out, and only what is left is treated by its type. A "decline"
// from the challenged friend therefore arrives even when FindRefusal would say "busy".
void FriendsWin::HandleChallengeMessage(const ChallengeMessage& message) {
    if (message.ouid.empty())
        return;
    // The end of the player's own challenge counts wherever they are by now, or its windows would stay.
    const bool endsThisChallenge = message.ouid == challenge->_inChallengeFlowWithOuid &&
                                   std::ranges::count(Endings, message.type, &Ending::Type) > 0;
    if (const char* refusal = endsThisChallenge ? nullptr : FindRefusal(message.ouid)) {
        // Two players who both refuse would answer each other's refusals for ever.
        if (message.type == "request" || message.type == "accept")
            Services().Matching->MatchChallengeRespond(message.ouid, refusal);
        return;
    }
    const Friends::FriendItem* sender = Services().Friends->Find(message.ouid);
    // A sender who is not in the friends list is named by the id.
    const std::string name = sender ? sender->username : message.ouid;
    if (message.type == "request")
        HandleChallengeRequest(message.ouid, name);
    else if (message.type != "accept")
        HandleChallengeEnded(message, name);
    else if (message.ouid == challenge->_inChallengeFlowWithOuid)
        challenge->_challengeTimer.Restart();
}

// The player must be free in three ways: no challenge, no open match request and no match.
// Otherwise the friend gets "busy" and the state stays as it is.
void FriendsWin::HandleChallengeRequest(const std::string& ouid, const std::string& name) {
    if (IsInChallenge() || IsLocalPlayerMatching() || !GameNetworkManager::Instance()->IsOutsideOfMatch())
        return Services().Matching->MatchChallengeRespond(ouid, "busy");
    // Marked before the player has answered, so that a second request that comes while the popup
    // is open gets "busy".
    challenge->_inChallengeFlowWithOuid = ouid;
    challenge->_requestWasFromFriend = true;

    // The confirm button only sets this flag. The answer goes out from closed when the popup
    // hides, so closing it in another way declines.
    auto isAccepted = std::make_shared<bool>(false);
    auto closed = [this, ouid, isAccepted, number = challenge->Number] {
        // If the friend has taken the request back, Number has grown since the popup opened. Even
        // a confirmed popup then answers "decline", and the state, which may belong to a newer
        // challenge, is left alone.
        const bool isStillOn = challenge->Number == number;
        Services().Matching->MatchChallengeRespond(ouid, *isAccepted && isStillOn ? "accept" : "decline");
        if (!isStillOn)
            return;
        if (!*isAccepted)
            return ForgetChallenge();
        Services().Matching->MatchRequestCancel();
        ShowPlayWinForChallenge(ouid, false);
    };
    _requestPopup = WinManager::Instance()->Popup();
    _requestPopup->Show({.TitleText = Localized(DialogTitle),
                         .BodyText = ForeignText::Localized("social.friendchallenge.received.body.label", name),
                         .ImageResourcePath = "Common000/Social/Rivals",
                         .ConfirmBtnText = Localized("common.dialog.accept"),
                         .CancelBtnText = Localized("social.friendchallenge.reject.button.label"),
                         .ShowCloseBtn = true,
                         .ConfirmCallback = [isAccepted] { *isAccepted = true; },
                         .HideCallback = Bound(this, closed)});
    // Cleared as soon as hiding begins, so that HandleChallengeEnded hides the popup only while it
    // still shows this request.
    _requestPopup->SetBeginHideCallback(Bound(this, [this] { _requestPopup = nullptr; }));
}

void FriendsWin::HandleChallengeEnded(const ChallengeMessage& message, const std::string& name) {
    const Ending* ending = std::ranges::find(Endings, message.type, &Ending::Type);
    if (ending == std::end(Endings))
        return;
    const bool isOfThisChallenge = message.ouid == challenge->_inChallengeFlowWithOuid;
    if (isOfThisChallenge) {
        // Comes before the popup is hidden: its closed callback then sees the new number and does
        // not forget the challenge a second time.
        ForgetChallenge();
        // Holds a reference of its own, because hiding clears _requestPopup.
        if (Ref<UIPopupWindow> popup = _requestPopup)
            popup->Hide();
        CloseChallengeWindows(ending->NoticeKey, name);
    }
    // A "decline" cancels the match request only when it belongs to the running challenge. The
    // other endings go by whom the last request was made to, and so also cancel when no challenge
    // is marked any more.
    const bool wasAsked = SettingsManager::Instance()->LastRetryMatchRequestData->FriendOuid == message.ouid;
    if (message.type == "decline" ? isOfThisChallenge : wasAsked)
        Services().Matching->MatchRequestCancel();
}

// --- Ending ---

bool FriendsWin::HandleFlowCancelled() {
    // The result tells the caller whether there was a challenge to end.
    if (!IsInChallenge())
        return false;
    // A copy, because ForgetChallenge empties the id and the flag that the calls below still need.
    const Challenge ended = *challenge;
    ForgetChallenge();
    Services().Matching->MatchChallengeRespond(ended._inChallengeFlowWithOuid,
                                               ended._requestWasFromFriend ? "decline" : "cancel");
    Services().Matching->MatchRequestCancel(ended._inChallengeFlowWithOuid);
    return true;
}

void FriendsWin::FixedStep() {
    const Stopwatch& timer = challenge->_challengeTimer;
    // HandleChallengeSent starts the timer without looking for a challenge. The reset keeps such
    // time from counting against a later one.
    if (!IsInChallenge())
        return challenge->_challengeTimer.Reset();
    // Once the match is announced, the wait is over.
    if (!timer.IsRunning() || timer.ElapsedMilliseconds() < TimeoutMilliseconds ||
        !GameNetworkManager::Instance()->IsOutsideOfMatch())
        return;
    // Ends the challenge before the windows are told, so that the handlers of OnChallengeOver find
    // none running.
    HandleFlowCancelled();
    CloseChallengeWindows("social.friendchallenge.canceled.body.label", "");
}

// Windows close first and the notice opens after them. Without a handler for the event there is no
// notice either.
void FriendsWin::CloseChallengeWindows(const std::string& noticeKey, const std::string& name) {
    if (!OnChallengeOver.HasHandlers())
        return;
    OnChallengeOver();
    WinManager::Instance()->Popup()->Show({.TitleText = Localized(DialogTitle),
                                           .BodyText = ForeignText::Localized(noticeKey, name),
                                           .ConfirmBtnText = Localized("common.dialog.next"),
                                           .ClickingBackgroundTriggersHide = true});
}
