/*
 * Plays challenges between friends from the first button to the board, with the player in a
 * running game and Ben acting through calls to the backend. Rivals gathers what Ben is sent, and
 * the tests compare it with what the player sees. A challenge passes through request, answer and
 * choice of a deck, and the match comes about once both sides have sent a request. Most tests
 * break in at one of these points, with a withdrawal, another window, another page or a lost
 * answer, and check that neither side is left waiting.
 */
#include <gtest/gtest.h>

#include "collection/cards/DeckCardSmall.h"
#include "collection/decks/DeckTile.h"
#include "engine/ui/Label.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/PendingRewards.h"
#include "services/core/PubSub.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/FriendsWin.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/PackTable.h"
#include "tests/support/app/Town.h"
#include "tests/support/localserver/BackendCalls.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/windows/DrawOrder.h"
#include "ui/windows/WinManager.h"

namespace {

// Mia and her friend Ben.
struct Rivals : Town {
    // Ben is made a friend by his member's initializer, which runs before this body, so his id is
    // known when the push handler compares with it.
    explicit Rivals(const GameOptions& options = {}) : Town(options) {
        // The former handler is kept in the capture and called for everything, because the
        // player's own client still needs its pushes; Ben's are merely noted on the way.
        Backend.Push = [this, toClient = Backend.Push](const auto& ouid, const auto& type, const auto& payload) {
            if (ouid == Ben && type == "challenge")
                BenHeard += JsonValue::Parse(payload)["type"].AsText() + " ";
            toClient(ouid, type, payload);
        };
        FriendsServiceUtilities::RefreshLists();
        EXPECT_TRUE(Until([this] { return Services().Friends->Find(Ben); }));
    }

    // Up to the choice of a deck.
    void BeginChallenge() {
        // The button that opens the panel would be needless if the panel is still open from an
        // earlier challenge of the same test.
        if (!Find("_friendsPanel"))
            OpenPanel();
        Press("_playMatchBtn");
        See("FriendsChallengeWin");
        Look("ChallengeOptions");
        Answer("_buttonConfirm");
    }
    void ChallengeBen() {
        BeginChallenge();
        Play();
        // Reading the request here also empties the list, so that a test hears just what comes
        // after it.
        EXPECT_TRUE(Heard("request "));
    }

    void Play() { Press("Panel/_playBtn"); }

    void BenAnswers(const char* type) {
        CallAs(Ben, EndpointType::Matching, "respondchallenge", JsonValue().Set("friendOuid", Ouid).Set("type", type));
    }

    // Exactly these, since the last time.
    testing::AssertionResult Heard(const std::string& types) {
        // Waits up to 3 seconds for the expected words, then half a second more, so that one
        // message too many shows as well. The list is emptied in any case. An empty string
        // therefore means that nothing came in that half second, and two messages read like
        // "cancel request ".
        Until([&] { return BenHeard == types; }, 3);
        Run(0.5);
        const std::string heard = std::exchange(BenHeard, "");
        return heard == types ? testing::AssertionSuccess() : testing::AssertionFailure() << "Ben heard: " << heard;
    }

    // About Ben.
    bool IsTold(const char* key) { return Reads("_genericBodyText", key, "Ben") && Answer("_buttonConfirm"); }

    // Must stay a member with an initializer: the constructor's body already uses it.
    const std::string Ben = AddFriend("Ben");
    std::string BenHeard;
};

}  // namespace

TEST(Challenges, AnAcceptedOneLeadsToTheBoard) {
    Rivals game;
    game.ChallengeBen();
    game.BenAnswers("accept");
    // The acceptance alone starts no match. Ben's own request has to meet the player's, as it does
    // when two requests cross.
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, NoKeyGivesUpAMatchWhoseOpponentIsYetToCome) {
    Rivals game;
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.See("_deckPickerWin"));
    game.Play();
    ASSERT_TRUE(game.See("[GameBoard]"));
    game.Run(20);
    // Escape might open a question, and the Return after it would confirm it. If one of the keys
    // gave the match up, Ben could no longer take his seat below.
    for (Key key : {Key::Return, Key::Escape, Key::Return}) {
        game.PressKey(key);
        game.Run(1);
    }
    Visitor ben(game.CallAs(game.Ben, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]);
    EXPECT_TRUE(game.Until([&] { return ben.HasBegun(); }));
}

