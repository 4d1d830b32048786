/*
 * Checks the sign-in through Steam with a fake in place of the running Steam client. The tests put
 * the fake in by replacing the static SteamClient::Start, and the fixture puts the usual one back.
 * SteamAuthUtilities is then driven in two stages: SignIn starts the client, and DoAuth asks it
 * for a ticket and sends that to the backend. Two counters shared by the whole file decide which
 * ticket requests are refused.
 */
#include "services/core/auth/Steam.h"

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "localserver/accounts/Accounts.h"
#include "services/core/auth/SteamAuthUtilities.h"
#include "tests/support/localserver/ClientWithBackend.h"

namespace {

constexpr uint64_t PlayerId = 76561197960265728;

// These stand outside the fake because the factory makes it out of a test's reach. The first so
// many requests, as given by refusals, get an empty ticket.
int requests;
int refusals;

// Calls back from within the request itself, so a whole round of tries is over before DoAuth
// returns.
struct FakeSteam final : SteamClient {
    uint64_t SteamId() const override { return PlayerId; }
    void ProcessCallbacks() override {}
    void RequestEncryptedAppTicket(uint32_t, TicketCallback callback) override {
        requests++;
        callback(requests > refusals ? std::string("\x0A\xFF", 2) : "");
    }
};

class SteamTest : public testing::Test {
protected:
    // Start is static and would otherwise hand the fake to whatever test runs next in this
    // process.
    ~SteamTest() override { SteamClient::Start = _usualStart; }

    static void LetSteamRun() {
        SteamClient::Start = [](uint32_t) -> std::unique_ptr<SteamClient> { return std::make_unique<FakeSteam>(); };
    }
    // Leaves a file in the working folder, which is another one meanwhile.
    bool SignIn() {
        const std::filesystem::path checkout = std::filesystem::current_path();
        // The working folder belongs to the whole process, so it is put back before the result is
        // returned and the test can go on.
        std::filesystem::current_path(Files::PersistentFolder());
        const bool isSignedIn = SteamAuthUtilities::SignIn(request);
        std::filesystem::current_path(checkout);
        return isSignedIn;
    }

    // The order of these three matters: root comes from client, and request reads its endpoint and
    // component from root.
    ClientWithBackend client;
    ServicesManager& root = client.SignOn();
    OrvoAuthRequest request{.AccountEndPoint = root.Endpoint(EndpointType::Account),
                            .Steam = root.GetComponent<Steam>(),
                            .SteamAppId = 42,
                            .LanguageCode = "de"};

private:
    // Set while the fixture is built, before a test body can call LetSteamRun, so it holds the
    // real function.
    decltype(SteamClient::Start) _usualStart = SteamClient::Start;
};

TEST_F(SteamTest, SignsInWhereSteamRunsUntilTheClientEnds) {
    EXPECT_FALSE(SignIn());
    EXPECT_EQ(client.TakeErrors().size(), 1u);

    LetSteamRun();
    EXPECT_TRUE(SignIn());
    EXPECT_EQ(Files::Read(Files::Join(Files::PersistentFolder(), "steam_appid.txt")), "42");

    root.HandleApplicationQuit();
    EXPECT_TRUE(client.HasLogged("Steam instance closed"));
}

TEST_F(SteamTest, RunsAlsoWhereItsFileCannotBeWritten) {
    // A folder of that name makes the write fail, whatever rights the user has.
    Files::MakeFolders(Files::Join(Files::PersistentFolder(), "steam_appid.txt"));
    LetSteamRun();
    EXPECT_TRUE(SignIn());
    EXPECT_TRUE(client.HasLogged("Couldn't write steam_appid.txt: Is a directory"));
    // The colon in front shows that the plugins were added behind what PATH already held.
    const std::string plugins = ":" + Files::Join(Files::ContentFolder(), "Plugins");
    EXPECT_NE(std::string(std::getenv("PATH")).find(plugins), std::string::npos);
}

TEST_F(SteamTest, TriesForATicketUntilThereIsOne) {
    LetSteamRun();
    ASSERT_TRUE(SignIn());
    client.Player.Seen.clear();
    requests = 0;
    // Five refusals use up the first round of four requests and the first request of the next. The
    // sixth brings the ticket, so the player sees a single error.
    refusals = 5;
    ResultCode code = ResultCode::ClientError;
    constexpr bool CreatesAccount = true;
    SteamAuthUtilities::DoAuth(CreatesAccount, request,
                               [&](const AuthBase::AuthResult& result) { code = result.resultCode; });
    // Three more tries before the player hears of it.
    EXPECT_EQ(requests, 4);
    client.Run(1);
    EXPECT_EQ(requests, 6);
    EXPECT_EQ(client.Player.Seen, std::vector<std::string>{"error SteamNotAvailable"});
    EXPECT_EQ(code, ResultCode::Ok);
    auto body = client.Calls(EndpointType::Account, "orvoSteamLogin").at(0);
    // A small byte and one above 0x7F show that each becomes exactly two digits, with the leading
    // zero kept and no sign carried over.
    EXPECT_EQ(body["encryptedAppTicket"].AsText(), "0AFF");
    EXPECT_EQ(body["steamId"].AsText(), std::to_string(PlayerId));
    EXPECT_TRUE(body["createAccount"].AsBool());
}

}  // namespace
