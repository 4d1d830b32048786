/*
 * Works out conditions on a player for card effects and records some of the outcomes in the match
 * history. `PlayerTest::Evaluate` rejects a null player and calls `Test`, which reads the player's
 * state or the card catalog and usually settles the result with `Compare` or `Answers`. A test
 * that announces its outcome overrides `ReportResult`, which picks a `ConditionReport` by the
 * result it is given and hands it to `Report`. The two steps share only the
 * `PlayerConditionalLog`: `HasCreatures` leaves the subtypes it found there, so its `Test` has to
 * run before its `ReportResult`, with the same log.
 */
#include "rules/effects/conditions/PlayerTests.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/conditions/CardStateTests.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace PlayerConditionals {

DESCRIBE(AttributeComparison, AttributeName, Is, CompareTo);
DESCRIBE(AttributeValue, AttributeName, Is, Value);
DESCRIBE(CanFireSweep) {}
DESCRIBE(CompletedChapterEvent, ChapterEventId);
DESCRIBE(CountOfCards, Selectors, Count_Is, Value, PowerOfFiveCard, SuccessFailVO, SuppressClientSuccessMesage,
         SuppressClientFailMessage);
DESCRIBE(CountOfCardsInZone, Count_Is, Value, ZoneName, LaneType);
DESCRIBE(CountOfJournalEvents, AllPlayers, Selectors, CountingType, JournalType, TimeWindow, Count_Is, Value);
DESCRIBE(CountOfSubtypeInZonetype, All_Players, Subtype, ExcludeSubtype, Count_Is, Value, ZoneTypeMask,
         SuppressClientMessage);
DESCRIBE(HasCreatureInBothLanes, ExcludeCardRole, SuccessFailVO, SuppressClientFailMessage);
DESCRIBE(HasCreatureLanes, NumCreatureLanes);
DESCRIBE(HasCreatures, Check, Value, SubtypeList, SuppressClientMessage);
DESCRIBE(HasOpenCreatureSpot, Check, Lane, AnyPlayer, OnlyCheckDuringPlot);
DESCRIBE(HealthComparison, Is, CompareTo, SuppressClientMessage);
DESCRIBE(IsHandFull, IsFull);
DESCRIBE(IsHumanPlayer, IsHuman);
DESCRIBE(IsMulliganDone, IsDone);
DESCRIBE(NumHandCardsComparison, OwnVsEnemy);
DESCRIBE(NumOpenCreatureSpots, Is, Value);
DESCRIBE(OpenTheGatesCheck) {}
DESCRIBE(PlayerCurrentTurn, Current_Turn);
DESCRIBE(PlayerRoleType, Check, Role);
DESCRIBE(RareAttributeValue, AttributeName, Is, Value);
DESCRIBE(StartingDeckAttributeTypeCount, AttributeSubtypes, Is, Value);
DESCRIBE(TopCardSubtypeInZone, Check, Subtype, ZoneName, SuppressClientMessage, SuppressClientFailMessage);
DESCRIBE(WaxWaneCheck, Is);

// Dereferences the catalog pointer unchecked, so a test that calls this needs card arguments that
// carry a catalog.
static ServerCardCatalog& Catalog(const TestArguments& arguments) {
    return *arguments.Cards.CardCatalog;
}

// Selects among the cards of both players, wherever they are.
static CardList SelectCards(const CardSelectorList& selectors, const TestArguments& arguments) {
    return CardConditionals::SelectFromMatch(selectors, arguments.Cards, arguments.Players, arguments.Trigger);
}

// How a result is shown: in the history, and on the acting card.
struct ConditionReport {
    CcgRpc::HistoryType Type;
    // Key by which the acting card is asked for its own asset, with a default if it has no
    // override.
    CardFxAction Fx;
};
// Shared by `HasCreatures`, which adds a subtype, and `HasCreatureInBothLanes`, which adds none.
static constexpr ConditionReport CreaturesFound{CcgRpc::CONDITION_HAS_CREATURES_SUCCESS,
                                                CardFxAction::HasCreaturesSuccess};
