/*
 * Puts one decision at a time to PlayCardHandler's checks of plays, attacks and activations, and
 * compares both the verdict and the reason left in the log. The fixture's host holds a match in
 * which Ann decides and Ben is the other player. A test places its cards and then asks; for
 * attacks it matters whether a card came before or after Host.Begin(). The log is emptied before a
 * question and taken after it, so the text belongs to that question alone, and ExpectReason looks
 * for a fragment of it or, for a valid decision, for silence.
 */
#include "rules/commands/PlayCardHandler.h"

#include <gtest/gtest.h>

#include "tests/support/rules/TestHost.h"

namespace {

class PlayCardHandlerTest : public testing::Test {
protected:
    // Bolt needs a target on the board, and its Relationship test without fields asks for a card
    // of the other side. Recruit Sword differs from Sword by Mobilize, the keyword that an item
    // without a bearer is asked for.
    PlayCardHandlerTest() {
        AddTestCard(*Host.Configuration, {"Bolt", "Action", 2, 0, 0, "", R"({"ActionPlayInformation": [{
            "PlayTargetingType": "RequiredTarget", "TargetSelectors": [{"CardConditionalExpressions": [
                {"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": ["Board"]}},
                {"$type": "CardConditionals.Relationship"}]}]}]})"});
        AddTestCard(*Host.Configuration, {"Recruit Sword", "Item", 2, 1, 1, "Mobilize"});
    }
    ServerCard& Hold(std::string_view name) { return Host.Put(name, Host.Ann, GameZoneName::Hand); }
    // The reason against the play; empty for one that is valid.
    std::string Play(ServerCard& card, const CcgRpc::Decision& decision, ServerCard* target = nullptr,
                     ServerCard* bearer = nullptr, ServerCard* sacrifice = nullptr) {
        // Drops what placing cards or an earlier question may have logged, which would otherwise
        // be returned as the reason for this play.
        Host.Log.Take();
        const bool isValid = PlayCardHandler::PlayCardIsValid(Host.Match.MakeTriggerGameState(), *Host.Ann.State, card,
                                                              {target, bearer, sacrifice}, decision);
        const std::string reason = Host.Log.Take();
        // Verdict and log have to agree: a refusal without a reason fails here, and so does a
        // valid play that logs something.
        EXPECT_EQ(isValid, reason.empty());
        return reason;
    }
    // For creatures: the lane travels in the decision, and neither target nor bearer is given.
    std::string Play(ServerCard& card, int32_t lane, ServerCard* sacrifice = nullptr) {
        return Play(card, MakeDecision(CcgRpc::PLAY, &card, nullptr, lane), nullptr, nullptr, sacrifice);
    }

    TestHost Host;
};

void ExpectReason(const std::string& log, const char* reason) {
    // An empty reason needs its own branch, because find("") succeeds in any text and would let a
    // refused play pass as valid.
    EXPECT_TRUE(*reason ? log.find(reason) != std::string::npos : log.empty()) << log << "instead of " << reason;
}

}  // namespace

TEST_F(PlayCardHandlerTest, ChecksPlays) {
    Host.Begin();
    ServerCard& bear = Host.Put("Bear", Host.Ben);
    ServerCard& bolt = Hold("Bolt");
    ServerCard& sword = Hold("Sword");
    ServerCard& mobilized = Hold("Recruit Sword");
    ServerCard& wolf = Hold("Wolf");
    // One less than Bolt's price of 2, so the target is fine and the price alone stands in the
    // way.
    Host.Ann.State->SetAttribute(AttributeType::Mana, 1);
    auto plain = MakeDecision(CcgRpc::PLAY);
    ExpectReason(Play(bolt, plain, &bear), "Player prerequisites failed");
    // Only actions are asked for their price again; no list has offered the rest.
    ExpectReason(Play(wolf, 0), "");
    // The play of Bolt at the Bear that was refused with 1 Mana is valid with 12, so the reasons
    // below have nothing to do with price.
    Host.Ann.State->SetAttribute(AttributeType::Mana, 12);

    // Ben's card is not found for Ann at all, while her own Rat is found, but on the board. The
    // two cases have different reasons.
    ExpectReason(Play(bear, 0), "Couldn't find card in Hand for player");
    ExpectReason(Play(Host.Put("Rat", Host.Ann), 0), "wasn't in the player's Hand");
    ExpectReason(Play(bolt, plain, &bear), "");
    ExpectReason(Play(bolt, plain), "requires a target");
    // Lane 0 was accepted above; 2 and -1 lie just outside the two lanes, 0 and 1.
    ExpectReason(Play(wolf, 2), "lane is not open");
    ExpectReason(Play(wolf, -1), "lane is not open");
    // The bearer is the fourth argument, so the target before it has to be given as null.
    ExpectReason(Play(sword, plain, nullptr, &bear), "equipped to opponent creature");
    ExpectReason(Play(sword, plain, nullptr, &Host.Hero(Host.Ann)), "equipped to non-creature");
    ExpectReason(Play(sword, plain), "no mobilize");

    auto intoLane = [&](CcgRpc::BoardLaneTarget lane) {
        CcgRpc::Decision decision = plain;
        decision.set_lane_target(lane);
        return decision;
    };
    // Puts a creature into the right lane, number 1. Recruit Sword may do without a bearer, but
    // not in a lane where a creature stands.
    Host.Put("Rat", Host.Ann, GameZoneName::None, 1);
    ExpectReason(Play(mobilized, intoLane(CcgRpc::MY_RIGHT_LANE)), "target lane with creature");
}

