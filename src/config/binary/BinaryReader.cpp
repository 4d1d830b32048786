/*
 * Fills described C++ values from stored records. Constructing a Reader takes the header and lets
 * BinaryObjects find all objects; ReadRoot then jumps to the root and descends by the kind of each
 * field. A reference moves the cursor to its object and back again, so the surrounding record
 * continues where it stopped. All steps share one cursor and one Budget, which pays for what is
 * created. The first mismatch throws and ends the reading.
 */
#include "config/binary/BinaryReader.h"

#include <algorithm>

#include "base/Text.h"
#include "base/Values.h"
#include "config/binary/BinaryObjects.h"

namespace {

using enum BinaryClass::Shape;
using enum BinaryMember::What;

// Real content takes about half of this.
constexpr size_t MemoryPerByte = 8;
// Granted whatever the length, because the defaults of a record can outweigh its few stored bytes:
// 100 bytes may use 800 + 1048576.
constexpr size_t MemoryForFewBytes = size_t{1} << 20;

// Calls itself through MemoryBehind, which follows the fields of nested records.
size_t MemoryOf(const ClassInfo& info, const void* object);

// The memory that the value holds beyond itself.
size_t MemoryBehind(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Record:
            // A record held by value already lies within the size of its holder, so only what it
            // holds elsewhere is added.
            return MemoryOf(type.Class(), value) - type.Size;
        case FieldKind::Pointer: {
            // The object behind a pointer lies outside its holder and counts in full.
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
        // Texts and maps count nothing here. ReadText and ReadPair charge for their content when
        // it is read.
        default:
            return 0;
    }
}

// Adds what the fields hold elsewhere to the object's own size: 40 bytes with a list of three
// 8-byte numbers make 40 + 24 = 64.
size_t MemoryOf(const ClassInfo& info, const void* object) {
    size_t memory = info.Size();
    for (const Field& field : info.Fields())
        memory += MemoryBehind(*field.Type, field.In(object));
    return memory;
}

// Limits what a file may make the reader create. An object that many hold by value is made for each of them, and runs
// of none are short, so few bytes could ask for a lot.
class Budget {
public:
    explicit Budget(size_t byteCount) : _memory(byteCount * MemoryPerByte + MemoryForFewBytes), _entries(byteCount) {}

    void Charge(const BinaryCursor& cursor, size_t memory) {
        // Compared before subtracting, because the unsigned rest would wrap around to a huge
        // allowance.
        if (memory > _memory)
            cursor.Fail("this takes far more memory than content of its length");
        _memory -= memory;
    }

    // Leaves the list with so many new entries.
    void Resize(const BinaryCursor& cursor, const FieldType& type, void* list, size_t size) {
        // The entries of all lists together may not outnumber the bytes. This comes before the
        // multiplication below, which keeps `size` small there.
        if (size > _entries)
            cursor.Fail("lists have more entries than there are bytes");
        _entries -= size;
        // Charged before the list grows, so a list that is too large fails without being
        // allocated.
        Charge(cursor, size * MemoryOfEntry(type, list));
        // Emptied first, so entries from a constructor are replaced by fresh ones. Entries that
        // are stored as none are not visited later and keep this fresh state.
        type.List->Resize(list, 0);
        type.List->Resize(list, size);
        // Asks for the size again, because a list may keep a length of its own. The message then
        // names that length.
        if (type.List->Size(list) != size)
            cursor.Fail("expected " + std::to_string(type.List->Size(list)) + " entries");
    }

    // The record must be fresh: the first one of a class is measured with its defaults, and the
    // result serves for all later ones. 0 stands for not measured yet.
    void ChargeNew(const BinaryCursor& cursor, const Record& record) {
        size_t& memory = _memoryOf[&record.GetClass()];
        if (memory == 0)
            memory = MemoryOf(record.GetClass(), &record);
        Charge(cursor, memory);
    }

private:
    size_t MemoryOfEntry(const FieldType& type, void* list) {
        if (type.Element->Kind != FieldKind::Record)
            return type.Element->Size;
        size_t& memory = _memoryOf[&type.Element->Class()];
        if (memory == 0) {
            // Makes one default entry just to measure it. Resize empties the list afterwards, so
            // the entry does not remain.
            type.List->Resize(list, 1);
            memory = MemoryOf(type.Element->Class(), type.List->Data(list));
        }
        return memory;
    }

    // What is left for the whole content; nothing is ever given back.
    size_t _memory;
    size_t _entries;
    std::unordered_map<const ClassInfo*, size_t> _memoryOf;
};

class Reader {
public:
    // The root's number is taken with the header, before BinaryObjects passes over the records
    // behind it.
    explicit Reader(std::string_view bytes)
        : _cursor(bytes), _budget(bytes.size()), _root(TakeHeader()), _objects(_cursor, _classes, bytes.size()) {}

