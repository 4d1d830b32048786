/*
 * Plays a newcomer's first session on a simulated client and checks which guide is shown at each
 * point, what a restart brings back and how a refused request is got over. The helpers in the
 * unnamed namespace each play one stretch, such as the scroll, a match or the shop, and check
 * where it begins and ends. The tests chain them, so a helper has to be called in the place where
 * the one before it leaves the game. GoOnUntil bridges the stretches between them by pressing
 * whatever leads on until a condition holds. Progress is read back through the Has flags, the
 * current state and the list of hints.
 */
#include "cinematics/CinematicPlayer.h"
#include "config/modes/Goods.h"
#include "engine/Scenes.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/protocol/CardCommand.h"
#include "match/session/GameNetworkManager.h"
#include "store/rewards/RewardContainer.h"
#include "tests/onboarding/Newcomer.h"
#include "tests/store/Shopper.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/PackTable.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/Tutorial.h"

using namespace Journey;
using namespace Newcomer;

namespace {

// A new player with a slow line, who never hears two guides at once.
class SlowGame : public TestGame {
public:
    // The handlers are copied before the wildcards are added, so that a delayed request is
    // answered by the earlier set and not by the wildcard itself. Both methods get the same delay,
    // which gives overlapping guides time to show.
    SlowGame() : TestGame({.IsNew = true}) {
        const HttpHandlers usual = Http.Handlers;
        for (const char* method : {"GET", "POST"}) {
            Http.Handlers.Add(method, "/*", [usual](const ServerRequest& request) {
                ServerReply reply = usual.Answer(request);
                reply.Delay = 0.6;
                return reply;
            });
        }
    }

private:
    // Gathers whatever guides the player at this moment into one list: hints, a dialog, the
    // rewards window and films. One entry or none is fine. Two, say "DoinkerMenuOpenPacks" and
    // "dialog", fail the test, and the message names both.
    void WorkBesideClient() override {
        TestGame::WorkBesideClient();
        // Without a WinManager there is nothing to look at yet. After a first failure the check
        // rests, so that one clash is not reported again on later calls.
        if (!WinManager::Instance() || testing::Test::HasFailure())
            return;
        Names guides = Hints();
        // These are about the dialog or the rewards with which they come, or answer a wrong move.
        std::erase_if(guides, [](const std::string& hint) {
            return hint == "DoinkerMenuMainMenuPlayBtn" || hint.starts_with("DoinkerMenuReward") ||
                   hint.ends_with("_before_ending");
        });
        if (HasDialog())
            guides.push_back("dialog");
        if (Find("RewardsWin"))
            guides.push_back("rewards");
        // A player object can exist without showing anything, so only one that is showing counts,
        // under its film's name.
        for (const Ref<CinematicPlayer>& player : SceneObject::FindAll<CinematicPlayer>()) {
            if (player->IsShowing())
                guides.push_back(player->GetCinematicId().UniqueName);
        }
        if (guides.size() < 2)
            return;
        ADD_FAILURE() << testing::PrintToString(guides) << " at once";
        TakePicture("TwoGuides");
    }
};

// The agreement has to be ticked before it can be confirmed, so the order of the three presses
// matters.
void SignOn(TestGame& game) {
    PressAll(game, {"_firstTimeSignOnWin/_option2Button", "LegalWin/_agreeToggle", "LegalWin/_confirmlBtn"});
}

// Needs a film that is about to show or already does, and returns once its player is gone.
void SkipFilm(TestGame& game) {
    ASSERT_TRUE(game.See("CinematicPlayer"));
    game.Run(1);
    game.TakePicture("Film");
    // The skip button need not be there from the start, so the picture itself is pressed every 0.5
    // until the button turns up. The loop also ends if the film goes away.
    while (game.Find("CinematicPlayer") && !game.Find("_skipButton")) {
        game.PressAt(Vector2(400, 400));
        game.Run(0.5);
    }
    game.Press("_skipButton");
    ASSERT_TRUE(IsGone(game, "CinematicPlayer"));
}

// The scroll takes two presses: the first brings the title of the story, the second opens it and
// starts a film, which is skipped here too. Callers therefore go on with what follows that film.
void OpenScroll(TestGame& game) {
    ASSERT_TRUE(game.See("_scroll", 120));
    game.PressAt(game.Find("_scroll"));
    game.TakeStrip("ScrollDrops", 0.9);
    ASSERT_TRUE(Reads(game, "firstStory.title"));
    // Only a game with a mouse can point at the scroll. The pointer goes to a corner first, so
    // that it then moves onto the scroll before the picture is taken.
    if (!game.IsPhone()) {
        game.MoveMouse(Vector2(10, 10));
        game.MoveMouse(game.Find("_scroll"));
    }
    game.Look("Scroll");
    game.PressAt(game.Find("_scroll"));
    game.TakeStrip("ScrollOpens", 1.9);
    SkipFilm(game);
}

// Waits for the picker, so it also proves that the game leads there, for instance after a restart.
void ChooseAvatar(TestGame& game) {
    ASSERT_TRUE(game.Reach("AvatarPickerState"));
    game.Look("FirstAvatar");
    PressAll(game, {"Slots/First", "_doneBtn"});
}

// Plays creatures and attacks the opponent, except in the turn in which the lesson wants a fight.
void MakeMove(BoardPlayer& player, int& turn) {
    using CardCommandStateUtilities::LogicalAnd;
    constexpr int TurnOfFight = 4;
    BoardInput& input = BoardPlayer::Input();
    auto card = [&](int32_t uid) { return input.Board().FindCardByNetUid(uid); };
    // A copy, so that the commands and targets read below do not depend on what the input does
    // with its own list while a move is made.
    const CcgRpc::CardCommandList list = *input.List();
    if (list.is_mulligan_phase())
        return player.Mulligan();
    // When ending the turn is not on offer, the game wants some particular answer instead of a
    // free move, and BoardPlayer picks one.
    if (std::ranges::none_of(list.valid_commands(), [](const auto& c) { return LogicalAnd(&c, CardCommand::EndTurn); }))
        return player.MoveByChance();
    // One call makes one move: the first command in the list that can be carried out decides,
    // whether it is an attack or a card to play. The caller comes back for the next.
    for (const CcgRpc::CardCommandState& command : list.valid_commands()) {
        if (LogicalAnd(&command, CardCommand::Attack)) {
            const auto& targets = command.attack_targets();
            // The comparison flips the wanted kind of target. In turn 3 it reads "is an avatar !=
            // false" and finds the avatar; in turn 4 it reads "is an avatar != true" and finds a
            // creature.
            auto best = std::ranges::find_if(targets, [&](int32_t uid) {
                return card(uid)->ClientCard->HasCardSubtype(CardSubtype::Avatar) != (turn == TurnOfFight);
            });
            // If no target is of the wanted kind, the first one is taken, which relies on an
            // attack command bringing at least one target.
            return player.Aim(card(command.card_net_uid()), card(best == targets.end() ? targets[0] : *best));
        }
        // A card is passed over as soon as its command reports a full lane, which leaves the turn
        // to end if nothing else can be done.
        if (LogicalAnd(&command, CardCommand::PlayToPosition) && command.full_board_lanes() == 0)
            return player.Play(card(command.card_net_uid()));
    }
    // Reached only when there is nothing left to attack with or to play. The counter belongs to
    // PlayMatch, which takes the new number as its cue to fumble once more.
    turn++;
    player.EndTurn();
}

// Takes a card and puts it back, and wants to end the turn before the lesson allows it.
void Fumble(TestGame& game, bool mayEndTurn) {
    const BoardState& board = BoardPlayer::Input().Board();
    const auto hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player)->AllCards();
    // The first card is dropped where the last one lies, so it stays in the hand. That takes at
    // least two cards.
    if (hand.size() > 1) {
        const Vector2 place = BoardPlayer::PointOn(hand.back());
        Carry(game, BoardPlayer::PointOn(hand.front()), place);
        Drop(game, place);
        game.Run(0.5);
    }
    // Where the turn may be ended, the press below would really end it, so it is tried only while
    // the lesson forbids it.
    if (mayEndTurn)
        return;
    // The press must change nothing: after a pause it is still the player's turn, and exactly one
    // hint says what to do instead.
    game.PressAt(Ref(&board.MatchUI->EndTurnButton->Object()));
    game.Run(6);
    EXPECT_TRUE(board.IsLocalPlayersTurn());
    EXPECT_EQ(Hints().size(), 1u) << "nothing to go by";
}

