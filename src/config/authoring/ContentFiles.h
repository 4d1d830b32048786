#pragma once

#include "config/GameConfiguration.h"

// What tools for authors would ask of a running client. In reserve.
namespace ContentFiles {

// True for a file of the source folder, false for one that was made from it.
bool IsFileGameConfigResource(std::string_view file);
// Replaces the whole file with `count` bytes of the buffer.
bool WriteMemoryStreamToFile(const std::string& fullPath, std::string_view buffer, size_t offset, size_t count);
// Deletes all files below the folder, but none of the folders.
void DeleteDirectoryTree(const std::string& dir);
void ClearDerivedConfigFiles();

// The content tool does the saving, so these only make their folders. Files of films that the configuration does not
// know stay.
void CopyDecks();
void SaveCinematics(const std::string& rootPath);
void ExportUserDeckRuntime(const Deck& deck, const std::string& savePath);

// These change nothing, and answer what their callers go on with.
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
