/*
 * Keeps the friends panel in step with the services and turns presses in it into actions. Each
 * frame it compares the counters of the services with those last shown, and rebuilds rows, chat
 * alerts and titles where they differ. Which row is selected is held by the toggles of the rows
 * and not by a field, so the buttons and the chat handlers read it from there. The panel and the
 * chat share one overlay, which goes when neither is left open. Created connects the events, but
 * the frame work waits until Initialize has set a mode.
 */
#include "social/friends/FriendsWin.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/ClassWide.h"
#include "base/Lists.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "match/session/ChallengeFlow.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/PubSub.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/features/progress/Profile.h"
#include "social/ForeignText.h"
#include "social/friends/ChatLines.h"
#include "social/friends/FriendEntry.h"
#include "social/friends/FriendsChatWin.h"
#include "social/friends/FriendsSearchWin.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/PlayerEntries.h"
#include "social/profile/GenericProfileWin.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/FirstLook.h"
#include "ui/controls/UiListEntry.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(FriendsWin, _incomingTextColor, _outGoingTextColor, _chatWin, _recentMessagesOverlay, _searchWin,
         _friendsPanel, _friendsPanelOverlay, _street, _washingLine, _closeButton, _username, _doNotDisturbToggle,
         _friendsToggle, _blockedToggle, _requestsTitle, _friendsTitle, _blockedTitle, _requestEntryTemplate,
         _friendEntryTemplate, _blockedUserTemplate, _requestsListGroup, _friendsListGroup, _blockedListGroup,
         _noRequests, _noFriends, _noBlocked, _addFriend, _removeFriend, _blockUser, _unblockUser);

namespace {

// Set by Initialize, so code that may run earlier has to expect none, as StayInFrontOf does.
ClassWide<Ref<FriendsWin>> current;

// The selected entry of a list; none while its section is hidden.
template <class Entry>
Ref<Entry> SelectedIn(const UiListGroup<Entry>& group) {
    // The entry sits on the same object as its toggle. If several toggles were on, the first would
    // count.
    const auto toggles = group.TogglesOn();
    return toggles.empty() ? nullptr : toggles[0]->template GetComponent<Entry>();
}

// Brings the rows under `list` in line with `items`, keyed by ouid, so that a row belongs to a
// player and not to a position. The order of `items` travels separately in `places`.
template <class Entry, class Item, class OuidOf>
void ShowEntries(const std::vector<Item>& items, OuidOf ouidOf, const Entry& entryTemplate, const Component& list) {
    OrderedMap<std::string, Item> byOuid;
    OrderedMap<std::string, int> places;
    // A repeated ouid gives one row, with the last item and its place: from A, B, A come B at
    // place 1 and A at place 2.
    for (int place = 0; const Item& item : items) {
        byOuid[std::invoke(ouidOf, item)] = item;
        places[std::invoke(ouidOf, item)] = place++;
    }
    // A copy of the rows as they were. Added, removed or reordered rows make the comparison below
    // differ, while a new text in an unmoved row doesn't make the player wait.
    const auto before = list.Object().Children();
    UiListEntry::Refresh(byOuid, entryTemplate, list.Object(), {}, places);
    // A press that was aimed before the rows moved is not for who lies there now.
    if (list.Object().Children() != before)
        list.GetComponent<FirstLook>()->Await();
}

// Serves friends and blocked players alike, as both have a username. The language is fixed at
// "en", so the order doesn't change with the language of the game.
template <class Item>
bool IsBeforeByName(const Item& a, const Item& b) {
    return Text::Compare(a.username, b.username, "en") < 0;
}

// Online before offline; among those online, whom the player wrote to last. Times less than a second apart count as
// equal, so this is no order for std::sort.
bool IsListedBefore(const Friends::FriendItem& a, const Friends::FriendItem& b) {
    if (a.IsOnline() != b.IsOnline())
        return a.IsOnline();
    // With a at 10 seconds and b at 12, 10 + 1 <= 12 puts a first. With 10 and 10.5 neither comes
    // first, and they keep the order they came in. Such equality doesn't carry over: 0 equals 0.6
    // and 0.6 equals 1.2, yet 0 comes before 1.2. The last condition keeps a friend who was never
    // written to from going ahead on the strength of a time that means nothing.
    if (a.IsOnline() && (a.HasBeenMessaged() || b.HasBeenMessaged()))
        return a.TimeSinceLastMessaged() + 1 <= b.TimeSinceLastMessaged() && a.HasBeenMessaged();
    return IsBeforeByName(a, b);
}

}  // namespace

