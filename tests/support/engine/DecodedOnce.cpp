#include <map>
#include <mutex>
#include <tuple>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/PackedContent.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/SceneFile.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "engine/sound/SoundClip.h"

// Every test starts the client anew, which would read and decode the same content each time. So what came of a file is
// kept, and each test makes assets of its own from it.

namespace {

struct Decoded {
    std::shared_ptr<const AssetMaker> Make;
    std::vector<std::string> Errors;
    std::vector<AssetFile::Need> Needs;
};

// The loader, the file's name, and what tells its content from others of that name.
using Key = std::tuple<const AssetLoader*, std::string, size_t>;

const std::string shippedFolder = Files::ContentFolder();

bool IsShipped(const AssetFile& file) {
    return Files::ContentFolder() == shippedFolder && &file.Source == ContentSource::Shipped().get();
}

template <class... T>
bool Makes(const AssetLoader& loader) {
    return ((&loader.Class() == &T::StaticClass()) || ...);
}

// None for what must be decoded each time.
std::optional<Key> KeyOf(const AssetLoader& loader, AssetFile& file) {
    // Outside of tests somebody measures how long it takes.
    if (!testing::UnitTest::GetInstance()->current_test_info())
        return {};
    // Records and meshes are made while they are decoded, so that tests would share them.
    if (Makes<LoadedAsset, Mesh>(loader))
        return {};
    if (IsShipped(file))
        return Key(&loader, file.Name, file.Source.Id);
    // Each test downloads its bundles anew. Authored objects in them would also depend on other files.
    const bool holdsObjects = Makes<ObjectTemplate, SceneFile>(loader);
    if (!holdsObjects && !Makes<Texture, SoundClip>(loader))
        return {};
    std::string bytes = file.Read();
    const size_t hash = std::hash<std::string>()(bytes);
    const bool isPacked = PackedContent::IsPacked(bytes);
    // The decoder need not read it again.
    file.Read = [bytes = std::move(bytes)] { return bytes; };
    return holdsObjects && !isPacked ? std::nullopt : std::optional(Key(&loader, file.Name, hash));
}

AssetMaker DecodeOnce(const AssetLoader& loader, AssetFile& file) {
    // Never freed: workers may use it to the very end.
    static auto& lock = *new std::mutex;
    static auto& known = *new std::map<Key, Decoded>;
    const std::optional<Key> key = KeyOf(loader, file);
    if (!key)
        return loader.Decode(file);

    std::unique_lock guard(lock);
    auto found = known.find(*key);
    if (found == known.end()) {
        guard.unlock();
        auto make = std::make_shared<const AssetMaker>(loader.Decode(file));
        guard.lock();
        found = known.try_emplace(*key, std::move(make), file.Errors, file.Needs).first;
    }
    const Decoded& decoded = found->second;
    file.Errors = decoded.Errors;
    file.Needs = decoded.Needs;
    if (!*decoded.Make)
        return {};
    return [make = decoded.Make](const NeededAssets& needs) { return (*make)(needs); };
}

const bool isInPlace = [] {
    AssetLoader::DecodeBy = &DecodeOnce;
    return true;
}();

}  // namespace
