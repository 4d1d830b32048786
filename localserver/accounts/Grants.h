#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// What whoever runs the server gives an account, by a call with the key that lies beside the state:
//
//     curl --noproxy '*' --header @<(echo "Authorization: Bearer $(cat operator-key)") \
//         --data '{"ouid": "...", "tester": true, "unlocked": true}' 127.0.0.1:3000/operator/grant
//
// A tester may cheat and open the developers' tools; "unlocked" puts the first run behind the player. Without an "ouid"
// it is for the account that signs on next, from the device that a "deviceId" names or from any. That account may not
// exist yet; several are for as many accounts.
//
// Players with a name can be called by it. One who has forgotten the password gets another one by
// {"username": "Mia", "password": "..."}.
namespace Grants {

void GiveWaiting(LocalBackend& backend, const std::string& ouid, const std::string& deviceId);

}  // namespace Grants

}  // namespace LocalServer
