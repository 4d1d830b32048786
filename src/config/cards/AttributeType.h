#pragma once

#include <cstdint>

#include "base/Enum.h"

// The numbers are stored in content and sent in matches.
ENUM(AttributeType, int32_t, None, TurnCount, HandSize, Armor, EquippedHands, Mana, NumAttacksThisTurn,
     PlayerCannotAttack, NumRunes, NumRunesLost, NumStartingRunes, RuneHealth, RingUsesLeft, CanUseRing, CreaturesDead,
     CreaturesDeadThisTurn, SingletonDeck, MaxCardsPlayedPerTurn, PropheciesFromRuneBreak, GainHealthFromRuneBreak,
     BlockDrawsFromRuneBreak, WaxWaneOverride, ManaCost, MaxMana, Attack, MaxHealth, StartingHealth, NumAttacksPerTurn,
     Charge, Taunt, Cover, Deathtouch, CannotAttack, Freeze, PermFreeze, IceFreeze, WebFreeze, IgnoreTaunt, Untouchable,
     FirstStrike, MaxHealthCeiling, CannotCounterattack, Immortal, Indestructible, CannotBeAttacked, Prophecy,
     Breakthrough, Ward, Regenerate, Immune, ImmuneToLethal, ImmuneToFreeze, ImmuneToSilence, ImmuneToCover,
     ImmuneToEnemyActionTargeting, ImmuneToActionDamage, ImmuneToSupportDamage, ImmuneToEnemyDragons,
     ImmuneToEnemyCliffCreatures, ImmuneToWounded, ImmuneToBanish, ImmuneToSteal, ImmuneToEnemyKeywords, Wounded,
     CanAttackOtherLane, CanAttackFriendlies, CanAttackFriendFace, AbilityUsesPerTurn, TotalUsesAllowed, UnlimitedUses,
     Drain, DrainOnBothTurns, SlayOnBothTurns, Rally, PercentDamageTaken, FactotumDamageOpponent, FactotumHealAvatar,
     CurseAmplificationTracker, BuffAmplificationTracker, BonusRallyAmount, Betray, Exalted, ExaltCost,
     CanOnlyAttackCreatures, DoubleHealing, NoHealing, GuardsBothLanes, MoveToAttackOtherLane, Reanimated,
     DoubleMaxManaGained, MarkedForDeath, ImmuneMusic, BoardSplash, ExtraManaPlayRules, PreventOpponentManaPlay,
     DoubleDamageFromRatkins, ForkOfChillsActive, Mobilize, HasEmpower, ShouldTriggerExpertise, BoneFreeze, Colossal,
     CanBeAttackedFromAnyLane, AmuletOfOrrithFog, BlindPriestActive, ImmortalClockworkCore, UnicornCharge,
     UnicornChargeComplete, UmbrathGateLevel, Unstoppable, Burnt, HasEquippedWeapon, Durability,
     DamageAvatarOfAttackedCreature, CountOf);

// Counters and markers that only some cards or players carry. A numbered member is free for the card that needs one.
ENUM(RareAttributeType, int32_t, None, RandomRoll, GenericCounter1, GenericCounter2, InvadeCounter, HeistCounter,
     CardCounter6, CardCounter7, ConsumeCounter, CardCounter9, CardCounter10, CardCounter11, CardCounter12,
     CardCounter13, EmpowerCounter, FutureEmpowerCounter, CardCounter16, CardCounter17, CardCounter18, CardCounter19,
     CardCounter20, CardCounter21, CardCounter22, CardCounter23, CardCounter24, CardCounter25, CardCounter26,
     CardCounter27, CardCounter28, CardCounter29, CardCounter30, CardCounter31, CardCounter32, CardCounter33,
     CardCounter34, CardCounter35, CardCounter36, CardCounter37, CardCounter38, CardCounter39, CardCounter40,
     CardCounter41, CardCounter42, CardCounter43, CardCounter44, CardCounter45, CardCounter46, CardCounter47,
     CardCounter48, CardCounter49, CardCounter50, GearGathererGears, CardCounter52, CardCounter53, CardCounter54,
     CardCounter55, CardCounter56, CardCounter57, CardCounter58, CardCounter59, LeverTracker, CardCounter61,
     TrapTracker, SmeltingCounter, HarshConditionCounter, CardCounter65, FabricateRolls, FactotumAssembleChoice,
     FactotumAssembleChooseAll, CardCounter69, TavernGamblerMarker, CardCounter71, CardCounter72, ShouldExalt,
     CardCounter74, CardCounter75, ManyKinChampion1, ManyKinChampion2, ManyKinChampion3, ManyKinChampion4,
     CardCounter80, CardCounter81, CardCounter82, CardCounter83, CardCounter84, HasLibraryLaneAura,
     DeliveredAdditionalStartingCards, CustomFabricantChoice, CardCounter88, CardCounter89, CardCounter90,
     CardCounter91, CartographerTracker, TargetWeightBonus, PlayOrderOverride, CardCounter95, CardCounter96,
     CardCounter97, ImmuneToCostModifications, CardCounter99, CardCounter100, CardCounter101, DromelInitialPickMade,
     DromelPickedValue, CardCounter104, CardCounter105, BurrowerEggCounter, CardCounter107, CardCounter108,
     ManiaLaneMarker, DementiaLaneMarker, CustomDrawMarker, CardCounter112, PreventOpponentManaPlayUi, CardCounter114,
     CardCounter115, RogueSummonerBuffActive, CardCounter117, CardCounter118, CardCounter119, CardCounter120,
     CardCounter121, ManaCostRestrictionValue, BurrowerEggGoldenMarker, BlockMatchEnd, CardCounter125, CardCounter126,
     CardCounter127, SpellcastMarker, TimidColossusCondition, Crowned, CardCounter131, CardCounter132, VeteranTracker,
     WaxWaneOverrideCardTracker, CountOf);
