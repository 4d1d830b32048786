/*
 * Checks the facts a client asks about its device, and which addresses the Browser opens and how.
 * LastAddress shows what was really passed on, and the last test puts its own opener in the path
 * to see how it is started.
 */
#include "engine/device/Device.h"

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>
#include <unistd.h>

#include "base/Files.h"
#include "engine/device/Browser.h"
#include "tests/support/Eventually.h"
#include "tests/support/engine/TestClient.h"

TEST(Device, AnswersWhatTheClientAsks) {
    TestClient client;
    const std::string facts = Files::Read("/etc/os-release").value();
    EXPECT_NE(facts.find("NAME=\"" + Device::OperatingSystem() + "\"\n"), std::string::npos) << facts;
    EXPECT_FALSE(Device::Id().empty());
    EXPECT_EQ(Device::Id(), Device::Id());
    Device::SetPlatform(PlatformKind::Mobile);
    EXPECT_EQ(Device::Platform(), PlatformKind::Mobile);
}

TEST(Browser, OpensWebAddressesOnly) {
    TestClient client;
    // The scheme counts in any letter case, and the address is passed on as it was written.
    EXPECT_TRUE(Browser::Open("HTTPS://example.com/a?b=c"));
    EXPECT_EQ(Browser::LastAddress(), "HTTPS://example.com/a?b=c");
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "http://a b", "--help", ""}) {
        EXPECT_FALSE(Browser::Open(address)) << address;
        EXPECT_EQ(client.TakeErrors().size(), 1) << address;
    }
}

TEST(Browser, FindsTheBackendOfThisMachineAtItsChosenPort) {
    TestClient client;
    // Only port 3000 on this machine is exchanged. 30001 begins with the same digits but is
    // another port, and the other host keeps its 3000.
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

// The terminal ends all programs of its session.
TEST(Browser, OutlivesTheTerminalOfTheGame) {
    // path is a copy, since the text from getenv may change with the setenv below.
    const std::string folder = testing::TempDir(), opener = Files::Join(folder, "xdg-open"),
                      note = Files::Join(folder, "session"), path = std::getenv("PATH");
    // Field 6 of the stat line is the session of the process, which the script leaves in the note.
    Files::Write(opener, "#!/bin/sh\ncut -d ' ' -f 6 /proc/$$/stat >" + note);
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    // The folder comes first, so the script is found before a real xdg-open.
    setenv("PATH", (folder + ":" + path).c_str(), true);
    Browser::Open("https://example.com");
    setenv("PATH", path.c_str(), true);
    std::string session;
    // The opener runs on its own, so the note may be missing or still empty; the line break shows
    // that it is complete.
    EXPECT_TRUE(Eventually([&] { return (session = Files::Read(note).value_or("")).ends_with("\n"); }));
    EXPECT_NE(session, std::to_string(getsid(0)) + "\n");
}
