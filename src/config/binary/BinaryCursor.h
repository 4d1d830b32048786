#pragma once

#include <cstddef>
#include <cstring>
#include <optional>
#include <string>

#include "config/binary/BinaryRecords.h"

// Takes the parts of records one after another. Every length is checked against the bytes that are left; what does not
// fit throws std::runtime_error.
class BinaryCursor {
public:
    struct Array {
        int32_t Id;
        size_t Length;
        // Set for an array of plain numbers, which follow without records.
        std::optional<BinaryPrimitive> Primitive;
    };
    class Nesting;

    explicit BinaryCursor(std::string_view bytes) : _bytes(bytes) {}

    size_t Place() const { return _at; }
    void GoTo(size_t place) { _at = place; }
    // Where the record begins that was taken last.
    size_t RecordPlace() const { return _recordAt; }
    [[noreturn]] void Fail(const std::string& what) const;

    const char* TakeBytes(size_t count) {
        if (count > _bytes.size() - _at)
            Fail("the content ends too early");
        const char* bytes = _bytes.data() + _at;
        _at += count;
        return bytes;
    }
    template <class T>
    T Take() {
        T value;
        std::memcpy(&value, TakeBytes(sizeof value), sizeof value);
        return value;
    }
    const char* TakePrimitives(size_t count, size_t size);
    size_t TakeCount();
    std::string_view TakeText();

    // Libraries may stand before any record and say nothing that matters here.
    BinaryRecord TakeRecord() {
        while (true) {
            _recordAt = _at;
            auto record = Take<BinaryRecord>();
            if (record != BinaryRecord::Library)
                return record;
            PassLibrary();
        }
    }
    Array TakeArray(BinaryRecord record);
    // None for anything but a plain number, because its own record tells what it is.
    std::optional<BinaryPrimitive> TakeType(BinaryType type);

    // Calls `visit` with the index of each entry before `end` that is not empty. The cursor stands in front of it then.
    template <class Visit>
    void ForEachEntry(const Array& array, size_t end, Visit visit) {
        for (size_t index = 0; index < end;) {
            if (size_t run = TakeRun(array.Length - index))
                index += run;
            else
                visit(index++);
        }
    }

private:
    static constexpr int MostDepth = 200;

    void PassLibrary();
    // How many entries in a row are empty; 0 when a record comes next.
    size_t TakeRun(size_t most);

    std::string_view _bytes;
    size_t _at = 0;
    size_t _recordAt = 0;
    int _depth = 0;
};

// Stands in every call that may lead to itself.
class BinaryCursor::Nesting {
public:
    explicit Nesting(BinaryCursor& cursor) : _depth(cursor._depth) {
        if (_depth == MostDepth)
            cursor.Fail("records are nested too deeply; one of them may hold itself");
        ++_depth;
    }
    Nesting(const Nesting&) = delete;
    ~Nesting() { --_depth; }

private:
    int& _depth;
};
