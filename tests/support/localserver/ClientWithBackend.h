#pragma once

#include <string>

#include "localserver/LocalBackend.h"
#include "services/core/ServicesManager.h"
#include "services/core/neighbours/StartUp.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/services/core/TestPlayer.h"

// A client with a player, and the local backend as its server, without a network. What `Http` answers by itself comes
// before what the backend does.
class ClientWithBackend : public TestClient {
public:
    ClientWithBackend();

    FakeHttp Http;
    LocalServer::LocalBackend Backend;
    TestPlayer Player;

    // One call gets this reply, such as an error; then the backend answers as ever.
    void AnswerOnce(const std::string& path, ServerReply reply);
    // The body of such a reply.
    static std::string Refusal(ResultCode code) { return LocalServer::LocalBackend::Failure(code).Write(); }

    // Starts the services, as the first scene does.
    ServicesManager& StartServices();
    // Runs frames until the player is signed on, for at most a minute.
    ServicesManager& SignOn();
    // Of the action's calls, the bodies.
    std::vector<JsonValue> Calls(EndpointType service, std::string_view action) const;

private:
    // Most of these tests have no catalog of content, for which the services would wait.
    struct WithoutCatalog : StartUp {
        bool IsIniting() override { return Usual.IsIniting(); }
        StartUp& Usual = StartUp::Get();
    };
    StartUp::Replaced<WithoutCatalog> _startUp;
};
