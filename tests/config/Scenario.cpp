/*
 * Checks when a scenario leaves the choice of deck to the user. Each case pairs who acts first
 * with the slots an override applies to, and runs it as a deck override, a zone override with a
 * deck, and one with just a hand.
 */
#include "config/match/Scenario.h"

#include <gtest/gtest.h>

using enum SinglePlayerFirstToAct;

static constexpr PlayerSlotMask HumanSecond = PlayerSlotMask::Human | PlayerSlotMask::SecondPlayer;

TEST(Scenario, LetsPlayersChooseUnlessItBringsTheirDeck) {
    struct {
        SinglePlayerFirstToAct First;
        PlayerSlotMask Slots;
        bool Allowed;
    } cases[] = {
        {Random, PlayerSlotMask(), true},
        {Random, PlayerSlotMask::Ai, true},
        {Random, PlayerSlotMask::BothPlayers, true},
        {Random, PlayerSlotMask::Human, false},
        {HumanPlayer, PlayerSlotMask::BothPlayers, false},
        {HumanPlayer, PlayerSlotMask::SecondPlayer, true},
        {AiPlayer, PlayerSlotMask::FirstPlayer, true},
        {AiPlayer, HumanSecond, false},
    };
    // The answer is no when the override hits the human. If the human starts, SecondPlayer means
    // the opponent and the choice stays; if the AI starts, the human is second and loses it.
    for (auto& [first, slots, allowed] : cases) {
        Scenario withDeck, withZone, withHand;
        withDeck.StartingPlayer = withZone.StartingPlayer = withHand.StartingPlayer = first;
        withDeck.DeckOverrides = {{.SlotMask = slots}};
        withZone.GameZoneOverrides = {{slots, {{GameZoneName::Hand, {}}, {GameZoneName::Deck, {}}}}};
        withHand.GameZoneOverrides = {{slots, {{GameZoneName::Hand, {}}}}};
        EXPECT_EQ(withDeck.ScenarioAllowsUserDeckSelection(), allowed) << static_cast<int>(slots);
        EXPECT_EQ(withZone.ScenarioAllowsUserDeckSelection(), allowed) << static_cast<int>(slots);
        // A fixed hand does not replace the deck, whatever the slots.
        EXPECT_TRUE(withHand.ScenarioAllowsUserDeckSelection());
    }
    EXPECT_TRUE(Scenario().ScenarioAllowsUserDeckSelection());
}
