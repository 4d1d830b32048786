#include "rules/ai/ServerAiUtils.h"

#include <algorithm>
#include <cmath>

#include "rules/state/ServerCardCatalog.h"

namespace ServerAiUtils {

namespace {

constexpr float LostMatch = -1000;
// In points of worth; those of keywords are for each power or health where the keyword makes use of it.
constexpr float Presence = 0.2f;
constexpr float EachPower = 0.7f;
constexpr float EachHealth = 0.2f;
constexpr float RootOfBoth = 1.6f;
constexpr float Drain = 0.5f;
constexpr float Breakthrough = 0.25f;
constexpr float Charge = 0.25f;
constexpr float Guard = 0.25f;
constexpr float Lethal = 2;
constexpr float Regenerate = 1;
constexpr float Cover = 1;
constexpr float Ward = 3;
constexpr float WardOfPower = 0.3f;
constexpr float Aura = 1;
constexpr float Trigger = 0.5f;

float Has(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value > 0 ? 1.0f : 0.0f;
}

// What it does for its owner as long as it stays. Power without health is soon gone, and health without power does
// little; keywords add to both.
float EvalCreature(const ServerCard& card, int32_t health, bool ignoreWard) {
    const auto power = static_cast<float>(card.QueryAttribute(AttributeType::Attack).Value);
    const auto life = static_cast<float>(health);
    float value =
        Presence + EachPower * power + EachHealth * life + RootOfBoth * std::sqrt(std::max(0.0f, power * life));
    value += Drain * power * Has(card, AttributeType::Drain);
    value += Breakthrough * power * Has(card, AttributeType::Breakthrough);
    value += Charge * power * Has(card, AttributeType::Charge);
    value += Guard * life * Has(card, AttributeType::Taunt);
    value += Lethal * Has(card, AttributeType::Deathtouch);
    value += Regenerate * Has(card, AttributeType::Regenerate);
    value += Cover * Has(card, AttributeType::Cover);
    if (!ignoreWard)
        value += (Ward + WardOfPower * power) * Has(card, AttributeType::Ward);
    if (Has(card, AttributeType::CannotAttack))
        value -= 0.75f * power;
    else if (Has(card, AttributeType::Freeze))
        value -= 0.25f * power;
    return value + Aura * static_cast<float>(!card.Auras.empty()) +
           Trigger * static_cast<float>(card.TriggeredEffects.size());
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
