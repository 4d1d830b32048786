/*
 * Shows the player's own profile as a window above the current screen, with card, ranks,
 * collection, quests and matches. PlayerProfileOpener's button calls Open, which shows the window
 * by name and then fills it, or goes to the profile's menu state on a mobile layout. The buttons
 * lead on to the extras dialog, the avatar picker and the export of the collection. Quests are
 * drawn again whenever "quests_refreshed" is published.
 */
#include "social/profile/PlayerProfileWin.h"

#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/profile/CollectionProgress.h"
#include "social/profile/MatchList.h"
#include "social/profile/ProfileCard.h"
#include "social/profile/ProfileRanks.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestList.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/neighbours/FriendsPanel.h"
#include "ui/options/OptionsController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(PlayerProfileWin, _profileCard, _ranks, _collectionProgress, _questList, _matchList, _closeButton, _avatarBtn,
         _playerTitleBtn, _matchHistoryBtn, _viewGeneralStatsBtn, _exportCollectionBtn, _customizationToggle,
         _customizationToggleIcon, _customizationPanel);
DESCRIBE(PlayerProfileOpener) {}

// Open and Close must use the same name, as Close finds the window by it.
constexpr const char* OwnWindowName = "PlayerProfileWin";

using Tab = PlayerProfileExtrasWin::ProfileExtrasTab;

void PlayerProfileOpener::Created() {
    GetComponent<Button>()->OnClick.Add(&PlayerProfileWin::Open);
    // During a match the other screens cannot be reached.
    Object().SetActive(MainMenuNavManager::Instance() != nullptr);
}

void PlayerProfileWin::Open() {
    // The letters would be too small on a phone, which shows the same on the pages of the profile's own screen.
    if (PlatformUtils::IsMobileLayout()) {
        // The button lies on the friends' panel, which would cover those pages.
        FriendsPanel::Get().ToggleFriendsPanel();
        return StateMachine::GoTo({"PlayerProfileState"});
    }
    // Filling happens in this callback, because the window's components can't be reached before
    // the window manager hands it over.
    auto show = [](SceneObject& window) { window.GetComponent<PlayerProfileWin>()->UpdateUi(); };
    WinManager::Instance()->ShowWindow(OwnWindowName, show, {.FadeInOnly = true, .IsFront = true});
}

void PlayerProfileWin::Close() {
    WinManager::Instance()->HideAndDestroyWindow(OwnWindowName);
}

// Returning true reports the key as handled.
bool PlayerProfileWin::HandleEscape() {
    Close();
    return true;
}

void PlayerProfileWin::Created() {
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "quests_refreshed", Bound(this, &PlayerProfileWin::TryUpdateQuestsUi));

    // Connects an event to one tab of the extras dialog. The tab is captured by value, since this
    // helper's parameters are gone by the time of a click.
    auto opens = [this](Event<>& event, Tab tab) { event.Add(this, [this, tab] { ShowProfileExtrasWin(tab); }); };
    opens(_playerTitleBtn->OnClick, Tab::Titles);
    opens(_viewGeneralStatsBtn->OnClick, Tab::GeneralStats);
    opens(_matchHistoryBtn->OnClick, Tab::MatchHistory);
    opens(_matchList->OnMatchClicked, Tab::MatchHistory);
    _closeButton->OnClick.Add(&Close);
    // Closes the window first, so that it doesn't stay in front of the avatar picker.
    _avatarBtn->OnClick.Add([] {
        Close();
        StateMachine::GoTo({"AvatarPickerState"});
    });
    _exportCollectionBtn->OnClick.Add(&HandleExportCollectionOnClick);
    _customizationToggle->OnValueChanged.Add(this, &PlayerProfileWin::HandleOnCustomizationToggle);
    _questList->SetAllowQuestSkip(true);
}

// Each time the window is enabled, the customisation panel starts from the off position.
void PlayerProfileWin::Enabled() {
    _customizationToggle->SetOn(false);
}

void PlayerProfileWin::FirstFrame() {
    Services().Stats->Refresh();
}

// Fills the parts that show the player's own data, and nothing at all without a ready profile. The
// match list isn't among them, as it follows the stats service by itself; FirstFrame asks that
// service for new data.
void PlayerProfileWin::UpdateUi() {
    if (!Services().Profile->IsReady())
        return;
    _profileCard->ShowOwn();
    _ranks->ShowOwn();
    _collectionProgress->ShowOwn("PlayerProfileWin.UpdateCollectionsUi()");
    TryUpdateQuestsUi();
}

Ref<Transform> PlayerProfileWin::GetTitleStatsBtnTransform() const {
    return &_playerTitleBtn->Transform();
}

void PlayerProfileWin::ShowProfileExtrasWin(Tab activeTab) {
    // Holds the card rather than this window, because the card is all that has to change after a
    // new title. The callback is set before Show, so it is in place before the player can pick
    // one.
    auto show = [card = _profileCard, activeTab](SceneObject& window) {
        auto extras = window.GetComponent<PlayerProfileExtrasWin>();
        extras->OnTitleChanged = Bound(card.Get(), &ProfileCard::ShowOwn);
        extras->Show(*WinManager::Instance()->Popup(), activeTab);
    };
    WinManager::Instance()->ShowWindow("ProfileExtrasWin", show);
}

// --- Quests ---

void PlayerProfileWin::TryUpdateQuestsUi() {
    const Quests& quests = *Services().Quests;
    if (!_questList->Object().IsActive() || quests.GetResponseStatus() != Quests::ResponseStatus::Succeeded)
        return;
    // Open choices come first: while there are any, the player is offered those, and the list is
    // neither redrawn here nor marked as seen. A quest taken there is passed to the list by its
    // AddNewQuestHash.
    if (quests.QuestChoices().empty()) {
        _questList->UpdateUi(quests.QuestDescriptions(), QuestWin::QuestDisplayMode::AllQuests);
        QuestWin::MarkNewQuestsSeen();
    } else {
        QuestChooseWin::Offer(quests.QuestChoices(), {.OnTaken = Bound(_questList.Get(), &QuestList::AddNewQuestHash)});
    }
}

// --- Background and collection ---

void PlayerProfileWin::HandleOnCustomizationToggle(bool isOn) {
    // The icon stands for the closed panel, so it shows exactly when the toggle is off.
    _customizationToggleIcon->SetActive(!isOn);
    if (isOn)
        AnimationUtils::PlayStandardInAnimation(*_customizationPanel);
    else
        AnimationUtils::PlayStandardOutAnimation(*_customizationPanel);
}

void PlayerProfileWin::HandleExportCollectionOnClick() {
    OptionsController::ExportCollection();
}
