#pragma once

#include "assets/AssetCatalog.h"
#include "engine/SceneObject.h"

// Objects from content that make sounds known while they live.
namespace SoundLoader {

AssetCatalog::LoadOperation Load(const std::string& path);
// None when the load came to nothing.
Ref<SceneObject> Create(const AssetCatalog::LoadOperation& load, SceneObject& parent);

}  // namespace SoundLoader
