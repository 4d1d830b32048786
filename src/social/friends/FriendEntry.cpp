/*
 * Fills one row of the friends list and carries out its buttons. SetData stores the friend's
 * state, draws the name, status and picture, and ends with UpdateButtonStates, which decides from
 * that state and the player's own which buttons show. Watching and looking up the opponent send a
 * request and wait behind a popup or a loading screen. When the match turns out to be over, both
 * end in ShowMatchEndedPopup, which remembers its id so that the row no longer offers it.
 */
#include "social/friends/FriendEntry.h"

#include <algorithm>

#include "base/Lists.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/features/matches/Events.h"
#include "services/features/matches/Matching.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/FriendsWin.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(FriendEntry, _username, _status, _texts, _viewBtn, _playMatchBtn, _spectateBtn, _dualSpectateBtn,
         _addOpponentBtn, _view, _light, _doNotDisturbBackground, _chatAlertIcon, _views, _litRoom);
DESCRIBE(FriendEntryListGroup) {}

namespace {

using FriendsServiceUtilities::ShowNotice;

// The player's own statuses that allow challenging and watching.
constexpr Presence::UserPresence ValidButtonStates[] = {Presence::UserPresence::online, Presence::UserPresence::idle,
                                                        Presence::UserPresence::donotdisturb};
constexpr const char* SpectateErrorTitle = "spectator.observe.error.title";

// The status leaves open who is played against in an event.
bool IsAgainstPlayer(const Presence::State& match) {
    const Ptr<EventDescriptionStruct>& event = Services().Events->EventDescription();
    // The player keeps an event that is over until its reward is taken. Friends play the next one by then.
    const bool isSoloNow = event && event->isSolo && event->SecondsUntilEnd() > 0;
    // A friend in battling_event while a solo event still has time left gives false. Once 0
    // seconds are left, the answer is that of IsInMPMatch alone.
    return Presence::IsInMPMatch(match) && !(match.Status == Presence::UserPresence::battling_event && isSoloNow);
}

// The button must have a TooltipTrigger on its object. Each key becomes a message of its own, with
// the name filled in.
void SetTooltip(const Button& button, const std::string& username, const std::vector<const char*>& keys) {
    std::vector<std::string> messages;
    for (const char* key : keys)
        messages.push_back(ForeignText::Localized(key, username));
    button.GetComponent<TooltipTrigger>()->SetLocalizedMessages(messages);
}

}  // namespace

void FriendEntry::Created() {
    _viewBtn->OnClick.Add(this, [this] { FriendsWin::Current()->OnViewProfile(_ouid, _usernameString); });
    _playMatchBtn->OnClick.Add(this, &FriendEntry::HandleOnPlayMatch);
    _spectateBtn->OnClick.Add(this, [this] { Spectate(false); });
    _dualSpectateBtn->OnClick.Add(this, [this] { Spectate(true); });
    _addOpponentBtn->OnClick.Add(this, [this] {
        // Further presses are ignored until the routine that is running has ended.
        if (!_viewingOpponent.IsRunning())
            _viewingOpponent = StartRoutine(ViewOpponent());
    });
}

// --- What it shows ---

void FriendEntry::SetData(const Friends::FriendItem& item) {
    _ouid = item.ouid;
    _state = item.State();
    _usernameString = item.username;
    ShowName();
    _status->SetText(Localized(
        std::string(Presence::PresenceLocKeyPrefix_).append(Presence::GetUserPresenceLocKeySuffix(_state.Status))));
    // Has to follow SetText, because it goes by the line count of the new status. Rows without
    // _texts leave their labels where they are.
    if (_texts)
        CentreTexts();
    auto view = _views.find(_state.Status);
    // A status without a picture of its own gets the lit room.
    _view->SetSprite(view == _views.end() ? _litRoom : view->second);
    _light->Object().SetActive(!GetIsOffline());
    _doNotDisturbBackground->SetActive(_state.DoNotDisturb);
    GetComponent<CanvasGroup>()->SetAlpha(GetIsOffline() ? 0.6f : 1);
    UpdateButtonStates();
}

// The status has room for two lines. When it needs only one, it and the name stand lower by half a line.
void FriendEntry::CentreTexts() {
    Rectangle& texts = Rectangle::Of(_texts->Transform());
    // The label is two lines high, so half a line is a quarter of its height: at a height of 40 a
    // status of one line moves the texts down by 10. With two lines they go back to 0.
    const float lower = _status->LineCount() > 1 ? 0 : _status->Rectangle().Height() / 4;
    texts.SetAnchoredPosition({texts.AnchoredPosition().x, -lower});
}

