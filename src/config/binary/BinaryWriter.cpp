/*
 * Turns a record and what lies below it into one string of binary records. Write puts the header,
 * the library and the root, then works through a queue: where a value needs an object or array of
 * its own, Refer writes a reference at once and queues the body, which may queue more. Ids come
 * from one counter and are given out before the body is written. BeginObject describes a class
 * once and later points back to the first object that had it. Queued work holds addresses of the
 * content, which must stay in place until Write returns.
 */
#include "config/binary/BinaryWriter.h"

#include <deque>
#include <functional>
#include <stdexcept>
#include <unordered_map>

#include "config/GameConfiguration.h"
#include "config/binary/BinaryRecords.h"

namespace {

constexpr std::string_view LibraryName = "Content";

std::string NameOf(const FieldType& type) {
    if (IsPrimitive(type))
        return std::string(NameOf(PrimitiveOf(type)));
    if (type.Kind == FieldKind::Text)
        return "System.String";
    if (type.Kind == FieldKind::Enumeration)
        return "QUVRA." + std::string(type.Enumeration().Name());
    return StoredClassName(type.Class());
}

// Each argument is followed by its assembly: for a list of signed 32-bit integers the part after
// the collection's name is [[System.Int32, mscorlib]].
std::string NameOfCollection(std::string_view collection, std::initializer_list<const FieldType*> types) {
    std::string name(collection);
    for (const FieldType* type : types) {
        bool isOurs = !IsPrimitive(*type) && type->Kind != FieldKind::Text;
        name += type == *types.begin() ? "[[" : ",[";
        name += NameOf(*type) + ", " + std::string(isOurs ? LibraryName : "mscorlib") + "]";
    }
    return name += "]";
}

// In the platform's order, which its readers rely on: the fields of a class stand before those of its base.
std::vector<const Field*> FieldsOf(const ClassInfo& info) {
    std::vector<const Field*> fields;
    for (const ClassInfo* own = &info; own; own = own->Base()) {
        // The fields of a class begin with those of its base, so its own start at the base's
        // count. With 2 fields in the base and 5 in all, the result has 2, 3, 4 and then 0, 1.
        size_t first = own->Base() ? own->Base()->Fields().size() : 0;
        for (size_t i = first; i < own->Fields().size(); i++) {
            if (!(own->Fields()[i].Flags & NotBinary))
                fields.push_back(&own->Fields()[i]);
        }
    }
    return fields;
}

// All instances of one class share its description, which the first one brings.
struct ClassDescription {
    std::string Name;
    std::vector<std::string_view> Members;
    // Decides whether a library id follows the member names; the platform's own classes go
    // without.
    bool IsSystem = false;
};

// Good for one call of Write: the ids and known classes belong to one output, which Write moves
// out at the end.
class Writer {
public:
    std::string Write(const Record& root);

private:
    template <class T>
    void Put(T value) {
        // Copies the value as it lies in memory, so T must have exactly the width that the format
        // wants: a BinaryRecord takes one byte, an int32_t four.
        _out.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void PutText(std::string_view text);
    int32_t NewId() { return ++_lastId; }
    // Objects and arrays stand by themselves, one after another; only texts and plain values stand inside others.
    void Refer(int32_t id, std::function<void()> write);

    template <class Describe>
    void BeginObject(const void* classKey, int32_t id, Describe describe);
    void WriteObject(const ClassInfo& info, const void* object, int32_t id);
    void WriteValue(const FieldType& type, const void* value);
    void WriteRecord(const Record* record);
    void WriteEnumeration(const FieldType& type, const void* value);
    void WriteList(const FieldType& type, const void* list);
    void WriteArray(const FieldType& type, const void* list, int32_t id);
    void BeginArray(BinaryRecord record, int32_t id, int32_t size);
    void WriteMap(const FieldType& type, const void* map);
    void WriteMapObject(const FieldType& type, const void* map, int32_t id);
    void WritePairs(const FieldType& type, const void* map, const std::string& className, int32_t id);

    std::string _out;
    int32_t _lastId = 0;
    int32_t _library = 0;
    // The first object of each class.
    std::unordered_map<const void*, int32_t> _described;
    // Keyed by address: a second pointer to a record leads to the id of the first.
    std::unordered_map<const Record*, int32_t> _written;
    // The function at the front queues more while it runs. A deque allows that, as push_back
    // leaves references to its elements valid.
    std::deque<std::function<void()>> _later;
};

std::string Writer::Write(const Record& root) {
    // Taken first, because the header names the root before the root is written. The root gets 1
    // and the library 2.
    int32_t id = NewId();
    Put(BinaryRecord::Header);
    for (int32_t number : {id, -1, 1, 0})  // the root, no call, version 1.0
        Put(number);
    _library = NewId();
    Put(BinaryRecord::Library);
    Put(_library);
    PutText(LibraryName);
    WriteObject(root.GetClass(), &root, id);
    for (; !_later.empty(); _later.pop_front())
        _later.front()();
    Put(BinaryRecord::End);
    return std::move(_out);
}

void Writer::PutText(std::string_view text) {
    size_t length = text.size();
    // The low seven bits go first, with the top bit set while more follow: 300 becomes 0xAC, then
    // 0x02.
    for (; length >= 0x80; length >>= 7)
        Put(static_cast<uint8_t>(length | 0x80));
    Put(static_cast<uint8_t>(length));
    _out += text;
}

void Writer::Refer(int32_t id, std::function<void()> write) {
    Put(BinaryRecord::Reference);
    Put(id);
    // An empty function means that the body is already written or queued.
    if (write)
        _later.push_back(std::move(write));
}

template <class Describe>
void Writer::BeginObject(const void* classKey, int32_t id, Describe describe) {
    // The first object's id also serves as the id of the description, so later objects give their
    // own id and then that one.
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
    // One list supplies both names and values, which keeps them in step: a value carries no name
    // and is known by its position.
    std::vector<const Field*> fields = FieldsOf(info);
    BeginObject(&info, id, [&] {
        ClassDescription description{StoredClassName(info)};
        for (const Field* field : fields)
            description.Members.push_back(field->Name);
        return description;
    });
    for (const Field* field : fields)
        WriteValue(*field->Type, field->In(object));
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
            // Each text uses up an id, and equal texts are written out again each time.
            Put(NewId());
            return PutText(text);
        }
        case FieldKind::Enumeration:
            return WriteEnumeration(type, value);
        case FieldKind::Record: {
            int32_t id = NewId();
            return Refer(id, [=, this, &type] { WriteObject(type.Class(), value, id); });
        }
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
    // Enters the id that the next NewId will return, so nothing may take an id in between: with
    // _lastId at 7, both are 8. The entry exists before the body is written, so records that point
    // at each other end in references instead of an endless queue.
    auto [known, isNew] = _written.try_emplace(record, _lastId + 1);
    if (!isNew)
        return Refer(known->second, nullptr);
    int32_t id = NewId();
    Refer(id, [=, this] { WriteObject(record->GetClass(), record, id); });
}

// The platform knows enumerations as classes with one member, and plain values have negative numbers.
void Writer::WriteEnumeration(const FieldType& type, const void* value) {
    // The bytes are copied as they are, and another width would shift everything after them.
    if (type.Size != sizeof(int32_t))
        throw std::logic_error("Enumerations of content have 32 bits");
    // Stands in place, not in the queue. The shared counter keeps the number unique: after 7 it is
    // -8.
    BeginObject(&type.Enumeration(), -NewId(),
                [&] { return ClassDescription{NameOf(type), {BinaryNames::EnumerationValue}}; });
    _out.append(static_cast<const char*>(value), type.Size);
}

void Writer::WriteList(const FieldType& type, const void* list) {
    auto size = static_cast<int32_t>(type.List->Size(list));
    if (size == 0)
        return Put(BinaryRecord::None);
    int32_t id = NewId();
    // Only a list of fixed length is an array of its own.
    if (type.Size != sizeof(std::vector<char>))
        return Refer(id, [=, this, &type] { WriteArray(type, list, id); });
    Refer(id, [=, this, &type] {
        // The list's FieldType is the key, so lists that share it share one description.
        BeginObject(&type, id, [&] {
            return ClassDescription{
                NameOfCollection(BinaryNames::List, {type.Element}), {"_items", "_size", "_version"}, true};
        });
        // The values follow the order of the names above: a reference to the items, the size, and
        // 0 as the version. The items are an array with an id of its own.
        int32_t items = NewId();
        Refer(items, [=, this, &type] { WriteArray(type, list, items); });
        Put(size);
        Put(int32_t{0});
    });
}

void Writer::WriteArray(const FieldType& type, const void* list, int32_t id) {
    const FieldType& element = *type.Element;
    auto size = static_cast<int32_t>(type.List->Size(list));
    const char* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(list)));
    if (IsPrimitive(element)) {
        BeginArray(BinaryRecord::PrimitiveArray, id, size);
        Put(PrimitiveOf(element));
        // Numbers go out as one block: three of 4 bytes make 12 bytes.
        _out.append(entry, static_cast<size_t>(size) * element.Size);
        return;
    }
    bool isOfTexts = element.Kind == FieldKind::Text;
    BeginArray(isOfTexts ? BinaryRecord::TextArray : BinaryRecord::Array, id, size);
    // A TextArray implies what it holds, but an Array must state it before its first entry.
    if (!isOfTexts) {
        Put(BinaryType::Class);
        PutText(NameOf(element));
        Put(_library);
    }
    for (int32_t i = 0; i < size; i++, entry += element.Size)
        WriteValue(element, entry);
}

