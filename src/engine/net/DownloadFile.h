#pragma once

#include <cstdint>
#include <fstream>
#include <string>
#include <string_view>

// The file that a download goes to. It takes its name only once it is complete. Of two that write the same file at
// once, the second one fails. On the network's thread.
class DownloadFile {
public:
    // A kept one stays when it is not finished, to be continued later.
    DownloadFile(const std::string& path, bool isKept);
    DownloadFile(const DownloadFile&) = delete;
    ~DownloadFile();

    // What is there to be continued. Nothing while it is not known of which version that is.
    int64_t Length();
    const std::string& Version() const { return _version; }

    // From the beginning. Without a version the file cannot be continued.
    void Begin(std::string version);
    void Continue();
    bool Write(std::string_view bytes);
    bool Finish();

private:
    void Open(std::ios::openmode how);

    const std::string _path;
    const std::string _unfinished;
    const std::string _versionFile;
    const bool _isKept;
    const bool _mayWrite;
    std::string _version;
    std::ofstream _file;
};
