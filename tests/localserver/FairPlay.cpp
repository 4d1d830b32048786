/*
 * Tests that the backend keeps matches, events, decks, watching and the computer's strength to
 * their rules, whatever a client asks for. Many tests make calls as Mia or Ben, with Ask for a
 * match and Call or ResultOf for the rest, and check the code that comes back. Asking alone pairs
 * nobody: Backend.Update makes the match, and then "rejoin" gives the seat from which a Visitor
 * joins the host. Other tests write straight into an account or call the server's classes, to
 * reach a rank or a number of wins without playing.
 */
#include <set>

#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "config/GameManager.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/ArenaOffers.h"
#include "localserver/matches/EventDeckRules.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/MatchPlayers.h"
#include "localserver/progress/MatchStats.h"
#include "localserver/social/Relations.h"
#include "rules/host/PlayerSetup.h"
#include "tests/localserver/LocalTown.h"
#include "tests/support/localserver/Outcome.h"

using enum MatchMode;
using enum MatchType;

namespace {

// Every test gets a town of its own, so changes to accounts end with it. The content and the
// GameManager are shared by all of them, so a change there has to be undone.
class FairPlay : public LocalTown, public testing::Test {
protected:
    // A week's event begins on Monday.
    static void GoToMonday() { DateTime::AdvanceForTest(DateTime::FromDate(2027, 1, 4) - DateTime::UtcNow()); }
    // For it players build a deck, also of cards that they don't own.
    void BeginEventWithOwnDecks() { LocalServer::EventRuns::ChooseKind(Backend, "lanterns"); }
    // Others may watch whose client has told what the player is doing, and forbids nothing.
    void AllowWatching(const std::string& ouid) { Backend.Presences[ouid] = {}; }
};

}  // namespace

TEST_F(FairPlay, TheLadderIsClimbedAgainstRivalsOnly) {
    // The table pairs a type with a mode. VersusBattle is the ladder: with Multi it is allowed,
    // with Solo it would be climbed against the computer. A campaign is no match between two
    // players, so Multi is refused for it.
    const struct {
        MatchType Type;
        MatchMode Mode;
        bool IsAllowed;
    } cases[] = {{Solo, PracticeBattle, true}, {Multi, PracticeBattle, true},
                 {Multi, VersusBattle, true},  {Solo, VersusBattle, false},
                 {Solo, None, true},           {Multi, Campaign, false}};
    for (const auto& [type, mode, isAllowed] : cases)
        EXPECT_EQ(Ask(Mia, type, mode) == ResultCode::Ok, isAllowed) << ToString(type) << " " << ToString(mode);
}

TEST_F(FairPlay, AnEventAgainstTheComputerIsPlayedAgainstNobodyElse) {
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"];
    const JsonValue entry = JsonValue().Set("eventId", event["eventId"]).Set("purchaseType", "gold");
    EXPECT_EQ(ResultOf(Mia, EndpointType::Events, "purchaseEvent", entry), ResultCode::Ok);
    // An event of this kind brings its own decks, and one has to be selected before a match.
    Call(Mia, EndpointType::Events, "selectExplicitDeck",
         JsonValue().Set("eventId", event["eventId"]).Set("deckTypeHash", event["explicitDecks"][size_t{0}]));
    EXPECT_EQ(Ask(Mia, Multi, EventBattle), ResultCode::BadParameters);
    EXPECT_EQ(Ask(Mia, Solo, EventBattle), ResultCode::Ok);
}

