/*
 * Turns property names into small numbers and keeps the values set under them. All names share one
 * table for the whole process, so equal texts give equal ids wherever they are made. A set of
 * properties is a plain list searched from the front; setters add an entry on first use and change
 * only their own field of it.
 */
#include "engine/draw/ShaderProperties.h"

#include <deque>
#include <map>

#include "base/Lists.h"

namespace {

// An id is the index of its text. A deque leaves its elements in place when it grows at the end,
// which keeps those references valid.
struct Names {
    std::map<std::string, uint16_t, std::less<>> Ids;
    // By id. Callers keep references to them.
    std::deque<std::string> Texts;
};

Names& KnownNames() {
    // Never freed: static names refer to it until the process has ended.
    static Names& names = *new Names;
    return names;
}

}  // namespace

PropertyName::PropertyName(std::string_view name) {
    Names& names = KnownNames();
    auto found = names.Ids.find(name);
    if (found == names.Ids.end()) {
        // The id is the count of names so far, taken before the text is added: the third name gets
        // 2. Sixteen bits have room for 65536 names.
        found = names.Ids.emplace(name, static_cast<uint16_t>(names.Texts.size())).first;
        names.Texts.emplace_back(name);
    }
    _id = found->second;
}

const std::string& PropertyName::Text() const {
    return KnownNames().Texts[_id];
}

// Null when the name was never set. The pointer holds only until Make adds another entry, because
// the list may then move.
const ShaderProperties::Value* ShaderProperties::Find(PropertyName name) const {
    return Lists::FindIf(_values, [&](const Value& value) { return value.Name == name; });
}

ShaderProperties::Value& ShaderProperties::Make(PropertyName name) {
    if (auto* found = Find(name))
        return const_cast<Value&>(*found);
    return _values.emplace_back(Value{.Name = name});
}

Colour ShaderProperties::Colour(PropertyName name) const {
    Vector4 value = Vector(name);
    return {value.x, value.y, value.z, value.w};
}

Vector4 ShaderProperties::Vector(PropertyName name) const {
    const Value* value = Find(name);
    return value ? value->Vector : Vector4();
}

Asset<Texture> ShaderProperties::Texture(PropertyName name) const {
    const Value* value = Find(name);
    return value ? value->Texture : nullptr;
}

void ShaderProperties::SetVector(PropertyName name, const Vector4& value) {
    Make(name).Vector = value;
}

void ShaderProperties::SetTexture(PropertyName name, Asset<::Texture> value) {
    Make(name).Texture = std::move(value);
}

void ShaderProperties::SetMatrix(PropertyName name, const Matrix4& value) {
    // Replaces an earlier matrix, so there is never more than one.
    Make(name).Matrix = {value};
}
