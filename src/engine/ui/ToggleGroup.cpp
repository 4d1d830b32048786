/*
 * Keeps the list of toggles that have joined and turns the others off when one goes on. Turning
 * one off runs through that toggle's own Change, which asks IsLastOn in turn.
 */
#include "engine/ui/ToggleGroup.h"

#include <algorithm>

DESCRIBE(ToggleGroup) {
    PROPERTY(_allowsAllOff);
}

void ToggleGroup::Join(Toggle& toggle) {
    // Joining twice leaves one entry.
    if (std::find(_toggles.begin(), _toggles.end(), &toggle) == _toggles.end())
        _toggles.emplace_back(&toggle);
    if (toggle.IsOn() && IsActiveAndEnabled())
        WasSwitchedOn(toggle);
}

void ToggleGroup::Leave(Toggle& toggle) {
    // Entries whose toggle is gone are cleared out as well.
    std::erase_if(_toggles, [&](const Ref<Toggle>& one) { return !one || one.Get() == &toggle; });
}

std::vector<Ref<Toggle>> ToggleGroup::TogglesOn() const {
    std::vector<Ref<Toggle>> on;
    std::copy_if(_toggles.begin(), _toggles.end(), std::back_inserter(on),
                 [](const Ref<Toggle>& toggle) { return toggle && toggle->IsOn(); });
    return on;
}

bool ToggleGroup::IsLastOn(const Toggle& toggle) const {
    auto on = TogglesOn();
    return on.size() == 1 && on.front().Get() == &toggle;
}

void ToggleGroup::WasSwitchedOn(const Toggle& toggle, bool tells) {
    // TogglesOn returns a copy, so listeners may change the membership during the loop.
    for (const Ref<Toggle>& other : TogglesOn()) {
        if (!other || other.Get() == &toggle)
            continue;
        if (tells)
            other->SetOn(false);
        else
            other->SetOnSilently(false);
    }
}
