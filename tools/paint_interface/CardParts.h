#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Parts.h"
#include "Relief.h"

struct CardPart {
    // Below pictures/Common000/Cards/Parts/.
    std::string Name;
    std::function<Picture()> Paint;
    // A card's face is 280 by 400 units, in the space of its statuses and glows 1.4 by 2.
    float PixelsPerUnit = Relief::PixelsPerUnit;
};

// Frames, plates and gems of cards, and what statuses lay over them.
std::vector<CardPart> AllCardParts();
// Of a card that is shown as one line of a list.
std::span<const Part> CardTileParts();
