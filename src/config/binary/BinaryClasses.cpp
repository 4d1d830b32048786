/*
 * Turns the class descriptions in a stream of serialized .NET objects into lists of members that
 * say how many bytes to read, where they go and what to pass over. Take is the way in: it finds a
 * class that is already known or has Describe read a new one. Describe takes the names and types,
 * ShapeOf decides what sort of class it is, and MemberOfContent or MemberOfCollection settles each
 * member. Bad input ends in the cursor's Fail, and the code relies on that call not returning.
 */
#include "config/binary/BinaryClasses.h"

#include <algorithm>

namespace {

// Content has far fewer.
constexpr size_t MostClasses = 5000;
constexpr size_t MostMembers = 1000;

using enum BinaryClass::Shape;
using enum BinaryMember::What;

struct MemberName {
    std::string_view Name;
    // 0 for a value with a record of its own; none when only the class knows.
    std::optional<uint32_t> Size;
};

std::vector<MemberName> TakeNames(BinaryCursor& cursor, BinaryRecord record) {
    size_t count = cursor.TakeCount();
    // Checked before the list is made, so that a broken count cannot ask for a huge amount of
    // memory.
    if (count > MostMembers)
        cursor.Fail("a class has too many members");
    std::vector<MemberName> names(count);
    for (MemberName& name : names)
        name.Name = cursor.TakeText();
    // Only these two records carry types. For the others the sizes stay unset, and the class
    // itself must supply them.
    if (record != BinaryRecord::SystemClassWithTypes && record != BinaryRecord::ClassWithTypes)
        return names;
    // The type codes of all members stand together, and what some types add comes behind them. So
    // the codes are taken at one go before TakeType reads on.
    const char* types = cursor.TakeBytes(count);
    for (size_t i = 0; i < count; i++) {
        auto primitive = cursor.TakeType(static_cast<BinaryType>(types[i]));
        names[i].Size = primitive ? SizeOf(*primitive) : 0;
    }
    return names;
}

// The size of the key or the value of "Pair`2[[System.Int32, mscorlib],[System.String, mscorlib]]", 0 for anything but
// a plain number.
uint32_t SizeOfPart(std::string_view className, bool isValue) {
    // In the example above, the key starts behind "[[" and ends at the comma, which gives
    // System.Int32 and 4 bytes. The value starts behind "],[" and is System.String, which gives 0.
    std::string_view mark = isValue ? "],[" : "[[";
    size_t start = className.find(mark);
    if (start == std::string_view::npos)
        return 0;
    className.remove_prefix(start + mark.size());
    return static_cast<uint32_t>(SizeOfPrimitive(className.substr(0, className.find_first_of(",]"))));
}

// Nothing for a member that the class does not know.
std::optional<BinaryMember> MemberOfContent(const ClassInfo& info, std::string_view name) {
    const Field* field = info.FindField(name);
    if (!field)
        return std::nullopt;
    uint32_t size = IsPrimitive(*field->Type) ? field->Type->Size : 0;
    // Such a field still takes up room in the stream, so it is read past but gets no place in the
    // object.
    if (field->Flags & NotBinary)
        return BinaryMember{size ? UnwantedBytes : UnwantedValue, size};
    // A bool gets a kind of its own, which also keeps Describe from joining it with the numbers
    // beside it.
    auto what = field->Type->Kind == FieldKind::Bool ? Flag : size ? Bytes : Value;
    return BinaryMember{what, size, field->Offset, field->Type};
}

std::optional<BinaryMember> MemberOfCollection(BinaryClass::Shape shape, std::string_view className,
                                               std::string_view name) {
    struct Known {
        BinaryClass::Shape Shape;
        std::string_view Name;
        BinaryMember Member;
    };
    constexpr Known Members[] = {
        {List, "_items", {Value}},
        {List, "_size", {Bytes, 4}},
        {List, "_version", {UnwantedBytes, 4}},
        {Map, "KeyValuePairs", {Value}},
        {Map, "Version", {UnwantedBytes, 4}},
        {Map, "HashSize", {UnwantedBytes, 4}},
        {Map, "Comparer", {UnwantedValue}},
        {Enumeration, "value__", {Bytes, 4}},
    };
    // Every name but "value" is taken for the key here; Describe makes sure afterwards that there
    // are two members and that the key comes first.
    if (shape == Pair) {
        uint32_t size = SizeOfPart(className, name == "value");
        return BinaryMember{size ? Bytes : Value, size};
    }
    auto found =
        std::ranges::find_if(Members, [&](const Known& known) { return known.Shape == shape && known.Name == name; });
    return found == std::end(Members) ? std::nullopt : std::optional(found->Member);
}

// The test for an enumeration comes first, so its single member decides even when the class is
// known to us.
BinaryClass::Shape ShapeOf(const ClassInfo* info, std::string_view className, const std::vector<MemberName>& names) {
    if (names.size() == 1 && names[0].Name == BinaryNames::EnumerationValue)
        return Enumeration;
    if (info)
        return Content;
    if (className.starts_with(BinaryNames::List))
        return List;
    if (className.starts_with(BinaryNames::Map))
        return Map;
    return className.starts_with(BinaryNames::Pair) ? Pair : Other;
}

BinaryClass Describe(BinaryCursor& cursor, BinaryRecord record) {
    std::string className(cursor.TakeText());
    std::vector<MemberName> names = TakeNames(cursor, record);
    // The library that the class came from.
    if (record == BinaryRecord::Class || record == BinaryRecord::ClassWithTypes)
        cursor.Take<int32_t>();

    // The stream writes nested classes with a plus, so "Outer+Inner" is looked up as
    // "Outer.Inner". The original name is kept for the tests of its beginning and for messages.
    std::string ourName = className;
    std::ranges::replace(ourName, '+', '.');
    const ClassInfo* info = ClassInfo::Find(ourName);
    BinaryClass result{.Is = ShapeOf(info, className, names)};
    if (result.Is == Content)
        result.Info = info;
    for (const MemberName& name : names) {
        auto member = result.Is == Content ? MemberOfContent(*result.Info, name.Name)
                                           : MemberOfCollection(result.Is, className, name.Name);
        // An unknown member can be passed over if the stream tells its size. Without that, nobody
        // knows where the next member starts, so reading has to stop.
        if (!member && !name.Size)
            cursor.Fail(result.Info ? result.Info->Name() + " has no field " + std::string(name.Name)
                                    : "there is no class " + className);
        if (!member)
            member = {*name.Size ? UnwantedBytes : UnwantedValue, *name.Size};
        // A size from the stream must equal ours: 8 bytes for a field of 4 fail. If the stream
        // gives none, ours is compared with itself and passes.
        if (name.Size.value_or(member->Size) != member->Size)
            cursor.Fail(className + "." + std::string(name.Name) + " is of another type");

        // Numbers that also stand side by side in the object are copied at once.
        BinaryMember* last = result.Members.empty() ? nullptr : &result.Members.back();
        // Two fields of 4 bytes at offsets 8 and 12 become one copy of 8 bytes to offset 8. This
        // is for content only, as the members of collections have no offsets to compare.
        if (result.Is == Content && member->Is == Bytes && last && last->Is == Bytes &&
            last->Offset + last->Size == member->Offset)
            last->Size += member->Size;
        else
            result.Members.push_back(*member);
    }
    if (result.Is == Pair && (names.size() != 2 || names[0].Name != "key"))
        cursor.Fail("expected a pair of a key and a value");
    return result;
}

}  // namespace

const BinaryClass& BinaryClasses::Take(BinaryCursor& cursor, BinaryRecord record, int32_t id) {
    // Such a record has no description, only the id of an earlier object whose class it shares.
    if (record == BinaryRecord::ClassAgain) {
        auto first = cursor.Take<int32_t>();
        auto found = _classes.find(first);
        if (found == _classes.end())
            cursor.Fail("no object " + std::to_string(first) + " has described its class");
        return found->second;
    }
    // Relies on the four class records having neighbouring values, from SystemClass to
    // ClassWithTypes.
    if (record < BinaryRecord::SystemClass || record > BinaryRecord::ClassWithTypes)
        cursor.Fail("expected an object");
    auto known = _classes.find(id);
    if (known != _classes.end()) {
        // The object is being read again. Its description has been dealt with, so the cursor goes
        // straight to where the values of its members begin.
        cursor.GoTo(known->second.FirstMembers);
        return known->second;
    }
    if (_classes.size() == MostClasses)
        cursor.Fail("there are too many classes");
    BinaryClass& result = _classes.emplace(id, Describe(cursor, record)).first->second;
    // Taken only after Describe has read the whole description, as the cursor then stands at the
    // first member's value.
    result.FirstMembers = cursor.Place();
    return result;
}
