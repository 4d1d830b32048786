#pragma once

#include <unordered_map>

#include "services/features/collection/ClientCardDataLookupProvider.h"

struct GameConfiguration;

// Takes the facts from the loaded game configuration. Names keep the language in which they were first asked for, until
// the configuration is loaded anew.
class ClientCardDataLookupProviderGameImpl : public ClientCardDataLookupProvider, public IClientCardDataLookup {
    DESCRIBED(ClientCardDataLookupProviderGameImpl, ClientCardDataLookupProvider)

public:
    IClientCardDataLookup& GetClientCardDataLookup() override { return *this; }
    Ptr<ClientCardData> GetCard(int32_t typeNameHash) override;
    bool IsReady() const override;

private:
    void BuildLookup();

    std::unordered_map<int32_t, Ptr<ClientCardData>> _internalLookups;
    // The configuration from which the facts were made.
    Ptr<GameConfiguration> _source;
};
