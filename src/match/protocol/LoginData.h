#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "base/Fields.h"

// What a client says first on a connection, once and in the clear. The names are those of the JSON text.
struct LoginData {
    DESCRIBED(LoginData)

    // Admits to one seat of one match; never logged.
    std::string secretKey;
    std::string userName;
};

// The JSON text, filled up with zeros.
using LoginBlock = std::array<uint8_t, 256>;

bool FitsLoginBlock(const LoginData& login);
// Throws std::length_error when the text does not fit.
LoginBlock WriteLoginBlock(const LoginData& login);
// None for a block that no client wrote.
std::optional<LoginData> ReadLoginBlock(const LoginBlock& block);
