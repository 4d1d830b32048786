#include "rules/ai/AiWeighting.h"

#include <algorithm>
#include <atomic>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/Amounts.h"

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
    const uint64_t bit = uint64_t{1} << (static_cast<uint32_t>(type) % 64);
    if ((reported.fetch_or(bit) & bit) == 0)
        Log::Error(Format("The content has no common weight {0}; it counts as 0", type));
}

int32_t CalculateWeight(const AiWeight& weight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator) {
    const TriggerConditionalArguments trigger{triggerValue, AttributeType::None, 0, 0};
    PlayerConditionalLog silent;
    bool holds =
        std::ranges::all_of(weight.WeightCardRequirements,
                            [&](const auto& requirement) {
                                return requirement->IsRequirementMet(cardArguments, playerArguments, trigger);
                            }) &&
        std::ranges::all_of(weight.WeightPlayerRequirements,
                            [&](const auto& requirement) {
                                return requirement->IsRequirementMet(silent, playerArguments, cardArguments, trigger);
                            }) &&
        CardCommandUtilities::LaneRequirementsMet(weight.WeightLaneRequirements, laneArguments, cardArguments,
                                                  playerArguments);
    if (!holds)
        return 0;
    return EvaluateValue(weight.WeightToApply, cardArguments, playerArguments, trigger, generator) *
           weight.WeightMultiplier;
}

int32_t CalculateWeight(const std::vector<AiWeight>& weights, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator) {
    int32_t total = 0;
    for (const AiWeight& weight : weights)
        total += CalculateWeight(weight, cardArguments, playerArguments, laneArguments, triggerValue, generator);
    return total;
}

int32_t CalculateWeight(const FullAiWeight& fullWeight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, RandomIntegerGenerator& generator) {
    int32_t total = 0;
    for (const CommonWeightInfo& info : fullWeight.CommonWeights) {
        const CommonAiWeight* common = FindCommonWeight(info.WeightType);
        if (!common) {
            ReportMissing(info.WeightType);
            continue;
        }
        int32_t triggerValue =
            EvaluateValue(info.TriggerValue, cardArguments, playerArguments, {0, AttributeType::None, 0, 0}, generator);
        total +=
            CalculateWeight(common->Weights, cardArguments, playerArguments, laneArguments, triggerValue, generator);
    }
    return total +
           CalculateWeight(fullWeight.LocalWeights, cardArguments, playerArguments, laneArguments, 0, generator);
}

float CalculatePlayOrder(const FullAiWeight& fullWeight) {
    float order = NoPlayOrder;
    for (const CommonWeightInfo& info : fullWeight.CommonWeights) {
        const CommonAiWeight* common = FindCommonWeight(info.WeightType);
        if (common && common->PlayOrder != 0)
            order = std::min(order, common->PlayOrder);
    }
    return order;
}

}  // namespace AiWeighting
