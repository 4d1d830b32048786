/*
 * Plays whole sign-ons with a scripted player and compares two logs: what the player was shown, in
 * Player.Seen, and which account calls the backend got, from Asked(). Choices, credentials and
 * answers to documents are set up in advance and used in order, so a changed dialog order shifts
 * every later answer. Many tests sign on twice with a reboot between, since the second time shows
 * whether the device or the store account was remembered. Logs are cleared before the second round
 * so that they cover it alone.
 */
#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "engine/device/Device.h"
#include "localserver/accounts/Accounts.h"
#include "services/core/Analytics.h"
#include "services/core/ServerMessages.h"
#include "services/core/auth/GooglePlayAuthUtilities.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/neighbours/ClientTexts.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Texts = std::vector<std::string>;

namespace {

constexpr auto Question = "choice login.question";
constexpr auto Licence = "document legalDocs.EULA.name";

// A client whose backend knows the player "Mia".
struct Client : ClientWithBackend {
    Client() {
        // Keeps the id of the account, which the tests compare with the ouid of the session.
        Mia = BackendCalls::AddPlayer(Backend, "Mia");
        Player.Credentials = {{"mia", "Secret12"}};
    }
    // What was asked of the account service, in order, without "orvo".
    Texts Asked() const {
        Texts paths;
        for (const ServerRequest& request : Http.Requests) {
            // "/Account/" has 9 characters and "/Account/orvo" 13, so "/Account/orvoDeviceIdLogin"
            // becomes "DeviceIdLogin" and a path without the prefix keeps its whole name.
            if (request.Path.starts_with("/Account/"))
                paths.push_back(request.Path.substr(request.Path.starts_with("/Account/orvo") ? 13 : 9));
        }
        return paths;
    }

    std::string Mia;
};

}  // namespace

TEST(SignOn, NewPlayerAcceptsTheLicenceOnceAndIsKnownFromThenOn) {
    Client client;
    std::string ouid = client.SignOn().AuthData()->ouid;
    EXPECT_EQ(client.Player.Seen, (Texts{Question, Licence}));
    // The device is unknown at the first login. Once the licence is accepted, the second login
    // with the same device id makes the account.
    EXPECT_EQ(client.Asked(), (Texts{"DeviceIdLogin", "GetAllLegalDocuments", "DeviceIdLogin"}));
    EXPECT_FALSE(client.SignOn().AuthData()->wasNativeSignOn);

    client.Player.Seen.clear();
    ServicesManager::Instance()->OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->ouid, ouid);
    EXPECT_EQ(client.Player.Seen, Texts{});
}

TEST(SignOn, ExistingPlayerLogsInAndTheDeviceIsRemembered) {
    Client client;
    // One choice for each "choice" entry below: Cancel brings the question again, Option_1 leads
    // to the login, Option_2 tries again after the first wrong password, Option_1 after the second
    // goes back to the question, and the last one leads to the login that works.
    client.Player.Choices = {UserChoice::Cancel, UserChoice::Option_1, UserChoice::Option_2, UserChoice::Option_1,
                             UserChoice::Option_1};
    // The wrong pairs go in front of the right one from the constructor, so the first two logins
    // fail and the third succeeds.
    client.Player.Credentials.insert(client.Player.Credentials.begin(), {{"mia", "wrong"}, {"mia", "wrong"}});
    client.Player.Language = "de";
    EXPECT_EQ(client.SignOn().AuthData()->ouid, client.Mia);
    EXPECT_FALSE(client.HasLogged("Secret12"));
    std::string failure = "error OrvoAuthInvalidLoginCredentials";
    std::string again = "choice Error.Accounts.InvalidLoginOrPassword";
    EXPECT_EQ(client.Player.Seen,
              (Texts{Question, Question, "login", failure, again, "login", failure, again, Question, "login"}));

    client.Player.Seen.clear();
    ServicesManager::Instance()->OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->ouid, client.Mia);
    EXPECT_EQ(client.Player.Seen, Texts{});
}

TEST(SignOn, SignsOnAgainAfterNewDocuments) {
    Client client;
    // Writes the device straight into the backend's store, so the client is known as Mia's from
    // its first request.
    client.Backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) = client.Mia;
    constexpr auto PrivacyPolicy = "3";
    client.Backend.ChangeAccount(client.Mia).accepted.erase(PrivacyPolicy);
    // Marks each text with brackets, which proves that the name of the document was looked up and
    // not passed on as a bare key.
    struct Marked : ClientTexts {
        std::string GetText(const std::string& key) override { return "<" + key + ">"; }
    };
    ClientTexts::Replaced<Marked> texts;
    client.SignOn();
    EXPECT_EQ(client.Player.Seen, Texts{"document <legalDocs.PP.name>"});
    // Accepting is followed by a fresh login and a second look at the documents, which now finds
    // none open.
    EXPECT_EQ(client.Asked(), (Texts{"DeviceIdLogin", "GetLegalDocumentsForUser", "AcceptLegalDocument",
                                     "DeviceIdLogin", "GetLegalDocumentsForUser"}));
}

