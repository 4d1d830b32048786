#pragma once

#include "engine/Component.h"
#include "services/features/collection/ClientCardData.h"

class IClientCardDataLookup {
public:
    virtual ~IClientCardDataLookup() = default;
    // By the id of the card in content, which is the backend's type hash; none for an unknown one.
    virtual Ptr<ClientCardData> GetCard(int32_t typeNameHash) = 0;
    // False while the content is not loaded. Nobody may ask for cards until then.
    virtual bool IsReady() const = 0;
};

// Stands beside the inventory and tells it where facts about cards come from.
class ClientCardDataLookupProvider : public Component {
    DESCRIBED(ClientCardDataLookupProvider, Component)

public:
    virtual IClientCardDataLookup& GetClientCardDataLookup() = 0;
};
