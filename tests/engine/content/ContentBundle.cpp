/*
 * Checks bundles, single files that hold packed templates, texts and records, from writing and
 * opening them to keeping them as downloads. SignBundle packs a template and its text with a
 * BundleWriter. Open writes bytes to the one path of the fixture and opens them there, while Keep
 * hands the same path to the BundleCache. Both start an operation and step the client before they
 * take its bundle. The damage tests change chosen bytes of a good bundle and tell apart what keeps
 * it from opening and what only spoils one file in it.
 */
#include "engine/content/ContentBundle.h"

#include <filesystem>
#include <random>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/PackedContent.h"
#include "engine/content/BundleCache.h"
#include "engine/content/BundleFile.h"
#include "engine/content/ContentManifest.h"
#include "engine/content/ObjectAssembler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/TextAsset.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// The templates set no value for _nail; it is bound to the child object of that name.
class Sign : public Component {
    DESCRIBED(Sign, Component)

public:
    Asset<TextAsset> _words;
    Ref<SceneObject> _nail;
};
DESCRIBE(Sign, _words, _nail);

class BundleTest : public testing::Test {
protected:
    // Each call overwrites the file of the one before. The result is null if the bytes make no
    // bundle.
    Ptr<ContentBundle> Open(const std::string& bytes) {
        Files::Write(file, bytes);
        auto opening = ContentBundle::Open(file);
        EXPECT_FALSE(opening->Bundle());
        client.Step();
        EXPECT_TRUE(opening->IsDone());
        return opening->Bundle();
    }

    // Plays the end of a download. The file has to be gone afterwards whether the cache kept the
    // bundle or refused it, since the test with a damaged download comes through here too.
    Ptr<ContentBundle> Keep(std::string_view name, const ContentHash& hash, const std::string& bytes) {
        Files::Write(file, bytes);
        auto opening = BundleCache::Keep(name, hash, file);
        client.Step();
        EXPECT_FALSE(Files::Exists(file));
        return opening->Bundle();
    }

    // Exit uses Signs/Wooden, which is not added itself, so the packed Exit has to carry what it
    // takes from there. The text is added last, and so the last byte of the bundle belongs to it.
    std::string SignBundle() {
        content.Write("templates/Signs/Wooden.yaml", "Wooden: {components: [Sign], children: {_nail: {}}}");
        content.Write("templates/Signs/Exit.yaml",
                      "Exit: {use: Signs/Wooden, components: {Sign: {_words: Signs/Exit}}}");
        content.Write("texts/Signs/Exit.txt", "This way");
        BundleWriter writer;
        writer.AddFile(content.Folder(), "templates/Signs/Exit.yaml");
        writer.AddFile(content.Folder(), "texts/Signs/Exit.txt");
        EXPECT_EQ(writer.Errors, std::vector<std::string>());
        return writer.Finish();
    }

    TestContent content;
    TestClient client;
    // Needs the folder of content, so it has to be declared after it: members are initialised in
    // the order of declaration.
    std::string file = Files::Join(content.Folder(), "test.bundle");
};

TEST_F(BundleTest, AssetsAreFoundByNameAndClass) {
    auto bundle = Open(SignBundle());
    // With the sources gone, the sign and its nail can come from the bundle only.
    Files::DeleteFolder(content.Folder() + "/templates");

    // The file was packed as Signs/Exit. It is found without its folder, in small letters and with
    // an ending that it never had.
    auto load = bundle->Begin<ObjectTemplate>("exit.prefab");
    client.Step();
    auto sign = SceneObject::Copy(load->Get<ObjectTemplate>())->GetComponent<Sign>();
    EXPECT_EQ(sign->_words->Text, "This way");
    EXPECT_EQ(sign->_nail->Parent(), &sign->Object());

    // The full path works as well, and gives the very asset that the template brought along.
    EXPECT_EQ(bundle->Load<TextAsset>("Signs/Exit"), sign->_words);
    // The name fits, but what lies there is a TextAsset.
    EXPECT_FALSE(bundle->Load<BytesAsset>("signs/exit"));
    EXPECT_FALSE(bundle->Load<TextAsset>("entry"));
}

TEST_F(BundleTest, WhatWasLoadedOutlivesTheBundle) {
    auto bundle = Open(SignBundle());
    auto last = bundle->Load<TextAsset>("exit");
    bundle->Close();
    EXPECT_EQ(last->Text, "This way");
    // A closed bundle gives nothing, not even what it gave before.
    EXPECT_FALSE(bundle->Load<TextAsset>("exit"));
}

