/*
 * Plays whole matches through a host with two players, Ann and Ben, and checks the course from the
 * first turn to the result, the replay and the return of players. A test puts cards in place,
 * begins the match and then sends decisions or fills a player's connection before a step. Send
 * returns what was logged, so an empty text means that the decision was accepted. NewTypes returns
 * the history types that a player has received since its last call, which is why many tests call
 * it once just to drop the earlier ones.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Stopwatch.h"
#include "match/protocol/PlayerServiceClient.h"
#include "tests/support/rules/TestHost.h"
#include "tests/support/rules/TestMatch.h"

namespace {

TEST(Matches, TakeTurnsThatBringMagicaAndCards) {
    TestHost host;
    host.Begin();
    EXPECT_EQ(host.Ann.NewTypes(),
              "EVENT_GAME_START ACTION_MATCH_INTRO ACTION_MOVE_CARDS ACTION_MOVE_CARDS ACTION_MOVE_CARDS EVENT_FOOTER "
              "EVENT_SET_TURN_CONTROL EVENT_FOOTER "
              "EVENT_TURN_START ACTION_SET_PLAYER_ATTRIBUTE ACTION_FULL_CARD_REFRESH ACTION_SET_MANA ACTION_MOVE_CARDS "
              "EVENT_FOOTER FLOATING_CARDS CARD_COMMAND_LIST");
    // Mana grows with the turn up to 12. The hand starts with 3 cards and gains one a turn, so
    // turn 1 shows 4 and turn 7 shows 10, where it stays although drawing goes on.
    for (int32_t turn = 1; turn <= 14; turn++) {
        for (TestHost::Player* player : {&host.Ann, &host.Ben}) {
            ASSERT_EQ(host.Match.CurrentPlayer, player->State);
            EXPECT_EQ(player->State->QueryAttribute(AttributeType::TurnCount).Value, turn);
            EXPECT_EQ(player->State->QueryAttribute(AttributeType::Mana).Value, std::min(turn, 12));
            EXPECT_EQ(host.Match.CardCatalog->FindCardCount(GameZoneName::Hand, player->State->NetId),
                      std::min(3 + turn, 10));
            host.Pass(*player);
        }
    }
    EXPECT_EQ(host.Log.Take(), "");
}

TEST(Matches, OfAPuzzleDealNoCardBesidesItsHand) {
    // A list of turn start actions in the properties takes the place of the usual draw. Drawing 0
    // cards leaves the 3 of the opening hand, where an ordinary first turn would show 4.
    TestHost host({.Properties = "'MulliganDisabled': true, 'TurnStartActions': [{'Action': "
                                 "{'$type': 'PlayerActions.DrawCards', 'NumCards': {'ConstantValue': 0}}}]"});
    host.Begin();
    EXPECT_EQ(host.Match.CardCatalog->FindCardCount(GameZoneName::Hand, host.Ann.State->NetId), 3);
}

TEST(Matches, LetCreaturesOfTheFirstTurnAttackAtOnceWhereContentSaysSo) {
    for (const char* isAwake : {"false", "true"}) {
        // The word is pasted into the properties as a JSON boolean, so it has to be exactly
        // "false" or "true".
        TestHost host({.Properties = std::string("'MulliganDisabled': true, 'NoSleepOnFirstPlayerTurn': ") + isAwake});
        ServerCard& rat = host.Put("Rat", host.Ann, GameZoneName::Hand);
        host.Begin();
        EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &rat)), "");
        // The answer is not checked here, because the attack is refused in the round with "false".
        host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &rat, &host.Hero(host.Ben)));
        // The comparison gives 1 for "true" and 0 for "false", which is the number of attacks the
        // rat should have made.
        EXPECT_EQ(rat.ActionCountThisTurn, *isAwake == 't');
    }
}

TEST(Matches, ShowAttacksStepByStep) {
    TestHost host;
    // Creatures put on the board before the match begins can attack in the first turn, unlike one
    // played from the hand.
    ServerCard& bear = host.Put("Bear", host.Ann);
    ServerCard& leech = host.Put("Leech", host.Ben);
    host.Begin();
    host.Ben.NewTypes();
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &bear, &leech)), "");
    EXPECT_EQ(host.Ben.NewTypes(),
              "EVENT_ATTACK ACTION_PREP_ATTACK ACTION_DO_ATTACK ACTION_DAMAGE ACTION_LOG_CARD_DEATH ACTION_DAMAGE "
              "ACTION_ADD_TO_DISCARD ACTION_MOVE_CARDS EVENT_FOOTER FLOATING_CARDS CARD_COMMAND_LIST");
    const CcgRpc::HistoryItem& blow = *host.Ben.Find(CcgRpc::ACTION_DO_ATTACK);
    EXPECT_EQ(blow.actor_card_net_uid(), bear.NetUid.Id);
    EXPECT_EQ(blow.target_card_net_uid(), host.Ben.Find(CcgRpc::EVENT_ATTACK)->target_card_net_uid());
    // The bear starts with 5 health and the leech strikes back for 2, which leaves 3. A lane
    // without creatures is written as "-".
    EXPECT_EQ(host.Board(host.Ann), "Bear 4/3 | -");
    EXPECT_EQ(host.Board(host.Ben), "- | -");
    EXPECT_EQ(leech.CurrentGameZoneType, GameZoneType::Purgatory);
    // Once a turn.
    EXPECT_NE(host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &bear, &host.Hero(host.Ben))), "");
}

// A Furnace Bear hurts all enemies in its lane as it attacks.
TEST(Matches, ShowABlowWithItsDamageAfterWhatTheAttackHasSetOff) {
    // Both rounds share this content, so it is loaded just once, while each call of the lambda
    // sets up a match of its own.
    auto content = Make<GameConfiguration>();
    content->LoadSourceGameConfiguration();
    auto attack = [&](int32_t health) {
        TestHost host({.Deck = "Moss Pup", .Content = content});
        ServerCard& bear = host.Put("Furnace Bear", host.Ann);
        ServerCard& pup = host.Put("Moss Pup", host.Ben);
        host.Begin();
        // The health is set after the match has begun and before the attack, so that it alone
        // decides whether the pup outlives the trigger.
        pup.CurrentHealth = health;
        host.Ben.NewTypes();
        host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &bear, &pup));
        return host.Ben.NewTypes();
    };
    // The trigger deals 1 damage. With 2 health the pup survives it, and the blow follows as a
    // separate step that kills.
    EXPECT_EQ(attack(2),
              "EVENT_ATTACK ACTION_PREP_ATTACK EVENT_TRIGGER ACTION_DAMAGE EVENT_FOOTER ACTION_DO_ATTACK ACTION_DAMAGE "
              "ACTION_LOG_CARD_DEATH ACTION_DAMAGE ACTION_ADD_TO_DISCARD ACTION_MOVE_CARDS EVENT_FOOTER FLOATING_CARDS "
              "CARD_COMMAND_LIST");
    // With 1 health the pup is dead before the blow, so the attack is cancelled and
    // ACTION_DO_ATTACK must not appear.
    EXPECT_EQ(attack(1),
              "EVENT_ATTACK ACTION_PREP_ATTACK EVENT_TRIGGER ACTION_DAMAGE ACTION_LOG_CARD_DEATH EVENT_FOOTER "
              "ACTION_ADD_TO_DISCARD ACTION_MOVE_CARDS ACTION_CANCEL_ATTACK EVENT_FOOTER FLOATING_CARDS "
              "CARD_COMMAND_LIST");
}

TEST(Matches, EndWithAHero) {
    TestHost host;
    std::string ended;
    // The word is appended rather than assigned, so a second call would show as "endedended" in
    // the check below.
    host.Match.OnMatchEnd = [&](MatchMode, MatchType, bool stranded) { ended += stranded ? "stranded" : "ended"; };
    ServerCard& bear = host.Put("Bear", host.Ann);
    host.Begin();
    // The bear strikes for 4, more than the 3 health left, and without runes there is none to
    // break on the way.
    host.Hero(host.Ben).CurrentHealth = 3;
    host.Ben.State->SetAttribute(AttributeType::NumRunes, 0);
    host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &bear, &host.Hero(host.Ben)));
    EXPECT_TRUE(host.Match.IsGameOver());
    EXPECT_EQ(host.Match.WinnerId, host.Ann.State->NetId);
    EXPECT_EQ(host.Match.LoserId, host.Ben.State->NetId);
    EXPECT_EQ(ended, "ended");
    EXPECT_EQ(host.Ben.Find(CcgRpc::EVENT_GAME_END)->acting_player_instance_id(), host.Ann.State->NetId.Id);
    // Nothing changes the result.
    host.Ben.NewTypes();
    // This would make Ann the loser if a finished match still took a result.
    host.Match.EndGame({.firstLost = true});
    host.Send(host.Ann, MakeDecision(CcgRpc::NO_COMMAND));
    EXPECT_EQ(host.Ben.NewTypes(), "");
    EXPECT_EQ(host.Match.WinnerId, host.Ann.State->NetId);
}

TEST(Matches, EndWhenSomebodyConcedes) {
    TestHost host;
    host.Begin();
    auto interrupt = std::make_shared<CcgRpc::Interrupt>();
    interrupt->set_type(CcgRpc::CONCEDE);
    // An interrupt goes into the connection beside the decisions, so Ben can concede although it
    // is Ann's turn. The next step reads it.
    host.Ben.Connection->Interrupts.push_back(interrupt);
    host.Step();
    EXPECT_TRUE(host.Match.ConcededGame);
    EXPECT_EQ(host.Match.WinnerId, host.Ann.State->NetId);
    EXPECT_FALSE(host.Match.TestGameReadyForShutdown());
    // While both players are connected the host has to stay up to show the result. Once both are
    // gone it may shut down.
    host.Ann.Connection->IsConnected = host.Ben.Connection->IsConnected = false;
    EXPECT_TRUE(host.Match.TestGameReadyForShutdown());
}

TEST(Matches, LeaveAReplay) {
    TestHost host;
    host.Begin();
    host.Pass(host.Ann);
    host.Match.EndGame({.firstLost = true});
    // The replays are written by steps after the end, not by EndGame itself.
    host.Step(2);
    const std::string folder = Files::Join(Files::PersistentFolder(), "Quorrin");
    for (const char* name : {"LastMatch1.replay", "LastMatch2.replay"}) {
        const std::optional<std::string> bytes = Files::Read(Files::Join(folder, name));
        ASSERT_TRUE(bytes) << name;
        CcgRpc::HistoryQueue replay;
        ASSERT_TRUE(replay.ParseFromString(*bytes)) << name;
        EXPECT_EQ(replay.queue(0).type(), CcgRpc::EVENT_GAME_START);
        // The last item is the footer that closes the event, so the end of the game is the one
        // before it.
        EXPECT_EQ(replay.queue(replay.queue_size() - 2).type(), CcgRpc::EVENT_GAME_END);
    }
    EXPECT_EQ(host.Log.Take(), "");
}

TEST(Matches, WriteNoReplayOutsideOfItsFolder) {
    TestHost host;
    // These cover a way up, a separator inside the name, the parent folder alone and an empty
    // name. Taking the log in each round keeps one refusal from standing in for the next.
    for (const char* name : {"../evil", "a/b", "..", ""}) {
        host.Match.WriteFullReplayFile(*host.Match.Connections.PlayerServiceClients[0], name);
        EXPECT_TRUE(host.Log.Take().ends_with(" is no name for a file\n")) << name;
    }
    // Seen from the replay folder, "../evil" would have landed here, one level up.
    EXPECT_FALSE(Files::Exists(Files::Join(Files::PersistentFolder(), "evil")));
}

TEST(Matches, GoOnAfterAFailingEffect) {
    TestHost host;
    // The effect runs the very trigger that started it, and reentrancy is allowed, so it would
    // call itself without end. The card must be defined before Put can find it by name.
    AddTestCard(*host.Configuration, {"Echo", "Creature", 0, 1, 1, "", R"({"TriggeredEffects": [{
        "TriggerType": "Summon", "SortOrder": "EndOfActiveQueue", "AllowReentrancy": true, "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.CardRoleType"}],
            "Action": {"$type": "CardActions.RunDirectTrigger", "TriggerType": "Summon"}}]}]}}]})"});
    ServerCard& echo = host.Put("Echo", host.Ann, GameZoneName::Hand);
    host.Begin();
    EXPECT_NE(host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &echo)), "");
    // The failure costs the effect but not the play: the creature stays, and Ann can go on and
    // pass her turn.
    EXPECT_EQ(host.Board(host.Ann), "Echo 1/1 | -");
    ASSERT_TRUE(host.Ann.IsAsked());
    host.Pass(host.Ann);
    EXPECT_EQ(host.Match.CurrentPlayer, host.Ben.State);
}

TEST(Matches, BeginAlthoughAStartingCardFails) {
    TestHost host({.Properties = "'MulliganTimeInSeconds': 45, 'MainPhaseTimeInSeconds': 75"});
    // The handler throws once the creature on the board is summoned, which happens when the match
    // starts after the mulligan. That is why the message comes with the second commit and not
    // before.
    TestMatch::When(AddTestCard(*host.Configuration, {"Dud", "Creature", 0, 1, 1}), EffectTriggerType::Summon,
                    [] { throw std::runtime_error("broken"); });
    host.Put("Dud", host.Ann);
    host.Begin();
    host.Send(host.Ann, MakeDecision(CcgRpc::MULLIGAN_COMMIT));
    EXPECT_EQ(host.Send(host.Ben, MakeDecision(CcgRpc::MULLIGAN_COMMIT)),
              "A step of the match failed and is dropped: broken\n");
    // The failed step is dropped and not repeated, so one more step is enough to ask Ann for her
    // first decision.
    host.Step();
    EXPECT_TRUE(host.Ann.IsAsked());
}

TEST(Matches, EndInADrawWhenEveryStepFails) {
    TestHost host;
    host.Match.OnMatchStart = [](MatchMode, MatchType) { throw std::runtime_error("broken"); };
    // Begin is not used, since this match never gets to a first turn. Within 30 steps the host
    // gives up and ends it without a valid winner.
    host.Step(30);
    EXPECT_TRUE(host.Match.IsGameOver());
    EXPECT_FALSE(host.Match.WinnerId.IsValid());
}

TEST(Matches, ShowTheResultToWhoWasAwayAtTheEnd) {
    TestHost host;
    host.Begin();
    host.Ann.Connection->IsConnected = host.Ben.Connection->IsConnected = false;
    // This step lets the match notice that both are away before it ends.
    host.Step();
    host.Match.EndGame({.firstLost = true});
    host.Step();
    EXPECT_TRUE(host.Match.MayAnybodyComeBack());

    host.Ann.NewTypes();
    host.Ann.Connection = std::make_shared<LocalConnection>();
    host.Match.Connect(host.Ann.Key, host.Ann.Connection, "Ann");
    // No step lies between Connect and Read, so the result has to be sent by Connect itself.
    host.Ann.Read();
    EXPECT_EQ(host.Ann.NewTypes(), "FULL_GAME_STATE EVENT_GAME_END EVENT_FOOTER");
    // The event names the winner. Ann is the first player, so firstLost makes it Ben.
    EXPECT_EQ(host.Ann.Find(CcgRpc::EVENT_GAME_END)->acting_player_instance_id(), host.Ben.State->NetId.Id);
    MonotonicClock::AdvanceForTest(TestHost::TooLongAway);
    EXPECT_FALSE(host.Match.MayAnybodyComeBack());
}

TEST(Matches, ShowWhoDragsTheirOwnCardsOnly) {
    TestHost host;
    const ServerCard& anns = host.Put("Rat", host.Ann, GameZoneName::Hand);
    const ServerCard& bens = host.Put("Rat", host.Ben, GameZoneName::Hand);
    host.Begin();
    host.Ann.NewTypes();
    for (const ServerCard* card : {&anns, &bens}) {
        auto drag = std::make_shared<CcgRpc::InputVisualization>();
        drag->set_type(CcgRpc::INPUT_INSTANT_DRAG);
        drag->set_card_net_uid(card->NetUid.Id);
        // Both drags come from Ben. Ann may see the one of his own card, while the one that names
        // her card is swallowed.
        host.Ben.Connection->InputVisualizations.push_back(drag);
        host.Step();
        EXPECT_EQ(host.Ann.NewTypes(), card == &bens ? "INPUT_INSTANT_DRAG" : "");
    }
}

TEST(Matches, PassOnWhatIsStillTrueOfAFloodOfInput) {
    TestHost host;
    host.Begin();
    using enum CcgRpc::HistoryType;
    // A later hover or end makes an earlier hover obsolete, and equal inputs shrink to one. An
    // emote is kept beside them but comes after the end, and ACTION_INPUT_END reaches the other
    // player as INPUT_INSTANT_END.
    const struct {
        std::vector<CcgRpc::HistoryType> Sent;
        const char* Shown;
    } cases[] = {
        {{INPUT_INSTANT_HOVER, INPUT_INSTANT_END, INPUT_INSTANT_HOVER}, "INPUT_INSTANT_END INPUT_INSTANT_HOVER"},
        {{INPUT_INSTANT_HOVER, INPUT_INSTANT_EMOTE, ACTION_INPUT_END}, "INPUT_INSTANT_END INPUT_INSTANT_EMOTE"},
        {std::vector(500, INPUT_INSTANT_HOVER), "INPUT_INSTANT_HOVER"},
        {std::vector(500, INPUT_INSTANT_EMOTE), "INPUT_INSTANT_EMOTE"},
    };
    for (const auto& [sent, shown] : cases) {
        host.Ann.NewTypes();
        for (CcgRpc::HistoryType type : sent) {
            auto input = std::make_shared<CcgRpc::InputVisualization>();
            input->set_type(type);
            host.Ben.Connection->InputVisualizations.push_back(input);
        }
        // The inputs of a case are queued before this single step, so they are judged together.
        host.Step();
        EXPECT_EQ(host.Ann.NewTypes(), shown);
    }
}

TEST(Matches, TellWhoComesBackWhoIsAway) {
    TestHost host;
    host.Begin();
    // Returning means a new connection under the old key. What was received earlier is dropped
    // first, so the result holds just what the return brings.
    auto comeBack = [&](TestHost::Player& player) {
        player.NewTypes();
        player.Connection = std::make_shared<LocalConnection>();
        host.Match.Connect(player.Key, player.Connection, "");
        player.Read();
        return player.NewTypes();
    };
    host.Ann.Connection->IsConnected = host.Ben.Connection->IsConnected = false;
    host.Step();
    // The order matters: Ann returns while Ben is still away, and Ben returns when she is already
    // back.
    EXPECT_TRUE(comeBack(host.Ann).ends_with("INPUT_INSTANT_DISCONNECT"));
    EXPECT_TRUE(comeBack(host.Ben).ends_with("INPUT_INSTANT_RECONNECT"));
}

}  // namespace