Ref<FriendsWin> FriendsWin::Current() {
    return *current;
}

// The colours are fields of the panel, so this may be called only while there is a current one.
Colour FriendsWin::GetMessageTextColor(MessageType type) {
    return type == MessageType::Incoming ? Current()->_incomingTextColor : Current()->_outGoingTextColor;
}

void FriendsWin::StayInFrontOf(SceneObject& window) {
    const Ref<FriendsWin> panel = Current();
    if (!panel)
        return;
    const Ref<SceneObject> canvas = panel->Object().Parent();
    const int next = panel->Object().SiblingIndex() + 1;
    // The neighbour is noted before the panel moves, and only on the first call. On a second call
    // the panel already lies at the end, and what follows it would say nothing about its usual
    // place.
    if (!panel->_windowBehind && next < canvas->ChildCount())
        panel->_neighbour = canvas->Child(next);
    panel->_windowBehind = &window;
    WinManager::Instance()->SetWindowAsLastSibling(panel->Object());
}

// Otherwise messages would lie over loading screens from then on.
void FriendsWin::ReturnToPlace() {
    _windowBehind = nullptr;
    // With A, panel, B, C the neighbour is B. After the move to the end B has index 1, which is
    // just the index the panel had. Without a neighbour the panel stays where it is.
    if (_neighbour)
        WinManager::Instance()->SetWindowSiblingIndex(Object(), _neighbour->SiblingIndex());
}

void FriendsWin::Created() {
    _friendsPanelOverlay->OnClick.Add(this, &FriendsWin::HideFriendsPanelAndChatWin);
    _closeButton->OnClick.Add(this, &FriendsWin::HideFriendsPanelAndChatWin);
    _chatWin->OnShow.Add(this, &FriendsWin::HandleChatShown);
    _chatWin->OnHide.Add(this, &FriendsWin::HandleChatHidden);
    _recentMessagesOverlay->OnChatMessageSelected.Add(this, &FriendsWin::HandlePreviewSelected);
    _doNotDisturbToggle->OnValueChanged.Add(this, &FriendsWin::HandleDoNotDisturb);
    _friendsListGroup->OnUiEntrySelected.Add(this, &FriendsWin::HandleFriendSelected);
    _addFriend->OnClick.Add(this, [this] { _searchWin->ShowForPostFriendRequest(); });
    _removeFriend->OnClick.Add(this, [this] { PartFromSelected(&FriendsServiceUtilities::AskToRemove); });
    _blockUser->OnClick.Add(this, [this] { PartFromSelected(&FriendsServiceUtilities::AskToBlock); });
    // Differs from parting with a friend: there is no chat to close, but the row has to be
    // deselected. That happens after a failed posting too, while a no leaves the selection as it
    // was.
    _unblockUser->OnClick.Add(this, [this] {
        Ref<BlockedUserEntry> entry = SelectedIn(*_blockedListGroup);
        if (!entry)
            return;
        // The row may have gone by then.
        auto unselect = [toggle = entry->GetComponent<Toggle>()] {
            if (toggle)
                toggle->SetOnSilently(false);
        };
        FriendsServiceUtilities::AskToUnblock(entry->GetOuid(), entry->GetUsername(), unselect);
    });
    _searchWin->OnDebugDirectChallenge.Add(this, &FriendsWin::OnPlayMatch);
    // Where there is no flow, as in a match, Initialize adds a handler that refuses challenges
    // instead.
    if (auto challenges = ChallengeFlow::Instance())
        ListenTo(*challenges);
}

