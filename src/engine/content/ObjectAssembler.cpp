/*
 * Turns authored files into complete object trees. Each root starts as a copy of the template that
 * it uses, if any, and its own components, children, parameters and keys are laid over that.
 * Templates go through the same steps and are then shared by all assemblers through a locked
 * cache. Parameters stay in the tree until the whole file is done, because users of a template set
 * them, and are then removed. Mistakes are added to the caller's list of errors, and the work goes
 * on with the rest.
 */
#include "engine/content/ObjectAssembler.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "base/PackedContent.h"
#include "engine/content/ContentSource.h"
#include "engine/content/ObjectKey.h"
#include "engine/content/Theme.h"
#include "engine/content/Workers.h"

namespace {

constexpr std::string_view PlainKeys[] = {"active", "layer", "tag", "position", "rotation", "scale"};

constexpr int MostTargetDepth = 20;

bool IsObjectKey(std::string_view key) {
    return std::ranges::find(PlainKeys, key) != std::end(PlainKeys) || ObjectKey::Find(key);
}

// The file and line are taken over so that an error about a node made here still points to a place
// the author knows.
ContentNode EmptyMap(const ContentNode& standingAt, std::string key) {
    ContentNode map;
    map.Kind = ContentKind::Map;
    map.File = standingAt.File;
    map.Line = standingAt.Line;
    map.Key = std::move(key);
    return map;
}

// The entry of this name, counting from 0 where names repeat.
ContentNode* FindEntry(ContentNode& map, std::string_view key, int occurrence = 0) {
    for (ContentNode& entry : map.Entries) {
        // The count drops on a matching name alone, since the comparison comes first: with
        // occurrence 1 the first match is passed over and the second returned.
        if (entry.Key == key && occurrence-- == 0)
            return &entry;
    }
    return nullptr;
}

// The reference points into the entries of the map, so it holds only until another entry is added
// there.
ContentNode& EntryOf(ContentNode& map, const std::string& key) {
    ContentNode* entry = FindEntry(map, key);
    return entry ? *entry : map.Entries.emplace_back(EmptyMap(map, key));
}

// Maps are laid over each other entry by entry, everything else is replaced.
void SetValue(ContentNode& map, const ContentNode& value) {
    ContentNode* present = FindEntry(map, value.Key);
    if (!present) {
        map.Entries.push_back(value);
    } else if (present->Kind == ContentKind::Map && value.Kind == ContentKind::Map && !value.Find("$type")) {
        for (const ContentNode& entry : value.Entries)
            SetValue(*present, entry);
    } else {
        *present = value;
    }
}

// "Style.Size" leads into a record.
void SetField(ContentNode& fields, std::string_view field, ContentNode value) {
    size_t dot = field.find('.');
    // For "Style.Size" the record Style is found or made first, then Size is set inside it.
    if (dot != std::string_view::npos)
        return SetField(EntryOf(fields, std::string(field.substr(0, dot))), field.substr(dot + 1), std::move(value));
    // The value arrives under the name of the parameter and must take that of the field before it
    // is laid over the map.
    value.Key = field;
    SetValue(fields, value);
}

void RemoveParameters(ContentNode& object) {
    std::erase_if(object.Entries, [](const ContentNode& entry) { return entry.Key == "parameters"; });
    if (ContentNode* children = FindEntry(object, "children"))
        std::ranges::for_each(children->Entries, RemoveParameters);
}

struct PartCache {
    std::mutex Lock;
    std::map<std::pair<uint32_t, std::string>, std::shared_ptr<const ContentNode>> Parts;
};

PartCache& TheParts() {
    // Never freed: workers may use it to the very end.
    static auto& cache = *new PartCache;
    return cache;
}

}  // namespace

ObjectAssembler::ObjectAssembler(const ContentSource& source, std::vector<std::string>& errors)
    : _source(source), _errors(errors) {}

