/*
 * Keeps each version as a file "bundles/<name>/<hash>" and takes the file's write time for the
 * time of its last use. Find and Keep renew that time; RemoveUnused deletes what is older than a
 * limit. Nothing expires by a timer, only when Keep or SetExpiry is called.
 */
#include "engine/content/BundleCache.h"

#include <chrono>
#include <filesystem>

#include "base/ClassWide.h"
#include "base/Files.h"

namespace {

using FileClock = std::filesystem::file_time_type::clock;

// 0 = kept for ever.
ClassWide<int> expiry;

std::string Folder() {
    return Files::Join(Files::PersistentFolder(), "bundles");
}

// Names come from the download server, so one that is no plain file name must not lead anywhere else.
std::string FolderOf(const std::string& name) {
    // "Fire" keeps its name, while "." and "a/b" both end up in the folder "_".
    bool isPlain = Files::IsPathInside(name) && name != "." && name.find('/') == std::string::npos;
    return Files::Join(Folder(), isPlain ? name : "_");
}

std::string FileOf(const std::string& name, const ContentHash& hash) {
    return Files::Join(FolderOf(name), hash.ToText());
}

// When the time cannot be set, the file just keeps its old age and may expire sooner.
void MakeYoung(const std::string& file) {
    std::error_code ignored;
    std::filesystem::last_write_time(file, FileClock::now(), ignored);
}

// When the folder cannot be opened, the iterator starts at its end and nothing is removed.
void RemoveUnused(const std::string& folder, FileClock::time_point since) {
    std::error_code error;
    // Finds unfinished files, too, which Files::List leaves out.
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; file != end; file.increment(error)) {
        auto lastUse = file->last_write_time(error);
        if (!error && file->is_regular_file(error) && lastUse < since && BundleCache::IsOwn(file->path()))
            Files::Delete(file->path());
    }
}

void RemoveExpired() {
    if (*expiry <= 0)
        return;
    // With an expiry of 3600, a file last used two hours ago goes and one used ten minutes ago
    // stays.
    for (const std::string& folder : {Folder(), BundleCache::UnfinishedFolder()})
        RemoveUnused(folder, FileClock::now() - std::chrono::seconds(*expiry));
}

}  // namespace

bool BundleCache::IsOwn(const std::string& file) {
    // Only the beginning has to be a hash, so a name with something after it counts, too. Versions
    // is stricter and parses the whole name.
    const size_t digits = ContentHash().ToText().size();
    return ContentHash::Parse(Files::NameOf(file).substr(0, digits)).has_value();
}

std::string BundleCache::UnfinishedFolder() {
    return Files::Join(Files::CacheFolder(), "downloads");
}

std::string BundleCache::NameOf(std::string_view bundle) {
    return Files::WithoutExtension(Files::NameOf(bundle));
}

std::vector<ContentHash> BundleCache::Versions(const std::string& name) {
    std::vector<ContentHash> versions;
    for (const std::string& file : Files::ListWithoutSubfolders(FolderOf(name))) {
        if (auto hash = ContentHash::Parse(Files::NameOf(file)))
            versions.push_back(*hash);
    }
    return versions;
}

std::optional<std::string> BundleCache::Find(std::string_view bundle, const ContentHash& hash) {
    std::string file = FileOf(NameOf(bundle), hash);
    if (!Files::Exists(file))
        return std::nullopt;
    MakeYoung(file);
    return file;
}

Ptr<BundleOpening> BundleCache::Keep(std::string_view bundle, const ContentHash& hash, const std::string& file) {
    RemoveExpired();
    MakeYoung(file);
    // Returns at once; checking and moving the file happen on the worker of the opening.
    return Make<BundleOpening>(file, FileOf(NameOf(bundle), hash));
}

bool BundleCache::Remove(const std::string& name, const ContentHash& hash) {
    std::string file = FileOf(name, hash);
    return Files::Exists(file) && Files::Delete(file);
}

void BundleCache::RemoveAll() {
    // Every write time lies before this limit, so age and expiry do not matter. Unfinished
    // downloads are left alone.
    RemoveUnused(Folder(), FileClock::time_point::max());
}

void BundleCache::SetExpiry(int seconds) {
    *expiry = seconds;
    RemoveExpired();
}
