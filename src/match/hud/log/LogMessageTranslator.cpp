#include "match/hud/log/LogMessageTranslator.h"

#include "engine/SceneObject.h"
#include "match/hud/log/GameHistoryLog.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/session/GameNetworkManager.h"

DESCRIBE(LogMessageTranslator, GameHistoryLog);

void LogMessageTranslator::Created() {
    GetComponent<MatchNetworkClient>()->OnLogHistory.Add(this, &LogMessageTranslator::AddHistoryQueue);
}

void LogMessageTranslator::AddHistoryQueue(const MatchNetworkClient::History& queue) {
    PlayerUniqueId localPlayer = GameNetworkManager::Instance()->GetLocalPlayerNetId();
    for (const auto& item : HistoryUtilities::ShareItems(queue)) {
        _reader.Read(item, localPlayer);
        // The host ends its messages with one. The past comes as a single message, and the question in which it may end
        // would hold back everything before it.
        if (item->type() == CcgRpc::CARD_COMMAND_LIST)
            ShowEntries();
        if (item->type() != CcgRpc::FULL_GAME_STATE || item->full_game_state().history_queue().queue().empty())
            continue;
        // The connection may have broken inside an event, whose end would never come.
        if (item->full_game_state().history_queue().queue(0).type() == CcgRpc::FULL_GAME_STATE)
            _reader.BeginPast();
        else
            _reader.Forget();
        GameHistoryLog->Clear();
        AddHistoryQueue({item, item->mutable_full_game_state()->mutable_history_queue()});
    }
    ShowEntries();
}

void LogMessageTranslator::ShowEntries() {
    for (Ptr<GameHistoryLogData>& entry : _reader.TakeEntries())
        GameHistoryLog->AddLogEntry(std::move(entry));
}