TEST_F(FairPlay, NobodyChoosesTheirRival) {
    // On the ladder, an event that the client names counts for nothing.
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle, JsonValue().Set("eventId", 7)), ResultCode::Ok);
    EXPECT_EQ(Ask(Ben, Multi, VersusBattle), ResultCode::Ok);
    // The two meet although only one of the requests names event 7; if it counted, they would not
    // fit together and Mia would have no seat.
    Backend.Update();
    EXPECT_FALSE(Call(Mia, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"].IsNull());
}

TEST_F(FairPlay, AtTheTopBothSeeTheirPlaces) {
    // Rank 0 is the top, where places go by wins: Ben's 9 make him first and Mia's 5 second.
    Backend.ChangeAccount(Mia).ranks["rankedPvP"] = {.rank = 0, .wins = 5};
    Backend.ChangeAccount(Ben).ranks["rankedPvP"] = {.rank = 0, .wins = 9};
    for (const std::string& ouid : {Mia, Ben})
        EXPECT_EQ(Ask(ouid, Multi, VersusBattle), ResultCode::Ok);
    Backend.Update();
    auto seat = [this](const std::string& ouid) {
        return Call(ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"];
    };
    Visitor mia(seat(Mia)), ben(seat(Ben));
    // The intro is there only once the match has begun, which needs both players and an Update in
    // each round.
    ASSERT_TRUE(Client.RunUntil([&] {
        Backend.Update();
        return mia.HasBegun() && ben.HasBegun();
    }));
    for (const CcgRpc::HistoryPlayerDescription& player : mia.Intro.match_intro_players())
        EXPECT_EQ(player.legendrank(), player.player_name() == "Ben" ? 1 : 2);
}

TEST_F(FairPlay, CardsOfOthersArePlayedOnlyWhereTheyAreAllowed) {
    BeginEventWithOwnDecks();
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"]["eventId"];
    // Entering the event creates the deck to build, so its id is fetched again only after this.
    EXPECT_EQ(ResultOf(Mia, EndpointType::Events, "purchaseEvent",
                       JsonValue().Set("eventId", event).Set("purchaseType", "gold")),
              ResultCode::Ok);
    const JsonValue deckId = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"]["builtDeckId"];
    constexpr int64_t Copies = 2;
    // Two copies of each card, so half as many kinds as the least number of cards fill the deck.
    constexpr size_t Kinds = LocalServer::EventDeckRules::LeastCards / Copies;
    JsonValue cards{JsonValue::List()};
    for (const Ptr<CardSet>& set : LocalServer::Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            const bool isPlain = std::ranges::count(card->Subtypes, CardSubtype::Neutral) > 0;
            // Takes neutral cards that may be in a deck twice and that the event allows; whether
            // Mia owns them is not asked.
            if (isPlain && card->MaxCopies >= Copies && cards.Size() < Kinds &&
                LocalServer::EventDeckRules::Allow(*card))
                cards.Append(JsonValue().Set("typeHash", card->ResourceId.Id).Set("numRegular", Copies));
        }
    }
    EXPECT_EQ(ResultOf(Mia, EndpointType::Inventory, "saveDeck_v2", JsonValue().Set("id", deckId).Set("cards", cards)),
              ResultCode::Ok);
    EXPECT_EQ(Ask(Mia, Solo, EventBattle), ResultCode::Ok);
    // The same deck that has just passed in the event fails on the ladder, and deck 0 doesn't
    // exist at all.
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle, JsonValue().Set("deckId", deckId)), ResultCode::MatchDeckInvalid);
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle, JsonValue().Set("deckId", 0)), ResultCode::MatchDeckNotFound);
    // Naming a story that brings a deck doesn't help.
    const JsonValue story = JsonValue().Set("scenarioName", "first_lesson");
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle, JsonValue().Set("deckId", 0).Set("campaignData", story)),
              ResultCode::MatchDeckNotFound);
}

TEST_F(FairPlay, CardsOfADeckThatThePlayerDoesNotOwnStayOutOfTheMatch) {
    const int32_t ox = UniqueResourceId::FromName("champion_ox").Id;
    LocalServer::PlayerDecks decks(Backend, Mia);
    JsonValue deck = decks.Describe()[0];
    // A client may name a card more than once.
    for (int copy = 0; copy < 3; copy++)
        deck.Member("cards").Append(JsonValue().Set("typeHash", ox).Set("numRegular", 1));
    // Saving accepts a card that isn't owned; it is left out only when the deck is made ready for
    // a match.
    ASSERT_TRUE(decks.Save(deck));
    const auto request = LocalServer::MatchRequest::Read(
        JsonValue().Set("matchMode", static_cast<int>(PracticeBattle)).Set("deckId", deck["id"]));
    // Adds 0 copies, then 1, so Mia owns 0 and then 1, and the match gets exactly as many of the
    // three that the deck names.
    for (int owned : {0, 1}) {
        LocalServer::Possessions(Backend, Mia).AddCards(ox, owned);
        const auto played = LocalServer::MatchPlayers::FindDeck(Backend, Mia, *request);
        ASSERT_TRUE(played && played->IsValid);
        const auto player = LocalServer::MatchPlayers::Describe(Backend, Mia, played->Deck);
        EXPECT_EQ(std::ranges::count(player->deck(), ox), owned);
    }
}

