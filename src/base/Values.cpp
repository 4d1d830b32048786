/*
 * Copies, compares, clears, converts and blends values that are known only by their address and
 * FieldType. Copy, Equal and Clear switch on the kind and go down into records, optionals and
 * lists by calling themselves again, while their Fields variants walk a class description and lead
 * back to them for each field. The integer functions choose a C++ type by size and sign and move
 * the number through memcpy. Find turns a path of names into a type and an offset, which the other
 * functions can then work on.
 */
#include "base/Values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

// Values of these kinds are copied as bytes.
bool IsPlain(FieldKind kind) {
    switch (kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
        case FieldKind::Float:
        case FieldKind::Enumeration:
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4:
        case FieldKind::Quaternion:
        case FieldKind::Colour:
            return true;
        // Other kinds are copied one entry at a time through Values::Copy, because bare bytes
        // would leave two owners of what a string or a pointer holds.
        default:
            return false;
    }
}

template <class T>
T& As(void* value) {
    return *static_cast<T*>(value);
}
template <class T>
const T& As(const void* value) {
    return *static_cast<const T*>(value);
}

// Data takes a mutable pointer, so const is cast away here and put back on the result: callers can
// only read.
const char* EntriesOf(const FieldType& type, const void* list) {
    return static_cast<const char*>(type.List->Data(const_cast<void*>(list)));
}

void CopyList(const FieldType& type, void* to, const void* from) {
    const FieldType& element = *type.Element;
    size_t size = type.List->Size(from);
    // Resized before the address is asked for, since a list that grows may move its entries.
    type.List->Resize(to, size);
    if (size == 0)
        return;
    char* target = static_cast<char*>(type.List->Data(to));
    const char* source = EntriesOf(type, from);
    if (IsPlain(element.Kind)) {
        // One copy serves the whole list: ten entries of 4 bytes are 40 bytes.
        std::memcpy(target, source, size * element.Size);
        return;
    }
    for (size_t i = 0; i < size; i++)
        Values::Copy(element, target + i * element.Size, source + i * element.Size);
}

void CopyMap(const FieldType& type, void* to, const void* from) {
    // Entries that only the target had must go, or the two maps would differ.
    type.Map->Clear(to);
    type.Map->ForEach(from, [&](const void* key, const void* value) {
        // Insert lets the callback write the key and then gives the place for its value.
        void* place = type.Map->Insert(to, [&](void* newKey) { Values::Copy(*type.Key, newKey, key); });
        Values::Copy(*type.Element, place, value);
    });
}

bool EqualLists(const FieldType& type, const void* a, const void* b) {
    size_t size = type.List->Size(a);
    if (size != type.List->Size(b))
        return false;
    for (size_t i = 0; i < size; i++) {
        size_t offset = i * type.Element->Size;
        if (!Values::Equal(*type.Element, EntriesOf(type, a) + offset, EntriesOf(type, b) + offset))
            return false;
    }
    return true;
}

bool EqualMaps(const FieldType& type, const void* a, const void* b) {
    // With equal sizes it is enough that each key of a is in b with an equal value; the order of
    // the entries plays no part.
    if (type.Map->Size(a) != type.Map->Size(b))
        return false;
    bool equal = true;
    type.Map->ForEach(a, [&](const void* key, const void* value) {
        // The callback has no way to end the walk, so after the first difference the remaining
        // entries skip the lookup and leave equal false.
        const void* other = equal ? type.Map->Find(b, key) : nullptr;
        equal = other && Values::Equal(*type.Element, value, other);
    });
    return equal;
}

// Through memcpy, because an enumeration is no object of its integer type.
template <class T>
int64_t GetAs(const void* value) {
    T number;
    std::memcpy(&number, value, sizeof(T));
    // An unsigned 64-bit number above the signed range comes out negative: 2^64 - 1 becomes -1.
    return static_cast<int64_t>(number);
}

template <class T>
bool SetAs(void* value, __int128 number) {
    // 128 bits hold the ranges of both signed and unsigned 64-bit numbers, so the comparison loses
    // nothing. For uint8_t, 256 and -1 are turned down before anything is written.
    if (number < std::numeric_limits<T>::min() || number > std::numeric_limits<T>::max())
        return false;
    T fitting = static_cast<T>(number);
    std::memcpy(value, &fitting, sizeof(T));
    return true;
}

}  // namespace

void Values::Copy(const FieldType& type, void* to, const void* from) {
    // This saves more than time: CopyMap clears its target first and would lose the entries of a
    // map copied onto itself.
    if (to == from)
        return;
    switch (type.Kind) {
        case FieldKind::Text:
            As<std::string>(to) = As<std::string>(from);
            return;
        case FieldKind::Curve:
            As<Curve>(to) = As<Curve>(from);
            return;
        case FieldKind::Record:
            return CopyFields(type.Class(), to, from);
        case FieldKind::Pointer:
            return type.Pointer->Set(to, type.Pointer->Get(from));
        case FieldKind::Optional:
            if (const void* value = type.Optional->Get(from))
                Copy(*type.Element, type.Optional->Emplace(to), value);
            else
                type.Optional->Reset(to);
            return;
        case FieldKind::List:
            return CopyList(type, to, from);
        case FieldKind::Map:
            return CopyMap(type, to, from);
        case FieldKind::Open:
            return type.Open->Copy(type, to, from);
        default:
            std::memcpy(to, from, type.Size);
    }
}

