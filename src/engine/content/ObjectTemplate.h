#pragma once

#include "engine/Asset.h"
#include "engine/SceneObject.h"

// An authored tree of objects from `content/templates/`, of which SceneObject::Copy makes living ones.
class ObjectTemplate final : public LoadedAsset {
    DESCRIBED(ObjectTemplate, LoadedAsset)

public:
    // Takes over a sleeping tree.
    explicit ObjectTemplate(SceneObject& root);
    ~ObjectTemplate() override;

    // What copies are made of. It is in no scene and never wakes, but its components can be read; what is changed there
    // shows in later copies.
    SceneObject& Root() const { return *_root; }
    template <class T>
    Ref<T> GetComponent() const {
        return Root().GetComponent<T>();
    }
    template <class T>
    Ref<T> GetComponentInChildren() const {
        return Root().GetComponentInChildren<T>(Inactive::Include);
    }

private:
    Ref<SceneObject> _root;
};
