#pragma once

#include <array>

#include "base/FieldType.h"
#include "match/session/PlayerControllerType.h"

inline constexpr PlayerControllerType BothPlayers[] = {PlayerControllerType::Player, PlayerControllerType::Opponent};

// One value for each side. In content it is a list of two, the local player's first. `Count` throws.
template <class T>
struct PerPlayer : std::array<T, 2> {
    T& operator[](PlayerControllerType side) { return this->at(static_cast<size_t>(side)); }
    const T& operator[](PlayerControllerType side) const { return this->at(static_cast<size_t>(side)); }
};

template <class T>
struct FieldTypeOf<PerPlayer<T>> : FieldTypeOf<std::array<T, 2>> {};
