#pragma once

#include <cstddef>
#include <utility>
#include <vector>

// Keeps the order of what compares equal, and stays in bounds with any comparison, also one that is no strict order.
template <class List, class Less>
void StableSort(List& list, Less less) {
    using Value = typename List::value_type;
    size_t size = list.size();
    std::vector<Value> spare(size);
    for (size_t width = 1; width < size; width *= 2) {
        for (size_t start = 0; start < size; start += 2 * width) {
            size_t middle = start + width < size ? start + width : size;
            size_t end = middle + width < size ? middle + width : size;
            size_t left = start, right = middle;
            for (size_t to = start; to < end; to++) {
                bool takeRight = right < end && (left == middle || less(list[right], list[left]));
                spare[to] = std::move(list[takeRight ? right++ : left++]);
            }
        }
        for (size_t i = 0; i < size; i++)
            list[i] = std::move(spare[i]);
    }
}

template <class List>
void StableSort(List& list) {
    StableSort(list, [](const auto& a, const auto& b) { return a < b; });
}
