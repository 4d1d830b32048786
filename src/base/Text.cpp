/*
 * Works on UTF-8 text with the help of ICU: counting and cutting by characters, changing case,
 * comparing, splitting and reading numbers. Pure ASCII takes a short way where no language is
 * named, and the rest goes through ChangeCase or FoldCase. Conversions to and from single code
 * points put U+FFFD in place of what is not valid. Collators are costly to make, so they are kept
 * for all threads behind a lock.
 */
#include "base/Text.h"

#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <memory>
#include <mutex>

namespace {

bool IsAscii(std::string_view text) {
    // Whether char has a sign depends on the platform. As signed char, all bytes from 0x80 on are
    // negative.
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
}

// In UTF-8 all bytes of a character after its first have the form 10xxxxxx.
bool IsContinuation(char c) {
    return (c & 0xC0) == 0x80;
}

char LowerAscii(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
}

char UpperAscii(char c) {
    return c >= 'a' && c <= 'z' ? static_cast<char>(c + 'A' - 'a') : c;
}

using CaseChange = void (*)(const char* locale, uint32_t options, icu::StringPiece text, icu::ByteSink& sink,
                            icu::Edits* edits, UErrorCode& error);

// The result may differ in length from the text, as "ß" becomes "SS" in upper case; the size given
// to the sink is only a hint. If ICU fails, the text comes back unchanged.
std::string ChangeCase(std::string_view text, std::string_view language, CaseChange change) {
    std::string result;
    icu::StringByteSink<std::string> sink(&result, static_cast<int32_t>(text.size()));
    UErrorCode error = U_ZERO_ERROR;
    change(std::string(language).c_str(), 0, icu::StringPiece(text.data(), static_cast<int32_t>(text.size())), sink,
           nullptr, error);
    return U_SUCCESS(error) ? result : std::string(text);
}

std::string FoldCase(std::string_view text) {
    return ChangeCase(text, {},
                      [](const char*, uint32_t options, icu::StringPiece piece, icu::ByteSink& sink, icu::Edits* edits,
                         UErrorCode& error) { icu::CaseMap::utf8Fold(options, piece, sink, edits, error); });
}

// None when the language has no order of its own.
const icu::Collator* CollatorOf(std::string_view language) {
    static std::mutex guard;
    static std::map<std::string, std::unique_ptr<icu::Collator>, std::less<>> collators;

    // The lock covers only the lookup. The pointer stays good after it, because entries are never
    // removed and a map does not move its nodes. A failure is stored as null, so it is not tried
    // again.
    std::lock_guard lock(guard);
    auto found = collators.find(language);
    if (found == collators.end()) {
        std::string name(language);
        UErrorCode error = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale(name.c_str()), error));
        found = collators.emplace(std::move(name), U_SUCCESS(error) ? std::move(collator) : nullptr).first;
    }
    return found->second.get();
}

template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
    Number value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops at the first character that does not fit, so "12a" ends early and gives
    // none. So do an empty text, a leading space or plus sign, and a number out of range.
    bool isWhole = error == std::errc() && end == text.data() + text.size();
    return isWhole ? std::optional(value) : std::nullopt;
}

}  // namespace

size_t Text::Length(std::string_view text) {
    return text.size() - static_cast<size_t>(std::count_if(text.begin(), text.end(), IsContinuation));
}

std::string_view Text::First(std::string_view text, size_t count) {
    size_t end = 0;
    // Goes on through continuation bytes after the count has reached 0, so the last character
    // stays whole. For one character of "éa" it takes both bytes of "é" and stops at "a".
    while (end < text.size() && (count > 0 || IsContinuation(text[end]))) {
        if (!IsContinuation(text[end]))
            count--;
        end++;
    }
    return text.substr(0, end);
}

std::u32string Text::ToCharacters(std::string_view text) {
    std::u32string characters;
    // Enough in all cases, since each character takes at least one byte.
    characters.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        UChar32 character;
        U8_NEXT_OR_FFFD(text.data(), at, text.size(), character);
        characters += static_cast<char32_t>(character);
    }
    return characters;
}

