#include "config/binary/BinaryWriter.h"

#include <cstring>
#include <stdexcept>
#include <unordered_map>

#include "config/GameConfiguration.h"
#include "config/binary/BinaryRecords.h"

namespace {

constexpr std::string_view LibraryName = "Content";

std::string NameOf(const FieldType& type) {
    constexpr std::string_view Primitives[] = {"",       "Boolean", "Byte",   "",       "",      "",
                                               "Double", "Int16",   "Int32",  "Int64",  "SByte", "Single",
                                               "",       "",        "UInt16", "UInt32", "UInt64"};
    if (IsPrimitive(type))
        return "System." + std::string(Primitives[static_cast<size_t>(PrimitiveOf(type))]);
    if (type.Kind == FieldKind::Text)
        return "System.String";
    if (type.Kind == FieldKind::Enumeration)
        return "QUVRA." + std::string(type.Enumeration().Name());
    return StoredClassName(type.Class());
}

std::string NameOfCollection(std::string_view collection, std::initializer_list<const FieldType*> types) {
    std::string name(collection);
    for (const FieldType* type : types) {
        bool isOurs = !IsPrimitive(*type) && type->Kind != FieldKind::Text;
        name += type == *types.begin() ? "[[" : ",[";
        name += NameOf(*type) + ", " + std::string(isOurs ? LibraryName : "mscorlib") + "]";
    }
    return name += "]";
}

// All instances of one class share its description, which the first one brings.
struct ClassDescription {
    std::string Name;
    std::vector<std::string_view> Members;
    bool IsSystem = false;
};

class Writer {
public:
    std::string Write(const Record& root);

private:
    template <class T>
    void Put(T value) {
        _out.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void PutText(std::string_view text);
    int32_t NewId() { return ++_lastId; }

    template <class Describe>
    void BeginObject(const void* classKey, int32_t id, Describe describe);
    void WriteObject(const ClassInfo& info, const void* object, int32_t id);
    void WriteValue(const FieldType& type, const void* value);
    void WriteRecord(const Record* record);
    void WriteEnumeration(const FieldType& type, const void* value);
    void WriteList(const FieldType& type, const void* list);
    void WriteArray(const FieldType& type, const void* list);
    void WriteMap(const FieldType& type, const void* map);

    std::string _out;
    int32_t _lastId = 0;
    int32_t _library = 0;
    // The first object of each class.
    std::unordered_map<const void*, int32_t> _described;
    std::unordered_map<const Record*, int32_t> _written;
};

std::string Writer::Write(const Record& root) {
    int32_t id = NewId();
    Put(BinaryRecord::Header);
    for (int32_t number : {id, -1, 1, 0})  // the root, no call, version 1.0
        Put(number);
    _library = NewId();
    Put(BinaryRecord::Library);
    Put(_library);
    PutText(LibraryName);
    WriteObject(root.GetClass(), &root, id);
    Put(BinaryRecord::End);
    return std::move(_out);
}

void Writer::PutText(std::string_view text) {
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7)
        Put(static_cast<uint8_t>(length | 0x80));
    Put(static_cast<uint8_t>(length));
    _out += text;
}

template <class Describe>
void Writer::BeginObject(const void* classKey, int32_t id, Describe describe) {
    auto [known, isNew] = _described.try_emplace(classKey, id);
    if (!isNew) {
        Put(BinaryRecord::ClassAgain);
        Put(id);
        Put(known->second);
        return;
    }
    ClassDescription description = describe();
    Put(description.IsSystem ? BinaryRecord::SystemClass : BinaryRecord::Class);
    Put(id);
    PutText(description.Name);
    Put(static_cast<int32_t>(description.Members.size()));
    for (std::string_view member : description.Members)
        PutText(member);
    if (!description.IsSystem)
        Put(_library);
}

void Writer::WriteObject(const ClassInfo& info, const void* object, int32_t id) {
    BeginObject(&info, id, [&] {
        ClassDescription description{StoredClassName(info)};
        for (const Field& field : info.Fields()) {
            if (!(field.Flags & NotBinary))
                description.Members.push_back(field.Name);
        }
        return description;
    });
    for (const Field& field : info.Fields()) {
        if (!(field.Flags & NotBinary))
            WriteValue(*field.Type, field.In(object));
    }
}

void Writer::WriteValue(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
        case FieldKind::Float:
            _out.append(static_cast<const char*>(value), type.Size);
            return;
        case FieldKind::Text: {
            // Most texts and lists are empty, and no reader tells that from none.
            auto& text = *static_cast<const std::string*>(value);
            if (text.empty())
                return Put(BinaryRecord::None);
            Put(BinaryRecord::Text);
            Put(NewId());
            return PutText(text);
        }
        case FieldKind::Enumeration:
            return WriteEnumeration(type, value);
        case FieldKind::Record:
            return WriteObject(type.Class(), value, NewId());
        case FieldKind::Pointer:
            return WriteRecord(type.Pointer->Get(value));
        case FieldKind::List:
            return WriteList(type, value);
        case FieldKind::Map:
            return WriteMap(type, value);
        default:
            throw std::logic_error("Content has no place for fields of this kind");
    }
}

