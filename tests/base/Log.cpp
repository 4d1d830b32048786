/*
 * Listens to the log while entries, exceptions and several threads pass through it. Listeners and
 * the console switch are shared by the whole process, so the fixture silences the console around
 * each test, and the tests remove the listeners they add. Most checks look at the entry a listener
 * was given; the one with threads also reads the written file.
 */
#include "base/Log.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "base/Files.h"
#include "base/ThrownStack.h"

namespace {

class LogTest : public testing::Test {
protected:
    void SetUp() override { Log::SetConsole(false); }
    void TearDown() override { Log::SetConsole(true); }
};

TEST_F(LogTest, ListenersHearEntriesButNotEachOther) {
    std::vector<std::string> heard;
    int loud = Log::AddListener([&](const LogEntry& entry) {
        heard.push_back(ToString(entry.Level) + ":" + entry.Text + ":" + entry.Context);
        // Must not come back to this listener, or the two would call each other without end. The
        // list below shows no trace of it.
        Log::Error("from the listener");
    });
    // What a listener throws must not reach the code that logs.
    int broken = Log::AddListener([](const LogEntry&) { throw std::runtime_error("broken listener"); });

    Log::Info("{0} stays");
    Log::Warning("careful", "Deck");
    Log::RemoveListener(loud);
    Log::RemoveListener(broken);
    Log::Error("unheard");
    EXPECT_EQ(heard, (std::vector<std::string>{"Log:{0} stays:", "Warning:careful:Deck"}));
}

TEST_F(LogTest, NamesWhatWasThrown) {
    LogEntry last;
    int listener = Log::AddListener([&](const LogEntry& entry) { last = entry; });
    // Throws its argument and returns the text under which the listener got it. A type without a
    // message, such as int, is logged by its name alone.
    auto logged = [&](auto thrown) {
        try {
            throw thrown;
        } catch (...) {
            Log::CurrentException("Deck");
        }
        return last.Text;
    };
    EXPECT_EQ(logged(std::out_of_range("no card 7")), "std::out_of_range: no card 7");
    EXPECT_EQ(last.Level, LogLevel::Exception);
    EXPECT_EQ(last.Context, "Deck");
    EXPECT_EQ(logged(5), "int");
    Log::RemoveListener(listener);
}

// Inlined, it would have no frame of its own, and the test below looks for its name in the stack.
[[gnu::noinline]] int SeventhCardOf(const std::vector<int>& deck) {
    return deck.at(7);
}

TEST_F(LogTest, TellsWhereAnExceptionWasThrown) {
    ReadSymbolsAhead();
    auto stackOf = [](auto fails) {
        std::string stack;
        int listener = Log::AddListener([&](const LogEntry& entry) { stack = entry.Stack; });
        try {
            fails();
        } catch (...) {
            Log::CurrentException();
        }
        Log::RemoveListener(listener);
        return stack;
    };
    // Thrown on another thread and thrown again here by get(). The stack must still show the first
    // place.
    auto worker = std::async(std::launch::async, [] { return SeventhCardOf({}); });
    for (const std::string& stack : {stackOf([] { SeventhCardOf({}); }), stackOf([&] { worker.get(); })}) {
        EXPECT_NE(stack.find("SeventhCardOf"), std::string::npos) << stack;
        EXPECT_NE(stack.find("tests/base/Log.cpp:"), std::string::npos) << stack;
    }
}

TEST_F(LogTest, LinesOfSeveralThreadsStayWhole) {
    constexpr int Threads = 4, LinesOfEach = 50;
    std::string path = Files::Join(testing::TempDir(), "log.txt");
    Log::WriteTo(path);
    std::atomic<int> heard = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < Threads; i++) {
        threads.emplace_back([&] {
            for (int line = 0; line < LinesOfEach; line++) {
                // Added and removed for each line, so that the list of listeners changes while
                // other threads log.
                int listener = Log::AddListener([&](const LogEntry&) { heard++; });
                Log::Warning("all is well", "Deck");
                Log::RemoveListener(listener);
            }
        });
    }
    for (auto& thread : threads)
        thread.join();
    Log::WriteTo("");
    // A listener also hears lines that other threads log while it is registered, so 200 is the
    // least and not the exact number.
    EXPECT_GE(heard, Threads * LinesOfEach);

    std::string content = Files::Read(path).value();
    Files::Delete(path);
    std::string_view rest = content;
    int lines = 0;
    for (; !rest.empty(); lines++) {
        size_t end = rest.find('\n');
        EXPECT_TRUE(rest.substr(0, end).ends_with("Z Warning: all is well [Deck]"));
        rest.remove_prefix(end + 1);
    }
    // The file has exactly 200 lines. Two threads writing into each other's line would spoil an
    // ending or this count.
    EXPECT_EQ(lines, Threads * LinesOfEach);
}

}  // namespace
