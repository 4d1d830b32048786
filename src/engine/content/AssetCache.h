#pragma once

#include <memory>
#include <string_view>

#include "engine/Asset.h"
#include "engine/Routine.h"

// A load that goes on by itself. It is never done in the frame that began it.
class AssetLoad final : public AsyncOperation {
public:
    ~AssetLoad() override;

    bool IsDone() const override;
    // None until it is done, and when there is no such asset or it is of another class.
    template <class T>
    Asset<T> Get() const {
        return IsDone() ? _asset.As<T>() : nullptr;
    }
    // Waits for it within this call.
    void Finish();

private:
    friend class AssetCache;
    friend class NeededAssets;
    struct State;

    Ptr<LoadedAsset> _asset;
    std::unique_ptr<State> _state;
};

// What is loaded from content, each file once. Assets are named by their path below the folder of their kind, without
// extension: Load<Sprite>("UI/Close") reads content/pictures/UI/Close.png. What is missing reads as none, without an
// error. Main thread only.
class AssetCache {
public:
    template <class T>
    static Asset<T> Load(std::string_view path) {
        return Load(T::StaticClass(), path).template As<T>();
    }
    static Ptr<LoadedAsset> Load(const ClassInfo& assetClass, std::string_view path);

    // On a worker, together with all that the asset needs.
    template <class T>
    static Ptr<AssetLoad> Begin(std::string_view path) {
        return Begin(T::StaticClass(), path);
    }
    static Ptr<AssetLoad> Begin(const ClassInfo& assetClass, std::string_view path);

    // Forgets what nobody refers to any more.
    static void UnloadUnused();
};
