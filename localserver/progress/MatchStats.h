#pragma once

#include <string>
#include <vector>

#include "config/cards/CardSubtype.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// What is counted of the matches that an account has played.
namespace MatchStats {

// The attributes of both decks.
struct Colours {
    std::vector<CardSubtype> Own;
    std::vector<CardSubtype> Opponent;
};
void Add(LocalBackend& backend, const std::string& ouid, PlayedGame game, const Colours& colours);
// Changes the name that a player has in the match lists of all opponents.
void RenameOpponent(LocalBackend& backend, const std::string& from, const std::string& to);

}  // namespace MatchStats

}  // namespace LocalServer
