/*
 * Keeps the tree of objects and the components of each, and offers searches and visits over both.
 * An object sits in at most one sibling list at a time: that of its parent, of the scene's roots
 * or of the kept roots. Methods here change the structure and then hand over to `Lifecycle`, which
 * holds those root lists and is told when activity, parent or components change. The searches by
 * name and tag go through the visits, whose visitor answers true to go on and false to stop.
 */
#include "engine/SceneObject.h"

#include <algorithm>
#include <limits>

#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Lifecycle.h"

DESCRIBE(SceneObject) {}

SceneObject::SceneObject(std::string name) : _name(std::move(name)), _transform(new ::Transform) {
    // The transform is the first component and stays first, since `ReplaceTransform` swaps it in
    // place.
    _transform->_object = this;
    _components.push_back(_transform);
}

SceneObject::~SceneObject() {
    for (Component* component : _components)
        delete component;
    for (SceneObject* child : _children)
        delete child;
}

Ref<SceneObject> SceneObject::Make(std::string name, SceneObject* parent) {
    SceneObject& object = Lifecycle::MakeAsleep(std::move(name));
    Lifecycle::Enter(object, parent);
    return &object;
}

void SceneObject::Destroy(const Ref<SceneObject>& object) {
    if (object)
        Lifecycle::Destroy(*object);
}

void SceneObject::Destroy(const Ref<Component>& component) {
    if (!component)
        return;
    // The hierarchy methods use `_transform` unchecked, so it can't be destroyed alone.
    if (component.Get() == component->Object()._transform)
        Log::Error("The transform of " + component->Name() + " only goes with its object.", component->Name());
    else
        Lifecycle::Destroy(*component);
}

void SceneObject::DestroyNow(const Ref<SceneObject>& object) {
    if (object)
        Lifecycle::DestroyNow(*object);
}

void SceneObject::SetLayerOfTree(int layer) {
    _layer = layer;
    for (SceneObject* child : _children)
        child->SetLayerOfTree(layer);
}

void SceneObject::SetActive(bool active) {
    if (_isActive == active)
        return;
    _isActive = active;
    TellParent();
    Lifecycle::Update(*this);
}

// Needs its own switch on, a place in a sibling list and, below a parent, that this one is active.
// It reads the parent's stored state, so parents have to be updated before their children.
bool SceneObject::ShouldBeActive() const {
    return _isActive && _siblings && (!_parent || _parent->_isActiveInScene);
}

// --- Hierarchy ---

void SceneObject::Attach(SceneObject* parent, std::vector<SceneObject*>& siblings) {
    // Comes before `_parent` changes, so that the old parent hears of it, too.
    Detach();
    _parent = parent;
    _siblings = &siblings;
    siblings.push_back(this);
    _transform->ParentChanged();
    TellParent();
}

void SceneObject::Detach() {
    if (!_siblings)
        return;
    std::erase(*_siblings, this);
    // The parent stays known: what lies below an object that is destroyed at once ends with it.
    _siblings = nullptr;
    TellParent();
}

void SceneObject::TellParent() const {
    if (_parent)
        _parent->_transform->ChildrenChanged();
}

void SceneObject::SetParent(SceneObject* parent, Placement placement) {
    // A kept root has no parent either, so null leaves it among the kept roots.
    if (parent == _parent || IsDestroyed())
        return;
    if (parent && parent->IsOrLiesUnder(*this)) {
        Log::Error(_name + " cannot be moved below itself and stays where it is.", _name);
        return;
    }
    if (parent && parent->IsDestroyed()) {
        Lifecycle::Destroy(*this);
        return;
    }
    // The change is handed over as a callback, so that `Move` can act on the placement both before
    // and after it.
    _transform->Move(placement, [&] { Attach(parent, parent ? parent->_children : Lifecycle::SceneRoots()); });
    Lifecycle::Update(*this);
}

void SceneObject::KeepOverSceneChanges() {
    if (IsDestroyed())
        return;
    _transform->Move(Placement::KeepWorld, [&] { Attach(nullptr, Lifecycle::KeptRoots()); });
    Lifecycle::Update(*this);
}

int SceneObject::ChildCount() const {
    return static_cast<int>(_children.size());
}

Ref<SceneObject> SceneObject::Child(int index) const {
    return index >= 0 && index < ChildCount() ? _children[static_cast<size_t>(index)] : nullptr;
}

// A copy, which stays as it is when children come and go; those destroyed meanwhile read as none.
std::vector<Ref<SceneObject>> SceneObject::Children() const {
    return {_children.begin(), _children.end()};
}

int SceneObject::SiblingIndex() const {
    return _siblings ? Lists::IndexOf(*_siblings, this) : 0;
}

