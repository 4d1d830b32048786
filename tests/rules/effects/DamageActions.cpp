/*
 * Strikes or heals cards with the Damage, DistributeDamageRandomly, Fight and Drain actions and
 * checks the health that is left, the events raised and the items recorded. Events and items are
 * compared as text in the order in which they came, so the expected strings fix the order of steps
 * as well as the results. Tests define cards of their own where keywords matter; of the others,
 * the Wolf is a 3/2, the Bear a 4/5 and the Troll a 3/7.
 */
#include "rules/effects/cards/DamageActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

TEST(Damage, DependsOnWhoStrikesWhom) {
    const struct {
        const char* Attacker;
        // Keywords of the Dummy, which has 9 health. Percentages round a half up: 3 at 50 percent
        // is 1.5 and costs 2, 3 at 150 percent is 4.5 and costs 5.
        const char* Target;
        // Twelve is more than the Dummy has: its health stops at 0, and only Breakthrough carries
        // the 3 left over to the hero. A negative amount must neither heal nor raise an event.
        int32_t Amount;
        // The target's health, that of my hero and that of the other.
        const char* Health;
        // DealsDamage tells the full 12 even where Breakthrough leaves 9 for the Dummy to take.
        // The hero's share follows as a blow of its own, and Drain heals last, once for both.
        const char* Events;
    } rows[] = {
        {"", "", 3, "6 10 30", "DealsDamage:Fighter,Dummy=3 TakesDamage:Dummy,Fighter=3"},
        {"", "", 12, "0 10 30",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=12 TakesDamage:Dummy,Fighter=12"},
        {"", "", -1, "9 10 30", ""},
        {"", "Immune", 3, "9 10 30", ""},
        {"", "PercentDamageTaken 50", 3, "7 10 30", "DealsDamage:Fighter,Dummy=2 TakesDamage:Dummy,Fighter=2"},
        {"", "PercentDamageTaken 150", 3, "4 10 30", "DealsDamage:Fighter,Dummy=5 TakesDamage:Dummy,Fighter=5"},
        {"", "DoubleDamageFromRatkins", 3, "3 10 30", "DealsDamage:Fighter,Dummy=6 TakesDamage:Dummy,Fighter=6"},
        {"", "Ward", 3, "9 10 30", "BreaksWard:Fighter,Dummy WardIsBroken:Dummy,Fighter"},
        {"ImmuneToEnemyKeywords", "Ward", 3, "6 10 30", "DealsDamage:Fighter,Dummy=3 TakesDamage:Dummy,Fighter=3"},
        {"Deathtouch", "", 3, "dead 6 10 30",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=3 TakesDamage:Dummy,Fighter=3"},
        {"Deathtouch", "ImmuneToLethal", 3, "6 10 30", "DealsDamage:Fighter,Dummy=3 TakesDamage:Dummy,Fighter=3"},
        {"Deathtouch", "ImmuneToEnemyKeywords", 3, "6 10 30",
         "DealsDamage:Fighter,Dummy=3 TakesDamage:Dummy,Fighter=3"},
        // The creature took 9 of it, the hero 3.
        {"Breakthrough", "", 12, "0 10 27",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=12 TakesDamage:Dummy,Fighter=9 "
         "Pilfer:Fighter=3 DealsDamage:Fighter,Rival=3 TakesDamage:Rival,Fighter=3"},
        {"Breakthrough", "ImmuneToEnemyKeywords", 12, "0 10 30",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=12 TakesDamage:Dummy,Fighter=12"},
        {"Drain", "", 12, "0 22 30",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=12 TakesDamage:Dummy,Fighter=12 "
         "IsHealed:Fighter,Hero=12 Drains:Fighter,Hero=12"},
        {"Drain", "Ward", 3, "9 10 30", "BreaksWard:Fighter,Dummy WardIsBroken:Dummy,Fighter"},
        {"Drain, Breakthrough", "", 12, "0 22 27",
         "Slay:Fighter,Dummy Slays:Fighter,Dummy DealsDamage:Fighter,Dummy=12 TakesDamage:Dummy,Fighter=9 "
         "Pilfer:Fighter=3 DealsDamage:Fighter,Rival=3 TakesDamage:Rival,Fighter=3 "
         "IsHealed:Fighter,Hero=12 Drains:Fighter,Hero=12"},
    };
    for (const auto& [attacker, target, amount, health, events] : rows) {
        TestMatch match;
        EventListener listener(match, {WhenCardSlays, WhenCardDealsDamage, WhenCardTakesDamage, WhenCardBreaksWard,
                                       WhenCardWardIsBroken, WhenCardIsHealed, WhenCardDrains});
        // The subtype is what DoubleDamageFromRatkins looks for, turning 3 into 6.
        Card& fighter = match.Define({"Fighter", "Creature", 1, 1, 1, attacker, R"({"Subtypes": ["Ratkin"]})"});
        // Slay and Pilfer are heard at the Fighter's own definition, the other events through the
        // list above, which is why a kill shows up as both Slay and Slays.
        listener.ListenAt(fighter, Slay);
        listener.ListenAt(fighter, Pilfer);
        match.Define({"Dummy", "Creature", 1, 1, 9, target});
        ServerCard& dummy = match.Put("Dummy", match.Opponent);
        match.Hero(match.Me).CurrentHealth = 10;

        match.Run(&match.Put("Fighter"), {&dummy}, "Damage",
                  "'HealthLoss': {'MinValue': -9, 'ConstantValue': " + std::to_string(amount) + "}");
        // Death by keyword is a mark apart from health. A Dummy struck down to 0 has no mark at
        // this point, one hit by Deathtouch has it with 6 health left.
        std::string outcome = dummy.MarkedForDeath ? "dead " : "";
        for (const ServerCard* card : {&dummy, &match.Hero(match.Me), &match.Hero(match.Opponent)})
            outcome += std::to_string(card->CurrentHealth) + (card == &match.Hero(match.Opponent) ? "" : " ");
        const std::string row = std::string(attacker) + " against " + target;
        EXPECT_EQ(outcome, health) << row;
        EXPECT_EQ(listener.Heard(), events) << row;
    }
}

TEST(Damage, DrainsOnlyWhatDoesHarm) {
    TestMatch match;
    match.Define({"Fiend", "Creature", 1, 1, 1, "Drain, Breakthrough"});
    match.Hero(match.Me).CurrentHealth = 10;
    // The Wolf takes 2 of the 5, and the other 3 break through to an immune hero. Just the 2 are
    // drained, which makes 12 of 10.
    match.Enchant(match.Hero(match.Opponent), {{EnchantmentAttributeModificationType::Set, AttributeType::Immune, 1}});
    ServerCard& fiend = match.Put("Fiend");
    match.Run(&fiend, {&match.Put("Wolf", match.Opponent)}, "Damage", "'HealthLoss': {'ConstantValue': 5}");
    EXPECT_EQ(match.Hero(match.Me).CurrentHealth, 12);

    // On the other player's turn nothing is drained.
    match.Me.IsMyTurn = false;
    match.Run(&fiend, {&match.Put("Bear", match.Opponent)}, "Damage", "'HealthLoss': {'ConstantValue': 5}");
    EXPECT_EQ(match.Hero(match.Me).CurrentHealth, 12);
}

TEST(Damage, FollowsLinksToWhomeverTakesIt) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    auto hit = [&] { match.Run(nullptr, {&wolf}, "Damage", "'HealthLoss': {'ConstantValue': 1}"); };
    // The link starts at the card that takes the blow and points to the one that it protects.
    bear.CreateLink(&wolf, LinkType::DamageRedirection);
    hit();
    EXPECT_EQ(match.Board(), "Wolf 3/2, Bear 4/4 | -");
    EXPECT_EQ(match.History(), "DAMAGE:Bear");

    // Now each card passes its damage on to the other. The search has to notice that it is back at
    // the Wolf and stop there, which costs the Wolf 1 of its 2 health.
    wolf.CreateLink(&bear, LinkType::DamageRedirection);
    hit();
    EXPECT_EQ(match.Board(), "Wolf 3/1, Bear 4/4 | -") << "a loop ends where it began";

    // A link to an id that no card has must leave the damage with the Wolf instead of losing it or
    // failing.
    wolf.LinkedCards.front().LinkedToNetId = CardNetUid(999);
    hit();
    EXPECT_EQ(match.Board(), "Wolf 3/0, Bear 4/4 | -") << "the other card is gone";
}

// The Bear is struck twice, once as a target and once in place of the Wolf, which stays unhurt.
// The second blow falls on a card already at 0 and must not set off Slay again.
TEST(Damage, SlaysTheSameCardOnlyOnce) {
    TestMatch match;
    EventListener listener(match, {});
    listener.ListenAt(*match.Configuration->FindCardByName("Troll"), Slay);
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    bear.CreateLink(&wolf, LinkType::DamageRedirection);
    match.Run(&match.Put("Troll"), {&bear, &wolf}, "Damage", "'HealthLoss': {'ConstantValue': 9}");
    EXPECT_EQ(listener.Heard(), "Slay:Troll,Bear");
    EXPECT_EQ(match.Board(), "Wolf 3/2, Bear 4/0, Troll 3/7 | -");
}

TEST(Damage, IsRemembered) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", Zone::CreatureBoard, 1);
    ServerCard& bear = match.Put("Bear", match.Opponent);
    // The damage of 2 is exactly this number and leaves the Bear 3 health, so the mark comes from
    // the attribute and not from running out of health.
    bear.SetRareAttribute(RareAttributeType::TimidColossusCondition, 2);
    match.Run(&wolf, {&bear, &match.Hero(match.Me)}, "Damage", "'HealthLoss': {'ConstantValue': 2}");
    EXPECT_EQ(bear.QueryTurnJournalCount(CardJournal::WasDamagedFromRightLane), 1);
    EXPECT_EQ(wolf.QueryTurnJournalCount(CardJournal::DamagedOwner), 1);
    EXPECT_TRUE(bear.MarkedForDeath) << "it dies of just that much";

    match.Run(&match.Put("Wolf"), {&match.Hero(match.Opponent)}, "Damage", "'HealthLoss': {'ConstantValue': 2}");
    // This Wolf lies in the left lane and is gathered ahead of the first one, which lies in the
    // right lane.
    const ServerCard& other = *match.Cards.GatherCardsInZone(match.Me.NetId, Zone::CreatureBoard).front();
    EXPECT_EQ(other.QueryTurnJournalCount(CardJournal::DamagedOpponent), 1);
    EXPECT_EQ(match.Hero(match.Opponent).QueryTurnJournalCount(CardJournal::WasDamagedFromLeftLane), 1);
}

TEST(Damage, ShowsAllTargetsAtOnceUnlessToldOtherwise) {
    for (bool separate : {false, true}) {
        TestMatch match;
        match.Run(
            &match.Put("Wolf"), {&match.Put("Bear"), &match.Put("Troll")}, "Damage",
            std::string("'HealthLoss': {'ConstantValue': 1}, 'SeparateLogMessages': ") + (separate ? "true" : "false"));
        EXPECT_EQ(match.History(), separate ? "DAMAGE:Bear DAMAGE:Troll" : "DAMAGE:Bear,Troll");
    }
}

TEST(Damage, ComesFromTheCardThatContentNames) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll", match.Opponent);
    ServerCard& sword = match.Put("Sword");
    sword.SetItemTarget(bear, match.Cards);
    // The cases strike the same Troll one after the other, whose 7 health outlasts 4 blows of 1.
    const std::pair<const char*, ServerCard*> cases[] = {
        {"'HealthLoss': {'ConstantValue': 1}", &sword},
        {"'HealthLoss': {'ConstantValue': 1}, 'UseItemWielderAsDamageSource': true", &bear},
        {"'HealthLoss': {'ConstantValue': 1}, 'DamageSource': 'DecisionTarget'", &troll},
        // Nobody did it, so that the item stands in.
        {"'HealthLoss': {'ConstantValue': 1}, 'DamageSource': 'EventTarget'", &sword},
    };
    for (const auto& [fields, source] : cases) {
        match.Run(&sword, {&troll}, "Damage", fields);
        EXPECT_EQ(troll.LastDamagedByCard, source) << fields;
    }
}

