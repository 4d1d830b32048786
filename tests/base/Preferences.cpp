/*
 * Saves preferences, damages, removes or interrupts their files, and checks what a reload brings
 * back. Preferences keep one state for the whole process, so the fixture points them at a folder
 * of its own and reloads around each test. A save leaves the former file as ".before", which is
 * the first resort when the main one can't be used. Values given to KeepCopy are also kept apart
 * from both, and the later tests take these layers away one by one.
 */
#include "base/Preferences.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Stopwatch.h"

namespace {

using namespace std::chrono_literals;
using namespace std::string_view_literals;

// A player of one's own.
class PreferencesTest : public testing::Test {
protected:
    void SetUp() override {
        Files::SetPersistentFolder(_folder);
        // Only after the folder is set, so that the values in memory come from there.
        Preferences::Reload();
    }
    void TearDown() override {
        // Drops changes not yet saved, so that they don't stay in memory for the next test.
        Preferences::Reload();
        Files::DeleteFolder(_folder);
    }
    // The backup is from before the id.
    void KeepACopyOfTheId() {
        // The second save turns the first into the backup, which thus has the deck but no id. An
        // id that comes back after damage can only stem from the copy.
        Preferences::SetInt("deck", 3);
        Preferences::SaveNow();
        Preferences::SetText("id", "mine");
        Preferences::SaveNow();
        Preferences::KeepCopy("id");
    }

    std::string _folder = Files::Join(testing::TempDir(), "player");
    std::string _file = Files::Join(_folder, "preferences.json");
};

TEST_F(PreferencesTest, KeepTheirTypeOverARestart) {
    Preferences::SetInt("Tiefe \"Höhle\"", -7);
    Preferences::SetFloat("volume", 1);
    Preferences::SetText("name", "żółw\n");
    Preferences::SetText("gone", "");
    Preferences::Delete("gone");
    Preferences::SaveNow();
    // Set after the save, so the reload loses it.
    Preferences::SetInt("late", 1);
    Preferences::Reload();

    EXPECT_EQ(Preferences::GetInt("Tiefe \"Höhle\""), -7);
    EXPECT_EQ(Preferences::GetFloat("volume"), 1);
    // A number saved as a float stays one, even a whole one like 1: asked for as an int, it gives
    // the fallback.
    EXPECT_EQ(Preferences::GetInt("volume", 5), 5);
    EXPECT_EQ(Preferences::GetText("name"), "żółw\n");
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_FALSE(Preferences::Has("late"));

    // A name has one value of one type, so this replaces the float.
    Preferences::SetInt("volume", 2);
    EXPECT_EQ(Preferences::GetFloat("volume", 5), 5);
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::Has("volume"));
}

TEST_F(PreferencesTest, ReachTheFileAfterASecond) {
    Preferences::SetInt("deck", 3);
    Preferences::SaveWhenDue();
    MonotonicClock::AdvanceForTest(900ms);
    // A further change doesn't put the save off: it is still due one second after the first, and
    // then writes 4.
    Preferences::SetInt("deck", 4);
    Preferences::SaveWhenDue();
    EXPECT_FALSE(Files::Exists(_file));

    MonotonicClock::AdvanceForTest(100ms);
    Preferences::SaveWhenDue();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("deck"), 4);
}

TEST_F(PreferencesTest, FallBackToTheLastGoodOnesWhenDamaged) {
    Log::SetConsole(false);
    int lines = 0;
    int listener = Log::AddListener([&](const LogEntry&) { lines++; });
    // An empty file, one cut short, sound JSON of the wrong shape, and zero bytes, which need the
    // sv to be counted.
    for (std::string_view damage : {""sv, "{\"Integers\": {\"deck\": 4"sv, "{\"Integers\": 4}"sv, "\0\0\0"sv}) {
        Preferences::SetInt("deck", 3);
        Preferences::SaveNow();
        Preferences::SetInt("deck", 4);
        // Now the file has 4 and the backup 3, so a 3 after the reload proves that the backup was
        // read.
        Preferences::SaveNow();
        Files::Write(_file, damage);

        lines = 0;
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetInt("deck"), 3);
        EXPECT_EQ(Files::Read(_file + ".damaged"), damage);
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetInt("deck"), 3);
        // The first reload also repaired the file, so the second finds nothing to report.
        EXPECT_EQ(lines, 1);
    }
    Log::RemoveListener(listener);
    Log::SetConsole(true);
}

