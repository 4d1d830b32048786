/*
 * Writes described values as JSON text and reads them back by walking a FieldType beside an
 * untyped pointer to the value. ValueWriter::Write and ValueReader::Read choose by kind and call
 * themselves for elements, entries and fields, so nested values follow from recursion. The pointer
 * must lead to a value of exactly that type, since the casts rest on it. The reader pulls from the
 * text as it goes and writes straight into the target, keeping the last field begun for its error
 * messages.
 */
#include "base/Json.h"

#include <cmath>
#include <limits>

#include "base/Values.h"

namespace Json {

namespace {

// Stands ahead of the fields, because the reader must know the class before it can make the record
// that they go into.
constexpr std::string_view TypeKey = "$type";

class ValueWriter {
public:
    explicit ValueWriter(const WriteOptions& options) : _out(options) {}

    void Write(const FieldType& type, const void* value);
    std::string Take() { return _out.Take(); }

private:
    void WriteEnumeration(const FieldType& type, const void* value);
    void WriteSet(const EnumInfo& info, int64_t bits);
    void WriteParts(const float* parts, int count);
    void WriteCurve(const Curve& curve);
    void WriteObject(const ClassInfo& info, const void* object, bool isNamed);
    void WriteList(const FieldType& type, const void* list);
    void WriteMap(const FieldType& type, const void* map);
    std::string KeyText(const FieldType& type, const void* key) const;

    Writer _out;
};

// Only empty pointers and optionals count as missing; an empty text, an empty list or a 0 is a
// value and is written even with SkipMissing.
bool IsMissing(const FieldType& type, const void* value) {
    return (type.Kind == FieldKind::Pointer && !type.Pointer->Get(value)) ||
           (type.Kind == FieldKind::Optional && !type.Optional->Get(value));
}

void ValueWriter::Write(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Bool:
            return _out.Bool(*static_cast<const bool*>(value));
        case FieldKind::Integer: {
            int64_t number = Values::GetInteger(type, value);
            // GetInteger answers in int64_t, so the largest uint64_t arrives as -1; the cast back
            // restores 18446744073709551615.
            return type.Signed ? _out.Integer(number) : _out.Integer(static_cast<uint64_t>(number));
        }
        case FieldKind::Float:
            if (type.Size == sizeof(float))
                return _out.Float(*static_cast<const float*>(value));
            return _out.Float(*static_cast<const double*>(value));
        case FieldKind::Text:
            return _out.Text(*static_cast<const std::string*>(value));
        case FieldKind::Enumeration:
            return WriteEnumeration(type, value);
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4:
        case FieldKind::Quaternion:
        case FieldKind::Colour:
            return WriteParts(static_cast<const float*>(value), Values::PartCount(type.Kind));
        case FieldKind::Curve:
            return WriteCurve(*static_cast<const Curve*>(value));
        case FieldKind::Record:
            return WriteObject(type.Class(), value, false);
        case FieldKind::Pointer:
            // The name is written only when the record's class differs from the declared one.
            // Classes are compared by address, which needs a single ClassInfo for each.
            if (const Record* record = type.Pointer->Get(value))
                return WriteObject(record->GetClass(), record, &record->GetClass() != &type.Class());
            return _out.Null();
        case FieldKind::Optional:
            if (const void* present = type.Optional->Get(value))
                return Write(*type.Element, present);
            if (_out.Options.MissingTextAsEmpty && type.Element->Kind == FieldKind::Text)
                return _out.Text("");
            return _out.Null();
        case FieldKind::List:
            return WriteList(type, value);
        case FieldKind::Map:
            return WriteMap(type, value);
        case FieldKind::Open: {
            std::string text = type.Open->Write(type, value);
            return text.empty() ? _out.Null() : _out.Text(text);
        }
    }
}

void ValueWriter::WriteEnumeration(const FieldType& type, const void* value) {
    int64_t number = Values::GetInteger(type, value);
    // Sets go first, so they are written as names even with SerializeEnumsAsInteger. A number
    // without a member is written as a number, which ReadEnumeration accepts too.
    if (type.IsSet)
        return WriteSet(type.Enumeration(), number);
    const auto* member = _out.Options.SerializeEnumsAsInteger ? nullptr : type.Enumeration().FindMember(number);
    if (member)
        _out.Text(member->Name);
    else
        _out.Integer(number);
}

void ValueWriter::WriteSet(const EnumInfo& info, int64_t bits) {
    _out.BeginList();
    // With members A = 1, B = 2 and C = 4, the bits 5 become ["A", "C"]. A member of value 0
    // shares no bit and is never written, so an empty set is [].
    for (const EnumInfo::Member& member : info.Members()) {
        if (member.Value & bits)
            _out.Text(member.Name);
    }
    _out.EndList();
}

void ValueWriter::WriteParts(const float* parts, int count) {
    _out.BeginList();
    for (int i = 0; i < count; i++)
        _out.Float(parts[i]);
    _out.EndList();
}

void ValueWriter::WriteCurve(const Curve& curve) {
    _out.BeginList();
    for (const Curve::Key& key : curve.Keys) {
        const float parts[] = {key.Time, key.Value, key.Slope};
        WriteParts(parts, 3);
    }
    _out.EndList();
}

void ValueWriter::WriteObject(const ClassInfo& info, const void* object, bool isNamed) {
    _out.BeginObject();
    if (isNamed) {
        _out.Key(TypeKey);
        _out.Text(info.Name());
    }
    for (const Field& field : info.Fields()) {
        const void* value = field.In(object);
        if ((field.Flags & NotJson) || (_out.Options.SkipMissing && IsMissing(*field.Type, value)))
            continue;
        _out.Key(field.Name);
        Write(*field.Type, value);
    }
    _out.EndObject();
}

void ValueWriter::WriteList(const FieldType& type, const void* list) {
    const char* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(list)));
    _out.BeginList();
    for (size_t left = type.List->Size(list); left > 0; left--, entry += type.Element->Size)
        Write(*type.Element, entry);
    _out.EndList();
}