void ObjectAssembler::Fail(const ContentNode& node, const std::string& path, std::string_view what) {
    _errors.push_back(node.Fault(path, what));
}

ContentNode ObjectAssembler::Assemble(std::string_view bytes, std::string_view fileName) {
    ContentNode roots = AssembleRoots(bytes, fileName);
    // AssembleRoots leaves the parameters in, because ReadPart calls it, too, and needs them.
    std::ranges::for_each(roots.Entries, RemoveParameters);
    return roots;
}

ContentNode ObjectAssembler::AssembleRoots(std::string_view bytes, std::string_view fileName) {
    auto authored = ContentNode::Parse(bytes, fileName, _errors);
    if (!authored)
        return {};
    // Packed files were put together before.
    if (PackedContent::IsPacked(bytes))
        return std::move(*authored);
    // Templates come through here as well, so each authored file gets the theme before it is laid
    // over or under another.
    Theme::Apply(*authored, _source, _errors);
    ContentNode roots = EmptyMap(*authored, {});
    if (authored->Kind != ContentKind::Map)
        Fail(*authored, {}, "expected objects with their names");
    for (const ContentNode& object : authored->Entries)
        roots.Entries.push_back(AssembleObject(object, object.Key));
    return roots;
}

ContentNode ObjectAssembler::AssembleObject(const ContentNode& authored, const std::string& path) {
    // The name is that of the user, not of the template. The entries are copied below, as the part
    // is shared with other threads and must not change.
    ContentNode object = EmptyMap(authored, authored.Key);
    if (const ContentNode* use = authored.Find("use")) {
        // If the template is not found, the object is still made from what its author wrote beside
        // "use".
        if (Part part = FindPart(*use, path))
            object.Entries = part->Entries;
    }
    Apply(object, authored, path);
    return object;
}

// --- Templates that others use ---

void ObjectAssembler::ForgetParts() {
    Theme::Forget();
    decltype(PartCache::Parts) parts;
    {
        // The lock is held just for the swap. Whoever still holds a part keeps it alive through
        // its shared pointer.
        std::lock_guard lock(TheParts().Lock);
        parts.swap(TheParts().Parts);
    }
    // Freeing that many small pieces takes longer than a frame.
    Workers::Run([parts = std::move(parts)] {});
}

ObjectAssembler::Part ObjectAssembler::FindPart(const ContentNode& name, const std::string& path) {
    if (name.Kind != ContentKind::Text) {
        Fail(name, path + "/use", "expected the name of a template");
        return nullptr;
    }
    // If a uses b and b uses a, the second request for a comes while _open is [a, b]. Without this
    // check the reading would never end.
    if (std::ranges::find(_open, name.Text) != _open.end()) {
        Fail(name, path, "the template " + name.Text + " uses itself");
        return nullptr;
    }
    // The Id stands for the source, because an address could be used again by a later one.
    auto key = std::pair(_source.Id, name.Text);
    {
        std::lock_guard lock(TheParts().Lock);
        auto known = TheParts().Parts.find(key);
        if (known != TheParts().Parts.end())
            return known->second;
    }
    // The lock must not be held here: reading a template leads back into this method for those
    // that it uses, and the mutex cannot be locked twice by one thread.
    _open.push_back(name.Text);
    Part part = ReadPart(name.Text);
    _open.pop_back();
    // A failure is not cached, so each place that names the missing template gets its own error.
    if (!part) {
        Fail(name, path, "there is no template " + name.Text);
        return nullptr;
    }
    std::lock_guard lock(TheParts().Lock);
    // Two workers may have read the same template at once. The first to arrive is kept, and
    // emplace hands it to the second as well.
    return TheParts().Parts.emplace(key, part).first->second;
}

