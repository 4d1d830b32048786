#pragma once

#include <vector>

#include "config/binary/BinaryClasses.h"

// The objects of one stored content. They refer to each other by numbers, also to later ones, so all are found before
// any is read.
class BinaryObjects {
public:
    // Passes over all records, from the first to the last.
    BinaryObjects(BinaryCursor& cursor, BinaryClasses& classes, size_t byteCount);

    size_t Find(int32_t id) const;
    // More than one thing refers to it.
    bool IsShared(int32_t id) const { return _places[static_cast<size_t>(id)] & Shared; }

    void PassMember(const BinaryMember& member);

private:
    static constexpr uint32_t Referred = uint32_t{1} << 30;
    static constexpr uint32_t Shared = uint32_t{1} << 31;
    static constexpr uint32_t Begin = Referred - 1;

    void PassObject(BinaryRecord record);
    void PassValue();
    void PassReference();
    void Register(int32_t id, size_t begin);
    uint32_t& PlaceOf(int32_t id);

    BinaryCursor& _cursor;
    BinaryClasses& _classes;
    size_t _mostObjects;
    // The index is an object's number. The lower bits tell where it begins, the upper two how many refer to it.
    std::vector<uint32_t> _places;
};
