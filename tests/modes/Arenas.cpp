/*
 * Plays the solo and versus arenas from the menus through drafts and matches to the rewards, with
 * the client running against the local backend. A test brings the account into position in
 * Prepare, mostly by drafting a deck and booking finished matches, and then presses objects by
 * name and waits for states. The helpers wait for what they need before they press, so they can be
 * chained. Where a call has to fail or come late, its answer is replaced, and the account can also
 * be changed while the client runs. Results are read from the screen, the run that the client
 * knows and the account.
 */
#include "base/MurmurHash3.h"
#include "cards/ScreenRects.h"
#include "config/GameManager.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Clipboard.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selection.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/ShopOffers.h"
#include "match/board/BoardState.h"
#include "match/session/GameNetworkManager.h"
#include "modes/arena/coins/ArenaMatchCoins.h"
#include "modes/arena/windows/ArenaClassSelectWin.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "store/rewards/RewardContainer.h"
#include "store/shop/PurchaseController.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/localserver/Outcome.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

using namespace Journey;
using LocalServer::ArenaRuns::AddMatch;
using namespace LocalServer::Outcome;

namespace {

// The gold of a new account. The tests subtract prices from it to see that each purchase was paid
// exactly once.
constexpr int64_t StartGold = 1000;

// The run as the client knows it, not as the backend has it. It is null as long as there is none
// of this type.
Ptr<ArenaClientInstance> RunOf(ArenaType type) {
    return TestGame::Services().Arena->FindRun(type);
}

// The prize of the last one is left to pick.
void BookSoloWins(TestGame& game, int wins) {
    // Draft starts the run in the first round and picks the prize of the win before in the later
    // ones. Eight wins therefore beat opponents 0 to 7 and leave only the boss.
    for (int i = 0; i < wins; i++) {
        Draft(game, game.Ouid, "solo");
        AddMatch(game.Backend, game.Ouid, "solo", i, Won);
    }
}

void EnterSolo(TestGame& game) {
    // The run has to be paid already, otherwise the button to enter cannot be pressed.
    PressAll(game, {"_soloBtn", "SoloArena", "_enterArenaButton"});
    ASSERT_TRUE(game.Reach("SoloArena"));
}

// Three matches are won and one is lost.
GameOptions WithAVersusRun() {
    return {.Prepare = [](TestGame& game) {
        Draft(game, game.Ouid, "versus");
        for (bool isWon : {Won, Won, Lost, Won})
            AddMatch(game.Backend, game.Ouid, "versus", 0, isWon);
    }};
}

void EnterVersus(TestGame& game) {
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "VersusArena"});
    ASSERT_TRUE(game.Reach("VersusArena"));
}

bool IsAtTable(TestGame& game) {
    // The toggle can be seen before it can be pressed, so both are awaited. Presses on the coins
    // before that would be too early.
    return game.See("_toggleDeckToggle") && game.Until([] { return CanPress("_toggleDeckToggle"); });
}

void PressCoin(TestGame& game, const std::string& name) {
    // Coins are pressed by position and not by button, so nothing else would wait for the table.
    ASSERT_TRUE(IsAtTable(game));
    game.PressAt(game.Find(name + "/Place"));
    game.Run(0.1);
}

void PressChoice(TestGame& game) {
    ASSERT_TRUE(game.See("_cardChoiceContainer"));
    // The middle of a double card lies between its halves.
    game.Press(game.Find("_cardChoiceContainer/LowerFace") ? "_cardChoiceContainer/LowerFace"
                                                           : "_cardChoiceContainer/Face");
}

void PickCard(TestGame& game) {
    // The number of cards grows when the pick has been accepted, so waiting for one more keeps two
    // picks from overlapping.
    const size_t drafted = RunOf(ArenaType::Solo)->cardTypeHashes.size();
    PressChoice(game);
    ASSERT_TRUE(game.Until([&] { return RunOf(ArenaType::Solo)->cardTypeHashes.size() == drafted + 1; }));
}

void EndMatch(TestGame& game, CcgCheat::CheatType outcome) {
    ASSERT_TRUE(game.Reach("QRGameBoard") && game.See("_endTurn", 60));
    // Ends the match by a cheat for the player's own side instead of playing it. Both tests that
    // use it run with IsTester set.
    CcgCheat::CheatRequest cheat;
    cheat.set_type(outcome);
    cheat.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(cheat);
    // Special lanes and bosses are explained first, and some bosses have last words.
    for (int step = 0; step < 90 && game.CurrentState() != "EndGameState"; step++) {
        // Goes on second by second, for at most 90, and confirms each explanation that turns up,
        // because an open one would hold up the end.
        game.Run(1);
        if (game.Find("_buttonConfirm"))
            game.PressAt(game.Find("_buttonConfirm"));
    }
    ASSERT_TRUE(game.Reach("EndGameState"));
}

