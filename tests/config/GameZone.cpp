/*
 * Checks how lanes of cards, and the zone that holds them, accept, move, find and count cards. Two
 * builders give filled lanes with known places, and Numbers reduces cards to plain integers so
 * that an expected order can be written down. A position is a lane index and a place in that lane;
 * a refused change shows as false, -1 or a default position. The tests share no state, but the
 * steps within one test build on the moves before them.
 */
#include "config/match/GameZone.h"

#include <gtest/gtest.h>

#include "base/Json.h"

static std::vector<int> Numbers(const std::vector<CardInstanceId>& cards) {
    std::vector<int> numbers;
    for (CardInstanceId card : cards)
        numbers.push_back(card.Id);
    return numbers;
}

// The cards 1 to 4.
static Ptr<SizedCardLane> FullLaneOfFour() {
    auto lane = Make<SizedCardLane>();
    lane->Capacity = 4;
    // Card n ends up at index n - 1, which the index arithmetic in the tests relies on.
    for (int i = 0; i < 4; i++)
        lane->InsertCard(CardInstanceId(i + 1), i);
    return lane;
}

// Four places: card 1 in the second, card 2 in the last.
static Ptr<SlottedCardLane> LaneWithHoles() {
    SlottedCardLane definition;
    definition.Length = 4;
    auto lane = Make<SlottedCardLane>();
    lane->InitializeFromDefinition(&definition);
    lane->InsertCard(CardInstanceId(1), 1);
    lane->InsertCard(CardInstanceId(2), 3);
    return lane;
}

TEST(CardLane, FullLaneOnlyMovesItsOwnCards) {
    RandomIntegerGenerator generator(1);
    auto lane = FullLaneOfFour();
    EXPECT_TRUE(lane->IsLaneFull());
    EXPECT_FALSE(lane->InsertCard(CardInstanceId(9), 0));
    EXPECT_EQ(lane->FindEmptySlot(CardInsertionType::Top, generator), -1);

    // The target index counts the lane as it is before the move. Index 4 is the gap behind the
    // last of 1, 2, 3, 4, so card 1 goes to the end and the others close up to 2, 3, 4, 1.
    EXPECT_TRUE(lane->RepositionCard(CardInstanceId(1), 4));
    EXPECT_EQ(Numbers(lane->GetCards()), (std::vector{2, 3, 4, 1}));
    // To its own place, or just behind itself.
    EXPECT_FALSE(lane->RepositionCard(CardInstanceId(3), 1));
    EXPECT_FALSE(lane->RepositionCard(CardInstanceId(3), 2));
}

TEST(CardLane, SlotsKeepTheirHoles) {
    RandomIntegerGenerator generator(1);
    auto lane = LaneWithHoles();
    // The length of a slotted lane counts places, not cards: two cards, four places. GetCards
    // leaves the holes out.
    EXPECT_EQ(lane->GetCurrentLength(), 4);
    EXPECT_EQ(Numbers(lane->GetCards()), (std::vector{1, 2}));
    EXPECT_EQ(lane->FindEmptySlot(CardInsertionType::Bottom, generator), 0);

    // Place 3 belongs to card 2, and a slotted lane does not push cards aside, so the move is
    // refused. Place 0 is free and is accepted.
    EXPECT_FALSE(lane->RepositionCard(CardInstanceId(1), 3));
    EXPECT_TRUE(lane->RepositionCard(CardInstanceId(1), 0));
    EXPECT_TRUE(lane->RemoveCard(CardInstanceId(1)));
    // Taking a card out does not close the gap, so card 2 keeps index 3.
    EXPECT_EQ(lane->FindCardIndex(CardInstanceId(2)), 3);
}

TEST(CardLane, TopFiveOfAShortLaneAreItsOwnPlaces) {
    RandomIntegerGenerator generator(1);
    GameZone zone;
    zone.LaneList = {Make<InfiniteCardLane>(), LaneWithHoles()};
    zone.LaneList[0]->InsertCard(CardInstanceId(7), 0);
    // One generator serves all rounds, so the draws vary. With one card in the first lane and four
    // places in the second, a choice that assumed five would sooner or later leave the lane.
    for (int i = 0; i < 20; i++) {
        EXPECT_EQ(zone.GetCard(0, CardInsertionType::RandomTop5, generator), CardInstanceId(7));
        for (int lane : {0, 1})
            EXPECT_TRUE(
                zone.IsPositionFree(zone.FindInsertionPosition(lane, CardInsertionType::RandomTop5, generator)));
    }
}

