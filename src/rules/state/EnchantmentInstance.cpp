/*
 * Ties an enchantment to one card, with its source and the card's values that later calculations
 * rely on. The constructors fill the stored values, either from a card through `RecordValues` or
 * from another instance. After that, the first value kept for an attribute and the first
 * difference kept for a modification stand, whatever later calls bring. That keeps results steady
 * when the card's attributes are recalculated.
 */
#include "rules/state/EnchantmentInstance.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "rules/state/ServerCard.h"

// Without a card both ids keep their defaults, which stand for an unknown source.
EnchantmentSource::EnchantmentSource(const ServerCard* card) {
    if (card) {
        CardId = card->CardId;
        InstanceId = card->InstanceId;
    }
}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks,
                                         const EnchantmentSource& source, const ServerCard* serverCard)
    : Stacks(stacks), SourceCardId(source.CardId), SourceId(source.InstanceId), Enchantment(std::move(enchantment)) {
    // Runs after the members are set, because it reads the `Enchantment` member; the parameter has
    // been moved from by then.
    RecordValues(serverCard);
}

// Delegates with a null card so that nothing is recorded first, then takes over both lists whole.
// `NumTurnsActive` is not copied and starts at 0.
EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks,
                                         const EnchantmentSource& source, const EnchantmentInstance& copyFrom)
    : EnchantmentInstance(std::move(enchantment), stacks, source, nullptr) {
    _storedAttributeValue = copyFrom._storedAttributeValue;
    _lockedDifferences = copyFrom._lockedDifferences;
}

void EnchantmentInstance::AddAttributeValue(AttributeType attribute, int32_t value) {
    if (!HasAttributeValue(attribute))
        _storedAttributeValue.push_back({attribute, value});
}

bool EnchantmentInstance::HasAttributeValue(AttributeType attribute) const {
    return Lists::Contains(_storedAttributeValue, attribute, &StoredValue::Attribute);
}

int32_t EnchantmentInstance::GetAttributeValue(AttributeType attribute) const {
    auto stored = std::ranges::find(_storedAttributeValue, attribute, &StoredValue::Attribute);
    if (stored != _storedAttributeValue.end())
        return stored->Value;
    Log::Error("Failed to find stored Attribute " + ToString(attribute) + " in enchantment from source " +
               std::to_string(SourceCardId));
    return 0;
}

// The first call for an index decides. If it brings 3, then 3 is stored and returned; a later call
// with 5 for the same index still returns 3.
int32_t EnchantmentInstance::LockDifference(size_t modification, int32_t difference) {
    if (auto locked = Lists::Find(_lockedDifferences, modification, &LockedDifference::Modification))
        return locked->Difference;
    _lockedDifferences.push_back({modification, difference});
    return difference;
}

// Two `Multiply` modifications of the same attribute share one stored value, since
// `AddAttributeValue` ignores the second.
void EnchantmentInstance::RecordValues(const ServerCard* serverCard) {
    if (!serverCard)
        return;
    for (const EnchantmentAttributeModification& modification : Enchantment->AttributeModifications) {
        if (modification.ModificationType != EnchantmentAttributeModificationType::Multiply)
            continue;
        // On the board, the value stored under `MaxHealth` is the current health. A creature with
        // a maximum of 5 that is down to 3 is remembered with 3.
        bool isHealthInPlay = modification.AttributeName == AttributeType::MaxHealth &&
                              serverCard->CurrentGameZoneType == GameZoneType::Board;
        // Off the board, or for other attributes, a value is stored if the card has the attribute.
        // Otherwise nothing is, and `GetAttributeValue` would log an error and return 0.
        CardAttributeQueryResult current = serverCard->QueryAttribute(modification.AttributeName);
        if (isHealthInPlay)
            AddAttributeValue(modification.AttributeName, serverCard->CurrentHealth);
        else if (current.HasAttribute)
            AddAttributeValue(modification.AttributeName, current.Value);
    }
}
