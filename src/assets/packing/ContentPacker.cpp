/*
 * Turns a folder of content into the bundles, manifests and list of versions that the client
 * downloads. The constructor does all the packing in memory: files are sorted into bundles by
 * their folder, each bundle is written and its dependencies are found by decoding its assets, and
 * then come the manifests and versions. Results gather in _output under their relative paths, and
 * problems in Errors, so that one run reports as many as it can. WriteTo puts the result on disk
 * only if there were no errors.
 */
#include "assets/packing/ContentPacker.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "assets/AssetCatalog.h"
#include "assets/LoadingUtilities.h"
#include "assets/PreloadTable.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/PackedContent.h"
#include "base/Text.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/BundleFile.h"

namespace {

// Not loaded by path: packed content itself, the backend's documents, fonts, and the sources of the game's
// configuration.
const std::set<std::string> FoldersLeftOut = {"bundles", "documents", "fonts", "GameConfiguration"};

// What menus are made of, the texts before the sign-on and the credits: the client reads them from its own files, like
// all that lies in no folder.
const std::set<std::string> FoldersOfTheClient = {"UI", "DebugUI", "Localization", "Credits"};

// Only the first folder counts: "UI/Button.png" is the client's, "Common000/UI/Button.png" is not.
bool IsOfTheClient(const std::string& path) {
    size_t slash = path.find('/');
    return slash == std::string::npos || FoldersOfTheClient.contains(path.substr(0, slash));
}

// Assets that lie in a folder of the game instead of one of their kind.
const std::map<std::string, std::string> KindsByExtension = {
    {".png", "pictures"}, {".jpg", "pictures"}, {".tga", "pictures"}, {".yaml", "pictures"},
    {".json", "texts"},   {".txt", "texts"},    {".csv", "texts"},    {".bytes", "data"},
    {".ogg", "sounds"},   {".wav", "sounds"},   {".flac", "sounds"},  {".mp4", "videos"},
};

// What callers of the catalog write instead of the extension of the file. It looks for .tga by itself.
const std::map<std::string, std::string> ExtensionsByKind = {
    {"pictures", ".png"}, {"templates", ".prefab"}, {"materials", ".mat"}, {"records", ".asset"}};

// Never need other assets, and take long to decode.
const std::set<std::string> KindsWithoutNeeds = {"pictures", "texts", "data", "sounds", "videos"};

// None when the kind is unknown or its loader does not read this extension.
const AssetLoader* LoaderFor(const std::string& kind, const std::string& extension) {
    for (const AssetLoader* loader : AssetLoader::All()) {
        if (loader->Folder == kind && std::ranges::find(loader->Extensions, extension) != loader->Extensions.end())
            return loader;
    }
    return nullptr;
}

bool IsKind(const std::string& folder) {
    return std::ranges::any_of(AssetLoader::All(), [&](const AssetLoader* loader) { return loader->Folder == folder; });
}

// The path has to come without its extension. Case does not matter in the path, but it does in the
// kind.
std::string KeyOf(const std::string& kind, std::string_view path) {
    return kind + "/" + Text::ToLower(path);
}

std::string FolderOf(const std::string& path) {
    return std::filesystem::path(path).parent_path();
}

// Texts of all languages are small and always there; voices come with their language.
int32_t LanguageOf(const std::string& bundle) {
    // Names of bundles are in lower case already, as the search for a language needs.
    auto language = LoadingUtilities::ParseLocLanguage(bundle);
    return language ? static_cast<int32_t>(*language) : BundleVersionInfo::EveryLanguage;
}

}  // namespace

ContentPacker::ContentPacker(std::string contentFolder, RuntimePlatform platform, const std::vector<Share>& shares)
    : _contentFolder(std::move(contentFolder)), _platform(platform), _source(ContentSource::OfFolder(_contentFolder)) {
    // The order matters: all assets must be known before dependencies can be looked up, and all
    // bundles, those of the manifests included, must be there before their versions are listed.
    FindFiles(shares);
    for (const auto& [bundle, files] : _filesByBundle)
        Pack(bundle, files);
    PackManifests();
    AddVersions();
    CheckPreloadTable();
}

// --- What there is ---

