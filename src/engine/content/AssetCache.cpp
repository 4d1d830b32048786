/*
 * Loads assets and shares them while they are in use. Begin joins a running load, answers from the
 * cache, or hands the file to a worker. The worker only reads and decodes;
 * AssetLoad::State::Advance then begins the needed assets, waits for them and makes the asset,
 * driven by a step in each frame, by IsDone or by Finish. The finished asset moves into the cache,
 * from which Unload drops what nothing else refers to. The maps take no lock, so workers must not
 * touch them.
 */
#include "engine/content/AssetCache.h"

#include <algorithm>
#include <atomic>
#include <unordered_map>

#include "base/ClassWide.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"
#include "engine/content/ObjectAssembler.h"
#include "engine/content/Workers.h"

// The same path in another source, or asked for as another class, is a separate asset.
struct AssetCache::Key {
    uint32_t Source;
    const ClassInfo* Class;
    std::string Path;

    friend bool operator==(const Key&, const Key&) = default;
    struct Hash {
        size_t operator()(const Key& key) const {
            return std::hash<std::string>()(key.Path) ^ std::hash<const void*>()(key.Class) ^ key.Source;
        }
    };
};

struct AssetCache::Contents {
    std::unordered_map<Key, Ptr<LoadedAsset>, Key::Hash> Loaded;
    // Not owned: whoever asked holds the load. It takes itself out when it is made or, if dropped
    // earlier, in its destructor.
    std::unordered_map<Key, AssetLoad*, Key::Hash> Running;
    std::vector<std::shared_ptr<const ContentSource>> OpenBundles;
    bool UnloadsMore = false;

    void UnloadAll() {
        const size_t before = Loaded.size();
        Unload([](const Key&) { return true; });
        // Asks for another pass at the end of the frame as long as a pass frees something: 10
        // assets before and 7 after go on, 7 and 7 stop.
        UnloadsMore = Loaded.size() < before;
    }
    // The objects of a template, and with them what only they referred to, are freed at the end of a frame.
    static const FrameSystem UnloadsRest;
};

const FrameSystem AssetCache::Contents::UnloadsRest(FrameStep::EndOfFrame, [] {
    if (Current().UnloadsMore)
        Current().UnloadAll();
});

AssetCache::Contents& AssetCache::Current() {
    // Never freed: at the end of the process the objects that templates are made of are gone already.
    static auto& contents = *new ClassWide<Contents>;
    return *contents;
}

namespace {

// The part of a load that runs on a worker, or on the main thread when that needs it sooner.
struct Decoding {
    const AssetLoader& Loader;
    const ClassInfo& Class;
    // Shared and copied rather than referred to, as a worker may still be reading after the load
    // that asked is gone.
    const std::shared_ptr<const ContentSource> Source;
    const std::string Path;

    std::atomic<bool> IsTaken = false;
    std::atomic<bool> IsDone = false;
    AssetMaker Make = {};
    std::vector<std::string> Errors = {};
    std::vector<AssetFile::Need> Needs = {};

    void Run() {
        // Only the first caller gets past this, so a worker and a waiting main thread do not both
        // decode. A dropped load sets the flag too, which turns a job still in the queue into
        // nothing.
        if (IsTaken.exchange(true))
            return;
        // Make, Errors and Needs are plain fields, handed over between threads by IsDone alone:
        // read them only once it is set.
        const EndOfWork end(IsDone);
        // The first extension with a file ends the search, even if that file fails to decode, so
        // the order of extensions is a ranking.
        for (const std::string& extension : Loader.Extensions) {
            if (ReadFile(extension))
                break;
        }
    }

    // Does the work itself if no worker has begun it, and otherwise sleeps until that worker is
    // through.
    void Wait() {
        Run();
        IsDone.wait(false);
    }

private:
    // False only if there is no such file. An exception counts as found: its text is kept for
    // MakeAsset to log, and Make stays empty, so the load ends without a result.
    bool ReadFile(const std::string& extension) {
        const ContentSource::File place{Loader.Folder, Path, extension};
        std::string name = Source->NameOf(place);
        try {
            if (!Source->Has(place))
                return false;
            auto read = [&] { return Source->Read(place).value(); };
            AssetFile file{.Path = Path, .Name = name, .Read = read, .Class = Class, .Source = *Source};
            Make = AssetLoader::DecodeBy(Loader, file);
            Errors = std::move(file.Errors);
            Needs = std::move(file.Needs);
        } catch (const std::exception& error) {
            Errors.push_back(name + ": " + error.what());
        }
        return true;
    }
};

bool HasFile(const ContentSource& source, const AssetLoader& loader, const std::string& path) {
    return std::ranges::any_of(
        loader.Extensions, [&](const std::string& extension) { return source.Has({loader.Folder, path, extension}); });
}

}  // namespace

struct AssetLoad::State {
    enum class Stage : uint8_t { Decoding, AwaitingNeeds, Making, Done };

