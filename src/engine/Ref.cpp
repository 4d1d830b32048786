/*
 * Gives each object an id and a slot in a shared table, so that a reference can tell by comparing
 * the two whether its object still lives. Destroying clears the slot, and a later object takes it
 * over with a new id, which old references don't match. The field kind reaches references through
 * the `Get` and `Set` that each field type carries.
 */
#include "engine/Ref.h"

#include "engine/Component.h"
#include "engine/SceneObject.h"

std::vector<int32_t> Referable::_living;

static int32_t lastId = 0;
static std::vector<uint32_t> freeSlots;

static const ReferenceOperations& OperationsOf(const FieldType& type) {
    return *static_cast<const ReferenceOperations*>(type.OpenData);
}

const ReferenceFieldKind ReferenceKind;

Referable::Referable() : _id(++lastId) {
    if (freeSlots.empty()) {
        _slot = static_cast<uint32_t>(_living.size());
        _living.push_back(_id);
    } else {
        _slot = freeSlots.back();
        freeSlots.pop_back();
        _living[_slot] = _id;
    }
}

Referable::~Referable() {
    MarkDestroyed();
}

void Referable::MarkDestroyed() {
    // The destructor comes here again after an earlier call; without this check the slot would be
    // listed as free twice and two objects would share it.
    if (IsDestroyed())
        return;
    _living[_slot] = 0;
    freeSlots.push_back(_slot);
}

std::string ReferenceFieldKind::Write(const FieldType& type, const void* value) const {
    Referable* target = OperationsOf(type).Get(value);
    if (!target)
        return {};
    auto* component = dynamic_cast<Component*>(target);
    std::string path;
    // Climbs to the root and puts each name in front: `Title` under `Panel` gives `/Panel/Title`.
    for (Ref<SceneObject> object = component ? &component->Object() : static_cast<SceneObject*>(target); object;
         object = object->Parent())
        path = "/" + object->Name() + path;
    return path;
}

// Text that isn't empty leaves the value alone and answers false.
bool ReferenceFieldKind::Read(const FieldType& type, void* value, std::string_view text) const {
    if (text.empty())
        OperationsOf(type).Set(value, nullptr);
    return text.empty();
}

void ReferenceFieldKind::Copy(const FieldType& type, void* to, const void* from) const {
    OperationsOf(type).Set(to, OperationsOf(type).Get(from));
}

bool ReferenceFieldKind::Equal(const FieldType& type, const void* a, const void* b) const {
    return OperationsOf(type).Get(a) == OperationsOf(type).Get(b);
}

void ReferenceFieldKind::Clear(const FieldType& type, void* value) const {
    OperationsOf(type).Set(value, nullptr);
}
