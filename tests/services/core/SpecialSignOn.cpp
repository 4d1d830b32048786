/*
 * Checks sign-on by two special routes against a local backend: a developer's settings file, and a
 * code that stands in for name and password. The first two tests write AuthDevSettings.json into
 * test content and look at what the services make of it, once in the usual environment and once in
 * production. The last one signs on first, then starts the code's process by itself and compares
 * the session, what the player saw and the number of token logins.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "localserver/accounts/Accounts.h"
#include "services/core/auth/DevAuth.h"
#include "services/core/auth/OrvoGamecodeAuth.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Texts = std::vector<std::string>;

TEST(DevAuth, SignsOnWithTheSettingsOfTheFile) {
    ClientWithBackend client;
    client.Backend.Change(&LocalServer::StoredState::developerSecret) = "open sesame";
    client.StartServices();
    {
        // The content lives for this one step, which comes before the sign-on starts.
        TestContent content;
        content.Write("AuthDevSettings.json",
                      R"({"DevAuthSecret": "open sesame", "AccountId": "7", "Nickname": "Dev", "Channel": "dev"})");
        client.Step();
    }
    // Staged before the sign-on, so that its first call meets the refusal. The reply's code is
    // expected below under its name, and the two changelists joined by a comma in one error.
    client.AnswerOnce("/AuthDev/", {.Body = R"({"resultCode": 19, "validChangelists": ["317092", "312400"]})"});
    ServicesManager& root = client.SignOn();
    EXPECT_EQ(root.AuthData()->nickname, "Dev");
    EXPECT_EQ(client.Player.Seen, Texts{"error InvalidBuildComponent"});
    EXPECT_EQ(client.TakeErrors(), Texts{"Auth failed with InvalidBuildComponent. Valid changelists: 317092, 312400. "
                                         "Override in AuthDevSettings?"});
    // The secret has been read from the file and the sign-on has failed once, and neither may
    // carry it into the log.
    EXPECT_FALSE(client.HasLogged("open sesame"));
    EXPECT_EQ(client.Calls(EndpointType::AuthDev, "").back()["channel"].AsText(), "dev");
    client.Step();
    EXPECT_FALSE(root.GetComponent<DevAuth>());
}

TEST(DevAuth, HasNoSettingsInProduction) {
    ClientWithBackend client;
    ServicesManager& root = client.StartServices();
    auto settings = Make<ServicesSettings>();
    settings->CurrentEnvironment = ServicesSettings::Environment::Production;
    root.Init(settings);
    TestContent content;
    // The file does exist here, so a missing file cannot be what leaves the settings null.
    content.Write("AuthDevSettings.json", "{}");
    client.Step();
    EXPECT_FALSE(root.AuthDevSettings());
}

TEST(OrvoGamecodeAuth, SignsOnAsTheAccountOfTheCode) {
    // An empty FailsAt means that no call is made to fail. Documents is how many legal documents
    // Mia has yet to accept, and TokenLogins how often the token may be sent.
    struct Case {
        const char* What;
        const char* Gamecode;
        const char* FailsAt;
        int Documents;
        Texts Seen;
        int TokenLogins;
    };
    // A new document costs a second token login: the first is answered with the document, the next
    // follows its acceptance. A wrong code yields no token to send, so the count stays at 0.
    const Case cases[] = {
        {"nothing to accept", "abc", "", 0, {}, 1},
        {"a new document", "abc", "", 1, {"document legalDocs.EULA.name"}, 2},
        {"wrong code", "no", "", 0, {"error OrvoAuthInvalidLoginCredentials", "login"}, 0},
        {"refused token", "abc", "/Account/orvoLoginTokenLogin", 0, {"error ClientHttpErrorUnknown", "login"}, 1},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.What);
        ClientWithBackend client;
        std::string mia = LocalServer::Accounts::Add(client.Backend, "Mia", "Secret12");
        client.Backend.Change(&LocalServer::StoredState::gamecodes, "abc") = mia;
        // With Documents at 0 the ids 1 to 4 are all accepted. With 1 the loop starts at 2 and
        // leaves document 1 open.
        for (int id = 1 + row.Documents; id <= 4; id++)
            client.Backend.ChangeAccount(mia).accepted[std::to_string(id)] = true;
        client.Player.Credentials = {{"Mia", "Secret12"}};
        ServicesManager& root = client.SignOn();
        // Drops what the ordinary sign-on showed, so that the row is compared with the code's
        // process alone.
        client.Player.Seen.clear();
        if (*row.FailsAt)
            client.AnswerOnce(row.FailsAt, {.Status = 500});

        OrvoAuthRequest request;
        request.AccountEndPoint = root.Endpoint(EndpointType::Account);
        Ptr<AuthData> session;
        OrvoGamecodeAuth::StartProcess(row.Gamecode, request, [&](const Ptr<AuthData>& data) { session = data; });
        client.Run(1);
        ASSERT_TRUE(session);
        // Holds for the failing rows too: after the error the player is sent to the login and
        // still ends up as Mia.
        EXPECT_EQ(session->ouid, mia);
        EXPECT_EQ(client.Player.Seen, row.Seen);
        EXPECT_EQ(client.Calls(EndpointType::Account, "orvoLoginTokenLogin").size(),
                  static_cast<size_t>(row.TokenLogins));
    }
}
