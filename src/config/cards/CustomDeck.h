#pragma once

#include "config/ResourceIds.h"
#include "config/cards/Deck.h"
#include "match/protocol/Messages.h"

class RandomIntegerGenerator;

struct PresetDeck {
    DESCRIBED(PresetDeck)

    DeckDifficulty Difficulty = DeckDifficulty::Normal;
    // Empty in the binary form of the content, like the names.
    std::vector<DeckCardInfo> Cards;
    // The names of the cards, for those who edit the deck.
    std::vector<std::string> HumanReadable;
};

// The deck of a computer opponent, one version for each difficulty.
struct CustomDeck : Record {
    DESCRIBED(CustomDeck, Record)

    UniqueResourceId ResourceId;
    bool RequiresCoverLane = false;
    bool AvailableInPractice = false;
    bool AvailableInArena = false;
    bool Production = false;
    std::string AssignedCardBack;
    LocalizedStringKey OpponentName;
    std::vector<CardSubtype> Colors;
    int32_t DeckElo = 0;
    // Each names an `AiOpponent`.
    std::vector<UniqueResourceReference> ValidAvatars;
    std::vector<PresetDeck> Decks;
};

namespace CustomDeckUtilities {

// Lets chance choose among the deck's opponents.
void SetAIAvatarData(CcgRpc::PlayerDescription& player, RandomIntegerGenerator& randomGenerator,
                     const CustomDeck* customDeck);

}  // namespace CustomDeckUtilities
