/*
 * Copies a tree of objects in three passes: all objects and components are made, then field values
 * are copied, then each new component is told that its fields are written. The first pass notes
 * which copy belongs to which original, so that the second can lead copied references into the new
 * tree. How the fields of a class are treated is worked out once and kept. The copying functions
 * of SceneObject build on this: they set the place of the copy where needed and let it enter,
 * below a parent or on its own.
 */
#include "engine/content/ObjectCopier.h"

#include <cstring>

#include "base/Values.h"
#include "engine/Lifecycle.h"
#include "engine/content/ObjectTemplate.h"

// What to do for each component of a class. Neighbouring fields of plain kinds are copied in one piece.
struct ObjectCopier::ClassPlan {
    struct Piece {
        uint32_t Offset;
        uint32_t Size;
    };
    std::vector<Piece> Plain;
    std::vector<const Field*> Others;
    // Those that may hold references or records.
    std::vector<const Field*> Redirected;
};

// The kinds up to the colour are numbers, except for texts.
static bool IsPlain(FieldKind kind) {
    return kind != FieldKind::Text && kind <= FieldKind::Colour;
}

// Whether a value may lead to something that is copied with the tree.
static bool MayNeedRedirecting(const FieldType& type) {
    // A record or pointer counts without a look at its class. Containers are judged by their
    // element, so a list of optional references counts and a list of numbers does not.
    switch (type.Kind) {
        case FieldKind::Record:
        case FieldKind::Pointer:
            return true;
        case FieldKind::Optional:
        case FieldKind::List:
        case FieldKind::Map:
            return MayNeedRedirecting(*type.Element);
        default:
            return type.Open == &ReferenceKind;
    }
}

const ObjectCopier::ClassPlan& ObjectCopier::PlanOf(const ClassInfo& info) {
    static std::unordered_map<const ClassInfo*, ClassPlan> plans;
    auto [place, isNew] = plans.try_emplace(&info);
    ClassPlan& plan = place->second;
    if (!isNew)
        return plan;
    // A field that begins where the last piece ends lengthens it: offsets 16 and 20 with 4 bytes
    // each give one piece of 8 at 16. If the next field is at 28, the gap after 24 makes it start
    // its own piece.
    for (const Field& field : info.Fields()) {
        if (!IsPlain(field.Type->Kind))
            plan.Others.push_back(&field);
        else if (!plan.Plain.empty() && plan.Plain.back().Offset + plan.Plain.back().Size == field.Offset)
            plan.Plain.back().Size += field.Type->Size;
        else
            plan.Plain.push_back({field.Offset, field.Type->Size});
        // Comes on top of the copying: such a value is first copied, then redirected.
        if (MayNeedRedirecting(*field.Type))
            plan.Redirected.push_back(&field);
    }
    return plan;
}

SceneObject& ObjectCopier::Copy(const SceneObject& original) {
    ObjectCopier copier;
    SceneObject& copy = copier.CopyObject(original, nullptr);
    // Begins only when the whole tree exists, as a field may refer to an object or component that
    // comes later in it.
    for (auto [from, to] : copier._components)
        copier.CopyFields(*from, *to);
    for (auto [from, to] : copier._components)
        to->FieldsWritten();
    return copy;
}

SceneObject& ObjectCopier::CopyObject(const SceneObject& original, SceneObject* parent) {
    // Only the topmost object has no parent here, so "Lamp" becomes "Lamp(Clone)" while its
    // children keep their names.
    SceneObject& copy = Lifecycle::MakeAsleep(parent ? original._name : original._name + "(Clone)", parent);
    copy._tag = original._tag;
    copy._layer = original._layer;
    copy._isActive = original._isActive;
    _copies[&original] = &copy;
    for (const Component* component : original._components) {
        Component* added = copy.AddComponent(component->GetClass()).Get();
        _components.emplace_back(component, added);
        _copies[component] = added;
    }
    for (const SceneObject* child : original._children)
        CopyObject(*child, &copy);
    return copy;
}

void ObjectCopier::CopyFields(const Component& from, Component& to) {
    const ClassPlan& plan = PlanOf(from.GetClass());
    // Offsets count from the start of the whole object, which the cast to void finds even where
    // Component is not its first base.
    const char* source = static_cast<const char*>(dynamic_cast<const void*>(&from));
    char* target = static_cast<char*>(dynamic_cast<void*>(&to));
    for (auto [offset, size] : plan.Plain)
        std::memcpy(target + offset, source + offset, size);
    for (const Field* field : plan.Others)
        Values::Copy(*field->Type, field->In(target), field->In(source));
    for (const Field* field : plan.Redirected)
        Redirect(*field->Type, field->In(target));
}

