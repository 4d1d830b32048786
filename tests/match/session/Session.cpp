/*
 * Drives a GameNetworkManager through the life of a match: announced by the backend, connected to
 * a host in the same process, welcomed, fed with history and left again. Most tests bring it to a
 * certain point with the helpers of SessionTest, often Play, and then let the host speak, fall
 * silent or go away. What came of it is read from the board's notes in seen, the dialog, the
 * active scene and the calls that reached the backend. Time limits are bracketed by two runs of
 * the client, one ending just before the limit and one just after. The replay and the settings are
 * tested without a host.
 */
#include "match/session/MatchFacts.h"
#include "services/core/PubSub.h"
#include "tests/match/session/SessionTest.h"
#include "tests/support/Eventually.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/settings/SettingsManager.h"

namespace {

// Where the session leads, without what is there.
class Elsewhere : public SceneSource {
    // Both names are ones that the tests expect from Scenes::Active. Build returns no objects, so
    // a change to either scene can be seen without any of its content being loaded.
    bool Has(std::string_view name) override { return name == "MainMenu" || name == "RebootScene"; }
    Ptr<AsyncOperation> Prepare(std::string_view) override { return nullptr; }
    std::vector<SceneObject*> Build(std::string_view) override { return {}; }
} elsewhere;

}  // namespace

// History 1 is sent ahead of the welcome and history 2 after it, all before a board exists. The
// board must still hear the scenario first and then the histories by number, each on the board
// before it is in the log.
TEST_F(SessionTest, WaitsForTheBoardAndTellsItEverythingInOrder) {
    Enter(Announcement());
    EXPECT_EQ(timesLeftMenus, 1);
    EXPECT_EQ(session->OpponentMatchingAvatarName(), "Fox");
    EXPECT_EQ(client.Calls(EndpointType::Profile, "logMatchStart").at(0)["matchId"].AsText(), "match 7");
    Admit();
    SendHistory(1);
    CcgRpc::InitClient welcome = Welcome();
    welcome.set_gameserver_version("7");
    Send(welcome);
    SendHistory(2);
    // The version "7" can only come from the welcome, so the board opens after the session has
    // read it. What the board notes later must therefore have been kept for it.
    ASSERT_TRUE(client.RunUntil([&] { return session->CurrentGameserverVersion() == "7"; }));

    OpenBoard();
    ASSERT_TRUE(client.RunUntil([&] { return seen.size() >= 5; }));
    EXPECT_EQ(seen, (Texts{"scenario 5", "board 1", "log 1", "board 2", "log 2"}));
    // The welcome names 2 as the player's own instance, so 2 is the player and any other id here,
    // such as 1, the opponent.
    EXPECT_EQ(session->GetPlayerControllerType(PlayerUniqueId(2)), PlayerControllerType::Player);
    EXPECT_EQ(session->GetPlayerControllerType(PlayerUniqueId(1)), PlayerControllerType::Opponent);
    EXPECT_EQ(*services.Presence->GetState().MatchId, "match 7");
}

TEST_F(SessionTest, EntersOnlyTheMatchThatWasAskedFor) {
    // An object without fields, a text that is no JSON and a whole announcement that the client
    // never asked for: none of the three may start a match.
    PubSub::CallHandlers("matchready", "{}");
    PubSub::CallHandlers("matchready", "no match");
    PubSub::CallHandlers("matchready", Json::Write(Announcement()));
    EXPECT_TRUE(session->IsOutsideOfMatch());

    Enter(Announcement());
    // The same announcement again, now during the match, is only logged. The count of left menus
    // stays at the 1 that Enter caused.
    PubSub::CallHandlers("matchready", Json::Write(Announcement()));
    EXPECT_TRUE(client.HasLogged("Received matchready when already inside match"));
    EXPECT_EQ(timesLeftMenus, 1);
    // The host finds the client's connection by this id, so it must not turn up in the log.
    EXPECT_FALSE(client.HasLogged(RequestId));
}

// A fox takes four bytes in UTF-8, so a cut after 15 bytes would split the fourth one. The name
// that arrives has to equal what Text::First makes of the same limit.
TEST_F(SessionTest, EntersWithAsMuchOfTheNameAsFits) {
    std::string foxes;
    for (int i = 0; i < 20; i++)
        foxes += "🦊";
    // The nickname has to be in place before Enter, which starts the connection that carries it.
    services.AuthData()->nickname = foxes;
    Enter(Announcement());
    std::string name;
    ASSERT_TRUE(client.RunUntil([&] {
        // The visitor lives only inside this lambda, so its name is copied out before the wait
        // ends.
        auto visitor = door.AcquireRequestedConnection(RequestId);
        if (visitor)
            name = visitor->UserName;
        return visitor.has_value();
    }));
    EXPECT_EQ(name, Text::First(foxes, 15));
}

