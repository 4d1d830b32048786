/*
 * Changes a running match on request, past the normal rules of play. A request is first checked
 * against the state of the match, then applied with quests mostly switched off, either as a switch
 * or match-wide change or, failing that, as a change to cards and attributes. The result of that
 * step says whether clients need to see the match anew. If they do, the full state goes out and
 * the open list of commands is rebuilt where a human is being waited for. Requests for a computer
 * decision only set a flag for each seat, which is used up when that seat next decides.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/host/Simulation.h"
#include "rules/state/EnchantmentUtilities.h"

using CcgCheat::CheatRequest;
using enum HistoryLog::FullGameStateSendRule;

// Guards the cast from a raw number to the enum: 0 is the lowest value allowed, and Count itself
// is already out of range.
static bool IsLaneType(int32_t value) {
    return value >= 0 && value < static_cast<int32_t>(CardLaneType::Count);
}

// Entry point for one request. The history's cheat mark and the quest switches are set around the
// work and taken back after it, so they must not outlive this call.
void Simulation::OnCheatRequest(const CheatRequest& request, PlayerUniqueId fromPlayerId) {
    const CcgCheat::CheatType type = request.type();
    // These two types touch only a flag or a field of the catalog, so they work without a turn
    // state, for instance when a computer is to decide in the mulligan.
    if (_turnStateStack.empty() && type != CcgCheat::GIVE_AI_DECISION && type != CcgCheat::SET_RANDOM_CARD)
        return Log::Warning(Format("Can't process {0} cheat when there's no turn state",
                                   HistoryUtilities::NameOf(CcgCheat::CheatType_Name(type))));
    HistoryLog.SetProcessingCheat(true);
    // A forced result counts for quests, everything else that a cheat does doesn't.
    for (PlayerState* player : Players)
        player->CheatDisableQuests = type != CcgCheat::FORCE_WIN && type != CcgCheat::FORCE_LOSE;
    // A cheat that fails may have done half of its work.
    bool changesMatch = !_turnStateStack.empty();
    // If the work breaks off inside Guarded, the assignment never happens and the value from above
    // stands. With a turn state the clients are then refreshed, as some of the change may already
    // be in place.
    Guarded([&] { changesMatch = ApplyCheat(request, fromPlayerId); });
    // This and the loop below stand outside of Guarded, so that normal play gets its quests and
    // its history back even after a cheat that failed.
    HistoryLog.SetProcessingCheat(false);
    for (PlayerState* player : Players)
        player->CheatDisableQuests = false;
    if (changesMatch) {
        _isBoardSettled = false;
        // The full state tells deck counts that the history has not noted.
        HistoryLog.PlayerDiffLogger = {};
        RefreshAfterCheat();
    }
}

// True when the clients must see what has changed.
bool Simulation::ApplyCheat(const CheatRequest& request, PlayerUniqueId fromPlayerId) {
    // The target is the player named in the request, who need not be the one who sent it. Only the
    // AI decision and the show-all switch go by the sender.
    const PlayerUniqueId target(request.player_unique_id());
    switch (request.type()) {
        case CcgCheat::PAUSE:
        case CcgCheat::UNPAUSE:
            _turnTimer.SetPaused(request.type() == CcgCheat::PAUSE);
            return false;
        case CcgCheat::TOGGLE_AI:
            // A toggle, so sending it twice restores the old state. The same goes for the
            // attacking switch below, which DecideForPlayer hands to the computer with each
            // decision.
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
            // Everybody but the target loses. With the target in seat 0, firstLost is false and
            // secondLost is true. An id that fits neither seat makes both lose.
            EndGame({.firstLost = Players[0]->NetId != target, .secondLost = Players[1]->NetId != target});
            return true;
        case CcgCheat::FORCE_LOSE:
            // The mirror image of the case above: only the seat that matches loses, so an id that
            // fits neither seat leaves both without a loss.
            EndGame({.firstLost = Players[0]->NetId == target, .secondLost = Players[1]->NetId == target});
            return true;
        case CcgCheat::SWITCH_SIDES:
            Connections.SwitchSides();
            return true;
        case CcgCheat::TOGGLE_SHOW_ALL:
            Connections.ToggleShowAll(fromPlayerId.Id);
            return true;
        // A cheat that asks for a crash is ignored; the match is worth more than that.
        case CcgCheat::FORCE_CRASH:
        // Nothing is changed here. The result alone makes OnCheatRequest send the full state.
        case CcgCheat::SEND_FULL_STATE_MESSAGE:
            return true;
        default:
            return CheatWithCards(request, target);
    }
}

// The name arrives as a raw number cast to the enum, so it must lie strictly between None and
// CountOf. Anything else, or an unknown player, is ignored.
static void CheatPlayerAttribute(PlayerState* player, AttributeType name, int32_t value) {
    if (!player || name <= AttributeType::None || name >= AttributeType::CountOf)
        return;
    player->SetAttribute(name, value);
    // Mana set by a cheat is also kept in CheatMana, so the two have to be written together.
    if (name == AttributeType::Mana)
        player->CheatMana = value;
}

// Returns true only when a token has been made. An unknown card, a missing owner or a lane without
// a valid position returns false, and the clients are not refreshed.
static bool CheatCardOntoBoard(const TriggerGameState& gameState, const CheatRequest& request,
                               const PlayerState* owner) {
    Ptr<Card> card = GameManager::Instance().GetCard(request.card_id());
    if (!card || !owner)
        return false;
    const GameZone::Position position = gameState.CardCatalog->FindInsertionPosition(
        owner->NetId, card->FindGameZoneName(GameZoneType::Board), request.lane_index(), CardInsertionType::Bottom);
    // The position has to be tested before the token is created, as it is passed on as it is.
    if (position.CardIndex == ServerCard::InvalidPositionIndex)
        return false;
    PlayerActions::CreateToken::StaticExecuteWithBuffs(gameState, {.TokenCard = card.Get(),
                                                                   .IsPremium = request.is_premium(),
                                                                   .InsertionPosition = position,
                                                                   .NewOwnerNetId = owner->NetId});
    return true;
}

// Buries the card and then whatever can't stay in play without it. Avatars are never buried,
// neither as the chosen card nor in the sweep that follows.
static bool CheatDeath(const TriggerGameState& gameState, ServerCard* card, PlayerState* player) {
    if (!card || card->CurrentGameZoneName == GameZoneName::AvatarBoard)
        return false;
    // The items are gathered while their bearer is still in place, and they go before it.
    auto bury = [&](ServerCard& dead) {
        for (ServerCard* item : gameState.CardCatalog->GatherItemsOf(dead))
            gameState.CardCatalog->MoveToDeathrattle(gameState, item);
        gameState.CardCatalog->MoveToDeathrattle(gameState, &dead);
    };
    bury(*card);
    // A death can take away an aura that kept another card in play, whose own death may do the
    // same to a third. If A's end dooms B and B's end dooms C, the passes go on until one of them
    // moves nothing.
    for (bool hasMoved = true; hasMoved;) {
        hasMoved = false;
        // This must come first in each pass, or the test below would still count auras of cards
        // that are gone.
        EnchantmentUtilities::RecalculateAuras(gameState, player);
        for (ServerCard* other : gameState.CardCatalog->GatherInPlayCardList()) {
            if (!other->ShouldBeDiscarded(*gameState.CardCatalog) || other->HasSubtype(CardSubtype::Avatar))
                continue;
            bury(*other);
            // Only a card that has really left the board asks for another pass. One that is due to
            // go but stays put would otherwise keep the loop running forever.
            hasMoved |= other->CurrentGameZoneType != GameZoneType::Board;
        }
    }
    return true;
}

bool Simulation::CheatWithCards(const CheatRequest& request, PlayerUniqueId target) {
    const TriggerGameState gameState = MakeTriggerGameState();
    // An unknown card id creates nothing, but the result is still true, so the clients are
    // refreshed all the same.
    auto create = [&](GameZoneName zone, CardInsertionType end) {
        if (GameManager::Instance().GetCard(request.card_id()))
            CardCatalog->CreateCard(gameState,
                                    {.CardId = request.card_id(), .Owner = target, .IsPremium = request.is_premium()},
                                    zone, 0, end);
        return true;
    };
    // Takes cards from the top of one zone and puts them at the bottom of another zone of the same
    // player. The count bounds how many go: 1 for a draw, 100 or 1000 where the whole zone is to
    // be emptied.
    auto move = [&](GameZoneName from, GameZoneType to, int32_t count) {
        CardCatalog->MoveCards(gameState, target, from, CardInsertionType::Top, {target, to}, CardInsertionType::Bottom,
                               count);
        return true;
    };
    switch (request.type()) {
        case CcgCheat::SET_CARD_ATTRIBUTE:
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
            // The new card goes on top, which is where DRAW_CARD takes from, so it is the next one
            // drawn.
            return create(GameZoneName::Deck, CardInsertionType::Top);
        case CcgCheat::ADD_CARD_TO_BOARD:
            return CheatCardOntoBoard(gameState, request, gameState.FindPlayer(target));
        case CcgCheat::DRAW_CARD:
            return move(GameZoneName::Deck, GameZoneType::Hand, 1);
        case CcgCheat::DISCARD_HAND:
            return move(GameZoneName::Hand, GameZoneType::Cemetery, 100);
        case CcgCheat::DISCARD_DECK:
            return move(GameZoneName::Deck, GameZoneType::Cemetery, 1000);
        case CcgCheat::EMPTY_DISCARD:
            return move(GameZoneName::Cemetery, GameZoneType::Purgatory, 100);
        case CcgCheat::KILL_CARD:
            return CheatDeath(gameState, CardCatalog->FindDynamicCard(CardNetUid(request.card_net_id())),
                              CurrentPlayer);
        case CcgCheat::SET_LANE_TYPE:
            if (IsLaneType(request.lane_type()) && IsLaneType(request.lane_extra_type()))
                CardCatalog->SetCreatureCardLaneTypes(request.lane_index(),
                                                      static_cast<CardLaneType>(request.lane_type()),
                                                      static_cast<CardLaneType>(request.lane_extra_type()));
            // The answer depends on the lane index alone: types out of range change nothing, yet
            // lane 0 still brings a refresh.
            return request.lane_index() >= 0;
        default:
            return false;
    }
}

// ---- Seats ----

void Simulation::GiveAiDecision(PlayerUniqueId fromPlayerId) {
    // In the mulligan, computers that have not committed go first, and the sender's own seat gets
    // a decision only when no computer took one. With a human in seat 0 and a computer in seat 1,
    // the first request flags seat 1, and one sent after that computer has committed flags seat 0.
    // Outside of the mulligan both are flagged at once.
    const bool isMulligan = _gameState.GamePhase == GamePhase::Mulligan;
    bool isGiven = false;
    for (size_t seat = 0; seat < Players.size(); seat++) {
        if (!Players[seat]->IsHuman && !(isMulligan && _gameState.Mulligan.HasCommitted(*Players[seat])))
            _giveAiDecision[seat] = isGiven = true;
    }
    for (size_t seat = 0; seat < Players.size(); seat++) {
        if (Players[seat]->NetId == fromPlayerId && !(isMulligan && isGiven))
            _giveAiDecision[seat] = true;
    }
}

// ---- What the clients see of it ----

void Simulation::RefreshAfterCheat() {
    // Outside of these two phases there is no list of commands to renew, so each client with a
    // real network connection just gets the full state.
    if (_gameState.GamePhase != GamePhase::MainLoop && _gameState.GamePhase != GamePhase::Results) {
        for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients) {
            if (client->IsTrueNetworkConnection())
                SendFullStateAfterReconnect(*client);
        }
        return;
    }
    TurnState& state = *GetTopTurnState();
    // An answer to the open list would be taken for one to the effects that the cheat has set off. They run first, and
    // a new list follows. In a choice, the first of them is the question itself.
    if (state.Question != TurnQuestion::Choice && !state.EffectTriggerQueues.Active.empty())
        state.CurrentCommandItem.reset();
    // Where the list was dropped above, effects are still waiting, so this returns false and
    // leaves the offer to the time after they have run.
    const bool isNewList = RegenerateCommands(state);
    SendSequenceHistoryToClients(Include);
    if (!state.CurrentCommandItem)
        return;
    // A rebuilt list is noted as the last one sent to both players. An old list that is merely
    // repeated needs no new note.
    if (isNewList) {
        for (PlayerState* player : Players)
            player->LastSentCommandItem = state.CurrentCommandItem;
    }
    // Clients forget their list of commands with a full state.
    SendSequenceHistoryToClients(Exclude);
}

// Replaces the open list with one that fits the changed match, and returns true if it did. It does
// nothing unless a human is being waited for and no effect is queued.
bool Simulation::RegenerateCommands(TurnState& state) {
    if (!IsWaitingOnHumanDecision(state) || !state.EffectTriggerQueues.Active.empty())
        return false;
    const CardList prophecies = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId, GameZoneName::Prophecy);
    auto isBetray = [](const CcgRpc::CardCommandState& command) {
        return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::BetrayChoice) != 0;
    };
    // A list that offers a betray choice is kept, since the normal list generated below would put
    // an end to that question.
    if (prophecies.empty() && std::ranges::any_of(state.CurrentCommandItem->command_list().valid_commands(), isBetray))
        return false;
    // An open prophecy comes before everything else: the first one in the zone decides what is
    // offered. GetPlayerDecision reads the list from here, so later answers are measured against
    // the new one.
    state.CurrentCommandItem = std::make_shared<CcgRpc::CardCommandItem>(
        prophecies.empty()
            ? CardCatalog->GenerateCardCommandItem(*CurrentPlayer, Players)
            : CardCatalog->GenerateProphecyCardCommandItem(*CurrentPlayer, Players, *prophecies.front(), false));
    return true;
}
