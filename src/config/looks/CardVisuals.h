#pragma once

#include <cstdint>

#include "config/cards/Keywords.h"

// What a card on the screen is made of. The numbers are stored in content.

// The templates of card objects.
ENUM(CardPrefabType, int32_t, Default, Support, Avatar, CardHalf);

ENUM(CardVisualLayoutType, int32_t, Default, Board, BackShowing, Inspection, DoubleCard, PlayingCard);

ENUM(CardVisualElement, int32_t, Name, Cost, Type, Rarity, Attack, Defense, TypeIcons, LongDescription,
     ShortDescription, HandShadow, StatusEffects, MechanicKeywordIcons, LongSupportBanner, ShortSupportBanner,
     TypeIconsBoard, NameLong, AttackDouble, DefenseDouble, HalfCardBottomCap, CountOf);

ENUM(CardVisualGlowType, int32_t, UsableInHand, UsableDragging, BasicUsable, BasicUsableHover, BasicTargetable,
     BasicTargetabletHover, BasicTargetableHoverInvalid, LegendaryUsable, LegendaryUsableHover, LegendaryTargetable,
     LegendaryTargetableHover, LegendaryTargetableHoverInvalid, GuardUsable, GuardUsableHover, GuardTargetable,
     GuardTargetableHover, GuardTargetableHoverInvalid, PackOpenRevealHover, PackOpenRareRevealHover,
     PackOpenEpicRevealHover, PackOpenLegendaryRevealHover, PackOpenRareHintHover, PackOpenEpicHintHover,
     PackOpenLegendaryHintHover, MulliganRejectedHover, MulliganHover, BasicStrongHint, LegendaryUsableInHand,
     LegendaryStrongHint, PlayingCardUsable, CountOf);

ENUM(CardMechanicTypeShape, int32_t, Circle, Diamond);

// `Priority_0` goes first.
ENUM(UIGameMechanicLayoutPriority, int32_t, Priority_0, Priority_None);

// A numbered member is free for the card back that needs one. Players own a card back by the key "cardback_" with the
// member's name in lower case.
ENUM(CardBackType, int32_t, Default, Hearth, Tide, Moth, Oak, Clockwork, Moon, Fair, Back8, Back9, Back10, Back11,
     Back12, Back13, Back14, Back15, Back16, Back17, Back18, Back19, Back20, Back21, Back22, Back23, Back24, Back25,
     Back26, Back27, Back28, Back29, Back30, Back31, Back32, Back33, Back34, Back35, Back36, Back37, Back38, Back39,
     Back40, Back41, Back42, Back43, Back44, Back45, Back46, Back47, Back48, Back49, Back50, Back51, Back52, Back53,
     Back54, Back55, Back56, Back57, Back58, Back59, Back60, Back61, Back62, Back63, Back64, Back65, Back66, Back67,
     Back68, Back69, Back70, Back71);
