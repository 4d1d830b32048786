#pragma once

#include <cstdint>
#include <vector>

#include "base/Enum.h"

// What the options window can offer, and what it offers where.
namespace OptionsData {

ENUM(Option, int32_t, ExportCollection, Settings, Forum, Glossary, Exit, Concede, Eula, ToS, Privacy, ShortPrivacy,
     Conduct, Credits, Entitlements, SoloArenaResign, VersusArenaResign, Retry, Language, Leave, GDPRErasure, Logout,
     Socials, Divider, EmptyDivider);
using Options = std::vector<Option>;

// The key of an option's text; empty for options that are no buttons.
const char* KeyOf(Option option);

ENUM(OptionSet, int32_t, MAIN_MENU_OPTIONS, MATCH_OPTIONS, MATCH_RETRY_OPTIONS, MATCH_SPECTATE_OPTIONS, INFO_OPTIONS,
     SOLO_ARENA_OPTIONS, VERSUS_ARENA_OPTIONS);

// Outside of matches it also has the language, the way out on desktops, and the way out of the account.
Options GetOptionSet(OptionSet set);
bool IsOptionSetInMatch(OptionSet set);
// The options of the information page, without what GetOptionSet adds.
const Options& InfoOptions();

}  // namespace OptionsData
