#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "engine/Component.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"

// Which asset of a cache a receipt stands for.
struct AssetHandle {
    static constexpr int32_t InvalidAssetHash_ = 0;

    int32_t Hash = InvalidAssetHash_;
    int32_t Generation = 0;

    friend bool operator==(const AssetHandle&, const AssetHandle&) = default;
};

// A cache for assets of one kind. Whoever needs one gets a receipt at once and gives it back in the end:
//
//     _picture = pictures->LoadCardAssets(*card);
//     ...
//     pictures->UnloadAsset(_picture);
//
// All receipts for an asset share one load. The last few assets that were given back stay loaded for a while. A scene
// change drops everything, also what the new scene asked for in Created: FirstFrame is the place for that.
//
// Each cache names its record for one asset, what it needs to start a load, and what callbacks get unless that is the
// record:
//
//     class JingleManager final : public AssetManager<Jingle, std::string> {
//         DESCRIBED(JingleManager, Component)
//
//     public:
//         using AssetManager::UnloadAsset;
//
template <class AssetType, class PathType, class CallbackType = Ptr<AssetType>>
class AssetManager : public Component {
public:
    // A type for each cache, so that their receipts cannot be mixed up.
    struct Receipt {
        AssetHandle Handle;

        friend bool operator==(const Receipt&, const Receipt&) = default;
    };
    using LoadCallback = std::function<void(Receipt, CallbackType)>;

    // Leaves the caller with an empty receipt.
    void UnloadAsset(Receipt& receipt);
    // The asset of the receipt has gone with an earlier scene.
    static bool IsOutdated(const Receipt& receipt) { return receipt.Handle.Generation != *_generation; }
    // True also for an empty receipt and for an asset that is gone.
    bool IsFinishedLoading(const Receipt& receipt) const;
    // None until it is loaded.
    Ptr<AssetType> FindLoadedAsset(const Receipt& receipt) const;
    // Also counts assets that are kept for a while or still to be unloaded.
    size_t AssetCount() const { return _activeRecords.size() + _deleteList.size(); }

protected:
    static constexpr size_t MaxActiveLoads_ = 8;
    static constexpr size_t CacheSize_ = 5;

    // `callback` runs inside this call when the asset is there already, and never for an empty identifier.
    Receipt LoadAsset(std::string_view assetIdentifier, const PathType& pathId, LoadCallback callback = {});

    virtual Ptr<AssetType> ConstructAsset(const PathType& pathId) = 0;
    virtual void StartLoadingAsset(AssetType& asset) = 0;
    virtual bool IsLoadingFinished(const AssetType& asset) const = 0;
    // True when the next one who asks for the asset shall start another load.
    virtual bool CameToNothing(const AssetType&) const { return false; }
    // Before the callbacks.
    virtual void PostLoadAsset(AssetType&) {}
    // Gives back all that the load took.
    virtual void UnloadAsset(AssetType& asset) = 0;
    virtual CallbackType ConvertAssetToCallbackType(const Ptr<AssetType>& asset) const {
        if constexpr (std::is_same_v<CallbackType, Ptr<AssetType>>)
            return asset;
        else
            return {};
    }
    // Loads wait while this is false.
    virtual bool IsReadyToStartLoading() const { return true; }
    virtual bool DumpAssetsOnActiveSceneChanged() const { return true; }

private:
    struct AssetRecord : Record {
        bool Loaded = false;
        // Receipts, and one more while it is kept alive.
        int32_t RefCount = 1;
        Ptr<AssetType> Asset;
        int32_t AssetHash = 0;
        int32_t Generation = 0;
        std::vector<LoadCallback> OnLoadCompleteCallbacks;
    };
    using Records = std::vector<Ptr<AssetRecord>>;

    void Created() final;
    void EachFrame() final;
    void Destroyed() final;
    void DumpAllAssets();

    // The steps of each frame, in this order.
    void TakeBackReceipts();
    void FinishLoads();
    void TrimKeptAlive();
    void UnloadDeleted();
    void StartLoads();

