#include "rules/ai/ServerAiUtils.h"

#include <algorithm>

#include "rules/state/ServerCardCatalog.h"

namespace ServerAiUtils {

namespace {

constexpr float LostMatch = -1000;

float Has(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value > 0 ? 1.0f : 0.0f;
}

// What it does for its owner as long as it stays: a point for each point of power or health, and what keywords add.
float EvalCreature(const ServerCard& card, int32_t health, bool ignoreWard) {
    const auto power = static_cast<float>(card.QueryAttribute(AttributeType::Attack).Value);
    const auto life = static_cast<float>(health);
    float value = power + life;
    value += 0.5f * power * Has(card, AttributeType::Drain);
    value += 0.25f * power * Has(card, AttributeType::Breakthrough);
    value += 0.25f * power * Has(card, AttributeType::Charge);
    value += 0.25f * life * Has(card, AttributeType::Taunt);
    value += 2.0f * Has(card, AttributeType::Deathtouch);
    value += 1.0f * Has(card, AttributeType::Regenerate);
    value += 1.0f * Has(card, AttributeType::Cover);
    if (!ignoreWard)
        value += (1.0f + 0.5f * power) * Has(card, AttributeType::Ward);
    if (Has(card, AttributeType::CannotAttack))
        value -= 0.75f * power;
    else if (Has(card, AttributeType::Freeze))
        value -= 0.25f * power;
    return value + 1.0f * static_cast<float>(!card.Auras.empty()) +
           0.5f * static_cast<float>(card.TriggeredEffects.size());
}

}  // namespace

float EvalCardValue(const ServerCard& serverCard, const PlayerState*, const ServerCardCatalog&, int32_t healthOverride,
                    bool ignoreWard, bool ignoreWinCheck) {
    const int32_t health = healthOverride == 0 ? serverCard.CurrentHealth : healthOverride;
    if (serverCard.HasSubtype(CardSubtype::Avatar))
        return health <= 0 && !ignoreWinCheck ? LostMatch : static_cast<float>(health);
    if (serverCard.HasSubtype(CardSubtype::Creature))
        return health <= 0 ? 0.0f : EvalCreature(serverCard, health, ignoreWard);

    // Other cards are worth what their makers ask for them, cards with uses left as much of it as is left.
    float value = 1.0f + 2.0f * static_cast<float>(serverCard.QueryAttribute(AttributeType::ManaCost).Value);
    const int32_t uses = serverCard.QueryAttribute(AttributeType::TotalUsesAllowed).Value;
    if (uses > 0)
        value *= static_cast<float>(std::max(0, uses - serverCard.TotalAbilityUse)) / static_cast<float>(uses);
    return value;
}

}  // namespace ServerAiUtils
