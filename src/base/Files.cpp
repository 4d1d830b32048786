/*
 * Finds the client's folders and reads, writes, moves and lists files by path. Each folder is
 * worked out at its first request and then remembered behind one mutex, unless a setter has chosen
 * it before. Writing goes through a locked temporary file that is renamed over the target, and
 * listing skips such temporaries. Failures of the system calls come back as return values, not as
 * exceptions.
 */
#include "base/Files.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <utility>

namespace fs = std::filesystem;

namespace {

// Names the client's folders among those of other programs.
constexpr std::string_view ApplicationFolder = "CardClient";
constexpr const char* ContentVariable = "CARDCLIENT_CONTENT";

// `Guard` protects all three paths. An empty one has not been worked out yet.
struct Folders {
    std::mutex Guard;
    std::string Content, Persistent, Cache;
};

Folders& TheFolders() {
    // Never destroyed, so the folders can still be asked for while the program exits.
    static Folders& folders = *new Folders;
    return folders;
}

// Owns one file descriptor, with -1 for none. Moving leaves -1 behind, so the descriptor is closed
// once, and closing it also gives up the lock that `OpenLocked` took.
class OpenFile {
public:
    OpenFile(const std::string& path, int flags) : _file(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
    ~OpenFile() {
        if (_file >= 0)
            close(_file);
    }
    OpenFile(OpenFile&& other) noexcept : _file(std::exchange(other._file, -1)) {}
    explicit operator bool() const { return _file >= 0; }
    operator int() const { return _file; }

private:
    int _file;
};

std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/tmp";
}

// Only for this user, because settings and sign-ins lie there.
std::string MakeOwnFolder(const std::string& path) {
    // Missing parents get the usual mode and only the last folder gets 0700. A folder that exists
    // already keeps the mode it has.
    Files::MakeFolders(fs::path(path).parent_path());
    mkdir(path.c_str(), 0700);
    return path;
}

std::string UserFolder(const char* variable, std::string_view below) {
    // The variable counts only as an absolute path. `/data` gives `/data/CardClient`; without it,
    // a home of `/home/a` and `.cache` give `/home/a/.cache/CardClient`.
    const char* chosen = std::getenv(variable);
    return Files::Join(chosen && *chosen == '/' ? chosen : Files::Join(HomeFolder(), below), ApplicationFolder);
}

// Programs lie somewhere below the folder that also holds the content.
std::string FindContent() {
    if (const char* chosen = std::getenv(ContentVariable); chosen && *chosen)
        return chosen;
    std::error_code error;
    fs::path start = fs::read_symlink("/proc/self/exe", error).parent_path();
    // For `/opt/game/bin/client` this tries `content` in `/opt/game/bin`, `/opt/game` and `/opt`,
    // and stops before the root. If none exists, the path beside the program is the answer, so the
    // result is not empty and is remembered too.
    for (fs::path folder = start; folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::is_directory(folder / "content", error))
            return folder / "content";
    }
    return start / "content";
}

bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        // One call may take only part of the content. An interrupted call counts as zero bytes and
        // is repeated.
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR)
            return false;
        content.remove_prefix(static_cast<size_t>(std::max<ssize_t>(written, 0)));
    }
    return true;
}

// The lock keeps writers of one file apart, in other processes too. Whoever waited for it may hold a file that has
// been renamed meanwhile and then takes a new one.
OpenFile OpenLocked(const std::string& path) {
    for (;;) {
        // Opened without `O_TRUNC`, because another writer may be filling this file right now.
        // `Write` empties it once the lock is held.
        OpenFile file(path, O_WRONLY | O_CREAT);
        struct stat held, named;
        // Some file systems have no locks. There the last writer wins.
        while (file && flock(file, LOCK_EX) != 0 && errno == EINTR) {
        }
        if (!file || fstat(file, &held) != 0)
            return OpenFile({}, O_RDONLY);  // none: no file has an empty path
        // The path must still lead to the file that is locked. Inode numbers are unique only
        // within one device, so both are compared. Otherwise the descriptor is closed and a new
        // round starts.
        if (stat(path.c_str(), &named) == 0 && named.st_ino == held.st_ino && named.st_dev == held.st_dev)
            return file;
    }
}

}  // namespace

std::string Files::ContentFolder() {
    // The mutex is not recursive, so nothing called under it may ask for a folder here. The caller
    // gets a copy, which later changes do not touch.
    std::lock_guard lock(TheFolders().Guard);
    std::string& folder = TheFolders().Content;
    if (folder.empty())
        folder = FindContent();
    return folder;
}

std::string Files::PersistentFolder() {
    std::lock_guard lock(TheFolders().Guard);
    std::string& folder = TheFolders().Persistent;
    if (folder.empty())
        folder = MakeOwnFolder(UserFolder("XDG_DATA_HOME", ".local/share"));
    return folder;
}

std::string Files::CacheFolder() {
    std::lock_guard lock(TheFolders().Guard);
    std::string& folder = TheFolders().Cache;
    if (folder.empty())
        folder = MakeOwnFolder(UserFolder("XDG_CACHE_HOME", ".cache"));
    return folder;
}

std::string Files::WorkingFolder() {
    std::error_code error;
    return fs::current_path(error);
}

void Files::SetPersistentFolder(const std::string& path) {
    // A relative path is fixed to the working folder of this moment, and an absolute one replaces
    // it. The folders are made before the lock is taken, which then covers only the two
    // assignments.
    std::string folder = MakeOwnFolder(fs::path(WorkingFolder()) / path);
    std::string cache = MakeOwnFolder(Join(folder, "cache"));
    std::lock_guard lock(TheFolders().Guard);
    TheFolders().Persistent = folder;
    TheFolders().Cache = cache;
}

