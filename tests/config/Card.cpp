/*
 * Checks a card on its own: how its attribute list is written and read, what its source and
 * subtypes allow, which zones its kind gives it, and the history records built from it. The two
 * record tests start from one sample card and fold a record's parallel lists of names and values
 * into a map, so the order in which attributes are written does not matter to them. The test of
 * kinds fills the class-wide GameManager, which the card consults by itself, and has to reset it
 * at the end.
 */
#include "config/cards/Card.h"

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"

TEST(Entity, ReadsOnlyTheFirstAttributeOfAName) {
    Card card;
    // The two setters write entries of different types under one name, so the list grows to 2. The
    // integer getter stops at the first entry named Attack, which is the bool one, and gives 0
    // instead of going on to the 3.
    card.SetBoolAttribute(AttributeType::Attack, true);
    card.SetIntegerAttribute(AttributeType::Attack, 3);
    EXPECT_EQ(card.EntityAttributes.size(), 2);
    EXPECT_EQ(card.GetIntegerAttribute(AttributeType::Attack), 0);
    EXPECT_TRUE(card.GetBoolAttribute(AttributeType::Attack));

    // Setting the same name with the same type again overwrites the entry: 4 and then 5 leave one
    // ManaCost entry, and the size goes from 2 to 3, not to 4.
    card.SetIntegerAttribute(AttributeType::ManaCost, 4);
    card.SetIntegerAttribute(AttributeType::ManaCost, 5);
    EXPECT_EQ(card.EntityAttributes.size(), 3);
    EXPECT_EQ(card.GetIntegerAttribute(AttributeType::ManaCost), 5);
    EXPECT_FALSE(card.HasAttribute(AttributeType::Ward));
}

TEST(Card, SourceTellsWhatAPlayerCanDoWithIt) {
    // The names go into the compared text, so a failure shows which property differs. The order
    // here is also the order of words in the expected strings.
    constexpr std::pair<const char*, bool (Card::*)() const> Properties[] = {
        {"CanBuy", &Card::CanBuy},
        {"CanBuyOncePurchased", &Card::CanBuyOncePurchased},
        {"CanSell", &Card::CanSell},
        {"NeedsSourceString", &Card::NeedsSourceString},
        {"NeedsAvailabilityString", &Card::NeedsAvailabilityString},
        {"AlwaysVisibleInCollection", &Card::AlwaysVisibleInCollection},
        {"DisplayRandomPoolException", &Card::DisplayRandomPoolException},
        {"IneligibleForRandomQuery", &Card::IneligibleForRandomQuery},
        {"AvailableInPacks", &Card::AvailableInPacks},
        {"SourceAvailableInArenaPicks", &Card::SourceAvailableInArenaPicks},
    };
    // Starts from a new card on each call, so nothing carries over from one source to the next. A
    // space follows each name that holds, which is why the expected strings end with one.
    auto describe = [&](CardSource source, std::vector<CardSubtype> subtypes = {}) {
        Card card;
        card.Source = source;
        card.Subtypes = std::move(subtypes);
        std::string text;
        for (const auto& [name, holds] : Properties)
            text += (card.*holds)() ? std::string(name) + " " : "";
        return text;
    };
    EXPECT_EQ(describe(CardSource::Promotional),
              "CanBuyOncePurchased CanSell NeedsSourceString NeedsAvailabilityString AlwaysVisibleInCollection "
              "DisplayRandomPoolException SourceAvailableInArenaPicks ");
    EXPECT_EQ(describe(CardSource::Normal),
              "CanBuy CanSell AlwaysVisibleInCollection DisplayRandomPoolException AvailableInPacks "
              "SourceAvailableInArenaPicks ");
    // Against the plain Normal card, Double swaps a single answer for another:
    // DisplayRandomPoolException goes and IneligibleForRandomQuery comes.
    EXPECT_EQ(describe(CardSource::Normal, {CardSubtype::Double}),
              "CanBuy CanSell AlwaysVisibleInCollection IneligibleForRandomQuery AvailableInPacks "
              "SourceAvailableInArenaPicks ");
    EXPECT_EQ(describe(CardSource::Created), "IneligibleForRandomQuery ");
}