TEST(SignOn, NobodyGetsPastADocument) {
    for (bool isPhone : {true, false}) {
        bool hasQuit = false;
        Client client;
        Engine::OnBeforeQuit->Add([&] { hasQuit = true; });
        Device::SetPlatform(isPhone ? PlatformKind::Mobile : PlatformKind::Desktop);
        // The player declines once and would then accept. A phone shows the licence again and gets
        // that second answer, while a desktop quits after the error.
        client.Player.AcceptsDocuments = {false, true};
        client.StartServices();
        client.Run(2);
        // The platform is global and would otherwise carry over into the next round and other
        // tests.
        Device::SetPlatform(PlatformKind::Desktop);
        Texts seen{Question, Licence, "error ClientUserRejectedDocError"};
        if (isPhone)
            seen.push_back(Licence);
        EXPECT_EQ(client.Player.Seen, seen);
        EXPECT_EQ(hasQuit, !isPhone);
        // After a quit there may be no manager, so Instance() is tested before it is used.
        EXPECT_EQ(ServicesManager::Instance() && ServicesManager::Instance()->IsReady(), isPhone);
    }
}

// Whatever the account service answers, the player gets a dialog and a way on.
TEST(SignOn, GoesOnAfterAnyFailure) {
    struct Case {
        const char* Path;
        ServerReply Reply;
        Texts Seen;
    };
    std::string unreadable = "error ClientHttpErrorExceptionDecodingResponse";
    const Case cases[] = {
        {"orvoDeviceIdLogin", {.Status = 500}, {"error ClientHttpErrorUnknown", Question, Licence}},
        {"orvoDeviceIdLogin", {.Body = "<html>"}, {unreadable, Question, Licence}},
        {"orvoDeviceIdLogin", {.Body = "{}"}, {unreadable, Question, Licence}},
        {"orvoDeviceIdLogin", {.Body = R"({"data": null})"}, {unreadable, Question, Licence}},
        {"orvoDeviceIdLogin", {.Body = ClientWithBackend::Refusal(ResultCode::OrvoAuthFailed)}, {"login"}},
        {"orvoGetAllLegalDocuments", {.Body = "[]"}, {Question, "error ClientGetEulaUnknownError", Question, Licence}},
        {"orvoGetAllLegalDocuments",
         {.Body = R"({"items": [{"doctype": "eula"}]})"},
         {Question, "error ClientGetEulaUnknownError", Question, Licence}},
    };
    // The bad reply is given once and the backend then answers as usual, so every row must end
    // signed on. An unusable login reply leads to an error and the question, and unusable
    // documents lead back to the question. OrvoAuthFailed goes straight to the login without an
    // error.
    for (const Case& row : cases) {
        SCOPED_TRACE(std::string(row.Path) + " " + std::to_string(row.Reply.Status) + row.Reply.Body);
        Client client;
        client.AnswerOnce(std::string("/Account/") + row.Path, row.Reply);
        client.SignOn();
        EXPECT_EQ(client.Player.Seen, row.Seen);
    }
}

TEST(SignOn, AnAnswerThatSaysNothingOfTheAccountDoesNotCostIt) {
    const std::pair<ServerReply, const char*> cases[] = {
        {{.Status = 500}, "error ClientHttpErrorUnknown"},
        {{.Body = "<html>Log in to the hotel's network", .ContentType = "text/html"},
         "error ClientHttpErrorExceptionDecodingResponse"}};
    for (const auto& [reply, error] : cases) {
        Client client;
        client.Backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) = client.Mia;
        // The device belongs to Mia, and one bad reply must not make the client treat it as new.
        // Seen therefore holds the error alone: a question here could lead the player to start a
        // second account.
        client.AnswerOnce("/Account/orvoDeviceIdLogin", reply);
        EXPECT_EQ(client.SignOn().AuthData()->ouid, client.Mia);
        EXPECT_EQ(client.Player.Seen, Texts{error});
    }
}

// --- With the account of a store ---

namespace {

// Takes the place of the store's games service for as long as it lives, so it has to exist before
// the sign-on starts. Its callbacks run at once, within the call.
struct FakeGames final : GooglePlayGames {
    FakeGames() { Current = this; }
    ~FakeGames() override { Current = nullptr; }

    void Activate() override {}
    // Counts as signed in from the first code handed out.
    bool IsAuthenticated() const override { return Codes > 0; }
    void Authenticate(std::function<void(bool)> callback) override { callback(true); }
    std::string GetServerAuthCode() override {
        Codes++;
        return "code";
    }
    void GetAnotherServerAuthCode(std::function<void(const std::string&)> callback) override {
        callback(GetServerAuthCode());
    }
    void SignOut() override {}

