#include "menu/overlay/MainMenuOverlayController.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/StateMachine.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "services/core/HTTPUtils.h"
#include "services/core/ResultCode.h"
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
    _stateMachine = &stateMachine;
    stateMachine.OnStateEntered.Add(this, [this](SceneObject&) { HandleOnStateEntered(); });
    stateMachine.OnStateExited.Add(this, [this](SceneObject&) { View()->SetProfileToggleValue(false); });
    stateMachine.OnSubStateChanged.Add(this, [this](auto&&...) { View()->UpdateUi(_stateMachine->Look().Bars); });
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
    _choosing.reset();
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

void MainMenuOverlayController::HandleOnStateEntered() {
    const ScreenLook look = _stateMachine->Look();
    View()->UpdateUi(look.Bars);
    View()->SetProfileToggleValue(look.Tab == MainMenuNavData::Id::Profile);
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
    if (view.IsWidgetAnimating() ||
        (view.IsQuestListVisible() && WinManager::Instance()->IsWindowActive(QuestChooseWin::WindowName)))
        return true;
    if (!view.IsQuestListVisible() && !view.IsNewsWidgetVisible())
        return false;
    view.HideAllWidgetUi();
    return true;
}

void MainMenuOverlayController::UpdateQuestsUi() {
    Ref<Quests> quests = ServicesManager::Instance()->Quests;
    if (quests->GetResponseStatus() == Quests::ResponseStatus::Failed)
        return quests->Refresh();
    if (!quests->QuestChoices().empty())
        return QuestChooseWin::Offer(quests->QuestChoices(),
                                     Bound(this, &MainMenuOverlayController::HandleOnQuestChoiceClicked));
    View()->TryUpdateQuestsUi();
    QuestWin::MarkNewQuestsSeen();
}

void MainMenuOverlayController::HandleOnQuestChoiceClicked(int32_t questTypeHash) {
    Log::Info(
        Format("MainMenuOverlayController.HandleOnQuestChoiceClicked() about to hide QuestChooseWin, show LoadingWin, "
               "and call service SelectQuest with hash:{0}",
               questTypeHash));
    WinManager::Instance()->HideWindow(QuestChooseWin::WindowName);
    _choosing.emplace("MainMenuOverlayController");
    auto selected = [this, questTypeHash](const HTTPUtils::BaseResult& answer) {
        Log::Info(
            Format("MainMenuOverlayController.HandleOnQuestChoiceClicked() Quest service SelectQuest callback. "
                   "resultCode:{0}, questTypeHash:{1}",
                   answer.resultCode, questTypeHash));
        if (answer.resultCode == ResultCode::Ok)
            return;
        // The choice cannot be left, so it is not offered again now.
        _choosing.reset();
        HideAllWidgetUi();
    };
    ServicesManager::Instance()->Quests->SelectQuest(questTypeHash, Bound(this, selected));
}

void MainMenuOverlayController::HandleOnQuestsRefresh() {
    _choosing.reset();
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
