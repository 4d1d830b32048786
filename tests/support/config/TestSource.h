#pragma once

#include <string>
#include <string_view>
#include <vector>

// A source folder of its own for one test. Errors are kept instead of printed.
class TestSource {
public:
    TestSource();
    TestSource(const TestSource&) = delete;
    ~TestSource();

    // `path` as in the real folder: "CardCollection/Core.json".
    void Write(std::string_view path, std::string_view text);
    std::string Read(std::string_view path) const;
    const std::string& Folder() const { return _folder; }

    std::vector<std::string> Errors;

private:
    std::string _before;
    std::string _folder;
    int _listener;
};
