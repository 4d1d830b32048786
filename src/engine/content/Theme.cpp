/*
 * Replaces names such as $gold in authored nodes by values from the theme file. The values are
 * read when first needed, once for each content source, and shared between threads under a lock
 * until they are forgotten.
 */
#include "engine/content/Theme.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>

#include "base/ContentNode.h"
#include "engine/content/ContentSource.h"

namespace {

using Values = std::shared_ptr<const ContentNode>;

struct ThemeCache {
    std::mutex Lock;
    std::map<uint32_t, Values> BySource;
};

ThemeCache& TheCache() {
    // Never freed: workers may use it to the very end.
    static auto& cache = *new ThemeCache;
    return cache;
}

bool IsName(const ContentNode& node) {
    // A lone "$" is no name, as at least one letter must follow.
    return node.Kind == ContentKind::Text && !node.IsQuoted && node.Text.size() > 1 && node.Text[0] == '$';
}

Values ValuesOf(const ContentSource& source, std::vector<std::string>& errors) {
    // Held while reading and parsing, too, so that a second thread waits for the values instead of
    // reading the file again.
    std::lock_guard lock(TheCache().Lock);
    Values& values = TheCache().BySource[source.Id];
    if (!values) {
        auto text = source.Read({"", "theme", ".yaml"});
        auto parsed = text ? ContentNode::Parse(*text, "theme.yaml", errors) : std::nullopt;
        // A theme that is missing or cannot be parsed is kept as an empty node, so it is not tried
        // again before Forget.
        values = std::make_shared<ContentNode>(std::move(parsed).value_or(ContentNode()));
    }
    return values;
}

// False when the theme lacks the value.
bool Replace(ContentNode& node, const ContentNode& values, std::vector<std::string>& errors) {
    // What is left out keeps its usual value.
    std::erase_if(node.Entries, [&](ContentNode& entry) { return !Replace(entry, values, errors); });
    if (!IsName(node))
        return true;
    const ContentNode* value = values.Find(std::string_view(node.Text).substr(1));
    if (!value) {
        errors.push_back(node.Fault(node.Key, "the theme has no value " + node.Text));
        return false;
    }
    // The node's key stays. Names within the value are not replaced, as the entries were gone
    // through before.
    node.Kind = value->Kind;
    node.IsQuoted = value->IsQuoted;
    node.Text = value->Text;
    node.Entries = value->Entries;
    return true;
}

bool HasNames(const ContentNode& node) {
    return IsName(node) || std::ranges::any_of(node.Entries, HasNames);
}

}  // namespace

void Theme::Apply(ContentNode& authored, const ContentSource& source, std::vector<std::string>& errors) {
    // Content without names needs neither the lock nor the file.
    if (HasNames(authored))
        Replace(authored, *ValuesOf(source, errors), errors);
}

void Theme::Forget() {
    std::lock_guard lock(TheCache().Lock);
    // Values still in use live on through their shared pointers.
    TheCache().BySource.clear();
}
