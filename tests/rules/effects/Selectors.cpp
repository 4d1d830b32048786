/*
 * Checks how card lists are sorted, cut and shuffled, how a requirement tests a player by role,
 * and how roles lead to players. The sorting tests share five cards and go through Sort, which
 * turns ids into cards, reads the rules from JSON, sorts with a generator of fixed seed and gives
 * the ids back. The tests of requirements and roles build their own players and need no cards.
 */
#include "rules/effects/Selectors.h"

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "base/Json.h"
#include "config/GameManager.h"
#include "config/match/RandomIntegerGenerator.h"
#include "rules/effects/NamedRequirements.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

// Cards 1 to 5 on the board of both players. Those of player 1 have odd ids, and card 3 stands in the other lane. Their
// attack is 1, 2, 0, 1, 2.
class Selectors : public testing::Test {
protected:
    Selectors() {
        DynamicGameZone board;
        board.Name = GameZoneName::CreatureBoard;
        board.ZoneType = GameZoneType::Board;
        board.LaneList = {Make<InfiniteCardLane>(), Make<InfiniteCardLane>()};
        for (int id = 1; id <= 5; id++) {
            const int lane = id == 3 ? 1 : 0;
            _cards.push_back(std::make_unique<ServerCard>(
                CardInstanceId(id), CardNetUid(id), 0, PlayerUniqueId(id % 2 ? 1 : 2), board, lane, EnchantmentList()));
            // The remainder makes ties on purpose: cards 1 and 4 have attack 1, cards 2 and 5 have
            // attack 2.
            _cards.back()->SetAttribute(AttributeType::Attack, id % 3);
        }
    }

    // Ids start at 1 and places at 0, so an id outside 1 to 5 reads past the list.
    ServerCard& CardOf(int id) { return *_cards[static_cast<size_t>(id - 1)]; }

    // The default order matches none of the full sorted orders, so a sort that did nothing would
    // be noticed.
    std::vector<int> Sort(std::string_view rules, std::vector<int> order = {4, 2, 5, 1, 3}) {
        CardList list;
        for (int id : order)
            list.push_back(&CardOf(id));
        // A new generator with the same seed for each call makes the result depend on the rules
        // and the starting order alone.
        RandomIntegerGenerator generator(7);
        SortList(list, Json::Read<CardListSort>(rules), {}, {}, {}, generator);
        std::vector<int> ids;
        for (const ServerCard* card : list)
            ids.push_back(card->InstanceId.Id);
        return ids;
    }

    std::vector<std::unique_ptr<ServerCard>> _cards;
};

TEST_F(Selectors, SortOrdersAndCuts) {
    // Traced for attack with the highest first: 5 and 2 have 2, 4 and 1 have 1, and 3 has 0, which
    // gives 5, 2, 4, 1, 3. By zone, lane 0 holds 1 and 5 of player 1, then 2 and 4 of player 2;
    // card 3 follows from lane 1. A count of 9 is more than there are and keeps all five.
    struct {
        const char* Rules;
        std::vector<int> Expected;
    } cases[] = {
        {R"({"Method": "ByInstanceId"})", {1, 2, 3, 4, 5}},
        {R"({"Method": "ByInstanceId", "Order": "HighestFirst", "NumToReturn": {"ConstantValue": 2}})", {5, 4}},
        // Equal attributes fall back to the id, in the same direction.
        {R"({"Method": "ByAttribute", "SortAttribute": "Attack"})", {3, 1, 4, 2, 5}},
        {R"({"Method": "ByAttribute", "SortAttribute": "Attack", "Order": "HighestFirst"})", {5, 2, 4, 1, 3}},
        // By lane, and in each by player.
        {R"({"Method": "ByZoneOrder"})", {1, 5, 2, 4, 3}},
        // A negative constant leaves out as many.
        {R"({"Method": "ByInstanceId", "NumToReturn": {"ConstantValue": -1, "MinValue": -1}})", {1, 2, 3, 4}},
        // Without an event its value is 0, and only a constant 0 keeps all.
        {R"({"Method": "ByInstanceId", "NumToReturn": {"ValueMethod": "TriggerValue"}})", {}},
        {R"({"Method": "ByInstanceId", "NumToReturn": {"ConstantValue": 9}})", {1, 2, 3, 4, 5}},
    };
    for (auto& [rules, expected] : cases)
        EXPECT_EQ(Sort(rules), expected) << rules;
}

TEST_F(Selectors, SortByPlaceDoesNotDependOnTheOrderBefore) {
    constexpr const char* ByZone = R"({"Method": "ByZoneOrder"})";
    // Cards 1 and 5 share lane and player, as do 2 and 4, and the two lists hold each pair the
    // other way round. A sort that left such ties as it found them would fail.
    EXPECT_EQ(Sort(ByZone, {5, 4, 3, 2, 1}), Sort(ByZone, {2, 1, 4, 3, 5}));
}