void ValueWriter::WriteMap(const FieldType& type, const void* map) {
    _out.BeginObject();
    type.Map->ForEach(map, [&](const void* key, const void* value) {
        _out.Key(KeyText(*type.Key, key));
        Write(*type.Element, value);
    });
    _out.EndObject();
}

// JSON allows only texts as keys, so numbers are spelled out, and ReadKey turns them back. Other
// kinds have no such spelling and throw.
std::string ValueWriter::KeyText(const FieldType& type, const void* key) const {
    switch (type.Kind) {
        case FieldKind::Text:
            return *static_cast<const std::string*>(key);
        case FieldKind::Integer:
            return type.Signed ? std::to_string(Values::GetInteger(type, key))
                               : std::to_string(static_cast<uint64_t>(Values::GetInteger(type, key)));
        case FieldKind::Enumeration:
            return _out.Options.SerializeEnumsAsInteger ? std::to_string(Values::GetInteger(type, key))
                                                        : type.Enumeration().NameOf(Values::GetInteger(type, key));
        default:
            throw Error("Only texts, whole numbers and enumerations can be keys");
    }
}

class ValueReader {
public:
    ValueReader(std::string_view text, const ReadOptions& options)
        : _in(text, options), _numberOfText(options.NumberOfText) {}

    void ReadAll(const FieldType& type, void* value);

private:
    void Read(const FieldType& type, void* value);
    void ReadInteger(const FieldType& type, void* value);
    void ReadFloat(const FieldType& type, void* value);
    void ReadEnumeration(const FieldType& type, void* value);
    void ReadSet(const FieldType& type, void* value);
    void ReadParts(const FieldType& type, float* parts);
    void ReadCurve(Curve& curve);
    void ReadList(const FieldType& type, void* list);
    void ReadMap(const FieldType& type, void* map);
    void ReadKey(const FieldType& type, void* key);
    void ReadObject(const FieldType& type, void* value);
    const ClassInfo& ReadClass(const ClassInfo& declared);
    void ReadOpen(const FieldType& type, void* value);

