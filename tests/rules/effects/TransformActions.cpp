/*
 * Runs the actions that turn a card into another or change the type of a lane. TransformCard puts
 * a new card in the place of the old one, which leaves the game, while ChangeCard keeps the same
 * object and gives it another card id. The tests read the board, the other zones, the history and
 * the events that were heard; a reference to a transformed card therefore still means the old one.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;

namespace {

// The id depends on the cards that the match knows, so it is looked up each time. The result has
// no outer braces and can be followed by more fields.
std::string Into(const TestMatch& match, const char* card) {
    return "'CardReference': {'CardIdReference': " + std::to_string(match.IdOf(card)) + "}";
}

TEST(TransformCard, PutsANewCardInTheOldOnesPlace) {
    TestMatch match;
    EventListener listener(match, {WhenCardIsTransformedInto, WhenCardEntersBoard, WhenCardLeavesBoard});
    // A Rat on either side shows that Bear takes Wolf's place in the middle and is not added at
    // the end.
    match.Put("Rat");
    ServerCard& wolf = match.Put("Wolf");
    match.Put("Rat");
    match.Put("Sword").SetItemTarget(wolf, match.Cards);
    wolf.Premium = true;
    wolf.AddCover(match.State(), nullptr, {});
    match.Run(
        &match.Hero(match.Me), {&wolf}, "TransformCard",
        Into(match, "Bear") + ", 'TokenBuff': {'AttributeModifications': [{'AttributeName': 'Attack', 'Value': 1}]}");
    EXPECT_EQ(match.Board(), "Rat 1/1, Bear 5/5, Rat 1/1 | -");
    EXPECT_EQ(match.Names(GameZoneName::RemoveFromGame), "Sword, Wolf");
    EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Wolf TRANSFORM_CARD:Sword,Wolf,Bear");
    // The item leaves before the change is told. Neither Wolf's leaving nor Bear's coming is heard
    // as such, so effects that wait for those do not run on a transformation.
    EXPECT_EQ(listener.Heard(), "LeavesBoard:Sword,Sword IsTransformedInto:Hero,Bear");
    // Bear is a new object, found by its place. Premium and cover have to be carried over to it
    // from Wolf.
    const ServerCard& bear = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::CreatureBoard)[1];
    EXPECT_TRUE(bear.Premium);
    EXPECT_TRUE(bear.ProtectedByCover());
}

TEST(TransformCard, FindsThePlaceOnceTheItemsAreGone) {
    TestMatch match;
    ServerCard& rat = match.Put("Rat");
    // When Leash goes, Rat is taken off the board as well, and Wolf moves from place 1 to place 0.
    // A place noted before the items were removed would be out of date.
    match.When(match.Define({"Leash", "Item", 1, 0, 0}), WhenCardLeavesBoard,
               [&] { match.Cards.MoveToPurgatory(match.State(), &rat); });
    ServerCard& wolf = match.Put("Wolf");
    match.Put("Leash").SetItemTarget(wolf, match.Cards);
    match.Run(&wolf, {&wolf}, "TransformCard", Into(match, "Bear"));
    EXPECT_EQ(match.Board(), "Bear 4/5 | -");
}

TEST(TransformCard, ChoosesOnceOrForEachTarget) {
    const std::string anyBeast =
        "'CardReference': {'ReferenceStyle': 'RandomFromSelector', 'RandomCreationSelectors': "
        "[{'$type': 'CollectionConditionals.Subtype', 'SubtypeName': 'Beast'}]}";
    // A single choice is made with Rat, the first target, left out; it gives Bear, which the
    // second target becomes too, though it is one already. With a choice for each target, Bear is
    // left out for itself and turns into Rat.
    for (bool perTarget : {false, true}) {
        TestMatch match;
        ServerCard& rat = match.Put("Rat");
        ServerCard& bear = match.Put("Bear");
        match.Run(&rat, {&rat, &bear}, "TransformCard", anyBeast + (perTarget ? ", 'EvalPerTarget': true" : ""));
        // No card becomes what it was, unless the choice was made for another.
        EXPECT_EQ(match.Board(), perTarget ? "Bear 4/5, Rat 1/1 | -" : "Bear 4/5, Bear 4/5 | -");
    }
}

TEST(TransformCard, FailureCardsStandIn) {
    const struct {
        const char* Power;
        const char* Board;
    } rows[] = {{"7", "Rat 7/7 | -"}, {"0", "Rat 1/1 | -"}};
    for (const auto& [power, board] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        // With neither a reference nor a failure card the action does nothing, so the same Wolf
        // can be the target again below. A Power of 7 sets both stats to 7, while 0 leaves the Rat
        // as printed, at 1/1.
        match.Run(&wolf, {&wolf}, "TransformCard");
        EXPECT_EQ(match.Board(), "Wolf 3/2 | -");
        match.Run(&wolf, {&wolf}, "TransformCard",
                  "'FailureCard': {'BaseCard': {'Id': " + std::to_string(match.IdOf("Rat")) +
                      "}, 'Power': {'ConstantValue': " + power + "}}");
        EXPECT_EQ(match.Board(), board);
    }
}

TEST(TransformCard, CopiesACardOfTheMatch) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    // Bear becomes 4 + 2 = 6 attack for good. The copy on the opponent's side has to show that 6,
    // which tells it apart from a Bear fresh from the collection.
    match.Run(&bear, {&bear}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'Value': {'ConstantValue': 2}, 'Permanent': true");
    match.Run(&bear, {&match.Put("Wolf", match.Opponent)}, "TransformCard",
              "'CardReference': {'ReferenceStyle': 'ByRoleType'}");
    EXPECT_EQ(match.Board(match.Opponent), "Bear 6/5 | -");

    // One that was chosen from an offer comes as it is printed.
    match.Offers.push_back({std::make_shared<CcgRpc::HistoryCard>(), 0, bear.InstanceId});
    match.Offers.back().HistoryCard->set_card_id(bear.CardId);
    match.Run(&bear, {&match.Put("Wolf")}, "TransformCard",
              "'CardReference': {'ReferenceStyle': 'ChosenCustomUiCard'}");
    EXPECT_EQ(match.Board(), "Bear 6/5, Bear 4/5 | -");
}

TEST(TransformCard, ShowsBothHalvesOfADoubleCard) {
    TestMatch match;
    match.Define({"Pair", "Creature", 2, 0, 0, "", R"({"Subtypes": ["Double"]})"}).DoubleCardReferences = {
        {match.IdOf("Wolf")}, {match.IdOf("Spark")}};
    ServerCard& pair = match.Put("Pair", GameZoneName::Hand);
    match.Run(&pair, {&pair}, "SplitDoubleCard");
    CardList halves = match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::Hand);
    // Called to throw away the items of the split, so they are not mixed with those of the
    // transformation.
    match.History();
    match.Run(halves[0], {halves[0]}, "TransformCard", Into(match, "Bear") + ", 'ShowHiddenCards': true");
    EXPECT_EQ(match.Names(GameZoneName::Hand), "Bear, Spark");
    for (const ServerCard* card : match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::Hand))
        EXPECT_TRUE(card->IsRevealed) << card->GetCardName();
    // The last item names Spark alone, though both cards end up revealed. What comes before the
    // transformation is left open.
    EXPECT_TRUE(match.History().ends_with("TRANSFORM_CARD:Wolf,Bear REVEAL_HIDDEN:Spark"));
}

TEST(ChangeCard, ChangesTheCardItself) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::BeastFormChangeCount);
    EventListener listener(match, {WhenCardChanges});
    ServerCard& wolf = match.Put("Wolf");
    // The enchantment stays on the card through the change: 4 + 1 = 5 attack.
    match.Enchant(wolf, {{EnchantmentAttributeModificationType::Add, AttributeType::Attack, 1}});
    match.Run(&match.Hero(match.Me), {&wolf}, "ChangeCard", Into(match, "Bear") + ", 'ChangeType': 'BeastForm'");
    EXPECT_EQ(match.Board(), "Bear 5/5 | -");
    EXPECT_EQ(wolf.CardId, match.IdOf("Bear"));
    EXPECT_EQ(match.History(), "CHANGE_CARD:Bear");
    EXPECT_EQ(listener.Heard(), "Changes:Bear,Hero");
    EXPECT_EQ(match.QuestProgress(), 1);
    // Without a reference there is nothing to change into, and no item is added.
    match.Run(nullptr, {&wolf}, "ChangeCard");
    EXPECT_EQ(match.History(), "");
}

TEST(ChangeCardLaneType, ChangesTheLaneOfBothPlayers) {
    TestMatch match;
    // Wolf's lane 0 starts as Default and becomes Mania outright. Bear's lane 1 already has the
    // type Stealth, so Mania is added as its extra type. Rat is in the hand and has no lane to
    // change.
    const struct {
        ServerCard& Target;
        size_t Lanes;
        CardLaneType Type, ExtraType;
    } rows[] = {
        {match.Put("Wolf"), 2, CardLaneType::Mania, CardLaneType::None},
        {match.Put("Bear", GameZoneName::CreatureBoard, 1), 2, CardLaneType::Stealth, CardLaneType::Mania},
        {match.Put("Rat", GameZoneName::Hand), 0, CardLaneType::Default, CardLaneType::None},
    };
    for (const auto& [target, lanes, type, extraType] : rows) {
        // The rows share one match, so lane 0 is set back each time; otherwise Rat's row would
        // still find what Wolf's row left there.
        match.Cards.SetCreatureCardLaneTypes(0, CardLaneType::Default, CardLaneType::None);
        match.Run(nullptr, {&target}, "ChangeCardLaneType", "'NewLaneType': 'Mania'");
        const CcgRpc::HistoryQueue history = match.NewItems();
        ASSERT_EQ(history.queue_size(), lanes ? 1 : 0) << target.GetCardName();
        // Two lanes are reported for one target, the lane of each player.
        if (lanes)
            EXPECT_EQ(history.queue(0).affected_lanes_array_size(), lanes);
        // Asked for the opponent although the cards are the player's own, which shows that the
        // other side changed too.
        EXPECT_EQ(match.Cards.QueryCreatureBoardLaneType(match.Opponent.NetId, target.BoardLaneIndex), type);
        EXPECT_EQ(match.Cards.QueryCreatureBoardExtraLaneType(match.Opponent.NetId, target.BoardLaneIndex), extraType);
    }
}

}  // namespace
