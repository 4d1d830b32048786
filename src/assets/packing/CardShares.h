#pragma once

#include <string>
#include <vector>

#include "assets/packing/ContentPacker.h"

struct GameConfiguration;
struct Card;

// The client looks for the sounds and the premium material of each card under the card's own name, and most cards share
// them.
std::vector<ContentPacker::Share> FindCardShares(const GameConfiguration& game);

// The template with the sounds of the card's kind: that of "beast_play" is "Common000/Cards/Audio/beast". Empty for a
// silent card.
std::string FindKindSounds(const Card& card);
