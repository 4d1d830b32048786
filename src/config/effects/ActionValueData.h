/*
 * Describes an amount as data, so that content can ask for a fixed number or for one that depends
 * on the match when an effect runs. A method names the source, and one flat struct holds the
 * operands for all the methods side by side. Nothing is computed here.
 */
#pragma once

#include "config/cards/AttributeType.h"
#include "config/effects/Conditionals.h"
#include "config/effects/Roles.h"

ENUM(ActionValueMethod, int32_t, Constant, RandomRange, CountOfSelector, ValueOfPlayerAttribute,
     ValueOfPlayerRareAttribute, ValueOfCardAttribute, ValueOfCardHealth, ValueOfCardRareAttribute,
     CountOfJournalEvents, TriggerValue, HighestAttributeValueFromPool, HighestRareAttributeValueFromPool,
     HighestCurrentHealthValueFromPool, AiCardValue, TotalEmpowerCount, NumStartingDeckColors);

// What a card remembers of a match.
ENUM(CardJournal, int32_t, Drawn, Played, PlayedAsProphecy, Died, Summoned, DamagedOpponent, DamagedOwner,
     WasDamagedFromLeftLane, WasDamagedFromRightLane, Healed, Attacked, Pilfered, EnteredDiscard, CountOf);

ENUM(CardJournalTimeFrame, int32_t, ThisTurn, ThisGame);

// How the rules find an amount when an effect runs.
struct ActionValueData {
    DESCRIBED(ActionValueData)

    ActionValueMethod ValueMethod = ActionValueMethod::Constant;
    int32_t ConstantValue = 0;
    // 0 counts as 1.
    int32_t ConstantMultiplier = 0;
    int32_t MinRandom = 0;
    int32_t MaxRandom = 0;
    int32_t MinValue = 0;
    // 0 for no upper bound.
    int32_t MaxValue = 0;
    AttributeType AttributeName = AttributeType::None;
    RareAttributeType RareAttributeName = RareAttributeType::None;
    ::CardRole CardRole = CardRole::Self;
    ::PlayerRole PlayerRole = PlayerRole::Self;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    bool AllPlayers = false;
    CardJournal JournalType = CardJournal::Drawn;
    CardJournalTimeFrame TimeWindow = CardJournalTimeFrame::ThisTurn;

    // Gives a constant 0, which CardListSort::NumToReturn reads as keeping all cards.
    ActionValueData() = default;
    // Leaves the method at Constant, so ActionValueData{1} is a fixed 1. Being explicit, it keeps
    // a plain number from turning into an amount unnoticed.
    explicit ActionValueData(int32_t constant) : ConstantValue(constant) {}
    // The other operands keep their defaults and must be set afterwards where the method needs
    // them.
    explicit ActionValueData(ActionValueMethod method) : ValueMethod(method) {}
};
