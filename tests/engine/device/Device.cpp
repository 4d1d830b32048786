#include "engine/device/Device.h"

#include <cstdlib>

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

TEST(Browser, FindsTheBackendOfThisMachineAtItsChosenPort) {
    TestClient client;
    setenv("CARDCLIENT_PORT", "23000", true);
    const struct {
        const char* Asked;
        const char* Opened;
    } cases[] = {
        {"http://127.0.0.1:3000/en/news", "http://127.0.0.1:23000/en/news"},
        {"http://127.0.0.1:30001/en/news", "http://127.0.0.1:30001/en/news"},
        {"https://example.com:3000/en/news", "https://example.com:3000/en/news"},
    };
    for (const auto& [asked, opened] : cases) {
        Browser::Open(asked);
        EXPECT_EQ(Browser::LastAddress(), opened);
    }
    unsetenv("CARDCLIENT_PORT");
}
