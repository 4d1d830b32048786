/*
 * Points the content folder at a new temporary folder while the object lives, and collects what is
 * logged at error level or above in Errors.
 */
#include "tests/support/config/TestSource.h"

#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Random.h"
#include "config/GameConfiguration.h"

TestSource::TestSource() : _before(Files::ContentFolder()) {
    Files::SetContentFolder(Files::Join(std::filesystem::temp_directory_path().string(), "source-" + Random::Guid()));
    _folder = GameConfiguration::RootPath();
    Files::MakeFolders(_folder);
    Log::SetConsole(false);
    _listener = Log::AddListener([this](const LogEntry& entry) {
        if (entry.Level >= LogLevel::Error)
            Errors.push_back(entry.Text);
    });
}

TestSource::~TestSource() {
    Log::RemoveListener(_listener);
    Log::SetConsole(true);
    // Deletes whatever is the content folder now, so this must come before the old one is set
    // again, or that would be deleted.
    Files::DeleteFolder(Files::ContentFolder());
    Files::SetContentFolder(_before);
}

void TestSource::Write(std::string_view path, std::string_view text) {
    std::string file = Files::Join(_folder, path);
    Files::MakeFolders(std::filesystem::path(file).parent_path());
    Files::Write(file, text);
}

// A missing file reads as "", just like an empty one.
std::string TestSource::Read(std::string_view path) const {
    return Files::Read(Files::Join(_folder, path)).value_or("");
}
