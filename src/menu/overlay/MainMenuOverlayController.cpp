/*
 * Connects the overlay's view with the state machine, the quests and whoever listens to its
 * events. There may be a mobile and a desktop view; both are listened to, and View() picks the one
 * for the present layout. Entering a state restyles the bars, while the news and quest buttons
 * open one panel and close the other. OnRegistration can bring notices before Init has run, so
 * what they call checks `_isInitialized` first.
 */
#include "menu/overlay/MainMenuOverlayController.h"

#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "menu/overlay/QuestDock.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuOverlayController, _overlayViewMobile, _overlayViewDesktop);

void MainMenuOverlayController::OnRegistration() {
    for (const auto& view : {_overlayViewMobile, _overlayViewDesktop}) {
        if (view)
            ListenTo(*view);
    }
    auto notices = PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object());
    notices->RegisterHandler("packages_refresh", Bound(this, &MainMenuOverlayController::HandleOnPackagesRefresh));
    notices->RegisterHandler("quests_refreshed", Bound(this, &MainMenuOverlayController::HandleOnQuestsRefresh));
}

// Most clicks are only passed on as events of the controller. News, quests and the background are
// handled here, because they concern the panels of the view itself.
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
    view.OnHelp.Add(this, [this] { OnHelp(); });
    view.Quests().OnQuestListEntry.Add(this, &MainMenuOverlayController::HandleOnQuestListEntry);
    view.Quests().OnGivenUp.Add(this, &MainMenuOverlayController::HideAllWidgetUi);
}

void MainMenuOverlayController::Init(StateMachine& stateMachine) {
    // Without a view for this layout nothing is connected and `_isInitialized` stays false, so the
    // calls that check it do nothing.
    if (!View())
        return;
    _stateMachine = &stateMachine;
    stateMachine.OnStateEntered.Add(this, &MainMenuOverlayController::HandleOnStateEntered);
    stateMachine.OnStateExited.Add(this, [this](SceneObject& state) {
        // Asks for the look of the state that was left, by its name, not for the current one.
        if (_stateMachine->LookOf(state.Name()).Tab == MainMenuNavData::Id::Profile)
            View()->SetProfileToggleValue(false);
    });
    // A change within a state restyles the bars only; the widgets stay under their root and the
    // profile toggle keeps its value.
    stateMachine.OnSubStateChanged.Add(this, [this](auto&&...) { View()->UpdateUi(_stateMachine->Look().Bars); });
    View()->Object().SetActive(true);
    View()->UpdatePackCountText();
    _isInitialized = true;
}

Ref<MainMenuOverlayView> MainMenuOverlayController::View() const {
    // Chosen anew at each call, so a change of layout takes effect at once. Do not keep the result
    // over a wait.
    return PlatformUtils::IsMobileLayout() ? _overlayViewMobile : _overlayViewDesktop;
}

void MainMenuOverlayController::SetCurrencyBtnsInteractable(bool interactable) {
    if (_isInitialized)
        View()->SetCurrencyBtnsInteractable(interactable);
}

Ref<Transform> MainMenuOverlayController::GetOpenPacksBtnTransform() const {
    return _isInitialized ? View()->GetOpenPacksBtnTransform() : nullptr;
}

Ref<Transform> MainMenuOverlayController::GetTicketsBtnTransform() const {
    return _isInitialized ? View()->GetTicketsBtnTransform() : nullptr;
}

Ref<Transform> MainMenuOverlayController::GetDailyQuestTransform() const {
    return _isInitialized ? View()->GetDailyQuestTransform() : nullptr;
}

// --- Styles ---

void MainMenuOverlayController::UpdateUi(Style style) {
    if (!_isInitialized)
        return;
    // The root is looked up at each restyling, and the widgets are moved there before the style is
    // applied.
    View()->MoveWidgetsTo(WinManager::Instance()->GetRoot("MainMenuOverlayWidgets"));
    View()->UpdateUi(style);
}

void MainMenuOverlayController::HandleOnStateEntered() {
    const ScreenLook look = _stateMachine->Look();
    UpdateUi(look.Bars);
    // Set for every state that is entered, so the toggle is on only where the look names the
    // profile tab.
    View()->SetProfileToggleValue(look.Tab == MainMenuNavData::Id::Profile);
}

void MainMenuOverlayController::HandleOnPackagesRefresh() {
    if (_isInitialized)
        View()->UpdatePackCountText();
}

// --- News and quests ---

void MainMenuOverlayController::HandleOnNews() {
    MainMenuOverlayView& view = *View();
    // A press during an animation is dropped, not kept for later.
    if (view.IsWidgetAnimating())
        return;
    // A second press on the button closes the panel, and the background with it.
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
    // Comes after the list was made visible. HandleOnQuestsRefresh calls it again when new quests
    // arrive.
    view.Quests().Open();
}

void MainMenuOverlayController::HandleOnBackground(const PointerEvent& press) {
    if (!View()->IsWidgetAnimating())
        View()->CloseWidgetsBy(press);
}

void MainMenuOverlayController::HideAllWidgetUi() {
    // Unlike a press on a button, this wish is not dropped during an animation but waits for its
    // end.
    if (_isInitialized)
        StartRoutine(HideWidgetsWhenAtRest());
}

Routine MainMenuOverlayController::HideWidgetsWhenAtRest() {
    // Asks View() again at each check and after the wait, so it follows a change of layout.
    co_await WaitUntil([this] { return !View()->IsWidgetAnimating(); });
    View()->HideAllWidgetUi();
}

bool MainMenuOverlayController::HandleEscape() {
    MainMenuOverlayView& view = *View();
    if (!view.IsWidgetAnimating())
        view.HideAllWidgetUi();
    // Reports true even when an animation kept it from hiding anything.
    return true;
}

void MainMenuOverlayController::HandleOnQuestsRefresh() {
    // A refresh that failed leaves the open list as it is, and a closed one is filled when it is
    // opened.
    if (_isInitialized && View()->IsQuestListOpen() &&
        ServicesManager::Instance()->Quests->GetResponseStatus() == Quests::ResponseStatus::Succeeded)
        View()->Quests().Open();
}

void MainMenuOverlayController::HandleOnQuestListEntry(int32_t questHash, const std::function<void(bool)>& callback) {
    // Whoever listens answers through this function. True hides the panels at once, without
    // waiting for an animation, and the entry's own callback gets the answer in both cases. That
    // callback is captured by copy, since the answer may come after this method has returned.
    OnQuestListEntry(questHash, Bound(this, [this, callback](bool isHandled) {
                         if (isHandled)
                             View()->HideAllWidgetUi();
                         callback(isHandled);
                     }));
}
