#pragma once

#include <cstdint>
#include <string>

#include "base/Fields.h"

// What the backend grants or sells. Below 5 stand kinds, of which the entry tells more; all others are the hash of
// their own name in lower case. The first three names are those of sales, the old ones those of rewards.
ENUM(ContentEntryType, int32_t, EventTicket, SoulGem, Gold, Card, GenericInventory, EventTicket_OldMethod = 0,
     SoulGem_OldMethod = 1, Gold_OldMethod = 2, event_tickets = -932913302, gems = 2139828615, gold = 370048465,
     CardPack_Core = -780195762, cardpack_legendary_core = -833271125, cardpack_premium_legendary_core = -1725187377,
     Deck_preset_kettle_charge = 894015269, Deck_preset_bottled_weather = 701494754,
     Deck_preset_lamplight_parade = 1538671131, Deck_preset_night_market = -272046506,
     Deck_preset_patient_bones = 1631745559, Deck_preset_tin_and_brass = -1496747593, Deck_preset_the_hush = -261240085,
     Deck_preset_harvest_home = 95192464);
ENUM(ContentEntryModifier, int32_t, Regular, Premium, Legendary);

// One line of what an offer or a reward contains.
struct ContentEntry {
    DESCRIBED(ContentEntry)

    ContentEntryType ContentType = ContentEntryType::EventTicket;
    ContentEntryModifier ContentTypeModifier = ContentEntryModifier::Regular;
    // Of a card.
    int32_t CardTypeHash = 0;
    // Of a cosmetic.
    std::string GenericInventoryCategory = {};
    std::string GenericInventoryItemKey = {};
    int32_t Count = 0;
};
