/*
 * Picks the text key for a nameless player by the race of an avatar. The overloads by name, hash
 * and pointer all lead to the last one, which asks the given collection for the race and falls
 * back to the default key when there is no avatar or no race.
 */
#include "config/modes/PlayerNameUtilities.h"

#include "config/GameManager.h"

namespace PlayerNameUtilities {

static const AvatarCollection& Avatars() {
    // Stands in while there is no config or no avatar collection. It is static because the
    // function returns a reference.
    static const AvatarCollection None;
    const auto& config = GameManager::Instance().Config;
    return config && config->AvatarCollection ? *config->AvatarCollection : None;
}

std::string GetDefaultGuestNameLocKey() {
    return "username.byRace.Invalid";
}

std::string FindGuestUsernameLocKey(std::string_view avatarUniqueName) {
    return FindGuestUsernameLocKey(Avatars().FindAvatar(avatarUniqueName).Get());
}

std::string FindGuestUsernameLocKey(int avatarTypeHash) {
    return FindGuestUsernameLocKey(Avatars().FindAvatar(avatarTypeHash).Get());
}

std::string FindGuestUsernameLocKey(const AvatarData* avatar) {
    return FindGuestUsernameLocKey(Avatars(), avatar);
}

std::string FindGuestUsernameLocKey(const AvatarCollection& avatars, const AvatarData* avatar) {
    Ptr<AvatarRaceData> race = avatar ? avatars.FindRace(*avatar) : nullptr;
    return race ? race->GuestPlayerName.RawKey : GetDefaultGuestNameLocKey();
}

}  // namespace PlayerNameUtilities
