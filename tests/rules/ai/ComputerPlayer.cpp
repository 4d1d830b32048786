/*
 * Sets up small boards, asks a ComputerPlayer for its next decision and compares that with a short
 * text such as "PLAY Bear". The decision is not carried out, so a test can ask again about the
 * same board at several difficulties, and must change the board by hand to get a new situation.
 * Cards, mana and health go into the shared Match first, then Decide builds the list of commands
 * and has one chosen from it. Some answers are expected from all the difficulties asked, others
 * only from Hardest. The last test plays whole matches instead and counts victories.
 */
#include "rules/ai/ComputerPlayer.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "config/cards/Deck.h"
#include "tests/support/rules/ContentMatch.h"
#include "tests/support/rules/TestMatch.h"

using enum DeckDifficulty;
using enum EnchantmentAttributeModificationType;

namespace {

// GoogleTest builds a new fixture for each TEST_F, so cards defined or put down in one test are
// gone in the next. Within a test everything stays until it is moved away.
class ComputerPlayerTest : public testing::Test {
protected:
    // "ATTACK Wolf Rival": what the computer does next.
    std::string Decide(DeckDifficulty difficulty) { return Decide(difficulty, true); }
    // The flag rules out an attack as the answer, but not the thought of one: Rage is still played
    // on a Wolf that could attack later. Tests use this where an attack would otherwise hide the
    // choice they look at.
    std::string DecideWithoutAttacks(DeckDifficulty difficulty) { return Decide(difficulty, false); }
    // Takes the command list from the current state on each call, so changes to mana, health or
    // zones count at once. The text is the decision's type, then the actor, then the target.
    std::string Decide(DeckDifficulty difficulty, bool mayAttack) {
        // A new player with the same seed for each question, so no answer depends on the questions
        // before it.
        ComputerPlayer computer(AiAttention::For(difficulty), 1);
        const CcgRpc::CardCommandItem item = Match.Cards.GenerateCardCommandItem(Match.Me, Match.State().Players);
        const CcgRpc::Decision decision =
            computer.Decide(Match.State(), Match.Me, item.command_list(), nullptr, mayAttack);
        // The decision has to carry the uid of the list it was chosen from.
        EXPECT_EQ(decision.command_uid(), item.command_list().list_uid());
        Lane = decision.lane_index();
        std::string text = CcgRpc::DecisionType_Name(decision.type());
        for (int32_t uid : {decision.actor_card_net_uid(), decision.target_card_net_uid()}) {
            // A uid that finds no card adds nothing, which leaves "NO_COMMAND" and "USE_RING"
            // bare. The heroes are cards as well, so an attack on the opponent reads "Rival".
            if (const ServerCard* card = Match.Cards.FindServerCard(CardNetUid(uid)))
                text += " " + card->GetCardName();
        }
        return text;
    }
    // Puts a card on the computer's own side. Without a zone it goes to the board, in the left
    // lane unless another is given.
    ServerCard& Put(std::string_view name, GameZoneName zone = GameZoneName::None, int32_t lane = 0) {
        ServerCard& card = Match.Put(name, zone, lane);
        // A creature that came this turn would have to wait before attacking. One turn of age
        // makes it ready, which enemy creatures put down through Match directly do not get.
        card.NumTurns = 1;
        return card;
    }
    void SetHealth(const PlayerState& player, int32_t health) { Match.Hero(player).CurrentHealth = health; }

