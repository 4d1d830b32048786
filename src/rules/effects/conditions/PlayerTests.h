/*
 * Declares the player conditions that content configures. Each struct holds its settings as fields
 * with defaults, and `PLAYER_TEST` gives it its description and the `Test` that
 * `PlayerTest::Evaluate` calls once it has a player. Those that announce their outcome also
 * override `ReportResult`; the others inherit the empty one. Both methods are const, so whatever
 * one passes to the other goes through the `PlayerConditionalLog`.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/effects/ActionValueData.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

// Tests of a player. Some tell the players of the match how they went.
namespace PlayerConditionals {

struct AttributeComparison final : PlayerTest {
    PLAYER_TEST(AttributeComparison)

    AttributeType AttributeName = AttributeType::None;
    // Reads from the tested player: `LessThan` asks for less than the player of `CompareTo` has.
    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole CompareTo = PlayerRole::Self;
};

struct AttributeValue final : PlayerTest {
    PLAYER_TEST(AttributeValue)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

// Either player has at least two creatures in one lane.
struct CanFireSweep final : PlayerTest {
    // Takes no settings: the two lanes and the number of creatures are fixed in `Test`.
    PLAYER_TEST(CanFireSweep)
};

struct CompletedChapterEvent final : PlayerTest {
    PLAYER_TEST(CompletedChapterEvent)

    UniqueResourceReference ChapterEventId;
};

// Counts the cards of both players, unless a selector says otherwise.
struct CountOfCards final : PlayerTest {
    PLAYER_TEST(CountOfCards)

    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    // Adds a report of its own on success, which the suppress flags below do not hold back.
    bool PowerOfFiveCard = false;
    // The two suppress flags matter only when this is set.
    bool SuccessFailVO = false;
    bool SuppressClientSuccessMesage = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

// Counts only cards of the tested player, in one zone and, if asked, one type of lane.
struct CountOfCardsInZone final : PlayerTest {
    PLAYER_TEST(CountOfCardsInZone)
    NESTED_ENUM(ConditionalLaneType, int32_t, LaneType_All = -1, LaneType_Default = 1, LaneType_Stealth = 2);

    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    GameZoneName ZoneName = GameZoneName::None;
    // Starts at 0, which is none of the named values. `Test` treats anything but `LaneType_All` as
    // one lane type, so content that means all lanes has to say so.
    ConditionalLaneType LaneType = ConditionalLaneType();
};

struct CountOfJournalEvents final : PlayerTest {
    PLAYER_TEST(CountOfJournalEvents)
    NESTED_ENUM(CountType, int32_t, Events, Cards);

    // Decides whose journal entries count, not whose cards are looked at; the latter is up to
    // `Selectors`.
    bool AllPlayers = false;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    // `Events` adds up the entries of all selected cards, while `Cards` counts the cards with at
    // least one entry.
    CountType CountingType = CountType::Events;
    CardJournal JournalType = CardJournal::Drawn;
    CardJournalTimeFrame TimeWindow = CardJournalTimeFrame::ThisTurn;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct CountOfSubtypeInZonetype final : PlayerTest {
    PLAYER_TEST(CountOfSubtypeInZonetype)

    bool All_Players = false;
    CardSubtype Subtype = CardSubtype::Creature;
    // Wins over `Subtype` when a card has both.
    CardSubtype ExcludeSubtype = CardSubtype::None;
    ComparisonType Count_Is = ComparisonType::LessThan;
    int32_t Value = 0;
    // Holds types of zone, not single zones, so one test can cover several.
    GameZoneTypeMask ZoneTypeMask;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

// The card of `ExcludeCardRole`, by default the card itself, does not count, so it cannot fill a
// lane for its own condition.
struct HasCreatureInBothLanes final : PlayerTest {
    PLAYER_TEST(HasCreatureInBothLanes)

    CardRole ExcludeCardRole = CardRole::Self;
    bool SuccessFailVO = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

// Tests the shape of the player's board; creatures play no part.
struct HasCreatureLanes final : PlayerTest {
    PLAYER_TEST(HasCreatureLanes)
    NESTED_ENUM(NumLanesEnum, int32_t, One = 1, Two = 2);

    // Starts at 0, which is neither `One` nor `Two`, and the test fails for every player until
    // content sets it.
    NumLanesEnum NumCreatureLanes = NumLanesEnum();
};

// Counts the creatures that have every subtype of the list.
struct HasCreatures final : PlayerTest {
    PLAYER_TEST(HasCreatures)

    ComparisonType Check = ComparisonType::GreaterThanOrEqualTo;
    // With the default `Check`, 0 passes even for a player without creatures; content that needs
    // one has to ask for 1.
    int32_t Value = 0;
    // The order affects what is reported, since a creature's matches are collected only up to the
    // first subtype it lacks.
    std::vector<CardSubtype> SubtypeList;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

struct HasOpenCreatureSpot final : PlayerTest {
    PLAYER_TEST(HasOpenCreatureSpot)
    NESTED_ENUM(Requirement, int32_t, HasOpen, AllFilled);
    NESTED_ENUM(LaneRequirement, int32_t, Any, Left, Right);

    // `AllFilled` is the plain opposite of `HasOpen` for the lanes that `Lane` covers.
    Requirement Check = Requirement::HasOpen;
    LaneRequirement Lane = LaneRequirement::Any;
    // Looks at both players of the match in place of the tested one.
    bool AnyPlayer = false;
    // Lets the test pass until the tested player has played a card this turn.
    bool OnlyCheckDuringPlot = false;
};

// Compares the health of the two players' avatars, with the tested player on the left.
struct HealthComparison final : PlayerTest {
    PLAYER_TEST(HealthComparison)

    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole CompareTo = PlayerRole::Self;
    bool SuppressClientMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

struct IsHandFull final : PlayerTest {
    PLAYER_TEST(IsHandFull)

    IsOrNot IsFull = IsOrNot::Is;
};

struct IsHumanPlayer final : PlayerTest {
    PLAYER_TEST(IsHumanPlayer)

    IsOrNot IsHuman = IsOrNot::Is;
};

struct IsMulliganDone final : PlayerTest {
    PLAYER_TEST(IsMulliganDone)

    IsOrNot IsDone = IsOrNot::Is;
};

struct NumHandCardsComparison final : PlayerTest {
    PLAYER_TEST(NumHandCardsComparison)

    ComparisonType OwnVsEnemy = ComparisonType::LessThan;
};

struct NumOpenCreatureSpots final : PlayerTest {
    PLAYER_TEST(NumOpenCreatureSpots)

    ComparisonType Is = ComparisonType::LessThan;
    // May depend on the arguments of the test, unlike the plain number in `AttributeValue`.
    ConditionalValueData Value;
};

// The player has a gate, or room for one, if only by giving up a creature.
struct OpenTheGatesCheck final : PlayerTest {
    PLAYER_TEST(OpenTheGatesCheck)
};

struct PlayerCurrentTurn final : PlayerTest {
    PLAYER_TEST(PlayerCurrentTurn)

    IsOrNot Current_Turn = IsOrNot::Is;
};

struct PlayerRoleType final : PlayerTest {
    PLAYER_TEST(PlayerRoleType)

    IsOrNot Check = IsOrNot::Is;
    PlayerRole Role = PlayerRole::Self;
};

struct RareAttributeValue final : PlayerTest {
    PLAYER_TEST(RareAttributeValue)

    RareAttributeType AttributeName = RareAttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
};

// Measures how many of the listed colors the starting deck has, not how many cards have them.
struct StartingDeckAttributeTypeCount final : PlayerTest {
    PLAYER_TEST(StartingDeckAttributeTypeCount)

    std::vector<CardSubtype> AttributeSubtypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct TopCardSubtypeInZone final : PlayerTest {
    PLAYER_TEST(TopCardSubtypeInZone)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype Subtype = CardSubtype::Creature;
    GameZoneName ZoneName = GameZoneName::None;
    // Silences both outcomes; the flag below silences only a failure.
    bool SuppressClientMessage = false;
    bool SuppressClientFailMessage = false;

    void ReportResult(PlayerConditionalLog& log, bool result) const override;
};

struct WaxWaneCheck final : PlayerTest {
    PLAYER_TEST(WaxWaneCheck)
    NESTED_ENUM(Requirement, int32_t, Wax, Wane);

    // A player with the override attribute meets either requirement.
    Requirement Is = Requirement::Wax;
};

}  // namespace PlayerConditionals
