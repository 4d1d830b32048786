#pragma once

#include <vector>

#include "engine/ui/Toggle.h"

// Toggles of which one or none is chosen; pressing the chosen one chooses none. Unlike a group it also works while the
// toggles are inactive, as in a closed dropdown. It must outlive them, or go with them.
class ToggleChoice {
public:
    static constexpr int None = -1;

    // Raised after each press and each `Choose`; tells whether the choice has changed.
    Event<bool> OnChosen;

    void Add(const Ref<Toggle>& toggle) {
        int index = int(_toggles.size());
        _toggles.push_back(toggle);
        toggle->SetOnSilently(false);
        toggle->OnValueChanged.Add([this, index](bool isOn) { Choose(isOn ? index : None); });
    }
    // This toggle is on while none of the others is.
    void SetToggleForNone(const Ref<Toggle>& toggle) {
        _forNone = toggle;
        toggle->SetOnSilently(_chosen == None);
        toggle->OnValueChanged.Add([this](bool) { Choose(None); });
    }

    int Chosen() const { return _chosen; }
    int Count() const { return int(_toggles.size()); }
    void SetOffered(int index, bool isOffered) const { _toggles[index]->Object().SetActive(isOffered); }

    void Choose(int index) {
        bool hasChanged = std::exchange(_chosen, index) != index;
        for (int i = 0; i < Count(); i++)
            _toggles[i]->SetOnSilently(i == index);
        if (_forNone)
            _forNone->SetOnSilently(index == None);
        OnChosen(hasChanged);
    }

private:
    std::vector<Ref<Toggle>> _toggles;
    Ref<Toggle> _forNone;
    int _chosen = None;
};