TEST(DistributeDamageRandomly, SparesTheDying) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    // The Wolf can take 2 of the 4 points. The rest has nobody to go to and is dropped, and one
    // damage item covers all that was dealt.
    match.Run(nullptr, {&wolf}, "DistributeDamageRandomly", "'TotalDamage': {'ConstantValue': 4}");
    EXPECT_EQ(match.History(), "DAMAGE:Wolf LOG_CARD_DEATH:Wolf");

    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll");
    // The Wolf is still at 0 and gets nothing, so the other two share all 6.
    match.Run(nullptr, {&wolf, &bear, &troll}, "DistributeDamageRandomly", "'TotalDamage': {'ConstantValue': 6}");
    EXPECT_EQ(bear.CurrentHealth + troll.CurrentHealth, 5 + 7 - 6);
    EXPECT_LT(bear.CurrentHealth, 5);
    EXPECT_LT(troll.CurrentHealth, 7);

    // Whom the first point has brought back may take the next one.
    match.Define({"Leech", "Creature", 1, 1, 1, "Drain"});
    ServerCard& leech = match.Put("Leech");
    // At 0 the hero is passed over and the first point kills the Rat. Drain lifts the hero to 1,
    // which makes it the one target left for the second point.
    match.Hero(match.Me).CurrentHealth = 0;
    match.Run(&leech, {&match.Hero(match.Me), &match.Put("Rat", match.Opponent)}, "DistributeDamageRandomly",
              "'TotalDamage': {'ConstantValue': 2}");
    EXPECT_EQ(match.Hero(match.Me).LastDamagedByCard, &leech);
}

