#pragma once

#include <memory>
#include <string>

#include "config/Deck.h"
#include "localserver/LocalBackend.h"

class RandomIntegerGenerator;
struct Scenario;
namespace CcgRpc {
class PlayerDescription;
}

// Who sits at a match, and with which cards.
namespace MatchPlayers {

using Description = std::shared_ptr<const CcgRpc::PlayerDescription>;

// As clients save it, with "isValid". Null when the account has no such deck.
JsonValue FindDeck(LocalBackend& backend, const std::string& ouid, int64_t deckId);
Description Describe(const LocalBackend& backend, const std::string& ouid, const JsonValue& deck);
// One of those who are there for practice, or whom the scenario names.
Description MakeComputer(const Scenario* scenario, DeckDifficulty difficulty, RandomIntegerGenerator& random);
// What others see of the player.
std::string AvatarOf(const Description& player);

}  // namespace MatchPlayers
