/*
 * Offers listeners two events: one carries the arena and the currency of a purchase, the other
 * carries nothing.
 */
#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/matches/Arena.h"

// The way into an arena.
// STAND-IN
class ArenaPurchaseWin : public Component {
    DESCRIBED(ArenaPurchaseWin, Component)

public:
    Event<ArenaType, Arena::ArenaPurchaseCurrencyType> OnArenaPurchase;
    Event<> OnEnterArena;

    void SetData(ArenaType) {}
    void Show(ArenaType) {}
};
