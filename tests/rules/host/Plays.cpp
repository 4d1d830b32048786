/*
 * Plays cards and attacks in a running match and checks what they cost, where they go, what they
 * set off and what quests count. The fixture plays from Ann's side: a test holds or defines cards,
 * calls Begin with the mana it needs, and then sends decisions. A decision is checked against the
 * list that was sent last, so changes made directly to the match need a new list first. Cards that
 * a test needs beyond the common ones are defined from JSON and must be known before they are put
 * anywhere.
 */
#include <gtest/gtest.h>

#include "tests/support/rules/TestHost.h"

using enum GameZoneName;

namespace {

class Plays : public testing::Test {
protected:
    ServerCard& Hold(std::string_view name) { return Host.Put(name, Host.Ann, Hand); }
    // Defines the card first, since Hold looks it up by name. A second copy needs just Hold.
    ServerCard& Define(const TestCard& card) {
        AddTestCard(*Host.Configuration, card);
        return Hold(card.Name);
    }
    void Begin(int32_t mana) {
        Host.Begin();
        // The start of the turn sets the mana itself, so the wanted amount has to be written after
        // it. The new list then offers what this amount can pay for, and the types received so far
        // are dropped.
        Host.Ann.State->SetAttribute(AttributeType::Mana, mana);
        RenewList();
        Host.Ann.NewTypes();
    }
    // The open list knows nothing of what a test has changed since. A refused decision brings another one.
    void RenewList() { Host.Send(Host.Ann, MakeDecision(CcgRpc::INVALID_DECISION_TYPE)); }
    // Begun quests stand in the match in the order of the calls. Tests with two of them go through
    // ActiveQuests by index or in a loop instead of keeping the references.
    ActiveQuest& BeginQuest(QuestGoalType goal, const TestHost::Player& player) {
        auto quest = Make<Quest>();
        quest->Goal.Type = goal;
        ActiveQuest& begun = Host.Match.ActiveQuests.emplace_back();
        begun.Owner = player.State->NetId;
        begun.Quest = quest;
        return begun;
    }
    int32_t Mana() const { return Host.Ann.State->QueryAttribute(AttributeType::Mana).Value; }

    TestHost Host;
};

TEST_F(Plays, PayForCardsAndPutThemWhereTheyBelong) {
    ServerCard& wolf = Hold("Wolf");
    ServerCard& banner = Hold("Banner");
    ServerCard& spark = Hold("Spark");
    ServerCard& sword = Hold("Sword");
    Begin(8);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &wolf, nullptr, 1)), "");
    // The mana is paid before the creature reaches the board.
    EXPECT_EQ(Host.Ann.NewTypes(),
              "EVENT_PLAY_CARD ACTION_MODIFY_MANA ACTION_PLAY_TO_BOARD EVENT_FOOTER "
              "FLOATING_CARDS CARD_COMMAND_LIST");
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &banner)), "");
    EXPECT_EQ(banner.CurrentGameZoneName, SupportBoard);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &spark)), "");
    // An action does not stay on the board: it leaves play once its effect is done.
    EXPECT_EQ(spark.CurrentGameZoneType, GameZoneType::Purgatory);
    CcgRpc::Decision equip = MakeDecision(CcgRpc::PLAY, &sword);
    // The creature that gets the item is named in a field of its own, not as the target of the
    // play.
    equip.set_equip_card_net_uid(wolf.NetUid.Id);
    EXPECT_EQ(Host.Send(Host.Ann, equip), "");
    // The wolf is 3/2 and the sword adds 2 power. The three other cards and the wolf have cost 6
    // of the 8 mana together.
    EXPECT_EQ(Host.Board(Host.Ann), "- | Wolf 5/2");
    EXPECT_EQ(Mana(), 2);
}