ObjectAssembler::Part ObjectAssembler::ReadPart(const std::string& name) {
    // What is packed has no parameters any more, which users may set.
    const ContentSource::File file{TemplateFolder, name, Extension};
    auto bytes = _source.ReadAuthored(file);
    if (!bytes)
        return nullptr;
    ContentNode roots = AssembleRoots(*bytes, _source.NameOf(file));
    // The first root is the template; further ones in the file are ignored.
    return roots.Entries.empty() ? nullptr : std::make_shared<ContentNode>(std::move(roots.Entries.front()));
}

// --- Laying one thing over another ---

void ObjectAssembler::Apply(ContentNode& object, const ContentNode& authored, const std::string& path) {
    if (authored.Kind != ContentKind::Map)
        return Fail(authored, path, "expected an object; an empty one is written {}, and null removes one");
    // Keys come last, because they may set what the object gets here.
    if (const ContentNode* components = authored.Find("components"))
        ApplyComponents(object, *components, path);
    if (const ContentNode* children = authored.Find("children"))
        ApplyChildren(object, *children, path);
    // Parameters come before keys, so an object can declare a parameter and set it in the same
    // place.
    if (const ContentNode* parameters = authored.Find("parameters"))
        ApplyParameters(object, *parameters, path);
    for (const ContentNode& entry : authored.Entries) {
        if (entry.Key != "use" && entry.Key != "components" && entry.Key != "children" && entry.Key != "parameters")
            ApplyKey(object, entry, path);
    }
}

std::vector<ContentNode> ObjectAssembler::NamedEntries(const ContentNode& authored, const std::string& path) {
    if (authored.Kind == ContentKind::Map)
        return authored.Entries;
    if (authored.Kind != ContentKind::List)
        Fail(authored, path, "expected names with their values");
    std::vector<ContentNode> named;
    for (const ContentNode& entry : authored.Entries) {
        // A bare name stands for an empty map: [Image, {Button: {Size: 3}}] gives Image without
        // fields and Button with one. Laid over something that is present, an empty map changes
        // nothing.
        if (entry.Kind == ContentKind::Text)
            named.push_back(EmptyMap(entry, entry.Text));
        else if (entry.Kind == ContentKind::Map && entry.Entries.size() == 1)
            named.push_back(entry.Entries.front());
        else
            Fail(entry, path, "expected one name in each entry of the list");
    }
    return named;
}

void ObjectAssembler::ApplyComponents(ContentNode& object, const ContentNode& authored, const std::string& path) {
    ContentNode& components = EntryOf(object, "components");
    std::map<std::string, int> seen;
    for (const ContentNode& entry : NamedEntries(authored, path + "/components")) {
        // Repeated names are matched by their order. If the template has one Image and the author
        // lists two, the first is laid over it and the second is added.
        ContentNode* present = FindEntry(components, entry.Key, seen[entry.Key]++);
        // It is only marked here and erased after the loop. Erasing it now would shift the count,
        // and the next entry of the same name would miss its partner.
        if (entry.Kind == ContentKind::None && present)
            present->Kind = ContentKind::None;
        else if (entry.Kind == ContentKind::None)
            Fail(entry, path, "there is no " + entry.Key + " to remove");
        else if (entry.Kind != ContentKind::Map)
            Fail(entry, path + "/" + entry.Key, "expected fields in {}, or null to remove the component");
        else if (!present)
            components.Entries.push_back(entry);
        else
            for (const ContentNode& field : entry.Entries)
                SetValue(*present, field);
    }
    std::erase_if(components.Entries, [](const ContentNode& entry) { return entry.Kind == ContentKind::None; });
}

