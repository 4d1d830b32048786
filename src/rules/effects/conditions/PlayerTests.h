#pragma once

#include "config/ResourceIds.h"
#include "config/effects/ActionValueData.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

// Tests of a player. Some tell the players of the match how they went.
namespace PlayerConditionals {

struct AttributeComparison final : PlayerTest {
    DESCRIBED(AttributeComparison, PlayerTest)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole CompareTo = PlayerRole::Self;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct AttributeValue final : PlayerTest {
    DESCRIBED(AttributeValue, PlayerTest)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

// A player has two creatures in one lane.
struct CanFireSweep final : PlayerTest {
    DESCRIBED(CanFireSweep, PlayerTest)

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct CompletedChapterEvent final : PlayerTest {
    DESCRIBED(CompletedChapterEvent, PlayerTest)

    UniqueResourceReference ChapterEventId;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

// Of both players, unless a selector says otherwise.
struct CountOfCards final : PlayerTest {
    DESCRIBED(CountOfCards, PlayerTest)

    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    bool PowerOfFiveCard = false;
    bool SuccessFailVO = false;
    bool SuppressClientSuccessMesage = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct CountOfCardsInZone final : PlayerTest {
    DESCRIBED(CountOfCardsInZone, PlayerTest)
    NESTED_ENUM(ConditionalLaneType, int32_t, LaneType_All = -1, LaneType_Default = 1, LaneType_Stealth = 2);

    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    GameZoneName ZoneName = GameZoneName::None;
    ConditionalLaneType LaneType = ConditionalLaneType();

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct CountOfJournalEvents final : PlayerTest {
    DESCRIBED(CountOfJournalEvents, PlayerTest)
    NESTED_ENUM(CountType, int32_t, Events, Cards);

    bool AllPlayers = false;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    CountType CountingType = CountType::Events;
    CardJournal JournalType = CardJournal::Drawn;
    CardJournalTimeFrame TimeWindow = CardJournalTimeFrame::ThisTurn;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct CountOfSubtypeInZonetype final : PlayerTest {
    DESCRIBED(CountOfSubtypeInZonetype, PlayerTest)

    bool All_Players = false;
    CardSubtype Subtype = CardSubtype::Creature;
    CardSubtype ExcludeSubtype = CardSubtype::None;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    GameZoneTypeMask ZoneTypeMask;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct HasCreatureInBothLanes final : PlayerTest {
    DESCRIBED(HasCreatureInBothLanes, PlayerTest)

    CardRole ExcludeCardRole = CardRole::Self;
    bool SuccessFailVO = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct HasCreatureLanes final : PlayerTest {
    DESCRIBED(HasCreatureLanes, PlayerTest)
    NESTED_ENUM(NumLanesEnum, int32_t, One = 1, Two = 2);

    NumLanesEnum NumCreatureLanes = NumLanesEnum();

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

// Counts the creatures that have every subtype of the list.
struct HasCreatures final : PlayerTest {
    DESCRIBED(HasCreatures, PlayerTest)

    ComparisonType Check = ComparisonType::GreaterThanOrEqualTo;
    int32_t Value = 0;
    std::vector<CardSubtype> SubtypeList;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct HasOpenCreatureSpot final : PlayerTest {
    DESCRIBED(HasOpenCreatureSpot, PlayerTest)
    NESTED_ENUM(Requirement, int32_t, HasOpen, AllFilled);
    NESTED_ENUM(LaneRequirement, int32_t, Any, Left, Right);

    Requirement Check = Requirement::HasOpen;
    LaneRequirement Lane = LaneRequirement::Any;
    bool AnyPlayer = false;
    bool OnlyCheckDuringPlot = false;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct HealthComparison final : PlayerTest {
    DESCRIBED(HealthComparison, PlayerTest)

    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole CompareTo = PlayerRole::Self;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct IsHandFull final : PlayerTest {
    DESCRIBED(IsHandFull, PlayerTest)

    IsOrNot IsFull = IsOrNot::Is;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct IsHumanPlayer final : PlayerTest {
    DESCRIBED(IsHumanPlayer, PlayerTest)

    IsOrNot IsHuman = IsOrNot::Is;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct IsMulliganDone final : PlayerTest {
    DESCRIBED(IsMulliganDone, PlayerTest)

    IsOrNot IsDone = IsOrNot::Is;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct NumHandCardsComparison final : PlayerTest {
    DESCRIBED(NumHandCardsComparison, PlayerTest)

    ComparisonType OwnVsEnemy = ComparisonType::LessThan;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct NumOpenCreatureSpots final : PlayerTest {
    DESCRIBED(NumOpenCreatureSpots, PlayerTest)

    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

// There is room for a gate, or a gate.
struct OpenTheGatesCheck final : PlayerTest {
    DESCRIBED(OpenTheGatesCheck, PlayerTest)

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct PlayerCurrentTurn final : PlayerTest {
    DESCRIBED(PlayerCurrentTurn, PlayerTest)

    IsOrNot Current_Turn = IsOrNot::Is;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct PlayerRoleType final : PlayerTest {
    DESCRIBED(PlayerRoleType, PlayerTest)

    IsOrNot Check = IsOrNot::Is;
    PlayerRole Role = PlayerRole::Self;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct RareAttributeValue final : PlayerTest {
    DESCRIBED(RareAttributeValue, PlayerTest)

    RareAttributeType AttributeName = RareAttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct StartingDeckAttributeTypeCount final : PlayerTest {
    DESCRIBED(StartingDeckAttributeTypeCount, PlayerTest)

    std::vector<CardSubtype> AttributeSubtypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct TopCardSubtypeInZone final : PlayerTest {
    DESCRIBED(TopCardSubtypeInZone, PlayerTest)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype Subtype = CardSubtype::Creature;
    GameZoneName ZoneName = GameZoneName::None;
    bool SuppressClientMessage = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

struct WaxWaneCheck final : PlayerTest {
    DESCRIBED(WaxWaneCheck, PlayerTest)
    NESTED_ENUM(Requirement, int32_t, Wax, Wane);

    Requirement Is = Requirement::Wax;

private:
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;
};

}  // namespace PlayerConditionals
