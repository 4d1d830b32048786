/*
 * Plays matches as a tester and works the debug window in them by its labels. Each test begins a
 * match and goes to turn 1 before it touches the window. Changes to cards pass through the match,
 * so the tests wait with Until for the zones or attributes to follow. Two tests also look at state
 * that is shared by the whole process, the time scale and the configuration, which must be as
 * before when they end.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/app/TestTools.h"

TEST(MatchWindow, TesterAddsChangesAndKillsACard) {
    TestTable table({.IsTester = true});
    TestTools tools(table);
    ASSERT_TRUE(table.Begin({.Deck = "coal_scrapper"}));
    ASSERT_TRUE(table.PlayToTurn(1));
    // The letters stand one below the other on the button, so the line breaks belong to its label.
    tools.Press("D\nE\nB\nU\nG");
    // A section opens with "+" and closes with "-" before its name.
    for (const char* button : {"+ Basic Cheats", "Send Full State Message", "- Basic Cheats", "+ Player Attributes"})
        tools.Press(button);

    size_t hand = table.Cards(GameZoneName::Hand).size();
    tools.Fill("Card Filter", "Kettle R", 140);
    table.PressKey(Key::Return);
    EXPECT_TRUE(table.Until([&] { return table.Cards(GameZoneName::Hand).size() == hand + 1; }));
    table.UntilShown();
    tools.Press("Put Card On Board (Right)");
    // Reads the board anew at each call, as cards come and go between the checks.
    auto lane = [] { return TestTable::Cards(GameZoneName::CreatureBoard, PlayerControllerType::Player, 1); };
    ASSERT_TRUE(table.Until([&] { return lane().size() == 1; }));
    // Return adds the chosen card also outside the field of the filter.
    table.PressKey(Key::Return);
    // The card on the board was made and not taken from the hand: the first Return gave one card,
    // this one gives the second, and none has left.
    EXPECT_TRUE(table.Until([&] { return table.Cards(GameZoneName::Hand).size() == hand + 2; }));
    table.UntilShown();
    table.TakePicture("MatchWindow");

    tools.Press("- Player Attributes");
    tools.Press("+ Card Attributes");
    table.PressAt(lane()[0]);
    ASSERT_TRUE(tools.See("NetUid"));
    auto attack = [&] { return lane()[0]->ClientCard->GetAttributeValue(AttributeType::Attack); };
    int32_t before = attack();
    // Each attribute has its own "+", so the click takes the column from that label and the row
    // from "Attack".
    Vector2 plus{TestGui::PlaceOf("+").x, TestGui::PlaceOf("Attack").y};
    table.Click(plus);
    EXPECT_TRUE(table.Until([&] { return attack() == before + 1; }));
    table.TakePicture("MatchWindowCard");

    table.UntilShown();
    // The button only arms the kill; the card pressed next is the one that dies.
    tools.Press("Press To Kill");
    table.PressAt(lane()[0]);
    EXPECT_TRUE(table.Until([&] { return lane().empty(); }));
}

TEST(MatchWindow, ItsSpeedEndsWithTheMatch) {
    TestTable table({.IsTester = true});
    TestTools tools(table);
    ASSERT_TRUE(table.Begin({.Deck = "coal_scrapper"}));
    ASSERT_TRUE(table.PlayToTurn(1));
    for (const char* button : {"D\nE\nB\nU\nG", "+ Speed Cheats", "+ Speed", "+ Basic Cheats", "Force Win"})
        tools.Press(button);
    // Read while the match is still on, to show that the speed had changed at all before its end
    // puts it back to 1.
    EXPECT_EQ(GameTime::Scale(), 2);
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(GameTime::Scale(), 1);
}

TEST(MatchWindow, ChordsOpenAndHideIt) {
    TestTable table({.IsTester = true});
    TestTools tools(table);
    ASSERT_TRUE(table.Begin());
    ASSERT_TRUE(table.PlayToTurn(1));
    tools.Chord(Key::Q);
    tools.Press("Texture Report");
    EXPECT_TRUE(table.HasLogged("**** TEXTURE LISTING ( > 50 kb) ****"));
    // Q has already opened the window, so the first D hides it and the second brings it back.
    for (bool isShown : {false, true}) {
        tools.Chord(Key::D);
        EXPECT_EQ(tools.Shows("Hide Debug Window"), isShown);
    }
}

TEST(MatchWindow, ReadsTheConfigurationBesideTheLiveOne) {
    TestTable table({.IsTester = true});
    TestTools tools(table);
    ASSERT_TRUE(table.Begin());
    ASSERT_TRUE(table.PlayToTurn(1));
    tools.Chord(Key::Q);
    ASSERT_TRUE(tools.See("Reload Game Config"));

    // Holding the old configuration keeps it alive for the comparison and for putting it back at
    // the end.
    Ptr<GameConfiguration> live = GameManager::Instance().Config;
    table.Click(TestGui::PlaceOf("Reload Game Config"));
    // The cards are checked at each poll, so a reload that empties the live configuration while it
    // is still reading would be noticed.
    EXPECT_TRUE(table.Until([&] {
        EXPECT_TRUE(GameManager::Instance().HasCards());
        return GameManager::Instance().Config != live;
    }));
    // The test's host lives in this process too, and needs the rules.
    GameManager::Instance().Config = live;
}