TEST(Challenges, WhoeverChoosesADeckForOneIsBusyAlsoToThatFriend) {
    Rivals game;
    game.BeginChallenge();
    ASSERT_TRUE(game.See("_deckPickerWin"));
    // The player has chosen to challenge Ben but hasn't sent anything yet, so to Ben's request the
    // answer is busy, although it comes from the very friend the deck is for.
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("busy "));
    // As Ben's client does then.
    game.CallAs(game.Ben, EndpointType::Matching, "cancel", {});
    game.Play();
    EXPECT_TRUE(game.Heard("request "));
}

TEST(Challenges, WhoeverIsBlockedWatchesThePlayerNoLonger) {
    Rivals game;
    const std::string zoe = game.AddFriend("Zoe");
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonConfirm"));
    game.Play();
    ASSERT_TRUE(game.See("[GameBoard]"));
    Visitor ben(game.CallAs(game.Ben, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]);
    ASSERT_TRUE(game.Until([&] { return ben.HasBegun(); }));
    // Zoe takes a seat as a watcher, beside the two who play.
    const JsonValue seat = JsonValue().Set("friendOuid", game.Ouid).Set("requestId", "1");
    Visitor watcher(game.CallAs(zoe, EndpointType::Matching, "spectate", seat)["gameReadyPlayerClient"], "spectatorId");
    // Here and below the comma lets the watcher handle what has arrived before the condition is
    // read; without it she wouldn't notice that she is sent away.
    ASSERT_TRUE(game.Until([&] { return watcher.Play(), !watcher.Welcomes.empty(); }));
    // The first attempt to block is refused, for one time. The watcher must then keep her seat,
    // and she loses it when the second attempt goes through.
    game.AnswerOnce("/Beam/social/v3/friends/block", {.Status = 400});
    FriendsServiceUtilities::AskToBlock(zoe, "Zoe");
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.Reads("_genericBodyText", "social.errors.actionFailed"));
    EXPECT_FALSE(game.Until([&] { return watcher.Play(), watcher.IsSentAway; }, 2)) << "She is still a friend.";
    ASSERT_TRUE(game.Answer("_buttonConfirm"));
    FriendsServiceUtilities::AskToBlock(zoe, "Zoe");
    ASSERT_TRUE(game.Answer("_buttonConfirm"));
    EXPECT_TRUE(game.Until([&] { return watcher.Play(), watcher.IsSentAway; }));
}

// Ben's request leaves before he knows of the player's own.
TEST(Challenges, TwoWhoseRequestsCrossPlay) {
    Rivals game;
    game.ChallengeBen();
    game.RequestChallenge(game.Ben, game.Ouid);
    // Waits until the match is announced, so that Ben's late answer comes after that and not
    // before.
    ASSERT_TRUE(game.Until([&] { return game.Services().Matching->CurrentMatchReady() != nullptr; }));
    // What crosses the announcement ends nothing.
    game.BenAnswers("busy");
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, InAMatchReturnOpensTheChatAndTheButtonThePanel) {
    Rivals game;
    game.OpenPanel();
    game.Press("_friendEntryTemplate");
    game.Press("_inputMessage");
    game.Type("Ready?");
    game.PressKey(Key::Return);
    ASSERT_TRUE(game.StartMatch() && game.Until([] { return FriendsWin::Current() != nullptr; }) &&
                game.See("_endTurn"));

    game.PressKey(Key::Return);
    ASSERT_TRUE(game.See("_chatWin", 1));
    game.Press("_inputMessage");
    game.Type("Good luck");
    game.PressKey(Key::Return);
    game.Run(0.2);
    ASSERT_TRUE(game.Find("_chatWin"));
    // With nothing typed, Return closes the chat just as Escape does, while the Return before sent
    // a message and left it open. Each round ends with the chat open again for the next.
    for (Key way : {Key::Return, Key::Escape}) {
        game.PressKey(way);
        EXPECT_FALSE(game.Find("_chatWin"));
        game.PressKey(Key::Return);
        EXPECT_TRUE(game.See("_chatWin", 1));
    }
    game.PressKey(Key::Escape);

    game.Run(8);
    ASSERT_TRUE(game.OpenPanel() && game.See("_viewBtn"));
    // The panel still lists the friend during a match, but offers no challenge.
    EXPECT_FALSE(game.Find("_playMatchBtn"));
    game.Run(0.5);
    game.TakePicture("FriendsInMatch");
}