// Presses whatever leads on after a match, and through rewards.
bool GoOnTo(TestGame& game, const std::string& state) {
    // Gives up after 60 rounds of a second and leaves the verdict to Reach, so a screen that leads
    // nowhere fails the test and does not hang it.
    for (int step = 0; step < 60 && game.CurrentState() != state; step++) {
        game.Run(1);
        for (const char* name : {"_clickAnywhereBtn", "continueBtn"}) {
            if (auto button = game.Find(name))
                game.PressAt(button);
        }
        // The containers are searched anew in each round, since new ones may appear, and an opened
        // one is not pressed again.
        for (const Ref<RewardContainer>& container : SceneObject::FindAll<RewardContainer>()) {
            if (container && !container->IsOpened())
                game.PressAt(container);
        }
    }
    return game.Reach(state);
}

bool TakeRewardsBackTo(TestGame& game, const std::string& arena) {
    // The fee button at the end shows that the old run is over and the next one is for sale.
    return game.Reach("RewardsState") && GoOnTo(game, arena) && game.See("_goldFeeButton");
}

void Resign(TestGame& game) {
    // Works at the table and also during a search, when the options can still be opened.
    game.Press("_optionsBtn");
    game.Press("VersusArenaResign");
    game.Press("_buttonConfirm");
}

bool IsLocked() {
    // The first state machine found is taken for that of the menus, and without any, at throws.
    return SceneObject::FindAll<StateMachine>().at(0)->IsLocked();
}

}  // namespace

// One coin is shown twice, as happens when a new run follows on the same table. The lock, the
// unlocking and the hidden picture of the first time must not carry over.
TEST(Arenas, TheBossOfTheNextRunKeepsNothingOfTheLastOne) {
    TestGame game({.Prepare = [](TestGame& early) { Draft(early, early.Ouid, "solo"); }});
    // The boss is the last match of a run.
    const ArenaClientMatch boss = RunOf(ArenaType::Solo)->matches.back();
    auto coin = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ArenaBossCoin"))->GetComponent<ArenaBossCoin>();
    auto field = coin->Object().FindChild("Reach/Place/Body/Face/Field")->GetComponent<SpriteRenderer>();
    const Colour plain = field->Colour();
    coin->Show(boss, false);
    coin->ToggleLockedIndicator(true);
    coin->StartUnlockAnimation({});
    game.Run(3);
    // Makes sure that the animation has changed the colour, otherwise finding the plain one again
    // below would prove nothing.
    ASSERT_NE(field->Colour(), plain);
    coin->ToggleAvatarImage(false);
    coin->Show(boss, true);
    EXPECT_EQ(field->Colour(), plain);
    EXPECT_FALSE(coin->Object().FindChild("Reach/Place/Burst")->IsActive());
    Ref<SceneObject> fighter = coin->Object().FindChild("Reach/Place/Body/Face/Fighter/AvatarImage");
    // The picture is still hidden right after Show and appears when it is ready.
    EXPECT_FALSE(fighter->IsActive());
    EXPECT_TRUE(game.Until([&] { return fighter->IsActive(); }));
}

TEST(Arenas, ASoloRunIsBoughtAndDrafted) {
    TestGame game;
    PressAll(game, {"_soloBtn", "SoloArena"});
    game.Look("ArenaTab");
    EXPECT_EQ(game.TextOf("_enterArenaText"), Localized("arena.enter.needToPurchase"));
    // Without a run the way in is barred, and paying the fee opens it.
    EXPECT_FALSE(CanPress("_enterArenaButton"));
    game.Press("_goldFeeButton");
    ASSERT_TRUE(IsGone(game, "_goldFeeButton"));
    game.Look("ArenaPaid");
    game.Press("_enterArenaButton");
    ASSERT_TRUE(game.Reach("SoloArena"));
    game.Look("ArenaClasses");
    // Cancelling the first class has to lead back to the choice, where another one can still be
    // taken.
    PressAll(game, {"_arenaClassSelectWin/Left", "_buttonCancel"});
    ASSERT_TRUE(IsGone(game, "_buttonCancel"));
    game.Press("_arenaClassSelectWin/Middle");
    game.Look("ArenaClass");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_cardChoiceContainer"));

    for (int picks = 0; picks < 30; picks++) {
        // The last pick left the mouse over the cards, so it is moved to the corner before the
        // picture is taken.
        if (picks == 17) {
            game.MoveMouse(Vector2(1, 1));
            game.Run(1);
            game.Look("ArenaDraft");
        }
        // On a phone the costs are folded away. The second press folds them up again before the
        // next pick, because they lie partly over the cards.
        if (picks == 18 && game.IsPhone()) {
            game.Press("_magicaWidgetToggle");
            game.Look("ArenaCosts");
            game.Press("_magicaWidgetToggle");
        }
        PickCard(game);
    }
    ASSERT_TRUE(IsAtTable(game));
    // Thirty picks and one class later, the ticket is still the only thing that was paid.
    EXPECT_EQ(game.Services().Profile->ProfileDescription().gold, StartGold - LocalServer::TicketPrice);
    game.Look("SoloTable");
}

