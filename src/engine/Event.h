#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/Guarded.h"
#include "engine/Ref.h"

using EventToken = uint32_t;

// Calls its handlers in order of adding, over a snapshot: one added during the raise is not called this time, one
// removed is no longer called. A handler that throws is logged, and the next one runs. A handler bound to a component
// or object is held weakly. Copies of an event have no handlers.
template <class... Arguments>
class Event {
public:
    using Handler = std::function<void(Arguments...)>;

    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    Event(Event&&) = default;
    Event& operator=(Event&&) = default;

    EventToken Add(Handler handler) { return Add(Ref<Referable>(), false, std::move(handler)); }

    // Bound to `owner`: never called once that is destroyed.
    template <class T, class Callable>
        requires std::is_base_of_v<Referable, T>
    EventToken Add(T* owner, Callable handler) {
        if constexpr (std::is_member_function_pointer_v<Callable>) {
            return Add(Ref<Referable>(owner), true, [owner, handler](Arguments... arguments) {
                if constexpr (std::is_invocable_v<Callable, T*, Arguments...>)
                    (owner->*handler)(arguments...);
                else
                    (owner->*handler)();
            });
        } else {
            return Add(Ref<Referable>(owner), true, Handler(std::move(handler)));
        }
    }

    void Remove(EventToken token) {
        RemoveIf([&](const Binding& binding) { return binding.Token == token; });
    }
    // Takes away all handlers bound to `owner`.
    void RemoveAll(const Referable* owner) {
        RemoveIf([&](const Binding& binding) { return binding.Owner.Get() == owner; });
    }
    void RemoveAll() {
        RemoveIf([](const Binding&) { return true; });
    }

    bool HasHandlers() const {
        return std::any_of(_handlers.begin(), _handlers.end(), [](const Entry& entry) { return entry->IsAlive(); });
    }

    void operator()(Arguments... arguments) const {
        if (_handlers.empty())
            return;
        auto snapshot = _handlers;
        for (const Entry& entry : snapshot) {
            if (entry->IsAlive())
                Guarded({}, [&] { entry->Call(arguments...); });
        }
    }

private:
    struct Binding {
        EventToken Token;
        Ref<Referable> Owner;
        bool IsBound;
        bool IsRemoved = false;
        Handler Call;

        bool IsAlive() const { return !IsRemoved && (!IsBound || Owner); }
    };
    using Entry = std::shared_ptr<Binding>;

    EventToken Add(Ref<Referable> owner, bool isBound, Handler handler) {
        std::erase_if(_handlers, [](const Entry& entry) { return !entry->IsAlive(); });
        _handlers.push_back(std::make_shared<Binding>(++_lastToken, owner, isBound, false, std::move(handler)));
        return _lastToken;
    }

    template <class Test>
    void RemoveIf(Test isMeant) {
        // A raise that is going on holds its own list, and asks each binding.
        for (const Entry& entry : _handlers)
            entry->IsRemoved |= isMeant(*entry);
        std::erase_if(_handlers, [](const Entry& entry) { return entry->IsRemoved; });
    }

    std::vector<Entry> _handlers;
    EventToken _lastToken = 0;
};
