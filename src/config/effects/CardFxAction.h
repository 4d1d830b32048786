#pragma once

#include <cstdint>

#include "base/Enum.h"

// What an action does, as far as its visual effect is concerned. The numbers are stored in content.
ENUM(CardFxAction, int32_t, ActivateAbility, VelkarroResolve, Assemble, Attack, Banish, DravenholtSpymasterSummon, Buff,
     BuffHealth, BuffAttack, BuildCustomUiCards, ChangeCard, ChangeLane, CopyKeywords, CreateToken, Cover, CopyItem,
     StealItem, Damage, Death, Debuff, DebuffHealh, DebuffAttack, Drain, DrawProphecy, EnchantmentExpire, Fabricate,
     GiveKeyword, Heal, Transform, TriggeredEffect, Equip, Freeze, ModifyAttribute, MoveToView, PlayCard, Reveal,
     RemoveCover, ReturnToBoard, ReturnToDeck, ReturnToHand, Silence, StealKeywords, SpecialGameEnd, TreasureHunt, Ward,
     WardBreak, PackOpenCardReveal, DrawCard, Breakthrough, ConditionTopOfDeckSuccess, ConditionTopOfDeckFailure,
     HasCreaturesSuccess, HasCreaturesFailure, CountOfSubtypeInZonetypeSuccess, CountOfSubtypeInZonetypeFailure,
     CountOfCardsPowerOfFive, PlayCardAction, PlayCardItem, PlayCardSupport, ActionMoveCard, PreDestroy, Deathrattle,
     CompleteFabricate, Rally, Link, RemoveLink, ConditionMoreHealthThanOpponentSuccess,
     ConditionMoreHealthThanOpponentFailure, GainKeyword, PrepOssivant, Battle, CustomUi, MatchEndTeleport,
     ChangePlayerInfo, TreasureHunterFindCard, TreasureHunterComplete, DeathEnemy, IncrementShoutLevel, HandFullDiscard,
     SplitDoubleCard, SplitDoubleCardMove, Quellin_Act3_Ep6_Death, Quellin_Act3_Ep5_Notes, Mobilize, GainItem, Consume,
     DrawHandFull, IncrementUmbrathGateLevel, Invade, RewardCardReveal, ChangePremium, ActionRevealHidden, CountOf,
     Invalid = CountOf);
