#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "match/board/PerPlayer.h"

class MagicaRing;

// The controls that lie on the board itself: both players' rings.
class Board3DUI : public Component {
    DESCRIBED(Board3DUI, Component)

public:
    // Raised only while the player may use the ring.
    Event<> OnRingPressed;
    Event<> OnEndTurnPressed;

    // Of the commands that the player is offered now; 0 without any.
    int32_t CurrentCommandListUid = 0;
    PerPlayer<Ref<MagicaRing>> MagicaRings;

    void ResetRing(PlayerControllerType controllerType);
    // A ring appears with its first uses, and stays when they are spent.
    void ShowRingUsesLeft(PlayerControllerType controllerType, int32_t value);
    void SetRingCanUseState(PlayerControllerType controllerType, bool canUse);

    // For a control that lies on the board.
    void HandleEndTurnButtonPressed() { OnEndTurnPressed(); }

    bool CanUseRing() const { return _canUseRing; }

private:
    void Created() override;
    void HandleRingButtonPressed();

    bool _canUseRing = false;
};
