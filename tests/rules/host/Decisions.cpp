/*
 * Sends decisions to a host as a client would and checks which it takes, which it refuses and what
 * becomes of the match in either case. Cards are put in place, Begin starts the match, and Send
 * carries a decision in and brings back what the host had to say: an empty text means that it was
 * accepted. Some tests add cards whose effects ask a question, so that the next decision has to
 * answer it. Others move the clock to see what happens when time runs out.
 */
#include <gtest/gtest.h>

#include "tests/support/rules/TestHost.h"

namespace {

// Whatever a client sends, the host says what is wrong with it, changes nothing and asks again.
TEST(Decisions, RefuseWhatWasNotOffered) {
    TestHost host;
    // Wolf and Sentry stand on the boards, the others are in hands. The Mammoth costs more than
    // the 1 mana Ann has in this turn.
    ServerCard& wolf = host.Put("Wolf", host.Ann);
    ServerCard& sentry = host.Put("Sentry", host.Ben);
    ServerCard& dear = host.Put("Mammoth", host.Ann, GameZoneName::Hand);
    ServerCard& foreign = host.Put("Rat", host.Ben, GameZoneName::Hand);
    ServerCard& rat = host.Put("Rat", host.Ann, GameZoneName::Hand);
    host.Begin();
    // Put into the deck after Begin, when the opening hand has been dealt, so it cannot have been
    // drawn with it.
    ServerCard& hidden = host.Put("Rat", host.Ann, GameZoneName::Deck);
    const ServerCard& hero = host.Hero(host.Ben);
    auto play = [](const ServerCard& card, int32_t lane, int32_t sacrifice = 0) {
        CcgRpc::Decision decision = MakeDecision(CcgRpc::PLAY, &card, nullptr, lane);
        if (sacrifice)
            decision.add_discard_card_net_uids(sacrifice);
        return decision;
    };
    // The plays fail on the card (too dear, still in the deck, another player's, none at all) or
    // on the place: the lanes are 0 and 1, and a sacrifice is not accepted where there is room.
    // The attacks have a wrong target, no target or somebody else's creature. The rest are kinds
    // of decision that do not fit the moment, down to a number that stands for no kind at all.
    const CcgRpc::Decision cases[] = {
        play(dear, 0),
        play(hidden, 0),
        play(foreign, 0),
        play(sentry, 0),
        play(rat, 2),
        play(rat, -1),
        play(rat, 1 << 30),
        play(rat, 0, wolf.NetUid.Id),
        MakeDecision(CcgRpc::PLAY),
        MakeDecision(CcgRpc::ATTACK, &wolf, &hero),
        MakeDecision(CcgRpc::ATTACK, &wolf, &wolf),
        MakeDecision(CcgRpc::ATTACK, &wolf),
        MakeDecision(CcgRpc::ATTACK, &sentry, &wolf),
        MakeDecision(CcgRpc::ACTIVATE, &wolf, &sentry),
        MakeDecision(CcgRpc::USE_RING),
        MakeDecision(CcgRpc::TO_HAND, &rat),
        MakeDecision(CcgRpc::BETRAY, &rat),
        MakeDecision(CcgRpc::CUSTOM_CHOICE, &rat),
        MakeDecision(CcgRpc::MULLIGAN_COMMIT),
        MakeDecision(CcgRpc::INVALID_DECISION_TYPE),
        MakeDecision(static_cast<CcgRpc::DecisionType>(99)),
    };
    const std::string before = host.Board(host.Ann) + host.Board(host.Ben);
    for (const CcgRpc::Decision& decision : cases) {
        const int32_t list = host.Ann.List.list_uid();
        EXPECT_NE(host.Send(host.Ann, decision), "") << decision.ShortDebugString();
        // A refused decision brings a list with a higher number, and the next case is sent against
        // that one.
        EXPECT_GT(host.Ann.List.list_uid(), list) << decision.ShortDebugString();
        EXPECT_EQ(host.Board(host.Ann) + host.Board(host.Ben), before) << decision.ShortDebugString();
        EXPECT_EQ(host.Ann.State->QueryAttribute(AttributeType::Mana).Value, 1) << decision.ShortDebugString();
    }
    // A client shows a card on its board before it knows better.
    EXPECT_TRUE(host.Ann.Find(CcgRpc::FULL_GAME_STATE));
    // The Wolf can still attack as offered, which shows that none of the refused attacks used up
    // its own.
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &wolf, &sentry)), "");
    EXPECT_EQ(host.Board(host.Ben), "Sentry 1/1 | -");
}