TEST(GameZone, StartsWithEmptyLanesLikeItsDefinition) {
    GameZone definition;
    definition.Name = GameZoneName::CreatureBoard;
    definition.LaneList = {FullLaneOfFour(), LaneWithHoles(), Make<InfiniteCardLane>()};
    definition.LaneList[0]->ExtraLaneType = CardLaneType::Stealth;

    GameZone zone;
    // A zone without lanes has no place to offer and counts as full.
    EXPECT_TRUE(zone.IsFull());
    zone.InitializeFromDefinition(definition);
    EXPECT_EQ(zone.Name, GameZoneName::CreatureBoard);
    // The lanes take over capacity, length and types, but not the cards that stand in the
    // definition.
    EXPECT_EQ(zone.FindCardCount(), 0);
    EXPECT_EQ(zone.LaneList[0]->GetCapacity(), 4);
    EXPECT_EQ(zone.LaneList[0]->GetExtraCardLaneType(), CardLaneType::Stealth);
    EXPECT_EQ(zone.LaneList[1]->GetCurrentLength(), 4);
    EXPECT_EQ(zone.LaneList[2]->GetCapacity(), -1);
    // The definition keeps its own 4 + 2 cards, so the new zone does not empty or share its lanes.
    EXPECT_EQ(definition.FindCardCount(), 6);
}

TEST(GameZone, MovesCardsBetweenLanes) {
    GameZone zone;
    zone.LaneList = {FullLaneOfFour(), LaneWithHoles()};
    // Both lanes start with a card 1 and a card 2. Emptying the slotted one leaves each id in the
    // zone once, so that a lookup by id has a single answer.
    zone.LaneList[1]->RemoveCard(CardInstanceId(1));
    zone.LaneList[1]->RemoveCard(CardInstanceId(2));

    EXPECT_TRUE(zone.RepositionCard(CardInstanceId(3), {1, 2}));
    EXPECT_EQ(zone.FindCardPosition(CardInstanceId(3)), (GameZone::Position{1, 2}));
    // Cards are listed lane by lane: 1, 2, 4 remain in the first, and 3 follows from the second.
    EXPECT_EQ(Numbers(zone.GetCards()), (std::vector{1, 2, 4, 3}));
    EXPECT_FALSE(zone.RepositionCard(CardInstanceId(1), {1, 2}));
    EXPECT_FALSE(zone.RepositionCard(CardInstanceId(9), {1, 0}));
}

TEST(GameZone, NeighboursStandInOneLaneAndNearEnough) {
    GameZone zone;
    zone.LaneList = {FullLaneOfFour(), Make<InfiniteCardLane>()};
    // Card 3 leaves, so the first lane reads 1, 2, 4 and cards 1 and 4 are two places apart. A
    // reach of 2 finds them adjacent, a reach of 1 does not.
    ASSERT_TRUE(zone.RepositionCard(CardInstanceId(3), {1, 0}));
    // Card 2 stands between them.
    EXPECT_EQ(zone.FindCardAdjacency(CardInstanceId(4), CardInstanceId(1), 2), CardAdjacencyType::Left);
    EXPECT_EQ(zone.FindCardAdjacency(CardInstanceId(4), CardInstanceId(1), 1), CardAdjacencyType::None);
    // Even a reach of 9 does not join cards of different lanes.
    EXPECT_EQ(zone.FindCardAdjacency(CardInstanceId(4), CardInstanceId(3), 9), CardAdjacencyType::None);
}

TEST(GameZone, ANegativeLaneIsTheFirstAndAnUnknownOneIsFull) {
    RandomIntegerGenerator generator(1);
    GameZone zone;
    zone.LaneList = {FullLaneOfFour()};
    zone.RemoveCard(CardInstanceId(3));
    // Cards 1, 2 and 4 have closed up over indices 0 to 2, so the bottom place is 3.
    EXPECT_EQ(zone.FindInsertionPosition(-1, CardInsertionType::Bottom, generator), (GameZone::Position{0, 3}));
    EXPECT_EQ(zone.FindInsertionPosition(5, CardInsertionType::Bottom, generator), GameZone::Position());
    EXPECT_TRUE(zone.IsFull(7));
}

TEST(GameZoneTypeMask, IsAListInJson) {
    auto mask = Json::Read<GameZoneTypeMask>(R"({"List": ["Hand", "Deck"]})");
    EXPECT_EQ(static_cast<int>(mask.Bits), 2 + 8) << "the deck and the hand, as they are stored";
    // The list is written in the order of the stored bits, not in the order in which it was read.
    EXPECT_EQ(Json::Write(mask), R"({"List":["Deck","Hand"]})");
    EXPECT_TRUE(GameZone::IsTypeInMask(GameZoneType::Deck, mask));
    EXPECT_FALSE(GameZone::IsTypeInMask(GameZoneType::Board, mask));
    // The unknown name comes second on purpose of the check: Board has been read by then, and its
    // bit must still not reach the mask.
    EXPECT_THROW(Json::ReadInto(mask, R"({"List": ["Board", "Cellar"]})"), Json::Error);
    EXPECT_EQ(static_cast<int>(mask.Bits), 2 + 8) << "stays as it was";
}