void SceneObject::SetSiblingIndex(int index) {
    if (!_siblings)
        return;
    auto place = std::find(_siblings->begin(), _siblings->end(), this);
    // With A, B, C, D, moving A to 2 gives B, C, A, D, and moving D to 1 gives A, D, B, C. An
    // index of 9 becomes 3.
    auto target = _siblings->begin() + std::clamp<int>(index, 0, static_cast<int>(_siblings->size()) - 1);
    if (place < target)
        std::rotate(place, place + 1, target + 1);
    else
        std::rotate(target, place, place + 1);
    TellParent();
}

void SceneObject::SetAsLastSibling() {
    SetSiblingIndex(std::numeric_limits<int>::max());
}

bool SceneObject::IsOrLiesUnder(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (object == &ancestor)
            return true;
    }
    return false;
}

// --- Searches ---

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
    // For `Panel/Title` each child called `Panel` is searched for `Title`, so that a second
    // `Panel` gets its turn if the first has none. Inactive children are found, too.
    size_t slash = path.find('/');
    for (SceneObject* child : _children) {
        if (child->_name != path.substr(0, slash))
            continue;
        if (slash == std::string_view::npos)
            return child;
        if (Ref<SceneObject> found = child->FindChild(path.substr(slash + 1)))
            return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindActive(FunctionRef<bool(const SceneObject&)> fits) {
    Ref<SceneObject> found;
    VisitActive([&](Component& component) {
        SceneObject& object = component.Object();
        // Each object has one transform, so looking at that alone asks about each object once.
        if (&component != object._transform || !fits(object))
            return true;
        found = &object;
        return false;
    });
    return found;
}

Ref<SceneObject> SceneObject::Find(std::string_view name) {
    return FindActive([&](const SceneObject& object) { return object._name == name; });
}

Ref<SceneObject> SceneObject::FindByTag(std::string_view tag) {
    return FindActive([&](const SceneObject& object) { return object._tag == tag; });
}

bool SceneObject::VisitComponents(Visitor visit) const {
    return std::all_of(_components.begin(), _components.end(), [&](Component* component) { return visit(*component); });
}

bool SceneObject::VisitTree(Inactive inactive, Visitor visit) const {
    // Passes over the whole tree below and still answers true, so that the visit goes on with the
    // siblings.
    if (inactive == Inactive::Skip && !_isActiveInScene)
        return true;
    return VisitComponents(visit) && std::all_of(_children.begin(), _children.end(),
                                                 [&](SceneObject* child) { return child->VisitTree(inactive, visit); });
}

bool SceneObject::VisitParents(Inactive inactive, Visitor visit) const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        // An inactive object is passed over, but the climb goes on above it.
        if ((inactive == Inactive::Include || object->_isActiveInScene) && !object->VisitComponents(visit))
            return false;
    }
    return true;
}

void SceneObject::VisitActive(Visitor visit) {
    for (auto* roots : {&Lifecycle::SceneRoots(), &Lifecycle::KeptRoots()}) {
        for (SceneObject* root : *roots) {
            if (!root->VisitTree(Inactive::Skip, visit))
                return;
        }
    }
}

// --- Components ---

Ref<Component> SceneObject::AddComponent(const ClassInfo& componentClass) {
    // An object has exactly one transform, so a new one takes the old one's place instead of being
    // added.
    if (componentClass.Is(::Transform::StaticClass()))
        return ReplaceTransform(componentClass);
    if (!componentClass.CanCreate() || !componentClass.Is(Component::StaticClass())) {
        Log::Error(componentClass.Name() + " is no component that can be added to " + _name + ".", _name);
        return nullptr;
    }
    if (IsDestroyed())
        return nullptr;
    auto* component = static_cast<Component*>(componentClass.Create());
    component->_object = this;
    _components.push_back(component);
    Lifecycle::Added(*component);
    return component;
}

Ref<Component> SceneObject::ReplaceTransform(const ClassInfo& transformClass) {
    // A transform that already is of the wanted class stays, and the caller gets that one.
    if (IsDestroyed() || _transform->GetClass().Is(transformClass))
        return _transform;
    auto* old = _transform;
    _transform = static_cast<::Transform*>(transformClass.Create());
    _transform->_object = this;
    // Both exist at this point, so that the new one can take over from the old before the list and
    // `Lifecycle` are told.
    _transform->TakePlaceOf(*old);
    std::replace(_components.begin(), _components.end(), static_cast<Component*>(old),
                 static_cast<Component*>(_transform));
    Lifecycle::Replaced(*old, *_transform);
    return _transform;
}
