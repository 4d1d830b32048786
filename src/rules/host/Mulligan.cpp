#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/ai/ComputerPlayer.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/host/Simulation.h"

using enum HistoryLog::FullGameStateSendRule;

void Simulation::FinishStart() {
    PopTurnState();
    if (_gameProperties->MulliganDisabled)
        return BeginMainLoop();
    // For its clock.
    TurnState mulligan;
    mulligan.Phase = TurnPhase::Mulligan;
    PushTurnState(std::move(mulligan));
    StartMulligan();
}

void Simulation::BeginMainLoop() {
    _gameState.GamePhase = GamePhase::MainLoop;
    for (PlayerState* player : Players)
        player->LastSentCommandItem.reset();
    _playerInControl = nullptr;
    AddFirstMainLoopTurnState();
    _isBoardSettled = false;
    // Else who comes back before the next step would see the opening hand first and then how it came about.
    SendUnsentHistory(Exclude);
}

void Simulation::StartMulligan() {
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_MULLIGAN_START});
    _gameState.GamePhase = GamePhase::Mulligan;
    for (PlayerState* player : Players) {
        auto item = std::make_shared<CcgRpc::CardCommandItem>(CardCatalog->GenerateMulliganCardCommandItem(*player));
        AddCurrentCardCommandItemToHistoryLog(player->NetId, *item);
        player->LastSentCommandItem = std::move(item);
    }
    for (const PlayerState* player : Players) {
        _gameState.MulliganPlayerResponses.try_emplace(player->NetId.Id);
        if (!player->IsHuman && !_disableAiDecisions)
            DecideMulliganFor(*player);
    }
    HistoryLog.EndEvent();
    SendSequenceHistoryToClients(Exclude, false);
}

void Simulation::ReportMulliganDecision(const PlayerState& player, MulliganResponse response) {
    auto stored = _gameState.MulliganPlayerResponses.find(player.NetId.Id);
    if (stored == _gameState.MulliganPlayerResponses.end())
        return Log::Warning(player.Name + " answered a mulligan that has not begun");
    if (stored->second.Action != MulliganAction::Commit)
        stored->second = std::move(response);
}

// Who comes back is shown the choice again, with no card marked.
void Simulation::ReopenMulligan(const PlayerState& player) {
    if (_gameState.GamePhase == GamePhase::Mulligan)
        _gameState.MulliganPlayerResponses[player.NetId.Id] = {};
}

bool Simulation::IsAllPlayerMulliganDecisionsMade() const {
    return std::ranges::all_of(Players, [&](const PlayerState* player) {
        auto stored = _gameState.MulliganPlayerResponses.find(player->NetId.Id);
        return stored != _gameState.MulliganPlayerResponses.end() &&
               (stored->second.Action == MulliganAction::Commit || stored->second.Action == MulliganAction::Timeout);
    });
}

void Simulation::ProcessMulligan() {
    for (size_t seat = 0; seat < Players.size(); seat++)
        TakeMulliganDecisions(seat);
    if (IsUsingTimeLimits() && GetTimeRemainingMilliseconds(*GetTopTurnState(), true) == 0) {
        // What was marked last counts.
        for (auto& [player, response] : _gameState.MulliganPlayerResponses) {
            if (response.Action != MulliganAction::Commit)
                response.Action = MulliganAction::Timeout;
        }
    }
    if (!IsAllPlayerMulliganDecisionsMade())
        return;
    for (PlayerState* player : Players)
        Guarded([&] { ExecuteMulliganDecision(*player); });
    if (IsGameOver())
        return;
    PopTurnState();
    BeginMainLoop();
}

void Simulation::TakeMulliganDecisions(size_t seat) {
    const PlayerState& player = *Players[seat];
    if (_giveAiDecision[seat]) {
        _giveAiDecision[seat] = false;
        DecideMulliganFor(player);
    }
    while (std::shared_ptr<CcgRpc::Decision> decision =
               PlayerServiceClients[seat] ? PlayerServiceClients[seat]->PopNextDecision() : nullptr) {
        const bool isFinal = decision->type() == CcgRpc::MULLIGAN_COMMIT;
        if (!isFinal && decision->type() != CcgRpc::MULLIGAN) {
            Log::Warning(player.Name + " wants to play during the mulligan");
            continue;
        }
        ReportMulliganDecision(player,
                               {isFinal ? MulliganAction::Commit : MulliganAction::Mulligan,
                                {decision->discard_card_net_uids().begin(), decision->discard_card_net_uids().end()}});
    }
}

void Simulation::DecideMulliganFor(const PlayerState& player) {
    MulliganResponse response{MulliganAction::Commit, {}};
    if (!player.IsHuman && !player.AiNoMulligan) {
        const CardList hand = CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::Hand);
        for (const ServerCard* card : ComputerPlayer::ChooseMulligan(hand))
            response.MulliganCardNetworkUids.push_back(card->NetUid.Id);
    }
    ReportMulliganDecision(player, std::move(response));
}

void Simulation::ExecuteMulliganDecision(PlayerState& player) {
    const std::vector<int32_t>& uids = _gameState.MulliganPlayerResponses[player.NetId.Id].MulliganCardNetworkUids;
    // The uids come from the client.
    const CardList returned = CardCatalog->GatherCardsInZone(
        [&](const ServerCard& card) { return std::ranges::find(uids, card.NetUid.Id) != uids.end(); }, player.NetId,
        GameZoneName::Hand);
    std::vector<CcgRpc::HistoryCard> shown;
    for (const ServerCard* card : returned)
        shown.push_back(card->HistoryCreate_FullStateCard(*CardCatalog));
    HistoryLog.StartEvent(
        {.Type = CcgRpc::EVENT_MULLIGAN_RESPONSE, .ActingPlayer = player.NetId, .AffectedCards = shown});
    if (!returned.empty()) {
        std::vector<int32_t> places;
        for (const CcgRpc::HistoryCard& card : shown)
            places.push_back(card.current_position().position_index());
        ReturnToDeck(player, returned);
        player.MulliganState = PlayerMulliganState::Mulligan_Redraw;
        PlayerActions::DrawCards::DrawReplacements(MakeTriggerGameState(), player, places);
        CardCatalog->ShuffleCardsInZone(GameZoneName::Deck, player.NetId);
    }
    player.MulliganState = PlayerMulliganState::Mulligan_Complete;
    HistoryLog.EndEvent();
}

void Simulation::ReturnToDeck(const PlayerState& player, const CardList& cards) {
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_DISCARD_FOR_MULLIGAN, player.NetId,
                       ServerCard::FindOverrideOrDefaultAssetHash(nullptr, CardFxAction::ReturnToDeck));
    item->set_actor_card_net_uid(cards.front()->NetUid.Id);
    for (ServerCard* card : cards) {
        CardCatalog->MoveCard(MakeTriggerGameState(), {player.NetId, GameZoneType::Hand},
                              {player.NetId, GameZoneType::Deck}, card->InstanceId, 0, CardInsertionType::Bottom,
                              ServerCardCatalog::MoveOperationType::Untyped);
        AddFullCard(*item, *card, *CardCatalog);
    }
    HistoryLog.PlayerDiffLogger.DiffDeckCountsAndAddToHistoryItem(Players, *CardCatalog, *item);
    HistoryLog.AddInstant(std::move(item));
}