TEST_F(FairPlay, ACardThatIsWithdrawnLeavesItsDecksUntilItIsBack) {
    const LocalServer::PlayerDecks decks(Backend, Mia);
    const JsonValue before = decks.Describe()[0];
    const auto id = static_cast<int32_t>(before["cards"][size_t{0}]["typeHash"].AsInt());
    const Ptr<Card> card = LocalServer::Content().FindCardById(id);
    // The card belongs to the shared content, so it is put back before the checks; a check that
    // ended the test in between would leave it withdrawn for others.
    card->Production = false;
    const JsonValue without = decks.Describe()[0];
    const LocalServer::StoredDeck played = decks.PlayablePartOf(*decks.Find(before["id"].AsInt()));
    card->Production = true;
    EXPECT_EQ(without["cards"].Size(), before["cards"].Size() - 1);
    EXPECT_FALSE(without["isValid"].AsBool()) << "The deck had no card too many.";
    EXPECT_FALSE(Lists::Contains(played.cards, id, &LocalServer::DeckLine::typeHash));
    // The stored deck was never changed; only its description left the card out.
    EXPECT_EQ(decks.Describe()[0], before);
}

TEST_F(FairPlay, WhatAnUpdateForbidsInEventsLeavesOnlyTheirDecks) {
    LocalServer::PlayerDecks decks(Backend, Mia);
    // Makes a deck for event 1 beside the ordinary ones, so the loop below writes the same two
    // cards into both kinds.
    decks.AddForEvent(1);
    const int32_t forbidden = UniqueResourceId::FromName("kettle_ram").Id;
    const int32_t allowed = UniqueResourceId::FromName("lantern_dance").Id;
    for (LocalServer::StoredDeck& deck : *Backend.ChangeAccount(Mia).decks)
        deck.cards = {{.typeHash = forbidden, .numRegular = 1}, {.typeHash = allowed, .numRegular = 1}};
    const JsonValue described = decks.Describe();
    for (const JsonValue& deck : described.Items()) {
        const bool isForEvent = deck["eventId"].AsInt() != 0;
        // An event's deck loses the forbidden first card, which moves the allowed one from place 1
        // to 0; the other decks keep both.
        EXPECT_EQ(deck["cards"].Size(), isForEvent ? 1u : 2u);
        EXPECT_EQ(deck["cards"][isForEvent ? 0 : 1]["typeHash"].AsInt(), allowed);
    }
}

TEST_F(FairPlay, AnOrdinaryDeckDoesNotPassForTheEvents) {
    BeginEventWithOwnDecks();
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"]["eventId"];
    const JsonValue entry = JsonValue().Set("eventId", event).Set("purchaseType", "gold");
    EXPECT_EQ(ResultOf(Mia, EndpointType::Events, "purchaseEvent", entry), ResultCode::Ok);
    EXPECT_TRUE(LocalServer::EventRuns::FindDeck(Backend, Mia));
    LocalServer::PlayerDecks decks(Backend, Mia);
    const int64_t built = Backend.AccountOf(Mia).event.builtDeckId;
    EXPECT_TRUE(decks.Remove(built));
    const std::optional<int64_t> own = decks.Add("Mine");
    ASSERT_TRUE(own && *own > built) << "A late call for the old deck would reach the new one.";
    // Accounts of earlier builds may have one with the number of the event's.
    Backend.ChangeAccount(Mia).event.builtDeckId = *own;
    // The number fits, yet the deck wasn't made for the event, and so it isn't found.
    EXPECT_FALSE(LocalServer::EventRuns::FindDeck(Backend, Mia));
}