// The first turnsWithLesson turns are those in which ending the turn early must be refused. With
// 2, Fumble gets false in turns 1 and 2 and true from turn 3 on; with the default 0 it gets true
// from the start.
void PlayMatch(TestGame& game, int turnsWithLesson = 0) {
    ASSERT_TRUE(game.Reach(GameNetworkManager::MatchScene));
    BoardPlayer player(game);
    // Each pass answers one request of the game. A failed assertion in a helper leaves only that
    // helper, so the loop has to look for failures itself or it would play on.
    for (int turn = 1, lastFumble = 0; !testing::Test::HasFailure() && player.UntilAsked();) {
        // A text box is confirmed before anything else. Otherwise the exchange lets Fumble run
        // once a turn: in turn 1 it compares 0 with 1 and fumbles, on the next pass 1 with 1 and
        // moves. During the mulligan it is not evaluated, so the first fumble is kept for the turn
        // itself.
        if (Tutorial::Get().IsConfirmTextboxVisible())
            game.Press("_continueBtn");
        else if (!BoardPlayer::Input().IsWaitingOnMulliganDecision() && std::exchange(lastFumble, turn) != turn)
            Fumble(game, turn > turnsWithLesson);
        else
            MakeMove(player, turn);
    }
}

// Presses whatever leads on: films, results, rewards, quests and dialogs.
bool GoOnUntil(TestGame& game, const std::function<bool()>& isThere) {
    constexpr const char* QuestBoard = "QuestWin/_background";
    // Up to 90 rounds, each waiting at most 1.5 for the goal before pressing anything. The
    // condition is asked many times over, so it must not change the game.
    for (int step = 0; step < 90 && !game.Until(isThere, 1.5); step++) {
        for (const Ref<RewardContainer>& reward : SceneObject::FindAll<RewardContainer>()) {
            if (reward && !reward->IsOpened())
                game.PressAt(reward);
        }
        // The order is a ranking: only the first name that is found and can be pressed gets a
        // press, then the goal is checked again. A dialog's confirm button thus goes before
        // whatever lies further down the list.
        for (const char* name : {"_buttonConfirm", "_continueBtn", "_closeBtn", "QuestChooseWin/First", QuestBoard,
                                 "_skipButton", "Choices/First/Button", "_clickAnywhereBtn", "_deckCard",
                                 "_newAllyWin/_bkdButton", "ChapterSelectWin/_playButton", "_videoContainerButton"}) {
            if (auto button = game.Find(name); button && CanPress(name)) {
                // The quests themselves take no press.
                game.PressAt(name == QuestBoard ? game.Find("QuestWin/_hint") : button);
                break;
            }
        }
    }
    // The goal may have been reached after the last round's press, so it is asked afresh here and
    // for the result. The picture shows what the walk could not get past.
    if (!isThere())
        game.TakePicture("Stuck");
    return isThere();
}

