/*
 * Writes described values as text for debugging, guided by their `FieldType`. One `ToDebugText`
 * gives a single value in one line; the other walks a whole object through `Tree`, which puts that
 * line behind each name and then goes down into whatever the value contains. `Tree` gathers
 * everything in `Text` and counts open levels in `_depth`, which sets the indentation and ends the
 * descent.
 */
#include "base/DebugText.h"

#include <charconv>

#include "base/Values.h"

namespace {

// Without a precision, `to_chars` gives the fewest digits that read back as the same number of
// that type. The type matters: 0.1f gives "0.1", but widened to double it would show many more
// digits.
std::string ShortestText(auto number) {
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

// Expects at least one part, since the opening bracket comes with the first.
std::string PartsText(const float* parts, int count) {
    std::string text;
    for (int i = 0; i < count; i++)
        text += (i == 0 ? "(" : ", ") + ShortestText(parts[i]);
    return text + ')';
}

class Tree {
public:
    explicit Tree(int mostDepth) : _mostDepth(mostDepth) {}

    std::string Text;

    void AddFields(const ClassInfo& info, const void* object) {
        // This limit also ends the walk where records point at each other in a ring.
        if (_depth == _mostDepth)
            return;
        _depth++;
        for (const Field& field : info.Fields())
            AddLine(field.Name, *field.Type, field.In(object));
        _depth--;
    }

private:
    void AddLine(std::string_view name, const FieldType& type, const void* value) {
        // `_depth` has been raised before any line is added, so the outermost lines have depth 1
        // and no indentation, and those at depth 3 get four spaces.
        Text.append(static_cast<size_t>(_depth - 1) * 2, ' ').append(name) += ' ';
        Text += ToDebugText(type, value) + '\n';
        AddEntries(type, value);
    }

    void AddEntries(const FieldType& type, const void* value) {
        switch (type.Kind) {
            case FieldKind::Record:
                return AddFields(type.Class(), value);
            case FieldKind::Pointer:
                if (const Record* record = type.Pointer->Get(value))
                    AddFields(record->GetClass(), record);
                return;
            case FieldKind::Optional:
                // An optional opens no level of its own: the entries of its content stand directly
                // below the field's line.
                if (const void* present = type.Optional->Get(value))
                    AddEntries(*type.Element, present);
                return;
            case FieldKind::List:
            case FieldKind::Map:
                // `AddFields` checks the limit itself, but lists and maps add their lines directly
                // and need the check here.
                if (_depth == _mostDepth)
                    return;
                _depth++;
                type.Kind == FieldKind::List ? AddList(type, value) : AddMap(type, value);
                _depth--;
                return;
            default:
                return;
        }
    }

    void AddList(const FieldType& type, const void* list) {
        // `Data` takes a mutable list, as it also serves writing; here the entries are only read.
        // They lie one behind the other, `Element->Size` bytes apart.
        const char* entry = static_cast<const char*>(type.List->Data(const_cast<void*>(list)));
        for (size_t i = 0; i < type.List->Size(list); i++, entry += type.Element->Size)
            AddLine(std::to_string(i), *type.Element, entry);
    }

    void AddMap(const FieldType& type, const void* map) {
        type.Map->ForEach(map, [&](const void* key, const void* value) {
            AddLine(ToDebugText(*type.Key, key), *type.Element, value);
        });
    }

    int _mostDepth;
    int _depth = 0;
};

}  // namespace

std::string ToDebugText(const FieldType& type, const void* value) {
    switch (type.Kind) {
        case FieldKind::Bool:
            return *static_cast<const bool*>(value) ? "true" : "false";
        case FieldKind::Integer: {
            int64_t number = Values::GetInteger(type, value);
            // The number comes as signed 64 bits. Cast back, the largest uint64_t prints as
            // 18446744073709551615 instead of -1.
            return type.Signed ? std::to_string(number) : std::to_string(static_cast<uint64_t>(number));
        }
        case FieldKind::Float:
            return type.Size == sizeof(float) ? ShortestText(*static_cast<const float*>(value))
                                              : ShortestText(*static_cast<const double*>(value));
        case FieldKind::Text:
            return *static_cast<const std::string*>(value);
        case FieldKind::Enumeration:
            return type.Enumeration().NameOf(Values::GetInteger(type, value));
        case FieldKind::Vector2:
        case FieldKind::Vector3:
        case FieldKind::Vector4:
        case FieldKind::Quaternion:
        case FieldKind::Colour:
            // Relies on these types being nothing but floats in a row, as many as `PartCount`
            // says.
            return PartsText(static_cast<const float*>(value), Values::PartCount(type.Kind));
        case FieldKind::Curve:
            return '[' + std::to_string(static_cast<const Curve*>(value)->Keys.size()) + ']';
        case FieldKind::Record:
            return type.Class().Name();
        case FieldKind::Pointer: {
            const Record* record = type.Pointer->Get(value);
            return record ? record->GetClass().Name() : "";
        }
        case FieldKind::Optional: {
            const void* present = type.Optional->Get(value);
            return present ? ToDebugText(*type.Element, present) : "";
        }
        case FieldKind::List:
            return '[' + std::to_string(type.List->Size(value)) + ']';
        case FieldKind::Map:
            return '[' + std::to_string(type.Map->Size(value)) + ']';
        case FieldKind::Open:
            return type.Open->Write(type, value);
    }
    // Every kind returns above; this serves a `Kind` that holds none of the declared values.
    return {};
}

std::string ToDebugText(const ClassInfo& info, const void* object, int mostDepth) {
    Tree tree(mostDepth);
    tree.AddFields(info, object);
    return tree.Text;
}