static constexpr ConditionReport CreaturesMissing{CcgRpc::CONDITION_HAS_CREATURES_FAILURE,
                                                  CardFxAction::HasCreaturesFailure};
// `CountOfCards` reports with this pair too, but without a subtype.
static constexpr ConditionReport CountReached{CcgRpc::CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS,
                                              CardFxAction::CountOfSubtypeInZonetypeSuccess};
static constexpr ConditionReport CountMissed{CcgRpc::CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE,
                                             CardFxAction::CountOfSubtypeInZonetypeFailure};
static constexpr ConditionReport PowerOfFive{CcgRpc::CONDITION_COUNT_OF_CARDS_POWER_OF_FIVE_SUCCESS,
                                             CardFxAction::CountOfCardsPowerOfFive};
// Goes with a passed `HealthComparison`, whichever way its `Is` compares; `LessHealth` goes with a
// failed one.
static constexpr ConditionReport MoreHealth{CcgRpc::CONDITION_MORE_HEALTH_THAN_OPPONENT_SUCCESS,
                                            CardFxAction::ConditionMoreHealthThanOpponentSuccess};
static constexpr ConditionReport LessHealth{CcgRpc::CONDITION_MORE_HEALTH_THAN_OPPONENT_FAILURE,
                                            CardFxAction::ConditionMoreHealthThanOpponentFailure};
static constexpr ConditionReport TopCardFits{CcgRpc::CONDITION_TOP_OF_DECK_SUCCESS,
                                             CardFxAction::ConditionTopOfDeckSuccess};
static constexpr ConditionReport TopCardDiffers{CcgRpc::CONDITION_TOP_OF_DECK_FAILURE,
                                                CardFxAction::ConditionTopOfDeckFailure};

// Writes one history item in the name of the acting card and its owner. Callers decide whether a
// result is worth showing; this only drops it when the log is silent.
static void Report(const PlayerConditionalLog& log, const ConditionReport& report,
                   std::optional<CardSubtype> subtype = {}, GameZoneName zone = GameZoneName::None) {
    // Must stay first: the lines below dereference `ActingCard` and `HistoryLog` without a check
    // of their own.
    if (log.IsSilent())
        return;
    HistoryItemPtr item = NewHistoryItem(report.Type, log.ActingCard->FindOverrideOrDefaultAssetHash(report.Fx));
    item->set_acting_player_instance_id(log.ActingCard->OwnerNetId.Id);
    item->set_actor_card_net_uid(log.ActingCard->NetUid.Id);
    // Stays unset when the caller names no subtype, whereas the zone is written even when it is
    // `None`.
    if (subtype)
        item->set_test_subtype(static_cast<int32_t>(*subtype));
    item->set_game_zone_name(static_cast<int32_t>(zone));
    log.HistoryLog->AddInstant(std::move(item));
}

// These tests belong to cards; content of a lane that has one is wrong.
static bool LacksActingCard(const PlayerConditionalLog& log, const std::string& test) {
    // A history without an acting card is the misuse that gets logged. Without a history nothing
    // was going to be shown, so that case passes quietly.
    if (log.HistoryLog && !log.ActingCard)
        Log::Error("Invalid use of " + test);
    // True tells the caller to skip `Report`.
    return log.IsSilent();
}

// The tested player stands on the left: with 3 against the other's 5, `LessThan` passes. If the
// role yields no player, the test fails for every comparison.
bool AttributeComparison::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const PlayerState* other = arguments.Players.GetEventRolePlayerState(CompareTo);
    return other && Compare(lhs.QueryAttribute(AttributeName).Value, Is, other->QueryAttribute(AttributeName).Value);
}

// Takes the value as the query gives it and, unlike `WaxWaneCheck`, does not ask whether the
// player has the attribute.
bool AttributeValue::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    return Compare(lhs.QueryAttribute(AttributeName).Value, Is, Value);
}

