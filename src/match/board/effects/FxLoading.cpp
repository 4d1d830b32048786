/*
 * Loads the templates of effects, keeps the recently used ones in a small cache and makes objects
 * of them. InstantiateDefinitionAssetAsync hands out a result at once, and LoadChain fills it
 * while the caller waits or goes on. Each link of a chain picks its asset, takes it from the cache
 * or loads it, and is hung on the director before it. Preloading fills the same cache without
 * making objects. A load that ends with nothing is remembered, but one that times out is not.
 */
#include "match/board/effects/FxLoading.h"

#include <algorithm>

#include "assets/HeldLoad.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/ClientCard.h"
#include "cards/effects/SequenceDataLookup.h"
#include "engine/CoroutineHandler.h"
#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/session/GameNetworkManager.h"
#include "ui/settings/SettingsManager.h"

// Defined here because the header only declares Animator and VisualDirector, whose full types are
// included above.
FxDefinitionLoadResult::FxDefinitionLoadResult() = default;
FxDefinitionLoadResult::~FxDefinitionLoadResult() = default;

namespace SequenceDataLookup {

namespace {

constexpr size_t CacheSize_ = 25;
constexpr size_t LowMemoryCacheSize_ = 15;
constexpr float LoadFailSeconds_ = 8;

struct CachedTemplate {
    std::string Path;
    // None when the load gave nothing; it is not tried again.
    Asset<ObjectTemplate> Template;
};

// The one that was used last comes first.
ClassWide<std::vector<CachedTemplate>> loadedCache;

auto FindInCache(const std::string& path) {
    return std::ranges::find(*loadedCache, path, &CachedTemplate::Path);
}

bool IsCached(const std::string& path) {
    return FindInCache(path) != loadedCache->end();
}

void AddToCache(const std::string& path, Asset<ObjectTemplate> loaded) {
    // Two loads of the same path can overlap; the one that ends later leaves the entry as it is.
    if (IsCached(path))
        return;
    loadedCache->insert(loadedCache->begin(), {path, std::move(loaded)});
    // Set along with each new entry, so the manager has a way to clear the cache once there is
    // something in it.
    GameNetworkManager::ClearSequenceData = &ClearCache;
    // One entry came in, so dropping one is enough: at 26 the last, which is the one unused for
    // longest, goes and 25 stay.
    if (loadedCache->size() > (SettingsManager::IsDeviceLikelyToOutOfMemoryCrash() ? LowMemoryCacheSize_ : CacheSize_))
        loadedCache->pop_back();
}

AssetCatalog::LoadOperation BeginLoad(const std::string& path) {
    // Null while the catalog isn't ready. LoadAndInstantiate then falls back to
    // LoadDefinitionAsset, and a preload simply gives up.
    return AssetCatalog::IsReady() ? AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path) : nullptr;
}

Routine WaitForLoad(AssetCatalog::LoadOperation load, std::string path) {
    // The routine ends both when the load is done and when the time is up, so callers have to ask
    // IsDone afterwards.
    for (float waited = 0; !load->IsDone(); waited += GameTime::Delta()) {
        if (waited >= LoadFailSeconds_) {
            Log::Warning(Format("Bundle load exceeded timeout of {0}s. Attempted load: {1}", LoadFailSeconds_, path));
            co_return;
        }
        co_await NextFrame();
    }
}

// False when the template is no effect.
bool Instantiate(FxDefinitionLoadResult& effect, const Asset<ObjectTemplate>& original) {
    auto object = SceneObject::Copy(original);
    effect.Visual = object->GetComponent<VisualDirector>();
    effect.Anim = object->GetComponent<Animator>();
    // A director discards its own object after playing. An object with only an animator is left
    // alone, and one with neither is destroyed here, as nothing could play it.
    if (effect.Visual)
        effect.Visual->OnReadyForCleanup.Add([](VisualDirector& director) { director.Discard(); });
    else if (!effect.Anim)
        SceneObject::Destroy(object);
    return effect.Visual || effect.Anim;
}

void InstantiateFromCache(FxDefinitionLoadResult& effect, const std::string& path) {
    // The path has to be in the cache, since the iterator is used unchecked. LoadChain asks
    // IsCached right before, with no wait in between.
    auto cached = FindInCache(path);
    // Moves the entry to the front and the ones before it back by one: using c in a, b, c gives c,
    // a, b.
    std::rotate(loadedCache->begin(), cached, cached + 1);
    Asset<ObjectTemplate> original = loadedCache->front().Template;
    if (!original)
        Log::Error(Format("Attempted to load a null object from fx cache. Potential load fail: {0}", path));
    else if (!Instantiate(effect, original))
        Log::Error(Format("Load cache contains an fx prefab without proper components: {0}", path));
}

// Takes the result and the path by value, so both last through the wait.
Routine LoadAndInstantiate(Ptr<FxDefinitionLoadResult> effect, std::string path) {
    Asset<ObjectTemplate> original;
    if (HeldLoad load(BeginLoad(path)); load.Operation) {
        co_await WaitForLoad(load.Operation, path);
        // Timed out: the result stays without an effect, and nothing is cached, so a later request
        // loads the path again.
        if (!load.Operation->IsDone())
            co_return;
        original = load.Operation->GetAsset<ObjectTemplate>();
        if (!original)
            Log::Warning(Format("Load failed for: {0}", path));
    } else {
        Log::Warning(Format("Asset catalog load failed. Using fallback. Attempted load: {0}", path));
        original = LoadDefinitionAsset(path);
    }
    // A null template is stored as well, which spares further attempts at a path that gave
    // nothing. On devices short of memory the definition has to allow caching.
    if (!SettingsManager::IsDeviceLikelyToOutOfMemoryCrash() || effect->Definition->AllowCachingOnLowMemDevices)
        AddToCache(path, original);
    if (original)
        Instantiate(*effect, original);
}

Ptr<FxDefinitionLoadResult> NewResult(Ptr<CardFxDefinition> definition, Ptr<ClientCard> source,
                                      Ptr<ClientCard> target) {
    auto effect = Make<FxDefinitionLoadResult>();
    effect->Definition = std::move(definition);
    effect->SourceCard = std::move(source);
    effect->TargetCard = std::move(target);
    return effect;
}

// The first link is the result that the caller holds. Later ones are known only to this routine,
// so the caller reaches their effects only through the first director.
Routine LoadChain(Ptr<FxDefinitionLoadResult> link, Ref<BoardState> board, FxVariantTestOverrides overrides) {
    std::vector<Ptr<CardFxDefinition>> chain;
    Ref<VisualDirector> previous;
    while (link->Definition) {
        // Definitions are compared with all earlier ones, not just the last. If A names B and B
        // names A, the chain stops after B instead of loading forever.
        if (std::ranges::count(chain, link->Definition) > 0) {
            Log::Warning(Format("The effect {0} follows itself by PlayNext. The chain ends.", link->Definition->Name));
            co_return;
        }
        chain.push_back(link->Definition);

        // Chosen anew for each link, as every definition has its own assets. An empty path loads
        // nothing, and the chain then ends below for want of a director.
        auto choice = GetMainAsset(board, *link->Definition, link->SourceCard, link->TargetCard, overrides);
        link->SupressExtras = choice.SupressExtras;
        if (IsCached(choice.Asset))
            InstantiateFromCache(*link, choice.Asset);
        else if (!choice.Asset.empty())
            co_await LoadAndInstantiate(link, choice.Asset);

        // Only a director can be chained. A follower with just an animator is destroyed, because
        // no caller would get hold of it to clean it up.
        if (previous && link->Visual)
            previous->AddPostCompletionDirector(link->Visual);
        else if (previous && link->Anim)
            SceneObject::Destroy(&link->Anim->Object());
        if (!link->Visual || link->SupressExtras || link->Definition->PlayNext.empty())
            co_return;
        previous = link->Visual;
        link = NewResult(FindFxDefinitionByName(link->Definition->PlayNext), link->SourceCard, link->TargetCard);
    }
}

}  // namespace

