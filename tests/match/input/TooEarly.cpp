/*
 * Checks what a player can do in the gap between the moment a turn is known to be theirs and the
 * moment its commands allow actions. EarlyBird carries a table into that gap, and the first test
 * tries a drop and a button press there, then repeats the drop once the gap is over. The other
 * tests compare where the hand lies before and after a turn begins, and read cards by touch during
 * the other player's turn.
 */
#include "engine/ui/Button.h"
#include "tests/match/input/InputTable.h"

namespace {

// The turn is announced, and what may be done comes later.
struct EarlyBird : InputTable {
    explicit EarlyBird(bool isPhone = false) : InputTable(Quiet(), isPhone) {}

    const Ref<Button> EndTurn = Board().MatchUI->EndTurnButton;
    int Turn = 0;

    // Waits for the local turn to go before waiting for it to return, since the second condition
    // alone would already hold for the turn just ended.
    void BeginNextTurn(double secondsSeen) {
        BoardPlayer(*this).EndTurn();
        ASSERT_TRUE(Until([&] { return !Board().IsLocalPlayersTurn(); }));
        ASSERT_TRUE(Until([&] { return Board().IsLocalPlayersTurn(); }, 60));
        Turn = TurnCount();
        Run(secondsSeen);
        // Proves that the table really is in the gap; without this the tests could pass by acting
        // too late.
        EXPECT_TRUE(Find("TurnBanner") && !ListAllowsAnything() && !EndTurn->IsInteractable());
    }
    static bool ListAllowsAnything() { return BoardPlayer::Input().CanLocalPlayerTakeAction(); }
    static Vector2 Lane() { return BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE); }
    bool Plays(const Card& card) {
        return Until([&] { return card.Zone() == GameZoneName::CreatureBoard; }, 8);
    }
};

TEST(TooEarly, NothingIsDoneBeforeTheTurnsCommandsCome) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    table.BeginNextTurn(0.2);
    table.Drop(card, EarlyBird::Lane());
    table.PressAt(table.EndTurn);
    ASSERT_TRUE(table.Until([&] { return table.EndTurn->IsInteractable(); }));
    EXPECT_TRUE(EarlyBird::ListAllowsAnything());
    // Gives a delayed effect of the early drop or press time to show before the turn count and the
    // card's zone are compared.
    table.Run(1);
    EXPECT_EQ(table.TurnCount(), table.Turn);
    EXPECT_EQ(card.Zone(), GameZoneName::Hand);
    table.Drop(card, EarlyBird::Lane());
    EXPECT_TRUE(table.Plays(card));
}

TEST(TooEarly, TheHandStandsStillWhileATurnBegins) {
    EarlyBird table;
    const auto card = table.Give("moss_pup");
    BoardPlayer(table).EndTurn();
    table.Run(1);
    const Vector2 place = card.Point();
    // One card joins the hand as the turn begins, and even so the first one must keep its exact
    // place.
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
        // Overwrites the place on every poll until the turn arrives, so what remains is the last
        // position seen before it.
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

TEST(TooEarly, AFingerReadsTheHandInTheOtherPlayersTurnAlsoWhereItRises) {
    EarlyBird table(true);
    const auto card = table.Give("moss_pup"), next = table.Give("moss_pup");
    BoardPlayer(table).EndTurn();
    const Vector2 rise{0, 40};
    table.Touch(card.Point() - rise, TouchPhase::Began);
    // The steps are 0.2, 0.4 and so on up to 1.0, so the last touch lands exactly on the second
    // card.
    for (int i = 1; i <= 5; i++)
        table.Touch(Lerp(card.Point() - rise, next.Point(), static_cast<float>(i) / 5), TouchPhase::Moved);
    EXPECT_EQ(table.Board().LastInspectionID, next.Uid.Id);
}

}  // namespace
