#pragma once

#include <type_traits>
#include <utility>

#include "engine/Ref.h"

namespace BoundCall {

template <class Owner, class Callable, class... Arguments>
void Make(Owner* owner, const Callable& callable, Arguments&&... arguments) {
    if constexpr (!std::is_member_function_pointer_v<Callable>)
        callable(std::forward<Arguments>(arguments)...);
    else if constexpr (std::is_invocable_v<Callable, Owner*, Arguments...>)
        (owner->*callable)(std::forward<Arguments>(arguments)...);
    else
        (owner->*callable)();
}

}  // namespace BoundCall

// A callback that falls silent when its owner is gone, for whatever keeps it longer than one call: services, dialogs,
// push messages. It takes a member, which may leave all arguments out, or anything else that can be called:
//
//     inventory->DeleteDeck(deck, Bound(this, &DeckWin::HandleDeleted));
//     inventory->DeleteDeck(deck, Bound(this, [this](bool isDeleted) { ... }));
template <class Owner, class Callable>
    requires std::is_base_of_v<Referable, Owner>
auto Bound(Owner* owner, Callable callable) {
    return [owner = Ref<Owner>(owner), callable = std::move(callable)]<class... Arguments>(Arguments&&... arguments) {
        if (owner)
            BoundCall::Make(owner.Get(), callable, std::forward<Arguments>(arguments)...);
    };
}
