#pragma once

#include "config/ResourceIds.h"
#include "config/cards/Keywords.h"

// The panel beside a card that explains one of its terms.
struct LocalizedHangerInformation {
    DESCRIBED(LocalizedHangerInformation)

    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;

    LocalizedHangerInformation() = default;
    LocalizedHangerInformation(std::string title, std::string text)
        : DisplayTitle{std::move(title)}, DisplayText{std::move(text)} {}
};

// A mechanic that a card shows.
struct UIGameMechanicEntry {
    DESCRIBED(UIGameMechanicEntry)

    UIGameMechanicTypes MechanicType = UIGameMechanicTypes::Generic;
    bool DisplayHanger = false;
    bool DisplayIcon = true;
};

// One for each card family that hunts; a numbered member is free for the next one.
ENUM(TreasureHuntType, int32_t, None, Hunt1, Hunt2, Hunt3, Hunt4, Hunt5, Hunt6, Hunt7, Hunt8, Hunt9, Hunt10);
