/*
 * Keeps the entries in a vector in order of insertion, and beside it a hash map from each key to
 * its index there. Lookups go through the map, walks and comparisons through the vector, and
 * whatever adds or removes an entry must change both.
 */
#pragma once

#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

// A map that is walked in order of insertion.
template <class K, class V>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;

    // A missing key is added at the end with an empty value. The reference holds only until the
    // next insertion or removal.
    V& operator[](const K& key) {
        auto [place, added] = _places.try_emplace(key, _entries.size());
        if (added)
            _entries.emplace_back(key, V());
        return _entries[place->second].second;
    }

    V* Find(const K& key) {
        auto place = _places.find(key);
        return place == _places.end() ? nullptr : &_entries[place->second].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool contains(const K& key) const { return _places.contains(key); }

    // Takes time in proportion to the entries behind it.
    bool erase(const K& key) {
        auto place = _places.find(key);
        if (place == _places.end())
            return false;
        size_t index = place->second;
        _places.erase(place);
        _entries.erase(_entries.begin() + static_cast<std::ptrdiff_t>(index));
        // Later entries have moved down by one: without entry 1 of four, places 2 and 3 become 1
        // and 2.
        for (size_t i = index; i < _entries.size(); i++)
            _places[_entries[i].first] = i;
        return true;
    }

    void clear() {
        _entries.clear();
        _places.clear();
    }
    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }

    // Keys must not be changed through these.
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    // Order counts: the same pairs inserted in another order are not equal.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a._entries == b._entries; }

private:
    std::vector<value_type> _entries;
    std::unordered_map<K, size_t> _places;
};
