#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "base/Described.h"

// Thrown when code reaches through a pointer or reference that names nothing.
class MissingReference : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

[[noreturn]] void ThrowMissingReference(const char* what);

// Base of all records that are shared by `Ptr`. Copies of a record start with a count of their own.
class Record : public Described {
public:
    Record() = default;
    Record(const Record&) {}
    Record& operator=(const Record&) { return *this; }
    const ClassInfo& GetClass() const override { return StaticClass(); }
    static const ClassInfo& StaticClass();

    int32_t Uses() const { return _uses.load(std::memory_order_relaxed); }

private:
    template <class T>
    friend class Ptr;

    mutable std::atomic<int32_t> _uses = 0;
};

// Counted pointer to a shared record; may be none. Reaching through none throws, so that the one catch around every
// callback reports it.
template <class T>
class Ptr {
public:
    using element_type = T;

    Ptr() = default;
    Ptr(std::nullptr_t) {}
    explicit Ptr(T* record) : _record(record) { Acquire(); }
    Ptr(const Ptr& other) : _record(other._record) { Acquire(); }
    Ptr(Ptr&& other) noexcept : _record(std::exchange(other._record, nullptr)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ptr(const Ptr<U>& other) : _record(other.Get()) {
        Acquire();
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ptr(Ptr<U>&& other) noexcept : _record(other.Detach()) {}
    ~Ptr() { Release(); }

    Ptr& operator=(Ptr other) noexcept {
        std::swap(_record, other._record);
        return *this;
    }

    T* Get() const { return _record; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!_record)
            ThrowMissingReference("record");
        return *_record;
    }
    explicit operator bool() const { return _record != nullptr; }

    // None when the record is of another class.
    template <class U>
    Ptr<U> As() const {
        return Ptr<U>(dynamic_cast<U*>(_record));
    }

    // Gives the count away without lowering it.
    T* Detach() { return std::exchange(_record, nullptr); }

    friend bool operator==(const Ptr& a, const Ptr& b) { return a._record == b._record; }
    friend bool operator==(const Ptr& a, std::nullptr_t) { return !a._record; }

private:
    void Acquire() {
        if (_record)
            static_cast<const Record*>(_record)->_uses.fetch_add(1, std::memory_order_relaxed);
    }
    void Release() {
        if (_record && static_cast<const Record*>(_record)->_uses.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete _record;
    }

    T* _record = nullptr;
};

template <class T, class... Arguments>
Ptr<T> Make(Arguments&&... arguments) {
    return Ptr<T>(new T(std::forward<Arguments>(arguments)...));
}

template <class T>
struct std::hash<Ptr<T>> {
    size_t operator()(const Ptr<T>& pointer) const { return std::hash<T*>()(pointer.Get()); }
};
