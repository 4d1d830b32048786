/*
 * Turns records into JSON text and back, led by the descriptions of their fields, so that no
 * record needs code of its own. Writing goes from StoredForm::Write down through Write and
 * WriteRecord, and fields that IsEmpty finds to hold nothing are left out. Reading goes from
 * StoredForm::Read through ReadOrClear, which calls Read for the value and clears it if that
 * fails. As each nested field passes through ReadOrClear too, damage deep inside does not spread
 * to what lies around it. Members without a field are kept in Others and written back.
 */
#include "localserver/records/StoredRecord.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Values.h"

namespace LocalServer {

// Others is no described field. WriteRecord and ReadRecord handle it themselves, so its members
// stand beside the fields and not under a key of their own.
DESCRIBE(StoredRecord) {}

namespace {

// None for a class that keeps nothing of other builds.
template <class Object>
auto* OthersOf(const ClassInfo& info, Object* object) {
    using Stored = std::conditional_t<std::is_const_v<Object>, const StoredRecord, StoredRecord>;
    // The cast from a void pointer adjusts nothing, so it relies on StoredRecord lying at the very
    // start of each record.
    return info.Is(StoredRecord::StaticClass()) ? &static_cast<Stored*>(object)->Others : nullptr;
}

// --- Writing ---

bool IsEmpty(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
        case FieldKind::Enumeration:
            return Values::GetInteger(type, value) == 0;
        case FieldKind::Text:
            return static_cast<const std::string*>(value)->empty();
        // Only none is empty. An optional that holds 0 or false is written, which keeps it apart
        // from a missing one.
        case FieldKind::Optional:
            return !type.Optional->Get(value);
        case FieldKind::List:
            return type.List->Size(value) == 0;
        case FieldKind::Map:
            return type.Map->Size(value) == 0;
        case FieldKind::Record: {
            // Members of other builds count as content. Without this, a record whose own fields
            // are all 0 would be skipped together with them.
            const auto* others = OthersOf(type.Class(), value);
            return (!others || others->empty()) && std::ranges::all_of(type.Class().Fields(), [&](const Field& field) {
                       return IsEmpty(*field.Type, field.In(value));
                   });
        }
        // Not empty, so that a field of an unsupported kind reaches Write and throws there,
        // instead of being dropped silently.
        default:
            return false;
    }
}

// Writes back what Others holds. Numbers and booleans are told apart by a round trip: 2.5 differs
// from what AsInt makes of it and so ends as a float. Integers are tried before floats, since a
// double cannot hold each large 64-bit number exactly.
void Write(Json::Writer& out, const JsonValue& value) {
    if (value.IsObject()) {
        out.BeginObject();
        for (const auto& [key, member] : value.Members()) {
            out.Key(key);
            Write(out, member);
        }
        out.EndObject();
    } else if (value.IsList()) {
        out.BeginList();
        for (const JsonValue& entry : value.Items())
            Write(out, entry);
        out.EndList();
    } else if (value.IsText()) {
        out.Text(value.AsText());
    } else if (value.IsNull()) {
        out.Null();
    } else if (value == JsonValue(value.AsBool())) {
        out.Bool(value.AsBool());
    } else if (value == JsonValue(value.AsInt())) {
        out.Integer(value.AsInt());
    } else {
        out.Float(value.AsDouble());
    }
}

void Write(Json::Writer& out, const FieldType& type, const void* value);

void WriteRecord(Json::Writer& out, const ClassInfo& info, const void* record) {
    out.BeginObject();
    for (const Field& field : info.Fields()) {
        if (IsEmpty(*field.Type, field.In(record)))
            continue;
        out.Key(field.Name);
        Write(out, *field.Type, field.In(record));
    }
    // ReadRecord puts only names here that no field has, so they do not clash with the keys above.
    if (const auto* others = OthersOf(info, record)) {
        for (const auto& [name, other] : *others) {
            out.Key(name);
            Write(out, other);
        }
    }
    out.EndObject();
}

void Write(Json::Writer& out, const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Bool:
            return out.Bool(*static_cast<const bool*>(value));
        case FieldKind::Integer:
        case FieldKind::Enumeration:
            return out.Integer(Values::GetInteger(type, value));
        case FieldKind::Text:
            return out.Text(*static_cast<const std::string*>(value));
        case FieldKind::Optional:
            // WriteRecord has skipped fields that are none, so Get finds a value for those that
            // come from there.
            return Write(out, *type.Element, type.Optional->Get(value));
        case FieldKind::Record:
            return WriteRecord(out, type.Class(), value);
        case FieldKind::List: {
            const char* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(value)));
            out.BeginList();
            // Empty entries are written too, unlike empty fields, or the later ones would move up.
            // The same goes for maps, where a key may matter even if its value is 0.
            for (size_t left = type.List->Size(value); left > 0; left--, entry += type.Element->Size)
                Write(out, *type.Element, entry);
            return out.EndList();
        }
        case FieldKind::Map:
            out.BeginObject();
            type.Map->ForEach(value, [&](const void* key, const void* member) {
                // JSON has only texts as keys, so the number 42 becomes "42", which ReadMap parses
                // again.
                out.Key(type.Key->Kind == FieldKind::Text ? *static_cast<const std::string*>(key)
                                                          : std::to_string(Values::GetInteger(*type.Key, key)));
                Write(out, *type.Element, member);
            });
            return out.EndObject();
        default:
            throw Json::Error("The database keeps no such values");
    }
}

