#include "match/hud/WatcherTexts.h"

#include "base/Format.h"
#include "engine/draw/Markup.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchPlayerData.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

std::string WithName(const char* key, const BoardState& board, PlayerControllerType side) {
    const Ptr<MatchPlayerData> player = board.FindMatchPlayerData(side);
    return FormatLocalized(Localized(key), player ? Markup::Escape(player->Name) : "");
}

}  // namespace

std::string WatcherTexts::WhoChooses(const BoardState& board, PlayerControllerType side) {
    return WithName("customcardpicker.playerturn", board, side);
}

std::string WatcherTexts::WhoseTurn(const BoardState& board, PlayerControllerType side) {
    return WithName("hud.playersTurn", board, side);
}
