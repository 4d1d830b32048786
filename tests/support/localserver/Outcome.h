#pragma once

// How a match ended for one of its players, where the backend asks whether it `isWon`.
namespace LocalServer::Outcome {

inline constexpr bool Lost = false;
inline constexpr bool Won = true;

}  // namespace LocalServer::Outcome