// The player has gone to edit a deck for the first one.
TEST(Challenges, ANewOneTakesThePlaceOfOneThatHasNoDeckYet) {
    Rivals game;
    game.BeginChallenge();
    game.Press("_editDeckBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState") && game.See("DeckCardsPane"));
    game.BeginChallenge();
    // The first challenge was without a deck and no request had gone out for it, yet Ben is told
    // that it is over before the second one begins.
    EXPECT_TRUE(game.Heard("cancel "));
    game.Play();
    EXPECT_TRUE(game.Heard("request "));
}

// The cards of a pack must be turned over before anything leads away from them.
TEST(Challenges, TheChoiceOfADeckStaysUntilTheWayToItIsFree) {
    Rivals game;
    ASSERT_TRUE(game.Press("_packsContainer") && game.Reach("PackOpenState"));
    game.Run(3);
    game.Drag(PackTable::PackOf("cardpack_core"), PackTable::Target());
    game.Run(5);
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.See("_deckPickerWin"));
    // With the cards of the pack still face down the way to the editor is barred. Two seconds pass
    // to see that the choice doesn't close all the same, and it can still be used to play.
    game.Press("_editDeckBtn");
    game.Run(2);
    ASSERT_TRUE(game.Find("_deckPickerWin"));
    game.Play();
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, TheChallengerIsToldHowItEnded) {
    Rivals game;
    // The answer that Ben gives, with the key of the text that the player must then read.
    const std::pair<const char*, const char*> endings[] = {
        {"decline", "social.friendchallenge.rejected.body.label"},
        {"busy", "social.friendchallenge.generic.error"},
        {"locked", "social.friendchallenge.friendintrolocked.label"}};
    for (auto [type, text] : endings) {
        game.ChallengeBen();
        game.BenAnswers(type);
        EXPECT_TRUE(game.IsTold(text)) << type;
        // After each ending the request must be forgotten, or the next round couldn't start a
        // challenge.
        EXPECT_TRUE(game.Services().Matching->CurrentMatchRequestId().empty());
        ASSERT_TRUE(Journey::IsHome(game));
    }

    // Nor does who is blocked read more than that.
    LocalServer::Relations(game.Backend).Add(Town::Kind::Blocked, game.Ben, game.Ouid);
    game.BeginChallenge();
    game.Play();
    EXPECT_TRUE(game.IsTold("social.friendchallenge.generic.error") && game.Heard(""));
    ASSERT_TRUE(Journey::IsHome(game));
}

TEST(Challenges, AFriendCanWriteToWhoeverWaits) {
    Rivals game;
    game.ChallengeBen();
    game.Say(game.Ben, "One moment!");
    EXPECT_TRUE(game.See("_incomingTemplate") && game.Press("_incomingTemplate") && game.See("_chatWin"));
    // Escape must close just the chat on top; the search beneath it goes on, as its cancel button
    // shows.
    Journey::Escape(game);
    EXPECT_TRUE(Journey::IsGone(game, "_chatWin") && game.Find("_cancelSearchBtn"));
}

TEST(Challenges, NewsOfFriendsLieOverTheWaitButNotOverLoadingScreens) {
    Rivals game;
    game.ChallengeBen();
    // Compares the places in drawing order under the same canvas: whatever has the greater place
    // is drawn later and lies on top.
    auto isSeenOver = [&, canvas = WinManager::Instance()->GetCanvasTransform()](const SceneObject& window) {
        return DrawOrder::PlaceOf(*game.Find("FriendNotification"), canvas.Get()) >
               DrawOrder::PlaceOf(window, canvas.Get());
    };
    EXPECT_TRUE(isSeenOver(*game.Find("MatchSeekingWin")));
    game.Press("_cancelSearchBtn");
    ASSERT_TRUE(Journey::IsGone(game, "MatchSeekingWin"));
    // One more step after the wait has gone, so that the notification can return to its usual
    // place beneath the loading screen.
    game.Step();
    EXPECT_FALSE(isSeenOver(LoadingScreenManager::Instance()->LoadingWin()->Object()));
}