bool IsInMatch() {
    return Scenes::Active() == GameNetworkManager::MatchScene;
}

// Hints also appear in matches and in other states, so the main menu is required as well.
// Otherwise GoOnUntil would stop too early.
bool HasHint() {
    return !Hints().empty() && TestGame::CurrentState() == "MainMenu";
}

// Presses beside what a hint is about, and reads it again.
void PressBeside(TestGame& game, const char* control, const std::string& hint) {
    game.Run(1);
    game.PressAt(game.Find(control));
    game.Run(6);
    // The whole list is compared: the hint must still be there, and no second one may have joined
    // it.
    EXPECT_EQ(Hints(), Names{hint});
}

// Starts in the main menu with the hint at the shop, while the play button is still locked. It
// returns right after the press that pays, without waiting for the answer, so a caller can arrange
// for a refusal beforehand and look at the outcome itself.
void BuyPack(TestGame& game) {
    ASSERT_TRUE(Reads(game, "DoinkerMenuShopBtnCTA"));
    EXPECT_FALSE(CanPress("_controls/_playBtn"));
    PressBeside(game, "_controls/_playBtn", "DoinkerMenuShopBtnCTA");
    game.Press("_storeBtn");
    ASSERT_TRUE(game.See("Offer/_wares") && Reads(game, "DoinkerMenuShopIndividualPacks"));
    // Escape must not lead out of the lesson: the offer is pressed next and has to be there still.
    Escape(game);
    game.Press(Shopper::Offer(NewPlayer::ShopIndividualPackItemKey_));
    ASSERT_TRUE(Reads(game, "DoinkerMenuShopPurchasePack"));
    game.Press("_goldBtn");
}

