#pragma once

#include <cstdint>

#include "base/Enum.h"

// The moment at which a triggered effect fires. The numbers are stored in content and sent in matches.
ENUM(EffectTriggerType, int32_t, WhenPlayerTurnStarts, WhenPlayerTurnStartsCleanup, WhenPlayerTurnEnds,
     WhenPlayerTurnEndsCleanup, WhenGameStarts, WhenAuraRecalculationEnds, LastGaspTrigger, Summon, Pilfer, Slay,
     HuntComplete, Plot, PlotFailed, Assemble, PrepareExalt, PrepareExaltWithRing, Exalt, Veteran, Expertise, Wax, Wane,
     Invade, WhenCardMoveComplete, WhenCardDies, WhenCardLeavesDeathrattleForDiscard, WhenCardDiscarded, WhenCardSlays,
     WhenCardPreparesAttack, WhenCardAttacks, WhenCardAttackComplete, WhenCardDefends, WhenCardDefendComplete,
     WhenCardIsDrawn, WhenCardIsPlayed, WhenCardIsEquipped, WhenCardEntersBoard, WhenCardLeavesBoard,
     BeforeCardLeavesBoard, WhenCardLeavesCemetery, WhenCardChangesOwnership, WhenCardDealsDamage, WhenCardTakesDamage,
     WhenCardIsHealed, WhenCardDrains, WhenCardBreaksRune, WhenCardBreaksWard, WhenCardWardIsBroken,
     WhenCardAttributeChanges, WhenCardAttributesHaveChanged, WhenCardChangesLane, WhenCardIsSilenced,
     WhenProphecyDrawnOffRuneBreak, WhenHealthGainedOffRuneBreak, WhenManaChanges, WhenHunterFindsCard,
     WhenHunterCompletes, WhenCardPreparesRally, WhenCardRallies, WhenBeastFormChange, WhenCardIsTransformedInto,
     WhenCardChanges, WhenPlayerTargetsCard, WhenMatchEndIsPrevented, WhenCardConsumes, WhenDestroyIsFinished,
     WhenCardWaxes, WhenCardWanes, WhenCardHealingIsBlocked, WhenCardInvades, BeforeActivatedAbility,
     AfterActivatedAbility, Deathrattle, Invalid, ActionEffect, AbilityEffect);
