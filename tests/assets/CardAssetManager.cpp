/*
 * Checks the caches for card pictures, premium materials and card backs against packed bundles,
 * from the path in a card to the asset and out of memory again. The fixture starts the catalog
 * before it adds the component through which the tests reach the three caches. A test asks for a
 * receipt, steps the client until its load has finished and reads the asset by that receipt.
 */
#include "assets/CardAssetManager.h"

#include <gtest/gtest.h>

#include "config/cards/Card.h"
#include "tests/support/assets/TestBundles.h"

namespace {

class CardAssetManagerTest : public testing::Test {
protected:
    CardAssetManagerTest() {
        content.Write("Common000/Cards/Art/Fire.png", TestBundles::PictureFile());
        // Six pictures, one more than the cache keeps after they are given back.
        for (const char* name : {"A", "B", "C", "D", "E", "F"})
            content.Write(std::string("Common000/Cards/Art/") + name + ".png", TestBundles::PictureFile());
        content.Write("materials/Common000/Cards/Art/Premium/Fire_premium.yaml", "shader: Card/Front");
        content.Write("materials/Common000/Cards/Backs/Plain.yaml", "shader: Card/Part");
        content.Write("scenes/Other.yaml", "Nothing: {}");
        content.Pack();
        content.StartCatalog(client);
        client.Add<CardAssetManager>("CardAssetManager");
    }

    static Card CardWith(const std::string& image) {
        Card card;
        card.Image = image;
        return card;
    }
    // Both types are deduced, so one helper serves all three caches.
    template <class Cache, class Receipt>
    void Finish(const Ref<Cache>& cache, const Receipt& receipt) {
        EXPECT_TRUE(client.RunUntil([&] { return cache->IsFinishedLoading(receipt); }));
    }

    TestBundles content;
    TestClient client;
};

TEST_F(CardAssetManagerTest, PicturesAppearAndLeaveMemoryByReceipts) {
    auto pictures = CardAssetManager::Instance()->CardImageManager;
    // Other textures may be loaded already, so the checks below count from here.
    size_t before = Texture::AllLoaded().size();
    auto receipt = pictures->LoadCardAssets(CardWith("Common000/Cards/Art/Fire"));
    EXPECT_FALSE(pictures->GetCardSprite(receipt));
    Finish(pictures, receipt);
    EXPECT_EQ(pictures->GetCardSprite(receipt)->Size(), Vector2(2, 3));
    EXPECT_EQ(Texture::AllLoaded().size(), before + 1);
    pictures->UnloadAsset(receipt);

    // The last five given back stay.
    for (const char* name : {"A", "B", "C", "D", "E", "F"}) {
        auto other = pictures->LoadCardAssets(CardWith(std::string("Common000/Cards/Art/") + name));
        Finish(pictures, other);
        pictures->UnloadAsset(other);
    }
    // Lets the last release take effect. Seven pictures were given back, so Fire and A are gone
    // and B to F remain.
    client.Step();
    EXPECT_EQ(Texture::AllLoaded().size(), before + 5);
    // The five remaining pictures come from the same bundle and keep it open.
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));

    Scenes::Load("Other");
    EXPECT_TRUE(client.RunUntil([] { return Scenes::Active() == "Other"; }));
    // A scene change also drops the pictures that were only being kept for a while.
    EXPECT_EQ(Texture::AllLoaded().size(), before);
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));
}

TEST_F(CardAssetManagerTest, PremiumMaterialsLieBesideThePictures) {
    auto materials = CardAssetManager::Instance()->CardPremiumMaterialManager;
    // The picture's path leads to common000/cards/art/Premium/Fire_premium, which finds the
    // material despite the different case of its folder.
    auto receipt = materials->LoadCardAssets(CardWith("Common000/Cards/Art/Fire"));
    Finish(materials, receipt);
    EXPECT_EQ(materials->GetCardPremiumMaterial(receipt)->ShaderName(), "Card/Front");

    // This card has a picture but no premium material, so its load ends with null and one error.
    auto unknown = materials->LoadCardAssets(CardWith("Common000/Cards/Art/A"));
    auto none = materials->LoadCardAssets(CardWith(""));
    // Only this receipt is waited for; the other one gives null without adding an error.
    Finish(materials, unknown);
    EXPECT_FALSE(materials->GetCardPremiumMaterial(unknown));
    EXPECT_FALSE(materials->GetCardPremiumMaterial(none));
    EXPECT_EQ(client.TakeErrors(), (std::vector<std::string>{
                                       "ASSETLOADING: Bundle hash for common000/cards/art/premium/a_premium.mat is not "
                                       "in the asset map"}));
}

TEST_F(CardAssetManagerTest, CardBacksStayOverSceneChanges) {
    auto backs = CardAssetManager::Instance()->CardBackManager;
    Asset<Material> back;
    // The callback stores the material it is given, which lets the test see later when null
    // arrives.
    auto receipt = backs->LoadCardback("Common000/Cards/Backs/Plain", [&](auto, auto material) { back = material; });
    Finish(backs, receipt);
    EXPECT_EQ(back->ShaderName(), "Card/Part");

    Scenes::Load("Other");
    EXPECT_TRUE(client.RunUntil([] { return Scenes::Active() == "Other"; }));
    // The same receipt is still good in the new scene, unlike those of pictures.
    EXPECT_TRUE(backs->FindLoadedAsset(receipt));

    backs->LoadCardback("Missing", [&](auto, auto material) { back = material; });
    // back still holds the earlier material, so it turns empty only when the callback comes with
    // null for the missing path.
    EXPECT_TRUE(client.RunUntil([&] { return !back; }));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

// Needs no fixture, as the path is worked out by a static function without content or client.
TEST(CardPremiumMaterialAssetManager, PathsOfMaterials) {
    // Folders become lower case and backslashes become slashes, while the file name keeps its case
    // and even its extension. Without a folder the result begins with a slash.
    const std::pair<const char*, const char*> Paths[] = {
        {"Cards/Art/Set1/Hero", "cards/art/set1/Premium/Hero_premium"},
        {"Cards\\Art\\Hero.png", "cards/art/Premium/Hero.png_premium"},
        {"Hero", "/Premium/Hero_premium"},
    };
    for (const auto& [picture, material] : Paths)
        EXPECT_EQ(CardPremiumMaterialAssetManager::GenerateMaterialPath(picture), material);
}

}  // namespace
