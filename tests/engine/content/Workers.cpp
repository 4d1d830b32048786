/*
 * Checks that the end of a client waits for work still running, that the next client gets working
 * threads again, and that work which throws still wakes whoever waits for it.
 */
#include "engine/content/Workers.h"

#include <atomic>
#include <chrono>
#include <new>
#include <thread>

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

TEST(Workers, AreAtRestOnceTheClientHasEndedAndWorkForTheNext) {
    for (int client = 0; client < 2; client++) {
        std::atomic<bool> hasBegun = false, hasEnded = false;
        {
            TestClient running;
            Workers::UseThreads();
            Workers::Run([&] {
                hasBegun = Workers::IsWorker();
                hasBegun.notify_all();
                // Keeps the work going while the client is being destroyed, so hasEnded is true
                // only if that waited.
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
                hasEnded = true;
            });
            hasBegun.wait(false);
        }
        EXPECT_TRUE(hasEnded);
    }
    bool hasRun = false;
    // With no client, Run does the work at once on the calling thread, so a plain bool is enough.
    Workers::Run([&] { hasRun = !Workers::IsWorker(); });
    EXPECT_TRUE(hasRun);
}

TEST(Workers, EndTheWaitForWorkThatFails) {
    TestClient client;
    Workers::UseThreads();
    std::atomic<bool> isDone = false;
    Workers::Run([&] {
        // Its destructor runs as the exception leaves, and sets isDone. Without it the wait below
        // would never end.
        const EndOfWork end(isDone);
        throw std::bad_alloc();
    });
    isDone.wait(false);
    EXPECT_TRUE(client.RunUntil([&] { return !client.TakeErrors().empty(); }));
}
