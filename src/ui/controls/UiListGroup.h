#pragma once

#include "engine/ui/ToggleGroup.h"

// The toggles of a list's entries, of which one is on. Each kind of entry has a group of its own:
//
//     class FriendListGroup : public UiListGroup<FriendEntry> {
//         DESCRIBED(FriendListGroup, ToggleGroup)
//     };
template <class Entry>
class UiListGroup : public ToggleGroup {
public:
    Event<Entry&> OnUiEntrySelected;

    // Listens to all entries that are there now. Each reports once, however often this is called.
    void AddAllListeners() {
        RemoveAllListeners();
        ForEachEntry([this](Toggle& toggle, const Ref<Entry>& entry) {
            toggle.SetGroup(this);
            toggle.OnValueChanged.Add(this, [this, entry](bool isOn) {
                if (isOn && entry)
                    OnUiEntrySelected(*entry);
            });
        });
    }

    void RemoveAllListeners() {
        ForEachEntry([this](Toggle& toggle, const Ref<Entry>&) {
            toggle.OnValueChanged.RemoveAll(this);
            toggle.SetGroup(nullptr);
        });
    }

private:
    template <class Visit>
    void ForEachEntry(Visit visit) {
        for (const Ref<Toggle>& toggle : Object().template GetComponentsInChildren<Toggle>(Inactive::Include)) {
            if (auto entry = toggle->template GetComponent<Entry>())
                visit(*toggle, entry);
        }
    }
};