TEST_F(SessionTest, GivesUpAMatchWithoutAWholeKey) {
    MatchReady ready = Announcement();
    // Four Base64 characters make three bytes, while the 44 of Announcement make 32. The match is
    // given up before the menus are left, and the backend is told with one rejoindeny.
    ready.encryptionKeyBase64 = "AAAA";
    Enter(ready);
    EXPECT_EQ(timesLeftMenus, 0);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    ASSERT_TRUE(Dialog());
    EXPECT_EQ(client.Calls(EndpointType::Matching, "rejoindeny").size(), 1u);
    Confirm();
    EXPECT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_TRUE(session->IsOutsideOfMatch());
}

TEST_F(SessionTest, ComesBackAfterALossAndKeepsWhatArrivedBefore) {
    Play();
    EXPECT_FALSE(session->IsHavingConnectionIssues());
    // Both arrive between two steps of the session.
    SendHistory(2);
    // Dropping the host's end breaks the connection. History 2 was written just before, and the
    // session has to deliver it although it also notices the loss.
    host.reset();
    ASSERT_TRUE(Eventually([&] { return session->IsHavingConnectionIssues(); }));
    ASSERT_TRUE(client.RunUntil([&] { return seen.size() == 2; }));
    EXPECT_EQ(seen, (Texts{"board 2", "log 2"}));

    // Admit puts a new connection into host. The session starts over on it with a welcome and is
    // told the scenario again.
    Admit();
    Send(Welcome());
    SendHistory(3);
    // Two notes from before the loss, then the scenario, "board 3" and "log 3" make five, so the
    // scenario stands at index 2.
    ASSERT_TRUE(client.RunUntil([&] { return seen.size() == 5; }));
    EXPECT_EQ(seen[2], "scenario 5");
    EXPECT_FALSE(session->IsHavingConnectionIssues());
}

TEST_F(SessionTest, ShowsTroubleWhileAnAnswerIsOverdue) {
    Play();
    // Three seconds without an answer to the mulligan are no trouble, unlike the same silence
    // after the end of a turn.
    session->CommitMulligan({});
    client.Run(3);
    EXPECT_FALSE(session->IsHavingConnectionIssues());
    session->EndTurn(4);
    // The limit for EndTurn lies between 1.9 and 2.1 seconds. The next history counts as the
    // answer and takes the trouble away.
    client.Run(1.9);
    EXPECT_FALSE(session->IsHavingConnectionIssues());
    client.Run(0.2);
    EXPECT_TRUE(session->IsHavingConnectionIssues());
    SendHistory(2);
    ASSERT_TRUE(client.RunUntil([&] { return !seen.empty(); }));
    EXPECT_FALSE(session->IsHavingConnectionIssues());
}

TEST_F(SessionTest, SendsNoDecisionTwice) {
    Play();
    session->EndTurn(4);
    // Reading the decision here proves that it was delivered, so a copy on the second connection
    // would be a repeat.
    EXPECT_EQ(Receive(), "command_uid: 4 type: NO_COMMAND");
    host.reset();
    ASSERT_TRUE(Eventually([&] { return session->IsHavingConnectionIssues(); }));
    Admit();
    Send(Welcome());
    // Half a second on the new connection gives the session time to send the decision again, which
    // it must not do.
    client.Run(0.5);
    EXPECT_FALSE(host->GetNextMessage());
}

TEST_F(SessionTest, SendsHeartbeatsWhenNothingElseIsSaid) {
    Play();
    // Nothing may come during the first 14 seconds of silence, and a heartbeat has to be there
    // after 15.5.
    client.Run(14);
    EXPECT_FALSE(host->GetNextMessage());
    client.Run(1.5);
    EXPECT_EQ(Receive(), "Heartbeat");
}

TEST_F(SessionTest, GivesUpAfterAMinute) {
    // With the door closed before Enter, no connection ever comes about. Enter itself runs for 0.1
    // seconds, so the checks fall at about 59.1 and 61.1 seconds, on both sides of the minute.
    door.Stop();
    Enter(Announcement());
    client.Run(59);
    EXPECT_FALSE(session->IsOutsideOfMatch());
    client.Run(2);
    EXPECT_TRUE(session->IsOutsideOfMatch());
    // Nothing of the match was seen yet, so the session goes to the main menu without a question
    // and declines the match at the backend.
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_EQ(client.Calls(EndpointType::Matching, "rejoindeny").size(), 1u);
}

