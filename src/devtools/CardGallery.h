#pragma once

#include <string>
#include <vector>

#include "config/looks/CardVisuals.h"
#include "engine/Component.h"

struct CardExhibit {
    DESCRIBED(CardExhibit)

    // The card's unique name.
    std::string Card;
    CardPrefabType Template = CardPrefabType::Default;
    CardVisualLayoutType Layout = CardVisualLayoutType::Default;
    CardBackType Back = CardBackType::Default;
    bool IsPremium = false;
    bool IsGrey = false;
    int32_t Damage = 0;
    std::vector<CardVisualStatusType> Statuses;
    CardVisualGlowType Glow = CardVisualGlowType::CountOf;
};

// Lays real cards out in rows, in a scene that has a `ContentStart` in place of the client's start.
class CardGallery : public Component {
    DESCRIBED(CardGallery, Component)

private:
    void FirstFrame() override { StartRoutine(LayOut()); }
    Routine LayOut();
    Routine Show(CardExhibit exhibit, Vector3 place);

    int32_t _columns = 6;
    std::vector<CardExhibit> _exhibits;
};