TEST_F(FairPlay, OnlyWhatIsAMatchCanBeAskedFor) {
    // A real place in the first story, so that mode 1 is refused for its match and not for an
    // unknown place.
    const JsonValue story = Call(Mia, EndpointType::Campaigns, "list", {})["campaignDatas"][size_t{0}];
    const JsonValue place = story["actData"][size_t{0}]["chapterData"][size_t{0}]["chapterEventData"][size_t{0}];
    // Without a name, which fits no match of the event.
    const JsonValue campaign = JsonValue().Set("chapterEventId", place["chapterEventId"]).Set("scenarioName", "");
    // Type 0 is Solo, and 2 Multi; mode 1 is Campaign, 4 PracticeBattle and 5 VersusBattle.
    const struct {
        // JsonValue and not the enums, so that a case can hold what a client might write: nothing,
        // a number with a decimal point, a text or a number too large.
        JsonValue Type, Mode;
        ResultCode Result;
    } cases[] = {{0, 4, ResultCode::Ok},
                 {{}, 4, ResultCode::Ok},
                 {0, 1, ResultCode::BadParameters},
                 {0, 1 + (int64_t{1} << 32), ResultCode::BadParameters},
                 {2, 5.0, ResultCode::BadParameters},
                 {2, "5", ResultCode::BadParameters},
                 {2, 7, ResultCode::BadParameters},
                 {-1, 4, ResultCode::BadParameters}};
    // 1 + 2^32 is 4294967297, whose lower 32 bits are 1; cut to an int it would pass for Campaign.
    // 5.0 and "5" are refused because a mode has to be a whole number in the JSON itself. An empty
    // type is accepted.
    for (const auto& [type, mode, result] : cases) {
        const JsonValue id = Call(Mia, EndpointType::Matching, "reserve", {})["requestId"];
        const JsonValue request = JsonValue()
                                      .Set("requestId", id)
                                      .Set("deckId", 1)
                                      .Set("matchType", type)
                                      .Set("matchMode", mode)
                                      .Set("campaignData", campaign);
        EXPECT_EQ(ResultOf(Mia, EndpointType::Matching, "add", request), result) << request.Write();
    }
}

TEST_F(FairPlay, WhoWasSentAwayStaysAwayUnderAnyName) {
    const std::string cleo = BackendCalls::AddPlayer(Backend, "Cleo");
    LocalServer::Relations(Backend).Add(LocalServer::Relations::Kind::Friend, cleo, Mia);
    AllowWatching(Mia);
    EXPECT_EQ(Ask(Mia, Solo, PracticeBattle), ResultCode::Ok);
    Backend.Update();
    Visitor mia(Call(Mia, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]);
    // Each round updates the backend and plays Mia's side before it asks isSo, whose answer the
    // comma passes on. Without mia.Play her side would stand still while the watcher waits.
    auto until = [&](auto isSo) { return Client.RunUntil([&] { return Backend.Update(), mia.Play(), isSo(); }); };
    auto watch = [&] {
        const JsonValue seat = JsonValue().Set("friendOuid", Mia).Set("requestId", "1");
        // Calls itself by no name of the town.
        return Visitor(Call(cleo, EndpointType::Matching, "spectate", seat)["gameReadyPlayerClient"], "spectatorId");
    };
    Visitor first = watch();
    auto isAnswered = [&](Visitor& watcher) {
        return until([&] { return watcher.Play(), !watcher.Welcomes.empty(); });
    };
    ASSERT_TRUE(isAnswered(first));
    // The host is told her name in the town, though her visitor gave another.
    mia.SendAway("Cleo");
    ASSERT_TRUE(until([&] { return first.Play(), first.IsSentAway; }));
    Visitor second = watch();
    ASSERT_TRUE(isAnswered(second));
    // The backend still gives a seat; it is the host that turns her away at the welcome.
    EXPECT_EQ(second.Welcomes[0]->reject_reason(), CcgRpc::REJECT_KICKED);
}

