#pragma once

#include <functional>
#include <utility>

// A value that a class keeps for the life of the process, over scene changes. Tests put all of them back with one call.
// Always a static one:
//     static ClassWide<int> _lastTab{2};
class ClassWideBase {
public:
    ClassWideBase(const ClassWideBase&) = delete;
    static void ResetAll();

protected:
    ClassWideBase();
    ~ClassWideBase() = default;
    virtual void Reset() = 0;

private:
    ClassWideBase* _older;
};

template <class T>
class ClassWide final : public ClassWideBase {
public:
    ClassWide() = default;
    explicit ClassWide(T initial) : ClassWide(std::function<T()>([initial] { return initial; })) {}
    explicit ClassWide(std::function<T()> initial) : _initial(std::move(initial)), _value(_initial()) {}

    T& operator*() { return _value; }
    T* operator->() { return &_value; }
    const T& operator*() const { return _value; }
    const T* operator->() const { return &_value; }

private:
    void Reset() override { _value = _initial ? _initial() : T(); }

    std::function<T()> _initial;
    T _value{};
};
