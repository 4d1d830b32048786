/*
 * Puts made-up cards into the zones of a running board and checks where they stand, how they look
 * and when they leave. The fixture plays to the first turn and switches the board's input off;
 * Models, Loose and Hand then supply cards with uids from 900 on, and ComesToRest lets the game
 * run until the cards have reached their places. A zone's FindCardPosition tells where a card
 * belongs, its transform where it is now, and many tests compare the two.
 */
#include <gtest/gtest.h>

#include "cards/MatchCardPool.h"
#include "config/GameManager.h"
#include "match/board/zones/CardHandController.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/board/zones/SupportLane.h"
#include "match/board/zones/ViewGameZone.h"
#include "match/input/BoardInputController.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/app/TestTable.h"

namespace {

using enum PlayerControllerType;

// The zones of a real board, with nobody but the test at them.
class Zones : public testing::Test {
protected:
    // Only stores the options. The match begins in SetUp, so the helpers that need a board can't
    // be used in a constructor.
    explicit Zones(const GameOptions& options = {}) : table(options) {}

    void SetUp() override {
        // A fatal failure here makes gtest skip the body of the test, which may therefore rely on
        // a board at turn 1.
        ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
        SceneObject::FindAll<BoardInputController>().at(0)->SetEnabled(false);
    }

    static BoardState& Board() { return TestTable::Board(); }

    // The card comes from the real config, but the uid is the test's own. The owner is borrowed
    // from the first avatar, whichever side's zone the card goes to, so an avatar must be on the
    // board.
    static Ptr<ClientCard> Model(int32_t uid, const char* name = "moss_pup") {
        auto card = Make<ClientCard>(GameManager::Instance().Config->FindCardByUniqueName(name));
        card->NetUid = CardNetUid(uid);
        card->OwnerNetId = TestTable::Cards(GameZoneName::AvatarBoard).at(0)->OwnerNetId;
        return card;
    }

    // One after another from that uid on.
    static IClientGameZone::ClientCards Models(int32_t firstUid, int count) {
        IClientGameZone::ClientCards cards;
        for (int i = 0; i < count; i++)
            cards.push_back(Model(firstUid + i));
        return cards;
    }

    // In no zone yet.
    static Ref<Card3D> Loose(int32_t uid, GameZoneName kind = GameZoneName::Hand) {
        Ref<Card3D> card = Board().MatchCardPool->GetLaneCard(kind);
        card->Object().SetActive(true);
        card->SetCardAndRefreshVisuals(Model(uid, kind == GameZoneName::Hand ? "moss_pup" : "weather_glass"), &Board());
        return card;
    }

    // Fills it with the cards 900, 901 and so on.
    static Ref<CardHandController> Hand(PlayerControllerType side, int count) {
        auto hand = Board().FindLane<CardHandController>(GameZoneName::Hand, side);
        hand->SetAllCards(Board(), Models(900, count), {});
        return hand;
    }

    // Passes at once for an empty zone, as all_of holds for no cards. Check the count as well
    // where cards could be missing.
    bool ComesToRest(const IClientGameZone& zone) {
        return table.Until(
            [&] {
                return std::ranges::all_of(zone.AllCards(), [&](const Ref<Card3D>& card) {
                    return Distance(card->Transform().Position(), zone.FindCardPosition(card->NetUid().Id)) <= 0.011f;
                });
            },
            2);
    }

    TestTable table;
};

class ZonesOfAPhone : public Zones {
protected:
    ZonesOfAPhone() : Zones(SizeNamed("SmallPhone").Options()) {}
};

}  // namespace

