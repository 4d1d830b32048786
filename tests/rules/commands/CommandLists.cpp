/*
 * Checks which commands a player is offered: cards to play, attacks, abilities, the ring, answers
 * to effects, prophecies and the mulligan. Each test puts cards into a TestMatch, has the match
 * generate its command item and turns that into one line of text, so that a whole offer can be
 * compared at once. Anything offered too much or too little shows up in the text. Items are
 * generated from the state at that moment, so a test changes the match and simply asks again.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "tests/support/rules/TestMatch.h"

namespace {

class CommandLists : public testing::Test {
protected:
    // Keeps the order of the list, so a changed order fails a test as well. Each uid must belong
    // to a card of this match.
    std::string NamesOf(const google::protobuf::RepeatedField<int32_t>& uids) {
        std::string names;
        for (int32_t uid : uids)
            names += (names.empty() ? "" : ",") + Match.Cards.FindServerCard(CardNetUid(uid))->GetCardName();
        return names;
    }
    // "Wolf PlayToPosition lanes=3 at=Bear,Rival". Lanes are bits: 3 is both.
    std::string Describe(const CcgRpc::CardCommandState& state) {
        std::string text = state.card_net_uid() == 0
                               ? "-"
                               : Match.Cards.FindServerCard(CardNetUid(state.card_net_uid()))->GetCardName();
        // Goes through the bits from the lowest up, so commands appear in the order of their
        // values. The sign bit is left out, as 1 << 31 does not fit a positive int.
        for (int32_t bit = 0; bit < 31; bit++) {
            if ((state.valid_card_command_mask() >> bit & 1) != 0)
                text += " " + ToString(static_cast<CardCommand>(1 << bit));
        }
        // Leaves out empty lists and zero masks, so the expected texts name only what is there.
        auto add = [&](const char* name, const std::string& value) {
            if (!value.empty() && value != "0")
                text += std::string(" ") + name + "=" + value;
        };
        add("lanes", std::to_string(state.valid_board_lanes()));
        add("full", std::to_string(state.full_board_lanes()));
        add("at", NamesOf(state.play_targets()));
        add("on", NamesOf(state.equip_targets()));
        add("attacks", NamesOf(state.attack_targets()));
        add("uses", NamesOf(state.active_ability_targets()));
        std::string lanes;
        for (int lane : state.lane_targets())
            lanes +=
                (lanes.empty() ? "" : ",") + CcgRpc::BoardLaneTarget_Name(static_cast<CcgRpc::BoardLaneTarget>(lane));
        add("into", lanes);
        return text;
    }
    // Joins the states with "; " and skips the one for ending the turn, so an offer with nothing
    // else in it reads as an empty text.
    std::string Describe(const CcgRpc::CardCommandItem& item) {
        std::string text;
        for (const CcgRpc::CardCommandState& state : item.command_list().valid_commands()) {
            if (!CardCommandStateUtilities::LogicalAnd(&state, CardCommand::EndTurn))
                text += (text.empty() ? "" : "; ") + Describe(state);
        }
        return text;
    }
    CcgRpc::CardCommandItem List() { return Match.Cards.GenerateCardCommandItem(Match.Me, Match.State().Players); }
    // A creature that has been there since the last turn.
    ServerCard& PutReady(std::string_view name, int32_t lane = 0) {
        ServerCard& card = Match.Put(name, GameZoneName::None, lane);
        // Without a turn of age a creature counts as not ready, unless it may charge.
        card.NumTurns = 1;
        return card;
    }

    TestMatch Match;
};

}  // namespace

// Aims at an enemy creature on the board. The Relationship condition stands for enemies when it
// names nobody, and Subtype keeps the heroes out.
static constexpr std::string_view Bolt = R"({"ActionPlayInformation": [{"PlayTargetingType": "RequiredTarget",
    "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Subtype"},
        {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Board"]}},
        {"$type": "CardConditionals.Relationship"}]}]}]})";
// Offers the four single lanes, two on each side. The Storm below may also take the left or right
// lanes of both sides together.
static constexpr std::string_view Flood = R"({"ActionPlayInformation": [{"PlayTargetingType": "RequiredTarget",
    "TargetSelectors": [{"DecisionType": "Lane"}]}]})";
static constexpr std::string_view Storm = R"({"ActionPlayInformation": [{"PlayTargetingType": "RequiredTarget",
    "TargetSelectors": [{"DecisionType": "LaneLeftOrRight"}]}]})";
// Names no relationship, so creatures on the owner's side can be aimed at as well, even the one
// using the ability. The single empty effect does nothing and only gives the ability a group.
static constexpr std::string_view Tower = R"({"ActivatedAbility": {"TargetingType": "RequiredTarget",
    "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Subtype"},
        {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Board"]}}]}],
    "AbilityGroups": [{"EffectGroup": {"Effects": [{}]}}]}})";

// Cards are tried one at a time, and an empty text means that the card can't be played. With no
// creature around, the Recruit Sword may go into either lane. Once the Rat stands in the right
// one, it goes on the Rat or into the left lane.
TEST_F(CommandLists, OfferWhatCanBePlayed) {
    using enum GameZoneName;
    Match.Define({"Bolt", "Action", 2, 0, 0, "", Bolt});
    Match.Define({"Flood", "Action", 2, 0, 0, "", Flood});
    Match.Define({"Storm", "Action", 2, 0, 0, "", Storm});
    Match.Define({"Recruit Sword", "Item", 2, 1, 1, "Mobilize"});
    Match.Define({"Spiked Sword", "Item", 2, 1, 1, "", Bolt});
    PlayerState& me = Match.Me;
    // What one case puts on the board is there for the next.
    struct {
        const char* Card;
        const char* Commands;
        // Does nothing unless a case sets it. It runs before the card reaches the hand.
        std::function<void()> Prepare = [] {};
    } cases[] = {
        {"Wolf", "Wolf PlayToPosition lanes=3"},
        // It costs 2.
        {"Wolf", "", [&] { me.SetAttribute(AttributeType::Mana, 1); }},
        {"Banner", "Banner PlayPositionless lanes=1"},
        {"Spark", "Spark PlayPositionless lanes=1"},
        // Nothing to aim at, and nobody to carry it.
        {"Bolt", ""},
        {"Sword", ""},
        // It brings its own bearer, who needs a lane.
        {"Recruit Sword", "Recruit Sword PlayToEquip PlayToLane lanes=1 into=MY_LEFT_LANE,MY_RIGHT_LANE"},
        {"Flood", "Flood PlayToLane lanes=1 into=MY_LEFT_LANE,MY_RIGHT_LANE,OTHER_LEFT_LANE,OTHER_RIGHT_LANE"},
        {"Storm",
         "Storm PlayToLane lanes=1 "
         "into=MY_LEFT_LANE,MY_RIGHT_LANE,OTHER_LEFT_LANE,OTHER_RIGHT_LANE,ALL_LEFT_LANES,ALL_RIGHT_LANES"},
        {"Bolt", "Bolt PlayPositionless lanes=1 at=Bear", [&] { Match.Put("Bear", Match.Opponent); }},
        {"Sword", "Sword PlayToEquip lanes=1 on=Rat", [&] { Match.Put("Rat", None, 1); }},
        {"Recruit Sword", "Recruit Sword PlayToEquip PlayToLane lanes=1 on=Rat into=MY_LEFT_LANE"},
        // Aimed at the bear at once, it would have no bearer and be lost.
        {"Spiked Sword", "Spiked Sword PlayToEquip lanes=1 on=Rat"},
        // Four fill the right lane.
        {"Wolf", "Wolf PlayToPosition lanes=3 full=2",
         [&] {
             // Three are enough, since the Rat from the first Sword case is already there. The
             // lane is still offered, and full=2 marks it by its bit.
             for (int i = 0; i < 3; i++)
                 Match.Put("Rat", None, 1);
         }},
    };
    for (auto& [name, commands, prepare] : cases) {
        prepare();
        ServerCard& card = Match.Put(name, Hand);
        EXPECT_EQ(Describe(List()), commands);
        // Only one card may be in the hand at a time, or its commands would mix with those of the
        // next case.
        Match.Move(card, GameZoneType::Cemetery);
        // Undoes the case that lowers mana to 1, so that the later ones are not stopped by their
        // cost.
        me.SetAttribute(AttributeType::Mana, 12);
    }
    // They may give up their places.
    EXPECT_EQ(NamesOf(List().command_list().full_lane_card_uids()), "Rat,Rat,Rat,Rat");
}

// A guard limits the attackers of its own lane: those on the left may only strike the Sentry,
// while the Viper on the right can reach the Rat and the Rival.
TEST_F(CommandLists, OfferWhomToAttack) {
    ServerCard& bear = PutReady("Bear");
    PutReady("Viper", 1);
    // The lancer charges at once. The wolf has to wait for a turn.
    Match.Put("Lancer");
    Match.Put("Wolf");
    // It guards the left lane. In the right one, the leech is covered.
    Match.Put("Sentry", Match.Opponent);
    Match.Put("Rat", Match.Opponent);
    Match.Put("Rat", Match.Opponent, GameZoneName::None, 1);
    Match.Enchant(Match.Put("Leech", Match.Opponent, GameZoneName::None, 1),
                  {{EnchantmentAttributeModificationType::Set, AttributeType::Cover, 1}});
    // States come lane by lane. The Viper was put down before the Lancer but is listed after it.
    const CcgRpc::CardCommandItem item = List();
    EXPECT_EQ(Describe(item),
              "Bear Attack attacks=Sentry; Lancer Attack attacks=Sentry; Viper Attack attacks=Rat,Rival");
    EXPECT_EQ(NamesOf(item.command_list().not_ready_card_uids()), "Wolf");
    // The opponent learns that somebody decides, and nothing else.
    CcgRpc::OpponentCardCommandList told;
    // Only the uid is filled in, so any other field set in the opponent's list would make the two
    // texts differ.
    told.set_list_uid(item.command_list().list_uid());
    EXPECT_EQ(item.opponent_command_list().DebugString(), told.DebugString());

    // The Bear has attacked and moves from the offered commands to the cards already used.
    bear.IncrementActionCount();
    EXPECT_EQ(NamesOf(List().command_list().already_used_card_uids()), "Bear");
}

// The Sentry covers the Bear beside it but not the Rat in the other lane, whichever lane the
// attacker comes from. The Rival is closed only to the Wolf, which shares the lane with the guard.
TEST_F(CommandLists, GuardsProtectTheirOwnLane) {
    for (const char* name : {"Sentry", "Bear"})
        Match.Put(name, Match.Opponent);
    Match.Put("Rat", Match.Opponent, GameZoneName::None, 1);
    // Both reach either lane.
    for (int32_t lane : {0, 1})
        PutReady(lane == 0 ? "Wolf" : "Viper", lane).SetAttribute(AttributeType::CanAttackOtherLane, 1);
    EXPECT_EQ(Describe(List()), "Wolf Attack attacks=Sentry,Rat; Viper Attack attacks=Sentry,Rat,Rival");
}

TEST_F(CommandLists, OfferAbilitiesAndTheRing) {
    Match.Define({"Tower", "Support", 2, 0, 0, "AbilityUsesPerTurn 1", Tower});
    ServerCard& tower = Match.Put("Tower");
    // The ability needs a target, and there is no creature on the board yet, so the Tower is not
    // offered at all.
    EXPECT_EQ(Describe(List()), "");
    Match.Put("Rat", Match.Opponent);
    Match.Me.SetAttribute(AttributeType::RingUsesLeft, 3);
    EXPECT_EQ(Describe(List()), "Tower ActiveAbility uses=Rat; - UseRing");
    // Uses up the one activation of this turn. The ring is shut off by its own attribute below,
    // although it has uses left.
    tower.IncrementAbilityUseCount();
    tower.IncrementActivationCount();
    Match.Me.SetAttribute(AttributeType::CanUseRing, 0);
    // The tower may act once a turn.
    EXPECT_EQ(Describe(List()), "");
    EXPECT_EQ(NamesOf(List().command_list().already_used_card_uids()), "Tower");

    // It has attacked, and may still shoot.
    Match.Define({"Archer", "Creature", 2, 1, 1, "AbilityUsesPerTurn 1", Tower});
    // Attacks and abilities are counted apart. The Archer therefore appears twice: with its
    // ability among the commands, and among the cards already used.
    PutReady("Archer").IncrementActionCount();
    EXPECT_EQ(Describe(List()), "Archer ActiveAbility uses=Rat,Archer");
    EXPECT_EQ(NamesOf(List().command_list().already_used_card_uids()), "Archer,Tower");
}

TEST_F(CommandLists, AskWhatEffectsWantToKnow) {
    ServerCard& wolf = Match.Put("Wolf");
    Match.Put("Bear", Match.Opponent);
    // It may be aimed at any enemy.
    auto effect = Json::Read<Ptr<TriggeredEffect>>(R"({"ClientTargetingType": "RequiredTarget", "SecretTarget": true,
        "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Relationship"}]}]})");
    // Points to the effect and does not copy it, so the changes made to the effect below are seen
    // by the next question.
    TriggerContext context{.TriggeredEffect = effect.Get(), .EffectOwner = &wolf};
    auto ask = [&] {
        return Describe(Match.Cards.GenerateEffectCommandItem(context, Match.Me, Match.State().Players, Match.Offers));
    };
    EXPECT_EQ(ask(), "Wolf ChooseTarget SecretChoice uses=Rival,Bear");
    // An optional target adds the way to decline. The secret flag is a separate matter and only
    // adds SecretChoice.
    effect->ClientTargetingType = PlayTargetingType::OptionalTarget;
    effect->SecretTarget = false;
    EXPECT_EQ(ask(), "Wolf DeclineToPlay ChooseTarget uses=Rival,Bear");
    effect->CustomUiType = CustomCardUiType::Exalt;
    // Once the main effects have run, the question is no longer about a target but about which
    // group of effects to take, and no targets are listed.
    context.DidMainEffectsRun = true;
    EXPECT_EQ(ask(), "Wolf EffectGroupChoice");
}

TEST_F(CommandLists, OfferProphecies) {
    ServerCard& ambush = Match.Put("Ambush", GameZoneName::Prophecy);
    // A prophecy is played for free, so it must be offered even with no mana left.
    Match.Me.SetAttribute(AttributeType::Mana, 0);
    auto offer = [&](bool allowPlayToHand) {
        return Describe(
            Match.Cards.GenerateProphecyCardCommandItem(Match.Me, Match.State().Players, ambush, allowPlayToHand));
    };
    EXPECT_EQ(offer(true), "Ambush PlayPositionless PlayToHand lanes=1");
    EXPECT_EQ(offer(false), "Ambush PlayPositionless lanes=1");
}

TEST_F(CommandLists, CountFromTheMulligan) {
    Match.Put("Wolf", GameZoneName::Hand);
    // The first list of a match has uid 1 and the next one 2, so no other list may be generated
    // before this loop. The Wolf appears without any command, as a card that can be chosen.
    for (int32_t uid : {1, 2}) {
        const CcgRpc::CardCommandItem item = Match.Cards.GenerateMulliganCardCommandItem(Match.Me);
        EXPECT_EQ(item.command_list().list_uid(), uid);
        EXPECT_TRUE(item.command_list().must_select_command() && item.command_list().is_mulligan_phase());
        EXPECT_EQ(Describe(item), "Wolf");
    }
}
