#include "menu/overlay/MainMenuOverlayController.h"

#include <algorithm>
#include <span>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/StateMachine.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestEntry.h"
#include "social/quests/QuestWin.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuOverlayController) {
    FIELD(_overlayViewMobile);
    FIELD(_overlayViewDesktop);
}

namespace {

using Style = MainMenuOverlayController::Style;
using enum Style;

using StyleByName = std::pair<std::string_view, Style>;

constexpr StyleByName StylesOfStates[] = {
    {"StoryState", MINIMAL_NO_BARS},
    {"SoloArena", MINIMAL_NO_BARS},
    {"VersusArena", MINIMAL_NO_BARS},
    {"AvatarPickerState", MINIMAL_NO_BARS},
    {"PackOpenState", MINIMAL_NO_BARS},
    {"SeasonRolloverState", MINIMAL_NO_BARS},
    {"IntroOnboardingState", MINIMAL_NO_BARS},
    {"EndGameState", MINIMAL_NO_BARS},
    {"RewardsState", MINIMAL_NO_BARS},
    {"DeckEditorState", CARDS_COLLECTION},
    {"StoreState", STORE},
    {"CollectionLandingState", FULL},
    {"SoloLandingState", FULL},
    {"VersusLandingState", FULL},
    {"PlayerProfileState", FULL},
    {"EventsState", FULL},
    {"MainMenu", FULL},
};

constexpr StyleByName StylesOfSubStates[] = {
    {"CardSelection", ARENA_DRAFT},
    {"PurchasePickerWin", STORE},
    {"Onboarding_FinishPackPurchaseForcePackOpen", PACK_OPEN_TUTORIAL},
};

Style Find(std::span<const StyleByName> styles, std::string_view name, Style otherwise) {
    auto found = std::ranges::find(styles, name, &StyleByName::first);
    return found == styles.end() ? otherwise : found->second;
}

Style GetStyleFromStateState(const SceneObject& state) {
    Style style = Find(StylesOfStates, state.Name(), MINIMAL);
    bool isEditing =
        style == CARDS_COLLECTION && state.GetComponent<State>()->SubState == "DeckEditorState_DeckEditorActive";
    return isEditing ? CARDS_DECK_EDITOR : style;
}

}  // namespace

void MainMenuOverlayController::OnRegistration() {
    for (const auto& view : {_overlayViewMobile, _overlayViewDesktop}) {
        if (view)
            ListenTo(*view);
    }
    auto notices = PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object());
    notices->RegisterHandler("packages_refresh", Bound(this, &MainMenuOverlayController::HandleOnPackagesRefresh));
    notices->RegisterHandler("quests_refreshed", Bound(this, &MainMenuOverlayController::HandleOnQuestsRefresh));
}

void MainMenuOverlayController::ListenTo(MainMenuOverlayView& view) {
    view.OnFriends.Add(this, [this] { OnFriends(); });
    view.OnOptions.Add(this, [this] { OnOptions(); });
    view.OnPackOpen.Add(this, [this] { OnPackOpen(); });
    view.OnCollection.Add(this, [this] { OnCollection(); });
    view.OnProfile.Add(this, [this] { OnProfile(); });
    view.OnTickets.Add(this, [this] { OnTickets(); });
    view.OnNews.Add(this, &MainMenuOverlayController::HandleOnNews);
    view.OnQuests.Add(this, &MainMenuOverlayController::HandleOnQuests);
    view.OnBackground.Add(this, &MainMenuOverlayController::HandleOnBackground);
    view.OnQuestListEntry.Add(this, &MainMenuOverlayController::HandleOnQuestListEntry);
}

void MainMenuOverlayController::Init(StateMachine& stateMachine) {
    if (!View())
        return;
    stateMachine.OnStateEntered.Add(this, &MainMenuOverlayController::HandleOnStateEntered);
    stateMachine.OnStateExited.Add(this, &MainMenuOverlayController::HandleOnStateExited);
    stateMachine.OnSubStateChanged.Add(this, &MainMenuOverlayController::HandleOnSubStateChanged);
    View()->Object().SetActive(true);
    View()->UpdatePackCountText();
    _isInitialized = true;
    TryRegisterEscHandler();
}

void MainMenuOverlayController::TryRegisterEscHandler() {
    if (!_isInitialized)
        return;
    auto input = WinManager::Instance()->GetUiInputController();
    input->RemoveEscHandler(*this);
    input->AddEscHandler(*this);
}

void MainMenuOverlayController::Disabled() {
    StopAllRoutines();
    if (auto manager = WinManager::Instance())
        manager->GetUiInputController()->RemoveEscHandler(*this);
}

