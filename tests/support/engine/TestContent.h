#pragma once

#include <string>
#include <string_view>

// A content folder of its own for one test.
class TestContent {
public:
    TestContent();
    TestContent(const TestContent&) = delete;
    ~TestContent();

    // `path` as in the real folder: "templates/Shop.yaml".
    void Write(std::string_view path, std::string_view text);
    // Adds a real file, or all below a folder such as "templates".
    void AddReal(std::string_view path);
    const std::string& Folder() const { return _folder; }

private:
    std::string _folder;
    std::string _before;
};