Ptr<FxDefinitionLoadResult> InstantiateDefinitionAssetAsync(Ref<BoardState> board, Ptr<ClientCard> source,
                                                            Ptr<ClientCard> target, Ptr<CardFxDefinition> definition,
                                                            const FxVariantTestOverrides& overrides) {
    auto effect = NewResult(std::move(definition), std::move(source), std::move(target));
    // The routine gets its own copy of the overrides, since the caller's may be gone after the
    // first wait.
    Routine load = LoadChain(effect, board, overrides);
    // A load for a match ends with its board.
    effect->Loading = board ? board->StartRoutine(std::move(load)) : CoroutineHandler::Start(std::move(load));
    return effect;
}

Routine PreloadDefinitionAssetAsync(Ptr<CardFxDefinition> definition, bool preloadAll) {
    if (!definition)
        co_return;
    // The loads run one after another, so each slow one can hold up the rest until its time is up.
    co_await PreloadDefinitionAssetAsync(definition->MainParticleSystem);
    if (!preloadAll)
        co_return;
    for (const CardFxAssetVariant& variant : definition->MainVariants)
        co_await PreloadDefinitionAssetAsync(variant.Asset);
}

Routine PreloadDefinitionAssetAsync(std::string path) {
    // An empty or cached path starts no load at all.
    HeldLoad load(path.empty() || IsCached(path) ? nullptr : BeginLoad(path));
    if (!load.Operation)
        co_return;
    co_await WaitForLoad(load.Operation, path);
    // A timed-out load leaves no entry, so the path is tried again when its effect is needed.
    if (load.Operation->IsDone())
        AddToCache(path, load.Operation->GetAsset<ObjectTemplate>());
}

Asset<ObjectTemplate> LoadDefinitionAsset(const std::string& path) {
    return path.empty() ? nullptr : AssetCache::Load<ObjectTemplate>(path);
}

void ClearCache() {
    // This also forgets the paths that gave nothing, so they get another attempt.
    loadedCache->clear();
}

}  // namespace SequenceDataLookup
