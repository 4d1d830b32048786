#pragma once

#include "config/GameConfiguration.h"

// Files of content as seen from inside the client. Nothing here writes content: that is up to the content tool.
// In reserve.
namespace ContentFiles {

// In the source folder, not made from it.
bool IsFileGameConfigResource(std::string_view file);
// Replaces the file with that part of the bytes.
bool WriteMemoryStreamToFile(const std::string& fullPath, std::string_view buffer, size_t offset, size_t count);
// Leaves the folders.
void DeleteDirectoryTree(const std::string& dir);
void ClearDerivedConfigFiles();

// With saving switched off, these only make their folders. Above all, no film is taken for one that was removed.
void CopyDecks();
void SaveCinematics(const std::string& rootPath);
void ExportUserDeckRuntime(const Deck& deck, const std::string& savePath);

// Saving itself changes nothing, and answers what its callers go on with.
template <class T>
bool SaveJSONFile(const std::string& /*path*/, const T& /*data*/) {
    return true;
}
inline bool SaveBinaryResources(const std::string& /*platformFilename*/, const GameConfiguration& /*configObject*/) {
    return true;
}
inline bool BuildDerivedConfigFiles(const std::vector<std::string>& /*files*/) {
    return true;
}
inline bool ForceRebuildDerivedConfigFiles(bool /*filterNonProduction*/) {
    return false;
}
inline bool SaveGameConfiguration(const std::string& /*path*/ = {}) {
    return false;
}

}  // namespace ContentFiles

// There is no version control to ask.
namespace CheckoutUtils {

inline bool DetermineProviderConnection() {
    return true;
}
// False, with a warning, for a file that is write-protected.
bool AttemptFileCheckout(const std::string& path);

}  // namespace CheckoutUtils
