/*
 * Checks what the catalog of a match knows about its zones and cards, and the depth at which it
 * stops nested effects and auras. Cards are put into the zones of a TestMatch, then the catalog is
 * asked for counts, lane masks or lists of cards. The guards for depth count against the catalog
 * for as long as they live, so those tests collect them in a vector to keep the nesting open.
 */
#include "rules/state/ServerCardCatalog.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneName;

TEST(ServerCardCatalog, ScenarioReplacesLanesButNoSupports) {
    TestMatch match;
    // The creature board gets a single lane with room for 6 in place of its own lanes. The empty
    // list for the support board means no change, so its room of 4 stays.
    auto overrides = Json::Read<GameZoneOverrideList>(R"({"ZoneList": [
        {"ZoneToOverride": "CreatureBoard", "LaneOverrides": [{"Lane": {"$type": "SizedCardLane", "Capacity": 6}}]},
        {"ZoneToOverride": "SupportBoard", "LaneOverrides": []}]})");
    PlayerUniqueId third(3);
    match.Cards.CreatePlayerGameZones(third, match.Configuration->Zones, &overrides);
    EXPECT_EQ(match.Cards.GetEmptySlotsInZone(CreatureBoard, third), 6);
    EXPECT_EQ(match.Cards.GetEmptySlotsInZone(SupportBoard, third), 4);
    // With one lane left, index 1 names no lane, and the answer falls back to Default.
    EXPECT_EQ(match.Cards.QueryCreatureBoardLaneType(third, 1), CardLaneType::Default);
}

TEST(ServerCardCatalog, CountsCardsAndRoom) {
    TestMatch match;
    PlayerUniqueId me = match.Me.NetId;
    // Four rats fill lane 0, and the wolf takes one of four places in lane 1, which leaves room
    // for 3.
    for (int i = 0; i < 4; i++)
        match.Put("Rat");
    match.Put("Wolf", CreatureBoard, 1);
    match.Put("Bear", Deck);
    match.Put("Troll", View);

    // What a player looks at still belongs to the deck.
    EXPECT_EQ(match.Cards.FindCardCountInDeck(me), 2);
    EXPECT_EQ(match.Cards.FindCardCountInLane(CreatureBoard, CardLaneType::Stealth, me), 1);
    EXPECT_EQ(match.Cards.GetEmptySlotsInZone(CreatureBoard, me), 3);
    EXPECT_TRUE(match.Cards.IsLaneFull(CreatureBoard, 0, me));
    // Lane n is bit n of a mask, so both lanes make 1 + 2 = 3. Lane 1 holds a wolf but has room
    // left, so it counts as open (2) and not as filled (1).
    EXPECT_EQ(match.Cards.GatherAllBoardLanesMask(me, CreatureBoard).Value, 3);
    EXPECT_EQ(match.Cards.GatherFilledBoardLanesMask(me, CreatureBoard).Value, 1);
    EXPECT_EQ(match.Cards.GatherOpenCreatureBoardLanesMask(me).Value, 2);
    // What is missing is full and holds nothing.
    EXPECT_TRUE(match.Cards.IsLaneFull(EquipBodyBoard, 0, me));
    EXPECT_EQ(match.Cards.FindCardCount(EquipBodyBoard, me), 0);
}

TEST(ServerCardCatalog, DyingCardsAreStillInPlay) {
    TestMatch match;
    match.Put("Wolf", match.Opponent);
    ServerCard& rat = match.Put("Rat");
    match.Put("Bear", Hand);
    // The rat leaves its lane here, yet must still be listed, unlike the bear in the hand.
    match.Cards.MoveToDeathrattle(match.State(), &rat);
    std::string names;
    for (const ServerCard* card : match.Cards.GatherInPlayCardList())
        names += card->GetCardName() + " ";
    EXPECT_EQ(names, "Hero Rival Wolf Rat ");
}

TEST(ServerCardCatalog, EndlessEffectsAreStoppedAndLeaveNoTrace) {
    TestMatch match;
    // The guards of the first pass are gone when the second begins, so six more must fit again.
    for (int pass = 0; pass < 2; pass++) {
        std::vector<std::unique_ptr<EffectDepth>> nested;
        auto nest = [&] {
            nested.push_back(std::make_unique<EffectDepth>(match.Cards, nullptr, EffectTriggerType::Summon));
        };
        for (int depth = 1; depth <= 6; depth++)
            EXPECT_NO_THROW(nest());
        // An object whose constructor throws gets no destructor call, so the failed guard has to
        // take back its own count. The second attempt must fail like the first.
        EXPECT_THROW(nest(), std::runtime_error);
        EXPECT_THROW(nest(), std::runtime_error);
    }
}

TEST(ServerCardCatalog, EndlessAurasAreStoppedAndTheBoardIsLogged) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    std::vector<std::unique_ptr<AuraDepth>> nested;
    auto nest = [&] { nested.push_back(std::make_unique<AuraDepth>(match.Cards, OneCard(&wolf))); };
    LogLines log;
    // Nine nested auras pass without a line in the log; the tenth throws and writes down the
    // affected cards and the lanes.
    for (int depth = 1; depth <= 9; depth++)
        EXPECT_NO_THROW(nest());
    EXPECT_EQ(log.Take(), "");
    EXPECT_THROW(nest(), std::runtime_error);
    const std::string lines = log.Take();
    EXPECT_TRUE(lines.starts_with("AuraStackDebug 10 Affected Wolf, \nInfo: Default None, Wolf, Stealth None, "))
        << lines;
    EXPECT_EQ(lines.find("Hero"), std::string::npos) << "only lanes with a limit are listed";
}

TEST(ServerCardCatalog, KnowsWhoAnswersAnEvent) {
    TestMatch match;
    match.Define({"Crier", "Creature", 1, 1, 1, "", R"({"TriggeredEffects": [{"TriggerType": "WhenCardDies"}]})"});
    ServerCard& first = match.Put("Crier");
    ServerCard& second = match.Put("Crier");
    auto answering = [&] { return match.Cards.GatherCardsThatAnswer(EffectTriggerType::WhenCardDies); };
    EXPECT_EQ(answering(), (CardList{&first, &second}));
    first.Silence(match.State(), nullptr);
    EXPECT_EQ(answering(), (CardList{&second}));
    // The silence does not follow the card to the hand. It is also listed before the second one
    // again, and a card need not be on the board to be listed.
    match.Move(first, GameZoneType::Hand);
    EXPECT_EQ(answering(), (CardList{&first, &second})) << "away from the board it has its text again";
}
