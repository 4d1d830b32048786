/*
 * Rebuilds the match from a complete state message. For a client whose board was never laid out,
 * it first builds the board and any player data that is absent; a client already in the match
 * skips the layout. Then turn, attributes, zones, avatars and deck counts are written player by
 * player, and finally the tutorial, graveyards, highlights and hints that read from them. The
 * order matters throughout, because later steps read what earlier ones stored in the board and its
 * zones.
 */
#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/players/PlayerSequences.h"
#include "match/sequences/start/MatchStart.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/neighbours/DeveloperTools.h"
#include "ui/neighbours/Tutorial.h"

using namespace HistoryUtilities;
using namespace PlayerSequences;
using namespace SequenceUtils;

namespace {

// Empty slots stay, as entries that are none.
IClientGameZone::ClientCards CardsOf(const CcgRpc::MessageDynamicCardLane& lane) {
    IClientGameZone::ClientCards cards;
    for (const CcgRpc::HistoryCard& card : lane.cards())
        cards.push_back(card.card_net_uid() != 0 ? CreateClientCard(card) : nullptr);
    return cards;
}

// Builds the board for a player who was not there for the intro.
Routine CheckRejoinStates(Ref<BoardState> board, std::shared_ptr<const CcgRpc::FullGameState> state) {
    // Lets a full state in a running match pass without laying out the board a second time.
    if (board->RejoinState.DidBoardLayoutInit)
        co_return;
    co_await WaitUntil(&PlaymatSelector::IsPlaymatReady);
    AnimationUtils::PlayFadeInAnimation(board->MatchUI->Object());
    std::vector<CcgRpc::MessageDynamicCardLane> lanes;
    // The lanes of the first player's zones go into one list for the layout. There must be at
    // least one player state, which the sequence checks before it calls this.
    for (const CcgRpc::NetDynamicGameZone& zone : state->player_states(0).dynamic_game_zones())
        lanes.insert(lanes.end(), zone.lanes().begin(), zone.lanes().end());
    co_await board->InitializeBoard(lanes, BoardState::Entrance::Rejoin);
    co_await AudioPlaybackManager::LoadSfx();
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MatchOngoing);
    MatchStart::FadeMemoryHaze(*board, true);
}

void UpdateGameZones(BoardState& board, PlayerControllerType side, const CcgRpc::FullPlayerState& player,
                     bool isDuringMulligan) {
    // The graveyard is filled again from this message. Without clearing it, a second full state
    // would list its cards twice.
    board.Piles.Graveyard(side).clear();
    for (const CcgRpc::NetDynamicGameZone& zone : player.dynamic_game_zones()) {
        const auto name = static_cast<GameZoneName>(zone.zone_name());
        // The lane types are read from the creature board. The tooltips follow after the loop,
        // when the icons of its lanes have been set.
        if (name == GameZoneName::CreatureBoard) {
            for (const CcgRpc::MessageDynamicCardLane& lane : zone.lanes())
                board.LaneTypes.SetCardLaneTypeIcon(lane, WeatherStart::AtOnce);
            board.MatchUI->SetCardLaneTooltips();
        }
        for (int i = 0; i < zone.lanes_size(); i++) {
            for (const CcgRpc::HistoryCard& card : zone.lanes(i).cards()) {
                // Owners of items and cards of the graveyard are recorded before the lane lookup,
                // so they are kept even if the board has no lane for that zone.
                if (name == GameZoneName::ItemBoard)
                    board.Piles.UpdateItemOwner(card, CardNetUid(card.item_owner_net_uid()));
                else if (name == GameZoneName::Cemetery)
                    board.Piles.Graveyard(side).push_back(CreateClientCard(card));
            }
            // The index in the message decides the lane's position, so the lanes must not be
            // filtered or sorted before this.
            if (auto lane = board.FindLane(name, side, LaneSides::PositionOf(i))) {
                // Cleared first, so that no card from before this state remains beside the new
                // ones.
                lane->ClearAllCards(board, {.IsDuringMulligan = isDuringMulligan});
                lane->SetAllCards(board, CardsOf(zone.lanes(i)),
                                  {.IsDuringMulligan = isDuringMulligan, .IsFullStateUpdate = true});
            }
        }
    }
}

