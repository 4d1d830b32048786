#pragma once

#include <functional>

#include "base/Enum.h"
#include "services/core/ServiceHandlers.h"

// Links this device to a full account that the player already has. When both hold progress, the player chooses which
// one stays.
namespace OrvoAccountTransfer {

ENUM(SelectedProfile, int32_t, Anonymous, Identified);
// SuccessWithReboot: the client restarts right after the callback, with the progress of the full account.
ENUM(TransferResult, int32_t, Failure, Success, SuccessWithReboot);

// After a failure, of which the player has been told, account and session are as before.
void Transfer(const UsernameAndPassword& credentials, std::function<void(TransferResult result)> onComplete);

}  // namespace OrvoAccountTransfer
