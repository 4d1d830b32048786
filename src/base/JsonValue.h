#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Json.h"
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
    JsonValue(List value);
    JsonValue(Object value);

    static JsonValue Parse(std::string_view text, const Json::ReadOptions& options = {});
    std::string Write(const Json::WriteOptions& options = {}) const;

    bool IsNull() const { return _value.index() == 0; }
    bool IsObject() const;
    bool IsList() const;
    bool IsText() const { return std::holds_alternative<std::string>(_value); }
    bool IsNumber() const { return std::holds_alternative<int64_t>(_value) || std::holds_alternative<double>(_value); }
    bool IsBool() const { return std::holds_alternative<bool>(_value); }

    // What is missing or of another type reads as `otherwise`.
    const std::string& AsText(const std::string& otherwise = Nothing()) const;
    int64_t AsInt(int64_t otherwise = 0) const;
    double AsDouble(double otherwise = 0) const;
    bool AsBool(bool otherwise = false) const;

    // Null for a missing key or index, or when this is no object or list.
    const JsonValue& operator[](std::string_view key) const;
    const JsonValue& operator[](size_t index) const;
    bool Has(std::string_view key) const;
    // 0 unless this is a list or object.
    size_t Size() const;

    // Makes an object or list of a null.
    JsonValue& Set(std::string_view key, JsonValue value);
    JsonValue& Append(JsonValue value);
    JsonValue& Member(std::string_view key);
    void Erase(std::string_view key);

    const List& Items() const;
    const Object& Members() const;

private:
    static const std::string& Nothing();

    std::variant<std::monostate, bool, int64_t, double, std::string, Ptr<Record>> _value;
};
