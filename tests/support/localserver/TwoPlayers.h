#pragma once

#include <string>

#include "services/core/social/Presence.h"
#include "tests/support/localserver/ClientWithBackend.h"

// Mia is signed on with a full account. Ben has one, too, and plays elsewhere.
class TwoPlayers : public ClientWithBackend {
public:
    TwoPlayers();

    std::string Mia;
    std::string Ben;
    ServicesManager* Root = nullptr;

    // From the device of the player with this id.
    JsonValue CallAs(const std::string& ouid, EndpointType service, const std::string& action, const JsonValue& body);
    void BecomeFriends();
    // What Ben's client posts.
    void SetPresenceOfBen(Presence::UserPresence status);
    // Signs on again, as somebody else.
    void SwitchTo(const std::string& ouid);
};
