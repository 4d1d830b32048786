/*
 * Pairs each player condition's list of fields with the definition of its Test method. Each Test
 * returns the bool it gets from NotBuilt, to which it passes the namespace and the type name as a
 * string. The player state, the arguments and the log go in as unnamed parameters and are not read
 * here, so the listed fields have no part in a result either. The conditions that list a field for
 * suppressing client messages also define a ReportResult, whose body is empty.
 */
#include "rules/effects/tests/PlayerTests.h"

#include "rules/NotBuilt.h"

namespace PlayerConditionals {

// Differs from AttributeValue below in its last field only: CompareTo stands here where that one
// has Value.
DESCRIBE(AttributeComparison) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(CompareTo);
}

DESCRIBE(AttributeValue) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(Value);
}

// A condition without fields still gets a block, with nothing between the braces.
DESCRIBE(CanImmolatingBlast) {}

DESCRIBE(CompletedChapterEvent) {
    FIELD(ChapterEventId);
}

// Success and failure messages have a switch each here, while HasCreatures has a single
// SuppressClientMessage for its message. A condition with such a switch also has a ReportResult
// further down.
DESCRIBE(CountOfCards) {
    FIELD(Selectors);
    FIELD(Count_Is);
    FIELD(Value);
    FIELD(PowerOfFiveCard);
    FIELD(SuccessFailVO);
    FIELD(SuppressClientSuccessMesage);
    FIELD(SuppressClientFailMessage);
}

// Goes by ZoneName and LaneType and has no Selectors, unlike CountOfCards. It lists no message
// switch, and so there is no ReportResult for it below.
DESCRIBE(CountOfCardsInZone) {
    FIELD(Count_Is);
    FIELD(Value);
    FIELD(ZoneName);
    FIELD(LaneType);
}

// The field is AllPlayers here but All_Players in CountOfSubtypeInZonetype, so a block copied from
// one to the other does not fit as it stands.
DESCRIBE(CountOfJournalEvents) {
    FIELD(AllPlayers);
    FIELD(Selectors);
    FIELD(CountingType);
    FIELD(JournalType);
    FIELD(TimeWindow);
    FIELD(Count_Is);
    FIELD(Value);
}

// The zones are given by ZoneTypeMask, where CountOfCardsInZone and TopCardSubtypeInZone have a
// ZoneName.
DESCRIBE(CountOfSubtypeInZonetype) {
    FIELD(All_Players);
    FIELD(Subtype);
    FIELD(ExcludeSubtype);
    FIELD(Count_Is);
    FIELD(Value);
    FIELD(ZoneTypeMask);
    FIELD(SuppressClientMessage);
}

DESCRIBE(HasCreatureInBothLanes) {
    FIELD(ExcludeCardRole);
    FIELD(SuccessFailVO);
    FIELD(SuppressClientFailMessage);
}

DESCRIBE(HasCreatureLanes) {
    FIELD(NumCreatureLanes);
}

DESCRIBE(HasCreatures) {
    FIELD(Check);
    FIELD(Value);
    FIELD(SubtypeList);
    FIELD(SuppressClientMessage);
}

// Check and Lane are joined by two flags of its own, but there is no message switch and therefore
// no ReportResult.
DESCRIBE(HasOpenCreatureSpot) {
    FIELD(Check);
    FIELD(Lane);
    FIELD(AnyPlayer);
    FIELD(OnlyCheckDuringPlot);
}

DESCRIBE(HealthComparison) {
    FIELD(Is);
    FIELD(CompareTo);
    FIELD(SuppressClientMessage);
}

DESCRIBE(IsHandFull) {
    FIELD(IsFull);
}

DESCRIBE(IsHumanPlayer) {
    FIELD(IsHuman);
}

DESCRIBE(IsMulliganDone) {
    FIELD(IsDone);
}

DESCRIBE(NumHandCardsComparison) {
    FIELD(OwnVsEnemy);
}

DESCRIBE(NumOpenCreatureSpots) {
    FIELD(Is);
    FIELD(Value);
}