TEST_F(Zones, LaneOpensForADroppedCardAndClosesBehindOne) {
    auto lane = Board().FindLane<GameBoardLane>(GameZoneName::CreatureBoard, Player);
    lane->SetAllCards(Board(), Models(900, 3), {});
    const Vector3 middle = lane->Transform().Position();
    // Three cards stand at -1, 0 and 1 slots from the middle. The index is that of the nearest
    // slot: 0.49 + 1 = 1.49 gives 1, 1.51 gives 2. Left of the row it is held at 0, and 2.9 gives
    // 3, behind the last card.
    const std::pair<float, int> drops[] = {{-1.9f, 0}, {-1, 0}, {0.49f, 1}, {0.51f, 2}, {1.9f, 3}};
    for (auto [slots, index] : drops)
        EXPECT_EQ(lane->FindIndexAtPosition(middle + Vector3(slots * lane->SlotWidth, 0, 0)), index) << slots;

    Ref<Card3D> added = lane->AddCard(Board(), Model(903), 1);
    EXPECT_EQ(lane->FindCardAtPosition(1), added);
    EXPECT_FALSE(lane->AddCard(Board(), Model(904), 0)) << "The lane is full.";
    EXPECT_TRUE(ComesToRest(*lane));
    // Four cards stand at -1.5, -0.5, 0.5 and 1.5 slots, so index 1 is half a slot left of the
    // middle. With 900 gone, the card is first of three, at -1.
    EXPECT_NEAR(added->Transform().Position().x, middle.x - (lane->SlotWidth / 2), 0.02);

    EXPECT_TRUE(Board().RemoveAndRecycleCard(900));
    // The second call finds no such card and must say so.
    EXPECT_FALSE(Board().RemoveAndRecycleCard(900));
    EXPECT_TRUE(ComesToRest(*lane));
    EXPECT_NEAR(added->Transform().Position().x, middle.x - lane->SlotWidth, 0.02);

    // The host has the last word on how many there are.
    lane->SetAllCards(Board(), Models(910, 10), {});
    EXPECT_NEAR(lane->FindCard(919)->Transform().Position().x, middle.x + (4.5f * lane->SlotWidth), 0.001);
}

TEST_F(Zones, LaneClosesOverADeadCardOnlyWhenItHasBurst) {
    auto lane = Board().FindLane<GameBoardLane>(GameZoneName::CreatureBoard, Player);
    lane->SetAllCards(Board(), Models(900, 3), {});
    // Taken while all three cards are there, at one slot right of the middle. Once the gap closes,
    // two cards are left and this one belongs at half a slot.
    const Vector3 last = lane->FindCardPosition(902);
    lane->KeepGaps(0.5f);
    EXPECT_TRUE(Board().RemoveAndRecycleCard(900));
    table.Run(0.4);
    EXPECT_EQ(lane->FindCardPosition(902), last);
    table.Run(0.2);
    EXPECT_LT(lane->FindCardPosition(902).x, last.x);

    lane->KeepGaps(0.5f);
    EXPECT_TRUE(Board().RemoveAndRecycleCard(901));
    // A new card ends the wait early. If the gap of 901 were still kept, 902 would stand two slots
    // from the newcomer instead of one.
    lane->AddCard(Board(), Model(903), 0);
    EXPECT_NEAR(lane->FindCardPosition(902).x - lane->FindCardPosition(903).x, lane->SlotWidth, 0.001);
}

TEST_F(Zones, CardsOfAHandShowTheirNumbersOnTheLeftUntilTheyLeaveIt) {
    auto hand = Hand(Player, 2);
    Ref<Card3D> card = hand->FindCard(900);
    auto powerStandsAt = [&] {
        return card->CardUI->FindCardVisualElement(CardVisualElement::Attack)
            ->GetSceneObjectTransform(0)
            .LocalPosition();
    };
    // Read before the first frame, because the hand moves the numbers in its update and not when
    // it is filled.
    const Vector3 usual = powerStandsAt();
    table.Step();
    EXPECT_GT(powerStandsAt().y, 0);
    EXPECT_LT(powerStandsAt().x, -100);

    hand->SetDragCard(Board(), card);
    table.Step();
    EXPECT_EQ(powerStandsAt(), usual);
    hand->ClearDragCard();
    table.Step();
    EXPECT_NE(powerStandsAt(), usual);
    // No step follows: the card must look as usual the moment it is handed over, since the hand no
    // longer updates it.
    Board().RemoveAndGetCard(900);
    EXPECT_EQ(powerStandsAt(), usual);
}

