#pragma once

#include <algorithm>
#include <string>

#include "assets/AssetCatalog.h"
#include "assets/AssetManager.h"
#include "engine/content/ObjectTemplate.h"

// The fields of a record that hold a load and, for a template, its instance below the cache.
template <class AssetType>
struct AssetPart {
    AssetCatalog::LoadOperation AssetType::* Load;
    Ref<SceneObject> AssetType::* Instance = nullptr;
};

// A cache whose assets come from the catalog. Its records are made of what names them, and list their parts:
//
//     struct Jingle : Record {
//         explicit Jingle(std::string path) : Path(std::move(path)) {}
//
//         std::string Path;
//         AssetCatalog::LoadOperation Clip;
//         static constexpr AssetPart<Jingle> Parts[] = {{&Jingle::Clip}};
//     };
//
template <class AssetType, class PathType = std::string, class CallbackType = Ptr<AssetType>>
class CatalogAssetManager : public AssetManager<AssetType, PathType, CallbackType> {
public:
    using AssetManager<AssetType, PathType, CallbackType>::UnloadAsset;

private:
    Ptr<AssetType> ConstructAsset(const PathType& pathId) override { return Make<AssetType>(pathId); }

    // A load that could not begin is finished, too.
    bool IsLoadingFinished(const AssetType& asset) const override {
        return std::ranges::all_of(AssetType::Parts, [&](const AssetPart<AssetType>& part) {
            const auto& load = asset.*part.Load;
            return !load || load->IsDone();
        });
    }
    bool CameToNothing(const AssetType& asset) const override {
        return std::ranges::any_of(AssetType::Parts, [&](const AssetPart<AssetType>& part) {
            const auto& load = asset.*part.Load;
            return load && load->HasFailed();
        });
    }

    void PostLoadAsset(AssetType& asset) override {
        for (const AssetPart<AssetType>& part : AssetType::Parts) {
            const auto& load = asset.*part.Load;
            if (auto original = part.Instance && load ? load->template GetAsset<ObjectTemplate>() : nullptr)
                asset.*part.Instance = SceneObject::Copy(original, &this->Object());
        }
    }
    void UnloadAsset(AssetType& asset) override {
        for (const AssetPart<AssetType>& part : AssetType::Parts) {
            if (part.Instance)
                SceneObject::Destroy(asset.*part.Instance);
            AssetBundleLoadAssetOperation::Unload(asset.*part.Load);
        }
    }
};
