#include "config/Card.h"

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "config/GameManager.h"

TEST(Entity, ReadsOnlyTheFirstAttributeOfAName) {
    Card card;
    card.SetBoolAttribute(AttributeType::Attack, true);
    card.SetIntegerAttribute(AttributeType::Attack, 3);
    EXPECT_EQ(card.EntityAttributes.size(), 2);
    EXPECT_EQ(card.GetIntegerAttribute(AttributeType::Attack), 0);
    EXPECT_TRUE(card.GetBoolAttribute(AttributeType::Attack));

    card.SetIntegerAttribute(AttributeType::ManaCost, 4);
    card.SetIntegerAttribute(AttributeType::ManaCost, 5);
    EXPECT_EQ(card.EntityAttributes.size(), 3);
    EXPECT_EQ(card.GetIntegerAttribute(AttributeType::ManaCost), 5);
    EXPECT_FALSE(card.HasAttribute(AttributeType::Ward));
}

TEST(Card, SourceTellsWhatAPlayerCanDoWithIt) {
    Card card;
    card.Source = CardSource::Promotional;
    EXPECT_TRUE(card.CanSell() && card.CanBuyOncePurchased() && card.NeedsSourceString());
    EXPECT_TRUE(card.NeedsAvailabilityString() && card.AlwaysVisibleInCollection());
    EXPECT_TRUE(card.DisplayRandomPoolException() && card.SourceAvailableInArenaPicks());
    EXPECT_FALSE(card.CanBuy() || card.AvailableInPacks() || card.IneligibleForRandomQuery());

    card.Source = CardSource::Normal;
    card.Subtypes = {CardSubtype::Double};
    EXPECT_TRUE(card.IneligibleForRandomQuery());
    EXPECT_FALSE(card.DisplayRandomPoolException());
}

TEST(Card, TakesSubtypesAndZonesFromItsKind) {
    auto kind = Make<CardDefinition>();
    kind->Name = "Minion";
    kind->Subtypes = {CardSubtype::Creature};
    kind->ZoneLookupBoard = GameZoneName::CreatureBoard;
    GameManager::Instance().Config = Make<GameConfiguration>();
    GameManager::Instance().Config->CardDefinitions = {kind};

    Card card;
    EXPECT_FALSE(card.HasSubtype(CardSubtype::Creature));
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Board), GameZoneName::None);
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Purgatory), GameZoneName::RemoveFromGame);

    card.Definition = "Minion";
    EXPECT_TRUE(card.HasSubtype(CardSubtype::Creature));
    EXPECT_EQ(card.FindGameZoneName(GameZoneType::Board), GameZoneName::CreatureBoard);
    EXPECT_EQ(card.FindGameZoneName(static_cast<GameZoneType>(9)), GameZoneName::None);
    ClassWideBase::ResetAll();
}