    AssetCache::Key Key;
    int64_t BegunInFrame = GameTime::FramesBegun();
    // Done by default, for loads that are answered from the cache or have nothing to read. Begin
    // sets Decoding when there is work.
    Stage Reached = Stage::Done;
    Ptr<LoadedAsset> Result = {};
    std::shared_ptr<::Decoding> Decoding = {};
    NeededAssets Needs = {};

    // Takes the load as far as it can go and answers whether it is done. With `wait` it blocks for
    // its own decoding and, by recursion, for that of its needs. Without, it stops at the first
    // need that is not ready, and a later call starts again from there.
    bool Advance(bool wait) {
        if (wait && Reached == Stage::Decoding)
            Decoding->Wait();
        if (!TakeDecoded())
            return false;
        if (Reached == Stage::AwaitingNeeds) {
            for (const auto& [need, load] : Needs._loads) {
                if (!load->_state->Advance(wait))
                    return false;
            }
            // Set before the making, so that a nested Advance skips this block and does not make
            // the asset a second time.
            Reached = Stage::Making;
            MakeAsset();
            Reached = Stage::Done;
        }
        // An asset that is asked for while it is being made reads as none.
        return true;
    }

private:
    // False while a worker is at it.
    bool TakeDecoded() {
        if (Reached != Stage::Decoding)
            return true;
        if (!Decoding->IsDone)
            return false;
        Reached = Stage::AwaitingNeeds;
        BeginNeeds();
        return true;
    }

    // Whoever waits for several loads asks one after another, but what they need can be read at the same time. What is
    // there is made at once, so that not all of it comes in the last frame.
    static void AdvanceAll() {
        // A copy that holds the loads, because Advance removes entries from Running and adds new
        // ones for needs, which would upset a walk over the map itself.
        std::vector<Ptr<AssetLoad>> loads;
        for (const auto& [key, load] : AssetCache::Current().Running)
            loads.emplace_back(load);
        for (const Ptr<AssetLoad>& load : loads)
            load->_state->Advance(false);
    }
    static const FrameSystem AdvancesAll;

    void BeginNeeds() {
        for (const auto& [needed, path] : Decoding->Needs) {
            if (Needs._loads.contains({needed, path}))
                continue;
            // If A needs B and B needs A, A takes in B first. When B is decoded, its need finds
            // the running A, which already leads to B, so B is made without A. Otherwise each
            // would wait for the other without end.
            auto load = AssetCache::BeginNeed(Decoding->Source, *needed, path);
            if (load->_state->LeadsTo(*this))
                Log::Error(Key.Path + " needs " + path + ", which needs it in turn; it is left out there");
            else
                Needs._loads[{needed, path}] = load;
        }
    }

    // Counts itself, so an asset that needs itself is caught too. The recursion ends because needs
    // that would close a circle are never stored.
    bool LeadsTo(const State& other) const {
        return this == &other ||
               std::ranges::any_of(Needs._loads, [&](const auto& need) { return need.second->_state->LeadsTo(other); });
    }

    void MakeAsset() {
        for (const std::string& error : Decoding->Errors)
            Log::Error(error);
        if (Decoding->Make) {
            try {
                Result = Decoding->Make(Needs);
            } catch (...) {
                Log::CurrentException(Key.Path);
            }
        }
        // An asset of an unfitting class is dropped here, before it can enter the cache under this
        // key.
        if (Result && !Result->GetClass().Is(*Key.Class))
            Result = nullptr;
        if (Result)
            AssetCache::Keep(Key, Result);
        // Comes after Keep, so the next Begin finds the asset as loaded. A failed one is in
        // neither map and is read again when next asked for.
        AssetCache::Current().Running.erase(Key);
        Decoding = nullptr;
        Needs = {};
    }
};

const FrameSystem AssetLoad::State::AdvancesAll(FrameStep::SceneChange, &AdvanceAll);

// None if the need was not listed while decoding, was left out because of a circle, or failed to
// load.
Ptr<LoadedAsset> NeededAssets::Find(const ClassInfo& assetClass, std::string_view path) const {
    auto found = _loads.find({&assetClass, std::string(path)});
    return found == _loads.end() ? nullptr : found->second->Result();
}

AssetLoad::AssetLoad(std::unique_ptr<State> state) : _state(std::move(state)) {}

// Dropping an unfinished load calls it off. Its entry has to go, as Running holds a plain pointer.
// A decoding already under way runs to its end, kept alive by the worker's share in it.
AssetLoad::~AssetLoad() {
    if (_state->Reached == State::Stage::Done)
        return;
    AssetCache::Current().Running.erase(_state->Key);
    if (_state->Decoding)
        _state->Decoding->IsTaken = true;
}

// Not done in the frame it began in, even if the asset was cached: begun at frame count 7, it can
// be done from 8 on. Finish sets the frame to -1 and so lifts this.
bool AssetLoad::IsDone() const {
    return _state->BegunInFrame < GameTime::FramesBegun() && _state->Advance(false);
}

