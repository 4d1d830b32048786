/*
 * Plays whole matches, from the intro to the return to the menu, with client and host in one
 * process. A test begins a match on a TestTable, brings it to a certain moment with PlayToTurn,
 * UntilAsked or Until, disturbs it there, and then looks at the board, the log or the recorded
 * result. Differences is expected to be empty wherever the board must have caught up with the
 * match. Cheats and interrupts stand in for long play, and AreOthersPaused holds the other players
 * still while something is checked.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/intro/MatchIntroModalController.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/speech/MatchDialogueController.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/social/Presence.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

namespace {

using Side = PlayerControllerType;
using Lines = std::vector<std::string>;
using enum SettingsData::EndGameType;

// Needs a board with the zone in place, since the result is used without a check.
PlayerInfoController& Avatar(Side side) {
    return *TestTable::Board().FindAvatarZone(side);
}

bool AreAvatarsShown() {
    return Avatar(Side::Player).Object().IsActive() && Avatar(Side::Opponent).Object().IsActive();
}

// The uids come in the order of the cards in the hand, so tests can compare place by place.
std::vector<int32_t> Hand() {
    std::vector<int32_t> uids;
    for (const auto& card : TestTable::Cards(GameZoneName::Hand))
        uids.push_back(card->NetUid().Id);
    return uids;
}

constexpr size_t FullHand = 10;

void FillHand(TestTable& table) {
    // The hand is counted once at the start: with 4 cards there, 6 are given. The loop doesn't
    // wait for them to be shown.
    for (size_t count = Hand().size(); count < FullHand; count++)
        table.Give("kettle_ram");
}

// Of the local player, after its banner.
bool UntilNextTurn(TestTable& table) {
    auto isMine = [] { return Avatar(Side::Player).GetPlayerState()->IsMyTurn; };
    // The first wait is needed because the player's own turn may not have ended yet; the second
    // alone would then return at once.
    return table.Until([&] { return !isMine(); }) && table.Until(isMine);
}

CcgCheat::CheatRequest CheatOf(CcgCheat::CheatType type, int32_t player) {
    CcgCheat::CheatRequest request;
    request.set_type(type);
    request.set_player_unique_id(player);
    return request;
}

void ConcedeAsOpponent(TestTable& table) {
    auto concession = std::make_shared<CcgRpc::Interrupt>();
    concession->set_type(CcgRpc::CONCEDE);
    // Goes straight into the queue that the host reads for this player, without a client in
    // between.
    table.Opponent().Interrupts.push_back(concession);
}

// The boss, if it can be reached. Without an attacker the turn ends.
void AttackOrPass(TestTable& table) {
    const auto& commands = table.List().valid_commands();
    // The number of targets serves as the condition, so whatever is found has at least one and
    // targets[0] below exists.
    auto attacker = std::ranges::find_if(commands, [](const auto& state) { return state.attack_targets_size(); });
    if (attacker == commands.end())
        return table.Pass();
    const int32_t boss = TestTable::Cards(GameZoneName::AvatarBoard, Side::Opponent).at(0)->NetUid().Id;
    const auto& targets = attacker->attack_targets();
    CcgRpc::Decision attack;
    attack.set_type(CcgRpc::ATTACK);
    attack.set_actor_card_net_uid(attacker->card_net_uid());
    // Takes the first allowed target when the boss is not among them, for example because another
    // card has to be attacked first.
    attack.set_target_card_net_uid(std::ranges::count(targets, boss) ? boss : targets[0]);
    table.Decide(attack);
}

// How often the board has begun it, with `VerboseSequences`.
int64_t CountStarts(const TestTable& table, const std::string& sequence) {
    // The name has to end the line, so a sequence whose name merely begins the same is not
    // counted.
    return std::ranges::count_if(table.LogLines(),
                                 [&](const LogEntry& line) { return line.Text.ends_with("Start QUVRA." + sequence); });
}

}  // namespace

TEST(MatchStart, ReplacementsTakeThePlacesOfTheReturnedCards) {
    TestTable table;
    ASSERT_TRUE(table.Begin());
    table.TakeStrip("Intro", 5);
    ASSERT_TRUE(table.UntilAsked());
    table.Run(1);
    table.Look("Mulligan");
    EXPECT_FALSE(table.Find("_buttonConfirm"));
    EXPECT_TRUE(AreAvatarsShown());

    const std::vector<int32_t> dealt = Hand();
    ASSERT_EQ(dealt.size(), 3u);
    CcgRpc::Decision giveBack;
    giveBack.set_type(CcgRpc::MULLIGAN_COMMIT);
    // Returns the first and the third card and keeps the middle one, so that a shift of places
    // would be noticed.
    giveBack.add_discard_card_net_uids(dealt[0]);
    giveBack.add_discard_card_net_uids(dealt[2]);
    table.Decide(giveBack);
    table.TakeStrip("Redraw", 7);
    ASSERT_TRUE(table.PlayToTurn(1));
    table.Look("FirstTurn");

    // The three cards of the mulligan and the one drawn for turn 1.
    ASSERT_EQ(Hand().size(), 4u);
    EXPECT_NE(Hand()[0], dealt[0]);
    EXPECT_EQ(Hand()[1], dealt[1]);
    EXPECT_NE(Hand()[2], dealt[2]);
    EXPECT_TRUE(TestTable::Board().IntroSettings->CardsForMulligan.empty());
    EXPECT_EQ(Avatar(Side::Player).GetAP(), 1);
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchStart, StoryWaitsForItsRules) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "first_lesson"}));
    ASSERT_TRUE(table.See("_buttonConfirm"));
    table.Look("Rules");
    // Time alone must not start the intro while the rules are open.
    table.Run(5);
    EXPECT_FALSE(TestTable::Board().IntroPlayed);

    ASSERT_TRUE(table.UntilAsked());
    // This scenario goes to its first decision without a mulligan.
    EXPECT_FALSE(table.List().is_mulligan_phase());
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchStart, MulliganComesBackWithBothAvatarsAfterALostConnection) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.UntilAsked());
    const std::vector<int32_t> dealt = Hand();
    // Cut while the mulligan is open and nothing is decided, so the same cards have to be offered
    // again in the same order.
    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    table.Run(1);
    table.Look("MulliganAgain");

    EXPECT_TRUE(AreAvatarsShown());
    EXPECT_EQ(Hand(), dealt);
    EXPECT_EQ(TestTable::Board().IntroSettings->CardsForMulligan.size(), dealt.size());
    ASSERT_TRUE(table.PlayToTurn(1));
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchStart, IsShownOnceWhenTheLineBreaksBeforeTheBoardIsThere) {
    constexpr int StepsWithoutLine = 4;
    // Declared before the table, which holds a function that refers to it and is destroyed first.
    int steps = 0;
    TestTable table;
    *BoardConductor::VerboseSequences = true;
    table.Backend.InEachStep([&] {
        // Counts from the beginning of the match on: steps 1 to 4 set the flag, the fifth clears
        // it, and from then on the condition is false and the flag is left alone.
        if (steps <= StepsWithoutLine && table.Host().HasBegun)
            GameNetworkManager::Instance()->ForceClientDisconnect = ++steps <= StepsWithoutLine;
    });
    ASSERT_TRUE(table.Begin({.Scenario = "kettle_games"}));
    EXPECT_TRUE(table.Until([] { return !SceneObject::FindAll<MatchIntroModalController>().empty(); }, 12));
    ASSERT_TRUE(table.UntilAsked());
    // The line was away before the board was there, so the sequence must not be started a second
    // time after the return.
    EXPECT_EQ(CountStarts(table, "SequenceMulliganStart"), 1);
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchStart, WhoStartsTheClientAnewDuringTheMulliganChoosesAtOnce) {
    // Empty means not asked yet, which makes the function below write its answer just once. It
    // stands before the table because that function refers to it.
    std::optional<bool> hasPortraits;
    TestTable table;
    // Keeps the mulligan from going on while the client is away.
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true, .IsWatched = true}));
    table.Run(5);
    // Asked in the first frame without the loading screen.
    table.Backend.InEachStep([&] {
        if (Scenes::Active() == GameNetworkManager::MatchScene && !LoadingScreenManager::Instance()->IsShown() &&
            !hasPortraits)
            hasPortraits = TestTable::Board().FindMatchPlayerData(Side::Opponent) != nullptr;
    });
    ASSERT_TRUE(table.ComeBack());
    const double arrival = GameTime::RealSinceStart();
    // Also fails if no such frame has come, since an empty answer counts as false.
    EXPECT_TRUE(hasPortraits.value_or(false));
    // The player can choose once the cards are there and their animations are over, so both are
    // awaited before the time is taken.
    ASSERT_TRUE(table.Until([] {
        const auto& stage = TestTable::Board().MatchUI->MulliganController;
        return !TestTable::Board().IntroSettings->CardsForMulligan.empty() && stage &&
               !stage->AreMulliganAnimationsRunning();
    }));
    // Measured in real seconds from the return, so a full intro played again would show up here.
    EXPECT_LT(GameTime::RealSinceStart() - arrival, 5);
    table.Run(2.5);
    table.Look("MulliganAfterRestart");
    EXPECT_TRUE(AreAvatarsShown());
    table.AreOthersPaused = false;
    ASSERT_TRUE(table.PlayToTurn(1));
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchStart, WhoComesBackIsNotToldAgainWhoBegins) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true, .IsWatched = true}));
    ASSERT_TRUE(table.Until([&] { return table.TurnCount() == 3; }));
    ASSERT_TRUE(table.ComeBack() && table.UntilAsked());
    // Ends the player's turn, so that the banners of the following change of turns can be
    // collected.
    table.Pass();

    std::set<std::string> banners;
    ASSERT_TRUE(table.Until([&] {
        // Looks in each step, because a banner is gone again by the time the player is asked.
        if (table.Find("TurnBanner/Text"))
            banners.insert(table.TextOf("TurnBanner"));
        return table.TurnCount() > 3 && table.IsAsked();
    }));
    // The banner can be found before it has its text. What remains must be the one line about the
    // player's turn, and none about who begins.
    banners.erase("");
    EXPECT_EQ(banners, std::set{Localized("brisel.match.prompt.yourTurn")});
}

TEST(TurnBanner, StaysWhenThePlayerPressesTheBoard) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    table.Pass();
    ASSERT_TRUE(table.See("TurnBanner"));
    // Taken when the banner is first seen. The press comes 0.2 seconds later and must not shorten
    // the 1.5 seconds.
    const double begin = GameTime::ExactNow();
    table.Run(0.2);
    table.PressAt(BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_GE(GameTime::ExactNow() - begin, 1.5);
}

TEST(Draws, FullHandBurnsTheCard) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram"}) && table.PlayToTurn(1));
    // Filled before the pass, so that the draw at the start of the next own turn finds no room.
    FillHand(table);
    table.Pass();
    ASSERT_TRUE(UntilNextTurn(table));
    table.TakeStrip("Burning", 3);
    ASSERT_TRUE(table.PlayToTurn(2));
    // One more would mean that the card was taken in, one less that the burning has cost a card of
    // the hand.
    EXPECT_EQ(Hand().size(), FullHand);
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(Draws, EmptyDeckCostsARuneAlsoWithAFullHand) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram"}) && table.PlayToTurn(1));
    FillHand(table);
    table.Cheat(CheatOf(CcgCheat::DISCARD_DECK, table.UidOf(Side::Player)));
    // Noted after the deck is gone and before the turn ends, so the loss can be seen against it.
    const int32_t health = Avatar(Side::Player).PlayerAvatar->ClientCard->CurrentHealth;
    table.Pass();
    ASSERT_TRUE(UntilNextTurn(table));
    table.TakeStrip("EmptyDeck", 5);
    ASSERT_TRUE(table.PlayToTurn(2));
    // With a full hand no card could have been taken in anyway; the empty deck has to cost health
    // all the same.
    EXPECT_LT(Avatar(Side::Player).PlayerAvatar->ClientCard->CurrentHealth, health);
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(MatchEnd, ConcedingDropsWhatWaitsAndStopsOnce) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(4));
    table.Pass();
    // Leaves more than ten sequences in the queue, so that the conceding has something to drop.
    ASSERT_TRUE(table.Until([] { return TestTable::Board().ActionSequenceQueue.size() > 10; }));
    GameNetworkManager::Instance()->PlayerExitGameRequested();

    table.TakeStrip("Defeat", 3);
    // Three seconds would not be enough if the waiting sequences were played first.
    EXPECT_TRUE(table.Until([&] { return table.Result() == Lose; }, 3));
    ASSERT_TRUE(table.UntilBackInMenu());
    // Compares the whole text of each log entry, and expects the match to be stopped a single
    // time.
    EXPECT_EQ(std::ranges::count(table.LogLines(), "StopMatch", &LogEntry::Text), 1);
}

TEST(MatchEnd, WhoGivesUpWhileTheLineIsAwayHasLostAndMayStillRetry) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    GameNetworkManager& session = *GameNetworkManager::Instance();
    session.ForceClientDisconnect = true;
    table.Run(1);
    // Returns a reference, so that the same function can set the flag and read it. Without the
    // written return type it would return a copy that can't be assigned to.
    auto isRetryRequested = []() -> bool& {
        return SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested;
    };
    isRetryRequested() = true;
    // Asked while the line is away; it is restored right after, so the request has to outlast the
    // gap.
    session.PlayerExitGameRequested();
    session.ForceClientDisconnect = false;

    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), Lose);
    EXPECT_TRUE(isRetryRequested());
}

TEST(MatchEnd, WhoComesBackAfterTheOpponentConcededHasWon) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(2));
    table.CutConnection();
    // Comes after the cut, so the client has to learn of its victory on the way back.
    ConcedeAsOpponent(table);

    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), Win);
}

TEST(MatchEnd, IsShownOnceWhenTheLineBreaksMeanwhile) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    *BoardConductor::VerboseSequences = true;
    table.Cheat(CheatOf(CcgCheat::FORCE_WIN, table.UidOf(Side::Player)));
    // The line must break after the ending has begun; earlier, the test would merely show an
    // ordinary return.
    ASSERT_TRUE(table.Until([&] { return table.HasLogged("Start QUVRA.SequenceGameEnd"); }));
    GameNetworkManager::Instance()->ForceClientDisconnect = true;
    table.Run(0.1);
    GameNetworkManager::Instance()->ForceClientDisconnect = false;
    ASSERT_TRUE(table.UntilBackInMenu());
    // Coming back to a match that is already over must not start the ending again.
    EXPECT_EQ(CountStarts(table, "SequenceGameEnd"), 1);
}

TEST(MatchEnd, ComesAlsoBehindAnOpenPileAndTheOptions) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    *BoardConductor::VerboseSequences = true;
    table.Press("_myInfoPanel/Pile");
    table.Cheat(CheatOf(CcgCheat::FORCE_WIN, table.UidOf(Side::Player)));
    ASSERT_TRUE(table.Until([&] { return table.HasLogged("Start QUVRA.SequenceGameEnd"); }));
    // The ending has started although the pile still lies open. The options are then opened on
    // top, and neither may hold up the way to the menu.
    EXPECT_TRUE(TestTable::Board().MatchUI->GetCardListPickerActive());
    WinManager::Instance()->GetUiInputController()->OnOptions();
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), Win);
}

TEST(MatchEnd, ADrawLeavesNoResult) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    constexpr int32_t Nobody = 0;
    // A victory for uid 0, which is neither player, ends the match without a winner.
    table.Cheat(CheatOf(CcgCheat::FORCE_WIN, Nobody));
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), None);
}

TEST(MatchEnd, IsSeenWhenTheOpponentConcedesDuringTheMulligan) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.UntilAsked());
    ConcedeAsOpponent(table);
    // One second is allowed for the mulligan to close, though the player has chosen nothing.
    EXPECT_TRUE(table.Until([] { return TestTable::Board().MatchUI->MulliganController->IsPhaseEnded(); }, 1));
    table.TakeStrip("VictoryInMulligan", 2);
}

TEST(MatchEnd, NobodyGoesOnChoosingWhoHasGivenUp) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.OpponentDeck = "strange_menagerie", .IsOpponentHuman = true}) && table.PlayToTurn(4));
    // With the others paused, the opponent moves just when the loop lets it, so the loop can stop
    // exactly when the choosing is shown.
    table.AreOthersPaused = true;
    // Passes for the player and lets the opponent decide in turn. The limit of 30 ends a match in
    // which no choice comes up; the ASSERT after the loop then reports it.
    for (int moves = 0; !table.Find("Choosing") && moves < 30; moves++) {
        table.IsAsked() ? table.Pass() : table.LetOthersDecide();
        ASSERT_TRUE(table.UntilShown());
    }
    ASSERT_TRUE(table.Find("Choosing"));
    ConcedeAsOpponent(table);
    // The opponent, paused in the middle of a choice, will not finish it, so the conceding itself
    // has to clear the display.
    EXPECT_TRUE(table.Until([&] { return !table.Find("Choosing"); }, 2));
}

TEST(MatchEnd, NobodyWaitsForAnAbsentOpponentAnyLonger) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    table.AreOthersPaused = true;
    table.Pass();
    ASSERT_TRUE(table.UntilShown());
    table.Opponent().IsConnected = false;
    // The sign has to be there first, or its absence later would prove nothing.
    ASSERT_TRUE(table.See("_urInfoPanel/_reconnectUi"));
    *BoardConductor::VerboseSequences = true;
    table.Cheat(CheatOf(CcgCheat::FORCE_WIN, table.UidOf(Side::Player)));
    ASSERT_TRUE(table.Until([&] { return table.HasLogged("Start QUVRA.SequenceGameEnd"); }));
    EXPECT_TRUE(table.Until([&] { return !table.Find("_urInfoPanel/_reconnectUi"); }, 1));
    // The ending is still running, so the sign was taken away by its start and not by the clearing
    // of the table.
    EXPECT_FALSE(table.HasLogged("End QUVRA.SequenceGameEnd"));
}

TEST(MatchEnd, WaitsForTheClosingLineOfItsScenarioAlsoInAnArena) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "first_lesson"}) && table.UntilAsked());
    // Makes the match count as one of an arena, which must not skip the closing line.
    SettingsManager::Instance()->LastArenaType = ArenaType::Solo;
    table.Cheat(CheatOf(CcgCheat::FORCE_WIN, table.UidOf(Side::Player)));
    ASSERT_TRUE(table.Until([] { return TestTable::Board().MatchUI->DialogueController->IsDialogueActive(); }));
    // It is decided, also for whoever closes the client before the last word.
    EXPECT_FALSE(GameNetworkManager::TakeInterruption());
    // The line is still being spoken, so the result isn't entered yet; it follows on the way to
    // the menu.
    EXPECT_EQ(table.Result(), None);
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), Win);
}

TEST(Boss, WakesWithNewHealthThatTheBoardCountsFrom) {
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Scenario = "the_dark_between", .Deck = "moss_pup"}) && table.PlayToTurn(1));
    // Spreads six golems over both lanes by i % 2, three in each, so that there are attackers on
    // either side.
    for (int i = 0; i < 6; i++)
        table.Put("vellum_golem", Side::Player, i % 2);
    const auto asleep = table.Board().FindMatchPlayerData(Side::Opponent);
    // Waking gives the opponent new player data, so the test compares it with the data from
    // before.
    auto isAwake = [&] { return table.Board().FindMatchPlayerData(Side::Opponent) != asleep; };
    for (int moves = 0; moves < 25 && !isAwake(); moves++) {
        AttackOrPass(table);
        // Waking may come in the middle of an attack, before the player is asked again, so either
        // one ends the wait.
        ASSERT_TRUE(table.Until([&] { return isAwake() || table.IsAsked(); }, 120));
    }
    ASSERT_TRUE(isAwake());
    table.TakeStrip("BossWakes", 2);
    ASSERT_TRUE(table.UntilAsked());
    // Differences would remain here if the board still counted from the old health.
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(Watchers, SeeTheRightBoardFromTheMulliganOrFromTheMiddle) {
    for (bool comesLate : {false, true}) {
        SCOPED_TRACE(comesLate);
        TestTable table;
        ASSERT_TRUE(table.Begin({.IsOpponentHuman = true, .IsWatched = true}));
        // For the early watcher this is true at once; the late one waits for turn 4.
        ASSERT_TRUE(table.Until([&] { return !comesLate || table.TurnCount() == 4; }));
        // The match must stand still while the watcher's board catches up, or the comparison would
        // be with a moving target.
        table.AreOthersPaused = true;
        ASSERT_TRUE(table.Watch() && table.UntilShown());
        EXPECT_TRUE(AreAvatarsShown());
        EXPECT_EQ(table.Differences(), Lines());

        table.AreOthersPaused = false;
        ASSERT_TRUE(table.Until([&] { return table.TurnCount() == 6; }));
        table.AreOthersPaused = true;
        ASSERT_TRUE(table.UntilShown());
        table.Look(comesLate ? "WatchedLate" : "Watched");
        EXPECT_EQ(table.Differences(), Lines());

        table.Cheat(CheatOf(CcgCheat::FORCE_WIN, table.UidOf(Side::Player)));
        ASSERT_TRUE(table.UntilBackInMenu());
        // A watcher gets a result of its own kind, even though the watched player has won.
        EXPECT_EQ(table.Result(), SpectatorWin);
    }
}

TEST(Watchers, WhoComesInTheMiddleIsToldWhatThePlayersKnow) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true, .IsWatched = true, .MatchType = MatchType::Multi}));
    ASSERT_TRUE(table.Until([&] { return table.TurnCount() == 2; }));
    table.AreOthersPaused = true;
    for (const auto& player : table.Host().Connections.PlayerServiceClients) {
        // Not each seat has this info, so it is checked before the mode is set.
        if (player->GetRetryInfo())
            player->GetRetryInfo()->set_match_mode(static_cast<int32_t>(MatchMode::VersusBattle));
        // Marks both players as away before the watcher comes, so he can't have seen them leave
        // and has to be told.
        player->MarkLostConnection();
    }
    ASSERT_TRUE(table.Watch() && table.UntilShown());
    table.Look("WatchedAway");
    // Two of each, one for either player.
    EXPECT_EQ(table.FindAll("_rankedPlayWidget").size(), 2);
    EXPECT_EQ(table.FindAll("_reconnectUi").size(), 2);
    const MatchUI& hud = *TestTable::Board().MatchUI;
    const int32_t milliseconds = table.Host().GetTimeRemainingMilliseconds(*table.Host().GetTopTurnState());
    // Takes the larger of the two times, so the test needn't know whose turn it is. The host
    // counts in milliseconds and the board in seconds: 45000 there must be about 45 here.
    EXPECT_NEAR(std::max(hud.GetTurnTimingRemaining(Side::Player), hud.GetTurnTimingRemaining(Side::Opponent)),
                static_cast<float>(milliseconds) / 1000, 0.1);
}