Record* ObjectCopier::CopyOf(Record* original) {
    if (!original || original->GetClass().Is(LoadedAsset::StaticClass()))
        return original;
    // One record gets one copy, however many pointers lead to it. The entry is filled before the
    // fields of the copy are redirected, so a ring of records ends here.
    auto [place, isNew] = _recordCopies.try_emplace(original);
    if (!isNew)
        return place->second.Get();
    Ptr<Record> copy = Values::CopyRecord(original);
    // A record that cannot be made anew is shared.
    place->second = copy ? copy : Ptr(original);
    // A shared original is left alone, as redirecting its fields would change the tree that is
    // being copied.
    if (copy)
        RedirectFields(copy->GetClass(), dynamic_cast<void*>(copy.Get()));
    return copy ? copy.Get() : original;
}

void ObjectCopier::RedirectFields(const ClassInfo& info, void* object) {
    for (const Field& field : info.Fields())
        Redirect(*field.Type, field.In(object));
}

void ObjectCopier::Redirect(const FieldType& type, void* value) {
    switch (type.Kind) {
        case FieldKind::Record:
            return RedirectFields(type.Class(), value);
        case FieldKind::Pointer:
            return type.Pointer->Set(value, CopyOf(type.Pointer->Get(value)));
        case FieldKind::Optional:
            if (const void* present = type.Optional->Get(value))
                Redirect(*type.Element, const_cast<void*>(present));
            return;
        case FieldKind::List:
            for (size_t i = 0; i < type.List->Size(value); i++)
                Redirect(*type.Element, static_cast<char*>(type.List->Data(value)) + i * type.Element->Size);
            return;
        // Only the values are redirected; keys stay as they were copied.
        case FieldKind::Map:
            return type.Map->ForEach(
                value, [&](const void*, const void* entry) { Redirect(*type.Element, const_cast<void*>(entry)); });
        default:
            break;
    }
    if (type.Open != &ReferenceKind)
        return;
    auto& operations = *static_cast<const ReferenceOperations*>(type.OpenData);
    // What lies outside the tree is not found, nor is null, so such a reference stays as it was
    // copied.
    if (auto copy = _copies.find(operations.Get(value)); copy != _copies.end())
        operations.Set(value, copy->second);
}

// --- Copies in the scene ---

static Ref<SceneObject> Enter(SceneObject& copy, SceneObject* parent, Placement placement) {
    if (parent)
        copy.SetParent(parent, placement);
    else
        Lifecycle::Enter(copy);
    return &copy;
}

Ref<SceneObject> SceneObject::Copy(const SceneObject& original, SceneObject* parent, Placement placement) {
    SceneObject& copy = ObjectCopier::Copy(original);
    // An original at 1 below an unturned, unscaled parent at 10 gives the copy position 11, which
    // SetParent then has to keep.
    if (placement == Placement::KeepWorld) {
        // Without a parent as yet, the copy's own place is that in the world.
        copy.Transform().SetLocalPosition(original.Transform().Position());
        copy.Transform().SetLocalRotation(original.Transform().Rotation());
        copy.Transform().SetLocalScale(original.Transform().WorldScale());
    }
    return Enter(copy, parent, placement);
}

Ref<SceneObject> SceneObject::Copy(const Asset<ObjectTemplate>& original, SceneObject* parent, Placement placement) {
    return Copy(original->Root(), parent, placement);
}

Ref<SceneObject> SceneObject::CopyAt(const Asset<ObjectTemplate>& original, const Vector3& position,
                                     const Quaternion& rotation, SceneObject* parent) {
    SceneObject& copy = ObjectCopier::Copy(original->Root());
    ::Transform& place = copy.Transform();
    place.SetLocalPosition(parent ? parent->Transform().ToLocal(position) : position);
    // Takes the parent's turn out of the wanted one: 120 degrees below a parent turned by 90 about
    // the same axis leaves 30. As the place is now local, it enters with KeepLocal.
    place.SetLocalRotation(parent ? parent->Transform().Rotation().Inverse() * rotation : rotation);
    return Enter(copy, parent, Placement::KeepLocal);
}