TEST(Challenges, TheChallengerMayGiveUp) {
    Rivals game;
    game.ChallengeBen();
    Journey::Escape(game);
    EXPECT_TRUE(game.Heard("cancel "));
    EXPECT_TRUE(Journey::IsHome(game));
}

TEST(Challenges, OneWithoutAnAnswerEndsAfterAMinute) {
    Rivals game;
    // Only Ben's "accept" would restart the minute.
    const std::string zoe = game.AddFriend("Zoe");
    game.ChallengeBen();
    // After 50 seconds an acceptance from Zoe arrives, who wasn't asked. Nothing may show for 8
    // more, and the end must come within the 3 after that, around second 60. Had her answer
    // restarted the minute, the end would come near second 110.
    game.Run(50);
    PubSub::CallHandlers("challenge", JsonValue().Set("ouid", zoe).Set("type", "accept").Write());
    EXPECT_FALSE(game.See("_genericBodyText", 8));
    EXPECT_TRUE(game.See("_genericBodyText", 3) && game.IsTold("social.friendchallenge.canceled.body.label") &&
                game.Heard("cancel "));
}

TEST(Challenges, TheChallengedAnswersOnce) {
    Rivals game;
    ASSERT_TRUE(game.OpenPanel() && game.See("_playMatchBtn"));
    // Closing the question counts as declining it, so that Ben isn't left waiting.
    for (const char* button : {"_buttonCancel", "_buttonClose"}) {
        game.RequestChallenge(game.Ben, game.Ouid);
        game.Answer(button);
        EXPECT_TRUE(game.Heard("decline "));
    }

    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Reads("_genericBodyText", "social.friendchallenge.received.body.label", "Ben"));
    game.Look("Challenged");
    game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
    // Ben withdraws while the question is still open. He hears a refusal, and the player reads
    // about the withdrawal in place of the question, with no second dialog behind it.
    EXPECT_TRUE(game.Heard("decline ") && game.IsTold("social.friendchallenge.challengercanceled.label"));
    EXPECT_FALSE(Journey::HasDialog());
}

TEST(Challenges, AWithdrawnOneClosesTheChoiceOfADeckForAnythingElse) {
    Rivals game;
    auto choosePractice = [&] {
        Journey::PressAll(game, {"_controls/_playBtn", "_soloModeItem", "Practice", "_difficultyItemExpert"});
        return game.See("_deckPickerWin");
    };
    // Ben asks and takes it back before the player has answered.
    auto withdrawOne = [&] {
        game.RequestChallenge(game.Ben, game.Ouid);
        ASSERT_TRUE(game.See("_buttonCancel"));
        game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
        EXPECT_TRUE(game.IsTold("social.friendchallenge.challengercanceled.label"));
    };
    ASSERT_TRUE(choosePractice());
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonCancel") && game.Heard("decline "));
    EXPECT_TRUE(game.Find("_deckPickerWin")) << "Declining one is no reason to close it.";
    // Unlike a refusal by the player, the withdrawal also closes the choice of a deck for the
    // practice match.
    withdrawOne();
    EXPECT_TRUE(Journey::IsGone(game, "_deckPickerWin") && Journey::IsHome(game));

    ASSERT_TRUE(choosePractice() && game.Press("_editDeckBtn") && game.Reach("DeckEditorState"));
    ASSERT_TRUE(game.See("DeckCardsPane"));
    withdrawOne();
    // After editing, the choice of a deck would normally open again in the menu. The withdrawal
    // came while the player was in the editor, so here it must stay closed.
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(game.Reach("MainMenu"));
    EXPECT_FALSE(game.See("_deckPickerWin", 3));
}