TEST(Arenas, AClassIsOfferedAlsoWithAnAttributeThatHasNoColour) {
    TestGame game;
    const Ptr<ArenaClass> arenaClass = GameManager::Instance().Config->SoloArenaData->ArenaClasses.front();
    // The class belongs to the shared configuration, so its colours are kept and put back at the
    // end for whatever uses it next.
    const auto before = std::exchange(arenaClass->Colors, std::vector{CardSubtype::Strength, CardSubtype::Neutral});
    auto window =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ArenaClassSelectWin"))->GetComponent<ArenaClassSelectWin>();
    std::vector<int32_t> offered{arenaClass->ResourceId.Id};
    // An EXPECT lets the test go on after a failure, so that the colours are restored in that case
    // too.
    EXPECT_NO_THROW(window->Show(offered));
    arenaClass->Colors = before;
}

TEST(Arenas, TheDeckOfARunCanBeReadAndExportedAtTheTable) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    EnterSolo(game);
    ASSERT_TRUE(IsAtTable(game));
    game.Press("_toggleDeckToggle");
    game.Look("ArenaDeck");
    // A finished draft has 30 cards, and at the table the deck is full.
    EXPECT_EQ(game.TextOf("_deckContainer/_cardCountText"), "30/30");
    PressAll(game, {"_exportDeckButton", "_buttonConfirm"});
    EXPECT_FALSE(Clipboard::Text().empty());
    game.Run(0.5);
    Escape(game);
    EXPECT_TRUE(game.Reach("SoloLandingState"));
}

TEST(Arenas, ALockedBossShakesAndCannotBeChosen) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    EnterSolo(game);
    PressCoin(game, "Boss");
    // No opponent is beaten yet, so the coin only shakes and no button to play appears.
    EXPECT_TRUE(game.Find("_matchTokens")->GetComponent<Animator>()->IsIn("BossShake"));
    EXPECT_FALSE(game.Find("_playButton"));
    Escape(game);
    EXPECT_TRUE(game.Reach("SoloLandingState"));
}

TEST(Arenas, ATapOnTheCostsPicksNoCardBehindThem) {
    // Draft stops after five cards, so the choice of the sixth is on the screen.
    constexpr size_t Picked = 5;
    TestGame game({.IsPhone = true, .Prepare = [](TestGame& early) { Draft(early, early.Ouid, "solo", Picked); }});
    EnterSolo(game);
    game.Press("_magicaWidgetToggle");
    game.Run(1);
    const Rect costs = ScreenRects::Of(Rectangle::Of(game.Find("Costs/Widget")->Transform()));
    // Only their upper edge lies over the cards.
    game.PressAt(Vector2(costs.Centre().x, costs.Max().y - costs.height / 8));
    game.Run(2);
    EXPECT_EQ(RunOf(ArenaType::Solo)->cardTypeHashes.size(), Picked);
}

TEST(Arenas, AFingerThatStaysOnACardOfTheDraftPicksNone) {
    constexpr size_t Picked = 5;
    TestGame game({.IsPhone = true, .Prepare = [](TestGame& early) { Draft(early, early.Ouid, "solo", Picked); }});
    EnterSolo(game);
    ASSERT_TRUE(game.See("_cardChoiceContainer/Face"));
    game.Run(1);
    const Vector2 card = TestClient::Place(game.Find("_cardChoiceContainer/Face")).Position;
    // The long touch comes first and must leave the count at 5, then the short one raises it to 6.
    // What counts as a tap ends somewhere between 0.2 and 0.3 seconds.
    for (const auto& [seconds, picked] : {std::pair(0.3, Picked), std::pair(0.2, Picked + 1)}) {
        game.Touch(card, TouchPhase::Began);
        game.Run(seconds);
        game.Touch(card, TouchPhase::Ended);
        game.Run(2);
        EXPECT_EQ(RunOf(ArenaType::Solo)->cardTypeHashes.size(), picked);
    }
}