// Ignores the tested player, so the answer is the same for both sides.
bool CanFireSweep::Test(const PlayerState&, const TestArguments& arguments, PlayerConditionalLog&) const {
    // Counts one player's creatures in one lane. One creature from each player in the same lane is
    // not enough, nor are two of one player in different lanes. A missing player counts as having
    // none.
    auto hasTwoIn = [&](const PlayerState* player, int32_t lane) {
        auto isThere = [&](const ServerCard& card) { return card.CurrentLaneIndex == lane; };
        return player &&
               Catalog(arguments).GatherCardsInZone(isThere, player->NetId, GameZoneName::CreatureBoard).size() > 1;
    };
    const PlayerConditionalArguments& players = arguments.Players;
    return hasTwoIn(players.SelfPlayerState, 0) || hasTwoIn(players.OpponentPlayerState, 0) ||
           hasTwoIn(players.SelfPlayerState, 1) || hasTwoIn(players.OpponentPlayerState, 1);
}

// Only the `resourceId` of the reference takes part in the match.
bool CompletedChapterEvent::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    return std::ranges::find(lhs.CompletedEvents, ChapterEventId.resourceId) != lhs.CompletedEvents.end();
}

// The tested player plays no part here; only the selectors narrow the cards down.
bool CountOfCards::Test(const PlayerState&, const TestArguments& arguments, PlayerConditionalLog&) const {
    return Compare(static_cast<int32_t>(SelectCards(Selectors, arguments).size()), Count_Is, Value);
}

// The two reports are independent, so a passed test with both `PowerOfFiveCard` and
// `SuccessFailVO` can write two items.
void CountOfCards::ReportResult(PlayerConditionalLog& log, bool result) const {
    if (PowerOfFiveCard && result)
        Report(log, PowerOfFive);
    // Each outcome has its own suppress flag. With only `SuppressClientFailMessage` set, a failure
    // stays quiet and a success is still reported.
    if (SuccessFailVO && !(result ? SuppressClientSuccessMesage : SuppressClientFailMessage))
        Report(log, result ? CountReached : CountMissed);
}

bool CountOfCardsInZone::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const ServerCardCatalog& catalog = Catalog(arguments);
    // `LaneType_All` counts the zone without regard to lanes. Other values are cast directly, so
    // the numbers of `ConditionalLaneType` must stay in step with those of `CardLaneType`.
    int32_t count = LaneType == ConditionalLaneType::LaneType_All
                        ? catalog.FindCardCount(ZoneName, lhs.NetId)
                        : catalog.FindCardCountInLane(ZoneName, static_cast<CardLaneType>(LaneType), lhs.NetId);
    return Compare(count, Count_Is, Value);
}

bool CountOfJournalEvents::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    // The invalid id names no particular player, for when the entries are not to be tied to the
    // tested one.
    PlayerUniqueId journalOwner = AllPlayers ? PlayerUniqueId::GetInvalid() : lhs.NetId;
    int32_t events = 0, cards = 0;
    for (const ServerCard* card : SelectCards(Selectors, arguments)) {
        // Three cards with counts of 2, 0 and 1 give 3 events but 2 cards.
        int32_t count = card->QueryJournalCount(TimeWindow, JournalType, journalOwner);
        events += count;
        cards += count > 0;
    }
    // A counting type outside the enumeration measures 0, which is still compared with `Value`.
    const int32_t count = CountingType == CountType::Events ? events : CountingType == CountType::Cards ? cards : 0;
    return Compare(count, Count_Is, Value);
}

bool CountOfSubtypeInZonetype::Test(const PlayerState& lhs, const TestArguments& arguments,
                                    PlayerConditionalLog&) const {
    // Filters the whole catalog by zone type, owner and subtype. A card that has both `Subtype`
    // and `ExcludeSubtype` is left out.
    auto counts = [&](const ServerCard& card) {
        return GameZone::IsTypeInMask(card.CurrentGameZoneType, ZoneTypeMask) &&
               (All_Players || card.OwnerNetId == lhs.NetId) && card.HasSubtype(Subtype) &&
               !card.HasSubtype(ExcludeSubtype);
    };
    return Compare(static_cast<int32_t>(Catalog(arguments).GatherCardList(counts).size()), Count_Is, Value);
}