TEST(Challenges, WhoeverMustNotBeDisturbedIsBusy) {
    Rivals game;
    ASSERT_TRUE(game.OpenPanel() && game.See("_playMatchBtn"));
    game.Press("_doNotDisturbToggle");
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("busy "));
    // A busy answer that nobody asked for mustn't be answered in turn, or two busy clients would
    // go on writing to each other.
    game.BenAnswers("busy");
    EXPECT_TRUE(game.Heard(""));
    game.Press("_doNotDisturbToggle");
    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonCancel");
    EXPECT_TRUE(game.Heard("decline "));
}

// Ben still sees the player in the menus.
TEST(Challenges, WhoeverWatchesAMatchIsBusy) {
    Rivals game;
    const std::string ada = game.AddFriend("Ada"), zoe = game.AddFriend("Zoe");
    // Ada and Zoe need a match of their own that can be watched: they become friends and challenge
    // each other, which starts it. The status that Ada then reports gives the player the button to
    // watch.
    LocalServer::Relations(game.Backend).Add(Town::Kind::Friend, ada, zoe);
    game.RequestChallenge(ada, zoe);
    game.RequestChallenge(zoe, ada);
    game.Tell(ada, {.Status = Town::Status::battling_friend, .MatchId = "m"});
    ASSERT_TRUE(game.OpenPanel() && game.Press("_spectateBtn") && game.See("[GameBoard]"));
    game.Run(1);
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("busy "));
}

TEST(Challenges, AnAcceptedOneThatIsWithdrawnLeavesTheWayFreeForTheNext) {
    Rivals game;
    ASSERT_TRUE(game.OpenPanel() && game.See("_playMatchBtn"));
    // It ends for both, also when a greeting of the menu has led on to another screen meanwhile.
    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonConfirm");
    EXPECT_TRUE(game.Heard("accept "));
    // The change of status plays the part of the other screen. The withdrawal must still find the
    // accepted challenge and end it.
    game.Services().Presence->SetPresence(Town::Status::instore);
    game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
    EXPECT_TRUE(game.IsTold("social.friendchallenge.challengercanceled.label"));
    game.Services().Presence->SetPresence(Town::Status::online);

    // If anything of the first challenge were left, the player would count as busy here and Ben
    // wouldn't hear an acceptance.
    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonConfirm");
    EXPECT_TRUE(game.Heard("accept "));
    game.Play();
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, EachMissedOneIsTold) {
    Rivals game;
    constexpr int Count = 2;
    for (int missed = 0; missed < Count; missed++) {
        game.RequestChallenge(game.Ben, game.Ouid);
        ASSERT_TRUE(game.See("_buttonCancel"));
        game.CallAs(game.Ben, EndpointType::Matching, "cancel", JsonValue().Set("friendOuid", game.Ouid));
        // Waits until the question is gone, so that the second request meets a client that is done
        // with the first.
        ASSERT_TRUE(game.Until([&] { return !game.Find("_buttonCancel"); }));
    }
    // The messages are left unread until here, so they must wait for one another: two challenges
    // missed, two messages, and then no dialog.
    for (int missed = 0; missed < Count; missed++)
        EXPECT_TRUE(game.IsTold("social.friendchallenge.challengercanceled.label"));
    EXPECT_FALSE(Journey::HasDialog());
}

