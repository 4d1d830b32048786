#pragma once

#include <functional>

// What the conversations about accounts have in common.
namespace AccountSteps {

// The callback runs once both are those of the account.
void RefreshProfileAndPackages(std::function<void()> callback);

}  // namespace AccountSteps
