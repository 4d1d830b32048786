/*
 * Keeps a list of tab states in step with a list of toggles by listening to their changes. A
 * change arrives in HandleTabClicked with the tab's index, updates the state and reports a newly
 * chosen tab. Step starts from these states and switches on another toggle.
 */
#include "ui/input/TabGroup.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"

DESCRIBE(TabGroup) {}

void TabGroup::Created() {
    SetAllowsAllOff(true);
    SetToggles(Object().GetComponentsInChildren<Toggle>(Inactive::Include));
}

void TabGroup::SetToggles(std::vector<Ref<Toggle>> toggles) {
    // The old handlers carry indices into the old list, so they must go before it is replaced.
    for (const Ref<Toggle>& old : _toggles) {
        if (old)
            old->OnValueChanged.RemoveAll(this);
    }
    _toggles = std::move(toggles);
    _tabStates.clear();
    for (size_t tab = 0; tab < _toggles.size(); tab++) {
        _toggles[tab]->OnValueChanged.Add(this, [this, tab](bool isOn) { HandleTabClicked(tab, isOn); });
        _tabStates.push_back(_toggles[tab]->IsOn());
    }
}

int TabGroup::GetActiveIndex() const {
    return Lists::IndexOf(_tabStates, true);
}

bool TabGroup::IsAnyToggleActive() const {
    return std::ranges::any_of(_toggles, [](const Ref<Toggle>& toggle) { return toggle && toggle->IsOn(); });
}

void TabGroup::HandleTabClicked(size_t tab, bool isOn) {
    // The last tab that is on can't be switched off: it is turned on again and its state stays as
    // it was.
    if (!IsAnyToggleActive()) {
        _toggles[tab]->SetOn(true);
        return;
    }
    _tabStates[tab] = isOn;
    if (isOn)
        OnTabSelected(static_cast<int>(tab));
}

void TabGroup::Step(int direction, const char* operation) {
    int count = static_cast<int>(_toggles.size());
    if (count == 0) {
        Log::Info("TabGroup." + std::string(operation) + "() _toggles.Length is 0", Name());
        return;
    }
    int active = GetActiveIndex();
    int candidate = active;
    // Tries the other tabs once each: of 4 tabs, going forward from 3, it looks at 0, 1 and 2. If
    // none can be used, the active one stays.
    for (int tries = 1; tries < count; tries++) {
        candidate += direction;
        if (candidate < 0 || candidate >= count)
            candidate = direction > 0 ? 0 : count - 1;
        const Ref<Toggle>& toggle = _toggles[static_cast<size_t>(candidate)];
        if (toggle && toggle->IsInteractable() && toggle->Object().IsActive()) {
            active = candidate;
            break;
        }
    }
    if (active >= 0 && _toggles[static_cast<size_t>(active)])
        _toggles[static_cast<size_t>(active)]->SetOn(true);
}
