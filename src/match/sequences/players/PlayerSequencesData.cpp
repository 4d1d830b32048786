/*
 * Builds what the screen shows of a player's identity: name, rank, title, card back, deck colours
 * and portrait. FillIntroPlayerData collects it in layers from the message, the configuration, the
 * computer opponent, the inventory and the scenario, and answers the path of the portrait.
 * BuildMatchPlayerData loads that portrait and hands the finished data to the board, from where
 * ShowPlayerData passes it to the HUD. ShowPlayerData therefore shows only what has been assigned
 * before it is called.
 */
#include <algorithm>

#include "assets/HeldLoad.h"
#include "assets/LoadingUtilities.h"
#include "base/TextLimit.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/players/PlayerSequences.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/PlayerProfileUtilities.h"

using CcgRpc::HistoryPlayerDescription;

namespace {

// The collection of avatars is asked first, then the computer opponents, whose unique names can
// also stand as an avatar name. A name found in neither gives an empty path.
std::string FindPlayerAvatarImage(const GameConfiguration& content, const std::string& uniqueName) {
    if (auto avatar = content.AvatarCollection->FindAvatar(uniqueName))
        return avatar->CircularImage;
    for (const auto& opponent : content.AiOpponents) {
        if (opponent->ResourceId.UniqueName == uniqueName)
            return opponent->Image;
    }
    return {};
}

// What the player has chosen to show of that kind.
const std::string* FindInInventory(const HistoryPlayerDescription& player, std::string_view type) {
    // Types and values are parallel arrays, read up to the shorter length, and the first entry of
    // a type wins. The pointer leads into the message and is valid only as long as that is. Null
    // means that there is no entry, which differs from an entry with empty text.
    for (int i = 0; i < std::min(player.inventory_types_size(), player.inventory_values_size()); i++) {
        if (player.inventory_types(i) == type)
            return &player.inventory_values(i);
    }
    return nullptr;
}

// Overrides field by field. A name without a localised text, or a title that is not in the
// configuration, leaves what the data already holds.
void FillFromComputer(MatchPlayerData& data, const AiOpponent& computer, const GameConfiguration& content) {
    data.AvatarUniqueName = computer.ResourceId.UniqueName;
    if (std::string name; LocalizationManager::TryGetText(computer.DisplayNameKey.RawKey, name))
        data.Name = name;
    if (auto title = computer.TitleRef.resourceId ? FindById(content.Titles, computer.TitleRef.resourceId) : nullptr)
        data.Title = title->ResourceId.UniqueName;
}

Ptr<AvatarData> FindScenarioAvatar(const BoardState& board, const GameConfiguration& content) {
    auto scenario = GameManager::Instance().FindScenario(board.ScenarioId());
    // Id 0 stands for no override, and a scenario that cannot be found is treated the same way.
    const int32_t id = scenario ? scenario->PlayerAvatarDataOverride.resourceId : 0;
    return id != 0 ? content.AvatarCollection->FindAvatar(id) : nullptr;
}

}  // namespace

// Later steps override earlier ones.
std::string PlayerSequences::FillIntroPlayerData(MatchPlayerData& data, const HistoryPlayerDescription& player,
                                                 const BoardState& board, ScenarioAvatar scenarioAvatar) {
    const GameConfiguration& content = *GameManager::Instance().Config;
    data.isAIPlayer = !player.is_human();
    data.Name =
        PlayerProfileUtilities::MatchPlayerNameToDisplayStringTransformation(TextLimit::Name(player.player_name()));
    data.Rank = player.rank();
    data.LegendRank = player.legendrank();
    data.AvatarUniqueVoName = player.vo_override();
    // Appends to the list, so the data must come in fresh. Filling the same object twice would
    // double the colours.
    for (int32_t colour : player.deck_color_names())
        data.DeckColorTypes.push_back(static_cast<CardSubtype>(colour));
    // A first choice that remains only if neither the computer opponent, the inventory nor the
    // scenario names another avatar.
    if (auto avatar = content.AvatarCollection->FindAvatar(content.AvatarCollection->FallbackAvatar.resourceId))
        data.AvatarUniqueName = avatar->ResourceId.UniqueName;

    auto computer = player.ai_opponent_id() != 0 ? FindById(content.AiOpponents, player.ai_opponent_id()) : nullptr;
    if (computer)
        FillFromComputer(data, *computer, content);
    // Comes after the computer opponent, so a title in the inventory wins over the opponent's own.
    if (const std::string* title = FindInInventory(player, "title"))
        data.Title = *title;
    if (const std::string* back = FindInInventory(player, "cardback"))
        data.CardBackData = content.CardSharedGraphics->FindCardBackData(*back);
    // Catches both an inventory without a card back and a name for which no data was found.
    if (!data.CardBackData)
        data.CardBackData = content.CardSharedGraphics->FindCardBackData(CardBackType::Default);
    // A computer opponent has its own picture. Leaving here keeps the avatars of the inventory and
    // the scenario from replacing it.
    if (computer)
        return computer->Image;

    if (const std::string* avatar = FindInInventory(player, "avatar"))
        data.AvatarUniqueName = *avatar;
    if (scenarioAvatar == ScenarioAvatar::Allowed &&
        SequenceUtils::SideOf(player.player_instance_id()) == PlayerControllerType::Player) {
        if (auto avatar = FindScenarioAvatar(board, content))
            data.AvatarUniqueName = avatar->ResourceId.UniqueName;
    }
    // Looked up last, once the unique name is final, so that picture and name belong to the same
    // avatar.
    return FindPlayerAvatarImage(content, data.AvatarUniqueName);
}

// The description is taken by value because the routine pauses while the portrait loads, and a
// reference to the caller's message might not outlast that.
Routine PlayerSequences::BuildMatchPlayerData(HistoryPlayerDescription player, Ref<BoardState> board,
                                              ScenarioAvatar scenarioAvatar) {
    auto data = Make<MatchPlayerData>();
    const std::string portrait = FillIntroPlayerData(*data, player, *board, scenarioAvatar);
    // The load is held until the texture has been taken from it. If no operation was started, the
    // data goes to the board without a texture, so the name and rank still appear.
    if (HeldLoad load(LoadingUtilities::LoadCardImageAsync<Texture>(portrait)); load.Operation) {
        co_await load.Operation;
        data->Tex = load.Operation->GetAsset<Texture>();
    }
    board->AssignMatchPlayerData(data, SequenceUtils::SideOf(player.player_instance_id()));
}

bool PlayerSequences::IsLocalPlayerFirst(const CcgRpc::HistoryItem& introduction) {
    // The host numbers them in the order of their turns.
    const auto& players = introduction.match_intro_players();
    // Looks for the lowest id, whatever the order in the list: with ids 2 and 1, the player with 1
    // begins. An empty list gives the end, which is checked before it is read.
    const auto first = std::ranges::min_element(players, {}, &HistoryPlayerDescription::player_instance_id);
    return first != players.end() && SequenceUtils::SideOf(first->player_instance_id()) == PlayerControllerType::Player;
}

// Hands over both sides even when only one has changed, because the HUD takes them in a single
// call.
void PlayerSequences::ShowPlayerData(BoardState& board) {
    board.UpdateCardBackVisuals();
    board.MatchUI->SetMatchPlayerData(board.FindMatchPlayerData(PlayerControllerType::Player),
                                      board.FindMatchPlayerData(PlayerControllerType::Opponent));
}
