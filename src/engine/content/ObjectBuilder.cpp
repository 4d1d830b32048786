/*
 * Makes sleeping scene objects from an assembled tree, in passes over the same list. The first
 * makes all objects with their components, the second reads keys and fields, and the third gives
 * objects to fields that bear their names. Components are told that their fields are written after
 * all that. RequireAssets walks such a tree by its classes alone, without making objects.
 */
#include "engine/content/ObjectBuilder.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/Lifecycle.h"
#include "engine/content/ObjectKey.h"
#include "engine/draw/Layers.h"

// An object without this key gives an empty node, so callers can loop without asking.
static const ContentNode& EntriesOf(const ContentNode& object, std::string_view key) {
    static const ContentNode none;
    const ContentNode* entries = object.Find(key);
    return entries ? *entries : none;
}

// A component is found in the object itself or below it.
static bool SetReference(const FieldType& type, void* reference, SceneObject& target) {
    auto set = static_cast<const ReferenceOperations*>(type.OpenData)->Set;
    auto fits = [&](const Ref<Component>& component) { return set(reference, component.Get()); };
    // Most are in the object itself, which is found sooner than all below it.
    return set(reference, &target) || std::ranges::any_of(target.GetComponents<Component>(), fits) ||
           std::ranges::any_of(target.GetComponentsInChildren<Component>(Inactive::Include), fits);
}

static void* AsOwnClass(Component& component) {
    // Casting to void* gives the start of the whole object, even where its Component part lies
    // further in. Fields are located from there.
    return dynamic_cast<void*>(&component);
}

void ObjectBuilder::RequireAssets(AssetFile& file, const ContentNode& roots) {
    for (const ContentNode& object : roots.Entries) {
        for (const ContentNode& entry : object.Entries) {
            if (const ObjectKey* key = ObjectKey::Find(entry.Key))
                RequireFields(file, entry, key->Class());
        }
        for (const ContentNode& component : EntriesOf(object, "components").Entries) {
            // Unknown names are passed over silently here, as AddPart reports them when the object
            // is made.
            if (const ClassInfo* info = ClassInfo::Find(component.Key))
                RequireFields(file, component, *info);
        }
        RequireAssets(file, EntriesOf(object, "children"));
    }
}

std::vector<SceneObject*> ObjectBuilder::Build(const ContentNode& roots) {
    for (const ContentNode& root : roots.Entries)
        MakeObject(root, nullptr);
    // Fields may refer to any object of the tree, so all must be there.
    for (const Object& object : _objects) {
        ReadKeys(object);
        ReadFieldsOf(object);
    }
    for (const Object& object : _objects)
        BindByName(object);
    // By now _referredTo holds the objects that paths in fields lead to as well as those bound by
    // name. Earlier, it would warn of objects that are bound later.
    WarnOfUnbound();
    // This is a loop of its own so that a component can rely on the fields of others in the tree,
    // not just on its own.
    for (const Object& object : _objects) {
        for (const Ref<Component>& component : object.Made->GetComponents<Component>())
            component->FieldsWritten();
    }
    return _roots;
}

std::vector<SceneObject*> ObjectBuilder::BuildAndLog(const ContentNode& roots, const NeededAssets& assets) {
    std::vector<std::string> errors;
    std::vector<SceneObject*> made = ObjectBuilder(assets, errors).Build(roots);
    for (std::string& error : errors)
        Log::Error(std::move(error));
    return made;
}

void ObjectBuilder::MakeObject(const ContentNode& authored, Object* above) {
    SceneObject& made = Lifecycle::MakeAsleep(authored.Key, above ? above->Made : nullptr);
    // Children keep a pointer to this entry, and it is used again after they are added, so the
    // entries must stay where they are while _objects grows.
    Object& object = _objects.emplace_back(
        &made, &authored, above, above ? ContentPath(above->Path, '/', authored.Key) : ContentPath(authored.Key));
    if (above) {
        made.SetLayer(above->Made->Layer());
        // What lies below a rectangle is one, too.
        made.AddComponent(above->Made->Transform().GetClass());
    } else {
        _roots.push_back(&made);
    }
    // The object's own layer must be set before its children are made, because they start with the
    // layer of their parent.
    ReadLayer(object);
    for (const ContentNode& entry : authored.Entries) {
        if (const ObjectKey* key = ObjectKey::Find(entry.Key))
            AddPart(object, &key->Class(), entry);
    }
    for (const ContentNode& component : EntriesOf(authored, "components").Entries)
        AddPart(object, ClassInfo::Find(component.Key), component);
    for (const ContentNode& child : EntriesOf(authored, "children").Entries)
        MakeObject(child, &object);
}

void ObjectBuilder::AddPart(Object& object, const ClassInfo* componentClass, const ContentNode& fields) {
    // What is refused does not become a part, so its fields are not read. The object itself is
    // kept.
    if (!componentClass || !componentClass->Is(Component::StaticClass()) || !componentClass->CanCreate())
        Fail(fields, object.Path, "there is no component " + fields.Key);
    else
        object.Parts.push_back({object.Made->AddComponent(*componentClass).Get(), &fields});
}

