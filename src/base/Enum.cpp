#include "base/Enum.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <numeric>

namespace {

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front())))
        text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back())))
        text.remove_suffix(1);
    return text;
}

std::optional<int64_t> ParseNumber(std::string_view text) {
    bool negative = text.starts_with('-');
    if (negative)
        text = Trimmed(text.substr(1));
    int base = 10;
    if (text.starts_with("0x") || text.starts_with("0X")) {
        text.remove_prefix(2);
        base = 16;
    }
    while (!text.empty() && (text.back() == 'u' || text.back() == 'U' || text.back() == 'l' || text.back() == 'L'))
        text.remove_suffix(1);
    uint64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return static_cast<int64_t>(negative ? 0 - value : value);
}

// Names are ASCII; the standard function would go by the player's language.
char ToLower(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + ('a' - 'A')) : letter;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, ToLower, ToLower);
}

}  // namespace

EnumInfo::EnumInfo(std::string_view name, std::string_view declaration) : _name(name) {
    auto evaluate = [&](auto& self, std::string_view text) -> int64_t {
        text = Trimmed(text);
        if (size_t place = text.rfind('|'); place != std::string_view::npos)
            return self(self, text.substr(0, place)) | self(self, text.substr(place + 1));
        if (size_t place = text.rfind("<<"); place != std::string_view::npos)
            return self(self, text.substr(0, place)) << self(self, text.substr(place + 2));
        if (auto number = ParseNumber(text))
            return *number;
        if (auto earlier = std::ranges::find(_members, text, &Member::Name); earlier != _members.end())
            return earlier->Value;
        std::fprintf(stderr, "Enumeration %.*s: cannot read the value \"%.*s\"\n", static_cast<int>(name.size()),
                     name.data(), static_cast<int>(text.size()), text.data());
        std::abort();
    };

    int64_t next = 0;
    while (!Trimmed(declaration).empty()) {
        size_t end = std::min(declaration.find(','), declaration.size());
        std::string_view member = declaration.substr(0, end);
        declaration.remove_prefix(std::min(end + 1, declaration.size()));
        if (size_t equals = member.find('='); equals != std::string_view::npos) {
            next = evaluate(evaluate, member.substr(equals + 1));
            member = member.substr(0, equals);
        }
        _members.push_back({Trimmed(member), next++});
    }

    // Several members may share a value: the first declared gives the name.
    _byValue.resize(_members.size());
    std::iota(_byValue.begin(), _byValue.end(), 0);
    std::sort(_byValue.begin(), _byValue.end(), [&](uint32_t a, uint32_t b) {
        return std::pair(_members[a].Value, a) < std::pair(_members[b].Value, b);
    });
    _byName = _byValue;
    std::ranges::sort(_byName, {}, [&](uint32_t member) { return _members[member].Name; });
}

const EnumInfo::Member* EnumInfo::FindMember(int64_t value) const {
    auto found = std::lower_bound(_byValue.begin(), _byValue.end(), value,
                                  [&](uint32_t member, int64_t v) { return _members[member].Value < v; });
    return found != _byValue.end() && _members[*found].Value == value ? &_members[*found] : nullptr;
}

std::string EnumInfo::NameOf(int64_t value) const {
    const Member* member = FindMember(value);
    return member ? std::string(member->Name) : std::to_string(value);
}

std::optional<int64_t> EnumInfo::Find(std::string_view name, bool ignoreCase) const {
    if (ignoreCase) {
        auto found = std::ranges::find_if(_members, [&](const Member& m) { return EqualIgnoringCase(m.Name, name); });
        return found == _members.end() ? std::nullopt : std::optional(found->Value);
    }
    auto found = std::ranges::lower_bound(_byName, name, {}, [&](uint32_t member) { return _members[member].Name; });
    bool isFound = found != _byName.end() && _members[*found].Name == name;
    return isFound ? std::optional(_members[*found].Value) : std::nullopt;
}
