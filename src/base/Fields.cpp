/*
 * Builds one table for each described class and looks up fields, operations and classes by name.
 * Constructing a table fetches the base's table first and copies its entries, lets the class's own
 * `Describe` append to them, then sorts an index over the field names. The finished table enters a
 * registry shared by the whole process. A mistake in a description ends the program at once.
 */
#include "base/Fields.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <map>
#include <numeric>
#include <ranges>

#include "base/Lists.h"

namespace {

struct Registry {
    std::map<std::string, const ClassInfo*, std::less<>> ByName;
    std::vector<const ClassInfo*> All;
};

Registry& TheRegistry() {
    // Built at the first call, so classes can register while globals of other files are still
    // being initialised, in whatever order.
    static Registry registry;
    return registry;
}

// "... [T = CardActions::Damage]" becomes "CardActions.Damage"; unnamed namespaces are left out.
std::string StoredName(std::string_view functionName) {
    // Takes what follows `T = ` without the closing bracket. `CardActions::(anonymous
    // namespace)::Damage` gives `CardActions.Damage`, since the part with the leading parenthesis
    // is skipped.
    size_t start = functionName.rfind("T = ") + 4;
    std::string_view rest = functionName.substr(start, functionName.size() - start - 1);
    std::string name;
    while (!rest.empty()) {
        size_t end = rest.find("::");
        std::string_view part = rest.substr(0, end);
        rest = end == std::string_view::npos ? std::string_view() : rest.substr(end + 2);
        if (part.starts_with('('))
            continue;
        if (!name.empty())
            name += '.';
        name += part;
    }
    return name;
}

[[noreturn]] void StopForMistake(const std::string& name, const std::string& mistake) {
    std::fprintf(stderr, "Described class %s %s\n", name.c_str(), mistake.c_str());
    std::abort();
}

// Quicker to compare than the alphabetical order.
bool IsBefore(std::string_view a, std::string_view b) {
    return a.size() != b.size() ? a.size() < b.size() : a < b;
}

Ptr<Record>& AsPointer(void* pointer) {
    return *static_cast<Ptr<Record>*>(pointer);
}
std::vector<Ptr<Record>>& AsPointers(void* list) {
    return *static_cast<std::vector<Ptr<Record>>*>(list);
}

}  // namespace

const PointerOperations AnyPointer{
    .Get = [](const void* pointer) { return AsPointer(const_cast<void*>(pointer)).Get(); },
    .Set = [](void* pointer, Record* record) { AsPointer(pointer) = Ptr<Record>(record); }};

const ListOperations AnyPointerList{.Size = [](const void* list) { return AsPointers(const_cast<void*>(list)).size(); },
                                    .Data = [](void* list) -> void* { return AsPointers(list).data(); },
                                    .Resize = [](void* list, size_t size) { AsPointers(list).resize(size); }};

void FieldList::Add(const char* name, size_t offset, const FieldType& type, FieldFlags flags) {
    _fields.push_back({name, &type, static_cast<uint32_t>(offset), flags});
}

const char* FieldList::PropertyName(const char* member) {
    // Fields keep only views of these names. A deque does not move its strings when it grows at
    // the end, and this one is never destroyed.
    static auto& names = *new std::deque<std::string>;
    std::string& name = names.emplace_back(member[0] == '_' ? member + 1 : member);
    name[0] = static_cast<char>(std::tolower(name[0]));
    return name.c_str();
}

const ClassInfo& ClassInfo::Register(const Setup& setup) {
    auto* info = new ClassInfo(setup);
    if (!TheRegistry().ByName.emplace(info->_name, info).second)
        StopForMistake(info->_name, "exists twice");
    TheRegistry().All.push_back(info);
    return *info;
}

ClassInfo::ClassInfo(const Setup& setup)
    : _name(StoredName(setup.FunctionName)),
      _base(setup.Base ? &setup.Base() : nullptr),
      _size(setup.Size),
      _create(setup.Create) {
    // Offsets count from the start of the object, so its `Described` part must lie there. A cast
    // that moved the probe address shows otherwise.
    if (setup.DescribedAddress != Setup::ProbeAddress)
        StopForMistake(_name, "must list its described base first");
    FieldList list;
    if (_base) {
        list._fields = _base->_fields;
        list._operations = _base->_operations;
    }
    setup.Describe(list);
    _fields = std::move(list._fields);
    _operations = std::move(list._operations);

    _byName.resize(_fields.size());
    std::iota(_byName.begin(), _byName.end(), uint16_t{0});
    auto nameOf = [&](uint16_t place) { return _fields[place].Name; };
    // Shorter names come first: `Goal` before `Count`. Equal names become neighbours, so one pass
    // finds duplicates, also between a base and its derived class.
    std::ranges::sort(_byName, IsBefore, nameOf);
    auto twice = std::ranges::adjacent_find(_byName, {}, nameOf);
    if (twice != _byName.end())
        StopForMistake(_name, "has two fields named " + std::string(nameOf(*twice)));
}

bool ClassInfo::Is(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->_base) {
        if (info == &other)
            return true;
    }
    return false;
}

const Field* ClassInfo::FindField(std::string_view name) const {
    auto nameOf = [&](uint16_t place) { return _fields[place].Name; };
    // Needs the same order as the sort in the constructor. The result is the first name not before
    // the wanted one, possibly a different name or the end.
    auto found = std::ranges::lower_bound(_byName, name, IsBefore, nameOf);
    return found != _byName.end() && nameOf(*found) == name ? &_fields[*found] : nullptr;
}

const ClassOperation* ClassInfo::FindOperation(std::string_view name) const {
    // Operations of the base were copied in first, so searching from the back meets the derived
    // class's own entry earlier.
    auto newestFirst = _operations | std::views::reverse;
    return Lists::Find(newestFirst, name, &ClassOperation::Name);
}

Ptr<Record> ClassInfo::CreateRecord() const {
    // `Is` is asked before anything is created, because the cast holds only for records.
    return _create && Is(Record::StaticClass()) ? Ptr<Record>(static_cast<Record*>(_create())) : nullptr;
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    constexpr std::string_view Namespace = "QUVRA.";
    auto& byName = TheRegistry().ByName;
    auto found = byName.find(name);
    // The full name wins; only when it is missing is `QUVRA.CardActions.Damage` tried as
    // `CardActions.Damage`.
    if (found == byName.end() && name.starts_with(Namespace))
        found = byName.find(name.substr(Namespace.size()));
    return found == byName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& ClassInfo::All() {
    return TheRegistry().All;
}
