#pragma once

#include <cstdint>

#include "base/Enum.h"

// The mechanics that a card can show as icon or hanger.
ENUM(UIGameMechanicTypes, int32_t, Generic, LastGasp, Pilfer, Slay, TreasureHunt, Reanimated, Veteran, Expertise,
     BeastForm, Summon, Assemble, Battle, Activate, Exalt, Plot, Prophecy, Unsummon, Wounded, Silence, Keywords,
     KeywordsItems, Betray, Breakthrough, Charge, Drain, Guard, Rally, Regenerate, Lethal, Ward, Cover, Shackle, Shout,
     Banish, Legend, Animal, Undead, Unique, Indestructible, Change, Double, Mobilize, Empower, Consume, WaxWane,
     Invade, Additional, Invalid);