TEST(Decisions, CountOnlyForTheOpenList) {
    TestHost host;
    host.Begin();
    const int32_t list = host.Ann.List.list_uid();
    // Sets the list number by hand, so that a decision can name a list other than the open one.
    auto pass = [&](int32_t uid) {
        CcgRpc::Decision decision = MakeDecision(CcgRpc::NO_COMMAND);
        decision.set_command_uid(uid);
        return decision;
    };
    EXPECT_EQ(host.Send(host.Ann, pass(list + 1)),
              "Ann answered list " + std::to_string(list + 1) + ", but " + std::to_string(list) + " is open\n");
    EXPECT_EQ(host.Send(host.Ben, pass(list)), "Ben decided, but another player acts\n");
    EXPECT_EQ(host.Match.CurrentPlayer, host.Ann.State);
    host.Send(host.Ann, pass(list));
    EXPECT_EQ(host.Match.CurrentPlayer, host.Ben.State);
}

// On being played it needs a target and deals 2 damage to it. In the tests below the offer comes
// to Ben's creatures on the board, neither his hero nor the Marksman itself.
constexpr std::string_view Marksman =
    R"({"TriggeredEffects": [{"TriggerType": "Summon", "SortOrder": "EndOfActiveQueue",
    "ClientTargetingType": "RequiredTarget", "TargetSelectors": [{"CardConditionalExpressions": [
        {"$type": "CardConditionals.Subtype"}, {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Board"]}},
        {"$type": "CardConditionals.Relationship"}]}],
    "EffectGroup": {"Effects": [{"CardActions": [{
        "Selectors": [{"$type": "CardConditionals.CardRoleType", "Role": "DecisionTarget"}],
        "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 2}}}]}]}}]})";

TEST(Decisions, AnswerWhatEffectsAsk) {
    TestHost host;
    AddTestCard(*host.Configuration, {"Marksman", "Creature", 0, 1, 1, "", Marksman});
    ServerCard& bear = host.Put("Bear", host.Ben);
    ServerCard& wolf = host.Put("Wolf", host.Ben);
    ServerCard& first = host.Put("Marksman", host.Ann, GameZoneName::Hand);
    ServerCard& second = host.Put("Marksman", host.Ann, GameZoneName::Hand);
    host.Begin();
    host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &first));
    EXPECT_EQ(host.Ann.List.valid_commands(0).active_ability_targets_size(), 2);
    // No way out, and no other target.
    EXPECT_NE(host.Send(host.Ann, MakeDecision(CcgRpc::NO_COMMAND)), "");
    EXPECT_NE(host.Send(host.Ann, MakeDecision(CcgRpc::ACTIVATE, &first, &host.Hero(host.Ben))), "");
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::ACTIVATE, &first, &wolf)), "");
    EXPECT_EQ(host.Board(host.Ben), "Bear 4/5 | -");

    // With a single target there is nothing to ask.
    host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &second, nullptr, 1));
    // The Bear alone was left, so it took the 2 damage at once and went from 5 health to 3.
    EXPECT_EQ(host.Board(host.Ben), "Bear 4/3 | -");
    EXPECT_EQ(host.Board(host.Ann), "Marksman 1/1 | Marksman 1/1");
    EXPECT_EQ(bear.CurrentHealth, 3);
}