    TestMatch Match;
    // Of the last decision.
    int32_t Lane = -1;
};

// An empty hand and board leave nothing to do. After that the best affordable card is expected,
// not the first one drawn.
TEST_F(ComputerPlayerTest, DevelopsItsBoard) {
    EXPECT_EQ(Decide(Normal), "NO_COMMAND");
    Put("Rat", GameZoneName::Hand);
    Put("Wolf", GameZoneName::Hand);
    Put("Bear", GameZoneName::Hand);
    EXPECT_EQ(Decide(Normal), "PLAY Bear");
    // Two cards for the price of one are worth more together.
    Put("Acolyte", GameZoneName::Hand);
    Match.Me.SetAttribute(AttributeType::Mana, 4);
    EXPECT_EQ(Decide(Hard), "PLAY Acolyte");
    // The Rat can still be played without mana, so an empty pool does not mean an empty answer.
    Match.Me.SetAttribute(AttributeType::Mana, 0);
    EXPECT_EQ(Decide(Hard), "PLAY Rat");
}

// A trade is expected only where it pays. The Wolf leaves the Mammoth and the Fencer alone and
// hits the Rival. The Rat can't do that, since the Sentry guards the lane, so it stays back rather
// than be wasted.
TEST_F(ComputerPlayerTest, TradesWell) {
    // Of the three numbers the first is the cost, then come attack and health. With FirstStrike
    // the Fencer's 3 damage lands before the Wolf can strike.
    Match.Define({"Fencer", "Creature", 3, 3, 3, "FirstStrike"});
    const struct {
        const char* Mine;
        const char* Theirs;
        const char* Decision;
    } cases[] = {
        {"Viper", "Mammoth", "ATTACK Viper Mammoth"}, {"Troll", "Wolf", "ATTACK Troll Wolf"},
        {"Wolf", "Mammoth", "ATTACK Wolf Rival"},     {"Rat", "Sentry", "NO_COMMAND"},
        {"Wolf", "Fencer", "ATTACK Wolf Rival"},
    };
    for (auto& [mine, theirs, decision] : cases) {
        ServerCard& creature = Put(mine);
        ServerCard& enemy = Match.Put(theirs, Match.Opponent);
        for (DeckDifficulty difficulty : {Normal, Hard, Hardest})
            EXPECT_EQ(Decide(difficulty), decision);
        EXPECT_EQ(DecideWithoutAttacks(Hardest), "NO_COMMAND");
        // Both sides are cleared, or the next pair would meet the survivors of this one.
        Match.Move(creature, GameZoneType::Cemetery);
        Match.Move(enemy, GameZoneType::Cemetery);
    }
}

TEST_F(ComputerPlayerTest, AttacksPlayersWithMoreHealthThanTheyBeganWith) {
    Put("Wolf");
    // More than a player starts with. The blow has to look worthwhile although the opponent would
    // still be above the starting health after it.
    SetHealth(Match.Opponent, 40);
    for (DeckDifficulty difficulty : {Normal, Hard, Hardest})
        EXPECT_EQ(Decide(difficulty), "ATTACK Wolf Rival");
}

// The ring is worth using only if it makes a card playable. The Packmate costs 3 and needs a
// friendly creature, so with 2 mana it lacks both mana and company at first. Once the Wolf is
// there, mana is all that is missing.
TEST_F(ComputerPlayerTest, UsesTheRingForWhatItMayPlay) {
    Match.Define({"Packmate", "Creature", 3, 3, 3, "", R"({"PlayRequirements": {"PlayerRequirements": [{
        "$type": "PlayerRequirements.HasCreaturesRequirement", "Conditional": {"Value": 1}}]}})"});
    Put("Packmate", GameZoneName::Hand);
    Match.Me.SetAttribute(AttributeType::Mana, 2);
    Match.Me.SetAttribute(AttributeType::RingUsesLeft, 1);
    EXPECT_EQ(DecideWithoutAttacks(Hardest), "NO_COMMAND");
    Put("Wolf");
    EXPECT_EQ(DecideWithoutAttacks(Hardest), "USE_RING");
    // Weighing what the ring would bring must not touch the real player, who still has 2 mana.
    EXPECT_EQ(Match.Me.QueryAttribute(AttributeType::Mana).Value, 2);
}

TEST_F(ComputerPlayerTest, PutsAGuardBeforeTheAttackers) {
    Put("Sentry", GameZoneName::Hand);
    // Both lanes take a turn, so a player that always chose the same lane would fail one round.
    for (int32_t lane : {0, 1}) {
        ServerCard& attacker = Match.Put("Bear", Match.Opponent, GameZoneName::None, lane);
        // The best one would rather race as long as it has plenty of health.
        SetHealth(Match.Me, 8);
        for (DeckDifficulty difficulty : {Normal, Hard, Hardest}) {
            EXPECT_EQ(Decide(difficulty), "PLAY Sentry");
            EXPECT_EQ(Lane, lane) << ToString(difficulty);
        }
        // Without this the second round would have an attacker in each lane and no clear place for
        // the guard.
        Match.Move(attacker, GameZoneType::Cemetery);
    }
}

