/*
 * Draws cards with DrawCards, DrawAndPlayCard, DrawAndPlayMultipleCards and RefreshHand and checks
 * hand, deck, events and history afterwards. The tests stack the decks with Put, and the card put
 * first is drawn first. DrawCards moves cards at once and deals with full hands, empty decks and
 * runes itself, whereas the two actions that also play a card leave requests in the
 * CardDrawInterrupt queue of the match.
 */
#include "rules/effects/players/DrawActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/ServerUserMessage.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

TEST(DrawCards, DependsOnDeckAndHand) {
    const struct {
        const char* Fields;
        // The Rat already takes one place, so a size of 2 has room for a single card. The Bear is
        // then drawn and discarded, or with StopAtHandLimit stays in the deck with the Troll.
        int32_t HandSize;
        const char* InHand;
        const char* InDeck;
        // Five cards from a deck of three leave two draws with nothing to take. Each of these gets
        // an item that holds further items in brackets, and IgnoreDeckingRule drops both.
        const char* History;
    } rows[] = {
        {"", 10, "Rat, Wolf", "Bear, Troll", "MOVE_CARDS:Wolf"},
        {"'NumCards': {'ConstantValue': 2}", 10, "Rat, Wolf, Bear", "Troll", "MOVE_CARDS:Wolf,Bear"},
        {"'NumCards': {'ConstantValue': 5}", 10, "Rat, Wolf, Bear, Troll", "",
         "MOVE_CARDS:Wolf,Bear,Troll DECK_EMPTY_DRAW( DISPLAY_MESSAGE DAMAGE:Hero SET_PLAYER_ATTRIBUTE ) "
         "DECK_EMPTY_DRAW( DISPLAY_MESSAGE DAMAGE:Hero SET_PLAYER_ATTRIBUTE )"},
        {"'NumCards': {'ConstantValue': 5}, 'IgnoreDeckingRule': true", 10, "Rat, Wolf, Bear, Troll", "",
         "MOVE_CARDS:Wolf,Bear,Troll"},
        // Everybody sees what a full hand cannot hold.
        {"'NumCards': {'ConstantValue': 2}", 2, "Rat, Wolf", "Troll",
         "MOVE_CARDS:Wolf DISPLAY_MESSAGE DRAW_HAND_FULL:Bear ADD_TO_DISCARD:Bear MOVE_CARDS:Bear"},
        {"'NumCards': {'ConstantValue': 5}, 'StopAtHandLimit': true", 2, "Rat, Wolf", "Bear, Troll", "MOVE_CARDS:Wolf"},
        {"'DrawFrom': 'Opponent'", 10, "Rat, Viper", "Wolf, Bear, Troll", "MOVE_CARDS:Viper"},
    };
    for (const auto& [fields, handSize, inHand, inDeck, history] : rows) {
        SCOPED_TRACE(std::string(fields) + " with room for " + std::to_string(handSize));
        TestMatch match;
        match.Me.SetAttribute(AttributeType::HandSize, handSize);
        match.Put("Rat", Zone::Hand);
        for (const char* name : {"Wolf", "Bear", "Troll"})
            match.Put(name, Zone::Deck);
        match.Put("Viper", match.Opponent, Zone::Deck);
        match.RunForPlayers(nullptr, {&match.Me}, "DrawCards", fields);
        EXPECT_EQ(match.Names(Zone::Hand), inHand);
        EXPECT_EQ(match.Names(Zone::Deck), inDeck);
        EXPECT_EQ(match.History(), history);
    }
}

