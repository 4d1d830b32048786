/*
 * Opens bundle files on a worker and lets assets be loaded from them. The worker leaves the
 * checked file in a state that it shares with the BundleOpening; the first call of Bundle after
 * that makes the ContentBundle, which enters the file in AssetCache until it is closed. Loads go
 * through AssetCache, too, once the name is turned into a full path.
 */
#include "engine/content/ContentBundle.h"

#include <atomic>
#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/BundleFile.h"
#include "engine/content/Workers.h"

struct BundleOpening::State {
    const int64_t BegunInFrame = GameTime::FramesBegun();
    std::atomic<bool> IsDone = false;
    std::shared_ptr<const BundleFile> File = {};
    Ptr<ContentBundle> Bundle = {};
};

// Checks everything before the move, so that no damaged file is kept. The file stays open across
// the move, so the bundle can be used even when moving fails.
static std::shared_ptr<const BundleFile> KeepDownload(const std::string& path, const std::string& keepAs) {
    auto file = std::make_shared<const BundleFile>(path);
    file->CheckAll();
    if (!Files::MakeFolders(std::filesystem::path(keepAs).parent_path()) || !Files::Move(path, keepAs))
        Log::Warning(path + " could not be moved to " + keepAs + " and will be downloaded again");
    return file;
}

// The worker holds the state itself, so the opening may be let go meanwhile. `end` is declared
// first and so destroyed last, after File is set or the error is dealt with.
BundleOpening::BundleOpening(std::string path, std::string keepAs) : _state(std::make_shared<State>()) {
    Workers::Run([state = _state, path = std::move(path), keepAs = std::move(keepAs)] {
        const EndOfWork end(state->IsDone);
        try {
            state->File = keepAs.empty() ? std::make_shared<const BundleFile>(path) : KeepDownload(path, keepAs);
        } catch (const std::exception& error) {
            // What to do about a missing file is the caller's affair.
            if (Files::Exists(path))
                Log::Warning(path + " is not used: " + error.what());
            // Only a broken download is deleted; a file that was merely opened stays.
            if (!keepAs.empty())
                Files::Delete(path);
        }
    });
}

bool BundleOpening::IsDone() const {
    // Begun in frame 7, it is not done before frame 8, however quick the worker was.
    return _state->BegunInFrame < GameTime::FramesBegun() && _state->IsDone;
}

Ptr<ContentBundle> BundleOpening::Bundle() const {
    // Made here and not by the worker, because open bundles are listed on the main thread only.
    if (IsDone() && _state->File)
        _state->Bundle = Make<ContentBundle>(std::exchange(_state->File, nullptr));
    return _state->Bundle;
}

ContentBundle::ContentBundle(std::shared_ptr<const BundleFile> file) : _file(std::move(file)) {
    AssetCache::AddBundle(_file);
}

ContentBundle::~ContentBundle() {
    Close();
}

bool ContentBundle::IsDamaged() const {
    return _wasDamaged || (_file && _file->IsDamaged());
}

void ContentBundle::Close() {
    // Asked while the file is still there. Closing again, as the destructor does, keeps the
    // earlier answer.
    _wasDamaged = IsDamaged();
    AssetCache::RemoveBundle(_file);
    _file = nullptr;
}

Ptr<AssetLoad> ContentBundle::Begin(const ClassInfo& assetClass, std::string_view name) const {
    const AssetLoader* loader = AssetLoader::Find(assetClass);
    const BundleFile::Entry* entry = _file && loader ? _file->Find(loader->Folder, std::string(name)) : nullptr;
    // "Fire" may stand for "cards/fire.yaml", so the cache gets "cards/fire". An unknown name or a
    // closed bundle gives an empty path, and so a load without an asset instead of null.
    return AssetCache::Begin(_file, assetClass, entry ? Files::WithoutExtension(entry->Path) : "");
}
