/*
 * Tracks the list of commands on offer and the phase that decides whether the player may answer.
 */
#include "match/board/CommandOffer.h"

void CommandOffer::WaitForCommandListReady() {
    _phase = Phase::Announced;
    OnChanged();
}

void CommandOffer::WaitForOpponent() {
    _phase = Phase::Interrupted;
    OnChanged();
}

void CommandOffer::Hold(std::shared_ptr<const CcgRpc::CardCommandList> list) {
    _list = std::move(list);
    // An unannounced list is open at once; an announced one waits for SetCommandListReady.
    if (_phase == Phase::None)
        _phase = Phase::Open;
    // The pointer aims at the commands but shares ownership of the whole list, which so lives as
    // long as they are shown.
    Show({_list, &_list->valid_commands()}, PlayerControllerType::Player);
}

void CommandOffer::UpdateOpponentCommandList(const std::shared_ptr<const CcgRpc::OpponentCardCommandList>& list) {
    Show({list, &list->valid_commands()}, PlayerControllerType::Opponent);
}

void CommandOffer::SetCommandListReady(int32_t listUid) {
    if (!_list || _list->list_uid() != listUid)
        return;
    _phase = Phase::Open;
    OnChanged();
}

void CommandOffer::InvalidateCommandList() {
    _list = nullptr;
    // Announced and Interrupted stay, as they concern the next list.
    if (_phase == Phase::Open)
        _phase = Phase::None;
    Show(nullptr, PlayerControllerType::Player);
}

void CommandOffer::Show(std::shared_ptr<const CommandStates> states, PlayerControllerType side) {
    _shown = std::move(states);
    _shownSide = side;
    _revision++;
    OnChanged();
}