    // The root is treated like any reference, so it is found by number and its class is checked on
    // the same path.
    void ReadRoot(const FieldType& type, void* pointer) { ReadReference(type, pointer, _root); }

private:
    int32_t TakeHeader();

    void Read(const FieldType& type, void* value);
    void ReadReference(const FieldType& type, void* value, int32_t id);
    void ReadNone(const FieldType& type, void* value);
    void ReadObject(const FieldType& type, void* value, BinaryRecord record);
    void ReadText(std::string& text, BinaryRecord record);
    void ReadEnumeration(const FieldType& type, void* value, BinaryRecord record);
    void ReadRecord(const FieldType& type, void* value, BinaryRecord record);
    void ReadPointer(const FieldType& type, void* pointer, BinaryRecord record);
    void ReadList(const FieldType& type, void* list, BinaryRecord record);
    void ReadMap(const FieldType& type, void* map, BinaryRecord record);

    const BinaryClass& TakeClass(BinaryRecord record);
    void ReadMembers(const BinaryClass& stored, void* object);
    void PassMember(const BinaryMember& member);
    int32_t TakeArrayReference();
    BinaryCursor::Array GoToArray(int32_t id);
    void ReadEntries(const FieldType& type, void* list, const BinaryCursor::Array& array, size_t size);
    void ReadPrimitives(const FieldType& type, void* values, size_t count);
    void ReadPair(const FieldType& type, void* map);
    void ReadPart(const BinaryMember& part, const FieldType& type, void* value);

    // The order of these members matters, because they are initialised in it: `_root` takes the
    // header from `_cursor`, and `_objects` needs the cursor behind the header and `_classes`
    // already built.
    BinaryCursor _cursor;
    BinaryClasses _classes;
    Budget _budget;
    int32_t _root;
    BinaryObjects _objects;
    // Records that are complete. One that holds itself is therefore never found here.
    std::unordered_map<int32_t, Ptr<Record>> _shared;
};

int32_t Reader::TakeHeader() {
    if (_cursor.TakeRecord() != BinaryRecord::Header)
        _cursor.Fail("this is not the shipped form of content");
    // The root, the header of a call, the version and its minor part.
    auto root = _cursor.Take<int32_t>();
    _cursor.Take<int32_t>();
    auto version = _cursor.Take<int32_t>();
    _cursor.Take<int32_t>();
    if (version != 1)
        _cursor.Fail("this has the unknown version " + std::to_string(version));
    return root;
}

void Reader::Read(const FieldType& type, void* value) {
    // Reading descends through this method, so the limit on depth also ends a record that leads
    // back to itself.
    BinaryCursor::Nesting nesting(_cursor);
    BinaryRecord record = _cursor.TakeRecord();
    if (record == BinaryRecord::None)
        ReadNone(type, value);
    else if (record == BinaryRecord::Reference)
        ReadReference(type, value, _cursor.Take<int32_t>());
    else
        ReadObject(type, value, record);
}

void Reader::ReadReference(const FieldType& type, void* value, int32_t id) {
    size_t begin = _objects.Find(id);
    // Only pointers can share an object. A text, list or record held by value is read anew for
    // each reference to it.
    bool isShared = type.Kind == FieldKind::Pointer && _objects.IsShared(id);
    if (auto known = isShared ? _shared.find(id) : _shared.end(); known != _shared.end()) {
        const ClassInfo& info = known->second->GetClass();
        // The first reference may have asked for a different class, and a known record no longer
        // passes the check in ReadPointer.
        if (!info.Is(type.Class()))
            _cursor.Fail("expected a " + type.Class().Name() + " instead of a " + info.Name());
        return type.Pointer->Set(value, known->second.Get());
    }
    // The place behind the reference, where the surrounding record goes on.
    size_t back = _cursor.Place();
    _cursor.GoTo(begin);
    ReadObject(type, value, _cursor.TakeRecord());
    _cursor.GoTo(back);
    // Entered only after reading, so a reference from within the record to itself descends again
    // until Nesting stops it.
    if (isShared)
        _shared.emplace(id, type.Pointer->Get(value));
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
        // Numbers stand directly in their object or array, so a record in place of one means that
        // the stored class does not fit.
        default:
            _cursor.Fail("a number must not have a record of its own");
    }
}

void Reader::ReadText(std::string& text, BinaryRecord record) {
    if (record != BinaryRecord::Text)
        _cursor.Fail("expected a text");
    // The object's number, which is of no use here because BinaryObjects has already noted it.
    _cursor.Take<int32_t>();
    std::string_view bytes = _cursor.TakeText();
    // Paid before copying. A text that many fields refer to is charged for each copy.
    _budget.Charge(_cursor, bytes.size());
    text.assign(bytes);
    if (std::ranges::any_of(bytes, [](char byte) { return byte < 0; }))
        text = Text::MakeValid(std::move(text));
}

