/*
 * Turns a stored path and type name into an asset on demand. Load asks AssetCatalog once and keeps
 * the operation. Nothing reports back when that finishes, so GetLoadState polls it, and IsLoading,
 * GetAsset and the waiting routine go through that. Copies of a template are remembered, so that
 * UnloadAsset can destroy them together.
 */
#include "assets/AssetBundleObject.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/TextAsset.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/AnimationClip.h"
#include "engine/sound/SoundClip.h"
#include "engine/video/VideoClip.h"

// Shaders are part of the client.
static const ClassInfo& (*const ClassesByType[])() = {
    &ObjectTemplate::StaticClass, &SoundClip::StaticClass,   &VideoClip::StaticClass,
    &AnimationClip::StaticClass,  &TextAsset::StaticClass,   &Texture::StaticClass,
    &Material::StaticClass,       &LoadedAsset::StaticClass, &Sprite::StaticClass,
};

DESCRIBE(AssetBundleObject, _type, _assetPath, _fileGuid);

// --- Loading it ---

AssetCatalog::LoadOperation AssetBundleObject::Load() {
    using enum AssetObjectLoadState;
    // Error blocks further lookups, so an unknown path is searched and logged once, until
    // UnloadAsset sets the state back.
    if (_assetPath.empty() || _state == Error) {
        _state = Error;
        return nullptr;
    }
    if (!_loadOperation) {
        // The catalog adds an extension of its own, chosen by class: a Texture stored as x.tga is
        // looked for as x.png first.
        _loadOperation = AssetCatalog::Instance()->LoadAssetFromPathAsync(GetLoadPath(), GetAssetType());
        _state = _loadOperation ? Loading : Error;
        _loads.emplace_back(_loadOperation);
    }
    return _loadOperation;
}

Routine AssetBundleObject::Load(std::vector<Ptr<AssetBundleObject>> objects) {
    std::erase(objects, nullptr);
    for (const auto& object : objects)
        object->Load();
    auto isLoading = [](const auto& object) { return object->GetLoadState() == AssetObjectLoadState::Loading; };
    bool goesOn = true;
    while (goesOn) {
        // Tested before the wait, so the pass that finds nothing running still gives up one frame,
        // as does an empty list.
        goesOn = std::ranges::any_of(objects, isLoading);
        co_await NextFrame();
    }
}

AssetObjectLoadState AssetBundleObject::GetLoadState() {
    // A failed download counts as loaded, too; the asset is none then.
    if (_loadOperation && _loadOperation->IsDone())
        _state = AssetObjectLoadState::Loaded;
    return _state;
}

bool AssetBundleObject::IsLoading() {
    AssetObjectLoadState state = GetLoadState();
    if (state == AssetObjectLoadState::Error)
        Log::Error("Asset bundle object failed to load " + GetLoadPath());
    return state != AssetObjectLoadState::Error && state != AssetObjectLoadState::Loaded;
}

Ref<SceneObject> AssetBundleObject::CreateNewInstance(SceneObject* parent) {
    auto original = GetAsset<ObjectTemplate>();
    if (!original)
        return nullptr;
    _instances.push_back(SceneObject::Copy(original, parent));
    return _instances.back();
}

void AssetBundleObject::UnloadAsset() {
    for (const Ref<SceneObject>& instance : std::exchange(_instances, {}))
        SceneObject::Destroy(instance);
    _state = AssetObjectLoadState::Unloaded;
    // Lets the next Load begin a new operation, while _loads goes on holding the old one.
    _loadOperation = nullptr;
}

// --- What it names ---

std::string AssetBundleObject::GetLoadPath() const {
    return Files::WithoutExtension(_assetPath);
}

std::string AssetBundleObject::GetAssetName(bool withExtension) const {
    return Files::NameOf(withExtension ? _assetPath : GetLoadPath());
}

const ClassInfo& AssetBundleObject::TypeFromString(std::string_view value) {
    auto type = ParseEnum<AssetObjectType>(value, true);
    // The enum's value is the index, so ClassesByType must keep the order of AssetObjectType:
    // GameObject is 0 and gives ObjectTemplate, Shader is 7 and gives LoadedAsset.
    return type ? ClassesByType[static_cast<size_t>(*type)]() : LoadedAsset::StaticClass();
}
