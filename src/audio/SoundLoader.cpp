/*
 * Starts loads of object templates by path and copies a loaded one under a parent.
 */
#include "audio/SoundLoader.h"

#include "engine/content/ObjectTemplate.h"

AssetCatalog::LoadOperation SoundLoader::Load(const std::string& path) {
    return AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
}

Ref<SceneObject> SoundLoader::Create(const AssetCatalog::LoadOperation& load, SceneObject& parent) {
    // Both an empty operation and a missing asset end as null.
    auto original = load ? load->GetAsset<ObjectTemplate>() : nullptr;
    return original ? SceneObject::Copy(original, &parent) : nullptr;
}