TEST_F(Zones, SupportsKeepTheirSlotsAndAReplacedOneLeaves) {
    auto lane = Board().FindLane(GameZoneName::SupportBoard, Player);
    // The null keeps the second slot empty, so 902 has index 2 and not 1. Unlike creatures,
    // supports don't close up when one leaves.
    lane->SetAllCards(Board(), {Model(900, "weather_glass"), nullptr, Model(902, "weather_glass")}, {});
    // After a reconnection, too, they look as they were played.
    EXPECT_EQ(lane->FindCard(902)->CardUI->GetLayoutStyle(), CardVisualLayoutType::Board);
    const Vector3 third = lane->FindCard(902)->Transform().Position();
    EXPECT_TRUE(lane->RemoveAndRecycleCard(Board(), 900));
    table.Step();
    EXPECT_EQ(lane->FindIndexForCard(902), 2);
    EXPECT_EQ(lane->FindCard(902)->Transform().Position(), third);

    Ref<Card3D> replaced = lane->FindCard(902), newer = Loose(903, GameZoneName::SupportBoard);
    EXPECT_EQ(lane->AddCard(newer, 2), third);
    // AllCards skips empty slots, so one entry shows that both the removed and the replaced card
    // are gone.
    EXPECT_EQ(lane->AllCards(), std::vector{newer});
    EXPECT_FALSE(replaced->Object().IsActive());

    // An index past the end adds nothing. The caller still gets a position, that of index 3, and
    // the error is logged.
    EXPECT_EQ(lane->AddCard(Loose(904, GameZoneName::SupportBoard), 5), lane->FindCardPositionAtIndex(3));
    EXPECT_EQ(table.TakeErrors(), std::vector<std::string>{"Invalid position 5 for support card"});
    EXPECT_EQ(lane->GetCardCount(), 1);
}

TEST_F(Zones, ViewStacksItsCards) {
    auto view = Board().FindLane(GameZoneName::View, Player);
    view->SetAllCards(Board(), Models(900, 3), {});
    table.Run(2);
    EXPECT_LT(view->FindCard(900)->Transform().Position().y, view->FindCard(902)->Transform().Position().y);
    EXPECT_NEAR(view->FindCard(902)->Transform().Position().y, view->FindCardPosition(902).y, 0.03);
}

TEST_F(Zones, ProphecyIsMarkedUntilItLeaves) {
    auto prophecy = Board().FindLane(GameZoneName::Prophecy, Player);
    Ref<Card3D> card = prophecy->AddCard(Board(), Model(903), 0);
    EXPECT_TRUE(card->ProphecyActive());
    // Unlike RemoveAndRecycleCard, this hands the card itself to the caller, still active but
    // without its mark.
    EXPECT_EQ(Board().RemoveAndGetCard(903), card);
    EXPECT_FALSE(card->ProphecyActive());
    EXPECT_TRUE(card->Object().IsActive());
}

TEST_F(Zones, PreviewOfTheOutermostCardStaysOnTheScreen) {
    auto hand = Hand(Player, 10);
    auto large = Board().InspectionCard->GetComponent<Card3D>();
    large->SetCardAndRefreshVisuals(Model(909), &Board());
    hand->PreviewCard(909, large);
    table.Run(1);
    table.TakePicture("HandPreview");
    // The card's lower right corner in view coordinates, where the screen runs from 0 to 1. An x
    // between 0.9 and 1 means that the preview was moved in just far enough.
    Vector3 corner =
        Board().OrthoInputCamera->WorldToView(large->Transform().ToWorld({Card3D::Width / 2, 0, -Card3D::Height / 2}));
    EXPECT_TRUE(large->Object().IsActive());
    EXPECT_LT(corner.x, 1);
    EXPECT_GT(corner.x, 0.9);
    EXPECT_GT(corner.y, 0);

    // The preview belongs to a card of this hand and has to vanish with it.
    hand->ClearAllCards(Board(), {});
    EXPECT_FALSE(large->Object().IsActive());
}

