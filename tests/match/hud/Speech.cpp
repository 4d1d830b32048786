/*
 * Tests what is said and announced around the board: emotes, dialogue, the rules of a scenario,
 * spectators and previews of chat messages. Emotes enter by three ways: through the choice at the
 * avatar, as input from the opponent's side, or directly through the EmotesController. Bubbles
 * take turns and last for a time, so the tests wait for them with See and Until instead of looking
 * once. The tests of scenario rules act right after Begin, because the rules come before the first
 * turn, whereas those of emotes and dialogue play to turn 1 first.
 */
#include "cards/ScreenRects.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "localserver/social/Relations.h"
#include "match/hud/speech/EmotesWin.h"
#include "services/core/PubSub.h"
#include "services/core/social/Friends.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "tests/match/hud/HudTable.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

using enum PlayerControllerType;

namespace {

// Adds both directions of a talk to the table. Choose takes the player's way, through the avatar
// and the offered choice, while OpponentSays queues the message among the opponent's inputs, so
// its effect has to be awaited.
struct Conversation : HudTable {
    // A press on the avatar offers the choice.
    void Choose(PlayerControllerType avatar, const char* choice) {
        PressAt(OnScreen(*Avatar(avatar).PlayerAvatar));
        Run(0.4);
        TakePicture(std::string("Hud") + choice);
        Press(choice);
        // Waits for the choice to close, so that the next call finds the avatar free again. The
        // result is not checked, and a choice that stays open does not fail the test here.
        Until([&] { return !Find(choice); });
    }

    void OpponentSays(UserEmoteType emote) {
        auto input = std::make_shared<CcgRpc::InputVisualization>();
        input->set_type(CcgRpc::INPUT_INSTANT_EMOTE);
        // The field of the message is a plain number, so the enum has to be cast.
        input->set_emote_type(static_cast<int32_t>(emote));
        Opponent().InputVisualizations.push_back(input);
    }
};

}  // namespace

TEST(Emotes, TwoInTenSecondsAreHeardOneAfterTheOther) {
    Conversation table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    int sent = 0;
    table.Hud().OnUserEmote.Add([&](UserEmoteType) { sent++; });
    for (const char* emote : {"Taunt", "Oops", "Sorry"})
        table.Choose(Player, emote);
    // The third choice within ten seconds is dropped and not kept for later: after the pause, one
    // more choice brings the count to 3. Had the dropped one been sent late, it would be 4.
    EXPECT_EQ(sent, 2);
    table.OpponentSays(UserEmoteType::GoodGame);
    ASSERT_TRUE(table.See("OpponentBubble"));
    // The opponent's line had to wait for the player's. When its bubble appears, the player's must
    // be gone.
    EXPECT_FALSE(table.Find("PlayerBubble"));
    table.Run(0.4);
    table.TakePicture("HudEmote");
    table.Run(10);
    table.Choose(Player, "Sorry");
    EXPECT_EQ(sent, 3);
}

TEST(Emotes, TheWheelTakesAPressAtOnceAndGoesWithTheOtherChoice) {
    Conversation table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    int sent = 0;
    table.Hud().OnUserEmote.Add([&](UserEmoteType) { sent++; });
    table.Hud().ToggleOpponentEmotesWin();
    table.Hud().ToggleUserEmotesWin();
    EXPECT_TRUE(table.Find("OpponentMuteToggle"));
    // So short a wait leaves the wheel hardly time to open, and the press on it must count
    // nevertheless.
    table.Run(0.1);
    table.Press("Hello");
    EXPECT_EQ(sent, 1);
    // Opened again while it goes.
    table.Run(0.1);
    table.Hud().ToggleOpponentEmotesWin();
    // The second call takes back the first, so the windows must end up closed even though their
    // closing was interrupted.
    table.Hud().ToggleOpponentEmotesWin();
    EXPECT_TRUE(table.Until([&] { return !table.Find("Hello") && !table.Find("OpponentMuteToggle"); }));
}

