#pragma once

// How a match ended for one of its players, for calls that ask whether it `isWon`. A draw is not told to them.
namespace LocalServer::Outcome {

inline constexpr bool Lost = false;
inline constexpr bool Won = true;

}  // namespace LocalServer::Outcome
