/*
 * Checks what a player receives as gifts: from the calendar of daily rewards, from bundles waiting
 * as rewards, from the welcome sale and from the end of a season. The tests move the test clock to
 * a chosen day, open or list what the backend then offers, and claim what waits. What they compare
 * is the player's possessions and the JSON answers. Clock and possessions carry over from one
 * round of a loop to the next, and several tests need that to see a gift come a second time.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/MurmurHash3.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"
#include "tests/localserver/LocalTown.h"
#include "tests/support/localserver/Outcome.h"

using LocalServer::Currency;
using LocalServer::Possessions;

namespace {

class Gifts : public LocalTown, public testing::Test {
protected:
    // So many days after the first of next month, at noon.
    void GoToDay(int day) {
        const DateTime now = DateTime::UtcNow();
        // Adding 32 minus the day always lands in the next month, whatever the length of this one:
        // from 15 January 17 days lead to 1 February, from 15 February to 4 March, or 3 March in a
        // leap year. Only the year and month of the result are used, so day 0 is the first and day
        // 20 the 21st.
        const DateTime next = now.AddDays(32 - now.Day());
        DateTime::AdvanceForTest(DateTime::FromDate(next.Year(), next.Month(), 1, 12).AddDays(day) - now);
    }
    JsonValue OpenToday() { return Call(Mia, EndpointType::DailyRewards, "acceptReward", {})["result"]; }
    std::string NameOfDay(size_t day) {
        return Call(Mia, EndpointType::DailyRewards, "list", {})["rewards"][day - 1]["displayKey"].AsText();
    }
    // Accepts the parts one at a time, in the order of the list taken at the start. Claimed
    // therefore holds the answer for the last part alone, and keeps its former value when nothing
    // was waiting.
    void ClaimAll() {
        const JsonValue waiting = Call(Mia, EndpointType::Rewards, "list", {})["rewards"];
        for (const JsonValue& reward : waiting.Items()) {
            for (const JsonValue& part : reward["rewardPasses"].Items()) {
                const JsonValue id =
                    JsonValue().Set("rewardId", reward["rewardId"]).Set("passIndex", part["rewardPassIndex"]);
                Claimed = Call(Mia, EndpointType::Rewards, "acceptReward",
                               JsonValue().Set("rewards", JsonValue::List{id}))["results"][0];
            }
        }
    }
    int64_t CopiesOf(const char* card) { return Owned.CopiesOf(MurmurHash3::Hash(card)).Total(); }

    // Backend and Mia belong to the base LocalTown, which is built before the members here, so
    // both are ready to be used.
    Possessions Owned{Backend, Mia};
    JsonValue Claimed;
};

}  // namespace

TEST_F(Gifts, OfTheDayAreGoldForWhoHasThemAlready) {
    constexpr int TitleDay = 19, CardBackDay = 27, LastDay = 28;
    GoToDay(0);
    EXPECT_EQ(NameOfDay(TitleDay), "Title");
    for (int day = 1; day <= LastDay; day++) {
        if (day == CardBackDay)
            Owned.AddItem("cardback", "cardback_tide", LocalServer::ItemOrigin::Bought);
        // The name is read before the gift is opened and again afterwards, since opening it makes
        // the player an owner and must not turn that day's entry into gold.
        const std::string name = NameOfDay(static_cast<size_t>(day));
        const JsonValue gift = OpenToday();
        EXPECT_EQ(name == "GoldBag", gift["gold"].AsInt() > 0) << day;
        EXPECT_EQ(NameOfDay(static_cast<size_t>(day)), name) << day;
        if (day == CardBackDay)
            EXPECT_EQ(gift["gold"].AsInt(), LocalServer::Bundles::CardBackPrice);
        DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    }
    // The title of day 19 was received in the month just played, so in the next one the same day
    // shows gold instead.
    GoToDay(0);
    EXPECT_EQ(NameOfDay(TitleDay), "GoldBag");
}

TEST_F(Gifts, AsRewardsAreGoldForWhoHasThemAlready) {
    // The first round gives the title itself and no gold. The second adds the same bundle for a
    // player who now has it, so it brings 100 gold and no item.
    for (int64_t gold : {0, 100}) {
        LocalServer::PendingRewards::Add(Backend, Mia, LocalServer::PendingRewards::Source::Campaign,
                                         {{.bundleKey = "title_lamp_bearer"}});
        const int64_t before = Owned.Amount(Currency::gold);
        ClaimAll();
        EXPECT_EQ(Claimed["gold"].AsInt(), gold);
        EXPECT_EQ(Owned.Amount(Currency::gold), before + gold);
        EXPECT_EQ(Claimed["items"].Size(), gold > 0 ? 0u : 1u);
    }
}

TEST_F(Gifts, TheWelcomeTrunkHasGoldInPlaceOfWhatIsOwned) {
    auto countItems = [this] {
        const JsonValue sale = Call(Mia, EndpointType::Shop, "fetchCatalog", {})["catalog"]["activeTargetedSale"];
        return std::ranges::count_if(sale["catalogContents"].Items(),
                                     [](const JsonValue& content) { return content.Has("GenericInventoryCategory"); });
    };
    EXPECT_EQ(countItems(), 2);
    Owned.AddItem("title", "title_patient_one");
    Owned.AddItem("cardback", "cardback_oak");
    EXPECT_EQ(countItems(), 0);
    // The player starts with 1000 gold and pays 900, then gets 50, 500 and 100 back, which leaves
    // 750.
    EXPECT_EQ(ResultOf(Mia, EndpointType::Shop, "purchaseWithGold",
                       JsonValue().Set("offerId", "sale_welcome").Set("count", 1)),
              ResultCode::Ok);
    // The price, the gold in the trunk, and what the card back and the title are worth.
    EXPECT_EQ(Owned.Amount(Currency::gold), StartingGold - 900 + 50 + 500 + 100);
}

TEST_F(Gifts, OfLanternNightComeOnce) {
    for (int month = 0; month < 2; month++) {
        GoToDay(20);
        OpenToday();
        ClaimAll();
        // None before the last day of the first month, one copy in the second: the goose is still
        // there, and the 21st has not added another.
        EXPECT_EQ(CopiesOf("prize_goose"), month);
        // The last day of the month.
        GoToDay(0);
        // From the 21st, the first of the following month less one day is the last day of the same
        // month, whether it has 28 days or 31. The backend is not called between the two moves.
        DateTime::AdvanceForTest(TimeSpan::FromDays(-1));
        OpenToday();
        ClaimAll();
        EXPECT_EQ(CopiesOf("prize_goose"), 1);
        EXPECT_EQ(CopiesOf("festive_coal_scrapper"), 1);
    }
}

TEST_F(Gifts, OfASeasonAreForWhoeverHasPlayedInIt) {
    using Ladders = std::vector<std::string>;
    const struct {
        Ladders Played;
        bool HasCard, HasTickets;
    } seasons[] = {{{"rankedPvP", "versusArenaV2"}, true, true}, {{}, false, false}, {{"versusArenaV2"}, false, true}};
    for (const auto& [played, hasCard, hasTickets] : seasons) {
        // The matches must be entered before the clock moves on, so that they belong to the season
        // that the rollover closes.
        for (const std::string& ladder : played)
            LocalServer::RankStandings(Backend, Mia).AddMatch(ladder, LocalServer::Outcome::Won);
        GoToDay(0);
        Call(Mia, EndpointType::Profile, "doSeasonRollover", {});
        const std::string rewards = Call(Mia, EndpointType::Rewards, "list", {}).Write();
        EXPECT_EQ(rewards.find("card_") != std::string::npos, hasCard) << rewards;
        EXPECT_EQ(rewards.find("tickets") != std::string::npos, hasTickets) << rewards;
        EXPECT_EQ(rewards.find("gold") != std::string::npos, !played.empty()) << rewards;
        // Empties the list, or the text search of the next season would still find the rewards of
        // this one.
        ClaimAll();
    }
}

TEST_F(Gifts, OfRankedSeasonsAreTheirOwnCardUntilThereIsEnoughOfIt) {
    Owned.AddCards(MurmurHash3::Hash("champion_ox"), 1, true);
    // The copies go from 1 to 2 and then 3, and stay at 3 for the remaining seasons. A lost match
    // is enough to earn the card.
    for (int season = 1; season <= 5; season++) {
        LocalServer::RankStandings(Backend, Mia).AddMatch("rankedPvP", LocalServer::Outcome::Lost);
        const JsonValue announced = Call(Mia, EndpointType::Profile, "fetch", {})["profile"]["seasonRollovers"][0];
        // Fetched before the month turns, this tells which card the running season will bring.
        // With one copy at the start it is the ox in seasons 1 and 2, and another card once three
        // are owned.
        EXPECT_EQ(announced["pendingCardTypeHash"].AsInt() == MurmurHash3::Hash("champion_ox"), season <= 2);
        GoToDay(0);
        Call(Mia, EndpointType::Profile, "doSeasonRollover", {});
        ClaimAll();
        // A deck holds three.
        EXPECT_EQ(CopiesOf("champion_ox"), std::min(1 + season, 3));
    }
}
