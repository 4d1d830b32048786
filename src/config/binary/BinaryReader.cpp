#include "config/binary/BinaryReader.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <limits>
#include <stdexcept>
#include <unordered_map>

#include "base/Text.h"
#include "base/Values.h"
#include "config/binary/BinaryRecords.h"

namespace {

constexpr int MostDepth = 200;
constexpr size_t MostBytes = size_t{1} << 30;
// Real content takes about half of this.
constexpr size_t MemoryPerByte = 8;
constexpr size_t MemoryForFewBytes = size_t{1} << 20;
// Objects are numbered one after another, and none takes less.
constexpr size_t FewestBytesOfObject = 6;
// Content has far fewer.
constexpr size_t MostClasses = 5000;
constexpr size_t MostMembers = 1000;

// One member of a class as the bytes have it.
struct Member {
    enum class What : uint8_t { Bytes, Flag, Value, UnwantedBytes, UnwantedValue } Is;
    uint32_t Size = 0;
    uint32_t Offset = 0;
    const FieldType* Type = nullptr;
};

// How to read the objects of one class, found out once.
struct Layout {
    enum class Shape : uint8_t { Content, List, Map, Pair, Enumeration, Other } Is = Shape::Other;
    const ClassInfo* Info = nullptr;
    std::vector<Member> Members;
    // Behind the description, which only the first object has.
    size_t FirstMembers = 0;
};
using enum Layout::Shape;
using enum Member::What;

// A member as its class describes it.
struct MemberName {
    std::string_view Name;
    // 0 for a value with a record of its own; none when only the class knows.
    std::optional<size_t> Size;
};

constexpr size_t AllEntries = std::numeric_limits<size_t>::max();

bool IsArray(BinaryRecord record) {
    return record == BinaryRecord::Array ||
           (record >= BinaryRecord::PrimitiveArray && record <= BinaryRecord::TextArray);
}

size_t MemoryOf(const ClassInfo& info, const void* object);

// Beyond the value itself.
size_t MemoryBehind(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Record:
            return MemoryOf(type.Class(), value) - type.Size;
        case FieldKind::Pointer: {
            const Record* record = type.Pointer->Get(value);
            return record ? MemoryOf(record->GetClass(), record) : 0;
        }
        case FieldKind::List: {
            auto* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(value)));
            size_t memory = 0;
            for (size_t left = type.List->Size(value); left > 0; left--, entry += type.Element->Size)
                memory += type.Element->Size + MemoryBehind(*type.Element, entry);
            return memory;
        }
        default:
            return 0;
    }
}

size_t MemoryOf(const ClassInfo& info, const void* object) {
    size_t memory = info.Size();
    for (const Field& field : info.Fields())
        memory += MemoryBehind(*field.Type, field.In(object));
    return memory;
}

// The types between the brackets of "Pair`2[[System.Int32, mscorlib],[System.String, mscorlib]]".
size_t SizeOfArgument(std::string_view className, size_t place) {
    constexpr std::pair<std::string_view, BinaryPrimitive> Numbers[] = {
        {"System.Boolean", BinaryPrimitive::Bool},  {"System.Byte", BinaryPrimitive::Byte},
        {"System.SByte", BinaryPrimitive::SByte},   {"System.Int16", BinaryPrimitive::Int16},
        {"System.UInt16", BinaryPrimitive::UInt16}, {"System.Int32", BinaryPrimitive::Int32},
        {"System.UInt32", BinaryPrimitive::UInt32}, {"System.Int64", BinaryPrimitive::Int64},
        {"System.UInt64", BinaryPrimitive::UInt64}, {"System.Single", BinaryPrimitive::Single},
        {"System.Double", BinaryPrimitive::Double}};
    std::string_view mark = place == 0 ? "[[" : "],[";
    size_t start = std::min(className.find(mark), className.size() - mark.size()) + mark.size();
    std::string_view name = className.substr(start, className.find_first_of(",]", start) - start);
    auto found = std::ranges::find(Numbers, name, &std::pair<std::string_view, BinaryPrimitive>::first);
    return found == std::end(Numbers) ? 0 : SizeOf(found->second);
}