// One flag silences both outcomes, and the subtype is sent with either.
void CountOfSubtypeInZonetype::ReportResult(PlayerConditionalLog& log, bool result) const {
    if (!SuppressClientMessage)
        Report(log, result ? CountReached : CountMissed, Subtype);
}

// Asks for a creature in each lane that the player's board has, not strictly in two.
bool HasCreatureInBothLanes::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const ServerCardCatalog& catalog = Catalog(arguments);
    // Compared by address below, so a null card excludes nothing.
    const ServerCard* excluded = arguments.Cards.GetEventRoleCard(ExcludeCardRole);
    BoardLaneMask lanes = catalog.GatherAllBoardLanesMask(lhs.NetId, GameZoneName::CreatureBoard);
    // A lane absent from the mask counts as settled without a search. If the board has only lane
    // 0, a single creature there passes the test, provided it is not the excluded card.
    auto isSettled = [&](int32_t lane) {
        auto counts = [&](const ServerCard& card) { return card.CurrentLaneIndex == lane && &card != excluded; };
        return !BoardLaneMaskUtilities::IsLaneSet(lanes, lane) ||
               catalog.FindCardInDynamicZone(counts, lhs.NetId, GameZoneName::CreatureBoard);
    };
    return isSettled(0) && isSettled(1);
}

// `SuccessFailVO` switches reporting on as a whole; after that only the failure can be suppressed.
void HasCreatureInBothLanes::ReportResult(PlayerConditionalLog& log, bool result) const {
    if (SuccessFailVO && (result || !SuppressClientFailMessage))
        Report(log, result ? CreaturesFound : CreaturesMissing);
}

// Looks at which lanes exist, not at what stands in them. Lane 0 is needed in both cases: `One`
// wants it alone, `Two` wants lane 1 as well.
bool HasCreatureLanes::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    BoardLaneMask lanes = Catalog(arguments).GatherAllBoardLanesMask(lhs.NetId, GameZoneName::CreatureBoard);
    bool hasRight = BoardLaneMaskUtilities::IsLaneSet(lanes, 1);
    return BoardLaneMaskUtilities::IsLaneSet(lanes, 0) &&
           (NumCreatureLanes == NumLanesEnum::Two ? hasRight : NumCreatureLanes == NumLanesEnum::One && !hasRight);
}

// Counts the creatures that lack nothing on the list and, on the way, collects matched subtypes in
// the log for `ReportResult`. It only appends to the log and never clears it.
bool HasCreatures::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const {
    int32_t count = 0;
    for (const ServerCard* creature : Catalog(arguments).GatherCardsInZone(lhs.NetId, GameZoneName::CreatureBoard)) {
        // Finds the first listed subtype that the creature lacks. For a list of A, B, C and a
        // creature with A and C, this stops at B: A is logged, C is not, and the creature is not
        // counted.
        auto missing =
            std::ranges::find_if(SubtypeList, [&](CardSubtype subtype) { return !creature->HasSubtype(subtype); });
        // Also reports the subtypes of a creature that only lacks a later one.
        log.TestSuccessSubtypes.insert(log.TestSuccessSubtypes.end(), SubtypeList.begin(), missing);
        // With an empty list the search ends at once at `end()`, so every creature of the player
        // counts.
        count += missing == SubtypeList.end();
    }
    return Compare(count, Check, Value);
}

