#pragma once

#include "base/Neighbour.h"
#include "config/looks/CardFxDefinition.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

class Card3D;

// The effects of a match for cards in menus.
class CardEffects : public Neighbour<CardEffects> {
public:
    // On the layer of the menus' 3D objects. Ends when the effect does, or at once when the action has none.
    virtual Routine Play(Ref<Card3D> /*card*/, CardFxAction /*action*/) { co_return; }
    virtual Routine Preload(CardFxAction /*action*/) { co_return; }
    virtual void ForgetTemplates() {}
};