void UpdateAttributes(BoardState& board, PlayerInfoController& zone, const CcgRpc::HistoryPlayer& player) {
    const PlayerControllerType side = zone.PlayerControllerType();
    // Reading an absent name from this map gives 0. A message without RingUsesLeft therefore
    // resets the ring, and one without Mana sets the action points to 0.
    std::map<AttributeType, int32_t> values;
    ForEachAttribute<AttributeType>(
        player.attribute_names(), player.attribute_values(), [&](AttributeType name, int32_t value) {
            values[name] = value;
            // The host leaves it set when the turn ends.
            const bool isRingAtRest = name == AttributeType::CanUseRing && !zone.GetPlayerState()->IsMyTurn;
            // Relies on IsMyTurn from this same state, which UpdatePlayerStates stores before it
            // calls this. The map keeps the value as it was sent.
            UpdatePlayerAttribute(board, name, isRingAtRest ? 0 : value, side);
        });
    if (values[AttributeType::RingUsesLeft] == 0)
        board.Board3DUI->ResetRing(side);
    zone.SetAP(values[AttributeType::Mana]);
    const int32_t runes = values[AttributeType::NumRunes];
    // The first number is never below the second: 3 runes of 5 starting ones give 5 and 3, while 7
    // runes give 7 and 7.
    zone.SetRuneVisuals(std::max(runes, values[AttributeType::NumStartingRunes]), runes);

    // Ids and values are parallel lists. If their lengths differ, the surplus entries are ignored.
    for (int i = 0; i < std::min(player.action_level_card_ids_size(), player.action_level_values_size()); i++)
        zone.SetActionLevel(player.action_level_card_ids(i), player.action_level_values(i));
    ForEachAttribute<RareAttributeType>(
        player.rare_attribute_names(), player.rare_attribute_values(),
        [&](RareAttributeType name, int32_t value) { zone.SetRareAttribute(name, value); });
}

void UpdateAvatar(PlayerInfoController& zone) {
    const Ptr<ClientCard>& avatar = zone.PlayerAvatar->ClientCard;
    if (!avatar)
        return;
    zone.SetHealth(avatar->CurrentHealth, PlayerInfoController::HealFx::Show);
    // With a starting health of 30, a current health of 34 counts as above the maximum and 30 does
    // not.
    zone.ToggleHealthAboveMax(avatar->GetAttributeValue(AttributeType::StartingHealth) < avatar->CurrentHealth);
    // A negative value leaves the maximum as it is, while 0 is a real maximum and is set.
    if (const int32_t most = avatar->GetAttributeValue(AttributeType::MaxMana); most >= 0)
        zone.SetMaxAP(most);
}

void UpdatePlayerStates(BoardState& board, const CcgRpc::FullGameState& state) {
    DeveloperTools::Get().NotifyUpdatePlayerStates(state);
    for (const CcgRpc::FullPlayerState& playerState : state.player_states()) {
        if (!playerState.has_player()) {
            Log::Warning("A full state holds cards without a player; they are left out.");
            continue;
        }
        const CcgRpc::HistoryPlayer& player = playerState.player();
        const PlayerControllerType side = SideOf(player.player_uid());
        // Set before the cards, whose texts depend on it.
        auto zone = board.FindAvatarZone(side);
        if (zone) {
            const bool isTheirTurn = state.current_turn_player_id() == player.player_uid();
            zone->Object().SetActive(true);
            // Must come before UpdateAttributes, which uses it to decide whether the ring may be
            // shown as ready.
            zone->GetPlayerState()->IsMyTurn = isTheirTurn;
            zone->ToggleCurrentTurn(isTheirTurn);
            UpdateAttributes(board, *zone, player);
        }
        // The zones are filled even if this side has no avatar zone; only the steps that need the
        // avatar are left out below.
        UpdateGameZones(board, side, playerState, state.during_mulligan());
        if (!zone)
            continue;
        // Runs after the zones, so that it reads the avatar's model as this state leaves it.
        UpdateAvatar(*zone);
        if (player.valid_deck_count())
            UpdateDeckAndHandCount(board, player, side);
        ReceiveSpectators(board, player);
    }
}

void TellTutorialOfTurn(BoardState& board) {
    auto turnsOf = [&](PlayerControllerType side) {
        auto zone = board.FindAvatarZone(side);
        // A side without an avatar zone counts as having had no turns. The counts come from the
        // stored player states, so these must be updated first.
        return zone ? zone->GetPlayerState()->GetAttribute(AttributeType::TurnCount) : 0;
    };
    Tutorial::Get().SetLocalPlayerTurnCount(turnsOf(PlayerControllerType::Player),
                                            turnsOf(PlayerControllerType::Opponent), board.IsLocalPlayersTurn());
}

