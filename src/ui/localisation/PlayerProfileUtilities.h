#pragma once

#include <string>

// What players are called. Guests have no name of their own: it goes with their avatar.
namespace PlayerProfileUtilities {

// The name of a guest with that avatar, which is told by its unique name.
std::string FindGuestUsername(const std::string& avatarTypeName);
// The servers send the key of a text where a player has no name.
std::string MatchPlayerNameToDisplayStringTransformation(const std::string& matchPlayerName);

}  // namespace PlayerProfileUtilities
