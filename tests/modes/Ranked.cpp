/*
 * Checks how ranked standings are kept and shown, from single stars to the end of a season. The
 * tests write standings or seasons into the backend's account, let the client fetch its profile
 * where it has to know them, and then open the result window or press on from the menu. Some leave
 * the client with an outdated profile on purpose, so the order of the account change and the fetch
 * matters. Others work on the backend's ladder alone or play a match to its end.
 */
#include "base/DateTime.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/RankStandings.h"
#include "services/features/progress/Profile.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/ranks/RankedResultWin.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/Town.h"
#include "tests/support/localserver/Outcome.h"
#include "ui/localisation/LocalizationManager.h"

using namespace Journey;
using namespace LocalServer::Outcome;

namespace {

using Mode = RankedResultWin::DisplayMode;

// Stars count from 0; negative ones lie in the serpent.
struct Standing {
    // A smaller rank is a better one: from {5, 4} to {4, 1} is a rise, and 0 is the top.
    int Rank, Stars;
};

// Brings the client's profile up to date with the backend. A failed assertion here ends only this
// helper, not the test that called it.
void Fetch(TestGame& game) {
    Answer<> fetched;
    game.Services().Profile->Refresh(fetched);
    ASSERT_TRUE(game.Until([&] { return fetched.IsGiven(); }));
}

// Replaces the whole ranked entry with the standing last seen and the present one, and fetches
// before the window opens, since the window moves from the one to the other by the client's
// profile.
void OpenResult(TestGame& game, Mode mode, Standing seen, Standing now) {
    game.Backend.ChangeAccount(game.Ouid).ranks["rankedPvP"] = {
        .rank = now.Rank, .rankStars = now.Stars, .rankSeen = seen.Rank, .rankStarsSeen = seen.Stars};
    Fetch(game);
    WinManager::Instance()->ShowWindow("RankedResultWin", [mode](SceneObject& window) {
        window.GetComponent<RankedResultWin>()->ShowWindow(mode, RankLadders::RankedLadder);
    });
    ASSERT_TRUE(game.See("RankedResultWin"));
}

// Makes the stored season an old one. The match comes first, so there is a standing in that season
// to be wound up.
void EndTheSeason(TestGame& game) {
    LocalServer::RankStandings(game.Backend, game.Ouid).AddMatch("rankedPvP", Won);
    game.Backend.ChangeAccount(game.Ouid).season = "2001-01";
}

bool IsSeasonOver(TestGame& game) {
    return LocalServer::RankStandings(game.Backend, game.Ouid).IsSeasonOver();
}

}  // namespace

TEST(Ranked, TheResultEndsOnThePresentStar) {
    // LitStars is usually Stars + 1: {7, 3} lights 4. In the serpent -1 lights two and -2 lights
    // one. Nine stars light no more than the five that there are. ShowsSerpent is also true for
    // the way out, where the present star is no longer in it.
    struct Case {
        const char* Name;
        Standing Before, Now;
        size_t LitStars;
        bool ShowsSerpent = false;
    };
    const Case cases[] = {
        {"Won", {7, 1}, {7, 3}, 4},
        {"Lost", {10, 3}, {10, 2}, 3},
        {"Risen", {5, 4}, {4, 1}, 2},
        {"IntoSerpent", {3, 0}, {3, -1}, 2, true},
        {"RisenIntoSerpent", {5, 4}, {4, -1}, 2, true},
        {"OutOfSerpent", {1, -1}, {1, 1}, 2, true},
        {"FallenInSerpent", {5, -1}, {6, -2}, 1, true},
        {"TopTier", {1, 4}, {0, 0}, 1},
        {"BeyondAll", {40, 9}, {40, 9}, 5},
    };
    TestGame game;
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Name);
        OpenResult(game, Mode::END_GAME, each.Before, each.Now);
        // The stars are counted after the movement; earlier the old standing could still be lit.
        game.Run(6);
        game.Look(std::string("Rank") + each.Name);
        // A rank beyond the ladder, such as 40, must get the label of the lowest one.
        EXPECT_EQ(
            game.TextOf("_constellationLbl"),
            Localized(Ranks::GetRankLabelText(std::min(each.Now.Rank, RankLadders::Lowest), RankLadders::NoPosition)));
        EXPECT_EQ(game.FindAll("_enabledStar").size(), each.LitStars);
        EXPECT_EQ(game.Find("_theSerpent") != nullptr, each.ShowsSerpent);
        EXPECT_EQ(game.FindAll("_trailFull").size(), 1u);
        EXPECT_EQ(game.Find("_legendRankLbl") != nullptr, each.Now.Rank == 0);
        game.Press("continueBtn");
        ASSERT_TRUE(IsGone(game, "RankedResultWin"));
        // Closing the window has to store the present rank as seen, or the same change would be
        // shown again.
        EXPECT_EQ(game.Backend.AccountOf(game.Ouid).ranks.at("rankedPvP").rankSeen, each.Now.Rank);
    }
}