TEST_F(FairPlay, AnEventsPlacesStayOnceItsLastMatchIsOver) {
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"];
    const JsonValue entry = JsonValue().Set("eventId", event["eventId"]).Set("purchaseType", "gold");
    for (const std::string& ouid : {Mia, Ben}) {
        EXPECT_EQ(ResultOf(ouid, EndpointType::Events, "purchaseEvent", entry), ResultCode::Ok);
        LocalServer::EventRuns::AddMatch(Backend, ouid, LocalServer::Outcome::Lost);
    }
    DateTime::AdvanceForTest(TimeSpan::FromDays(7));
    // Began while the event was on.
    LocalServer::EventRuns::AddMatch(Backend, Mia, LocalServer::Outcome::Won);
    auto rank = [&](const std::string& ouid) {
        return Call(ouid, EndpointType::Events, "getEventLeaderboardRank", entry)["ranking"].AsInt();
    };
    // Mia now has one win and one loss, so her place has a smaller number than Ben's.
    const int64_t before = rank(Ben);
    EXPECT_GT(before, rank(Mia));
    EXPECT_EQ(ResultOf(Mia, EndpointType::Events, "finalizeEvent", entry), ResultCode::Ok);
    // Had finalizing taken Mia off the list, Ben would have moved up.
    EXPECT_EQ(rank(Ben), before);
}

TEST_F(FairPlay, InventedRivalsPlayAllWeek) {
    // The week has to be fresh, as the count is expected to start at 0.
    GoToMonday();
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"]["eventId"];
    auto countMatches = [&] {
        const JsonValue page = Call(Mia, EndpointType::Events, "getEventLeaderboard",
                                    JsonValue().Set("eventId", event).Set("pageSize", 100));
        int64_t matches = 0;
        for (const JsonValue& entry : page["list"].Items())
            matches += entry["wins"].AsInt() + entry["losses"].AsInt();
        return matches;
    };
    EXPECT_EQ(countMatches(), 0);
    for (int64_t before = 0, day = 1; day < 7; day++) {
        DateTime::AdvanceForTest(TimeSpan::FromDays(1));
        // The exchange yields the sum of the day before and keeps today's for the next round.
        EXPECT_GT(countMatches(), std::exchange(before, countMatches())) << "on day " << day;
    }
}

TEST_F(FairPlay, WhoHasOnlyLostWinsNothingInAnEvent) {
    GoToMonday();
    const JsonValue event = Call(Mia, EndpointType::Events, "fetch", {})["eventDescription"]["eventId"];
    Call(Mia, EndpointType::Events, "purchaseEvent", JsonValue().Set("eventId", event).Set("purchaseType", "gold"));
    LocalServer::EventRuns::AddMatch(Backend, Mia, LocalServer::Outcome::Lost);
    DateTime::AdvanceForTest(TimeSpan::FromDays(7));
    EXPECT_EQ(ResultOf(Mia, EndpointType::Events, "finalizeEvent", JsonValue().Set("eventId", event)), ResultCode::Ok);
    EXPECT_TRUE(Backend.AccountOf(Mia).rewards.empty());
}

TEST_F(FairPlay, NobodyWatchesTheOpponent) {
    LocalServer::Relations(Backend).Add(LocalServer::Relations::Kind::Friend, Mia, Ben);
    AllowWatching(Mia);
    EXPECT_EQ(Ask(Mia, Challenge, None, JsonValue().Set("friendOuid", Ben)), ResultCode::Ok);
    EXPECT_EQ(Ask(Ben, Challenge, None, JsonValue().Set("friendOuid", Mia)), ResultCode::Ok);
    const JsonValue seat = JsonValue().Set("friendOuid", Mia).Set("requestId", "1");
    // Both challenges are in, but there is no match until the Update, so Ben may still ask for a
    // seat. The same call after it comes from Mia's opponent.
    EXPECT_EQ(ResultOf(Ben, EndpointType::Matching, "spectate", seat), ResultCode::Ok);
    Backend.Update();
    EXPECT_EQ(ResultOf(Ben, EndpointType::Matching, "spectate", seat), ResultCode::BadParameters);
}

