/*
 * Reduces text to a form in which different spellings can be compared. Simplify folds case and
 * splits accents off through ICU, then walks the characters once and replaces, blanks, drops or
 * keeps each one. ToTyped is a separate and milder path that lowers the case by language and swaps
 * three characters.
 */
#include "base/TextSearch.h"

#include <unicode/casemap.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

#include <algorithm>

#include "base/Text.h"

namespace {

struct Letter {
    char32_t Written;
    std::u32string_view Typed;
};
constexpr Letter Letters[] = {{U'œ', U"oe"}, {U'æ', U"ae"}, {U'þ', U"th"},   {U'ø', U"o"}, {U'ł', U"l"}, {U'đ', U"d"},
                              {U'ð', U"d"},  {U'ħ', U"h"},  {U'ı', U"i"},    {U'−', U"-"}, {U'‐', U"-"}, {U'‑', U"-"},
                              {U'–', U"-"},  {U'—', U"-"},  {U'\'', U""},    {U'’', U""},  {U'‘', U""},  {U'ʼ', U""},
                              {U'´', U""},   {U'`', U""},   {U'\u00AD', U""}};

// In lower case, with accents behind their letters.
std::string TakeApart(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    std::string folded, apart;
    icu::StringByteSink<std::string> toFolded(&folded), toApart(&apart);
    icu::CaseMap::utf8Fold(0, {text.data(), static_cast<int32_t>(text.size())}, toFolded, nullptr, error);
    if (const icu::Normalizer2* normalizer = icu::Normalizer2::getNFDInstance(error))
        normalizer->normalizeUTF8(0, folded, toApart, nullptr, error);
    // ICU calls do nothing once error is set, so one check at the end covers both steps; on
    // failure the text comes back as it was.
    return U_SUCCESS(error) ? apart : std::string(text);
}

bool IsAccent(char32_t character, std::u32string_view before) {
    // й arrives as и and U+0306, and both are kept; é arrives as e and U+0301, and only e is left.
    constexpr char32_t First = 0x300, Last = 0x36F, Breve = 0x306;
    // й has one, but nobody writes и for it.
    return character >= First && character <= Last && !(character == Breve && before.ends_with(U'и'));
}

}  // namespace

std::string TextSearch::Simplify(std::string_view text) {
    std::u32string simple;
    for (char32_t character : Text::ToCharacters(TakeApart(text))) {
        // The table goes first: an entry with an empty Typed, such as ’, drops out here, and œ
        // becomes two characters.
        auto letter = std::ranges::find(Letters, character, &Letter::Written);
        if (letter != std::end(Letters))
            simple += letter->Typed;
        else if (u_isUWhiteSpace(static_cast<UChar32>(character)))
            simple += U' ';
        else if (!IsAccent(character, simple))
            simple += character;
    }
    return Text::FromCharacters(simple);
}

std::string TextSearch::ToTyped(std::string_view text, std::string_view language) {
    std::string typed = Text::ToLower(text, language);
    for (auto [printed, key] : {std::pair("\u00AD", ""), std::pair("\u00A0", " "), std::pair("\u2212", "-")})
        typed = Text::Replace(typed, printed, key);
    return typed;
}
