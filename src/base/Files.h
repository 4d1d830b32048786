#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The client's folders and whole files. Failures answer none or false and leave what was there.
namespace Files {

// What the client ships: the nearest folder "content" above the program, unless CARDCLIENT_CONTENT names another.
std::string ContentFolder();
// What it keeps: settings, downloads. Two clients with one folder are one player.
std::string PersistentFolder();
std::string CacheFolder();
std::string WorkingFolder();
// The cache moves with it.
void SetPersistentFolder(const std::string& path);
void SetContentFolder(const std::string& path);

// Joins with "/".
std::string Join(std::string_view folder, std::string_view name);
std::string NameOf(std::string_view path);
std::string ExtensionOf(std::string_view path);
std::string WithoutExtension(std::string_view path);
// A relative path that stays below its folder: no leading "/", no ".." part, no NUL. For names that come from outside.
bool IsPathInside(std::string_view relativePath);

bool Exists(const std::string& path);
bool FolderExists(const std::string& path);
std::optional<int64_t> Length(const std::string& path);
std::optional<std::string> Read(const std::string& path);
// Ends the name of a file that is still being written. Lists leave such files out.
inline constexpr std::string_view UnfinishedEnding = ".unfinished";
// Through a temporary file and a rename: readers see the old or the new content, never half, also after a crash.
bool Write(const std::string& path, std::string_view content);
bool Delete(const std::string& path);
bool DeleteFolder(const std::string& path);
bool Move(const std::string& from, const std::string& to);
bool MakeFolders(const std::string& path);
// Full paths of the files below the folder whose name fits the pattern ("*.json"), with all subfolders, sorted.
std::vector<std::string> List(const std::string& folder, std::string_view pattern = "*");
std::vector<std::string> ListWithoutSubfolders(const std::string& folder, std::string_view pattern = "*");

}  // namespace Files
