/*
 * Checks how amounts written in content are turned into numbers, for effects (ActionValueData) and
 * for tests (ConditionalValueData). The fixture builds one player, one card and one trigger by
 * hand, without a match, and hands them to EvaluateValue through argument structs that point at
 * them. The amounts are read from JSON, so the defaults of fields left out are tested too.
 */
#include "rules/effects/Amounts.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "config/match/RandomIntegerGenerator.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

// Gives the card a board of its own with a single unbounded lane, so that it has a zone without
// any match behind it.
static ServerCard MakeCard(int id, int owner = 1) {
    DynamicGameZone board;
    board.Name = GameZoneName::CreatureBoard;
    board.ZoneType = GameZoneType::Board;
    board.LaneList = {Make<InfiniteCardLane>()};
    return {CardInstanceId(id), CardNetUid(id), 0, PlayerUniqueId(owner), board, 0, {}};
}

// Card 1 has 4 health, 2 attack and 3 empowers, its player 5 magica, 2 empowers and two colours; the trigger is
// worth 4.
class Amounts : public testing::Test {
protected:
    Amounts() {
        _self.NetId = PlayerUniqueId(1);
        _self.SetAttribute(AttributeType::Mana, 5);
        _self.SetRareAttribute(RareAttributeType::EmpowerCounter, 2);
        _self.StartingDeckColors = {CardSubtype::Strength, CardSubtype::Agility, CardSubtype::Neutral};
        _card.CurrentHealth = 4;
        _card.SetAttribute(AttributeType::Attack, 2);
        _card.SetRareAttribute(RareAttributeType::EmpowerCounter, 3);
    }

    PlayerState _self;
    ServerCard _card = MakeCard(1);
    // Holds the address of the member above, so what the constructor sets on the card is seen
    // here. The other roles stay empty, which the EventTarget row relies on.
    CardConditionalArguments _cards{.SelfCard = &_card};
    PlayerConditionalArguments _players{.SelfPlayerState = &_self};
    TriggerConditionalArguments _trigger{.TriggerValue = 4};
    RandomIntegerGenerator _generator{1};
};

TEST_F(Amounts, AreFoundByTheirMethodAndKeptWithinBounds) {
    // A bare constant is not multiplied: 3, not 15. Otherwise the value found is multiplied and
    // the constant added: 4 + 1 = 5, and 4 * 3 = 12 is cut to 10. The lower bound is 0 unless
    // MinValue says otherwise, and it beats a smaller MaxValue, hence 9. Roles nobody fills count
    // as 0. TotalEmpowerCount adds the player's 2 and the card's 3, and Neutral is no deck colour.
    struct {
        const char* Amount;
        int Expected;
    } cases[] = {
        {R"({"ConstantValue": 3, "ConstantMultiplier": 5})", 3},
        {R"({"ValueMethod": "TriggerValue", "ConstantValue": 1})", 5},
        {R"({"ValueMethod": "TriggerValue", "ConstantMultiplier": 3, "MaxValue": 10})", 10},
        {R"({"ValueMethod": "TriggerValue", "MinValue": 9, "MaxValue": 2})", 9},
        {R"({"ValueMethod": "TriggerValue", "ConstantMultiplier": -1})", 0},
        {R"({"ValueMethod": "TriggerValue", "ConstantMultiplier": -1, "MinValue": -10})", -4},
        {R"({"ValueMethod": "ValueOfCardHealth"})", 4},
        {R"({"ValueMethod": "ValueOfCardHealth", "CardRole": "EventTarget", "ConstantValue": 1})", 1},
        {R"({"ValueMethod": "ValueOfCardAttribute", "AttributeName": "Attack"})", 2},
        {R"({"ValueMethod": "ValueOfPlayerAttribute", "AttributeName": "Mana"})", 5},
        {R"({"ValueMethod": "ValueOfPlayerAttribute", "AttributeName": "Mana", "PlayerRole": "Opponent"})", 0},
        {R"({"ValueMethod": "AiCardValue"})", 0},
        {R"({"ValueMethod": "TotalEmpowerCount"})", 5},
        {R"({"ValueMethod": "NumStartingDeckColors"})", 2},
        {R"({"ValueMethod": "RandomRange", "MinRandom": 7, "MaxRandom": 7})", 7},
    };
    for (auto& [amount, expected] : cases)
        EXPECT_EQ(EvaluateValue(Json::Read<ActionValueData>(amount), _cards, _players, _trigger, _generator), expected)
            << amount;
}

TEST_F(Amounts, ValuesOfTestsAddUpAndHaveNoLowerBound) {
    auto sum = Json::Read<ConditionalValueData>(R"({"ValueMethod": "SumValues", "ConstantMultiplier": 2, "Values": [
        {"ValueMethod": "ValueOfCardHealth"}, {"ConstantValue": -7}]})");
    // The parts are added before multiplying: (4 - 7) * 2 = -6, which an effect's amount would
    // raise to 0.
    EXPECT_EQ(EvaluateValue(sum, {_cards, _players, _trigger}), -6);
    // Below 1 there is no upper bound either.
    sum.ConstantValue = 11;
    sum.MaxValue = -2;
    // The constant comes after the multiplier: -6 + 11 = 5, where adding it first would give (-3 +
    // 11) * 2 = 16.
    EXPECT_EQ(EvaluateValue(sum, {_cards, _players, _trigger}), 5);
}
