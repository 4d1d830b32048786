/*
 * Checks which picture the resource manager hands out for attributes, ranks, rewards, sets and
 * cards, and when a placeholder or nothing comes instead. The fixture packs a few pictures and a
 * template that lists them, starts a catalog and copies the template into the scene, which brings
 * the manager to life. Some pictures are returned directly, others arrive later through a
 * callback, which the fixture stores in one field and Arrived takes out again.
 */
#include "assets/UIResourceManager.h"

#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "tests/support/assets/TestBundles.h"

namespace {

constexpr bool IsLarge = true;
using Visibility = DailyRewardDescription::PreRewardedVisibiliyType;

class UIResourceManagerTest : public testing::Test {
protected:
    UIResourceManagerTest() {
        for (const char* name : {"Gold", "GoldLarge", "Secret", "SecretCard", "Fire", "Water"})
            content.Write("pictures/Pack/" + std::string(name) + ".png", TestBundles::PictureFile());
        // Gaps are left on purpose: Strength has no small icon, two ranks are listed, and the
        // mysteries have no large picture.
        content.Write("templates/Assets.yaml", R"(
Assets:
  components:
    UIResourceManager:
      CardAttributeIcons: [{CardSubType: Strength, Size: Large, Sprite: Pack/Fire}]
      ArenaRankIcons: [Pack/Gold, Pack/Fire]
      RewardIcons: [{DisplayKey: GoldBag, LargeSpritePath: Pack/GoldLarge, SmallSpritePath: Pack/Gold}]
      DailyRewardMysteryIcons:
      - {VisibilityType: Mystery, SmallSpritePath: Pack/Secret}
      - {VisibilityType: MysteryCard, SmallSpritePath: Pack/SecretCard}
)");
        content.Pack();
        content.StartCatalog(client);
        // Needs the catalog started just before, and the manager's instance exists only after this
        // copy.
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Assets"));
        icons = UIResourceManager::Instance();
    }
    // One test puts a configuration into the global game manager, and it must not stay there.
    ~UIResourceManagerTest() override { GameManager::Instance().Config = nullptr; }

    // The name of the picture that arrives, "none" or "placeholder".
    std::string Arrived() {
        EXPECT_TRUE(client.RunUntil([&] { return arrived.has_value(); }));
        // Taking the value out empties the field, so the next call waits for a new picture and
        // cannot report the old one.
        Asset<Sprite> sprite = std::exchange(arrived, {}).value_or(nullptr);
        return sprite == icons->invalidImageSprite ? "placeholder" : sprite ? sprite->Name() : "none";
    }