class Reader {
public:
    explicit Reader(std::string_view bytes);
    void ReadRoot(const FieldType& type, void* pointer);

private:
    // A complete record, which others may share. One that holds itself is therefore never found.
    struct MadeRecord {
        size_t Begin;
        size_t End;
        Ptr<Record> Made;
    };
    struct ArrayHead {
        int32_t Id;
        size_t Length;
        std::optional<BinaryPrimitive> Primitive;
    };
    class Nesting;

    [[noreturn]] void Fail(const std::string& what) const;
    const char* TakeBytes(size_t count);
    template <class T>
    T Take();
    size_t TakeCount();
    std::string_view TakeText();
    BinaryRecord TakeRecord();

    // Values that nothing refers to have negative numbers.
    uint32_t& PlaceOf(int32_t id);
    const MadeRecord* FindMade(int32_t id);
    int32_t TakeObject();
    size_t FindObject(int32_t id);
    void FindAllObjects();

    const Layout& TakeClass(BinaryRecord record, int32_t& id);
    void Describe(BinaryRecord record, Layout& layout);
    std::vector<MemberName> TakeMemberNames(BinaryRecord record);
    std::optional<BinaryPrimitive> TakeType(BinaryType type);
    void DescribeContent(const std::vector<MemberName>& names, Layout& layout);
    void DescribeCollection(std::string_view className, const std::vector<MemberName>& names, Layout& layout);

    void Read(const FieldType& type, void* value);
    void ReadReference(const FieldType& type, void* value);
    void Share(const FieldType& type, void* pointer, const Ptr<Record>& record);
    void ReadNone(const FieldType& type, void* value);
    void ReadObject(const FieldType& type, void* value, BinaryRecord record);
    void ReadText(std::string& text, BinaryRecord record);
    void ReadEnumeration(const FieldType& type, void* value, BinaryRecord record);
    void ReadRecord(const FieldType& type, void* value, BinaryRecord record);
    void ReadPointer(const FieldType& type, void* pointer, BinaryRecord record);
    void ReadMembers(const Layout& layout, void* object);
    void ReadMember(const Member& member, const FieldType& type, void* value);
    void ReadPrimitives(const FieldType& type, void* values, size_t count);

    void ReadList(const FieldType& type, void* list, BinaryRecord record);
    std::optional<size_t> ReadEntriesInPlace(const FieldType& type, void* list);
    size_t FollowEntries(const FieldType& type, void* list, size_t size);
    void CheckSize(size_t size, size_t length) const;
    ArrayHead TakeArray(BinaryRecord record);
    size_t ReadEntries(const FieldType& type, void* list, const ArrayHead& array, size_t most);
    void ReadMap(const FieldType& type, void* map, BinaryRecord record);
    void ReadPairs(const FieldType& type, void* map);
    template <class Each>
    void ForEachEntry(const ArrayHead& array, Each each);

    void Resize(const FieldType& type, void* list, size_t size);
    size_t MemoryOfEntry(const FieldType& type, void* list);
    void Charge(size_t memory);

    void Pass();
    void PassMember(const Member& member);
    void PassPrimitives(const ArrayHead& array);
    void PassToEnd();

    std::string_view _bytes;
    size_t _at = 0;
    // Where the record begins that was taken last.
    size_t _recordAt = 0;
    size_t _firstRecord = 0;
    int _depth = 0;
    size_t _memoryLeft;
    size_t _entriesLeft;
    bool _knowsAllObjects = false;
    // By number: where the object begins or, with this bit, its place in `_made`; 0 for an unknown one.
    static constexpr uint32_t IsMade = uint32_t{1} << 31;
    std::vector<uint32_t> _objects;
    std::vector<MadeRecord> _made;
    // By the number of the first object.
    std::unordered_map<int32_t, Layout> _layouts;
    std::unordered_map<const void*, size_t> _memoryOf;
};

