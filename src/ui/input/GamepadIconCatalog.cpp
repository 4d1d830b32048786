/*
 * Loads the template with the button pictures of one gamepad family and hands its
 * GamepadSpriteSetData to a callback. LoadSpriteSet starts LoadCoroutine, which waits for start-up
 * to finish, gets the template through LoadTemplate and takes the component out in SetOf.
 * Templates that gave a set stay in loadedSets. When no set can be had, the callback gets a
 * fallback that carries only the requested type.
 */
#include "ui/input/GamepadIconCatalog.h"

#include <memory>

#include "assets/AssetCatalog.h"
#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "services/core/neighbours/StartUp.h"

namespace {

using IconType = GamepadSpriteSetData::IconType;
using SpriteSetRef = Ref<GamepadSpriteSetData>;

// Indexed by IconType, so the order must follow that enum: PS4 has the value 2 and takes the third
// path. A type added before Count needs its path at the same place.
constexpr const char* _setPaths[] = {
    "",
    "AppBase/UI/Prefabs/GamepadSpriteSets/XboxSpriteSet",
    "AppBase/UI/Prefabs/GamepadSpriteSets/PS4SpriteSet",
    "AppBase/UI/Prefabs/GamepadSpriteSets/SwitchSpriteSet",
};

// The sets that were handed out are parts of these.
ClassWide<std::vector<Asset<ObjectTemplate>>> loadedSets;

// Outlives scenes, so that a load that failed is not tried again and again.
SpriteSetRef MakeFallback(IconType type) {
    Ref<SceneObject> object = SceneObject::Make("FallbackSpriteSet");
    object->KeepOverSceneChanges();
    SpriteSetRef set = object->AddComponent<GamepadSpriteSetData>();
    set->Type = type;
    return set;
}

// Looks in the cache first: content that lies in plain folders is in no catalog.
Routine LoadTemplate(std::string path, std::shared_ptr<Asset<ObjectTemplate>> result) {
    if (AssetCache::Has<ObjectTemplate>(path)) {
        auto load = AssetCache::Begin<ObjectTemplate>(path);
        co_await load;
        *result = load->Get<ObjectTemplate>();
    } else {
        AssetCatalog::LoadOperation load;
        if (AssetCatalog::IsReady())
            load = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
        // Catches both a catalog that is not ready and one that gave no operation. The result
        // stays empty, and the caller falls back.
        if (!load) {
            Log::Error(Format("GamepadIconCatalog.LoadCoroutine() null operation given path \"{0}\"", path));
            co_return;
        }
        co_await load;
        *result = load->GetAsset<ObjectTemplate>();
        // Comes after the asset has been taken out of the operation.
        AssetBundleLoadAssetOperation::Unload(load);
    }
    if (!*result)
        Log::Error(
            Format("GamepadIconCatalog.LoadCoroutine() load operation has null GameObject asset. path:\"{0}\"", path));
}

SpriteSetRef SetOf(const Asset<ObjectTemplate>& loaded, const std::string& path) {
    if (!loaded)
        return nullptr;
    auto set = loaded->GetComponent<GamepadSpriteSetData>();
    if (set)
        loadedSets->push_back(loaded);
    else
        Log::Error(
            Format("GamepadIconCatalog.LoadCoroutine() loaded Gameobject has null GamepadSpriteSet asset. "
                   "path:\"{0}\", object:\"{1}\"",
                   path, loaded->Root().Name()));
    return set;
}

Routine LoadCoroutine(IconType type, std::function<void(SpriteSetRef)> callback) {
    // Must come before the type is used as an index. The callback is still called, so the
    // requester is not left waiting.
    if (type >= IconType::Count) {
        Log::Error(Format("GamepadIconCatalog.LoadCoroutine, invalid type: {0}", type));
        callback(MakeFallback(type));
        co_return;
    }
    // Paths are looked up only after start-up.
    co_await WaitUntil([] { return !StartUp::Get().IsIniting(); });
    std::string path = _setPaths[static_cast<size_t>(type)];
    auto loaded = std::make_shared<Asset<ObjectTemplate>>();
    if (!path.empty())
        co_await LoadTemplate(path, loaded);
    SpriteSetRef set = SetOf(*loaded, path);
    callback(set ? set : MakeFallback(type));
}

}  // namespace

void GamepadIconCatalog::LoadSpriteSet(IconType type, std::function<void(SpriteSetRef)> callback) {
    CoroutineHandler::Start(LoadCoroutine(type, std::move(callback)));
}
