#pragma once

#include <string>

// An entry of a list, which shows one item of data.
template <class T>
class IUiListEntry {
public:
    virtual ~IUiListEntry() = default;
    virtual void SetData(const T& item) = 0;
    // The key of the item that the entry shows.
    virtual std::string GetComparisonKey() const = 0;
};