class Reader::Nesting {
public:
    explicit Nesting(Reader& reader) : _depth(reader._depth) {
        if (_depth == MostDepth)
            reader.Fail("records are nested too deeply; one of them may hold itself");
        ++_depth;
    }
    Nesting(const Nesting&) = delete;
    ~Nesting() { --_depth; }

private:
    int& _depth;
};

Reader::Reader(std::string_view bytes)
    : _bytes(bytes), _memoryLeft(bytes.size() * MemoryPerByte + MemoryForFewBytes), _entriesLeft(bytes.size()) {
    if (bytes.size() > MostBytes)
        Fail("there are too many bytes");
}

void Reader::ReadRoot(const FieldType& type, void* pointer) {
    if (TakeRecord() != BinaryRecord::Header)
        Fail("this is not the shipped form of content");
    auto root = Take<int32_t>();
    TakeBytes(sizeof(int32_t));
    auto version = Take<int32_t>();
    TakeBytes(sizeof(int32_t));
    if (version != 1)
        Fail("this has the unknown version " + std::to_string(version));
    _firstRecord = _at;

    TakeRecord();
    bool comesFirst = Take<int32_t>() == root;
    _at = comesFirst ? _firstRecord : FindObject(root);
    Read(type, pointer);
    // What stands behind the root has to be whole too.
    if (!_knowsAllObjects)
        PassToEnd();
}

void Reader::Fail(const std::string& what) const {
    throw std::runtime_error("At byte " + std::to_string(_at) + ": " + what);
}

const char* Reader::TakeBytes(size_t count) {
    if (count > _bytes.size() - _at)
        Fail("the content ends too early");
    const char* bytes = _bytes.data() + _at;
    _at += count;
    return bytes;
}

template <class T>
T Reader::Take() {
    T value;
    std::memcpy(&value, TakeBytes(sizeof value), sizeof value);
    return value;
}

size_t Reader::TakeCount() {
    auto count = Take<int32_t>();
    if (count < 0)
        Fail("a negative count");
    return static_cast<size_t>(count);
}

std::string_view Reader::TakeText() {
    size_t length = 0;
    for (int shift = 0;; shift += 7) {
        auto part = Take<uint8_t>();
        length |= static_cast<size_t>(part & 0x7F) << shift;
        if (part < 0x80)
            break;
        if (shift == 28)
            Fail("the length of a text is too long");
    }
    return {TakeBytes(length), length};
}

// Libraries may stand before any record and say nothing that matters here.
BinaryRecord Reader::TakeRecord() {
    while (true) {
        _recordAt = _at;
        auto record = Take<BinaryRecord>();
        if (record != BinaryRecord::Library)
            return record;
        TakeBytes(sizeof(int32_t));
        TakeText();
    }
}

uint32_t& Reader::PlaceOf(int32_t id) {
    auto number = static_cast<size_t>(std::abs(int64_t{id}));
    if (number >= _objects.size()) {
        size_t most = _bytes.size() / FewestBytesOfObject + 1;
        if (number > most)
            Fail("there cannot be an object " + std::to_string(id));
        _objects.resize(std::min(number * 2, most) + 1);
    }
    return _objects[number];
}

const Reader::MadeRecord* Reader::FindMade(int32_t id) {
    uint32_t place = PlaceOf(id);
    return place & IsMade ? &_made[place & ~IsMade] : nullptr;
}

int32_t Reader::TakeObject() {
    size_t begin = _recordAt;
    auto id = Take<int32_t>();
    const MadeRecord* made = FindMade(id);
    uint32_t& place = PlaceOf(id);
    if (place != 0 && (made ? made->Begin : place) != begin)
        Fail("there are two objects " + std::to_string(id));
    if (place == 0)
        place = static_cast<uint32_t>(begin);
    return id;
}

size_t Reader::FindObject(int32_t id) {
    if (id > 0 && PlaceOf(id) == 0 && !_knowsAllObjects)
        FindAllObjects();
    if (id <= 0 || PlaceOf(id) == 0)
        Fail("there is no object " + std::to_string(id));
    const MadeRecord* made = FindMade(id);
    return made ? made->Begin : PlaceOf(id);
}

