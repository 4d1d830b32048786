/*
 * Holds the current language with its two text tables and finds texts, films and spoken lines for
 * it. SetLanguage switches the language and reads the login table at once, then starts a routine
 * that reads the main table, tells the services and refreshes the registered targets. All of this
 * works on one shared state, so a lookup during a load can still meet the main table of the
 * previous language.
 */
#include "ui/localisation/LocalizationManager.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <vector>

#include "assets/LoadingUtilities.h"
#include "audio/SpokenLines.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Plurals.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Device.h"
#include "engine/video/VideoClip.h"
#include "services/core/ServicesManager.h"
#include "ui/localisation/TextTable.h"

namespace {

struct State {
    LocalizedLanguage Language = LocalizedLanguage::en_US;
    // Until the first load has ended.
    bool IsLoading = true;
    // Set only when a player's choice really changes the language, and kept until that load ends,
    // because TellServices decides by it whether to restart.
    bool IsLoadingFromUserAction = false;
    bool HasTriedLoginTable = false;
    // Only the last load counts.
    int32_t Loads = 0;
    // Replaced only by a table that was read; a load that fails leaves the old one in use.
    std::optional<TextTable> MainTable;
    std::optional<TextTable> LoginTable;
    std::vector<Ref<ILocalizeTarget>> Targets;
};
ClassWide<State> state;

// The constant exists for its initialiser, which hands these functions to SpokenLines before any
// of them is asked for through it.
const bool answersSounds = [] {
    SpokenLines::IsLoading = &LocalizationManager::IsLoading;
    SpokenLines::GetAudio = &LocalizationManager::GetAudio;
    SpokenLines::GetArenaVOAudio = &LocalizationManager::GetArenaVOAudio;
    return true;
}();

// The main table comes first, so its text wins when both have the key. The pointer leads into the
// table and is good only until that is replaced or cleared, so callers copy the text at once.
const std::string* FindText(const std::string& key) {
    for (const auto* table : {&state->MainTable, &state->LoginTable}) {
        if (!*table)
            continue;
        auto found = (*table)->find(key);
        if (found != (*table)->end())
            return &found->second;
    }
    if (!state->MainTable && !state->LoginTable)
        Log::Error("No localization data loaded.");
    return nullptr;
}

// The culture of the current language; `table` is for the log.
std::string CultureNameOr(std::string_view otherwise, std::string_view table) {
    std::string name = LocalizationManager::GetCultureName(state->Language);
    if (!name.empty())
        return name;
    Log::Error(Format("LocalizedLanguage({0}) missing from {1}", state->Language, table));
    return std::string(otherwise);
}

void LoadLoginTable() {
    TextTables::Result result = TextTables::ReadLoginTable(state->Language);
    // Set whatever the outcome: it tells that the attempt is over, not that there are texts.
    state->HasTriedLoginTable = true;
    if (result.Outcome == TextTables::Outcome::Read)
        state->LoginTable = std::move(result.Table);
    else if (result.Outcome == TextTables::Outcome::Missing)
        Log::Error("Could not load login text from Resources: " + TextTables::LoginTablePath(state->Language));
}

void EndLoad() {
    state->IsLoading = false;
    state->IsLoadingFromUserAction = false;
}

// Answers whether the client starts anew, because the backend's language has changed by the player's choice.
bool TellServices() {
    auto services = ServicesManager::Instance();
    if (!services)
        return false;
    LanguageCode code = LocalizationManager::GetCurrentLanguageForServices();
    // Has to be worked out before SetCurrentLanguage, after which the two codes would be equal.
    // Cultures that share their first two letters, such as "es-ES" and "es-MX", have one code, so
    // changing between them needs no restart.
    bool startsAnew = state->IsLoadingFromUserAction && code != services->CurrentLanguage();
    if (startsAnew)
        ServicesManager::RebootApplication();
    services->SetCurrentLanguage(code, ToString(state->Language));
    return startsAnew;
}

void Speak(LocalizedLanguage language) {
    // The language comes first, because both calls below read it from the state.
    state->Language = language;
    Plurals::SetLanguage(LocalizationManager::CurrentLanguageCode());
    LoadLoginTable();
}

Routine LoadMainTable() {
    int32_t load = ++state->Loads;
    auto result = std::make_shared<TextTables::Result>();
    co_await TextTables::ReadMainTable(state->Language, result);
    // A newer load has begun during the wait. If load 1 comes back when Loads is 2, its table is
    // dropped, and IsLoading stays true until load 2 ends.
    if (load != state->Loads)
        co_return;
    // The services and the targets are not told in this case; the former main table stays.
    if (result->Outcome == TextTables::Outcome::Broken) {
        EndLoad();
        co_return;
    }
    if (result->Outcome == TextTables::Outcome::Read)
        state->MainTable = std::move(result->Table);
    else
        // No restart for a language whose texts could not be loaded.
        state->IsLoadingFromUserAction = false;
    // After a restart has been asked for, the targets are not refreshed. EndLoad comes last, since
    // TellServices still needs the flag that it resets.
    if (!TellServices())
        LocalizationManager::UpdateObjects();
    EndLoad();
}

}  // namespace

