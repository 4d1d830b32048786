/*
 * Tests that a window opened over the game shields what lies behind it. Each Situation enters a
 * game, opens its Cover, lets something happen behind the window, and after keys, clicks and a
 * long wait checks that it is still there and unanswered. The steps are plain function pointers
 * that share the game as a TestGame; some cast it back to the type that Enter made, so the
 * functions of a row must belong together.
 */
#include <memory>

#include "app/landing/BackAndTabs.h"
#include "base/Json.h"
#include "engine/video/VideoPlayer.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/social/Relations.h"
#include "menu/StateMachine.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/match/ScenarioOnboardingState.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "tests/match/input/InputTable.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/PackTable.h"
#include "tests/support/localserver/Outcome.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

namespace {

using Game = std::unique_ptr<TestGame>;

// --- What the player opens ---

struct Cover {
    // Comes after "By" in the name of the test.
    const char* Name;
    const char* Window;
    // Leaves the window open.
    const char* Button;
    const char* Close;
    void (*Open)(TestGame& game);
};

// Also where Escape doesn't.
void OpenOptions(TestGame&) {
    // In the menus the options open through the tabs; where there is no state machine, the window
    // manager's input controller opens them.
    if (auto menus = StateMachine::Instance())
        menus->GetComponent<BackAndTabs>()->HandleOnOptions();
    else
        WinManager::Instance()->GetUiInputController()->OnOptions();
}

void PressGear(TestGame& game) {
    EXPECT_TRUE(game.Press("_optionsBtn"));
}

// Opens the chat with somebody to whom the player has written.
void OpenChat(TestGame& game) {
    const std::string ben = game.AddPlayer("Ben");
    LocalServer::Relations(game.Backend).Add(LocalServer::Relations::Kind::Friend, game.Ouid, ben);
    // Ben's presence is copied from the player's own, which must have been posted by then.
    EXPECT_TRUE(game.Until([&] { return game.Backend.Presences.contains(game.Ouid); }));
    LocalServer::PostedPresence& presence = game.Backend.Presences[ben] = game.Backend.Presences[game.Ouid];
    // The copy would carry the player's state, so it is replaced by one that is online and has the
    // same build set.
    presence.State = JsonValue::Parse(Json::Write(Presence::State{
        .Status = Presence::UserPresence::online, .BuildSetId = game.Services().AuthData()->buildSetId}));
    // Nobody renews Ben's presence, so it is made to last beyond the run of the test.
    presence.Expires += 3600;
    FriendsServiceUtilities::RefreshLists();
    // The message waits until the client itself, not just the backend, has Ben online.
    EXPECT_TRUE(game.Until([&] {
        const Friends::FriendItem* item = game.Services().Friends->Find(ben);
        return item && item->IsOnline();
    }));
    game.Services().Chat->SendChatMessage({ben, "Hello?"}, [](const auto&) {});
    game.PressKey(Key::Return);
    EXPECT_TRUE(game.See("_chatWin"));
    // Return sends it, and closes no empty chat.
    game.Press("_inputMessage");
    game.Type("Hello!");
}

// Options and Gear open the same window with the same buttons; only the way of opening it differs.
constexpr Cover Options{"Options", "_closeBgBtn", "_infoBtn", "_closeBtn", &OpenOptions};
constexpr Cover Gear{"Gear", "_closeBgBtn", "_infoBtn", "_closeBtn", &PressGear};
constexpr Cover Chat{"Chat", "_chatWin", "_chatWin/_openChatToggle", "_chatWin/_closeWindowBtn", &OpenChat};

// --- What happens behind it ---

struct Situation {
    const char* Name;
    Cover Over;
    Game (*Enter)();
    // While the window lies open.
    void (*Come)(TestGame& game);
    // What has come is there, and nobody has answered it.
    bool (*Waits)(TestGame& game);
};

Game AtTable() {
    return std::make_unique<InputTable>();
}

// The cast is unchecked: use it only where Enter has made an InputTable, as AtTable does.
InputTable& TableOf(TestGame& game) {
    return static_cast<InputTable&>(game);
}

Game BeforeOffer() {
    auto table = std::make_unique<InputTable>();
    // The deck is stocked before night_post is played, whose offer IsOffered then looks for.
    for (const char* name : {"kettle_ram", "ridge_boar", "coal_scrapper"})
        table->PutOnDeck(name);
    BoardPlayer(*table).Play(table->Give("night_post"));
    return table;
}

// The offer is open, and its confirm button cannot be pressed yet, so no key or click has picked a
// card through the window.
bool IsOffered(TestGame& game) {
    return game.See("CardPickWin") && !Journey::CanPress("CardPickWin/ConfirmButton");
}

Game AtFullLane() {
    auto table = std::make_unique<InputTable>();
    // Fills up to four creatures, however many are there already. The ridge_boar dropped next is
    // one too many, and the discard window is expected.
    while (InputTable::Cards(GameZoneName::CreatureBoard).size() < 4)
        table->Put("moss_pup");
    table->Drop(table->Give("ridge_boar"), BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    return table;
}

void TeachRunes(TestGame&) {
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData({StoryGame::Id("runes")}, {});
}

bool IsTaught(TestGame& game) {
    return game.Until([] { return TutorialTextBoxManager::Instance()->IsConfirmTextboxVisible(); }, 2);
}

Game AtRules() {
    auto table = std::make_unique<TestTable>(GameOptions{.IsTester = true});
    EXPECT_TRUE(table->Begin({.Scenario = "bellward_siege"}));
    EXPECT_TRUE(table->See("_overviewText"));
    return table;
}

// Goes to the host directly, because the match has to end while the window covers the table.
void WinMatch(TestGame& game) {
    InputTable& table = TableOf(game);
    CcgCheat::CheatRequest win;
    win.set_type(CcgCheat::FORCE_WIN);
    win.set_player_unique_id(table.UidOf(TestTable::Side::Player));
    table.Host().OnCheatRequest(win, PlayerUniqueId(table.UidOf(TestTable::Side::Player)));
}

Game AtFilm() {
    auto game = std::make_unique<StoryGame>();
    game->Complete(
        {"event_purse", "event_bridge", "event_gate", "event_books", "event_dead", "event_allies", "event_hush"});
    // The chain stops at the first step that fails, so the film is looked for only once the story
    // has been entered.
    EXPECT_TRUE(game->Enter(StoryGame::Story::First) && game->Plays("cinematic_debt_paid"));
    return game;
}

Game AtDialogue() {
    Game game = AtFilm();
    auto& story = static_cast<StoryGame&>(*game);
    EXPECT_TRUE(story.Skip("cinematic_debt_paid") && story.Press("_bkdButton") && story.Skip("cinematic_first_sound") &&
                story.See("_dialogueText"));
    return game;
}

// The test runs the game for 4 and then 20 seconds under the window. A film that played on behind
// it would be past its first 3 seconds by now.
bool HasJustBegun() {
    return std::ranges::any_of(SceneObject::FindAll<VideoPlayer>(),
                               [](const auto& film) { return film->IsPlaying() && film->Time() < 3; });
}

Game AtPacks() {
    auto game = std::make_unique<PackTable>(PackTable::Packs{{"cardpack_core", 3}});
    EXPECT_TRUE(game->Enter());
    game->Run(1);
    return game;
}

Game WithPackInHand() {
    Game game = AtPacks();
    // A click leaves the pack in the hand with the button up; DraggingPack keeps the button down
    // instead, so that DropPack can release it later.
    game->Click(PackTable::PackOf("cardpack_core"));
    game->MoveMouse(Vector2(400, 250));
    return game;
}

Game DraggingPack() {
    Game game = AtPacks();
    game->PressMouse(PackTable::PackOf("cardpack_core"));
    game->MoveMouse(Vector2(400, 250));
    return game;
}

// Lets go over the target while the window is open, which must not open the pack.
void DropPack(TestGame& game) {
    game.Run(1);
    game.ReleaseMouse(PackTable::Target());
}

// AtPacks starts with three, so a single opened pack would leave 2 and fail.
bool ArePacksWhole(TestGame& game) {
    return static_cast<PackTable&>(game).Owned().Packages("cardpack_core") == 3;
}

Game AtEndOfSeason() {
    auto game = std::make_unique<TestGame>();
    LocalServer::RankStandings(game->Backend, game->Ouid).AddMatch("rankedPvP", LocalServer::Outcome::Won);
    // Set back after the match is added, so that the rollover finds the account in a past season.
    game->Backend.ChangeAccount(game->Ouid).season = "2001-01";
    WinManager::Instance()->TriggerSeasonRollover();
    EXPECT_TRUE(game->See("TitleWin"));
    return game;
}

// For situations where what must wait is already there before the window opens.
void Nothing(TestGame&) {}

const Situation Situations[] = {
    {"OfferedCards", Options, &BeforeOffer, &Nothing, &IsOffered},
    {"OfferedCards", Chat, &BeforeOffer, &Nothing, &IsOffered},
    {"FullLane", Options, &AtFullLane, &Nothing, [](TestGame& game) { return game.See("DiscardWin"); }},
    {"FullLane", Chat, &AtFullLane, &Nothing, [](TestGame& game) { return game.See("DiscardWin"); }},
    {"Hint", Options, &AtTable, &TeachRunes, &IsTaught},
    {"Hint", Chat, &AtTable, &TeachRunes, &IsTaught},
    {"Rules", Options, &AtRules, &Nothing, [](TestGame& game) { return game.See("_overviewText"); }},
    {"MatchEnd", Chat, &AtTable, &WinMatch, [](TestGame& game) { return game.Reach("EndGameState"); }},
    {"Dialogue", Options, &AtDialogue, &Nothing, [](TestGame& game) { return game.See("_dialogueText"); }},
    {"Film", Options, &AtFilm, &Nothing, [](TestGame& game) { return game.Until(&HasJustBegun, 2); }},
    {"CarriedPack", Options, &WithPackInHand, &Nothing, &ArePacksWhole},
    {"CarriedPack", Chat, &WithPackInHand, &Nothing, &ArePacksWhole},
    {"DraggedPack", Options, &DraggingPack, &DropPack, &ArePacksWhole},
    {"SeasonTitle", Gear, &AtEndOfSeason, &Nothing, [](TestGame& game) { return game.See("TitleWin"); }},
};

class Covered : public testing::TestWithParam<Situation> {};
// Gives names such as "HintByChat". Googletest needs them to be unique, so a pair of situation and
// cover may appear only once.
INSTANTIATE_TEST_SUITE_P(, Covered, testing::ValuesIn(Situations),
                         [](const auto& info) { return std::string(info.param.Name) + "By" + info.param.Over.Name; });

}  // namespace

TEST_P(Covered, HearsNothingComesInFrontOfNothingAndWaits) {
    const Situation& situation = GetParam();
    const Cover& cover = situation.Over;
    const Game game = situation.Enter();
    cover.Open(*game);
    ASSERT_TRUE(game->See(cover.Window));
    situation.Come(*game);
    // Time for what has come to show itself before the keys and clicks try to reach it.
    game->Run(4);

    // Return, Tab and a right click are the inputs that something behind the window might take as
    // an answer.
    game->PressKey(Key::Return);
    game->PressKey(Key::Tab);
    game->Click(game->Find(cover.Button), MouseButton::Right);
    // Fails on what lies in front of it.
    EXPECT_TRUE(game->Press(cover.Button));
    // A long wait, for anything that would come to the front late; the second press of the button
    // then shows that the window is still on top.
    game->Run(20);
    EXPECT_TRUE(game->Press(cover.Button));
    EXPECT_TRUE(game->Press(cover.Close));
    // Asked only after closing, when what was behind must be in reach again and still open.
    EXPECT_TRUE(situation.Waits(*game));
}
