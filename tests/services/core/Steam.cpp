#include "services/core/auth/Steam.h"

#include <filesystem>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "localserver/accounts/Accounts.h"
#include "services/core/auth/SteamAuthUtilities.h"
#include "tests/support/localserver/TestBackend.h"

namespace {

int tickets;
int refusals;

struct FakeSteam final : SteamClient {
    uint64_t SteamId() const override { return 76561197960265728; }
    void ProcessCallbacks() override {}
    void RequestEncryptedAppTicket(uint32_t, TicketCallback callback) override {
        tickets++;
        callback(tickets > refusals ? std::string("\x0A\xFF", 2) : "");
    }
};

}  // namespace

TEST(Steam, TriesForATicketUntilThereIsOne) {
    TestBackend client;
    ServicesManager& root = client.SignOn();
    client.Player.Seen.clear();
    OrvoAuthRequest request{.AccountEndPoint = root.Endpoint(EndpointType::Account),
                            .Steam = root.GetComponent<Steam>(),
                            .SteamAppId = 42,
                            .LanguageCode = "de"};
    // Where its id is written.
    const std::filesystem::path checkout = std::filesystem::current_path();
    std::filesystem::current_path(Files::PersistentFolder());
    EXPECT_FALSE(SteamAuthUtilities::SignIn(request));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    auto before = std::exchange(SteamClient::Start,
                                [](uint32_t) -> std::unique_ptr<SteamClient> { return std::make_unique<FakeSteam>(); });
    EXPECT_TRUE(SteamAuthUtilities::SignIn(request));
    SteamClient::Start = before;
    EXPECT_EQ(Files::Read("steam_appid.txt"), "42");
    std::filesystem::current_path(checkout);

    tickets = 0;
    refusals = 5;
    ResultCode code = ResultCode::ClientError;
    SteamAuthUtilities::DoAuth(true, request, [&](const AuthBase::AuthResult& result) { code = result.resultCode; });
    // Three more tries before the player hears of it.
    EXPECT_EQ(tickets, 4);
    client.Run(1);
    EXPECT_EQ(tickets, 6);
    EXPECT_EQ(client.Player.Seen, std::vector<std::string>{"error SteamNotAvailable"});
    EXPECT_EQ(code, ResultCode::Ok);
    auto body = client.Calls(EndpointType::Account, "orvoSteamLogin").at(0);
    EXPECT_EQ(body["encryptedAppTicket"].AsText(), "0AFF");
    EXPECT_EQ(body["steamId"].AsText(), "76561197960265728");
    EXPECT_TRUE(body["createAccount"].AsBool());

    root.HandleApplicationQuit();
    EXPECT_TRUE(client.HasLogged("Steam instance closed"));
}
