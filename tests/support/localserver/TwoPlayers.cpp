/*
 * One client that can be either of two accounts; the other one acts through direct calls to the
 * backend. What the backend pushes goes straight to the PubSub handlers, without a channel
 * between.
 */
#include "tests/support/localserver/TwoPlayers.h"

#include "localserver/social/Relations.h"
#include "services/core/PubSub.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "tests/support/localserver/BackendCalls.h"

TwoPlayers::TwoPlayers() : Mia(BackendCalls::AddPlayer(Backend, "Mia")), Ben(BackendCalls::AddPlayer(Backend, "Ben")) {
    Backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
        // What is meant for somebody who is not signed on here is dropped.
        if (Root->IsReady() && Root->AuthData()->ouid == ouid)
            PubSub::CallHandlers(type, payload);
    };
    SwitchTo(Mia);
}

void TwoPlayers::SwitchTo(const std::string& ouid) {
    // The backend knows the player by the device, so this must change before the client signs on
    // again.
    Backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) = ouid;
    // The first time, from the constructor, no services run yet.
    if (Root)
        Root->OnRebootApplication();
    Root = &SignOn();
}

JsonValue TwoPlayers::CallAs(const std::string& ouid, EndpointType service, const std::string& action,
                             const JsonValue& body) {
    return BackendCalls::As(Backend, ouid, service, action, body);
}

void TwoPlayers::BecomeFriends() {
    LocalServer::Relations(Backend).Add(LocalServer::Relations::Kind::Friend, Mia, Ben);
}

void TwoPlayers::SetPresenceOfBen(Presence::UserPresence status) {
    JsonValue state;
    // `custom_data` is a text that holds JSON itself, so the state is written out first.
    state.Set("Status", static_cast<int>(status));
    JsonValue body;
    body.Set("product_id", "zavo").Set("custom_data", state.Write());
    CallAs(Ben, EndpointType::Beam, "presence/v1/presence", body);
}