TEST_F(ComputerPlayerTest, UsesBothOfTwoEqualLanes) {
    Put("Rat", GameZoneName::Hand);
    for (int32_t taken : {0, 1}) {
        ServerCard& friendly = Put("Wolf", GameZoneName::None, taken);
        // The Wolf has used its attack, so only the Rat is left to decide about.
        friendly.ActionCountThisTurn = 1;
        for (DeckDifficulty difficulty : {Normal, Hard}) {
            EXPECT_EQ(Decide(difficulty), "PLAY Rat");
            // The lane that is still empty: with the Wolf in lane 0 the Rat belongs in 1, and the
            // other way round.
            EXPECT_EQ(Lane, 1 - taken) << ToString(difficulty);
        }
        Match.Move(friendly, GameZoneType::Cemetery);
    }
}

// The Warden has 5 health. The Beetle's 2 attack leaves 3 for the Wolf, so joining the Wolf is
// tempting, but in the other lane nothing stands between the Beetle and the Rival.
TEST_F(ComputerPlayerTest, UsesTheLaneWithoutAGuard) {
    Match.Define({"Warden", "Creature", 3, 2, 5, "Taunt"});
    Match.Define({"Beetle", "Creature", 2, 2, 3});
    Put("Beetle", GameZoneName::Hand);
    for (int32_t guarded : {0, 1}) {
        // Together they could bring down the guard.
        ServerCard& friendly = Put("Wolf", GameZoneName::None, guarded);
        friendly.ActionCountThisTurn = 1;
        ServerCard& guard = Match.Put("Warden", Match.Opponent, GameZoneName::None, guarded);
        EXPECT_EQ(Decide(Hardest), "PLAY Beetle");
        EXPECT_EQ(Lane, 1 - guarded);
        Match.Move(friendly, GameZoneType::Cemetery);
        Match.Move(guard, GameZoneType::Cemetery);
    }
}

// With the opponent at 7 health, finishing the match comes before trading with the Lancer or
// playing the Mammoth, at every difficulty asked.
TEST_F(ComputerPlayerTest, SeesVictory) {
    Put("Wolf");
    ServerCard& bear = Put("Bear", GameZoneName::None, 1);
    Put("Mammoth", GameZoneName::Hand);
    Match.Put("Lancer", Match.Opponent);
    SetHealth(Match.Opponent, 7);
    for (DeckDifficulty difficulty : {Normal, Hard, Hardest})
        EXPECT_EQ(Decide(difficulty), "ATTACK Bear Rival");
    // The guard must fall first, which only the best plan for.
    Match.Put("Viper", Match.Opponent, GameZoneName::None, 1);
    Match.Put("Sentry", Match.Opponent);
    Put("Viper");
    Put("Bear");
    // The first Bear, alone in the right lane, is spent. The win now has to come from the left
    // lane, where the Viper removes the Sentry and leaves the Wolf and the second Bear free to
    // strike the Rival.
    bear.ActionCountThisTurn = 1;
    EXPECT_EQ(Decide(Hardest), "ATTACK Viper Sentry");
}

TEST_F(ComputerPlayerTest, SparesItsStrongestForTheLastBlow) {
    // Five Giants with 6 attack deal exactly the 30 health set below. If one of them struck the
    // guard, only 24 would be left for the Rival.
    Match.Define({"Giant", "Creature", 8, 6, 7});
    for (int32_t lane : {0, 0, 0, 1, 1})
        Put("Giant", GameZoneName::None, lane);
    Put("Wolf");
    // Low enough for the Wolf to bring it down alone. The guard stands in the left lane and blocks
    // the three Giants there until it falls.
    Match.Put("Sentry", Match.Opponent).CurrentHealth = 2;
    SetHealth(Match.Opponent, 30);
    EXPECT_EQ(Decide(Hardest), "ATTACK Wolf Sentry");
}

