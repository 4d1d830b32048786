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

// None when the account has no such deck.
Description Describe(const LocalBackend& backend, const std::string& ouid, int64_t deckId);
// One of those who are there for practice, or whom the scenario names.
Description MakeComputer(const Scenario* scenario, DeckDifficulty difficulty, RandomIntegerGenerator& random);
// What others see of the player.
std::string AvatarOf(const Description& player);

}  // namespace MatchPlayers
