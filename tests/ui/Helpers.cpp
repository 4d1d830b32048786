/*
 * Checks two helpers of the UI: how the platform and the screen's size decide on a layout, and how
 * message handlers end with the object that they belong to.
 */
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "tests/support/engine/TestClient.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"

TEST(PlatformUtils, LayoutFollowsDeviceAndScreen) {
    // 1024 by 768 (1.33) is squarish, but the even narrower 1200 by 1000 (1.2) is not, so being
    // narrow alone doesn't decide it. A squarish screen takes the mobile layout away from a mobile
    // device.
    constexpr struct {
        PlatformKind Platform;
        int Width, Height;
        bool IsSquarish, IsMobileLayout;
    } rows[] = {
        {PlatformKind::Mobile, 2340, 1080, false, true},   {PlatformKind::Mobile, 1024, 768, true, false},
        {PlatformKind::Mobile, 1200, 1000, false, true},   {PlatformKind::Desktop, 1024, 768, true, false},
        {PlatformKind::Desktop, 1920, 1080, false, false},
    };
    TestClient client;
    for (const auto& row : rows) {
        Device::SetPlatform(row.Platform);
        Screen::SetSize(row.Width, row.Height);
        EXPECT_EQ(PlatformUtils::IsAspectSquarish(), row.IsSquarish) << row.Width;
        EXPECT_EQ(PlatformUtils::IsMobileLayout(), row.IsMobileLayout) << row.Width;
    }
    // The last row has left a wide desktop screen behind, so the flag alone accounts for the two
    // changes below.
    EXPECT_FALSE(PlatformUtils::IsGamepadAllowed());
    *PlatformUtils::IsSwitchPrototypeTest = true;
    EXPECT_TRUE(PlatformUtils::IsGamepadAllowed());
    EXPECT_TRUE(PlatformUtils::IsMobileLayout());
}

TEST(PubSubHandlerLifecycleHandler, HandlersGoWithTheirObject) {
    TestClient client;
    int calls = 0;
    auto window = SceneObject::Make("Window");
    for (int i = 0; i < 2; i++) {
        // The second round must get the same component again and add its handler there: two calls,
        // yet one component.
        PubSubHandlerLifecycleHandler::GetOrCreateComponent(*window)->RegisterHandler(
            "quests_refresh", [&](const std::string&, const std::string&) { calls++; });
    }
    PubSub::CreatePushNotification("quests_refresh");
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(window->GetComponents<PubSubHandlerLifecycleHandler>().size(), 1u);

    SceneObject::Destroy(window);
    // Lets the destruction take effect before the next notification, which must no longer reach
    // either handler.
    client.Step();
    PubSub::CreatePushNotification("quests_refresh");
    EXPECT_EQ(calls, 2);
}