TEST_F(PreferencesTest, KeepAFileThatCannotBeRead) {
    Log::SetConsole(false);
    Preferences::SetInt("deck", 3);
    Preferences::SaveNow();
    Files::Move(_file, _file + ".before");
    // Its first bytes fail like those on a broken disk.
    std::filesystem::create_symlink("/proc/self/mem", _file);

    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("deck"), 3);
    // The link itself was moved aside, neither followed nor deleted, and a usable file can take
    // its place.
    EXPECT_TRUE(std::filesystem::is_symlink(_file + ".damaged"));
    EXPECT_FALSE(std::filesystem::is_symlink(_file));
    Log::SetConsole(true);
}

TEST_F(PreferencesTest, BringBackWhatMustNotBeLostWithAndWithoutABackup) {
    Log::SetConsole(false);
    KeepACopyOfTheId();
    for (bool hasBackup : {true, false}) {
        if (!hasBackup)
            Files::Delete(_file + ".before");
        Files::Write(_file, "damaged");
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetText("id"), "mine");
        // The deck was never given to KeepCopy, so without a backup it is back to 0.
        EXPECT_EQ(Preferences::GetInt("deck"), hasBackup ? 3 : 0);
    }
    Log::SetConsole(true);
}

TEST_F(PreferencesTest, BringBackWhatMustNotBeLostWhenAPlayerDeletesTheFiles) {
    KeepACopyOfTheId();
    // Takes the file, its backup and whatever else begins with that name, so the copy must be kept
    // under another one.
    for (const std::string& file : Files::List(_folder, "preferences*"))
        Files::Delete(file);
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetText("id"), "mine");
    EXPECT_FALSE(Preferences::Has("deck"));
}

TEST_F(PreferencesTest, ForgetCopiesWhenAllAreDeleted) {
    Log::SetConsole(false);
    KeepACopyOfTheId();
    // Deleting all is meant, unlike damage, so the copies have to go as well.
    Preferences::DeleteAll();
    Preferences::SaveNow();
    Files::Write(_file, "damaged");
    Files::Delete(_file + ".before");
    Preferences::Reload();
    EXPECT_FALSE(Preferences::Has("id"));
    Log::SetConsole(true);
}

TEST_F(PreferencesTest, TakeOverTheCopiesOfAnEarlierBuild) {
    Files::Write(_file + ".copies", R"({"Integers": {}, "Floats": {}, "Texts": {"id": "of an earlier build"}})");
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetText("id"), "of an earlier build");
}

// Saves two equal numbers, each time higher ones, and tells the pipe before each save.
[[noreturn]] void SaveWithoutEnd(int pipe) {
    // Goes on from the number the parent has just reloaded, so the numbers rise from round to
    // round.
    for (int i = Preferences::GetInt("a") + 1;; i++) {
        Preferences::SetInt("a", i);
        // Big enough that a save takes a while and the kill can fall into its middle. The letter
        // depends on i, which gives away a text from another save than the numbers.
        Preferences::SetText("much", std::string(100'000, static_cast<char>('a' + i % 26)));
        Preferences::SetInt("b", i);
        if (write(pipe, "", 1) != 1)
            _exit(1);
        Preferences::SaveNow();
    }
}

TEST_F(PreferencesTest, SurviveAKillAtAnyMoment) {
    int last = 0;
    for (int round = 0; round < 30; round++) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = fork();
        if (child == 0)
            SaveWithoutEnd(ends[1]);
        // The third save may be under way when the child is killed.
        char byte;
        for (int saves = 0; saves < 3; saves++)
            ASSERT_EQ(read(ends[0], &byte, 1), 1);
        // Waits a little longer each round, from 0 to 1160 microseconds, to hit different moments
        // of a save. It spins because a sleep is too coarse for such steps.
        for (auto end = std::chrono::steady_clock::now() + round * 40us; std::chrono::steady_clock::now() < end;)
            continue;
        kill(child, SIGKILL);
        // The child must be gone before the reload, or it could still be writing.
        waitpid(child, nullptr, 0);
        close(ends[0]);
        close(ends[1]);

        Preferences::Reload();
        int now = Preferences::GetInt("a");
        // A byte is sent before its save, so three bytes mean two finished saves. From 0, the
        // saves of 1 and 2 are done and 3 may or may not have made it.
        EXPECT_GE(now, last + 2);
        EXPECT_EQ(Preferences::GetInt("b"), now);
        EXPECT_EQ(Preferences::GetText("much"), std::string(100'000, static_cast<char>('a' + now % 26)));
        last = now;
    }
    EXPECT_FALSE(Files::Exists(_file + ".damaged"));
}

}  // namespace