TEST_F(BundleTest, MissingAndDamagedFilesGiveNoBundle) {
    auto missing = ContentBundle::Open("nowhere");
    client.Step();
    EXPECT_TRUE(missing->IsDone());
    EXPECT_FALSE(missing->Bundle());

    const std::string good = SignBundle();
    std::string otherVersion = good;
    // Each of these spoils one thing: byte 4, byte 20, or the length, which is one byte short in
    // the last case. Each has to keep the whole bundle from opening.
    otherVersion[4]++;
    std::string damagedList = good;
    damagedList[20]++;
    for (const std::string& bad :
         {std::string(), std::string("text"), otherVersion, damagedList, good.substr(0, good.size() - 1)})
        EXPECT_FALSE(Open(bad));
}

TEST_F(BundleTest, DamageInsideOneFileOnlyConcernsThatFile) {
    std::string damaged = SignBundle();
    // Hits the text only, so the bundle still opens and its template still loads.
    damaged.back()++;
    auto bundle = Open(damaged);
    EXPECT_FALSE(bundle->Load<TextAsset>("exit"));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_TRUE(bundle->Load<ObjectTemplate>("exit"));
    // The sign misses its words.
    client.TakeErrors();
}

TEST_F(BundleTest, WhoUsesAPackedTemplateMaySetItsParameters) {
    content.Write("templates/Plate.yaml", "Plate: {parameters: {nailed: _nail/active}, children: {_nail: {}}}");
    BundleWriter writer;
    writer.AddFile(content.Folder(), "templates/Plate.yaml");
    content.Write(ContentSource::PackedFiles, writer.Finish());

    auto source = ContentSource::OfFolder(content.Folder());
    // Plate.yaml still lies in the folder as plain text, so this shows that the packed form is
    // preferred.
    EXPECT_TRUE(PackedContent::IsPacked(source->Read({"templates", "Plate", ".yaml"}).value()));
    std::vector<std::string> errors;
    // The parameter nailed leads to active of the child _nail. Packing must therefore keep the
    // parameters, or Door would get an error for an unknown key.
    ObjectAssembler(*source, errors).Assemble("Door: {use: Plate, nailed: false}", "Door.yaml");
    EXPECT_EQ(errors, std::vector<std::string>());
}

// Whatever the bytes are, reading ends with an answer or an error line.
TEST_F(BundleTest, SurvivesRandomDamage) {
    const std::string good = SignBundle();
    // Called for the file it leaves on disk, from which the packed template is read next.
    Open(good);
    auto packed = BundleFile(file).Read({"templates", "signs/exit", ".yaml"});
    // The default seed is the same in each run, so a failure can be repeated.
    std::minstd_rand random;
    for (int i = 0; i < 2000; i++) {
        std::string bytes = *packed;
        // One to four bytes are overwritten, and in about a quarter of the rounds the rest is cut
        // off at a random length, which may be 0.
        for (int changes = 1 + static_cast<int>(random() % 4); changes > 0; changes--)
            bytes[random() % bytes.size()] = static_cast<char>(random());
        if (random() % 4 == 0)
            bytes.resize(random() % bytes.size());
        // The damaged template is packed anew, so the bundle around it is whole and loading gets
        // as far as the damaged bytes. Damage done to a finished bundle would be noticed before
        // that.
        BundleWriter writer;
        writer.Add("templates", "exit.yaml", bytes);
        std::string whole = writer.Finish();
        constexpr size_t HeadSize = 16;
        // Every second round also spoils a byte of the head, so that opening is tried with bad
        // values too.
        if (i % 2 == 0)
            whole[random() % HeadSize] = static_cast<char>(random());
        if (auto bundle = Open(whole))
            bundle->Load<ObjectTemplate>("exit");
        // Errors are welcome here. They are thrown away so that they do not pile up over the
        // rounds.
        client.TakeErrors();
    }
}

