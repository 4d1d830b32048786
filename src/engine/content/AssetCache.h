#pragma once

#include <memory>
#include <string_view>

#include "base/FunctionRef.h"
#include "engine/Asset.h"
#include "engine/Routine.h"

class ContentSource;

// A load that goes on by itself. It is never done in the frame that began it; letting go of it gives it up.
class AssetLoad final : public AsyncOperation {
public:
    ~AssetLoad() override;

    bool IsDone() const override;
    // None until it is done, and when there is no such asset or it is of another class.
    template <class T>
    Asset<T> Get() const {
        return IsDone() ? Result().As<T>() : nullptr;
    }
    // Waits for it within this call. Then it is done, also in its first frame.
    void Finish();

private:
    friend class AssetCache;
    friend class NeededAssets;
    struct State;

    explicit AssetLoad(std::unique_ptr<State> state);
    const Ptr<LoadedAsset>& Result() const;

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

    // Whether there is a file for it, broken or not.
    template <class T>
    static bool Has(std::string_view path) {
        return Has(T::StaticClass(), path);
    }
    static bool Has(const ClassInfo& assetClass, std::string_view path);

    // Forgets what nobody refers to any more.
    static void UnloadUnused();
    // Forgets only what came from bundles, which can be loaded anew. Quick enough for every frame.
    static void UnloadUnusedFromBundles();

private:
    friend class AssetLoad;
    friend class ContentBundle;
    struct Key;
    struct Contents;

    static Contents& Current();
    // Assets in one open bundle may need those of another.
    static void AddBundle(const std::shared_ptr<const ContentSource>& bundle);
    static void RemoveBundle(const std::shared_ptr<const ContentSource>& bundle);
    // An empty path gives a load that is done and has no asset.
    static Ptr<AssetLoad> Begin(const std::shared_ptr<const ContentSource>& source, const ClassInfo& assetClass,
                                std::string path);
    // What an asset of a bundle needs is looked for there, then in the other open ones, then in what ships.
    static Ptr<AssetLoad> BeginNeed(const std::shared_ptr<const ContentSource>& source, const ClassInfo& assetClass,
                                    const std::string& path);
    static void Keep(const Key& key, const Ptr<LoadedAsset>& asset);
    static void Unload(FunctionRef<bool(const Key&)> mayGo);
};