TEST_F(SessionTest, OffersToReconnectToAMatchThatWasSeen) {
    Play();
    door.Stop();
    host.reset();
    ASSERT_TRUE(client.RunUntil([&] { return session->IsHavingConnectionIssues(); }));
    // Longer than the minute after which the session gives up. Because the board was already
    // shown, it asks the player and does not decline the match, so that reconnecting stays
    // possible.
    client.Run(62);
    ASSERT_TRUE(Dialog());
    EXPECT_EQ(client.TextOf(Dialog(), "_buttonConfirm"), LocalizationManager::GetText("disconnectAlert.reconnect"));
    EXPECT_TRUE(client.Calls(EndpointType::Matching, "rejoindeny").empty());
    // The board can still be seen behind the dialog.
    EXPECT_TRUE(session->IsHavingConnectionIssues());
    Confirm();
    EXPECT_EQ(Scenes::Active(), "RebootScene");
}

TEST_F(SessionTest, NeedsNoHostOnceTheMatchIsOver) {
    Play();
    CcgRpc::HistoryQueue end;
    end.add_queue()->set_type(CcgRpc::EVENT_GAME_END);
    // The end is written before the connection is dropped, so it can still be read after the loss
    // has been noticed.
    host->WriteMessage(MatchMessageType::HistoryQueue, end);
    door.Stop();
    host.reset();
    // The session may notice that the host has gone before it reads the end.
    ASSERT_TRUE(Eventually([&] { return session->IsHavingConnectionIssues(); }));
    ASSERT_TRUE(client.RunUntil([&] { return !seen.empty(); }));
    // The board still shows what came before.
    client.Run(70);
    EXPECT_FALSE(Dialog());
    EXPECT_FALSE(session->IsOutsideOfMatch());
}

TEST_F(SessionTest, StopsWhenTheHistoryCannotBeReadTwice) {
    Play();
    // Has a text where a history has its items.
    CcgRpc::RegisterPlayerResponse unreadable;
    unreadable.set_simulation_ip_address("x");
    host->WriteMessage(MatchMessageType::HistoryQueue, unreadable);
    // The first unreadable history is treated like a lost connection, and the session comes back
    // for another try.
    ASSERT_TRUE(client.RunUntil([&] { return session->IsHavingConnectionIssues(); }));
    Admit();
    EXPECT_FALSE(Dialog());
    // The same bytes on the new connection end the match with a dialog. Each of the two failures
    // leaves one error.
    host->WriteMessage(MatchMessageType::HistoryQueue, unreadable);
    EXPECT_TRUE(client.RunUntil([] { return static_cast<bool>(Dialog()); }));
    EXPECT_TRUE(session->IsOutsideOfMatch());
    EXPECT_EQ(client.TakeErrors().size(), 2u);
}

TEST_F(SessionTest, TellsWhyItIsTurnedAway) {
    const std::pair<CcgRpc::RejectReason, const char*> rows[] = {
        {CcgRpc::REJECT_TIMEOUT, "matchError.message"},
        {CcgRpc::REJECT_KICKED, "spectator.viewer.kick.description"},
        {CcgRpc::REJECT_NO_OPPONENT, "match.connectionerror.message"}};
    for (const auto& [reason, text] : rows) {
        OpenBoard();
        // Entered as a spectator, the session connects with SpectatorId, so Admit has to look for
        // that key and not for RequestId.
        Enter(Announcement(), true);
        Admit(SpectatorId);
        CcgRpc::InitClient refusal;
        refusal.set_reject_reason(reason);
        Send(refusal);
        // This history follows the refusal and must not reach the board, which is why seen is
        // still empty after all three rounds.
        SendHistory(1);
        ASSERT_TRUE(client.RunUntil([] { return static_cast<bool>(Dialog()); }));
        EXPECT_EQ(client.TextOf(Dialog(), "_genericTopBodyText"), LocalizationManager::GetText(text));
        Confirm();
        EXPECT_EQ(Scenes::Active(), "MainMenu");
        // Confirm has ended in the main menu, so a scene is loaded again before the next round
        // opens its board.
        LoadScene();
        client.Run(0.1);
    }
    EXPECT_TRUE(seen.empty());
    // Their own match is not affected.
    EXPECT_TRUE(client.Calls(EndpointType::Matching, "rejoindeny").empty());
}

TEST_F(SessionTest, LeavesOnce) {
    Play();
    // The loading screen has to exist before the match is stopped, so that its list of requesters
    // can be read. The second StopMatch must not add another one.
    auto screen =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), Manager().GetCanvasTransform().Get());
    session->StopMatch();
    session->StopMatch();
    EXPECT_EQ(screen->GetComponent<LoadingScreenManager>()->Requesters().size(), 1u);
    client.Run(2);
    EXPECT_TRUE(session->IsOutsideOfMatch());
    EXPECT_EQ(Scenes::Active(), "MainMenu");
    // The session has to outlive the change of scene, since later matches use the same object.
    EXPECT_TRUE(session);
}

