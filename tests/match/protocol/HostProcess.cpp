/*
 * Tests the small servers of a host process and its loading of libraries. The servers answer by
 * closing the connection, so a visitor's socket shows when they are done. The shutdown server
 * first runs its callback, on a thread other than the test's, which is why flags and counters
 * shared with it are atomic.
 */
#include <gtest/gtest.h>

#include "match/protocol/PluginUtilities.h"
#include "match/protocol/ShutdownServer.h"
#include "match/protocol/TcpHealthServer.h"
#include "tests/match/protocol/MatchDoor.h"

namespace {

bool HangsUpOnAVisitor(int port) {
    Socket visitor = Socket::Connect("127.0.0.1", port);
    return Eventually([&] { return visitor.HasOtherEndLeft(); });
}

TEST(ShutdownServer, IsCalledOnceByEachConnection) {
    std::atomic<int> calls = 0;
    ShutdownServer server(0, [&] {
        // The first call throws. That visitor must be hung up on all the same, and the server must
        // go on to serve the next two.
        if (++calls == 1)
            throw std::runtime_error("not yet");
    });
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(HangsUpOnAVisitor(server.Port()));
    EXPECT_TRUE(Eventually([&] { return calls == 3; }));

    int port = server.Port();
    server.Stop();
    EXPECT_EQ(calls, 3);
    EXPECT_THROW(Socket::Connect("127.0.0.1", port), SocketError);
}

TEST(ShutdownServer, HangsUpAfterTheCallAndIsStoppedWithoutWaitingForIt) {
    std::atomic<bool> hasBegun = false, mayEnd = false;
    ShutdownServer server(0, [&] {
        hasBegun = true;
        // Holds the callback until the test allows it to end. If Stop waited for the callback, the
        // test would hang at that line.
        while (!mayEnd)
            std::this_thread::yield();
    });
    Socket visitor = Socket::Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Eventually([&] { return hasBegun.load(); }));
    server.Stop();
    // The visitor is still connected, because hanging up comes after the callback and not with
    // Stop.
    EXPECT_FALSE(visitor.HasOtherEndLeft());
    mayEnd = true;
    EXPECT_TRUE(Eventually([&] { return visitor.HasOtherEndLeft(); }));
}

TEST(ShutdownServer, MayBeStoppedByItsOwnCall) {
    std::unique_ptr<ShutdownServer> server;
    std::atomic<bool> isGone = false;
    server = std::make_unique<ShutdownServer>(0, [&] {
        // Destroys the server from within its own callback, so the destructor must not wait for
        // the thread that it runs on.
        server.reset();
        isGone = true;
    });
    Socket::Connect("127.0.0.1", server->Port());
    EXPECT_TRUE(Eventually([&] { return isGone.load(); }));
}

TEST(TcpHealthServer, AnswersByHangingUp) {
    TcpHealthServer server("127.0.0.1", 0);
    EXPECT_TRUE(HangsUpOnAVisitor(server.Port()));
}

TEST(PluginUtilities, FindFunctionsThatALibraryHas) {
    using namespace PluginUtilities;
    Library library = LoadDynamicLibrary("libm.so.6");
    ASSERT_TRUE(library);
    auto* cosine = LoadFunctionAsDelegate<double(double)>(library, "cos");
    ASSERT_TRUE(cosine);
    EXPECT_EQ(cosine(0), 1);
    // The C maths library has no such function, so the result is null and not an error.
    EXPECT_FALSE(LoadFunctionAsDelegate<int()>(library, "StartServer"));
    FreeDynamicLibrary(library);

    EXPECT_FALSE(LoadDynamicLibrary("no such library"));
    EXPECT_FALSE(LoadDynamicLibrary(""));
    EXPECT_FALSE(LoadFunctionAsDelegate<int()>(nullptr, "cos"));
    FreeDynamicLibrary(nullptr);
}

}  // namespace
