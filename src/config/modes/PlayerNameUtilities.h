#pragma once

#include <string>
#include <string_view>

struct AvatarCollection;
struct AvatarData;

// Players without a name of their own are called after the race of their avatar. All answers are text keys.
namespace PlayerNameUtilities {

std::string GetDefaultGuestNameLocKey();
std::string FindGuestUsernameLocKey(std::string_view avatarUniqueName);
std::string FindGuestUsernameLocKey(int avatarTypeHash);
std::string FindGuestUsernameLocKey(const AvatarData* avatar);
std::string FindGuestUsernameLocKey(const AvatarCollection& avatars, const AvatarData* avatar);

}  // namespace PlayerNameUtilities
