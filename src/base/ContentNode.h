#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class ContentKind : uint8_t {
    Nothing,  // "name:" with no value behind it
    None,     // null
    Text,     // also numbers, colours and all else that is one word
    List,
    Map,
};

// One value of an authored file, and where it stands there. A plain value: trees may be cut, merged and kept.
struct ContentNode {
    ContentKind Kind = ContentKind::Nothing;
    bool IsQuoted = false;
    int32_t Line = 0;
    // Lives as long as the process: see `KeepName`.
    std::string_view File;
    // The name in the surrounding map; empty in a list.
    std::string Key;
    std::string Text;
    // Of a list or map, in order. Keys of a map are unique.
    std::vector<ContentNode> Entries;

    const ContentNode* Find(std::string_view key) const;

    // The same name for good, because any value may refer to it.
    static std::string_view KeepName(std::string_view file);

    // A line that tells what is wrong here: "templates/Shop.yaml:12: Shop/_title: expected a number". `path` leads to
    // the value in the words of the author.
    std::string Fault(std::string_view path, std::string_view what) const;

    static constexpr size_t MostBytes = size_t{64} << 20;
    static constexpr int MostDepth = 100;

    // Reads a YAML text, or its packed form. None when it cannot be read at all; of double keys the first one counts.
    // Each fault adds a line to `errors`. May be called from any thread.
    static std::optional<ContentNode> Parse(std::string_view text, std::string_view file,
                                            std::vector<std::string>& errors);
};
