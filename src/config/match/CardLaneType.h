#pragma once

#include <cstdint>

#include "base/Enum.h"

// The rule set of a lane. `Count` is the number of lane types.
ENUM(CardLaneType, int32_t, None, Default, Stealth, Liquid_Courage, Armor, Masquerade_Ball, Docks, Water, Sewer, Jail,
     Mine_Depths, Venom, Reanimation, Altar_Of_Silence, Torment, Eclipse, Heist, Conveyor, Incinerator, Smelting,
     Mage_Tower, Surplus, Plunder, Renewal, Armory, Siege, Killing_Field, Fountain, Library, Windy, Campfire, Barracks,
     King_Of_The_Hill, Blitz, Ballista_Tower, Hall_Of_Mirrors, Champions_Arena, Temple, Lucky, Fortifications, Warzone,
     Graveyard, Inner_Fire, Zoo, Wisps_Blessing, Flanking, City_Gates, City_Gates_Stealth, Default_LowPri, Monastery,
     Quellin, Order, Mania, Dementia, Moonlight, Count);