    Reader _in;
    decltype(ReadOptions::NumberOfText) _numberOfText;
    // The one that was begun last.
    const Field* _field = nullptr;
    // Reused for texts that are only looked up or compared. The next ReadText into it overwrites
    // it, so it must be used up before another value is read.
    std::string _text;
};

void ValueReader::ReadAll(const FieldType& type, void* value) {
    try {
        Read(type, value);
        _in.End();
    } catch (const Error& error) {
        // Without a field begun there is no name to add. `_field` is not set back when an inner
        // object ends, hence "at or after": an error behind {"a": {"b": 1}} names b.
        if (!_field)
            throw;
        throw Error(std::string(error.what()) + ", at or after the field " + std::string(_field->Name));
    }
}

void ValueReader::Read(const FieldType& type, void* value) {
    // Taken care of before the kinds are told apart: null empties an optional as a whole and is
    // not passed on to its element.
    if (_in.Next() == Kind::Null) {
        _in.ReadNull();
        return Values::Clear(type, value);
    }
    switch (type.Kind) {
        case FieldKind::Bool:
            *static_cast<bool*>(value) = _in.ReadBool();
            return;
        case FieldKind::Integer:
            return ReadInteger(type, value);
        case FieldKind::Float:
            return ReadFloat(type, value);
        case FieldKind::Text:
            return _in.ReadText(*static_cast<std::string*>(value));
        case FieldKind::Enumeration:
            return ReadEnumeration(type, value);
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4:
        case FieldKind::Quaternion:
        case FieldKind::Colour:
            return ReadParts(type, static_cast<float*>(value));
        case FieldKind::Curve:
            return ReadCurve(*static_cast<Curve*>(value));
        case FieldKind::Record:
        case FieldKind::Pointer:
            return ReadObject(type, value);
        case FieldKind::Optional: {
            // An optional that holds a value is read into as it is, so a record in it keeps the
            // fields that the text leaves out. An empty one first gets a new value.
            const void* present = type.Optional->Get(value);
            return Read(*type.Element, present ? const_cast<void*>(present) : type.Optional->Emplace(value));
        }
        case FieldKind::List:
            return ReadList(type, value);
        case FieldKind::Map:
            return ReadMap(type, value);
        case FieldKind::Open:
            return ReadOpen(type, value);
    }
}

void ValueReader::ReadInteger(const FieldType& type, void* value) {
    if (_numberOfText && _in.Next() == Kind::Text) {
        _in.ReadText(_text);
        const auto number = _numberOfText(_field ? _field->Name : "", _text);
        if (!number || !Values::SetInteger(type, value, *number))
            _in.Fail("the text cannot stand for this number");
        return;
    }
    // Lists of flags are kept as lists of bytes.
    if (type.Size == 1 && _in.Next() == Kind::Bool) {
        Values::SetInteger(type, value, _in.ReadBool());
        return;
    }
    Number number = _in.ReadNumber();
    // Wide enough for both 2^64 - 1 and -2^63, so the sign can be put on below before SetInteger
    // checks the range.
    __int128 whole = number.Magnitude;
    if (!number.IsWhole) {
        // Some writers know only one kind of number: 3.0 and 1e3 are whole.
        constexpr double MostExact = 1LL << 53;
        double exact = 0;
        if (!number.ToFloat(exact) || exact != std::trunc(exact) || std::abs(exact) > MostExact)
            _in.Fail("expected a whole number");
        // The sign is left to the last step: -3.0 becomes 3 here and -3 there, while 3.5 has
        // failed since trunc gives 3.
        whole = static_cast<int64_t>(std::abs(exact));
    }
    if (!Values::SetInteger(type, value, number.IsNegative ? -whole : whole))
        _in.Fail("the number is out of range");
}

