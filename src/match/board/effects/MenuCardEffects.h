/*
 * Declares the card effects that play an action's default effect without a board.
 */
#pragma once

#include "cards/effects/CardEffects.h"

class MenuCardEffects : public CardEffects {
public:
    Routine Play(Ref<Card3D> card, CardFxAction action) override;
    Routine Preload(CardFxAction action) override;
    void ForgetTemplates() override;
};