TEST(DistributeDamageRandomly, TellsTheHealthAnewAfterTheRecordOfABrokenWard) {
    TestMatch match;
    match.Define({"Dummy", "Creature", 1, 1, 9, "Ward"});
    match.Run(nullptr, {&match.Put("Dummy")}, "DistributeDamageRandomly", "'TotalDamage': {'ConstantValue': 2}");
    // The first point breaks the Ward and the second costs health, but both share one damage item.
    // The card is then listed again after the item of the ward.
    EXPECT_EQ(match.History(), "DAMAGE:Dummy ENCHANTMENTS_EXPIRED:Dummy ENCHANTMENTS_EXPIRED:Dummy");
}

TEST(Fight, StrikesAndIsStruckBack) {
    const struct {
        // The last two numbers are attack and health. In the first row D falls from 2 to 0 and A
        // from 5 to 2: without FirstStrike even the dying strike back.
        TestCard Attacker, Defender;
        const char* Mine;
        const char* Theirs;
        // Tells who strikes when. Whoever FirstStrike kills deals no blow, but a survivor does,
        // like the D that has 1 health left. If both have it the attacker goes first, and an
        // attack of 0 leaves no item.
        const char* History;
    } rows[] = {
        {{"A", "Creature", 1, 4, 5},
         {"D", "Creature", 1, 3, 2},
         "A 4/2 | -",
         "D 3/0 | -",
         "DAMAGE:D LOG_CARD_DEATH:D DAMAGE:A"},
        {{"A", "Creature", 1, 4, 5, "FirstStrike"},
         {"D", "Creature", 1, 3, 2},
         "A 4/5 | -",
         "D 3/0 | -",
         "DAMAGE:D LOG_CARD_DEATH:D"},
        {{"A", "Creature", 1, 1, 5, "FirstStrike"},
         {"D", "Creature", 1, 3, 2},
         "A 1/2 | -",
         "D 3/1 | -",
         "DAMAGE:D DAMAGE:A"},
        {{"A", "Creature", 1, 4, 3},
         {"D", "Creature", 1, 3, 2, "FirstStrike"},
         "A 4/0 | -",
         "D 3/2 | -",
         "DAMAGE:A LOG_CARD_DEATH:A"},
        {{"A", "Creature", 1, 4, 3, "FirstStrike"},
         {"D", "Creature", 1, 3, 9, "FirstStrike"},
         "A 4/0 | -",
         "D 3/5 | -",
         "DAMAGE:D DAMAGE:A LOG_CARD_DEATH:A"},
        {{"A", "Creature", 1, 4, 5},
         {"D", "Creature", 1, 3, 9, "CannotCounterattack"},
         "A 4/5 | -",
         "D 3/5 | -",
         "DAMAGE:D"},
        {{"A", "Creature", 1, 0, 5}, {"D", "Creature", 1, 3, 9}, "A 0/2 | -", "D 3/9 | -", "DAMAGE:A"},
        // Only attackers break through.
        {{"A", "Creature", 1, 4, 1},
         {"D", "Creature", 1, 3, 9, "Breakthrough"},
         "A 4/0 | -",
         "D 3/5 | -",
         "DAMAGE:D DAMAGE:A LOG_CARD_DEATH:A"},
        {{"A", "Creature", 1, 4, 5, "Breakthrough"},
         {"D", "Creature", 1, 3, 2},
         "A 4/2 | -",
         "D 3/0 | -",
         "DAMAGE:D LOG_CARD_DEATH:D DAMAGE:Rival DAMAGE:A"},
    };
    for (const auto& [attacker, defender, mine, theirs, history] : rows) {
        TestMatch match;
        match.Define(attacker);
        match.Define(defender);
        match.Run(&match.Put("A"), {&match.Put("D", match.Opponent)}, "Fight",
                  "'InciterSelectors': [{'$type': 'CardConditionals.CardRoleType'}]");
        EXPECT_EQ(match.Board(), mine) << history;
        EXPECT_EQ(match.Board(match.Opponent), theirs) << history;
        EXPECT_EQ(match.History(), history);
    }
}

