/*
 * Compares what the computer player foresees in a Battle with what the match really does. Attack
 * sets up two creatures, plays the fight once on a Position and once on the cards, and returns the
 * healths of both. The tests run it over the creatures of the real content and check by hand whom
 * a creature reaches from each lane.
 */
#include "rules/ai/Battle.h"

#include <gtest/gtest.h>

#include <array>

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/state/EnchantmentUtilities.h"
#include "tests/support/rules/TestMatch.h"

namespace {

// The health of attacker, defender, the attacker's avatar and the other one after an attack, as the computer player
// foresees it and as the match has it.
struct Outcome {
    // Has to agree with the order of the cards array in Attack, where the attacker's avatar comes
    // third.
    static constexpr size_t MyAvatar = 2;

    std::array<int32_t, 4> Foreseen;
    std::array<int32_t, 4> Real;
};

Outcome Attack(const Ptr<GameConfiguration>& content, const std::string& mine, const std::string& theirs,
               const std::string& bystander = "") {
    TestMatch match(content, "Traveller", "Traveller");
    ServerCard& attacker = match.Put(mine);
    ServerCard& defender = match.Put(theirs, match.Opponent);
    ServerCard& me = match.Hero(match.Me);
    ServerCard& opponent = match.Hero(match.Opponent);
    // The bystander stands in lane 1, apart from the fight, so it can only matter through its
    // effects.
    if (!bystander.empty())
        match.Put(bystander, match.Opponent, GameZoneName::None, 1);
    me.CurrentHealth = 20;
    attacker.NumTurns = 1;
    const TriggerGameState state = match.State();
    // The cards were put down directly, so auras are brought up to date before the position is
    // read.
    EnchantmentUtilities::RecalculateAuras(state, &match.Me);

    const CcgRpc::CardCommandList nothing;
    RandomIntegerGenerator guesses(1);
    AiView view{state, match.Me, &match.Opponent, nothing, AiAttention::For(DeckDifficulty::Hardest), guesses};
    const Battle battle(view);
    Battle::Position position = battle.Now();
    // The foreseen attack changes only the position. It has to come before the real one, which
    // changes the cards themselves.
    battle.Attack(position, battle.Find(&attacker), battle.Find(&defender));
    CardActions::Fight::StaticExecute(state, attacker, OneCard(&defender), -1);

    Outcome outcome;
    ServerCard* const cards[] = {&attacker, &defender, &me, &opponent};
    for (size_t i = 0; i < std::size(cards); i++) {
        outcome.Foreseen[i] = position.Stances[battle.Find(cards[i])].Health;
        // A dying card counts as 0, whatever its health says, since a blow can take it below zero.
        outcome.Real[i] = cards[i]->IsDying() ? 0 : cards[i]->CurrentHealth;
    }
    return outcome;
}

}  // namespace

TEST(Battle, KnowsWhomACreatureReachesInAnotherLane) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    wolf.NumTurns = 1;
    const ServerCard& guard = match.Put("Sentry", match.Opponent, GameZoneName::None, 1);
    const TriggerGameState state = match.State();
    const CcgRpc::CardCommandItem item = match.Cards.GenerateCardCommandItem(match.Me, state.Players);
    RandomIntegerGenerator guesses(1);
    AiView view{state, match.Me, &match.Opponent, item.command_list(), {}, guesses};
    const Battle battle(view);
    Battle::Position position = battle.Now();
    // The wolf is in lane 0 and the guard in lane 1, so only the avatar can be hit. After the
    // change of lane, the guard is the only target, though the match itself has not moved the
    // wolf.
    EXPECT_EQ(battle.FindTargets(position, battle.Find(&wolf)), std::vector{battle.OpponentsAvatar()});
    battle.ChangeLane(position, battle.Find(&wolf));
    EXPECT_EQ(battle.FindTargets(position, battle.Find(&wolf)), std::vector{battle.Find(&guard)});
}

TEST(Battle, EndsLikeTheFightsOfTheMatch) {
    // The content also goes into the GameManager, whose collection list is read below.
    auto content = GameManager::Instance().Config = Make<GameConfiguration>();
    content->LoadSourceGameConfiguration();
    std::vector<std::string> all, plain;
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        if (!card->HasSubtype(CardSubtype::Creature) || card->HasSubtype(CardSubtype::Double))
            continue;
        all.push_back(card->Name);
        // Nothing answers the fight.
        if (card->TriggeredEffects.empty() && card->Auras.empty())
            plain.push_back(card->Name);
    }
    // An empty list would let the loops pass without a fight, and front() below needs a card.
    ASSERT_FALSE(plain.empty());
    for (const std::string& mine : plain) {
        // Each pair is fought both ways round, and each creature also meets its own kind.
        for (const std::string& theirs : plain) {
            const Outcome outcome = Attack(content, mine, theirs);
            EXPECT_EQ(outcome.Foreseen, outcome.Real) << mine << " attacks " << theirs;
        }
    }
    // Beside a Bitter Apothecary, nobody heals the attacker's avatar.
    for (const std::string& mine : all) {
        const Outcome outcome = Attack(content, mine, plain.front(), "Bitter Apothecary");
        // Only the avatar is compared, for creatures with effects of their own may change the
        // other healths in ways this test does not ask about.
        EXPECT_EQ(outcome.Foreseen[Outcome::MyAvatar], outcome.Real[Outcome::MyAvatar])
            << mine << " attacks beside a Bitter Apothecary";
    }
}