void FriendEntry::ShowName() {
    ForeignText::Show(*_username, _usernameString);
    SetTooltip(*_viewBtn, _usernameString, {"social.viewfriendprofile.available.label"});
    SetTooltip(*_spectateBtn, _usernameString, {"social.spectate.tooltip"});
    SetTooltip(*_addOpponentBtn, _usernameString, {"social.viewopponentprofile.tooltip"});
}

void FriendEntry::UpdateButtonStates() {
    // Without this no button for playing or watching shows: the friend must be online, and the
    // player must not be searching for a match and must have one of the listed statuses.
    const bool mayAct = !GetIsOffline() && !Services().Matching->IsLocalPlayerMatching() &&
                        std::ranges::count(ValidButtonStates, Services().Presence->GetState().Status) > 0;
    // The last test hides a match that has proved to be over, although the friend's state may
    // still name it.
    const bool mayWatch = mayAct && Presence::IsInAMatch(_state) && !_state.DoNotDisturb &&
                          !_state.DisallowSpectators && GameNetworkManager::Instance()->IsOutsideOfMatch() &&
                          _state.MatchId != _failedMatchId;
    const bool hasTwoSides = mayWatch && IsAgainstPlayer(_state);
    const std::string opponent = hasTwoSides ? FindFriendOpponentOuidInFriendsList() : "";
    _playMatchBtn->Object().SetActive(mayAct && Presence::CanBeSentChallenge(_state));
    _spectateBtn->Object().SetActive(mayWatch);
    _dualSpectateBtn->Object().SetActive(hasTwoSides);
    // An opponent who is a friend has a row of their own, so the button is only for others.
    _addOpponentBtn->Object().SetActive(hasTwoSides && opponent.empty());
    if (!hasTwoSides)
        return;
    // With an opponent who is not in the list the id is empty, nothing is found and the answer is
    // true. The button then shows but can't be pressed, and its tooltip gains a second message.
    _dualSpectateBtn->SetInteractable(!FriendOpponentDisallowedSpectate(opponent));
    std::vector<const char*> keys{"social.dualspectate.tooltip"};
    if (!_dualSpectateBtn->IsInteractableSelf())
        keys.push_back("social.dualspectate.disabled.tooltip");
    SetTooltip(*_dualSpectateBtn, _usernameString, keys);
}

// Whoever has watched the match names it until their own next one.
std::string FriendEntry::FindFriendOpponentOuidInFriendsList() const {
    const auto& friends = Services().Friends->List();
    // This row's friend is in the list too and would be found as their own opponent without the
    // first test.
    const Friends::FriendItem* opponent = Lists::FindIf(friends, [this](const Friends::FriendItem& other) {
        return other.ouid != _ouid && other.State().MatchId == _state.MatchId && Presence::IsInAMatch(other.State());
    });
    return opponent ? opponent->ouid : "";
}

bool FriendEntry::FriendOpponentDisallowedSpectate(const std::string& ouid) {
    const Friends::FriendItem* opponent = Lists::Find(Services().Friends->List(), ouid, &Friends::FriendItem::ouid);
    return !opponent || opponent->State().DisallowSpectators || opponent->State().DoNotDisturb;
}

// Asked when a button is pressed and not in UpdateButtonStates, so the button stays and a notice
// tells why it doesn't work.
bool FriendEntry::GetIsSameBuildSetId() const {
    return _state.BuildSetId == Services().AuthData()->buildSetId;
}

void FriendEntry::LightWindow(float delay) {
    // Set at once, so that the window is dark for the whole delay before it fades in.
    _light->SetAlpha(0);
    Tween::Alpha(*_light, 1, {.Seconds = 0.15f, .Delay = delay});
}

void FriendEntry::SetChatAlertVisibility(bool isVisible) {
    _chatAlertIcon->SetActive(isVisible);
}

void FriendEntry::DismissChatAlert() {
    SetChatAlertVisibility(false);
    // A friend with whom there is no chat has no history to acknowledge.
    if (Ptr<ChatHistory> history = Services().Chat->FindChatHistory(_ouid))
        history->Acknowledge();
}

// --- Playing and watching ---

