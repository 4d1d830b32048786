/*
 * Gives a test an empty content folder of its own for as long as the object lives, then sets the
 * old one again and deletes the temporary one.
 */
#include "tests/support/engine/TestContent.h"

#include <filesystem>

#include "base/Files.h"
#include "base/Random.h"
#include "engine/draw/TextLayout.h"

TestContent::TestContent()
    : _folder(Files::Join(std::filesystem::temp_directory_path().string(), "content-" + Random::Guid())),
      _before(Files::ContentFolder()) {
    // Fonts are read once in a process, and come from the real folder.
    TextLayout text;
    // Has to happen while the real folder is still set, as the new one holds no fonts.
    text.SetText("a");
    text.LineCount();
    Files::MakeFolders(_folder);
    Files::SetContentFolder(_folder);
}

TestContent::~TestContent() {
    Files::SetContentFolder(_before);
    Files::DeleteFolder(_folder);
}

void TestContent::Write(std::string_view path, std::string_view text) {
    std::string file = Files::Join(_folder, path);
    Files::MakeFolders(std::filesystem::path(file).parent_path());
    Files::Write(file, text);
}

void TestContent::AddReal(std::string_view path) {
    std::filesystem::path target = Files::Join(_folder, path);
    std::filesystem::create_directories(target.parent_path());
    using enum std::filesystem::copy_options;
    // Copies from the folder that was set before this object. `path` may be a file or a whole
    // folder, and replaces files the test has already written there.
    std::filesystem::copy(Files::Join(_before, path), target, recursive | overwrite_existing);
}
