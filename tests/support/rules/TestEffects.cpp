#include "tests/support/rules/TestEffects.h"

namespace {

struct TestAction final : IPlayerAction {
    TestEffect Run;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& arguments) const override { Run(arguments); }
};

}  // namespace

Ptr<::Effect> MakeEffect(TestEffect run) {
    auto action = Make<TestAction>();
    action->Run = std::move(run);
    auto effect = Make<::Effect>();
    effect->PlayerActions.push_back({.Action = action});
    return effect;
}

Ptr<TriggeredEffect> MakeAnswer(EffectTriggerType type, TestEffect run) {
    auto answer = Make<TriggeredEffect>();
    answer->TriggerType = type;
    answer->EffectGroup.Effects = {MakeEffect(std::move(run))};
    return answer;
}

TriggeredEffect& Answer(Card& card, EffectTriggerType type, TestEffect run) {
    card.TriggeredEffects.push_back(MakeAnswer(type, std::move(run)));
    return *card.TriggeredEffects.back();
}
