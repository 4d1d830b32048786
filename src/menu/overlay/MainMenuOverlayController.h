#pragma once

#include <functional>

#include "engine/Singleton.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "ui/windows/UiInputController.h"

class StateMachine;

// Gives the overlay the style of each state, opens news and quests, and hands all other presses on.
class MainMenuOverlayController : public Singleton<MainMenuOverlayController>, public UiInputController::EscHandler {
    DESCRIBED(MainMenuOverlayController, Component)

public:
    using Style = MainMenuOverlayView::MainMenuOverlayStyle;

    Event<> OnFriends;
    Event<> OnOptions;
    Event<> OnHelp;
    Event<> OnPackOpen;
    Event<> OnTickets;
    Event<> OnCollection;
    Event<> OnProfile;
    // The listener answers whether the quest has led somewhere.
    Event<int32_t, const std::function<void(bool isHandled)>&> OnQuestListEntry;

    void Init(StateMachine& stateMachine);
    bool IsInitialized() const { return _isInitialized; }

    // Sets the style until the next change of state or sub-state.
    void UpdateUi(Style style);
    // Closes news and quests, once neither is moving.
    void HideAllWidgetUi();
    void SetCurrencyBtnsInteractable(bool interactable);

    // For the tutorial; none before Init.
    Ref<::Transform> GetOpenPacksBtnTransform() const;
    Ref<::Transform> GetTicketsBtnTransform() const;
    Ref<::Transform> GetDailyQuestTransform() const;

    bool HandleEscape() override;
    Ref<SceneObject> EscapeFace() const override { return View()->FaceOfWidgets(); }

private:
    void OnRegistration() override;
    void Disabled() override { StopAllRoutines(); }
    void ListenTo(MainMenuOverlayView& view);
    Ref<MainMenuOverlayView> View() const;

    void HandleOnStateEntered();

    Routine HideWidgetsWhenAtRest();
    void HandleOnNews();
    void HandleOnQuests();
    void HandleOnBackground(const PointerEvent& press);
    void HandleOnQuestListEntry(int32_t questHash, const std::function<void(bool)>& callback);
    void HandleOnPackagesRefresh();
    void HandleOnQuestsRefresh();

    Ref<MainMenuOverlayView> _overlayViewMobile;
    Ref<MainMenuOverlayView> _overlayViewDesktop;

    Ref<StateMachine> _stateMachine;
    bool _isInitialized = false;
};