// A card that is still face down gets up to four presses with a pause after each. Callers then
// check for the hint at the back button, which shows whether the turning was enough.
void TurnCards(TestGame& game) {
    for (const Ref<Card3D>& card : PackTable::Cards()) {
        // A legendary one comes forward and covers the others for a while.
        for (int tries = 0; card->IsFlipped() && tries < 4; tries++) {
            game.PressAt(card);
            game.Run(3);
        }
    }
}

// Needs the main menu with the hint at the packs and one core pack at least. The pack is first
// carried near the target and put back, then really opened, so both hints of the lesson and the
// return between them are tested.
void OpenPack(TestGame& game) {
    ASSERT_TRUE(Reads(game, "DoinkerMenuOpenPacks"));
    game.Press("_packsContainer");
    ASSERT_TRUE(game.Reach("PackOpenState") && Reads(game, "DoinkerMenuPackOpenUnopenedPack"));
    EXPECT_EQ(Hints().size(), 1u);
    const Vector2 target = TestGame::Place(PackTable::Target()).Position;
    const Vector2 pack = TestGame::Place(PackTable::PackOf("cardpack_core")).Position;
    // Stopping short of the target by 150 and 100 keeps the pack in hand, which is enough for the
    // hint to change to the place where it opens.
    Carry(game, pack, target - Vector2(150, 100));
    ASSERT_TRUE(Reads(game, "DoinkerMenuPackOpenOpenLocation"));
    // Back onto the shelf.
    Carry(game, target - Vector2(150, 100), pack);
    Drop(game, pack);
    game.Run(6);
    EXPECT_EQ(Hints(), Names{"DoinkerMenuPackOpenOpenLocation"});
    // The pack's place is asked for again, since it has been moved since the last time.
    Carry(game, TestGame::Place(PackTable::PackOf("cardpack_core")).Position, target);
    Drop(game, target);
    game.Run(5);
    TurnCards(game);
    ASSERT_TRUE(Reads(game, "DoinkerMenuBackButton"));
    game.Press("_backBtn");
}

// The lambda keeps only the pointer, so the name has to outlive the returned options. String
// literals, as used here, do.
auto WithFivePacksAnd(const char* another) {
    return Lacking({Flag::IsPackOpenTutorialComplete}, [another](TestGame& game) {
        LocalServer::Possessions owned(game.Backend, game.Ouid);
        owned.AddPackages("cardpack_core", 5);
        owned.AddPackages(another, 1);
    });
}

// Leaves the game in the pack state, with the results confirmed and the hint at the back button
// showing. While the results are up there must be no hint at all.
void OpenFivePacksAtOnce(TestGame& game) {
    ASSERT_TRUE(Reads(game, "DoinkerMenuOpenPacks"));
    game.Press("_packsContainer");
    ASSERT_TRUE(game.Reach("PackOpenState") && Reads(game, "DoinkerMenuPackOpenUnopenedPack"));
    PressAll(game, {"First/OpenThese", "_buttonConfirm"});
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    EXPECT_EQ(Hints(), Names{});
    game.Press("_massOpenOkBtn");
    ASSERT_TRUE(Reads(game, "DoinkerMenuBackButton"));
}

}  // namespace

