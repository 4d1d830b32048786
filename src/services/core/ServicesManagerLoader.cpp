/*
 * Sees to it that a services root exists: a loader that finds none makes it from the prefab and
 * outlives scene changes, while loaders that made none remove themselves.
 */
#include "services/core/ServicesManagerLoader.h"

#include "engine/SceneObject.h"
#include "services/core/ServicesManager.h"

DESCRIBE(ServicesManagerLoader, ServicesSettings, ServicesManagerPrefab);

void ServicesManagerLoader::EachFrame() {
    if (!ServicesManager::Instance())
        MakeRoot();
    else if (!_isOrigLoader)
        SceneObject::Destroy(&Object());
}

void ServicesManagerLoader::MakeRoot() {
    constexpr auto RootName = "ServicesManager";
    // Removes what is left of an earlier root that has lost its component.
    SceneObject::Destroy(Object().FindChild(RootName));
    _isOrigLoader = true;
    Object().KeepOverSceneChanges();
    auto root = SceneObject::Copy(ServicesManagerPrefab, &Object());
    root->SetName(RootName);
    // Relies on the copy having registered itself as the instance already.
    ServicesManager::Instance()->Init(ServicesSettings);
}