TEST(Emotes, NoneIsLostWhileBothPlayersTalkAsFastAsTheyMay) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    int heard = 0;
    for (const Ref<EmotesWin>& speech : SceneObject::FindAll<EmotesWin>())
        speech->BubbleOf(ScenarioEmoteSourceType::Opponent)->OnEmoteFinished.Add([&] { heard++; });
    // Both sides speak twice per round, which makes 12 lines, but the handler counts the
    // opponent's alone: 3 * 2 = 6. The comparison is exact, so a line heard twice fails as well as
    // a lost one.
    constexpr int Rounds = 3, InTenSeconds = 2;
    for (int round = 0; round < Rounds; round++) {
        for (int i = 0; i < InTenSeconds; i++) {
            for (PlayerControllerType side : BothPlayers)
                table.Hud().EmotesController->ShowUserEmote({.PlayerType = side, .EmoteKey = "hud.emote.hello"});
        }
        table.Run(10);
    }
    // The lines are spoken one after another and may lag behind the rounds in which they were
    // sent, hence the long limit.
    EXPECT_TRUE(table.Until([&] { return heard == Rounds * InTenSeconds; }, 60)) << heard;
}

TEST(Emotes, AnOpponentWhoSendsThemWithoutEndIsCutShortAndCanBeMuted) {
    Conversation table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    // A changed client may send any number.
    for (int i = 0; i < 100; i++)
        table.Hud().EmotesController->ShowUserEmote({.PlayerType = Opponent, .EmoteKey = "hud.emote.hello"});
    ASSERT_TRUE(table.See("OpponentBubble"));
    for (const Ref<EmotesWin>& speech : SceneObject::FindAll<EmotesWin>())
        EXPECT_LE(speech->CountLinesOf(ScenarioEmoteSourceType::Opponent), 20u);
    // Muting has to work on what is already there, taking away the bubble that is showing, and on
    // what comes later: the taunt sent afterwards may not appear within eight seconds.
    table.Choose(Opponent, "OpponentMuteToggle");
    ASSERT_TRUE(table.Until([&] { return !table.Find("OpponentBubble"); }));
    table.OpponentSays(UserEmoteType::Taunt);
    EXPECT_FALSE(table.See("OpponentBubble", 8));
}

TEST(Emotes, WhomTheSettingsMuteIsNotHeardWhateverTheButtonSays) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    SettingsManager::Instance()->SetAutoMuteOpponentEmotes(true);
    auto isHeard = [&] {
        table.Hud().EmotesController->ShowUserEmote({.PlayerType = Opponent, .EmoteKey = "hud.emote.hello"});
        return static_cast<bool>(table.See("OpponentBubble", 1));
    };
    EXPECT_FALSE(isHeard());
    // The button offers to block at first and, once pressed, to unblock. The opponent is tried
    // after each press and must stay silent both times, because the setting outranks the button.
    for (const char* offer : {"Emotes.block", "Emotes.unblock"}) {
        table.PressAt(table.OnScreen(*table.Avatar(Opponent).PlayerAvatar));
        EXPECT_TRUE(table.Until([&] { return table.TextOf("OpponentMuteToggle/Caption") == Localized(offer); }));
        table.Press("OpponentMuteToggle");
        EXPECT_FALSE(isHeard());
    }
}

TEST(Dialogue, OnlyAnAllyIsCutShortByAPressOfTheBoard) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The outer loop goes by name, so the ally's line is queued before the announcer's, whatever
    // order the configuration has.
    for (const char* name : {"oda_is_proud", "storyteller_dawn"}) {
        for (const Ptr<MatchDialogueData>& line : GameManager::Instance().Config->MatchDialogues) {
            if (line->ResourceId.UniqueName == name)
                table.Hud().DialogueController->ShowMatchDialogue(*line);
        }
    }
    const Vector2 board = table.OnScreen(table.Board()) + Vector2(50, 50);

    ASSERT_TRUE(table.See("PlayerAllyBubble"));
    table.Run(0.5);
    table.TakePicture("HudAlly");
    table.PressAt(board);
    ASSERT_TRUE(table.See("AnnouncerBubble", 1));
    // The same press that ended the ally's line must leave the announcer's alone. The bubble is
    // still there a second later, and the dialogue then ends by itself within four more.
    table.PressAt(board);
    table.Run(1);
    EXPECT_TRUE(table.Find("AnnouncerBubble"));
    EXPECT_TRUE(table.Until([&] { return !table.Hud().DialogueController->IsDialogueActive(); }, 4));
}

