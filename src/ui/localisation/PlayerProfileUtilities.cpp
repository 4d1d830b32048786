/*
 * Turns avatar names and the names of match players into shown text by looking them up as keys.
 */
#include "ui/localisation/PlayerProfileUtilities.h"

#include "config/modes/PlayerNameUtilities.h"
#include "ui/localisation/LocalizationManager.h"

std::string PlayerProfileUtilities::FindGuestUsername(const std::string& avatarTypeName) {
    return Localized(PlayerNameUtilities::FindGuestUsernameLocKey(avatarTypeName));
}

std::string PlayerProfileUtilities::MatchPlayerNameToDisplayStringTransformation(const std::string& matchPlayerName) {
    std::string name = matchPlayerName.empty() ? PlayerNameUtilities::GetDefaultGuestNameLocKey() : matchPlayerName;
    std::string text;
    // A real name has no text, so it comes back unchanged and isn't logged.
    return LocalizationManager::TryGetText(name, text) ? text : name;
}
