/*
 * Reads the JSON source folder into a `GameConfiguration`, driven by a table. Each row pairs a
 * path with functions that make a value, empty the section and store the value behind untyped
 * pointers, so one loop in `LoadGameConfiguration` serves sections of different types. A value is
 * stored only if its file was read, so a missing or broken file leaves a single-file section as it
 * was and adds nothing to a folder section. What is derived from the content is made after the
 * loop.
 */
#include "config/loading/SourceForm.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "config/loading/SourceSections.h"

namespace {

using SourceForm::Section;

// The `shared_ptr<void>` still remembers how to destroy a `T`, so callers can own the value
// without knowing its type.
template <class T>
std::shared_ptr<void> NewValue() {
    return std::make_shared<T>();
}

// Takes the field's type out of a pointer to member, so that a row of the table names only the
// member.
template <class Member>
struct SectionType;
template <class T>
struct SectionType<T GameConfiguration::*> {
    using Type = T;
};

template <auto Member>
constexpr Section File(std::string_view path) {
    using T = typename SectionType<decltype(Member)>::Type;
    // `Type`, `NewValue` and the cast in `Put` must all speak of the same `T`, since nothing
    // checks it once the value is a `void*`. `Clear` is null because `Put` overwrites the whole
    // section.
    return {path, &FieldTypeOf<T>::Value, &NewValue<T>, nullptr,
            [](GameConfiguration& config, const void* value) { config.*Member = *static_cast<const T*>(value); }};
}

// The file has a shape of its own.
template <auto Member, auto Convert, class T>
constexpr Section Converted(std::string_view path) {
    // `T` is the shape in the file, so it is what gets made and read; `Convert` is a const method
    // of `T` whose result is assigned to the member.
    return {path, &FieldTypeOf<T>::Value, &NewValue<T>, nullptr, [](GameConfiguration& config, const void* value) {
                config.*Member = (static_cast<const T*>(value)->*Convert)();
            }};
}

// Folder sections grow by appending, so without this a second load would hold each entry twice.
template <auto Member>
void Clear(GameConfiguration& config) {
    (config.*Member).clear();
}

// Each file holds one entry.
template <auto Member>
constexpr Section Folder(std::string_view path) {
    using T = typename SectionType<decltype(Member)>::Type::value_type;
    // `T` is the element type of the list, so one file is parsed as one entry and appended in the
    // order in which the files are found.
    return {path, &FieldTypeOf<T>::Value, &NewValue<T>, &Clear<Member>,
            [](GameConfiguration& config, const void* value) {
                (config.*Member).push_back(*static_cast<const T*>(value));
            }};
}

template <auto Member>
constexpr Section FolderOfLists(std::string_view path) {
    using T = typename SectionType<decltype(Member)>::Type;
    // Here `T` is the whole list type, because each file holds a list. Files with 3 and 4 entries
    // give a section of 7.
    return {path, &FieldTypeOf<T>::Value, &NewValue<T>, &Clear<Member>,
            [](GameConfiguration& config, const void* value) {
                const T& list = *static_cast<const T*>(value);
                (config.*Member).insert((config.*Member).end(), list.begin(), list.end());
            }};
}

using Config = GameConfiguration;

// A path that ends with "/" must go with `Folder` or `FolderOfLists`, and no other path may: the
// slash alone decides whether the loader calls `Clear`, which is null in the other rows.
constexpr Section TheSections[] = {
    File<&Config::Properties>("game_properties.json"),
    File<&Config::CardSharedGraphics>("card_shared_graphics.json"),
    File<&Config::Zones>("game_zones.json"),
    File<&Config::PlayerDefinitions>("player_definition.json"),
    File<&Config::CardDefinitions>("card_definitions.json"),
    Folder<&Config::CardCollection>("CardCollection/"),
    File<&Config::Campaigns>("campaigns.json"),
    File<&Config::Scenarios>("scenarios.json"),
    File<&Config::Doinkers>("doinkers.json"),
    File<&Config::MatchDialogues>("matchdialogues.json"),
    File<&Config::Quests>("quests.json"),
    File<&Config::AiOpponents>("aiopponents.json"),
    File<&Config::CommonAiWeights>("aiweights.json"),
    File<&Config::MenuBackgrounds>("menubackgrounds.json"),
    File<&Config::DeckArt>("deckart.json"),
    File<&Config::Titles>("titles.json"),
    File<&Config::LaneDisplays>("lanedisplays.json"),
    File<&Config::SoloArenaData>("soloarena.json"),
    File<&Config::AvatarCollection>("avatars.json"),
    Folder<&Config::Cinematics>("Cinematics/"),
    File<&Config::CardFxDefaults>("card_fx_defaults.json"),
    File<&Config::CardFxDefinitions>("card_fx_definitions.json"),
    Converted<&Config::CardFxDefinitionLookups, &CardFxLookupData::ConvertToDictionary, CardFxLookupData>(
        SourceForm::VisualEffectsFile),
    File<&Config::CustomDecks>("custom_decks.json"),
    Converted<&Config::LaneTriggers, &SerializableLaneTriggers::ConvertToArray, SerializableLaneTriggers>(
        "lane_triggers.json"),
    File<&Config::BoardVisuals>("board_visuals.json"),
    File<&Config::AudioPlaybackData>("audio_playback_data.json"),
    File<&Config::ContentPackData>("content_pack_data.json"),
    FolderOfLists<&Config::DeckInfo>("Decks/"),
};

// Answers the id for a name that stands where a number is expected, or none if the field takes no
// names. The test is case-sensitive and matches anywhere in the field name: `resourceId` passes by
// its `Id`, `ContentPackIndex` does not.
std::optional<int32_t> IdOfName(std::string_view field, const std::string& name) {
    // In any other field the id would be a senseless amount.
    const bool isId = field.find("Id") != std::string_view::npos || field.find("Hash") != std::string_view::npos;
    return isId ? std::optional(UniqueResourceId::FromName(name).Id) : std::nullopt;
}

}  // namespace