void ObjectAssembler::ApplyChildren(ContentNode& object, const ContentNode& authored, const std::string& path) {
    ContentNode& children = EntryOf(object, "children");
    std::map<std::string, int> seen;
    for (const ContentNode& entry : NamedEntries(authored, path + "/children")) {
        std::string childPath = path + "/" + entry.Key;
        ContentNode* present = FindEntry(children, entry.Key, seen[entry.Key]++);
        if (entry.Kind == ContentKind::None && present)
            present->Kind = ContentKind::None;
        else if (entry.Kind == ContentKind::None)
            Fail(entry, path, "there is no " + entry.Key + " to remove");
        else if (!present)
            children.Entries.push_back(AssembleObject(entry, childPath));
        else if (entry.Find("use"))
            *present = AssembleObject(entry, childPath);
        else
            Apply(*present, entry, childPath);
    }
    std::erase_if(children.Entries, [](const ContentNode& entry) { return entry.Kind == ContentKind::None; });
}

void ObjectAssembler::ApplyParameters(ContentNode& object, const ContentNode& authored, const std::string& path) {
    if (authored.Kind != ContentKind::Map)
        return Fail(authored, path + "/parameters", "expected names with the fields that they set");
    ContentNode& parameters = EntryOf(object, "parameters");
    for (const ContentNode& parameter : authored.Entries) {
        // ApplyKey looks for parameters first, so a parameter called "scale" would hide the real
        // key.
        if (IsObjectKey(parameter.Key))
            Fail(parameter, path + "/parameters", "the name " + parameter.Key + " has a meaning of its own");
        else
            SetValue(parameters, parameter);
    }
}

// A parameter is handed on to its targets, and anything else must be a key of the object. With the
// parameter title: Label/Text.Value, the key title: Hi sets Value in the component Text of the
// child Label.
void ObjectAssembler::ApplyKey(ContentNode& object, const ContentNode& value, const std::string& path, int depth) {
    ContentNode* parameters = FindEntry(object, "parameters");
    const ContentNode* parameter = parameters ? parameters->Find(value.Key) : nullptr;
    if (!parameter) {
        if (IsObjectKey(value.Key))
            SetValue(object, value);
        else
            Fail(value, path, "an object has no key or parameter " + value.Key);
        return;
    }
    // Setting a target changes the tree that holds the parameter.
    ContentNode targets = *parameter;
    if (targets.Kind != ContentKind::List)
        return SetTarget(object, targets, value, path, depth + 1);
    // Each target gets its own copy of the value, as SetTarget renames it.
    for (const ContentNode& target : targets.Entries)
        SetTarget(object, target, value, path, depth + 1);
}

// A target is a path of children, then a component with its field, or a key or parameter of the object there.
void ObjectAssembler::SetTarget(ContentNode& object, const ContentNode& target, ContentNode value,
                                const std::string& path, int depth) {
    // Parameters may set parameters of what lies below, but a mistake can make a circle.
    if (depth > MostTargetDepth)
        return Fail(target, path, "the parameter " + value.Key + " sets itself");

    ContentNode* owner = &object;
    std::string_view rest = target.Text;
    // "Window/Title/Text.Size" leads to the child Window, then to Title, and leaves "Text.Size" in
    // rest. Where a name repeats, the first child is taken. A missing child makes owner null and
    // ends the loop.
    for (size_t slash; owner && (slash = rest.find('/')) != std::string_view::npos; rest.remove_prefix(slash + 1))
        owner = FindEntry(EntryOf(*owner, "children"), rest.substr(0, slash));
    if (!owner)
        return Fail(target, path, "the parameter " + value.Key + " sets " + target.Text + ", which is not there");

    for (ContentNode& component : EntryOf(*owner, "components").Entries) {
        // The dot belongs to the comparison, or a component Text would also match "TextBox.Size".
        if (rest.starts_with(component.Key + "."))
            return SetField(component, rest.substr(component.Key.size() + 1), std::move(value));
    }
    // The component is not there yet, because only those need it who use the parameter.
    if (rest.find('.') != std::string_view::npos)
        return SetField(EntryOf(*owner, "components"), rest, std::move(value));
    value.Key = rest;
    // What is left may be a parameter of the child, which leads back to SetTarget. Passing the
    // depth on is what stops a circle.
    ApplyKey(*owner, value, path, depth);
}