TEST(FirstRun, LeadsFromTheScrollToTheFourthChapterOneGuideAfterTheOther) {
    SlowGame game;
    SignOn(game);
    OpenScroll(game);
    ChooseAvatar(game);
    SkipFilm(game);
    // Two turns with a lesson belong to the first match only. The second match below takes the
    // default, so an early end of the turn is not tried there.
    PlayMatch(game, 2);
    ASSERT_TRUE(GoOnUntil(game, [] { return TestGame::CurrentState() == "StoryState"; }));
    EXPECT_TRUE(Has(Flag::HasWonFirstMatch) && Has(Flag::HasSeenWelcomePopup));

    ASSERT_TRUE(GoOnUntil(game, &IsInMatch));
    PlayMatch(game);
    ASSERT_TRUE(GoOnUntil(game, &HasHint));
    ASSERT_TRUE(Has(Flag::HasUnlockedMenu) && Has(Flag::HasUnlockedSoloArena));

    BuyPack(game);
    ASSERT_TRUE(GoOnUntil(game, &HasHint));
    OpenPack(game);
    ASSERT_TRUE(GoOnUntil(game, &HasHint) && Reads(game, "DoinkerMenuMainMenuPlayBtn"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1") && game.See("QuestWin"));
    ASSERT_TRUE(GoOnUntil(game, [] { return !TestGame::Find("QuestWin"); }));

    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    // The label only has to begin with the chapter's title, so further text after it does no harm.
    EXPECT_TRUE(GoOnUntil(game, [&] {
        return game.Find("ChapterSelectWin/_playButton") &&
               game.TextOf("_activeChapterText").starts_with(Localized("story.chapter2"));
    }));
}

TEST(FirstRun, ARestartLeadsBackToTheScrollOrTheAvatars) {
    TestGame game({.IsNew = true});
    SignOn(game);
    ASSERT_TRUE(game.See("_scroll", 120));
    Restart(game);
    OpenScroll(game);
    ASSERT_TRUE(game.Reach("AvatarPickerState"));
    // Choosing the avatar comes straight after this restart, so the scroll, once opened, must not
    // come back.
    Restart(game);
    ChooseAvatar(game);
    EXPECT_TRUE(game.See("CinematicPlayer"));
}

TEST(FirstRun, WhoeverGivesTheLessonUpGoesOnAndMeetsItAgainAfterARestart) {
    TestGame game({.IsNew = true});
    SignOn(game);
    OpenScroll(game);
    ChooseAvatar(game);
    // The comparison is with a list of one, so the walk ends only when this hint stands alone.
    ASSERT_TRUE(GoOnUntil(game, [] { return Hints() == Names{"play_first_card"}; }));
    Escape(game);
    PressAll(game, {"Concede", "_buttonConfirm"});
    // Giving up must take the hints away while the match scene is still active, not merely by
    // leaving it.
    EXPECT_TRUE(game.Until([] { return Hints().empty(); }) && IsInMatch());
    ASSERT_TRUE(GoOnUntil(game, [] { return TestGame::CurrentState() == "StoryState"; }));
    EXPECT_FALSE(Has(Flag::HasWonFirstMatch));

    Restart(game);
    // Neither the scroll nor the avatars are expected again: with the first match not won, the
    // film leads straight back to a match.
    SkipFilm(game);
    EXPECT_TRUE(game.Reach(GameNetworkManager::MatchScene));
}

TEST(FirstRun, RefusalsOfTheBackendEndInADialogThatLeadsOn) {
    TestGame game({.IsNew = true});
    SignOn(game);
    // The handler reads this through a reference on each request, so setting it to false later
    // ends the refusals without a new handler.
    bool refuses = true;
    const HttpHandlers usual = game.Http.Handlers;
    game.Http.Handlers.Add("POST", "/Profile/setOnboardingProgress", [&](const ServerRequest& request) {
        return refuses ? ServerReply{.Body = R"({"resultCode": 1})"} : usual.Answer(request);
    });
    OpenScroll(game);
    ASSERT_TRUE(game.Until(&HasDialog));
    game.Look("FirstRunRefused");
    // The dialog comes only after the request has gone out three times. Its button then starts
    // another attempt, which is let through.
    EXPECT_EQ(game.Http.RequestsTo("/Profile/setOnboardingProgress").size(), 3u);
    refuses = false;
    game.Press("_buttonConfirm");

    // A single refusal each for the next two steps: the first request fails and brings the dialog,
    // and the one after its confirmation gets the usual answer.
    game.AnswerOnce("/Campaigns/setChapterDialogStatus", {.Body = R"({"resultCode": 1})"});
    ChooseAvatar(game);
    ASSERT_TRUE(game.Until(&HasDialog));
    game.Press("_buttonConfirm");
    game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 1})"});
    SkipFilm(game);
    ASSERT_TRUE(game.Until(&HasDialog));
    game.TakeErrors();
    EXPECT_TRUE(GoOnUntil(game, &IsInMatch));
}

TEST(FirstRun, AMatchThatTheBackendDropsIsAskedForAgain) {
    TestGame game({.IsNew = true});
    SignOn(game);
    OpenScroll(game);
    ChooseAvatar(game);
    const HttpHandlers usual = game.Http.Handlers;
    // The request for a match is accepted first and dropped at the refresh, so the failure comes
    // while the player is already waiting.
    game.Http.Answer("POST", "/Matching/add", {.Body = R"({"resultCode":0,"refreshPeriodSeconds":3,"poolName":"a"})"});
    game.Http.Answer("POST", "/Matching/refresh", {.Body = R"({"resultCode":5})"});
    SkipFilm(game);
    ASSERT_TRUE(game.Until(&HasDialog));
    game.TakeErrors();
    // The usual handlers have to be back before the button is pressed, or the new request would be
    // dropped like the first.
    game.Http.Handlers = usual;
    game.Press("_buttonConfirm");
    EXPECT_TRUE(GoOnUntil(game, &IsInMatch));
}

