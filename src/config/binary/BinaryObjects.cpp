/*
 * Passes once over all records and notes for each numbered object where it begins and whether one
 * or several references lead to it. After that, Find gives a place to jump to, also for objects
 * that stand behind their references. The cursor is shared with the caller and stands behind the
 * end record when the constructor is done.
 */
#include "config/binary/BinaryObjects.h"

#include <algorithm>
#include <cstdlib>

// Objects are numbered one after another, and none takes less.
static constexpr size_t FewestBytesOfObject = 6;

BinaryObjects::BinaryObjects(BinaryCursor& cursor, BinaryClasses& classes, size_t byteCount)
    : _cursor(cursor), _classes(classes), _mostObjects(byteCount / FewestBytesOfObject) {
    // A place has 30 bits in `_places`; a larger one would run into the two reference bits.
    if (byteCount > Begin)
        cursor.Fail("there are too many bytes");
    for (BinaryRecord record = cursor.TakeRecord(); record != BinaryRecord::End; record = cursor.TakeRecord())
        PassObject(record);
}

size_t BinaryObjects::Find(int32_t id) const {
    // 0 means that no object was registered under this number.
    size_t begin = id > 0 && static_cast<size_t>(id) < _places.size() ? _places[static_cast<size_t>(id)] & Begin : 0;
    if (begin == 0)
        _cursor.Fail("there is no object " + std::to_string(id));
    return begin;
}

void BinaryObjects::PassObject(BinaryRecord record) {
    // Asked before anything nested is taken, because each further record changes it.
    size_t begin = _cursor.RecordPlace();
    if (IsArray(record)) {
        BinaryCursor::Array array = _cursor.TakeArray(record);
        Register(array.Id, begin);
        if (array.Primitive)
            _cursor.TakePrimitives(array.Length, SizeOf(*array.Primitive));
        else
            _cursor.ForEachEntry(array, array.Length, [&](size_t) { PassValue(); });
        return;
    }
    auto id = _cursor.Take<int32_t>();
    Register(id, begin);
    if (record == BinaryRecord::Text) {
        _cursor.TakeText();
    } else {
        for (const BinaryMember& member : _classes.Take(_cursor, record, id).Members)
            PassMember(member);
    }
}

void BinaryObjects::PassMember(const BinaryMember& member) {
    if (member.Size != 0)
        _cursor.TakeBytes(member.Size);
    else
        PassValue();
}

void BinaryObjects::PassValue() {
    // Bounds the recursion through PassObject and PassMember.
    BinaryCursor::Nesting nesting(_cursor);
    BinaryRecord record = _cursor.TakeRecord();
    if (record == BinaryRecord::None)
        return;
    if (record == BinaryRecord::Reference)
        PassReference();
    else if (record == BinaryRecord::Primitive)
        _cursor.TakeBytes(SizeOf(*_cursor.TakeType(BinaryType::Primitive)));
    else if (IsArray(record))
        _cursor.Fail("an array must stand by itself");
    else
        PassObject(record);
}

void BinaryObjects::PassReference() {
    uint32_t& place = PlaceOf(_cursor.Take<int32_t>());
    // The first reference sets Referred, the second Shared, and later ones change nothing.
    place |= place & Referred ? Shared : Referred;
}

void BinaryObjects::Register(int32_t id, size_t begin) {
    uint32_t& place = PlaceOf(id);
    // Meeting an object again at the same place is fine: the reader passes over unwanted members a
    // second time.
    if ((place & Begin) == 0)
        place |= static_cast<uint32_t>(begin);
    else if ((place & Begin) != begin)
        _cursor.Fail("there are two objects " + std::to_string(id));
}

// Plain values, to which nothing refers, have negative numbers.
uint32_t& BinaryObjects::PlaceOf(int32_t id) {
    // Widened first, because the lowest int32_t has no positive counterpart.
    auto number = static_cast<size_t>(std::abs(int64_t{id}));
    if (number >= _places.size()) {
        if (number > _mostObjects)
            _cursor.Fail("there cannot be an object " + std::to_string(id));
        // Doubles up to the limit: number 5 makes 11 entries if 100 objects are possible.
        _places.resize(std::min(number * 2, _mostObjects) + 1);
    }
    return _places[number];
}
