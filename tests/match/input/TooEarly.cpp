#include "engine/ui/Button.h"
#include "tests/match/input/InputTable.h"

namespace {

// End Turn shines as soon as the turn is announced, and what may be done comes later.
struct EarlyBird : InputTable {
    explicit EarlyBird(bool isPhone = false) : InputTable(Quiet(), isPhone) {}

    const Ref<Button> EndTurn = Board().MatchUI->EndTurnButton;
    int Turn = 0;

    void BeginNextTurn(double secondsSeen) {
        BoardPlayer(*this).EndTurn();
        ASSERT_TRUE(Until([&] { return !EndTurn->IsInteractable(); }));
        ASSERT_TRUE(Until([&] { return EndTurn->IsInteractable(); }, 60));
        Turn = TurnCount();
        Run(secondsSeen);
        EXPECT_TRUE(Find("TurnBanner") && !ListAllowsAnything());
    }
    static bool ListAllowsAnything() { return BoardPlayer::Input().CanLocalPlayerTakeAction(); }
    bool EndsTurn() {
        return Until([&] { return TurnCount() != Turn; }, 8);
    }
    static Vector2 Lane() { return BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE); }
    bool Plays(const Card& card) {
        return Until([&] { return card.Zone() == GameZoneName::CreatureBoard; }, 8);
    }
};

TEST(TooEarly, EndTurnWaitsUntilItMayEndTheTurnAndEndsOne) {
    EarlyBird table;
    table.BeginNextTurn(0.5);
    table.PressAt(table.EndTurn);
    table.Run(0.1);
    table.PressAt(table.EndTurn);
    EXPECT_TRUE(table.EndsTurn());
    table.Turn = table.TurnCount();
    ASSERT_TRUE(table.Until([&] { return table.EndTurn->IsInteractable(); }, 60));
    const int own = table.TurnCount();
    table.Run(6);
    EXPECT_EQ(table.TurnCount(), own);
}

TEST(TooEarly, TakingACardGivesUpTheEndOfTheTurn) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    table.BeginNextTurn(0.5);
    table.PressAt(table.EndTurn);
    table.Drop(card, card.Point());
    EXPECT_FALSE(table.EndsTurn());
}

TEST(TooEarly, ADroppedCardIsPlayedBeforeTheTurnEnds) {
    EarlyBird table;
    const auto card = table.Give("moss_pup"), next = table.Give("moss_pup");
    table.BeginNextTurn(0.2);
    table.Drop(card, EarlyBird::Lane());
    table.Drop(next, EarlyBird::Lane());
    table.PressAt(table.EndTurn);
    EXPECT_TRUE(table.Plays(card) && table.Plays(next));
    EXPECT_TRUE(table.EndsTurn());
}

TEST(TooEarly, TheLaterOfTwoDropsOfACardCounts) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    table.BeginNextTurn(0.2);
    table.Drop(card, EarlyBird::Lane());
    table.Drop(card, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    EXPECT_TRUE(table.Plays(card));
    constexpr int RightLane = 1;
    EXPECT_EQ(table.Cards(GameZoneName::CreatureBoard, PlayerControllerType::Player, RightLane).size(), 1u);
}

TEST(TooEarly, ADroppedCardThatIsTakenAgainAndPutBackIsNotPlayed) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    table.BeginNextTurn(0.2);
    const Vector2 home = card.Point();
    table.Drop(card, EarlyBird::Lane());
    table.Hold(card, EarlyBird::Lane());
    table.MoveMouse(home);
    table.ReleaseMouse(home);
    EXPECT_FALSE(table.Plays(card));
}

