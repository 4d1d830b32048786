/*
 * Finds the value that a curve names and writes to it. AnimatedField::Find turns the names of a
 * class and a field into a kind of value, AnimatedValue::Find binds that to a component of one
 * object, and Write blends from the present value towards the wanted one. Transforms, switches of
 * objects and components, and materials are changed through their setters. Described fields are
 * written in memory, after which the component has to be told by FieldsWritten.
 */
#include "engine/motion/AnimatedValue.h"

#include <cmath>

#include "engine/SceneObject.h"
#include "engine/draw/Renderer.h"
#include "engine/motion/AnimationClip.h"
#include "engine/ui/Graphic.h"

namespace {

constexpr std::string_view MaterialPrefix = "material.";

// Numbers of a key for a described field; none for kinds that cannot be animated.
std::optional<int> NumbersOf(const FieldType& type) {
    switch (type.Kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
        case FieldKind::Float:
            return 1;
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4:
        case FieldKind::Colour:
            return Values::PartCount(type.Kind);
        default:
            return std::nullopt;
    }
}

std::optional<AnimatedField> FindDescribed(const ClassInfo& info, std::string_view field) {
    auto place = Values::Find(info, field);
    auto numbers = place ? NumbersOf(*place->Type) : std::nullopt;
    if (!numbers)
        return std::nullopt;
    return AnimatedField{.Numbers = *numbers, .Component = &info, .Place = *place};
}

std::optional<AnimatedField> FindInTransform(std::string_view field) {
    using Kind = AnimatedField::Kind;
    if (field == "active")
        return AnimatedField{.What = Kind::Active};
    if (field == "rotation")
        return AnimatedField{.What = Kind::Rotation, .Numbers = 3};
    // A name that begins like one of these but ends otherwise falls through to the described
    // fields of Rectangle.
    for (auto [name, kind] : {std::pair("position", Kind::Position), std::pair("scale", Kind::Scale)}) {
        std::string_view rest = field;
        if (!rest.starts_with(name))
            continue;
        rest.remove_prefix(std::string_view(name).size());
        if (rest.empty())
            return AnimatedField{.What = kind, .Numbers = 3};
        // For position.y the rest is .y, so Part becomes &Vector3::y. Numbers stays 1, as a key
        // then has a single number.
        for (auto [end, part] : {std::pair(".x", &Vector3::x), {".y", &Vector3::y}, {".z", &Vector3::z}}) {
            if (rest == end)
                return AnimatedField{.What = kind, .Part = part};
        }
    }
    // Parts of a rotation can't be animated alone: they would be numbers of its quaternion.
    return field.starts_with("rotation") ? std::nullopt : FindDescribed(Rectangle::StaticClass(), field);
}

// With a part, the number comes in value.x whichever part it is, and the other two stay. A present
// value of (1, 2, 3), the part y, value.x 6 and weight 0.5 give (1, 4, 3).
Vector3 Towards(const Vector3& present, const Vector4& value, float Vector3::* part, float weight) {
    if (!part)
        return Lerp(present, {value.x, value.y, value.z}, weight);
    Vector3 result = present;
    result.*part = Lerp(present.*part, value.x, weight);
    return result;
}

// The component's own one.
Asset<Material> MaterialOf(Component& component) {
    if (auto* renderer = dynamic_cast<Renderer*>(&component))
        return renderer->OwnMaterial();
    // The cast to a reference would throw for any other class. None comes here, because
    // AnimatedField::Find gives MaterialProperty to renderers and graphics alone.
    auto& graphic = dynamic_cast<Graphic&>(component);
    // Writing to a material that belongs to someone else would change it for its other users, so
    // the graphic first gets a copy under its own Id. The comparison of the Ids avoids a new copy
    // at each write.
    if (graphic.Material()->OwnerId() != graphic.Id())
        graphic.SetMaterial(graphic.Material()->CopyFor(graphic.Id()));
    return graphic.Material();
}

}  // namespace

// Place is looked at for described fields only, because the other kinds leave it empty.
bool AnimatedField::IsSwitch() const {
    return What == Kind::Active || What == Kind::Enabled ||
           (What == Kind::Described && Place.Type->Kind == FieldKind::Bool);
}

std::optional<AnimatedField> AnimatedField::Find(std::string_view component, std::string_view field) {
    if (component.empty())
        return FindInTransform(field);
    const ClassInfo* info = ClassInfo::Find(component);
    if (!info || !info->Is(Component::StaticClass()))
        return std::nullopt;
    // This name and the material prefix are tested before the described fields, so they win over a
    // field of the same name.
    if (field == "enabled")
        return AnimatedField{.What = Kind::Enabled, .Component = info};
    bool hasMaterial = info->Is(Renderer::StaticClass()) || info->Is(Graphic::StaticClass());
    // Numbers is 0, because the name does not tell whether the property is one number or a colour.
    if (hasMaterial && field.starts_with(MaterialPrefix))
        return AnimatedField{.What = Kind::MaterialProperty, .Numbers = 0, .Component = info};
    return FindDescribed(*info, field);
}