void Writer::WriteRecord(const Record* record) {
    if (!record)
        return Put(BinaryRecord::None);
    auto [written, isNew] = _written.try_emplace(record, _lastId + 1);
    if (isNew)
        return WriteObject(record->GetClass(), record, NewId());
    Put(BinaryRecord::Reference);
    Put(written->second);
}

// The platform knows enumerations as classes with one member.
void Writer::WriteEnumeration(const FieldType& type, const void* value) {
    if (type.Size != sizeof(int32_t))
        throw std::logic_error("Enumerations of content have 32 bits");
    BeginObject(&type.Enumeration(), NewId(),
                [&] { return ClassDescription{NameOf(type), {BinaryNames::EnumerationValue}}; });
    _out.append(static_cast<const char*>(value), type.Size);
}

void Writer::WriteList(const FieldType& type, const void* list) {
    auto size = static_cast<int32_t>(type.List->Size(list));
    if (size == 0)
        return Put(BinaryRecord::None);
    // Only a list of fixed length is an array of its own.
    if (type.Size != sizeof(std::vector<char>))
        return WriteArray(type, list);
    BeginObject(&type, NewId(), [&] {
        return ClassDescription{
            NameOfCollection(BinaryNames::List, {type.Element}), {"_items", "_size", "_version"}, true};
    });
    WriteArray(type, list);
    Put(size);
    Put(int32_t{0});
}

void Writer::WriteArray(const FieldType& type, const void* list) {
    const FieldType& element = *type.Element;
    auto size = static_cast<int32_t>(type.List->Size(list));
    const char* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(list)));
    if (IsPrimitive(element)) {
        Put(BinaryRecord::PrimitiveArray);
        Put(NewId());
        Put(size);
        Put(PrimitiveOf(element));
        _out.append(entry, static_cast<size_t>(size) * element.Size);
        return;
    }
    Put(element.Kind == FieldKind::Text ? BinaryRecord::TextArray : BinaryRecord::Array);
    Put(NewId());
    if (element.Kind != FieldKind::Text) {
        Put(uint8_t{0});  // it has one dimension
        Put(int32_t{1});
    }
    Put(size);
    if (element.Kind != FieldKind::Text) {
        Put(BinaryType::Class);
        PutText(NameOf(element));
        Put(_library);
    }
    for (int32_t i = 0; i < size; i++, entry += element.Size)
        WriteValue(element, entry);
}

void Writer::WriteMap(const FieldType& type, const void* map) {
    auto size = static_cast<int32_t>(type.Map->Size(map));
    if (size == 0)
        return Put(BinaryRecord::None);
    // The platform lets this class choose its members, so their types are recorded too.
    std::string pair = NameOfCollection(BinaryNames::Pair, {type.Key, type.Element});
    Put(BinaryRecord::SystemClassWithTypes);
    Put(NewId());
    PutText(NameOfCollection(BinaryNames::Map, {type.Key, type.Element}));
    Put(int32_t{4});
    for (std::string_view member : {"Version", "Comparer", "HashSize", "KeyValuePairs"})
        PutText(member);
    for (BinaryType member :
         {BinaryType::Primitive, BinaryType::Object, BinaryType::Primitive, BinaryType::SystemClass})
        Put(member);
    Put(BinaryPrimitive::Int32);
    Put(BinaryPrimitive::Int32);
    PutText(pair + "[]");

    Put(int32_t{0});
    Put(BinaryRecord::None);
    Put(size);
    Put(BinaryRecord::Array);
    Put(NewId());
    Put(uint8_t{0});
    Put(int32_t{1});
    Put(size);
    Put(BinaryType::SystemClass);
    PutText(pair);
    type.Map->ForEach(map, [&](const void* key, const void* value) {
        BeginObject(&type, NewId(), [&] { return ClassDescription{pair, {"key", "value"}, true}; });
        WriteValue(*type.Key, key);
        WriteValue(*type.Element, value);
    });
}

}  // namespace

std::string WriteBinaryForm(const Record& root) {
    return Writer().Write(root);
}