// References may point forwards.
void Reader::FindAllObjects() {
    size_t back = std::exchange(_at, _firstRecord);
    int depth = std::exchange(_depth, 0);
    PassToEnd();
    _at = back;
    _depth = depth;
    _knowsAllObjects = true;
}

const Layout& Reader::TakeClass(BinaryRecord record, int32_t& id) {
    id = TakeObject();
    if (record == BinaryRecord::ClassAgain) {
        auto first = Take<int32_t>();
        auto found = _layouts.find(first);
        if (found == _layouts.end())
            Fail("no object " + std::to_string(first) + " has described its class");
        return found->second;
    }
    if (record < BinaryRecord::SystemClass || record > BinaryRecord::ClassWithTypes)
        Fail("expected an object");
    auto [layout, isNew] = _layouts.try_emplace(id);
    if (!isNew) {
        _at = layout->second.FirstMembers;
    } else {
        if (_layouts.size() > MostClasses)
            Fail("there are too many classes");
        Describe(record, layout->second);
        layout->second.FirstMembers = _at;
    }
    return layout->second;
}

void Reader::Describe(BinaryRecord record, Layout& layout) {
    std::string name(TakeText());
    std::vector<MemberName> members = TakeMemberNames(record);
    if (record == BinaryRecord::Class || record == BinaryRecord::ClassWithTypes)
        TakeBytes(sizeof(int32_t));

    if (members.size() == 1 && members[0].Name == BinaryNames::EnumerationValue) {
        layout.Is = Enumeration;
        layout.Members = {{Bytes, sizeof(int32_t)}};
        if (members[0].Size.value_or(sizeof(int32_t)) != sizeof(int32_t))
            Fail(name + " is an enumeration of an unknown size");
        return;
    }
    std::ranges::replace(name, '+', '.');
    layout.Info = ClassInfo::Find(name);
    if (layout.Info) {
        layout.Is = Content;
        DescribeContent(members, layout);
    } else {
        DescribeCollection(name, members, layout);
    }
}

std::vector<MemberName> Reader::TakeMemberNames(BinaryRecord record) {
    size_t count = TakeCount();
    if (count > MostMembers)
        Fail("a class has too many members");
    std::vector<MemberName> members(count);
    for (MemberName& member : members)
        member.Name = TakeText();
    if (record != BinaryRecord::SystemClassWithTypes && record != BinaryRecord::ClassWithTypes)
        return members;
    const char* types = TakeBytes(count);
    for (size_t i = 0; i < count; i++) {
        auto primitive = TakeType(static_cast<BinaryType>(types[i]));
        members[i].Size = primitive ? SizeOf(*primitive) : 0;
        if (primitive && members[i].Size == 0)
            Fail("a number of an unknown kind");
    }
    return members;
}

// Answers the kind of a plain number; anything else shows in its own record.
std::optional<BinaryPrimitive> Reader::TakeType(BinaryType type) {
    switch (type) {
        case BinaryType::Primitive:
            return Take<BinaryPrimitive>();
        case BinaryType::PrimitiveArray:
            TakeBytes(sizeof(BinaryPrimitive));
            return std::nullopt;
        case BinaryType::SystemClass:
            TakeText();
            return std::nullopt;
        case BinaryType::Class:
            TakeText();
            TakeBytes(sizeof(int32_t));
            return std::nullopt;
        default:
            return std::nullopt;
    }
}

void Reader::DescribeContent(const std::vector<MemberName>& names, Layout& layout) {
    for (const MemberName& name : names) {
        const Field* field = layout.Info->FindField(name.Name);
        if (!field && !name.Size)
            Fail(layout.Info->Name() + " has no field " + std::string(name.Name));
        size_t size = !field ? *name.Size : IsPrimitive(*field->Type) ? field->Type->Size : 0;
        if (size != name.Size.value_or(size))
            Fail(layout.Info->Name() + "." + std::string(name.Name) + " is of another type");

        Member member{size ? Bytes : Value, static_cast<uint32_t>(size)};
        if (field && !(field->Flags & NotBinary)) {
            member.Offset = field->Offset;
            member.Type = field->Type;
            if (field->Type->Kind == FieldKind::Bool)
                member.Is = Flag;
        } else {
            member.Is = size ? UnwantedBytes : UnwantedValue;
        }
        // Numbers that also stand side by side in the object are copied at once.
        Member* last = layout.Members.empty() ? nullptr : &layout.Members.back();
        if (member.Is == Bytes && last && last->Is == Bytes && last->Offset + last->Size == member.Offset)
            last->Size += member.Size;
        else
            layout.Members.push_back(member);
    }
}