void Reader::ReadEnumeration(const FieldType& type, void* value, BinaryRecord record) {
    // The stored number has four bytes, so a field of another size could not take the copy below.
    if (TakeClass(record).Is != Enumeration || type.Size != sizeof(int32_t))
        _cursor.Fail("expected a member of " + std::string(type.Enumeration().Name()));
    std::memcpy(value, _cursor.TakeBytes(sizeof(int32_t)), sizeof(int32_t));
}

void Reader::ReadRecord(const FieldType& type, void* value, BinaryRecord record) {
    const BinaryClass& stored = TakeClass(record);
    // The class must be exactly the same, because the value has room only for its own class.
    // ReadPointer also accepts derived ones.
    if (stored.Info != &type.Class())
        _cursor.Fail("expected a " + type.Class().Name());
    ReadMembers(stored, value);
}

void Reader::ReadPointer(const FieldType& type, void* pointer, BinaryRecord record) {
    const BinaryClass& stored = TakeClass(record);
    if (!stored.Info || !stored.Info->Is(type.Class()))
        _cursor.Fail("expected a " + type.Class().Name());
    // A record that the constructor has put there is filled, unless it is of another class or somebody shares it.
    Record* present = type.Pointer->Get(pointer);
    if (!present || &present->GetClass() != stored.Info || present->Uses() != 1) {
        Ptr<Record> made = stored.Info->CreateRecord();
        // A class can be described and still give no object, so this is checked before the record
        // is used.
        if (!made)
            _cursor.Fail("there are no objects of the class " + stored.Info->Name());
        // Charged after creation, because measuring needs an object. If it fails, `made` releases
        // the record and the field stays as it was.
        _budget.ChargeNew(_cursor, *made);
        type.Pointer->Set(pointer, made.Get());
        present = made.Get();
    }
    ReadMembers(stored, present);
}

// Must follow directly on the kind of the record. It leaves the cursor at the object's first
// member.
const BinaryClass& Reader::TakeClass(BinaryRecord record) {
    auto id = _cursor.Take<int32_t>();
    return _classes.Take(_cursor, record, id);
}

void Reader::ReadMembers(const BinaryClass& stored, void* object) {
    // The stored order decides what is taken next, while `Offset` decides where it goes, so the
    // two orders may differ.
    for (const BinaryMember& member : stored.Members) {
        void* value = static_cast<char*>(object) + member.Offset;
        switch (member.Is) {
            case Bytes:
                std::memcpy(value, _cursor.TakeBytes(member.Size), member.Size);
                break;
            // Converted instead of copied, because a bool may hold no byte other than 0 or 1.
            case Flag:
                *static_cast<bool*>(value) = *_cursor.TakeBytes(1) != 0;
                break;
            case Value:
                Read(*member.Type, value);
                break;
            // Unwanted members must still be passed over, or the next member would be taken from
            // the wrong place.
            default:
                PassMember(member);
        }
    }
}

// Passing over a member takes time instead of memory. It is charged, too, because an object that is held by value may
// bring it again and again.
void Reader::PassMember(const BinaryMember& member) {
    // The charge is the distance the cursor moves: a member of 30 bytes costs 30. References are
    // not followed here, so the objects behind them cost nothing.
    size_t begin = _cursor.Place();
    _objects.PassMember(member);
    _budget.Charge(_cursor, _cursor.Place() - begin);
}

void Reader::ReadList(const FieldType& type, void* list, BinaryRecord record) {
    // A plain array stands for the list itself. Otherwise the record is a list object that holds a
    // size and refers to its array.
    if (IsArray(record)) {
        BinaryCursor::Array array = _cursor.TakeArray(record);
        return ReadEntries(type, list, array, array.Length);
    }
    const BinaryClass& stored = TakeClass(record);
    if (stored.Is != List)
        _cursor.Fail("expected a list");
    // Both stay 0 if the members bring nothing. GoToArray then gives an empty array, which only
    // fits a size of 0.
    size_t size = 0;
    int32_t entries = 0;
    for (const BinaryMember& member : stored.Members) {
        if (member.Is == Bytes)
            size = _cursor.TakeCount();
        else if (member.Is == Value)
            entries = TakeArrayReference();
        else
            PassMember(member);
    }
    // The array stands elsewhere, so it is read only after the list's own members, and the cursor
    // returns behind them.
    size_t back = _cursor.Place();
    BinaryCursor::Array array = GoToArray(entries);
    // The array may be longer than the list: with 8 entries and a size of 3, the first 3 are read.
    if (size > array.Length)
        _cursor.Fail("a list has fewer entries than it says");
    // Short runs of none can make an array long, so only what belongs to the list is kept.
    ReadEntries(type, list, array, size);
    // Needed even after a complete read, and the cursor may also have stopped in the middle of a
    // longer array.
    _cursor.GoTo(back);
}