TEST(Challenges, WhateverGoesWrongTheNextOneWorks) {
    Rivals game;
    // The answer about the seat takes 8 seconds, and the player leaves after 2. The 10 seconds at
    // the end let it arrive when nobody wants it any more, which mustn't leave the player marked
    // as watching.
    auto giveUpASeat = [&] {
        game.Tell(game.Ben, {.Status = Town::Status::practicing, .MatchId = "m"});
        game.OpenPanel();
        game.AnswerOnce("/Matching/spectate", {.Body = "{}", .Delay = 8});
        game.Press("_spectateBtn");
        game.Run(2);
        Journey::Escape(game);
        game.Tell(game.Ben, {.Status = Town::Status::online});
        game.Run(10);
    };
    // The backend refuses the request itself, so there is no wait to give up, just a message to
    // confirm.
    auto askInVain = [&] {
        game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 5})"});
        game.BeginChallenge();
        game.Play();
        EXPECT_TRUE(game.Answer("_buttonConfirm"));
    };
    auto loseTheRequest = [&] {
        game.ChallengeBen();
        // Three failed refreshes in a row, after which the client gives up the search and reports
        // an error.
        for (int tries = 0; tries < 3; tries++)
            game.AnswerOnce("/Matching/refresh", {.Body = R"({"resultCode": 44})"});
        EXPECT_TRUE(game.Reads("_genericTopBodyText", "matchmaking.error") && game.Answer("_buttonConfirm"));
        // Until the backend has forgotten it, too.
        game.Run(40);
    };
    auto editADeckFromTheProfile = [&] {
        game.Press("_profileBtn");
        ASSERT_TRUE(game.Reach("PlayerProfileState"));
        game.BeginChallenge();
        game.Press("_editDeckBtn");
        ASSERT_TRUE(game.Reach("DeckEditorState"));
        game.Press("DeckBuilderDoneButton");
        // How many pages lie between the editor and the menu depends on the way there, so it goes
        // back step by step, but at most four times.
        for (int step = 0; step < 4 && !Journey::IsHome(game); step++)
            Journey::Escape(game);
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"seat", giveUpASeat}, {"refusal", askInVain}, {"loss", loseTheRequest}, {"profile", editADeckFromTheProfile}};
    for (const auto& [name, way] : ways) {
        SCOPED_TRACE(name);
        way();
        ASSERT_TRUE(Journey::IsHome(game));
        // Some of the ways have sent Ben a request or a cancellation, which would spoil the exact
        // comparison below.
        game.BenHeard.clear();
        game.RequestChallenge(game.Ben, game.Ouid);
        EXPECT_TRUE(game.Answer("_buttonCancel"));
        EXPECT_TRUE(game.Heard("decline "));
        // Ben's request has to go first. If it were still there, the player's own would meet it
        // and start a match instead of waiting for an answer.
        game.CallAs(game.Ben, EndpointType::Matching, "cancel", {});
        game.ChallengeBen();
        Journey::Escape(game);
        EXPECT_TRUE(game.Heard("cancel "));
    }
}

TEST(Challenges, AnAcceptedOneOpensInFrontOfAll) {
    // A window that must be open when the challenge comes. Way is the button that opens it; where
    // it is empty, the window comes by itself with these options.
    struct Case {
        const char* Window;
        GameOptions Options = {};
        std::string_view Way = {};
    };
    for (const Case& row : {Case{"OptionsWin", {}, "_optionsBtn"}, Case{"DailyRewardsWin", {.IsGreeted = true}},
                            Case{"QuestChooseWin/First", {.HasQuests = true}},
                            Case{"QuestWin/QuestEntryExpanded", {.HasQuests = true}, "QuestChooseWin/First"}}) {
        SCOPED_TRACE(row.Window);
        Rivals game(row.Options);
        if (!row.Way.empty())
            game.Press(row.Way);
        ASSERT_TRUE(game.See(row.Window));
        game.RequestChallenge(game.Ben, game.Ouid);
        game.Answer("_buttonConfirm");
        game.Play();
        EXPECT_TRUE(game.See("[GameBoard]"));
    }
}

TEST(Challenges, OnlyOptionsStayOverTheDeckThatIsEditedForOne) {
    // The last name is the window to wait for, and those before it are pressed in turn. For the
    // second row that is _optionsBtn, then Settings, and then SettingsWin must show.
    const std::vector<std::string_view> ways[] = {
        {"_optionsBtn", "OptionsWin"},
        {"_optionsBtn", "Settings", "SettingsWin"},
        {"_friendsBtn", "_viewBtn", "GenericProfileWin"},
        {"_profileBtn", "_rankedPlayWidget", "_rewardBtn", "SeasonRewardWin"}};
    for (const std::vector<std::string_view>& way : ways) {
        const std::string_view window = way.back();
        SCOPED_TRACE(window);
        Rivals game;
        for (size_t i = 0; i + 1 < way.size(); i++)
            game.Press(way[i]);
        ASSERT_TRUE(game.See(window));
        game.RequestChallenge(game.Ben, game.Ouid);
        ASSERT_TRUE(game.Reads("_genericBodyText", "social.friendchallenge.received.body.label", "Ben"));
        game.Run(1.5);
        // The key and not the button: it must reach the question on top and not the window beneath
        // it.
        game.PressKey(Key::Return);
        game.Press("_editDeckBtn");
        ASSERT_TRUE(game.Reach("DeckEditorState"));
        game.Run(1);
        // True is expected for the two rows that begin with the options and false for the other
        // two, whose windows belong to the page that was left.
        EXPECT_EQ(static_cast<bool>(game.Find(window)), way.front() == "_optionsBtn");
    }
}

