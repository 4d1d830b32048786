#include "services/core/ServicesSettings.h"

// Stands for the host of the deployment: a build that goes out names its own.
static constexpr std::string_view DocumentHost = "https://config.invalid/";

static constexpr std::array<std::string_view, 12> EnvironmentFolders{
    "dev/", "dev-stable/", "dev-smoketest/",      "integration/", "integration-testing/", "production/", "preprod/",
    "pts/", "prod-ci/",    "production/prod-v2/", "int-v4/",      "production/prod-v3/"};

DESCRIBE(ServicesSettings) {
    FIELD_AS("_attemptLocalConnect", AttemptLocalConnect);
    FIELD_AS("_allowDevAuthSettingsFileOverride", AllowDevAuthSettingsFileOverride);
    FIELD_AS("_localConfigUrl", LocalConfigUrl);
    FIELD_AS("_environmentConfigUrl", EnvironmentConfigUrl);
    FIELD_AS("_currentEnvironment", CurrentEnvironment);
    FIELD_AS("_channelNames", ChannelNames);
    FIELD_AS("_channel", SelectedChannel);
    FIELD_AS("_steamAppId", SteamAppId);
    FIELD_AS("_accountSiteUrl", AccountSiteUrl);
}

ServicesSettings::ServicesSettings()
    : ChannelNames{"dev",  "integration", "testing",  "preview",       "live",     "live-testing", "press",
                   "demo", "tournament",  "partners", "certification", "internal", "experiments",  "live-archive"} {
    for (size_t i = 0; i < EnvironmentFolders.size(); i++)
        EnvironmentConfigUrl[i] = std::string(DocumentHost) + std::string(EnvironmentFolders[i]) + "config.json";
}

bool ServicesSettings::IsProductionEnvironment() const {
    return CurrentEnvironment == Environment::Production || CurrentEnvironment == Environment::ProdV2 ||
           CurrentEnvironment == Environment::ProdV3;
}