void ContentPacker::FindFiles(const std::vector<Share>& shares) {
    for (const std::string& file : Files::List(_contentFolder)) {
        // Cuts off the folder and the slash after it, so _contentFolder must not end with a slash
        // itself.
        std::string source = file.substr(_contentFolder.size() + 1);
        size_t slash = source.find('/');
        if (slash != std::string::npos && !FoldersLeftOut.contains(source.substr(0, slash)))
            AddFile(source);
    }
    // Comes after the real files, so that a card's own file is preferred to the shared one.
    for (const Share& share : shares)
        AddShare({share.Source, share.Source.substr(0, share.Source.find('/')), share.Path, {}});
    // Comes last, so that English lines fill only the gaps that are left.
    LetEnglishSpeakForOthers();
}

void ContentPacker::AddShare(File file) {
    // An asset that exists already is no error here, unlike in AddAsset: the share is simply not
    // needed.
    if (!_assets.contains(KeyOf(file.Kind, Files::WithoutExtension(file.Path))))
        AddFile(std::move(file));
}

// The client asks for lines in the player's language. Where it has no voice of its own, the English one is packed
// again.
void ContentPacker::LetEnglishSpeakForOthers() {
    const std::string english(ToString(LocalizedLanguage::en_US));
    // Gathered first and added afterwards, since AddShare changes the very lists that are walked
    // here.
    std::vector<File> lines;
    for (const auto& [bundle, files] : _filesByBundle) {
        std::ranges::copy_if(files, std::back_inserter(lines), [&](const File& file) {
            return file.Kind == "templates" && file.Path.find("[" + english + "]") != std::string::npos;
        });
    }
    for (const File& line : lines) {
        // The language is replaced in the folder and in the brackets alike: "en_US/Guard Audio
        // Loader [en_US].yaml" becomes "de_DE/Guard Audio Loader [de_DE].yaml". English itself is
        // among the members too, but is dropped as already present.
        for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members())
            AddShare({line.Source, line.Kind, Text::Replace(line.Path, english, language.Name), {}});
    }
}

void ContentPacker::AddFile(const std::string& source) {
    size_t slash = source.find('/');
    // "templates/Common000/Guard.yaml" is split into the kind "templates" and the path
    // "Common000/Guard.yaml".
    File file{source, source.substr(0, slash), source.substr(slash + 1), {}};
    if (!IsKind(file.Kind)) {
        auto kind = KindsByExtension.find(Files::ExtensionOf(source));
        if (kind == KindsByExtension.end()) {
            Errors.push_back(source + ": nothing in the client reads such a file");
            return;
        }
        file.Kind = kind->second;
        // The first folder was no kind but part of the path, so the path gets it back.
        file.Path = source;
    }
    AddFile(std::move(file));
}

void ContentPacker::AddFile(File file) {
    if (IsOfTheClient(file.Path))
        return;
    // "Common000/Cards/Guard.yaml" goes into "common000/cards.bundle". The kind is not part of the
    // name, so pictures and templates of the same folder share a bundle.
    file.Bundle = Text::ToLower(FolderOf(file.Path)) + ".bundle";
    // A file that no loader reads is still packed, but gets no entry among the assets.
    if (LoaderFor(file.Kind, Files::ExtensionOf(file.Path)))
        AddAsset(file);
    if (file.Kind != "videos")
        _filesByBundle[file.Bundle].push_back(std::move(file));
}

