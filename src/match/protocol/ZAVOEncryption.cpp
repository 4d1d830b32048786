/*
 * Encrypts and decrypts messages in place with libsodium, starting the library before its first
 * use.
 */
#include "match/protocol/ZAVOEncryption.h"

#include <sodium.h>

#include <stdexcept>

namespace ZAVOEncryption {

// The header states the sizes itself, so a mismatch with libsodium must stop the build.
static_assert(Key().size() == crypto_secretbox_KEYBYTES);
static_assert(Nonce().size() == crypto_secretbox_NONCEBYTES);
static_assert(TagSize == crypto_secretbox_MACBYTES);

static void EnsureInited() {
    // Runs once, even with several threads; a result of 1 means already started and passes too.
    static const bool inited = sodium_init() >= 0;
    if (!inited)
        throw std::runtime_error("libsodium did not start");
}

Key GenerateKey() {
    EnsureInited();
    Key key;
    randombytes_buf(key.data(), key.size());
    return key;
}

Nonce Encrypt(std::span<uint8_t> text, std::span<uint8_t, TagSize> tag, const Key& key) {
    EnsureInited();
    // Random nonces need no counter: with 24 bytes a repeat is not to be expected.
    Nonce nonce;
    randombytes_buf(nonce.data(), nonce.size());
    crypto_secretbox_detached(text.data(), tag.data(), text.data(), text.size(), nonce.data(), key.data());
    return nonce;
}

bool Decrypt(std::span<uint8_t> text, std::span<const uint8_t, TagSize> tag, const Nonce& nonce, const Key& key) {
    EnsureInited();
    return crypto_secretbox_open_detached(text.data(), text.data(), tag.data(), text.size(), nonce.data(),
                                          key.data()) == 0;
}

}  // namespace ZAVOEncryption