ClassWide<Event<>> LocalizationManager::OnDebugLanguageChanged;

// --- Texts ---

std::string LocalizationManager::GetText(const std::string& key) {
    if (key.empty())
        return key;
    if (const std::string* text = FindText(key))
        return *text;
    // With no table at all FindText has already logged an error, so a miss is logged once.
    if (state->MainTable || state->LoginTable)
        Log::Error("Key not found: " + key);
    return key;
}

bool LocalizationManager::TryGetText(const std::string& key, std::string& text) {
    // Unlike GetText, a missing key is not logged here as long as a table is loaded, and the
    // caller gets an empty text instead of the key.
    const std::string* found = key.empty() ? nullptr : FindText(key);
    text = found ? *found : "";
    return found;
}

// --- The language ---

void LocalizationManager::Initialize(LocalizedLanguage language) {
    // Enough for the login texts. IsLoading stays true until a load started by SetLanguage has
    // ended.
    Speak(language);
}

void LocalizationManager::SetLanguage(LocalizedLanguage language, bool isUserInitiated) {
    // The same language again only reads the main table anew, and keeps the player's mark of a
    // change that is still loading.
    if (language != state->Language) {
        Speak(language);
        state->IsLoadingFromUserAction = isUserInitiated;
    }
    state->IsLoading = true;
    CoroutineHandler::Start(LoadMainTable());
}

bool LocalizationManager::IsLoading() {
    return state->IsLoading;
}

bool LocalizationManager::IsLoginTextDataLoadAttemptCompleted() {
    return state->HasTriedLoginTable;
}

bool LocalizationManager::HasMainTable() {
    return state->MainTable.has_value();
}

void LocalizationManager::ClearData() {
    // Empties the table but keeps it, so HasMainTable stays true and lookups go on to the login
    // table.
    if (state->MainTable)
        state->MainTable->clear();
}

LocalizedLanguage LocalizationManager::CurrentLanguage() {
    return state->Language;
}

std::string LocalizationManager::CurrentLanguageCode() {
    return CultureNameOr("en", "_languageCodeLookup").substr(0, 2);
}

std::string LocalizationManager::CurrentCultureName() {
    return CultureNameOr("en-US", "_cultureNameLookup");
}

std::string LocalizationManager::GetCultureName(LocalizedLanguage language) {
    auto row = std::ranges::find(LanguageRows, language, &LanguageRow::Language);
    return std::string(row != std::end(LanguageRows) ? row->CultureName : "");
}

LanguageCode LocalizationManager::GetCurrentLanguageForServices() {
    // Each culture in LanguageRows needs a LanguageCode named by its first two letters, "en" for
    // "en-US", because the result is dereferenced.
    return *ParseEnum<LanguageCode>(CultureNameOr("en", "_servicesLanguageCodeLookup").substr(0, 2));
}

