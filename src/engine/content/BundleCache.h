#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/ContentBundle.h"
#include "engine/content/ContentHash.h"

// Downloaded bundles on the disk. Each version is known by the last part of the bundle's name, without extension, and
// by its hash.
namespace BundleCache {

// "Cards/Fire.bundle" is kept as "Fire".
std::string NameOf(std::string_view bundle);
std::vector<ContentHash> Versions(const std::string& name);

// None when this version is not there. Using a version makes it young again.
std::optional<std::string> Find(std::string_view bundle, const ContentHash& hash);
// Checks a downloaded file, moves it here and opens it. Ends without a bundle when the file is damaged.
Ptr<BundleOpening> Keep(std::string_view bundle, const ContentHash& hash, const std::string& file);

// Whether a file is named like these. Players may keep others in the same folder, and those stay.
bool IsOwn(const std::string& file);

// Where downloads lie until they are whole. Those that nobody goes on with expire, too.
std::string UnfinishedFolder();

// False when there was no such version.
bool Remove(const std::string& name, const ContentHash& hash);
void RemoveAll();
// Versions that were not used for so long are removed now and whenever something is kept.
void SetExpiry(int seconds);

}  // namespace BundleCache