std::string Text::FromCharacters(std::u32string_view characters) {
    std::string text;
    text.reserve(characters.size());
    for (char32_t character : characters) {
        char bytes[U8_MAX_LENGTH];
        int32_t length = 0;
        UBool isBad = false;
        // Surrogates and values above 0x10FFFF have no UTF-8 form and are reported as bad.
        U8_APPEND(bytes, length, U8_MAX_LENGTH, static_cast<uint32_t>(character), isBad);
        text += isBad ? std::string_view("\uFFFD") : std::string_view(bytes, static_cast<size_t>(length));
    }
    return text;
}

// Looks for a bad byte first, so a valid text is returned without being built anew.
std::string Text::MakeValid(std::string text) {
    for (size_t at = 0; at < text.size();) {
        UChar32 character;
        U8_NEXT(text.data(), at, text.size(), character);
        if (character < 0)
            return FromCharacters(ToCharacters(text));
    }
    return text;
}

std::string Text::ToLower(std::string_view text) {
    if (!IsAscii(text))
        return ToLower(text, "");
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), LowerAscii);
    return result;
}

std::string Text::ToUpper(std::string_view text) {
    if (!IsAscii(text))
        return ToUpper(text, "");
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), UpperAscii);
    return result;
}

// No short way for ASCII here, because the language matters there too: in Turkish "I" becomes "ı".
std::string Text::ToLower(std::string_view text, std::string_view language) {
    return ChangeCase(text, language, icu::CaseMap::utf8ToLower);
}

std::string Text::ToUpper(std::string_view text, std::string_view language) {
    return ChangeCase(text, language, icu::CaseMap::utf8ToUpper);
}

// One text beyond ASCII is enough to need folding for both. Folding can change the length, so
// "Straße" equals "STRASSE".
bool Text::EqualIgnoringCase(std::string_view a, std::string_view b) {
    if (IsAscii(a) && IsAscii(b)) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                          [](char x, char y) { return LowerAscii(x) == LowerAscii(y); });
    }
    return FoldCase(a) == FoldCase(b);
}

int Text::Compare(std::string_view a, std::string_view b, std::string_view language) {
    if (const icu::Collator* collator = CollatorOf(language)) {
        UErrorCode error = U_ZERO_ERROR;
        auto order = collator->compareUTF8({a.data(), static_cast<int32_t>(a.size())},
                                           {b.data(), static_cast<int32_t>(b.size())}, error);
        if (U_SUCCESS(error))
            return order;
    }
    // Byte order is the fallback when there is no collator or it fails.
    return a.compare(b);
}

// Reads the whole text forwards, since characters differ in length. The first one that is no white
// space sets the start, and each such one moves the end: "  a b " gives 2 and 5, so "a b". With
// white space alone the end stays 0 and the result is empty.
std::string_view Text::Trim(std::string_view text) {
    size_t start = text.size(), end = 0;
    for (size_t at = 0; at < text.size();) {
        size_t before = at;
        UChar32 character;
        U8_NEXT(text.data(), at, text.size(), character);
        if (!u_isUWhiteSpace(character)) {
            start = std::min(start, before);
            end = at;
        }
    }
    return end > start ? text.substr(start, end - start) : std::string_view();
}

// Empty parts are kept: "a,,b" gives three, and an empty text gives one empty part.
std::vector<std::string> Text::Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Text::Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < parts.size(); i++) {
        if (i > 0)
            text += separator;
        text += parts[i];
    }
    return text;
}

std::string Text::Replace(std::string text, std::string_view what, std::string_view with) {
    // An empty text is found everywhere without moving on, so the loop below would never end.
    if (what.empty())
        return text;
    std::string result;
    size_t at = 0;
    // The search goes on behind each match and never looks into what was put in: "aa" replaced by
    // "b" in "aaa" gives "ba".
    for (size_t found; (found = text.find(what, at)) != std::string::npos; at = found + what.size())
        result.append(text, at, found - at).append(with);
    return at == 0 ? text : result.append(text, at);
}

std::optional<int32_t> Text::ToInt(std::string_view text) {
    return ToNumber<int32_t>(text);
}

std::optional<int64_t> Text::ToInt64(std::string_view text) {
    return ToNumber<int64_t>(text);
}

std::optional<double> Text::ToDouble(std::string_view text) {
    auto value = ToNumber<double>(text);
    // from_chars also reads "inf" and "nan", which are no use as numbers here.
    return value && std::isfinite(*value) ? value : std::nullopt;
}
