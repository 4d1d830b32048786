/*
 * Turns a YAML text into a tree of ContentNodes that know their lines. Parse hands packed texts to
 * PackedContent; others it checks and gives to the yaml-cpp parser, whose events TreeBuilder
 * gathers on a stack of open lists and maps. A closed one moves into the one below it, and the
 * outermost becomes Root. Bad or double keys are noted in the errors and reading goes on, while
 * exceptions end it without a tree.
 */
#include "base/ContentNode.h"

#include <algorithm>
#include <mutex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <utility>

#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/exceptions.h>
#include <yaml-cpp/parser.h>

#include "base/Lists.h"
#include "base/PackedContent.h"
#include "base/Text.h"

namespace {

// Puts the tree together from the parser's events.
class TreeBuilder final : public YAML::EventHandler {
public:
    TreeBuilder(std::string_view text, std::string_view file, std::vector<std::string>& errors)
        : _text(text), _file(file), _errors(errors) {
        // Parse builds its own faults from Root, so file and line must be there before the first
        // event. A text without a document returns this node as it is, of kind Nothing.
        Root.File = file;
        Root.Line = 1;
    }

    ContentNode Root;

    void OnDocumentStart(const YAML::Mark&) override {}
    void OnDocumentEnd() override {}

    void OnNull(const YAML::Mark& mark, YAML::anchor_t) override {
        Add(NewNode(mark, IsNullWritten(mark) ? ContentKind::None : ContentKind::Nothing));
    }

    void OnAlias(const YAML::Mark& mark, YAML::anchor_t) override {
        throw YAML::ParserException(mark, "names for parts of the file (&name, *name) are not supported");
    }

    void OnScalar(const YAML::Mark& mark, const std::string& tag, YAML::anchor_t, const std::string& value) override {
        ContentNode node = NewNode(mark, ContentKind::Text);
        // The parser's tag for what stands without quotes.
        node.IsQuoted = tag != "?";
        node.Text = value;
        Add(std::move(node));
    }

    void OnSequenceStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t,
                         YAML::EmitterStyle::value) override {
        Open(mark, ContentKind::List);
    }
    void OnSequenceEnd() override { Close(); }

    void OnMapStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t, YAML::EmitterStyle::value) override {
        Open(mark, ContentKind::Map);
    }
    void OnMapEnd() override {
        // Has to come before Close, which moves the map away.
        RemoveDoubleKeys(_open.back().Node);
        Close();
    }

private:
    struct OpenNode {
        ContentNode Node;
        // Of a map: the key whose value comes next.
        std::optional<ContentNode> Key;
    };

    ContentNode NewNode(const YAML::Mark& mark, ContentKind kind) const {
        // The parser counts lines from 0.
        return {.Kind = kind, .Line = mark.line + 1, .File = _file};
    }

    // The parser reports the same for "null" and for nothing at all; then the mark lies on what comes next.
    bool IsNullWritten(const YAML::Mark& mark) const {
        // The position is clamped to the text, as the mark may lie at its end or be negative.
        std::string_view rest = _text.substr(std::min(static_cast<size_t>(std::max(mark.pos, 0)), _text.size()));
        size_t end = std::min(rest.find_first_of(" \t\r\n,]}:#"), rest.size());
        std::string_view word = rest.substr(0, end);
        bool isNull = word == "null" || word == "~" || word == "Null" || word == "NULL";
        size_t next = rest.find_first_not_of(" \t", end);
        // In "a: null" the word is the value. In "a:" with "null: 1" on the next line the mark
        // lies on that second name, and the colon behind it shows that a has no value.
        return isNull && (next == std::string_view::npos || rest[next] != ':');
    }

    void Open(const YAML::Mark& mark, ContentKind kind) {
        // Bounds the recursion of whatever walks the tree later, ContentReader and the nodes' own
        // destructor included. The list or map number 101 inside one another is refused.
        if (_open.size() == static_cast<size_t>(ContentNode::MostDepth))
            throw YAML::ParserException(mark, "nested too deeply");
        _open.push_back({NewNode(mark, kind), std::nullopt});
    }

    void Close() {
        // Taken off the stack before Add, so that Add finds the surrounding list or map on top.
        ContentNode node = std::move(_open.back().Node);
        _open.pop_back();
        Add(std::move(node));
    }

    void Add(ContentNode node) {
        if (_open.empty()) {
            Root = std::move(node);
            return;
        }
        auto& [parent, key] = _open.back();
        // In a map, names and values arrive in turn; an empty `key` means that a name is due.
        if (parent.Kind == ContentKind::Map) {
            if (!key) {
                // A list or map as a name is reported but still takes the place of the key, with
                // an empty text. Otherwise its value would be taken for the next name and the rest
                // of the map would shift.
                if (node.Kind != ContentKind::Text)
                    _errors.push_back(node.Fault("", "expected a name before the colon"));
                key = std::move(node);
                return;
            }
            node.Key = std::move(key->Text);
            node.Line = node.Kind == ContentKind::Nothing ? key->Line : node.Line;
            key.reset();
        }
        parent.Entries.push_back(std::move(node));
    }

    void RemoveDoubleKeys(ContentNode& map) {
        std::set<std::string> keys;
        // From a: 1, b: 2, a: 3 the first two stay, and the fault names the line of the third.
        std::erase_if(map.Entries, [&](const ContentNode& entry) {
            bool isNew = keys.insert(entry.Key).second;
            if (!isNew)
                _errors.push_back(entry.Fault(entry.Key, "the name stands here for the second time"));
            return !isNew;
        });
    }

    std::string_view _text;
    std::string_view _file;
    std::vector<std::string>& _errors;
    std::vector<OpenNode> _open;
};

}  // namespace

