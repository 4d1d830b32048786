#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/FieldType.h"

// Where a field is left out.
enum FieldFlags : uint8_t {
    InEveryForm = 0,
    NotBinary = 1,
    NotJson = 2,
};

struct Field {
    std::string_view Name;
    const FieldType* Type;
    uint32_t Offset;
    FieldFlags Flags;

    // `object` points to the object as its own class.
    void* In(void* object) const { return static_cast<char*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + Offset; }
};

// What content may pass to an operation that it calls by name.
struct OperationArgument {
    int64_t Number = 0;
    std::string Text;
};

struct ClassOperation {
    std::string_view Name;
    // None for an operation without argument.
    const FieldType* Argument;
    void (*Call)(void* object, const OperationArgument& argument);
};

class FieldList;

// For code that runs once for each of the many described classes: compiling it quickly matters more than its speed.
#define DESCRIBES_ONCE __attribute__((optnone, noinline, no_sanitize("address", "undefined")))

// The table of one described class. Tables are complete before `main` and never change, so any thread may read them.
class ClassInfo {
public:
    struct Setup {
        static constexpr uintptr_t ProbeAddress = 1 << 16;

        // The compiler's text of a function with the class as its parameter T.
        const char* FunctionName;
        uint32_t Size;
        void (*Describe)(FieldList& fields);
        const ClassInfo& (*Base)() = nullptr;
        Described* (*Create)() = nullptr;
        // Where the described part of an object at the probe address lies.
        uintptr_t DescribedAddress = ProbeAddress;
    };

    // Called once for each class; the table is never freed.
    static const ClassInfo& Register(const Setup& setup);
    ClassInfo(const ClassInfo&) = delete;

    // With namespaces and outer classes, joined by dots: "CardActions.Damage".
    const std::string& Name() const { return _name; }
    const ClassInfo* Base() const { return _base; }
    bool Is(const ClassInfo& other) const;
    uint32_t Size() const { return _size; }

    // In order of declaration, those of the bases first.
    const std::vector<Field>& Fields() const { return _fields; }
    const std::vector<ClassOperation>& Operations() const { return _operations; }
    const Field* FindField(std::string_view name) const;
    // That of a derived class hides one of its base.
    const ClassOperation* FindOperation(std::string_view name) const;

    // None for plain values and abstract classes.
    Described* Create() const { return _create ? _create() : nullptr; }
    bool CanCreate() const { return _create != nullptr; }
    // None when the class is no shared record or is abstract.
    Ptr<Record> CreateRecord() const;

    // Stored names may carry the namespace "QUVRA." in front.
    static const ClassInfo* Find(std::string_view name);
    static const std::vector<const ClassInfo*>& All();

private:
    explicit ClassInfo(const Setup& setup);

    std::string _name;
    const ClassInfo* _base;
    uint32_t _size;
    Described* (*_create)();
    std::vector<Field> _fields;
    std::vector<uint16_t> _byName;
    std::vector<ClassOperation> _operations;
};

// Collects the table of a class while `Describe` runs.
class FieldList {
public:
    // Out of line, like all that runs for each of the many described classes: it keeps their compile time low.
    void Add(const char* name, size_t offset, const FieldType& type, FieldFlags flags = InEveryForm);
    static const char* PropertyName(const char* member);

    template <auto Method, class T>
    void AddOperation(const char* name) {
        AddOperationOf<Method, T>(name, Method);
    }

private:
    friend class ClassInfo;

    template <auto Method, class T, class Owner, class Result>
    void AddOperationOf(const char* name, Result (Owner::*)()) {
        _operations.push_back(
            {name, nullptr, [](void* object, const OperationArgument&) { (static_cast<T*>(object)->*Method)(); }});
    }

    template <auto Method, class T, class Owner, class Result, class Argument>
    void AddOperationOf(const char* name, Result (Owner::*)(Argument)) {
        using Value = std::remove_cvref_t<Argument>;
        _operations.push_back({name, &FieldTypeOf<Value>::Value, [](void* object, const OperationArgument& argument) {
                                   if constexpr (std::is_same_v<Value, std::string>)
                                       (static_cast<T*>(object)->*Method)(argument.Text);
                                   else
                                       (static_cast<T*>(object)->*Method)(static_cast<Value>(argument.Number));
                               }});
    }

    std::vector<Field> _fields;
    std::vector<ClassOperation> _operations;
};

template <class T>
Described* CreateDescribed() {
    return new T;
}

