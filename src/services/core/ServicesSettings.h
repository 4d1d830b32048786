#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/Enum.h"
#include "engine/Asset.h"

// Which backend the client talks to. Set per build, in `content/records/ServicesSettings.yaml`.
class ServicesSettings : public LoadedAsset {
    DESCRIBED(ServicesSettings, LoadedAsset)

public:
    NESTED_ENUM(Environment, int32_t, Dev, StableDev, SmoketestDev, Integration, IntegrationTesting, Production,
                Preprod, PTS, ProdCI, ProdV2, IntV4, ProdV3, Count);
    NESTED_ENUM(Channel, int32_t, Dev, Integration, Testing, Preview, Live, LiveTesting, Press, Demo, Tournament,
                Partners, Certification, Internal, Experiments, Count);

    // The configuration is first asked for on this machine, except on mobile platforms and in production.
    bool AttemptLocalConnect = true;
    bool AllowDevAuthSettingsFileOverride = true;
    std::string LocalConfigUrl = "http://127.0.0.1:3000/config.json";
    std::array<std::string, static_cast<size_t>(Environment::Count)> EnvironmentConfigUrl;
    Environment CurrentEnvironment = Environment::Integration;
    // The last name belongs to no member of `Channel`.
    std::array<std::string, static_cast<size_t>(Channel::Count) + 1> ChannelNames;
    Channel SelectedChannel = Channel::Live;
    uint32_t SteamAppId = 0;
    // Where players get help with their accounts.
    std::string AccountSiteUrl = "https://accounts.invalid";

    ServicesSettings();

    const std::string& ConfigUrl() const { return EnvironmentConfigUrl[static_cast<size_t>(CurrentEnvironment)]; }
    const std::string& ChannelName() const { return ChannelNames[static_cast<size_t>(SelectedChannel)]; }
    bool IsProductionEnvironment() const;
};
