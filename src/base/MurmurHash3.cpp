/*
 * Computes the 32-bit Murmur3 hash with a fixed seed, putting blocks together byte by byte so that
 * the byte order of the machine does not matter.
 */
#include "base/MurmurHash3.h"

#include <bit>
#include <istream>
#include <iterator>
#include <string>

static constexpr uint32_t Seed = 144;

static uint32_t Scramble(uint32_t block) {
    return std::rotl(block * 0xCC9E2D51, 15) * 0x1B873593;
}

static uint32_t ReadLittleEndian(std::string_view bytes) {
    uint32_t block = 0;
    for (size_t i = 0; i < bytes.size(); i++)
        block |= uint32_t{static_cast<uint8_t>(bytes[i])} << (8 * i);
    return block;
}

int32_t MurmurHash3::Hash(std::string_view text) {
    uint32_t hash = Seed;
    size_t tail = text.size() / 4 * 4;
    for (size_t i = 0; i < tail; i += 4)
        hash = std::rotl(hash ^ Scramble(ReadLittleEndian(text.substr(i, 4))), 13) * 5 + 0xE6546B64;
    // The last 0 to 3 bytes. With none left the block is 0, which scrambles to 0 and changes
    // nothing.
    hash ^= Scramble(ReadLittleEndian(text.substr(tail)));

    // Tells apart texts that differ only in zero bytes at the end.
    hash ^= static_cast<uint32_t>(text.size());
    hash = (hash ^ (hash >> 16)) * 0x85EBCA6B;
    hash = (hash ^ (hash >> 13)) * 0xC2B2AE35;
    return static_cast<int32_t>(hash ^ (hash >> 16));
}

int32_t MurmurHash3::Hash(std::istream& stream) {
    return Hash(std::string(std::istreambuf_iterator<char>(stream), {}));
}