void ObjectBuilder::ReadLayer(const Object& object) {
    const ContentNode* entry = object.Authored->Find("layer");
    if (!entry)
        return;
    int layer = Layers::Find(entry->Text);
    // The text is tried as the name of a layer first, and read as a number if no layer is called
    // so.
    if (layer >= 0 || Read(*entry, layer, ContentPath(object.Path, '.', "layer")))
        object.Made->SetLayer(layer);
}

void ObjectBuilder::ReadKeys(const Object& object) {
    // The empty value passed in tells Read which type to expect. A key that is absent or cannot be
    // read leaves the object as it was made.
    auto read = [&](const char* key, auto&& value, auto set) {
        const ContentNode* entry = object.Authored->Find(key);
        if (entry && Read(*entry, value, ContentPath(object.Path, '.', key)))
            set(value);
    };
    SceneObject& made = *object.Made;
    Transform& transform = made.Transform();
    read("active", bool(), [&](bool active) { made.SetActive(active); });
    read("tag", std::string(), [&](const std::string& tag) { made.SetTag(tag); });
    read("position", Vector3(), [&](const Vector3& position) { transform.SetLocalPosition(position); });
    read("rotation", Quaternion(), [&](const Quaternion& rotation) { transform.SetLocalRotation(rotation); });
    read("scale", Vector3(), [&](const Vector3& scale) { transform.SetLocalScale(scale); });
}

void ObjectBuilder::ReadFieldsOf(const Object& object) {
    // FindObject starts from _current, so relative paths work only while the fields of an object
    // are being read.
    _current = &object;
    for (const Part& part : object.Parts)
        ReadFields(*part.Fields, part.Made->GetClass(), AsOwnClass(*part.Made),
                   ContentPath(object.Path, '/', part.Fields->Key));
    _current = nullptr;
}

void ObjectBuilder::BindByName(const Object& object) {
    const std::string& name = object.Authored->Key;
    // The nearest object above with a free reference field of this name gets it. A field is taken
    // if the author wrote it or an earlier object was bound to it, so of two children with the
    // same name the second looks further.
    for (Object* above = object.Above; above; above = above->Above) {
        for (Part& part : above->Parts) {
            const Field* field = part.Made->GetClass().FindField(name);
            if (!field || field->Type->Open != &ReferenceKind || part.Fields->Find(name) ||
                std::ranges::find(part.BoundByName, name) != part.BoundByName.end())
                continue;
            part.BoundByName.push_back(name);
            // It counts as referred to even if nothing in it fits, so one mistake does not bring
            // both an error and a warning.
            _referredTo.insert(object.Made);
            if (!SetReference(*field->Type, field->In(AsOwnClass(*part.Made)), *object.Made))
                Fail(*object.Authored, object.Path,
                     "has nothing in it that " + part.Fields->Key + "." + name + " can name");
            return;
        }
    }
}

void ObjectBuilder::WarnOfUnbound() const {
    for (const Object& object : _objects) {
        // Roots have nothing above them that could name them, and names without the underscore are
        // not expected to be bound.
        if (object.Above && object.Authored->Key.starts_with('_') && !_referredTo.contains(object.Made))
            Log::Warning(object.Path.Text() + IsUnbound);
    }
}

std::string ObjectBuilder::ReadOpen(const ContentNode& node, const FieldType& type, void* value) {
    if (type.Open != &ReferenceKind)
        return AssetReader::ReadOpen(node, type, value);
    if (node.Kind != ContentKind::Text)
        return "expected the path of an object";
    SceneObject* target = FindObject(node.Text);
    if (!target)
        return "there is no object " + node.Text;
    _referredTo.insert(target);
    return SetReference(type, value, *target) ? "" : node.Text + " has nothing in it that fits this field";
}

// "." is the object itself, a path that begins with "/" starts at the roots.
SceneObject* ObjectBuilder::FindObject(std::string_view path) const {
    if (path == ".")
        return _current->Made;
    if (!path.starts_with('/')) {
        const Object* from = _current;
        // "../../Title" goes up two objects and looks for Title below that one. Going up beyond a
        // root gives null.
        for (constexpr std::string_view Up = "../"; from && path.starts_with(Up); path.remove_prefix(Up.size()))
            from = from->Above;
        return from ? from->Made->FindChild(path).Get() : nullptr;
    }
    path.remove_prefix(1);
    size_t slash = path.find('/');
    // "/Window/Title" is split into the root Window and the path "Title" below it. Roots of the
    // same name cannot be told apart: the first is taken.
    auto root = std::ranges::find(_roots, path.substr(0, slash),
                                  [](SceneObject* made) { return std::string_view(made->Name()); });
    if (root == _roots.end())
        return nullptr;
    return slash == std::string_view::npos ? *root : (*root)->FindChild(path.substr(slash + 1)).Get();
}