void Values::CopyFields(const ClassInfo& info, void* to, const void* from) {
    for (const Field& field : info.Fields())
        Copy(*field.Type, field.In(to), field.In(from));
}

// The class comes from the record itself, and none is returned when that class can't create one.
// Pointers inside the new record name the same records as those in the old one.
Ptr<Record> Values::CopyRecord(const Record* record) {
    if (!record)
        return nullptr;
    const ClassInfo& info = record->GetClass();
    Ptr<Record> copy = info.CreateRecord();
    if (copy)
        CopyFields(info, copy.Get(), record);
    return copy;
}

bool Values::Equal(const FieldType& type, const void* a, const void* b) {
    switch (type.Kind) {
        case FieldKind::Float:
            // Compared as numbers, not as bytes: 0 and -0 are equal, and NaN differs even from
            // itself.
            return GetFloat(type, a) == GetFloat(type, b);
        case FieldKind::Text:
            return As<std::string>(a) == As<std::string>(b);
        case FieldKind::Curve:
            return As<Curve>(a) == As<Curve>(b);
        case FieldKind::Record:
            return EqualFields(type.Class(), a, b);
        case FieldKind::Pointer:
            return type.Pointer->Get(a) == type.Pointer->Get(b);
        case FieldKind::Optional: {
            const void* left = type.Optional->Get(a);
            const void* right = type.Optional->Get(b);
            // When a side is empty, the addresses are equal only if both are null.
            return left && right ? Equal(*type.Element, left, right) : left == right;
        }
        case FieldKind::List:
            return EqualLists(type, a, b);
        case FieldKind::Map:
            return EqualMaps(type, a, b);
        case FieldKind::Open:
            return type.Open->Equal(type, a, b);
        default:
            // Vectors, quaternions and colours are compared float by float, so 0 and -0 are equal
            // here too. Flags, integers and enumerations have no parts and go on to memcmp.
            if (int parts = PartCount(type.Kind))
                return std::equal(&As<float>(a), &As<float>(a) + parts, &As<float>(b));
            return std::memcmp(a, b, type.Size) == 0;
    }
}

bool Values::EqualFields(const ClassInfo& info, const void* a, const void* b) {
    return std::ranges::all_of(info.Fields(),
                               [&](const Field& field) { return Equal(*field.Type, field.In(a), field.In(b)); });
}

void Values::Clear(const FieldType& type, void* value) {
    switch (type.Kind) {
        case FieldKind::Text:
            As<std::string>(value).clear();
            return;
        case FieldKind::Curve:
            As<Curve>(value).Keys.clear();
            return;
        case FieldKind::Record:
            return ClearFields(type.Class(), value);
        case FieldKind::Pointer:
            return type.Pointer->Set(value, nullptr);
        case FieldKind::Optional:
            return type.Optional->Reset(value);
        case FieldKind::List: {
            type.List->Resize(value, 0);
            // Only a list of fixed length still has entries.
            size_t size = type.List->Size(value);
            for (size_t i = 0; i < size; i++)
                Clear(*type.Element, static_cast<char*>(type.List->Data(value)) + i * type.Element->Size);
            return;
        }
        case FieldKind::Map:
            return type.Map->Clear(value);
        case FieldKind::Open:
            return type.Open->Clear(type, value);
        default:
            // A quaternion ends as four zeros, not as the rotation that turns nothing.
            std::memset(value, 0, type.Size);
    }
}

void Values::ClearFields(const ClassInfo& info, void* object) {
    for (const Field& field : info.Fields())
        Clear(*field.Type, field.In(object));
}

int64_t Values::GetInteger(const FieldType& type, const void* value) {
    switch (type.Size) {
        case 1:
            return type.Signed ? GetAs<int8_t>(value) : GetAs<uint8_t>(value);
        case 2:
            return type.Signed ? GetAs<int16_t>(value) : GetAs<uint16_t>(value);
        case 4:
            return type.Signed ? GetAs<int32_t>(value) : GetAs<uint32_t>(value);
        default:
            return GetAs<int64_t>(value);
    }
}

bool Values::SetInteger(const FieldType& type, void* value, __int128 number) {
    // A 2 would fit into the byte, but a bool may hold only 0 or 1.
    if (type.Kind == FieldKind::Bool && number != 0 && number != 1)
        return false;
    switch (type.Size) {
        case 1:
            return type.Signed ? SetAs<int8_t>(value, number) : SetAs<uint8_t>(value, number);
        case 2:
            return type.Signed ? SetAs<int16_t>(value, number) : SetAs<uint16_t>(value, number);
        case 4:
            return type.Signed ? SetAs<int32_t>(value, number) : SetAs<uint32_t>(value, number);
        default:
            return type.Signed ? SetAs<int64_t>(value, number) : SetAs<uint64_t>(value, number);
    }
}