void HasCreatures::ReportResult(PlayerConditionalLog& log, bool result) const {
    if (SuppressClientMessage)
        return;
    // A failure is reported once and without a subtype, even if `Test` collected some.
    if (!result)
        return Report(log, CreaturesMissing);
    // If nothing was collected, as with an empty `SubtypeList`, a success writes no item at all.
    const std::vector<CardSubtype>& found = log.TestSuccessSubtypes;
    for (auto subtype = found.begin(); subtype != found.end(); ++subtype) {
        // Holds only at the first occurrence of a subtype. For A, B, A the third entry finds the A
        // at the front and is skipped, so each subtype is reported once however many creatures
        // have it.
        if (std::find(found.begin(), subtype, *subtype) == subtype)
            Report(log, CreaturesFound, *subtype);
    }
}

bool HasOpenCreatureSpot::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    // Before the player's first card of the turn the test passes whatever `Check` asks, so even
    // `AllFilled` is true then.
    if (OnlyCheckDuringPlot && lhs.NumCardsPlayedThisTurn < 1)
        return true;
    // True if the player has room in the required lane, or in any lane when none is named. A
    // missing player has no room.
    auto isOpenFor = [&](const PlayerState* player) {
        if (!player)
            return false;
        BoardLaneMask open = Catalog(arguments).GatherOpenCreatureBoardLanesMask(player->NetId);
        if (Lane == LaneRequirement::Left || Lane == LaneRequirement::Right)
            return BoardLaneMaskUtilities::IsLaneSet(open, Lane == LaneRequirement::Left ? 0 : 1);
        return BoardLaneMaskUtilities::AreAnyLanesSet(open);
    };
    // The players are joined before `Check` is applied. With `AnyPlayer`, `AllFilled` therefore
    // needs both players to be without room, not just one of them.
    return Answers(Check, AnyPlayer ? isOpenFor(arguments.Players.SelfPlayerState) ||
                                          isOpenFor(arguments.Players.OpponentPlayerState)
                                    : isOpenFor(&lhs));
}

// Health is read from the avatar cards, since that is where it is kept for this test. If the other
// player or either avatar is missing, the test fails for every comparison.
bool HealthComparison::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const PlayerState* other = arguments.Players.GetEventRolePlayerState(CompareTo);
    const ServerCard* avatar = Catalog(arguments).FindAvatar(lhs.NetId);
    const ServerCard* otherAvatar = other ? Catalog(arguments).FindAvatar(other->NetId) : nullptr;
    return avatar && otherAvatar && Compare(avatar->CurrentHealth, Is, otherAvatar->CurrentHealth);
}

void HealthComparison::ReportResult(PlayerConditionalLog& log, bool result) const {
    // The flag is looked at first, so a suppressed test never logs the misuse error.
    if (!SuppressClientMessage && !LacksActingCard(log, "HealthComparison"))
        Report(log, result ? MoreHealth : LessHealth);
}

bool IsHandFull::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    // A hand above its limit is full too: with a limit of 10, both 10 and 11 cards pass `Is`. The
    // limit is asked of the player, not fixed here.
    return Answers(IsFull, Catalog(arguments).FindCardCount(GameZoneName::Hand, lhs.NetId) >= lhs.FindHandSize());
}

bool IsHumanPlayer::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    return Answers(IsHuman, lhs.IsHuman);
}

bool IsMulliganDone::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    // Every state short of complete counts as not done.
    return Answers(IsDone, lhs.MulliganState == PlayerMulliganState::Mulligan_Complete);
}

// Gathers both hands at once and takes whatever the tested player does not own as the enemy's. Of
// 8 cards with 5 owned, it compares 5 with 3.
bool NumHandCardsComparison::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    auto isAny = [](const ServerCard&) { return true; };
    CardList cards = Catalog(arguments).GatherCardsInZone(isAny, GameZoneName::Hand);
    auto own = static_cast<int32_t>(std::ranges::count(cards, lhs.NetId, &ServerCard::OwnerNetId));
    return Compare(own, OwnVsEnemy, static_cast<int32_t>(cards.size()) - own);
}

// The number to compare with is worked out from the arguments at each test, not fixed in content.
bool NumOpenCreatureSpots::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    return Compare(Catalog(arguments).GetEmptySlotsInZone(GameZoneName::CreatureBoard, lhs.NetId), Is,
                   EvaluateValue(Value, arguments));
}

