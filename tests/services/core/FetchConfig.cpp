/*
 * Checks where the configuration comes from: first a server on this machine, if that is allowed,
 * then the remote address, and an error for the player if neither gives a usable one. DocumentWith
 * makes the documents, and the address of the shop shows which one was taken. Later tests look at
 * the cases that skip this machine, at trying again and at the version text.
 */
#include "services/core/FetchConfig.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "services/core/SourceControlVersion.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Texts = std::vector<std::string>;

namespace {

constexpr auto Local = "http://127.0.0.1:3000/local.json";
constexpr auto Remote = "https://remote/remote.json";

// Builds a document with an address for each endpoint type and then sets the given entry, or
// removes it if there is no value.
std::string DocumentWith(const std::string& key, const std::optional<std::string>& value) {
    std::map<std::string, std::string> document;
    for (const EnumInfo::Member& type : DescribeEnum(EndpointType()).Members())
        document[std::string(type.Name)] = "{0}:1/" + std::string(type.Name);
    if (value)
        document[key] = *value;
    else
        document.erase(key);
    return Json::Write(document);
}

}  // namespace

TEST(FetchConfig, AsksThisMachineFirstAndThePlayerWhenNothingHelps) {
    struct Case {
        const char* What;
        ServerReply Local;
        ServerReply Remote;
        Texts Seen;
        // Empty as long as there is no configuration.
        std::string Shop;
    };
    std::string good = DocumentWith("More", "{}");
    const Case cases[] = {
        {"local", {.Body = good}, {}, {}, "http://127.0.0.1:1/Shop"},
        {"remote", {.Status = 0}, {.Body = good}, {}, ":1/Shop"},
        {"local page", {.Body = "<html>"}, {.Body = good}, {}, ":1/Shop"},
        {"nothing", {.Status = 404}, {.Status = 500}, {"error FailedConfigFetch"}, ""},
        {"half a text", {.Status = 404}, {.Body = good.substr(0, 50)}, {"error FailedConfigFetch"}, ""},
        {"a list", {.Status = 404}, {.Body = "[]"}, {"error FailedConfigFetch"}, ""},
        {"maintenance", {.Body = DocumentWith("MaintenanceMode", "active")}, {}, {"error DownForMaintenance"}, ""},
        {"no maintenance", {.Body = DocumentWith("MaintenanceMode", "Off")}, {}, {}, "http://127.0.0.1:1/Shop"},
        {"missing", {.Body = DocumentWith("Beam", std::nullopt)}, {}, {"error MissingConfigData"}, ""},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.What);
        ClientWithBackend client;
        client.StartServices();
        // Otherwise the player would try again and the same error would be seen several times.
        client.Player.PressesButtons = false;
        client.Http.Answer("GET", "/local.json", row.Local);
        client.Http.Answer("GET", "/remote.json", row.Remote);
        constexpr bool AsksThisMachine = true;
        std::string shop;
        client.Add<FetchConfig>()->StartProcess(Local, Remote, AsksThisMachine, [&](const Endpoints& endpoints) {
            shop = endpoints.Get(EndpointType::Shop);
        });
        client.Run(0.5);
        std::erase_if(client.Player.Seen, [](const std::string& seen) { return !seen.starts_with("error"); });
        EXPECT_EQ(client.Player.Seen, row.Seen);
        EXPECT_EQ(shop, row.Shop);
    }
}

TEST(FetchConfig, LeavesThisMachineAloneOnPhonesAndInProduction) {
    for (bool isPhone : {true, false}) {
        ClientWithBackend client;
        ServicesManager& root = client.StartServices();
        // StartServices has already begun a fetch. After the reboot the list of requests is
        // cleared, so that Requests[0] belongs to the Init below.
        root.OnRebootApplication();
        client.Http.Requests.clear();
        Device::SetPlatform(isPhone ? PlatformKind::Mobile : PlatformKind::Desktop);
        auto environment = isPhone ? ServicesSettings::Environment::Integration : ServicesSettings::Environment::ProdV3;
        auto settings = Make<ServicesSettings>();
        settings->CurrentEnvironment = environment;
        root.Init(settings);
        client.Run(0.1);
        // The platform is global; it is set back before the assertion, which would leave the test
        // at once.
        Device::SetPlatform(PlatformKind::Desktop);
        ASSERT_FALSE(client.Http.Requests.empty());
        EXPECT_EQ(client.Http.Requests[0].Path,
                  isPhone ? "/integration/config.json" : "/production/prod-v3/config.json");
    }
}

TEST(FetchConfig, FetchesAgainOnceThePlayerTriesAgain) {
    ClientWithBackend client;
    client.Http.Answer("GET", "/config.json", {.Status = 503});
    ServicesManager& root = client.StartServices();
    client.Run(1);
    // The player presses the button each time, so a failing address brings the error again and
    // again until it answers.
    EXPECT_GT(client.Player.Seen.size(), 2u);
    EXPECT_FALSE(root.IsReady());
    client.Http.Answer("GET", "/config.json", {.Body = DocumentWith("PubsubConnections", "{0}:3000")});
    client.Run(1);
    EXPECT_TRUE(root.Endpoints());
}

TEST(SourceControlVersion, ShowsTestersWhichBranchesItIsMadeOf) {
    ClientWithBackend client;
    EXPECT_EQ(SourceControlVersion::GetVersionString(), "317092");
    client.SignOn().AuthData()->allowTP = true;
    EXPECT_EQ(SourceControlVersion::GetVersionString(), "Qa 317092.312400");
}
