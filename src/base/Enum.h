#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// The members of an enumeration, read once from the text of its declaration.
class EnumInfo {
public:
    struct Member {
        std::string_view Name;
        int64_t Value;
    };

    EnumInfo(std::string_view name, std::string_view declaration);

    std::string_view Name() const { return _name; }
    // In order of declaration.
    const std::vector<Member>& Members() const { return _members; }

    // None for a number without a member.
    const Member* FindMember(int64_t value) const;
    // A number without a member prints as the number.
    std::string NameOf(int64_t value) const;
    std::optional<int64_t> Find(std::string_view name, bool ignoreCase = false) const;

private:
    std::string_view _name;
    std::vector<Member> _members;
    std::vector<uint32_t> _byValue;
    std::vector<uint32_t> _byName;
};

// Declares an enumeration whose members are known by name at run time:
//     ENUM(CardRarity, int32_t, None, Common = 10, Rare, Count);
// Values are whole numbers, shifts (1 << 3), or combinations of earlier members (A | B).
#define ENUM(name, type, ...)                                    \
    enum class name : type { __VA_ARGS__ };                      \
    [[maybe_unused]] inline const EnumInfo& DescribeEnum(name) { \
        static const EnumInfo info(#name, #__VA_ARGS__);         \
        return info;                                             \
    }                                                            \
    static_assert(true)

// ENUM for a place inside a class.
#define NESTED_ENUM(name, type, ...)                                    \
    enum class name : type { __VA_ARGS__ };                             \
    [[maybe_unused]] friend inline const EnumInfo& DescribeEnum(name) { \
        static const EnumInfo info(#name, #__VA_ARGS__);                \
        return info;                                                    \
    }                                                                   \
    static_assert(true)

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E value) {
    { DescribeEnum(value) } -> std::same_as<const EnumInfo&>;
};

template <DescribedEnum E>
std::string ToString(E value) {
    return DescribeEnum(value).NameOf(static_cast<int64_t>(value));
}

template <DescribedEnum E>
std::optional<E> ParseEnum(std::string_view name, bool ignoreCase = false) {
    auto value = DescribeEnum(E()).Find(name, ignoreCase);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}
