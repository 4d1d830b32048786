/*
 * Searches players by name and lets one be chosen, either to send a friend request or to fetch a
 * profile for a callback. Open sets _acceptAction, which then decides the button's label, which
 * rows can be chosen, the text for an empty result and what Accept does. Search asks the friends
 * service, and ShowResults fills a fixed set of rows with the answer. Hide drops both action and
 * callback, so whatever needs them later must take them before.
 */
#include "social/friends/FriendsSearchWin.h"

#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/input/Keyboard.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/PlayerEntries.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(FriendsSearchWin, _rootContainer, _entriesToggleGroup, _searchStringInputField, _closeBtn, _searchBtn,
         _acceptBtn, _zeroResultsLabel, _note, _SEARCH_STRING_MAX_LENGTH, _SEARCH_RATE_LIMIT);

void FriendsSearchWin::Created() {
    // The rows already exist below this object and are reused for each search; their number limits
    // how many results can be seen.
    _entries = Object().GetComponentsInChildren<FriendSearchEntry>(Inactive::Include);
    _entriesToggleGroup->SetAllowsAllOff(true);
    for (const Ref<FriendSearchEntry>& entry : _entries) {
        Ref<Toggle> toggle = entry->GetComponent<Toggle>();
        toggle->SetGroup(_entriesToggleGroup);
        // Asks the whole group rather than using the new value, because one toggle going off may
        // mean that another has gone on.
        toggle->OnValueChanged.Add(this, [this](bool) { _acceptBtn->SetInteractable(_entriesToggleGroup->IsAnyOn()); });
    }
    _closeBtn->OnClick.Add(this, &FriendsSearchWin::Hide);
    _searchBtn->OnClick.Add(this, &FriendsSearchWin::Search);
    _acceptBtn->OnClick.Add(this, &FriendsSearchWin::Accept);
    // The focus routine has to start after Search, which stops all running routines.
    _searchStringInputField->OnSubmitted.Add(this, [this](const std::string&) {
        Search();
        // On a phone the keyboard would cover what was found.
        if (!PlatformUtils::IsMobilePlatform())
            StartRoutine(FocusFieldAgain());
    });
    _searchStringInputField->SetCharacterLimit(_SEARCH_STRING_MAX_LENGTH);
}

void FriendsSearchWin::ShowForPostFriendRequest() {
    Open(AcceptAction::PostFriendRequest);
    _searchStringInputField->Focus();
}

void FriendsSearchWin::ShowForGetProfile(const std::string& searchString, ProfileCallback callback) {
    if (searchString.empty())
        return;
    // Open empties the field, so the text is set after it, and Search reads the field, so it comes
    // last.
    Open(AcceptAction::GetProfile);
    _getProfileCallback = std::move(callback);
    _searchStringInputField->SetText(searchString);
    Search();
}

void FriendsSearchWin::Open(AcceptAction action) {
    _acceptAction = action;
    WinManager::Instance()->MoveToFront(Object());
    AnimationUtils::PlayStandardInAnimation(*_rootContainer, {.Immediate = true});

    ClearSelection();
    // This also cuts off the wait that would have released the search button, which is why the
    // button is enabled by hand below.
    StopAllRoutines();
    _searchStringInputField->SetText("");
    _searchBtn->SetInteractable(true);
    ShowNote("");
    _acceptBtn->Object()
        .GetComponentInChildren<Label>(Inactive::Include)
        ->SetText(Localized(action == AcceptAction::GetProfile ? "social.search.viewprofile"
                                                               : "social.addfriend.button.label"));
    for (const Ref<FriendSearchEntry>& entry : _entries)
        entry->Object().SetActive(false);
}

void FriendsSearchWin::Hide() {
    _acceptAction = AcceptAction::None;
    _getProfileCallback = nullptr;
    AnimationUtils::PlayStandardOutAnimation(*_rootContainer, {.Immediate = true});
}

void FriendsSearchWin::AlphaZeroEverything() {
    _rootContainer->GetComponent<CanvasGroup>()->SetAlpha(0);
}

bool FriendsSearchWin::HandleEscape() {
    Hide();
    return true;
}

