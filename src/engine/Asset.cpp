/*
 * Lets described fields hold shared assets: an asset is written as its path, and reading loads it
 * by path through the cache. Copying shares the asset, and two fields are equal only when they
 * point to the same one.
 */
#include "engine/Asset.h"

#include "engine/content/AssetCache.h"
#include "engine/content/Workers.h"

DESCRIBE(LoadedAsset) {}

const AssetFieldKind AssetKind;

std::string AssetFieldKind::Write(const FieldType& type, const void* value) const {
    Record* asset = type.Pointer->Get(value);
    return asset ? static_cast<LoadedAsset*>(asset)->Path() : std::string();
}

// Empty text is valid and clears the field; a failed load returns before Set, so the old value
// stays.
bool AssetFieldKind::Read(const FieldType& type, void* value, std::string_view text) const {
    Ptr<LoadedAsset> asset;
    if (!text.empty()) {
        // Assets belong to the main thread, so a worker finds none.
        asset = Workers::IsWorker() ? nullptr : AssetCache::Load(type.Class(), text);
        if (!asset)
            return false;
    }
    type.Pointer->Set(value, asset.Get());
    return true;
}

void AssetFieldKind::Copy(const FieldType& type, void* to, const void* from) const {
    type.Pointer->Set(to, type.Pointer->Get(from));
}

bool AssetFieldKind::Equal(const FieldType& type, const void* a, const void* b) const {
    return type.Pointer->Get(a) == type.Pointer->Get(b);
}

void AssetFieldKind::Clear(const FieldType& type, void* value) const {
    type.Pointer->Set(value, nullptr);
}
