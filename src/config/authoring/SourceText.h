#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/JsonText.h"

// One value of a JSON text and where it stands, for those who correct the text instead of writing it anew.
struct SourceNode {
    struct Member;

    Json::Kind Kind = Json::Kind::Null;
    // In bytes; `End` is the first one behind the value.
    size_t Begin = 0;
    size_t End = 0;
    // The text itself, when the value is one.
    std::string Text;
    std::vector<SourceNode> Entries;
    std::vector<Member> Members;

    // The member of that name, or none. Of several the last one counts.
    const SourceNode* Find(std::string_view name) const;

    // Throws Json::Error for a broken text.
    static SourceNode Parse(std::string_view text);
};

struct SourceNode::Member {
    std::string Name;
    // Where the name's first quote stands.
    size_t Begin = 0;
    SourceNode Value;
};

// Changes of one text. Everything else in it stays as its author wrote it.
class SourceChanges {
public:
    explicit SourceChanges(std::string_view text) : _text(text) {}

    // Gives the object's member this value, and adds the member where it is missing.
    void Set(const SourceNode& object, std::string_view name, std::string_view value);

    bool IsEmpty() const { return _changes.empty(); }
    std::string Apply() const;

private:
    struct Change {
        size_t Begin;
        size_t End;
        std::string New;
    };

    std::string_view _text;
    std::vector<Change> _changes;
};