TEST_F(Plays, AnActionHitsTheRightLaneAsWellAsTheLeft) {
    const TestCard sweep{"Sweep", "Action", 0, 0, 0, "", R"({"ActionPlayInformation": [{
        "PlayTargetingType": "RequiredTarget", "TargetSelectors": [{"DecisionType": "LaneLeftOrRight"}],
        "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.InTargetedLane"}],
            "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 1}}}]}]}}]})"};
    // Both copies are held before the match begins, because each play uses one up.
    ServerCard& first = Define(sweep);
    ServerCard& second = Hold("Sweep");
    for (int32_t lane : {0, 1})
        Host.Put("Bear", Host.Ben, None, lane);
    Begin(1);
    auto play = [&](ServerCard& card, CcgRpc::BoardLaneTarget lane) {
        CcgRpc::Decision decision = MakeDecision(CcgRpc::PLAY, &card);
        decision.set_lane_target(lane);
        EXPECT_EQ(Host.Send(Host.Ann, decision), "");
        return Host.Board(Host.Ben);
    };
    // It is listed, but no aim.
    CcgRpc::Decision wholeLane = MakeDecision(CcgRpc::PLAY, &first);
    wholeLane.set_lane_target(CcgRpc::ALL_LEFT_LANES);
    // The refusal leaves the card in the hand, so the same copy can be played at the right lane
    // next.
    EXPECT_NE(Host.Send(Host.Ann, wholeLane), "");
    // The bears start at 4/5. The first play takes 1 health on the right and nothing on the left,
    // and the second evens them out.
    EXPECT_EQ(play(first, CcgRpc::OTHER_RIGHT_LANE), "Bear 4/5 | Bear 4/4");
    EXPECT_EQ(play(second, CcgRpc::OTHER_LEFT_LANE), "Bear 4/4 | Bear 4/4");
}

TEST_F(Plays, TakeThePlaceOfAnother) {
    ServerCard& bear = Hold("Bear");
    std::vector<ServerCard*> rats;
    // Four rats fill all places of the lane, so the bear has no room unless one of them is given
    // up.
    for (int i = 0; i < 4; i++)
        rats.push_back(&Host.Put("Rat", Host.Ann));
    Begin(4);
    EXPECT_NE(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &bear)), "");
    CcgRpc::Decision play = MakeDecision(CcgRpc::PLAY, &bear);
    // The first rat leaves and three remain. Index 1 then puts the bear behind the first of those.
    play.set_position_index(1);
    play.add_discard_card_net_uids(rats[0]->NetUid.Id);
    EXPECT_EQ(Host.Send(Host.Ann, play), "");
    EXPECT_EQ(Host.Board(Host.Ann), "Rat 1/1, Bear 4/5, Rat 1/1, Rat 1/1 | -");
}

TEST_F(Plays, BrokenRunesGiveCardsAndProphecies) {
    ServerCard& mammoth = Host.Put("Mammoth", Host.Ann);
    AddTestCard(*Host.Configuration, {"Guardian", "Creature", 9, 3, 3, "Prophecy"});
    Begin(1);
    // Put into the deck after the opening hands are dealt, so that the broken rune is what draws
    // it.
    ServerCard& guardian = Host.Put("Guardian", Host.Ben, Deck);
    Host.Send(Host.Ann, MakeDecision(CcgRpc::ATTACK, &mammoth, &Host.Hero(Host.Ben)));
    // Ben may play it at once, for nothing.
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ben.State);
    ASSERT_TRUE(Host.Ben.IsAsked());
    EXPECT_EQ(Host.Ben.List.valid_commands(0).card_net_uid(), guardian.NetUid.Id);
    // Control passes to Ben for this one decision and returns to Ann afterwards. The guardian
    // costs 9, yet Ben pays nothing for it.
    EXPECT_EQ(Host.Send(Host.Ben, MakeDecision(CcgRpc::PLAY, &guardian, nullptr, 1)), "");
    EXPECT_EQ(Host.Board(Host.Ben), "- | Guardian 3/3");
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ann.State);
    // One rune has broken, which leaves 4.
    EXPECT_EQ(Host.Ben.State->QueryAttribute(AttributeType::NumRunes).Value, 4);
}

TEST_F(Plays, QuestsCountEachSummonedCreatureOnce) {
    ServerCard& wolf = Hold("Wolf");
    Begin(8);
    ActiveQuest& counted = BeginQuest(QuestGoalType::SummonCount, Host.Ann);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &wolf)), "");
    EXPECT_EQ(counted.GetValueAddedDuringMatch(), 1);
}

