#pragma once

#include <optional>
#include <vector>

#include "cards/ClientCard.h"
#include "engine/Component.h"

struct CardElementScaleEntry {
    DESCRIBED(CardElementScaleEntry)

    GameZoneName ForZone = GameZoneName::None;
    Vector3 MobileScale{1, 1, 1};
};

// On phones, an element of a card's face is as large as its zone needs it.
class CardElementScale : public Component {
    DESCRIBED(CardElementScale, Component)

public:
    void UpdateValue(const ClientCard& card);

private:
    std::vector<CardElementScaleEntry> Entries;

    std::optional<Vector3> _awakeScale;
};

// Chooses between the sizes of a match, which follow the zone, and the general ones of phones.
class CardElementScaleController : public Component {
    DESCRIBED(CardElementScaleController, Component)

public:
    void SetBoardScaling(bool enabled);
    void UpdateScales(const Ptr<ClientCard>& card);
    void SetIgnoreSquareAspectForMobileUiSizer(bool doIgnore);

private:
    bool _scalesByZone = false;
};
