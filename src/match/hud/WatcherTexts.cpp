#include "match/hud/WatcherTexts.h"

#include "base/Format.h"
#include "base/Text.h"
#include "engine/draw/Markup.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchPlayerData.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

std::string WithName(const char* key, const BoardState& board, PlayerControllerType side, size_t longestName = 36) {
    const Ptr<MatchPlayerData> player = board.FindMatchPlayerData(side);
    std::u32string name = Text::ToCharacters(player ? player->Name : "");
    if (name.size() > longestName)
        name.replace(longestName - 1, std::u32string::npos, U"…");
    return FormatLocalized(Localized(key), Markup::Escape(Text::FromCharacters(name)));
}

}  // namespace

std::string WatcherTexts::WhoChooses(const BoardState& board, PlayerControllerType side) {
    return WithName("customcardpicker.playerturn", board, side);
}

std::string WatcherTexts::WhoseTurn(const BoardState& board, PlayerControllerType side) {
    return WithName("hud.playersTurn", board, side);
}

std::string WatcherTexts::WhoseTurnInShort(const BoardState& board, PlayerControllerType side) {
    constexpr size_t CharactersInALine = 10;
    return WithName("hud.playersTurn", board, side, CharactersInALine);
}