TEST(DrawCards, TakesWhatIsOnTopWhenItsTurnComes) {
    TestMatch match;
    TestMatch::When(*match.Configuration->FindCardByName("Wolf"), WhenCardIsDrawn, [&] {
        // True until the second of the two cards is drawn, so the Wolf brings one more. That takes
        // the Bear and leaves the Troll on top, which would go wrong if both cards were picked at
        // the start.
        if (match.Names(Zone::Hand) == "Wolf")
            match.RunForPlayers(nullptr, {&match.Me}, "DrawCards");
    });
    for (const char* name : {"Wolf", "Bear", "Troll", "Rat"})
        match.Put(name, Zone::Deck);
    match.RunForPlayers(nullptr, {&match.Me}, "DrawCards", "'NumCards': {'ConstantValue': 2}");
    EXPECT_EQ(match.Names(Zone::Hand), "Wolf, Bear, Troll") << "two cards and the one that the Wolf brings";
}

TEST(DrawCards, TheMulliganHasItsOwnItems) {
    using enum PlayerMulliganState;
    const struct {
        PlayerMulliganState State;
        // The opening draw has an item of its own for three cards from the player's own deck. Two
        // cards, or the other deck, give the plain MOVE_CARDS even in that state.
        int32_t Count;
        PlayerActions::DrawCards::DrawDeck Deck;
        const char* History;
    } rows[] = {
        {Mulligan_Draw, 3, PlayerActions::DrawCards::DrawDeck::Self, "DRAW_FOR_MULLIGAN:Rat,Rat,Rat"},
        {Mulligan_Draw, 2, PlayerActions::DrawCards::DrawDeck::Self, "MOVE_CARDS:Rat,Rat"},
        {Mulligan_Draw, 3, PlayerActions::DrawCards::DrawDeck::Opponent, "MOVE_CARDS:Wolf,Wolf,Wolf"},
        {Mulligan_Redraw, 1, PlayerActions::DrawCards::DrawDeck::Self, "REDRAW_FOR_MULLIGAN:Rat"},
        {Mulligan_Complete, 3, PlayerActions::DrawCards::DrawDeck::Self, "MOVE_CARDS:Rat,Rat,Rat"},
    };
    for (const auto& [state, count, deck, history] : rows) {
        TestMatch match;
        // One card more than the largest draw, so that no deck runs out.
        for (int i = 0; i < 4; i++) {
            match.Put("Rat", Zone::Deck);
            match.Put("Wolf", match.Opponent, Zone::Deck);
        }
        match.Me.MulliganState = state;
        PlayerActions::DrawCards::StaticExecute(match.State(), match.Me, count, {.DrawFrom = deck});
        EXPECT_EQ(match.History(), history);
    }
}

TEST(DrawCards, CountsWhatIsDrawnBesideTheCardOfEachTurn) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::DrawExtraCard);
    for (int i = 0; i < 3; i++)
        match.Put("Rat", Zone::Deck);
    // This draw stands for the card of the turn and leaves the quest at 0, whereas the two that
    // follow count.
    match.RunForPlayers(nullptr, {&match.Me}, "DrawCards", "'OperationType': 'DefaultDraw'");
    EXPECT_EQ(match.QuestProgress(), 0);
    match.RunForPlayers(nullptr, {&match.Me}, "DrawCards", "'NumCards': {'ConstantValue': 2}");
    EXPECT_EQ(match.QuestProgress(), 2);
}

