/*
 * Holds any JSON value as a tree, built from a Json::Reader and written through a Json::Writer.
 * ReadFrom and WriteTo call themselves for each entry of a list or object, while reader and writer
 * keep track of commas, brackets and depth. The reading methods do not throw on a wrong type: they
 * fall back to `otherwise` or to shared empty values. The changing methods replace a value of the
 * wrong type by an empty list or object.
 */
#include "base/JsonValue.h"

#include <cmath>
#include <limits>

JsonValue JsonValue::Parse(std::string_view text, const Json::ReadOptions& options) {
    Json::Reader reader(text, options);
    JsonValue value = ReadFrom(reader);
    // Refuses what follows the first value, unless the options ignore it.
    reader.End();
    return value;
}

// Consumes exactly one value. The reader's depth limit also bounds this recursion.
JsonValue JsonValue::ReadFrom(Json::Reader& reader) {
    switch (reader.Next()) {
        case Json::Kind::Null:
            reader.ReadNull();
            return nullptr;
        case Json::Kind::Bool:
            return reader.ReadBool();
        case Json::Kind::Text: {
            std::string text;
            reader.ReadText(text);
            return text;
        }
        case Json::Kind::Number: {
            Json::Number number = reader.ReadNumber();
            constexpr auto Most = static_cast<uint64_t>(std::numeric_limits<int64_t>::max());
            // A negative number may be one larger: -9223372036854775808 still fits, while the same
            // without its sign becomes a double.
            if (number.IsWhole && number.Magnitude <= Most + number.IsNegative)
                return static_cast<int64_t>(number.IsNegative ? 0 - number.Magnitude : number.Magnitude);
            double value = 0;
            if (!number.ToFloat(value))
                reader.Fail("the number is out of range");
            return value;
        }
        case Json::Kind::List: {
            List list;
            reader.BeginList();
            while (reader.NextEntry())
                list.push_back(ReadFrom(reader));
            return list;
        }
        case Json::Kind::Object: {
            Object object;
            reader.BeginObject();
            while (reader.NextKey()) {
                // The key is copied before the value is read, because a nested object replaces the
                // reader's key. A key that comes again finds the same member and overwrites it.
                JsonValue& member = object[std::string(reader.Key())];
                member = ReadFrom(reader);
            }
            return object;
        }
    }
    return nullptr;
}

std::string JsonValue::Write(const Json::WriteOptions& options) const {
    Json::Writer writer(options);
    WriteTo(writer);
    return writer.Take();
}

// Whole numbers and doubles stay apart: 1 is written as 1, a double of 1 as 1.0, and ReadFrom gets
// the same kinds back. Members that are null are written as null, whatever SkipMissing says.
void JsonValue::WriteTo(Json::Writer& writer) const {
    if (IsObject()) {
        writer.BeginObject();
        for (const auto& [key, value] : Members()) {
            writer.Key(key);
            value.WriteTo(writer);
        }
        writer.EndObject();
    } else if (IsList()) {
        writer.BeginList();
        for (const JsonValue& value : Items())
            value.WriteTo(writer);
        writer.EndList();
    } else if (auto* text = std::get_if<std::string>(&_value)) {
        writer.Text(*text);
    } else if (auto* whole = std::get_if<int64_t>(&_value)) {
        writer.Integer(*whole);
    } else if (auto* number = std::get_if<double>(&_value)) {
        writer.Float(*number);
    } else if (auto* flag = std::get_if<bool>(&_value)) {
        writer.Bool(*flag);
    } else {
        writer.Null();
    }
}

std::string JsonValue::AsText(std::string otherwise) const {
    auto* text = std::get_if<std::string>(&_value);
    return text ? *text : std::move(otherwise);
}

int64_t JsonValue::AsInt(int64_t otherwise) const {
    // Up to 2^53 a double holds each whole number exactly; above, neighbours share one double. So
    // 1e3 in a text reads as 1000, while 3.5, 1e300 and NaN give `otherwise`.
    constexpr double MostExact = 1LL << 53;
    if (auto* number = std::get_if<double>(&_value))
        return *number == std::trunc(*number) && std::abs(*number) <= MostExact ? static_cast<int64_t>(*number)
                                                                                : otherwise;
    auto* whole = std::get_if<int64_t>(&_value);
    return whole ? *whole : otherwise;
}

// Whole numbers beyond 2^53 may be rounded here.
double JsonValue::AsDouble(double otherwise) const {
    if (auto* whole = std::get_if<int64_t>(&_value))
        return static_cast<double>(*whole);
    auto* number = std::get_if<double>(&_value);
    return number ? *number : otherwise;
}

bool JsonValue::AsBool(bool otherwise) const {
    auto* flag = std::get_if<bool>(&_value);
    return flag ? *flag : otherwise;
}

// Since a missing key answers a null value and not a failure, lookups can be chained:
// value["a"]["b"] is null even when there is no "a". Has tells a missing member from one that is
// null.
const JsonValue& JsonValue::operator[](std::string_view key) const {
    static const JsonValue null;
    const JsonValue* value = Members().Find(std::string(key));
    return value ? *value : null;
}

const JsonValue& JsonValue::operator[](size_t index) const {
    static const JsonValue null;
    return index < Items().size() ? Items()[index] : null;
}

bool JsonValue::Has(std::string_view key) const {
    return Members().contains(std::string(key));
}

// A text has size 0 too, not its length, since Members is empty for it.
size_t JsonValue::Size() const {
    return IsList() ? Items().size() : Members().size();
}

const JsonValue::List& JsonValue::Items() const {
    static const List none;
    auto* list = std::get_if<List>(&_value);
    return list ? *list : none;
}

const JsonValue::Object& JsonValue::Members() const {
    static const Object none;
    auto* object = std::get_if<Object>(&_value);
    return object ? *object : none;
}

// Whatever else was held is dropped, even a list with entries. A missing key is added as null,
// ready to be assigned.
JsonValue& JsonValue::Member(std::string_view key) {
    if (!IsObject())
        _value = Object();
    return std::get<Object>(_value)[std::string(key)];
}

JsonValue& JsonValue::Set(std::string_view key, JsonValue value) & {
    Member(key) = std::move(value);
    return *this;
}

// `value` is the method's own copy, so a value can be appended to itself. Growing the list may
// move its entries, which ends references to them.
JsonValue& JsonValue::Append(JsonValue value) {
    if (!IsList())
        _value = List();
    std::get<List>(_value).push_back(std::move(value));
    return *this;
}