TEST(Decisions, MayTakeAsLongAsTheyLike) {
    TestHost host;
    AddTestCard(*host.Configuration, {"Marksman", "Creature", 0, 1, 1, "", Marksman});
    // Two possible targets are needed here, since with one the effect would not ask.
    host.Put("Bear", host.Ben);
    ServerCard& wolf = host.Put("Wolf", host.Ben);
    ServerCard& marksman = host.Put("Marksman", host.Ann, GameZoneName::Hand);
    host.Begin();
    host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &marksman));
    // An endless effect would be given up by then.
    host.Step(5100);
    EXPECT_EQ(host.Log.Take(), "");
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::ACTIVATE, &marksman, &wolf)), "");
    EXPECT_EQ(host.Board(host.Ben), "Bear 4/5 | -");
}

TEST(Decisions, ThatFailDoNotHoldTheClock) {
    MonotonicClock::StandStillForTest();
    TestHost host;
    host.Begin();
    // A turn has 75 seconds.
    for (int32_t second = 0; second < 80 && host.Ann.State->IsMyTurn; second++) {
        MonotonicClock::AdvanceForTest(std::chrono::seconds(1));
        // A refused decision each second. If a refusal gave Ann her time anew, she would still
        // have the turn after 80 seconds; as it does not, the turn passes to Ben within them and
        // the loop stops.
        host.Send(host.Ann, MakeDecision(CcgRpc::USE_RING));
    }
    EXPECT_TRUE(host.Ben.State->IsMyTurn);
}

TEST(Decisions, ThatNobodyMakesInTimeTakeWhatMustBeTakenAndBuyNothing) {
    // The answer deals the Bidder 1 damage, so its health tells whether a choice was made for the
    // player. ChooseBlessing has to be taken and leaves 1/2; the other questions are let go and
    // leave 1/3.
    const struct {
        const char* Question;
        const char* Board;
    } cases[] = {{"ChooseBlessing", "Bidder 1/2 | -"},
                 {"Exalt", "Bidder 1/3 | -"},
                 {"TargetDeck", "Bidder 1/3 | -"},
                 {"TargetCemetery", "Bidder 1/3 | -"},
                 {"TargetOpponentCemetery", "Bidder 1/3 | -"}};
    for (const auto& [question, board] : cases) {
        SCOPED_TRACE(question);
        MonotonicClock::StandStillForTest();
        TestHost host;
        // The same card each time but for CustomUiType, which is spliced in at the end. The deck
        // supplies the cards that are shown.
        const std::string text = R"({"TriggeredEffects": [{"TriggerType": "Summon", "SortOrder": "EndOfActiveQueue",
            "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [
                {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Deck"]}}],
                "Action": {"$type": "CardActions.BuildCustomUiServerCards", "ShowCardWithBuffs": true}}]}]},
            "CustomUiEffectGroups": [{"Effects": [{"CardActions": [{"Selectors": [
                {"$type": "CardConditionals.CardRoleType", "Role": "Self"}],
                "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 1}}}]}]}],
            "CustomUiType": ")" + std::string(question) +
                                 R"("}]})";
        AddTestCard(*host.Configuration, {"Bidder", "Creature", 0, 1, 3, "", text.c_str()});
        ServerCard& bidder = host.Put("Bidder", host.Ann, GameZoneName::Hand);
        host.Begin();
        host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &bidder));
        // The question has to be open before time passes, or the boards below would prove nothing.
        ASSERT_NE(host.Ann.List.valid_commands(0).custom_card_ui_enum(), 0);
        MonotonicClock::AdvanceForTest(std::chrono::minutes(3));
        host.Step(3);
        EXPECT_EQ(host.Board(host.Ann), board);
    }
}