// A reward that has come meanwhile leads from the menu to a page of its own.
TEST(Challenges, TheChoiceOfADeckOpensAgainAfterOneWasEditedWhateverPageFollows) {
    for (const char* page : {"VersusLandingState", "PlayerProfileState", "RewardsState"}) {
        SCOPED_TRACE(page);
        Rivals game;
        // Compared as a string_view, because two pointers to characters would be compared by
        // address.
        const bool hasReward = page == std::string_view("RewardsState");
        if (!hasReward) {
            StateMachine::GoTo({page});
            ASSERT_TRUE(game.Reach(page));
        }
        game.RequestChallenge(game.Ben, game.Ouid);
        ASSERT_TRUE(game.Answer("_buttonConfirm"));
        game.Press("_editDeckBtn");
        ASSERT_TRUE(game.Reach("DeckEditorState") && game.See("DeckCardsPane"));
        // The reward arrives while the player is in the editor, so it is on the way back to the
        // menu that it leads to its own page.
        if (hasReward) {
            LocalServer::PendingRewards::Add(game.Backend, game.Ouid, LocalServer::PendingRewards::Source::Game,
                                             {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 50)});
            game.Services().Rewards->Refresh();
        }
        game.Press("DeckBuilderDoneButton");
        ASSERT_TRUE(game.See("DeckPane"));
        Journey::Escape(game);
        if (hasReward)
            game.Answer("_buttonConfirm");
        // Ben hears one acceptance over the whole way: opening the choice of a deck a second time
        // mustn't send another.
        EXPECT_TRUE(game.Reach(page) && game.See("_deckPickerWin") && game.Heard("accept "));
        game.Play();
        EXPECT_TRUE(game.See("[GameBoard]"));
    }
}

TEST(Challenges, TheFriendsStayOpenWhenTheChoiceOfADeckComesBack) {
    Rivals game;
    game.BeginChallenge();
    ASSERT_TRUE(game.Press("_editDeckBtn") && game.Reach("DeckEditorState"));
    StateMachine::GoTo({"MainMenu"});
    // Waits for the state alone, to catch the moment when the menu has been reached but the choice
    // of a deck hasn't opened yet. The panel is opened in that gap.
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "MainMenu"; }));
    ASSERT_FALSE(game.Find("_deckPickerWin"));
    FriendsWin::Current()->ToggleFriendsPanel();
    EXPECT_TRUE(game.See("_deckPickerWin"));
    EXPECT_TRUE(game.Find("_friendsPanel"));
    // Closes the panel again before playing; the challenge must have survived both.
    FriendsWin::Current()->ToggleFriendsPanel();
    game.Play();
    EXPECT_TRUE(game.Heard("request "));
}

// The button for the own profile changes the page without its tab.
TEST(Challenges, TheChoiceOfADeckStaysOpenWhereThePlayerGoesFromTheEditor) {
    Rivals game({.IsPhone = true});
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.Press("_editDeckBtn") && game.Reach("DeckEditorState"));
    ASSERT_TRUE(game.OpenPanel() && game.Press("_friendsPanel/OwnProfile") && game.Reach("PlayerProfileState"));
    game.Run(1);
    // Pressed on the page of the profile: the choice of a deck has to have come along from the
    // editor.
    game.Play();
    EXPECT_TRUE(game.See("[GameBoard]"));
}

