/*
 * Describes the fields of ids and text keys for generic code, and makes ids by hashing names.
 */
#include "config/ResourceIds.h"

#include "base/MurmurHash3.h"

DESCRIBE(UniqueResourceId, Id, UniqueName, CompletionType);
DESCRIBE(UniqueResourceReference, resourceId);
DESCRIBE(LocalizedStringKey, RawKey);

UniqueResourceId UniqueResourceId::FromName(std::string uniqueName) {
    UniqueResourceId id{.UniqueName = std::move(uniqueName)};
    id.RefreshId();
    return id;
}

void UniqueResourceId::RefreshId() {
    // An empty name gives the invalid id instead of a hash, so IsInvalid holds for it.
    Id = UniqueName.empty() ? InvalidResourceId_ : MurmurHash3::Hash(UniqueName);
}

std::string ToString(const UniqueResourceId& id) {
    return id.UniqueName + ": " + std::to_string(id.Id) + ", " + ToString(id.CompletionType);
}