TEST_F(FairPlay, BothSidesAreWatchedOnlyWhenBothAllowIt) {
    const std::string cleo = BackendCalls::AddPlayer(Backend, "Cleo");
    for (const auto& [own, other] : {std::pair(Mia, Ben), {cleo, Mia}, {cleo, Ben}})
        LocalServer::Relations(Backend).Add(LocalServer::Relations::Kind::Friend, own, other);
    EXPECT_EQ(Ask(Mia, Challenge, None, JsonValue().Set("friendOuid", Ben)), ResultCode::Ok);
    EXPECT_EQ(Ask(Ben, Challenge, None, JsonValue().Set("friendOuid", Mia)), ResultCode::Ok);
    Backend.Update();
    // Ben goes first as A and Mia as B; both actions get the same request, so only the action
    // tells them apart.
    auto watch = [&](const char* action) {
        return ResultOf(cleo, EndpointType::Matching, action,
                        JsonValue().Set("friendOuidA", Ben).Set("friendOuidB", Mia).Set("requestId", "1"));
    };
    // Neither has told yet whether others may watch.
    EXPECT_EQ(watch("spectate"), ResultCode::BadParameters);
    AllowWatching(Ben);
    EXPECT_EQ(watch("dualspectate"), ResultCode::BadParameters);
    AllowWatching(Mia);
    EXPECT_EQ(watch("dualspectate"), ResultCode::Ok);
    // The value of custom_data is a text that itself holds JSON. Either state withdraws Mia's
    // permission, which ends watching both sides, while one side can still be watched through Ben.
    for (const char* state : {R"({"DoNotDisturb": true})", R"({"DisallowSpectators": true})"}) {
        Call(Mia, EndpointType::Beam, "presence/v1/presence", JsonValue().Set("custom_data", state));
        EXPECT_EQ(watch("dualspectate"), ResultCode::BadParameters) << state;
        EXPECT_EQ(watch("spectate"), ResultCode::Ok) << state;
    }
}

TEST_F(FairPlay, AMatchThatNeverBeganHasNoResult) {
    for (const std::string& ouid : {Mia, Ben})
        EXPECT_EQ(Ask(ouid, Multi, VersusBattle), ResultCode::Ok);
    Backend.Update();
    // Copies the sizes, stats and mark into a tuple, so before keeps its values even if the
    // account changes.
    auto results = [&](const std::string& ouid) {
        const LocalServer::Account& account = Backend.AccountOf(ouid);
        return std::tuple(account.ranks.size(), account.stats, account.rewards.size(), account.missedEnd);
    };
    const auto before = std::pair(results(Mia), results(Ben));
    Call(Ben, EndpointType::Matching, "rejoindeny", {});
    Backend.Update();
    EXPECT_EQ(std::pair(results(Mia), results(Ben)), before);
    EXPECT_FALSE(Call(Mia, EndpointType::Matching, "rejoin", {})["hasMissedEnd"].AsBool());
}

TEST_F(FairPlay, AnEventsRulesBindTheComputerToo) {
    // Loads the rules and the decks.
    EXPECT_EQ(Ask(Mia, Solo, PracticeBattle), ResultCode::Ok);
    RandomIntegerGenerator random(1);
    // Without any deck the loop would check nothing and pass.
    ASSERT_FALSE(GameManager::Instance().Config->CustomDecks.empty());
    for (const Ptr<CustomDeck>& deck : GameManager::Instance().Config->CustomDecks) {
        // Every deck of the configuration is tried; cards that the event forbids have to go, and
        // still at least LeastCards must be left.
        const auto computer = LocalServer::MatchPlayers::MakeComputer(
            {.DeckId = deck->ResourceId.Id, .Difficulty = DeckDifficulty::Hardest, .IsForEvent = true}, random);
        EXPECT_GE(computer->deck_size(), LocalServer::EventDeckRules::LeastCards);
        for (int32_t card : computer->deck())
            EXPECT_TRUE(LocalServer::EventDeckRules::Allow(*GameManager::Instance().GetCard(card)));
    }
}