TEST_F(PlayCardHandlerTest, ChecksWhoIsGivenUpForAPlace) {
    Host.Begin();
    ServerCard& wolf = Hold("Wolf");
    ServerCard& rat = Host.Put("Rat", Host.Ann);
    // Has to come before the lane is filled: with a single Rat in it there is still room, and
    // nobody may be given up.
    ExpectReason(Play(wolf, 0, &rat), "not in full lane");
    for (int i = 0; i < 2; i++)
        Host.Put("Rat", Host.Ann);
    AddTestCard(*Host.Configuration, {"Rock", "Creature", 1, 1, 1, "Indestructible"});
    // The fourth creature in the left lane, after three Rats. Now that the lane is full, the play
    // refused above becomes valid.
    ServerCard& rock = Host.Put("Rock", Host.Ann);
    ExpectReason(Play(wolf, 0, &rat), "");
    ExpectReason(Play(wolf, 1, &rat), "not in correct lane");
    ExpectReason(Play(wolf, 0, &Host.Put("Rat", Host.Ben)), "belongs to different player");
    ExpectReason(Play(wolf, 0, &rock), "Indestructible");
}

TEST_F(PlayCardHandlerTest, ChecksAttacks) {
    // In play before the match begins, and so allowed to attack, unlike the Rat that is put down
    // after Begin().
    ServerCard& wolf = Host.Put("Wolf", Host.Ann);
    Host.Begin();
    ServerCard& late = Host.Put("Rat", Host.Ann);
    // Sentry has Taunt, which is why the Wolf may attack it but not Ben's hero behind it.
    ServerCard& sentry = Host.Put("Sentry", Host.Ben);
    ServerCard& hero = Host.Hero(Host.Ben);
    struct {
        const ServerCard* Attacker;
        const ServerCard* Target;
        const char* Reason;
    } cases[] = {
        {&wolf, &sentry, ""},
        {&wolf, &hero, "not allowed to attack or the target is not valid"},
        {&late, &sentry, "Attacking card is not allowed to attack right now"},
        {&sentry, &wolf, "belongs to another player"},
        {nullptr, &wolf, "Couldn't find dynamic card"},
        {&wolf, nullptr, "Couldn't find target card"},
    };
    // It could attack, if it were Ann's.
    sentry.NumTurns = 1;
    for (auto& [attacker, target, reason] : cases) {
        Host.Log.Take();
        const bool isValid = PlayCardHandler::AttackIsValid(Host.Match.MakeTriggerGameState(), *Host.Ann.State,
                                                            MakeDecision(CcgRpc::ATTACK, attacker, target));
        // The verdict is compared by itself as well, as AttackIsValid is called here without the
        // agreement check that Play() makes.
        EXPECT_EQ(isValid, !*reason) << reason;
        ExpectReason(Host.Log.Take(), reason);
    }
}

TEST_F(PlayCardHandlerTest, ChecksAbilities) {
    // An ability with one empty effect is enough to make the card one that can be activated, once
    // per turn.
    AddTestCard(*Host.Configuration,
                {"Bell", "Support", 0, 0, 0, "AbilityUsesPerTurn 1",
                 R"({"ActivatedAbility": {"AbilityGroups": [{"EffectGroup": {"Effects": [{}]}}]}})"});
    const ServerCard& mine = Host.Put("Bell", Host.Ann);
    const ServerCard& theirs = Host.Put("Bell", Host.Ben);
    Host.Begin();
    const std::pair<const ServerCard*, const char*> cases[] = {
        {&mine, ""}, {&theirs, "belongs to another player"}, {nullptr, "Couldn't find card for player"}};
    for (const auto& [card, reason] : cases) {
        Host.Log.Take();
        const bool isValid = PlayCardHandler::ActivateCardIsValid(Host.Match.MakeTriggerGameState(), Host.Ann.State,
                                                                  MakeDecision(CcgRpc::ACTIVATE, card));
        EXPECT_EQ(isValid, !*reason) << reason;
        ExpectReason(Host.Log.Take(), reason);
    }
}