TEST(Arenas, OneThatIsClosedSellsNoRun) {
    TestGame game({.Prepare = [](TestGame& game) {
        // Clears the one bit that opens the solo arena and leaves the other progress as it is.
        game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags &=
            ~BitOf(Profile::OnboardingProgressType::HasUnlockedSoloArena);
        // The call with which the client could report this progress gets a set answer, so the
        // arena stays closed while the test runs.
        game.Http.Answer("POST", "/Profile/setOnboardingProgress", {.Body = R"({"resultCode": 5})"});
    }});
    PressAll(game, {"_soloBtn", "SoloArena", "_goldFeeButton"});
    ASSERT_TRUE(game.See("_genericBodyText"));
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("mainMenu.message.unlockSoloArena"));
    EXPECT_EQ(RunOf(ArenaType::Solo), nullptr);
}

TEST(Arenas, ALossLeavesAMarkAndAWinBringsAPrize) {
    TestGame game({.IsTester = true, .Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    EnterSolo(game);
    // The featured opponent has no special lane.
    const std::vector<ArenaClientMatch>& matches = RunOf(ArenaType::Solo)->matches;
    // Takes the third opponent, or the fourth if the third is the featured one.
    const ArenaClientMatch match = matches.at(matches.at(2).featuredMatchTypeHash ? 3 : 2);
    // The index counts from 0 and the coins from 1, so index 2 is "Opponent3".
    const std::string coin = "Opponent" + std::to_string(match.orderIndex + 1);
    PressCoin(game, coin);
    game.Press("_playButton");
    ASSERT_TRUE(game.Reach("QRGameBoard") && game.See("_endTurn", 60));
    auto lane = TestTable::Board().FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player,
                                            ClientGameZonePosition::Right);
    // The run knows the lane only as a hash of its name, so the name of the lane on the board is
    // hashed for the comparison.
    EXPECT_EQ(MurmurHash3::Hash(ToString(lane->ExtraLaneType())), match.laneTypeHash2);
    // The announcer speaks of the lane, not of a boss who waits elsewhere.
    EXPECT_TRUE(game.Until([&] { return game.HasLogged("announcer_lane_"); }));
    EXPECT_FALSE(game.HasLogged("announcer_boss_"));
    EndMatch(game, CcgCheat::FORCE_LOSE);
    // The table waits for the new run, although a call is lost on the line.
    game.AnswerOnce("/Arena/fetchActiveArenaInstances", {.Status = 0, .Delay = 1e9});
    // The call that is swallowed here is the one that would bring the new state of the run, so the
    // client has to ask once more before the table appears.
    ASSERT_TRUE(GoOnTo(game, "SoloArena"));

    PressCoin(game, coin);
    // One loss lights the first of two marks, and the same opponent can be played again.
    EXPECT_TRUE(game.Find(coin + "/LossIndicatorContainer/First"));
    EXPECT_FALSE(game.Find(coin + "/LossIndicatorContainer/Second"));
    game.Look("SoloChosen");
    game.Press("_playButton");
    EndMatch(game, CcgCheat::FORCE_WIN);
    ASSERT_TRUE(GoOnTo(game, "SoloArena"));
    ASSERT_TRUE(game.See("_prizeTitle") && game.See("_cardChoiceContainer/Face"));
    game.Run(0.5);
    // Meant for the result of the match.
    game.PressAt(game.Find("_cardChoiceContainer/Face"));
    // The press came too soon after the match and has picked nothing: 30 cards are in the deck,
    // and the prize will be the 31st.
    EXPECT_EQ(game.TextOf("_cardCountText"), "30/31");
    PickCard(game);
    PressCoin(game, coin);
    // A beaten opponent loses its picture and can no longer be chosen.
    EXPECT_FALSE(game.Find(coin + "/AvatarImage") || game.Find("_playButton"));
    EXPECT_EQ(game.TextOf("_winsText"), "1");
}

TEST(Arenas, WhoHasChosenAnOpponentWaitsForTheMatchAtTheTable) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    EnterSolo(game);
    PressCoin(game, "Opponent3");
    // The client has to ask for the match, because its announcement is lost.
    game.Backend.Push = [](auto&&...) {};
    game.Press("_playButton");
    // With the match already requested, going back is refused. The client leaves the table for the
    // match and not for the menu.
    Escape(game);
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() != "SoloArena"; }));
    EXPECT_EQ(game.CurrentState(), "ExitState");
    EXPECT_TRUE(game.Reach("QRGameBoard"));
}

