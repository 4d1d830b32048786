#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

namespace Accounts {

// Without a name it is a guest's. Answers its id.
std::string Add(LocalBackend& backend, const std::string& username = {}, const std::string& password = {});
// Gives the account's data up. Clients that are signed on to it stay so, as a new guest.
void Erase(LocalBackend& backend, const std::string& ouid);
// Gives the account a name of its own.
void SetCredentials(LocalBackend& backend, const std::string& ouid, const std::string& username,
                    const std::string& password);
// The name that others read. For a guest it is a key of the texts: the name of the avatar's folk.
std::string ShownName(const Account& account);
// The section that tells which account a device, or a store's player, signs on to.
using Keys = Section<std::string> StoredState::*;
// That device or player signs on to the account from now on. False when another account has it.
bool Link(LocalBackend& backend, Keys keys, const std::string& key, const std::string& ouid);
// Without regard to case. Empty when there is none.
std::string Find(const LocalBackend& backend, const std::string& username);
bool HasPassword(const LocalBackend& backend, const std::string& ouid, const std::string& password);
// Whose name and password a client sends: an account, or why there is none. After a few wrong passwords, the name waits
// for some seconds, but not on the devices where the player has signed on before.
struct Identity {
    std::string Ouid = {};
    ResultCode Refusal = ResultCode::Ok;
};
Identity Identify(LocalBackend& backend, const JsonValue& credentials, const std::string& deviceId);

}  // namespace Accounts

}  // namespace LocalServer