TEST(Fight, EndsWhatLastsThatLong) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll", match.Opponent);
    // Gives a point of attack that ends when the chosen flag says. The flag comes as a pointer to
    // a member, so that one helper serves both kinds.
    auto strengthen = [&](ServerCard& card, bool Enchantment::* expires) {
        auto strength = Make<Enchantment>();
        strength->AttributeModifications = {{EnchantmentAttributeModificationType::Add, AttributeType::Attack, 1}};
        (*strength).*expires = true;
        card.AddEnchantmentWithSorting(OneStack(strength, card));
        card.RecalculateEnchantments();
    };
    for (ServerCard* card : {&bear, &troll})
        strengthen(*card, &Enchantment::ExpiresAtEndOfFight);
    // Gone before the Troll strikes back.
    strengthen(troll, &Enchantment::ExpiresOnIncomingDamage);
    // The Bear strikes with 4 + 1 = 5 and leaves the Troll 2 of 7. The Troll has lost one of its
    // two extra points by then and strikes with 4, leaving the Bear 1 of 5. Afterwards both show
    // their own attack again.
    CardActions::Fight::StaticExecute(match.State(), bear, OneCard(&troll), -1);
    EXPECT_EQ(match.Board(), "Bear 4/1 | -");
    EXPECT_EQ(match.Board(match.Opponent), "Troll 3/2 | -");
}

