#include "rules/ai/ServerAiUtils.h"

#include <algorithm>
#include <cmath>

#include "config/cards/Keywords.h"
#include "rules/state/ServerCard.h"

namespace ServerAiUtils {

namespace {

constexpr float LostMatch = -1000;
// In points of worth.
constexpr float Presence = 0.3f;
constexpr float EachPower = 0.85f;
constexpr float EachHealth = 0.15f;
constexpr float RootOfBoth = 2.8f;
constexpr float Aura = 2;
constexpr float Trigger = 0.5f;

// Without those that are worth nothing, because all of these are asked for each creature in each plan.
constexpr auto ValuedKeywords = [] {
    constexpr auto isValued = [](const Keyword& keyword) {
        return keyword.Worth.Own + keyword.Worth.OfEachPower + keyword.Worth.OfEachHealth > 0;
    };
    std::array<Keyword, std::ranges::count_if(Keywords, isValued)> valued{};
    std::ranges::copy_if(Keywords, valued.begin(), isValued);
    return valued;
}();

// What the creature is worth to its owner as long as it stays.
float EvalCreature(const ServerCard& card, int32_t health, bool ignoreWard) {
    const int32_t power = card.QueryAttribute(AttributeType::Attack).Value;
    float value = EvalBody(power, health);
    for (const Keyword& keyword : ValuedKeywords) {
        if (card.Has(keyword.Attr) && !(ignoreWard && keyword.Attr == AttributeType::Ward))
            value += EvalKeyword(keyword.Worth, power, health);
    }
    if (card.Has(AttributeType::CannotAttack))
        value -= 0.75f * static_cast<float>(power);
    else if (card.Has(AttributeType::Freeze))
        value -= 0.25f * static_cast<float>(power);
    return value + Aura * static_cast<float>(!card.Auras.empty()) +
           Trigger * static_cast<float>(card.TriggeredEffects.size());
}

}  // namespace

int32_t CostOf(const ServerCard& card) {
    return card.QueryAttribute(AttributeType::ManaCost).Value;
}

// Square roots. The computer asks for little else as often.
static const std::array Roots = [] {
    std::array<float, 400> roots{};
    for (size_t i = 0; i < roots.size(); i++)
        roots[i] = std::sqrt(static_cast<float>(i));
    return roots;
}();

static float FindRoot(int32_t number) {
    const auto index = static_cast<size_t>(std::max(0, number));
    return index < Roots.size() ? Roots[index] : std::sqrt(static_cast<float>(number));
}

// Power without health is soon gone, and health without power does little.
float EvalBody(int32_t power, int32_t health) {
    const auto strength = static_cast<float>(power);
    const auto life = static_cast<float>(health);
    return Presence + EachPower * strength + EachHealth * life + RootOfBoth * FindRoot(power * health);
}

float EvalKeyword(const KeywordWorth& worth, int32_t power, int32_t health) {
    return worth.Own + worth.OfEachPower * static_cast<float>(power) + worth.OfEachHealth * static_cast<float>(health);
}

float EvalCardValue(const ServerCard& serverCard, const ValueRules& rules) {
    const int32_t health = rules.HealthOverride == 0 ? serverCard.CurrentHealth : rules.HealthOverride;
    if (serverCard.HasSubtype(CardSubtype::Avatar))
        return health <= 0 && !rules.IgnoreWinCheck ? LostMatch : static_cast<float>(health);
    if (serverCard.HasSubtype(CardSubtype::Creature))
        return health <= 0 || serverCard.Has(AttributeType::MarkedForDeath)
                   ? 0.0f
                   : EvalCreature(serverCard, health, rules.IgnoreWard);

    // The worth of other cards follows from their cost. If their uses are limited, each use takes its share of it.
    float value = 1.0f + 2.0f * static_cast<float>(CostOf(serverCard));
    const int32_t uses = serverCard.QueryAttribute(AttributeType::TotalUsesAllowed).Value;
    if (uses > 0)
        value *= static_cast<float>(std::max(0, uses - serverCard.TotalAbilityUse)) / static_cast<float>(uses);
    return value;
}

}  // namespace ServerAiUtils