void Writer::BeginArray(BinaryRecord record, int32_t id, int32_t size) {
    Put(record);
    Put(id);
    // Only an Array records its shape, between id and length. The type of its entries comes after
    // the length and is left to the caller.
    if (record == BinaryRecord::Array) {
        Put(uint8_t{0});  // it has one dimension
        Put(int32_t{1});
    }
    Put(size);
}

void Writer::WriteMap(const FieldType& type, const void* map) {
    if (type.Map->Size(map) == 0)
        return Put(BinaryRecord::None);
    int32_t id = NewId();
    Refer(id, [=, this, &type] { WriteMapObject(type, map, id); });
}

// The platform lets this class choose its members, so their types are recorded too.
void Writer::WriteMapObject(const FieldType& type, const void* map, int32_t id) {
    std::string pair = NameOfCollection(BinaryNames::Pair, {type.Key, type.Element});
    auto size = static_cast<int32_t>(type.Map->Size(map));
    // Bypasses BeginObject, which records no member types, so each map repeats this description.
    // The map's FieldType thus remains free as the key for the class of its pairs.
    Put(BinaryRecord::SystemClassWithTypes);
    Put(id);
    PutText(NameOfCollection(BinaryNames::Map, {type.Key, type.Element}));
    Put(int32_t{4});
    for (std::string_view member : {"Version", "Comparer", "HashSize", "KeyValuePairs"})
        PutText(member);
    for (BinaryType member :
         {BinaryType::Primitive, BinaryType::Object, BinaryType::Primitive, BinaryType::SystemClass})
        Put(member);
    // Details of the member types, in the order of the members: Int32 for Version, nothing for
    // Comparer, Int32 for HashSize and a class name for KeyValuePairs.
    Put(BinaryPrimitive::Int32);
    Put(BinaryPrimitive::Int32);
    PutText(pair + "[]");

    // The values in the same order; HashSize receives the number of entries.
    Put(int32_t{0});
    Put(BinaryRecord::None);
    Put(size);
    int32_t pairs = NewId();
    // The name is captured by value, since this method has returned by the time the pairs are
    // written.
    Refer(pairs, [=, this, &type] { WritePairs(type, map, pair, pairs); });
}

void Writer::WritePairs(const FieldType& type, const void* map, const std::string& className, int32_t id) {
    BeginArray(BinaryRecord::Array, id, static_cast<int32_t>(type.Map->Size(map)));
    Put(BinaryType::SystemClass);
    PutText(className);
    type.Map->ForEach(map, [&](const void* key, const void* value) {
        // Pairs stand inside the array under negative numbers. The first describes the class, the
        // others point back to it.
        BeginObject(&type, -NewId(), [&] { return ClassDescription{className, {"key", "value"}, true}; });
        WriteValue(*type.Key, key);
        WriteValue(*type.Element, value);
    });
}

}  // namespace

std::string WriteBinaryForm(const Record& root) {
    return Writer().Write(root);
}
