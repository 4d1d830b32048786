/*
 * Checks that a catalog turns asset paths into loads from bundles, whether these are shipped or
 * come from a local HTTP server, and that the bundles leave again. The fixture writes loose
 * content; each test packs it, starts a catalog and steps the client until a load is done. One
 * shared check runs against both sources, so they are held to the same behaviour. The other tests
 * cover unknown paths, folder listings, unloading from another thread and the game configuration.
 */
#include "assets/AssetCatalog.h"

#include <cstring>
#include <thread>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/loading/GameConfigAssets.h"
#include "engine/content/BundleCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/draw/Sprite.h"
#include "engine/net/server/HttpServer.h"
#include "tests/support/assets/TestBundles.h"

namespace {

class Showcase : public Component {
    DESCRIBED(Showcase, Component)

public:
    Asset<Sprite> _picture;
};
DESCRIBE(Showcase, _picture);

class AssetCatalogTest : public testing::Test {
protected:
    AssetCatalogTest() {
        content.Write("Common000/Cards/Art/Fire.png", TestBundles::PictureFile());
        content.Write("Common000/Cards/Art/Fire.yaml", "border: [1, 0, 0, 0]");
        content.Write("templates/Common000/FX/Glass.yaml", "Glass: {}");
        // Case uses Glass from its own folder and a picture from another one, so loading it needs
        // both common000/fx.bundle and common000/cards/art.bundle.
        content.Write("templates/Common000/FX/Case.yaml",
                      "Case: {use: Common000/FX/Glass, components: {Showcase: {_picture: Common000/Cards/Art/Fire}}}");
        // The length is given because the text begins with a zero byte; without it the string
        // would end up empty.
        content.Write("AppBase/GameConfiguration/bin/Game.bytes", std::string("\0\1\2", 3));
        content.Write("AppBase/GameConfiguration/Titles.json", "[3, 4]");
    }

    // Steps the client until the load is done and passes the load on. A null load fails the check
    // without running the client.
    Ptr<AssetBundleLoadAssetOperation> Finish(const Ptr<AssetBundleLoadAssetOperation>& load) {
        EXPECT_TRUE(load && client.RunUntil([&] { return load->IsDone(); }));
        return load;
    }

    // Returns void because ASSERT_TRUE needs that. A failed assertion leaves only this helper, not
    // the test that called it.
    void ExpectSpriteAndTemplate(const Ref<AssetCatalog>& catalog) {
        // The template comes first: it brings along the bundle of its picture.
        auto load = Finish(catalog->LoadAssetFromPathAsync<ObjectTemplate>("Common000/FX/Case"));
        auto showcase = SceneObject::Copy(load->GetAsset<ObjectTemplate>())->GetComponent<Showcase>();
        ASSERT_TRUE(showcase->_picture);
        EXPECT_EQ(showcase->_picture->Border().x, 1);

        // The path is spelled in other cases than the written one and still finds the picture. It
        // must be the same sprite that the template brought along, not a second one.
        auto picture = Finish(catalog->LoadAssetFromPathAsync<Sprite>("Common000/cards/ART/Fire"));
        EXPECT_EQ(picture->GetAsset<Sprite>(), showcase->_picture);
        // A load answers only for the kind it holds; another kind gives null.
        EXPECT_FALSE(picture->GetAsset<ObjectTemplate>());

        // Both loads hold the art bundle, the template's as a dependency and the picture's
        // directly. Giving back the first clears the variable but leaves the art bundle open;
        // giving back the second closes it.
        AssetBundleLoadAssetOperation::Unload(load);
        EXPECT_FALSE(load);
        EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));
        AssetBundleLoadAssetOperation::Unload(picture);
        EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));
        EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("common000/fx.bundle"));
        // The sprite outlives its bundle while the component still refers to it.
        EXPECT_EQ(showcase->_picture->Border().x, 1);
    }

    TestBundles content;
    TestClient client;
};

TEST_F(AssetCatalogTest, LoadsByPathFromShippedBundles) {
    content.Pack();
    ExpectSpriteAndTemplate(content.StartCatalog(client));
}

TEST_F(AssetCatalogTest, LoadsByPathFromAServerAndKeepsWhatItDownloaded) {
    Device::SetPlatform(PlatformKind::Mobile);
    content.Pack();
    std::vector<std::string> asked;
    HttpServer server;
    server.Handlers.Add("GET", "/content/*", [&](const ServerRequest& request) {
        asked.push_back(request.Path);
        // Cuts off the prefix of the route, so /content/android/android is answered with the file
        // android/android below the served folder.
        return ServerReply{.File = content.ServedFolder() + request.Path.substr(std::strlen("/content"))};
    });
    server.Start();
    AssetBundleManager::SetSourceAssetBundleURL(server.Url() + "/content");

    ExpectSpriteAndTemplate(content.StartCatalog(client));
    // The list of bundles comes first, then one manifest for each top folder, then the template's
    // bundle and that of its picture. Loading the picture by its path adds no request, as its
    // bundle is open by then.
    EXPECT_EQ(asked, (std::vector<std::string>{"/content/android/android", "/content/android/appbase/filemanifest",
                                               "/content/android/common000/filemanifest",
                                               "/content/android/common000/fx.bundle",
                                               "/content/android/common000/cards/art.bundle"}));

    // Only the list of bundles is always fetched.
    ExpectSpriteAndTemplate(content.StartCatalog(client));
    // Five requests from the first run and one from the second.
    EXPECT_EQ(asked.size(), 6u);
    // The cache goes by the last part of the bundle's name, here art, and the second run has not
    // stored another version.
    EXPECT_EQ(BundleCache::Versions("art").size(), 1u);
}