// Shows the hints of this turn again. A hint that hides another one takes its place.
void RepeatHints(const CcgRpc::HistoryQueue& past) {
    // The pointers lead into the queue that was passed in, which therefore has to stay alive and
    // unchanged until the hints have been repeated.
    std::vector<const CcgRpc::Doinker*> hints;
    for (const CcgRpc::HistoryItem& item : past.queue()) {
        const CcgRpc::Doinker& hint = item.doinker_information();
        // A hint that hides another one drops everything collected so far, not just the one it
        // names. From hint A, a turn end, hint B and hint C that hides B, only C is left. Items
        // without a hint give protobuf's default message, whose ids are 0.
        if (item.type() == CcgRpc::EVENT_TURN_END || hint.doinker_id_hide() != 0)
            hints.clear();
        if (item.type() == CcgRpc::ACTION_DOINKER)
            hints.push_back(&hint);
    }
    for (const CcgRpc::Doinker* hint : hints)
        Tutorial::Get().ReceiveDoinkerData(hint->doinker_id_show(), hint->doinker_id_hide());
}

Routine BuildMissingPlayerData(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    bool hasBuilt = false;
    for (const CcgRpc::HistoryPlayerDescription& player : data->ActionData->match_intro_players()) {
        // Players that the intro has already built are kept, so usually nothing is left to do
        // here.
        if (board->FindMatchPlayerData(SideOf(player.player_instance_id())))
            continue;
        co_await BuildMatchPlayerData(player, board, ScenarioAvatar::Allowed);
        hasBuilt = true;
    }
    // Nothing was built, so the intro's own result stands and the players are not presented again.
    if (!hasBuilt)
        co_return;
    // The match may have begun without an intro.
    board->IntroSettings->IsPlayerFirst = IsLocalPlayerFirst(*data->ActionData);
    ShowPlayerData(*board);
}

}  // namespace

// Rebuilds the board without animation, for a player who comes back or somebody who begins to watch.
SEQUENCE(SequenceFullGameState, FULL_GAME_STATE) {
    // Held by the sequence itself, since the state is needed across several waits.
    const auto state = data->FullGameState;
    if (!state)
        co_return;
    if (state->player_states().empty())
        co_return Log::Warning("A full state without players is skipped.");
    // Remembered before the board is built, because afterwards the flag can no longer tell a new
    // arrival from a player who was there.
    const bool isArriving = !board->RejoinState.DidBoardLayoutInit;
    co_await CheckRejoinStates(board, state);
    const Ref<MatchUI> hud = board->MatchUI;
    // Locks the controls before the longer waits, so that the player cannot act on a board that is
    // still being filled.
    hud->SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
    hud->SetPlayerDeckIconInteract(false);
    hud->SetOpponentDeckIconInteract(false);
    co_await BuildMissingPlayerData(data, board);
    // A state from after the mulligan also closes that phase, for a client that missed its end.
    // The controller is awaited first, because the HUD may still be loading it.
    if (!state->during_mulligan()) {
        co_await MatchStart::WaitForMulliganController(board);
        MatchStart::EndMulliganPhase(*board);
        board->IntroSettings->CardsForRedraw.clear();
        hud->EnableLaneTooltips();
    }

    board->SetIsLocalPlayersTurn(SideOf(state->current_turn_player_id()) == PlayerControllerType::Player);
    // Cleared once for both players. Inside UpdateGameZones, the second player's turn would erase
    // the owners just recorded for the first.
    board->Piles.ClearItemOwners();
    UpdatePlayerStates(*board, *state);
    TellTutorialOfTurn(*board);
    // The graveyards were refilled by UpdatePlayerStates, so the HUD gets them only now.
    hud->UpdateGraveyards(board->Piles.PlayerGraveyard, board->Piles.OpponentGraveyard);
    // An id of 0 means that it is nobody's turn, and the HUD then keeps what it shows.
    if (state->current_turn_player_id() != 0)
        hud->SetIsPlayerTurn(board->IsLocalPlayersTurn());
    if (data->FloatingCards)
        board->Highlights.UpdateFloatingCards(*data->FloatingCards);
    board->OnNewCardsCreated();
    // For somebody who comes into a running match, the board appears only now, with its players.
    if (isArriving)
        co_await MatchStart::ShowPlaymat();
    // Comes after the playmat is shown, so that an arriving player does not get hints over a
    // hidden board.
    RepeatHints(state->history_queue());
    co_await board->StopOpponentCustomUI();
}

SEQUENCE(SequenceInitialGameState, INITIAL_GAME_STATE) {
    if (!data->FullGameState)
        co_return Log::Error("SequenceInitialGameState: Null full game state message");
    co_await NextFrame();
}