TEST_F(Plays, QuestsCountTheOpponentsRunesWhoeverBreaksThem) {
    ServerCard& rat = Host.Put("Rat", Host.Ann);
    Begin(1);
    for (const TestHost::Player* player : {&Host.Ann, &Host.Ben})
        BeginQuest(QuestGoalType::RunesBrokenCount, *player);
    // Ann's own rat takes her hero from 30 to 24 health, which breaks one of her runes. Ben's
    // quest counts it, as she is his opponent, while her own quest stays at 0 although her card
    // did it.
    Host.Hero(Host.Ann).ModifyCurrentHealth(-6, &rat, Host.Match.MakeTriggerGameState());
    // The break is worked off while the match steps on.
    Host.Pass(Host.Ann);
    EXPECT_EQ(Host.Match.ActiveQuests[0].GetValueAddedDuringMatch(), 0);
    EXPECT_EQ(Host.Match.ActiveQuests[1].GetValueAddedDuringMatch(), 1);
}

TEST_F(Plays, TheLastBlowIsSeenAndCountedButSetsOffNothing) {
    // When it dies, the moth would deal 9 damage to both heroes, who have 5 health left. If that
    // effect ran, Ann's hero could not stay at 5.
    AddTestCard(*Host.Configuration, {"Moth", "Creature", 0, 1, 1, "", R"({"TriggeredEffects": [{
        "TriggerType": "LastGaspTrigger", "SortOrder": "StateChanges_DealDamage_WithoutBreakthrough",
        "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [{"$type": "CardConditionals.Subtype",
            "SubtypeName": "Avatar"}], "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 9}}}]}]}}]})"});
    ServerCard& mammoth = Host.Put("Mammoth", Host.Ann);
    ServerCard& moth = Host.Put("Moth", Host.Ben);
    Begin(1);
    BeginQuest(QuestGoalType::DestroyCount, Host.Ann);
    BeginQuest(QuestGoalType::LastGaspCount, Host.Ben);
    for (const TestHost::Player* player : {&Host.Ann, &Host.Ben}) {
        Host.Hero(*player).CurrentHealth = 5;
        player->State->SetAttribute(AttributeType::NumRunes, 0);
    }
    // The target is the moth with its 1 health, and the damage beyond that ends the match by
    // killing Ben's hero.
    Host.Send(Host.Ann, MakeDecision(CcgRpc::ATTACK, &mammoth, &moth));
    EXPECT_EQ(Host.Match.WinnerId, Host.Ann.State->NetId);
    EXPECT_EQ(Host.Hero(Host.Ann).CurrentHealth, 5);
    EXPECT_EQ(Host.Board(Host.Ben), "- | -");
    // The death is still shown to the players, but the last gasp is not.
    EXPECT_TRUE(Host.Ben.Find(CcgRpc::ACTION_ADD_TO_DISCARD));
    EXPECT_FALSE(Host.Ben.Find(CcgRpc::ACTION_DEATHRATTLE));
    // Both quests count the moth: Ann's because it was destroyed, Ben's because it had a last
    // gasp, even though the effect never ran.
    for (const ActiveQuest& quest : Host.Match.ActiveQuests)
        EXPECT_EQ(quest.GetValueAddedDuringMatch(), 1);
}

TEST_F(Plays, ActionsCountAsPropheciesForQuestsToo) {
    ServerCard& mammoth = Host.Put("Mammoth", Host.Ann);
    AddTestCard(*Host.Configuration, {"Omen", "Action", 9, 0, 0, "Prophecy"});
    Begin(1);
    ServerCard& omen = Host.Put("Omen", Host.Ben, Deck);
    ActiveQuest& counted = BeginQuest(QuestGoalType::ProphecySummonCount, Host.Ben);
    Host.Send(Host.Ann, MakeDecision(CcgRpc::ATTACK, &mammoth, &Host.Hero(Host.Ben)));
    EXPECT_EQ(Host.Send(Host.Ben, MakeDecision(CcgRpc::PLAY, &omen)), "");
    // The goal speaks of summoning, yet an action played as a prophecy counts as well.
    EXPECT_EQ(counted.GetValueAddedDuringMatch(), 1);
}