void FriendsSearchWin::Search() {
    const std::string text = _searchStringInputField->Text();
    if (text.empty())
        return;
    // For testers, besides the search.
    if (ServicesManager::AllowTP() && Keyboard::IsShiftHeld())
        OnDebugDirectChallenge(text);
    // The searched text is captured with the request, so the note names it even if the field has
    // changed by the time of the answer.
    ServicesManager::Instance()->Friends->GetFriendsSearch(
        text, Bound(this, [this, text](bool isAnswered) { ShowResults(text, isAnswered); }));
    // The Return key searches even while the button is held back, whose time then begins anew.
    StopAllRoutines();
    // With a limit of 2 seconds, a second search by Return after 1.5 seconds keeps the button
    // locked until 3.5.
    StartRoutine(HoldSearchButtonBack());
}

Routine FriendsSearchWin::HoldSearchButtonBack() {
    _searchBtn->SetInteractable(false);
    co_await WaitSeconds(_SEARCH_RATE_LIMIT);
    _searchBtn->SetInteractable(true);
}

// The Return key ends the writing after it has started the search, so the field is focused a frame later.
Routine FriendsSearchWin::FocusFieldAgain() {
    co_await NextFrame();
    _searchStringInputField->Focus();
}

void FriendsSearchWin::ShowResults(const std::string& searched, bool isAnswered) {
    const ServicesManager& services = *ServicesManager::Instance();
    const auto& results = services.Friends->SearchResults();
    const bool isForProfile = _acceptAction == AcceptAction::GetProfile;
    // By what the window is for.
    constexpr const char* NothingFound[] = {"search.noresultsfound.label",
                                            "social.sendfriendrequest.NoSearchResults.body",
                                            "search.friendProfile.noresultsfound.label"};
    // The rows are about to stand for other players, so an old choice must not carry over to them.
    ClearSelection();
    // A failed request is told apart from an empty result first. The action's value is the index
    // into the texts, so these must keep the order of the enum: GetProfile is 2 and takes the
    // third.
    ShowNote(!isAnswered       ? Localized("error.generic.checkServerStatus")
             : results.empty() ? ForeignText::Localized(NothingFound[static_cast<size_t>(_acceptAction)], searched)
                               : "");
    // Goes over the rows, not the results: with 10 rows and 3 results, rows 0 to 2 are filled and
    // the others hidden; of 12 results, the last two are not shown.
    for (size_t i = 0; i < _entries.size(); i++) {
        _entries[i]->Object().SetActive(i < results.size());
        if (i >= results.size())
            continue;
        // Players may look at themselves, but not ask themselves to be a friend.
        const bool isSelectable = isForProfile || results[i].ouid != services.AuthData()->ouid;
        _entries[i]->SetData(results[i], isSelectable);
    }
}

void FriendsSearchWin::ShowNote(const std::string& text) {
    _zeroResultsLabel->SetText(text);
    _note->SetActive(!text.empty());
}

void FriendsSearchWin::ClearSelection() {
    for (const Ref<FriendSearchEntry>& entry : _entries)
        entry->GetComponent<Toggle>()->SetOnSilently(false);
    // The silent changes above do not reach the handler that updates this button, so it is locked
    // here.
    _acceptBtn->SetInteractable(false);
}

void FriendsSearchWin::Accept() {
    const auto selected = _entriesToggleGroup->TogglesOn();
    if (selected.empty())
        return Hide();
    // Taken before ClearSelection, which also locks the accept button against a second press while
    // the request is under way.
    const std::string ouid = selected[0]->GetComponent<FriendSearchEntry>()->GetOuid();
    ClearSelection();
    if (_acceptAction == AcceptAction::PostFriendRequest)
        return FriendsServiceUtilities::PostFriendsRequest(ouid, Bound(this, &FriendsSearchWin::Hide));
    // While one profile is being fetched, another is not started.
    if (_acceptAction == AcceptAction::GetProfile && !_profile.IsRunning())
        _profile = StartRoutine(FetchProfile(ouid));
}

Routine FriendsSearchWin::FetchProfile(std::string ouid) {
    // Copied because Hide, called below before the callback is used, clears the member.
    const ProfileCallback callback = _getProfileCallback;
    Answer<std::optional<ProfileForOuidResponse>> profile;
    {
        // The block limits the life of the loading request to the wait, so it has ended before the
        // window hides and the callback runs.
        const LoadingScreenRequest waiting("FriendsSearchWin", {.HasClearBg = true});
        ServicesManager::Instance()->Profile->GetProfile(ouid, profile);
        co_await waiting.For(profile);
    }
    // Without an answer the window stays open and the callback is not called. An answer that holds
    // no profile does go on to the callback.
    if (!profile.IsGiven())
        co_return;
    Hide();
    if (callback)
        callback(ouid, profile.Value());
}