TEST(Decisions, MustFitTheListInEveryField) {
    TestHost host;
    // The left lane and the supports are full, so another card may have to make room.
    for (int32_t i = 0; i < 3; i++)
        host.Put("Rat", host.Ann);
    // With the three Rats this makes four creatures in the left lane.
    ServerCard& mammoth = host.Put("Mammoth", host.Ann);
    ServerCard* banner = nullptr;
    for (int32_t i = 0; i < 4; i++)
        banner = &host.Put("Banner", host.Ann);
    // The return type is spelled out because the lambda would otherwise drop the reference, and
    // the host's own cards are needed.
    auto hold = [&](const char* name) -> ServerCard& { return host.Put(name, host.Ann, GameZoneName::Hand); };
    ServerCard &sword = hold("Sword"), &spark = hold("Spark"), &rat = hold("Rat");
    host.Begin();

    auto playInPlaceOf = [](const ServerCard& givenUp, const ServerCard& card) {
        CcgRpc::Decision decision = MakeDecision(CcgRpc::PLAY, &card);
        decision.add_discard_card_net_uids(givenUp.NetUid.Id);
        return decision;
    };
    CcgRpc::Decision equipInHand = MakeDecision(CcgRpc::PLAY, &sword);
    equipInHand.set_equip_card_net_uid(rat.NetUid.Id);
    // Each play is spoilt by one extra field: a Sword meant for a Rat that is still in the hand, a
    // creature given up for a Spark, a Banner given up for a creature, and a target for a Rat that
    // takes none.
    for (const CcgRpc::Decision& decision : {equipInHand, playInPlaceOf(mammoth, spark), playInPlaceOf(*banner, rat),
                                             MakeDecision(CcgRpc::PLAY, &rat, &mammoth, 1)}) {
        EXPECT_NE(host.Send(host.Ann, decision), "") << decision.ShortDebugString();
        EXPECT_FALSE(host.Ann.Find(CcgRpc::EVENT_PLAY_CARD)) << decision.ShortDebugString();
    }
    // Without those fields, the same plays are fine.
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &rat, nullptr, 1)), "");
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &spark)), "");
}

TEST(Decisions, TheRingIsForOnesOwnTurn) {
    TestHost host;
    ServerCard& mammoth = host.Put("Mammoth", host.Ann);
    host.Begin();
    host.Put("Ambush", host.Ben, GameZoneName::Deck);
    // With uses left, the refusal below cannot be put down to a spent ring.
    host.Ben.State->SetAttribute(AttributeType::RingUsesLeft, 3);
    auto usesLeft = [&] { return host.Ben.State->QueryAttribute(AttributeType::RingUsesLeft).Value; };
    // The broken rune gives Ben the Ambush, which he may play at once.
    host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &mammoth, &host.Hero(host.Ben)));
    ASSERT_TRUE(host.Ben.IsAsked());
    EXPECT_NE(host.Send(host.Ben, MakeDecision(CcgRpc::USE_RING)), "");
    EXPECT_EQ(usesLeft(), 3);

    // Ben's pass ends his chance to answer, and Ann's then starts his own turn. There the same
    // decision is accepted and the uses go from 3 to 2.
    host.Pass(host.Ben);
    host.Pass(host.Ann);
    EXPECT_EQ(host.Send(host.Ben, MakeDecision(CcgRpc::USE_RING)), "");
    EXPECT_EQ(usesLeft(), 2);
}

