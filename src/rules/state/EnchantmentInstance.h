#pragma once

#include <vector>

#include "config/effects/Enchantment.h"
#include "config/match/MatchIds.h"

class ServerCard;

// Whose doing an enchantment is, as far as that is known.
struct EnchantmentSource {
    EnchantmentSource(int32_t cardId, CardInstanceId instanceId = {}) : CardId(cardId), InstanceId(instanceId) {}
    // The card may be none.
    EnchantmentSource(const ServerCard* card);

    int32_t CardId = 0;
    CardInstanceId InstanceId;
};

// One enchantment on one card. Never shared between cards, because it remembers values of its own card.
class EnchantmentInstance : public Record {
public:
    // Remembers the card's values for what it multiplies; the card may be none.
    EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, const EnchantmentSource& source,
                        const ServerCard* serverCard);
    // Takes over what another instance remembers.
    EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, const EnchantmentSource& source,
                        const EnchantmentInstance& copyFrom);

    // The first value of an attribute stays.
    void AddAttributeValue(AttributeType attribute, int32_t value);
    bool HasAttributeValue(AttributeType attribute) const;
    // 0, with a log line, when there is none.
    int32_t GetAttributeValue(AttributeType attribute) const;

    // A `ModifySet` modification, by its index, adds the difference that it made when it was first applied.
    int32_t LockDifference(size_t modification, int32_t difference);

    int32_t NumTurnsActive = 0;
    int32_t Stacks = 0;
    int32_t SourceCardId = 0;
    CardInstanceId SourceId;
    // May be content; nobody changes it once it is on a card.
    Ptr<const ::Enchantment> Enchantment;

private:
    void RecordValues(const ServerCard* serverCard);

    struct StoredValue {
        AttributeType Attribute;
        int32_t Value;
    };
    struct LockedDifference {
        size_t Modification;
        int32_t Difference;
    };
    std::vector<StoredValue> _storedAttributeValue;
    std::vector<LockedDifference> _lockedDifferences;
};

using EnchantmentList = std::vector<Ptr<EnchantmentInstance>>;