void Reader::DescribeCollection(std::string_view className, const std::vector<MemberName>& names, Layout& layout) {
    constexpr std::pair<std::string_view, Member> Known[] = {
        {"_items", {Value}},           {"_size", {Bytes, 4}},           {"_version", {UnwantedBytes, 4}},
        {"KeyValuePairs", {Value}},    {"Version", {UnwantedBytes, 4}}, {"HashSize", {UnwantedBytes, 4}},
        {"Comparer", {UnwantedValue}},
    };
    layout.Is = className.starts_with(BinaryNames::List)   ? List
                : className.starts_with(BinaryNames::Map)  ? Map
                : className.starts_with(BinaryNames::Pair) ? Pair
                                                           : Other;
    for (const MemberName& name : names) {
        auto known = std::ranges::find(Known, name.Name, &std::pair<std::string_view, Member>::first);
        Member member{UnwantedValue};
        if (layout.Is == Pair) {
            auto size = static_cast<uint32_t>(SizeOfArgument(className, layout.Members.size()));
            member = {size ? Bytes : Value, size};
        } else if (layout.Is != Other && known != std::end(Known)) {
            member = known->second;
        } else if (name.Size) {
            member = {*name.Size ? UnwantedBytes : UnwantedValue, static_cast<uint32_t>(*name.Size)};
        } else {
            Fail("there is no class " + std::string(className));
        }
        if (name.Size.value_or(member.Size) != member.Size)
            Fail(std::string(className) + "." + std::string(name.Name) + " is of another type");
        layout.Members.push_back(member);
    }
    if (layout.Is == Pair && (names.size() != 2 || names[0].Name != "key"))
        Fail("expected a pair of a key and a value");
}

void Reader::Read(const FieldType& type, void* value) {
    Nesting nesting(*this);
    BinaryRecord record = TakeRecord();
    if (record == BinaryRecord::None)
        ReadNone(type, value);
    else if (record == BinaryRecord::Reference)
        ReadReference(type, value);
    else
        ReadObject(type, value, record);
}

void Reader::ReadReference(const FieldType& type, void* value) {
    auto id = Take<int32_t>();
    size_t begin = FindObject(id);
    if (const MadeRecord* known = FindMade(id); known && type.Kind == FieldKind::Pointer)
        return Share(type, value, known->Made);
    size_t back = std::exchange(_at, begin);
    Read(type, value);
    _at = back;
}

void Reader::Share(const FieldType& type, void* pointer, const Ptr<Record>& record) {
    if (!record->GetClass().Is(type.Class()))
        Fail("expected a " + type.Class().Name() + " instead of a " + record->GetClass().Name());
    type.Pointer->Set(pointer, record.Get());
}

// Texts and lists are empty then, and records keep their defaults: no reader of content tells these from none.
void Reader::ReadNone(const FieldType& type, void* value) {
    if (type.Kind != FieldKind::Record && type.Kind != FieldKind::Enumeration)
        Values::Clear(type, value);
}

void Reader::ReadObject(const FieldType& type, void* value, BinaryRecord record) {
    switch (type.Kind) {
        case FieldKind::Text:
            return ReadText(*static_cast<std::string*>(value), record);
        case FieldKind::Enumeration:
            return ReadEnumeration(type, value, record);
        case FieldKind::Record:
            return ReadRecord(type, value, record);
        case FieldKind::Pointer:
            return ReadPointer(type, value, record);
        case FieldKind::List:
            return ReadList(type, value, record);
        case FieldKind::Map:
            return ReadMap(type, value, record);
        default:
            Fail("a number must not have a record of its own");
    }
}

