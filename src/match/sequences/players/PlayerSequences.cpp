/*
 * Plays the match log items that concern a player as a whole: numbers such as mana and action
 * levels, a change of identity, and the spectators. The sequences read data->ActionData, turn the
 * player's id into a side with SideOf, and use that side to find the avatar zone or avatar on the
 * board. A player who has none is passed over instead of stopping the sequence. An identity change
 * leans on BuildMatchPlayerData, which must have given its result to the board before the banner
 * and the HUD read it back.
 */
#include "match/sequences/players/PlayerSequences.h"

#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/intro/MatchIntroWin.h"
#include "match/hud/spectators/SpectatorInfo.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Presence.h"

using namespace PlayerSequences;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

// ---- Numbers ----

void PlayerSequences::UpdatePlayerAttribute(BoardState& board, AttributeType type, int32_t value,
                                            PlayerControllerType side) {
    // The two ring attributes are shown by Board3DUI and not by the avatar zone. They are handled
    // before the zone is looked up, so they reach the screen even for a side without one.
    if (type == AttributeType::RingUsesLeft)
        return board.Board3DUI->ShowRingUsesLeft(side, value);
    // The number becomes a yes or no: 1 or more lets the ring be used, 0 or less does not.
    if (type == AttributeType::CanUseRing)
        return board.Board3DUI->SetRingCanUseState(side, value > 0);
    Ref<PlayerInfoController> player = board.FindAvatarZone(side);
    if (!player)
        return;
    switch (type) {
        case AttributeType::NumRunesLost:
            return player->UpdateRunesLost(value);
        case AttributeType::ShouldTriggerExpertise:
            return player->UpdateExpertiseValue(board, value > 0);
        // Only stored in the player state. TurnCount below is stored as well, but also has a place
        // on the HUD.
        case AttributeType::WaxWaneOverride:
            player->GetPlayerState()->Attributes[type] = value;
            return;
        case AttributeType::TurnCount:
            player->GetPlayerState()->Attributes[type] = value;
            return board.MatchUI->UpdateTurnCount(side, value);
        default:
            return;
    }
}

// Serves both mana actions. The value of the item goes to SetAP as it stands and is not added to
// an earlier amount here.
static Routine ShowMana(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const CcgRpc::HistoryItem& item = *data->ActionData;
    auto player = board->FindAvatarZone(SideOf(item.acting_player_instance_id()));
    // An item that names another attribute than Mana changes nothing, though it still takes its
    // frame below.
    if (player && static_cast<AttributeType>(item.player_attribute_name()) == AttributeType::Mana)
        player->SetAP(item.player_attribute_value());
    co_await NextFrame();
}

// Answers the cards that show the new levels.
static std::vector<Ref<Card3D>> SetActionLevels(BoardState& board, const CcgRpc::HistoryPlayer& player) {
    std::vector<Ref<Card3D>> changed;
    auto zone = board.FindAvatarZone(SideOf(player.player_uid()));
    // Ids and values are parallel arrays, so the shorter one sets the limit: 3 ids with 2 values
    // give 2 levels. A missing zone gives 0, which keeps the loop from using it.
    const int count = zone ? std::min(player.action_level_card_ids_size(), player.action_level_values_size()) : 0;
    for (int i = 0; i < count; i++) {
        zone->SetActionLevel(player.action_level_card_ids(i), player.action_level_values(i));
        // Looks through the whole board for each level, because several copies of a card can share
        // one card id. The owner is compared too, so the other player's copies keep their text.
        for (const auto& card : board.GatherAllCards()) {
            if (card->ClientCard && card->ClientCard->CardId == player.action_level_card_ids(i) &&
                card->OwnerNetId.Id == player.player_uid() && card->Object().IsActive() &&
                card->ClientCard->HasCardSubtype(CardSubtype::Shout)) {
                // The text changes with the level, too.
                card->RefreshAllVisuals(&board);
                // An id that occurs twice in the message adds its cards twice, and the caller then
                // starts an effect for each entry.
                changed.push_back(card);
            }
        }
    }
    return changed;
}

ONE_STEP_SEQUENCE(SequenceSetMana, ACTION_SET_MANA, ShowMana(data, board))
ONE_STEP_SEQUENCE(SequenceModifyMana, ACTION_MODIFY_MANA, ShowMana(data, board))

SEQUENCE(SequenceSetPlayerAttribute, ACTION_SET_PLAYER_ATTRIBUTE) {
    const CcgRpc::HistoryItem& item = *data->ActionData;
    UpdatePlayerAttribute(*board, static_cast<AttributeType>(item.player_attribute_name()),
                          item.player_attribute_value(), SideOf(item.acting_player_instance_id()));
    co_await NextFrame();
}