std::string_view ContentNode::KeepName(std::string_view file) {
    static std::mutex lock;
    // Nodes hold views into these names. A set does not move its strings when it grows, and as it
    // is never deleted, the views hold even while globals are destroyed at exit.
    static auto& names = *new std::set<std::string, std::less<>>;
    std::lock_guard guard(lock);
    auto known = names.find(file);
    return known == names.end() ? *names.emplace(file).first : *known;
}

const ContentNode* ContentNode::Find(std::string_view key) const {
    // Null also for a node that is not a map, so callers need not check the kind first.
    return Kind == ContentKind::Map ? Lists::Find(Entries, key, &ContentNode::Key) : nullptr;
}

std::string ContentNode::Fault(std::string_view path, std::string_view what) const {
    std::string line(File);
    line += ':' + std::to_string(Line) + ": ";
    if (!path.empty())
        line.append(path).append(": ");
    return line.append(what);
}

std::optional<ContentNode> ContentNode::Parse(std::string_view text, std::string_view file,
                                              std::vector<std::string>& errors) {
    // Comes before the checks below, which are meant for YAML text; packed content need not be
    // UTF-8.
    if (PackedContent::IsPacked(text)) {
        try {
            return PackedContent::Read(text);
        } catch (const std::runtime_error& error) {
            errors.push_back(std::string(file) + ": " + error.what());
            return std::nullopt;
        }
    }
    if (text.starts_with("\xEF\xBB\xBF"))  // some editors mark UTF-8 files with it
        text.remove_prefix(3);
    TreeBuilder builder(text, KeepName(file), errors);
    auto fail = [&](int32_t line, std::string_view what) {
        // Fault reads just File and Line of Root, so this also works after Root has been moved
        // from.
        builder.Root.Line = line;
        errors.push_back(builder.Root.Fault("", what));
        return std::nullopt;
    };
    if (text.size() > MostBytes)
        return fail(1, "the file is too large");
    if (text.find('\0') != std::string_view::npos || Text::MakeValid(std::string(text)) != text)
        return fail(1, "expected a text in UTF-8");

    try {
        std::istringstream stream{std::string(text)};
        YAML::Parser parser(stream);
        parser.HandleNextDocument(builder);
        // Moved out before the parser is asked for another document, because that one would
        // overwrite Root. Its line is then the one reported.
        ContentNode root = std::move(builder.Root);
        if (parser.HandleNextDocument(builder))
            return fail(builder.Root.Line, "expected one document only");
        return root;
    } catch (const YAML::Exception& error) {
        return fail(error.mark.line + 1, error.msg);
    }
}