TEST(Decisions, ChooseAmongTheAnswersNotAmongThePictures) {
    TestHost host;
    // Shows the cards of the deck but offers two answers, one for each empty effect group, so that
    // the two counts differ.
    AddTestCard(*host.Configuration, {"Pedlar", "Action", 0, 0, 0, "", R"({"ActionPlayInformation": [{
        "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [
            {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Deck"]}}],
            "Action": {"$type": "CardActions.BuildCustomUiServerCards", "ShowCardWithBuffs": true,
                       "RandomizeOrder": false}}]}]},
        "CustomUiType": "Fabricate", "CustomUiEffectGroups": [{}, {}]}]})"});
    ServerCard& pedlar = host.Put("Pedlar", host.Ann, GameZoneName::Hand);
    host.Begin();
    host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &pedlar));
    const CcgRpc::CardCommandState offer = host.Ann.List.valid_commands(0);
    EXPECT_EQ(offer.num_action_choices(), 2);
    ASSERT_GT(offer.display_cards_size(), 2);
    for (const CcgRpc::HistoryCard& card : offer.display_cards())
        EXPECT_EQ(card.current_position().position_index(), 0) << "tells the order of a deck";

    CcgRpc::Decision choice = MakeDecision(CcgRpc::CUSTOM_CHOICE);
    // Answers count from 0, so 2 is one too many, although more than two cards are shown. The
    // refusal leaves the question open, and 1, the last answer, is then taken.
    choice.set_custom_choice(2);
    EXPECT_NE(host.Send(host.Ann, choice), "");
    EXPECT_EQ(host.Ann.List.valid_commands(0).num_action_choices(), 2);
    choice.set_custom_choice(1);
    EXPECT_EQ(host.Send(host.Ann, choice), "");
}

TEST(Decisions, OfACardAreToldAsThoseOfWhoChooses) {
    for (const bool isOpponentAsked : {false, true}) {
        TestHost host;
        // Ann plays the card in both rounds; OpponentChooses alone decides who is asked.
        const std::string text = R"({"TriggeredEffects": [{"TriggerType": "Summon", "SortOrder": "EndOfActiveQueue",
            "CustomUiType": "Exalt", "CustomUiEffectGroups": [{}, {}], "OpponentChooses": )" +
                                 std::string(isOpponentAsked ? "true}]}" : "false}]}");
        AddTestCard(*host.Configuration, {"Pedlar", "Creature", 0, 1, 1, "", text});
        ServerCard& pedlar = host.Put("Pedlar", host.Ann, GameZoneName::Hand);
        host.Begin();
        host.Send(host.Ann, MakeDecision(CcgRpc::PLAY, &pedlar));
        TestHost::Player& asked = isOpponentAsked ? host.Ben : host.Ann;
        ASSERT_TRUE(asked.IsAsked());
        const CcgRpc::HistoryItem* told = host.Ann.Find(CcgRpc::ACTION_START_CUSTOM_UI);
        ASSERT_TRUE(told);
        EXPECT_EQ(told->acting_player_instance_id(), asked.State->NetId.Id);
    }
}

TEST(Decisions, OfACardAreToldToTheirEndAlsoBeforeTheFirstTurn) {
    // With a mulligan time the match opens with the mulligan, which both players commit below
    // before the Pedlar's question is looked for.
    TestHost host({.Properties = "'MulliganTimeInSeconds': 45"});
    AddTestCard(*host.Configuration, {"Pedlar", "Creature", 0, 1, 1, "", R"({"TriggeredEffects": [{
        "TriggerType": "Summon", "SortOrder": "EndOfActiveQueue", "CustomUiType": "Exalt",
        "CustomUiEffectGroups": [{}, {}]}]})"});
    // Already on the board before Begin, so its question comes up without anybody playing a card.
    const ServerCard& pedlar = host.Put("Pedlar", host.Ann);
    host.Begin();
    for (TestHost::Player* player : {&host.Ann, &host.Ben})
        host.Send(*player, MakeDecision(CcgRpc::MULLIGAN_COMMIT));
    host.Step();
    ASSERT_TRUE(host.Ben.Find(CcgRpc::ACTION_START_CUSTOM_UI));
    EXPECT_FALSE(host.Ben.Find(CcgRpc::ACTION_END_CUSTOM_UI));
    // The choice is left unset, which protobuf reads as 0, the first answer.
    host.Send(host.Ann, MakeDecision(CcgRpc::CUSTOM_CHOICE));
    // Ben only looks on, yet he has to be told that the question has ended, and for which card.
    const CcgRpc::HistoryItem* end = host.Ben.Find(CcgRpc::ACTION_END_CUSTOM_UI);
    ASSERT_TRUE(end);
    EXPECT_EQ(end->actor_card_net_uid(), pedlar.NetUid.Id);
}

}  // namespace
