/*
 * Checks what the packer makes of a content folder: the bundles with their languages and storage
 * modes, the assets it leaves out or shares, and how it treats mistakes. Constructing a packer
 * already examines the content and fills Errors and Remarks; WriteTo then replaces the bundles in
 * a folder. Several tests go on to start a catalog on the result and load from it, so that packer
 * and client are tested against each other. Templates are told apart by the top key of their YAML,
 * which becomes the name of the root object.
 */
#include "assets/packing/ContentPacker.h"

#include <gtest/gtest.h>

#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "engine/device/Device.h"
#include "services/core/LocalizedLanguage.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/FakeHttp.h"

namespace {

using Mode = BundleVersionInfo::BundleStorageMode;

// What the template at this path is called inside.
std::string NameAt(TestClient& client, const Ref<AssetCatalog>& catalog, const std::string& path) {
    // The load can be null when the catalog does not know the path. That and a load that does not
    // finish in time both give "none".
    auto load = catalog->LoadAssetFromPathAsync<ObjectTemplate>(path);
    if (!load || !client.RunUntil([&] { return load->IsDone(); }))
        return "none";
    return load->GetAsset<ObjectTemplate>()->Root().Name();
}

TEST(ContentPacker, ListsEachBundleWithItsLanguageAndSource) {
    TestClient client;
    TestBundles content;
    content.Write("templates/Common000/Audio/de_DE/Guard.yaml", "Guard: {}");
    content.Write("AppBase/Localization/Text/de_DE/Cards.json", "{}");
    for (auto [platform, mode] : {std::pair(PlatformKind::Desktop, Mode::StreamingAssetsBundle),
                                  std::pair(PlatformKind::Mobile, Mode::DownloadableBundle)}) {
        // The platform has to be set before packing, since it decides whether bundles are marked
        // as shipped or as downloadable.
        Device::SetPlatform(platform);
        content.Pack();
        auto voice = content.Versions()->Find("common000/audio/de_de.bundle");
        EXPECT_EQ(voice->LocCode, static_cast<int32_t>(LocalizedLanguage::de_DE));
        EXPECT_EQ(voice->StorageMode, mode);
        // A language folder below text does not tie the bundle to that language, unlike the one
        // below audio.
        EXPECT_EQ(content.Versions()->Find("appbase/localization/text/de_de.bundle")->LocCode,
                  BundleVersionInfo::EveryLanguage);
    }
}

TEST(ContentPacker, WhatTheClientReadsFromItsOwnFilesIsNotDelivered) {
    TestClient client;
    TestBundles content;
    // Templates directly in the templates folder or below UI stay out of the catalog.
    for (const char* file : {"templates/Panel.yaml", "templates/UI/Frame.yaml", "templates/Pack/Coin.yaml"})
        content.Write(file, "Shape: {}");
    // Purse builds on Panel, which is not delivered itself. The packer must still find it, or
    // Purse could not be packed.
    content.Write("templates/Pack/Purse.yaml", "Purse: {use: Panel}");
    content.Pack();
    auto catalog = content.StartCatalog(client);
    EXPECT_FALSE(catalog->Has<ObjectTemplate>("Panel") || catalog->Has<ObjectTemplate>("UI/Frame"));
    EXPECT_TRUE(catalog->Has<ObjectTemplate>("Pack/Coin") && catalog->Has<ObjectTemplate>("Pack/Purse"));
}

TEST(ContentPacker, EnglishVoicesSpeakWhereALanguageHasNone) {
    TestClient client;
    TestBundles content;
    content.Write("templates/Lines/en_US/Hello [en_US].yaml", "Hello: {}");
    content.Write("templates/Lines/en_US/Bye [en_US].yaml", "Bye: {}");
    content.Write("templates/Lines/de_DE/Bye [de_DE].yaml", "Servus: {}");
    content.Pack();
    auto catalog = content.StartCatalog(client);
    // German has its own Bye but no Hello, so Hello comes from the English file. French has no
    // files at all, and its path still leads to the English Bye.
    for (auto [path, name] :
         {std::pair("Lines/de_DE/Hello [de_DE]", "Hello"), std::pair("Lines/de_DE/Bye [de_DE]", "Servus"),
          std::pair("Lines/fr_FR/Bye [fr_FR]", "Bye")})
        EXPECT_EQ(NameAt(client, catalog, path), name) << path;
}

TEST(ContentPacker, OneFileServesAllPathsThatHaveNoneOfTheirOwn) {
    TestClient client;
    TestBundles content;
    content.Write("templates/Cards/beast.yaml", "Beast: {}");
    content.Write("templates/Cards/Own/Bear.yaml", "Bear: {}");
    // A share pairs a source file with a further path it should serve. Bear has a file of its own,
    // which wins over the share; Wolf has none and gets the beast.
    const std::vector<ContentPacker::Share> shares = {{"templates/Cards/beast.yaml", "Cards/Own/Bear.yaml"},
                                                      {"templates/Cards/beast.yaml", "Cards/Own/Wolf.yaml"}};
    ContentPacker packer(content.Folder(), BundlePlatform::Running(), shares);
    // The shipped folder is where the catalog started below looks for its bundles.
    packer.WriteTo(BundlePlatform::ShippedFolder());
    EXPECT_EQ(packer.Errors, std::vector<std::string>());
    // The three are the beast, the bear and the wolf. The share for Bear adds nothing.
    EXPECT_EQ(packer.AssetCount(), 3u);
    auto catalog = content.StartCatalog(client);
    EXPECT_EQ(NameAt(client, catalog, "Cards/Own/Wolf"), "Beast");
    EXPECT_EQ(NameAt(client, catalog, "Cards/Own/Bear"), "Bear");
}

TEST(ContentPacker, ReplacesWhatWasPackedBeforeUnlessThereAreMistakes) {
    TestClient client;
    TestContent content;
    content.Write("Pack/Old/Fire.json", "1");
    std::string folder = content.Folder() + "/bundles/linux", old = folder + "/pack/old.bundle";
    ContentPacker(content.Folder(), RuntimePlatform::LinuxPlayer).WriteTo(folder);
    EXPECT_TRUE(Files::Exists(old));

    Files::Delete(content.Folder() + "/Pack/Old/Fire.json");
    content.Write("Pack/New/Fire.json", "1");
    // Paths are compared without root folder, case and extension, so this clashes with
    // Pack/New/Fire.json.
    content.Write("texts/Pack/new/fire.txt", "the same asset");
    content.Write("Pack/Fire.doc", "of no kind");
    content.Write("templates/Pack/Broken.yaml", "Broken: {use: Nothing}");
    ContentPacker broken(content.Folder(), RuntimePlatform::LinuxPlayer);
    broken.WriteTo(folder);
    // One error for each mistake: the same asset twice, a file of no known kind, and a template
    // using one that does not exist. With errors the old bundles stay, although their source is
    // already deleted.
    EXPECT_EQ(broken.Errors.size(), 3u);
    EXPECT_TRUE(Files::Exists(old));

    for (const char* mistake : {"texts/Pack/new/fire.txt", "Pack/Fire.doc", "templates/Pack/Broken.yaml"})
        Files::Delete(Files::Join(content.Folder(), mistake));
    // Nothing can be written where a folder stands.
    Files::MakeFolders(folder + "/pack/new.bundle");
    // The content is in order now and only the writing fails. The old bundle and the version list
    // have to survive this too, so old files may go only after the new ones are written.
    ContentPacker stopped(content.Folder(), RuntimePlatform::LinuxPlayer);
    stopped.WriteTo(folder);
    EXPECT_EQ(stopped.Errors.size(), 1u);
    EXPECT_TRUE(Files::Exists(old) && Files::Exists(folder + "/versions.json"));

    Files::DeleteFolder(folder + "/pack/new.bundle");
    // Nothing is in the way any more, and the bundle whose source is gone disappears.
    ContentPacker(content.Folder(), RuntimePlatform::LinuxPlayer).WriteTo(folder);
    EXPECT_FALSE(Files::Exists(old));
    EXPECT_TRUE(Files::Exists(folder + "/pack/new.bundle"));
}

TEST(ContentPacker, ThePreloadTableNamesWhatThereIs) {
    TestClient client;
    TestContent content;
    content.Write("Pack/Fire.json", "1");
    content.Write("texts/PreloadTable.json",
                  R"({"_entries": [{"assetName": "pack/fire.json"}, {"assetName": "pack/water.json"}]})");
    // A name without an asset is just a remark and does not stop the packing. Fire is found
    // although the table spells it in lower case.
    EXPECT_EQ(ContentPacker(content.Folder(), RuntimePlatform::Android).Remarks,
              std::vector<std::string>{"The preload table names pack/water.json, which is not there"});
    // A table that cannot be parsed is an error, unlike a wrong name in it.
    content.Write("texts/PreloadTable.json", "{");
    EXPECT_EQ(ContentPacker(content.Folder(), RuntimePlatform::Android).Errors.size(), 1u);
}

TEST(ContentPacker, FilmsStayLooseFiles) {
    TestClient client;
    TestBundles content;
    FakeHttp http;
    Device::SetPlatform(PlatformKind::Mobile);
    content.Write("Common000/Videos/Intro.mp4", "film");
    content.Pack();
    for (const std::string& file : Files::List(content.ServedFolder()))
        http.Answer("GET", file.substr(content.ServedFolder().size()), {.File = file});
    // The address is set by hand because no Initialize with a server runs in this test.
    AssetBundleManager::SetSourceAssetBundleURL("http://content");

    auto catalog = content.StartCatalog(client);
    // Loading a film fetches it from the server into the local folder, under its path in lower
    // case. The file there holds the plain film and no bundle around it.
    auto load = catalog->LoadAssetFromPathAsync("Common000/Videos/Intro", LoadedAsset::StaticClass(), "mp4");
    EXPECT_TRUE(client.RunUntil([&] { return load->IsDone(); }));
    EXPECT_EQ(Files::Read(AssetBundleManager::GetLocalDataFilePath("common000/videos/intro.mp4")), "film");
}

}  // namespace