// Makes this the current panel and lets EachFrame begin its work. The data counters start at -1,
// so that the first frames fill the lists.
void FriendsWin::Initialize(Mode mode) {
    *current = this;
    _mode = mode;
    if (mode == Mode::Match)
        PubSub::AddPushHandler("challenge", this, &FriendsWin::RefuseChallenge);
}

void FriendsWin::Destroyed() {
    // The flag lives in the settings and would stay true if the scene ended with the panel open.
    // When everything is torn down, the settings may have gone first.
    if (Ref<SettingsManager> settings = SettingsManager::Instance())
        settings->IsFriendsWinOpen = false;
}

void FriendsWin::EachFrame() {
    if (_mode == Mode::Uninitialized || !ServicesManager::Instance())
        return;
    // Nothing here is told when the window behind closes, so its state is looked up each frame.
    if (_windowBehind && !_windowBehind->IsActive())
        ReturnToPlace();
    const Friends& friends = *Services().Friends;
    if (friends.RequestsDataId() != _requestsDataId)
        UpdateRequestList();
    // Kept in a variable because UpdateFriendLists overwrites the stored counter, and the chat
    // alerts further down still need to know.
    const bool hasNewList = friends.ListDataId() != _friendsDataId;
    if (hasNewList || friends.BlockedDataId() != _blockDataId)
        UpdateFriendLists();
    const int32_t newestId = Services().Chat->RecentMessages()->NewestId;
    // Stores the new id and compares the old one in a single step. With 41 stored and 42 as the
    // newest, this frame sees a new message, and the next one compares 42 with 42.
    const bool hasNewMessage = std::exchange(_recentMessageId, newestId) != newestId;
    if (hasNewMessage) {
        _recentMessagesOverlay->Refresh();
        _chatWin->Refresh();
    }
    // Has to follow UpdateFriendLists, because the alerts are set on the rows, and rows just made
    // need theirs as well.
    if (hasNewMessage || hasNewList)
        RefreshChatAlerts();
    // A change of selection or tab has no counter, so the buttons are checked each frame while
    // they can be seen.
    if (IsFriendsPanelVisible())
        UpdateActionButtons();
}

// --- Opening and closing ---

bool FriendsWin::IsFriendsPanelVisible() const {
    return _friendsPanel->Object().IsActive();
}

bool FriendsWin::IsChatVisible() const {
    return _chatWin->IsVisible();
}

void FriendsWin::ToggleChatWin() {
    if (UiInputController::Hears(*this, Key::Return))
        _chatWin->ChatWinQuickOpen();
}

void FriendsWin::ShowFriendsPanel() {
    AudioPlaybackManager::PlayFxSfxAudio("ui_socialopen", 0);
    // HideFriendsPanelAndChatWin sets the rate back to Background. The lists are also fetched
    // right away, so the player needn't wait for the next round.
    Services().Friends->ChangeRefreshRate(Friends::RefreshRate::Foreground);
    FriendsServiceUtilities::RefreshLists();
    ForeignText::Show(*_username, Services().Profile->ProfileDescription().nickname);
    _doNotDisturbToggle->SetOn(Services().Presence->GetState().DoNotDisturb);

    AnimationUtils::PlayStandardInAnimation(_friendsPanel->Object(), {.Immediate = true});
    // Whoever is online stands at the top.
    for (const Ref<ScrollView>& list : _friendsPanel->Object().GetComponentsInChildren<ScrollView>(Inactive::Include))
        list->SetVerticalPosition(1);
    // Must come after the panel has been brought in, since ShowOverlay asks whether it is visible
    // to choose between fading and appearing at once, and to show the pictures of the town.
    ShowOverlay();
    UpdateActionButtons();
    LightWindows();
}

