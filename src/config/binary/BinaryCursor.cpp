/*
 * Moves one place through the bytes and turns what stands there into numbers, texts and array
 * headings. Each take begins where the last one ended, so calls must follow the stored order.
 * Failures name the byte reached so far.
 */
#include "config/binary/BinaryCursor.h"

#include <stdexcept>

void BinaryCursor::Fail(const std::string& what) const {
    throw std::runtime_error("At byte " + std::to_string(_at) + ": " + what);
}

const char* BinaryCursor::TakePrimitives(size_t count, size_t size) {
    // Division keeps `count * size` from overflowing: with 10 bytes left and a size of 4, at most
    // 2 fit. `size` must not be 0.
    if (count > (_bytes.size() - _at) / size)
        Fail("the content ends too early");
    return TakeBytes(count * size);
}

size_t BinaryCursor::TakeCount() {
    auto count = Take<int32_t>();
    if (count < 0)
        Fail("a negative count");
    return static_cast<size_t>(count);
}

std::string_view BinaryCursor::TakeText() {
    size_t length = 0;
    // Each byte brings seven bits, the lowest first: 0x96 0x01 gives 22 + (1 << 7) = 150. A fifth
    // byte must be the last.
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

void BinaryCursor::PassLibrary() {
    Take<int32_t>();
    TakeText();
}

BinaryCursor::Array BinaryCursor::TakeArray(BinaryRecord record) {
    Array array{.Id = Take<int32_t>()};
    if (record == BinaryRecord::Array) {
        auto shape = Take<uint8_t>();
        if (shape != 0 || Take<int32_t>() != 1)
            Fail("an array must have one dimension that begins at 0");
    }
    array.Length = TakeCount();
    if (record == BinaryRecord::PrimitiveArray)
        array.Primitive = TakeType(BinaryType::Primitive);
    else if (record == BinaryRecord::Array)
        array.Primitive = TakeType(Take<BinaryType>());
    return array;
}

std::optional<BinaryPrimitive> BinaryCursor::TakeType(BinaryType type) {
    switch (type) {
        case BinaryType::Primitive: {
            auto primitive = Take<BinaryPrimitive>();
            if (SizeOf(primitive) == 0)
                Fail("a number of an unknown kind");
            return primitive;
        }
        case BinaryType::PrimitiveArray:
            Take<BinaryPrimitive>();
            return std::nullopt;
        case BinaryType::SystemClass:
            TakeText();
            return std::nullopt;
        case BinaryType::Class:
            TakeText();
            Take<int32_t>();
            return std::nullopt;
        default:
            return std::nullopt;
    }
}

size_t BinaryCursor::TakeRun(size_t most) {
    // Only looks ahead, so a record stays in place for the visitor.
    auto next = _at < _bytes.size() ? static_cast<BinaryRecord>(_bytes[_at]) : BinaryRecord::End;
    if (next != BinaryRecord::NoneRun && next != BinaryRecord::ShortNoneRun)
        return 0;
    Take<BinaryRecord>();
    size_t count = next == BinaryRecord::NoneRun ? TakeCount() : Take<uint8_t>();
    // A run of 0 would look like "a record comes next" to ForEachEntry, though its bytes are
    // already taken.
    if (count == 0 || count > most)
        Fail("a run of empty entries does not fit its array");
    return count;
}
