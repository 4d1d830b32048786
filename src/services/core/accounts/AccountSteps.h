#pragma once

#include <functional>

#include "services/core/HTTPUtils.h"

// What the conversations about accounts have in common.
namespace AccountSteps {

// Without a retry: the player starts anew from the form.
void ShowError(ResultCode code, const std::string& endpoint, std::function<void()> closed);
// The callback runs once both are those of the account.
void RefreshProfileAndPackages(std::function<void()> callback);

}  // namespace AccountSteps