// The windows of friends light up from the top, one after another. Those out of sight do not wait longer.
void FriendsWin::LightWindows() {
    // The first row lights after 0.15 seconds, the second after 0.25 and the ninth after 0.95.
    // From the tenth on the delay stays at 1.
    float delay = 0.15f;
    for (const Ref<FriendEntry>& entry :
         _friendsListGroup->Object().GetComponentsInChildren<FriendEntry>(Inactive::Include)) {
        entry->LightWindow(delay);
        delay = std::min(delay + 0.1f, 1.0f);
    }
}

void FriendsWin::HideFriendsPanelAndChatWin() {
    // The search window closes in any case. The check after it keeps the closing sound from
    // playing when neither the panel nor the chat was open, for instance when a challenge begins.
    _searchWin->Hide();
    if (!IsFriendsPanelVisible() && !_chatWin->IsVisible())
        return;
    // Comes before the panel goes, because HideOverlay fades only while the panel is visible.
    // Hiding the chat also belongs before that, so that HandleChatHidden still finds the panel
    // open and leaves the overlay alone.
    HideOverlay();
    AudioPlaybackManager::PlayFxSfxAudio("ui_socialclose", 0);
    _chatWin->Hide();
    // Whoever is selected among the blocked stays so.
    for (const Ref<SceneObject> list : {&_requestsListGroup->Object(), &_friendsListGroup->Object()}) {
        // Silently, so that clearing the rows doesn't run the handlers of a selection. Rows behind
        // another tab are included, or they would still be selected at the next opening.
        for (const Ref<Toggle>& toggle : list->GetComponentsInChildren<Toggle>(Inactive::Include))
            toggle->SetOnSilently(false);
    }
    AnimationUtils::PlayStandardOutAnimation(_friendsPanel->Object(), {.Immediate = true});
    Services().Friends->ChangeRefreshRate(Friends::RefreshRate::Background);
}

bool FriendsWin::HandleEscape() {
    HideFriendsPanelAndChatWin();
    return true;
}

Ref<SceneObject> FriendsWin::EscapeFace() const {
    return &_friendsPanelOverlay->Object();
}

// Runs for the panel and for the chat alone, so the overlay may already be up.
void FriendsWin::ShowOverlay() {
    SettingsManager::Instance()->IsFriendsWinOpen = true;
    // The match may have opened prompts since, which must lie behind the panel.
    if (_mode == Mode::Match)
        WinManager::Instance()->SetWindowAsLastSibling(Object());
    // The chat can be open without the panel, and then these pictures stay away.
    const bool isInTown = _mode == Mode::MainMenu && IsFriendsPanelVisible();
    _street->SetActive(isInTown);
    _washingLine->SetActive(isInTown);
    SceneObject& overlay = _friendsPanelOverlay->Object();
    // It fades only with the panel.
    AnimationUtils::PlayFadeInAnimation(overlay, {.Immediate = overlay.IsActive() || !IsFriendsPanelVisible()});
}

void FriendsWin::HideOverlay() {
    SettingsManager::Instance()->IsFriendsWinOpen = false;
    AnimationUtils::PlayFadeOutAnimation(_friendsPanelOverlay->Object(), {.Immediate = !IsFriendsPanelVisible()});
}

void FriendsWin::HandleDoNotDisturb(bool isOn) {
    Services().Presence->SetDoNotDisturb(isOn);
    if (isOn)
        GameNetworkManager::Instance()->KickSpectators({}, "dndOn");
}

// --- The lists ---

void FriendsWin::UpdateRequestList() {
    // Noted here so that EachFrame doesn't rebuild the same requests again in the next frame.
    _requestsDataId = Services().Friends->RequestsDataId();
    const auto& requests = Services().Friends->Requests();
    _requestsTitle->SetText(Localized("social.friendrequestslist.title", requests.size()));
    _noRequests->SetActive(requests.empty());
    // The ouid lies one level down, in the requester, so a plain member pointer as for the other
    // two lists won't do.
    auto requester = [](const Friends::RequestItem& request) { return request.requester.ouid; };
    ShowEntries(requests, requester, *_requestEntryTemplate, *_requestsListGroup);
}

