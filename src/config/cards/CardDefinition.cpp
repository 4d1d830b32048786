/*
 * Maps a kind of zone to the concrete zone name that a card template uses. The zones that differ
 * between templates come from the lookup fields; the remaining cases give the same name for every
 * template.
 */
#include "config/cards/CardDefinition.h"

DESCRIBE(CardDefinition, Name, AllowedDeck, ZoneLookupBoard, ZoneLookupDeck, ZoneLookupCemetery, ZoneLookupHand,
         Subtypes, TriggeredEffects, Auras);

GameZoneName CardDefinition::FindZoneName(GameZoneType zoneType) const {
    switch (zoneType) {
        case GameZoneType::Board:
            return ZoneLookupBoard;
        case GameZoneType::Deck:
            return ZoneLookupDeck;
        case GameZoneType::Cemetery:
            return ZoneLookupCemetery;
        case GameZoneType::Hand:
            return ZoneLookupHand;
        case GameZoneType::Purgatory:
            return GameZoneName::RemoveFromGame;
        case GameZoneType::View:
            return GameZoneName::View;
        case GameZoneType::Prophecy:
            return GameZoneName::Prophecy;
        case GameZoneType::Deathrattle:
            return GameZoneName::Deathrattle;
        case GameZoneType::Betray:
            return GameZoneName::Betray;
    }
    // Reached by a zone type that has no case above. A lookup field left at its default gives
    // `None` as well, so callers must expect it for either reason.
    return GameZoneName::None;
}
