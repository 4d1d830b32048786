#pragma once

#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/OrderedMap.h"
#include "base/StableSort.h"
#include "engine/ui/Toggle.h"
#include "ui/controls/IUiListEntry.h"
#include "ui/controls/UiListGroup.h"

// Fills a container with one entry for each item. `Entry` is a component that derives from IUiListEntry; the template
// is one that stands elsewhere.
namespace UiListEntry {

// Tells which new entry is selected; of several the last one. None = leaves the selection alone.
template <class Entry>
using Selection = std::function<bool(const Entry&)>;

template <class Entry>
void ClearContainer(const SceneObject& container) {
    for (const Ref<SceneObject>& child : container.Children()) {
        if (child->GetComponent<Entry>())
            SceneObject::Destroy(child);
    }
}

template <class Item>
const Item& ItemOf(const Item& item) {
    return item;
}
template <class Item>
const Item& ItemOf(const std::pair<std::string, Item>& keyed) {
    return keyed.second;
}

// Adds entries for a list of items, or for those of a map.
template <class Entry, class Items>
void PopulateContainer(const Items& items, const Entry& uiTemplate, SceneObject& container,
                       const Selection<Entry>& selection = {}) {
    auto group = container.GetComponent<UiListGroup<Entry>>();
    if (group)
        group->RemoveAllListeners();
    Ref<Entry> selected;
    for (const auto& item : items) {
        Ref<SceneObject> object = SceneObject::Copy(uiTemplate.Object(), &container);
        object->SetActive(true);
        auto entry = object->GetComponent<Entry>();
        entry->SetData(ItemOf(item));
        if (selection && selection(*entry))
            selected = entry;
    }
    if (group)
        group->AddAllListeners();
    if (Ref<Toggle> toggle = selected ? selected->template GetComponent<Toggle>() : nullptr)
        toggle->SetOn(true);
}

// Builds the whole list anew.
template <class Entry, class Item>
void Refresh(const std::vector<Item>& items, const Entry& uiTemplate, SceneObject& container,
             const Selection<Entry>& selection = {}) {
    ClearContainer<Entry>(container);
    PopulateContainer(items, uiTemplate, container, selection);
}

// Keeps the entries whose keys are still there and gives them their new items; only the items of new entries are left
// in the map. Afterwards each entry moves to the place that `siblingIndices` has for its key, if any.
template <class Entry, class Item>
void Refresh(OrderedMap<std::string, Item>& items, const Entry& uiTemplate, SceneObject& container,
             const Selection<Entry>& selection = {}, const OrderedMap<std::string, int>& siblingIndices = {}) {
    std::vector<std::pair<int, Ref<SceneObject>>> places;
    auto rememberPlace = [&](const Ref<SceneObject>& child, const std::string& key) {
        if (const int* place = siblingIndices.Find(key))
            places.emplace_back(*place, child);
    };

    // Taken out of the map all at once, because that is slow for single ones.
    std::unordered_set<const Item*> shown;
    for (const Ref<SceneObject>& child : container.Children()) {
        auto entry = child->GetComponent<Entry>();
        std::string key = entry->GetComparisonKey();
        const Item* item = items.Find(key);
        if (!item || !shown.insert(item).second) {
            SceneObject::Destroy(child);
            continue;
        }
        entry->SetData(*item);
        rememberPlace(child, key);
    }
    OrderedMap<std::string, Item> added;
    if (shown.size() < items.size()) {
        for (auto& [key, item] : items) {
            if (!shown.contains(&item))
                added[key] = std::move(item);
        }
    }
    items = std::move(added);
    if (!items.empty()) {
        int first = container.ChildCount();
        PopulateContainer(items, uiTemplate, container, selection);
        for (int i = first; i < container.ChildCount(); i++)
            rememberPlace(container.Child(i), container.Child(i)->GetComponent<Entry>()->GetComparisonKey());
    }

    // From the first place to the last, so that no move disturbs an earlier one.
    StableSort(places, [](const auto& a, const auto& b) { return a.first < b.first; });
    for (const auto& [place, child] : places) {
        if (container.Child(place) != child)
            child->SetSiblingIndex(place);
    }
}

}  // namespace UiListEntry
