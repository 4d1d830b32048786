/*
 * Describes a quest: who gives it, what has to be done, what it requires and rewards, and how it
 * is shown. A `Quest` owns one `QuestGoal` and one `QuestUi` by value. The goal joins a type of
 * count and a value with conditions on cards, decks, matches, players and scenarios.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/cards/CardSubtype.h"
#include "config/effects/Requirements.h"
#include "config/match/MatchMode.h"

// The quest service names these by their words.
ENUM(QuestType, int32_t, Test, Daily, Title, Story, Hidden, Bonus, Special, Count);

// `Count` must stay last: its value is then the number of members before it, here 7.
ENUM(QuestGiverType, int32_t, None, Fighters, Thieves, Mages, Frosthold, Companions, Neutral, Count);

// What a goal counts. A numbered member is free for the achievement that needs one.
ENUM(QuestGoalType, int32_t, AttackCount, AttackAndKilledCount, DestroyCount, DamageValue, NonCombatDamageValue,
     HealFromDrainValue, HealValue, HealCount, DrawExtraCard, SummonCount, PlayCount, ProphecySummonCount, EquipCount,
     UnsummonCount, SilenceCount, CoverCount, FreezeCount, WardDamagePreventCount, LastGaspCount, PilferCount,
     SlayCount, ChangeLaneCount, BeastFormChangeCount, MaxMagicaBuffCount, ReduceMagicaCostCount, RallyCount,
     ExaltCount, PlotCount, BetrayCount, WinGame, PlayGame, TreasureHuntCount, RunesBrokenCount, ResurrectionCount,
     EnteringDiscardCount, ConsumeCount, InvadeCount, RandomKeywordCount, ContentGoal38, ContentGoal39, ContentGoal40,
     ContentGoal41, ContentGoal42, ContentGoal43, ContentGoal44, ContentGoal45, ContentGoal46, ContentGoal47,
     ContentGoal48, ContentGoal49, ContentGoal50, ContentGoal51, ContentGoal52, ContentGoal53, Ferrowin13PowerCount,
     ThreeHuntsOneMapCount, ContentGoal56, ContentGoal57, ContentGoal58, ContentGoal59, ContentGoal60, ContentGoal61,
     ContentGoal62, ContentGoal63, ContentGoal64, ContentGoal65, ContentGoal66, ContentGoal67, ContentGoal68,
     ContentGoal69, ContentGoal70, ContentGoal71, ContentGoal72, ContentGoal73, ContentGoal74, ContentGoal75,
     ContentGoal76, ContentGoal77, ContentGoal78, ContentGoal79, ContentGoal80, ContentGoal81, ContentGoal82,
     ContentGoal83, ContentGoal84, ContentGoal85, ContentGoal86, ContentGoal87, ContentGoal88, CompleteQuests,
     CompleteChaosArenas, CompleteSoloArenas, CompleteVersusArenas, CompleteVersusArenasUndefeated,
     CompleteSoloArenasUndefeated, BuildNewDecks, SoulSummonCards, ContentGoal97, ReachVersusBattleGoldLimit,
     QuestGiverFighters, QuestGiverMages, QuestGiverThieves, QuestGiverCompanions, QuestGiverFrosthold,
     SummonTriggerCount, WaxTriggerCount, WaneTriggerCount, WaxWaneTriggerCount, ContentGoal108, ExpertiseCount,
     ContentGoal110, ContentGoal111, ContentGoal112, ContentGoal113);

// An empty list of types admits all.
struct ValidMatchConditions {
    DESCRIBED(ValidMatchConditions)

    MatchMode ValidMatchMode = MatchMode::None;
    std::vector<MatchType> ValidMatchTypes;
};

// The texts are keys that still have to be looked up; the images are plain strings, empty by
// default.
struct QuestUi {
    DESCRIBED(QuestUi)

    LocalizedStringKey TitleText;
    LocalizedStringKey GameText;
    LocalizedStringKey Description;
    LocalizedStringKey PostCompletion;
    std::string GiverPortraitImage;
    std::string CompletionPortraitImage;
    std::string BannerImage;
};

// Everything that is listed must hold for an event to count. The fields about decks and matches matter at the end of a
// match only.
struct QuestGoal {
    DESCRIBED(QuestGoal)

    QuestGoalType Type = QuestGoalType::AttackCount;
    // A goal that is left blank reads as `AttackCount` with 0, since `QuestGoalType` has no member
    // for "none".
    int32_t Value = 0;
    std::vector<Ptr<ICardRequirement>> CardRequirements;
    // This flag and the next two start as false, so a goal makes these demands on the deck only
    // where it sets them.
    bool WithNewDeck = false;
    bool WithAllPremiums = false;
    bool WithThreeAttributes = false;
    std::vector<CardSubtype> DeckAttributes;
    // The field has the name of its type. Without the leading `::` that name would change its
    // meaning inside the struct, which the language forbids; `Quest` does the same with its enums.
    std::vector<::ValidMatchConditions> ValidMatchConditions;
    std::vector<Ptr<IPlayerRequirement>> PlayerRequirements;
    std::vector<UniqueResourceReference> ValidScenarios;
};

// The defaults are the cautious ones: a quest with nothing filled in is a `Test` quest outside
// production, can't be rerolled, isn't valid during replays and has no giver. Whatever differs
// must be set.
struct Quest : Record {
    DESCRIBED(Quest, Record)

    UniqueResourceId ResourceId;
    bool Production = false;
    bool RerollEligible = false;
    bool NonDismissable = false;
    bool ValidDuringReplays = false;
    ::QuestType QuestType = QuestType::Test;
    ::QuestGiverType QuestGiverType = QuestGiverType::None;
    ::QuestGiverType RollingGuildType = QuestGiverType::None;
    ::QuestGiverType IncrementGuildRanking = QuestGiverType::None;
    int32_t QuestRank = 0;
    QuestUi Ui;
    std::string RewardBundle;
    std::string RequiredTitle;
    // One string and not a list, although the name is a plural.
    std::string RequiredQuests;
    // Starts at -1, so an order left unset can be told from 0.
    int32_t SpecificOrder = -1;
    // Starts at 1, so a quest that sets no weight still has one; the scenario weights of the solo
    // arena start at 0 instead.
    int32_t Weight = 1;
    // Held by value, so a quest has exactly one goal and it can't be null.
    QuestGoal Goal;
    uint32_t ContentPackIndex = 0;
};