void ValueReader::ReadFloat(const FieldType& type, void* value) {
    if (_in.Next() == Kind::Text) {
        _in.ReadText(_text);
        bool isInfinite = _text == "Infinity" || _text == "-Infinity";
        if (!isInfinite && _text != "NaN")
            _in.Fail("expected a number");
        double number = isInfinite ? std::numeric_limits<double>::infinity() : std::numeric_limits<double>::quiet_NaN();
        return Values::SetFloat(type, value, _text[0] == '-' ? -number : number);
    }
    Number number = _in.ReadNumber();
    bool fits = type.Size == sizeof(float) ? number.ToFloat(*static_cast<float*>(value))
                                           : number.ToFloat(*static_cast<double*>(value));
    if (!fits)
        _in.Fail("the number is out of range");
}

void ValueReader::ReadSet(const FieldType& type, void* value) {
    // Without the copy ReadEnumeration would see IsSet and come back here for each entry.
    FieldType member = type;
    member.IsSet = false;
    // A set that can't be read stays as it is.
    int64_t entry = 0, bits = 0;
    _in.BeginList();
    while (_in.NextEntry()) {
        ReadEnumeration(member, &entry);
        bits |= Values::GetInteger(type, &entry);
    }
    Values::SetInteger(type, value, bits);
}

void ValueReader::ReadEnumeration(const FieldType& type, void* value) {
    if (type.IsSet)
        return ReadSet(type, value);
    if (_in.Next() != Kind::Text)
        return ReadInteger(type, value);
    _in.ReadText(_text);
    const EnumInfo& info = type.Enumeration();
    auto number = info.Find(_text);
    if (!number)
        number = info.Find(_text, true);
    if (!number)
        _in.Fail("expected a member of " + std::string(info.Name()));
    Values::SetInteger(type, value, *number);
}

// [x, y, z], or {"x": 1} for some of the parts.
void ValueReader::ReadParts(const FieldType& type, float* parts) {
    auto read = [&](size_t part) { ReadFloat(FieldTypeOf<float>::Value, parts + part); };
    auto names = Values::PartNames(type.Kind);
    if (_in.Next() == Kind::Object) {
        _in.BeginObject();
        while (_in.NextKey()) {
            // The names are one letter each, and the place of the letter is the index, as 1 for y
            // in "xyz". Without the test of the length, "xy" would be found at 0 and read as x.
            size_t part = _in.Key().size() == 1 ? names.find(_in.Key()) : std::string_view::npos;
            part == std::string_view::npos ? _in.Skip() : read(part);
        }
        return;
    }
    size_t count = 0;
    _in.BeginList();
    for (; _in.NextEntry(); count++) {
        // Checked before reading, as `read` would write behind the last part.
        if (count == names.size())
            _in.Fail("expected " + std::to_string(names.size()) + " numbers");
        read(count);
    }
    if (count < names.size())
        _in.Fail("expected " + std::to_string(names.size()) + " numbers");
}

void ValueReader::ReadCurve(Curve& curve) {
    curve.Keys.clear();
    _in.BeginList();
    // Each key is read as a Vector3, whose x, y and z are time, value and slope. Keys stay in the
    // order of the text.
    while (_in.NextEntry()) {
        Vector3 key;
        ReadParts(FieldTypeOf<Vector3>::Value, &key.x);
        curve.Keys.push_back({key.x, key.y, key.z});
    }
}

void ValueReader::ReadList(const FieldType& type, void* list) {
    type.List->Resize(list, 0);
    _in.BeginList();
    for (size_t i = 0; _in.NextEntry(); i++) {
        // Whoever goes through a list of records expects them all to be there.
        while (type.Element->Kind == FieldKind::Pointer && _in.Next() == Kind::Null) {
            // `i` stays where it is, so [null, {}, null] gives a list of one. The entry after a
            // null is fetched here, and when there is none the list is done.
            _in.ReadNull();
            if (!_in.NextEntry())
                return;
        }
        // Grown by one entry at a time, and Data is asked for anew, as growing may move the
        // entries. A list of limited size stays shorter than asked, which is caught before
        // anything is written behind its end.
        type.List->Resize(list, i + 1);
        if (type.List->Size(list) < i + 1)
            _in.Fail("expected at most " + std::to_string(i) + " entries");
        Read(*type.Element, static_cast<char*>(type.List->Data(list)) + i * type.Element->Size);
    }
}

