#include "rules/state/EnchantmentInstance.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "rules/state/ServerCard.h"

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         const ServerCard* serverCard)
    : EnchantmentInstance(std::move(enchantment), stacks, sourceCardId, CardInstanceId::GetInvalid(), serverCard) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         CardInstanceId sourceId, const ServerCard* serverCard)
    : Stacks(stacks), SourceCardId(sourceCardId), SourceId(sourceId), Enchantment(std::move(enchantment)) {
    RecordValues(serverCard);
}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, const ServerCard* source,
                                         const ServerCard* serverCard)
    : EnchantmentInstance(std::move(enchantment), stacks,
                          source ? source->CardId : UniqueResourceId::InvalidResourceId_,
                          source ? source->InstanceId : CardInstanceId::GetInvalid(), serverCard) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         const EnchantmentInstance& copyFrom)
    : EnchantmentInstance(std::move(enchantment), stacks, sourceCardId, CardInstanceId::GetInvalid(), copyFrom) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         CardInstanceId sourceId, const EnchantmentInstance& copyFrom)
    : Stacks(stacks),
      SourceCardId(sourceCardId),
      SourceId(sourceId),
      Enchantment(std::move(enchantment)),
      _storedAttributeValue(copyFrom._storedAttributeValue),
      _lockedDifferences(copyFrom._lockedDifferences) {}

void EnchantmentInstance::AddAttributeValue(AttributeType attribute, int32_t value) {
    if (!HasAttributeValue(attribute))
        _storedAttributeValue.push_back({attribute, value});
}

bool EnchantmentInstance::HasAttributeValue(AttributeType attribute) const {
    return std::ranges::find(_storedAttributeValue, attribute, &StoredValue::Attribute) != _storedAttributeValue.end();
}

int32_t EnchantmentInstance::GetAttributeValue(AttributeType attribute) const {
    auto stored = std::ranges::find(_storedAttributeValue, attribute, &StoredValue::Attribute);
    if (stored != _storedAttributeValue.end())
        return stored->Value;
    Log::Error("Failed to find stored Attribute " + ToString(attribute) + " in enchantment from source " +
               std::to_string(SourceCardId));
    return 0;
}

int32_t EnchantmentInstance::LockDifference(size_t modification, int32_t difference) {
    if (auto locked = Lists::Find(_lockedDifferences, modification, &LockedDifference::Modification))
        return locked->Difference;
    _lockedDifferences.push_back({modification, difference});
    return difference;
}

void EnchantmentInstance::RecordValues(const ServerCard* serverCard) {
    if (!serverCard)
        return;
    for (const EnchantmentAttributeModification& modification : Enchantment->AttributeModifications) {
        if (modification.ModificationType != EnchantmentAttributeModificationType::Multiply)
            continue;
        bool isHealthInPlay = modification.AttributeName == AttributeType::MaxHealth &&
                              serverCard->CurrentGameZoneType == GameZoneType::Board;
        CardAttributeQueryResult current = serverCard->QueryAttribute(modification.AttributeName);
        if (isHealthInPlay)
            AddAttributeValue(modification.AttributeName, serverCard->CurrentHealth);
        else if (current.HasAttribute)
            AddAttributeValue(modification.AttributeName, current.Value);
    }
}