TEST(Card, TakesSubtypesAndZonesFromItsKind) {
    auto kind = Make<CardDefinition>();
    kind->Name = "Minion";
    kind->Subtypes = {CardSubtype::Creature};
    kind->ZoneLookupBoard = GameZoneName::CreatureBoard;
    // The card stores just the name of its kind and finds the definition through the GameManager
    // singleton, so the configuration must be in place before the card is asked.
    GameManager::Instance().Config = Make<GameConfiguration>();
    GameManager::Instance().Config->CardDefinitions = {kind};

    Card card;
    // With no kind set, the board has no zone, yet Purgatory still leads to RemoveFromGame: that
    // answer does not depend on a definition.
    EXPECT_FALSE(card.HasSubtype(CardSubtype::Creature));
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Board), GameZoneName::None);
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Purgatory), GameZoneName::RemoveFromGame);

    card.Definition = "Minion";
    EXPECT_TRUE(card.HasSubtype(CardSubtype::Creature));
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Board), GameZoneName::CreatureBoard);
    // Two types at once.
    EXPECT_EQ(card.FindGameZoneName(static_cast<GameZoneType>(9)), GameZoneName::None);
    // Drops the configuration set above, so that later tests do not find this kind. The checks use
    // EXPECT, which goes on after a failure, so this line is still reached.
    ClassWideBase::ResetAll();
}

namespace {

// Joins the name at index i with the value at index i. The list of values must be at least as long
// as that of names, and a repeated name would keep its last value.
std::map<AttributeType, int32_t> Pairs(const google::protobuf::RepeatedField<int32_t>& names,
                                       const google::protobuf::RepeatedField<int32_t>& values) {
    std::map<AttributeType, int32_t> pairs;
    for (int i = 0; i < names.size(); i++)
        pairs[AttributeType(names[i])] = values[i];
    return pairs;
}

// The starting point for the records below: cost 5, attack 3, health 6. It has no Ward, so one
// that shows up in a record must come from an enchantment.
Card Golem() {
    Card card;
    card.ResourceId.Id = 77;
    card.SetIntegerAttribute(AttributeType::ManaCost, 5);
    card.SetIntegerAttribute(AttributeType::Attack, 3);
    card.SetIntegerAttribute(AttributeType::MaxHealth, 6);
    card.SetBoolAttribute(AttributeType::Taunt, true);
    card.DefaultRareAttributes = {{RareAttributeType::GenericCounter1, 2}};
    return card;
}

}  // namespace

TEST(Card, ShowsItselfOutsideAMatch) {
    constexpr bool IsPremium = true;
    CcgRpc::HistoryCard record = Golem().CreateHistoryCardForDisplay(IsPremium);
    EXPECT_EQ(record.card_id(), 77);
    // No current health was ever set on the card; the record takes it from MaxHealth.
    EXPECT_EQ(record.current_health(), 6);
    EXPECT_TRUE(record.is_premium() && record.is_full_state() && record.use_current_health());
    auto attributes = Pairs(record.affected_attribute_name(), record.affected_attribute_value());
    // Taunt was set as a bool and arrives as the integer 1, since a record has one list of integer
    // values for both types.
    EXPECT_EQ(attributes, (std::map<AttributeType, int32_t>{{AttributeType::ManaCost, 5},
                                                            {AttributeType::Attack, 3},
                                                            {AttributeType::MaxHealth, 6},
                                                            {AttributeType::Taunt, 1}}));
    EXPECT_EQ(record.affected_rare_attribute_value(0), 2);
    EXPECT_EQ(record.base_override_attribute_name_size(), 0);
}

TEST(Card, FabricatedCardHasOnePowerBeforeItsEnchantment) {
    using Modification = EnchantmentAttributeModification;
    Enchantment enchantment;
    enchantment.DisplayTitle.RawKey = "sharp";
    enchantment.AttributeModifications = {
        Modification(EnchantmentAttributeModificationType::Add, AttributeType::Attack, 2),
        Modification(EnchantmentAttributeModificationType::Min, AttributeType::MaxHealth, 1),
        Modification(EnchantmentAttributeModificationType::Set, AttributeType::Ward, 1),
    };
    // The power of 4 first replaces cost, attack and health alike, then the modifications apply in
    // turn. Attack becomes 4 + 2 = 6, MaxHealth the lesser of 4 and 1, and Ward is added with 1.
    // The cost stays at 4 and Taunt is untouched.
    CcgRpc::HistoryCard record = Golem().CreateHistoryCardForFabricate(4, &enchantment);
    EXPECT_EQ(record.current_health(), 4) << "whatever the enchantment makes of the most";
    auto attributes = Pairs(record.affected_attribute_name(), record.affected_attribute_value());
    EXPECT_EQ(attributes, (std::map<AttributeType, int32_t>{{AttributeType::ManaCost, 4},
                                                            {AttributeType::Attack, 6},
                                                            {AttributeType::MaxHealth, 1},
                                                            {AttributeType::Taunt, 1},
                                                            {AttributeType::Ward, 1}}));
    // The stats, then what each modification says, not what came of it.
    auto& overrides = record.base_override_attribute_value();
    // The three leading fours are the stats set to the power. The 2 is the amount that Add
    // carries, although the attack came to 6.
    EXPECT_EQ(std::vector<int>(overrides.begin(), overrides.end()), (std::vector{4, 4, 4, 2, 1, 1}));
    EXPECT_EQ(record.enchantments(0).title_loc_key(), "sharp");
}