bool Values::ParseInteger(const FieldType& type, void* value, std::string_view digits) {
    bool isNegative = digits.starts_with('-');
    // The sign is taken off by hand, because from_chars reads no minus into an unsigned number. As
    // a count, isNegative is 1 or 0 characters.
    digits.remove_prefix(isNegative);
    uint64_t magnitude = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), magnitude);
    __int128 number = magnitude;
    // The check of the end refuses "12a"; from_chars itself refuses an empty text and more than 64
    // bits. The sign returns before the range is checked: for int8_t, "-128" fits and "128" does
    // not.
    return error == std::errc() && end == digits.data() + digits.size() &&
           SetInteger(type, value, isNegative ? -number : number);
}

double Values::GetFloat(const FieldType& type, const void* value) {
    return type.Size == sizeof(float) ? As<float>(value) : As<double>(value);
}

void Values::SetFloat(const FieldType& type, void* value, double number) {
    if (type.Size == sizeof(float))
        As<float>(value) = static_cast<float>(number);
    else
        As<double>(value) = number;
}

// A present record is returned as it is when it has exactly the wanted class and a single user. A
// shared one of that class is copied, so that its other holders don't see the coming writes; one
// of another class gives way to a new record. When none can be made, the pointer keeps what it
// had.
Record* Values::OwnRecord(const FieldType& type, void* pointer, const ClassInfo& wanted) {
    Record* present = type.Pointer->Get(pointer);
    bool keep = present && &present->GetClass() == &wanted;
    if (keep && present->Uses() == 1)
        return present;
    if (!wanted.Is(type.Class()))
        return nullptr;
    Ptr<Record> record = keep ? CopyRecord(present) : wanted.CreateRecord();
    // The pointer must take hold before the local Ptr ends, as the caller gets only a bare
    // address.
    if (record)
        type.Pointer->Set(pointer, record.Get());
    return record.Get();
}

void Values::Blend(const FieldType& type, void* to, const void* a, const void* b, float t) {
    // Must come before the parts: PartCount gives 4 for a quaternion too, and blending its numbers
    // one by one would not keep its length at 1.
    if (type.Kind == FieldKind::Quaternion) {
        As<Quaternion>(to) = Slerp(As<Quaternion>(a), As<Quaternion>(b), t);
    } else if (int parts = PartCount(type.Kind)) {
        for (int i = 0; i < parts; i++)
            (&As<float>(to))[i] = std::lerp((&As<float>(a))[i], (&As<float>(b))[i], t);
    } else if (type.Kind == FieldKind::Float) {
        SetFloat(type, to, std::lerp(GetFloat(type, a), GetFloat(type, b), static_cast<double>(t)));
    } else if (type.Kind == FieldKind::Integer) {
        double number = std::lerp(static_cast<double>(GetInteger(type, a)), static_cast<double>(GetInteger(type, b)),
                                  static_cast<double>(t));
        // From 10 to 20 at 0.25 gives 12.5, stored as 13. An overshoot that the type can't hold
        // leaves the target untouched: 200 to 250 at 1.5 is 275, too much for an unsigned byte.
        SetInteger(type, to, std::llround(number));
    } else {
        Copy(type, to, t < 1 ? a : b);
    }
}

int Values::PartCount(FieldKind kind) {
    switch (kind) {
        case FieldKind::Vector2:
            return 2;
        case FieldKind::Vector3:
            return 3;
        case FieldKind::Vector4:
        case FieldKind::Quaternion:
        case FieldKind::Colour:
            return 4;
        default:
            // Callers also use this 0 as false, to tell kinds that aren't a group of floats.
            return 0;
    }
}

std::string_view Values::PartNames(FieldKind kind) {
    // A Vector2 gets "xy". A kind without parts gets an empty text, in which Find meets no letter.
    return std::string_view(kind == FieldKind::Colour ? "rgba" : "xyzw")
        .substr(0, static_cast<size_t>(PartCount(kind)));
}

std::optional<Values::Place> Values::Find(const ClassInfo& info, std::string_view path) {
    size_t dot = path.find('.');
    // Without a dot, npos makes the whole path the name.
    const Field* field = info.FindField(path.substr(0, dot));
    if (!field)
        return std::nullopt;
    if (dot == std::string_view::npos)
        return Place{field->Type, field->Offset};

    std::string_view rest = path.substr(dot + 1);
    if (field->Type->Kind == FieldKind::Record) {
        auto inner = Find(field->Type->Class(), rest);
        // The inner offset counts from the start of the inner record. With _style at 16 and Margin
        // at 8 inside it, the result is 24.
        if (inner)
            inner->Offset += field->Offset;
        return inner;
    }
    // Only a single letter is looked up, as find would also accept "yz" as a piece of "xyzw".
    size_t part = rest.size() == 1 ? PartNames(field->Type->Kind).find(rest) : std::string_view::npos;
    if (part == std::string_view::npos)
        return std::nullopt;
    // For "position.y" with position at 12, part is 1 and the offset 12 + 4 = 16; the type becomes
    // that of a lone float.
    return Place{&FieldTypeOf<float>::Value, field->Offset + static_cast<uint32_t>(part * sizeof(float))};
}
