#pragma once

#include <functional>
#include <string>

#include "services/core/ResultCode.h"

// Tell the player that a call has failed. The conversation goes on from there, unless the services have disconnected
// meanwhile.

void ShowError(ResultCode code, const std::string& endpoint, std::function<void()> closed = {});
// The player waits a few seconds before trying again.
void AskToRetry(ResultCode code, const std::string& endpoint, std::function<void()> retry);