TEST(FirstRun, ALateStoryListEndsInADialogThatAsksAgain) {
    TestGame game({.IsNew = true});
    bool answers = false;
    const HttpHandlers usual = game.Http.Handlers;
    // Set up before signing on, so that the first request for the list already fails.
    game.Http.Handlers.Add("GET", "/Campaigns/list", [&](const ServerRequest& request) {
        return answers ? usual.Answer(request) : ServerReply{.Status = 500};
    });
    SignOn(game);
    ASSERT_TRUE(game.Until(&HasDialog, 120));
    game.Look("NoStoryList");
    answers = true;
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.See("_scroll", 120));
    game.TakeErrors();
}

TEST(FirstRun, WhoHasOnlyTheScrollAndTheAvatarLeftEndsInTheMenu) {
    TestGame game;
    // An account that is not new loses all its progress flags, and the refresh lets the client
    // learn of it.
    game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags = 0;
    TestGame::Services().Profile->Refresh();
    // Going to the shop and back enters the menu anew, which is where the scroll has to appear.
    game.Press("_storeBtn");
    Escape(game);
    OpenScroll(game);
    ChooseAvatar(game);
    EXPECT_TRUE(IsHome(game));
}

// From the very first menu, which the rewards leave at once.
TEST(FirstRun, ThePersonalOfferIsGoneOnceItIsBought) {
    TestGame game(Lacking({Flag::HasSeenMainMenu}));
    PressAll(game, {"_buttonConfirm", "_targetedSaleWidget", "TargetedSaleWin/_goldBtn"});
    EXPECT_TRUE(game.Reach("RewardsState") && IsGone(game, "TargetedSaleWin"));
}

TEST(FirstRun, ThePersonalOfferOnlyCountsDown) {
    TestGame game(Lacking({Flag::IsShopTutorialComplete, Flag::IsPackOpenTutorialComplete},
                          [](TestGame& game) { game.Backend.ChangeAccount(game.Ouid).sale = {}; }));
    // Read from the catalogue on each call, so that the value after the refresh is the new one.
    auto secondsLeft = [] { return ShopAccess::Service()->ChannelCatalog()->activeTargetedSale->secondsRemaining; };
    const auto before = secondsLeft();
    game.Run(100);
    ShopAccess::Service()->Refresh();
    // Strictly less is asked for: a countdown that began again with the refresh would show the old
    // value and fail.
    EXPECT_TRUE(game.Until([&] { return secondsLeft() < before; }));
}

TEST(FirstRun, ATrialGroupKeepsTheFirstAvatar) {
    TestGame game({.IsNew = true});
    SignOn(game);
    ASSERT_TRUE(game.See("_scroll", 120));
    // Joined while the scroll is still closed. The film of the scroll is then followed directly by
    // the next one, without the picker, and the avatar still counts as selected.
    JoinGroup("SkipAvatarOnboarding", "Yes");
    OpenScroll(game);
    SkipFilm(game);
    EXPECT_TRUE(game.Reach(GameNetworkManager::MatchScene) && Has(Flag::HasSelectedAvatar));
}

TEST(FirstRun, TheMenuIsFreeAlsoWhenTheBackendRefusesTheShopsFlag) {
    TestGame game(Lacking({Flag::IsShopTutorialComplete}));
    game.AnswerOnce("/Profile/setOnboardingProgress", {.Body = R"({"resultCode": 5})"});
    BuyPack(game);
    ASSERT_TRUE(IsHome(game));
    // The refusal leaves the flag unset, and yet the menu has to let the player go elsewhere.
    EXPECT_FALSE(Has(Flag::IsShopTutorialComplete));
    game.Press("_soloBtn");
    EXPECT_TRUE(game.Reach("SoloLandingState"));

    // The next purchase asks for it again.
    Escape(game);
    PressAll(game, {"_storeBtn", "_packsBtn", "_filterParent/Core"});
    game.Run(1);
    game.Press(Shopper::Offer(NewPlayer::ShopIndividualPackItemKey_));
    game.Press("_goldBtn");
    EXPECT_TRUE(game.Until([] { return Has(Flag::IsShopTutorialComplete); }));
}

