#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <ranges>
#include <type_traits>

// Searches that answer the entry, not its place: a pointer as it is, anything else by its address, or none.
namespace Lists {

template <class Entry>
constexpr bool IsPointer =
    std::is_pointer_v<Entry> || (std::copyable<Entry> && requires(const Entry& entry) { entry.operator->(); });

template <class List, class Place>
auto EntryAt(List&& list, Place place) {
    using Entry = std::remove_cvref_t<decltype(*place)>;
    const bool exists = place != std::ranges::end(list);
    if constexpr (IsPointer<Entry>) {
        return exists ? *place : Entry();
    } else {
        static_assert(std::ranges::borrowed_range<List>, "The entry would end with its list");
        return exists ? &*place : nullptr;
    }
}

// The first that is this value, or whose part is.
template <class List, class Value, class Part = std::identity>
auto Find(List&& list, const Value& value, Part part = {}) {
    return EntryAt(std::forward<List>(list), std::ranges::find(list, value, part));
}

template <class List, class Test>
auto FindIf(List&& list, Test test) {
    return EntryAt(std::forward<List>(list), std::ranges::find_if(list, test));
}

// Whether one is this value, or has it as that part.
template <class List, class Value, class Part = std::identity>
bool Contains(const List& list, const Value& value, Part part = {}) {
    return std::ranges::find(list, value, part) != std::ranges::end(list);
}

// -1 without one.
template <class List, class Value, class Part = std::identity>
int IndexOf(const List& list, const Value& value, Part part = {}) {
    auto place = std::ranges::find(list, value, part);
    return place == std::ranges::end(list) ? -1 : static_cast<int>(place - std::ranges::begin(list));
}

template <class Map, class Key>
auto ValueAt(const Map& map, const Key& key, typename Map::mapped_type otherwise = {}) {
    auto place = map.find(key);
    return place == map.end() ? otherwise : place->second;
}

}  // namespace Lists
