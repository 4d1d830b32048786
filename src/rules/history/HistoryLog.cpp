#include "rules/history/HistoryLog.h"

#include "rules/NotBuilt.h"

void HistoryLog::StartEvent(const HistoryEvent& event) {
    NotBuilt("HistoryLog.StartEvent");
}

void HistoryLog::AddInstant(HistoryItemPtr instantItem) {
    NotBuilt("HistoryLog.AddInstant");
}

void HistoryLog::RemoveInstant(const HistoryItemPtr& instantItem) {
    NotBuilt("HistoryLog.RemoveInstant");
}

bool HistoryLog::EndEvent() {
    return NotBuilt<bool>("HistoryLog.EndEvent");
}

void HistoryLog::TryEndAllEvents() {
    NotBuilt("HistoryLog.TryEndAllEvents");
}

void HistoryLog::AttemptInstantItemMerge() {
    NotBuilt("HistoryLog.AttemptInstantItemMerge");
}

void HistoryLog::AttemptEffectEventMerge() {
    NotBuilt("HistoryLog.AttemptEffectEventMerge");
}

void HistoryLog::AddCardCommandItem(HistoryItemPtr item) {
    NotBuilt("HistoryLog.AddCardCommandItem");
}

void HistoryLog::AddInitialGamestate(HistoryItemPtr item) {
    NotBuilt("HistoryLog.AddInitialGamestate");
}

void HistoryLog::AddFullGameState(HistoryItemPtr item) {
    NotBuilt("HistoryLog.AddFullGameState");
}

void HistoryLog::AddFloatingCardItem(HistoryItemPtr item) {
    NotBuilt("HistoryLog.AddFloatingCardItem");
}

void HistoryLog::AddTurnTimingItem(HistoryItemPtr item) {
    NotBuilt("HistoryLog.AddTurnTimingItem");
}

int32_t HistoryLog::FindEventFooterIndex(std::span<const HistoryItemPtr> itemList, int32_t headerIndex) {
    return NotBuilt<int32_t>("HistoryLog.FindEventFooterIndex");
}
