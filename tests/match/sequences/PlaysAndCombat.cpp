/*
 * Plays cards and fights battles by sending decisions, and checks that the board ends up without
 * differences. The fixture runs its tests twice, with the card effects and with their definitions
 * emptied, so that no result depends on an effect being there. Do is the common path: it sends a
 * decision, waits until the player is asked again, compares, and answers how long that took. Play
 * puts a fresh card in front of it, while PlayAndPick goes through a BoardPlayer for creatures
 * that ask for a target after landing. The Blows tests stand apart and watch single attacks step
 * by step for their length and for projectiles.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

using Side = PlayerControllerType;
using enum GameZoneName;
using testing::IsEmpty;

namespace {

// The parameter tells whether there are effects; without them the board must come out the same.
class PlaysAndCombat : public testing::TestWithParam<bool> {
protected:
    void SetUp() override {
        ASSERT_TRUE(table.Begin({.Deck = "kindle", .OpponentDeck = "old_stump"}));
        ASSERT_TRUE(table.PlayToTurn(1));
        if (GetParam())
            return;
        for (const auto& definition : GameManager::Instance().Config->CardFxDefinitions) {
            // Copied first because the assignment below resets the whole definition in place, its
            // name included.
            std::string name = definition->Name;
            // Draws complain of a missing effect.
            if (name == "card_draw_player")
                continue;
            *definition = CardFxDefinition();
            definition->Name = name;
        }
    }

    // The mana is filled up again for each card, so a test can play a long row of them within one
    // turn.
    Ref<Card3D> Give(const std::string& name) {
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        return table.Give(name);
    }

    // What is left out means none: an empty reference is sent as uid 0, and a lane of -1 stands
    // for no lane.
    struct Aim {
        Ref<Card3D> Target = {};
        Ref<Card3D> Bearer = {};
        int Lane = -1;
        CcgRpc::BoardLaneTarget OnLane = {};
    };
    // Answers the seconds until the player may go on.
    double Do(const std::string& picture, CcgRpc::DecisionType type, Ref<Card3D> card, Aim aim, double seconds = 1.2) {
        CcgRpc::Decision decision;
        decision.set_type(type);
        decision.set_actor_card_net_uid(card->NetUid().Id);
        decision.set_target_card_net_uid(aim.Target ? aim.Target->NetUid().Id : 0);
        decision.set_equip_card_net_uid(aim.Bearer ? aim.Bearer->NetUid().Id : 0);
        decision.set_lane_target(aim.OnLane);
        // A card that is aimed at a whole lane gets neither index. Otherwise lanes 0 and 1 both
        // give position 0, the first place, while -1 gives -1 for lane and position alike.
        if (type == CcgRpc::PLAY && !aim.OnLane) {
            decision.set_lane_index(aim.Lane);
            decision.set_position_index(std::min(aim.Lane, 0));
        }
        double start = GameTime::ExactNow();
        table.Decide(decision);
        // The strip is taken within the measured time. Callers that check the answer keep its
        // length below their limit, as 0.6 against 1.2 seconds.
        if (GetParam())
            table.TakeStrip(picture, seconds);
        EXPECT_TRUE(table.UntilAsked()) << picture;
        double taken = GameTime::ExactNow() - start;
        EXPECT_THAT(table.Differences(), IsEmpty()) << picture;
        return taken;
    }
    double Play(const std::string& name, Aim aim, double seconds = 1.2) {
        Ref<Card3D> card = Give(name);
        // Kept apart from the card, which may have changed or gone by the time the hand is
        // searched for it.
        int32_t netUid = card->NetUid().Id;
        double taken = Do("Play_" + name, CcgRpc::PLAY, card, aim, seconds);
        // A refused card would stay in the hand on both sides, and then there would be no
        // differences to find. This check tells a refusal from a play that worked.
        EXPECT_FALSE(table.Board().FindLane(Hand, Side::Player)->ContainsCard(netUid)) << name << " was refused";
        return taken;
    }
    // A creature that asks for its target once it has landed.
    void PlayAndPick(const std::string& name, Ref<Card3D> target) {
        Ref<Card3D> card = Give(name);
        BoardPlayer player(table);
        player.Play(card, CcgRpc::MY_RIGHT_LANE);
        // The target is not part of the play. The creature goes to its lane first, and the choice
        // answers the question it asks there.
        player.Pick(target);
        EXPECT_TRUE(player.UntilAsked());
        EXPECT_THAT(table.Differences(), IsEmpty()) << name;
    }

    TestTable table{{.IsTester = true}};
};

}  // namespace

TEST_P(PlaysAndCombat, ACreatureLandsAndLaterTradesBlowsInAboutASecondEach) {
    // With effects the strip covers the first 0.6 seconds, and the landing has to be over within
    // twice that.
    EXPECT_LT(Play("coal_scrapper", {.Lane = 0}, 0.6), 1.2);
    ASSERT_EQ(table.Cards(CreatureBoard).size(), 1u);
    Ref<Card3D> scrapper = table.Cards(CreatureBoard).front(), golem = table.Put("vellum_golem", Side::Player, 1);
    // Both creatures came in the first turn and attack in the second.
    ASSERT_TRUE(table.PlayToTurn(2));

    Ref<Card3D> avatar = table.Board().FindAvatar(Side::Opponent);
    // Taken before the blow, so that the expected loss is exactly the golem's attack and not just
    // some damage.
    int32_t health = avatar->ClientCard->CurrentHealth;
    EXPECT_LT(Do("AttackAvatar", CcgRpc::ATTACK, golem, {.Target = avatar}, 0.9), 1.4);
    EXPECT_EQ(avatar->ClientCard->CurrentHealth, health - golem->ClientCard->GetAttributeValue(AttributeType::Attack));
    EXPECT_FALSE(golem->Attacking);

    // It dies on its way home, and has a last gasp.
    Do("AttackAndDie", CcgRpc::ATTACK, scrapper, {.Target = table.Put("old_stump", Side::Opponent)}, 1.5);
}

TEST_P(PlaysAndCombat, ActionsChangeTheirTargets) {
    // The two creatures serve the whole test, so each card meets them as the earlier ones left
    // them. Adding a card or changing the order can alter or kill the target of a later one.
    Ref<Card3D> golem = table.Put("vellum_golem"), stump = table.Put("old_stump", Side::Opponent);
    Play("shared_soil", {.Target = golem}, 1.8);
    Play("kindle", {.Target = golem});
    Play("hammer_toss", {.Target = stump}, 1.5);
    Play("spilled_ink", {.Target = stump});
    Play("blot", {.Target = stump});
    Play("toads_blessing", {.Target = stump});
    Play("mirror_pool", {.Target = golem}, 1.8);
    Play("low_tide", {.Target = golem});
}

TEST_P(PlaysAndCombat, ActionsHitSeveralCreatures) {
    for (const char* name : {"old_stump", "mound_mother", "vellum_golem"})
        table.Put(name, Side::Opponent);
    Play("kitchen_fire", {.OnLane = CcgRpc::OTHER_LEFT_LANE}, 1.5);
    Play("hailstones", {}, 2.4);
    Play("rolling_thunder", {}, 2.4);
    // The toad enters only now and in the other lane, so the sweeping cards before it cannot have
    // touched it.
    Play("last_rites", {.Target = table.Put("ferry_toad", Side::Opponent, 1)}, 1.5);
}

TEST_P(PlaysAndCombat, ItemsSupportsAndNewCardsArrive) {
    Ref<Card3D> bearer = table.Put("ferry_toad");
    // Items are played in two ways here: on a bearer that is named, and on a lane without naming a
    // creature.
    Play("lantern_shield", {.Bearer = bearer}, 0.9);
    Play("militia_spear", {.OnLane = CcgRpc::MY_RIGHT_LANE});
    PlayAndPick("copycat_tailor", bearer);
    Play("weather_glass", {.Lane = 0}, 0.7);
    Play("echo_choir", {}, 1.5);
    Play("harvest_fair", {}, 3);
    Play("costume_trunk", {}, 1.5);
    EXPECT_THAT(table.Board().Piles.ItemBoard, IsEmpty()) << "they have gone with their bearers";
}

TEST_P(PlaysAndCombat, CardsAreRevealedConsumedAndGilded) {
    Play("keyhole", {}, 4);
    Play("town_crier", {.Lane = 0}, 2);
    // One revealed card is enough, since the test does not say which card of the opponent's hand
    // it must be.
    EXPECT_TRUE(std::ranges::any_of(table.Cards(Hand, Side::Opponent), &Card3D::IsRevealed, &Ref<Card3D>::Get));
    Play("gilder", {.Lane = 0}, 3);
    EXPECT_TRUE(table.Cards(Hand).at(0)->ClientCard->Premium);

    // She draws it, because it is an action.
    table.PutOnDeck("kindle");
    Play("tea_leaf_reader", {.Lane = 0}, 2.4);

    // Puts a creature of the player's own into the discard pile, so that the glutton surely finds
    // something to consume.
    table.Kill(table.Put("barrow_beetle"));
    // Counted after the kill and before the play: the pile must then be exactly one shorter.
    const size_t discarded = table.Board().Piles.PlayerGraveyard.size();
    Play("grave_glutton", {.Lane = 1}, 2);
    EXPECT_EQ(table.Board().Piles.PlayerGraveyard.size(), discarded - 1);
}

TEST_P(PlaysAndCombat, ALinkMovesWithItsNextUse) {
    for (const char* name : {"sworn_shield", "ferry_toad", "vellum_golem"})
        table.Put(name);
    // In turn 2 the shield guards the toad, in turn 3 the golem. After the second use the toad
    // must have lost its link, and the shield must still have one and not two.
    for (int turn : {2, 3}) {
        ASSERT_TRUE(table.PlayToTurn(turn));
        const auto lane = table.Cards(CreatureBoard);
        auto named = [&](const char* name) {
            // The result is used without a look at the end of the lane, so name only creatures
            // that lie there.
            return *std::ranges::find_if(
                lane, [&](const auto& card) { return card->ClientCard->BaseCard->ResourceId.UniqueName == name; });
        };
        Ref<Card3D> guarded = named(turn == 2 ? "ferry_toad" : "vellum_golem");
        Do("Link", CcgRpc::ACTIVATE, named("sworn_shield"), {.Target = guarded});
        EXPECT_EQ(named("sworn_shield")->ClientCard->Links.size(), 1u);
        for (const char* name : {"ferry_toad", "vellum_golem"}) {
            const ClientCard& card = *named(name)->ClientCard;
            EXPECT_EQ(card.Links.size(), named(name) == guarded ? 1u : 0u) << name;
            EXPECT_EQ(card.HistoryHangers.size(), card.Links.size()) << "what the help beside " << name << " tells";
        }
    }
}

// The host names both cards, and only the other must go.
TEST_P(PlaysAndCombat, ACreatureThatBanishesAnotherStaysAsItIs) {
    // PlayAndPick compares the board afterwards, which covers the catcher itself. The mother
    // leaves a beetle when she dies, so an empty lane also shows that she was not simply killed.
    PlayAndPick("bird_catcher", table.Put("mound_mother", Side::Opponent));
    EXPECT_THAT(table.Cards(CreatureBoard, Side::Opponent), IsEmpty());
}

// The suite has no prefix, and the parameter gives the ending, as in
// "ActionsChangeTheirTargets/WithEffects".
INSTANTIATE_TEST_SUITE_P(, PlaysAndCombat, testing::Bool(),
                         [](const auto& info) { return info.param ? "WithEffects" : "WithoutEffects"; });

// The strike itself shows where the damage comes from. What breaks through flies on.
TEST(Blows, ShootNothingAndAreSoonOver) {
    // An empty target stands for the opponent's avatar. The time limit counts from the decision
    // until the player is asked again.
    struct Blow {
        const char* Attacker;
        const char* Target;
        double LongestSeconds;
        bool Shoots = false;
    };
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"}) && table.PlayToTurn(1));
    for (const Blow& blow :
         {Blow{"moss_pup", "moss_pup", 0.75}, Blow{"moss_pup", "", 0.65}, Blow{"ridge_boar", "moss_pup", 3, true}}) {
        SCOPED_TRACE(blow.Attacker);
        const int32_t attacker = table.Put(blow.Attacker)->NetUid().Id;
        // The rows share one match, so the attackers come in turns 1, 2 and 3 and strike in 2, 3
        // and 4. The target is put down after the turn has changed.
        ASSERT_TRUE(table.PlayToTurn(table.TurnCount() + 1));
        const Ref<Card3D> target =
            *blow.Target ? table.Put(blow.Target, Side::Opponent) : table.Board().FindAvatar(Side::Opponent);
        CcgRpc::Decision attack;
        attack.set_type(CcgRpc::ATTACK);
        attack.set_actor_card_net_uid(attacker);
        attack.set_target_card_net_uid(target->NetUid().Id);
        const int32_t health = target->ClientCard->CurrentHealth;
        const double start = GameTime::ExactNow();
        table.Decide(attack);
        bool hasHit = false, hasShot = false;
        ASSERT_TRUE(table.Until([&] {
            // A target without its client card counts as hit, because a creature that dies has no
            // health left to compare.
            hasHit |= !target->ClientCard || target->ClientCard->CurrentHealth < health;
            // A bolt may come and go between two questions, so both signs are gathered in each
            // step, and before the return, so that the last step counts too.
            hasShot |= !table.FindAll("Bolt").empty();
            return table.IsAsked();
        }));
        EXPECT_LT(GameTime::ExactNow() - start, blow.LongestSeconds);
        EXPECT_EQ(hasShot, blow.Shoots);
        EXPECT_TRUE(hasHit);
    }
}

// The bear kills the scrapper before it strikes, and the scrapper breaks the rune at 25.
TEST(Blows, WaitForAnAnswerToTheProphecyThatTheAttackBrings) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"}) && table.PlayToTurn(1));
    const int32_t bear = table.Put("furnace_bear")->NetUid().Id;
    ASSERT_TRUE(table.PlayToTurn(2));
    table.Put("coal_scrapper", Side::Opponent);
    // Kept as a uid and looked up again later, because the test ends with this card gone.
    const int32_t stump = table.Put("old_stump", Side::Opponent)->NetUid().Id;
    table.PutOnDeck("night_watchman");
    // One above the rune, so a single point of damage is enough to break it and bring the card on
    // top of the deck.
    table.Host().CardCatalog->FindAvatar(PlayerUniqueId(table.UidOf(Side::Player)))->CurrentHealth = 26;
    CcgRpc::Decision attack;
    attack.set_type(CcgRpc::ATTACK);
    attack.set_actor_card_net_uid(bear);
    attack.set_target_card_net_uid(stump);
    table.Decide(attack);
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_EQ(table.Cards(Prophecy).size(), 1);
    // The player is asked in the middle of the fight: the prophecy is there, but the bear has not
    // struck yet.
    EXPECT_TRUE(table.Board().FindCardByNetUid(stump));
    EXPECT_THAT(table.Differences(), IsEmpty());
    // Answers the prophecy by declining it. After that the blow must still land, and the stump is
    // gone.
    table.Pass();
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_FALSE(table.Board().FindCardByNetUid(stump));
    EXPECT_THAT(table.Differences(), IsEmpty());
}

TEST(Blows, OfAFightThatACardOrdersShootNothingEither) {
    TestTable table({.IsTester = true});
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"}) && table.PlayToTurn(1));
    table.SetAttribute(Side::Player, AttributeType::Mana, 12);
    const int32_t fighter = table.Put("moss_pup")->NetUid().Id;
    const Ref<Card3D> rival = table.Put("moss_pup", Side::Opponent);
    const int32_t health = rival->ClientCard->CurrentHealth;
    CcgRpc::Decision order;
    order.set_type(CcgRpc::PLAY);
    order.set_actor_card_net_uid(table.Give("call_out")->NetUid().Id);
    // The player aims at their own creature. The rival is not named, but it is the one creature
    // that the opponent was given.
    order.set_target_card_net_uid(fighter);
    table.Decide(order);
    bool hasShot = false;
    ASSERT_TRUE(table.Until([&] {
        hasShot |= !table.FindAll("Bolt").empty();
        return table.IsAsked();
    }));
    EXPECT_FALSE(hasShot);
    // The damage proves that there was a fight at all; without it, having seen no bolt would mean
    // nothing.
    EXPECT_LT(table.Cards(CreatureBoard, Side::Opponent).at(0)->ClientCard->CurrentHealth, health);
}
