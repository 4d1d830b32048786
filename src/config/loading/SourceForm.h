#pragma once

#include <memory>
#include <optional>
#include <span>

#include "base/Json.h"
#include "config/GameConfiguration.h"

// The form in which content is written: a folder of JSON files, one or more for each section.
namespace SourceForm {

struct Section {
    // Below the source folder. A name that ends with "/" stands for all "*.json" files below that folder.
    std::string_view Path;
    const FieldType* Type;
    // A new value of what a file holds.
    std::shared_ptr<void> (*NewValue)();
    void (*Clear)(GameConfiguration& config);
    // Replaces the section; files of a folder add to it.
    void (*Put)(GameConfiguration& config, const void* value);

    bool IsFolder() const { return Path.ends_with('/'); }
    std::vector<std::string> FindFiles(const std::string& root) const;
};

// Tells which key stands for which visual effect.
inline constexpr std::string_view VisualEffectsFile = "card_fx_definition_hashes.json";

// In the order in which they are read.
std::span<const Section> Sections();

// Where a whole number is an id, the name of what it means may stand in its place.
Json::ReadOptions Options();

// False for a text that is only null. Throws for a broken one.
bool ReadText(std::string_view json, const FieldType& type, void* value);
// The same for a file. Also false, with a log line, when there is no such file or it is broken.
bool ReadFile(const std::string& path, const FieldType& type, void* value);

template <class T>
std::optional<T> LoadJSONFile(const std::string& path) {
    T value{};
    return ReadFile(path, FieldTypeOf<T>::Value, &value) ? std::optional<T>(std::move(value)) : std::nullopt;
}

// Throws for a broken text.
template <class T>
std::optional<T> LoadJSONString(std::string_view json) {
    T value{};
    return ReadText(json, FieldTypeOf<T>::Value, &value) ? std::optional<T>(std::move(value)) : std::nullopt;
}

}  // namespace SourceForm
