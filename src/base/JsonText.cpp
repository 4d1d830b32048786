/*
 * Reads and writes JSON piece by piece, without building a tree. Reader moves `_at` forward
 * through a text it does not own, and SkipBlanks keeps in `_value` where the current piece begins,
 * which is the place that Fail names. Callers follow BeginObject or BeginList with NextKey or
 * NextEntry until that answers false, and must read or skip the value in between. Writer appends
 * to a single string, with `_isFirst` and `_afterKey` deciding about commas. Both directions use
 * SkipPlain to find the letters that need care, so plain stretches are copied or viewed whole.
 */
#include "base/JsonText.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstring>
#include <utility>

#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace {

// Stands for what is no character.
constexpr uint32_t Replacement = 0xFFFD;

// Letters that stand in a JSON text as they are: ASCII without quote, backslash and control characters.
constexpr std::array<bool, 256> PlainLetters = [] {
    std::array<bool, 256> plain{};
    for (size_t letter = ' '; letter < 0x80; letter++)
        plain[letter] = letter != '"' && letter != '\\';
    return plain;
}();

// Eight at once: what is not plain sets the highest bit of its byte in one of the four numbers.
bool AreAllPlain(const char* eightLetters) {
    constexpr uint64_t Each = 0x0101010101010101;
    uint64_t letters;
    std::memcpy(&letters, eightLetters, sizeof letters);
    // XOR turns a quote into a 0 byte, and 0 - 1 wraps to 0xFF with its highest bit set; 0x21
    // gives 3 - 1 = 2 and stays clear. A borrow can spoil the byte above, but it only starts at a
    // byte that is marked itself, so the answer for the eight together stays exact.
    uint64_t quotes = (letters ^ (Each * '"')) - Each;
    uint64_t backslashes = (letters ^ (Each * '\\')) - Each;
    // Letters below 0x20 wrap the same way: a newline gives 0x0A - 0x20 = 0xEA. Bytes from 0x80 up
    // have the highest bit already, which is why `letters` itself is part of the test.
    uint64_t controls = letters - Each * ' ';
    return ((letters | quotes | backslashes | controls) & (Each * 0x80)) == 0;
}

// Answers the first place that is not plain, or `end`. The fast loop stops before a block with
// such a letter, and the slow loop finds it there or walks the last few bytes.
const char* SkipPlain(const char* at, const char* end) {
    while (end - at >= 8 && AreAllPlain(at))
        at += 8;
    // char may be signed; without the cast a byte such as 0xC3 would index before the table.
    while (at != end && PlainLetters[static_cast<uint8_t>(*at)])
        ++at;
    return at;
}

// Answers the character at `at`, and moves `at` behind it.
uint32_t TakeCharacter(const char*& at, const char* end) {
    const char* text = at;
    ptrdiff_t length = 0;
    UChar32 character;
    // `at` must not be `end` here. Malformed bytes come out as U+FFFD and at least one byte is
    // taken, so loops over a broken text still come to an end.
    U8_NEXT_OR_FFFD(text, length, end - text, character);
    at += length;
    return static_cast<uint32_t>(character);
}

// Checks nothing: a surrogate half would come out as malformed UTF-8, which is why
// ReadEscapedCharacter answers U+FFFD for a half that stands alone.
void AppendCharacter(std::string& text, uint32_t character) {
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, character);
    text.append(bytes, length);
}

void AppendCode(std::string& text, uint32_t unit) {
    constexpr char Digits[] = "0123456789abcdef";
    text += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4)
        text += Digits[unit >> shift & 0xF];
}

void AppendEscaped(std::string& text, char letter) {
    constexpr std::string_view Letters = "\"\\\b\f\n\r\t", Names = "\"\\bfnrt";
    size_t place = Letters.find(letter);
    if (place == std::string_view::npos)
        return AppendCode(text, static_cast<uint8_t>(letter));
    text += '\\';
    text += Names[place];
}