template <class T>
DESCRIBES_ONCE const ClassInfo& MakeClassInfo(void (*describe)(FieldList&)) {
    ClassInfo::Setup setup{.FunctionName = __PRETTY_FUNCTION__, .Size = sizeof(T), .Describe = describe};
    if constexpr (!__is_void(typename T::BaseClass))
        setup.Base = &T::BaseClass::StaticClass;
    if constexpr (__is_base_of(Described, T)) {
        auto* probe = reinterpret_cast<T*>(ClassInfo::Setup::ProbeAddress);
        setup.DescribedAddress = reinterpret_cast<uintptr_t>(static_cast<Described*>(probe));
        if constexpr (requires { new T; })
            setup.Create = &CreateDescribed<T>;
    }
    return ClassInfo::Register(setup);
}

template <class...>
struct FirstTypeOf {
    using Type = void;
};
template <class First, class... Rest>
struct FirstTypeOf<First, Rest...> {
    using Type = First;
};

// Stands at the top of a described class and names its described base, if it has one:
//     class NoticeBoard : public Component {
//         DESCRIBED(NoticeBoard, Component)
// clang-format off
#define DESCRIBED(T, ...)                                                    \
public:                                                                      \
    using ThisClass = T;                                                     \
    using BaseClass = typename FirstTypeOf<__VA_ARGS__>::Type;               \
    [[gnu::noinline]] static const ClassInfo& StaticClass();                 \
    _Pragma("clang diagnostic push")                                         \
    _Pragma("clang diagnostic ignored \"-Winconsistent-missing-override\"")  \
    _Pragma("clang diagnostic ignored \"-Wsuggest-override\"")               \
    const ClassInfo& GetClass() const;                                       \
    _Pragma("clang diagnostic pop")                                          \
    DESCRIBES_ONCE static void Describe(FieldList& fields);                  \
                                                                             \
public:
// clang-format on

// Stands in the class's `.cpp` file and lists what content may set:
//     DESCRIBE(NoticeBoard, _text, _closeButton);
// or, with flags, names of their own, or what content may call:
//     DESCRIBE(NoticeBoard) {
//         FIELDS(_text, _closeButton);
//         FIELD(Goal, NotBinary);
//         OPERATION(Close);
//     }
#define DESCRIBE(T, ...)                                                                                    \
    const ClassInfo& T::StaticClass() {                                                                     \
        static const ClassInfo* info;                                                                       \
        if (!info)                                                                                          \
            info = &MakeClassInfo<T>(&T::Describe);                                                         \
        return *info;                                                                                       \
    }                                                                                                       \
    const ClassInfo& T::GetClass() const {                                                                  \
        return StaticClass();                                                                               \
    }                                                                                                       \
    [[maybe_unused]] static const ClassInfo& DESCRIBE_JOIN(describedClass, __COUNTER__) = T::StaticClass(); \
    void T::Describe([[maybe_unused]] FieldList& fields) __VA_OPT__({ FIELDS(__VA_ARGS__); })

#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN_NOW(a, b)
#define DESCRIBE_JOIN_NOW(a, b) a##b

#define FIELD(name, ...) FIELD_AS(#name, name __VA_OPT__(, ) __VA_ARGS__)
// For what the engine reads: content writes `_colour` and `Colour` as `colour`.
#define PROPERTY(member) FIELD_AS(FieldList::PropertyName(#member), member)
// Up to 64 of them without flags. No macro calls itself, so each leaves the next call to one more scan of the text.
#define FIELDS(...) FIELDS_SCAN_64(FIELDS_EACH(FIELD, __VA_ARGS__))
#define PROPERTIES(...) FIELDS_SCAN_64(FIELDS_EACH(PROPERTY, __VA_ARGS__))
#define FIELDS_EACH(row, name, ...) row(name) __VA_OPT__(; FIELDS_NEXT FIELDS_LATER()()(row, __VA_ARGS__))
#define FIELDS_NEXT() FIELDS_EACH
#define FIELDS_LATER()
#define FIELDS_SCAN_64(...) FIELDS_SCAN_16(FIELDS_SCAN_16(FIELDS_SCAN_16(FIELDS_SCAN_16(__VA_ARGS__))))
#define FIELDS_SCAN_16(...) FIELDS_SCAN_4(FIELDS_SCAN_4(FIELDS_SCAN_4(FIELDS_SCAN_4(__VA_ARGS__))))
#define FIELDS_SCAN_4(...) FIELDS_SCAN(FIELDS_SCAN(FIELDS_SCAN(FIELDS_SCAN(__VA_ARGS__))))
#define FIELDS_SCAN(...) __VA_ARGS__
// For a member that cannot be named like the field.
#define FIELD_AS(storedName, member, ...)               \
    fields.Add(storedName, offsetof(ThisClass, member), \
               FieldTypeOf<decltype(ThisClass::member)>::Value __VA_OPT__(, ) __VA_ARGS__)
#define OPERATION(method) fields.AddOperation<&ThisClass::method, ThisClass>(#method)

// Described classes have one chain of bases and no virtual ones, for which the compiler's offsets are exact.
#pragma clang diagnostic ignored "-Winvalid-offsetof"
