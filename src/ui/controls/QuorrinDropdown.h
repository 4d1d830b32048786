#pragma once

#include "engine/ui/UiEvents.h"

class QuorrinButton;

// Gives the dropdown on its object its sounds. Stands behind it among the components.
class QuorrinDropdown : public Component, public PointerClickHandler, public PointerEnterHandler, public SelectHandler {
    DESCRIBED(QuorrinDropdown, Component)

public:
    void OnPointerClick(PointerEvent&) override { FollowList(); }
    void OnPointerEnter(PointerEvent& event) override;
    void OnSelect(UiEvent& event) override;

private:
    void Created() override;
    void Disabled() override;
    void FollowList();
    Routine WaitForClose();
    void SetButtonEnabled(bool isEnabled) const;

    Ref<Dropdown> _dropdown;
    Ref<QuorrinButton> _quorrinButton;
    RoutineHandle _waiting;
};
