/*
 * Names content by the first 16 of the 32 bytes of its SHA-256, and carries such names to and from
 * lowercase hexadecimal text.
 */
#include "engine/content/ContentHash.h"

#include <algorithm>
#include <charconv>

#include <openssl/sha.h>

ContentHash ContentHash::Of(std::string_view content) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const uint8_t*>(content.data()), content.size(), digest.data());
    ContentHash hash;
    std::copy_n(digest.begin(), hash.Bytes.size(), hash.Bytes.begin());
    return hash;
}

std::optional<ContentHash> ContentHash::Parse(std::string_view text) {
    ContentHash hash;
    if (text.size() != 2 * hash.Bytes.size())
        return std::nullopt;
    for (size_t i = 0; i < hash.Bytes.size(); i++) {
        const char* digits = text.data() + 2 * i;
        // Where the parse stops tells whether both digits were good: "4g" stops after one. Capital
        // digits pass, too.
        if (std::from_chars(digits, digits + 2, hash.Bytes[i], 16).ptr != digits + 2)
            return std::nullopt;
    }
    return hash;
}

std::string ContentHash::ToText() const {
    static constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    for (uint8_t byte : Bytes) {
        // The high half comes first, so 10 becomes "0a", as Parse expects.
        text += Digits[byte >> 4];
        text += Digits[byte & 15];
    }
    return text;
}
