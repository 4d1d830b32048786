/*
 * Answers questions about the machine from SDL, the network interfaces and files under /etc.
 * Language and network come from the system until a setter stores a value in the shared state,
 * which then wins. Platform and sleep timeout are plain stored values.
 */
#include "engine/device/Device.h"

#include <optional>

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include "base/ClassWide.h"
#include "base/Files.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "engine/device/ScreenSaver.h"

namespace {

struct State {
    PlatformKind Platform = PlatformKind::Desktop;
    std::optional<std::string> Language;
    std::optional<NetworkKind> Network;
    int SleepTimeout = Device::SystemSleep;
};
ClassWide<State> state;

// Returns the whole file without the space around it, or "" when it can't be read.
std::string ReadLine(const std::string& file) {
    return std::string(Text::Trim(Files::Read(file).value_or("")));
}

// From lines such as NAME="Debian GNU/Linux".
std::string FactOfSystem(std::string_view name) {
    for (const std::string& line : Text::Split(Files::Read("/etc/os-release").value_or(""), '\n')) {
        // With the "=" in the comparison, VERSION doesn't match a line that begins with
        // VERSION_ID.
        if (line.starts_with(std::string(name) + "="))
            return Text::Replace(line.substr(name.size() + 1), "\"", "");
    }
    return "";
}

bool HasNetwork() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return false;
    bool found = false;
    // The list also has interfaces without an address. One that runs is enough, even if it leads
    // nowhere beyond the local network.
    for (ifaddrs* one = first; one; one = one->ifa_next)
        found |= one->ifa_addr && one->ifa_flags & IFF_RUNNING && !(one->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(first);
    return found;
}

std::string SystemLanguage() {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    std::string language = locales && locales->language ? locales->language : "en";
    if (locales && locales->country)
        language += std::string("-") + locales->country;
    // SDL hands over the list as one block, so one call frees the strings too, and they must be
    // copied before. Null is allowed.
    SDL_free(locales);
    return language;
}

}  // namespace

PlatformKind Device::Platform() {
    return state->Platform;
}
void Device::SetPlatform(PlatformKind kind) {
    state->Platform = kind;
}

std::string Device::Language() {
    return state->Language ? *state->Language : SystemLanguage();
}
void Device::SetLanguage(std::string language) {
    state->Language = std::move(language);
}

NetworkKind Device::Network() {
    if (state->Network)
        return *state->Network;
    // Carrier is never detected, it only comes from SetNetwork.
    return HasNetwork() ? NetworkKind::LocalArea : NetworkKind::None;
}
void Device::SetNetwork(NetworkKind kind) {
    state->Network = kind;
}

std::string Device::OperatingSystem() {
    std::string name = FactOfSystem("NAME");
    return name.empty() ? "Linux" : name;
}
std::string Device::OperatingSystemVersion() {
    return FactOfSystem("VERSION_ID");
}

std::string Device::Name() {
    // Zeros and the byte held back keep the name terminated even when it is cut off.
    char name[256] = {};
    gethostname(name, sizeof(name) - 1);
    return name;
}
std::string Device::Id() {
    // The system's own id is meant for the machine alone.
    std::string id = ReadLine("/etc/machine-id") + Name();
    // Two hashes of slightly different texts give 64 bits without showing the machine's id. The
    // host name is part of both, so renaming the machine changes the result.
    return std::to_string(static_cast<uint32_t>(MurmurHash3::Hash(id))) + "-" +
           std::to_string(static_cast<uint32_t>(MurmurHash3::Hash(id + "#")));
}

float Device::BatteryLevel() {
    // Stays -1 when SDL knows no charge; 80 percent becomes 0.8.
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? -1 : static_cast<float>(percent) / 100;
}

BatteryState Device::Battery() {
    switch (SDL_GetPowerInfo(nullptr, nullptr)) {
        case SDL_POWERSTATE_ON_BATTERY:
            return BatteryState::Discharging;
        case SDL_POWERSTATE_CHARGING:
            return BatteryState::Charging;
        case SDL_POWERSTATE_CHARGED:
            return BatteryState::Full;
        case SDL_POWERSTATE_NO_BATTERY:
            return BatteryState::NotCharging;
        default:
            return BatteryState::Unknown;
    }
}

int Device::SleepTimeout() {
    return state->SleepTimeout;
}
void Device::SetSleepTimeout(int seconds) {
    // Kept even before SDL's video runs, but then the desktop isn't told.
    state->SleepTimeout = seconds;
    // How many seconds it takes otherwise is up to the desktop.
    if (SDL_WasInit(SDL_INIT_VIDEO))
        ScreenSaver::Allow(seconds != NeverSleep);
}