TEST(Ranked, ANewRankIsCelebrated) {
    TestGame game;
    OpenResult(game, Mode::END_GAME, {5, 4}, {4, 1});
    ASSERT_TRUE(game.Until([&] { return game.Find("Rockets/R0") != nullptr; }));
    EXPECT_EQ(game.TextOf("_constellationLbl"), Localized(Ranks::GetRankLabelText(4, RankLadders::NoPosition)));
    game.TakeStrip("Promotion", 1.8);
    game.Press("continueBtn");
    ASSERT_TRUE(IsGone(game, "RankedResultWin"));

    OpenResult(game, Mode::END_GAME, {4, 0}, {5, 4});
    // A fall from 4 to 5 must bring no rockets. The wait gives them time to appear, if they were
    // going to.
    game.Run(4);
    EXPECT_FALSE(game.Find("Rockets/R0"));
}

TEST(Ranked, TheSeasonsCardIsShownInItsLastDays) {
    TestGame game({.Begin = DateTime::FromDate(2027, 1, 30, 12)});
    OpenResult(game, Mode::PROFILE, {6, 2}, {6, 2});
    game.Run(2);
    game.Look("RankInProfile");
    game.Press("_rewardCardSmall");
    ASSERT_TRUE(game.See("SeasonRewardWin/_deckCard"));
    game.Run(2);
    game.Look("SeasonReward");
    Escape(game);
    ASSERT_TRUE(IsGone(game, "SeasonRewardWin"));
    game.Press("closeBtn");
    EXPECT_TRUE(IsGone(game, "RankedResultWin"));
}

TEST(Ranked, TheCalendarGoesWithTheSeason) {
    // Begins one minute before the month ends. The 60 seconds below lead into February, when the
    // calendar must go while the window stays open.
    TestGame game({.Begin = DateTime::FromDate(2027, 1, 31, 23, 59)});
    OpenResult(game, Mode::PROFILE, {6, 2}, {6, 2});
    EXPECT_TRUE(game.See("RankedResultWin/Season"));
    game.Run(60);
    EXPECT_TRUE(game.Find("RankedResultWin") && !game.Find("RankedResultWin/Season"));
}

TEST(Ranked, WhoHasNotPlayedIsToldHowToEarnTheSeasonsCard) {
    // Covers a player without any standing and one whose rank 7 is marked as resting. Both must
    // read the same help.
    for (bool hasOlderRank : {false, true}) {
        SCOPED_TRACE(hasOlderRank);
        TestGame game({.Begin = DateTime::FromDate(2027, 1, 30, 12), .Prepare = [=](TestGame& early) {
                           if (hasOlderRank)
                               early.Backend.ChangeAccount(early.Ouid).ranks["rankedPvP"] = {
                                   .rank = 7, .rankSeen = 7, .isResting = true};
                       }});
        PressAll(game, {"_profileBtn", "_rankedPlayWidget", "_rewardCardSmall"});
        ASSERT_TRUE(game.See("SeasonRewardWin"));
        EXPECT_EQ(game.TextOf("SeasonRewardWin/Help"), Localized("ranked.season.oneMatch"));
        game.Run(2);
        game.Look("SeasonRewardToEarn");
        Escape(game);
        // The parts run from left to right and stop at the first failure, so closeBtn is pressed
        // only when the reward window has gone.
        EXPECT_TRUE(IsGone(game, "SeasonRewardWin") && game.Press("closeBtn") && IsGone(game, "RankedResultWin"));
    }
}

TEST(Ranked, ARequestAfterTheSeasonFliesToTheConstellationFirst) {
    TestGame game;
    // A win on both ladders gives both a season to end, so the titles come one after the other:
    // ranked first, then the arena.
    for (const char* ladder : {"rankedPvP", "versusArenaV2"})
        LocalServer::RankStandings(game.Backend, game.Ouid).AddMatch(ladder, Won);
    Fetch(game);
    // The client's profile is of the old season.
    game.Backend.ChangeAccount(game.Ouid).season = "2001-01";
    // The next profile call gets no answer within the test, as its delay is 1e9. The flight must
    // therefore start without waiting for a fresh profile.
    game.AnswerOnce("/Profile/fetch", {.Status = 0, .Delay = 1e9});
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.See("SeasonRollover"));
    game.TakeStrip("SeasonFlight", 3);
    ASSERT_TRUE(game.See("TitleWin"));
    game.Look("SeasonEnd");
    EXPECT_FALSE(HasDialog());
    EXPECT_EQ(game.TextOf("SeasonLbl"), Localized("ranked.season.over"));
    game.PressAt(game.Find("ClickAnywhereWin"));
    ASSERT_TRUE(game.Until([&] { return game.TextOf("SeasonLbl") == Localized("ranked.season.over.arena"); }));
    game.Run(1);
    game.Look("ArenaSeasonEnd");
    game.PressAt(game.Find("ClickAnywhereWin"));
    // The card and the number of copies are read before the rewards are taken, as the last check
    // expects exactly one more.
    const int32_t card = game.Services().Profile->ProfileDescription().seasonRollovers->at(0).pendingCardTypeHash;
    const LocalServer::Possessions owned(game.Backend, game.Ouid);
    const int64_t copiesBefore = owned.CopiesOf(card).Regular;
    TakeRewards(game);
    EXPECT_TRUE(PressOnUntil(game, "PlayWins/_playBtn")) << "The match that she had asked for is still to be played.";
    EXPECT_EQ(owned.CopiesOf(card).Regular, copiesBefore + 1);
}