// What it does with plenty of health, and when the next blow would kill.
TEST_F(ComputerPlayerTest, DefendsItselfWhenItWouldDie) {
    // Heals the avatar on its owner's side by 4, which takes the endangered player from 4 health
    // to 8.
    Match.Define({"Balm", "Action", 2, 0, 0, "", R"({"ActionPlayInformation": [{"EffectGroup": {"Effects": [{
        "CardActions": [{"Selectors": [{"$type": "CardConditionals.Subtype", "SubtypeName": "Avatar"},
                                       {"$type": "CardConditionals.Relationship", "Are": "Friends"}],
            "Action": {"$type": "CardActions.Heal", "HealthGain": {"ConstantValue": 4}}}]}]}}]})"});
    // Each hand holds one card that builds the board and one that protects. In the second case the
    // Wolf and the Balm cost 2 each, so 2 mana pays for only one of them.
    const struct {
        std::vector<const char*> Hand;
        int32_t Mana;
        const char* Safe;
        const char* InDanger;
    } cases[] = {
        {{"Bear", "Sentry"}, 4, "PLAY Bear", "PLAY Sentry"},
        {{"Wolf", "Balm"}, 2, "PLAY Wolf", "PLAY Balm"},
    };
    // Stays for all cases and is the threat that makes 4 health dangerous.
    Match.Put("Bear", Match.Opponent);
    for (auto& [hand, mana, safe, inDanger] : cases) {
        CardList held;
        for (const char* name : hand)
            held.push_back(&Put(name, GameZoneName::Hand));
        Match.Me.SetAttribute(AttributeType::Mana, mana);
        SetHealth(Match.Me, 30);
        EXPECT_EQ(Decide(Hardest), safe);
        SetHealth(Match.Me, 4);
        EXPECT_EQ(Decide(Hardest), inDanger);
        // The hand must be empty again, or the next case would choose among four cards.
        for (ServerCard* card : held)
            Match.Move(*card, GameZoneType::Cemetery);
    }
}

TEST_F(ComputerPlayerTest, TradesWithWhatItsGuardWouldNotStop) {
    Put("Bear");
    ServerCard& guard = Put("Sentry");
    guard.CurrentHealth = 6;
    // The guard only has to stand there. Its attack is used up, so the Bear is the one who acts.
    guard.ActionCountThisTurn = 1;
    Match.Put("Mammoth", Match.Opponent);
    Match.Put("Rat", Match.Opponent);
    SetHealth(Match.Opponent, 15);
    EXPECT_EQ(Decide(Hardest), "ATTACK Bear Rival");
    // At 1 health any blow that gets past the guard ends the match, so removing the Rat now
    // matters more than damage to the Rival.
    SetHealth(Match.Me, 1);
    EXPECT_EQ(Decide(Hardest), "ATTACK Bear Rat");
}

TEST_F(ComputerPlayerTest, StrengthensForThisTurnOnlyWhoCanAttack) {
    // Gives 9 attack to a creature of choice until the end of the turn, so it is wasted on one
    // that can't attack any more.
    Match.Define({"Rage", "Action", 1, 0, 0, "", R"({"ActionPlayInformation": [{"PlayTargetingType": "RequiredTarget",
        "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Subtype"}]}],
        "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.CardRoleType", "Role": "DecisionTarget"}],
            "Action": {"$type": "CardActions.Buff", "Enchantment": {"ExpiresAtEndOfTurn": true,
                "AttributeModifications": [{"AttributeName": "Attack", "Value": 9}]}}}]}]}}]})"});
    ServerCard& wolf = Put("Wolf");
    Put("Rage", GameZoneName::Hand);
    EXPECT_EQ(DecideWithoutAttacks(Hardest), "PLAY Rage Wolf");
    wolf.ActionCountThisTurn = 1;
    EXPECT_EQ(DecideWithoutAttacks(Hardest), "NO_COMMAND");
}

TEST_F(ComputerPlayerTest, PoisonsNobodyTwice) {
    // The weight of 9 makes the card attractive on any target. The computer has to notice by
    // itself that a second mark changes nothing.
    Match.Define({"Poison", "Action", 1, 0, 0, "", R"({"ActionPlayInformation": [{"PlayTargetingType": "RequiredTarget",
        "TargetSelectors": [{"CardConditionalExpressions": [{"$type": "CardConditionals.Subtype"}]}],
        "ActionTargetWeight": {"LocalWeights": [{"WeightToApply": {"ConstantValue": 9}}]},
        "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.CardRoleType", "Role": "DecisionTarget"}],
            "Action": {"$type": "CardActions.Debuff", "Enchantment": {"AttributeModifications": [
                {"AttributeName": "MarkedForDeath", "ModificationType": "Set", "Value": 1}]}}}]}]}}]})"});
    Put("Poison", GameZoneName::Hand);
    ServerCard& bear = Match.Put("Bear", Match.Opponent);
    EXPECT_EQ(Decide(Hardest), "PLAY Poison Bear");
    // Sets the same attribute the Poison would set, as if it had been played. The Bear is still a
    // legal target, only a useless one.
    Match.Enchant(bear, {{Set, AttributeType::MarkedForDeath, 1}});
    EXPECT_EQ(Decide(Hardest), "NO_COMMAND");
    Match.Put("Rat", Match.Opponent);
    Match.Put("Wolf", Match.Opponent);
    EXPECT_EQ(Decide(Hardest), "PLAY Poison Wolf");
}