TEST(Arenas, WhoGetsNoMatchMayTryAgain) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    EnterSolo(game);
    PressCoin(game, "Opponent3");
    game.Backend.Push = [](auto&&...) {};
    // Without the announcement the client asks for the match itself, and this answer gives it
    // none. After the dialog the table has to offer the match again.
    game.Http.Answer("POST", "/Matching/refresh", {.Body = R"({"resultCode": 44})"});
    PressAll(game, {"_playButton", "_buttonConfirm"});
    EXPECT_TRUE(game.See("_playButton"));
}

TEST(Arenas, BeatingTheBossRaisesTheRank) {
    TestGame game({.IsTester = true, .Prepare = [](TestGame& game) { BookSoloWins(game, 8); }});
    EnterSolo(game);
    // The prize of the eighth win is still open and has to be picked before the table is shown and
    // the boss unlocked.
    PickCard(game);
    ASSERT_TRUE(game.See("Boss/Lock") && IsAtTable(game));
    game.TakeStrip("BossUnlock", 1.4);
    ASSERT_TRUE(IsGone(game, "Boss/Lock"));
    PressCoin(game, "Boss");
    game.Look("BossChosen");
    game.Press("_playButton");
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    // A level that the match raises.
    LocalServer::PendingRewards::Add(game.Backend, game.Ouid, LocalServer::PendingRewards::Source::LevelUp,
                                     {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 5)});
    // The level reward was added during the match, so it waits in the account beside those that
    // the run will bring.
    EndMatch(game, CcgCheat::FORCE_WIN);
    ASSERT_TRUE(GoOnTo(game, "SoloArena"));

    ASSERT_TRUE(game.See("_rankText", 60));
    // The menus stay locked while the new rank is shown, so nobody can leave before it has been
    // taken in.
    EXPECT_TRUE(IsLocked());
    game.Run(1);
    EXPECT_EQ(game.TextOf("_rankText"), Localized("arena.arenaranks.name.Brawler"));
    game.TakePicture("ArenaRankUp");
    ASSERT_TRUE(game.See("_winsValue"));
    game.TakeStrip("SoloEnd", 3);
    // Eight booked wins and the one over the boss.
    ASSERT_TRUE(game.Until([&] { return game.TextOf("_winsValue") == "9"; }));
    ASSERT_TRUE(TakeRewardsBackTo(game, "SoloArena"));
    game.Look("SoloDoor");
    // Ranks count downwards: the token shows 8 here, and 9 in the test where the boss is not
    // beaten.
    EXPECT_TRUE(game.Find("_playerRankToken/8"));
    // The run ends with its own rewards; the main menu has those of the match.
    EXPECT_EQ(game.Backend.AccountOf(game.Ouid).rewards.size(), 1u);
    Escape(game);
    game.Press("_buttonConfirm");
    TakeRewards(game);
    EXPECT_TRUE(IsHome(game));
}

TEST(Arenas, ThreeLossesEndARunAndOnlyItsWinsAreCounted) {
    TestGame game({.Prepare = [](TestGame& game) {
        BookSoloWins(game, 2);
        // Picks the prize that BookSoloWins leaves open, so that no choice stands before the table
        // later.
        Draft(game, game.Ouid, "solo");
    }});
    // The losses are booked only when the client is already at home. It then meets the end of the
    // run at the table and not as rewards in the menu.
    ASSERT_TRUE(IsHome(game));
    // Opponents are counted from 0, their coins from 1.
    for (int match : {4, 4, 6})
        AddMatch(game.Backend, game.Ouid, "solo", match, Lost);
    EnterSolo(game);
    // Index 4 lost twice, so the fifth coin has both marks. With the loss against index 6 that
    // makes three, which ends the run.
    ASSERT_TRUE(game.See("Opponent5/LossIndicatorContainer/Second"));
    ASSERT_TRUE(game.See("_winsValue"));
    game.TakeStrip("SoloLost", 1.5);
    ASSERT_TRUE(IsGone(game, "Opponent2"));
    EXPECT_EQ(game.TextOf("_winsValue"), "2");
    // The coins of opponents who were not beaten go away too, and the count is of the 2 wins
    // alone.
    EXPECT_FALSE(game.Find("Boss") || game.Find("Opponent5"));
    ASSERT_TRUE(TakeRewardsBackTo(game, "SoloArena"));
    EXPECT_TRUE(game.Find("_playerRankToken/9"));
}

