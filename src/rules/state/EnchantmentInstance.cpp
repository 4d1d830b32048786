#include "rules/state/EnchantmentInstance.h"

#include "rules/NotBuilt.h"

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         const ServerCard* serverCard) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         CardInstanceId sourceId, const ServerCard* serverCard) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         const EnchantmentInstance& copyFrom) {}

EnchantmentInstance::EnchantmentInstance(Ptr<const ::Enchantment> enchantment, int32_t stacks, int32_t sourceCardId,
                                         CardInstanceId sourceId, const EnchantmentInstance& copyFrom) {}

void EnchantmentInstance::AddAttributeValue(AttributeType attribute, int32_t value) {
    NotBuilt("EnchantmentInstance.AddAttributeValue");
}

bool EnchantmentInstance::HasAttributeValue(AttributeType attribute) const {
    return NotBuilt<bool>("EnchantmentInstance.HasAttributeValue");
}

int32_t EnchantmentInstance::GetAttributeValue(AttributeType attribute) const {
    return NotBuilt<int32_t>("EnchantmentInstance.GetAttributeValue");
}

int32_t EnchantmentInstance::LockDifference(size_t modification, int32_t difference) {
    return NotBuilt<int32_t>("EnchantmentInstance.LockDifference");
}

void EnchantmentInstance::RecordValues(const ServerCard* serverCard) {
    NotBuilt("EnchantmentInstance.RecordValues");
}
