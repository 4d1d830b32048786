/*
 * Rewrites the short forms of authored motion, in place, into maps that the asset reader can fill
 * records from. The walk goes from the outside in: each map is resolved before its entries are
 * visited. Curves and events are checked and expanded there, and the latest time among them
 * becomes the length where none is written. Faults are collected in the file's errors with their
 * place, and the walk goes on, so one reading reports several of them.
 */
#include "engine/motion/MotionText.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Text.h"
#include "engine/content/AssetLoader.h"
#include "engine/motion/AnimatedValue.h"

namespace {

// Takes line and file from the node it stands in for, so that later faults still point to the
// authored place.
ContentNode Word(const ContentNode& place, std::string key, std::string text) {
    return {.Kind = ContentKind::Text,
            .Line = place.Line,
            .File = place.File,
            .Key = std::move(key),
            .Text = std::move(text)};
}

std::string TextOf(const ContentNode& map, std::string_view key) {
    const ContentNode* entry = map.Find(key);
    return entry ? entry->Text : std::string();
}

double TimeOf(const ContentNode& node) {
    // Text that is no number counts as 0, so it can never become the latest time.
    return Text::ToDouble(node.Text).value_or(0);
}

// Turns a number, flag, vector or colour into a list of four numbers. Answers how many were given.
int SpreadToFour(ContentNode& value) {
    std::vector<ContentNode> numbers;
    if (value.Kind == ContentKind::List) {
        numbers = std::move(value.Entries);
    } else if (auto colour = Colour::Parse(value.Text)) {
        // Colours become text again, because the reader expects the same form as for numbers
        // written out.
        for (float part : {colour->r, colour->g, colour->b, colour->a})
            numbers.push_back(Word(value, {}, std::to_string(part)));
    } else {
        bool isFlag = value.Text == "true" || value.Text == "false";
        numbers.push_back(Word(value, {}, isFlag ? std::to_string(value.Text == "true") : value.Text));
    }
    auto given = static_cast<int>(numbers.size());
    // Three numbers are taken as a colour without opacity: [1, 0.5, 0] becomes 1, 0.5, 0, 1. Fewer
    // are filled with zeros, so 5 becomes 5, 0, 0, 0.
    bool isOpaque = given == 3;
    while (numbers.size() < 4)
        numbers.push_back(Word(value, {}, isOpaque ? "1" : "0"));
    value.Kind = ContentKind::List;
    value.Entries = std::move(numbers);
    return given;
}

// Whether a key may have so many numbers where others are wanted. 0 stands for one number or a colour, and a colour may
// leave out how opaque it is.
bool Fits(int given, int wanted) {
    return wanted == 0 ? given == 1 || given >= 3 : given == wanted || (wanted == 4 && given == 3);
}

class ShortForms {
public:
    explicit ShortForms(std::vector<std::string>& errors) : _errors(errors) {}

    void Resolve(ContentNode& node, const std::string& path) {
        if (node.Kind == ContentKind::Map)
            ResolveMap(node, path);
        for (ContentNode& entry : node.Entries) {
            bool isInList = node.Kind == ContentKind::List;
            // Entries of a list have no key of their own and share the path of the list.
            Resolve(entry, isInList ? path : path + (path.empty() ? "" : ".") + entry.Key);
        }
    }

private:
    void ResolveMap(ContentNode& map, const std::string& path) {
        // Already a complete "length" entry. Curves and events only replace its text, so it can be
        // added as it is; with nothing later than 0 the length is 0.
        ContentNode lastTime = Word(map, "length", "0");
        for (ContentNode& entry : map.Entries) {
            if (entry.Key == "class")
                entry.Key = "$type";
            if (entry.Key == "curves") {
                for (ContentNode& curve : entry.Entries)
                    ResolveCurve(curve, path + ".curves", lastTime);
            }
            if (entry.Key == "events") {
                for (ContentNode& event : entry.Entries)
                    ResolveEvent(event, lastTime);
            }
        }
        // Added after the loop, since growing the entries while walking them would break the
        // iteration. With a last key at 1.2 and an event at 0.8, the length becomes 1.2.
        if ((map.Find("curves") || map.Find("events")) && !map.Find("length"))
            map.Entries.push_back(lastTime);
    }