void ContentPacker::AddAsset(const File& file) {
    std::string path = Text::ToLower(Files::WithoutExtension(file.Path)), extension = Files::ExtensionOf(file.Path);
    // The extension is not part of the key, so Guard.png and Guard.jpg in one folder clash.
    if (!_assets.emplace(KeyOf(file.Kind, path), file.Bundle).second)
        Errors.push_back(file.Source + ": there is another file for the same asset");
    // The manifest shows what callers ask for: a picture stored as .jpg is listed as .png, a
    // template stored as .yaml as .prefab.
    if (auto usual = ExtensionsByKind.find(file.Kind); usual != ExtensionsByKind.end() && extension != ".tga")
        extension = usual->second;

    // Films have a manifest of their own, which is read before any film is there.
    bool isLoose = file.Kind == "videos";
    std::string bundleFolder = Files::WithoutExtension(file.Bundle);
    // Bundles are listed by their first folder: "common000/cards/audio.bundle" belongs to the
    // manifest in "common000/". Films are listed in their own folder: those of "Common000/Videos"
    // in "common000/videos/".
    std::string manifest = (isLoose ? bundleFolder : bundleFolder.substr(0, bundleFolder.find('/'))) + "/";
    Ptr<BundleManifest>& list = _fileManifests[manifest + BundleManifest::FileName];
    if (!list)
        list = Make<BundleManifest>();
    BundleManifest::AssetMapping entry{path + extension, isLoose ? "" : file.Bundle};
    if (isLoose) {
        // A film is put out as a file of its own under the path in its entry, which therefore
        // names no bundle but gives the size.
        std::string& bytes = _output[entry.AssetPath] = Read(file.Source);
        entry.FileSize = std::ssize(bytes);
    }
    list->_entries.push_back(std::move(entry));
}

std::string ContentPacker::Read(const std::string& source) {
    auto bytes = Files::Read(Files::Join(_contentFolder, source));
    if (!bytes)
        Errors.push_back(source + ": cannot be read");
    // Packing goes on with empty content so that further errors are found too. The error noted
    // above keeps WriteTo from writing it.
    return bytes.value_or("");
}

// --- Bundles ---

void ContentPacker::Pack(const std::string& bundle, const std::vector<File>& files) {
    BundleWriter writer;
    for (const File& file : files)
        PackFile(writer, file);
    std::ranges::move(writer.Errors, std::back_inserter(Errors));
    AddBundle(bundle, writer.Finish(), FindDependencies(bundle, files));
}

void ContentPacker::PackFile(BundleWriter& writer, const File& file) {
    // Files in the folder of their kind are added from disk by the writer. The others, which lie
    // in a folder of the game, have no such folder in their source and are read here.
    if (file.Source.starts_with(file.Kind + "/"))
        return writer.AddFile(_contentFolder, file.Source, file.Path);
    std::string bytes = Read(file.Source);
    if (Files::ExtensionOf(file.Path) == ".yaml") {
        // Documents are stored in packed form. One that cannot be parsed keeps its text.
        if (auto document = ContentNode::Parse(bytes, file.Source, Errors))
            bytes = PackedContent::Write(*document);
    }
    writer.Add(file.Kind, file.Path, std::move(bytes));
}

std::vector<std::string> ContentPacker::FindDependencies(const std::string& bundle, const std::vector<File>& files) {
    std::set<std::string> found;
    for (const File& file : files) {
        const AssetLoader* loader = LoaderFor(file.Kind, Files::ExtensionOf(file.Path));
        // Decoding is the costly part, so it is left out where it cannot turn up any needs.
        if (!loader || KindsWithoutNeeds.contains(file.Kind))
            continue;
        AssetFile asset{.Path = Files::WithoutExtension(file.Path),
                        .Name = file.Source,
                        .Read = [&] { return Read(file.Source); },
                        .Class = loader->Class(),
                        .Source = *_source};
        // One broken asset must not end the whole run. Needs that were noted before the error
        // still count below.
        try {
            loader->Decode(asset);
        } catch (const std::exception& error) {
            Errors.push_back(file.Source + ": " + error.what());
        }
        for (const AssetFile::Need& need : asset.Needs) {
            const AssetLoader* needed = AssetLoader::Find(*need.Class);
            auto holder = needed ? _assets.find(KeyOf(needed->Folder, need.Path)) : _assets.end();
            // What is needed from the same bundle is no dependency, and what no bundle holds is
            // passed over without an error.
            if (holder != _assets.end() && holder->second != bundle)
                found.insert(holder->second);
        }
    }
    // The set has removed duplicates and sorted the names, so the same content gives the same list
    // each time.
    return {found.begin(), found.end()};
}

void ContentPacker::AddBundle(const std::string& name, std::string bytes, std::vector<std::string> dependencies) {
    // The hash must be taken before the next line moves the bytes away.
    _manifest->Bundles[name] = {ContentHash::Of(bytes).ToText(), std::move(dependencies), false};
    _output[name] = std::move(bytes);
}

// --- Lists ---

