#pragma once

#include <deque>
#include <initializer_list>

#include "menu/hints/DoinkerManager.h"

// Turns the events of the menus into hints. Several rules of an event make a talk: menus have no turns, so a
// `TurnCount` other than 0 tells that the rule waits until the player has confirmed the box before it.
class MenuOnboardingDoinkerManager : public DoinkerManager {
    DESCRIBED(MenuOnboardingDoinkerManager, DoinkerManager)

public:
    using Anchor = std::pair<DoinkerArrowTargetType, Ref<::Transform>>;

    // To be called once. Events that come before the manager is ready are kept.
    void Init(std::vector<Ptr<DoinkerClientEventData>> rules) { StartRoutine(BuildRecords(std::move(rules))); }
    // `anchors` tell what the arrows of the event's hints point at.
    void HandleOnClientEvent(DoinkerClientEventType event, std::initializer_list<Anchor> anchors = {});
    // Shows a hint that has no rule.
    void Show(const std::string& hint, const Ref<::Transform>& target);
    // Forgets what waits for a confirmation, too.
    void DeactivateAllActiveDoinkers();
    void ResetDoinkersByClientEventType(DoinkerClientEventType event);

private:
    Routine BuildRecords(std::vector<Ptr<DoinkerClientEventData>> rules);
    Routine ShowWithVoice(Ptr<DoinkerData> doinker);
    void ShowArrows(DoinkerStateData& state) override;
    void OnShown(DoinkerStateData& state, const Ref<TutorialTextBox>&) override { SwitchVisualElements(state, true); }
    void OnEnded(DoinkerStateData& state) override { SwitchVisualElements(state, false); }
    static void SwitchVisualElements(const DoinkerStateData& state, bool isOn);
    void HandleTextBoxConfirmClick() override;

    // The voices are loaded.
    bool _isReady = false;
    std::vector<DoinkerClientEventType> _pendingClientEvents;
    std::deque<StateData> _pendingTextBoxConfirmDoinkerDatas;
    // Of the hint without a rule that came last, while its voice is being loaded.
    RoutineHandle _showing;
    std::map<DoinkerArrowTargetType, Ref<::Transform>> _anchors;
};
