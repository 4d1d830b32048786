/*
 * Builds the run-time table of an enumeration from the text of its declaration and looks members
 * up by value or name. The constructor works out each value as the language would, then sorts two
 * lists of indices, so that `_members` can stay in order of declaration while both lookups search
 * by halves. Names remain views into the declaration, which must outlive the table.
 */
#include "base/Enum.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <numeric>
#include <ranges>

#include "base/Lists.h"
#include "base/Text.h"

namespace {

std::optional<int64_t> ParseNumber(std::string_view text) {
    bool negative = text.starts_with('-');
    text.remove_prefix(negative);
    int base = 10;
    if (text.starts_with("0x")) {
        text.remove_prefix(2);
        base = 16;
    }
    // 1u and 1ull are numbers, too.
    text = text.substr(0, text.find_last_not_of("uUlL") + 1);
    // Unsigned, so that 0xFFFFFFFFFFFFFFFF can be read; it becomes -1 in the cast. A minus is
    // applied by wrapping: 0 - 1 gives all bits set, again -1.
    uint64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    // The whole text must be a number. Otherwise `Evaluate` goes on to try it as a member's name.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return static_cast<int64_t>(negative ? 0 - value : value);
}

// The value that the compiler gives to a text behind "=".
int64_t Evaluate(std::string_view text, const std::vector<EnumInfo::Member>& earlier) {
    text = Text::Trim(text);
    // "|" binds more loosely than "<<", so it is split first: "A | 1 << 3" is A | 8. Splitting at
    // the last sign groups from the left, as the language does: "1 << 2 << 3" is (1 << 2) << 3.
    if (size_t place = text.rfind('|'); place != std::string_view::npos)
        return Evaluate(text.substr(0, place), earlier) | Evaluate(text.substr(place + 1), earlier);
    if (size_t place = text.rfind("<<"); place != std::string_view::npos)
        return Evaluate(text.substr(0, place), earlier) << Evaluate(text.substr(place + 2), earlier);
    if (auto number = ParseNumber(text))
        return *number;
    if (const auto* member = Lists::Find(earlier, text, &EnumInfo::Member::Name))
        return member->Value;
    std::fprintf(stderr, "Cannot read the value \"%.*s\" of an enumeration\n", static_cast<int>(text.size()),
                 text.data());
    std::abort();
}

}  // namespace

EnumInfo::EnumInfo(std::string_view name, std::string_view declaration) : _name(name) {
    int64_t next = 0;
    for (auto part : std::views::split(declaration, ',')) {
        std::string_view member(part.begin(), part.end());
        if (size_t equals = member.find('='); equals != std::string_view::npos) {
            // Evaluated before this member is added, so only earlier ones can be named. Counting
            // goes on from here: "None, Common = 10, Rare" gives 0, 10, 11.
            next = Evaluate(member.substr(equals + 1), _members);
            member = member.substr(0, equals);
        }
        // The last one may have a comma behind it, too.
        if (member = Text::Trim(member); !member.empty())
            _members.push_back({member, next++});
    }

    // Several members may share a value: the first declared gives the name.
    _byValue.resize(_members.size());
    std::iota(_byValue.begin(), _byValue.end(), 0);
    std::sort(_byValue.begin(), _byValue.end(), [&](uint32_t a, uint32_t b) {
        // The index breaks ties, so among equal values the first declared comes first, where
        // `lower_bound` finds it.
        return std::pair(_members[a].Value, a) < std::pair(_members[b].Value, b);
    });
    _byName = _byValue;
    std::ranges::sort(_byName, {}, [&](uint32_t member) { return _members[member].Name; });
}

const EnumInfo::Member* EnumInfo::FindMember(int64_t value) const {
    auto found = std::lower_bound(_byValue.begin(), _byValue.end(), value,
                                  [&](uint32_t member, int64_t v) { return _members[member].Value < v; });
    // The search stops at the first value that is not smaller, which may be a larger one: with 0,
    // 10, 11, looking for 5 stops at 10 and must answer none.
    return found != _byValue.end() && _members[*found].Value == value ? &_members[*found] : nullptr;
}

std::string EnumInfo::NameOf(int64_t value) const {
    const Member* member = FindMember(value);
    return member ? std::string(member->Name) : std::to_string(value);
}

std::optional<int64_t> EnumInfo::Find(std::string_view name, bool ignoreCase) const {
    // `_byName` is sorted with capitals and small letters apart, so it cannot be searched by
    // halves here.
    if (ignoreCase) {
        auto* found = Lists::FindIf(_members, [&](const Member& m) { return Text::EqualIgnoringCase(m.Name, name); });
        return found ? std::optional(found->Value) : std::nullopt;
    }
    auto found = std::ranges::lower_bound(_byName, name, {}, [&](uint32_t member) { return _members[member].Name; });
    bool isFound = found != _byName.end() && _members[*found].Name == name;
    return isFound ? std::optional(_members[*found].Value) : std::nullopt;
}