void Files::SetContentFolder(const std::string& path) {
    std::string folder = fs::path(WorkingFolder()) / path;
    std::lock_guard lock(TheFolders().Guard);
    TheFolders().Content = folder;
}

std::string Files::Join(std::string_view folder, std::string_view name) {
    std::string path(folder);
    // Unlike the `/` of `fs::path`, an absolute name does not replace the folder: `/a` and `/b`
    // give `/a//b`.
    if (!path.empty() && !path.ends_with('/') && !name.empty())
        path += '/';
    return path += name;
}

std::string Files::NameOf(std::string_view path) {
    // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0, so the whole path is the
    // name.
    return std::string(path.substr(path.rfind('/') + 1));
}

std::string Files::ExtensionOf(std::string_view path) {
    return fs::path(path).extension();
}

std::string Files::WithoutExtension(std::string_view path) {
    return std::string(path.substr(0, path.size() - ExtensionOf(path).size()));
}

bool Files::IsPathInside(std::string_view relativePath) {
    if (relativePath.empty() || relativePath.front() == '/' || relativePath.find('\0') != std::string_view::npos)
        return false;
    fs::path path(relativePath);
    // Whole parts are compared: `a..b/c` passes, while `a/../b` is refused although it would end
    // up inside.
    return std::find(path.begin(), path.end(), "..") == path.end();
}

bool Files::Exists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool Files::FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

std::optional<int64_t> Files::Length(const std::string& path) {
    std::error_code error;
    auto length = fs::file_size(path, error);
    return error ? std::nullopt : std::optional(static_cast<int64_t>(length));
}

std::optional<std::string> Files::Read(const std::string& path) {
    OpenFile file(path, O_RDONLY);
    struct stat status;
    // A folder can be opened for reading too, so it is turned away here.
    if (!file || fstat(file, &status) != 0 || S_ISDIR(status.st_mode))
        return std::nullopt;

    // One byte more than expected shows the end in the first call.
    std::string content(static_cast<size_t>(status.st_size) + 1, '\0');
    size_t length = 0;
    for (;;) {
        ssize_t count = read(file, content.data() + length, content.size() - length);
        if (count < 0 && errno != EINTR)
            return std::nullopt;
        if (count == 0)
            break;
        length += static_cast<size_t>(std::max<ssize_t>(count, 0));
        // A full buffer must grow before the next call, since reading into no space returns 0 and
        // would look like the end. A file that reports length 0 but has content gets 1, 2, then 4
        // bytes.
        if (length == content.size())
            content.resize(2 * length);
    }
    content.resize(length);
    return content;
}

bool Files::Write(const std::string& path, std::string_view content) {
    std::string unfinished = path + std::string(UnfinishedEnding);
    OpenFile file = OpenLocked(unfinished);
    if (!file)
        return false;
    // The order matters: leftovers of an earlier writer are cut off, and the content reaches the
    // disk before the rename makes it visible. The lock lasts until the function returns, so the
    // cleanup below also runs under it.
    if (ftruncate(file, 0) == 0 && WriteAll(file, content) && fdatasync(file) == 0 &&
        rename(unfinished.c_str(), path.c_str()) == 0)
        return true;
    unlink(unfinished.c_str());
    return false;
}

bool Files::Delete(const std::string& path) {
    return !FolderExists(path) && unlink(path.c_str()) == 0;
}

bool Files::DeleteFolder(const std::string& path) {
    std::error_code error;
    // On failure `remove_all` returns the largest number, which is above 0 as well, so `error` has
    // to be checked after it.
    return FolderExists(path) && fs::remove_all(path, error) > 0 && !error;
}

bool Files::Move(const std::string& from, const std::string& to) {
    if (rename(from.c_str(), to.c_str()) == 0)
        return true;
    if (errno != EXDEV)
        return false;
    // The other place is on another disk. The name is taken only once the copy is whole.
    std::string unfinished = to + std::string(UnfinishedEnding);
    std::error_code error;
    if (!fs::copy_file(from, unfinished, fs::copy_options::overwrite_existing, error) ||
        rename(unfinished.c_str(), to.c_str()) != 0) {
        unlink(unfinished.c_str());
        return false;
    }
    // The source goes last, so it is still whole if the copy or the rename fails.
    unlink(from.c_str());
    return true;
}

bool Files::MakeFolders(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    // `create_directories` also returns false for a folder that was there already, so the folder
    // itself is checked.
    return FolderExists(path);
}

static std::vector<std::string> ListFiles(const std::string& folder, std::string_view pattern, bool withSubfolders) {
    std::vector<std::string> paths;
    std::string wanted(pattern);
    std::error_code error;
    // Links are left out, so that a list never leads out of the folder.
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        if (!withSubfolders)
            entry.disable_recursion_pending();
        std::string name = entry->path().filename();
        // The pattern is held against the bare name, so `*.json` also finds `sub/a.json`.
        if (entry->symlink_status(error).type() == fs::file_type::regular && !name.ends_with(Files::UnfinishedEnding) &&
            fnmatch(wanted.c_str(), name.c_str(), 0) == 0)
            paths.push_back(entry->path());
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

std::vector<std::string> Files::List(const std::string& folder, std::string_view pattern) {
    return ListFiles(folder, pattern, true);
}

std::vector<std::string> Files::ListWithoutSubfolders(const std::string& folder, std::string_view pattern) {
    return ListFiles(folder, pattern, false);
}