TEST(Arenas, ARunWithoutAWinCountsNoneAndGetsNoHonours) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    // As above, the run must end after the client has started, so that the arena itself shows the
    // result.
    ASSERT_TRUE(IsHome(game));
    for (int i = 0; i < 3; i++)
        AddMatch(game.Backend, game.Ouid, "solo", i, Lost);
    EnterSolo(game);
    ASSERT_TRUE(game.See("_winsValue"));
    game.TakeStrip("SoloWithoutAWin", 1.5);
    EXPECT_EQ(game.TextOf("_winsValue"), "0");
    // The player's honours are left out for 0 wins, but the rewards still follow.
    EXPECT_FALSE(game.Find("_winsContainer/Player"));
    EXPECT_TRUE(game.Reach("RewardsState"));
}

TEST(Arenas, ARunWhoseRewardsAreTakenInTheMenuIsOver) {
    TestGame game({.Prepare = [](TestGame& game) {
        Draft(game, game.Ouid, "solo");
        // Booked before the start, these losses make the main menu offer the rewards first. Once
        // they are taken there, the arena must not show the old run again.
        for (int i = 0; i < 3; i++)
            AddMatch(game.Backend, game.Ouid, "solo", i, Lost);
    }});
    game.Press("_buttonConfirm");
    TakeRewards(game);
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_soloBtn", "SoloArena"});
    EXPECT_TRUE(game.See("_goldFeeButton", 2));
}

TEST(Arenas, GoldThatArrivesAtTheDoorPaysForARun) {
    using LocalServer::Currency, LocalServer::Possessions;
    TestGame game({.Prepare = [](TestGame& game) {
        Possessions owned(game.Backend, game.Ouid);
        // Takes all the gold, whatever the account starts with, so the fee cannot be paid at
        // first.
        owned.Spend(Currency::gold, owned.Amount(Currency::gold));
    }});
    EnterVersus(game);
    ASSERT_TRUE(game.See("_goldFeeButton"));
    EXPECT_FALSE(CanPress("_goldFeeButton"));
    Possessions(game.Backend, game.Ouid).Add(Currency::gold, LocalServer::TicketPrice);
    // The client learns of the added gold only by this refresh. The fee button then has to become
    // usable while its window is open.
    game.Services().Profile->Refresh();
    game.Press("_goldFeeButton");
    EXPECT_TRUE(game.See("_arenaClassSelectWin"));
}

TEST(Arenas, MissingTicketsAreBoughtOnTheWay) {
    TestGame game({.Prepare = [](TestGame& game) {
        LocalServer::Possessions owned(game.Backend, game.Ouid);
        owned.Spend(LocalServer::Currency::tickets, owned.Amount(LocalServer::Currency::tickets));
        game.Backend.ChangeAccount(game.Ouid).owned.packages.clear();
    }});
    EnterVersus(game);
    game.Look("VersusDoor");
    game.MoveMouse(game.Find("_vsArenaRankedWidget"));
    EXPECT_TRUE(game.See("widget_currentArena_tip", 1)) << "The badge tells which rank its number stands for.";
    // Without tickets, gold is what the window selects first.
    EXPECT_EQ(game.Find("ArenaPurchaseWin")->GetComponent<QuorrinWindow>()->DefaultSelectable(),
              game.Find("_goldFeeButton"));
    game.Press("_otherFeeButton");
    ASSERT_TRUE(game.Until([] { return PurchaseController::Instance()->IsPurchasePickerUp(); }));
    EXPECT_FALSE(game.Find("_otherFeeButton"));
    // Goes to the shop for tickets but buys a pack of cards and leaves. The arena must not go on
    // waiting for tickets that were not bought.
    PressAll(game, {"_packsContainer", "_filterParent/Core", "Offer", "_goldButton", "_exitBtn"});
    EXPECT_TRUE(game.See("_otherFeeButton", 2)) << "No tickets are on their way.";

    PressAll(game, {"_otherFeeButton", "_ticketsContainer", "Offer", "_goldButton"});
    ASSERT_TRUE(game.See("_arenaClassSelectWin")) << "Also by the tickets in the bars.";
    game.Run(1);
    // The ticket that was bought has been spent at once on the fee, without another press.
    EXPECT_EQ(game.Services().Profile->ProfileDescription().tickets, 0);
    // A pack and a ticket were paid, and each of them once.
    EXPECT_EQ(game.Services().Profile->ProfileDescription().gold,
              StartGold - LocalServer::PackPrice - LocalServer::TicketPrice);
}

