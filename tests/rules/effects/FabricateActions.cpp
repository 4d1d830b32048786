/*
 * Runs the fabricate actions in a fresh test match and checks which cards they offer and make. The
 * helpers write action fields as JSON-like text in single quotes, which the match hands to an
 * action chosen by name. Offered cards land in match.Offers, and the tests read them back by name
 * and health. Fabricate has to run before CompleteFabricate: it leaves its rolls on the player,
 * and the second action turns two choice numbers into a card in hand.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestMatch.h"

namespace {

std::string ReferenceTo(const TestMatch& match, const char* name) {
    return "{'CardIdReference': " + std::to_string(match.IdOf(name)) + "}";
}

// An offer carries a card id, so the name comes from the configuration of the same match. The
// order of the offers is kept, because tests compare it.
std::string Offers(const TestMatch& match) {
    std::vector<std::string> names;
    for (const CustomDisplayCard& offer : match.Offers)
        names.push_back(match.Configuration->FindCardById(offer.HistoryCard->card_id())->Name);
    return Text::Join(names, ", ");
}

TEST(BuildCustomUiCards, OffersWhatTheReferencesName) {
    // By default a card named twice is offered once, so Wolf, Bear, Wolf gives two offers. Without
    // uniqueness all three stay. The failure card steps in only when there are no choices, and a
    // failure card with id 0 leaves the offer empty.
    const struct {
        std::vector<const char*> Choices;
        const char* Fields;
        const char* Failure;
        const char* Offers;
    } rows[] = {
        {{"Wolf", "Bear", "Wolf"}, "", "Rat", "Wolf, Bear"},
        {{"Wolf", "Bear", "Wolf"}, "'EnforceUniqueness': false, ", "Rat", "Wolf, Bear, Wolf"},
        {{}, "", "Rat", "Rat"},
        // Its id is the one that stands for no card.
        {{}, "", "Draft", ""},
    };
    for (const auto& [choices, fields, failure, offers] : rows) {
        TestMatch match;
        match.Define({"Draft", "Creature", 0, 0, 0, "", R"({"ResourceId": {"Id": 0}})"});
        std::vector<std::string> references;
        for (const char* choice : choices)
            references.push_back("{'CardReference': " + ReferenceTo(match, choice) + "}");
        match.RunForPlayers(nullptr, {&match.Me}, "BuildCustomUiCards",
                            fields +
                                ("'RandomizeOrder': false, 'FailureCase': {'BaseCard': {'Id': " +
                                 std::to_string(match.IdOf(failure)) + "}}, 'Choices': [") +
                                Text::Join(references, ", ") + "]");
        EXPECT_EQ(Offers(match), offers);
    }
}

TEST(BuildCustomUiCards, DrawsNoCardTwice) {
    TestMatch match;
    // The same random reference is used four times and uniqueness is left at its default. The four
    // offers must therefore be four different spells, and a repeat would push one of the expected
    // names out.
    const std::string anyAction =
        "{'CardReference': {'ReferenceStyle': 'RandomFromSelector', 'RandomCreationSelectors': "
        "[{'$type': 'CollectionConditionals.Subtype', 'SubtypeName': 'Spell'}]}}";
    match.RunForPlayers(nullptr, {&match.Me}, "BuildCustomUiCards",
                        "'Choices': [" + Text::Join(std::vector(4, anyAction), ", ") + "]");
    // The draw order is random, so the names are sorted before they are compared. Spaces go first,
    // or all names but the first would keep a leading blank and sort wrongly.
    std::vector<std::string> names = Text::Split(Text::Replace(Offers(match), " ", ""), ',');
    std::ranges::sort(names);
    EXPECT_EQ(Text::Join(names, " "), "Ambush Mend Spark Study");
}

// The keywords go into the list as raw text, so an empty string gives an empty list. With the
// default two keywords, Upgrades(3) describes five possible upgrades.
std::string Upgrades(int32_t enchantments, const char* keywords = "'Taunt', 'Ward'") {
    const std::string enchantment = "{'AttributeModifications': [{'AttributeName': 'Attack', 'Value': 1}]}";
    return std::string("'KeywordChoices': [") + keywords + "], 'EnchantChoices': [" +
           Text::Join(std::vector(static_cast<size_t>(enchantments), enchantment), ", ") + "]";
}

std::string Bases(const TestMatch& match) {
    return "'LowCardRef': " + ReferenceTo(match, "Rat") + ", 'MidCardRef': " + ReferenceTo(match, "Wolf") +
           ", 'HighCardRef': " + ReferenceTo(match, "Bear") + ", ";
}

TEST(Fabricate, MakesTheCardThatWasShown) {
    // Powers and upgrades are rolled, so the rules are checked over fifty fixed seeds, which also
    // makes a failure repeatable.
    for (int32_t seed = 0; seed < 50; seed++) {
        TestMatch match;
        match.Generator = RandomIntegerGenerator(seed);
        match.RunForPlayers(nullptr, {&match.Me}, "Fabricate", Bases(match) + Upgrades(3));
        // Three levels of one plain card and three upgrades make twelve offers. This has to be an
        // assertion that stops the test, since the code below indexes into the offers.
        ASSERT_EQ(Offers(match), "Rat, Rat, Rat, Rat, Wolf, Wolf, Wolf, Wolf, Bear, Bear, Bear, Bear");
        int32_t powers[3];
        // The plain card of a level sits at level * 4, that is at 0, 4 and 8, and its health shows
        // the rolled power.
        for (int32_t level = 0; level < 3; level++)
            powers[level] = match.Offers[static_cast<size_t>(level) * 4].HistoryCard->current_health();
        EXPECT_LT(powers[0], powers[1]);
        EXPECT_LT(powers[1], powers[2]);
        EXPECT_LT(powers[1], 8) << "one high power at most";

        // Each card is followed by its three upgrades.
        for (int32_t level = 0; level < 3; level++) {
            for (int32_t upgrade = 0; upgrade < 3; upgrade++) {
                // For level 2 and upgrade 1 the index is 2 * 4 + 1 + 1 = 10.
                const CcgRpc::HistoryCard& offer =
                    *match.Offers[static_cast<size_t>(level * 4 + 1 + upgrade)].HistoryCard;
                // The upgrades are passed again exactly as Fabricate got them, because the
                // remembered choice is a number that counts into these lists.
                match.RunForPlayers(nullptr, {&match.Me}, "CompleteFabricate",
                                    "'CardRef': " + ReferenceTo(match, "Wolf") +
                                        ", 'powerChoiceIndex': " + std::to_string(level) +
                                        ", 'enchantChoiceIndex': " + std::to_string(upgrade) + ", " + Upgrades(3));
                // The new card is the last one in hand; those from earlier rounds stay in front of
                // it.
                const ServerCard& made = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::Hand).back();
                const int32_t choice = made.QueryAttribute(RareAttributeType::CustomFabricantChoice).Value;
                // Taunt, Ward, then the enchantments.
                EXPECT_EQ(choice, offer.affected_rare_attribute_value(0));
                EXPECT_EQ(made.QueryAttribute(AttributeType::ManaCost).Value, powers[level]);
                // The comparison adds 1 for an enchantment. Power 5 with choice 3 gives attack 6,
                // while the mana cost stays 5.
                EXPECT_EQ(made.QueryAttribute(AttributeType::Attack).Value, powers[level] + (choice >= 2));
                EXPECT_EQ(made.QueryAttribute(AttributeType::Taunt).Value, choice == 0);
                EXPECT_EQ(made.QueryAttribute(AttributeType::Ward).Value, choice == 1);
            }
        }
    }
}

TEST(Fabricate, ShowsAnUpgradeAsAGainAndNoWound) {
    TestMatch match;
    match.RunForPlayers(nullptr, {&match.Me}, "Fabricate",
                        Bases(match) + "'EnchantChoices': [" +
                            Text::Join(std::vector(3, std::string("{'AttributeModifications': [{'AttributeName': "
                                                                  "'MaxHealth', 'Value': 2}]}")),
                                       ", ") +
                            "]");
    // Offer 0 is the plain card of the lowest level and offer 1 its first upgrade, so both share
    // one power. The upgrade raises the health by 2 but must leave the base values at the power.
    const int32_t power = match.Offers.at(0).HistoryCard->current_health();
    const CcgRpc::HistoryCard& offer = *match.Offers.at(1).HistoryCard;
    EXPECT_EQ(offer.current_health(), power + 2);
    for (const int32_t base : offer.base_override_attribute_value())
        EXPECT_EQ(base, power);
}

// It remembers numbers up to 31, and needs three powers, usually up to 10.
TEST(Fabricate, RefusesWhatItCannotRemember) {
    // Three different upgrades are needed: two keywords and one enchantment suffice, two keywords
    // alone do not. At the upper end 30 enchantments pass beside two keywords, and 31 without any.
    // A least power of 8 leaves 8, 9 and 10, whereas 9 leaves only two.
    const struct {
        std::string Fields;
        bool IsOffered;
    } rows[] = {
        {Upgrades(1), true},
        {Upgrades(0), false},
        {Upgrades(30), true},
        {Upgrades(31), false},
        {Upgrades(31, ""), true},
        {Upgrades(32, ""), false},
        {Upgrades(1) + ", 'MaxPower': 31", true},
        {Upgrades(1) + ", 'MaxPower': 32", false},
        {Upgrades(1) + ", 'MinPower': 8", true},
        {Upgrades(1) + ", 'MinPower': 9", false},
        {Upgrades(1) + ", 'MinPower': 0", false},
    };
    for (const auto& [fields, isOffered] : rows) {
        TestMatch match;
        match.RunForPlayers(nullptr, {&match.Me}, "Fabricate", Bases(match) + fields);
        EXPECT_EQ(match.Offers.size(), isOffered ? 12 : 0) << fields;
        // A refusal must not leave rolls on the player.
        EXPECT_EQ(match.Me.QueryAttribute(RareAttributeType::FabricateRolls).HasAttribute, isOffered) << fields;
    }
}

TEST(CompleteFabricate, NeedsARoll) {
    TestMatch match;
    // No Fabricate came before, so the player has no rolls and the hand must stay empty.
    match.RunForPlayers(nullptr, {&match.Me}, "CompleteFabricate", "'CardRef': " + ReferenceTo(match, "Wolf"));
    EXPECT_EQ(match.Names(GameZoneName::Hand), "");
}

}  // namespace