void Reader::ReadText(std::string& text, BinaryRecord record) {
    if (record != BinaryRecord::Text)
        Fail("expected a text");
    TakeObject();
    std::string_view bytes = TakeText();
    Charge(bytes.size());
    text.assign(bytes);
    if (std::ranges::any_of(bytes, [](char byte) { return byte < 0; }))
        text = Text::MakeValid(std::move(text));
}

void Reader::ReadEnumeration(const FieldType& type, void* value, BinaryRecord record) {
    int32_t id = 0;
    if (TakeClass(record, id).Is != Enumeration || type.Size != sizeof(int32_t))
        Fail("expected a member of " + std::string(type.Enumeration().Name()));
    std::memcpy(value, TakeBytes(sizeof(int32_t)), sizeof(int32_t));
}

void Reader::ReadRecord(const FieldType& type, void* value, BinaryRecord record) {
    int32_t id = 0;
    const Layout& layout = TakeClass(record, id);
    if (layout.Info != &type.Class())
        Fail("expected a " + type.Class().Name());
    ReadMembers(layout, value);
}

void Reader::ReadPointer(const FieldType& type, void* pointer, BinaryRecord record) {
    int32_t id = 0;
    const Layout& layout = TakeClass(record, id);
    size_t begin = _recordAt;
    if (const MadeRecord* known = FindMade(id)) {
        _at = known->End;
        return Share(type, pointer, known->Made);
    }
    if (!layout.Info || !layout.Info->Is(type.Class()))
        Fail("expected a " + type.Class().Name());

    // The one that the constructor has put there will do.
    Ptr<Record> made(type.Pointer->Get(pointer));
    if (!made || &made->GetClass() != layout.Info || made->Uses() != 2) {
        made = layout.Info->CreateRecord();
        if (!made)
            Fail("there are no objects of the class " + layout.Info->Name());
        size_t& memory = _memoryOf[layout.Info];
        if (memory == 0)
            memory = MemoryOf(*layout.Info, made.Get());
        Charge(memory);
        type.Pointer->Set(pointer, made.Get());
    }
    ReadMembers(layout, made.Get());
    PlaceOf(id) = static_cast<uint32_t>(_made.size()) | IsMade;
    _made.push_back({begin, _at, std::move(made)});
}

void Reader::ReadMembers(const Layout& layout, void* object) {
    Charge(layout.Members.size());
    for (const Member& member : layout.Members) {
        void* value = static_cast<char*>(object) + member.Offset;
        switch (member.Is) {
            case Bytes:
                std::memcpy(value, TakeBytes(member.Size), member.Size);
                break;
            case Flag:
                *static_cast<bool*>(value) = *TakeBytes(1) != 0;
                break;
            case Value:
                Read(*member.Type, value);
                break;
            default:
                PassMember(member);
        }
    }
}

void Reader::ReadPrimitives(const FieldType& type, void* values, size_t count) {
    const char* bytes = TakeBytes(count * type.Size);
    if (type.Kind == FieldKind::Bool)
        std::transform(bytes, bytes + count, static_cast<bool*>(values), [](char byte) { return byte != 0; });
    else if (count > 0)
        std::memcpy(values, bytes, count * type.Size);
}

void Reader::ReadList(const FieldType& type, void* list, BinaryRecord record) {
    if (IsArray(record)) {
        ReadEntries(type, list, TakeArray(record), AllEntries);
        return;
    }
    int32_t id = 0;
    const Layout& layout = TakeClass(record, id);
    if (layout.Is != List)
        Fail("expected a list");
    size_t size = 0;
    size_t length = 0;
    size_t laterAt = 0;
    for (const Member& member : layout.Members) {
        if (member.Is == Bytes) {
            size = TakeCount();
        } else if (member.Is != Value) {
            PassMember(member);
        } else if (auto read = ReadEntriesInPlace(type, list)) {
            length = *read;
        } else {
            laterAt = _at;
            Pass();
        }
    }
    if (laterAt != 0) {
        size_t back = std::exchange(_at, laterAt);
        length = FollowEntries(type, list, size);
        _at = back;
    }
    CheckSize(size, length);
    if (size < type.List->Size(list))
        type.List->Resize(list, size);
}