void FriendEntry::HandleOnPlayMatch() {
    if (GetIsSameBuildSetId())
        FriendsWin::Current()->OnPlayMatch(_ouid);
    else
        ShowNotice("deckSelect.dialog.title.challenge", "social.friendchallenge.wrongversion.body");
}

void FriendEntry::Spectate(bool watchesBothSides) {
    if (!GetIsSameBuildSetId()) {
        ShowNotice(SpectateErrorTitle, "social.spectator.wrongversion.body");
        return;
    }
    // None once the player has closed the dialog and so given up: the answer must not lead into the match any more. The
    // wait goes on when the friend, and so this row, leaves the list.
    auto dialog = std::make_shared<Ref<UIPopupWindow>>();
    *dialog = ShowNotice("matchmaking.observe.title", "social.spectator.loading", [dialog] {
        // Whoever empties the holder first wins. When the player closes the popup, the request is
        // cancelled; when the answer has come first, the holder is already empty and this does
        // nothing.
        if (std::exchange(*dialog, nullptr))
            Services().Matching->CancelInFlightSpectate();
    });
    // Holds the row by reference and not by a plain this, because the row may be gone when the
    // answer comes. The match id is taken now, as the state may name another match by then.
    auto answered = [dialog, row = Ref(this), matchId = _state.MatchId](const ClientSpectateRequestResult& answer) {
        // Emptied before Hide, or hiding the popup would count as giving up and cancel the
        // request.
        if (Ref<UIPopupWindow> waiting = std::exchange(*dialog, nullptr)) {
            waiting->Hide();
            HandleSpectateAnswer(answer, row, matchId);
        }
    };
    if (watchesBothSides)
        Services().Matching->MatchRequestSpectate(_ouid, FindFriendOpponentOuidInFriendsList(), answered);
    else
        Services().Matching->MatchRequestSpectate(_ouid, answered);
}

// An answer can be Ok and still bring no match or one without an address, which is taken to mean
// that the match has ended. Only a failed result code shows the general error.
void FriendEntry::HandleSpectateAnswer(const ClientSpectateRequestResult& answer, const Ref<FriendEntry>& row,
                                       const std::optional<std::string>& matchId) {
    const Ptr<MatchReady>& match = answer.gameReadyPlayerClient;
    if (answer.resultCode != ResultCode::Ok)
        ShowNotice(SpectateErrorTitle, "tournament.error.internal_server_error");
    else if (!match || match->ip.empty())
        ShowMatchEndedPopup(row, matchId);
    else if (!match->requestId.empty())
        GameNetworkManager::Instance()->ProcessMatchReady(*match, true);
}

Routine FriendEntry::ViewOpponent() {
    // Kept from before the wait, during which SetData may put another match into the state.
    const std::optional<std::string> matchId = _state.MatchId;
    Log::Info("Requesting opponent ouid for " + _ouid);
    Answer<std::optional<std::string>> answer;
    {
        // Lives only in this block, so that the loading screen is gone before a notice or a
        // profile opens.
        const LoadingScreenRequest waiting("FriendEntry", {.HasClearBg = true});
        Services().Matching->MatchRequestOpponentOuid(_ouid, answer);
        co_await waiting.For(answer);
    }
    // The wait can also end without an answer, and then nothing is shown.
    if (!answer.IsGiven())
        co_return;
    // None and empty differ here: none stands for a request that failed, an empty id for a match
    // that is over.
    const std::optional<std::string>& opponent = answer.Value();
    Log::Info("Received opponent ouid " + opponent.value_or("none"));
    if (!opponent)
        ShowNotice(SpectateErrorTitle, "tournament.error.internal_server_error");
    else if (opponent->empty())
        ShowMatchEndedPopup(this, matchId);
    else
        FriendsWin::Current()->OnViewProfile(*opponent, "");
}

// Shows the notice in any case, but touches the row only if it still exists.
void FriendEntry::ShowMatchEndedPopup(const Ref<FriendEntry>& row, const std::optional<std::string>& endedMatchId) {
    ShowNotice(SpectateErrorTitle, "social.spectator.matchover.body");
    if (!row)
        return;
    // When "m1" is noted here, the buttons for watching stay hidden until the friend's state names
    // another match, such as "m2".
    row->_failedMatchId = endedMatchId;
    // Needed because no new state has to come in: without it the buttons would stay until the next
    // SetData.
    row->UpdateButtonStates();
}
