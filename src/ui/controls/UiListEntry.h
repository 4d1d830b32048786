#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/StableSort.h"
#include "engine/ui/Toggle.h"
#include "ui/controls/IUiListEntry.h"
#include "ui/controls/UiListGroup.h"

// Fills a container with one entry for each item. `Entry` is a component that derives from IUiListEntry; the template
// is an entry outside of the container.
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

// Finds the places of keys in a map. One that follows the key before it, as those of a list mostly do, is found at
// once.
template <class Value>
class PlacesInMap {
public:
    explicit PlacesInMap(const OrderedMap<std::string, Value>& map) : _map(map) {}

    // -1 for none.
    std::ptrdiff_t Find(const std::string& key) {
        if (_next < _map.size() && _map.begin()[static_cast<std::ptrdiff_t>(_next)].first == key)
            return static_cast<std::ptrdiff_t>(_next++);
        const Value* value = _map.Find(key);
        if (!value)
            return -1;
        // Entries lie one behind the other.
        auto found =
            std::ranges::lower_bound(_map, value, std::less(), [](const auto& entry) { return &entry.second; });
        _next = static_cast<size_t>(found - _map.begin()) + 1;
        return found - _map.begin();
    }

private:
    const OrderedMap<std::string, Value>& _map;
    size_t _next = 0;
};

// Moves each entry to the place that is given for its key, if any.
template <class Entry>
void MoveEntries(const SceneObject& container, const OrderedMap<std::string, int>& siblingIndices) {
    std::vector<std::pair<int, Ref<SceneObject>>> places;
    for (const Ref<SceneObject>& child : container.Children()) {
        if (const int* place = siblingIndices.Find(child->GetComponent<Entry>()->GetComparisonKey()))
            places.emplace_back(*place, child);
    }
    // From the first place to the last, so that no move disturbs an earlier one.
    StableSort(places, [](const auto& a, const auto& b) { return a.first < b.first; });
    for (const auto& [place, child] : places) {
        if (container.Child(place) != child)
            child->SetSiblingIndex(place);
    }
}

// Keeps the entries whose keys are still there and gives them their new items; only the items of new entries are left
// in the map. Afterwards the entries stand where `siblingIndices` wants them.
template <class Entry, class Item>
void Refresh(OrderedMap<std::string, Item>& items, const Entry& uiTemplate, SceneObject& container,
             const Selection<Entry>& selection = {}, const OrderedMap<std::string, int>& siblingIndices = {}) {
    std::vector<bool> isShown(items.size());
    PlacesInMap itemPlaces(items);
    PlacesInMap wantedPlaces(siblingIndices);
    int kept = 0;
    bool isInOrder = true;
    for (const Ref<SceneObject>& child : container.Children()) {
        auto entry = child->GetComponent<Entry>();
        std::string key = entry->GetComparisonKey();
        std::ptrdiff_t index = itemPlaces.Find(key);
        if (index < 0 || isShown[static_cast<size_t>(index)]) {
            SceneObject::Destroy(child);
            continue;
        }
        isShown[static_cast<size_t>(index)] = true;
        entry->SetData(items.begin()[index].second);
        std::ptrdiff_t wanted = wantedPlaces.Find(key);
        isInOrder &= wanted < 0 || siblingIndices.begin()[wanted].second == kept;
        kept++;
    }
    OrderedMap<std::string, Item> added;
    for (size_t i = 0; i < isShown.size(); i++) {
        if (auto& [key, item] = items.begin()[static_cast<std::ptrdiff_t>(i)]; !isShown[i])
            added[key] = std::move(item);
    }
    items = std::move(added);
    if (!items.empty())
        PopulateContainer(items, uiTemplate, container, selection);
    if (!isInOrder || !items.empty())
        MoveEntries<Entry>(container, siblingIndices);
}

}  // namespace UiListEntry
