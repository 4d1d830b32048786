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
        // Each message of the host ends with a command list. The past comes as one message with many of them, so
        // entries are shown at each: a question at its very end would hold back all that came before.
        if (item->type() == CcgRpc::CARD_COMMAND_LIST)
            ShowEntries();
        if (item->type() != CcgRpc::FULL_GAME_STATE || item->full_game_state().history_queue().queue().empty())
            continue;
        // The history is told anew, and events that were open when the connection broke would never end.
        if (item->full_game_state().history_queue().queue(0).type() == CcgRpc::FULL_GAME_STATE)
            _reader.Rewind();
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
