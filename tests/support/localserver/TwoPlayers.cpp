#include "tests/support/localserver/TwoPlayers.h"

#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/social/Relations.h"
#include "services/core/PubSub.h"
#include "services/core/auth/OrvoAuthUtilities.h"

TwoPlayers::TwoPlayers()
    : Mia(LocalServer::Accounts::Add(Backend, "Mia", "Secret12")),
      Ben(LocalServer::Accounts::Add(Backend, "Ben", "Secret12")) {
    for (const std::string& ouid : {Mia, Ben}) {
        JsonValue& accepted = Backend.ChangeState("accounts").Member(ouid).Member("accepted");
        for (const char* document : {"1", "2", "3", "4"})
            accepted.Set(document, true);
    }
    Backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
        if (Root->IsReady() && Root->AuthData()->ouid == ouid)
            PubSub::CallHandlers(type, payload);
    };
    SwitchTo(Mia);
}

void TwoPlayers::SwitchTo(const std::string& ouid) {
    Backend.ChangeState("devices").Set(OrvoAuthUtilities::GetDeviceId(), ouid);
    if (Root)
        Root->OnRebootApplication();
    Root = &SignOn();
}

JsonValue TwoPlayers::CallAs(const std::string& ouid, EndpointType service, const std::string& action,
                             const JsonValue& body) {
    JsonValue session = LocalServer::Sessions::Open(Backend, ouid, "the device of " + ouid)["data"];
    ServerRequest request{.Method = "POST", .Body = body.Write()};
    request.Headers = {{"authorization", "Bearer " + session["token"].AsText()}};
    request.SetTarget("/" + ToString(service) + "/" + action);
    return JsonValue::Parse(Http.Handlers.Answer(request).Body);
}

void TwoPlayers::BecomeFriends() {
    LocalServer::Relations(Backend).Add(LocalServer::Relations::Kind::Friend, Mia, Ben);
}

void TwoPlayers::SetPresenceOfBen(int status) {
    JsonValue state;
    state.Set("Status", status);
    JsonValue body;
    body.Set("product_id", "zavo").Set("custom_data", state.Write());
    CallAs(Ben, EndpointType::Beam, "presence/v1/presence", body);
}
