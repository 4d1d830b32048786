/*
 * Applies cheat requests to a match and then brings the clients up to date. OnCheatRequest sets
 * the flags that hold during a cheat, runs ApplyCheat under Guarded and, if the match has changed,
 * calls RefreshAfterCheat. ApplyCheat deals with switches, results and seats, and leaves the rest
 * to CheatWithCards, which works on cards, players and lanes. The bool they hand back says whether
 * the clients need a refresh, not whether the cheat did what was asked.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/host/Simulation.h"
#include "rules/state/EnchantmentUtilities.h"

// Lane types arrive as plain integers. Count itself is no type, so the valid values run from 0 to
// Count - 1.
static bool IsLaneType(int32_t value) {
    return value >= 0 && value < static_cast<int32_t>(CardLaneType::Count);
}

using CcgCheat::CheatRequest;
using enum HistoryLog::FullGameStateSendRule;
using MoveOperationType = ServerCardCatalog::MoveOperationType;

void Simulation::OnCheatRequest(const CheatRequest& request, PlayerUniqueId fromPlayerId) {
    const CcgCheat::CheatType type = request.type();
    // The two exceptions only store something for later and answer false, so they never reach the
    // refresh, which needs a turn state.
    if (_turnStateStack.empty() && type != CcgCheat::GIVE_AI_DECISION && type != CcgCheat::SET_RANDOM_CARD)
        return Log::Warning(
            Format("Can't process {0} cheat when there's no turn state", CcgCheat::CheatType_Name(type)));
    HistoryLog.SetProcessingCheat(true);
    // A forced result counts for quests, everything else that a cheat does doesn't.
    for (PlayerState* player : Players)
        player->CheatDisableQuests = type != CcgCheat::FORCE_WIN && type != CcgCheat::FORCE_LOSE;
    // One that fails may have done half of its work.
    bool changesMatch = !_turnStateStack.empty();
    // If ApplyCheat breaks off, the assignment doesn't happen and the first value stands: true
    // with a turn state, so the clients are refreshed after half a cheat, and false with an empty
    // stack, where there is nothing to refresh from.
    Guarded([&] { changesMatch = ApplyCheat(request, fromPlayerId); });
    // The flags are taken back before the refresh, so what that sends no longer counts as part of
    // the cheat.
    HistoryLog.SetProcessingCheat(false);
    for (PlayerState* player : Players)
        player->CheatDisableQuests = false;
    if (changesMatch) {
        // Whatever was settled on the board before need not hold after the cheat.
        _isBoardSettled = false;
        // The full state tells deck counts that the history has not noted.
        HistoryLog.PlayerDiffLogger = {};
        RefreshAfterCheat();
    }
}

// True when the clients must see what has changed.
bool Simulation::ApplyCheat(const CheatRequest& request, PlayerUniqueId fromPlayerId) {
    // The player at whom the cheat is aimed, who need not be the sender. GIVE_AI_DECISION and
    // TOGGLE_SHOW_ALL go by the sender instead.
    const PlayerUniqueId target(request.player_unique_id());
    switch (request.type()) {
        case CcgCheat::PAUSE:
        case CcgCheat::UNPAUSE:
            // Sets the value from the type, so a repeated PAUSE changes nothing, unlike a repeated
            // toggle below.
            _debugPauseTurn = request.type() == CcgCheat::PAUSE;
            return false;
        case CcgCheat::TOGGLE_AI:
            _disableAiDecisions = !_disableAiDecisions;
            return false;
        case CcgCheat::TOGGLE_AI_ATTACKING:
            _disableAiAttacking = !_disableAiAttacking;
            return false;
        case CcgCheat::SET_RANDOM_CARD:
            CardCatalog->DebugRandomCardId = request.card_id();
            return false;
        case CcgCheat::GIVE_AI_DECISION:
            GiveAiDecision(fromPlayerId);
            return false;
        case CcgCheat::FORCE_WIN:
            // The flags mark the losers by seat. With the target in seat 0, a forced win passes
            // false, true and a forced loss true, false.
            EndGame(Players[0]->NetId != target, Players[1]->NetId != target);
            return true;
        case CcgCheat::FORCE_LOSE:
            EndGame(Players[0]->NetId == target, Players[1]->NetId == target);
            return true;
        case CcgCheat::SWITCH_SIDES:
            SwitchSides();
            return true;
        case CcgCheat::TOGGLE_SHOW_ALL:
            ToggleShowAll(fromPlayerId);
            return true;
        // It asks for a crash; the match is worth more than that.
        case CcgCheat::FORCE_CRASH:
        // Nothing to do here, since the answer true is what makes the full state go out.
        case CcgCheat::SEND_FULL_STATE_MESSAGE:
            return true;
        default:
            return CheatWithCards(request, target);
    }
}

bool Simulation::CheatWithCards(const CheatRequest& request, PlayerUniqueId target) {
    const TriggerGameState gameState = MakeTriggerGameState();
    // An unknown card id creates nothing, yet the answer is true and the clients get a refresh
    // that shows no new card.
    auto create = [&](GameZoneName zone, CardInsertionType place) {
        if (GameManager::Instance().GetCard(request.card_id()))
            CardCatalog->CreateCard(gameState, request.card_id(), request.is_premium(), zone, 0, place, target,
                                    nullptr);
        return true;
    };
    // Takes cards from the top of one zone of the target player and puts them at the bottom of
    // another zone of the same player.
    auto move = [&](GameZoneName from, GameZoneType to, int32_t count) {
        CardCatalog->MoveCards(gameState, from, CardInsertionType::Top, target, {target, to}, CardInsertionType::Bottom,
                               count, *RandomGenerator, MoveOperationType::Untyped);
        return true;
    };
    switch (request.type()) {
        case CcgCheat::SET_CARD_ATTRIBUTE:
            // A card that isn't found is passed over, and the clients are refreshed all the same.
            if (ServerCard* card = CardCatalog->FindDynamicCard(CardNetUid(request.card_net_id())))
                card->SetAttribute(static_cast<AttributeType>(request.attribute_name()), request.attribute_value());
            return true;
        case CcgCheat::SET_PLAYER_ATTRIBUTE:
            CheatPlayerAttribute(gameState.FindPlayer(target), static_cast<AttributeType>(request.attribute_name()),
                                 request.attribute_value());
            return true;
        case CcgCheat::ADD_CARD_TO_HAND:
            return create(GameZoneName::Hand, CardInsertionType::Bottom);
        case CcgCheat::ADD_CARD_TO_DECK:
            // Put on top, because DRAW_CARD takes from there and so brings this card next.
            return create(GameZoneName::Deck, CardInsertionType::Top);
        case CcgCheat::ADD_CARD_TO_BOARD:
            return CheatCardOntoBoard(request, gameState.FindPlayer(target));
        case CcgCheat::DRAW_CARD:
            return move(GameZoneName::Deck, GameZoneType::Hand, 1);
        case CcgCheat::DISCARD_HAND:
            // The count is a limit and not the size of the hand: with 7 cards there, 7 move.
            return move(GameZoneName::Hand, GameZoneType::Cemetery, 100);
        case CcgCheat::DISCARD_DECK:
            return move(GameZoneName::Deck, GameZoneType::Cemetery, 1000);
        case CcgCheat::EMPTY_DISCARD:
            return move(GameZoneName::Cemetery, GameZoneType::Purgatory, 100);
        case CcgCheat::KILL_CARD:
            return CheatDeath(CardCatalog->FindDynamicCard(CardNetUid(request.card_net_id())));
        case CcgCheat::SET_LANE_TYPE:
            // Checked before the casts, which would accept any integer. No lane has been touched
            // at this point, so the clients need no refresh.
            if (request.lane_index() < 0 || !IsLaneType(request.lane_type()) || !IsLaneType(request.lane_extra_type()))
                return false;
            CardCatalog->SetCreatureCardLaneTypes(request.lane_index(), static_cast<CardLaneType>(request.lane_type()),
                                                  static_cast<CardLaneType>(request.lane_extra_type()));
            return true;
        default:
            return false;
    }
}

// Sets an attribute named by a number from the request. None and CountOf enclose the real
// attributes, so both are refused along with everything beyond them, as is a player who wasn't
// found.
void Simulation::CheatPlayerAttribute(PlayerState* player, AttributeType name, int32_t value) {
    if (!player || name <= AttributeType::None || name >= AttributeType::CountOf)
        return;
    player->SetAttribute(name, value);
    if (name == AttributeType::Mana)
        player->CheatMana = value;
}

// Puts a card on the board as a token, where the cheats for hand and deck use CreateCard. False
// means that nothing was created, because the card or the owner is unknown or there is no place
// for it.
bool Simulation::CheatCardOntoBoard(const CheatRequest& request, const PlayerState* owner) {
    Ptr<Card> card = GameManager::Instance().GetCard(request.card_id());
    if (!card || !owner)
        return false;
    // The card itself tells which zone of the board it belongs to. Only the lane comes from the
    // request.
    const GameZone::Position position = CardCatalog->FindInsertionPosition(
        owner->NetId, card->FindGameZoneName(GameZoneType::Board), request.lane_index(), CardInsertionType::Bottom);
    if (position.CardIndex == ServerCard::InvalidPositionIndex)
        return false;
    PlayerActions::CreateToken::StaticExecute(MakeTriggerGameState(), {.TokenCard = card.Get(),
                                                                       .IsPremium = request.is_premium(),
                                                                       .InsertionPosition = position,
                                                                       .NewOwnerNetId = owner->NetId});
    return true;
}

// Kills a card and then whatever can't live without it. The first death may end an aura that kept
// another card alive, and that card's death may end a further one, so the search repeats until a
// round moves nothing off the board. A card in the avatar zone is refused at the start, and
// avatars found later are passed over.
bool Simulation::CheatDeath(ServerCard* card) {
    if (!card || card->CurrentGameZoneName == GameZoneName::AvatarBoard)
        return false;
    const TriggerGameState gameState = MakeTriggerGameState();
    auto bury = [&](ServerCard& dead) {
        // The items go first, gathered while their bearer is still in its place.
        for (ServerCard* item : CardCatalog->GatherItemsOf(dead))
            CardCatalog->MoveToDeathrattle(gameState, item, MoveOperationType::Untyped);
        CardCatalog->MoveToDeathrattle(gameState, &dead, MoveOperationType::Untyped);
    };
    bury(*card);
    for (bool hasMoved = true; hasMoved;) {
        hasMoved = false;
        // Worked out anew in each round, so that ShouldBeDiscarded judges by the cards that are
        // left.
        EnchantmentUtilities::RecalculateAuras(gameState, CurrentPlayer);
        for (ServerCard* other : CardCatalog->GatherInPlayCardList()) {
            if (!other->ShouldBeDiscarded(*CardCatalog) || other->HasSubtype(CardSubtype::Avatar))
                continue;
            bury(*other);
            // Only a card that has really left the board calls for another round. One that stayed
            // there would be found again each time, and the loop would not end.
            hasMoved |= other->CurrentGameZoneType != GameZoneType::Board;
        }
    }
    return true;
}

// ---- Seats ----

void Simulation::GiveAiDecision(PlayerUniqueId fromPlayerId) {
    // Outside the mulligan, every computer seat and the sender's own seat get a decision. In the
    // mulligan, computer seats that have committed are skipped, and the sender's seat has its turn
    // only when no computer seat is left to decide. With a human in seat 0 and a computer in seat
    // 1, the first request lets seat 1 decide, and one sent after seat 1 has committed lets seat
    // 0.
    const bool isMulligan = _gameState.GamePhase == GamePhase::Mulligan;
    bool isGiven = false;
    for (size_t seat = 0; seat < Players.size(); seat++) {
        auto response = _gameState.MulliganPlayerResponses.find(Players[seat]->NetId.Id);
        const bool hasCommitted =
            response != _gameState.MulliganPlayerResponses.end() && response->second.Action == MulliganAction::Commit;
        if (Players[seat]->IsHuman || (isMulligan && hasCommitted))
            continue;
        _giveAiDecision[seat] = isGiven = true;
    }
    for (size_t seat = 0; seat < Players.size(); seat++) {
        if (Players[seat]->NetId == fromPlayerId && !(isMulligan && isGiven))
            _giveAiDecision[seat] = true;
    }
}

// Each player comes back to the other seat.
void Simulation::SwitchSides() {
    // A copy, because the loop replaces the seats while it still reads from them. Without it, seat
    // 1 would take its data from the new client in seat 0 and not from the old one.
    const auto before = PlayerServiceClients;
    for (size_t seat = 0; seat < before.size(); seat++) {
        const PlayerServiceClient& other = *before[(seat + 1) % before.size()];
        // With two seats, seat 0 takes from 1 and seat 1 from (1 + 1) % 2 = 0. What belongs to the
        // person moves over, such as the keys and the retry info, while the player id and the
        // spectator key stay with the seat.
        PlayerServiceClients[seat] = std::make_shared<PlayerServiceClient>(PlayerServiceClient::Seat{
            .IsHuman = other.IsExpectingHuman(),
            .PlayerUid = Players[seat]->NetId.Id,
            .Key = other.GetEncryptionKey(),
            .SecretKey = other.GetSecretKey(),
            .SpectatorKey = before[seat]->GetSpectatorKey(),
            .Retry = other.GetRetryInfo(),
            .AllowTP = true,
            .IsDualObserver = other.IsDualObserver(),
        });
        // The new client has no connection yet. Marked as lost, it is open for AdmitPlayer, where
        // the person's old secret key now leads to the other seat.
        if (other.IsExpectingHuman())
            PlayerServiceClients[seat]->MarkLostConnection();
    }
    // Stopped last, since the new seats are built from what these clients hold.
    for (const std::shared_ptr<PlayerServiceClient>& client : before)
        client->Stop();
}

// The switch holds for the whole match and thus also for spectators who log in later. Of the
// clients already here, only the sender's is changed.
void Simulation::ToggleShowAll(PlayerUniqueId fromPlayerId) {
    _dualSpectateTest = !_dualSpectateTest;
    auto sender = std::ranges::find_if(PlayerServiceClients, [&](const std::shared_ptr<PlayerServiceClient>& client) {
        return client && client->GetPlayerUid() == fromPlayerId.Id;
    });
    if (sender != PlayerServiceClients.end())
        (*sender)->SetDualObserver(_dualSpectateTest);
}

// ---- What the clients see of it ----

void Simulation::RefreshAfterCheat() {
    // In the other phases no commands are rebuilt. Each client on a real network connection gets
    // the full state as if it had just come back.
    if (_gameState.GamePhase != GamePhase::MainLoop && _gameState.GamePhase != GamePhase::Results) {
        for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
            if (client && client->IsTrueNetworkConnection())
                SendFullStateAfterReconnect(*client);
        }
        return;
    }
    // Used without a null check, as OnCheatRequest asks for a refresh only when there is a turn
    // state.
    TurnState& state = *GetTopTurnState();
    // Rebuilt before anything is sent, so that the commands shown afterwards fit the changed
    // match.
    const bool isNewList = RegenerateCommands(state);
    SendSequenceHistoryToClients(Include, false);
    // No commands are on offer, so there are none to show again after the full state.
    if (!state.CurrentCommandItem)
        return;
    if (isNewList) {
        for (PlayerState* player : Players)
            player->LastSentCommandItem = state.CurrentCommandItem;
    }
    // The full state has taken it away.
    SendSequenceHistoryToClients(Exclude, false);
}

// Replaces the list of commands on offer, which may name cards that the cheat has moved or killed.
// False means that the old list stays: no human decision is awaited, effects are still queued, or
// a betray choice is open.
bool Simulation::RegenerateCommands(TurnState& state) {
    if (!IsWaitingOnHumanDecision(state) || !state.EffectTriggerQueues.Active.empty())
        return false;
    PlayerState* opponent = CurrentOpponents.empty() ? nullptr : CurrentOpponents.front();
    // While a prophecy waits, the commands are made for the first one and not for the turn as a
    // whole.
    const CardList prophecies = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId, GameZoneName::Prophecy);
    auto isBetray = [](const CcgRpc::CardCommandState& command) {
        return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::BetrayChoice) != 0;
    };
    // An open betray choice is kept, because the general list made below would replace it.
    if (prophecies.empty() && std::ranges::any_of(state.CurrentCommandItem->command_list().valid_commands(), isBetray))
        return false;
    // A new object and not a change to the old one, which may still be noted as the last item sent
    // to a player.
    state.CurrentCommandItem = std::make_shared<CcgRpc::CardCommandItem>(
        prophecies.empty() ? CardCatalog->GenerateCardCommandItem(*CurrentPlayer, opponent, Players)
                           : CardCatalog->GenerateProphecyCardCommandItem(*CurrentPlayer, opponent, Players,
                                                                          *prophecies.front(), false));
    return true;
}