TEST(FirstRun, ARestartInTheShopOrAtThePackLeadsBackThere) {
    TestGame game(Lacking({Flag::IsShopTutorialComplete, Flag::IsPackOpenTutorialComplete}));
    game.Press("_storeBtn");
    ASSERT_TRUE(Reads(game, "DoinkerMenuShopIndividualPacks"));
    Restart(game);
    // BuyPack begins in the main menu, so this also proves that the restart leads back to the hint
    // at the shop.
    BuyPack(game);
    ASSERT_TRUE(Reads(game, "DoinkerMenuOpenPacks"));
    game.Press("_packsContainer");
    ASSERT_TRUE(game.Reach("PackOpenState"));
    Restart(game);
    OpenPack(game);
    EXPECT_TRUE(GoOnUntil(game, [] { return CanPress("_controls/_playBtn"); }));
}

TEST(FirstRun, WhoeverLeavesThePacksUnboughtFindsBackFromEverywhere) {
    for (bool isPhone : {false, true}) {
        GameOptions options = Lacking({Flag::IsShopTutorialComplete});
        options.IsPhone = isPhone;
        TestGame game(options);
        // Belongs to one game, so the phone's first visit counts as a first visit again. The
        // exchange yields true once, which skips the presses, and false from then on.
        bool isFirstVisit = true;
        for (const char* elsewhere : {"_collectionBtn", "_profileBtn"}) {
            ASSERT_TRUE(Reads(game, "DoinkerMenuShopBtnCTA"));
            game.Press("_storeBtn");
            // Later the lesson only points at the pack.
            if (!std::exchange(isFirstVisit, false))
                PressAll(game, {"_packsBtn", "_filterParent/Core"});
            ASSERT_TRUE(Reads(game, "DoinkerMenuShopIndividualPacks"));
            EXPECT_FALSE(CanPress("_backBtn"));
            game.Press("_exitBtn");
            EXPECT_TRUE(game.Until([] { return Hints().empty(); })) << "of a pack that is out of sight";
            game.Press(elsewhere);
            ASSERT_TRUE(game.Until([] { return TestGame::CurrentState() != "StoreState"; }));
            game.Run(2);
            // Back leads through the shop and not straight to the menu, hence two presses with a
            // state to wait for after each.
            game.Press("_backBtn");
            ASSERT_TRUE(game.Reach("StoreState"));
            game.Run(2);
            game.Press("_backBtn");
            ASSERT_TRUE(game.Reach("MainMenu"));
        }
    }
}

TEST(FirstRun, ARefusedPurchaseIsLedThroughAgain) {
    TestGame game(Lacking({Flag::IsShopTutorialComplete}));
    game.AnswerOnce("/Shop/purchaseWithGold", {.Status = 500});
    BuyPack(game);
    ASSERT_TRUE(game.Until(&HasDialog));
    game.TakeErrors();
    game.Press("_buttonConfirm");
    // The offer's own window closes first.
    game.Run(4);
    game.Look("PurchaseRefused");
    // The lesson resumes at the offer within the shop, not at the menu's hint.
    ASSERT_TRUE(Reads(game, "DoinkerMenuShopIndividualPacks"));
    game.Press(Shopper::Offer(NewPlayer::ShopIndividualPackItemKey_));
    ASSERT_TRUE(Reads(game, "DoinkerMenuShopPurchasePack"));
    EXPECT_EQ(Hints().size(), 1u);
    game.Press("_goldBtn");
    EXPECT_TRUE(game.Until([] { return Has(Flag::IsShopTutorialComplete); }));
}

TEST(FirstRun, WhoeverOpensAllPacksAtOnceIsLedOnToo) {
    TestGame game(WithFivePacksAnd("cardpack_core"));
    OpenFivePacksAtOnce(game);
    game.Press("_buyPacksBtn");
    ASSERT_TRUE(game.Until([] { return PurchaseController::Instance()->IsPurchasePickerUp(); }));
    // The picker covers the packs, so the hint at the way back must be gone. The first press of
    // back closes the picker, the second leaves for the menu.
    EXPECT_EQ(Hints(), Names{});
    game.Press("_backBtn");
    ASSERT_TRUE(game.See("_buyPacksBtn"));
    game.Press("_backBtn");
    EXPECT_TRUE(IsHome(game));
}

