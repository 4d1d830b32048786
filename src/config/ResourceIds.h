#pragma once

#include <cstdint>
#include <string>

#include "base/Enum.h"
#include "base/Fields.h"

// How far the authors of a record are.
ENUM(ResourceCompletionType, int32_t, Placeholder, Partial, Complete);

// Names a record of the configuration; the id is the hash of the name.
struct UniqueResourceId {
    DESCRIBED(UniqueResourceId)

    static constexpr int32_t InvalidResourceId_ = 0;

    int32_t Id = InvalidResourceId_;
    std::string UniqueName;
    ResourceCompletionType CompletionType = ResourceCompletionType::Placeholder;

    static UniqueResourceId GetInvalid() { return {}; }
    static UniqueResourceId FromName(std::string uniqueName);
    bool IsInvalid() const { return Id == InvalidResourceId_; }
    // Takes the id from the name anew.
    void RefreshId();

    friend bool operator==(const UniqueResourceId&, const UniqueResourceId&) = default;
    friend std::string ToString(const UniqueResourceId& id);
};

// Refers to another record by its id.
struct UniqueResourceReference {
    DESCRIBED(UniqueResourceReference)

    int32_t resourceId = UniqueResourceId::InvalidResourceId_;

    friend bool operator==(const UniqueResourceReference&, const UniqueResourceReference&) = default;
};

// A key of the text tables, in place of a text.
struct LocalizedStringKey {
    DESCRIBED(LocalizedStringKey)

    std::string RawKey;

    friend bool operator==(const LocalizedStringKey&, const LocalizedStringKey&) = default;
};

// The first record of that id, or none.
template <class T>
Ptr<T> FindById(const std::vector<Ptr<T>>& records, int32_t id) {
    for (const Ptr<T>& record : records) {
        if (record->ResourceId.Id == id)
            return record;
    }
    return nullptr;
}