TEST(Intro, TheRulesOfAScenarioWaitForThePlayer) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "bellward_siege"}));
    ASSERT_TRUE(table.See("_overviewText"));
    table.Look("HudRules");
    auto scenario = GameManager::Instance().FindScenario(UniqueResourceId::FromName("bellward_siege").Id);
    // Counted with an assertion, because the text read next is that of a section and needs at
    // least one to exist.
    ASSERT_EQ(table.FindAll("_rulesText").size(), scenario->IntroModalData->RulesSections.size());
    EXPECT_EQ(table.TextOf("_rulesText"), Localized("lane.city_gates.intro"));
    EXPECT_TRUE(table.UntilAsked());
}

TEST(Intro, TheRulesComeInFrontOfOpenOptions) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "bellward_siege"}));
    // The options are opened before the rules appear, so the rules arrive while another window is
    // already there.
    WinManager::Instance()->GetUiInputController()->OnOptions();
    ASSERT_TRUE(table.See("_overviewText", 12));
    table.Run(1);
    table.TakePicture("HudRulesAndOptions");
    // The press must reach the button of the rules in front of the options. That the intro then
    // counts as played shows that the confirmation went to the right window.
    EXPECT_TRUE(table.Press("_buttonConfirm"));
    EXPECT_TRUE(table.Until([] { return TestTable::Board().IntroPlayed; }));
}

TEST(Intro, WhoeverHasGivenUpIsToldNoRules) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "bellward_siege"}));
    WinManager::Instance()->GetUiInputController()->OnOptions();
    ASSERT_TRUE(table.See("Concede"));
    EXPECT_TRUE(table.Press("Concede") && table.Press("_buttonConfirm"));
    // Waits as long as the test above allows for the rules to come, so their absence is not just a
    // matter of looking too early.
    EXPECT_FALSE(table.See("_overviewText", 12));
    EXPECT_TRUE(table.UntilBackInMenu());
}

TEST(Spectators, APlayerSendsAWatcherAway) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    EXPECT_FALSE(table.Find("_spectatorToggle"));
    table.AddWatcher("Cleo");
    ASSERT_TRUE(table.See("_spectatorCount"));
    EXPECT_EQ(table.TextOf("_spectatorCount"), "1");

    table.Press("_spectatorToggle");
    table.Press("_kickBtn");
    // The HUD's own record of watchers and the button on the screen both have to clear once the
    // last watcher is gone.
    EXPECT_TRUE(table.Until([&] { return !table.Hud().HasSpectators() && !table.Find("_spectatorToggle"); }));
}

class Audience : public EverySize {};

TEST_P(Audience, CoversNoButtonAndMakesWayForThePlayer) {
    GameOptions options = GetParam().Options();
    options.IsTester = true;
    HudTable table(options);
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    std::vector<SpectatorInfo> watchers{
        {"Cleo"}, {.nickname = "Dan", .isDualSpectating = true}, {"Wanderer of the Marsh"}};
    // Fills the list up to 14: the three above and eleven more of the same name. The long list is
    // what might reach the controls.
    watchers.resize(14, {"Emil"});
    table.Hud().SetSpectators(watchers);
    table.Press("_spectatorToggle");
    table.Look(std::string("Audience") + GetParam().Name);
    const Rect list = ScreenRects::Of(Rectangle::Of(table.Find("_kickSpectators")->Transform()));
    for (const char* name : {"_endTurn", "_deckBtn", "Pile", "Mana", "ButtonMenuOpen", "_friendsBtn"}) {
        // Names such as Pile and Mana occur in both players' panels, so each object found under a
        // name is compared and not just the first.
        for (const Ref<SceneObject>& control : table.FindAll(name))
            EXPECT_FALSE(ScreenRects::Overlap(list, ScreenRects::Of(Rectangle::Of(control->Transform())))) << name;
    }

    // A press on a lane stands for the player going on with the game, and the list has to close
    // for it.
    table.PressAt(BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    EXPECT_TRUE(table.Until([&] { return !table.Find("_kickSpectators"); }, 2));
}
ON_EVERY_SIZE(Audience);

TEST(Spectators, AWatcherCannotEndTheTurn) {
    HudTable table;
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.IsWatched = true}) && table.Watch() && table.UntilShown());
    // The button is enabled by force, so what still keeps it from being used is that this is a
    // watcher and not the state of the turn.
    table.Hud().SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Enabled);
    EXPECT_FALSE(table.Hud().EndTurnButton->IsInteractable());
}

