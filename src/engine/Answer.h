#pragma once

#include <memory>
#include <optional>
#include <tuple>

#include "engine/Routine.h"

// A callback that a routine can wait for. It may be called at once, later, or after the routine has ended; the first
// call counts. Copies are the same answer.
//
//     Answer<bool> deleted;
//     inventory->DeleteDeck(deck, deleted);
//     co_await deleted;
//     if (!deleted.Value()) ...
template <class... Values>
class Answer {
public:
    void operator()(const Values&... values) const {
        if (!IsGiven())
            _values->emplace(values...);
    }

    bool IsGiven() const { return _values->has_value(); }
    // Throws before the answer is given.
    template <size_t Index = 0>
    const auto& Value() const {
        return std::get<Index>(_values->value());
    }

    operator RoutineWait() const {
        return WaitUntil([values = _values] { return values->has_value(); });
    }

private:
    using Given = std::optional<std::tuple<Values...>>;

    std::shared_ptr<Given> _values = std::make_shared<Given>();
};
