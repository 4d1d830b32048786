#pragma once

#include "config/cards/Deck.h"
#include "config/cards/Entity.h"
#include "config/effects/Enchantment.h"
#include "config/match/GameZoneName.h"

// The template of a kind of card: the zones that such a card moves through, and what all of its kind have.
struct CardDefinition : Entity {
    DESCRIBED(CardDefinition, Entity)

    std::string Name;
    DeckType AllowedDeck = DeckType::None;
    GameZoneName ZoneLookupBoard = GameZoneName::None;
    GameZoneName ZoneLookupDeck = GameZoneName::None;
    GameZoneName ZoneLookupCemetery = GameZoneName::None;
    GameZoneName ZoneLookupHand = GameZoneName::None;
    std::vector<CardSubtype> Subtypes;
    std::vector<Ptr<TriggeredEffect>> TriggeredEffects;
    std::vector<Ptr<Aura>> Auras;

    // `None` for anything but a single type.
    GameZoneName FindZoneName(GameZoneType zoneType) const;
};
