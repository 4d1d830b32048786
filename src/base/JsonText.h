#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// JSON piece by piece, below `Json` and `JsonValue`.
namespace Json {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct WriteOptions {
    bool Indented = false;
    // Backend records have numbers, configuration sources have names.
    bool SerializeEnumsAsInteger = false;
    // A text of none as "" instead of null.
    bool MissingTextAsEmpty = false;
    // Characters above 127 as \uxxxx, in lower case.
    bool AsciiOnly = false;
    // Leaves out members that are none.
    bool SkipMissing = false;
};

struct ReadOptions {
    size_t MostBytes = size_t{256} << 20;
    int MostDepth = 200;
    // What follows the first value is ignored instead of refused.
    bool IgnoreRest = false;
    // The whole number for which a text stands in the field of that name; none refuses it. Unset, it refuses all.
    std::optional<int32_t> (*NumberOfText)(std::string_view field, const std::string& text) = nullptr;
};

// A fault at that byte of the text: "Line 3, column 5: expected a value".
Error FaultAt(std::string_view text, size_t place, std::string_view what);

enum class Kind : uint8_t { Null, Bool, Number, Text, List, Object };

struct Number {
    std::string_view Text;
    // Of a whole number without fraction and exponent that fits.
    uint64_t Magnitude = 0;
    bool IsNegative = false;
    bool IsWhole = false;

    // False for a number beyond the type's range; one too small for it is 0.
    bool ToFloat(float& value) const;
    bool ToFloat(double& value) const;
};

// Reads the values of a text one after another. Strict but for what reaches the client from other people's devices:
// bytes and escapes that are no characters become U+FFFD. Throws Error with the place of a fault.
//
//     reader.BeginObject();
//     while (reader.NextKey()) {
//         if (reader.Key() == "name") reader.ReadText(name); else reader.Skip();
//     }
//     reader.End();
class Reader {
public:
    // The text must live as long as the reader.
    Reader(std::string_view text, const ReadOptions& options);

    // What the next value is.
    Kind Next();

    void BeginObject();
    bool NextKey();
    // Valid until the next key is read.
    std::string_view Key() const { return _key; }
    void BeginList();
    bool NextEntry();

    void ReadNull() { ReadWord("null"); }
    bool ReadBool();
    Number ReadNumber();
    void ReadText(std::string& text);
    void Skip();

    // After the last value.
    void End();

    // In bytes: where the value begins that `Next` was asked for, and where the last one ended.
    size_t ValuePlace() const { return static_cast<size_t>(_value - _start); }
    size_t EndPlace() const { return static_cast<size_t>(_at - _start); }

    // Reports a fault in the value that was read last or comes next.
    [[noreturn]] void Fail(std::string_view what) const;

private:
    [[noreturn]] void FailAt(const char* place, std::string_view what) const;
    void SkipBlanks();
    char Peek();
    void Expect(char character, const char* what);
    void Begin(char bracket, const char* what);
    bool NextIn(char closingBracket);
    void ReadWord(std::string_view word);
    // Answers the text where it stands when nothing in it needs changing, else puts it together in `changed`.
    std::string_view ReadString(std::string& changed);
    void DecodeString(std::string& text);
    uint32_t ReadEscapedCharacter();
    uint32_t ReadFourDigits();

    const char* _start;
    const char* _at;
    const char* _end;
    const char* _value;
    ReadOptions _options;
    int _depth = 0;
    bool _isFirst = false;
    std::string_view _key;
    std::string _changedKey;
    std::string _skipped;
};

// Puts a text together; commas and indents come by themselves.
class Writer {
public:
    explicit Writer(const WriteOptions& options) : Options(options) {}

    const WriteOptions Options;

    void BeginObject() { Begin('{'); }
    void EndObject() { End('}'); }
    void BeginList() { Begin('['); }
    void EndList() { End(']'); }
    void Key(std::string_view key);

    void Null() { Raw("null"); }
    void Bool(bool value) { Raw(value ? "true" : "false"); }
    void Integer(int64_t value);
    void Integer(uint64_t value);
    // Shortest text that reads back as the same number. What is no number is written as a text, such as "NaN".
    void Float(float value);
    void Float(double value);
    void Text(std::string_view text);

    std::string Take() { return std::move(_text); }

private:
    void Begin(char bracket);
    void End(char bracket);
    void Raw(std::string_view text);
    void BeforeValue();
    void NewLine();
    template <class T>
    void WriteFloat(T value);

    std::string _text;
    int _depth = 0;
    bool _isFirst = true;
    bool _afterKey = false;
};

// Text with quotes and escapes, for the few texts that are put together by hand.
std::string Quote(std::string_view text, bool asciiOnly = false);

}  // namespace Json
