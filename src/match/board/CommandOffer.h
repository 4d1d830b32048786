#pragma once

#include <memory>

#include "engine/Event.h"
#include "match/board/CommandStates.h"
#include "match/session/PlayerControllerType.h"

// What the host offers, and from when on the player may answer. Lists arrive ahead of the animations, so one that was
// announced waits until the board has come to it.
class CommandOffer {
public:
    enum class Phase {
        None,
        // The player may answer as soon as the board has come to the list, which may not even have arrived.
        Announced,
        // The same, but the opponent has to decide first.
        Interrupted,
        Open,
    };

    // After each change of the phase or the list.
    Event<> OnChanged;

    bool CanPlayerTakeAction() const { return _phase == Phase::Open; }
    // That can be in the player's own turn, too.
    bool IsOpponentDeciding() const { return _phase == Phase::Interrupted; }
    // None between a decision and the next list.
    const CcgRpc::CardCommandList* CommandList() const { return _list.get(); }
    // Grows whenever the list goes or another one comes.
    uint32_t Revision() const { return _revision; }

    // What is shown as offered: the held list, or for a spectator that of the player who decides.
    const std::shared_ptr<const CommandStates>& Shown() const { return _shown; }
    PlayerControllerType ShownSide() const { return _shownSide; }

    void WaitForCommandListReady();
    void WaitForOpponent();
    void Hold(std::shared_ptr<const CcgRpc::CardCommandList> list);
    void UpdateOpponentCommandList(const std::shared_ptr<const CcgRpc::OpponentCardCommandList>& list);
    // Lets the player answer, if this list is still held.
    void SetCommandListReady(int32_t listUid);
    // Drops the list. One that was announced is still to come.
    void InvalidateCommandList();

private:
    void Show(std::shared_ptr<const CommandStates> states, PlayerControllerType side);

    Phase _phase = Phase::None;
    std::shared_ptr<const CcgRpc::CardCommandList> _list;
    uint32_t _revision = 0;
    std::shared_ptr<const CommandStates> _shown;
    PlayerControllerType _shownSide = PlayerControllerType::Player;
};
