/*
 * Keeps copies of a prefab under this object and hands out one that is inactive. No list tells
 * which are in use: the active flag of each copy is the only record.
 */
#include "ui/windows/ObjectPool.h"

#include <algorithm>

#include "engine/content/ObjectTemplate.h"

DESCRIBE(ObjectPool, Prefab, InitialSize);

void ObjectPool::FirstFrame() {
    for (int i = 0; i < InitialSize; i++)
        MakeInstance()->SetActive(false);
}

Ref<SceneObject> ObjectPool::MakeInstance() {
    Ref<SceneObject> instance = SceneObject::CopyAt(Prefab, {});
    instance->SetParent(&Object(), Placement::KeepWorld);
    instances.push_back(instance);
    return instance;
}

Ref<SceneObject> ObjectPool::GetObject() {
    // References that have become null must go first, since the search below follows each one.
    std::erase(instances, nullptr);
    auto free = std::ranges::find_if(instances, [](const auto& instance) { return !instance->IsActiveSelf(); });
    if (free == instances.end())
        return MakeInstance();
    (*free)->SetActive(true);
    return *free;
}