void AssetLoad::Finish() {
    _state->Advance(true);
    _state->BegunInFrame = -1;
}

const Ptr<LoadedAsset>& AssetLoad::Result() const {
    return _state->Result;
}

void AssetCache::Keep(const Key& key, const Ptr<LoadedAsset>& asset) {
    asset->_path = key.Path;
    asset->_name = Files::NameOf(key.Path);
    Current().Loaded[key] = asset;
}

// Looks at shipped files only, not into open bundles.
bool AssetCache::Has(const ClassInfo& assetClass, std::string_view path) {
    const AssetLoader* loader = AssetLoader::Find(assetClass);
    return loader && Files::IsPathInside(path) && HasFile(*ContentSource::Shipped(), *loader, std::string(path));
}

Ptr<LoadedAsset> AssetCache::Load(const ClassInfo& assetClass, std::string_view path) {
    Ptr<AssetLoad> load = Begin(assetClass, path);
    load->Finish();
    return load->Result();
}

Ptr<AssetLoad> AssetCache::Begin(const ClassInfo& assetClass, std::string_view path) {
    return Begin(ContentSource::Shipped(), assetClass, std::string(path));
}

// Callers with the same key share one load while it runs, and one asset afterwards. A class
// without a loader or a path that fails the check gives a load that is done and has no result, not
// a null pointer.
Ptr<AssetLoad> AssetCache::Begin(const std::shared_ptr<const ContentSource>& source, const ClassInfo& assetClass,
                                 std::string path) {
    Contents& contents = Current();
    // A closed bundle has no source any more, and gives an empty path.
    Key key{path.empty() ? 0 : source->Id, &assetClass, std::move(path)};
    if (auto running = contents.Running.find(key); running != contents.Running.end())
        return Ptr(running->second);

    auto state = std::make_unique<AssetLoad::State>(key);
    if (auto loaded = contents.Loaded.find(key); loaded != contents.Loaded.end()) {
        state->Result = loaded->second;
        return Ptr(new AssetLoad(std::move(state)));
    }
    const AssetLoader* loader = AssetLoader::Find(assetClass);
    if (!loader || !Files::IsPathInside(key.Path))
        return Ptr(new AssetLoad(std::move(state)));

    auto decoding = std::make_shared<Decoding>(*loader, assetClass, source, key.Path);
    state->Reached = AssetLoad::State::Stage::Decoding;
    state->Decoding = decoding;
    Ptr load(new AssetLoad(std::move(state)));
    contents.Running[key] = load.Get();
    Workers::Run([decoding] { decoding->Run(); });
    return load;
}

// Shipped assets look only among shipped ones, so they do not depend on which bundles are open.
// Paths found in bundles are put in lower case, so that spellings differing only in case share one
// key.
Ptr<AssetLoad> AssetCache::BeginNeed(const std::shared_ptr<const ContentSource>& source, const ClassInfo& assetClass,
                                     const std::string& path) {
    const AssetLoader* loader = AssetLoader::Find(assetClass);
    auto shipped = ContentSource::Shipped();
    if (source == shipped || !loader)
        return Begin(shipped, assetClass, path);

    // What lies in a bundle may need assets of the same one, of others that are open, or of those that ship.
    if (HasFile(*source, *loader, path))
        return Begin(source, assetClass, Text::ToLower(path));
    // In order of opening: if two bundles have the file, the one added first gives it.
    for (const auto& open : Current().OpenBundles) {
        if (HasFile(*open, *loader, path))
            return Begin(open, assetClass, Text::ToLower(path));
    }
    return Begin(shipped, assetClass, path);
}

void AssetCache::AddBundle(const std::shared_ptr<const ContentSource>& bundle) {
    Current().OpenBundles.push_back(bundle);
}

// Ends only the search for needs in this bundle. Assets already loaded from it stay cached until
// an Unload takes them.
void AssetCache::RemoveBundle(const std::shared_ptr<const ContentSource>& bundle) {
    std::erase(Current().OpenBundles, bundle);
}

void AssetCache::UnloadUnused() {
    ObjectAssembler::ForgetParts();
    Current().UnloadAll();
}

// Frees what it can within the call and, unlike UnloadUnused, asks for no further passes at the
// end of frames.
void AssetCache::UnloadUnusedFromBundles() {
    Unload([shipped = ContentSource::Shipped()->Id](const Key& key) { return key.Source != shipped; });
}

// One use is the cache's own, so such an asset has no other user. If a material alone refers to a
// texture that is visited before it, the first pass frees the material, the second the texture,
// and the third finds nothing and ends the loop.
void AssetCache::Unload(FunctionRef<bool(const Key&)> mayGo) {
    // Letting go of one asset may free others that only it referred to.
    while (std::erase_if(Current().Loaded,
                         [&](const auto& entry) { return mayGo(entry.first) && entry.second->Uses() == 1; }) > 0)
        ;
}