TEST_F(BundleTest, TheManifestKnowsNamesDependenciesAndHashes) {
    auto manifest = Make<ContentManifest>();
    std::string hash = ContentHash::Of("cards").ToText();
    manifest->Bundles["cards"] = {.Hash = hash, .Dependencies = {"fonts", "frames"}};
    // cards and frames need each other, so collecting dependencies must not run in a circle. From
    // cards it goes to fonts and frames, and through frames to metal; fonts is listed once, and
    // cards not at all.
    manifest->Bundles["frames"] = {.Dependencies = {"fonts", "metal", "cards"}};
    // The variant is listed among the bundles as metal.hd, while frames asks for plain metal and
    // gets that name back.
    manifest->Bundles["metal.hd"] = {.IsVariant = true};
    BundleWriter writer;
    writer.AddRecord("AssetBundleManifest", manifest);

    auto read = Open(writer.Finish())->Load<ContentManifest>("AssetBundleManifest");
    ASSERT_TRUE(read);
    EXPECT_EQ(read->AllBundles(), (std::vector<std::string>{"cards", "frames", "metal.hd"}));
    EXPECT_EQ(read->AllDependencies("cards"), (std::vector<std::string>{"fonts", "frames", "metal"}));
    EXPECT_EQ(read->HashOf("cards").ToText(), hash);
    EXPECT_TRUE(read->HashOf("unknown").IsNone());
}

TEST_F(BundleTest, DownloadsAreKeptByNameAndVersion) {
    ContentHash first = ContentHash::Of("1"), second = ContentHash::Of("2");
    EXPECT_TRUE(Keep("cards/Fire.bundle", first, SignBundle())->Load<TextAsset>("exit"));
    EXPECT_TRUE(Keep("cards/Fire.bundle", second, SignBundle()));

    // The cache goes by the last part of the name without its ending, so cards/Fire.bundle is
    // found as Fire. Two hashes under one name are two versions.
    EXPECT_EQ(BundleCache::Versions("Fire").size(), 2u);
    EXPECT_TRUE(BundleCache::Find("Fire", first));
    EXPECT_TRUE(BundleCache::Remove("Fire", first));
    // The second try finds nothing to remove, and the other version is left alone.
    EXPECT_FALSE(BundleCache::Remove("Fire", first));
    EXPECT_TRUE(BundleCache::Find("Fire", second));
}

TEST_F(BundleTest, DamagedDownloadsAreNotKept) {
    const ContentHash hash = ContentHash::Of("1");
    std::string damaged = SignBundle();
    damaged.back()++;
    // Open would accept these bytes, as only the contents of one file are damaged. Keep has to
    // look at the contents as well, since a kept download is used again later.
    EXPECT_FALSE(Keep("cards/Ice.bundle", hash, damaged));
    EXPECT_FALSE(BundleCache::Find("Ice", hash));
}

TEST_F(BundleTest, NoNameLeadsADownloadOutOfItsFolder) {
    const ContentHash hash = ContentHash::Of("1");
    EXPECT_TRUE(Keep("..", hash, SignBundle()));
    // A folder called .. would have led here, out of the folder for bundles.
    EXPECT_FALSE(Files::Exists(Files::Join(Files::PersistentFolder(), hash.ToText())));
}

TEST_F(BundleTest, DownloadsThatNobodyUsesExpire) {
    const ContentHash hash = ContentHash::Of("1");
    EXPECT_TRUE(Keep("cards/Fire.bundle", hash, SignBundle()));
    Files::MakeFolders(BundleCache::UnfinishedFolder());
    std::string unfinished = Files::Join(BundleCache::UnfinishedFolder(), hash.ToText() + "-2.unfinished");
    std::string letter = Files::Join(Files::PersistentFolder(), "bundles/letter.txt");
    Files::Write(unfinished, "ha");
    Files::Write(letter, "mine");
    constexpr int Expiry = 200;
    // Lets time pass by moving the write times back, then sets the expiry again, which clears out
    // what has become too old.
    auto age = [&](int seconds) {
        for (const std::string& folder : {Files::PersistentFolder(), BundleCache::UnfinishedFolder()}) {
            for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
                std::filesystem::last_write_time(file, file.last_write_time() - std::chrono::seconds(seconds));
        }
        BundleCache::SetExpiry(Expiry);
    };
    age(100);
    // Whoever finds it uses it.
    EXPECT_TRUE(BundleCache::Find("Fire", hash));
    // Find renewed the bundle when it was 100 seconds old, so it is now 150 old and stays below
    // 200. Without that it would be 250 old and gone.
    age(150);
    EXPECT_EQ(BundleCache::Versions("Fire").size(), 1u);
    age(Expiry + 1);
    EXPECT_EQ(BundleCache::Versions("Fire").size(), 0u);
    EXPECT_FALSE(Files::Exists(unfinished));
    // The letter is as old as the rest and lies among the bundles, but neither the expiry nor
    // RemoveAll may touch a file that the cache did not make.
    BundleCache::RemoveAll();
    EXPECT_TRUE(Files::Exists(letter)) << "The player's own file";
}

}  // namespace
