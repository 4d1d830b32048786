/*
 * Plays a short scene in each special lane and compares the result with a line of text. The lane
 * rules come from the game's real content, while the match runs on a TestHost, so decisions go
 * through the host as they would from a player. Table sets up the scene and offers the moves, a
 * row of Rules makes the moves and sums up what happened, and the one test at the end walks
 * through the rows with a new Table for each.
 */
#include <gtest/gtest.h>

#include "config/match/Lanes.h"
#include "rules/state/EnchantmentUtilities.h"
#include "tests/support/rules/TestHost.h"

using enum GameZoneName;

namespace {

struct GameContent : GameConfiguration {
    GameContent() { LoadSourceGameConfiguration(); }
};

// Ann and Ben have a bear each in the left lane, which follows a rule. Ann begins.
class Table {
public:
    // Prepare changes the configuration before the bears are put down. Both bears must lie on the
    // board before Begin, and since members are built in order of declaration, Host has to stay
    // ahead of them.
    explicit Table(CardLaneType lane)
        : Host({.Prepare =
                    [lane](GameConfiguration& configuration) {
                        // Static, so that the content is loaded once and shared by all tables,
                        // which only copy from it.
                        static const GameContent content;
                        configuration.LaneTriggers = content.LaneTriggers;
                        // What the lanes bring into play.
                        configuration.CardCollection.insert(configuration.CardCollection.end(),
                                                            content.CardCollection.begin(),
                                                            content.CardCollection.end());
                        // Has to follow the insertion, so that the index covers the added cards
                        // too.
                        configuration.IndexCards();
                        // Lane 0 follows the rule under test. Lane 1 is plain, so a scene can use
                        // it for comparison or as a place to move to.
                        configuration.Zones.front()->LaneList = {MakeLane(lane), MakeLane(CardLaneType::Default)};
                    }}),
          Bear(Host.Put("Bear", Host.Ann)),
          Enemy(Host.Put("Bear", Host.Ben)) {
        Host.Begin();
    }

    ServerCard& Summon(std::string_view name, int32_t lane = 0) {
        // The card goes to the hand first and is then played through a decision, so the lane may
        // refuse it. The returned card is therefore not sure to be on the board.
        ServerCard& card = Host.Put(name, Host.Ann, Hand);
        Do(MakeDecision(CcgRpc::PLAY, &card, nullptr, lane));
        return card;
    }
    void Attack(const ServerCard& target) { Do(MakeDecision(CcgRpc::ATTACK, &Bear, &target)); }
    void Do(const CcgRpc::Decision& decision) {
        // Fills the magica up again before each decision, so a scene can play several cards
        // without counting costs.
        Host.Ann.State->SetAttribute(AttributeType::Mana, Magica);
        // The open list knows neither the new cards nor the magica. A refused decision brings another one.
        Host.Send(Host.Ann, MakeDecision(CcgRpc::INVALID_DECISION_TYPE));
        Host.Send(Host.Ann, decision);
    }
    std::string Board() const { return Host.Board(Host.Ann); }
    static std::string Tell(const ServerCard& card, AttributeType attribute) {
        return std::to_string(card.QueryAttribute(attribute).Value);
    }
    // "30, 29": the health of both.
    std::string Health() const {
        return std::to_string(Host.Hero(Host.Ann).CurrentHealth) + ", " +
               std::to_string(Host.Hero(Host.Ben).CurrentHealth);
    }
    size_t HandSize(const TestHost::Player& player) const {
        return Host.Match.CardCatalog->GatherCardsInZone(player.State->NetId, Hand).size();
    }

    // What Ann has before each decision.
    static constexpr int32_t Magica = 12;