LocalizedLanguage LocalizationManager::GetSystemDefaultLanguage() {
    return FindLocalizedLanguageForOrvoLauncher(Device::Language().substr(0, 2));
}

LocalizedLanguage LocalizationManager::FindLocalizedLanguageForOrvoLauncher(std::string_view tag) {
    // Comes before the search, which compares two letters and would never match this tag. Any
    // other tag must be cut to two letters by the caller: "fr-FR" finds no row and gives en_US.
    if (tag == "es-419")
        return LocalizedLanguage::es_MX;
    auto offered = PlayerFacingLocalizedLangauge();
    auto row = std::ranges::find(offered, tag, [](const LanguageRow& each) { return each.CultureName.substr(0, 2); });
    return row != offered.end() ? row->Language : LocalizedLanguage::en_US;
}

std::vector<LanguageRow> LocalizationManager::PlayerFacingLocalizedLangauge() {
    std::vector<LanguageRow> offered;
    // A row without a name of its own stays known to GetCultureName but is not offered to players.
    std::ranges::copy_if(LanguageRows, std::back_inserter(offered),
                         [](const LanguageRow& row) { return !row.OwnName.empty(); });
    return offered;
}

void LocalizationManager::ChangeDebugLanguage(int32_t language) {
    auto chosen = static_cast<LocalizedLanguage>(language);
    Log::Info(Format("Debug Language {0}", chosen));
    // Only starts the load, so those who hear the event below may still get texts from the old
    // main table.
    SetLanguage(chosen);
    (*OnDebugLanguageChanged)();
}

// --- Films and spoken lines ---

Ptr<AssetBundleLoadAssetOperation> LocalizationManager::GetVideo(const std::string& asset) {
    return AssetCatalog::Instance()->LoadAssetFromPathAsync(
        "AppBase/Localization/Video/" + ToString(state->Language) + "/" + asset, VideoClip::StaticClass());
}

// The getters below differ only in the path function they pass. They give null where there is no
// recording, so callers have to check.
static LocalizationManager::SpokenLine Load(const LoadingUtilities::SpokenLinePath& path, const std::string& asset,
                                            uint32_t contentPackIndex) {
    std::string loader = path(ToString(state->Language), asset, contentPackIndex);
    auto catalog = AssetCatalog::Instance();
    // Some texts have no recording.
    return catalog->Has<ObjectTemplate>(loader) ? catalog->LoadAssetFromPathAsync<ObjectTemplate>(loader) : nullptr;
}

auto LocalizationManager::GetAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetVideoAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetVideoAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetDialogueAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetDialogueAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetScenarioEmoteAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetScenarioEmoteAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetUserEmoteAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetUserEmoteAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetDoinkerAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetDoinkerAudioCreatorPath, asset, contentPackIndex);
}
auto LocalizationManager::GetArenaVOAudio(const std::string& asset, uint32_t contentPackIndex) -> SpokenLine {
    return Load(LoadingUtilities::GetArenaAudioCreatorPath, asset, contentPackIndex);
}

// --- What shows texts ---

void LocalizationManager::RegisterObject(ILocalizeTarget* target) {
    // A target registered twice would be refreshed twice.
    if (std::ranges::find(state->Targets, Ref<ILocalizeTarget>(target)) == state->Targets.end())
        state->Targets.emplace_back(target);
}

void LocalizationManager::UnRegisterObject(ILocalizeTarget* target) {
    std::erase(state->Targets, Ref<ILocalizeTarget>(target));
}

void LocalizationManager::UpdateObjects() {
    // Works on a copy, because UpdateValue may register or remove targets, which would invalidate
    // a loop over the list itself.
    auto targets = state->Targets;
    for (const Ref<ILocalizeTarget>& target : targets) {
        if (target)
            Guarded({}, [&] { target->UpdateValue(); });
    }
}
