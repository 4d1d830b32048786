#pragma once

#include <string>

#include "services/core/ResultCode.h"

// What the player reads when a call has failed.
namespace ErrorLocMappings {

// The key of a text. Empty: the code has none of its own.
std::string GetLocKey(ResultCode resultCode);
// The key of the text that is meant for this platform.
inline std::string GetNsoErrorKey(const std::string& errorKey) {
    return errorKey + ".android";
}

}  // namespace ErrorLocMappings
