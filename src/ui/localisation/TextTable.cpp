/*
 * Reads the JSON tables of a language from shipped content or from the asset catalog. The login
 * table is read at once, while the main table is a routine that may wait for the catalog and a
 * bundle. Both end in Parse, and the outcome tells a missing table from a broken one.
 */
#include "ui/localisation/TextTable.h"

#include "assets/AssetCatalog.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/content/ContentSource.h"
#include "engine/content/TextAsset.h"

namespace {

using namespace TextTables;

Result Parse(const std::string& text, const std::string& path) {
    try {
        return {Outcome::Read, Json::Read<TextTable>(text)};
    } catch (const Json::Error& error) {
        Log::Error(path + ".json: " + error.what() + "; the texts stay as they are");
        return {Outcome::Broken, {}};
    }
}

Result ReadShipped(const std::string& path) {
    // The last slash parts folder from file: "a/b/data" is read as "a/b", "data" and ".json".
    size_t folder = path.rfind('/');
    auto text = ContentSource::Shipped()->Read({path.substr(0, folder), path.substr(folder + 1), ".json"});
    return text ? Parse(*text, path) : Result();
}

}  // namespace

std::string TextTables::LoginTablePath(LocalizedLanguage language) {
    return "Localization/Text/" + ToString(language) + "/data";
}

std::string TextTables::MainTablePath(LocalizedLanguage language) {
    return "AppBase/Localization/Text/" + ToString(language) + "/data";
}

Result TextTables::ReadLoginTable(LocalizedLanguage language) {
    return ReadShipped(LoginTablePath(language));
}

Routine TextTables::ReadMainTable(LocalizedLanguage language, std::shared_ptr<Result> result) {
    std::string path = MainTablePath(language);
    if (!AssetCatalog::IsReady() || !AssetCatalog::Instance()->Has<TextAsset>(path)) {
        *result = ReadShipped(path);
        // A broken shipped file ends the search too; only a missing one leads on to the catalog.
        if (result->Outcome != Outcome::Missing)
            co_return;
    }

    if (!AssetCatalog::IsReady()) {
        Log::Info("Localization waiting on AssetCatalog load");
        co_await WaitUntil(&AssetCatalog::IsReady);
    }
    AssetCatalog::LoadOperation load = AssetCatalog::Instance()->LoadAssetFromPathAsync<TextAsset>(path);
    if (!load) {
        Log::Error("Could not load asset bundle data: " + path);
        // The caller's result stays untouched here, so it must start as Missing.
        co_return;
    }
    co_await load;
    if (auto text = load->GetAsset<TextAsset>())
        *result = Parse(text->Text, path);
    // The table holds its own strings by now, so the bundle is no longer needed.
    AssetBundleLoadAssetOperation::Unload(load);
}