Ref<MainMenuOverlayView> MainMenuOverlayController::View() const {
    return PlatformUtils::IsMobileLayout() ? _overlayViewMobile : _overlayViewDesktop;
}

void MainMenuOverlayController::SetCurrencyBtnsInteractable(bool interactable) {
    if (_isInitialized)
        View()->SetCurrencyBtnsInteractable(interactable);
}

Ref<Transform> MainMenuOverlayController::GetOpenPacksBtnTransform() const {
    return _isInitialized ? View()->GetOpenPacksBtnTransform() : nullptr;
}

Ref<Transform> MainMenuOverlayController::GetDailyQuestTransform() const {
    return _isInitialized ? View()->GetDailyQuestTransform() : nullptr;
}

// --- Styles ---

void MainMenuOverlayController::UpdateUi(Style style) {
    if (!_isInitialized)
        return;
    View()->MoveWidgetsTo(WinManager::Instance()->GetRoot("MainMenuOverlayWidgets"));
    View()->UpdateUi(style);
}

void MainMenuOverlayController::HandleOnStateEntered(SceneObject& state) {
    View()->UpdateUi(GetStyleFromStateState(state));
    View()->SetProfileToggleValue(state.Name() == "PlayerProfileState");
}

void MainMenuOverlayController::HandleOnStateExited(SceneObject& state) {
    if (state.Name() == "PlayerProfileState")
        View()->SetProfileToggleValue(false);
}

void MainMenuOverlayController::HandleOnSubStateChanged(SceneObject& state, const std::string& subState) {
    View()->UpdateUi(Find(StylesOfSubStates, subState, GetStyleFromStateState(state)));
}

void MainMenuOverlayController::HandleOnPackagesRefresh() {
    if (_isInitialized)
        View()->UpdatePackCountText();
}

// --- News and quests ---

void MainMenuOverlayController::HandleOnNews() {
    MainMenuOverlayView& view = *View();
    if (view.IsWidgetAnimating())
        return;
    if (view.IsNewsWidgetVisible())
        return view.HideAllWidgetUi();
    view.SetNewsWidgetVisibility(true);
    view.SetBackgroundVisibility(true);
    view.SetQuestListVisibility(false);
}

void MainMenuOverlayController::HandleOnQuests() {
    MainMenuOverlayView& view = *View();
    if (view.IsWidgetAnimating())
        return;
    if (view.IsQuestListVisible())
        return view.HideAllWidgetUi();
    view.SetQuestListVisibility(true);
    view.SetBackgroundVisibility(true);
    view.SetNewsWidgetVisibility(false);
    UpdateQuestsUi();
}

void MainMenuOverlayController::HandleOnBackground() {
    if (!View()->IsWidgetAnimating())
        View()->HideAllWidgetUi();
}

void MainMenuOverlayController::HideAllWidgetUi() {
    if (_isInitialized)
        StartRoutine(HideWidgetsWhenAtRest());
}

Routine MainMenuOverlayController::HideWidgetsWhenAtRest() {
    co_await WaitUntil([this] { return !View()->IsWidgetAnimating(); });
    View()->HideAllWidgetUi();
}

bool MainMenuOverlayController::HandleEscape() {
    MainMenuOverlayView& view = *View();
    if (!view.IsWidgetAnimating())
        view.HideAllWidgetUi();
    return true;
}

void MainMenuOverlayController::UpdateQuestsUi() {
    Ref<Quests> quests = ServicesManager::Instance()->Quests;
    if (quests->GetResponseStatus() == Quests::ResponseStatus::Failed)
        return quests->Refresh();
    if (!quests->QuestChoices().empty())
        return QuestChooseWin::Offer(quests->QuestChoices(),
                                     {.OnFailed = Bound(this, &MainMenuOverlayController::HideAllWidgetUi)});
    View()->TryUpdateQuestsUi();
    QuestWin::MarkNewQuestsSeen();
}

void MainMenuOverlayController::HandleOnQuestsRefresh() {
    if (_isInitialized && View()->IsQuestListOpen() &&
        ServicesManager::Instance()->Quests->GetResponseStatus() == Quests::ResponseStatus::Succeeded)
        UpdateQuestsUi();
}

void MainMenuOverlayController::HandleOnQuestListEntry(QuestEntry& entry) {
    OnQuestListEntry(entry.TypeNameHash(), Bound(this, [this, entry = Ref(&entry)](bool isHandled) {
                         if (isHandled)
                             View()->HideAllWidgetUi();
                         else if (entry)
                             View()->ProcessQuestEntryClick(*entry);
                     }));
}
