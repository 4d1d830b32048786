/*
 * Turns login data into JSON text in a block of fixed size and back. The check for size and the
 * writing use the same conversion, so a login that fits can be written.
 */
#include "match/protocol/LoginData.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"

DESCRIBE(LoginData, secretKey, userName);

static std::string ToText(const LoginData& login) {
    return Json::Write(login, {.AsciiOnly = true});
}

bool FitsLoginBlock(const LoginData& login) {
    return ToText(login).size() <= sizeof(LoginBlock);
}

LoginBlock WriteLoginBlock(const LoginData& login) {
    std::string text = ToText(login);
    LoginBlock block = {};
    if (text.size() > block.size())
        throw std::length_error("login data too large " + std::to_string(text.size()));
    // A text of exactly 256 bytes fits and leaves no zero behind it.
    std::ranges::copy(text, block.begin());
    return block;
}

std::optional<LoginData> ReadLoginBlock(const LoginBlock& block) {
    try {
        // The string holds the whole block with its zeros, hence the option to ignore what follows
        // the JSON value.
        return Json::Read<LoginData>(std::string(block.begin(), block.end()), {.IgnoreRest = true});
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}
