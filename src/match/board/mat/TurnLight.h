#pragma once

#include "engine/Component.h"

class BoardState;

// Lamplight lies over the side whose turn it is, and dusk over the other. When the turn ends, the light crosses the
// table.
class TurnLight : public Component {
    DESCRIBED(TurnLight, Component)

private:
    void Created() override;
    void EachFrame() override;
    void Show() const;

    Ref<MeshRenderer> _lamp;
    Ref<SpriteRenderer> _nearDusk, _farDusk;

    Ref<BoardState> _board;
    // 1 = the player's, 0 = the opponent's; between them while nobody's turn has begun.
    float _side = 0.5f;
};
