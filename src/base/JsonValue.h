#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/JsonText.h"
#include "base/OrderedMap.h"

// A JSON text of unknown shape. Where the shape is known, read it into a described record instead.
class JsonValue {
public:
    using List = std::vector<JsonValue>;
    using Object = OrderedMap<std::string, JsonValue>;

    JsonValue() = default;
    JsonValue(std::nullptr_t) {}
    JsonValue(bool value) : _value(value) {}
    JsonValue(int value) : _value(int64_t{value}) {}
    JsonValue(int64_t value) : _value(value) {}
    JsonValue(double value) : _value(value) {}
    JsonValue(const char* value) : _value(std::string(value)) {}
    JsonValue(std::string value) : _value(std::move(value)) {}
    JsonValue(List value) : _value(std::move(value)) {}
    JsonValue(Object value) : _value(std::move(value)) {}

    // Throws Json::Error with the place of a fault. Of double keys the last one counts.
    static JsonValue Parse(std::string_view text, const Json::ReadOptions& options = {});
    std::string Write(const Json::WriteOptions& options = {}) const;

    bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
    bool IsText() const { return std::holds_alternative<std::string>(_value); }
    bool IsList() const { return std::holds_alternative<List>(_value); }
    bool IsObject() const { return std::holds_alternative<Object>(_value); }

    // What is missing or of another type reads as `otherwise`.
    std::string AsText(std::string otherwise = {}) const;
    int64_t AsInt(int64_t otherwise = 0) const;
    double AsDouble(double otherwise = 0) const;
    bool AsBool(bool otherwise = false) const;

    // Null for a missing key or index, or when this is no object or list.
    const JsonValue& operator[](std::string_view key) const;
    const JsonValue& operator[](size_t index) const;
    bool Has(std::string_view key) const;
    // 0 unless this is a list or object.
    size_t Size() const;
    // Empty when this is no list or object.
    const List& Items() const;
    const Object& Members() const;

    // These turn anything else into an object or list first.
    JsonValue& Member(std::string_view key);
    JsonValue& Set(std::string_view key, JsonValue value) &;
    // Lets what is put together in one go be moved where it belongs, not copied.
    JsonValue&& Set(std::string_view key, JsonValue value) && { return std::move(Set(key, std::move(value))); }
    JsonValue& Append(JsonValue value);

    friend bool operator==(const JsonValue& a, const JsonValue& b) { return a._value == b._value; }

private:
    static JsonValue ReadFrom(Json::Reader& reader);
    void WriteTo(Json::Writer& writer) const;

    std::variant<std::monostate, bool, int64_t, double, std::string, List, Object> _value;
};