std::vector<std::string> SourceForm::Section::FindFiles(const std::string& root) const {
    std::string path = Files::Join(root, Path);
    // A single file is answered without a look at the disk; `ReadFile` reports it if it is
    // missing. A folder without matching files adds nothing.
    return IsFolder() ? Files::List(path, "*.json") : std::vector{path};
}

std::span<const Section> SourceForm::Sections() {
    return TheSections;
}

Json::ReadOptions SourceForm::Options() {
    return {.NumberOfText = &IdOfName};
}

bool SourceForm::ReadText(std::string_view json, const FieldType& type, void* value) {
    Json::Reader reader(json, {});
    // This reader serves only to detect null, in which case `value` stays untouched. Any other
    // text is read from its start by `ReadValue`.
    if (reader.Next() == Json::Kind::Null) {
        reader.ReadNull();
        reader.End();
        return false;
    }
    Json::ReadValue(type, value, json, Options());
    return true;
}

// Reading fills `value` in place and may throw midway, so after false its content must not be
// used. Both `LoadJSONFile` and `LoadGameConfiguration` discard it.
bool SourceForm::ReadFile(const std::string& path, const FieldType& type, void* value) {
    if (!Files::Exists(path)) {
        Log::Error("Failed to load file " + path);
        return false;
    }
    try {
        auto text = Files::Read(path);
        // Thrown so that an unreadable file takes the same path as a broken one: one log line with
        // the file's name, then false.
        if (!text)
            throw Json::Error("The file cannot be read");
        return ReadText(*text, type, value);
    } catch (const std::exception& error) {
        Log::Error("Exception loading file: " + path + ". Exception: " + error.what());
        return false;
    }
}

std::string GameConfiguration::RootPath() {
    return Files::Join(Files::ContentFolder(), RootAssetPath);
}

std::string GameConfiguration::DerivedPath() {
    return Files::Join(Files::ContentFolder(), DerivedAssetPath);
}

std::string GameConfiguration::BinaryDataPath() {
    return Files::Join(Files::ContentFolder(), BinaryAssetPath);
}

void GameConfiguration::LoadGameConfiguration(const std::string& path) {
    Log::Info("Loading game config from " + path);
    // Set before anything is read, so `EnsureFullConfigurationLoad` does not try again even if
    // files fail.
    _loadedFromJson = true;
    for (const Section& section : SourceForm::Sections()) {
        if (section.IsFolder())
            section.Clear(*this);
        // Decks have one place, wherever the rest is read from.
        for (const std::string& file : section.FindFiles(section.Path == "Decks/" ? RootPath() : path)) {
            // A new value for each file, so nothing of the previous file can remain in it.
            auto value = section.NewValue();
            if (SourceForm::ReadFile(file, *section.Type, value.get()))
                section.Put(*this, value.get());
        }
    }
    // Computed from the name for each deck, which overwrites whatever hash was there. It has to
    // follow the loop, because "Decks/" is filled there.
    for (const Ptr<::DeckInfo>& deck : DeckInfo)
        deck->TypeNameHash = MurmurHash3::Hash(deck->TypeName);
    IndexCards();
}

void GameConfiguration::LoadSourceGameConfiguration() {
    LoadGameConfiguration();
}

void GameConfiguration::EnsureFullConfigurationLoad() {
    if (!_loadedFromJson)
        LoadSourceGameConfiguration();
}