void ContentPacker::PackManifests() {
    // Manifests are packed as bundles themselves and so get a hash and a version like the others.
    // They depend on nothing.
    for (const auto& [name, list] : _fileManifests) {
        BundleWriter writer;
        writer.AddRecord(BundleManifest::FileName, list);
        AddBundle(name, writer.Finish(), {});
    }
}

void ContentPacker::AddVersions() {
    using Mode = BundleVersionInfo::BundleStorageMode;
    for (const auto& [name, bundle] : _manifest->Bundles) {
        auto entry = Make<BundleVersionInfo::BundleVersionEntry>();
        entry->BundleName = name;
        entry->BundleHash = bundle.Hash;
        // Checksum and size are taken from the finished bytes in _output, so nothing may change
        // these after this point.
        entry->CRC = ChecksumOfBundle(_output[name]);
        entry->LocCode = LanguageOf(name);
        entry->FileSize = std::ssize(_output[name]);
        entry->StorageMode =
            BundlePlatform::DownloadsBundles(_platform) ? Mode::DownloadableBundle : Mode::StreamingAssetsBundle;
        entry->NumDependencies = static_cast<int32_t>(_manifest->AllDependencies(name).size());
        _versions->_entries.push_back(entry);
    }
    _versions->Sort();

    BundleWriter writer;
    // Written after the loop and straight into _output: the manifest of all bundles is not one of
    // the bundles that it lists, and has no entry among the versions.
    writer.AddRecord(AssetBundleManager::ManifestAsset, _manifest);
    _output[Text::ToLower(BundlePlatform::GetPlatformForAssetBundles(_platform))] = writer.Finish();
}

void ContentPacker::CheckPreloadTable() {
    // Content without a preload table is allowed; then there is nothing to compare.
    auto text = _source->Read({"texts", PreloadTable::ResourcePath, ".json"});
    if (!text)
        return;
    std::set<std::string> paths;
    for (const auto& [name, list] : _fileManifests) {
        for (const BundleManifest::AssetMapping& asset : list->_entries)
            paths.insert(asset.AssetPath);
    }
    PreloadTable table;
    try {
        table.LoadFromMemory(*text);
    } catch (const Json::Error& error) {
        Errors.push_back(std::string("The preload table cannot be read: ") + error.what());
    }
    // After a failed read the table is empty, and this loop does nothing.
    for (const PreloadTable::PreloadEntry& entry : table._entries) {
        // A remark only, which does not keep WriteTo from writing. Names are compared exactly,
        // with the extension that the manifest gives them.
        if (!paths.contains(entry.assetName))
            Remarks.push_back("The preload table names " + entry.assetName + ", which is not there");
    }
}

int64_t ContentPacker::TotalBytes() const {
    int64_t bytes = 0;
    // Counts films and manifests too, but not the list of versions, which is not part of _output.
    for (const auto& [path, content] : _output)
        bytes += std::ssize(content);
    return bytes;
}

void ContentPacker::WriteTo(const std::string& folder) {
    if (!Errors.empty())
        return;
    const std::string versions = Files::Join(folder, AssetCatalog::GetVersionJsonFilename());
    auto write = [&](const std::string& path, const std::string& bytes) {
        std::string file = Files::Join(folder, path);
        // Files with the same content are left untouched. One that does not exist yet compares as
        // different and is written.
        if (Files::Read(file) == bytes)
            return;
        if (!Files::MakeFolders(FolderOf(file)) || !Files::Write(file, bytes))
            Errors.push_back(file + ": cannot be written");
    };
    for (const auto& [path, bytes] : _output)
        write(path, bytes);
    // Saved after everything that it names, and only if all of that could be written. If a write
    // fails, the old list stays in place.
    if (Errors.empty() && !_versions->Save(versions))
        Errors.push_back(folder + ": the list of versions cannot be written");
    if (!Errors.empty())
        return;
    // Old files go last, when the new list no longer needs them. Everything in the folder that was
    // not packed now is deleted, so the folder must hold nothing else, and its name must not end
    // with a slash.
    for (const std::string& old : Files::List(folder)) {
        if (old != versions && !_output.contains(old.substr(folder.size() + 1)))
            Files::Delete(old);
    }
}
