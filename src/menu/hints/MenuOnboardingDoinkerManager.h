#pragma once

#include <deque>
#include <initializer_list>

#include "menu/hints/DoinkerManager.h"

// Turns the events of the menus into hints. A rule whose `TurnCount` is not 0 waits until the player has confirmed the
// box before it.
class MenuOnboardingDoinkerManager : public DoinkerManager {
    DESCRIBED(MenuOnboardingDoinkerManager, DoinkerManager)

public:
    using Anchor = std::pair<DoinkerArrowTargetType, Ref<::Transform>>;

    // Once. Events that come before it is ready are kept.
    void Init(std::vector<Ptr<DoinkerClientEventData>> rules);
    // With what the arrows of its hints point at.
    void HandleOnClientEvent(DoinkerClientEventType event, std::initializer_list<Anchor> anchors = {});
    // Those that wait for a confirmation go too.
    void DeactivateAllActiveDoinkers();
    void ResetDoinkersByClientEventType(DoinkerClientEventType event);

private:
    Routine BuildRecords(std::vector<Ptr<DoinkerClientEventData>> rules);
    void ShowArrows(DoinkerStateData& state) override;
    void OnShown(DoinkerStateData& state, const Ref<TutorialTextBox>&) override { SwitchVisualElements(state, true); }
    void OnEnded(DoinkerStateData& state) override { SwitchVisualElements(state, false); }
    static void SwitchVisualElements(const DoinkerStateData& state, bool isOn);
    void HandleTextBoxConfirmClick() override;

    bool _isReady = false;
    std::vector<DoinkerClientEventType> _pendingClientEvents;
    std::deque<StateData> _pendingTextBoxConfirmDoinkerDatas;
    std::map<DoinkerArrowTargetType, Ref<::Transform>> _anchors;
};