std::optional<AnimatedValue> AnimatedValue::Find(SceneObject& root, const AnimationCurve& curve) {
    // An empty path or a dot means the root itself.
    Ref<SceneObject> object = curve.Path.empty() || curve.Path == "." ? Ref(&root) : root.FindChild(curve.Path);
    auto field = AnimatedField::Find(curve.Component, curve.Field);
    if (!object || !field)
        return std::nullopt;
    bool isMaterial = field->What == AnimatedField::Kind::MaterialProperty;
    // Cuts off the prefix: material._Tint names the property _Tint.
    PropertyName property(isMaterial ? curve.Field.substr(MaterialPrefix.size()) : std::string());
    // Described fields of Rectangle do have a class and go on to the search below, so they give
    // none where no component is a Rectangle.
    if (!field->Component)
        return AnimatedValue(*field, object->Transform(), property);
    for (const auto& component : object->GetComponents<Component>()) {
        // The first component of the class, or of one derived from it, is taken; further ones on
        // the same object are not moved.
        if (component->GetClass().Is(*field->Component))
            return AnimatedValue(*field, *component, property);
    }
    return std::nullopt;
}

AnimatedValue::AnimatedValue(const AnimatedField& field, Component& component, PropertyName property)
    : _field(field), _property(property), _component(&component) {
    // The cast to void* gives the start of the whole object, even where Component is a base that
    // lies further in. The address is good only while the component lives, which is why Write
    // checks the Ref first.
    if (_field.What == AnimatedField::Kind::Described)
        _value = _field.Place.In(dynamic_cast<void*>(&component));
}

void AnimatedValue::Write(const Vector4& value, float weight) const {
    Component* component = _component.Get();
    if (!component)
        return;
    // A switch has no half way between on and off.
    bool isOn = value.x >= 0.5f;
    switch (_field.What) {
        case AnimatedField::Kind::Active:
            // Switches change at full weight only, and the setter is called just when the state
            // differs.
            if (weight >= 1 && component->Object().IsActiveSelf() != isOn)
                component->Object().SetActive(isOn);
            return;
        case AnimatedField::Kind::Enabled:
            if (weight >= 1 && component->IsEnabled() != isOn)
                component->SetEnabled(isOn);
            return;
        case AnimatedField::Kind::Position:
            // A position is measured as in content: in the UI from the anchors, elsewhere from the parent.
            if (auto* rectangle = dynamic_cast<Rectangle*>(component))
                rectangle->SetAnchoredPosition3D(Towards(rectangle->AnchoredPosition3D(), value, _field.Part, weight));
            else
                component->Transform().SetLocalPosition(
                    Towards(component->Transform().LocalPosition(), value, _field.Part, weight));
            return;
        case AnimatedField::Kind::Rotation: {
            // The three angles become one quaternion before blending, so a weight below 1 goes
            // part of the way along the turn and does not blend angle by angle.
            Quaternion turned = Quaternion::Euler({value.x, value.y, value.z});
            Transform& transform = component->Transform();
            transform.SetLocalRotation(weight >= 1 ? turned : Slerp(transform.LocalRotation(), turned, weight));
            return;
        }
        case AnimatedField::Kind::Scale:
            component->Transform().SetLocalScale(
                Towards(component->Transform().LocalScale(), value, _field.Part, weight));
            return;
        case AnimatedField::Kind::MaterialProperty:
            return WriteMaterial(value, weight);
        case AnimatedField::Kind::Described:
            return WriteDescribed(value, weight);
    }
}

void AnimatedValue::WriteMaterial(const Vector4& value, float weight) const {
    auto material = MaterialOf(*_component);
    if (!material)
        return;
    Vector4 present = material->Vector(_property);
    // Nothing is set when the value is already there, so a curve that rests leaves the material
    // alone.
    if (present != value)
        material->SetVector(_property, {Lerp(present.x, value.x, weight), Lerp(present.y, value.y, weight),
                                        Lerp(present.z, value.z, weight), Lerp(present.w, value.w, weight)});
}

void AnimatedValue::WriteDescribed(const Vector4& value, float weight) const {
    const FieldType& type = *_field.Place.Type;
    bool isChanged = false;
    if (type.Kind == FieldKind::Bool) {
        bool& present = *static_cast<bool*>(_value);
        bool isOn = value.x >= 0.5f;
        // Below full weight the present value stays, as with the other switches.
        isChanged = weight >= 1 && present != isOn;
        present = isChanged ? isOn : present;
    } else if (type.Kind == FieldKind::Integer) {
        auto present = Values::GetInteger(type, _value);
        // Rounded after blending: from 2 towards 5 with weight 0.5 gives 3.5, which is stored as
        // 4. It counts as a change only if SetInteger accepts the number.
        auto wanted = std::llround(Lerp(static_cast<float>(present), value.x, weight));
        isChanged = wanted != present && Values::SetInteger(type, _value, wanted);
    } else if (type.Kind == FieldKind::Float && type.Size != sizeof(float)) {
        // Floats of another size are blended as double and read back after storing, because the
        // field may round; only a difference that it really holds counts as a change.
        double present = Values::GetFloat(type, _value);
        Values::SetFloat(type, _value, std::lerp(present, double{value.x}, double{weight}));
        isChanged = Values::GetFloat(type, _value) != present;
    } else {
        // A float, vector or colour lies in memory as Numbers floats in a row, matched in order
        // with x, y, z and w of the key.
        float* present = static_cast<float*>(_value);
        for (int i = 0; i < _field.Numbers; i++) {
            float wanted = Lerp(present[i], (&value.x)[i], weight);
            isChanged |= wanted != present[i];
            present[i] = wanted;
        }
    }
    // The writes above pass by all setters, so this is how the component learns of them, once for
    // all parts together.
    if (isChanged)
        _component->FieldsWritten();
}
