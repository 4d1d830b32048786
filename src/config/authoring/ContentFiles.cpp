/*
 * Tells the sources of the configuration from what is derived from them, writes buffers out,
 * empties the derived folder and makes the folders that saving needs. Failures of the file system
 * come back as a plain answer or end the work quietly, since the directory walk and the checkout
 * ask for error codes instead of exceptions.
 */
#include "config/authoring/ContentFiles.h"

#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"

namespace fs = std::filesystem;

bool ContentFiles::IsFileGameConfigResource(std::string_view file) {
    return Files::ExtensionOf(file).find("json") != std::string::npos &&
           file.find(GameConfiguration::RootAssetPath) != std::string_view::npos &&
           file.find(GameConfiguration::DerivedAssetPath) == std::string_view::npos;
}

bool ContentFiles::WriteMemoryStreamToFile(const std::string& fullPath, std::string_view buffer, size_t offset,
                                           size_t count) {
    return Files::Write(fullPath, buffer.substr(offset, count));
}

void ContentFiles::DeleteDirectoryTree(const std::string& dir) {
    std::error_code error;
    fs::recursive_directory_iterator entry(dir, error);
    // The walk moves on before it deletes, so that the iterator never stands on an entry that is
    // gone. A folder that cannot be opened ends the loop before it starts.
    while (!error && entry != fs::recursive_directory_iterator()) {
        const std::string path = entry->path();
        entry.increment(error);
        // Leaves folders alone.
        Files::Delete(path);
    }
}

void ContentFiles::ClearDerivedConfigFiles() {
    DeleteDirectoryTree(GameConfiguration::DerivedPath());
}

void ContentFiles::CopyDecks() {
    Files::MakeFolders(Files::Join(GameConfiguration::DerivedPath(), "Decks"));
}

void ContentFiles::SaveCinematics(const std::string& rootPath) {
    Files::MakeFolders(Files::Join(rootPath, "Cinematics"));
}

void ContentFiles::ExportUserDeckRuntime(const Deck& deck, const std::string& savePath) {
    Files::MakeFolders(fs::path(savePath).parent_path());
    SaveJSONFile(savePath, deck);
}

bool CheckoutUtils::AttemptFileCheckout(const std::string& path) {
    std::error_code error;
    fs::file_status status = fs::status(path, error);
    // A path without a regular file passes, so only a present file that its owner may not write is
    // refused.
    if (!fs::is_regular_file(status) || (status.permissions() & fs::perms::owner_write) != fs::perms::none)
        return true;
    Log::Warning("Unable to checkout file " + path);
    return false;
}