// Nothing when the array is elsewhere, or when runs of none make it longer than the bytes: of these only what belongs
// to the list is kept, and how much that is stands behind them.
std::optional<size_t> Reader::ReadEntriesInPlace(const FieldType& type, void* list) {
    size_t begin = _at;
    BinaryRecord record = TakeRecord();
    if (record == BinaryRecord::None)
        return 0;
    if (IsArray(record)) {
        ArrayHead array = TakeArray(record);
        if (array.Length <= _bytes.size() - _at)
            return ReadEntries(type, list, array, AllEntries);
    }
    _at = begin;
    return std::nullopt;
}

size_t Reader::FollowEntries(const FieldType& type, void* list, size_t size) {
    BinaryRecord record = TakeRecord();
    if (record == BinaryRecord::Reference) {
        _at = FindObject(Take<int32_t>());
        record = TakeRecord();
    }
    if (!IsArray(record))
        Fail("expected the entries of a list");
    ArrayHead array = TakeArray(record);
    CheckSize(size, array.Length);
    return ReadEntries(type, list, array, size);
}

void Reader::CheckSize(size_t size, size_t length) const {
    if (size > length)
        Fail("a list has fewer entries than it says");
}

Reader::ArrayHead Reader::TakeArray(BinaryRecord record) {
    ArrayHead array{.Id = TakeObject()};
    if (record == BinaryRecord::Array) {
        auto shape = Take<uint8_t>();
        if (shape != 0 || Take<int32_t>() != 1)
            Fail("an array must have one dimension that begins at 0");
    }
    array.Length = TakeCount();
    if (record == BinaryRecord::PrimitiveArray)
        array.Primitive = Take<BinaryPrimitive>();
    if (record == BinaryRecord::Array)
        array.Primitive = TakeType(Take<BinaryType>());
    return array;
}

// Answers the length of the array.
size_t Reader::ReadEntries(const FieldType& type, void* list, const ArrayHead& array, size_t most) {
    const FieldType& element = *type.Element;
    size_t kept = std::min(array.Length, most);
    if (array.Primitive) {
        if (!IsPrimitive(element) || PrimitiveOf(element) != *array.Primitive)
            Fail("a list has numbers of another kind");
        if (array.Length > (_bytes.size() - _at) / element.Size)
            Fail("the content ends too early");
        Resize(type, list, kept);
        ReadPrimitives(element, type.List->Data(list), kept);
        TakeBytes((array.Length - kept) * element.Size);
    } else {
        Resize(type, list, kept);
        auto* entries = static_cast<char*>(type.List->Data(list));
        ForEachEntry(array, [&](size_t place) {
            if (place < kept)
                Read(element, entries + place * element.Size);
            else
                Pass();
        });
    }
    return array.Length;
}

// Runs of none are left out.
template <class Each>
void Reader::ForEachEntry(const ArrayHead& array, Each each) {
    for (size_t place = 0; place < array.Length;) {
        size_t begin = _at;
        BinaryRecord record = TakeRecord();
        if (record != BinaryRecord::NoneRun && record != BinaryRecord::ShortNoneRun) {
            _at = begin;
            each(place++);
            continue;
        }
        size_t count = record == BinaryRecord::NoneRun ? TakeCount() : Take<uint8_t>();
        if (count == 0 || count > array.Length - place)
            Fail("a run of empty entries does not fit its array");
        place += count;
    }
}

void Reader::ReadMap(const FieldType& type, void* map, BinaryRecord record) {
    int32_t id = 0;
    const Layout& layout = TakeClass(record, id);
    if (layout.Is != Map)
        Fail("expected a map");
    type.Map->Clear(map);
    for (const Member& member : layout.Members) {
        if (member.Is == Value)
            ReadPairs(type, map);
        else
            PassMember(member);
    }
}

