/*
 * Builds the descriptions of those who sit at a match: a deck as a flat list of card ids, and an
 * avatar among the inventory entries. `Describe` does so for an account and `MakeComputer` for an
 * opponent from the content, while `AvatarOf` reads back what `SetAvatar` has written.
 */
#include "localserver/MatchPlayers.h"

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

template <class Line>
void AddCards(CcgRpc::PlayerDescription& player, const std::vector<Line>& lines) {
    // A line with a Count of 3 adds its id three times, one with 0 adds nothing.
    for (const Line& line : lines) {
        for (int32_t i = 0; i < line.Count; i++)
            player.add_deck(line.Id);
    }
}

void SetAvatar(CcgRpc::PlayerDescription& player, const std::string& avatar) {
    // Types and values are parallel lists: entry i of one belongs to entry i of the other, so both
    // have to grow together.
    player.add_inventory_types("avatar");
    player.add_inventory_values(avatar);
}

}  // namespace

MatchPlayers::Description MatchPlayers::Describe(const LocalBackend& backend, const std::string& ouid, int64_t deckId) {
    const GameConfiguration& content = *GameManager::Instance().Config;
    // Ids count from 1, and 0 gives the first deck as well. With 10 decks, 0 and 1 pick index 0,
    // 10 picks index 9, and 11 gives null.
    if (deckId < 0 || deckId > std::ssize(content.DeckInfo) || content.DeckInfo.empty())
        return nullptr;
    auto player = std::make_shared<CcgRpc::PlayerDescription>();
    player->set_player_name(backend.State("accounts")[ouid]["nickname"].AsText());
    AddCards(*player, content.DeckInfo[static_cast<size_t>(std::max<int64_t>(deckId - 1, 0))]->Cards);
    const AvatarCollection& avatars = *content.AvatarCollection;
    if (Ptr<AvatarData> avatar = avatars.FindAvatar(avatars.FallbackAvatar.resourceId))
        SetAvatar(*player, avatar->ResourceId.UniqueName);
    return player;
}

MatchPlayers::Description MatchPlayers::MakeComputer(const Scenario* scenario, DeckDifficulty difficulty,
                                                     RandomIntegerGenerator& random) {
    const GameConfiguration& content = *GameManager::Instance().Config;
    auto player = std::make_shared<CcgRpc::PlayerDescription>();
    // A scenario whose opponent isn't in the content is treated like no scenario, and leads to a
    // practice deck. If there is none of those either, the description stays empty.
    if (Ptr<AiOpponent> named = scenario ? FindById(content.AiOpponents, scenario->AiOpponent.resourceId) : nullptr) {
        // The scenario brings the deck, too.
        player->set_ai_opponent_id(named->ResourceId.Id);
        SetAvatar(*player, named->ResourceId.UniqueName);
    } else if (Ptr<CustomDeck> deck = content.PickRandomPracticeDeck(difficulty, random)) {
        AddCards(*player, std::ranges::find(deck->Decks, difficulty, &PresetDeck::Difficulty)->Cards);
        CustomDeckUtilities::SetAIAvatarData(*player, random, deck.Get());
    }
    return player;
}

std::string MatchPlayers::AvatarOf(const Description& player) {
    for (int32_t i = 0; i < player->inventory_types_size(); i++) {
        if (player->inventory_types(i) == "avatar")
            return player->inventory_values(i);
    }
    return {};
}