    TestHost Host;
    ServerCard& Bear;
    ServerCard& Enemy;

private:
    static Ptr<ICardLane> MakeLane(CardLaneType type) {
        auto lane = Make<SizedCardLane>();
        lane->LaneType = type;
        // Four places leave room for each scene, which puts no more than a few cards into a lane.
        lane->Capacity = 4;
        return lane;
    }
};

struct Rule {
    CardLaneType Lane;
    // A plain function pointer, which the lambdas below fit because they capture nothing.
    std::string (*Play)(Table&);
    const char* Outcome;
};

// What players read of each lane stands in the texts, as "lane.stealth.description".
const Rule Rules[] = {
    {CardLaneType::Stealth,
     [](Table& t) {
         // Cover lasts through Ben's turn and is gone when Ann's next turn begins, hence three
         // readings.
         const ServerCard& wolf = t.Summon("Wolf");
         const std::string before = t.Tell(wolf, AttributeType::Cover);
         t.Host.Pass(t.Host.Ann);
         const std::string meanwhile = t.Tell(wolf, AttributeType::Cover);
         t.Host.Pass(t.Host.Ben);
         return before + ", " + meanwhile + ", " + t.Tell(wolf, AttributeType::Cover);
     },
     "1, 1, 0"},
    {CardLaneType::Campfire,
     [](Table& t) {
         // Wounded on purpose, as healing would not show at full health. Over one round it rises
         // from 1 to 3.
         t.Bear.CurrentHealth = 1;
         t.Host.Pass(t.Host.Ann);
         t.Host.Pass(t.Host.Ben);
         return t.Board();
     },
     "Bear 4/3 | -"},
    {CardLaneType::Windy,
     [](Table& t) {
         // After both turns each bear has changed to the right lane, so both boards are compared.
         t.Host.Pass(t.Host.Ann);
         t.Host.Pass(t.Host.Ben);
         return t.Board() + ", " + t.Host.Board(t.Host.Ben);
     },
     "- | Bear 4/5, - | Bear 4/5"},
    {CardLaneType::Armory, [](Table& t) { return t.Summon("Wolf"), t.Board(); }, "Wolf 5/2, Bear 4/5 | -"},
    {CardLaneType::Venom, [](Table& t) { return t.Attack(t.Enemy), t.Board() + ", " + t.Host.Board(t.Host.Ben); },
     "- | -, - | -"},
    {CardLaneType::Warzone, [](Table& t) { return t.Summon("Wolf", 1), t.Board(); }, "Bear 5/5 | Wolf 3/2"},
    {CardLaneType::Fortifications, [](Table& t) { return t.Summon("Sentry"), t.Board(); }, "Sentry 1/6, Bear 4/5 | -"},
    {CardLaneType::Renewal, [](Table& t) { return t.Tell(t.Bear, AttributeType::Regenerate); }, "1"},
    {CardLaneType::Jail, [](Table& t) { return t.Attack(t.Host.Hero(t.Host.Ben)), t.Health(); }, "30, 30"},
    {CardLaneType::Library,
     [](Table& t) {
         t.Enemy.CurrentHealth = 1;
         // Taken before the attack, so that the difference is just the card Ben draws when his
         // bear dies.
         const size_t before = t.HandSize(t.Host.Ben);
         t.Attack(t.Enemy);
         return std::to_string(t.HandSize(t.Host.Ben) - before);
     },
     "1"},
    {CardLaneType::Lucky,
     [](Table& t) {
         const ServerCard& wolf = t.Summon("Wolf");
         // Counting the keywords keeps the outcome the same whichever one the Wolf gets.
         return std::to_string(EnchantmentUtilities::GetKeywordsOnCard(wolf).size());
     },
     "1"},
    {CardLaneType::Zoo, [](Table& t) { return t.Summon("Kettle Ram"), t.Board(); }, "Kettle Ram 3/3, Bear 4/5 | -"},
    {CardLaneType::Plunder,
     [](Table& t) {
         t.Attack(t.Host.Hero(t.Host.Ben));
         // Do sets the magica to 12 right before the attack, so what exceeds 12 comes from the
         // lane.
         return std::to_string(t.Host.Ann.State->QueryAttribute(AttributeType::Mana).Value - Table::Magica);
     },
     "1"},
    {CardLaneType::Temple,
     [](Table& t) {
         // Lowered first, as a gain from the full 30 could be hard to tell. Summoning one creature
         // then gives 21, and Ben's health stays as it was.
         t.Host.Hero(t.Host.Ann).CurrentHealth = 20;
         t.Summon("Wolf");
         return t.Health();
     },
     "21, 30"},
    {CardLaneType::Surplus,
     [](Table& t) {
         // Sums the power of the creatures in Ann's hand, as the one that grows need not be known.
         // The Rat enters and leaves the hand between the two sums and so counts in neither.
         auto power = [&] {
             int32_t sum = 0;
             for (const ServerCard* card : t.Host.Match.CardCatalog->GatherCardsInZone(t.Host.Ann.State->NetId, Hand))
                 sum += card->HasSubtype(CardSubtype::Creature) ? card->QueryAttribute(AttributeType::Attack).Value : 0;
             return sum;
         };
         const int32_t before = power();
         t.Summon("Rat");
         return std::to_string(power() - before);
     },
     "1"},
    {CardLaneType::Mage_Tower,
     [](Table& t) {
         t.Summon("Spark");
         const std::string before = t.Board();
         // The extra point of power holds only until the end of the turn, so the board is read
         // before and after.
         t.Host.Pass(t.Host.Ann);
         return before + ", " + t.Board();
     },
     "Bear 5/5 | -, Bear 4/5 | -"},
    {CardLaneType::Altar_Of_Silence, [](Table& t) { return std::to_string(t.Summon("Sentry").Silenced); }, "1"},
    {CardLaneType::Sewer,
     [](Table& t) {
         // It is too strong for this lane.
         t.Summon("Mammoth");
         // The Wolf still gets in, which shows that the lane turned away the Mammoth and not
         // creatures in general.
         t.Summon("Wolf");
         return t.Board();
     },
     "Wolf 3/2, Bear 4/5 | -"},
    {CardLaneType::City_Gates,
     [](Table& t) {
         ServerCard& gate = t.Host.Put("Gate of Bellward", t.Host.Ben);
         t.Summon("Wolf");
         const std::string shut = t.Board();
         // While the gate stands the first Wolf cannot enter. At 1 health a single attack brings
         // the gate down, and the next Wolf finds the lane open.
         gate.CurrentHealth = 1;
         t.Attack(gate);
         t.Summon("Wolf");
         return shut + ", " + t.Board();
     },
     "Bear 4/5 | -, Wolf 3/2, Bear 4/5 | -"},
    {CardLaneType::Graveyard,
     [](Table& t) {
         // Low enough for one attack to kill it. Its owner Ben gets the new creature, so his board
         // is read.
         t.Enemy.CurrentHealth = 1;
         t.Attack(t.Enemy);
         return t.Host.Board(t.Host.Ben);
     },
     "Moss Pup 1/3 | -"},
    {CardLaneType::Mania, [](Table& t) { return t.Summon("Wolf"), t.Health(); }, "30, 29"},
    {CardLaneType::Moonlight,
     [](Table& t) {
         // The Bear's 4 damage takes Ben from 26 to 22, and the Bear grows from 4/5 to 5/6.
         t.Host.Hero(t.Host.Ben).CurrentHealth = 26;
         t.Attack(t.Host.Hero(t.Host.Ben));
         return t.Board();
     },
     "Bear 5/6 | -"},
    {CardLaneType::Killing_Field,
     [](Table& t) {
         // The dying bear still strikes back: 5-4 leaves 1 health, and the kill brings the power
         // to 5.
         t.Enemy.CurrentHealth = 1;
         t.Attack(t.Enemy);
         return t.Board();
     },
     "Bear 5/1 | -"},
    {CardLaneType::Docks,
     [](Table& t) {
         const ServerCard& oarsman = t.Host.Put("Hidden Oarsman", t.Host.Ann, None, 1);
         // Counted after the Oarsman is in place, so only the card gained by activating it makes
         // the difference. It ends up beside the Bear in the left lane.
         const size_t before = t.HandSize(t.Host.Ann);
         t.Do(MakeDecision(CcgRpc::ACTIVATE, &oarsman));
         return t.Board() + ", " + std::to_string(t.HandSize(t.Host.Ann) - before);
     },
     "Bear 4/5, Hidden Oarsman 3/3 | -, 1"},
};

TEST(LaneRules, DoWhatTheyTell) {
    for (const Rule& rule : Rules) {
        // A new host for each rule, because the scenes change health, hands and turns.
        Table table(rule.Lane);
        EXPECT_EQ(rule.Play(table), rule.Outcome) << ToString(rule.Lane);
    }
}

}  // namespace
