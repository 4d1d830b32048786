#pragma once

#include <map>

#include "base/Lists.h"
#include "base/Ptr.h"
#include "config/cards/AttributeType.h"

// What the client knows about a player. Texts of cards depend on it.
class ClientPlayerState : public Record {
public:
    // By the id of a card's definition.
    std::map<int32_t, int32_t> ActionLevels;
    std::map<AttributeType, int32_t> Attributes;
    std::map<RareAttributeType, int32_t> RareAttributes;
    bool IsMyTurn = false;
    bool IsExpertiseActive = false;

    // 0 for what was never told.
    int32_t GetActionLevel(int32_t cardId) const { return Lists::ValueAt(ActionLevels, cardId); }
    int32_t GetAttribute(AttributeType type) const { return Lists::ValueAt(Attributes, type); }
    int32_t GetRareAttribute(RareAttributeType type) const { return Lists::ValueAt(RareAttributes, type); }
};