TEST_F(AssetCatalogTest, UnknownPathsAndKindsGiveNoLoad) {
    // Sprites are tried as .png and then as .tga. This one exists only as .tga, and the missing
    // .png must not be reported when the second try succeeds.
    content.Write("Common000/Mechanics/Guard.tga", TestBundles::PictureFile());
    content.Pack();
    auto catalog = content.StartCatalog(client);
    EXPECT_TRUE(catalog->Has<Sprite>("Common000/Mechanics/Guard"));
    EXPECT_TRUE(catalog->LoadAssetFromPathAsync<Sprite>("Common000/Mechanics/Guard"));
    EXPECT_FALSE(catalog->Has<Sprite>("Common000/Missing"));
    EXPECT_FALSE(catalog->LoadAssetFromPathAsync<Sprite>("Common000/Missing"));
    // The path exists, but no extension is known for this kind, so it fails before any name is
    // looked up.
    EXPECT_FALSE(catalog->LoadAssetFromPathAsync<BytesAsset>("Common000/Cards/Art/Fire"));
    EXPECT_EQ(client.TakeErrors(),
              (std::vector<std::string>{
                  "ASSETLOADING: Bundle hash for common000/missing.png is not in the asset map",
                  "ASSETLOADING: Bundle hash for common000/missing.tga is not in the asset map",
                  "Cannot infer file extension for asset Common000/Cards/Art/Fire with type BytesAsset!"}));
}

TEST_F(AssetCatalogTest, ListsWhatLiesDirectlyInAFolder) {
    // Lies one folder deeper and must therefore stay out of the listing.
    content.Write("templates/Common000/FX/Deep/Below.yaml", "Below: {}");
    content.Pack();
    auto catalog = content.StartCatalog(client);
    // Shared with the routine, which fills it over the following frames.
    auto found = std::make_shared<std::vector<std::string>>();
    auto listing = catalog->StartRoutine(catalog->GetAssetListFromFolder("common000/Fx/", found));
    EXPECT_TRUE(client.RunUntil([&] { return !listing.IsRunning(); }));
    // The folder keeps the caller's spelling, while the asset names come in lower case, without
    // extension.
    EXPECT_EQ(*found, (std::vector<std::string>{"common000/Fx/case", "common000/Fx/glass"}));
}

TEST_F(AssetCatalogTest, UnloadsInTheNextFrameWhateverThreadAsks) {
    content.Pack();
    auto catalog = content.StartCatalog(client);
    // The returned load is dropped here, yet the bundle stays: it has to be unloaded explicitly.
    Finish(catalog->LoadAssetFromPathAsync<Sprite>("Common000/Cards/Art/Fire"));
    // Joined at once, so the request has been made before the next check. The bundle is still
    // there because the unloading waits for the client's next step.
    std::thread([&] { catalog->UnloadBundle("common000/cards/art.bundle"); }).join();
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));
    client.Step();
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("common000/cards/art.bundle"));
}

TEST_F(AssetCatalogTest, BringsTheGameConfiguration) {
    GameConfigAssets* assets = GameConfigAssets::Instance();
    // No catalog has been started yet, so there is nothing to load from: the result is null and
    // one error is logged.
    EXPECT_FALSE(assets->Load("AppBase/GameConfiguration/bin/Game", "bytes"));
    EXPECT_EQ(client.TakeErrors().size(), 1u);

    content.Pack();
    content.StartCatalog(client);
    auto asset = assets->Load("AppBase/GameConfiguration/bin/Game", "bytes");
    EXPECT_TRUE(client.RunUntil([&] { return asset->IsDone(); }));
    EXPECT_EQ(*asset->Bytes(), std::string("\0\1\2", 3));
    // Letting go of the asset closes its bundle at once, without a step of the client.
    asset = nullptr;
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("appbase/gameconfiguration/bin.bundle"));

    auto section = assets->Load("AppBase/GameConfiguration/Titles", "json");
    EXPECT_TRUE(client.RunUntil([&] { return section->IsDone(); }));
    // An assertion, since the next line dereferences the result.
    ASSERT_TRUE(section->Bytes());
    EXPECT_EQ(*section->Bytes(), "[3, 4]");
}

}  // namespace
