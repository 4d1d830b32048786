#pragma once

#include <optional>
#include <string>

#include "base/Files.h"
#include "base/Json.h"

namespace Json {

// None when there is no such file, or only null in it. Throws Error when it can't be read, or as `Read` does.
// In reserve.
template <class T>
std::optional<T> LoadJSONFile(const std::string& path, const ReadOptions& options = {}) {
    if (!Files::Exists(path))
        return std::nullopt;
    const std::optional<std::string> text = Files::Read(path);
    if (!text)
        throw Error("Could not read " + path);
    return Read<std::optional<T>>(*text, options);
}

}  // namespace Json