TEST(Fight, DefenderMayHitBackOnceABlowHasFreedIt) {
    TestMatch match;
    ServerCard& troll = match.Put("Troll", match.Opponent);
    auto spell = Make<Enchantment>();
    spell->AttributeModifications = {
        {EnchantmentAttributeModificationType::Set, AttributeType::CannotCounterattack, 1}};
    // The blow itself lifts the ban, so whether the Troll may strike back has to be asked after
    // the Bear has struck. Its 3 then take the Bear from 5 to 2.
    spell->ExpiresOnIncomingDamage = true;
    troll.AddEnchantmentWithSorting(OneStack(spell, troll));
    troll.RecalculateEnchantments();
    CardActions::Fight::StaticExecute(match.State(), match.Put("Bear"), OneCard(&troll), -1);
    EXPECT_EQ(match.Board(), "Bear 4/2 | -");
}

TEST(Fight, ItemsNameWhoStruck) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll", match.Opponent);
    CardActions::Fight::StaticExecute(match.State(), bear, OneCard(&troll), 77);
    const CcgRpc::HistoryQueue history = match.NewItems();
    // The items are read by index below, so the test has to stop if one is missing. They are the
    // fight, the Bear's blow with 7 - 4 = 3 left and the Troll's with 5 - 3 = 2 left.
    ASSERT_EQ(history.queue_size(), 3);
    EXPECT_EQ(history.queue(0).type(), CcgRpc::ACTION_FIGHT);
    EXPECT_EQ(history.queue(0).asset_hash(), 77);
    EXPECT_EQ(history.queue(0).target_card_net_uid(), troll.NetUid.Id);
    EXPECT_EQ(history.queue(1).actor_card_net_uid(), bear.NetUid.Id);
    EXPECT_EQ(history.queue(1).affected_cards_array(0).current_health(), 3);
    EXPECT_EQ(history.queue(2).actor_card_net_uid(), troll.NetUid.Id);
    EXPECT_EQ(history.queue(2).affected_cards_array(0).current_health(), 2);
}

TEST(Drain, HealsWhoIsHurtAndTellsFromWhomItFlows) {
    TestMatch match;
    EventListener listener(match, {WhenCardIsHealed, WhenCardDrains});
    ServerCard& leech = match.Put("Leech");
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll");
    // Healing needs a wound to count. The Bear goes from 1 to 3, while the Troll at its full 7
    // brings neither healing nor an event.
    bear.CurrentHealth = 1;
    match.Run(&leech, {&bear, &troll}, "Drain",
              "'HealthGain': {'ConstantValue': 2}, 'DrainFromSelector': [{'$type': 'CardConditionals.CardRoleType'}]");
    EXPECT_EQ(match.Board(), "Leech 2/3, Bear 4/3, Troll 3/7 | -");
    EXPECT_EQ(listener.Heard(), "IsHealed:Leech,Bear=2 Drains:Leech,Bear=2");
    const CcgRpc::HistoryQueue history = match.NewItems();
    ASSERT_EQ(history.queue_size(), 1) << "nothing is shown for the healthy Troll";
    EXPECT_EQ(history.queue(0).type(), CcgRpc::ACTION_DRAIN);
    EXPECT_EQ(history.queue(0).affected_cards_array(0).card_net_uid(), bear.NetUid.Id);
    // The card that is drained from goes in the target field, whereas the healed one is listed as
    // affected.
    EXPECT_EQ(history.queue(0).target_card_net_uid(), leech.NetUid.Id);
}

}  // namespace
