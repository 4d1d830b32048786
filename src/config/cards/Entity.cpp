/*
 * Reads and writes an entity's typed attributes. Getters and setters share `Find`, which goes by
 * name alone, and then cast the result to the kind they need.
 */
#include "config/cards/Entity.h"

DESCRIBE(Attribute, Name);
DESCRIBE(IntAttribute, Value);
DESCRIBE(BoolAttribute, Value);
DESCRIBE(Entity, EntityAttributes);
DESCRIBE(PlayerDefinition) {}

Attribute* Entity::Find(AttributeType name) const {
    for (const Ptr<Attribute>& attribute : EntityAttributes) {
        if (attribute->Name == name)
            return attribute.Get();
    }
    return nullptr;
}

bool Entity::GetBoolAttribute(AttributeType name) const {
    // The cast gives null both for a missing attribute and for one of the other kind, so one test
    // covers both.
    auto* attribute = dynamic_cast<BoolAttribute*>(Find(name));
    return attribute && attribute->Value;
}

int32_t Entity::GetIntegerAttribute(AttributeType name) const {
    auto* attribute = dynamic_cast<IntAttribute*>(Find(name));
    return attribute ? attribute->Value : 0;
}

// Changes the value in place when `Find` gives an attribute of kind `T`; otherwise it appends a
// new one.
template <class T, class Value>
void Entity::Set(AttributeType name, Value value) {
    auto* attribute = dynamic_cast<T*>(Find(name));
    if (!attribute) {
        auto added = Make<T>();
        added->Name = name;
        // Taken before the move below, which hands the pointer in `added` to the list. The
        // attribute itself stays where it is.
        attribute = added.Get();
        EntityAttributes.push_back(std::move(added));
    }
    attribute->Value = value;
}

void Entity::SetBoolAttribute(AttributeType name, bool value) {
    Set<BoolAttribute>(name, value);
}

void Entity::SetIntegerAttribute(AttributeType name, int32_t value) {
    Set<IntAttribute>(name, value);
}
