#include "ui/localisation/TextTable.h"

#include "base/Json.h"
#include "base/Log.h"
#include "engine/content/ContentSource.h"
#include "engine/content/Workers.h"

namespace {

constexpr auto LoginTextRoot = "Localization/Text/";
constexpr auto TextRoot = "AppBase/Localization/Text/";

std::string InFolderOf(LocalizedLanguage language) {
    return ToString(language) + "/data";
}

TextTables::Result ReadTable(const ContentSource& source, const std::string& root, const std::string& path) {
    using enum TextTables::Outcome;
    try {
        auto text = source.Read(root, path, ".json");
        if (!text)
            return {Missing, {}};
        return {Read, Json::Read<TextTable>(*text)};
    } catch (const std::exception& error) {
        Log::Error(root + path + ".json: " + error.what() + "; the texts stay as they are");
        return {Broken, {}};
    }
}

}  // namespace

std::string TextTables::LoginTablePath(LocalizedLanguage language) {
    return LoginTextRoot + InFolderOf(language);
}

std::string TextTables::MainTablePath(LocalizedLanguage language) {
    return TextRoot + InFolderOf(language);
}

TextTables::Result TextTables::ReadLoginTable(LocalizedLanguage language) {
    return ReadTable(*ContentSource::Shipped(), LoginTextRoot, InFolderOf(language));
}

Ptr<TextTables::Load> TextTables::BeginMainTable(LocalizedLanguage language) {
    auto load = Make<Load>();
    Workers::Run([state = load->_state, source = ContentSource::Shipped(), path = InFolderOf(language)] {
        state->Result = ReadTable(*source, TextRoot, path);
        state->IsDone = true;
    });
    return load;
}
