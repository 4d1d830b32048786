#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/Routine.h"
#include "services/core/LocalizedLanguage.h"

// The texts of one language by their keys. Each language has two tables: a small one for the time before the sign-on,
// which every client ships, and the main one with all texts, which is content like cards and pictures.
using TextTable = std::unordered_map<std::string, std::string>;

namespace TextTables {

enum class Outcome : uint8_t { Missing, Broken, Read };
struct Result {
    Outcome Outcome = Outcome::Missing;
    TextTable Table;
};

Result ReadLoginTable(LocalizedLanguage language);
// From the bundles. Only while the catalog doesn't know it does a file in the client's own content stand in.
Routine ReadMainTable(LocalizedLanguage language, std::shared_ptr<Result> result);

// Both paths are without extension.
std::string LoginTablePath(LocalizedLanguage language);
std::string MainTablePath(LocalizedLanguage language);

}  // namespace TextTables