// Alternates between plain stretches, copied in one go, and single characters that need work.
// Malformed bytes are written as U+FFFD, so a broken input still gives valid UTF-8.
void AppendQuoted(std::string& to, std::string_view text, bool asciiOnly) {
    to += '"';
    const char* at = text.data();
    const char* end = at + text.size();
    while (true) {
        const char* first = std::exchange(at, SkipPlain(at, end));
        to.append(first, at);
        if (at == end)
            break;
        // SkipPlain stopped at ASCII, so this is a quote, a backslash or a control character.
        if (U8_IS_SINGLE(*at)) {
            AppendEscaped(to, *at++);
            continue;
        }
        uint32_t character = TakeCharacter(at, end);
        if (!asciiOnly) {
            AppendCharacter(to, character);
        } else if (character <= 0xFFFF) {
            AppendCode(to, character);
        } else {
            AppendCode(to, U16_LEAD(character));
            AppendCode(to, U16_TRAIL(character));
        }
    }
    to += '"';
}

bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

// Whether a number that no float can hold is too small for one, not too large.
bool IsTiny(std::string_view number) {
    size_t exponentAt = std::min(number.find_first_of("eE"), number.size());
    std::string_view exponentText = number.substr(std::min(exponentAt + 1, number.size()));
    // from_chars takes a leading minus but no plus.
    if (exponentText.starts_with('+'))
        exponentText.remove_prefix(1);
    int32_t exponent = 0;
    // An exponent beyond int32_t decides by its sign alone: 1e-9999999999 is tiny, 1e9999999999 is
    // not. Without an exponent it stays 0.
    if (std::from_chars(exponentText.data(), exponentText.data() + exponentText.size(), exponent).ec ==
        std::errc::result_out_of_range)
        return exponentText.starts_with('-');
    // The exponent moves the point. In a tiny number it then stands before the first digit that is not 0.
    size_t point = std::min(number.find('.'), exponentAt);
    // In 0.001e-400 the point is at 1 and the first such digit at 4: -400 + 1 < 4, so it is tiny.
    // In 1e400 it is 400 + 1 against 0, so it is too large. A minus sign shifts both places by one
    // and changes nothing.
    return exponent + static_cast<int64_t>(point) < static_cast<int64_t>(number.find_first_of("123456789"));
}

// The text must already have the form of a JSON number, as ReadNumber ensures, because only the
// out-of-range result is looked at.
template <class T>
bool ParseFloat(std::string_view text, T& value) {
    if (std::from_chars(text.data(), text.data() + text.size(), value).ec != std::errc::result_out_of_range)
        return true;
    // from_chars leaves the value untouched when it is out of range, so 0 is set here, even where
    // the answer is false.
    value = 0;
    return IsTiny(text);
}

}  // namespace

