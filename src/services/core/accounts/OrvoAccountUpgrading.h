#pragma once

#include <functional>

#include "services/core/auth/AuthBase.h"

// Makes a full account of the one that only this device knows. Its progress stays.
namespace OrvoAccountUpgrading {

ENUM(AccountUpgradeResult, int32_t, Success, Failure);

// The registration holds what the player has filled in, from the user name on. After a failure, of which the player has
// been told, account and session are as before.
void UpgradeAccount(AuthBase::UpgradeAccountRequest registration,
                    std::function<void(AccountUpgradeResult result)> callback);

}  // namespace OrvoAccountUpgrading
