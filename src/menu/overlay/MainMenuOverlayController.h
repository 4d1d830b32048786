#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/Singleton.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

class StateMachine;

// Gives the overlay the style of each state, opens news and quests, and hands all other presses on.
class MainMenuOverlayController : public Singleton<MainMenuOverlayController>, public UiInputController::EscHandler {
    DESCRIBED(MainMenuOverlayController, Component)

public:
    using Style = MainMenuOverlayView::MainMenuOverlayStyle;

    Event<> OnFriends;
    Event<> OnOptions;
    Event<> OnPackOpen;
    Event<> OnTickets;
    Event<> OnCollection;
    Event<> OnProfile;
    // The listener answers whether the quest has led somewhere.
    Event<int32_t, const std::function<void(bool isHandled)>&> OnQuestListEntry;

    void Init(StateMachine& stateMachine);
    bool IsInitialized() const { return _isInitialized; }

    // Until the next state or sub-state.
    void UpdateUi(Style style);
    // As soon as none of them moves.
    void HideAllWidgetUi();
    void UpdateQuestsUi();
    void SetCurrencyBtnsInteractable(bool interactable);

    // For the tutorial; none before Init.
    Ref<::Transform> GetOpenPacksBtnTransform() const;
    Ref<::Transform> GetDailyQuestTransform() const;

    bool HandleEscape() override;

private:
    void OnRegistration() override;
    void Enabled() override { TryRegisterEscHandler(); }
    void Disabled() override;
    void TryRegisterEscHandler();
    void ListenTo(MainMenuOverlayView& view);
    Ref<MainMenuOverlayView> View() const;

    void HandleOnStateEntered();

    Routine HideWidgetsWhenAtRest();
    void HandleOnNews();
    void HandleOnQuests();
    void HandleOnBackground();
    void HandleOnQuestListEntry(QuestEntry& entry);
    void HandleOnQuestChoiceClicked(int32_t questTypeHash);
    void HandleOnPackagesRefresh();
    void HandleOnQuestsRefresh();

    Ref<MainMenuOverlayView> _overlayViewMobile;
    Ref<MainMenuOverlayView> _overlayViewDesktop;

    Ref<StateMachine> _stateMachine;
    bool _isInitialized = false;
    // From the choice of a quest until the new list is here.
    std::optional<LoadingScreenRequest> _choosing;
};