void Reader::ReadMap(const FieldType& type, void* map, BinaryRecord record) {
    const BinaryClass& stored = TakeClass(record);
    if (stored.Is != Map)
        _cursor.Fail("expected a map");
    int32_t pairs = 0;
    for (const BinaryMember& member : stored.Members) {
        if (member.Is == Value)
            pairs = TakeArrayReference();
        else
            PassMember(member);
    }
    // Removes pairs that a constructor put there, so only stored ones remain.
    type.Map->Clear(map);
    size_t back = _cursor.Place();
    BinaryCursor::Array array = GoToArray(pairs);
    // Empty entries are skipped and add no pair. Without an array the length is 0 and the map
    // stays empty.
    _cursor.ForEachEntry(array, array.Length, [&](size_t) { ReadPair(type, map); });
    _cursor.GoTo(back);
}

// 0 for none.
int32_t Reader::TakeArrayReference() {
    // Takes only the number. The caller goes to the array once it has finished the members around
    // it.
    BinaryRecord record = _cursor.TakeRecord();
    if (record == BinaryRecord::None)
        return 0;
    if (record != BinaryRecord::Reference)
        _cursor.Fail("an array must stand by itself");
    return _cursor.Take<int32_t>();
}

// Leaves the cursor at the first entry, so callers must save their place before. For 0 it does not
// move and gives an array of length 0.
BinaryCursor::Array Reader::GoToArray(int32_t id) {
    if (id == 0)
        return {};
    _cursor.GoTo(_objects.Find(id));
    BinaryRecord record = _cursor.TakeRecord();
    if (!IsArray(record))
        _cursor.Fail("expected an array");
    return _cursor.TakeArray(record);
}

void Reader::ReadEntries(const FieldType& type, void* list, const BinaryCursor::Array& array, size_t size) {
    const FieldType& element = *type.Element;
    // Plain numbers are copied without conversion, so their kind must match that of the list's
    // entries exactly.
    if (array.Primitive && (!IsPrimitive(element) || PrimitiveOf(element) != *array.Primitive))
        _cursor.Fail("a list has numbers of another kind");
    _budget.Resize(_cursor, type, list, size);
    // Asked for only now, because Resize may move the entries.
    auto* entries = static_cast<char*>(type.List->Data(list));
    if (array.Primitive)
        ReadPrimitives(element, entries, size);
    else
        _cursor.ForEachEntry(array, size, [&](size_t index) { Read(element, entries + index * element.Size); });
}

void Reader::ReadPrimitives(const FieldType& type, void* values, size_t count) {
    // `type.Size` is also the stored size, which the callers check beforehand.
    const char* bytes = _cursor.TakePrimitives(count, type.Size);
    if (type.Kind == FieldKind::Bool)
        std::transform(bytes, bytes + count, static_cast<bool*>(values), [](char byte) { return byte != 0; });
    else if (count > 0)
        std::memcpy(values, bytes, count * type.Size);
}

void Reader::ReadPair(const FieldType& type, void* map) {
    const BinaryClass& stored = TakeClass(_cursor.TakeRecord());
    if (stored.Is != Pair)
        _cursor.Fail("expected a pair of a key and a value");
    // Also pays for what the map needs to find the pair again.
    _budget.Charge(_cursor, 2 * (type.Key->Size + type.Element->Size) + 64);
    // The key is read while Insert runs, which puts it before the value, as the two are stored.
    // The map can thus place the pair by a complete key.
    void* value = type.Map->Insert(map, [&](void* key) { ReadPart(stored.Members[0], *type.Key, key); });
    ReadPart(stored.Members[1], *type.Element, value);
}

void Reader::ReadPart(const BinaryMember& part, const FieldType& type, void* value) {
    // A part with a record of its own has size 0, so a text key must have 0 and a 4-byte number 4.
    // A stored 8-byte number fails for a 4-byte field.
    if (part.Size != (IsPrimitive(type) ? type.Size : 0))
        _cursor.Fail("a map has numbers of another kind");
    // A single number is read like an array of one, so a bool is converted here, too.
    if (part.Size != 0)
        ReadPrimitives(type, value, 1);
    else
        Read(type, value);
}

}  // namespace

// `pointer` must lead to a value of the given type. The Reader lives for this call only, so its
// shared records and budget end with it. After an exception the value may be partly filled.
void ReadBinaryForm(std::string_view bytes, const FieldType& type, void* pointer) {
    Reader(bytes).ReadRoot(type, pointer);
}