    Ptr<AssetRecord> FindActive(int32_t hash) const;
    Ptr<AssetRecord> TakeFromDeleteList(int32_t hash);
    void MoveToDeleteList(const Ptr<AssetRecord>& record);
    static Receipt ReceiptFor(const AssetRecord& record) { return {{record.AssetHash, record.Generation}}; }
    static Receipt EmptyReceipt() { return {{AssetHandle::InvalidAssetHash_, *_generation}}; }

    std::unordered_map<int32_t, Ptr<AssetRecord>> _activeRecords;
    // May still be loading.
    Records _deleteList;
    Records _waitingToStart;
    Records _waitingOnFinish;
    // The hash of the asset, once for each receipt that was given back.
    std::vector<int32_t> _pendingDisposeList;
    std::deque<int32_t> _keepAliveCache;

    // Grows each time that a cache of this class is emptied. Receipts of an earlier generation release nothing.
    inline static ClassWide<int32_t> _generation;
};

// --- For callers ---

template <class A, class P, class C>
auto AssetManager<A, P, C>::LoadAsset(std::string_view assetIdentifier, const P& pathId, LoadCallback callback)
    -> Receipt {
    if (assetIdentifier.empty())
        return EmptyReceipt();

    int32_t hash = MurmurHash3::Hash(assetIdentifier);
    Ptr<AssetRecord> record = FindActive(hash);
    if (record) {
        record->RefCount++;
    } else {
        record = TakeFromDeleteList(hash);
        if (!record) {
            record = Make<AssetRecord>();
            record->Asset = ConstructAsset(pathId);
            record->AssetHash = hash;
            _waitingToStart.push_back(record);
        }
        record->RefCount = 1;
        record->Generation = *_generation;
        _activeRecords[hash] = record;
    }
    if (record->Loaded && CameToNothing(*record->Asset)) {
        UnloadAsset(*record->Asset);
        record->Loaded = false;
        _waitingToStart.push_back(record);
    }

    Receipt receipt = ReceiptFor(*record);
    if (callback && record->Loaded)
        callback(receipt, ConvertAssetToCallbackType(record->Asset));
    else if (callback)
        record->OnLoadCompleteCallbacks.push_back(std::move(callback));
    return receipt;
}

template <class A, class P, class C>
void AssetManager<A, P, C>::UnloadAsset(Receipt& receipt) {
    if (receipt.Handle.Hash == AssetHandle::InvalidAssetHash_)
        return;
    if (IsOutdated(receipt))
        return Log::Warning("UnloadAsset called with an outdated receipt");
    _pendingDisposeList.push_back(receipt.Handle.Hash);
    receipt = EmptyReceipt();
}

template <class A, class P, class C>
bool AssetManager<A, P, C>::IsFinishedLoading(const Receipt& receipt) const {
    Ptr<AssetRecord> record = FindActive(receipt.Handle.Hash);
    return !record || record->Loaded;
}

template <class A, class P, class C>
Ptr<A> AssetManager<A, P, C>::FindLoadedAsset(const Receipt& receipt) const {
    Ptr<AssetRecord> record = FindActive(receipt.Handle.Hash);
    return record && record->Loaded ? record->Asset : nullptr;
}

// --- Each frame ---

template <class A, class P, class C>
void AssetManager<A, P, C>::EachFrame() {
    TakeBackReceipts();
    FinishLoads();
    TrimKeptAlive();
    UnloadDeleted();
    if (IsReadyToStartLoading())
        StartLoads();
}

template <class A, class P, class C>
void AssetManager<A, P, C>::TakeBackReceipts() {
    for (int32_t hash : std::exchange(_pendingDisposeList, {})) {
        Ptr<AssetRecord> record = FindActive(hash);
        if (!record) {
            Log::Error("Pending dispose asset isn't in the active list: ref counting bug?");
            continue;
        }
        if (--record->RefCount >= 1)
            continue;
        if (Lists::Contains(_waitingToStart, record)) {
            MoveToDeleteList(record);
        } else {
            record->RefCount = 1;
            _keepAliveCache.push_back(hash);
        }
    }
}

