#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "base/Fields.h"

// Root of scene objects and components: what a `Ref` can name.
class Referable : public Described {
public:
    Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    ~Referable() override;

    // Above 0, never given twice in a process.
    int32_t Id() const { return _id; }
    // True from the moment of `Destroy`, although a call in progress may still use the object.
    bool IsDestroyed() const { return _living[_slot] != _id; }

private:
    template <class T>
    friend class Ref;
    friend class Lifecycle;

    // The id of the object that holds each slot.
    static std::vector<int32_t> _living;

    // From here on every reference reads as none.
    void MarkDestroyed();

    int32_t _id;
    uint32_t _slot;
};

// Weak reference to an object or component that somebody else owns: reads as none once it is destroyed, and throws when
// reached through then. Main thread only.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : _object(object) {
        if (!object)
            return;
        const Referable* referable;
        if constexpr (std::is_base_of_v<Referable, T>)
            referable = object;
        else
            referable = dynamic_cast<const Referable*>(object);
        _slot = referable->_slot;
        _id = referable->_id;
    }
    // `whole` is the object whose part or interface `object` is.
    Ref(T* object, const Referable& whole) : _object(object), _slot(whole._slot), _id(whole._id) {}
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : _object(other._object), _slot(other._slot), _id(other._id) {}

    T* Get() const { return _object && Referable::_living[_slot] == _id ? _object : nullptr; }
    T& operator*() const {
        T* object = Get();
        if (!object)
            ThrowMissingReference("object");
        return *object;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Get() != nullptr; }

    // None when the object is of another class.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

private:
    template <class U>
    friend class Ref;

    T* _object = nullptr;
    uint32_t _slot = 0;
    int32_t _id = 0;
};

// How references look in field tables.
struct ReferenceOperations {
    Referable* (*Get)(const void* reference);
    // False, and nothing changed, when the object is of another class.
    bool (*Set)(void* reference, Referable* object);
};

// Written as the path of the object; the template loader resolves it, because it knows the tree.
class ReferenceFieldKind final : public OpenKind {
public:
    std::string Write(const FieldType& type, const void* value) const override;
    bool Read(const FieldType& type, void* value, std::string_view text) const override;
    void Copy(const FieldType& type, void* to, const void* from) const override;
    bool Equal(const FieldType& type, const void* a, const void* b) const override;
    void Clear(const FieldType& type, void* value) const override;
};
extern const ReferenceFieldKind ReferenceKind;

template <class T>
struct FieldTypeOf<Ref<T>> {
    static Referable* Get(const void* reference) {
        return dynamic_cast<Referable*>(static_cast<const Ref<T>*>(reference)->Get());
    }
    static bool Set(void* reference, Referable* object) {
        T* typed = dynamic_cast<T*>(object);
        if (object && !typed)
            return false;
        *static_cast<Ref<T>*>(reference) = typed;
        return true;
    }
    static constexpr ReferenceOperations Operations{&Get, &Set};
    static constexpr FieldType Value{
        .Kind = FieldKind::Open, .Size = sizeof(Ref<T>), .Open = &ReferenceKind, .OpenData = &Operations};
};
