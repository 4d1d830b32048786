/*
 * Reads the tests that content can ask from JSON, and checks for which cards, players, lanes,
 * collection cards and events they hold. The fixture sets up one position and hands it to Evaluate
 * as Cards, Players and Trigger. ExpectCards, ExpectPlayers and ExpectLanes go through rows of
 * name, fields and expected answer, and Names() puts the subjects that pass into a short text. A
 * test first changes the position and then lists its rows, so a change made halfway alters what
 * the rows after it mean. Rows for other kinds of tests are evaluated in loops of their own.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/conditions/CardRelationTests.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneName;

namespace {

// HoldsFor is written the way Names() writes it: "none", "all", a list in the order of the
// subjects, or "all but" such a list.
struct Row {
    std::string Name, Fields, HoldsFor;
};

// What a test of content holds for.
//
//     my side       Bear (wounded, with a Sword), Wolf | Sentry   the right lane is full, the left one nearly
//     other side    Viper | -
//     elsewhere     Bolt in my hand, Rat and Twins in my deck, the dead Paragon in my discard pile
//
// The Bear acts, the Viper set it off, it happened to the Wolf, the player chose the Sword, and the dead Paragon in a
// window.
class Conditionals : public testing::Test {
protected:
    Conditionals() {
        // A list with one entry is enough to make the Bear a hunter, even though that entry is
        // None.
        Match.Configuration->FindCardByName("Bear")->HuntTypes = {TreasureHuntType::None};
        // This subtype is what CityGatesCheck reacts to; without it the rows for lanes would not
        // tell the left lanes from the right ones.
        Match.Configuration->FindCardByName("Viper")->Subtypes.push_back(CardSubtype::City_Gates);
        // Legendary, unique and dealing damage: the rows for these three properties hold for Bolt
        // and for no other subject.
        Match.Define({"Bolt", "Action", 1, 0, 0, "", R"({"Rarity": "Legendary", "Unique": true,
            "ActionPlayInformation": [{"EffectGroup": {"Effects": [
                {"CardActions": [{"Action": {"$type": "CardActions.Damage"}}]}]}}]})"});
        // Carries every keyword that HasAllStandardKeywords asks for. CannotAttack is there for
        // MayAttack, which heeds it just when RespectCannotAttackAttribute is set.
        Match.Define({"Paragon", "Creature", 9, 3, 1,
                      "Ward, Taunt, Breakthrough, Regenerate, Charge, Deathtouch, Drain, Rally 1, CannotAttack"});
        Match.Define({"Twins", "Creature", 3, 0, 1, "",
                      R"({"Subtypes": ["Double"], "DoubleCardReferences": [{"resourceId": 4}, {"resourceId": 9}]})"});
        // The Twins name their halves by number, 4 and 9, and some rows below ask for card 4. If
        // the test collection changes its numbering, these two checks fail first and tell why the
        // rows do.
        EXPECT_EQ(Match.IdOf("Wolf"), 4);
        EXPECT_EQ(Match.IdOf("Viper"), 9);

        Bear = &Match.Put("Bear");
        Wolf = &Match.Put("Wolf");
        // Goes through the hand first, so that PreviousZone has a card to find. A card put
        // straight onto the board would not have come from there.
        Sentry = &Match.Put("Sentry", Hand);
        Match.Move(*Sentry, GameZoneType::Board, 1);
        Viper = &Match.Put("Viper", Match.Opponent);
        Sword = &Match.Put("Sword");
        Bolt = &Match.Put("Bolt", Hand);
        Rat = &Match.Put("Rat", Deck);
        Twins = &Match.Put("Twins", Deck);
        Paragon = &Match.Put("Paragon");
        // The returned card is the one in the discard pile, and it joins the subjects. Cards keeps
        // the Paragon that died, so IsDiscardCopy can ask whether one is the copy of the other.
        ServerCard* deadParagon = Match.Cards.MoveToDeathrattle(Match.State(), Paragon);
        // This order is also the order of names in the expected lists, so a new subject belongs at
        // a place that suits the rows.
        Subjects = {Bear, Wolf, Sentry, Viper, Sword, Bolt, Rat, Twins, deadParagon};
        // With Bear and Wolf in a lane for three, one place is left; the Sentry alone fills a lane
        // for one. The opponent's lanes are left as they are.
        GiveCapacity(Match.Me, 0, 3);
        GiveCapacity(Match.Me, 1, 1);

        // Filled by position, so a member inserted in the middle of the struct would shift the
        // roles. The last entry is the targeted lane, my left one.
        Cards = {&Match.Cards, Bear, Viper, Wolf, Sword, Paragon, {CreatureBoard, Match.Me.NetId, 0}};
        Players = {&Match.Cards, &Match.Me, &Match.Opponent, &Match.Me, nullptr, &Match.Opponent};
    }

    void GiveCapacity(const PlayerState& player, size_t lane, int32_t capacity) {
        // Changes the number alone and moves no card, so a lane can be made full by lowering its
        // capacity to the cards it holds.
        Match.Cards.FindGameZone(player.NetId, CreatureBoard)->LaneList[lane].As<SizedCardLane>()->Capacity = capacity;
    }

    // Reads a test as content writes it, with ' in place of ".
    template <class T>
    Ptr<T> Read(const std::string& family, const std::string& name, const std::string& fields) {
        // IsDying with 'Dying': 'IsNot' becomes {"$type": "CardConditionals.IsDying", "Dying":
        // "IsNot"}. The comma is left out when there are no fields, and every single quote is
        // replaced, so a value cannot contain one.
        std::string text = "{'$type': '" + family + "." + name + "'" + (fields.empty() ? "" : ", ") + fields + "}";
        return Json::Read<Ptr<T>>(Text::Replace(text, "'", "\""));
    }

    // "all but Wolf" when that is shorter.
    template <class List, class Holds, class NameOf>
    std::string Names(const List& subjects, Holds holds, NameOf nameOf) {
        std::vector<std::string> yes, no;
        for (const auto& subject : subjects)
            (holds(subject) ? yes : no).push_back(nameOf(subject));
        if (yes.empty())
            return "none";
        // Equal halves are listed by those that pass. Of nine cards, four are named and five
        // become "all but" the other four; of two players, a single one is named. Because of this,
        // one more subject can turn a row from one form into the other.
        return yes.size() <= no.size() ? Text::Join(yes, ", ") : no.empty() ? "all" : "all but " + Text::Join(no, ", ");
    }

    void ExpectCards(std::initializer_list<Row> rows) {
        // Without a card, only these hold: it carries nothing and shares nothing.
        const std::vector<std::string> holdForNone = {
            "HasItemEquipped 'EquipState': 'NoEquipment'",
            "SharesCreatureTypeWithWielder 'Check': 'DoesNot'",
            "SharesCreatureTypeWithWielder 'Item': 'DecisionTarget', 'Check': 'DoesNot'",
            "SharesAttributeType 'Check': 'DoesNot'",
            "SharesCreatureType 'Check': 'DoesNot'",
        };
        for (const auto& [name, fields, expected] : rows) {
            auto test = Read<ICardConditionalExpression>("CardConditionals", name, fields);
            auto holds = [&](ServerCard* card) { return test->Evaluate(card, Cards, Players, Trigger); };
            // This text is also the key for the list above, so a row that is worded or spaced
            // differently has to be changed there too.
            std::string row = name + " " + fields;
            EXPECT_EQ(Names(Subjects, holds, std::mem_fn(&ServerCard::GetCardName)), expected) << row;
            // Every row is also asked about no card at all, which has to give an answer and must
            // not crash. For most tests the answer is no, in the negative form as well.
            EXPECT_EQ(holds(nullptr), std::ranges::find(holdForNone, row) != holdForNone.end()) << row;
        }
    }

    void ExpectPlayers(std::initializer_list<Row> rows) {
        for (const auto& [name, fields, expected] : rows) {
            auto test = Read<IPlayerConditionalExpression>("PlayerConditionals", name, fields);
            // Nothing is written through this log, as neither a history nor an acting card is set.
            // What tests report is checked in TellHowTheyWent.
            PlayerConditionalLog log;
            auto holds = [&](PlayerState* player) { return test->Evaluate(player, Players, Cards, Trigger, log); };
            EXPECT_EQ(Names(Match.State().Players, holds, std::mem_fn(&PlayerState::Name)), expected) << name << fields;
            // Without a player no test holds, and unlike for cards there are no exceptions.
            EXPECT_FALSE(holds(nullptr)) << name << fields;
        }
    }

    void ExpectLanes(std::initializer_list<Row> rows) {
        // My hand is among them to show what a test answers for a lane that is not on the creature
        // board.
        const std::pair<std::string, LaneIdentifier> lanes[] = {
            {"my left", {CreatureBoard, Match.Me.NetId, 0}},
            {"my right", {CreatureBoard, Match.Me.NetId, 1}},
            {"other left", {CreatureBoard, Match.Opponent.NetId, 0}},
            {"other right", {CreatureBoard, Match.Opponent.NetId, 1}},
            {"my hand", {Hand, Match.Me.NetId, 0}},
        };
        for (const auto& [name, fields, expected] : rows) {
            auto test = Read<ILaneConditionalExpression>("LaneConditionals", name, fields);
            auto holds = [&](const auto& lane) {
                // The lane arguments hold the catalog alone, so a test that compares with an
                // acting lane finds none.
                return test->Evaluate(lane.second, {.CardCatalog = &Match.Cards}, Cards, Players);
            };
            EXPECT_EQ(Names(lanes, holds, [](const auto& lane) { return lane.first; }), expected) << name << fields;
        }
    }

    TestMatch Match;
    ServerCard *Bear, *Wolf, *Sentry, *Viper, *Sword, *Bolt, *Rat, *Twins, *Paragon;
    CardList Subjects;
    CardConditionalArguments Cards;
    PlayerConditionalArguments Players;
    TriggerConditionalArguments Trigger;
};

TEST_F(Conditionals, OfACardsOwnState) {
    // The Sword raises the Bear's attack above the 4 it has by itself, which the AttributeValue
    // rows need. UseWielderAsSource lets the Sword answer with its bearer's attack.
    Sword->SetItemTarget(*Bear, Match.Cards);
    // Freeze and PermFreeze go to different cards, so that the rows of IsFrozen can show that it
    // keeps the two apart.
    Match.Enchant(*Wolf, {{EnchantmentAttributeModificationType::Set, AttributeType::Freeze, 1}});
    Match.Enchant(*Sentry, {{EnchantmentAttributeModificationType::Set, AttributeType::PermFreeze, 1}});
    Rat->AddToJournal(CardJournal::EnteredDiscard);
    Rat->AddToJournal(CardJournal::Summoned);
    // With the next turn, the deeds above count as those of the last one.
    Rat->OnStartTurn(Match.Me.NetId, Match.State());
    // Has to stay behind the start of the turn above. Bolt entered the discard pile in this turn
    // and the Rat in the last one, so the Rat passes neither form of EnteredDiscardThisTurn.
    Bolt->AddToJournal(CardJournal::EnteredDiscard);

    Bear->RecalculateEnchantments();
    // Below the 5 the Bear has by itself, so it counts as damaged, and exactly the 3 that
    // CurrentHealthValue asks for, which shows that the bound is included.
    Bear->CurrentHealth = 3;
    Bear->NumTurns = 2;
    Bear->ActionCountThisTurn = 1;
    Bear->NumTimesActivated = 2;
    // The marks sit on the Bear because it is the acting card, whose marks are compared with the
    // card in question; the Wolf matches. A subtype is stored as its number, so RareAttributeValue
    // sees more than nothing.
    Bear->SetRareAttribute(RareAttributeType::ManyKinChampion2, static_cast<int32_t>(CardSubtype::Wolf));
    Bear->SetRareAttribute(RareAttributeType::ManyKinChampion4, static_cast<int32_t>(CardSubtype::Reptile));
    Sentry->Silenced = Sentry->HasPowerDebuff = true;
    Viper->MarkedForDeath = true;
    Rat->IsRevealed = true;
    // Both started in a deck, but the Viper in mine, as the next line says, and it now belongs to
    // the opponent. For the current owner's deck the Rat alone remains.
    Rat->StartedInDeck = Viper->StartedInDeck = true;
    Viper->OriginalOwnerNetId = Match.Me.NetId;
    Match.Me.IncrementActionLevel(Bolt->CardId);
    // Sets the level to 2 outright, whatever the call before made of it.
    Match.Me.ActionLevels[Bolt->CardId] = 2;

    // A negative form is often the exact opposite, but not where a card falls under neither, such
    // as the Rat for SummonedThisTurn. SubtypeCount counts an entry as often as it is listed:
    // Strength, Beast and Strength give 3 for the Bear, while the Wolf, which is no beast, gets 2.
    // The Sword hunts through its bearer unless UseWielderAsHunter is off. A Zone test without a
    // mask holds for nothing.
    ExpectCards({
        {"ActionCountThisTurn", "'Is': 'GreaterThan'", "Bear"},
        {"AttributeValue", "'AttributeName': 'Attack', 'Is': 'GreaterThan', 'Value': {'ConstantValue': 4}", "Bear"},
        {"AttributeValue",
         "'AttributeName': 'Attack', 'Is': 'GreaterThan', 'Value': {'ConstantValue': 4}, 'UseWielderAsSource': true",
         "Bear, Sword"},
        {"CheckActionLevel", "'Is': 'EqualTo'", "Bolt"},
        {"CheckActionLevel", "'Is': 'EqualTo', 'Owner': 'Opponent'", "none"},
        {"CheckActionLevel", "'Is': 'LessThan', 'Owner': 'DecisionTarget'", "none"},
        {"CurrentHealthValue", "'Current_Health': 'GreaterThanOrEqualTo', 'HealthValue': {'ConstantValue': 3}",
         "Bear, Sentry"},
        // Cards without health are neither.
        {"Damaged", "", "Bear"},
        {"Damaged", "'Check': 'IsNot'", "all but Bear, Sword, Bolt"},
        // The negative form asks about the whole match.
        {"EnteredDiscardThisTurn", "", "Bolt, Paragon"},
        {"EnteredDiscardThisTurn", "'Check': 'DidNot'", "all but Bolt, Rat, Paragon"},
        {"ManyKinChampionMatch", "", "Wolf"},
        {"HasAllStandardKeywords", "", "all but Paragon"},
        {"HasAllStandardKeywords", "'Check': 'Has'", "Paragon"},
        {"HasStandardKeyword", "", "Sentry, Viper, Paragon"},
        {"HasStandardKeyword", "'Check': 'HasNot'", "all but Sentry, Viper, Paragon"},
        {"HasTreasureHunt", "", "Bear, Sword"},
        {"HasTreasureHunt", "'UseWielderAsHunter': false", "Bear"},
        {"HasTreasureHunt", "'Check': 'IsNotHunter'", "all but Bear, Sword"},
        {"IsDamageAction", "", "Bolt"},
        {"IsDamageAction", "'Check': 'IsNot'", "all but Bolt"},
        {"IsDying", "", "Viper"},
        {"IsDying", "'Dying': 'IsNot'", "all but Viper"},
        {"IsFrozen", "", "Wolf"},
        {"IsFrozen", "'Check': 'IsNot'", "all but Wolf"},
        {"IsFrozen", "'IsPermanent': true", "Sentry"},
        {"IsLegendary", "", "Bolt"},
        {"IsLegendary", "'Check': 'IsNot'", "all but Bolt"},
        {"IsRevealed", "", "Rat"},
        {"IsRevealed", "'Revealed': 'IsNot'", "all but Rat"},
        {"IsUnique", "", "Bolt"},
        {"IsUnique", "'Check': 'IsNot'", "all but Bolt"},
        {"MatchesCardResource", "'SpecificMatch': {'CardIdReference': 4}", "Wolf"},
        {"MatchesCardResource", "'SpecificMatch': {'CardIdReference': 4}, 'Check': 'IsNot'", "all but Wolf"},
        // The Wolf is frozen, the Sentry asleep.
        {"MayAttack", "", "Bear, Sword, Rat, Paragon"},
        {"MayAttack", "'RespectCannotAttackAttribute': true", "Bear, Sword, Rat"},
        {"NumTimesAbilityUsed", "'Is': 'EqualTo', 'Value': {'ConstantValue': 2}", "Bear"},
        {"PreviousZone", "'ZoneTypeMask': {'List': ['Hand', 'View']}", "Sentry"},
        {"PreviousZone", "'ZoneTypeMask': {'List': ['Hand', 'View']}, 'Check': 'WasNotIn'", "all but Sentry"},
        {"RareAttributeValue", "'AttributeName': 'ManyKinChampion2', 'Is': 'GreaterThan'", "Bear"},
        {"Silenced", "", "Sentry"},
        {"Silenced", "'Check': 'IsNot'", "all but Sentry"},
        {"StartedInCurrentOwnersDeck", "", "Rat"},
        {"StartedInCurrentOwnersDeck", "'Check': 'DidNot'", "all but Rat"},
        {"Subtype", "'SubtypeName': 'Strength'", "Bear, Wolf, Sword"},
        {"Subtype", "'SubtypeName': 'Strength', 'Check': 'IsNot'", "all but Bear, Wolf, Sword"},
        // One half of the Twins has Strength, so that neither form holds.
        {"Subtype", "'SubtypeName': 'Strength', 'Check': 'IsNot', 'TestSubtypesOfDouble': true",
         "all but Bear, Wolf, Sword, Twins"},
        {"Subtype", "'SubtypeName': 'Creature', 'TestSubtypesOfDouble': true", "all but Sword, Bolt"},
        {"SubtypeCount", "'Subtypes': ['Strength', 'Beast', 'Strength'], 'Is': 'EqualTo', 'Value': 3", "Bear"},
        {"SummonedThisTurn", "", "all but Sword, Bolt, Rat, Twins"},
        {"SummonedThisTurn", "'Check': 'WasNot'", "Sword, Bolt, Twins"},
        {"TurnsInZone", "'TurnComparison': 'GreaterThanOrEqualTo', 'Value': 2", "Bear"},
        {"Weakened", "", "Sentry"},
        {"Weakened", "'Check': 'IsNot'", "all but Sentry"},
        {"Zone", "'ZoneTypeMask': {'List': ['Hand', 'Deck']}", "Bolt, Rat, Twins"},
        {"Zone", "'ZoneTypeMask': {'List': ['Hand', 'Deck']}, 'Check': 'NotIn'", "all but Bolt, Rat, Twins"},
        {"Zone", "", "none"},
    });
}

TEST_F(Conditionals, OfACardAndOthers) {
    Sword->SetItemTarget(*Bear, Match.Cards);
    // A link has a direction. LinkedTo by itself finds the Wolf, to which the acting Bear is
    // linked; asked for the source of a link to the Wolf, it finds the Bear.
    Bear->CreateLink(Wolf, LinkType::Link3);

    // Positions start at 0: the Wolf is second in its lane and the Twins second in the deck. Lanes
    // are matched across both sides, so the Viper shares one with the Wolf. A lane type listed
    // twice counts twice, which gives the Sentry its 2. IsEquippedToRole speaks of items in use,
    // so even its negative form holds for the Sword alone and not for cards that nobody carries.
    ExpectCards({
        {"AloneInLane", "", "Sentry, Sword, Bolt, Paragon"},
        {"AloneInLane", "'Check': 'IsNot'", "all but Sentry, Sword, Bolt, Paragon"},
        {"CardPosition", "'Is': 'EqualTo', 'Value': {'ConstantValue': 1}", "Wolf, Twins"},
        {"CardsInLaneComparison", "'RelativeComparison': 'GreaterThan'", "all but Viper"},
        {"CardsInLaneComparison",
         "'Owner': 'OtherPlayer', 'HowToCompare': 'Absolute', 'RelativeComparison': 'EqualTo', 'AbsoluteValue': 2",
         "Viper"},
        // Content may hold members that are not known yet: they count no cards, and compare with 0.
        {"CardsInLaneComparison", "'Owner': 2, 'RelativeComparison': 'EqualTo'", "all"},
        {"CardsInLaneComparison", "'HowToCompare': 2, 'RelativeComparison': 'EqualTo', 'AbsoluteValue': 1", "none"},
        {"InLane", "'Lane': 'Right'", "Sentry"},
        {"InLane", "'Lane': 'Right', 'Check': 'NotIn'", "all but Sentry"},
        // Items and actions have one lane only.
        {"InLane", "'Lane': 'Right', 'IgnoreCheckIfLaneMissing': true", "Sentry, Sword, Bolt"},
        {"InLaneType", "'LaneType': 'Stealth'", "Sentry"},
        {"InLaneTypeCount", "'LaneTypes': ['Stealth', 'Water', 'Stealth'], 'Is': 'EqualTo', 'Value': 2", "Sentry"},
        {"InSameLane", "'OtherCard': 'EventTarget'", "Bear, Wolf, Viper"},
        {"InSameLane", "'OtherCard': 'EventTarget', 'Same': 'IsNot'", "all but Bear, Wolf, Viper"},
        {"InSameLane", "'OtherCard': 'DecisionTarget'", "Sword"},
        {"InSameLane", "'OtherCard': 'DecisionTarget', 'UseItemOwner': true", "Bear, Wolf, Viper"},
        {"InSameLane", "'UseBoardLaneIndex': true", "all but Sentry"},
        {"InTargetedLane", "", "Bear, Wolf"},
        {"InTargetedLane", "'Lane': 'OtherLane', 'Owner': 'AnyPlayer'", "Sentry"},
        {"InTargetedLane", "'Lane': 'AnyLane', 'Owner': 'OtherPlayer'", "Viper"},
        {"LaneHasOpenCreatureSpot", "", "Bear, Wolf, Viper"},
        {"LaneHasOpenCreatureSpot", "'Check': 'AllFilled'", "Sentry"},
        {"LaneHasOpenCreatureSpot", "'Lane': 'Other'", "Sentry, Viper"},
        {"SameZoneType", "'OtherCard': 'Inciter'", "all but Bolt, Rat, Twins, Paragon"},
        {"SameZoneType", "'OtherCard': 'Inciter', 'Check': 'Different'", "Bolt, Rat, Twins, Paragon"},
        // There is one place left, and the Twins need two.
        {"ZoneHasRoom", "'GameZoneName': 'CreatureBoard'", "all but Twins"},
        {"ZoneHasRoom", "'GameZoneName': 'CreatureBoard', 'PlayerBoardSide': 'Opponent'", "all"},
        {"ZoneTypeHasRoom", "'GameZoneType': 'Board'", "all but Sword, Bolt, Twins"},
        {"HasItemEquipped", "", "Bear"},
        {"HasItemEquipped", "'EquipState': 'NoEquipment'", "all but Bear"},
        {"HasItemSubtypeEquipped", "'ItemSubtype': 'Strength'", "Bear"},
        {"HasItemSubtypeEquipped", "'ItemSubtype': 'Neutral'", "none"},
        {"HasItemSubtypeEquipped", "'ItemSubtype': 'Strength', 'Check': 'IsNot'", "all but Bear"},
        {"HasThreeItems", "", "none"},
        {"IsEquipped", "", "Sword"},
        {"IsEquipped", "'Check': 'IsNot'", "all but Sword"},
        {"IsEquippedToRole", "", "Sword"},
        {"IsEquippedToRole", "'Check': 'IsNot', 'Wielder': 'EventTarget'", "Sword"},
        {"IsEquippedWith", "'Item': 'DecisionTarget'", "Bear"},
        {"IsEquippedWith", "'Item': 'DecisionTarget', 'Check': 'IsNot'", "all but Bear"},
        {"SharesCreatureTypeWithWielder", "'Item': 'DecisionTarget'", "Bear, Rat"},
        {"SharesCreatureTypeWithWielder", "'Item': 'DecisionTarget', 'Check': 'DoesNot'", "all but Bear, Rat"},
        {"CardRoleType", "'Role': 'EventTarget'", "Wolf"},
        {"CardRoleType", "'Role': 'EventTarget', 'Check': 'IsNot'", "all but Wolf"},
        {"HasSameName", "'OtherCard': 'CustomUITarget'", "Paragon"},
        {"HasSameName", "'OtherCard': 'CustomUITarget', 'Same': 'IsNot'", "all but Paragon"},
        {"IsDiscardCopy", "'Role': 'CustomUITarget'", "Paragon"},
        {"IsDiscardCopy", "'Role': 'CustomUITarget', 'Check': 'IsNot'", "all but Paragon"},
        {"LinkedTo", "'LinkType': 'Link3'", "Wolf"},
        {"LinkedTo", "'LinkType': 'Link3', 'Check': 'IsNot'", "all but Wolf"},
        {"LinkedTo", "'LinkType': 'Link3', 'LinkRole': 'Source', 'LinkedToRole': 'EventTarget'", "Bear"},
        {"Relationship", "", "Viper"},
        {"Relationship", "'Are': 'Friends'", "all but Viper"},
        {"SharesAttributeType", "", "Bear, Wolf, Sword"},
        {"SharesAttributeType", "'Check': 'DoesNot'", "all but Bear, Wolf, Sword"},
        {"SharesCreatureType", "", "Bear, Rat"},
        {"SharesCreatureType", "'Check': 'DoesNot'", "all but Bear, Rat"},
    });

    // With the Sword from the start of the test the Bear now has three items. This has to come
    // after the rows above, where HasThreeItems holds for none.
    for (int i = 0; i < 2; i++)
        Match.Put("Sword").SetItemTarget(*Bear, Match.Cards);
    ExpectCards({{"HasThreeItems", "", "Bear"}});
}

// Most tests fail then, whatever they ask for.
TEST_F(Conditionals, OfACardWithoutOthers) {
    // Every role is empty from here on, and so is the targeted lane; the catalog is all that tests
    // can still use.
    Cards = {.CardCatalog = &Match.Cards};
    Players = {.CardCatalog = &Match.Cards};
    // Negative forms go two ways when the other card is missing. InSameLane, HasSameName,
    // IsDiscardCopy, LinkedTo and the tests for shared types say that there is nothing in common
    // and hold for all. SameZoneType, CardRoleType and the tests for equipment need the other card
    // before they can deny anything, and hold for none.
    ExpectCards({
        {"CheckActionLevel", "'Is': 'LessThan'", "none"},
        {"ManyKinChampionMatch", "", "none"},
        {"InSameLane", "", "none"},
        {"InSameLane", "'Same': 'IsNot'", "all"},
        {"InTargetedLane", "'Lane': 'AnyLane', 'Owner': 'AnyPlayer'", "none"},
        {"SameZoneType", "'Check': 'Different'", "none"},
        {"ZoneHasRoom", "'GameZoneName': 'CreatureBoard'", "none"},
        {"IsEquippedToRole", "'Check': 'IsNot'", "none"},
        {"IsEquippedWith", "'Check': 'IsNot'", "none"},
        {"SharesCreatureTypeWithWielder", "'Check': 'DoesNot'", "all"},
        {"CardRoleType", "'Check': 'IsNot'", "none"},
        {"HasSameName", "", "none"},
        {"HasSameName", "'Same': 'IsNot'", "all"},
        {"IsDiscardCopy", "", "none"},
        {"IsDiscardCopy", "'Check': 'IsNot'", "all"},
        {"LinkedTo", "'Check': 'IsNot'", "all"},
        {"Relationship", "'Are': 'Friends'", "none"},
        {"SharesAttributeType", "'Check': 'DoesNot'", "all"},
        {"SharesCreatureType", "'Check': 'DoesNot'", "all"},
    });
}

TEST_F(Conditionals, OfWhatACardAnswers) {
    auto answers = [](const char* effect) { return Json::Read<Ptr<TriggeredEffect>>(effect); };
    auto grant = [&](ServerCard& card, const ServerCard& from) {
        auto gift = Make<Enchantment>();
        gift->GrantedEffects = {answers(R"({"TriggerType": "LastGaspTrigger"})")};
        // The instance notes the card the gift came from, which is what ExcludeSelfGrantedEffects
        // goes by.
        card.AddEnchantmentWithSorting(Make<EnchantmentInstance>(gift, 1, from.CardId, &card));
        card.RecalculateEnchantments();
    };
    // The Bear is the acting card, so its gift to the Viper is left out when self-granted effects
    // are excluded. The Sentry has the same effect from the Rat and stays in the list.
    grant(*Viper, *Bear);
    grant(*Sentry, *Rat);
    // An effect that sets off last gasps by its action, without being one by its own trigger type.
    constexpr const char* RunsLastGasp = R"("Effects": [{"CardActions": [
        {"Action": {"$type": "CardActions.RunDirectTrigger", "TriggerType": "LastGaspTrigger"}}]}])";
    // The action sits in the second of two groups to choose from, the first being empty, so a
    // search that stops at the first group would miss it.
    Ptr<TriggeredEffect> chosen =
        answers(("{\"CustomUiEffectGroups\": [{}, {" + std::string(RunsLastGasp) + "}]}").c_str());
    Ptr<TriggeredEffect> atOnce = answers(("{\"EffectGroup\": {" + std::string(RunsLastGasp) + "}}").c_str());
    // The cards take plain pointers, so the two effects above have to live until the rows have
    // been checked.
    Wolf->TriggeredEffects = {chosen.Get()};
    Bolt->TriggeredEffects = {atOnce.Get()};

    // The effects of Wolf and Bolt name no trigger type and are found as WhenPlayerTurnStarts.
    // They also count for the trigger that their action runs, so they appear in the first row
    // beside the two cards that were given a last gasp.
    ExpectCards({
        {"HasTriggerType", "", "Wolf, Sentry, Viper, Bolt"},
        {"HasTriggerType", "'ExcludeSelfGrantedEffects': true", "Wolf, Sentry, Bolt"},
        {"HasTriggerType", "'TriggerType': 'WhenPlayerTurnStarts'", "Wolf, Bolt"},
        {"HasTriggerType", "'TriggerType': 'Deathrattle'", "none"},
    });
}

TEST_F(Conditionals, OfPlayers) {
    Match.Opponent.SetAttribute(AttributeType::Mana, 5);
    Match.Opponent.IsHuman = false;
    // Still drawing the opening hand, so the mulligan is not done for the Rival.
    Match.Opponent.MulliganState = PlayerMulliganState::Mulligan_Draw;
    Match.Hero(Match.Opponent).CurrentHealth = 20;
    // Both players have counted three turns, which makes the difference in the WaxWaneCheck rows
    // come from whose turn it is: 3 is odd and waxes for me, while the Rival is taken to be at 4.
    for (PlayerState* player : Match.State().Players)
        player->SetAttribute(AttributeType::TurnCount, 3);
    // Bolt is the one card in my hand, so a size of 1 makes the hand full.
    Match.Me.SetAttribute(AttributeType::HandSize, 1);
    Match.Me.SetRareAttribute(RareAttributeType::EmpowerCounter, 4);
    Match.Me.CompletedEvents = {7};
    // StartingDeckAttributeTypeCount finds Strength here for each of the two times it is listed.
    // Agility is not in the deck and Creature is no colour, so the row expects 2.
    Match.Me.StartingDeckColors = {CardSubtype::Strength, CardSubtype::Neutral};
    // The Bear attacked twice and the Viper once. That is 2 events for me, one attacking card for
    // either player, and 3 events when all players are counted.
    Bear->AddToJournal(CardJournal::Attacked);
    Bear->AddToJournal(CardJournal::Attacked);
    Viper->AddToJournal(CardJournal::Attacked);

    const std::string strong = "'Selectors': [{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Strength'}]";
    const std::string attacks = "'JournalType': 'Attacked', 'Count_Is': 'EqualTo'";
    ExpectPlayers({
        {"AttributeComparison", "'AttributeName': 'Mana', 'Is': 'GreaterThan', 'CompareTo': 'Opponent'", "Hero"},
        {"AttributeComparison", "'AttributeName': 'Mana', 'Is': 'EqualTo', 'CompareTo': 'DecisionTarget'", "none"},
        {"AttributeValue", "'AttributeName': 'Mana', 'Value': 6", "Rival"},
        {"CanFireSweep", "", "all"},
        {"CompletedChapterEvent", "'ChapterEventId': {'resourceId': 7}", "Hero"},
        {"CountOfCards", strong + ", 'Count_Is': 'EqualTo', 'Value': 3", "all"},
        {"CountOfCardsInZone",
         "'ZoneName': 'CreatureBoard', 'LaneType': 'LaneType_All', 'Count_Is': 'EqualTo', 'Value': 3", "Hero"},
        {"CountOfCardsInZone",
         "'ZoneName': 'CreatureBoard', 'LaneType': 'LaneType_Stealth', 'Count_Is': 'EqualTo', 'Value': 0", "Rival"},
        {"CountOfJournalEvents", attacks + ", 'Value': 2", "Hero"},
        {"CountOfJournalEvents", attacks + ", 'Value': 1, 'CountingType': 'Cards'", "all"},
        {"CountOfJournalEvents", attacks + ", 'Value': 3, 'AllPlayers': true, 'TimeWindow': 'ThisGame'", "all"},
        {"CountOfJournalEvents", attacks + ", 'Value': 2, " + strong, "Hero"},
        {"CountOfJournalEvents", "'JournalType': 100000000, 'Count_Is': 'EqualTo', 'Value': 0", "all"},
        {"CountOfJournalEvents", attacks + ", 'Value': 0, 'CountingType': 2", "all"},
        {"CountOfSubtypeInZonetype",
         "'Subtype': 'Strength', 'ZoneTypeMask': {'List': ['Board']}, 'Count_Is': 'EqualTo', 'Value': 3", "Hero"},
        {"CountOfSubtypeInZonetype",
         "'Subtype': 'Strength', 'ExcludeSubtype': 'Item', 'ZoneTypeMask': {'List': ['Board']}, 'All_Players': true, "
         "'Count_Is': 'EqualTo', 'Value': 2",
         "all"},
        {"HasCreatureInBothLanes", "", "Hero"},
        {"HasCreatureLanes", "'NumCreatureLanes': 'Two'", "all"},
        {"HasCreatureLanes", "'NumCreatureLanes': 'One'", "none"},
        {"HasCreatures", "", "all"},
        {"HasCreatures", "'Value': 1, 'SubtypeList': ['Strength', 'Beast']", "Hero"},
        {"HasCreatures", "'Value': 2, 'SubtypeList': ['Strength', 'Beast']", "none"},
        {"HasOpenCreatureSpot", "'Lane': 'Right'", "Rival"},
        {"HasOpenCreatureSpot", "'Lane': 'Right', 'Check': 'AllFilled'", "Hero"},
        {"HasOpenCreatureSpot", "'Lane': 'Right', 'AnyPlayer': true", "all"},
        {"HasOpenCreatureSpot", "'Lane': 'Right', 'OnlyCheckDuringPlot': true", "all"},
        {"HasOpenCreatureSpot", "", "all"},
        {"HasOpenCreatureSpot", "'Lane': 3", "all"},
        {"HealthComparison", "'Is': 'GreaterThan', 'CompareTo': 'Opponent'", "Hero"},
        {"HealthComparison", "'Is': 'GreaterThan', 'CompareTo': 'DecisionTarget'", "none"},
        {"IsHandFull", "", "Hero"},
        {"IsHandFull", "'IsFull': 'IsNot'", "Rival"},
        {"IsHumanPlayer", "", "Hero"},
        {"IsHumanPlayer", "'IsHuman': 'IsNot'", "Rival"},
        {"IsMulliganDone", "", "Hero"},
        {"IsMulliganDone", "'IsDone': 'IsNot'", "Rival"},
        {"NumHandCardsComparison", "'OwnVsEnemy': 'GreaterThan'", "Hero"},
        {"NumOpenCreatureSpots", "'Is': 'EqualTo', 'Value': {'ConstantValue': 1}", "Hero"},
        {"OpenTheGatesCheck", "", "all"},
        {"PlayerCurrentTurn", "", "Hero"},
        {"PlayerCurrentTurn", "'Current_Turn': 'IsNot'", "Rival"},
        {"PlayerRoleType", "'Role': 'Opponent'", "Rival"},
        {"PlayerRoleType", "'Role': 'Opponent', 'Check': 'IsNot'", "Hero"},
        {"PlayerRoleType", "'Role': 'DecisionTarget', 'Check': 'IsNot'", "none"},
        {"RareAttributeValue", "'AttributeName': 'EmpowerCounter', 'Is': 'GreaterThan'", "Hero"},
        // Only colours count.
        {"StartingDeckAttributeTypeCount",
         "'AttributeSubtypes': ['Strength', 'Strength', 'Agility', 'Creature'], 'Is': 'EqualTo', 'Value': 2", "Hero"},
        {"TopCardSubtypeInZone", "'ZoneName': 'Deck', 'Subtype': 'Beast'", "Hero"},
        {"TopCardSubtypeInZone", "'ZoneName': 'Deck', 'Subtype': 'Beast', 'Check': 'IsNot'", "none"},
        // The other player's third turn is over, so that the fourth counts.
        {"WaxWaneCheck", "", "Hero"},
        {"WaxWaneCheck", "'Is': 'Wane'", "Rival"},
    });

    // The override alone turns the Rival from wane to wax, as the turn counts are unchanged.
    Match.Opponent.SetAttribute(AttributeType::WaxWaneOverride, 1);
    // Before a card is played, OnlyCheckDuringPlot lets the test hold even for my full right lane.
    // With one card played, the places are really looked at.
    Match.Me.NumCardsPlayedThisTurn = 1;
    Match.Move(*Wolf, GameZoneType::Hand);
    GiveCapacity(Match.Me, 0, 1);
    ExpectPlayers({
        {"CanFireSweep", "", "none"},
        {"HasCreatureInBothLanes", "", "none"},
        {"HasOpenCreatureSpot", "'OnlyCheckDuringPlot': true", "Rival"},
        {"OpenTheGatesCheck", "", "Rival"},
        {"WaxWaneCheck", "", "all"},
        {"WaxWaneCheck", "'Is': 2", "none"},
    });
    // While the acting card prepares its betrayal, OpenTheGatesCheck holds for me as well,
    // although my lanes are still full.
    Bear->IsPreparingBetray = true;
    ExpectPlayers({{"OpenTheGatesCheck", "", "all"}});
}

// How a test went is shown on the acting card.
TEST_F(Conditionals, TellHowTheyWent) {
    constexpr std::string_view Prefix = "CONDITION_";
    const std::string suppressed = "'SuppressClientMessage': true";
    // Some tests report unless told not to, and others stay silent until SuccessFailVO is set.
    // PowerOfFiveCard adds an item of its own to a success but none to a failure. HasCreatures
    // writes one item for each listed subtype when it succeeds and a single one without subtype
    // when it fails. HealthComparison uses the same pair of items whatever comparison was asked
    // for.
    const struct {
        std::string Name, Fields, Expected;
    } rows[] = {
        {"CountOfCards", "'Count_Is': 'GreaterThan', 'PowerOfFiveCard': true, 'SuccessFailVO': true",
         "COUNT_OF_CARDS_POWER_OF_FIVE_SUCCESS COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS"},
        {"CountOfCards", "'PowerOfFiveCard': true, 'SuccessFailVO': true", "COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE"},
        {"CountOfCards", "'Count_Is': 'GreaterThan', 'SuccessFailVO': true, 'SuppressClientSuccessMesage': true", ""},
        {"CountOfCards", "'SuccessFailVO': true, 'SuppressClientFailMessage': true", ""},
        {"CountOfCards", "", ""},
        {"CountOfSubtypeInZonetype", "'Subtype': 'Dragon', 'Count_Is': 'EqualTo'",
         "COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS:Dragon"},
        {"CountOfSubtypeInZonetype", "'Subtype': 'Dragon'", "COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE:Dragon"},
        {"CountOfSubtypeInZonetype", suppressed, ""},
        {"HasCreatureInBothLanes", "'SuccessFailVO': true", "HAS_CREATURES_SUCCESS"},
        {"HasCreatureInBothLanes", "", ""},
        // The Bear is of Strength and a beast, the Wolf only the former.
        {"HasCreatures", "'Value': 1, 'SubtypeList': ['Strength', 'Beast']",
         "HAS_CREATURES_SUCCESS:Strength HAS_CREATURES_SUCCESS:Beast"},
        {"HasCreatures", "'Value': 2, 'SubtypeList': ['Strength', 'Beast']", "HAS_CREATURES_FAILURE"},
        {"HasCreatures", "", ""},
        {"HasCreatures", "'Value': 9, " + suppressed, ""},
        {"HealthComparison", "'Is': 'EqualTo', 'CompareTo': 'Opponent'", "MORE_HEALTH_THAN_OPPONENT_SUCCESS"},
        {"HealthComparison", "'Is': 'GreaterThan', 'CompareTo': 'Opponent'", "MORE_HEALTH_THAN_OPPONENT_FAILURE"},
        {"HealthComparison", suppressed, ""},
        {"TopCardSubtypeInZone", "'ZoneName': 'Deck', 'Subtype': 'Beast'", "TOP_OF_DECK_SUCCESS:Beast"},
        {"TopCardSubtypeInZone", "'ZoneName': 'Deck', 'Subtype': 'Dragon'", "TOP_OF_DECK_FAILURE:Dragon"},
        {"TopCardSubtypeInZone", "'ZoneName': 'Deck', 'Subtype': 'Dragon', 'SuppressClientFailMessage': true", ""},
        {"IsHandFull", "", ""},
    };
    for (const auto& [name, fields, expected] : rows) {
        auto test = Read<IPlayerConditionalExpression>("PlayerConditionals", name, fields);
        auto report = [&](HistoryLog* writtenTo, ServerCard* actingCard) {
            // Empties the history, so that the items read below come from this one report.
            Match.History();
            PlayerConditionalLog log{writtenTo, actingCard};
            // Evaluate is an argument here and so is finished before ReportResult starts. Both get
            // the same log object, so what the evaluation leaves in it is there for the report.
            test->ReportResult(log, test->Evaluate(&Match.Me, Players, Cards, Trigger, log));
            const CcgRpc::HistoryQueue history = Match.NewItems();
            std::vector<std::string> items;
            for (const CcgRpc::HistoryItem& item : history.queue()) {
                EXPECT_EQ(item.actor_card_net_uid(), Bear->NetUid.Id);
                EXPECT_EQ(item.acting_player_instance_id(), Match.Me.NetId.Id);
                // A subtype of 0 means that the item names none, and then nothing is added to the
                // text.
                std::string subtype = item.test_subtype() ? ":" + ToString(CardSubtype(item.test_subtype())) : "";
                // Cuts the common start off the name of the type. A name shorter than the prefix
                // would make substr throw, so an item of a quite different kind does not pass
                // unnoticed.
                items.push_back(CcgRpc::HistoryType_Name(item.type()).substr(Prefix.size()) + subtype);
            }
            return Text::Join(items, " ");
        };
        EXPECT_EQ(report(&Match.Log, Bear), expected) << name << " " << fields;
        // A report needs both an acting card to show it on and a history to write to; without
        // either one it has to stay silent.
        EXPECT_EQ(report(&Match.Log, nullptr), "") << name << " " << fields;
        EXPECT_EQ(report(nullptr, Bear), "") << name << " " << fields;
    }
}

TEST_F(Conditionals, OfLanes) {
    const std::string friends = "[{'$type': 'CardConditionals.Relationship', 'Are': 'Friends'}]";
    const std::string strong = "[{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Strength'}]";
    // CardCountInLane counts both sides of a lane: Bear, Wolf and Viper make 3 on the left, of
    // which 2 are friends. In the last row the left lanes have 2 friends and 2 cards of Strength,
    // so neither number is greater. On the right the Sentry makes 1 against 0, and in my hand Bolt
    // does the same.
    ExpectLanes({
        {"CardCountInLane", "'Is': 'EqualTo', 'Value': 3", "my left, other left"},
        {"CardCountInLane", "'Is': 'EqualTo', 'Value': 2, 'CardSelectors': " + friends, "my left, other left"},
        // No lane acts here, and `None` is the second type of most.
        {"CardCountInLane", "'Is': 'EqualTo', 'Value': 1, 'CardSelectors': [{'$type': 'CardConditionals.InLaneType'}]",
         "all but my left, other left"},
        // The Viper keeps cards out of lanes beside its own.
        {"CityGatesCheck", "", "my right, other right"},
        {"CityGatesCheck", "'CardRole': 'Inciter'", "none"},
        {"FullLane", "", "my right"},
        {"FullLane", "'Check': 'IsNot'", "all but my right"},
        {"LaneIndex", "'Lane': 'Right'", "my right, other right"},
        {"LaneOwner", "", "other left, other right"},
        {"LaneOwner", "'OwnedBy': 'Friends'", "all but other left, other right"},
        {"LaneOwner", "'PlayerRole': 'DecisionTarget'", "none"},
        {"LaneTypeCount", "'LaneTypes': ['Stealth', 'Stealth'], 'Is': 'EqualTo', 'Value': 2", "my right, other right"},
        // The hand is no lane of the board.
        {"LaneTypeCount", "'Is': 'EqualTo'", "all but my hand"},
        {"RelativeCardCountInLane",
         "'Is': 'GreaterThan', 'FirstSelectors': " + friends + ", 'SecondSelectors': " + strong,
         "all but my left, other left"},
    });
    // With IgnoreDuringBetrayPrep the answer no longer depends on the places while the acting card
    // prepares its betrayal: even lanes with room, and my hand, count as full.
    Bear->IsPreparingBetray = true;
    ExpectLanes({{"FullLane", "'IgnoreDuringBetrayPrep': true", "all"}});
    // Without an acting card nobody can be preparing a betrayal, so FullLane goes by the places
    // again. CityGatesCheck has no card to ask about and holds for all five lanes.
    Cards.SelfCard = nullptr;
    ExpectLanes({{"CityGatesCheck", "", "all"}, {"FullLane", "'IgnoreDuringBetrayPrep': true", "my right"}});
}

TEST_F(Conditionals, OfLaneTypesAndTheirCards) {
    // The Wolf still stands in the left lane; just its BoardLaneIndex says right. The rows can
    // thus tell which of the two a test goes by.
    Wolf->BoardLaneIndex = 1;
    struct {
        const char* Fields;
        bool Left, Right;
    } rows[] = {
        {"'CardRole': 'EventTarget'", true, false},
        {"'CardRole': 'EventTarget', 'Condition': 'IsNot'", false, true},
        {"'CardRole': 'EventTarget', 'UseBoardLaneIndex': true", false, true},
        {"'CardRole': 'EventTarget', 'UseBoardLaneIndex': true, 'IsSameLane': true", false, true},
        {"'CardRole': 'EventTarget', 'UseSummonLaneIndex': true", true, false},
    };
    for (const auto& [fields, left, right] : rows) {
        auto test = Read<ILaneCardConditionalExpression>("LaneCardConditionals", "CardInLane", fields);
        // The left lane is given as type Default with index 0, the right one as type Stealth with
        // index 1.
        EXPECT_EQ(test->Evaluate(CardLaneType::Default, 0, Cards), left) << fields;
        EXPECT_EQ(test->Evaluate(CardLaneType::Stealth, 1, Cards), right) << fields;
        // With no card in the role the test fails, in the negative form too.
        EXPECT_FALSE(test->Evaluate(CardLaneType::Default, 0, {})) << fields;
    }
    auto test = Read<ILaneCardConditionalExpression>("LaneCardConditionals", "CardInLane",
                                                     "'CardRole': 'EventTarget', 'UseBoardLaneIndex': true");
    // Index 1 of the Wolf belongs to a Stealth lane, and without IsSameLane the type decides. The
    // lane asked about has index 0 and still passes.
    EXPECT_TRUE(test->Evaluate(CardLaneType::Stealth, 0, Cards)) << "whatever the index";
}

TEST_F(Conditionals, OfCardsInTheCollection) {
    // Two cards of the starting deck that are both on the board now, so the test has to go by this
    // list and not by what the deck holds.
    Match.Me.StartingDeck = {Wolf->CardId, Viper->CardId};
    // These tests ask about cards as they are printed, not about cards in a match. A keyword reads
    // as an attribute of 1, which is why Sentry, Shield and Paragon have a Taunt of 1. Expected
    // names follow the order of the collection, so the Rat stands before the Bear here. With an
    // empty role, InPlayerStartingDeck holds for none in its negative form as well.
    const Row rows[] = {
        {"AttributeValue", "'AttributeName': 'Attack', 'Is': 'EqualTo', 'ValueData': {'ConstantValue': 6}", "Mammoth"},
        {"AttributeValue", "'AttributeName': 'Taunt', 'Is': 'EqualTo', 'ValueData': {'ConstantValue': 1}",
         "Sentry, Shield, Paragon"},
        {"InPlayerStartingDeck", "", "Wolf, Viper"},
        {"InPlayerStartingDeck", "'Check': 'IsNot'", "all but Wolf, Viper"},
        {"InPlayerStartingDeck", "'Role': 'DecisionTarget', 'Check': 'IsNot'", "none"},
        {"InPlayerZone", "'ZoneTypeMask': {'List': ['Deck']}", "Rat, Twins"},
        {"InPlayerZone", "'ZoneTypeMask': {'List': ['Deck']}, 'Check': 'IsNot'", "all but Rat, Twins"},
        {"InPlayerZone", "'ZoneTypeMask': {'List': ['Deck']}, 'Role': 'Opponent'", "none"},
        {"IsUnique", "", "Bolt"},
        {"IsUnique", "'Check': 'IsNot'", "all but Bolt"},
        {"Rarity", "'CardRarity': 'Legendary'", "Bolt"},
        {"Rarity", "'CardRarity': 'Legendary', 'Check': 'IsNot'", "all but Bolt"},
        {"RoleType", "'CardRole': 'EventTarget'", "Wolf"},
        {"RoleType", "'CardRole': 'EventTarget', 'Check': 'IsNot'", "all but Wolf"},
        {"Subtype", "'SubtypeName': 'Beast'", "Rat, Bear"},
        {"Subtype", "'SubtypeName': 'Beast', 'Check': 'IsNot'", "all but Rat, Bear"},
    };
    for (const auto& [name, fields, expected] : rows) {
        auto test = Read<ICollectionConditionalExpression>("CollectionConditionals", name, fields);
        auto holds = [&](const Ptr<Card>& card) { return test->Evaluate(card.Get(), Cards, Players, Trigger); };
        auto nameOf = [](const Ptr<Card>& card) { return card->Name; };
        // The cards that the fixture defines have joined this collection, so Bolt, Paragon and
        // Twins are expected beside the common ones.
        EXPECT_EQ(Names(Match.Configuration->CardCollection[0]->Cards, holds, nameOf), expected) << name << fields;
        EXPECT_FALSE(holds(nullptr)) << name << fields;
    }
}

TEST_F(Conditionals, OfEvents) {
    // All rows are asked about one event with value 2 and attribute Taunt. GreaterThan is strict,
    // so 2 does not pass against 2. The event has nothing to do with a hunt, and just the negative
    // form of TriggerHuntValue holds.
    const struct {
        const char *Name, *Fields;
        bool Expected;
    } rows[] = {
        {"TriggerAttribute", "'AttributeType': 'Taunt'", true},
        {"TriggerAttribute", "'AttributeType': 'Attack'", false},
        {"TriggerAttributeIsKeyword", "", true},
        {"TriggerHuntValue", "", false},
        {"TriggerHuntValue", "'Test': 'IsNot'", true},
        {"TriggerValue", "'Is': 'EqualTo', 'Value': 2", true},
        {"TriggerValue", "'Is': 'GreaterThan', 'Value': 2", false},
    };
    for (const auto& [name, fields, expected] : rows) {
        auto test = Read<ITriggerConditionalExpression>("TriggerConditionals", name, fields);
        EXPECT_EQ(test->Evaluate({2, AttributeType::Taunt}), expected) << name << fields;
    }
    auto isKeyword = Read<ITriggerConditionalExpression>("TriggerConditionals", "TriggerAttributeIsKeyword", "");
    // The counterpart of the row above: Attack is an attribute but no keyword, so the same event
    // with Attack does not pass.
    EXPECT_FALSE(isKeyword->Evaluate({2, AttributeType::Attack}));
}

}  // namespace
