#pragma once

#include "base/Fields.h"
#include "config/cards/AttributeType.h"

struct Attribute : Record {
    DESCRIBED(Attribute, Record)

    AttributeType Name = AttributeType::None;

    // A flag counts as 1 or 0.
    virtual int32_t AsNumber() const = 0;
};

struct IntAttribute final : Attribute {
    DESCRIBED(IntAttribute, Attribute)

    int32_t Value = 0;

    int32_t AsNumber() const override { return Value; }
};

struct BoolAttribute final : Attribute {
    DESCRIBED(BoolAttribute, Attribute)

    bool Value = false;

    int32_t AsNumber() const override { return Value; }
};

// A definition with typed attributes. A name may stand in the list twice; only the first one is read.
struct Entity : Record {
    DESCRIBED(Entity, Record)

    std::vector<Ptr<Attribute>> EntityAttributes;

    bool HasAttribute(AttributeType name) const { return Find(name) != nullptr; }
    // An attribute of the other kind reads as none.
    bool GetBoolAttribute(AttributeType name) const;
    int32_t GetIntegerAttribute(AttributeType name) const;
    void SetBoolAttribute(AttributeType name, bool value);
    void SetIntegerAttribute(AttributeType name, int32_t value);

private:
    Attribute* Find(AttributeType name) const;
    template <class T, class Value>
    void Set(AttributeType name, Value value);
};

struct PlayerDefinition : Entity {
    DESCRIBED(PlayerDefinition, Entity)
};