    int Codes = 0;
};

}  // namespace

TEST(SignOn, UsesAndTiesTheAccountOfTheStore) {
    enum class Device : uint8_t { New, Anonymous, Mias };
    struct Case {
        const char* What;
        Device Device;
        UserChoice Choice;
        ResultCode LinkResult;
        Texts Seen;
        Texts Asked;
        bool WasNative;
        bool IsTied;
    };
    // The store login comes first in every row and the device is asked when the store knows
    // nobody. A new player gets the account through a second store login, a full account is tied
    // afterwards by GoogleAndroidLinkToSession, and a guest account is left untied.
    const Case cases[] = {
        {"new player",
         Device::New,
         UserChoice::Option_2,
         ResultCode::Ok,
         {Question, Licence},
         {"GoogleAndroidLogin", "DeviceIdLogin", "GetAllLegalDocuments", "GoogleAndroidLogin"},
         true,
         true},
        {"existing player",
         Device::New,
         UserChoice::Option_1,
         ResultCode::Ok,
         {Question, "login"},
         {"GoogleAndroidLogin", "DeviceIdLogin", "UsernameAndPasswordLogin", "GetLegalDocumentsForUser",
          "GoogleAndroidLinkToSession"},
         true,
         true},
        {"guest of this device",
         Device::Anonymous,
         UserChoice::Cancel,
         ResultCode::Ok,
         {},
         {"GoogleAndroidLogin", "DeviceIdLogin"},
         true,
         false},
        {"full account of this device",
         Device::Mias,
         UserChoice::Cancel,
         ResultCode::Ok,
         {},
         {"GoogleAndroidLogin", "DeviceIdLogin", "GetLegalDocumentsForUser", "GoogleAndroidLinkToSession"},
         true,
         true},
        {"refused tie",
         Device::Mias,
         UserChoice::Cancel,
         ResultCode::LinkAccountObjectAlreadyExists,
         {"error LinkAccountObjectAlreadyExists"},
         {"GoogleAndroidLogin", "DeviceIdLogin", "GetLegalDocumentsForUser", "GoogleAndroidLinkToSession"},
         false,
         false},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.What);
        Client client;
        FakeGames games;
        // A new device stays out of the store; the other two get an account, either Mia's or one
        // made here without her name.
        if (row.Device != Device::New)
            client.Backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) =
                row.Device == Device::Mias ? client.Mia : LocalServer::Accounts::Add(client.Backend);
        const bool isRefused = row.LinkResult != ResultCode::Ok;
        // A refused tie costs one dialog and one logged error but not the sign-on; the session
        // merely does not count as native.
        if (isRefused)
            client.AnswerOnce("/Account/orvoGoogleAndroidLinkToSession",
                              {.Body = ClientWithBackend::Refusal(row.LinkResult)});
        client.Player.Choices = {row.Choice};

        auto session = client.SignOn().AuthData();
        EXPECT_EQ(client.Player.Seen, row.Seen);
        EXPECT_EQ(client.Asked(), row.Asked);
        EXPECT_EQ(session->wasNativeSignOn, row.WasNative);
        EXPECT_EQ(client.TakeErrors().size(), isRefused ? 1u : 0u);

        client.Player.Seen.clear();
        // Asked() reads the whole request log, so it is emptied to show the second sign-on alone.
        client.Http.Requests.clear();
        ServicesManager::Instance()->OnRebootApplication();
        EXPECT_EQ(client.SignOn().AuthData()->ouid, session->ouid);
        EXPECT_EQ(client.Player.Seen, Texts{});
        // Only an account that the store does not know is found by the device.
        EXPECT_EQ(std::ranges::count(client.Asked(), "DeviceIdLogin"), row.IsTied ? 0 : 1);
    }
}

TEST(SignOn, SurvivesABackendThatTalksNonsense) {
    // The bodies fail in different ways: no JSON, good JSON with values of the wrong kind, broken
    // JSON, and a bare null.
    for (const char* body : {"<html>", R"({"messages": 5, "authToken": [], "enableReporting": "yes"})", "[{", "null"}) {
        SCOPED_TRACE(body);
        Client client;
        ServicesManager& root = client.SignOn();
        // Kept before the two catch-all replies go in, so the backend can talk sense again at the
        // end.
        HttpHandlers usual = client.Http.Handlers;
        client.Http.Answer("GET", "*", {.Body = body});
        client.Http.Answer("POST", "*", {.Body = body});
        root.ServerMessages->Refresh();
        root.Analytics->SendEvent(Analytics::EventType::VideoStart);
        client.SetClocksForward(2000);
        client.Run(30);
        root.OnRebootApplication();
        client.Run(5);
        // With every reply unusable the sign-on cannot finish, but the client must keep running:
        // once the usual handlers are back, the same client signs on.
        EXPECT_FALSE(root.IsReady());

        client.Http.Handlers = usual;
        client.SignOn();
    }
}
