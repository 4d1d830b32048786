/*
 * Checks how a local list of bundles is compared with a remote one, which files the disk cache
 * loses by that, and how the list is saved and read back. Helpers make entries and put files where
 * the cache looks for them, so nothing is downloaded. The tests hand both lists to the comparison
 * and then look at the outdated entries, the files left on disk and the logged errors.
 */
#include "assets/BundleVersionInfo.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "engine/content/BundleCache.h"
#include "services/core/LocalizedLanguage.h"
#include "tests/support/engine/TestClient.h"

namespace {

using Info = BundleVersionInfo;

constexpr auto German = static_cast<int32_t>(LocalizedLanguage::de_DE);
constexpr auto French = static_cast<int32_t>(LocalizedLanguage::fr_FR);

class BundleVersionInfoTest : public testing::Test {
protected:
    // The hash comes from the version text alone, so an entry, Keep and IsKept agree on a file
    // whenever they are given the same version.
    static Ptr<Info::BundleVersionEntry> Entry(std::string name, std::string_view version,
                                               int32_t language = Info::EveryLanguage) {
        auto entry = Make<Info::BundleVersionEntry>();
        entry->BundleName = std::move(name);
        entry->BundleHash = ContentHash::Of(version).ToText();
        entry->LocCode = language;
        return entry;
    }
    // As if it had been downloaded.
    static void Keep(const std::string& name, std::string_view version) {
        // The cache folder goes by the last part of the name: a/twin and b/twin share the folder
        // twin, as do x/filemanifest and filemanifest.
        std::string folder = Files::Join(Files::PersistentFolder(), "bundles/" + BundleCache::NameOf(name));
        Files::MakeFolders(folder);
        // The file is found by its name, the hash of the version; what it contains plays no part
        // here.
        Files::Write(Files::Join(folder, ContentHash::Of(version).ToText()), "bytes");
    }
    static bool IsKept(const std::string& name, std::string_view version) {
        return BundleCache::Find(name, ContentHash::Of(version)).has_value();
    }
    static std::vector<std::string> NamesOf(const Info::Entries& entries) {
        std::vector<std::string> names;
        for (const auto& entry : entries)
            names.push_back(entry->BundleName);
        return names;
    }

    TestClient client;
    Info local, remote;
};

TEST_F(BundleVersionInfoTest, FindsWhatIsOutdatedAndRemovesWhatNoListNames) {
    auto shipped = Entry("shipped", "1");
    // Comes with the client, so it must not be listed as outdated although the local list lacks
    // it.
    shipped->StorageMode = Info::BundleStorageMode::StreamingAssetsBundle;
    local._entries = {Entry("same", "1"), Entry("changed", "1"), Entry("gone", "1"), Entry("voice", "1", French),
                      Entry("x/filemanifest", "1")};
    remote._entries = {
        Entry("same", "1"),           Entry("changed", "2"),        Entry("new", "1"), Entry("voice", "1", French),
        Entry("german", "1", German), Entry("x/filemanifest", "2"), shipped,           Entry("a/twin", "1"),
        Entry("b/twin", "2")};
    for (const auto& entry : local._entries)
        Keep(entry->BundleName, "1");
    // Versions 1 and 2 are named by a/twin and b/twin in the remote list, version 3 by no list.
    for (const char* version : {"1", "2", "3"})
        Keep("twin", version);

    Info::Entries outdated;
    // The result follows the order of the remote list. It leaves out same, which has not changed,
    // voice, which is French while German is asked for, and shipped.
    local.GetOutdatedBundleListAndPruneCache(remote, outdated, German);
    EXPECT_EQ(NamesOf(outdated),
              (std::vector<std::string>{"changed", "new", "german", "x/filemanifest", "a/twin", "b/twin"}));
    EXPECT_TRUE(IsKept("same", "1"));
    // The old manifest stays although the remote list names version 2, unlike the old version of
    // changed.
    EXPECT_TRUE(IsKept("filemanifest", "1"));
    // Both versions share one folder, so clearing up for one twin must spare the other's file.
    EXPECT_TRUE(IsKept("twin", "1") && IsKept("twin", "2"));
    // The first two are replaced or no longer listed. The third is in both lists unchanged and
    // goes because of its language.
    for (const char* removed : {"changed", "gone", "voice"})
        EXPECT_FALSE(IsKept(removed, "1")) << removed;
    EXPECT_FALSE(IsKept("twin", "3"));
    EXPECT_TRUE(client.TakeErrors().empty());
}

TEST_F(BundleVersionInfoTest, ReportsWhatCannotBeRemovedUnlessItIsOfAnotherLanguage) {
    // Nobody says whether those of other languages were ever downloaded.
    local._entries = {Entry("never", "1"), Entry("never french", "1", French)};
    Info::Entries outdated;
    // The remote list is empty, so both entries are orphans, and neither has a file to remove.
    // Only the one for every language is reported.
    local.GetOutdatedBundleListAndPruneCache(remote, outdated, German);
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"Failed to remove orphaned assetbundle never with hash " +
                                                            ContentHash::Of("1").ToText()});
}

