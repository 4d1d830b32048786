#include <gtest/gtest.h>

#include "tests/support/rules/TestHost.h"

namespace {

// Whatever a client sends, the host says what is wrong with it, changes nothing and asks again.
TEST(Decisions, RefuseWhatWasNotOffered) {
    TestHost host;
    ServerCard& wolf = host.Put("Wolf", host.Ann);
    ServerCard& sentry = host.Put("Sentry", host.Ben);
    ServerCard& dear = host.Put("Mammoth", host.Ann, GameZoneName::Hand);
    ServerCard& foreign = host.Put("Rat", host.Ben, GameZoneName::Hand);
    ServerCard& rat = host.Put("Rat", host.Ann, GameZoneName::Hand);
    host.Begin();
    ServerCard& hidden = host.Put("Rat", host.Ann, GameZoneName::Deck);
    const ServerCard& hero = host.Hero(host.Ben);
    auto play = [](const ServerCard& card, int32_t lane, int32_t sacrifice = 0) {
        CcgRpc::Decision decision = MakeDecision(CcgRpc::PLAY, &card, nullptr, lane);
        if (sacrifice)
            decision.add_discard_card_net_uids(sacrifice);
        return decision;
    };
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
        EXPECT_GT(host.Ann.List.list_uid(), list) << decision.ShortDebugString();
        EXPECT_EQ(host.Board(host.Ann) + host.Board(host.Ben), before) << decision.ShortDebugString();
        EXPECT_EQ(host.Ann.State->QueryAttribute(AttributeType::Mana).Value, 1) << decision.ShortDebugString();
    }
    // A client shows a card on its board before it knows better.
    EXPECT_TRUE(host.Ann.Find(CcgRpc::FULL_GAME_STATE));
    EXPECT_EQ(host.Send(host.Ann, MakeDecision(CcgRpc::ATTACK, &wolf, &sentry)), "");
    EXPECT_EQ(host.Board(host.Ben), "Sentry 1/1 | -");
}

TEST(Decisions, CountOnlyForTheOpenList) {
    TestHost host;
    host.Begin();
    const int32_t list = host.Ann.List.list_uid();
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
    EXPECT_EQ(host.Board(host.Ben), "Bear 4/3 | -");
    EXPECT_EQ(host.Board(host.Ann), "Marksman 1/1 | Marksman 1/1");
    EXPECT_EQ(bear.CurrentHealth, 3);
}

}  // namespace