// Builds both lists whichever counter moved, because a block takes a player out of one and may put
// them into the other.
void FriendsWin::UpdateFriendLists() {
    const Friends& service = *Services().Friends;
    _friendsDataId = service.ListDataId();
    _blockDataId = service.BlockedDataId();

    // A copy, since removing and sorting must not touch the list of the service.
    std::vector<Friends::FriendItem> friends = service.List();
    // Done before counting, so that blocked players are missing from the title too: of five
    // entries with one blocked and two of the others online, it gets 2 and 4.
    std::erase_if(friends, [](const auto& item) { return item.blocked; });
    StableSort(friends, &IsListedBefore);
    _onlineFriendsCount = static_cast<int32_t>(std::ranges::count_if(friends, &Friends::FriendItem::IsOnline));
    _friendsTitle->SetText(Localized("social.friendslist.title", _onlineFriendsCount, friends.size()));
    _noFriends->SetActive(friends.empty());
    ShowEntries(friends, &Friends::FriendItem::ouid, *_friendEntryTemplate, *_friendsListGroup);

    std::vector<BlockedResponse::Item> blocked = service.Blocked();
    StableSort(blocked, &IsBeforeByName<BlockedResponse::Item>);
    _blockedTitle->SetText(Localized("social.blockedlist.title", blocked.size()));
    _noBlocked->SetActive(blocked.empty());
    ShowEntries(blocked, &BlockedResponse::Item::ouid, *_blockedUserTemplate, *_blockedListGroup);
    _chatWin->RefreshUI();
}

void FriendsWin::UpdateActionButtons() {
    // A toggle may stay on while its section is hidden, so the tab is checked along with the
    // selection. Block and unblock take turns: exactly one of them is shown, depending on the tab.
    const bool hasFriend = _friendsToggle->IsOn() && SelectedIn(*_friendsListGroup);
    _removeFriend->SetInteractable(hasFriend);
    _blockUser->SetInteractable(hasFriend);
    _blockUser->Object().SetActive(!_blockedToggle->IsOn());
    _unblockUser->SetInteractable(_blockedToggle->IsOn() && SelectedIn(*_blockedListGroup));
    _unblockUser->Object().SetActive(_blockedToggle->IsOn());
}

// A friend whose chat is open counts as read. For the others the history decides, and without a
// history there is no alert. Hidden rows are included, because messages also arrive while the
// panel is closed.
void FriendsWin::RefreshChatAlerts() {
    for (const Ref<FriendEntry>& entry :
         _friendsListGroup->Object().GetComponentsInChildren<FriendEntry>(Inactive::Include)) {
        Ptr<ChatHistory> history = Services().Chat->FindChatHistory(entry->GetOuid());
        if (_chatWin->IsVisible() && _chatWin->GetSelectedOuid() == entry->GetOuid())
            entry->DismissChatAlert();
        else
            entry->SetChatAlertVisibility(history && history->HasUnacknowledgedMessages());
    }
}

// --- The selected friend, and the chat ---

Ref<FriendEntry> FriendsWin::FindFriendEntry(const std::string& ouid) const {
    const auto entries = _friendsListGroup->Object().GetComponentsInChildren<FriendEntry>(Inactive::Include);
    return Lists::FindIf(entries, [&](const auto& candidate) { return candidate->GetOuid() == ouid; });
}

// Among rows that can be seen it is enough to switch the right one on, as their group switches off
// the rest. Hidden rows are set one by one, on or off, without telling anyone.
void FriendsWin::SelectFriendEntry(const std::string& ouid) {
    for (const Ref<FriendEntry>& entry :
         _friendsListGroup->Object().GetComponentsInChildren<FriendEntry>(Inactive::Include)) {
        const bool isMeant = entry->GetOuid() == ouid;
        // Behind another tab, the group would leave the others on.
        if (!entry->Object().IsActive())
            entry->GetComponent<Toggle>()->SetOnSilently(isMeant);
        else if (isMeant)
            entry->GetComponent<Toggle>()->SetOn(true);
    }
}

