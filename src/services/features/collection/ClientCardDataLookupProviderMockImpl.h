#pragma once

#include <string>
#include <unordered_map>

#include "services/features/collection/ClientCardDataLookupProvider.h"

// For developers who run the services without the game: reads the card files of the game's sources beside this
// checkout. In reserve.
class ClientCardDataLookupProviderMockImpl : public ClientCardDataLookupProvider, public IClientCardDataLookup {
    DESCRIBED(ClientCardDataLookupProviderMockImpl, ClientCardDataLookupProvider)

public:
    IClientCardDataLookup& GetClientCardDataLookup() override { return *this; }
    Ptr<ClientCardData> GetCard(int32_t typeNameHash) override;
    bool IsReady() const override { return true; }

    static std::string CardFolder();

private:
    // The first broken file ends it; what was read before stays.
    bool BuildLookup();

    std::unordered_map<int32_t, Ptr<ClientCardData>> _internalLookups;
    bool _isBuilt = false;
};
