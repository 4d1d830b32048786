#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/QuickCast.h"
#include "engine/Transform.h"

// What a search does with inactive objects.
enum class Inactive : uint8_t { Skip, Include };

// One object of the scene: a name, a place in the hierarchy, and components that make it do something. Objects are
// owned by their parent, and the topmost ones by the scene. Searches never find destroyed objects or components.
class SceneObject final : public Referable {
    DESCRIBED(SceneObject)

public:
    // An empty object at the scene's root or below `parent`, local placement zero.
    static Ref<SceneObject> Make(std::string name, SceneObject* parent = nullptr);

    // Copies a template or a living object with all below it. Created and Enabled have run on return.
    static Ref<SceneObject> Copy(const Asset<ObjectTemplate>& original, SceneObject* parent = nullptr,
                                 Placement placement = Placement::KeepLocal);
    static Ref<SceneObject> Copy(const SceneObject& original, SceneObject* parent = nullptr,
                                 Placement placement = Placement::KeepLocal);
    static Ref<SceneObject> CopyAt(const Asset<ObjectTemplate>& original, const Vector3& position,
                                   const Quaternion& rotation = Quaternion::Identity, SceneObject* parent = nullptr);

    // Reads as none at once; Disabled and Destroyed run in the frame's step for destructions. None and a second call do
    // nothing.
    static void Destroy(const Ref<SceneObject>& object);
    static void Destroy(const Ref<Component>& component);
    // Everything inside the call.
    static void DestroyNow(const Ref<SceneObject>& object);

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }
    void SetLayerOfTree(int layer);

    // The own flag, and that of all ancestors too.
    bool IsActiveSelf() const { return _isActive; }
    bool IsActive() const { return _isActiveInScene; }
    void SetActive(bool active);

    ::Transform& Transform() const { return *_transform; }

    // Hierarchy. Lists of children are snapshots: a walk may add, move and destroy.
    Ref<SceneObject> Parent() const { return _parent; }
    // No parent = the scene's root.
    void SetParent(SceneObject* parent, Placement placement);
    int ChildCount() const;
    Ref<SceneObject> Child(int index) const;
    std::vector<Ref<SceneObject>> Children() const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();
    // True for the object itself and all above it.
    bool IsOrLiesUnder(const SceneObject& ancestor) const;
    // By name, or by a path with "/"; inactive ones count.
    Ref<SceneObject> FindChild(std::string_view path) const;

    // An active object anywhere in the loaded scene and among kept objects.
    static Ref<SceneObject> Find(std::string_view name);
    static Ref<SceneObject> FindByTag(std::string_view tag);

    // Components. `T` may be a base class or an interface; searches answer in component order, trees depth first.
    template <class T>
    Ref<T> AddComponent() {
        return static_cast<T*>(AddComponent(T::StaticClass()).Get());
    }
    Ref<Component> AddComponent(const ClassInfo& componentClass);
    template <class T>
    Ref<T> GetComponent() const {
        return FirstOf<T>([this](auto visit) { VisitComponents(visit); });
    }
    template <class T>
    Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return FirstOf<T>([&](auto visit) { VisitTree(inactive, visit); });
    }
    template <class T>
    Ref<T> GetComponentInParents(Inactive inactive = Inactive::Skip) const {
        return FirstOf<T>([&](auto visit) { VisitParents(inactive, visit); });
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        return AllOf<T>([this](auto visit) { VisitComponents(visit); });
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        return AllOf<T>([&](auto visit) { VisitTree(inactive, visit); });
    }
    // Without a list: `visit` gets each enabled component of this object that is a T, and adds and removes none.
    template <class T, class Visit>
    void ForEachEnabled(Visit visit) const {
        VisitComponents([&](Component& component) {
            if (T* typed = component.IsEnabled() ? QuickCast<T>(component) : nullptr)
                visit(*typed);
            return true;
        });
    }
    // All active components of a class, in no order to rely on.
    template <class T>
    static std::vector<Ref<T>> FindAll() {
        return AllOf<T>([](auto visit) { VisitActive(visit); });
    }

    // Survives scene changes from now on, as a topmost object, with its children and running routines.
    void KeepOverSceneChanges();

    ~SceneObject() override;

private:
    friend class Component;
    friend class ::Transform;
    friend class Lifecycle;
    friend class ObjectCopier;
    friend class Scenes;

    // Visitors answer false to end the search.
    using Visitor = FunctionRef<bool(Component&)>;

    explicit SceneObject(std::string name);
    bool ShouldBeActive() const;
    // At the end of a list of siblings, without callbacks.
    void Attach(SceneObject* parent, std::vector<SceneObject*>& siblings);
    void Detach();
    // Tells the parent that its children have changed.
    void TellParent() const;
    Ref<Component> ReplaceTransform(const ClassInfo& transformClass);
    bool VisitComponents(Visitor visit) const;
    bool VisitTree(Inactive inactive, Visitor visit) const;
    bool VisitParents(Inactive inactive, Visitor visit) const;
    static void VisitActive(Visitor visit);
    static Ref<SceneObject> FindActive(FunctionRef<bool(const SceneObject&)> fits);

    template <class T, class Walk>
    static Ref<T> FirstOf(Walk walk) {
        Ref<T> found;
        walk([&](Component& component) {
            T* typed = QuickCast<T>(component);
            if (typed)
                found = Ref<T>(typed, component);
            return !typed;
        });
        return found;
    }
    template <class T, class Walk>
    static std::vector<Ref<T>> AllOf(Walk walk) {
        std::vector<Ref<T>> found;
        walk([&](Component& component) {
            if (T* typed = QuickCast<T>(component))
                found.push_back(Ref<T>(typed, component));
            return true;
        });
        return found;
    }

    std::string _name;
    std::string _tag;
    int _layer = 0;
    bool _isActive = true;
    bool _isActiveInScene = false;
    SceneObject* _parent = nullptr;
    // The list that holds this object: its parent's children or the roots of a scene. None while it is being built.
    std::vector<SceneObject*>* _siblings = nullptr;
    std::vector<SceneObject*> _children;
    std::vector<Component*> _components;
    ::Transform* _transform = nullptr;
};

template <class T>
Ref<T> Component::GetComponent() const {
    return Object().GetComponent<T>();
}
