#pragma once

#include <algorithm>
#include <cstddef>
#include <numeric>
#include <utility>
#include <vector>

// Keeps the order of what compares equal, and stays in bounds with any comparison, also one that is no strict order.
template <class List, class Less>
void StableSort(List& list, Less less) {
    size_t size = list.size();
    // Only places are sorted at first: a comparison that throws leaves the list as it was.
    std::vector<size_t> places(size), merged(size);
    std::iota(places.begin(), places.end(), size_t{0});
    for (size_t width = 1; width < size; width *= 2) {
        for (size_t start = 0; start < size; start += 2 * width) {
            size_t middle = std::min(start + width, size);
            size_t end = std::min(middle + width, size);
            size_t left = start, right = middle;
            for (size_t to = start; to < end; to++) {
                bool takeRight = right < end && (left == middle || less(list[places[right]], list[places[left]]));
                merged[to] = places[takeRight ? right++ : left++];
            }
        }
        places.swap(merged);
    }

    std::vector<typename List::value_type> sorted;
    sorted.reserve(size);
    for (size_t place : places)
        sorted.push_back(std::move(list[place]));
    std::ranges::move(sorted, list.begin());
}

template <class List>
void StableSort(List& list) {
    StableSort(list, [](const auto& a, const auto& b) { return a < b; });
}
