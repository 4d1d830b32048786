#pragma once

#include <deque>
#include <initializer_list>

#include "menu/hints/DoinkerManager.h"

// Turns the events of the menus into hints, one at a time. Several rules of an event make a talk: menus have no turns,
// so a `TurnCount` other than 0 tells that the rule waits until the player has confirmed the box before it.
class MenuOnboardingDoinkerManager : public DoinkerManager {
    DESCRIBED(MenuOnboardingDoinkerManager, DoinkerManager)

public:
    using Anchor = std::pair<DoinkerArrowTargetType, Ref<::Transform>>;

    // To be called once. Events that come before the manager is ready are kept.
    void Init(std::vector<Ptr<DoinkerClientEventData>> rules) { StartRoutine(BuildRecords(std::move(rules))); }
    // `anchors` tell what the arrows of the event's hints point at.
    void HandleOnClientEvent(DoinkerClientEventType event, std::initializer_list<Anchor> anchors = {});
    // Shows the hints of an event that are about a dialog: they come with that, and wait for nobody.
    void ShowWithDialog(DoinkerClientEventType event, std::initializer_list<Anchor> anchors);
    // Shows a hint that has no rule, as soon as nobody else speaks.
    void ShowInTurn(const std::string& hint, const Ref<::Transform>& target);
    // Forgets the hints that still wait, too.
    void DeactivateAllActiveDoinkers();
    void ResetDoinkersByClientEventType(DoinkerClientEventType event);
    // A hint that waits for its turn counts as visible.
    bool HasAnyVisibleDoinkers() const { return !_waiting.empty() || DoinkerManager::HasAnyVisibleDoinkers(); }

private:
    void EachFrame() override;
    Routine BuildRecords(std::vector<Ptr<DoinkerClientEventData>> rules);
    // Ends the hint that the rule hides, or takes it out of the queue.
    void End(const StateData& hidingRule);
    void ShowArrows(DoinkerStateData& state) override;
    void OnShown(DoinkerStateData& state, const Ref<TutorialTextBox>&) override { SwitchVisualElements(state, true); }
    void OnEnded(DoinkerStateData& state) override { SwitchVisualElements(state, false); }
    static void SwitchVisualElements(const DoinkerStateData& state, bool isOn);
    void HandleTextBoxConfirmClick() override;

    // The voices are loaded.
    bool _isReady = false;
    std::vector<DoinkerClientEventType> _pendingClientEvents;
    std::deque<StateData> _pendingTextBoxConfirmDoinkerDatas;
    // Hints that come one by one, when nobody else speaks and nothing covers what they point at.
    std::deque<StateData> _waiting;
    // The next hint comes after this moment.
    float _silentUntil = 0;
    std::map<DoinkerArrowTargetType, Ref<::Transform>> _anchors;
};