    void ResolveCurve(ContentNode& curve, const std::string& path, ContentNode& lastTime) {
        std::string component = TextOf(curve, "component"), fieldName = TextOf(curve, "field");
        std::string place = path + " " + TextOf(curve, "path") + "/" + component + "." + fieldName;
        auto field = AnimatedField::Find(component, fieldName);
        ContentNode* keys = Lists::Find(curve.Entries, "keys", &ContentNode::Key);
        if (!field || !keys || keys->Entries.empty()) {
            Fail(curve, place,
                 field               ? "has no keys"
                 : component.empty() ? "objects have no such value; that of a component needs its name"
                                     : "there is no such value that can be animated");
            // An emptied curve keeps its place in the list, but its keys no longer count for the
            // length.
            curve.Entries.clear();
            return;
        }
        for (ContentNode& key : keys->Entries)
            ResolveKey(key, place, field->Numbers);
        auto time = [](const ContentNode& key) { return key.Entries.empty() ? 0 : TimeOf(key.Entries.front()); };
        // With less_equal as the order, equal neighbours count as unsorted too: times 0, 1, 1 are
        // refused, as are 0, 2, 1.
        if (!std::ranges::is_sorted(keys->Entries, std::ranges::less_equal(), time))
            Fail(curve, place, "the times of its keys must grow");
        // ResolveKey leaves at least the time in each key, so there is a first entry to read even
        // after a fault.
        TakeLater(lastTime, keys->Entries.back().Entries.front());
    }

    void ResolveKey(ContentNode& key, const std::string& path, int numbers) {
        if (key.Kind != ContentKind::List || key.Entries.size() < 2 || key.Entries.size() > 3) {
            Fail(key, path, "expected a key as [time, value] or [time, value, ease-in]");
            key.Entries = {Word(key, "time", "0")};
        } else {
            // The place in the list decides the name: [1.2, 0, ease-out] becomes time 1.2, value
            // 0, ease ease-out.
            constexpr const char* Names[] = {"time", "value", "ease"};
            for (size_t i = 0; i < key.Entries.size(); i++)
                key.Entries[i].Key = Names[i];
            int given = SpreadToFour(key.Entries[1]);
            if (!Fits(given, numbers))
                Fail(key, path,
                     "expected " + std::to_string(std::max(numbers, 1)) + " numbers at each time, found " +
                         std::to_string(given));
        }
        key.Kind = ContentKind::Map;
    }

    static void ResolveEvent(ContentNode& event, ContentNode& lastTime) {
        for (ContentNode& entry : event.Entries) {
            if (entry.Key == "time")
                TakeLater(lastTime, entry);
            if (entry.Key != "value")
                continue;
            // Quotes keep digits as text: value: 1 becomes a number, value: "1" a text.
            bool isNumber = !entry.IsQuoted && Text::ToInt(entry.Text);
            entry.Key = isNumber ? "number" : "text";
        }
    }

    static void TakeLater(ContentNode& last, const ContentNode& time) {
        // Copies the text as written instead of printing the number anew, which could round it.
        if (TimeOf(time) > TimeOf(last))
            last.Text = time.Text;
    }

    void Fail(const ContentNode& node, const std::string& path, std::string_view what) {
        _errors.push_back(node.Fault(path, what));
    }

    std::vector<std::string>& _errors;
};

}  // namespace

std::optional<ContentNode> MotionText::Parse(AssetFile& file) {
    auto document = ContentNode::Parse(file.Read(), file.Name, file.Errors);
    // Faults in the short forms do not withhold the document; it is returned with them noted in
    // the file's errors.
    if (document)
        ShortForms(file.Errors).Resolve(*document, {});
    return document;
}
