#pragma once

#include <array>
#include <cstdint>
#include <span>

// The encryption of match messages: libsodium's secretbox, in place.
namespace ZAVOEncryption {

using Key = std::array<uint8_t, 32>;
using Nonce = std::array<uint8_t, 24>;
inline constexpr size_t TagSize = 16;

Key GenerateKey();

// Answers a fresh nonce. The tag proves that the text is unchanged and travels with it.
Nonce Encrypt(std::span<uint8_t> text, std::span<uint8_t, TagSize> tag, const Key& key);
// False when key, nonce, tag and text do not belong together; the text is then left as it was.
[[nodiscard]] bool Decrypt(std::span<uint8_t> text, std::span<const uint8_t, TagSize> tag, const Nonce& nonce,
                           const Key& key);

}  // namespace ZAVOEncryption