    TestBundles content;
    TestClient client;
    Ref<UIResourceManager> icons;
    std::optional<Asset<Sprite>> arrived;
    UIResourceManager::SpriteCallback arrives = [this](const Asset<Sprite>& sprite) { arrived = sprite; };
};

TEST_F(UIResourceManagerTest, WhatTheTemplateListsIsThereAtOnce) {
    using Size = UIResourceManager::AttributeIconSize;
    const Asset<Sprite>& placeholder = icons->invalidImageSprite;
    EXPECT_EQ(placeholder->Size(), Vector2(1, 1));
    EXPECT_EQ(icons->GetAttributeIcon(CardSubtype::Strength, Size::Large)->Name(), "Fire");
    // Both kinds of attribute value lead to the same icon.
    EXPECT_EQ(icons->GetAttributeIcon(ColorSubType::Strength, Size::Large)->Name(), "Fire");
    EXPECT_EQ(icons->GetAttributeIcon(CardSubtype::Strength, Size::Small), placeholder);
    EXPECT_EQ(icons->GetAttributeIcon(ColorSubType::None, Size::Large), placeholder);
    EXPECT_EQ(icons->GetRarityIcon(CardRarity::Epic), placeholder);

    // Ranks count from 1. With two icons listed, 1 is the first, while 0 and 3 lie outside and
    // give the placeholder.
    EXPECT_EQ(icons->GetArenaRankIcon(1)->Name(), "Gold");
    EXPECT_EQ(icons->GetArenaRankIcon(0), placeholder);
    EXPECT_EQ(icons->GetArenaRankIcon(3), placeholder);
}

TEST_F(UIResourceManagerTest, RewardsMayBeAMystery) {
    const struct {
        Visibility Shown;
        const char* Key;
        bool IsDelivered;
        const char* Picture;
    } Rows[] = {
        {Visibility::Visible, "GoldBag", false, "gold"},           {Visibility::Mystery, "GoldBag", false, "secret"},
        {Visibility::MysteryCard, "GoldBag", false, "secretcard"}, {Visibility::MysteryCard, "GoldBag", true, "gold"},
        {Visibility::Unknown, "GoldBag", false, "gold"},           {Visibility::Visible, "Unheard", true, "secret"},
    };
    // A mystery hides the reward until it is delivered: MysteryCard with GoldBag shows secretcard
    // before and gold after. An unknown visibility counts as visible. A visible key that is not
    // listed falls back to the small mystery picture.
    for (const auto& row : Rows) {
        DailyRewardDescription reward{
            .preRewardedVisibility = row.Shown, .displayKey = row.Key, .delivered = row.IsDelivered};
        icons->StartRoutine(icons->GetDailyRewardIcon(reward, !IsLarge, arrives));
        EXPECT_EQ(Arrived(), row.Picture);
        // No mystery has a large picture here.
        icons->StartRoutine(icons->GetDailyRewardIcon(reward, IsLarge, arrives));
        // For lack of a large mystery picture GoldBag shows its own even when hidden. The unknown
        // key has neither and gets the placeholder.
        EXPECT_EQ(Arrived(), reward.displayKey == "GoldBag" ? "goldlarge" : "placeholder");
    }

    icons->GetRewardIcon(UIResourceManager::RewardDisplayKey_GoldBag_, IsLarge, arrives);
    EXPECT_EQ(Arrived(), "goldlarge");
    // Asked for directly, an unknown key brings a null picture and not the placeholder, yet the
    // callback is still called.
    icons->GetRewardIcon("Unheard", IsLarge, arrives);
    EXPECT_EQ(Arrived(), "none");
    EXPECT_EQ(client.TakeErrors().size(), 2u);
}

TEST_F(UIResourceManagerTest, CardsAndSetsWithoutAPicture) {
    auto card = Make<Card>();
    auto set = Make<CardSet>();
    icons->StartRoutine(icons->GetSetIcon(set, arrives));
    EXPECT_EQ(Arrived(), "placeholder");
    icons->StartRoutine(UIResourceManager::RequestCardImageSprite(card, arrives));
    // A card without an image never calls back, so the test can only wait a while and see that
    // nothing came. A set without an icon does answer, with the placeholder.
    client.Run(0.5);
    EXPECT_FALSE(arrived);

    set->DisplayIcon = card->Image = "Pack/Fire";
    icons->StartRoutine(icons->GetSetIcon(set, arrives));
    EXPECT_EQ(Arrived(), "fire");
    icons->StartRoutine(UIResourceManager::RequestCardImageSprite(card, arrives));
    EXPECT_EQ(Arrived(), "fire");
}

TEST_F(UIResourceManagerTest, TexturesOfAttributesComeFromTheFirstStyle) {
    GameManager::Instance().Config = Make<GameConfiguration>();
    // Strength has two styles, and the first one, Fire, must win. Agility has a style without a
    // picture.
    GameManager::Instance().Config->CardSharedGraphics->SubtypeColorStyles = {
        {.Type = CardSubtype::Strength, .ImageIcon = "Pack/Fire"},
        {.Type = CardSubtype::Strength, .ImageIcon = "Pack/Water"},
        {.Type = CardSubtype::Agility}};
    std::vector<std::string> names;
    auto add = [&](const Asset<Texture>& texture) { names.push_back(texture->Name()); };
    icons->RequestAttributeTexture(CardSubtype::Strength, add);
    icons->RequestAttributeTexture(CardSubtype::Strength, add);
    icons->RequestAttributeTexture(CardSubtype::Agility, add);
    // No callback runs inside the first requests; the textures arrive in later frames.
    EXPECT_TRUE(names.empty());
    client.Run(0.5);
    // Both requests for Strength are answered, though the second came while the first was still
    // loading. The one for Agility never calls back.
    EXPECT_EQ(names, (std::vector<std::string>{"fire", "fire"}));
    icons->RequestAttributeTexture(CardSubtype::Strength, add);
    // The texture is loaded by now, so the callback runs within the request itself, without
    // another frame.
    EXPECT_EQ(names.size(), 3u);
}

}  // namespace