TEST_F(Selectors, ChanceShufflesTheOrderThatItFinds) {
    constexpr const char* Random = R"({"Method": "Random"})";
    const std::vector inOrder{1, 2, 3, 4, 5};
    // The seed is fixed, so this does not vary from run to run. Another generator or way of
    // shuffling could give the starting order back by chance.
    EXPECT_NE(Sort(Random, inOrder), inOrder);
    EXPECT_NE(Sort(Random, inOrder), Sort(Random));
    EXPECT_EQ(Sort(Random), Sort(Random)) << "the same seed";
}

TEST_F(Selectors, SortKeepsTheFirstCardOfEachName) {
    auto set = Make<CardSet>();
    for (int id : {1, 2}) {
        auto card = Make<Card>();
        card->ResourceId.Id = id;
        card->Name = "Wolf";
        set->Cards.push_back(card);
    }
    GameManager::Instance().Config = Make<GameConfiguration>();
    GameManager::Instance().Config->CardCollection = {set};
    // Two different cards with one name: the name has to count, not the card id. With the highest
    // first, card 4 is met before card 2 and stays. The other three are given no card here and are
    // not taken for duplicates of each other.
    CardOf(2).CardId = 1;
    CardOf(4).CardId = 2;
    EXPECT_EQ(Sort(R"({"Method": "ByInstanceId", "Order": "HighestFirst", "RequireUniqueNames": true})"),
              (std::vector{5, 4, 3, 1}));
    // Reached after a mismatch too, because EXPECT does not leave the test.
    ClassWideBase::ResetAll();
}

// Notes each result that is reported: a creature for true, nothing for false.
struct WitnessedTest final : IPlayerConditionalExpression {
    const ClassInfo& GetClass() const override { return IPlayerConditionalExpression::StaticClass(); }
    bool Evaluate(PlayerState* lhs, const PlayerConditionalArguments&, const CardConditionalArguments&,
                  const TriggerConditionalArguments&, PlayerConditionalLog&) const override {
        // A role that nobody fills arrives as null and has to fail the test quietly.
        return lhs && lhs->IsMyTurn;
    }
    void ReportResult(PlayerConditionalLog& log, bool result) const override {
        // The log serves as a notebook: one entry for each report, in the order of the calls.
        log.TestSuccessSubtypes.push_back(result ? CardSubtype::Creature : CardSubtype::None);
    }
};

TEST(Requirements, TestThePlayerInTheirRoleAndReportEveryResult) {
    // The using declaration makes the role public here, so that one requirement can be tried with
    // several roles.
    struct WitnessedRequirement final : GenericPlayerRequirement<WitnessedTest> {
        using GenericPlayerRequirement<WitnessedTest>::_lhsPlayer;
        const ClassInfo& GetClass() const override { return IPlayerRequirement::StaticClass(); }
    } requirement;
    PlayerState self, opponent;
    self.IsMyTurn = true;
    PlayerConditionalArguments players{.SelfPlayerState = &self, .OpponentPlayerState = &opponent};
    PlayerConditionalLog log;
    EXPECT_TRUE(requirement.IsRequirementMet(log, players, {}, {}));
    requirement._lhsPlayer = PlayerRole::Opponent;
    EXPECT_FALSE(requirement.IsRequirementMet(log, players, {}, {}));
    // No event target is set, so the test gets no player. Its failure must still be reported, as
    // the third entry below.
    requirement._lhsPlayer = PlayerRole::EventTarget;
    EXPECT_FALSE(requirement.IsRequirementMet(log, players, {}, {}));
    EXPECT_EQ(log.TestSuccessSubtypes, (std::vector{CardSubtype::Creature, CardSubtype::None, CardSubtype::None}));
}

// The two roles have the same number: players count theirs in another order than cards.
TEST(ConditionalArguments, RolesOfCardsAndPlayersDiffer) {
    PlayerState eventTarget, decisionTarget;
    PlayerConditionalArguments players{.EventTargetPlayerState = &eventTarget,
                                       .DecisionTargetPlayerState = &decisionTarget};
    // The type of the role has to decide which player is found, since the number alone fits both.
    // A role without a player gives null.
    EXPECT_EQ(players.GetEventRolePlayerState(PlayerRole::EventTarget), &eventTarget);
    EXPECT_EQ(players.GetEventRolePlayerState(CardRole::DecisionTarget), &decisionTarget);
    EXPECT_EQ(players.GetEventRolePlayerState(CardRole::CustomUITarget), nullptr);
}