TEST(TooEarly, ASupportDroppedWhereItWillLieIsPlayed) {
    EarlyBird table;
    const auto card = table.Give("weather_glass");
    const Ref<IClientGameZone> supports =
        table.Board().FindLane(GameZoneName::SupportBoard, PlayerControllerType::Player);
    table.BeginNextTurn(0.2);
    table.Drop(card, Vector2(table.Board().InputCamera->WorldToScreen(supports->FindCardPositionAtIndex(0))));
    EXPECT_TRUE(table.Until([&] { return card.Zone() == GameZoneName::SupportBoard; }, 8));
}

TEST(TooEarly, ACardDroppedInTheMomentInWhichItMayBePlayedIsPlayed) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    table.Board().CommandOffer.WaitForCommandListReady();
    table.Hold(card, EarlyBird::Lane());
    table.Board().CommandOffer.SetCommandListReady(table.List().list_uid());
    table.ReleaseMouse(EarlyBird::Lane());
    EXPECT_TRUE(table.Plays(card));
}

TEST(TooEarly, TheHandStandsStillWhileATurnBegins) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    BoardPlayer(table).EndTurn();
    table.Run(1);
    const Vector2 place = card.Point();
    const size_t held = table.Cards(GameZoneName::Hand).size();
    BoardPlayer(table).UntilAsked();
    EXPECT_EQ(table.Cards(GameZoneName::Hand).size(), held + 1);
    EXPECT_EQ(card.Point(), place);
}

TEST(TooEarly, TheOpeningHandStandsStillWhileTheFirstTurnBegins) {
    for (int32_t seed : {MatchOptions().Seed, MatchOptions::OpponentBegins}) {
        TestTable table;
        ASSERT_TRUE(table.Begin({.Seed = seed, .Deck = "moss_pup"}));
        BoardPlayer(table).Mulligan();
        auto place = [] { return BoardPlayer::PointOn(TestTable::Cards(GameZoneName::Hand).at(0)); };
        Vector2 before;
        auto begins = [&] {
            if (!TestTable::Board().IsLocalPlayersTurn())
                before = place();
            return TestTable::Board().IsLocalPlayersTurn();
        };
        ASSERT_TRUE(table.Until(begins, 60));
        table.Run(1);
        EXPECT_LT((place() - before).Length(), 5) << seed;
    }
}

TEST(TooEarly, AFingerKeepsItsCardWhileItCrossesTheOthers) {
    EarlyBird table(true);
    const auto card = table.Give("moss_pup");
    for (int i = 0; i < 3; i++)
        table.Give("moss_pup");
    table.BeginNextTurn(0.2);
    const Vector2 from = card.Point(), lane = EarlyBird::Lane();
    table.Touch(from, TouchPhase::Began);
    for (int i = 1; i <= 15; i++)
        table.Touch(Lerp(from, lane, static_cast<float>(i) / 15), TouchPhase::Moved);
    table.Touch(lane, TouchPhase::Ended);
    EXPECT_TRUE(table.Plays(card));
}

TEST(TooEarly, AFingerReadsTheHandInTheOtherPlayersTurnAlsoWhereItRises) {
    EarlyBird table(true);
    const auto card = table.Give("moss_pup"), next = table.Give("moss_pup");
    BoardPlayer(table).EndTurn();
    const Vector2 rise{0, 40};
    table.Touch(card.Point() - rise, TouchPhase::Began);
    for (int i = 1; i <= 5; i++)
        table.Touch(Lerp(card.Point() - rise, next.Point(), static_cast<float>(i) / 5), TouchPhase::Moved);
    EXPECT_EQ(table.Board().LastInspectionID, next.Uid.Id);
}

TEST(TooEarly, ACardThatCannotBePlayedKeepsTheTurn) {
    EarlyBird table;
    // There is no creature to carry it.
    const auto card = table.Give("iron_ladle");
    table.BeginNextTurn(0.2);
    table.Drop(card, EarlyBird::Lane());
    table.PressAt(table.EndTurn);
    EXPECT_FALSE(table.EndsTurn());
    EXPECT_EQ(card.Zone(), GameZoneName::Hand);
}

}  // namespace