TEST(Arenas, TicketsThatComeLatePayTheFeeThatWasPressed) {
    using LocalServer::Currency, LocalServer::Possessions;
    TestGame game({.Prepare = [](TestGame& game) {
        Possessions owned(game.Backend, game.Ouid);
        owned.Spend(Currency::tickets, owned.Amount(Currency::tickets));
    }});
    EnterVersus(game);
    game.Press("_otherFeeButton");
    // The shop reports success, but the backend books nothing, as if the tickets were still on
    // their way.
    game.AnswerOnce("/Shop/purchaseWithGold", {.Body = R"({"resultCode": 0})"});
    PressAll(game, {"Offer", "_goldButton"});
    ASSERT_TRUE(game.See("_otherFeeButton"));
    // The fee is pressed once more, and the shop that opens is left without buying.
    PressAll(game, {"_otherFeeButton", "_exitBtn"});
    game.Run(2);
    // The ticket arrives only now. It pays the fee that was pressed before, so the classes appear
    // without a further press.
    Possessions(game.Backend, game.Ouid).Add(Currency::tickets, 1);
    game.Services().Profile->Refresh();
    EXPECT_TRUE(game.See("_arenaClassSelectWin", 5));
}

TEST(Arenas, ASearchThatEndsUnlocksTheMenus) {
    TestGame game(WithAVersusRun());
    EnterVersus(game);
    ASSERT_TRUE(IsAtTable(game));
    game.Look("VersusTable");
    game.Press("_playButton");
    ASSERT_TRUE(game.See("_cancelButton"));
    ASSERT_TRUE(game.Until([&] { return game.TextOf("_seekingStatusElapsedValue") == "00:02"; }));
    EXPECT_EQ(game.TextOf("_seekingStatusEstimatedValue"), "00:05");
    game.Look("VersusSearch");
    // Going back has no effect during a search: the button to cancel can still be pressed
    // afterwards.
    Escape(game);
    game.Press("_cancelButton");
    EXPECT_FALSE(IsLocked());

    game.Press("_playButton");
    ASSERT_TRUE(game.See("_cancelButton"));
    // This time the search ends in the service and not by the button, and the screen has to follow
    // and unlock all the same.
    game.Services().Matching->MatchRequestCancel();
    ASSERT_TRUE(game.See("_playButton"));
    EXPECT_FALSE(IsLocked());
}

TEST(Arenas, WhoResignsDuringASearchIsRewardedForTheWins) {
    TestGame game(WithAVersusRun());
    EnterVersus(game);
    ASSERT_TRUE(IsAtTable(game));
    game.Press("_playButton");
    ASSERT_TRUE(game.See("_cancelButton"));
    Resign(game);
    ASSERT_TRUE(game.See("_winsValue"));
    // Resigning also has to end the search, or a match could still be found for a run that is
    // over.
    EXPECT_EQ(game.Services().Matching->CurrentMatchRequestId(), "");
    game.TakeStrip("VersusEnd", 2.5);
    std::string counted;
    ASSERT_TRUE(game.Until([&] {
        // The number counts up and disappears before the state changes, so the last text seen is
        // kept. It has to be 3, the wins of WithAVersusRun.
        counted = game.Find("_winsValue") ? game.TextOf("_winsValue") : counted;
        return game.CurrentState() != "VersusArena";
    }));
    EXPECT_EQ(counted, "3");
    EXPECT_TRUE(TakeRewardsBackTo(game, "VersusArena"));
}

TEST(Arenas, TheSeventhWinEndsAVersusRunAndShowsTheTopTier) {
    TestGame game({.Prepare = [](TestGame& game) {
        // Starts from an empty rank, so that what is shown at the end comes from this run.
        game.Backend.ChangeAccount(game.Ouid).ranks["versusArenaV2"] = {};
        Draft(game, game.Ouid, "versus");
        for (int i = 0; i < 6; i++)
            AddMatch(game.Backend, game.Ouid, "versus", 0, Won);
    }});
    EnterVersus(game);
    game.Press("_playButton");
    // Ben needs a run of his own and joins the same mode, so that the waiting search is matched
    // with him. When he concedes, the six booked wins become seven.
    const std::string ben = game.AddPlayer("Ben");
    Draft(game, ben, "versus");
    Join(game, ben, MatchMode::VersusArena);
    ASSERT_TRUE(game.See("[GameBoard]"));
    ComeAndConcede(game, ben);
    ASSERT_TRUE(GoOnTo(game, "VersusArena"));
    ASSERT_TRUE(game.See("_winsValue"));
    EXPECT_TRUE(game.Until([&] { return game.TextOf("_winsValue") == "7"; }));
    ASSERT_TRUE(game.See("RankedResultWin/_legendRankLbl"));
    game.Run(4);
    game.Look("VersusTopTier");
    game.Press("continueBtn");
    EXPECT_TRUE(TakeRewardsBackTo(game, "VersusArena"));
}

