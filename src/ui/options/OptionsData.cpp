/*
 * Puts together the lists of options that the options window shows, and finds the text key of an
 * option. Both tables are indexed by the number of an enum value, so an entry has to move together
 * with its value in the header. A set is first copied from its table, then what depends on the
 * platform and the account is appended to the copy, so the table itself stays as it is.
 */
#include "ui/options/OptionsData.h"

#include <array>

#include "engine/device/Device.h"
#include "services/core/ServicesManager.h"

namespace {

using enum OptionsData::Option;
using OptionsData::Options;

// By option.
constexpr std::array<const char*, 23> locKeys = {
    "deck.import.button.export.collection",
    "options.menu.button.settings",
    "options.buttons.forum",
    "options.buttons.glossary",
    "match.victory.overview.exit",
    "options.buttons.concede",
    "options.buttons.eula",
    "options.buttons.tos",
    "options.buttons.privacy",
    "options.buttons.privacy_short",
    "options.buttons.conduct",
    "options.buttons.credits",
    "options.buttons.entitlements",
    "options.buttons.resign",
    "options.buttons.resign",
    "options.buttons.retry",
    "",
    "spectator.button.leave.text",
    "options.buttons.gdpr_erasure",
    "options.buttons.logout",
    "",
    "",
    "",
};

// By option set.
const std::array<Options, 7> Sets = {{
    {Settings, Forum, Glossary, Socials},
    {Concede, Divider, Settings, Forum, Glossary},
    {Retry, Concede, Divider, Settings, Forum, Glossary},
    {Leave, Divider, Settings, Forum, Glossary},
    {Eula, ToS, Privacy, ShortPrivacy, GDPRErasure, ExportCollection, Conduct, Credits},
    {SoloArenaResign, Divider, Settings, Forum, Glossary},
    {VersusArenaResign, Divider, Settings, Forum, Glossary},
}};
const Options OPTIONS_DEFAULT = {Language, Divider, Exit, EmptyDivider};
const Options MOBILE_OPTIONS = {Language, EmptyDivider};
const Options LOGOUT_OPTIONS = {Divider, Logout, EmptyDivider};

void Append(Options& options, const Options& more) {
    options.insert(options.end(), more.begin(), more.end());
}

}  // namespace

// The cast turns a negative number into a huge index, so it gets the empty key, just like a number
// past the end of the table.
const char* OptionsData::KeyOf(Option option) {
    auto index = static_cast<size_t>(option);
    return index < locKeys.size() ? locKeys[index] : "";
}

OptionsData::Options OptionsData::GetOptionSet(OptionSet set) {
    auto index = static_cast<size_t>(set);
    Options options = index < Sets.size() ? Sets[index] : Options();
    if (IsOptionSetInMatch(set))
        return options;
    // Phones have their own way to leave a program.
    Append(options, Device::Platform() == PlatformKind::Desktop ? OPTIONS_DEFAULT : MOBILE_OPTIONS);
    auto services = ServicesManager::Instance();
    // Once the session was ended from outside, nobody could be told of a log-out.
    if (services && services->Endpoints() && services->AuthData() && !services->AuthData()->isAnonymousAccount)
        Append(options, LOGOUT_OPTIONS);
    // On a desktop with an account that is not anonymous, the main menu comes out as Settings,
    // Forum, Glossary, Socials, Language, Divider, Exit, EmptyDivider, Divider, Logout,
    // EmptyDivider. With an anonymous account it ends at the first EmptyDivider.
    return options;
}

bool OptionsData::IsOptionSetInMatch(OptionSet set) {
    return set == OptionSet::MATCH_OPTIONS || set == OptionSet::MATCH_RETRY_OPTIONS ||
           set == OptionSet::MATCH_SPECTATE_OPTIONS;
}

// Refers straight into the table, so the caller gets no copy of its own.
const OptionsData::Options& OptionsData::InfoOptions() {
    return Sets[static_cast<size_t>(OptionSet::INFO_OPTIONS)];
}
