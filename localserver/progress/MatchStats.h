#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// What is counted of the matches that an account has played.
namespace MatchStats {

// As clients get it in the list of matches, but with lists of attributes as
// "deckColors" and "opponentDeckColors".
void Add(LocalBackend& backend, const std::string& ouid, const JsonValue& match);
// In the lists of all who played against them.
void RenameOpponent(LocalBackend& backend, const std::string& from, const std::string& to);

}  // namespace MatchStats

}  // namespace LocalServer
