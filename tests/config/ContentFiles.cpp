/*
 * Runs the authoring helpers for content files on real folders: saving, clearing what was derived,
 * telling sources from products, and checking files out. TestSource supplies the source folder
 * that the tests write to and read back.
 */
#include "config/authoring/ContentFiles.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "base/Files.h"
#include "tests/support/config/TestSource.h"

TEST(ContentFiles, SavingSwitchedOffKeepsEveryFilm) {
    TestSource source;
    source.Write("Cinematics/intro.json", "{}");
    ContentFiles::SaveCinematics(source.Folder());
    EXPECT_EQ(source.Read("Cinematics/intro.json"), "{}");
}

TEST(ContentFiles, ClearingLeavesTheSourceAndTheFolders) {
    TestSource source;
    source.Write("titles.json", "[]");
    std::string asset = GameConfiguration::BinaryDataPath() + "content.bytes";
    ContentFiles::CopyDecks();
    Files::MakeFolders(GameConfiguration::BinaryDataPath());
    // Writes 3 bytes from offset 2 of the text, so "0123456" leaves "234" in the file.
    EXPECT_TRUE(ContentFiles::WriteMemoryStreamToFile(asset, "0123456", 2, 3));
    EXPECT_EQ(Files::Read(asset), "234");
    // Clearing has to remove links too, even one whose target is already gone when its turn comes.
    std::filesystem::create_symlink(asset, asset + ".link");

    ContentFiles::ClearDerivedConfigFiles();
    // Throws if the folder is missing, so this also checks that the folder itself was kept.
    EXPECT_TRUE(std::filesystem::is_empty(GameConfiguration::BinaryDataPath()));
    EXPECT_TRUE(Files::FolderExists(Files::Join(GameConfiguration::DerivedPath(), "Decks")));
    EXPECT_EQ(source.Read("titles.json"), "[]");
}

TEST(ContentFiles, TellSourcesFromWhatIsMadeOfThem) {
    EXPECT_TRUE(ContentFiles::IsFileGameConfigResource("content/GameConfiguration/titles.json"));
    EXPECT_FALSE(ContentFiles::IsFileGameConfigResource("content/GameConfiguration/notes.txt"));
    EXPECT_FALSE(ContentFiles::IsFileGameConfigResource("content/AppBase/GameConfiguration/titles.json"));
}

TEST(CheckoutUtils, AWriteProtectedFileCannotBeCheckedOut) {
    TestSource source;
    source.Write("titles.json", "[]");
    std::string path = source.Folder() + "titles.json";
    EXPECT_TRUE(CheckoutUtils::AttemptFileCheckout(path));
    std::filesystem::permissions(path, std::filesystem::perms::owner_read);
    EXPECT_FALSE(CheckoutUtils::AttemptFileCheckout(path));
    // A file that does not exist yet counts as available, so new files can be written.
    EXPECT_TRUE(CheckoutUtils::AttemptFileCheckout(path + ".none"));
}
