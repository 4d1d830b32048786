/*
 * Adds up what content says a play is worth. A full weight names common weights, which are looked
 * up in the game's configuration, and carries local ones of its own. Both kinds end in the same
 * loop, which tests the requirements of each weight and adds its amount times its multiplier. The
 * play order is found separately and comes from the common weights alone.
 */
#include "rules/ai/AiWeighting.h"

#include <algorithm>
#include <atomic>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "rules/effects/Amounts.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace AiWeighting {

static constexpr float NoPlayOrder = 99;

static const CommonAiWeight* FindCommonWeight(CommonAiWeight::CommonWeightType type) {
    const std::vector<Ptr<CommonAiWeight>>& weights = GameManager::Instance().Config->CommonAiWeights;
    auto found = std::ranges::find(weights, type, &CommonAiWeight::WeightType);
    return found == weights.end() ? nullptr : found->Get();
}

// A match asks for weights many times a second; the log needs to say it once.
static void ReportMissing(CommonAiWeight::CommonWeightType type) {
    static std::atomic<uint64_t> reported = 0;
    // The remainder keeps the shift below 64, since a wider one is undefined for this type.
    const uint64_t bit = uint64_t{1} << (static_cast<uint32_t>(type) % 64);
    // Setting the bit and reading the old value are one atomic step, so of several matches that
    // miss the same weight at once only one writes to the log.
    if ((reported.fetch_or(bit) & bit) == 0)
        Log::Error(Format("The content has no common weight {0}; it counts as 0", type));
}

int32_t CalculateWeight(const std::vector<AiWeight>& weights, int32_t triggerValue, const ActionArguments& arguments,
                        const LaneConditionalArguments& lanes, RandomIntegerGenerator& generator) {
    const CardConditionalArguments& cards = arguments.CardArguments;
    const PlayerConditionalArguments& players = arguments.PlayerArguments;
    // Both the requirements and the amount see this value, so one common weight can serve cards
    // with different numbers.
    const TriggerConditionalArguments trigger{triggerValue, AttributeType::None, 0, 0};
    int32_t total = 0;
    for (const AiWeight& weight : weights) {
        const bool holds = ServerEffectUtilities::TestConditions(
            arguments.TriggerGameState,
            {{}, weight.WeightCardRequirements, weight.WeightPlayerRequirements, weight.WeightLaneRequirements},
            trigger, cards, players, lanes);
        if (holds)
            total += EvaluateValue(weight.WeightToApply, cards, players, trigger, generator) * weight.WeightMultiplier;
    }
    return total;
}

int32_t CalculateWeight(const FullAiWeight& fullWeight, const ActionArguments& arguments,
                        const LaneConditionalArguments& lanes, RandomIntegerGenerator& generator) {
    int32_t total = 0;
    for (const CommonWeightInfo& info : fullWeight.CommonWeights) {
        const CommonAiWeight* common = FindCommonWeight(info.WeightType);
        if (!common) {
            ReportMissing(info.WeightType);
            continue;
        }
        // The value is worked out from the card at hand first, with a trigger of 0, and then
        // handed to each weight in the common list.
        const int32_t triggerValue =
            EvaluateValue(info.TriggerValue, arguments.CardArguments, arguments.PlayerArguments,
                          {0, AttributeType::None, 0, 0}, generator);
        total += CalculateWeight(common->Weights, triggerValue, arguments, lanes, generator);
    }
    // Local weights belong to this card alone and get 0 as their trigger value.
    return total + CalculateWeight(fullWeight.LocalWeights, 0, arguments, lanes, generator);
}

float CalculatePlayOrder(const FullAiWeight& fullWeight) {
    float order = NoPlayOrder;
    for (const CommonWeightInfo& info : fullWeight.CommonWeights) {
        const CommonAiWeight* common = FindCommonWeight(info.WeightType);
        // An order of 0 means that the weight has no say. Orders of 0, 12 and 5 give 5; without
        // the test the 0 would win. Anything above 99 also ends up as 99.
        if (common && common->PlayOrder != 0)
            order = std::min(order, common->PlayOrder);
    }
    return order;
}

}  // namespace AiWeighting
