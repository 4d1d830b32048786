#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "base/Enum.h"

// Where each backend service lives, as the configuration document tells.
class Endpoints {
public:
    NESTED_ENUM(EndpointType, int32_t, AuthDev, Account, PubsubAuth, PubsubConnections, Shop, Packages, Inventory,
                Matching, Campaigns, Rewards, Profile, Stats, Quests, Crafting, DailyRewards, Events, Arena,
                GenericInventory, ServerMessages, Beam, ErrorReporting, Analytics);

    // The document's entries by the names of the types; "{0}" in them stands for the root URL. None when one is
    // missing.
    static std::optional<Endpoints> Make(const std::map<std::string, std::string>& document,
                                         const std::string& rootUrl);
    // "http://host:3000/config.json" has the root URL "http://host". Without a port it is empty.
    static std::string RootUrlOf(const std::string& configUrl);

    const std::string& Get(EndpointType type) const { return _urls.at(type); }
    // A call that arrives again with the same "callid" isn't done twice, and gets its first answer.
    bool KnowRepeatedCalls() const { return _knowRepeatedCalls; }

private:
    std::map<EndpointType, std::string> _urls;
    bool _knowRepeatedCalls = false;
};

using EndpointType = Endpoints::EndpointType;
