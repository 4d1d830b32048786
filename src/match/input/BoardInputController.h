#pragma once

#include <memory>

#include "base/Ptr.h"
#include "config/match/UserEmoteType.h"
#include "engine/Component.h"
#include "match/input/InputCommand.h"
#include "match/session/PlayerControllerType.h"

struct ActionSequenceInstance;

namespace CcgRpc {
class CardCommandList;
class HistoryInputVisualization;
class OpponentCardCommandList;
enum HistoryType : int;
}  // namespace CcgRpc

// The local player's hands in a match. Stands beside the board's conductor.
class BoardInputController : public Component {
    DESCRIBED(BoardInputController, Component)

public:
    // ---- From the history ----

    // Goes on to the conductor.
    void ReceiveNewActionSequence(const Ptr<ActionSequenceInstance>& instance);
    // None = nothing is offered. The pointers share the ownership of their history queue.
    void ReceiveCardCommandState(std::shared_ptr<const CcgRpc::CardCommandList> list);
    void ReceiveOpponentCardCommandState(std::shared_ptr<const CcgRpc::OpponentCardCommandList> list);
    void UpdateTurnTimer(bool isThisPlayer, int32_t initialAllowedMilliseconds, int32_t timeRemainingMilliseconds);
    void ReceiveInputInstantMessage(PlayerControllerType side, CcgRpc::HistoryType type,
                                    const CcgRpc::HistoryInputVisualization& visualization);

    // ---- From the HUD ----

    // Carried out in the next frame, if the offered commands allow it.
    void OnButtonActionClicked(InputCommandType command);

    bool CanLocalPlayerTakeAction() const;

    bool DrawDebugInfo = false;
};
