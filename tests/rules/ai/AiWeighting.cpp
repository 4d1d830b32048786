/*
 * Feeds small weights written as JSON to AiWeighting, with a Wolf as the acting card, and checks
 * both the points and the play order that come out.
 */
#include "rules/ai/AiWeighting.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "tests/support/rules/TestMatch.h"

namespace {

using Type = CommonAiWeight::CommonWeightType;

TEST(AiWeighting, AddsWhatContentSays) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    match.Configuration->CommonAiWeights = Json::Read<std::vector<Ptr<CommonAiWeight>>>(R"([
        {"WeightType": "Damage", "PlayOrder": 5, "Weights": [{"WeightToApply": {"ValueMethod": "TriggerValue"}}]},
        {"WeightType": "Heal", "PlayOrder": 2.5, "Weights": [{"WeightToApply": {"ConstantValue": 10}}]},
        {"WeightType": "Move"}])");
    // The play order expected when no common weight with an order of its own applies.
    constexpr float Last = 99;
    // The second row gives 3 times 2, or 6; the third gives 0, as a Wolf is no Dragon. With Move,
    // Damage and Heal together, only Heal adds points, 10, and the lower order of 5 and 2.5 wins.
    const struct {
        const char* Weight;
        int32_t Points;
        float Order;
    } cases[] = {
        {"{}", 0, Last},
        {R"({"LocalWeights": [{"WeightToApply": {"ConstantValue": 3}, "WeightMultiplier": 2}]})", 6, Last},
        {R"({"LocalWeights": [{"WeightToApply": {"ConstantValue": 3}, "WeightCardRequirements":
            [{"$type": "CardRequirements.SubtypeRequirement", "Conditional": {"SubtypeName": "Dragon"}}]}]})",
         0, Last},
        {R"({"CommonWeights": [{"WeightType": "Damage", "TriggerValue": {"ConstantValue": 4}}]})", 4, 5},
        {R"({"CommonWeights": [{"WeightType": "Move"}, {"WeightType": "Damage"}, {"WeightType": "Heal"}]})", 10, 2.5},
        {R"({"CommonWeights": [{"WeightType": "Silence"}]})", 0, Last},
    };
    const CardActionArguments arguments = match.Arguments(&wolf, {});
    for (auto& [json, points, order] : cases) {
        const auto weight = Json::Read<FullAiWeight>(json);
        EXPECT_EQ(AiWeighting::CalculateWeight(weight, arguments, {}, match.Generator), points) << json;
        EXPECT_EQ(AiWeighting::CalculatePlayOrder(weight), order) << json;
    }
}

}  // namespace