TEST(Arenas, BackWorksWhileTheCoinsComeIn) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "versus"); }});
    EnterVersus(game);
    auto tokens = game.Find("_matchTokens")->GetComponent<Animator>();
    // Late in the animation but still within it, which the next line makes sure of. The versus
    // table uses the same state, "SoloArenaEnter".
    ASSERT_TRUE(game.Until([&] { return tokens->Current().NormalisedTime > 0.8f; }));
    ASSERT_TRUE(tokens->IsIn("SoloArenaEnter"));
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Reach("MainMenu") && game.See("_controls/_playBtn"));
    // The table must not stay behind when it is left before its coins have settled.
    EXPECT_FALSE(game.Find("_arenaOpponentsWin"));
}

TEST(Arenas, RefusalsEndOnAScreenThatWorks) {
    TestGame game;
    // Used after each failed call. An ASSERT in here leaves only the lambda, and the test goes on
    // with its next step.
    auto dismissDialog = [&] {
        ASSERT_TRUE(game.Until(HasDialog));
        game.Run(1);
        // The failed call is told by itself, and then what the arena makes of it.
        EXPECT_EQ(WinManager::Instance()->PopupCount(), 2);
        game.Look("ArenaRefused");
        for (int dialogs = 2; dialogs > 0; dialogs--) {
            // A dialog without a button to confirm is closed with the back key. Both have to go,
            // one after the other.
            if (Ref<SceneObject> confirm = game.Find("_buttonConfirm"))
                game.PressAt(confirm);
            else
                game.PressKey(Key::Escape);
            game.Run(1);
        }
        ASSERT_FALSE(HasDialog());
    };
    EnterVersus(game);
    // Only one call fails, so pressing the same button again afterwards buys the run.
    game.AnswerOnce("/Arena/purchaseArena", {.Status = 500});
    game.Press("_goldFeeButton");
    dismissDialog();
    game.AnswerOnce("/Arena/selectClassType", {.Status = 500});
    PressAll(game, {"_goldFeeButton", "_arenaClassSelectWin/Left", "_buttonConfirm"});
    dismissDialog();
    ASSERT_TRUE(IsHome(game));

    // The run is already paid, so the arena opens with the choice of the class and asks for no
    // fee.
    EnterVersus(game);
    game.AnswerOnce("/Arena/selectCard", {.Status = 500});
    PressAll(game, {"_arenaClassSelectWin/Left", "_buttonConfirm"});
    PressChoice(game);
    dismissDialog();
    EXPECT_TRUE(IsHome(game));
    // Three refusals later, a single ticket has been paid, and the failed purchase has cost
    // nothing.
    EXPECT_EQ(game.Services().Profile->ProfileDescription().gold, StartGold - LocalServer::TicketPrice);
}

TEST(Arenas, TheGamepadPicksAPrizeAndAnOpponent) {
    TestGame game({.Prepare = [](TestGame& game) { BookSoloWins(game, 1); }});
    TestGamepad gamepad(game);
    auto press = [&](SDL_GameControllerButton button) {
        gamepad.Press(button);
        game.Run(0.5);
    };
    // The selection may lie on a child of the named object, so its parents count as well.
    auto isIn = [](const char* name) {
        return Selection::Current() && Selection::Current()->IsOrLiesUnder(*TestGame::Find(name));
    };
    EnterSolo(game);
    ASSERT_TRUE(game.See("_prizeTitle"));
    // Four steps to the right lead past the offered cards into the list of the deck, and one to
    // the left leads back to the offer.
    for (int i = 0; i < 4; i++)
        press(SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
    EXPECT_TRUE(isIn("_deckCardsOverview"));
    press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    ASSERT_TRUE(isIn("_cardChoiceContainer"));
    press(SDL_CONTROLLER_BUTTON_A);

    ASSERT_TRUE(IsAtTable(game));
    // Opponent1 was beaten in Prepare, so the selection begins at the next one.
    EXPECT_TRUE(game.See("Opponent2/_selectedFx"));
    press(SDL_CONTROLLER_BUTTON_DPAD_UP);
    EXPECT_TRUE(game.Find("Opponent3/_selectedFx") && !game.Find("Opponent2/_selectedFx"));
    press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    // Opponent3 has the index 2, so the match that was requested is the one the gamepad chose.
    EXPECT_EQ(SettingsManager::Instance()->LastRetryMatchRequestData->Request.arenaMatchOrderIndex, 2);
}