TEST_F(FairPlay, NobodyFightsTwiceInARunOfTheSoloArena) {
    for (int run = 0; run < 100; run++) {
        std::set<int32_t> people;
        const std::vector<LocalServer::ArenaMatch> matches = LocalServer::ArenaOffers::Opponents();
        // A person who came twice would be in the set once, which makes it smaller than the list.
        for (const LocalServer::ArenaMatch& match : matches)
            people.insert(match.avatarTypeHash);
        ASSERT_EQ(people.size(), matches.size());
    }
}

TEST_F(FairPlay, InTheVersusArenaTheComputerHasDraftedToo) {
    EXPECT_EQ(Ask(Mia, Solo, PracticeBattle), ResultCode::Ok);
    RandomIntegerGenerator random(1);
    std::set<std::vector<int32_t>> decks;
    // The generator moves on between the matches, so three drafts should give three different
    // decks of 30 cards.
    for (int match = 0; match < 3; match++) {
        const auto computer = LocalServer::MatchPlayers::MakeComputer({.HasDrafted = true}, random);
        EXPECT_NE(computer->ai_opponent_id(), 0);
        decks.insert({computer->deck().begin(), computer->deck().end()});
    }
    EXPECT_EQ(decks.size(), 3u);
    for (const std::vector<int32_t>& deck : decks)
        EXPECT_EQ(deck.size(), 30u);
}

TEST_F(FairPlay, TheComputerPlaysAsWellAsTheMatchAsksFor) {
    using enum DeckDifficulty;
    // How wins lead to difficulty: in the solo arena 4 give Hard and 8 Hardest, in the versus
    // arena 3 and 6. The level picked for practice doesn't count there, so SoloArena with 3 picked
    // and no wins stays Normal. A campaign gives no difficulty here, even with 3 picked.
    const struct {
        MatchMode Mode;
        int32_t Practice;
        int64_t Wins;
        std::optional<DeckDifficulty> Difficulty;
    } cases[] = {{PracticeBattle, 0, 0, Normal}, {PracticeBattle, 1, 0, Normal}, {PracticeBattle, 3, 0, Hardest},
                 {SoloArena, 3, 0, Normal},      {SoloArena, 0, 4, Hard},        {SoloArena, 0, 8, Hardest},
                 {VersusArena, 3, 2, Normal},    {VersusArena, 0, 3, Hard},      {VersusArena, 0, 6, Hardest},
                 {EventBattle, 3, 2, Normal},    {EventBattle, 0, 6, Hardest},   {Campaign, 3, 0, std::nullopt}};
    for (const auto& [mode, practice, wins, difficulty] : cases) {
        // Both arenas and the event get the same number of wins, so the mode has to decide which
        // of them is read.
        for (const char* arena : {"solo", "versus"})
            Backend.ChangeAccount(Mia).arenas[arena].matches = {{.wins = wins}};
        Backend.ChangeAccount(Mia).event.runs = {{.wins = wins}};
        const auto request = LocalServer::MatchRequest::Read(
            JsonValue().Set("matchMode", static_cast<int>(mode)).Set("aiDifficulty", practice));
        EXPECT_EQ(LocalServer::MatchPlayers::FindDifficulty(Backend, Mia, *request), difficulty)
            << ToString(mode) << " after " << wins;
    }
}

TEST_F(FairPlay, TheComputerPlaysAsWellAsThePlayersRankAsksFor) {
    using enum DeckDifficulty;
    // A smaller rank is better: 9 and above give Normal, 8 to 5 Hard, 4 to 0 Hardest. The pairs
    // stand at the edges of these ranges.
    for (const auto& [rank, difficulty] :
         {std::pair(12, Normal), {9, Normal}, {8, Hard}, {5, Hard}, {4, Hardest}, {0, Hardest}}) {
        Backend.ChangeAccount(Mia).ranks["rankedPvP"].rank = rank;
        for (MatchMode mode : {PracticeBattle, VersusBattle}) {
            const auto request = LocalServer::MatchRequest::Read(
                JsonValue().Set("matchType", static_cast<int>(Multi)).Set("matchMode", static_cast<int>(mode)));
            EXPECT_EQ(LocalServer::MatchPlayers::FindDifficulty(Backend, Mia, *request), difficulty) << rank;
        }
    }
}

