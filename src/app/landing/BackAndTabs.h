#pragma once

#include <string>
#include <utility>

#include "engine/Component.h"
#include "engine/Event.h"
#include "menu/navigation/MainMenuNavData.h"
#include "services/features/matches/ArenaType.h"
#include "ui/options/OptionsController.h"
#include "ui/windows/UiInputController.h"

class StateMachine;

// Decides what Back, Escape, the tabs and the options button do, whichever state of the menus is current.
class BackAndTabs : public Component, public UiInputController::EscHandler {
    DESCRIBED(BackAndTabs, Component)

public:
    using NavId = MainMenuNavData::Id;

    // The tab of the store was pressed. Guests are asked something first.
    Event<> OnStore;

    void Init(::StateMachine& stateMachine);

    // Before `Init`, Escape is left to others.
    bool HandleEscape() override { return _stateMachine && HandleOnBackInternal(true); }
    bool IsStateRootNav(const std::string& stateName) const;
    // The tab and the page to go back to.
    std::pair<NavId, NavId> GetNavIdsFromState(const std::string& stateName) const;
    // Opens or closes the options: those of a run in its arena, those of the main menu elsewhere.
    void HandleOnOptions();

private:
    void ListenToNavigation();
    // Empty between two states.
    std::string CurrentStateName() const;

    bool HandleOnBackInternal(bool goToNewState);
    void FollowStateWithNavigation(const std::string& stateName);
    void HandleOnMainMenuNavEnterMajor(NavId navId);
    void HandleOnMainMenuNavExitMajor(NavId navId);
    bool TryShowArenaOptions(ArenaType arenaType);
    void HandleOnOptionsFromUiInputController();
    void HandleOnOptionsFromUiInputControllerGamepad();
    void HandleOnArenaResign(bool success);

    Ref<::StateMachine> _stateMachine;
    OptionsController _optionsController;
};