// Any one of three ways is enough: an empty slot, a card preparing a betray, or a gate already on
// the board. The second looks at `SelfCard`, not at the tested player, and is skipped if there is
// no such card.
bool OpenTheGatesCheck::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const ServerCard* self = arguments.Cards.SelfCard;
    auto isGate = [](const ServerCard& card) { return card.HasSubtype(CardSubtype::UmbrathGate); };
    return Catalog(arguments).GetEmptySlotsInZone(GameZoneName::CreatureBoard, lhs.NetId) > 0 ||
           (self && self->IsPreparingBetray) ||
           Catalog(arguments).GetFirstMatchingCard(isGate, lhs.NetId, GameZoneName::CreatureBoard);
}

bool PlayerCurrentTurn::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    return Answers(Current_Turn, lhs.IsMyTurn);
}

// If the role yields no player, `IsNot` fails as well as `Is`.
bool PlayerRoleType::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    const PlayerState* other = arguments.Players.GetEventRolePlayerState(Role);
    return other && Answers(Check, lhs.NetId == other->NetId);
}

bool RareAttributeValue::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    return Compare(lhs.QueryAttribute(AttributeName).Value, Is, EvaluateValue(Value, arguments));
}

// Counts entries of the configured list, not cards. Entries that are not colors never count, and a
// color listed twice counts twice.
bool StartingDeckAttributeTypeCount::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    auto count = std::ranges::count_if(AttributeSubtypes, [&](CardSubtype subtype) {
        return SubtypeUtils::IsColorSubtype(subtype) &&
               std::ranges::find(lhs.StartingDeckColors, subtype) != lhs.StartingDeckColors.end();
    });
    return Compare(static_cast<int32_t>(count), Is, Value);
}

// The filter accepts any card, so the first one that the catalog returns is taken as the top. An
// empty zone fails both `Is` and `IsNot`.
bool TopCardSubtypeInZone::Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog&) const {
    auto isAny = [](const ServerCard&) { return true; };
    const ServerCard* top = Catalog(arguments).GetFirstMatchingCard(isAny, lhs.NetId, ZoneName);
    // Borrows the card test of that name, so that both judge subtypes alike, including those of a
    // double card.
    CardConditionals::Subtype isOfSubtype;
    isOfSubtype.SubtypeName = Subtype;
    isOfSubtype.TestSubtypesOfDouble = true;
    return top && Answers(Check, isOfSubtype.Test(*top, arguments));
}

// A passed test is reported as `TopCardFits`, so with `IsNot` that stands for a card without the
// subtype.
void TopCardSubtypeInZone::ReportResult(PlayerConditionalLog& log, bool result) const {
    if (!SuppressClientMessage && (result || !SuppressClientFailMessage) &&
        !LacksActingCard(log, "TopCardSubtypeInZone"))
        Report(log, result ? TopCardFits : TopCardDiffers, Subtype, ZoneName);
}

bool WaxWaneCheck::Test(const PlayerState& lhs, const TestArguments&, PlayerConditionalLog&) const {
    PlayerAttributeQueryResult turn = lhs.QueryAttribute(AttributeType::TurnCount);
    // Without a turn count the player is neither waxing nor waning, and the override below does
    // not help.
    if (!turn.HasAttribute)
        return false;
    bool isBoth = lhs.QueryAttribute(AttributeType::WaxWaneOverride).Value > 0;
    // Between its turns, a player is tested for the next one.
    int32_t turnCount = turn.Value + (lhs.IsMyTurn ? 0 : 1);
    // Odd turns wax and even turns wane. With a count of 3 the player waxes during its turn; once
    // that turn is over it is tested as 4 and wanes.
    const bool isWaxing = turnCount % 2 == 1;
    // With the override both answers are tried, so `Wax` and `Wane` both pass.
    return Answers(Is, isWaxing) || (isBoth && Answers(Is, !isWaxing));
}

}  // namespace PlayerConditionals