void Reader::ReadPairs(const FieldType& type, void* map) {
    BinaryRecord record = TakeRecord();
    if (record == BinaryRecord::None)
        return;
    if (record == BinaryRecord::Reference) {
        Nesting nesting(*this);
        size_t begin = FindObject(Take<int32_t>());
        size_t back = std::exchange(_at, begin);
        ReadPairs(type, map);
        _at = back;
        return;
    }
    if (!IsArray(record))
        Fail("expected the pairs of a map");
    ArrayHead array = TakeArray(record);
    ForEachEntry(array, [&](size_t) {
        int32_t id = 0;
        const Layout& layout = TakeClass(TakeRecord(), id);
        if (layout.Is != Pair)
            Fail("expected a pair of a key and a value");
        // With room for what finds it again.
        Charge(2 * (type.Key->Size + type.Element->Size) + 64);
        void* value = type.Map->Insert(map, [&](void* key) { ReadMember(layout.Members[0], *type.Key, key); });
        ReadMember(layout.Members[1], *type.Element, value);
    });
}

void Reader::ReadMember(const Member& member, const FieldType& type, void* value) {
    if (member.Size != (IsPrimitive(type) ? type.Size : 0))
        Fail("a map has numbers of another kind");
    if (member.Size != 0)
        ReadPrimitives(type, value, 1);
    else
        Read(type, value);
}

void Reader::Resize(const FieldType& type, void* list, size_t size) {
    if (size > _entriesLeft)
        Fail("lists have more entries than there are bytes");
    _entriesLeft -= size;
    if (size > 0)
        Charge((size - 1) * MemoryOfEntry(type, list));
    type.List->Resize(list, size);
    if (type.List->Size(list) != size)
        Fail("expected " + std::to_string(type.List->Size(list)) + " entries");
}

size_t Reader::MemoryOfEntry(const FieldType& type, void* list) {
    if (type.Element->Kind != FieldKind::Record)
        return type.Element->Size;
    size_t& memory = _memoryOf[type.Element];
    if (memory == 0) {
        type.List->Resize(list, 1);
        memory = MemoryOf(type.Element->Class(), type.List->Data(list));
    }
    return memory;
}

// Members count too: an object that many hold by value is read for each of them, which takes time instead.
void Reader::Charge(size_t memory) {
    if (memory > _memoryLeft)
        Fail("this takes far more memory than content of its length");
    _memoryLeft -= memory;
}

void Reader::Pass() {
    Nesting nesting(*this);
    BinaryRecord record = TakeRecord();
    switch (record) {
        case BinaryRecord::None:
            return;
        case BinaryRecord::Reference:
            TakeBytes(sizeof(int32_t));
            return;
        case BinaryRecord::Primitive: {
            size_t size = SizeOf(Take<BinaryPrimitive>());
            if (size == 0)
                Fail("a number of an unknown kind");
            TakeBytes(size);
            return;
        }
        default:
            break;
    }
    int32_t id = 0;
    if (record == BinaryRecord::Text) {
        id = TakeObject();
        TakeText();
    } else if (IsArray(record)) {
        ArrayHead array = TakeArray(record);
        id = array.Id;
        if (array.Primitive)
            PassPrimitives(array);
        else
            ForEachEntry(array, [&](size_t) { Pass(); });
    } else {
        const Layout& layout = TakeClass(record, id);
        Charge(layout.Members.size());
        for (const Member& member : layout.Members)
            PassMember(member);
    }
}

void Reader::PassPrimitives(const ArrayHead& array) {
    size_t size = SizeOf(*array.Primitive);
    if (size == 0)
        Fail("numbers of an unknown kind");
    if (array.Length > (_bytes.size() - _at) / size)
        Fail("the content ends too early");
    TakeBytes(array.Length * size);
}

void Reader::PassToEnd() {
    while (TakeRecord() != BinaryRecord::End) {
        _at = _recordAt;
        Pass();
    }
}

void Reader::PassMember(const Member& member) {
    if (member.Size != 0)
        TakeBytes(member.Size);
    else
        Pass();
}

}  // namespace

void ReadBinaryForm(std::string_view bytes, const FieldType& type, void* pointer) {
    Reader(bytes).ReadRoot(type, pointer);
}
