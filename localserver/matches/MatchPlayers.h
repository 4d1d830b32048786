#pragma once

#include <memory>
#include <optional>
#include <string>

#include "config/cards/Deck.h"
#include "localserver/LocalBackend.h"
#include "localserver/matches/MatchRequest.h"

class RandomIntegerGenerator;
struct Scenario;
namespace CcgRpc {
class PlayerDescription;
}

namespace LocalServer {

// Who sits at a match, and with which cards.
namespace MatchPlayers {

using Description = std::shared_ptr<const CcgRpc::PlayerDescription>;

struct DeckChoice {
    StoredDeck Deck;
    bool IsValid = true;
};
// The one that the request for a match names, or that of the player's run in the arena or the event. None when the
// account has no such deck.
std::optional<DeckChoice> FindDeck(LocalBackend& backend, const std::string& ouid, const MatchRequest& request);
// The player as the match knows one: name, deck, looks, and the quests that the match may count for.
Description Describe(LocalBackend& backend, const std::string& ouid, const StoredDeck& deck);
// How well the computer plays: as practice asks for, in a run the better the more has been won, and else the better the
// higher the player's rank is, or the more of the last casual matches were won. None where the scenario decides.
std::optional<DeckDifficulty> FindDifficulty(LocalBackend& backend, const std::string& ouid,
                                             const MatchRequest& request);
// Whom the computer plays.
struct Role {
    // May name an opponent, and brings the deck then.
    Ptr<::Scenario> Scenario;
    // When the scenario names none. 0: a deck for practice, and an opponent, by chance.
    int32_t DeckId = 0;
    int32_t OpponentId = 0;
    DeckDifficulty Difficulty = {};
    // Others stand in for the cards that the event forbids.
    bool IsForEvent = false;
    // Has drafted its cards, like everybody in the versus arena. The deck above only tells who may play it.
    bool HasDrafted = false;
};
Description MakeComputer(const Role& role, RandomIntegerGenerator& random);
// What others see of the player.
std::string AvatarOf(const Description& player);

}  // namespace MatchPlayers

}  // namespace LocalServer
