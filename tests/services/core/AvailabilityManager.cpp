/*
 * Checks that a failed service is reported to the player once in the default way and once with the
 * dialog that was asked for, and that it counts as unavailable right after the failure.
 */
#include "services/core/AvailabilityManager.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "tests/support/services/core/TestPlayer.h"

TEST(AvailabilityManager, TellsThePlayerInTheWayThatWasAskedFor) {
    TestClient client;
    TestPlayer player;
    AvailabilityManager manager;
    client.Step();
    manager.ReportFailedService(ServiceEnum::Shop);
    manager.ReportFailedService(ServiceEnum::Count, AvailabilityManager::RequestedAction::ReconnectDialog);
    EXPECT_EQ(player.Seen, (std::vector<std::string>{"unavailable Shop", "disconnect ServicesDown"}));
    EXPECT_FALSE(manager.IsServiceAvailable(ServiceEnum::Shop)) << "It has failed just now.";
    EXPECT_TRUE(manager.CanCall(ServiceEnum::Packages, {ServiceEnum::Shop, ServiceEnum::Shop}));
}