// The fifth rune breaks at 25 health, the first at 5.
TEST(DrawCards, AnEmptyDeckCostsARuneAndHealth) {
    const struct {
        // Each rune stands for 5 health. With two left the next breaks at 10, so a hero at 20
        // loses 10; with none left the whole 7 goes; at 25 with all five the rune breaks without
        // any damage.
        int32_t Runes, Before, After;
        const char* Events;
    } rows[] = {
        {2, 20, 10, "TakesDamage:Hero=-10 BreaksRune:Hero,Hero WhenBeastFormChange:Hero,Hero"},
        {0, 7, 0, "TakesDamage:Hero=-7"},
        {5, 25, 25, "BreaksRune:Hero,Hero WhenBeastFormChange:Hero,Hero"},
    };
    for (const auto& [runes, before, after, events] : rows) {
        TestMatch match;
        EventListener listener(match, {WhenCardTakesDamage, WhenCardBreaksRune, WhenBeastFormChange});
        match.Me.SetAttribute(AttributeType::NumRunes, runes);
        match.Hero(match.Me).CurrentHealth = before;
        match.RunForPlayers(nullptr, {&match.Me}, "DrawCards");
        EXPECT_EQ(match.Hero(match.Me).CurrentHealth, after);
        EXPECT_EQ(match.Me.QueryAttribute(AttributeType::NumRunes).Value, std::max(0, runes - 1));
        EXPECT_EQ(match.Me.QueryAttribute(AttributeType::NumRunesLost).Value, runes > 0);
        EXPECT_EQ(listener.Heard(), events);

        const CcgRpc::HistoryQueue history = match.NewItems();
        EXPECT_EQ(history.queue(1).asset_hash(), static_cast<int32_t>(ServerUserMessage::Deck_Empty));
        // Without damage there is no damage item in third place to read the health from.
        if (before != after)
            EXPECT_EQ(history.queue(2).affected_cards_array(0).current_health(), after);
    }
}

TEST(DrawAndPlay, LeavesTheDrawToTheHost) {
    TestMatch match;
    match.Put("Wolf", Zone::Deck);
    match.Put("Bear", Zone::Deck);
    const std::string selectors =
        "'RequireProphecyToPlay': true, 'CardSelectors': [{'$type': 'CardConditionals.Zone', "
        "'ZoneTypeMask': {'List': ['Deck']}}]";
    // The request names the player for whom the action ran, though the cards lie in my deck.
    match.RunForPlayers(nullptr, {&match.Opponent}, "DrawAndPlayCard", selectors);
    ASSERT_EQ(match.Queues.CardDrawInterrupt.size(), 1u);
    const CardInterruptContext& draw = match.Queues.CardDrawInterrupt.front();
    EXPECT_EQ(draw.PlayerId, match.Opponent.NetId);
    EXPECT_EQ(draw.Selectors.size(), 1u);
    EXPECT_TRUE(draw.RequireProphecyToPlay && !draw.PlaySpecificCard && !draw.FromRuneBreak);

    // Otherwise the first request would count among those below.
    match.Queues.CardDrawInterrupt.clear();
    match.RunForPlayers(nullptr, {&match.Me}, "DrawAndPlayMultipleCards",
                        selectors +
                            ", 'SelectorSort': {'Method': 'ByAttribute', 'SortAttribute': 'ManaCost', "
                            "'Order': 'HighestFirst'}");
    ASSERT_EQ(match.Queues.CardDrawInterrupt.size(), 2u);
    // There is one request for each card that the selectors find, in the order of SelectorSort:
    // the Bear costs more than the Wolf and goes first.
    EXPECT_EQ(match.Queues.CardDrawInterrupt[0].SpecificCard->GetCardName(), "Bear");
    EXPECT_EQ(match.Queues.CardDrawInterrupt[1].SpecificCard->GetCardName(), "Wolf");
}

TEST(RefreshHand, FillsTheHand) {
    // The number is how many cards to hold, not how many to draw: with two Rats in hand an
    // override of 3 brings one Wolf, and an override of 1 brings none and takes nothing away.
    for (auto [fields, held] : {std::pair("", 5), {"'NumDrawOverride': 3", 3}, {"'NumDrawOverride': 1", 2}}) {
        TestMatch match;
        match.Me.SetAttribute(AttributeType::HandSize, 5);
        for (int i = 0; i < 2; i++)
            match.Put("Rat", Zone::Hand);
        for (int i = 0; i < 9; i++)
            match.Put("Wolf", Zone::Deck);
        match.RunForPlayers(nullptr, {&match.Me}, "RefreshHand", fields);
        EXPECT_EQ(match.Cards.FindCardCount(Zone::Hand, match.Me.NetId), held) << fields;
    }
}

}  // namespace