TEST_F(BundleVersionInfoTest, FetchesAgainWhatTheDiskLost) {
    auto listed = Entry("listed", "1");
    Keep("there", "1");
    Info::Entries outdated{listed};
    // listed has no file but is already in the result and must not be added twice; lost appears
    // twice and is added once. The one on disk, the French one and the manifest, whatever its
    // spelling, are passed over.
    Info::ReconcileBundlesOnDisk({listed, Entry("there", "1"), Entry("lost", "1"), Entry("lost", "1"),
                                  Entry("voice", "1", French), Entry("x/FileManifest", "1")},
                                 outdated, German);
    EXPECT_EQ(NamesOf(outdated), (std::vector<std::string>{"listed", "lost"}));
}

TEST_F(BundleVersionInfoTest, ComesBackFromItsFileAndADamagedOneCountsAsMissing) {
    std::string file = Files::Join(Files::PersistentFolder(), "versions.json");
    EXPECT_FALSE(local.Load(file));
    EXPECT_TRUE(client.HasLogged("Failed to load AssetBundle version info.  Assuming first run."));

    auto entry = Entry("a", "1", French);
    // Too large for a signed 32-bit number, as the size below is for an unsigned one, so a field
    // that is too narrow would show after reading back.
    entry->CRC = 4000000000;
    entry->FileSize = 5000000000;
    entry->StorageMode = Info::BundleStorageMode::StreamingAssetsBundle;
    entry->NumDependencies = 2;
    remote._entries = {entry, Entry("b", "2")};
    EXPECT_TRUE(remote.Save(file));
    std::string text = Files::Read(file).value();
    // The storage mode is written as a number, not by name.
    EXPECT_NE(text.find("\"StorageMode\": 1"), std::string::npos);
    EXPECT_TRUE(local.Load(file));
    // That is not in the file.
    entry->NumDependencies = 0;
    // Compared as text because the entries read back are other objects. The remote list shares
    // entry, so the zero set above counts there too.
    EXPECT_EQ(Json::Write(local), Json::Write(remote));

    // Half of the text is no longer valid JSON. Loading must fail and also drop the entries that
    // the earlier load left in the list.
    Files::Write(file, text.substr(0, text.size() / 2));
    EXPECT_FALSE(local.Load(file));
    EXPECT_TRUE(local._entries.empty());
}

TEST_F(BundleVersionInfoTest, LargeBundlesGetMoreTime) {
    auto entry = Entry("a", "1");
    // The size is divided by 64000 and rounded down: 63999 gives 0, 64000 gives 1 and 6400000000
    // gives 100000. A size of 0 gives -1 instead.
    for (auto [size, seconds] : {std::pair<int64_t, int>{0, -1}, {63999, 0}, {64000, 1}, {6400000000, 100000}}) {
        entry->FileSize = size;
        EXPECT_EQ(Info::GetDownloadTimeoutLength(*entry), seconds);
    }
}

}  // namespace
