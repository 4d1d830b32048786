/*
 * Fills C++ objects from a tree of ContentNodes, guided by the FieldType and ClassInfo that
 * describe them. Read picks the rule for a field's kind; records, lists, maps and optionals lead
 * back to it for their parts, with a ContentPath one step longer. A fault adds a line to Errors
 * and makes the result false, but the neighbouring entries are still read, so that one pass
 * reports many faults. Fields that the file does not name keep their values.
 */
#include "base/ContentReader.h"

#include <algorithm>
#include <array>
#include <optional>
#include <ranges>
#include <utility>

#include "base/JsonText.h"
#include "base/Text.h"
#include "base/Values.h"

namespace {

constexpr std::string_view TypeKey = "$type";

std::string Found(const ContentNode& node) {
    switch (node.Kind) {
        case ContentKind::Nothing:
            // An unquoted #FF8000 after "colour:" is a comment to YAML, so the value is missing;
            // hence the hint.
            return "nothing (a # begins a comment unless it is in quotes)";
        case ContentKind::None:
            return "null";
        case ContentKind::Text:
            return '"' + node.Text + '"';
        case ContentKind::List:
            return "a list of " + std::to_string(node.Entries.size());
        case ContentKind::Map:
            return "a map";
    }
    return {};
}

// For these kinds null clears the value. For others it goes on to the normal rule and fails there,
// as in "expected a number, found null".
bool CanBeNone(FieldKind kind) {
    return kind == FieldKind::Text || kind == FieldKind::Curve || kind == FieldKind::Pointer ||
           kind == FieldKind::Optional || kind == FieldKind::List || kind == FieldKind::Map || kind == FieldKind::Open;
}

bool IsWord(const ContentNode& node, std::string_view word) {
    // Quotes make a plain text of it, so "true" in quotes is no bool.
    return node.Kind == ContentKind::Text && !node.IsQuoted && node.Text == word;
}

// Written as in JSON, so that nobody has to guess what 010 or 1_000 mean.
std::optional<Json::Number> ParseNumber(const ContentNode& node) {
    if (node.Kind != ContentKind::Text || node.IsQuoted)
        return std::nullopt;
    try {
        Json::Reader reader(node.Text, {});
        Json::Number number = reader.ReadNumber();
        reader.End();
        return number;
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

bool ReadFloats(const ContentNode& list, float* numbers, size_t count) {
    if (list.Kind != ContentKind::List || list.Entries.size() != count)
        return false;
    // Read here first, so that a bad number in the middle leaves the target untouched. The array
    // limits `count` to 4.
    std::array<float, 4> read;
    for (size_t i = 0; i < count; i++) {
        auto number = ParseNumber(list.Entries[i]);
        if (!number || !number->ToFloat(read[i]))
            return false;
    }
    std::copy_n(read.begin(), count, numbers);
    return true;
}

bool ReadColour(const ContentNode& node, Colour& colour) {
    if (node.Kind == ContentKind::Text) {
        auto parsed = Colour::Parse(node.Text);
        colour = parsed.value_or(colour);
        return parsed.has_value();
    }
    Colour opaque;
    // A list of four fails the first try by its length and is read by the second. With three
    // numbers, the fourth part stays as a new Colour has it. The parts must lie in a row from r
    // on.
    if (!ReadFloats(node, &opaque.r, 3) && !ReadFloats(node, &opaque.r, 4))
        return false;
    colour = opaque;
    return true;
}

bool ReadQuaternion(const ContentNode& node, Quaternion& rotation) {
    Vector3 degrees;
    // Three numbers are angles in degrees; four are the parts of the quaternion itself, from x on.
    if (!ReadFloats(node, &degrees.x, 3))
        return ReadFloats(node, &rotation.x, 4);
    rotation = Quaternion::Euler(degrees);
    return true;
}

bool ReadCurve(const ContentNode& node, Curve& curve) {
    static constexpr std::pair<std::string_view, const Curve*> Named[] = {
        {"linear", &Curve::Linear},
        {"ease-in", &Curve::EaseIn},
        {"ease-out", &Curve::EaseOut},
        {"ease-in-out", &Curve::EaseInOut},
        {"ease-out-back", &Curve::EaseOutBack},
        {"strong-ease-out", &Curve::StrongEaseOut},
    };
    for (const auto& [name, named] : Named) {
        if (IsWord(node, name)) {
            curve = *named;
            return true;
        }
    }
    Curve read;
    for (const ContentNode& entry : node.Entries) {
        Curve::Key& key = read.Keys.emplace_back();
        // Fills time, value and slope in one go, so these must lie in a row in the key.
        if (!ReadFloats(entry, &key.Time, 3))
            return false;
    }
    // A text has no entries and passes the loop untouched, so it is refused here, as is a map. An
    // empty list gives a curve without keys.
    if (node.Kind != ContentKind::List)
        return false;
    curve = std::move(read);
    return true;
}

// One member, or several with "|" between them.
std::optional<int64_t> ParseMembers(const EnumInfo& info, std::string_view text) {
    // An empty text has no parts at all, not an empty one.
    if (text.empty())
        return std::nullopt;
    int64_t value = 0;
    for (auto name : std::views::split(text, '|')) {
        auto member = info.Find(Text::Trim({name.begin(), name.end()}));
        if (!member)
            return std::nullopt;
        // With members A = 1 and C = 4, "A | C" gives 5. One unknown name fails the whole text.
        value |= *member;
    }
    return value;
}

}  // namespace

std::string ContentPath::Text() const {
    if (!_above)
        return std::string(_name);
    // Goes up to the outermost path and appends on the way back: Shop, then items, then index 2,
    // then title give "Shop.items[2].title". Indices count from 0.
    return _above->Text() + _separator + (_separator == '[' ? std::to_string(_index) + ']' : std::string(_name));
}

bool ContentReader::Fail(const ContentNode& node, const ContentPath& path, std::string_view what) {
    Errors.push_back(node.Fault(path.Text(), what));
    // Returns false so that a check can end in `|| Fail(...)`.
    return false;
}

bool ContentReader::Read(const ContentNode& node, const FieldType& type, void* value, const ContentPath& path) {
    // Stands before the switch, so that a null empties an optional or pointer instead of being
    // read into its content.
    if (node.Kind == ContentKind::None && CanBeNone(type.Kind)) {
        Values::Clear(type, value);
        return true;
    }
    auto fail = [&](const std::string& expected) {
        return Fail(node, path, "expected " + expected + ", found " + Found(node));
    };
    switch (type.Kind) {
        case FieldKind::Bool: {
            bool isTrue = IsWord(node, "true");
            bool isRead = isTrue || IsWord(node, "false");
            if (isRead)
                *static_cast<bool*>(value) = isTrue;
            return isRead || fail("true or false");
        }
        case FieldKind::Integer:
            // ParseNumber comes first to refuse quotes and spellings that JSON does not know;
            // ParseInteger then reads the same text for the field's type. A field of 2 bytes asks
            // for "a whole number of 16 bits".
            return (ParseNumber(node) && Values::ParseInteger(type, value, node.Text)) ||
                   fail("a whole number of " + std::to_string(type.Size * 8) + " bits");
        case FieldKind::Float: {
            auto number = ParseNumber(node);
            double parsed = 0;
            bool isRead = number && number->ToFloat(parsed);
            if (isRead)
                Values::SetFloat(type, value, parsed);
            return isRead || fail("a number");
        }
        case FieldKind::Text:
            // Quotes do not matter here: 12 and true are texts, too. A name with nothing behind it
            // is refused, while "" gives an empty text.
            if (node.Kind == ContentKind::Text)
                *static_cast<std::string*>(value) = node.Text;
            return node.Kind == ContentKind::Text || fail("a text");
        case FieldKind::Enumeration: {
            auto number = node.Kind == ContentKind::Text ? ParseMembers(type.Enumeration(), node.Text) : std::nullopt;
            return (number && Values::SetInteger(type, value, *number)) ||
                   fail("a member of " + std::string(type.Enumeration().Name()));
        }
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4: {
            int parts = Values::PartCount(type.Kind);
            return ReadFloats(node, static_cast<float*>(value), static_cast<size_t>(parts)) ||
                   fail("a list of " + std::to_string(parts) + " numbers");
        }
        case FieldKind::Quaternion:
            return ReadQuaternion(node, *static_cast<Quaternion*>(value)) || fail("three angles in degrees");
        case FieldKind::Colour:
            return ReadColour(node, *static_cast<Colour*>(value)) ||
                   fail("a colour such as [1, 0.5, 0] or \"#FF8000\"");
        case FieldKind::Curve:
            return ReadCurve(node, *static_cast<Curve*>(value)) ||
                   fail("a curve's name or its points as [time, value, slope]");
        case FieldKind::Record:
        case FieldKind::Pointer:
            return node.Kind == ContentKind::Map ? ReadRecord(node, type, value, path) : fail("a map");
        case FieldKind::Optional: {
            const void* present = type.Optional->Get(value);
            // An empty optional gets a value to read into, and loses it again if that fails. One
            // that already held a value is read in place and keeps it, even after a fault.
            bool isRead =
                Read(node, *type.Element, present ? const_cast<void*>(present) : type.Optional->Emplace(value), path);
            if (!isRead && !present)
                type.Optional->Reset(value);
            return isRead;
        }
        case FieldKind::List:
            return node.Kind == ContentKind::List ? ReadList(node, type, value, path) : fail("a list");
        case FieldKind::Map:
            return node.Kind == ContentKind::Map ? ReadMap(node, type, value, path) : fail("a map");
        case FieldKind::Open: {
            // The answer is a complete message, empty on success, so it goes to Fail without the
            // usual "expected".
            std::string fault = ReadOpen(node, type, value);
            return fault.empty() || Fail(node, path, fault);
        }
    }
    return false;
}

bool ContentReader::ReadFields(const ContentNode& map, const ClassInfo& info, void* object, const ContentPath& path) {
    bool isRead = true;
    for (const ContentNode& entry : map.Entries) {
        // ReadRecord has already used this entry to choose the class.
        if (entry.Key == TypeKey)
            continue;
        const ContentPath entryPath(path, '.', entry.Key);
        const Field* field = info.FindField(entry.Key);
        bool isKnown = field || Fail(entry, entryPath, info.Name() + " has no such field");
        // An unknown name makes `isKnown` false, which keeps the null `field` from being used.
        // Read stands to the right of &= and not behind `isRead &&`, so an earlier fault does not
        // skip it.
        isRead &= isKnown && Read(entry, *field->Type, field->In(object), entryPath);
    }
    return isRead;
}

bool ContentReader::ReadRecord(const ContentNode& node, const FieldType& type, void* value, const ContentPath& path) {
    const ClassInfo* info = &type.Class();
    if (const ContentNode* name = node.Find(TypeKey)) {
        info = ClassInfo::Find(name->Text);
        // The named class must be the field's own or derived from it.
        if (!info || !info->Is(type.Class()))
            return Fail(*name, path, "expected a class of " + type.Class().Name() + ", found " + Found(*name));
    }
    void* object = value;
    if (type.Kind == FieldKind::Pointer)
        object = Values::OwnRecord(type, value, *info);
    // A record that lies directly in its owner has room for exactly its declared class, so a
    // derived one can stand only behind a pointer.
    if (!object || (type.Kind == FieldKind::Record && info != &type.Class()))
        return Fail(node, path, "a value of class " + info->Name() + " cannot stand here; name another after $type");
    return ReadFields(node, *info, object, path);
}

bool ContentReader::ReadList(const ContentNode& node, const FieldType& type, void* list, const ContentPath& path) {
    size_t size = node.Entries.size();
    // From 0, so that no entry keeps a field of the one that stood there.
    type.List->Resize(list, 0);
    type.List->Resize(list, size);
    // A list of fixed size may take fewer entries than asked for. With 5 in the file and room for
    // 4, nothing is read and the fault says "expected at most 4 entries".
    if (type.List->Size(list) < size)
        return Fail(node, path, "expected at most " + std::to_string(type.List->Size(list)) + " entries");
    bool isRead = true;
    for (size_t i = 0; i < size; i++) {
        // Entries lie Size bytes apart: with 12 bytes each, the one at index 2 begins at byte 24.
        void* entry = static_cast<char*>(type.List->Data(list)) + i * type.Element->Size;
        isRead &= Read(node.Entries[i], *type.Element, entry, ContentPath(path, i));
    }
    return isRead;
}

bool ContentReader::ReadMap(const ContentNode& node, const FieldType& type, void* map, const ContentPath& path) {
    type.Map->Clear(map);
    bool isRead = true;
    for (const ContentNode& entry : node.Entries) {
        // The name becomes a node of its own, so that keys follow the same rules as values. It
        // counts as unquoted, which lets the name 3 serve as an integer key.
        const ContentNode key{.Kind = ContentKind::Text, .Line = entry.Line, .File = entry.File, .Text = entry.Key};
        const ContentPath entryPath(path, '.', entry.Key);
        void* value = type.Map->Insert(map, [&](void* newKey) { isRead &= Read(key, *type.Key, newKey, entryPath); });
        // Read even if the key was bad, so that faults in the value are reported as well.
        isRead &= Read(entry, *type.Element, value, entryPath);
    }
    return isRead;
}

std::string ContentReader::ReadOpen(const ContentNode& node, const FieldType& type, void* value) {
    if (node.Kind != ContentKind::Text)
        return "expected a name, found " + Found(node);
    return type.Open->Read(type, value, node.Text) ? "" : "there is no " + Found(node);
}
