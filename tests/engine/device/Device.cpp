#include "engine/device/Device.h"

#include <gtest/gtest.h>

#include "engine/device/Browser.h"
#include "tests/support/engine/TestClient.h"

TEST(Device, AnswersWhatTheClientAsks) {
    TestClient client;
    EXPECT_EQ(Device::OperatingSystem(), "Debian GNU/Linux");
    EXPECT_FALSE(Device::Id().empty());
    EXPECT_EQ(Device::Id(), Device::Id());
    Device::SetPlatform(PlatformKind::Mobile);
    EXPECT_EQ(Device::Platform(), PlatformKind::Mobile);
}

TEST(Browser, OpensWebAddressesOnly) {
    TestClient client;
    EXPECT_TRUE(Browser::Open("HTTPS://example.com/a?b=c"));
    EXPECT_EQ(Browser::LastAddress(), "HTTPS://example.com/a?b=c");
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "http://a b", "--help", ""})
        EXPECT_FALSE(Browser::Open(address)) << address;
    EXPECT_EQ(client.TakeErrors().size(), 5);
}
