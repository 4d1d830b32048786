/*
 * Logs two exceptions in each frame and counts what reaches the backend, which must be few reports
 * and then silence.
 */
#include "app/FaultWatch.h"

#include <gtest/gtest.h>

#include "tests/support/localserver/ClientWithBackend.h"

TEST(FaultWatch, TellsTheBackendOfOneExceptionInSixtyFramesUntilItHasToldEnough) {
    ClientWithBackend client;
    client.SignOn();
    FaultWatch::Begin();
    client.Run(2);
    auto reports = [&] { return client.Calls(EndpointType::ErrorReporting, "reportError"); };
    Log::Error("This is no exception.");
    client.Run(1);
    EXPECT_TRUE(reports().empty());

    // These 1800 frames have room for 30 reports at one in sixty, yet 21 arrive: the last one also
    // says that reporting ends.
    for (int frame = 0; frame < 30 * 60; frame++) {
        Log::Exception("First", "Here");
        Log::Exception("Second", "There");
        client.Step();
        if (frame == 59)
            EXPECT_EQ(reports().size(), 1u);
    }
    client.TakeErrors();
    ASSERT_EQ(reports().size(), 21u);
    EXPECT_EQ(reports()[19]["report"].AsText(), "RUNTIME EXCEPTION:\nFirst\nHere\n");
    EXPECT_EQ(reports()[20]["report"].AsText(),
              "RUNTIME EXCEPTION:\nFirst\nHere\nException limit exceed, reporting disabled for this client\n");
}
