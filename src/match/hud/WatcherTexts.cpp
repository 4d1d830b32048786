/*
 * Builds the texts that name a player for someone watching a match. Each of them takes the name
 * from NameOf, which shortens and escapes it, and puts it into a localized sentence.
 */
#include "match/hud/WatcherTexts.h"

#include "base/Text.h"
#include "engine/draw/Markup.h"
#include "match/board/BoardState.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/players/PlayerInfoController.h"
#include "ui/localisation/LocalizationManager.h"

using enum PlayerControllerType;

static std::string NameOf(const BoardState& board, PlayerControllerType side, size_t longest = 36) {
    const Ptr<MatchPlayerData> player = board.FindMatchPlayerData(side);
    // Works on whole characters, so that the cut cannot split one; an absent player gives an empty
    // name. The ellipsis counts towards the limit: of 40 characters with a limit of 36, 35 stay.
    // Escaping comes last, so the cut cannot break an escape.
    std::u32string name = Text::ToCharacters(player ? player->Name : "");
    if (name.size() > longest)
        name.replace(longest - 1, std::u32string::npos, U"…");
    return Markup::Escape(Text::FromCharacters(name));
}

std::string WatcherTexts::About(const BoardState& board, PlayerControllerType side, const char* key) {
    return Localized(key, NameOf(board, side));
}

std::string WatcherTexts::WhoChooses(const BoardState& board, PlayerControllerType side) {
    return About(board, side, "customcardpicker.playerturn");
}

std::string WatcherTexts::WhoActsInShort(const BoardState& board, PlayerControllerType side) {
    constexpr size_t CharactersThatFit = 22;
    const auto other = board.FindAvatarZone(side == Player ? Opponent : Player);
    // During the other player's turn, this side merely decides something. Without an avatar zone
    // it counts as this side's turn.
    const bool isOthersTurn = other && other->GetPlayerState()->IsMyTurn;
    return Localized(isOthersTurn ? "hud.playerDecides" : "hud.playersTurn", NameOf(board, side, CharactersThatFit));
}

std::string WatcherTexts::WhoseDeckAndHand(const BoardState& board, PlayerControllerType side, int32_t deckCount,
                                           int32_t handCount) {
    return Localized("match.tooltip.playersDeckAndHand", NameOf(board, side), deckCount, handCount);
}
