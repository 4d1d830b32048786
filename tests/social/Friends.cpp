/*
 * Plays the friends list, its chat and its notices as a player would: a test builds a Town, puts
 * people and relations into its backend, presses scene objects by name and reads what the screen
 * then shows. Others act through Tell for their presence, Say for a chat line and
 * LocalServer::Relations for who is whose friend. Lines arrive by themselves, but presences and
 * relations show only once the lists are read again, so the clocks are set forward after such a
 * change. Failures and late answers come from replies laid into Http, and where a press might hit
 * the wrong thing, its place is remembered and pressed later.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Clipboard.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextField.h"
#include "services/features/collection/Inventory.h"
#include "social/friends/ChatDialog.h"
#include "social/friends/FriendEntry.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "social/friends/PlayerEntries.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/Town.h"
#include "ui/windows/WinManager.h"

using Kind = Town::Kind;
using Status = Town::Status;

// The panel reads its lists every 5 seconds, and every 80 while it is shut.
constexpr double UntilNextLists = 6, UntilNextListsWhileShut = 81;

// Ben has written, and the chat with him is open.
static std::string OpenChatWithBen(Town& game) {
    // A function that returns a value cannot use the ASSERT macros, so a step that fails here is
    // reported and the calling test still goes on.
    const std::string ben = game.AddFriend("Ben");
    // The title holds two numbers, those online and all friends. With 1, 1 the client knows Ben
    // and knows that he is online before he writes.
    EXPECT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 1, 1));
    game.PressKey(Key::Escape);
    game.Say(ben, "Hello!");
    EXPECT_TRUE(game.Reads("_incomingTemplate", "Hello!") && game.Press("_incomingTemplate"));
    // The history of a chat begins shut, so its lines can be seen only after this switch has been
    // pressed.
    EXPECT_TRUE(game.See("_chatWin") && game.Press("_openChatToggle") && game.See("_chatMessageTemplate"));
    return ben;
}

// Goes through the whole way from search to request twice: first the server refuses the request,
// then it takes it. Both times the search has to be closed afterwards.
TEST(FriendsPanel, APlayerIsFoundByNameAndAsked) {
    Town game;
    const std::string ben = game.AddPlayer("Miaow");
    ASSERT_TRUE(game.OpenPanel() && game.See("_noFriends"));
    game.Look("NoFriends");
    game.Press("_addFriend");
    // The second name is sent a tenth of a second after the first. Whatever becomes of the search
    // for nobody, the two results for mia must be what remains.
    for (const char* name : {"nobody", "mia"}) {
        // There the keyboard has gone, so that the answer can be seen.
        if (game.IsPhone()) {
            game.Press("_searchStringInputField");
            game.PressKey(Key::A, {Key::LeftControl});
        }
        game.Type(name);
        game.PressKey(Key::Return);
        game.Run(0.1);
    }
    ASSERT_TRUE(game.Until([&] { return game.FindAll("Result").size() == 2; }));
    // Picks the result by its exact label, since two people match mia and their order is not
    // relied on. While none reads Miaow it returns an empty reference, which lets the second
    // search wait on it.
    auto other = [&] {
        for (const Ref<SceneObject>& result : game.FindAll("Result")) {
            if (result->GetComponentInChildren<Label>()->Text() == "Miaow")
                return result;
        }
        return Ref<SceneObject>();
    };
    game.Press(other());
    game.Look("Search");

    // Only asking fails: the list of requests is read from the same address, at any time.
    const HttpHandlers usual = game.Http.Handlers;
    // The handlers were copied before this answer was added, so putting the copy back takes away
    // just the refusal and the second request can succeed.
    game.Http.Answer("POST", "/Beam/social/v3/friends/requests", {.Status = 400});
    game.Press("_acceptBtn");
    EXPECT_TRUE(game.Reads("_genericBodyText", "social.addfriend.failuredialog.body.label") &&
                game.Answer("_buttonConfirm"));
    game.Http.Handlers = usual;
    game.TakeErrors();
    EXPECT_FALSE(game.Find("_rootContainer")) << "The search is over, however it went.";
    game.Press("_addFriend");
    game.Type("mia");
    game.PressKey(Key::Return);
    ASSERT_TRUE(game.Until([&] { return static_cast<bool>(other()); }));
    game.Press(other());
    game.Press("_acceptBtn");
    EXPECT_TRUE(game.Reads("_genericBodyText", "social.addfriend.successdialog.body.label") &&
                game.Answer("_buttonConfirm"));
    // A relation has a direction: the first id is the one who asks, the second the one who is
    // asked.
    EXPECT_TRUE(game.Has(Kind::Request, game.Ouid, ben));
    EXPECT_FALSE(game.Find("_rootContainer"));
}

TEST(FriendsPanel, ASearchCanBeLeftBeforeItsAnswer) {
    Town game;
    ASSERT_TRUE(game.OpenPanel() && game.Press("_addFriend"));
    // The answer would take 100 seconds, so half a second after Return the search is still
    // waiting. Closing must work then and not only after a result.
    game.Http.Answer("GET", "/Beam/social/v3/friends/search", {.Body = "{}", .Delay = 100});
    game.Type("mia");
    game.PressKey(Key::Return);
    game.Run(0.5);
    EXPECT_TRUE(game.Press("_closeBtn"));
    EXPECT_FALSE(game.Find("_rootContainer"));
}

TEST(FriendsPanel, ARequestIsAnnouncedAndAccepted) {
    Town game;
    ASSERT_TRUE(game.OpenPanel() && game.See("_noFriends"));
    const std::string ada = game.AddPlayer("Ada");
    // Ada is online before she asks, so that she counts as 1 of 1 as soon as she is a friend.
    game.Tell(ada, {.Status = Status::online});
    // Here Ada comes first and the player second, because the request goes from her to the player.
    LocalServer::Relations(game.Backend).Add(Kind::Request, ada, game.Ouid);
    // Six seconds are more than the five between two readings while the panel is open, so the
    // request is certainly due to be read.
    game.SetClocksForward(UntilNextLists);
    EXPECT_TRUE(game.Reads("FriendNotification/_label", "social.friendrequest.received.notification", "Ada"));
    EXPECT_FALSE(game.Find("_unreadMessageCountContainer")) << "A request is no message.";
    game.Press("requestsToggle");
    game.Look("Requests");
    game.Press("_acceptBtn");
    game.Press("_friendsToggle");
    // The friend list has to be read anew after the request was accepted; only then can it count
    // Ada.
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", 1, 1));
    EXPECT_TRUE(game.Reads("_onlineCount", "1"));
}

TEST(FriendsPanel, AFriendIsBlockedAndUnblocked) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 1, 1));
    game.Press("_friendEntryTemplate");
    game.Press("_blockUser");
    game.Answer("_buttonConfirm");
    game.SetClocksForward(UntilNextLists);
    // Both numbers fall to 0: whoever is blocked leaves the list altogether and is not merely
    // counted as offline, which would read 0, 1.
    EXPECT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", 0, 0) &&
                game.Has(Kind::Blocked, game.Ouid, ada));
    game.Press("_blockedToggle");
    game.Press("_blockedUserTemplate");
    // Whoever is selected there stays so until the panel opens again.
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.OpenPanel());
    // Neither the tab nor Ada's entry is pressed after the panel has opened again, so this button
    // has to be within reach by itself.
    game.Press("_unblockUser");
    game.Answer("_buttonConfirm");
    // Asks the backend and not the screen, since only the relation there shows that the block has
    // really been lifted.
    EXPECT_TRUE(game.Until([&] { return !game.Has(Kind::Blocked, game.Ouid, ada); }));

    game.PressKey(Key::Escape);
    EXPECT_FALSE(game.Find("_friendsPanel"));
}

TEST(FriendsPanel, WhatFailsIsToldAndOnlyClosesTheChat) {
    // A case gives the end of the address that is to fail, the relation that brings Ben into a
    // list, the presses that lead to the question, and the object that must still be there after
    // the failure.
    const struct {
        const char* Path;
        Kind Relation;
        std::vector<const char*> Presses;
        const char* StillListed;
    } cases[] = {
        {"/unfriend", Kind::Friend, {"_friendEntryTemplate", "_removeFriend"}, "_friendEntryTemplate"},
        {"/block", Kind::Friend, {"_friendEntryTemplate", "_blockUser"}, "_friendEntryTemplate"},
        {"/unblock", Kind::Blocked, {"_blockedToggle", "_blockedUserTemplate", "_unblockUser"}, "_blockedUserTemplate"},
        {"/requests/reject", Kind::Request, {"requestsToggle", "_denyBtn"}, "_denyBtn"},
    };
    // A Town of its own for each case keeps a selection, an open dialog or a refused address from
    // reaching into the next one.
    for (const auto& [path, relation, presses, stillListed] : cases) {
        Town game;
        const std::string ben = game.AddPlayer("Ben"), mia = game.Ouid;
        // Only what others ask for can be refused.
        const bool isFromBen = relation == Kind::Request;
        // For Kind::Request the pair is Ben, then the player, as he is the one who asks. For
        // Friend and Blocked it is the player, then Ben.
        LocalServer::Relations(game.Backend).Add(relation, isFromBen ? ben : mia, isFromBen ? mia : ben);
        game.Tell(ben, {.Status = Status::online});
        // Asks for the lists directly instead of moving the clocks, and leaves a second for the
        // answers, so that Ben is known before the panel opens.
        FriendsServiceUtilities::RefreshLists();
        game.Run(1);
        ASSERT_TRUE(game.OpenPanel());
        // Laid in after the lists have been read, and for this one address, so that the action
        // itself is what fails.
        game.Http.Answer("POST", std::string("/Beam/social/v3/friends") + path, {.Status = 400});
        for (const char* name : presses)
            game.Press(name);
        // The first confirmation answers the question whether to do it; the second one, below,
        // puts away the message that it failed.
        game.Answer("_buttonConfirm");
        EXPECT_TRUE(game.Reads("_genericBodyText", "social.errors.actionFailed")) << path;
        game.Answer("_buttonConfirm");
        EXPECT_TRUE(game.Find(stillListed)) << path;
        // With a friend or a blocked person the failure must also end the selection, so neither
        // the chat nor the last button, such as _removeFriend, may be left. A request is left out:
        // its _denyBtn belongs to the row that stays, so it can rightly be pressed again.
        if (!isFromBen) {
            game.Run(1);
            EXPECT_FALSE(game.Find("_chatWin") || Journey::CanPress(presses.back())) << path << " leaves him selected";
        }
        game.TakeErrors();
    }
}

TEST(FriendsPanel, WhoIsBlockedIsNotAsked) {
    Town game;
    const std::string ben = game.AddPlayer("Ben");
    LocalServer::Relations(game.Backend).Add(Kind::Blocked, game.Ouid, ben);
    ASSERT_TRUE(game.OpenPanel());
    game.SetClocksForward(UntilNextLists);
    // The title reads 1 once the client knows of the block. Ben can still be found by a search,
    // and it is the asking that is turned down, with his name in the message.
    ASSERT_TRUE(game.Reads("_blockedToggle", "social.blockedlist.title", 1));
    game.Press("_addFriend");
    game.Type("Ben");
    game.PressKey(Key::Return);
    game.Press("Result");
    game.Press("_acceptBtn");
    EXPECT_TRUE(game.Reads("_genericBodyText", "social.errors.socialTriedToAddBlockedUser", "Ben"));
    EXPECT_FALSE(game.Has(Kind::Request, game.Ouid, ben));
}

// As after a match, in which they wait.
TEST(FriendAlerts, TellNoNewsThatIsWrongByNow) {
    Town game;
    // Both begin offline and are read as such, 0 of 2, because only a change from there to online
    // is news.
    const std::string ada = game.AddFriend("Ada", Status::offline);
    const std::string bo = game.AddFriend("Bo", Status::offline);
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 0, 2));
    for (const std::string& ouid : {ada, bo})
        game.Tell(ouid, {.Status = Status::online});
    // One reading finds both online. Ada's notice comes first and Bo's has to wait for its turn.
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.Reads("FriendNotification/_label", "social.friendonlinealert.label", "Ada"));
    // Bo leaves while his notice is still waiting. The title 1, 2 then proves that the client has
    // learnt of it before Ada's notice ends.
    game.Tell(bo, {.Status = Status::offline});
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", 1, 2));
    ASSERT_TRUE(game.Until([&] { return !game.Find("FriendNotification/_label"); }));
    // Once Ada's notice has gone, the screen is watched for two more seconds. Nothing may follow,
    // since Bo's news is no longer true.
    EXPECT_FALSE(game.See("FriendNotification/_label", 2));
}

TEST(FriendsPanel, TheButtonsFollowWhatAFriendDoes) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    const std::string bo = game.AddFriend("Bo");
    ASSERT_TRUE(game.OpenPanel());
    // What the rows ask for: watching needs a MatchId and no DisallowSpectators. Against a person,
    // the opponent can be added unless he is a friend already, and both sides can be watched only
    // if the friend's presence shows the same match and does not shut others out. The same MatchId
    // alone does not make an opponent: Bo with "m" but Status::online counts as a stranger to that
    // match, so _addOpponentBtn stays and _dualSpectateBtn is off.
    const struct {
        const char* Case;
        Presence::State Ada, Bo;
        // In brackets those that are switched off.
        const char* Buttons;
    } rows[] = {
        {"free", {.Status = Status::online}, {}, "_playMatchBtn _viewBtn "},
        {"not to be disturbed", {.Status = Status::online, .DoNotDisturb = true}, {}, "_viewBtn "},
        {"practising", {.Status = Status::practicing, .MatchId = "m"}, {}, "_spectateBtn _viewBtn "},
        {"practising, nobody knows where", {.Status = Status::practicing}, {}, "_viewBtn "},
        {"practising alone",
         {.Status = Status::practicing, .DisallowSpectators = true, .MatchId = "m"},
         {},
         "_viewBtn "},
        {"in an event against the computer",
         {.Status = Status::battling_event, .MatchId = "m"},
         {},
         "_spectateBtn _viewBtn "},
        {"against a stranger",
         {.Status = Status::vsmatch, .MatchId = "m"},
         {},
         "_addOpponentBtn (_dualSpectateBtn) _spectateBtn _viewBtn "},
        {"against a stranger, and Bo has watched",
         {.Status = Status::vsmatch, .MatchId = "m"},
         {.Status = Status::online, .MatchId = "m"},
         "_addOpponentBtn (_dualSpectateBtn) _spectateBtn _viewBtn "},
        {"against Bo, who wants nobody to watch",
         {.Status = Status::vsmatch, .MatchId = "m"},
         {.Status = Status::vsmatch, .DisallowSpectators = true, .MatchId = "m"},
         "(_dualSpectateBtn) _spectateBtn _viewBtn "},
        {"against Bo, who is not to be disturbed",
         {.Status = Status::vsmatch, .MatchId = "m"},
         {.Status = Status::vsmatch, .DoNotDisturb = true, .MatchId = "m"},
         "(_dualSpectateBtn) _spectateBtn _viewBtn "},
        {"against Bo",
         {.Status = Status::vsmatch, .MatchId = "m"},
         {.Status = Status::vsmatch, .MatchId = "m"},
         "_dualSpectateBtn _spectateBtn _viewBtn "},
    };
    // Writes the names in the order of the scene, a space after each, so the expected strings end
    // in a space too. A button that is there but switched off gives "(_dualSpectateBtn) ". Find
    // takes the first Buttons in the list, which are Ada's: she is offline in no row and comes
    // before Bo by name.
    auto buttons = [&] {
        std::string names;
        for (const auto& button : game.Find("_friendsSection/Buttons")->GetComponentsInChildren<Selectable>())
            names += (button->IsInteractable() ? button->Name() : "(" + button->Name() + ")") + " ";
        return names;
    };
    for (const auto& row : rows) {
        // Both presences are set before the clocks move, so that one reading sees them together
        // and no mixture of two rows is shown.
        game.Tell(ada, row.Ada);
        game.Tell(bo, row.Bo);
        game.SetClocksForward(UntilNextLists);
        game.Run(0.5);
        EXPECT_EQ(buttons(), row.Buttons) << row.Case;
    }

    // The player's event was played against the computer and is over. Ada plays the next one.
    UIDeckUtils::CurrentEvent()->secondsUntilEndTime = 0;
    // The same status gave no _addOpponentBtn in the table. With the known event over, it no
    // longer tells that Ada plays the computer, so the buttons of a match against a stranger are
    // expected.
    game.Tell(ada, {.Status = Status::battling_event, .MatchId = "e"});
    game.SetClocksForward(UntilNextLists);
    EXPECT_TRUE(game.Until([&] { return buttons() == "_addOpponentBtn (_dualSpectateBtn) _spectateBtn _viewBtn "; }));

    // Ada has blocked the player.
    LocalServer::Relations relations(game.Backend);
    // Ada is the first id, so it is she who blocks. She stays in the player's list, but just her
    // profile can still be opened.
    relations.Add(Kind::Blocked, ada, game.Ouid);
    game.SetClocksForward(UntilNextLists);
    EXPECT_TRUE(game.Until([&] { return buttons() == "_viewBtn "; }));
    relations.Remove(Kind::Blocked, ada, game.Ouid);
    game.SetClocksForward(UntilNextLists);
    // The other buttons must be back before the next step, which presses _spectateBtn.
    ASSERT_TRUE(game.Until([&] { return buttons() != "_viewBtn "; }));

    // The backend knows no such match.
    game.Press("_spectateBtn");
    EXPECT_TRUE(game.Until([&] { return buttons() == "_viewBtn "; }));
    game.Look("FriendNotice");
}

TEST(FriendsPanel, TheWaitToWatchAMatchEndsAlsoWhenTheFriendHasLeftTheList) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    game.Tell(ada, {.Status = Status::practicing, .MatchId = "m"});
    ASSERT_TRUE(game.OpenPanel() && game.See("_spectateBtn"));
    // The answer takes 8 seconds, while the panel reads its lists every 5. The friend is therefore
    // gone from the list, within 7 seconds, while the wait for the match still lasts.
    game.AnswerOnce("/Matching/spectate", {.Body = "{}", .Delay = 8});
    game.Press("_spectateBtn");
    LocalServer::Relations(game.Backend).Remove(Kind::Friend, game.Ouid, ada);
    ASSERT_TRUE(game.Until([&] { return !game.Find("_friendEntryTemplate"); }, 7));
    EXPECT_TRUE(game.Reads("_genericBodyText", "social.spectator.matchover.body"));
    // One popup is left, the message that the match is over. A second one would mean that the wait
    // was never closed, because the friend it belonged to had gone.
    EXPECT_TRUE(game.Until([] { return WinManager::Instance()->PopupCount() == 1; }, 1));
}

TEST(FriendsPanel, ChatShowsWhatOthersWriteAsPlainText) {
    Town game;
    // The name carries markup as well as the line, since both go into the preview and into the
    // history.
    const std::string ben = game.AddFriend("<b>Ben</b>");
    // A name of 36 wide letters tries how much room an entry has.
    game.AddFriend(std::string(36, 'W'), Status::instore);
    game.AddFriend("Ottilie", Status::offline);
    game.Tell(game.AddFriend("Pim"), {.Status = Status::vsmatch, .MatchId = "m"});
    game.Tell(game.AddFriend("Quill"), {.Status = Status::online, .DoNotDisturb = true});
    // Four of the five count as online: being in the store, in a match or not to be disturbed is
    // still online, and only Ottilie is away.
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 4, 5));
    game.PressKey(Key::Escape);

    const Inventory& inventory = *game.Services().Inventory;
    ASSERT_TRUE(inventory.ExportDeckToClipboard(*UIDeckUtils::FindDeck(1)));
    // The exported text has several lines. It is cut at line ends and spaces, and the last word
    // that the inventory takes for a deck is kept as the code.
    std::string code;
    for (const std::string& word : Text::Split(Text::Replace(Clipboard::Text(), "\n", " "), ' '))
        code = inventory.CheckForDeckInString(word) ? word : code;
    // Emptied so that nothing found in the clipboard later can be left over from the export.
    Clipboard::SetText("");
    game.Say(ben, "<size=900>Try\n " + code);
    // The preview puts the name, a colon and a line end before the words, and the tags must be
    // readable as they were typed instead of changing the text.
    ASSERT_TRUE(game.Reads("_incomingTemplate", "<b>Ben</b>:\n<size=900>Try"));
    EXPECT_TRUE(game.Reads("_incomingTemplate", code));
    EXPECT_TRUE(game.Reads("_unreadMessageCountContainer", "1"));
    game.Look("ChatPreview");
    game.Press("_incomingTemplate");
    ASSERT_TRUE(game.See("_chatWin"));
    // Opening the chat is enough to count the line as read, even though the history is still shut.
    EXPECT_FALSE(game.Find("_unreadMessageCountContainer"));
    EXPECT_FALSE(game.Find("_chatMessageTemplate"));
    game.Press("_openChatToggle");
    EXPECT_TRUE(game.See("_chatMessageTemplate"));

    game.Press("_inputMessage");
    game.Type("Thank you!");
    game.PressKey(Key::Return);
    // Ben's line comes first and the player's own second; the presses below rely on that order.
    ASSERT_TRUE(game.Until([&] { return game.FindAll("_chatMessageTemplate").size() == 2; }));
    EXPECT_TRUE(game.Find("_chatMessageTemplate/_text")->GetComponent<Label>()->Format().IsPlain);
    game.Run(0.5);
    // The click chooses the line in which Control and A then mark everything. The copy holds this
    // line alone, with its writer before it, and nothing of Ben's.
    game.Click(game.FindAll("_chatMessageTemplate")[1]);
    game.PressKey(Key::A, {Key::LeftControl});
    game.Look("ChatMarked");
    game.PressKey(Key::C, {Key::LeftControl});
    EXPECT_EQ(Clipboard::Text(), "Mia - Thank you!");
    // The first line holds a deck code, so a press on it brings a question. Until then the
    // clipboard held the player's own line, so the code can only have come from the answer.
    game.Press("_chatMessageTemplate");
    game.Answer("_buttonConfirm");
    EXPECT_NE(Clipboard::Text().find(code), std::string::npos);

    game.Press("_closeWindowBtn");
    ASSERT_TRUE(game.OpenPanel());
    game.Press("_friendEntryTemplate");
    game.Run(3);
    game.Look("Friends");
}

TEST(FriendsPanel, AMessageIsPreviewedAlsoWhileItsChatIsOpen) {
    Town game;
    const std::string ben = OpenChatWithBen(game);
    // The preview of Hello! has to go first, or the check below might look at the old one instead
    // of the new.
    ASSERT_TRUE(game.Until([&] { return !game.Find("_incomingTemplate"); }));
    game.Say(ben, "Bye");
    EXPECT_TRUE(game.Reads("_incomingTemplate", "Bye"));
}

TEST(FriendsPanel, ANoticeHangsBelowTheOpenChatOnPhones) {
    Town game({.IsPhone = true});
    // That Ben is online is still told when the player opens the chat.
    OpenChatWithBen(game);
    game.Run(1);
    const Ref<SceneObject> notice = game.Find("FriendNotification/_container");
    ASSERT_TRUE(notice);
    // The corners count from the lower left, then the upper left, and y grows upwards. So the
    // upper edge of the notice, corner 1, has to lie under the lower edge of the letter, corner 0.
    auto corners = [](const SceneObject& object) { return Rectangle::Of(object.Transform()).WorldCorners(); };
    EXPECT_LT(corners(*notice)[1].y, corners(*game.Find("_chatWin/Letter"))[0].y);
}

TEST(FriendsPanel, TheHistoryStaysShutUntilItsSwitchOpensIt) {
    Town game;
    const std::string ben = OpenChatWithBen(game);
    // OpenChatWithBen has left the history open, so this press shuts it.
    game.Press("_openChatToggle");
    ASSERT_TRUE(game.FindAll("_chatMessageTemplate").empty());
    game.Say(ben, "Bye");
    game.Run(1);
    EXPECT_TRUE(game.FindAll("_chatMessageTemplate").empty());
    game.Press("_openChatToggle");
    // Both lines are there, Hello! and Bye: what comes while the history is shut is kept, though
    // it does not open it.
    EXPECT_EQ(game.FindAll("_chatMessageTemplate").size(), 2);
}

TEST(FriendsPanel, WhoeverReadsOlderLinesStaysThereUntilTheOwnNextOne) {
    Town game;
    const std::string ben = OpenChatWithBen(game);
    const Ref<ScrollView> lines = game.Find("_bigChatSection")->GetComponent<ScrollView>();
    // Position 0 is the lower end, where the newest line stands, and 1 the upper one. The small
    // margin allows for rounding.
    auto isAtEnd = [&] { return lines->VerticalPosition() < 0.01f; };
    auto say = [&](const std::string& line) {
        game.Say(ben, line);
        game.Run(0.5);
    };
    // Lines of several rows get their height only once they are laid out.
    for (int i = 0; i < 10; i++)
        say("We meet at the old mill, and then we walk along the river until somebody sees the great lamp.");
    EXPECT_TRUE(isAtEnd());
    // Halfway up stands for a player who reads older lines. Ben's next line must not pull the view
    // down, but the player's own must.
    lines->SetVerticalPosition(0.5f);
    say("Are you there?");
    EXPECT_FALSE(isAtEnd());
    game.Press("_inputMessage");
    game.Type("Yes");
    game.PressKey(Key::Return);
    EXPECT_TRUE(game.Until(isAtEnd, 1));
}

TEST(FriendsPanel, AFingerScrollsTheLinesAndMarksTheOneThatItTaps) {
    Town game({.IsPhone = true});
    const std::string ben = OpenChatWithBen(game);
    const std::string line = "We meet at the old mill, and then we walk along the river until somebody sees the lamp.";
    for (int i = 0; i < 10; i++)
        game.Say(ben, line);
    // Leaves time for the ten lines to be laid out before the finger comes down.
    game.Run(5);
    const Ref<ScrollView> lines = game.Find("_bigChatSection")->GetComponent<ScrollView>();
    // Taken once before the scrolling, so that the later tap hits the same spot of the screen,
    // whatever line lies there by then.
    const Vector2 middle = TestClient::Place(lines).Position;
    game.Touch(middle, TouchPhase::Began);
    // The finger goes down by 200 in ten steps of 20. That draws the older lines into view, so the
    // position must rise from the end at 0.
    for (float way = 20; way <= 200; way += 20)
        game.Touch(middle + Vector2(0, -way), TouchPhase::Moved);
    game.Touch(middle + Vector2(0, -200), TouchPhase::Ended);
    // The list may still glide after the finger has left it, and a tap is meant for a line at
    // rest.
    game.Run(2);
    EXPECT_GT(lines->VerticalPosition(), 0.1f);
    game.Tap(middle);
    game.PressKey(Key::C, {Key::LeftControl});
    // The ten long lines are alike, so it does not matter which of them was under the finger.
    // Unlike with the mouse, the tap alone marks the whole line.
    EXPECT_EQ(Clipboard::Text(), "Ben - " + line);
}

TEST(FriendsPanel, ALineThatDidNotArriveSaysSo) {
    Town game;
    OpenChatWithBen(game);
    // He has gone, and is not yet seen to be.
    game.Backend.IsConnected = [](auto&&) { return false; };
    game.Press("_inputMessage");
    game.Type("Hello?");
    game.PressKey(Key::Return);
    // The failure is told twice, in a passing message and at the line itself, so that it can still
    // be seen when the message has gone.
    EXPECT_TRUE(game.Reads("_fadeOutPopupText", "social.chat.notsent"));
    auto saysSo = [](const Ref<SceneObject>& line) {
        return line->GetComponent<Label>()->Text().find(Localized("social.chat.unsent")) != std::string::npos;
    };
    // Looks through all lines, because the history also holds Ben's greeting, which must not be
    // the one that is expected to say so.
    EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(game.FindAll("_chatMessageTemplate/_text"), saysSo); }));
    game.Run(0.5);
    game.Look("ChatUnsent");
}

TEST(FriendsPanel, WhoeverIsOnlineMovesUp) {
    Town game;
    const std::string ada = game.AddFriend("Ada"), bo = game.AddFriend("Bo", Status::offline);
    game.AddFriend("Cleo");
    auto order = [&] {
        std::string names;
        for (const Ref<SceneObject>& entry : game.FindAll("_friendEntryTemplate"))
            names += entry->GetComponent<FriendEntry>()->GetUsername() + " ";
        return names;
    };
    // Those online come first and then the others, each group by name. Bo is offline and so stands
    // behind Cleo.
    ASSERT_TRUE(game.OpenPanel() && game.Until([&] { return order() == "Ada Cleo Bo "; })) << order();
    game.Tell(ada, {.Status = Status::offline});
    game.Tell(bo, {.Status = Status::online});
    // Abel is new and online. With Ada gone and Bo back, the three online are Abel, Bo and Cleo,
    // and Ada falls to the end though her name comes second.
    game.AddFriend("Abel");
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", 3, 4));
    EXPECT_EQ(order(), "Abel Bo Cleo Ada ");
}

TEST(FriendsPanel, BeginsWithWhoeverIsOnlineEachTimeItOpens) {
    Town game;
    constexpr int MoreThanFit = 12;
    for (int i = 0; i < MoreThanFit; i++)
        game.AddFriend("Friend" + std::to_string(i));
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", MoreThanFit, MoreThanFit));
    const Ref<ScrollView> list = game.Find("_friendsSection")->GetComponent<ScrollView>();
    // Leaves the list at its lower end, so that the 1 expected after the panel has opened again
    // cannot be left over from before.
    list->SetVerticalPosition(0);
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.OpenPanel());
    EXPECT_EQ(list->VerticalPosition(), 1);
}

TEST(FriendsPanel, ChallengesNobodyWhoHasJustComeUnderThePointer) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    game.AddFriend("Bo");
    ASSERT_TRUE(game.OpenPanel() && game.See("_playMatchBtn"));
    // The place of Ada's button, the first in the list. When she goes offline Bo moves up, and his
    // button comes to lie there.
    const TestClient::Place first = game.Find("_playMatchBtn");
    game.PressKey(Key::Escape);
    game.Tell(ada, {.Status = Status::offline});
    game.OpenPanel();
    // One button left means that Ada's has gone and Bo's has taken its place, which is the moment
    // to be tried.
    ASSERT_TRUE(game.Until([&] { return game.FindAll("_playMatchBtn").size() == 1; }));
    game.Run(0.2);
    // This press comes 0.2 seconds after the change and may still have been meant for Ada, so no
    // question may appear. The look for it takes a second, after which the same press is meant for
    // Bo and has to work.
    game.PressAt(first);
    EXPECT_FALSE(game.See("_buttonConfirm", 1));
    game.PressAt(first);
    EXPECT_TRUE(game.See("_buttonConfirm", 1));
}

TEST(FriendsPanel, ARequestThatIsAnsweredLeavesTheList) {
    Town game;
    for (const char* name : {"Ada", "Bo", "Cleo"})
        LocalServer::Relations(game.Backend).Add(Kind::Request, game.AddPlayer(name), game.Ouid);
    ASSERT_TRUE(game.OpenPanel() && game.Reads("requestsToggle", "social.friendrequestslist.title", 3));
    game.Press("requestsToggle");
    auto rows = [&] { return game.FindAll("_requestEntryTemplate"); };
    // The ids are read from the rows, so nothing depends on the order in which the three requests
    // are listed.
    auto ouidAt = [&](size_t row) { return rows().at(row)->GetComponent<FriendRequestEntry>()->GetComparisonKey(); };
    const std::string first = ouidAt(0), second = ouidAt(1), third = ouidAt(2);
    // When the first row goes, the third moves to where the second was, so its button comes to lie
    // at this place.
    const TestGame::Place seen = rows().at(1)->FindChild("Words/Buttons/_acceptBtn");

    game.Press("_acceptBtn");
    // Before the list is read again.
    ASSERT_TRUE(game.Until([&] { return rows().size() == 2; }, 1));
    game.PressAt(seen);
    EXPECT_FALSE(game.Until([&] { return game.Has(Kind::Friend, game.Ouid, third); }, 1)) << "it was meant for another";
    // The first _denyBtn belongs to the second player by now, who stands at the top. In the end
    // the first is a friend, the second's request is gone and the third still waits.
    game.Press("_denyBtn");
    game.Answer("_buttonConfirm");
    ASSERT_TRUE(game.Until([&] { return rows().size() == 1; }, 1));
    EXPECT_EQ(ouidAt(0), third);
    EXPECT_TRUE(game.Has(Kind::Friend, game.Ouid, first) && !game.Has(Kind::Request, second, game.Ouid));
}

TEST(FriendsPanel, APressForAChallengeWatchesNoMatchThatHasJustBegun) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel() && game.See("_playMatchBtn"));
    // Ada's button to challenge her. Once her match is known, _spectateBtn has come up in that
    // place, and a press 0.2 seconds later must not start to watch.
    const TestGame::Place seen = game.Find("_playMatchBtn");
    game.Tell(ada, {.Status = Status::practicing, .MatchId = "m"});
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.See("_spectateBtn"));
    game.Run(0.2);
    game.PressAt(seen);
    game.Run(0.5);
    EXPECT_FALSE(game.Find("_genericBodyText"));
    // A press after the pause does count. That it brings a message shows that the button itself
    // was working all the time.
    EXPECT_TRUE(game.Press("_spectateBtn") && game.See("_genericBodyText"));
}

TEST(FriendsPanel, ALetterTakesNoPressThatWasOnItsWayNorLetsOneThroughAsItGoes) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 1, 1));
    game.PressKey(Key::Escape);
    // Seconds between the letter's coming and the press. At 0.3 it has only just come and the
    // press was meant for something else, at 0.6 it can be read, and at 3.4 it is already going.
    for (auto [seconds, isRead] : {std::pair(3.4, false), {0.6, true}, {0.3, false}}) {
        // The letter of the round before has to be gone, or See would find that one and the time
        // would be counted from the wrong moment.
        ASSERT_TRUE(game.Until([&] { return !game.Find("_incomingTemplate"); }));
        game.Say(ada, "Hello!");
        ASSERT_TRUE(game.See("_incomingTemplate"));
        // The store's button lies below it, but not on phones.
        const TestGame::Place letter = game.Find("_incomingTemplate");
        game.Run(seconds);
        game.PressAt(letter);
        game.Run(0.5);
        EXPECT_EQ(game.Find("_chatWin") != nullptr, isRead) << seconds;
        if (isRead)
            game.Press("_closeWindowBtn");
    }
    if (!game.IsPhone())
        EXPECT_TRUE(game.Reach("StoreState", 5));
}

TEST(FriendsPanel, ALetterThatGoesMovesNoLaterOne) {
    Town game;
    const std::string ada = game.AddFriend("Ada"), ben = game.AddFriend("Ben");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 2, 2));
    game.PressKey(Key::Escape);
    game.Say(ada, "Hello!");
    ASSERT_TRUE(game.See("_incomingTemplate"));
    game.Run(2);
    game.Say(ben, "Good day!");
    ASSERT_TRUE(game.Until([&] { return game.FindAll("_incomingTemplate").size() == 2; }));
    const TestGame::Place later = game.FindAll("_incomingTemplate").back();
    // Ada's letter is about 4.5 seconds old by then and Ben's 2.5, so hers has gone while his
    // still hangs. A press at his remembered place must reach him, which fails if the gap was
    // closed.
    game.Run(2.5);
    game.PressAt(later);
    EXPECT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Ben"));
}

TEST(FriendsPanel, ReturnOpensTheChatWithWhomThePlayerWroteToLast) {
    Town game;
    game.AddFriend("Ada");
    const std::string ben = game.AddFriend("Ben");
    // The panel was never opened here, so the lists are read at the slow pace and the longer step
    // is needed.
    game.SetClocksForward(UntilNextListsWhileShut);
    ASSERT_TRUE(game.Reads("_onlineCount", "2"));
    game.PressKey(Key::Return);
    // Nobody has been written to yet, so Return can only say that there is no chat to open.
    EXPECT_TRUE(game.Reads("_fadeOutPopupText", "social.chat.nochats"));

    ASSERT_TRUE(game.OpenPanel());
    game.Press("_friendEntryTemplate");
    game.Press("_inputMessage");
    game.Type("Hello Ada");
    game.PressKey(Key::Return);
    game.Press("_closeWindowBtn");
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Until([&] { return !game.Find("_chatWin") && !game.Find("_friendsPanel"); }));
    // Ben is now the last who wrote, but Return must open the chat with Ada, the last to whom the
    // player wrote.
    game.Say(ben, "Hello?");
    ASSERT_TRUE(game.See("_incomingTemplate"));
    game.PressKey(Key::Return);
    EXPECT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Ada"));
    // The field is empty, so Return closes the chat instead of sending a line.
    game.PressKey(Key::Return);
    EXPECT_FALSE(game.Find("_chatWin"));
    game.PressKey(Key::Return);
    ASSERT_TRUE(game.See("_chatWin"));
    game.PressKey(Key::Escape);
    EXPECT_FALSE(game.Find("_chatWin"));
    EXPECT_FALSE(game.See("OptionsWin", 0.5)) << "The Escape that closed the chat also opened the options.";
}

TEST(FriendsPanel, WhoeverWritesRightAfterSigningOnCanBeAnswered) {
    Town game;
    const std::string ben = game.AddFriend("Ben", Status::offline);
    game.SetClocksForward(UntilNextListsWhileShut);
    // Ben must be known as offline first. The clocks stay as they are after he signs on, so the
    // client's list is still behind when he writes.
    ASSERT_TRUE(game.Until([&] { return game.Services().Friends->Find(ben); }));
    game.Tell(ben, {.Status = Status::online});
    game.Say(ben, "Hello?");
    EXPECT_TRUE(game.See("_incomingTemplate") && game.Press("_incomingTemplate") && game.Press("_inputMessage"));
}

TEST(FriendsPanel, ALetterOfWhoIsAwayOpensTheChatOnlyWhileTheListIsShut) {
    Town game;
    const std::string ben = game.AddFriend("Ben", Status::offline);
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 0, 1));
    game.Say(ben, "Good night!");
    ASSERT_TRUE(game.See("_incomingTemplate"));
    // As long as a letter needs before it takes a press, so that its newness cannot be why the
    // chat stays shut here.
    game.Run(0.6);
    game.Press("_incomingTemplate");
    EXPECT_FALSE(game.Find("_chatWin"));
    game.PressKey(Key::Escape);
    // The same letter as before: the press that did nothing must not have used it up.
    game.Press("_incomingTemplate");
    EXPECT_TRUE(game.Find("_chatWin"));
}

TEST(FriendsPanel, ReturnSendsALineAndAnswersNoChallengeThatHasJustCome) {
    Town game;
    const std::string ben = game.AddFriend("Ben");
    ASSERT_TRUE(game.OpenPanel() && game.Press("_friendEntryTemplate") && game.Press("_inputMessage"));
    // The challenge comes while the cursor is in the chat, so the next Return could be taken
    // either as sending the line or as accepting.
    game.RequestChallenge(ben, game.Ouid);
    ASSERT_TRUE(game.See("_buttonConfirm"));
    game.Run(1);
    game.Type("Hello!");
    game.PressKey(Key::Return);
    // The cursor has left the field.
    game.Type("How are you?");
    game.Run(1);
    EXPECT_TRUE(game.Find("_buttonConfirm"));
    // The field is empty because Hello! was sent and the words after it went nowhere. The question
    // is still open, so neither Return nor the typing has answered it.
    EXPECT_EQ(game.Find("_inputMessage")->GetComponent<TextField>()->Text(), "");
}

TEST(FriendsPanel, AHalfWrittenLineWaitsForTheFriendAndGoesToNobodyElse) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    game.AddFriend("Bo");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 2, 2));
    // Looked up afresh each time, since the chat is closed and opened on the way.
    auto field = [&] { return game.Find("_inputMessage")->GetComponent<TextField>(); };
    auto choose = [&](size_t entry, const char* name) {
        game.Press(game.FindAll("_friendEntryTemplate").at(entry));
        // On a phone the keyboard waits for a press.
        return game.Reads("_chatWin/_dropdownFriendSelect", name) && (!game.IsPhone() || game.Press("_inputMessage"));
    };
    ASSERT_TRUE(choose(0, "Ada"));
    game.Type("I like");
    ASSERT_TRUE(choose(1, "Bo"));
    EXPECT_EQ(field()->Text(), "");
    // Tab goes on to the next friend, which with two of them leads from Bo back to Ada.
    game.PressKey(Key::Tab);
    ASSERT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Ada"));
    game.Type(" Bo");
    // While Ada is away the field shows its placeholder and no text, with 1 of 2 online. Once she
    // is back, 2 of 2, the half-written line must return unchanged.
    for (auto [status, online, expected] : {std::tuple(Status::offline, 1, ""), {Status::online, 2, "I like Bo"}}) {
        game.Tell(ada, {.Status = status});
        game.SetClocksForward(UntilNextLists);
        ASSERT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", online, 2));
        EXPECT_EQ(field()->Text(), expected);
        EXPECT_EQ(field()->Placeholder()->Object().IsActive(), status == Status::offline);
    }
    // A match has a chat of its own.
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.StartMatch() && game.OpenPanel() && choose(0, "Ada"));
    EXPECT_EQ(field()->Text(), "I like Bo");
}

TEST(FriendsPanel, WhoeverTheChatShowsIsSelectedAlsoBehindAnotherTab) {
    Town game;
    game.AddFriend("Ada");
    game.AddFriend("Bo");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 2, 2));
    game.Press("_friendEntryTemplate");
    ASSERT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Ada") && game.Press("_blockedToggle"));
    // The chat moves on to Bo while the tab with the friends is hidden, so the selection has to
    // follow without its entry being in view.
    game.PressKey(Key::Tab);
    ASSERT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Bo") && game.Press("_friendsToggle"));
    ASSERT_TRUE(game.Press("_removeFriend") && game.Until(Journey::HasDialog));
    // The question names whoever would be removed. It has to be Bo, whom the chat shows, and not
    // Ada, who was pressed.
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("social.removefriend.body.label", "Bo"));
}

TEST(FriendsPanel, TheLetterOfWhoHasGoneIsStillSeen) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 1, 1));
    game.PressKey(Key::Escape);
    game.Say(ada, "Good night!");
    ASSERT_TRUE(game.Reads("_unreadMessageCountContainer", "1"));
    game.Tell(ada, {.Status = Status::offline});
    // The panel is shut, so the longer step is needed before the client learns that Ada has gone.
    game.SetClocksForward(UntilNextListsWhileShut);
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 0, 1));
    // Her unread line must still be marked at her entry, although she now counts as offline.
    EXPECT_TRUE(game.See("_chatAlertIcon"));
    game.Press("_friendEntryTemplate");
    game.Press("_openChatToggle");
    EXPECT_TRUE(game.See("_chatMessageTemplate"));
    EXPECT_FALSE(game.Find("_chatAlertIcon") || game.Find("_unreadMessageCountContainer"));
}

TEST(FriendsPanel, WhoeverIsBlockedGetsNoLineThatIsMeantForAnother) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    game.AddFriend("Bo");
    ASSERT_TRUE(game.OpenPanel() && game.Reads("_friendsToggle", "social.friendslist.title", 2, 2));
    game.Say(ada, "Pst");
    ASSERT_TRUE(game.Reads("_unreadMessageCountContainer", "1"));
    game.Press("_friendEntryTemplate");
    ASSERT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Ada"));
    // Comes into the open chat, so that there is a line to answer at the moment when Ada is
    // blocked.
    game.Say(ada, "Answer!");
    // On another device.
    LocalServer::Relations(game.Backend).Add(Kind::Blocked, game.Ouid, ada);
    game.SetClocksForward(UntilNextLists);
    // The chat must close and not pass on to Bo, or an answer meant for Ada would go to him. Her
    // unread lines stop counting as well.
    EXPECT_TRUE(game.Until([&] { return !game.Find("_chatWin"); }));
    EXPECT_TRUE(game.Until([&] { return !game.Find("_unreadMessageCountContainer"); }));
    // Ada's entry has gone, so the first one is now Bo's.
    game.Press("_friendEntryTemplate");
    EXPECT_TRUE(game.Reads("_chatWin/_dropdownFriendSelect", "Bo"));
}

TEST(FriendsPanel, AProfileThatCannotBeFetchedIsNamed) {
    Town game;
    game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel());
    // Two ways to fail: a reply that arrives but carries a result code other than 0, and one that
    // fails as a whole with status 500.
    for (const ServerReply& reply : {ServerReply{.Body = R"({"resultCode": 1})"}, ServerReply{.Status = 500}}) {
        game.Http.Answer("POST", "/Profile/getProfileForOuid", reply);
        game.Press("_viewBtn");
        EXPECT_TRUE(game.Until(Journey::HasDialog, 40));
        // Neither reply holds a name, so the one in the message must come from the friend whose
        // button was pressed.
        EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("profile.errorPopup.body", "Ada"));
        game.Answer("_buttonConfirm");
        game.TakeErrors();
    }
}

TEST(FriendsPanel, AProfileWithoutANameBelongsToTheFriendWhoWasPressed) {
    Town game;
    game.AddFriend("Ada");
    // The result code tells of success, but the name is missing. The question about removing must
    // then still name Ada.
    game.Http.Answer("POST", "/Profile/getProfileForOuid", {.Body = R"({"resultCode": 0})"});
    ASSERT_TRUE(game.OpenPanel() && game.Press("_viewBtn"));
    ASSERT_TRUE(game.Press("GenericProfileWin/_removeFriendBtn") && game.Until(Journey::HasDialog));
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("social.removefriend.body.label", "Ada"));
}

TEST(FriendsPanel, AProfileThatIsOpenedAgainWhileItClosesTakesEscape) {
    Town game;
    game.AddFriend("Ada");
    ASSERT_TRUE(game.OpenPanel() && game.Press("_viewBtn"));
    ASSERT_TRUE(game.Reads("GenericProfileWin/_playerNameText", "Ada"));
    game.Press("GenericProfileWin/_closeButton");
    // Pressed right after the close button, while the window is still on its way out.
    game.PressAt(game.Find("_viewBtn"));
    // A second is enough for the first closing to end. The window must still be there, so that
    // closing must not take the reopened one with it.
    game.Run(1);
    ASSERT_TRUE(game.Find("GenericProfileWin"));
    game.PressKey(Key::Escape);
    // One Escape closes the profile and leaves the panel behind it open, which shows that the
    // reopened window was again the first to receive the key.
    EXPECT_TRUE(game.Until([&] { return !game.Find("GenericProfileWin"); }, 1) && game.Find("_friendsPanel"));
}

TEST(FriendsPanel, ThePlainChatDialogShowsLinesAsTheyAreAndHides) {
    Town game;
    // The dialog is made from its template here, under the root for windows, and not reached
    // through the panel.
    auto dialog = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ChatDialog"),
                                    WinManager::Instance()->GetDynamicUiRoot().Get())
                      ->GetComponent<ChatDialog>();
    dialog->Show();
    // Typed without a press on the field, so Show has to put the cursor there.
    game.Type("Hi");
    EXPECT_EQ(dialog->Object().FindChild("Content/_inputField")->GetComponent<TextField>()->Text(), "Hi");
    for (int i = 0; i < 20; i++)
        dialog->AddTextEntry("Ben: Round " + std::to_string(i + 1) + "?");
    ASSERT_EQ(game.FindAll("_entryTemplate").size(), 20u);
    EXPECT_EQ(game.FindAll("_entryTemplate")[0]->GetComponent<Label>()->Format().IsPlain, true);
    game.Look("ChatDialog");
    game.Press("_closeButton");
    // The object is still there after closing, so it is asked whether it would hold back presses
    // meant for what lies behind it.
    EXPECT_FALSE(dialog->GetComponent<CanvasGroup>()->BlocksPointer());
}

TEST(FriendsPanel, AThirdPlayerBefriendsTheOpponentAndWatchesBothSides) {
    Town game;
    const std::string ada = game.AddFriend("Ada");
    const std::string bo = game.AddPlayer("Bo");
    // Ada and Bo are friends of each other, but Bo is a stranger to the player. That is why the
    // match first offers to add the opponent.
    LocalServer::Relations(game.Backend).Add(Kind::Friend, ada, bo);
    // Each challenges the other, so that both have agreed to the match before their presences name
    // it.
    game.RequestChallenge(ada, bo);
    game.RequestChallenge(bo, ada);
    for (const std::string& player : {ada, bo})
        game.Tell(player, {.Status = Status::battling_friend, .MatchId = "m"});
    ASSERT_TRUE(game.OpenPanel());
    game.Press("_addOpponentBtn");
    ASSERT_TRUE(game.Reads("GenericProfileWin/_playerNameText", "Bo"));
    game.Look("OtherProfile");
    // Bo is no friend yet, so his profile may offer to add him but not to remove him.
    EXPECT_FALSE(game.Find("_removeFriendBtn"));
    game.Press("_addFriendBtn");
    game.Answer("_buttonConfirm");
    // Bo accepts under his own id and straight at the server, as his own client would. The player
    // learns of it with the next reading of the lists.
    game.CallAs(bo, EndpointType::Beam, "social/v3/friends/requests/accept",
                JsonValue().Set("ouids", JsonValue::List{game.Ouid}));
    game.PressKey(Key::Escape);
    game.SetClocksForward(UntilNextLists);
    ASSERT_TRUE(game.Reads("_friendsToggle", "social.friendslist.title", 2, 2));
    // Both players of the match are friends now, which is what this button was waiting for.
    game.Press("_dualSpectateBtn");
    EXPECT_TRUE(game.See("[GameBoard]"));
}