// Works through the players one by one: set the levels, start one effect per card, wait for them.
// With 2 cards for the first player and 1 for the second, the first round starts 2 effects and the
// second 3, as the list is not emptied in between.
SEQUENCE(SequenceSetPlayerActionLevel, ACTION_SET_PLAYER_ACTION_LEVEL) {
    // Cards that were updated for one player glow again with those of the next one.
    std::vector<Ref<Card3D>> updated;
    for (const CcgRpc::HistoryPlayer& player : data->ActionData->affected_players_array()) {
        std::ranges::copy(SetActionLevels(*board, player), std::back_inserter(updated));
        // A new handle for each round, shared by the effects of that round but not with the round
        // before.
        const RepeatHandle repeats = NewRepeatHandle();
        std::vector<RoutineHandle> effects;
        for (const auto& card : updated)
            effects.push_back(StartRoutine(PlayFx(board, {.Definition = FindFxDefinition(*data),
                                                          .Owner = SideOf(card->OwnerNetId),
                                                          .Source = card,
                                                          .Repeats = repeats})));
        // The effects were all started above and run side by side, so waiting for them in turn
        // lasts only as long as the slowest.
        for (RoutineHandle effect : effects)
            co_await effect;
    }
}

// ---- Who they are ----

SEQUENCE(SequenceChangePlayerInfo, ACTION_CHANGE_PLAYER_INFO) {
    const RepeatHandle repeats = NewRepeatHandle();
    // The players change one after the other, since each pass ends by waiting for its effect.
    for (const CcgRpc::HistoryPlayerDescription& player : data->ActionData->match_intro_players()) {
        const PlayerControllerType side = SideOf(player.player_instance_id());
        const Ref<Card3D> avatar = board->FindAvatar(side);
        if (!avatar) {
            Log::Warning("A player without an avatar cannot change, so the change is not shown.");
            continue;
        }
        // Loaded first, so that it starts in the frame in which the portrait changes.
        auto effect = LoadCardFx(board, FindFxDefinition(*data), avatar->ClientCard, nullptr, {}, repeats);
        co_await effect;
        // Must finish before the banner and ShowPlayerData below, as both read the data that this
        // assigns to the board. Ignored keeps the scenario's avatar from replacing the one in the
        // item.
        co_await BuildMatchPlayerData(player, board, ScenarioAvatar::Ignored);
        if (effect->Visual) {
            effect->Visual->SetData(board, side, avatar, nullptr);
            effect->Visual->Play();
        }
        MatchIntroWin& banner = *board->MatchUI->MatchIntroWin;
        (side == PlayerControllerType::Player ? banner.MyInfoPanel : banner.UrInfoPanel)
            ->Show(*board->FindMatchPlayerData(side));
        // The next damage is measured against it.
        avatar->ClientCard->CurrentHealth = player.health();
        // Sets the new total without the healing effect, even when it is higher than the health
        // before.
        board->FindAvatarZone(side)->SetHealth(player.health(), PlayerInfoController::HealFx::Hide);
        ShowPlayerData(*board);
        // Holds back the next player's change until this effect is over.
        co_await VisualDirector::WaitForComplete(effect->Visual);
    }
}

// ---- Who watches them ----

static std::vector<SpectatorInfo> ListSpectators(const CcgRpc::HistoryPlayer& player) {
    // Ordinary spectators come first, then the dual ones, which are marked true. 2 of the first
    // and 1 of the second give a list of 3.
    std::vector<SpectatorInfo> spectators;
    for (const std::string& name : player.spectators())
        spectators.push_back({name, false});
    for (const std::string& name : player.dual_spectators())
        spectators.push_back({name, true});
    return spectators;
}

// Empty when the local player may be watched.
static std::string ReasonToRefuseSpectators() {
    // The services are checked before Presence is read through them. Without them, or when this
    // client is itself a spectator, there is no reason to refuse and the answer is empty.
    auto services = ServicesManager::Instance();
    if (!services || !services->Presence || GameNetworkManager::Instance()->IsSpectating())
        return {};
    const Presence::State& state = services->Presence->GetState();
    // Both settings together give "disallow, dnd", one alone gives its own word, and neither gives
    // the empty text that the caller takes as a welcome.
    if (state.DisallowSpectators)
        return state.DoNotDisturb ? "disallow, dnd" : "disallow";
    return state.DoNotDisturb ? "dnd" : "";
}

// Both sides show a number of spectators, but only the local player's side can refuse them or list
// them by name on the HUD.
void PlayerSequences::ReceiveSpectators(const BoardState& board, const CcgRpc::HistoryPlayer& player) {
    const PlayerControllerType side = SideOf(player.player_uid());
    const Ref<PlayerInfoController> zone = board.FindAvatarZone(side);
    if (!zone)
        return;
    const bool isOwn = side == PlayerControllerType::Player;
    const std::vector<SpectatorInfo> spectators = ListSpectators(player);
    // All three conditions are needed: the opponent's spectators are not ours to refuse, an empty
    // list has nobody to send away, and an empty reason means they may stay. The early return
    // keeps the refused names from being passed to the HUD.
    if (std::string reason = ReasonToRefuseSpectators(); isOwn && !spectators.empty() && !reason.empty()) {
        zone->SetSpectators(0);
        return GameNetworkManager::Instance()->KickSpectators({}, reason);
    }
    // An empty list also comes through here, so the number returns to 0 and the local player's
    // list on the HUD is cleared when the last one leaves.
    zone->SetSpectators(static_cast<int32_t>(spectators.size()));
    if (isOwn)
        board.MatchUI->SetSpectators(spectators);
}

SEQUENCE(SequenceSpectatorChange, ACTION_SPECTATOR_CHANGE) {
    for (const CcgRpc::HistoryPlayer& player : data->ActionData->affected_players_array())
        PlayerSequences::ReceiveSpectators(*board, player);
    co_await NextFrame();
}
