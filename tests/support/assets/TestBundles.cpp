/*
 * Packs a test's content into bundles and brings up the client's AssetCatalog from them. Pack and
 * Versions both go through PackedFolder, so the version list is read from where the packer wrote.
 * StartCatalog needs Pack to have run, and steps the client until the bundle manager is
 * initialized and the catalog is filled.
 */
#include "tests/support/assets/TestBundles.h"

#include <gtest/gtest.h>

#include "assets/BundlePlatform.h"
#include "assets/packing/ContentPacker.h"
#include "base/Files.h"
#include "engine/draw/Picture.h"

std::string TestBundles::ServedFolder() const {
    return Files::Join(Folder(), "bundles/served");
}

std::string TestBundles::PackedFolder() const {
    return BundlePlatform::DownloadsBundles() ? Files::Join(ServedFolder(), BundlePlatform::FolderName())
                                              : BundlePlatform::ShippedFolder();
}

void TestBundles::Pack() {
    ContentPacker packer(Folder(), BundlePlatform::Running());
    packer.WriteTo(PackedFolder());
    EXPECT_EQ(packer.Errors, std::vector<std::string>());
}

Ptr<BundleVersionInfo> TestBundles::Versions() const {
    auto versions = Make<BundleVersionInfo>();
    EXPECT_TRUE(versions->Load(Files::Join(PackedFolder(), AssetCatalog::GetVersionJsonFilename())));
    return versions;
}

// The version list is loaded only where bundles are downloaded; elsewhere the manager gets null.
Ref<AssetCatalog> TestBundles::StartCatalog(TestClient& client) const {
    auto load = AssetBundleManager::Initialize(BundlePlatform::FolderName(),
                                               BundlePlatform::DownloadsBundles() ? Versions() : nullptr);
    EXPECT_TRUE(client.RunUntil([&] { return load->IsDone(); }));
    client.Step();
    if (!AssetCatalog::IsReady())
        client.Add<AssetCatalog>("AssetCatalog");
    Ref<AssetCatalog> catalog = AssetCatalog::Instance();
    // The routine advances with the client's frames, so it has to be stepped to its end before the
    // catalog is handed out.
    auto filling = catalog->StartRoutine(catalog->PopulateAssetFileCatalog());
    EXPECT_TRUE(client.RunUntil([&] { return !filling.IsRunning(); }));
    return catalog;
}

std::string TestBundles::PictureFile() {
    return Picture(2, 3).EncodePng();
}