TEST_F(Plays, ActionsMayComeTwiceForACreature) {
    ServerCard& oath = Define({"Oath", "Action", 1, 0, 0, "Betray", R"({"ActionPlayInformation": [{
        "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [{"$type": "CardConditionals.Subtype",
            "SubtypeName": "Avatar"}, {"$type": "CardConditionals.Relationship"}],
            "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 2}}}]}]}}]})"});
    ServerCard& rat = Host.Put("Rat", Host.Ann);
    // The mana pays for one play at a cost of 1, so the second one must be free.
    Begin(1);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &oath)), "");
    EXPECT_EQ(Host.Hero(Host.Ben).CurrentHealth, 28);
    // What is offered now is the action once more, in exchange for a creature. The list must hold
    // this entry before its id can be read.
    ASSERT_EQ(Host.Ann.List.valid_commands_size(), 1);
    const int32_t action = Host.Ann.List.valid_commands(0).card_net_uid();
    CcgRpc::Decision betray = MakeDecision(CcgRpc::BETRAY);
    betray.set_actor_card_net_uid(action);
    // The creature to give up is named as a discard.
    betray.add_discard_card_net_uids(rat.NetUid.Id);
    EXPECT_EQ(Host.Send(Host.Ann, betray), "");
    CcgRpc::Decision again = MakeDecision(CcgRpc::PLAY);
    // The id is read again from the new list, since it is this list that offers the second play.
    again.set_actor_card_net_uid(Host.Ann.List.valid_commands(0).card_net_uid());
    EXPECT_EQ(Host.Send(Host.Ann, again), "");
    EXPECT_EQ(Host.Hero(Host.Ben).CurrentHealth, 26);
    EXPECT_EQ(Host.Board(Host.Ann), "- | -");
    // Not a third time.
    EXPECT_EQ(Host.Match.GetTopTurnState()->Phase, TurnPhase::PlayCards);
}

TEST_F(Plays, NobodyIsGivenUpForAnActionThatFindsNoTarget) {
    ServerCard& dart = Define({"Dart", "Action", 0, 0, 0, "Betray", R"({"ActionPlayInformation": [{
        "PlayTargetingType": "RequiredTarget",
        "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Subtype"},
            {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Board"]}}]}],
        "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [{"$type": "CardConditionals.CardRoleType",
            "Role": "DecisionTarget"}], "Action": {"$type": "CardActions.Destroy"}}]}]}}]})"});
    ServerCard& secondDart = Hold("Dart");
    // After the first dart has destroyed the wolf, this rat is the only creature left. It would be
    // the one given up, so a second play would find no target and is not offered.
    Host.Put("Rat", Host.Ann);
    ServerCard& wolf = Host.Put("Wolf", Host.Ben);
    Begin(1);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &dart, &wolf)), "");
    EXPECT_EQ(Host.Match.GetTopTurnState()->Phase, TurnPhase::PlayCards);

    ServerCard& bear = Host.Put("Bear", Host.Ben);
    Host.Put("Troll", Host.Ben);
    // The bear and the troll came after the last list, so without a new one the dart could not aim
    // at the bear.
    RenewList();
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &secondDart, &bear)), "");
    // The bear is destroyed but the troll remains as a target, so the match waits for Ann to
    // decide about giving up the rat.
    EXPECT_EQ(Host.Match.GetTopTurnState()->Phase, TurnPhase::Interrupt);
}

TEST_F(Plays, ControlStaysWhenABrokenRuneOffersNothing) {
    ServerCard& mammoth = Host.Put("Mammoth", Host.Ann);
    Begin(1);
    Host.Send(Host.Ann, MakeDecision(CcgRpc::ATTACK, &mammoth, &Host.Hero(Host.Ben)));
    const std::string types = Host.Ann.NewTypes();
    EXPECT_NE(types.find("EVENT_RUNE_BREAK"), std::string::npos) << types;
    // Without a prophecy Ben has nothing to decide, so no change of control may be sent.
    EXPECT_EQ(types.find("EVENT_SET_TURN_CONTROL"), std::string::npos) << types;
}

TEST_F(Plays, OfTheLastTurnDoNotCountForAPlot) {
    ServerCard& rat = Hold("Rat");
    Begin(1);
    Host.Send(Host.Ann, MakeDecision(CcgRpc::PLAY, &rat));
    EXPECT_EQ(Host.Ann.State->NumCardsPlayedThisTurn, 1);
    Host.Pass(Host.Ann);
    // The count goes back to 0 as soon as the turn is passed, not when Ann's next one begins.
    EXPECT_EQ(Host.Ann.State->NumCardsPlayedThisTurn, 0);
}