TEST_F(SessionTest, CanBeLeftAfterALoginElsewhereAndIgnoresALateKick) {
    Play();
    PubSub::CallHandlers("logged_in_elsewhere", "{}");
    session->StopMatch();
    // The kick comes when the session is already leaving. It must neither stop the way to the main
    // menu nor lead away from it in the two seconds after.
    session->KickFromMatch();
    ASSERT_TRUE(client.RunUntil([] { return Scenes::Active() == "MainMenu"; }));
    client.Run(2);
    EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(SessionTest, PlaysARecordedMatch) {
    session->ReplayHistory = std::make_shared<CcgRpc::HistoryQueue>();
    // Dialogue id 9 stands in the first item, the one that the board notes, and so becomes "board
    // 9" and "log 9". No welcome is sent, so the player's id 2 can only come from the second item.
    session->ReplayHistory->add_queue()->set_dialogue_id(9);
    session->ReplayHistory->add_queue()->set_acting_player_instance_id(2);
    client.Run(0.1);
    OpenBoard();
    client.Run(0.1);
    EXPECT_EQ(seen, (Texts{"board 9", "log 9"}));
    EXPECT_EQ(session->GetLocalPlayerNetId(), PlayerUniqueId(2));
}

TEST_F(SessionTest, RemembersWhatWasPlayed) {
    using PlayMode = SettingsData::PlayMode;
    // A row gives the type and mode of a match and what has to follow: the quickplay mode, the
    // arena and the presence of a player and of a spectator. The mode alone does not decide:
    // PracticeBattle is practice for Solo, a friend's battle for Challenge and a casual match for
    // Multi.
    struct Row {
        MatchType Type;
        MatchMode Mode;
        PlayMode Quickplay;
        const char* Playing;
        const char* Watching;
        ArenaType Arena = ArenaType::Unknown;
    };
    const Row rows[] = {
        {MatchType::Solo, MatchMode::Campaign, PlayMode::Campaign, "battlinginastorymatch", "observingastorymatch"},
        {MatchType::Solo, MatchMode::SoloArena, PlayMode::Arena, "battling_soloarena", "observingaarenamatch",
         ArenaType::Solo},
        {MatchType::Multi, MatchMode::VersusArena, PlayMode::Arena, "battling_versusarena", "observingapvparenamatch",
         ArenaType::Versus},
        {MatchType::Solo, MatchMode::PracticeBattle, PlayMode::Practice, "practicing", "observingapracticematch"},
        {MatchType::Challenge, MatchMode::PracticeBattle, PlayMode::Challenge, "battling_friend", "observingamatch"},
        {MatchType::Multi, MatchMode::PracticeBattle, PlayMode::Versus, "casualmatch", "observingacasualmatch"},
        {MatchType::Multi, MatchMode::VersusBattle, PlayMode::Versus, "vsmatch", "observingaversusmatch"},
        {MatchType::Multi, MatchMode::EventBattle, PlayMode::Event, "battling_event", "observingevent"},
        {MatchType::Multi, static_cast<MatchMode>(7), PlayMode::None, "practicing", "observingamatch"},
    };
    SettingsManager& settings = *SettingsManager::Instance();
    // The rows share one SettingsManager, so their order tests something too: after the versus
    // arena, the practice row expects Unknown and thus that the old arena is replaced.
    for (const Row& row : rows) {
        CcgRpc::InitClient welcome;
        CcgRpc::RetryInfo& match = *welcome.mutable_retry_info();
        match.set_match_type(static_cast<int32_t>(row.Type));
        match.set_match_mode(static_cast<int32_t>(row.Mode));
        match.set_ai_difficulty(2);
        match.set_player_deck_id(3);
        MatchFacts::Remember(welcome);
        EXPECT_EQ(settings.GetSettings()._quickplayMode, row.Quickplay) << row.Playing;
        EXPECT_EQ(settings.LastArenaType, row.Arena) << row.Playing;
        EXPECT_EQ(settings.LastRetryMatchRequestData->Request.deckId, 3);
        EXPECT_EQ(ToString(MatchFacts::FindPresence(welcome)), row.Playing);

        // The same match, only watched. The deck id falls from 3 to 0, while the mode is still
        // remembered.
        welcome.set_is_spectating(true);
        MatchFacts::Remember(welcome);
        EXPECT_EQ(settings.LastRetryMatchRequestData->Request.deckId, 0);
        EXPECT_EQ(settings.LastRetryMatchRequestData->Request.matchMode, row.Mode);
        EXPECT_EQ(ToString(MatchFacts::FindPresence(welcome)), row.Watching);
    }
}