TEST(FirstRun, WhoeverIsRefusedAllPacksAtOnceIsLedToThemAgain) {
    TestGame game(WithFivePacksAnd("cardpack_core"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuOpenPacks"));
    game.Press("_packsContainer");
    ASSERT_TRUE(game.Reach("PackOpenState") && Reads(game, "DoinkerMenuPackOpenUnopenedPack"));
    game.AnswerOnce("/Packages/massPackOpening", {.Body = R"({"resultCode": 5})"});
    PressAll(game, {"First/OpenThese", "_buttonConfirm"});
    // The spinner is awaited first, so that the dialog is known to follow from the request for all
    // packs.
    ASSERT_TRUE(game.See("_loadingSpinner") && game.Until(&HasDialog));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(Reads(game, "DoinkerMenuPackOpenUnopenedPack"));
    EXPECT_FALSE(Has(Flag::IsPackOpenTutorialComplete));
}

TEST(FirstRun, WhoHasNoPackLeftAfterALostAnswerSeesTheWayBack) {
    for (bool opensAll : {false, true}) {
        TestGame game(WithFivePacksAnd("cardpack_core"));
        ASSERT_TRUE(Reads(game, "DoinkerMenuOpenPacks"));
        game.Press("_packsContainer");
        ASSERT_TRUE(game.Reach("PackOpenState") && Reads(game, "DoinkerMenuPackOpenUnopenedPack"));
        game.AnswerOnce(opensAll ? "/Packages/massPackOpening" : "/Packages/deliver", {.Body = R"({"resultCode": 5})"});
        if (opensAll) {
            PressAll(game, {"First/OpenThese", "_buttonConfirm"});
            ASSERT_TRUE(game.See("_loadingSpinner"));
        } else {
            const Vector2 target = TestGame::Place(PackTable::Target()).Position;
            Carry(game, TestGame::Place(PackTable::PackOf("cardpack_core")).Position, target);
            Drop(game, target);
        }
        // Taking the packs away on the server together with the refusal gives the state after a
        // lost answer: the client is told of a failure, but the packs are gone.
        game.Backend.ChangeAccount(game.Ouid).owned.packages.clear();
        ASSERT_TRUE(game.Until(&HasDialog));
        // More than one dialog may come up, so they are confirmed until none is left.
        for (; HasDialog(); game.Run(1))
            game.Press("_buttonConfirm");
        Services().Packages->Refresh();
        game.Run(5);
        EXPECT_EQ(Hints(), Names{});
        game.Press("_backBtn");
        EXPECT_TRUE(IsHome(game));
    }
}

TEST(FirstRun, TheHintAboutTheWayBackIsAwayWhileAnotherPackIsOpen) {
    TestGame game(WithFivePacksAnd("cardpack_legendary_tolmere"));
    // Uses up the five core packs and leaves the other kind, with the hint at the back button
    // showing. Opening that one must hide the hint until its cards are turned.
    OpenFivePacksAtOnce(game);
    const Vector2 target = TestGame::Place(PackTable::Target()).Position;
    Carry(game, TestGame::Place(PackTable::PackOf("cardpack_legendary_tolmere")).Position, target);
    Drop(game, target);
    game.Run(5);
    EXPECT_EQ(Hints(), Names{});
    TurnCards(game);
    EXPECT_TRUE(Reads(game, "DoinkerMenuBackButton"));
}

TEST(FirstRun, NoLessonAsksToOpenALockedPack) {
    TestGame game(Lacking({Flag::IsPackOpenTutorialComplete}, [](TestGame& game) {
        // The account's own packs go first, so that the locked one is the only pack and any hint
        // would have to be about it.
        game.Backend.ChangeAccount(game.Ouid).owned.packages.clear();
        LocalServer::Possessions(game.Backend, game.Ouid)
            .AddPackages(CardSetGoods::All().back().PackKey() + "_locked", 1);
    }));
    ASSERT_TRUE(IsHome(game));
    game.Press("_packsContainer");
    ASSERT_TRUE(game.See("_buyPacksBtn"));
    game.Run(3);
    EXPECT_EQ(Hints(), Names{});
    game.Press("_backBtn");
    EXPECT_TRUE(IsHome(game));
}