DESCRIBE(OpenTheGatesCheck) {}

DESCRIBE(PlayerCurrentTurn) {
    FIELD(Current_Turn);
}

DESCRIBE(PlayerRoleType) {
    FIELD(Check);
    FIELD(Role);
}

// Lists the same three field names as AttributeValue but is a type of its own, with its own Test
// and its own name string. A change to one does not reach the other.
DESCRIBE(RareAttributeValue) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(Value);
}

DESCRIBE(StartingDeckAttributeTypeCount) {
    FIELD(AttributeSubtypes);
    FIELD(Is);
    FIELD(Value);
}

// Has a general message switch and one for failures, but none for successes alone, which
// CountOfCards does have.
DESCRIBE(TopCardSubtypeInZone) {
    FIELD(Check);
    FIELD(Subtype);
    FIELD(ZoneName);
    FIELD(SuppressClientMessage);
    FIELD(SuppressClientFailMessage);
}

DESCRIBE(WaxWaneCheck) {
    FIELD(Is);
}

// The parameters are unnamed because the body uses none of them; a body that reads the player or
// writes to the log has to name them first. The compiler does not tie the string to the class, so
// a rename has to change both by hand.
bool AttributeComparison::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.AttributeComparison");
}

bool AttributeValue::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.AttributeValue");
}

bool CanImmolatingBlast::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CanImmolatingBlast");
}

bool CompletedChapterEvent::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CompletedChapterEvent");
}

bool CountOfCards::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CountOfCards");
}

// The result and the log are both ignored, so a call leaves the log as it was, whatever the
// message fields hold.
void CountOfCards::ReportResult(PlayerConditionalLog&, bool) const {}

bool CountOfCardsInZone::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CountOfCardsInZone");
}

bool CountOfJournalEvents::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CountOfJournalEvents");
}

bool CountOfSubtypeInZonetype::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.CountOfSubtypeInZonetype");
}

// Like the other ReportResult bodies here, this one writes nothing, for a true result as for a
// false one.
void CountOfSubtypeInZonetype::ReportResult(PlayerConditionalLog&, bool) const {}

bool HasCreatureInBothLanes::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.HasCreatureInBothLanes");
}

void HasCreatureInBothLanes::ReportResult(PlayerConditionalLog&, bool) const {}

bool HasCreatureLanes::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.HasCreatureLanes");
}

bool HasCreatures::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.HasCreatures");
}

void HasCreatures::ReportResult(PlayerConditionalLog&, bool) const {}

bool HasOpenCreatureSpot::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.HasOpenCreatureSpot");
}

bool HealthComparison::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.HealthComparison");
}

void HealthComparison::ReportResult(PlayerConditionalLog&, bool) const {}

bool IsHandFull::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.IsHandFull");
}

bool IsHumanPlayer::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.IsHumanPlayer");
}

bool IsMulliganDone::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.IsMulliganDone");
}

bool NumHandCardsComparison::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.NumHandCardsComparison");
}

bool NumOpenCreatureSpots::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.NumOpenCreatureSpots");
}

// With no fields in its block, this condition has no settings that could set one use of it apart
// from another.
bool OpenTheGatesCheck::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.OpenTheGatesCheck");
}

bool PlayerCurrentTurn::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.PlayerCurrentTurn");
}

bool PlayerRoleType::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.PlayerRoleType");
}

// Passes its own type name, not that of AttributeValue, so the two can be told apart by the
// string.
bool RareAttributeValue::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.RareAttributeValue");
}

bool StartingDeckAttributeTypeCount::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.StartingDeckAttributeTypeCount");
}

bool TopCardSubtypeInZone::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.TopCardSubtypeInZone");
}

void TopCardSubtypeInZone::ReportResult(PlayerConditionalLog&, bool) const {}

bool WaxWaneCheck::Test(const PlayerState&, const TestArguments&, PlayerConditionalLog&) const {
    return NotBuilt<bool>("PlayerConditionals.WaxWaneCheck");
}

}  // namespace PlayerConditionals
