/*
 * Describes the decks of computer opponents and gives a player description one of a deck's
 * avatars. The avatar is drawn by chance; its id is set first, then the unique name of the
 * matching opponent is added as an inventory entry.
 */
#include "config/cards/CustomDeck.h"

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"

DESCRIBE(PresetDeck) {
    FIELD(Difficulty);
    FIELD(Cards, NotBinary);
    FIELD(HumanReadable, NotBinary);
}

DESCRIBE(CustomDeck, ResourceId, RequiresCoverLane, AvailableInPractice, AvailableInArena, Production, AssignedCardBack,
         OpponentName, Colors, DeckElo, ValidAvatars, Decks);

void CustomDeckUtilities::SetAIAvatarData(CcgRpc::PlayerDescription& player, RandomIntegerGenerator& randomGenerator,
                                          const CustomDeck* customDeck) {
    // Without this check, an empty list would make `last` -1.
    if (!customDeck || customDeck->ValidAvatars.empty())
        return;
    int32_t last = static_cast<int32_t>(customDeck->ValidAvatars.size()) - 1;
    int32_t id = customDeck->ValidAvatars[randomGenerator.GenerateInRange(0, last)].resourceId;
    player.set_ai_opponent_id(id);

    const auto& config = GameManager::Instance().Config;
    // The id stays set even when no configured opponent matches it; only the inventory entry is
    // left out.
    if (Ptr<AiOpponent> opponent = config ? FindById(config->AiOpponents, id) : nullptr) {
        player.add_inventory_types("avatar");
        player.add_inventory_values(opponent->ResourceId.UniqueName);
    }
}