void ValueReader::ReadMap(const FieldType& type, void* map) {
    type.Map->Clear(map);
    _in.BeginObject();
    // Insert runs before Read and so takes the key while the reader still stands on it; the value
    // is then read into the place that Insert returned.
    while (_in.NextKey())
        Read(*type.Element, type.Map->Insert(map, [&](void* key) { ReadKey(*type.Key, key); }));
}

void ValueReader::ReadKey(const FieldType& type, void* key) {
    std::string_view text = _in.Key();
    if (type.Kind == FieldKind::Text) {
        static_cast<std::string*>(key)->assign(text);
        return;
    }
    auto member = type.Kind == FieldKind::Enumeration ? type.Enumeration().Find(text) : std::nullopt;
    bool isNumber = type.Kind == FieldKind::Integer || type.Kind == FieldKind::Enumeration;
    if (member)
        Values::SetInteger(type, key, *member);
    else if (!isNumber || !Values::ParseInteger(type, key, text))
        _in.Fail("the name before it is no key of this map");
}

void ValueReader::ReadObject(const FieldType& type, void* value) {
    _in.BeginObject();
    // The first key is fetched ahead of the loop because $type can only stand there and decides
    // which record is made.
    bool hasKey = _in.NextKey();
    const ClassInfo* info = &type.Class();
    if (hasKey && _in.Key() == TypeKey) {
        info = &ReadClass(*info);
        hasKey = _in.NextKey();
    }
    void* object = value;
    if (type.Kind == FieldKind::Pointer)
        object = Values::OwnRecord(type, value, *info);
    // A pointer can take a record of a derived class, but a record that lies inside its owner has
    // its class fixed.
    if (!object || (type.Kind == FieldKind::Record && info != &type.Class()))
        _in.Fail("the class " + info->Name() + " cannot stand here");

    // Most texts hold the fields in the order of the table.
    const auto& fields = info->Fields();
    // The index of the field that should come next. With fields a, b, c and a text of a and c, the
    // guess after a is b; c is then searched for, and the guess moves to 3, past the end, where
    // only the search is left.
    size_t expected = 0;
    for (; hasKey; hasKey = _in.NextKey()) {
        std::string_view key = _in.Key();
        const Field* field =
            expected < fields.size() && fields[expected].Name == key ? &fields[expected] : info->FindField(key);
        if (!field || (field->Flags & NotJson)) {
            // By now the record exists, so its class can't change any more.
            if (key == TypeKey)
                _in.Fail("$type must come first");
            _in.Skip();
            continue;
        }
        expected = static_cast<size_t>(field - fields.data()) + 1;
        _field = field;
        Read(*field->Type, field->In(object));
    }
}

const ClassInfo& ValueReader::ReadClass(const ClassInfo& declared) {
    _in.ReadText(_text);
    const ClassInfo* info = ClassInfo::Find(_text);
    // The name must belong to the declared class or one derived from it, so a text cannot put an
    // unrelated record here.
    if (!info || !info->Is(declared))
        _in.Fail("expected the name of a class of " + declared.Name());
    return *info;
}

void ValueReader::ReadOpen(const FieldType& type, void* value) {
    // The type's own `Open` makes the value from the text, the reverse of its Write.
    _in.ReadText(_text);
    if (!type.Open->Read(type, value, _text))
        _in.Fail("there is no " + _text);
}

}  // namespace

std::string WriteValue(const FieldType& type, const void* value, const WriteOptions& options) {
    ValueWriter writer(options);
    writer.Write(type, value);
    return writer.Take();
}

// A new reader for each call, so no field name from an earlier text gets into an error.
void ReadValue(const FieldType& type, void* value, std::string_view text, const ReadOptions& options) {
    ValueReader(text, options).ReadAll(type, value);
}

}  // namespace Json