// --- Reading ---

struct Place {
    const Place* Around;
    std::string_view Name;

    std::string ToText() const { return (Around ? Around->ToText() + " / " : "") + std::string(Name); }
};

bool Read(const FieldType& type, void* value, const JsonValue& stored, const Place& place);

// Null counts as a missing field.
bool ReadOrClear(const FieldType& type, void* value, const JsonValue& stored, const Place& place) {
    // Null leaves the value as it was and counts as success, so an optional stays none and is not
    // filled with a 0.
    if (stored.IsNull() || Read(type, value, stored, place))
        return true;
    Log::Warning("A damaged field of the players' state begins anew: " + place.ToText());
    // A failed Read may have changed the value already, such as an optional that it has just
    // filled, so it must be cleared.
    Values::Clear(type, value);
    return false;
}

bool ReadNumber(const FieldType& type, void* value, const JsonValue& stored) {
    // A boolean is accepted for numbers and enumerations as well, as 0 or 1.
    if (stored == JsonValue(stored.AsBool()))
        return Values::SetInteger(type, value, stored.AsBool());
    // What is no integer reads as either fallback.
    const int64_t number = stored.AsInt();
    return number == stored.AsInt(1) && Values::SetInteger(type, value, number);
}

void ReadRecord(const ClassInfo& info, void* record, const JsonValue& stored, const Place& place) {
    auto* others = OthersOf(info, record);
    for (const auto& [name, member] : stored.Members()) {
        if (const Field* field = info.FindField(name))
            ReadOrClear(*field->Type, field->In(record), member, {&place, name});
        else if (others)
            others->emplace_back(name, member);
    }
}

void ReadList(const FieldType& type, void* list, const JsonValue& stored, const Place& place) {
    size_t size = 0;
    for (const JsonValue& entry : stored.Items()) {
        // Each entry is read straight into the last place of the list, and size grows only if that
        // worked. From [5, "x", 7], a list of integers gets 5, clears the place that "x" failed in
        // and uses it again for 7, which gives [5, 7].
        type.List->Resize(list, size + 1);
        // Data is asked for anew each time, because the list may have moved its entries when it
        // grew.
        void* next = static_cast<char*>(type.List->Data(list)) + size * type.Element->Size;
        size += ReadOrClear(*type.Element, next, entry, {&place, "an entry"});
    }
    // Drops the spare place that a damaged last entry leaves behind, and empties the list if
    // nothing was read.
    type.List->Resize(list, size);
}

void ReadMap(const FieldType& type, void* map, const JsonValue& stored, const Place& place) {
    const bool hasNumbers = type.Key->Kind != FieldKind::Text;
    for (const auto& [name, member] : stored.Members()) {
        int64_t number = 0;
        if (hasNumbers && !Values::ParseInteger(*type.Key, &number, name)) {
            Log::Warning("The players' state has a damaged key, which is left out: " + Place{&place, name}.ToText());
            continue;
        }
        void* value = type.Map->Insert(map, [&](void* key) {
            // ParseInteger has filled the number in the form of the key's type, and Copy takes it
            // out by the same type.
            hasNumbers ? Values::Copy(*type.Key, key, &number) : Values::Copy(*type.Key, key, &name);
        });
        // The answer is ignored: a damaged member keeps its key, with a cleared value.
        ReadOrClear(*type.Element, value, member, {&place, name});
    }
}

// False for what cannot stand there.
bool Read(const FieldType& type, void* value, const JsonValue& stored, const Place& place) {
    switch (type.Kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
            return ReadNumber(type, value, stored);
        case FieldKind::Enumeration: {
            // Enumerations are written as numbers, but a member's name is understood too. A text
            // that names none goes on to ReadNumber.
            const auto member = stored.IsText() ? type.Enumeration().Find(stored.AsText(), true) : std::nullopt;
            return member ? Values::SetInteger(type, value, *member) : ReadNumber(type, value, stored);
        }
        case FieldKind::Text:
            *static_cast<std::string*>(value) = stored.AsText();
            return stored.IsText();
        case FieldKind::Optional:
            return Read(*type.Element, type.Optional->Emplace(value), stored, place);
        case FieldKind::Record:
            // Reading comes before the check of the kind. If this is no object, the answer is
            // false and ReadOrClear clears the record.
            ReadRecord(type.Class(), value, stored, place);
            return stored.IsObject();
        case FieldKind::List:
            ReadList(type, value, stored, place);
            return stored.IsList();
        case FieldKind::Map:
            ReadMap(type, value, stored, place);
            return stored.IsObject();
        default:
            return false;
    }
}

}  // namespace

std::string StoredForm::Write(const FieldType& type, const void* value) {
    Json::Writer out({});
    // Qualified, since the plain name would find only StoredForm::Write here. The outermost value
    // is written even if it is empty, so a record without content gives "{}".
    LocalServer::Write(out, type, value);
    return out.Take();
}

// Expects a fresh value: missing fields are not reset, and Others is only added to.
void StoredForm::Read(const FieldType& type, void* value, const JsonValue& stored, std::string_view place) {
    ReadOrClear(type, value, stored, {nullptr, place});
}

}  // namespace LocalServer
