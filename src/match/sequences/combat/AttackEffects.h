#pragma once

// The effects that move an attacker, as content names them: wind-up, blow and way home.
namespace AttackEffects {

inline constexpr const char* WindUp = "card_prep_attack";
inline constexpr const char* Strike = "card_attack";
inline constexpr const char* WayHome = "card_finish_attack";

}  // namespace AttackEffects
