#pragma once

#include <utility>

#include "assets/AssetCatalog.h"

// Gives the reference to the bundle back, also when the routine that waits is stopped.
struct HeldLoad {
    explicit HeldLoad(AssetCatalog::LoadOperation operation) : Operation(std::move(operation)) {}
    HeldLoad(const HeldLoad&) = delete;
    ~HeldLoad() { AssetBundleLoadAssetOperation::Unload(Operation); }

    AssetCatalog::LoadOperation Operation;
};
