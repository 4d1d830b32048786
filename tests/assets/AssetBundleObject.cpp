/*
 * Checks bundle objects held as described fields of a component: when they load, what they hand
 * out and when their bundle closes. The fixture writes and packs a little content, starts a
 * catalog on the client and copies a template whose component points at a prefab, a picture, a
 * material, nothing and a missing picture. The tests then call Load, step the client until loading
 * ends and look at the instances, assets or errors that result.
 */
#include "assets/AssetBundleObject.h"

#include <gtest/gtest.h>

#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "tests/support/assets/TestBundles.h"

namespace {

class Mat : public Component {
    DESCRIBED(Mat, Component)

public:
    Ptr<AssetBundleObject> Cloth, Picture, Paint, Nothing, Lost;
};
DESCRIBE(Mat, Cloth, Picture, Paint, Nothing, Lost);

class AssetBundleObjectTest : public testing::Test {
protected:
    AssetBundleObjectTest() {
        content.Write("templates/Common000/Mats/Cloth.yaml", "Cloth: {}");
        content.Write("Common000/Mats/Fire.png", TestBundles::PictureFile());
        content.Write("materials/Common000/Mats/Paint.yaml", "shader: Sprites/Default");
        // Lost names a picture that was not written above, and Nothing has neither kind nor path,
        // so both ways of having no asset are covered.
        content.Write("templates/Mat.yaml", R"(
Mat:
  components:
    Mat:
      Cloth: {_type: gameobject, _assetPath: Common000/Mats/Cloth.prefab}
      Picture: {_type: Sprite, _assetPath: Common000/Mats/Fire.png}
      Paint: {_type: Material, _assetPath: Common000/Mats/Paint.mat}
      Nothing: {}
      Lost: {_type: Sprite, _assetPath: Common000/Mats/Lost.png}
)");
        content.Pack();
        content.StartCatalog(client);
        mat = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Mat"))->GetComponent<Mat>();
    }

    TestBundles content;
    TestClient client;
    Ref<Mat> mat;
};

TEST_F(AssetBundleObjectTest, LoadsWhenItIsAskedToAndTakesItsInstancesAlong) {
    AssetBundleObject& cloth = *mat->Cloth;
    EXPECT_EQ(cloth.GetLoadPath() + " " + cloth.GetAssetName(true) + " " + cloth.GetAssetName(),
              "Common000/Mats/Cloth Cloth.prefab Cloth");
    // True before the first Load as well, so it means "not finished yet" and not "under way".
    EXPECT_TRUE(cloth.IsLoading());
    EXPECT_FALSE(cloth.CreateNewInstance(&mat->Object()));

    auto load = cloth.Load();
    // A second Load while the first is under way joins it instead of starting another.
    EXPECT_EQ(cloth.Load(), load);
    EXPECT_EQ(cloth.GetBundleName(), "common000/mats.bundle");
    EXPECT_TRUE(client.RunUntil([&] { return !cloth.IsLoading(); }));
    auto instance = cloth.CreateNewInstance(&mat->Object());
    EXPECT_EQ(instance->Parent(), &mat->Object());

    cloth.UnloadAsset();
    // Unloading also destroys the instances made from the asset; the handle held here turns empty.
    EXPECT_FALSE(instance);
    EXPECT_FALSE(cloth.GetAsset<ObjectTemplate>());
    EXPECT_TRUE(cloth.IsLoading());
    EXPECT_NE(cloth.Load(), load);
}

TEST_F(AssetBundleObjectTest, AMaterialIsCopiedForWhoeverChangesIt) {
    EXPECT_FALSE(mat->Paint->CreateNewInstance<Material>());
    mat->Paint->Load();
    EXPECT_TRUE(client.RunUntil([&] { return !mat->Paint->IsLoading(); }));
    auto copy = mat->Paint->CreateNewInstance<Material>();
    EXPECT_TRUE(copy);
    // The copy differs from the shared asset, so changing it leaves the other users of the
    // material alone.
    EXPECT_NE(copy, mat->Paint->GetAsset<Material>());
}

TEST_F(AssetBundleObjectTest, TheBundleStaysOpenUntilItsHolderGoes) {
    // Two rounds, so that a hold on the bundle taken by each Load would show at the end, when a
    // single holder goes.
    for (int match = 0; match < 2; match++) {
        mat->Cloth->Load();
        EXPECT_TRUE(client.RunUntil([&] { return !mat->Cloth->IsLoading(); }));
        mat->Cloth->UnloadAsset();
    }
    EXPECT_TRUE(AssetBundleManager::IsUnderWay("common000/mats.bundle"));
    SceneObject::Destroy(&mat->Object());
    client.Run(0.1);
    EXPECT_FALSE(AssetBundleManager::IsUnderWay("common000/mats.bundle"));
}

TEST_F(AssetBundleObjectTest, SeveralLoadTogetherAndMissingOnesHoldUpNobody) {
    // The null, the pathless and the missing object must not keep this routine from ending.
    auto loading =
        CoroutineHandler::Start(AssetBundleObject::Load({mat->Cloth, nullptr, mat->Nothing, mat->Lost, mat->Picture}));
    EXPECT_TRUE(loading.IsRunning());
    EXPECT_TRUE(client.RunUntil([&] { return !loading.IsRunning(); }));
    EXPECT_TRUE(mat->Cloth->GetAsset<ObjectTemplate>());
    EXPECT_TRUE(mat->Picture->GetAsset<Sprite>());
    // Clears the errors of the group load. Only IsLoading runs between here and the next
    // TakeErrors, so the failure of Lost is reported by asking IsLoading.
    client.TakeErrors();

    EXPECT_FALSE(mat->Lost->IsLoading());
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"Asset bundle object failed to load Common000/Mats/Lost"});
    EXPECT_FALSE(mat->Lost->Load());
    EXPECT_EQ(mat->Nothing->GetLoadState(), AssetObjectLoadState::Error);
}

}  // namespace