// The match may be ready before the answer to its request comes.
TEST(Challenges, TheChoiceOfADeckStaysClosedOnTheWayToTheMatch) {
    Rivals game;
    game.RequestChallenge(game.Ben, game.Ouid);
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.See("_deckPickerWin"));
    // The request reaches the backend, but its answer is lost, so the client learns of the match
    // by its announcement first. The unanswered request mustn't bring back the choice of a deck on
    // the way to the board.
    BackendCalls::LoseAnswerOnce(game.Http.Handlers, "/Matching/add", 20);
    game.Play();
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "ExitState"; }));
    EXPECT_FALSE(game.Find("_deckPickerWin"));
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Challenges, InTheDeckEditorEditsAreKeptAndTheDeckCanBeEdited) {
    Rivals game;
    // Counts the cards in all decks as the backend has them, not the client. An edit that is shown
    // but not yet saved therefore doesn't change the sum.
    auto countSaved = [&] {
        int64_t count = 0;
        const JsonValue decks = LocalServer::PlayerDecks(game.Backend, game.Ouid).Describe();
        for (size_t i = 0; i < decks.Size(); i++) {
            for (size_t card = 0; card < decks[i]["cards"].Size(); card++)
                count += decks[i]["cards"][card]["numRegular"].AsInt();
        }
        return count;
    };
    game.Press("_collectionBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    game.Press(&game.Find("DeckPane")->GetComponentsInChildren<DeckTile>().at(1)->Object());
    ASSERT_TRUE(game.See("DeckCardsPane"));
    const int64_t before = countSaved();
    game.Run(1);
    // Pressing a card in the deck takes one copy out: 50 become 49.
    game.Press(&game.Find("DeckCardsPane")->GetComponentInChildren<DeckCardSmall>()->Object());
    EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");

    game.RequestChallenge(game.Ben, game.Ouid);
    game.Answer("_buttonConfirm");
    // Accepting must save the open edit without a question, so the backend counts one card less.
    EXPECT_TRUE(game.Until([&] { return countSaved() == before - 1; }));
    ASSERT_TRUE(game.See("_deckPickerWin"));
    game.Run(1);
    const Ref<SceneObject> other = &game.Find("_deckPickerWin")->GetComponentsInChildren<DeckTile>().at(2)->Object();
    // The name is read before the tile is pressed, since the choice closes on the way to the
    // editor. The editor must then show this deck and not the one edited before.
    const std::string name = other->FindChild("DeckNameText")->GetComponent<Label>()->Text();
    game.Press(other);
    game.Press("_editDeckBtn");
    EXPECT_TRUE(Journey::IsGone(game, "_editDeckBtn"));
    EXPECT_TRUE(game.Reads("_activeDeckTile/DeckNameText", name));

    // Neither is asked about the deck who leaves to watch or play.
    game.Run(1);
    game.Press(&game.Find("DeckCardsPane")->GetComponentInChildren<DeckCardSmall>()->Object());
    ASSERT_TRUE(game.StartMatch());
    // The second card comes out of the other deck, and the sum covers both: before - 2.
    EXPECT_TRUE(game.Until([&] { return countSaved() == before - 2; }));
}

TEST(Challenges, GoOnWithoutTheirOptions) {
    Rivals game;
    // An empty window in their place.
    WinManager::Instance()->RegisterWin(SceneObject::Make("FriendsChallengeWin"));
    // BeginChallenge can't be used here, because it would press the confirm button that the empty
    // window lacks. The game has to go straight on to the choice of a deck and log one error.
    game.OpenPanel();
    game.Press("_playMatchBtn");
    game.Play();
    EXPECT_TRUE(game.Heard("request "));
    EXPECT_EQ(game.TakeErrors().size(), 1u);
}

TEST(Challenges, AnUnfinishedFirstRunIsLocked) {
    Rivals game;
    // The menu is open, but its first lessons are yet to come.
    game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags =
        BitOf(OnboardingProgressType::IsPackOpenTutorialComplete) - 1;
    // The flags were changed in the backend, to one bit less one: that bit and those above are
    // clear and those below are set, as 8 - 1 = 7 sets the lowest three. The client must fetch the
    // profile before it can answer by them.
    game.Services().Profile->Refresh();
    game.Run(0.5);
    game.RequestChallenge(game.Ben, game.Ouid);
    EXPECT_TRUE(game.Heard("locked "));
}
