/*
 * Describes C++ types to code that handles values through untyped pointers, such as reading,
 * copying or printing. `FieldTypeOf<T>::Value` is a constant made at compile time that holds the
 * kind and size of T and, for containers, a table of functions that cast the pointer back to T.
 * Types nest through `Element` and `Key`, so a walker switches on `Kind`, calls the matching table
 * and goes on with the inner type. The pointer handed to a table must point to exactly the type
 * described, as nothing checks it at run time.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "base/Enum.h"
#include "base/FunctionRef.h"
#include "base/Math.h"
#include "base/OrderedMap.h"
#include "base/Ptr.h"

class ClassInfo;
struct FieldType;

// The kind tells which members of `FieldType` are filled: `List` is set for a list, for instance,
// and null for a number. Look at it before following any of them.
enum class FieldKind : uint8_t {
    Bool,
    Integer,
    Float,
    Text,
    Enumeration,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Colour,
    Curve,
    Record,    // a described value inside another
    Pointer,   // Ptr to a described record, perhaps of a derived class
    Optional,  // none differs from empty
    List,
    Map,
    Open,
};

// A kind of value that a later floor adds: references to objects, components and assets.
class OpenKind {
public:
    virtual ~OpenKind() = default;
    // Each call is also given the type, so one object can serve many types and tell them apart by
    // `OpenData`.
    virtual std::string Write(const FieldType& type, const void* value) const = 0;
    virtual bool Read(const FieldType& type, void* value, std::string_view text) const = 0;
    virtual void Copy(const FieldType& type, void* to, const void* from) const = 0;
    virtual bool Equal(const FieldType& type, const void* a, const void* b) const = 0;
    virtual void Clear(const FieldType& type, void* value) const = 0;
};

// `Data` gives the first of the entries, which lie in a row, `Element->Size` bytes apart. `Resize`
// may move them, so ask for `Data` again afterwards.
struct ListOperations {
    size_t (*Size)(const void* list);
    void* (*Data)(void* list);
    // New entries are default-constructed. A list of fixed length keeps it.
    void (*Resize)(void* list, size_t size);
};

struct MapOperations {
    size_t (*Size)(const void* map);
    void (*ForEach)(const void* map, FunctionRef<void(const void* key, const void* value)> visit);
    // `fillKey` writes the key; answers the value that belongs to it.
    void* (*Insert)(void* map, FunctionRef<void(void* key)> fillKey);
    // The value that belongs to the key, or none.
    const void* (*Find)(const void* map, const void* key);
    void (*Clear)(void* map);
};

// `Get` answers null when there is no value. `Emplace` puts a default-constructed one in place of
// whatever was there and answers its address, ready to be filled.
struct OptionalOperations {
    const void* (*Get)(const void* optional);
    void* (*Emplace)(void* optional);
    void (*Reset)(void* optional);
};

struct PointerOperations {
    Record* (*Get)(const void* pointer);
    // The caller has made sure that the record is of the pointer's class.
    void (*Set)(void* pointer, Record* record);
};

// What a field holds. One constant object per type.
struct FieldType {
    FieldKind Kind;
    bool Signed = false;
    // In bytes. For an element it is also the step from one list entry to the next.
    uint32_t Size = 0;
    // The type of a list's entries, of a map's values or of what an optional holds.
    const FieldType* Element = nullptr;
    const FieldType* Key = nullptr;
    // A function rather than a pointer to the object, so that this description can be a
    // compile-time constant and the class is only asked for when needed.
    const ClassInfo& (*Class)() = nullptr;
    const EnumInfo& (*Enumeration)() = nullptr;
    // Members that combine: as JSON a list of them.
    bool IsSet = false;
    const ListOperations* List = nullptr;
    const MapOperations* Map = nullptr;
    const OptionalOperations* Optional = nullptr;
    const PointerOperations* Pointer = nullptr;
    const OpenKind* Open = nullptr;
    // What the open kind needs to know of this very type.
    const void* OpenData = nullptr;
};

// Left without a definition, so a field of a type that has no description below fails to compile.
template <class T>
struct FieldTypeOf;

// Character types count as integers here, uint8_t among them. bool is left out because it has a
// kind of its own.
template <class T>
inline constexpr bool IsPlainInteger = std::is_integral_v<T> && !std::is_same_v<T, bool>;

template <class T>
    requires IsPlainInteger<T>
struct FieldTypeOf<T> {
    static constexpr FieldType Value{.Kind = FieldKind::Integer, .Signed = std::is_signed_v<T>, .Size = sizeof(T)};
};

template <class T>
    requires(std::is_same_v<T, float> || std::is_same_v<T, double>)
struct FieldTypeOf<T> {
    static constexpr FieldType Value{.Kind = FieldKind::Float, .Signed = true, .Size = sizeof(T)};
};

template <DescribedEnum E>
struct FieldTypeOf<E> {
    // `DescribeEnum` picks its overload by an argument. This wrapper supplies one and so has the
    // signature that `Enumeration` needs.
    static const EnumInfo& Info() { return DescribeEnum(E()); }
    static constexpr FieldType Value{.Kind = FieldKind::Enumeration,
                                     .Signed = std::is_signed_v<std::underlying_type_t<E>>,
                                     .Size = sizeof(E),
                                     .Enumeration = &Info};
};

// For kinds that are fully told by kind and size. The specializations below inherit `Value` from
// it.
template <FieldKind K, class T>
struct PlainFieldType {
    static constexpr FieldType Value{.Kind = K, .Size = sizeof(T)};
};

template <>
struct FieldTypeOf<bool> : PlainFieldType<FieldKind::Bool, bool> {};
template <>
struct FieldTypeOf<std::string> : PlainFieldType<FieldKind::Text, std::string> {};
template <>
struct FieldTypeOf<Vector2> : PlainFieldType<FieldKind::Vector2, Vector2> {};
template <>
struct FieldTypeOf<Vector3> : PlainFieldType<FieldKind::Vector3, Vector3> {};
template <>
struct FieldTypeOf<Vector4> : PlainFieldType<FieldKind::Vector4, Vector4> {};
template <>
struct FieldTypeOf<Quaternion> : PlainFieldType<FieldKind::Quaternion, Quaternion> {};
template <>
struct FieldTypeOf<Colour> : PlainFieldType<FieldKind::Colour, Colour> {};
template <>
struct FieldTypeOf<Curve> : PlainFieldType<FieldKind::Curve, Curve> {};

template <class T>
    requires requires { typename T::ThisClass; }
// Takes every class that names a `ThisClass`. The value lies inside its owner, so walking it needs
// just the address and `Class`.
struct FieldTypeOf<T> {
    static constexpr FieldType Value{.Kind = FieldKind::Record, .Size = sizeof(T), .Class = &T::StaticClass};
};

// Every `Ptr` looks the same in memory, because records begin with their described part. One set of operations for all
// classes saves a good part of what a described class costs to compile.
extern const PointerOperations AnyPointer;
extern const ListOperations AnyPointerList;

// `Class` is the class the pointer was declared with; the record it holds may be of a derived one
// and has to be asked itself.
template <class T>
struct FieldTypeOf<Ptr<T>> {
    static constexpr FieldType Value{
        .Kind = FieldKind::Pointer, .Size = sizeof(Ptr<T>), .Class = &T::StaticClass, .Pointer = &AnyPointer};
};

// More special than the one for `std::vector<T>` below, so lists of pointers come here and share
// one table. `Element` still tells the classes apart.
template <class T>
struct FieldTypeOf<std::vector<Ptr<T>>> {
    static constexpr FieldType Value{.Kind = FieldKind::List,
                                     .Size = sizeof(std::vector<Ptr<T>>),
                                     .Element = &FieldTypeOf<Ptr<T>>::Value,
                                     .List = &AnyPointerList};
};

template <class T>
struct FieldTypeOf<std::optional<T>> {
    static const void* Get(const void* optional) {
        auto& value = *static_cast<const std::optional<T>*>(optional);
        // The address of the value inside the optional, valid until it is reset or emplaced anew.
        return value ? &*value : nullptr;
    }
    static void* Emplace(void* optional) { return &static_cast<std::optional<T>*>(optional)->emplace(); }
    static void Reset(void* optional) { static_cast<std::optional<T>*>(optional)->reset(); }
    static constexpr OptionalOperations Operations{&Get, &Emplace, &Reset};
    static constexpr FieldType Value{.Kind = FieldKind::Optional,
                                     .Size = sizeof(std::optional<T>),
                                     .Element = &FieldTypeOf<T>::Value,
                                     .Optional = &Operations};
};

template <class T>
struct FieldTypeOf<std::vector<T>> {
    // `std::vector<bool>` packs its entries into bits, so there would be no address to give for a
    // single one.
    static_assert(!std::is_same_v<T, bool>, "a described list of flags is a std::vector<uint8_t>");
    static size_t Size(const void* list) { return static_cast<const std::vector<T>*>(list)->size(); }
    static void* Data(void* list) { return static_cast<std::vector<T>*>(list)->data(); }
    // Shrinking drops entries from the end, and growing keeps the old ones in front of the new.
    static void Resize(void* list, size_t size) { static_cast<std::vector<T>*>(list)->resize(size); }
    static constexpr ListOperations Operations{&Size, &Data, &Resize};
    static constexpr FieldType Value{.Kind = FieldKind::List,
                                     .Size = sizeof(std::vector<T>),
                                     .Element = &FieldTypeOf<T>::Value,
                                     .List = &Operations};
};

template <class T, size_t N>
struct FieldTypeOf<std::array<T, N>> {
    static size_t Size(const void*) { return N; }
    static void* Data(void* list) { return static_cast<std::array<T, N>*>(list)->data(); }
    // The length is part of the type. Callers must ask `Size` after resizing: an array of 3
    // resized to 5 still has 3, and filling 5 would write past its end.
    static void Resize(void*, size_t) {}
    static constexpr ListOperations Operations{&Size, &Data, &Resize};
    static constexpr FieldType Value{.Kind = FieldKind::List,
                                     .Size = sizeof(std::array<T, N>),
                                     .Element = &FieldTypeOf<T>::Value,
                                     .List = &Operations};
};

// Shared by all map types. M must offer `key_type`, `mapped_type`, `size`, `clear`, iteration over
// pairs, `[]`, and either `Find` or `find`.
template <class M>
struct MapFieldType {
    static size_t Size(const void* map) { return static_cast<const M*>(map)->size(); }
    static void ForEach(const void* map, FunctionRef<void(const void*, const void*)> visit) {
        // The order is the map's own: sorted by key for `std::map`, unspecified for
        // `std::unordered_map`.
        for (auto& [key, value] : *static_cast<const M*>(map))
            visit(&key, &value);
    }
    static void* Insert(void* map, FunctionRef<void(void*)> fillKey) {
        // The key is filled outside the map, because a standard map does not let a key change once
        // it is inside. If the key is already there, `[]` answers the existing value with its old
        // content, so a duplicate overwrites or adds to it.
        typename M::key_type key{};
        fillKey(&key);
        return &(*static_cast<M*>(map))[std::move(key)];
    }
    static const void* Find(const void* map, const void* key) {
        auto& typedKey = *static_cast<const typename M::key_type*>(key);
        // Chosen at compile time: a map with its own `Find` is expected to answer a pointer, while
        // the iterator of a standard `find` is turned into an address, or null at the end.
        if constexpr (requires(const M& m) { m.Find(typedKey); }) {
            return static_cast<const M*>(map)->Find(typedKey);
        } else {
            auto found = static_cast<const M*>(map)->find(typedKey);
            return found == static_cast<const M*>(map)->end() ? nullptr : &found->second;
        }
    }
    static void Clear(void* map) { static_cast<M*>(map)->clear(); }
    static constexpr MapOperations Operations{&Size, &ForEach, &Insert, &Find, &Clear};
    static constexpr FieldType Value{.Kind = FieldKind::Map,
                                     .Size = sizeof(M),
                                     .Element = &FieldTypeOf<typename M::mapped_type>::Value,
                                     .Key = &FieldTypeOf<typename M::key_type>::Value,
                                     .Map = &Operations};
};

// Matches maps with the default order, or the default hash in the next one. A map with a
// comparator of its own finds no description and does not compile as a field.
template <class K, class V>
struct FieldTypeOf<std::map<K, V>> : MapFieldType<std::map<K, V>> {};
template <class K, class V>
struct FieldTypeOf<std::unordered_map<K, V>> : MapFieldType<std::unordered_map<K, V>> {};
template <class K, class V>
struct FieldTypeOf<OrderedMap<K, V>> : MapFieldType<OrderedMap<K, V>> {};
