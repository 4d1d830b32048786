#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "base/Enum.h"

// What a card is: its kind, colours, creature types and the families that single out cards and tokens. A numbered
// member is free for the family that needs one. The numbers are stored in content and sent in matches.
ENUM(CardSubtype, int32_t, Creature, Avatar, Item, Spell, Shout, Support, Double, HasAction, HasAbility, Strength,
     Intelligence, Willpower, Agility, Endurance, Neutral, Abomination, Animated_Item, Marshfolk, Ash_Creature,
     Elemental, Automaton, AncientElf, Toadbeast, Beast, Westfolk, Centaur, Cavecrawler, Fiend, Dark_Elf, Defense,
     Dragon, Seaclaw, Deepfolk, Egg, Beetlekin, Fabricant, Factotum, CaveElf, Fish, Stormkin, Gargoyle, Giant, Gnarl,
     Goblin, God, Mirefolk, Harpy, High_Elf, Insect, Imp, Imperial, Catfolk, Burrower, Lurcher, Mammoth, Manticore,
     Minotaur, Rockcrab, Mummy, Nereid, Skyfloater, Northfolk, Ogre, Orc, Pastry, Portal, Hillfolk, Desertfolk, Reptile,
     Scalebeast, Ratkin, Skeleton, Spider, Spirit, Treekin, Trap, Troll, Vampire, Thunderbeast, Werewolf, WillOTheWisp,
     Wolf, Wood_Elf, Wraith, All_Creature_Types, Animal, MonsterHunterTarget, Undead, Ongoing, Uses,
     Pool_Ineligible_Exception_Start, TokenFamily91, TokenFamily92, Blood_Magic, TokenFamily94, TokenFamily95,
     Pool_Ineligible_Exception_End, CliffCreature, CardFamily98, CardFamily99, CardFamily100, CardFamily101,
     CardFamily102, CardFamily103, CardFamily104, CardFamily105, CardFamily106, CardFamily107, CardFamily108,
     CardFamily109, CardFamily110, CardFamily111, CardFamily112, CardFamily113, CardFamily114, CardFamily115,
     CardFamily116, CardFamily117, City_Gates, CardFamily119, CardFamily120, CardFamily121, CardFamily122,
     CardFamily123, CardFamily124, CardFamily125, CardFamily126, CardFamily127, CardFamily128, CardFamily129,
     CardFamily130, CardFamily131, CardFamily132, CardFamily133, CardFamily134, PlayingCard, CardFamily136,
     CardFamily137, CardFamily138, CardFamily139, Imbued, CardFamily141, UmbrathGate, None, Any, CountOf);

namespace SubtypeUtils {

bool IsColorSubtype(CardSubtype testType);
// False for `All_Creature_Types`, which names no single type.
bool IsCreatureSubtype(CardSubtype testType);
bool IsCreatureCategorySubtype(CardSubtype testType);

// The icon of a colour as a tag for texts; empty for any other subtype.
std::string GetSubtypeTextTag(CardSubtype subtype);
std::string GetSubtypeTextTags(std::span<const CardSubtype> subtypes);
std::string GetSubtypeLocalizationKey(CardSubtype subtype);

}  // namespace SubtypeUtils
