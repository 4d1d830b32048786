/*
 * Reads a JSON text into a tree that knows the place of each value, and corrects the text at those
 * places. ReadNode builds the tree by recursion, Set notes down replacements and insertions, and
 * Apply joins them with the untouched stretches in a single pass. Places count from the start of
 * the original text, so the nodes given to Set must come from the very text that the SourceChanges
 * holds.
 */
#include "config/authoring/SourceText.h"

#include <algorithm>

#include "base/StableSort.h"

static SourceNode ReadNode(Json::Reader& in, std::string_view text) {
    SourceNode node{.Kind = in.Next(), .Begin = in.ValuePlace()};
    switch (node.Kind) {
        case Json::Kind::Text:
            in.ReadText(node.Text);
            break;
        case Json::Kind::List:
            in.BeginList();
            while (in.NextEntry())
                node.Entries.push_back(ReadNode(in, text));
            break;
        case Json::Kind::Object: {
            in.BeginObject();
            for (size_t before = in.EndPlace(); in.NextKey(); before = in.EndPlace()) {
                std::string name(in.Key());
                // Only blanks and a comma stand before the name.
                size_t begin = text.find('"', before);
                node.Members.push_back({std::move(name), begin, ReadNode(in, text)});
            }
            break;
        }
        default:
            // Numbers and the like keep only their kind and place; whoever needs the value takes
            // it from the text.
            in.Skip();
    }
    node.End = in.EndPlace();
    return node;
}

SourceNode SourceNode::Parse(std::string_view text) {
    Json::Reader in(text, {});
    SourceNode node = ReadNode(in, text);
    in.End();
    return node;
}

const SourceNode* SourceNode::Find(std::string_view name) const {
    auto found =
        std::find_if(Members.rbegin(), Members.rend(), [&](const Member& member) { return member.Name == name; });
    return found == Members.rend() ? nullptr : &found->Value;
}

void SourceChanges::Set(const SourceNode& object, std::string_view name, std::string_view value) {
    if (const SourceNode* present = object.Find(name)) {
        // A value that is already there makes no change, so IsEmpty stays true when nothing
        // differs.
        if (_text.substr(present->Begin, present->End - present->Begin) != value)
            _changes.push_back({present->Begin, present->End, std::string(value)});
        return;
    }
    std::string member = Json::Quote(name) + ": " + std::string(value);
    if (object.Members.empty()) {
        // Setting a and then b in "{}" makes two insertions at place 1, the second with a leading
        // comma. Only the latest change is compared, so additions to one empty object must follow
        // each other directly.
        size_t inside = object.Begin + 1;
        // The change before this one may have begun to fill the same empty object.
        bool isFirst = _changes.empty() || _changes.back().End != inside;
        _changes.push_back({inside, inside, isFirst ? member : ", " + member});
        return;
    }
    // The new member stands as far from the last one as that does from what is before it.
    size_t last = object.Members.back().Begin;
    // If the last member stands on its own line with four blanks before it, the gap is the line
    // break and those blanks, and the new member is lined up below. For a single member right
    // behind the brace the gap is empty, and one blank is used instead.
    size_t gapBegin = _text.find_last_not_of(" \t\r\n", last - 1) + 1;
    std::string gap =
        object.Members.size() == 1 && gapBegin == last ? " " : std::string(_text.substr(gapBegin, last - gapBegin));
    size_t end = object.Members.back().Value.End;
    _changes.push_back({end, end, "," + gap + member});
}

std::string SourceChanges::Apply() const {
    std::vector<Change> inOrder = _changes;
    // The sort must be stable, since insertions at the same place have to keep the order of their
    // Set calls. Changes must not overlap, so replace a member only once.
    StableSort(inOrder, [](const Change& a, const Change& b) { return a.Begin < b.Begin; });
    std::string text;
    size_t unchangedFrom = 0;
    for (const Change& change : inOrder) {
        text += _text.substr(unchangedFrom, change.Begin - unchangedFrom);
        text += change.New;
        unchangedFrom = change.End;
    }
    return text += _text.substr(unchangedFrom);
}