TEST(Ranked, ASeasonThatCannotEndDoesNotKeepThePlayerFromTheMenu) {
    TestGame game;
    EndTheSeason(game);
    Fetch(game);
    // Only the first attempt is refused. The one that the menu makes later reaches the backend and
    // ends the season.
    game.AnswerOnce("/Profile/doSeasonRollover", {.Body = R"({"resultCode": 5})"});
    WinManager::Instance()->TriggerSeasonRollover();
    ASSERT_TRUE(game.See("TitleWin"));
    game.PressAt(game.Find("ClickAnywhereWin"));
    EXPECT_TRUE(IsHome(game));
    EXPECT_TRUE(game.Until([&] { return !IsSeasonOver(game); })) << "The menu ends it without a show.";
}

TEST(Ranked, TheBackendsLadderHasBonusStarsASerpentAndATop) {
    TestGame game;
    LocalServer::RankStandings ranks(game.Backend, game.Ouid);
    // Adds matches with one result and returns rank and stars. The standing carries over from call
    // to call, so the expectations below depend on their order.
    auto play = [&](int matches, bool isWon) {
        while (matches-- > 0)
            ranks.AddMatch("rankedPvP", isWon);
        const JsonValue standing = ranks.Describe().Items().at(0);
        return std::pair<int, int>(standing["rank"].AsInt(), standing["rankStars"].AsInt());
    };
    EXPECT_EQ(play(2, Lost), std::pair(12, 0));
    // Three wins give four stars, 1 + 1 + 2, as the third in a row earns a bonus. Three more at
    // two each make ten in all, which is two ranks of five: from 12 to 10 with 0 stars.
    EXPECT_EQ(play(3, Won), std::pair(12, 4));
    EXPECT_EQ(play(3, Won), std::pair(10, 0));
    // Five losses stop at -2, the end of the serpent, and don't cost the rank.
    EXPECT_EQ(play(5, Lost), std::pair(10, -2));
    // Forty wins are far more than the climb needs, so rank 0 with 4 stars is where it ends.
    EXPECT_EQ(play(40, Won), std::pair(0, 4));
    // Whoever stood there in an earlier season and has not been back is in nobody's way.
    game.Backend.ChangeAccount("before") = {.ranks = {{"rankedPvP", {.rank = 0, .wins = 999}}}, .season = "2001-01"};
    const JsonValue legend = ranks.Describe().Items().at(1);
    EXPECT_EQ(legend["ratingMode"].AsText(), "legend");
    EXPECT_EQ(legend["rank"].AsInt(), 1);
}

TEST(Ranked, AStarIsShownAlthoughItsCallWasLostOnce) {
    TestGame game;
    const std::string tom = game.AddPlayer("Tom");
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "Ranked", "PlayWins/_playBtn"});
    Join(game, tom, MatchMode::VersusBattle);
    ASSERT_TRUE(game.See("[GameBoard]"));
    // Set only once the board is there, so that the lost call is one that follows. The client has
    // to ask again to learn of the star.
    game.AnswerOnce("/Profile/fetch", {.Status = 0, .Delay = 1e9});
    ComeAndConcede(game, tom);
    ASSERT_TRUE(game.See("_clickAnywhereLbl", 60));
    game.Press("_clickAnywhereBtn");
    ASSERT_TRUE(game.See("RankedResultWin/continueBtn"));
    game.Run(5);
    EXPECT_EQ(game.FindAll("_enabledStar").size(), 2u);
}

TEST(Ranked, AChallengeThatWasCancelledTakesNothingFromTheMatchBefore) {
    Town game;
    game.AddFriend("Ben");
    // The friend was added after the game had begun, so the client's lists have to be refreshed
    // before he can be challenged.
    FriendsServiceUtilities::RefreshLists();
    const std::string tom = game.AddPlayer("Tom");
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "Ranked", "PlayWins/_playBtn"});
    Join(game, tom, MatchMode::VersusBattle);
    ASSERT_TRUE(game.See("[GameBoard]"));
    ComeAndConcede(game, tom);
    ASSERT_TRUE(game.See("_clickAnywhereLbl", 60));
    // The challenge is made and cancelled while the end of the ranked match is still open.
    // Clicking on must then still show the ranked result.
    PressAll(game, {"_friendsBtn", "_playMatchBtn", "_buttonConfirm", "Panel/_playBtn", "_cancelSearchBtn",
                    "_clickAnywhereBtn", "RankedResultWin/continueBtn"});
    EXPECT_TRUE(IsHome(game)) << "The last choice of a deck was for the challenge.";
}