void FriendsWin::HandleFriendSelected(FriendEntry& entry) {
    // An offline friend without a history has nothing to read, so the chat closes. An offline
    // friend with one can still be looked up.
    if (entry.GetIsOffline() && !Services().Chat->FindChatHistory(entry.GetOuid()))
        _chatWin->Hide();
    else
        _chatWin->Show(entry.GetOuid());
}

void FriendsWin::HandleChatShown(const std::string& ouid) {
    // The chat can open from a message preview while the panel is closed, and then nothing else
    // has brought up the overlay.
    ShowOverlay();
    _recentMessagesOverlay->KeepClearOfChat(true);
    SelectFriendEntry(ouid);
    if (Ref<FriendEntry> entry = FindFriendEntry(ouid))
        entry->DismissChatAlert();
}

void FriendsWin::HandleChatHidden() {
    _recentMessagesOverlay->KeepClearOfChat(false);
    // While the panel is open it still needs the overlay.
    if (!IsFriendsPanelVisible())
        HideOverlay();
    // The chat window still names the friend it showed. Deselecting that row lets the next press
    // on it count as a new selection.
    if (Ref<FriendEntry> entry = FindFriendEntry(_chatWin->GetSelectedOuid()))
        entry->GetComponent<Toggle>()->SetOnSilently(false);
}

void FriendsWin::HandlePreviewSelected(const Message& message) {
    // None for a sender the service doesn't list; such a preview opens nothing, and neither does
    // one from a blocked player.
    const Friends::FriendItem* sender = Services().Friends->Find(message.FriendOuid);
    // Beside the open list, a letter only picks friends who are online.
    const bool isListVisible = IsFriendsPanelVisible() && _friendsToggle->IsOn();
    if (sender && !sender->blocked && (sender->IsOnline() || !isListVisible))
        _chatWin->Show(message.FriendOuid);
}

// Shared by removing and blocking, whose functions have the same type. Default arguments don't
// belong to that type, so the last argument must be given here. It closes the chat after the
// posting, even if that failed.
void FriendsWin::PartFromSelected(void (*ask)(const std::string& ouid, const std::string& username,
                                              std::function<void()> onAnswer)) {
    if (Ref<FriendEntry> entry = SelectedIn(*_friendsListGroup))
        ask(entry->GetOuid(), entry->GetUsername(), Bound(_chatWin.Get(), &FriendsChatWin::Hide));
}

void FriendsWin::OnViewProfile(const std::string& ouid, const std::string& nickname) {
    // A second press while a profile is still loading is ignored, so that two windows don't open.
    if (!ouid.empty() && !_profile.IsRunning())
        _profile = StartRoutine(ShowProfile(ouid, nickname));
}

// Takes its texts by value: the routine goes on after the caller has returned, when references
// could have ended.
Routine FriendsWin::ShowProfile(std::string ouid, std::string nickname) {
    // Can end in three ways: no answer given, an answer without a profile, or a profile. The first
    // ends quietly, the second tells the player, the third opens the window.
    Answer<std::optional<ProfileForOuidResponse>> profile;
    {
        // The loading screen lasts as long as this object. The inner block ends it before a notice
        // or the profile window appears.
        const LoadingScreenRequest waiting("FriendsWin", {.HasClearBg = true});
        Services().Profile->GetProfile(ouid, profile);
        co_await waiting.For(profile);
    }
    if (!profile.IsGiven())
        co_return;
    if (!profile.Value())
        co_return Notices::Tell("error.generic.title", ForeignText::Localized("profile.errorPopup.body", nickname));
    GenericProfileWin::Create(
        [ouid, nickname, answer = *profile.Value(), search = _searchWin](GenericProfileWin& window) {
            // The name in the answer is preferred to the caller's, which fills in when the answer
            // has an empty one.
            const std::string& answered = answer.profile.nickname;
            window.Show();
            window.SetData(answer);
            window.EnableFriendsProfileWin(ouid, answered.empty() ? nickname : answered, search);
        });
}