TEST(Spectators, AWatcherLeavesByTheButton) {
    HudTable table;
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.IsWatched = true}) && table.Watch() && table.UntilShown());
    // For a watcher, this button leads to a question whose confirmation leaves the match, whereas
    // a player gets the list of watchers from it.
    table.Press("_spectatorToggle");
    table.Press("_buttonConfirm");
    EXPECT_TRUE(table.UntilBackInMenu() && table.Reach("MainMenu"));
}

class ChatPreviews : public EverySize {};
INSTANTIATE_TEST_SUITE_P(, ChatPreviews,
                         testing::Values(SizeNamed("Desktop"), SizeNamed("SmallPhone"), SizeNamed("Phone")),
                         [](const auto& info) { return std::string(info.param.Name); });

TEST_P(ChatPreviews, HangAboveThePlayersCardsAndQuestions) {
    TestTable table(GetParam().Options());
    const std::string ben = table.AddPlayer("Ben");
    // The friendship is entered at the server and then fetched by a refresh. The match begins only
    // once the friends service knows Ben, so the sender of the messages is known from the start.
    LocalServer::Relations(table.Backend).Add(LocalServer::Relations::Kind::Friend, table.Ouid, ben);
    FriendsServiceUtilities::RefreshLists();
    ASSERT_TRUE(table.Until([&] { return table.Services().Friends->Find(ben) != nullptr; }));
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(2));
    const Ref<Card3D> creature = table.Put("kettle_ram");
    // One message of 500 letters and then six of 60 try both ways to make the previews tall. The
    // letters have no spaces between them, so there is no word boundary at which to break a line.
    for (auto [letters, count] : {std::pair(500, 1), {60, 6}}) {
        const JsonValue message = JsonValue().Set("ouid", ben).Set("message", std::string(size_t(letters), 'm'));
        for (int i = 0; i < count; i++)
            PubSub::CallHandlers("chatmessage", message.Write());
        ASSERT_TRUE(table.See("_recentMessagesOverlay/_incomingTemplate"));
        table.Run(0.5);
        table.TakePicture("Previews" + std::to_string(count));
        // As y grows upwards, this compares the lower edge of the previews with the upper edge of
        // the creature's card.
        EXPECT_GT(ScreenRects::Of(Rectangle::Of(table.Find("_recentMessagesOverlay")->Transform())).y,
                  ScreenRects::Of(*creature->CardUI->CardBaseMeshRenderer)->Max().y);
        table.Run(3);
    }

    // While the chat is open, they leave its field alone, and the name of whom the next line goes to.
    PubSub::CallHandlers("chatmessage", JsonValue().Set("ouid", ben).Set("message", "Hello!").Write());
    ASSERT_TRUE(table.See("_incomingTemplate") && table.Press("_incomingTemplate") && table.See("_chatWin"));
    table.Press("_openChatToggle");
    for (int i = 0; i < 3; i++)
        PubSub::CallHandlers("chatmessage", JsonValue().Set("ouid", ben).Set("message", "Well?").Write());
    table.Run(0.5);
    table.TakePicture("PreviewsWithChat");
    auto areaOf = [&](const char* name) { return ScreenRects::Of(Rectangle::Of(table.Find(name)->Transform())); };
    // The previews may lie above or below each part of the chat, and here touching edges are
    // allowed.
    const Rect previews = areaOf("_recentMessagesOverlay");
    for (const char* part : {"_dropdownFriendSelect", "_inputMessage"})
        EXPECT_TRUE(previews.y >= areaOf(part).Max().y || previews.Max().y <= areaOf(part).y) << part;
}