TEST_F(ComputerPlayerTest, DrawsOnlyAsLongAsItHasCards) {
    // Not valid JSON alone. Its closing brackets also close what the two openings below begin, so
    // one draw effect serves both an action and a summon trigger.
    const std::string draw = R"("EffectGroup": {"Effects": [{"PlayerActions": [{
        "Selectors": [{"$type": "PlayerConditionals.PlayerRoleType"}],
        "Action": {"$type": "PlayerActions.DrawCards"}}]}]}}]})";
    const std::string action = R"({"ActionPlayInformation": [{)" + draw;
    const std::string summon = R"({"TriggeredEffects": [{"TriggerType": "Summon", )" + draw;
    Match.Define({"Insight", "Action", 1, 0, 0, "", action.c_str()});
    Match.Define({"Scout", "Creature", 1, 1, 1, "", summon.c_str()});
    // To draw from an empty deck would lose the match.
    SetHealth(Match.Me, 4);
    Match.Me.SetAttribute(AttributeType::NumRunes, 0);
    for (const char* name : {"Insight", "Scout"}) {
        ServerCard& card = Put(name, GameZoneName::Hand);
        EXPECT_EQ(Decide(Normal), "NO_COMMAND");
        EXPECT_EQ(Decide(Hardest), "NO_COMMAND");
        // A single card in the deck makes the same draw harmless, and the card is played.
        ServerCard& last = Put("Wolf", GameZoneName::Deck);
        EXPECT_EQ(Decide(Hardest), std::string("PLAY ") + name);
        // Empties the deck again, so that the Scout also starts without anything to draw.
        Match.Move(last, GameZoneType::Cemetery);
        Match.Move(card, GameZoneType::Cemetery);
    }
}

TEST_F(ComputerPlayerTest, SavesCreaturesForWhatTheirTextsNeed) {
    // Lets its owner choose a creature from their own cemetery and then gets 2 attack. With no
    // creature there, that part of the text is lost.
    Match.Define({"Scavenger", "Creature", 4, 4, 5, "", R"({"ActionPlayInformation": [{"CustomUiType": "TargetCemetery",
        "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.Subtype"}, {"$type": "CardConditionals.Relationship", "Are": "Friends"},
                          {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Cemetery"]}}],
            "Action": {"$type": "CardActions.PrepareChooseFromGraveyard"}}]}]},
        "CustomUiEffectGroups": [{"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.CardRoleType"}],
            "Action": {"$type": "CardActions.Buff", "Enchantment": {"AttributeModifications": [
                {"AttributeName": "Attack", "Value": 2}]}}}]}]}]}]})"});
    Put("Scavenger", GameZoneName::Hand);
    ServerCard& bear = Put("Bear", GameZoneName::Hand);
    Match.Me.SetAttribute(AttributeType::Mana, 4);
    EXPECT_EQ(Decide(Hardest), "PLAY Bear");
    // To the deck and not to the cemetery, where the Bear would be just what the Scavenger looks
    // for. The creatures of the cases below go there for the same reason.
    Match.Move(bear, GameZoneType::Deck);
    // Waits only where a friendly creature may soon fall, and only without danger.
    const struct {
        int32_t Friends;
        int32_t Enemies;
        int32_t Health;
        const char* Decision;
    } cases[] = {
        {0, 0, 30, "PLAY Scavenger"}, {0, 1, 30, "PLAY Scavenger"}, {1, 0, 30, "PLAY Scavenger"},
        {1, 1, 30, "NO_COMMAND"},     {1, 1, 6, "PLAY Scavenger"},
    };
    for (auto& [friends, enemies, health, decision] : cases) {
        CardList creatures;
        for (int32_t i = 0; i < friends; i++)
            creatures.push_back(&Put("Wolf"));
        for (int32_t i = 0; i < enemies; i++)
            creatures.push_back(&Match.Put("Bear", Match.Opponent));
        SetHealth(Match.Me, health);
        // Attacks are ruled out because a ready Wolf might otherwise strike first and hide whether
        // the Scavenger is held back. At 1 against 1 it waits with 30 health, but not with 6.
        EXPECT_EQ(DecideWithoutAttacks(Hardest), decision) << friends << " against " << enemies;
        EXPECT_EQ(DecideWithoutAttacks(Hard), "PLAY Scavenger");
        for (ServerCard* creature : creatures)
            Match.Move(*creature, GameZoneType::Deck);
    }
    // Now the text has something to find, so there is nothing to wait for.
    Put("Rat", GameZoneName::Cemetery);
    EXPECT_EQ(Decide(Hardest), "PLAY Scavenger");
}

