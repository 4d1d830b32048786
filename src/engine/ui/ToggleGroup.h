#pragma once

#include <vector>

#include "engine/ui/Toggle.h"

// Toggles of which at most one is on. Only active toggles take part, and only while the group is active itself.
class ToggleGroup : public Component {
    DESCRIBED(ToggleGroup, Component)

public:
    bool AllowsAllOff() const { return _allowsAllOff; }
    void SetAllowsAllOff(bool allows) { _allowsAllOff = allows; }

    bool IsAnyOn() const { return !TogglesOn().empty(); }
    std::vector<Ref<Toggle>> TogglesOn() const;
    // Turns the others off.
    void WasSwitchedOn(const Toggle& toggle, bool tells = true);

private:
    friend class Toggle;

    void Join(Toggle& toggle);
    void Leave(Toggle& toggle);
    bool IsLastOn(const Toggle& toggle) const;

    bool _allowsAllOff = false;
    std::vector<Ref<Toggle>> _toggles;
};
