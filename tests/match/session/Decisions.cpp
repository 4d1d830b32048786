/*
 * Checks what the session sends to the host for each decision of the player, and when it sends
 * nothing. Each test enters a match with Play, calls the session and reads what arrives at the
 * other end as text. Receive takes one message at a time in the order of sending, so a message too
 * many turns up at the next call in place of the expected one.
 */
#include "services/core/auth/AuthData.h"
#include "tests/match/session/SessionTest.h"

TEST_F(SessionTest, SendsEachDecision) {
    Play();
    constexpr CardNetUid Card{7}, Other{8}, Third{9};
    GameNetworkManager& to = *session;
    // Each row pairs a call with the text of the message it must cause. Fields with the value zero
    // do not appear in this text: PlayCard with lane 0 and position 1 shows only position_index,
    // whereas the -1 of an instant card is written out. Lists keep their order, so the mulligan of
    // 8 and 7 arrives as 8, then 7. EndTurn and DeclineDecision cause the same message.
    const std::pair<std::function<void()>, const char*> rows[] = {
        {[&] { to.PlayCard(3, Card, 0, 1); }, "command_uid: 3 type: PLAY actor_card_net_uid: 7 position_index: 1"},
        {[&] { to.PlayCardOnLane(3, Card, CcgRpc::MY_RIGHT_LANE); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 lane_target: MY_RIGHT_LANE"},
        {[&] { to.PlayCardToHand(3, Card); }, "command_uid: 3 type: TO_HAND actor_card_net_uid: 7"},
        {[&] { to.PlayCardWithTarget(3, Card, Other, 1, 2); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 target_card_net_uid: 8 lane_index: 1 position_index: 2"},
        {[&] { to.PlayCardWithDiscard(3, Card, Other, 1, 0); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 lane_index: 1 discard_card_net_uids: 8"},
        {[&] { to.PlayInstantCardWithTarget(3, Card, Other); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 target_card_net_uid: 8 lane_index: -1 position_index: -1"},
        {[&] { to.PlayInstantCardNoTarget(3, Card); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 lane_index: -1 position_index: -1"},
        {[&] { to.PlayEquipCard(3, Card, Other); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 equip_card_net_uid: 8"},
        {[&] { to.PlayEquipCardWithTarget(3, Card, Other, Third); },
         "command_uid: 3 type: PLAY actor_card_net_uid: 7 target_card_net_uid: 9 equip_card_net_uid: 8"},
        {[&] { to.BetrayChoice(3, Card, Other); },
         "command_uid: 3 type: BETRAY actor_card_net_uid: 7 discard_card_net_uids: 8"},
        {[&] { to.BetrayDecline(3, Card); }, "command_uid: 3 type: BETRAY actor_card_net_uid: 7"},
        {[&] { to.ActivateAbilityOnLane(3, Card, CcgRpc::OTHER_LEFT_LANE); },
         "command_uid: 3 type: ACTIVATE actor_card_net_uid: 7 lane_target: OTHER_LEFT_LANE"},
        {[&] { to.ActivateAbilityWithTarget(3, Card, Other); },
         "command_uid: 3 type: ACTIVATE actor_card_net_uid: 7 target_card_net_uid: 8"},
        {[&] { to.ActivateAbilityNoTarget(3, Card); }, "command_uid: 3 type: ACTIVATE actor_card_net_uid: 7"},
        {[&] { to.AttackCard(3, Card, Other); },
         "command_uid: 3 type: ATTACK actor_card_net_uid: 7 target_card_net_uid: 8"},
        {[&] { to.EndTurn(3); }, "command_uid: 3 type: NO_COMMAND"},
        {[&] { to.DeclineDecision(3); }, "command_uid: 3 type: NO_COMMAND"},
        {[&] { to.UseRing(3); }, "command_uid: 3 type: USE_RING"},
        {[&] { to.CustomChoice(3, 2); }, "command_uid: 3 type: CUSTOM_CHOICE custom_choice: 2"},
        {[&] { to.SendMulliganDecision({Other, Card}); },
         "type: MULLIGAN discard_card_net_uids: 8 discard_card_net_uids: 7"},
        {[&] { to.CommitMulligan({}); }, "type: MULLIGAN_COMMIT"},
        {[&] { to.NotifyControlStarted(3); }, "type: CONTROL_STARTED command_uid: 3"},
        {[&] { to.KickSpectators({"Mia", "Ben"}, "quiet"); },
         "type: KICK_SPECTATORS userNames: \"Mia\" userNames: \"Ben\" kick_reason: \"quiet\""},
    };
    for (const auto& [decide, expected] : rows) {
        // The message is read before the next call, so a row that sends the wrong thing is
        // reported with its own expected text.
        decide();
        EXPECT_EQ(Receive(), expected);
    }
}

TEST_F(SessionTest, ConcedesFiveTimesThenLeaves) {
    Play();
    EXPECT_FALSE(session->IsConcedingMatch());
    // Each of the first five requests sends a concession and leaves the player in the match,
    // waiting for the host to end it.
    for (int i = 0; i < 5; i++) {
        session->PlayerExitGameRequested();
        EXPECT_EQ(Receive(), "type: CONCEDE");
    }
    EXPECT_TRUE(session->IsConcedingMatch());
    EXPECT_FALSE(session->IsOutsideOfMatch());
    // The sixth request no longer relies on the host: the session leaves the match by itself and
    // shows a dialog.
    session->PlayerExitGameRequested();
    EXPECT_TRUE(session->IsOutsideOfMatch());
    EXPECT_TRUE(Dialog());
}

TEST_F(SessionTest, KeepsToItselfWhatNobodyMayGet) {
    CcgRpc::InitClient welcome = Welcome();
    // The type of match comes with the welcome, so it has to be set before Play hands the welcome
    // over.
    welcome.mutable_retry_info()->set_match_type(static_cast<int32_t>(MatchType::Solo));
    Play(welcome);
    // In a solo match only watchers see the pointer.
    session->SendInputVisualization({}, false);
    // Without this permission SendCheat sends nothing; it is read at each call, so it can be
    // changed during the match.
    services.AuthData()->allowTP = false;
    session->SendCheat({});
    session->SendInputVisualization({}, true);
    // Two calls before this one had to stay silent. Had either of them sent something, it would
    // arrive here first, ahead of the pointer meant for the watchers.
    EXPECT_EQ(Receive(), "InputVisualization");
    services.AuthData()->allowTP = true;
    session->SendCheat({});
    EXPECT_EQ(Receive(), "CheatRequest");
}

TEST_F(SessionTest, ADecisionWithoutAConnectionIsNotWaitedFor) {
    Play();
    // The flag takes effect only when the client runs, hence the short run before the decision is
    // made.
    session->ForceClientDisconnect = true;
    client.Run(0.1);
    session->EndTurn(3);
    session->ForceClientDisconnect = false;
    Admit();
    // Long enough for a session that still waited for an answer to the lost decision to report
    // trouble with its connection.
    client.Run(3);
    EXPECT_FALSE(session->IsHavingConnectionIssues());
}