TEST_F(ComputerPlayerTest, SummonsWhereItHelps) {
    // Deals 2 damage to each enemy creature in the lane it is summoned to. Against an empty board
    // that is worth nothing and the Bear is the better play. Against two Wolves in one lane it
    // adds up to 4.
    Match.Define({"Stormcaller", "Creature", 3, 2, 2, "", R"({"TriggeredEffects": [{"TriggerType": "Summon",
        "EffectGroup": {"Effects": [{"CardActions": [{
            "Selectors": [{"$type": "CardConditionals.Subtype"}, {"$type": "CardConditionals.Relationship"},
                          {"$type": "CardConditionals.InSameLane"}],
            "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 2}}}]}]}}]})"});
    Put("Stormcaller", GameZoneName::Hand);
    Put("Bear", GameZoneName::Hand);
    Match.Me.SetAttribute(AttributeType::Mana, 4);
    EXPECT_EQ(Decide(Hardest), "PLAY Bear");
    for (int32_t lane : {0, 1}) {
        const CardList wolves = {&Match.Put("Wolf", Match.Opponent, GameZoneName::None, lane),
                                 &Match.Put("Wolf", Match.Opponent, GameZoneName::None, lane)};
        EXPECT_EQ(Decide(Hardest), "PLAY Stormcaller");
        EXPECT_EQ(Lane, lane);
        for (ServerCard* wolf : wolves)
            Match.Move(*wolf, GameZoneType::Cemetery);
    }
}

TEST_F(ComputerPlayerTest, AttacksLastWithWhomBrokenRunesStrengthen) {
    // Has 4 attack, and 6 once a rune has broken. Against 8 health, striking after the Wolf leaves
    // only 2 for the Wolf to deal. Striking first would leave 4.
    Match.Define({"Climber", "Creature", 3, 4, 4, "", R"({"TriggeredEffects": [{"TriggerType": "WhenCardBreaksRune",
        "EffectGroup": {"Effects": [{"CardActions": [{"Selectors": [{"$type": "CardConditionals.CardRoleType"}],
            "Action": {"$type": "CardActions.Buff", "Enchantment": {"AttributeModifications": [
                {"AttributeName": "Attack", "Value": 2}]}}}]}]}}]})"});
    Put("Climber");
    Put("Wolf");
    // The Wolf's blow breaks the last rune.
    Match.Opponent.SetAttribute(AttributeType::NumRunes, 1);
    SetHealth(Match.Opponent, 8);
    EXPECT_EQ(Decide(Hardest), "ATTACK Wolf Rival");
}

// The order matters in three steps: the Strike alone comes first, an empowered one waits for the
// attack, and a card that reacts to others goes ahead of both.
TEST_F(ComputerPlayerTest, DoesFirstWhatMakesTheRestStronger) {
    constexpr const char* strike = R"({"ActionPlayInformation": [{"EffectGroup": {"Effects": [{"CardActions": [{
        "Selectors": [{"$type": "CardConditionals.Subtype"}, {"$type": "CardConditionals.Relationship"}],
        "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 3}}}]}]}}]})";
    Match.Define({"Strike", "Action", 1, 0, 0, "", strike});
    Match.Define({"Scribe", "Creature", 1, 2, 2, "", R"({"TriggeredEffects": [{"TriggerType": "WhenCardIsPlayed"}]})"});
    ServerCard& wolf = Put("Wolf");
    // The enemies stand in the right lane, so the Wolf in the left one has a free way to the
    // Rival.
    Match.Put("Bear", Match.Opponent, GameZoneName::None, 1);
    Match.Put("Wolf", Match.Opponent, GameZoneName::None, 1);
    ServerCard& action = Put("Strike", GameZoneName::Hand);
    EXPECT_EQ(Decide(Hardest), "PLAY Strike");
    // With Empower the Strike gains from damage dealt to the opponent earlier in the turn, so the
    // Wolf should attack before it is played.
    Match.Enchant(action, {{Add, AttributeType::HasEmpower, 1}});
    EXPECT_EQ(Decide(Hardest), "ATTACK Wolf Rival");
    // No attack is left that could strengthen the Strike, so waiting brings nothing more.
    wolf.ActionCountThisTurn = 1;
    EXPECT_EQ(Decide(Hardest), "PLAY Strike");
    // The trigger has no effect attached. That it reacts to played cards is enough for the Scribe
    // to be expected before the Strike.
    Put("Scribe", GameZoneName::Hand);
    EXPECT_EQ(Decide(Hardest), "PLAY Scribe");
}

TEST_F(ComputerPlayerTest, ChoosesAmongTheCardsThatAreLeft) {
    TriggeredEffect drawOne;
    drawOne.CustomUiType = CustomCardUiType::DrawOne;
    // Three groups but only two cards on offer, so index 2 would point at a card that is no longer
    // there. The expected 1 is the Bear, counted from zero.
    drawOne.CustomUiEffectGroups.resize(3);
    CcgRpc::CardCommandList offer;
    CcgRpc::CardCommandState& choice = *offer.add_valid_commands();
    choice.set_valid_card_command_mask(static_cast<int32_t>(CardCommand::EffectGroupChoice));
    for (const char* name : {"Rat", "Bear"})
        choice.add_display_cards()->set_card_id(Match.Configuration->FindCardByName(name)->ResourceId.Id);
    const TriggerContext asking{.TriggeredEffect = &drawOne};
    constexpr bool MayAttack = false;
    // Several seeds, so that a lucky random pick can't pass for a choice.
    for (int32_t seed = 1; seed <= 5; seed++) {
        ComputerPlayer computer(AiAttention::For(Hardest), seed);
        EXPECT_EQ(computer.Decide(Match.State(), Match.Me, offer, &asking, MayAttack).custom_choice(), 1);
    }
}

TEST(ComputerPlayers, PlayBetterTheLessTheyOverlook) {
    GameManager::Instance().InitializeForSim();
    // Counts how often the first seat wins. Which side it sits on changes from one match to the
    // next, so neither beginning nor a better deck favours it for long.
    auto countVictories = [](const ContentMatch::Seat& best, const ContentMatch::Seat& other, int32_t matches) {
        int32_t victories = 0;
        for (int32_t seed = 1; seed <= matches; seed++) {
            // They change decks, too.
            const bool isAnn = seed % 2 == 0;
            // Halving the seed pairs the matches: 2 and 3 both play with seed 1, once with the
            // best as Ann and once on the other side.
            ContentMatch played(seed / 2, isAnn ? best : other, isAnn ? other : best);
            while (!played.Match.IsGameOver())
                played.Step();
            for (const PlayerState* player : played.Match.Players)
                victories += player->NetId == played.Match.WinnerId && (player->Name == "Ann") == isAnn;
        }
        return victories;
    };
    // At least 18 of 20 must be won here. The two closer pairings below need more matches and a
    // lower bar, 61 of 120 and 131 of 240, since luck weighs more between similar players.
    EXPECT_GT(countVictories({PlayerType::AiOpponent, Normal}, {PlayerType::Normal}, 20), 17);
    EXPECT_GT(countVictories({PlayerType::AiOpponent, Hardest}, {PlayerType::AiOpponent, Normal}, 120), 60);
    AiAttention leftOnly = AiAttention::For(Hardest);
    // Differs from the best in this one point, so the result shows what using the right lane is
    // worth.
    leftOnly.UsesRightLane = false;
    EXPECT_GT(countVictories({PlayerType::AiOpponent, Hardest}, {PlayerType::AiOpponent, Hardest, leftOnly}, 240), 130);
}

}  // namespace
