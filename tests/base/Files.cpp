/*
 * Tests the file functions on a real disk, mostly in a folder that is made before each test and
 * deleted after it. They cover writing, moving, listing and taking paths apart. Failures come back
 * as false or an empty result, and the tests check this next to each success.
 */
#include "base/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

namespace {

// An empty folder that goes with the test.
class FilesTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(Files::MakeFolders(_folder)); }
    void TearDown() override { Files::DeleteFolder(_folder); }
    std::string In(std::string_view name) { return Files::Join(_folder, name); }

    std::string _folder = Files::Join(testing::TempDir(), "files");
};

TEST_F(FilesTest, WritesReadsMovesAndDeletes) {
    // The length is given because the content has a zero byte, where a plain C string would end.
    std::string content("a\0b\n", 4);
    EXPECT_FALSE(Files::Write(In("none/file"), content));
    // The longer text comes first, so that any rest of it would show after the shorter one is
    // written.
    ASSERT_TRUE(Files::Write(In("file"), "longer than what comes next"));
    ASSERT_TRUE(Files::Write(In("file"), content));
    EXPECT_EQ(Files::Read(In("file")), content);
    EXPECT_EQ(Files::Length(In("file")), 4);

    EXPECT_FALSE(Files::Move(In("file"), In("none/file")));
    EXPECT_TRUE(Files::Move(In("file"), In("other")));
    EXPECT_FALSE(Files::Exists(In("file")));
    EXPECT_FALSE(Files::Read(In("file")));
    EXPECT_FALSE(Files::Read(_folder));
    EXPECT_TRUE(Files::Delete(In("other")));
    EXPECT_FALSE(Files::Delete(In("other")));
    EXPECT_FALSE(Files::Delete(_folder));
}

// A rename cannot cross from one file system to another, so Move has to carry the content over and
// remove the source. The device numbers tell whether this machine has two file systems to try it
// with.
TEST_F(FilesTest, MovesToAnotherDisk) {
    struct stat here, memory;
    const std::string other = "/dev/shm/files-" + std::to_string(getpid());
    if (stat("/var/tmp", &here) != 0 || stat("/dev/shm", &memory) != 0 || here.st_dev == memory.st_dev)
        GTEST_SKIP() << "There is only one.";
    // These files lie outside the test's folder. The process number keeps runs side by side apart,
    // and the test deletes what is left itself.
    const std::string file = "/var/tmp/files-" + std::to_string(getpid());
    ASSERT_TRUE(Files::Write(file, "film"));
    EXPECT_TRUE(Files::Move(file, other));
    EXPECT_FALSE(Files::Exists(file));
    EXPECT_EQ(Files::Read(other), "film");
    EXPECT_TRUE(Files::Delete(other));
}

// Four threads write 25 times each, every thread with its own letter. Whoever comes last wins, but
// the file must hold 10,000 times one letter, never a mixture.
TEST_F(FilesTest, WritersOfOneFileDoNotMix) {
    std::vector<std::thread> writers;
    for (char letter : {'a', 'b', 'c', 'd'}) {
        writers.emplace_back([&, letter] {
            for (int i = 0; i < 25; i++)
                EXPECT_TRUE(Files::Write(In("file"), std::string(10'000, letter)));
        });
    }
    for (auto& writer : writers)
        writer.join();
    std::string content = Files::Read(In("file")).value();
    EXPECT_EQ(content, std::string(10'000, content[0]));
    // Nothing may be left beside the file, such as a temporary one from a writer.
    EXPECT_EQ(Files::List(_folder), std::vector{In("file")});
}

TEST_F(FilesTest, ListsInOrderAndNeverOutside) {
    Files::MakeFolders(In("inner/b"));
    Files::MakeFolders(In("outside"));
    for (const char* name :
         {"inner/z.json", "inner/b/a.json", "inner/b/a.txt", "inner/half.json.unfinished", "outside/x.json"})
        Files::Write(In(name), "");
    // One link leads to a folder and one to a file. Neither may appear in the lists below,
    // although both names are in the inner folder and x.json fits the pattern.
    std::filesystem::create_symlink(In("outside"), In("inner/link"));
    std::filesystem::create_symlink(In("outside/x.json"), In("inner/x.json"));

    EXPECT_EQ(Files::List(In("inner"), "*.json"), (std::vector{In("inner/b/a.json"), In("inner/z.json")}));
    EXPECT_EQ(Files::ListWithoutSubfolders(In("inner")), std::vector{In("inner/z.json")});
    EXPECT_TRUE(Files::List(In("none")).empty());
}

TEST_F(FilesTest, FoldersOfAPlayerAreClosedToOthers) {
    Files::SetPersistentFolder(In("new/player"));
    EXPECT_EQ(Files::PersistentFolder(), In("new/player"));
    EXPECT_TRUE(Files::CacheFolder().starts_with(In("new/player/")));
    // Only the owner may read, write or enter, whatever the process's usual mask would allow.
    EXPECT_EQ(std::filesystem::status(Files::PersistentFolder()).permissions(), std::filesystem::perms::owner_all);
}

// Only a part that is exactly two dots leads out, so a..b and three dots are fine. a/../b is
// refused even though it would end up inside.
TEST(Files, TellsPathsThatLeadOut) {
    for (const char* path : {"a", "a/b.c", "a..b", "...", "a/.hidden"})
        EXPECT_TRUE(Files::IsPathInside(path)) << path;
    for (std::string_view path : {std::string_view(""), std::string_view("/a"), std::string_view(".."),
                                  std::string_view("a/../b"), std::string_view("a/.."), std::string_view("a\0b", 3)})
        EXPECT_FALSE(Files::IsPathInside(path)) << path;
}

// Only the last dot of the last part counts: .tar stays with the name, and the dot in the folder
// a.b is no extension.
TEST(Files, TakesPathsApart) {
    EXPECT_EQ(Files::NameOf("a.b/c.tar.gz"), "c.tar.gz");
    EXPECT_EQ(Files::ExtensionOf("a.b/c.tar.gz"), ".gz");
    EXPECT_EQ(Files::WithoutExtension("a.b/c.tar.gz"), "a.b/c.tar");
    EXPECT_EQ(Files::WithoutExtension("a.b/c"), "a.b/c");
}

}  // namespace