TEST_F(ZonesOfAPhone, EnlargedCardStandsWhereItsOwnWasLiftedAndIsSeenWhole) {
    auto hand = Hand(Player, 10);
    auto large = Board().InspectionCard->GetComponent<Card3D>();
    // The first and the last of ten, the two nearest to the sides of the screen.
    for (int32_t uid : {900, 909}) {
        large->SetCardAndRefreshVisuals(Model(uid), &Board());
        hand->PreviewCard(uid, large);
        table.Run(1);
        table.TakePicture("HandPreview" + std::to_string(uid));
        const Vector3 lifted = hand->FindCard(uid)->VisualsHolder->Transform().Position();
        EXPECT_LT(Distance(large->Transform().Position(), lifted), 0.001f);
        // Uses the same factor for width and height, which gives two opposite corners.
        for (float side : {-0.5f, 0.5f}) {
            const Vector3 corner = Board().OrthoInputCamera->WorldToView(
                large->Transform().ToWorld({side * Card3D::Width, 0, side * Card3D::Height}));
            EXPECT_TRUE(corner.x > 0 && corner.x < 1 && corner.y > 0 && corner.y < 1) << uid << ", " << side;
        }
    }
}

TEST_F(Zones, PlayedCardWaitsOutOfSightButTheOpponentsComesBack) {
    for (PlayerControllerType side : BothPlayers) {
        auto hand = Hand(side, 3);
        Ref<Card3D> card = hand->FindCard(901);
        hand->SetDragCard(Board(), card);
        // Far from the hand, so that a card that stays out and one that has come back can be told
        // apart by distance.
        card->Transform().SetPosition({0, 6, 0});
        hand->DetachDragCard();
        table.Run(1.4);
        EXPECT_TRUE(card->Object().IsActive());
        EXPECT_GT(Distance(card->Transform().Position(), hand->FindCardPosition(901)), 3);
        // That makes 1.6 since the card was let go. The player's is hidden by now and waits for
        // ResetDetachedCards, while the opponent's starts back without any call.
        table.Run(0.2);
        EXPECT_EQ(card->Object().IsActive(), side == Opponent);

        if (side == Player)
            hand->ResetDetachedCards();
        EXPECT_TRUE(ComesToRest(*hand));
        EXPECT_TRUE(card->Object().IsActive());
    }
}

TEST_F(Zones, AwaitedCardsMoveNoOther) {
    auto hand = Hand(Player, 3);
    // Three cards are now spaced as five, so the two that arrive find their places free. The last
    // check compares this with a hand filled with five at once.
    hand->AwaitCards(2);
    const Vector3 place = hand->FindCardPosition(900);
    for (int32_t uid : {903, 904}) {
        hand->AddCard(Board(), Model(uid), uid - 900);
        EXPECT_EQ(hand->FindCardPosition(900), place);
    }
    EXPECT_EQ(Hand(Player, 5)->FindCardPosition(900), place);
}

TEST_F(Zones, HandThatIsRebuiltInMidDragLeavesNoCardBehind) {
    auto hand = Hand(Player, 1);
    hand->SetDragCard(Board(), hand->FindCard(900));
    // The new state contains the dragged card too. The hand must let go of it and put it back on
    // the default layer.
    hand->SetAllCards(Board(), Models(900, 4), {.IsFullStateUpdate = true});
    for (const Ref<Card3D>& card : hand->AllCards()) {
        EXPECT_EQ(card->Object().Layer(), Layers::Default);
        // Moves every card away from its place, so that coming to rest proves the hand steers them
        // all. One still held as dragged would stay here.
        card->Transform().SetPosition(Vector3::Zero);
    }
    EXPECT_TRUE(ComesToRest(*hand));
}

TEST_F(Zones, HandOnlyGainsCardsDuringTheMulligan) {
    auto hand = Hand(Player, 4);
    // The hand holds 900 to 903 and the new list 902 to 904. Only 904 is added, and 900 and 901
    // stay although the list lacks them, which makes five.
    hand->SetAllCards(Board(), Models(902, 3), {.IsDuringMulligan = true});
    EXPECT_EQ(hand->GetCardCount(), 5);
}