TEST_F(Plays, TheLogDoesNotCountASupportAmongWhatItsAbilityHits) {
    AddTestCard(*Host.Configuration, {"Tower", "Support", 0, 0, 0, "AbilityUsesPerTurn 1", R"({"ActivatedAbility": {
        "AbilityGroups": [{"EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [
            {"$type": "CardConditionals.Subtype", "SubtypeName": "Creature"}],
            "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 1}}}]}]}}]}})"});
    ServerCard& tower = Host.Put("Tower", Host.Ann);
    Host.Put("Wolf", Host.Ben);
    Begin(1);
    EXPECT_EQ(Host.Send(Host.Ann, MakeDecision(CcgRpc::ACTIVATE, &tower)), "");
    EXPECT_EQ(Host.Board(Host.Ben), "Wolf 3/1 | -");
    const CcgRpc::HistoryItem* refresh = Host.Ann.Find(CcgRpc::ACTION_FULL_CARD_REFRESH);
    EXPECT_EQ(refresh->affected_cards_array(0).card_net_uid(), tower.NetUid.Id);
    // The tower is refreshed by its own ability. The flag keeps the log from listing it among the
    // cards hit, such as the wolf, which drops from 2 health to 1.
    EXPECT_TRUE(refresh->ignored_by_client_log());
}

TEST_F(Plays, ForbiddenCostsAreDrawnUnlessTheEffectIgnoresThem) {
    Begin(1);
    Host.Hero(Host.Ann).SetAttribute(AttributeType::ExtraManaPlayRules, 1);
    // Stored as the cost that it forbids plus one.
    Host.Put("Rat", Host.Ben).SetAttribute(AttributeType::PreventOpponentManaPlay, 4 + 1);
    for (bool ignores : {false, true}) {
        ServerCard& bear = Host.Put("Bear", Host.Ann, Deck);
        // The draw is queued by hand, as if a rune had broken. RenewList below makes the match
        // step and work it off.
        Host.Match.GetTopTurnState()->EffectTriggerQueues.CardDrawInterrupt.push_back(
            {.PlayerId = Host.Ann.State->NetId, .IgnoreManaCostRestrictions = ignores});
        RenewList();
        // A forbidden cost sends the bear to the hand like an ordinary draw. If the restriction is
        // ignored, it is offered as a prophecy.
        EXPECT_EQ(bear.CurrentGameZoneName, ignores ? Prophecy : Hand);
    }
}

TEST_F(Plays, TellWoundsAndLastGasps) {
    AddTestCard(*Host.Configuration,
                {"Moth", "Creature", 0, 1, 1, "", R"({"TriggeredEffects": [{"TriggerType": "LastGaspTrigger"}]})"});
    ServerCard& bear = Host.Put("Bear", Host.Ann);
    ServerCard& moth = Host.Put("Moth", Host.Ben);
    Begin(1);
    Host.Send(Host.Ann, MakeDecision(CcgRpc::ATTACK, &bear, &moth));
    // The two types have to follow each other directly: the moth is moved first and its last gasp
    // is told after that.
    EXPECT_NE(Host.Ann.NewTypes().find("ACTION_MOVE_CARDS ACTION_DEATHRATTLE"), std::string::npos);
    EXPECT_EQ(Host.Ann.Find(CcgRpc::ACTION_DEATHRATTLE)->actor_card_net_uid(), moth.NetUid.Id);
    const CcgRpc::HistoryCard& wounded = Host.Ann.Find(CcgRpc::ACTION_DAMAGE)->affected_cards_array(0);
    // The size is checked before the first entry is read. Names and values of attributes are
    // parallel lists, so index 0 in both belongs to the same attribute.
    ASSERT_EQ(wounded.affected_attribute_name_size(), 1);
    EXPECT_EQ(wounded.affected_attribute_name(0), static_cast<int32_t>(AttributeType::Wounded));
    EXPECT_EQ(wounded.affected_attribute_value(0), 1);
}

}  // namespace