namespace Json {

// Parsed from the text for each type; a float taken from a double would be rounded twice.
bool Number::ToFloat(float& value) const {
    return ParseFloat(Text, value);
}
bool Number::ToFloat(double& value) const {
    return ParseFloat(Text, value);
}

Error FaultAt(std::string_view text, size_t place, std::string_view what) {
    std::string_view before = text.substr(0, place);
    auto line = std::ranges::count(before, '\n') + 1;
    before.remove_prefix(before.rfind('\n') + 1);
    auto column = std::ranges::count_if(before, [](char c) { return (c & 0xC0) != 0x80; }) + 1;
    return Error("Line " + std::to_string(line) + ", column " + std::to_string(column) + ": " + std::string(what));
}

Reader::Reader(std::string_view text, const ReadOptions& options) : _options(options) {
    if (text.size() > options.MostBytes)
        throw Error("The text has " + std::to_string(text.size()) + " bytes, more than the " +
                    std::to_string(options.MostBytes) + " that are allowed");
    _start = _at = _value = text.data();
    _end = _start + text.size();
    // `_start` stays before the mark, so places still count from the first byte of the text.
    if (text.starts_with("\xEF\xBB\xBF"))  // some editors mark UTF-8 files with it
        _at += 3;
}

// Also works right after a value was read, since `_value` stays at its beginning until blanks are
// skipped again.
void Reader::Fail(std::string_view what) const {
    FailAt(_value, what);
}

void Reader::FailAt(const char* place, std::string_view what) const {
    throw FaultAt({_start, _end}, static_cast<size_t>(place - _start), what);
}

void Reader::SkipBlanks() {
    while (_at != _end && (*_at == ' ' || *_at == '\n' || *_at == '\r' || *_at == '\t'))
        ++_at;
    _value = _at;
}

// The next letter behind blanks; NUL, which is nowhere allowed, at the end.
char Reader::Peek() {
    SkipBlanks();
    return _at == _end ? '\0' : *_at;
}

void Reader::Expect(char character, const char* what) {
    if (Peek() != character)
        Fail(what);
    ++_at;
}

// Judges by the first letter and consumes only blanks, so the caller can still choose how to read.
// A wrong word such as nul counts as Null here and fails in ReadWord.
Kind Reader::Next() {
    char letter = Peek();
    switch (letter) {
        case '{':
            return Kind::Object;
        case '[':
            return Kind::List;
        case '"':
            return Kind::Text;
        case 't':
        case 'f':
            return Kind::Bool;
        case 'n':
            return Kind::Null;
        default:
            if (letter != '-' && !IsDigit(letter))
                Fail("expected a value");
            return Kind::Number;
    }
}

void Reader::Begin(char bracket, const char* what) {
    Expect(bracket, what);
    // With a limit of 200 the 201st open bracket fails. This also bounds the recursion of callers
    // such as Skip, which go one call deeper for each level.
    if (++_depth > _options.MostDepth)
        Fail("nested too deeply");
    _isFirst = true;
}

bool Reader::NextIn(char closingBracket) {
    char letter = Peek();
    // One flag serves all levels: when an inner list ends it is false, which fits the outer one,
    // as that has had an entry by then. So [[],1] must have its comma.
    bool isFirst = std::exchange(_isFirst, false);
    if (letter == closingBracket) {
        ++_at;
        --_depth;
        return false;
    }
    if (!isFirst) {
        // A comma before the closing bracket passes here and fails one step later: in [1,] the
        // reader answers true and then meets ] where a value should begin.
        Expect(',', closingBracket == ']' ? "expected , or ]" : "expected , or }");
        // `Fail` names the place of the entry that comes next, not that of the comma.
        SkipBlanks();
    }
    return true;
}

void Reader::BeginObject() {
    Begin('{', "expected an object");
}

bool Reader::NextKey() {
    if (!NextIn('}'))
        return false;
    Expect('"', "expected a name in quotes");
    // Needs `_at` behind the opening quote, where Expect left it. The keys of a nested object
    // replace this one, so callers must use Key before they read the value.
    _key = ReadString(_changedKey);
    Expect(':', "expected :");
    return true;
}

void Reader::BeginList() {
    Begin('[', "expected a list");
}

bool Reader::NextEntry() {
    return NextIn(']');
}

// Letters glued to the word, as in nullx, stay unread for the next Expect or End to meet.
void Reader::ReadWord(std::string_view word) {
    SkipBlanks();
    if (!std::string_view(_at, _end).starts_with(word))
        Fail("expected " + std::string(word));
    _at += word.size();
}

bool Reader::ReadBool() {
    char letter = Peek();
    if (letter != 't' && letter != 'f')
        Fail("expected true or false");
    ReadWord(letter == 't' ? "true" : "false");
    return letter == 't';
}

// `_at` moves only when the whole number has passed, so the text answered includes sign, fraction
// and exponent. Magnitude counts only if IsWhole is set: 1.5 leaves a 1 in it, and 1.0 and 1e3 are
// not whole either.
Number Reader::ReadNumber() {
    Number number;
    SkipBlanks();
    const char* at = _at;
    auto is = [&](char letter) { return at != _end && *at == letter; };
    auto skipDigits = [&] {
        const char* first = at;
        while (at != _end && IsDigit(*at))
            ++at;
        if (at == first)
            Fail("expected a number");
        return at - first;
    };

    number.IsNegative = is('-');
    at += number.IsNegative;
    const char* first = at;
    auto digits = skipDigits();
    if (digits > 1 && *first == '0')
        Fail("a number must not begin with 0");
    // 19 digits always fit.
    number.IsWhole = digits <= 19;
    // Numbers of 19 digits stay below 10^19, and uint64_t reaches about 1.8 * 10^19. With more
    // digits from_chars looks out for overflow; what does not fit is not marked whole, but its
    // text is still there for ToFloat.
    if (number.IsWhole) {
        for (const char* digit = first; digit != at; ++digit)
            number.Magnitude = number.Magnitude * 10 + static_cast<uint64_t>(*digit - '0');
    } else {
        number.IsWhole = std::from_chars(first, at, number.Magnitude).ec == std::errc();
    }
    if (is('.')) {
        ++at;
        skipDigits();
        number.IsWhole = false;
    }
    if (is('e') || is('E')) {
        ++at;
        at += is('+') || is('-');
        skipDigits();
        number.IsWhole = false;
    }
    number.Text = std::string_view(_at, at);
    _at = at;
    return number;
}

void Reader::ReadText(std::string& text) {
    Expect('"', "expected a text");
    std::string_view found = ReadString(text);
    // If something had to be changed, ReadString has put the result together in `text` itself, and
    // nothing is left to copy.
    if (found.data() != text.data())
        text.assign(found);
}

std::string_view Reader::ReadString(std::string& changed) {
    const char* first = _at;
    while (true) {
        _at = SkipPlain(_at, _end);
        if (_at == _end)
            Fail("the text has no end");
        if (*_at == '"')
            return {first, _at++};
        const char* next = _at;
        // A real U+FFFD cannot be told from a malformed byte here and takes the slower way too,
        // with the same result.
        if (U8_IS_SINGLE(*_at) || TakeCharacter(next, _end) == Replacement)
            break;
        _at = next;
    }
    // `_at` still stands before the character that ended the loop, so DecodeString appends from
    // there to what was already passed.
    changed.assign(first, _at);
    DecodeString(changed);
    return changed;
}

void Reader::DecodeString(std::string& text) {
    while (true) {
        const char* first = _at;
        _at = SkipPlain(_at, _end);
        text.append(first, _at);
        if (_at == _end)
            Fail("the text has no end");
        if (*_at == '"')
            break;
        if (*_at == '\\') {
            ++_at;
            AppendCharacter(text, ReadEscapedCharacter());
        } else if (U8_IS_SINGLE(*_at)) {
            // Names the character itself, where Fail would name the opening quote.
            FailAt(_at, "a control character must be written as an escape");
        } else {
            AppendCharacter(text, TakeCharacter(_at, _end));
        }
    }
    ++_at;
}

uint32_t Reader::ReadEscapedCharacter() {
    constexpr std::string_view Names = "\"\\/bfnrt", Letters = "\"\\/\b\f\n\r\t";
    // The backslash, so that a fault names the whole escape.
    const char* first = _at - 1;
    if (_at == _end)
        Fail("the text has no end");
    char name = *_at++;
    if (size_t place = Names.find(name); place != std::string_view::npos)
        return static_cast<uint8_t>(Letters[place]);
    if (name != 'u')
        FailAt(first, "unknown escape");

    // Characters above U+FFFF are written as two halves.
    uint32_t lead = ReadFourDigits();
    if (!U16_IS_SURROGATE(lead))
        return lead;
    // A second half without a first, or a first without another escape behind it, is no character.
    if (!U16_IS_LEAD(lead) || !std::string_view(_at, _end).starts_with("\\u"))
        return Replacement;
    const char* second = _at;
    _at += 2;
    uint32_t trail = ReadFourDigits();
    if (U16_IS_TRAIL(trail))
        return static_cast<uint32_t>(U16_GET_SUPPLEMENTARY(lead, trail));
    _at = second;
    return Replacement;
}

uint32_t Reader::ReadFourDigits() {
    uint32_t unit = 0;
    // The length comes first so that nothing behind the end is read. from_chars stops at the first
    // letter that is no digit, so 00g1 ends after two and is refused.
    if (_end - _at < 4 || std::from_chars(_at, _at + 4, unit, 16).ptr != _at + 4)
        FailAt(_at, "expected four hexadecimal digits");
    _at += 4;
    return unit;
}

// Checks the form of what it skips as strictly as when reading it, but does not test whether
// numbers are in range.
void Reader::Skip() {
    switch (Next()) {
        case Kind::Null:
            return ReadNull();
        case Kind::Bool:
            ReadBool();
            return;
        case Kind::Number:
            ReadNumber();
            return;
        case Kind::Text:
            // Next left `_at` on the opening quote, and ReadString starts behind it.
            ++_at;
            ReadString(_skipped);
            return;
        case Kind::List:
            BeginList();
            while (NextEntry())
                Skip();
            return;
        case Kind::Object:
            BeginObject();
            while (NextKey())
                Skip();
            return;
    }
}

void Reader::End() {
    SkipBlanks();
    if (_at != _end && !_options.IgnoreRest)
        Fail("expected the end of the text");
}

void Writer::NewLine() {
    if (Options.Indented) {
        _text += '\n';
        _text.append(static_cast<size_t>(_depth) * 2, ' ');
    }
}

// Key calls this too and so puts the comma and the indent before the name; `_afterKey` then keeps
// both away from its value. At depth 0 there is nothing to separate.
void Writer::BeforeValue() {
    if (std::exchange(_afterKey, false) || _depth == 0)
        return;
    if (!std::exchange(_isFirst, false))
        _text += ',';
    NewLine();
}

void Writer::Begin(char bracket) {
    BeforeValue();
    _text += bracket;
    _isFirst = true;
    // The limit a Reader has by default, so that it can read back what is written here.
    if (++_depth > ReadOptions().MostDepth)
        throw Error("Records are nested too deeply; one of them may hold itself");
}

void Writer::End(char bracket) {
    // Lowered before NewLine so that the bracket lines up with the line that opened it. An empty
    // list stays [] even when indented.
    --_depth;
    if (!std::exchange(_isFirst, false))
        NewLine();
    _text += bracket;
}

// Takes finished JSON; nothing is escaped here.
void Writer::Raw(std::string_view text) {
    BeforeValue();
    _text += text;
}

void Writer::Key(std::string_view key) {
    BeforeValue();
    AppendQuoted(_text, key, Options.AsciiOnly);
    _text += Options.Indented ? ": " : ":";
    _afterKey = true;
}

void Writer::Integer(int64_t value) {
    // The longest value, -9223372036854775808, has 20 letters.
    char digits[24];
    Raw({digits, std::to_chars(digits, std::end(digits), value).ptr});
}

void Writer::Integer(uint64_t value) {
    char digits[24];
    Raw({digits, std::to_chars(digits, std::end(digits), value).ptr});
}

template <class T>
void Writer::WriteFloat(T value) {
    if (std::isnan(value))
        return Text("NaN");
    if (std::isinf(value))
        return Text(value < 0 ? "-Infinity" : "Infinity");
    T size = std::abs(value);
    // Plain notation only from 0.00001 to below a billion, which keeps the digits within the
    // buffer; 1e300 written out would need 301.
    bool isHandy = size == 0 || (size >= T(1e-5) && size < T(1e9));
    char digits[40];
    // Two places stay free for the ".0" below: 1500 gives 1500 and becomes 1500.0, while 1e9 gives
    // 1e+09 and stays.
    char* end = std::to_chars(digits, std::end(digits) - 2, value,
                              isHandy ? std::chars_format::fixed : std::chars_format::scientific)
                    .ptr;
    // Readers that tell the two kinds of number apart get back what was written.
    if (std::find_if(digits, end, [](char c) { return c == '.' || c == 'e'; }) == end)
        end = std::copy_n(".0", 2, end);
    Raw({digits, end});
}

void Writer::Float(float value) {
    WriteFloat(value);
}
void Writer::Float(double value) {
    WriteFloat(value);
}

void Writer::Text(std::string_view text) {
    BeforeValue();
    AppendQuoted(_text, text, Options.AsciiOnly);
}

std::string Quote(std::string_view text, bool asciiOnly) {
    std::string quoted;
    AppendQuoted(quoted, text, asciiOnly);
    return quoted;
}

}  // namespace Json
