/*
 * Builds the keys under which the title and the help text of a mechanic are stored. Three lists
 * hold the exceptions in spelling, and both methods give an empty key for a mechanic without help.
 */
#include "ui/localisation/LocalizationKeys.h"

#include "base/Lists.h"

namespace {

using enum UIGameMechanicTypes;

// The texts were written at different times, and their keys are spelled accordingly.
constexpr UIGameMechanicTypes WithSmallDescription[] = {Reanimated, Exalt, Plot, Betray, Rally, Shout, Animal, Undead};
constexpr UIGameMechanicTypes WithoutHelp[] = {Generic, Additional, Invalid};
constexpr UIGameMechanicTypes WithOwnTitle[] = {Veteran, Expertise, Legend,  Change, Mobilize,
                                                Empower, Consume,   WaxWane, Invade};

bool HasHelp(UIGameMechanicTypes mechanic) {
    // A number that is no member of the enum has no name to build a key from, so it counts as
    // without help.
    return !Lists::Contains(WithoutHelp, mechanic) && DescribeEnum(mechanic).FindMember(static_cast<int64_t>(mechanic));
}

}  // namespace

std::string LocalizationKeys::GetMechanicTitle(UIGameMechanicTypes mechanic) {
    if (!HasHelp(mechanic))
        return "";
    return Lists::Contains(WithOwnTitle, mechanic) ? ToString(mechanic) + ".title" : "gameterm." + ToString(mechanic);
}

std::string LocalizationKeys::GetMechanicText(UIGameMechanicTypes mechanic) {
    if (!HasHelp(mechanic))
        return "";
    if (Lists::Contains(WithOwnTitle, mechanic))
        return ToString(mechanic) + ".description";
    // Rally is in the small list and gets "gameterm.Rally.description"; a mechanic in none of the
    // lists ends in ".Description".
    return GetMechanicTitle(mechanic) +
           (Lists::Contains(WithSmallDescription, mechanic) ? ".description" : ".Description");
}
