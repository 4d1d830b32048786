#pragma once

#include <cstdint>

#include "base/Enum.h"

ENUM(GameZoneName, int32_t, None, CreatureBoard, AvatarBoard, Deck, Hand, Board, Cemetery, RemoveFromGame,
     EquipBodyBoard, EquipHandBoard, AvatarDeck, AvatarCemetery, HeroPowerBoard, SupportBoard, ItemBoard, View,
     Prophecy, Deathrattle, Betray, CountOf);

// What a zone is used as; a card's definition says which zone that is for its kind.
ENUM(GameZoneType, int32_t, Board = 1 << 0, Deck = 1 << 1, Cemetery = 1 << 2, Hand = 1 << 3, Purgatory = 1 << 4,
     View = 1 << 5, Prophecy = 1 << 6, Deathrattle = 1 << 7, Betray = 1 << 8);

// Tells a player's two creature lanes apart; every other zone is `Left`.
ENUM(ClientGameZonePosition, int32_t, Left, Right);
