/*
 * Writes a download to an unfinished file beside its target and moves it into place at the end. A
 * second file holds the version of those bytes, so that a later object for the same path can ask
 * for Length() and go on with Continue(), while Begin() starts over.
 */
#include "engine/net/DownloadFile.h"

#include <filesystem>
#include <set>
#include <utility>

#include "base/Files.h"

// The files that are being written. Only the network's thread uses them.
static std::set<std::string> written;

DownloadFile::DownloadFile(const std::string& path, bool isKept)
    : _path(path),
      _unfinished(path + std::string(Files::UnfinishedEnding)),
      _versionFile(path + ".version" + std::string(Files::UnfinishedEnding)),
      _isKept(isKept),
      _mayWrite(written.insert(path).second) {
    if (_isKept && _mayWrite)
        _version = Files::Read(_versionFile).value_or("");
}

DownloadFile::~DownloadFile() {
    if (!_mayWrite)
        return;
    // Finish() clears the version too, so only a kept download that broke off leaves its two files
    // behind.
    if (!_isKept || _version.empty()) {
        Files::Delete(_unfinished);
        Files::Delete(_versionFile);
    }
    written.erase(_path);
}

int64_t DownloadFile::Length() {
    // Closing flushes buffered bytes, so that the length counts them. Write() fails until Begin()
    // or Continue() opens the file again.
    _file.close();
    return _version.empty() ? 0 : Files::Length(_unfinished).value_or(0);
}

void DownloadFile::Begin(std::string version) {
    // The old bytes go first: they must never stand beside the new version.
    Open(std::ios::trunc);
    _version = std::move(version);
    // A version that could not be stored is forgotten, which makes Length() 0.
    if (!_isKept || !_mayWrite || _version.empty() || !Files::Write(_versionFile, _version)) {
        _version.clear();
        if (_mayWrite)
            Files::Delete(_versionFile);
    }
}

void DownloadFile::Continue() {
    Open(std::ios::app);
}

void DownloadFile::Open(std::ios::openmode how) {
    if (!_mayWrite)
        return;
    Files::MakeFolders(std::filesystem::path(_path).parent_path());
    _file = std::ofstream(_unfinished, std::ios::binary | how);
}

bool DownloadFile::Write(std::string_view bytes) {
    return _file.is_open() && _file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
}

bool DownloadFile::Finish() {
    // Closing a file that was never opened sets the fail bit, so a second writer moves nothing.
    _file.close();
    if (!_file || !Files::Move(_unfinished, _path))
        return false;
    Files::Delete(_versionFile);
    _version.clear();
    return true;
}