template <class A, class P, class C>
void AssetManager<A, P, C>::FinishLoads() {
    for (size_t i = _waitingOnFinish.size(); i-- > 0;) {
        Ptr<AssetRecord> record = _waitingOnFinish[i];
        if (!IsLoadingFinished(*record->Asset))
            continue;
        PostLoadAsset(*record->Asset);
        record->Loaded = true;
        _waitingOnFinish.erase(_waitingOnFinish.begin() + i);

        auto callbacks = std::exchange(record->OnLoadCompleteCallbacks, {});
        if (callbacks.empty())
            continue;
        C result = ConvertAssetToCallbackType(record->Asset);
        Receipt receipt = ReceiptFor(*record);
        for (const LoadCallback& callback : callbacks)
            callback(receipt, result);
    }
}

template <class A, class P, class C>
void AssetManager<A, P, C>::TrimKeptAlive() {
    while (_keepAliveCache.size() > CacheSize_) {
        Ptr<AssetRecord> record = FindActive(_keepAliveCache.front());
        _keepAliveCache.pop_front();
        if (record && --record->RefCount < 1)
            MoveToDeleteList(record);
    }
}

template <class A, class P, class C>
void AssetManager<A, P, C>::UnloadDeleted() {
    bool hasUnloaded = false;
    for (size_t i = _deleteList.size(); i-- > 0;) {
        Ptr<AssetRecord> record = _deleteList[i];
        if (record->Loaded) {
            UnloadAsset(*record->Asset);
            hasUnloaded = true;
        } else if (std::erase(_waitingToStart, record) == 0) {
            continue;
        }
        _deleteList.erase(_deleteList.begin() + i);
    }
    if (hasUnloaded)
        AssetCache::UnloadUnusedFromBundles();
}

template <class A, class P, class C>
void AssetManager<A, P, C>::StartLoads() {
    while (_waitingOnFinish.size() < MaxActiveLoads_ && !_waitingToStart.empty()) {
        Ptr<AssetRecord> record = _waitingToStart.front();
        StartLoadingAsset(*record->Asset);
        _waitingToStart.erase(_waitingToStart.begin());
        _waitingOnFinish.push_back(record);
    }
}

// --- Scenes ---

template <class A, class P, class C>
void AssetManager<A, P, C>::Created() {
    if (DumpAssetsOnActiveSceneChanged())
        Scenes::OnActiveSceneChanged->Add(this, &AssetManager::DumpAllAssets);
}

template <class A, class P, class C>
void AssetManager<A, P, C>::Destroyed() {
    DumpAllAssets();
    // Nobody is left to wait for the end of these loads.
    for (const Ptr<AssetRecord>& record : _deleteList)
        UnloadAsset(*record->Asset);
}

template <class A, class P, class C>
void AssetManager<A, P, C>::DumpAllAssets() {
    for (const auto& [hash, record] : _activeRecords)
        _deleteList.push_back(record);
    _activeRecords.clear();
    _pendingDisposeList.clear();
    _keepAliveCache.clear();
    // Before the callbacks run, so that what they ask for can be given back later.
    ++*_generation;
    // Unloads them now, because a manager that is going gets no more frames.
    EachFrame();
    // Also frees what others took from bundles for the last scene.
    AssetCache::UnloadUnusedFromBundles();
}

// --- Records ---

template <class A, class P, class C>
auto AssetManager<A, P, C>::FindActive(int32_t hash) const -> Ptr<AssetRecord> {
    return Lists::ValueAt(_activeRecords, hash);
}

template <class A, class P, class C>
auto AssetManager<A, P, C>::TakeFromDeleteList(int32_t hash) -> Ptr<AssetRecord> {
    auto found = std::ranges::find(_deleteList, hash, [](const auto& record) { return record->AssetHash; });
    if (found == _deleteList.end())
        return nullptr;
    Ptr<AssetRecord> record = *found;
    _deleteList.erase(found);
    return record;
}

template <class A, class P, class C>
void AssetManager<A, P, C>::MoveToDeleteList(const Ptr<AssetRecord>& record) {
    _deleteList.push_back(record);
    _activeRecords.erase(record->AssetHash);
}