TEST_F(FairPlay, WhoeverWinsCasualMatchesSoonMeetsBetterOpponents) {
    using enum DeckDifficulty;
    const auto request = LocalServer::MatchRequest::Read(
        JsonValue().Set("matchType", static_cast<int>(Multi)).Set("matchMode", static_cast<int>(PracticeBattle)));
    // Adds results to Mia's statistics and answers the difficulty after them, so the checks below
    // build on each other and can't change places.
    auto end = [&](int times, const char* result, MatchType type = Multi) {
        for (int match = 0; match < times; match++)
            LocalServer::MatchStats::Add(
                Backend, Mia, {.result = result, .matchType = ToString(type), .matchMode = ToString(PracticeBattle)},
                {});
        return LocalServer::MatchPlayers::FindDifficulty(Backend, Mia, *request);
    };
    // Nine wins against the computer count for nothing. Of the wins in Multi, the sixth leaves
    // Normal, the seventh gives Hard and the eighth Hardest; three losses lead back to Hard and a
    // fourth to Normal.
    EXPECT_EQ(end(9, "win", Solo), Normal);
    EXPECT_EQ(end(6, "win"), Normal);
    EXPECT_EQ(end(1, "win"), Hard);
    EXPECT_EQ(end(1, "win"), Hardest);
    EXPECT_EQ(end(3, "loss"), Hard);
    EXPECT_EQ(end(1, "loss"), Normal);
    Backend.ChangeAccount(Mia).ranks["rankedPvP"].rank = 4;
    // One more loss, yet rank 4 asks for Hardest, and the harder of the two counts.
    EXPECT_EQ(end(1, "loss"), Hardest);
}

TEST_F(FairPlay, StoriesBeginWithEasyOpponents) {
    EXPECT_EQ(Ask(Mia, Solo, PracticeBattle), ResultCode::Ok);
    auto find = [](int32_t scenario) {
        MatchConfiguration::StartInfo start{.ScenarioId = scenario};
        start.Users[1].Type = PlayerType::AiOpponent;
        return PlayerSetup::FindDifficulty(start, 1);
    };
    // The first act of the first campaign stays Normal throughout; the two scenarios named after
    // the loops show that others are harder.
    for (const Ptr<Chapter>& chapter : GameManager::Instance().Config->Campaigns.front()->Acts.front()->Chapters) {
        for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
            for (const GatedScenario& match : event->GatedScenarios)
                EXPECT_EQ(find(match.Scenario.resourceId), DeckDifficulty::Normal) << event->ResourceId.UniqueName;
        }
    }
    EXPECT_EQ(find(UniqueResourceId::FromName("library_ferry").Id), DeckDifficulty::Hard);
    EXPECT_EQ(find(UniqueResourceId::FromName("supper_salt_master").Id), DeckDifficulty::Hardest);
}

TEST_F(FairPlay, CheatsAreForTesters) {
    for (auto [service, action] : {std::pair(EndpointType::Campaigns, "debugAddNextEvent"),
                                   {EndpointType::Campaigns, "debugAddNextChapter"},
                                   {EndpointType::Rewards, "debugGiveRewards"}})
        EXPECT_EQ(ResultOf(Mia, service, action, {}), ResultCode::Unauthorized) << action;
    // The same call that was refused before now works, so the refusal depends on the account.
    BackendCalls::MakeTester(Backend, Mia);
    EXPECT_EQ(ResultOf(Mia, EndpointType::Rewards, "debugGiveRewards", {}), ResultCode::Ok);
}

TEST_F(FairPlay, TheDeckOfTheLastMatchComesFirst) {
    auto firstDeck = [&] {
        return Call(Mia, EndpointType::Inventory, "list_v2", {})["inventory"]["decks"][size_t{0}]["id"].AsInt();
    };
    EXPECT_EQ(firstDeck(), 1);
    // Asking for the match is enough to bring deck 2 to the front; it isn't played here.
    EXPECT_EQ(Ask(Mia, Solo, PracticeBattle, JsonValue().Set("deckId", 2)), ResultCode::Ok);
    EXPECT_EQ(firstDeck(), 2);
}
