/*
 * Plays the daily gift calendar through a running game: an account is prepared on the local
 * server, a Shopper starts with its greeting on, and the tests read the calendar's window and what
 * the account holds afterwards. The number of gifts already delivered decides which day is
 * today's, so SetDelivered has to run in Prepare, before the game asks for the calendar. Closing
 * the calendar brings up TargetedSaleWin, which the tests dismiss with Escape before they go on to
 * the store.
 */
#include "collection/cards/DeckCard.h"
#include "engine/ui/Toggle.h"
#include "tests/store/Shopper.h"
#include "tests/support/base/OtherZone.h"

namespace {

// Gives the server's own account by reference, so an assignment to a member changes what the game
// is told next.
LocalServer::Account& AccountOf(TestGame& game) {
    return game.Backend.ChangeAccount(game.Ouid);
}

// So many gifts were delivered this month, none of them today.
void SetDelivered(TestGame& game, int gifts) {
    // sizeof counts the closing zero, hence the minus 1: eight characters such as "2031-05-" are
    // kept and "00" is added. The result stays within the current month but can equal no real
    // date, so today's gift is still open.
    const std::string noDayOfThisMonth = DateTime::UtcNow().ToIsoText().substr(0, sizeof("2031-05-") - 1) + "00";
    AccountOf(game).dailyRewards = {.lastDay = noDayOfThisMonth, .delivered = gifts};
}

}  // namespace

TEST(Calendar, GreetsWithTodaysCardAndTheOfferFollows) {
    // Thirteen delivered gifts make Day14 today's, with 13 claimed indicators before it.
    Shopper game({.IsGreeted = true, .Prepare = [](TestGame& game) { SetDelivered(game, 13); }});
    ASSERT_TRUE(game.See("_rewardPreviewCard"));
    EXPECT_EQ(game.FindAll("_claimedIndicator").size(), 13u);
    EXPECT_TRUE(game.Find("Day14/_activeIndicator"));
    EXPECT_GE(game.Owned().CopiesOf(game.Find("_rewardPreviewCard")->GetComponent<DeckCard>()->GetCardId()).Regular, 1);
    game.Run(2);
    game.Look("Calendar");

    // The second press must not leave the calendar without a chosen day.
    game.Press("Day21");
    game.Press("Day21");
    EXPECT_TRUE(game.Find("Day21")->GetComponent<Toggle>()->IsOn());
    EXPECT_EQ(game.TextOf("_claimButton/Caption"), Localized("loginReward.claimTodays"));
    EXPECT_EQ(game.TextOf("_rewardPreviewText"), Localized("loginReward.mystery.card.description"));
    game.Look("CalendarAhead");
    game.MoveMouse(game.Find("_claimButton"));
    EXPECT_TRUE(game.See("_rewardPreviewCard"));

    game.Press("_claimButton");
    EXPECT_TRUE(game.See("Day14/_claimedIndicator"));
    EXPECT_EQ(game.TextOf("_claimStatusText"), Localized("loginReward.todaysReward"));
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry"));
    EXPECT_TRUE(game.Until([&] { return AccountOf(game).sale.isSeen && !game.Find("DailyRewardsWin"); }));
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Press("_storeBtn"));
    EXPECT_TRUE(game.Reach("StoreState"));
}

TEST(Calendar, NamesTheGoldForWhoHasTheCardBackOfTheDay) {
    Shopper game({.IsGreeted = true, .Prepare = [](TestGame& game) {
                      // Here today's gift is the 27th, a card back that the account is given
                      // beforehand, so 500 gold comes in its place on top of the first 1000.
                      SetDelivered(game, 26);
                      LocalServer::Possessions(game.Backend, game.Ouid).AddItem("cardback", "cardback_tide");
                  }});
    EXPECT_TRUE(game.Read("_rewardPreviewText", Localized("loginReward.gold.description", 500)));
    game.Run(2);
    game.Look("CalendarInGold");
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1000 + 500);
}

TEST(Calendar, AClaimThatFailedIsTriedAgainByTheButton) {
    // The failure is answered once, so the second claim, made by the button, reaches the real
    // handler and brings the 25 gold.
    Shopper game({.IsGreeted = true,
                  .Prepare = [](TestGame& game) { game.AnswerOnce("/DailyRewards/acceptReward", {.Status = 500}); }});
    ASSERT_TRUE(game.See("Day1/_activeIndicator"));
    EXPECT_FALSE(game.TakeErrors().empty());
    game.Press("_buttonConfirm");
    game.Press("_claimButton");
    EXPECT_FALSE(game.See("Day1/_claimedIndicator", 0.5f));
    EXPECT_TRUE(game.Lose("DailyRewardsWin"));
    EXPECT_TRUE(game.HasGold(1000 + 25));
}

TEST(Calendar, BearsTheNameOfItsMonthWhereTheLastOneIsNotOver) {
    // This zone is five hours behind UTC: 01:00 on 1 February is still 20:00 on 31 January there,
    // and a title taken from local time would name January.
    const OtherZone zone("EST5");
    Shopper game({.IsGreeted = true, .Begin = DateTime::FromDate(2027, 2, 1, 1)});
    EXPECT_TRUE(game.Read("DailyRewardsWin/Title/Text", Localized("loginReward.header.February")));
}

TEST(Calendar, BeginsTheNextDayWithoutThatOfTheLastOne) {
    Shopper game({.IsGreeted = true});
    ASSERT_TRUE(game.See("Day1/_activeIndicator"));
    game.Press("_claimButton");
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry"));
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Lose("TargetedSaleWin") && game.Press("_storeBtn") && game.Reach("StoreState"));

    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    game.Run(5);
    game.Press("_backBtn");
    // The wait ends as soon as the window exists, so the next check sees it before the new gift
    // has been shown.
    ASSERT_TRUE(game.Until([] { return Shopper::Find("DailyRewardsWin") != nullptr; }));
    EXPECT_FALSE(game.Find("Day1")) << "Its gift would pass for today's until the new one has come.";
    EXPECT_TRUE(game.See("Day2/_activeIndicator"));
}
