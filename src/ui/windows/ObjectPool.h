#pragma once

#include <vector>

#include "engine/SceneObject.h"

// Copies of one object, made ahead. Whoever has one gives it back by deactivating it. In reserve.
class ObjectPool : public Component {
    DESCRIBED(ObjectPool, Component)

public:
    // An active one, made anew when all are in use.
    Ref<SceneObject> GetObject();

private:
    void FirstFrame() override;
    Ref<SceneObject> MakeInstance();

    Asset<ObjectTemplate> Prefab;
    int InitialSize = 16;

    std::vector<Ref<SceneObject>> instances;
};
