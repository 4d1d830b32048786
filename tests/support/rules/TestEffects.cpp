/*
 * Lets a test put its own functions where content would have effects, and writes down the events
 * that reach them. A function is wrapped in a player action, the action in an effect, and that
 * effect in a triggered one that can be hung on a card or a lane. EventListener uses the same
 * path: its functions append a line of text, which the test then takes away.
 */
#include "tests/support/rules/TestEffects.h"

#include "tests/support/rules/TestMatch.h"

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

Ptr<TriggeredEffect> MakeTriggeredEffect(EffectTriggerType type, TestEffect run) {
    auto effect = Make<TriggeredEffect>();
    effect->TriggerType = type;
    effect->EffectGroup.Effects = {MakeEffect(std::move(run))};
    return effect;
}

TriggeredEffect& AddTriggeredEffect(Card& card, EffectTriggerType type, TestEffect run) {
    card.TriggeredEffects.push_back(MakeTriggeredEffect(type, std::move(run)));
    return *card.TriggeredEffects.back();
}

// The functions keep a plain pointer to this listener, so it has to outlive the events of the
// match. A second listener on the same match replaces the lane trigger of the first.
EventListener::EventListener(TestMatch& match, std::initializer_list<EffectTriggerType> types) {
    // A lane takes no place on the board. The left one is the only one of its type.
    auto ear = Make<LaneTrigger>();
    for (EffectTriggerType type : types)
        ear->Triggers.push_back({.Trigger = MakeTriggeredEffect(
                                     type, [=, this](const ActionArguments& arguments) { Hear(type, arguments); })});
    match.Configuration->LaneTriggers.resize(static_cast<size_t>(CardLaneType::Count));
    match.Configuration->LaneTriggers[static_cast<size_t>(CardLaneType::Default)] = ear;
}

void EventListener::ListenAt(Card& card, EffectTriggerType type) {
    AddTriggeredEffect(card, type, [=, this](const ActionArguments& arguments) { Hear(type, arguments); });
}

void EventListener::Hear(EffectTriggerType type, const ActionArguments& arguments) {
    std::string name = ToString(type);
    // Cuts the eight letters of "WhenCard", so "WhenCardTakesDamage" is written as "TakesDamage".
    _heard += (_heard.empty() ? "" : " ") + (name.starts_with("WhenCard") ? name.substr(8) : name);
    const CardConditionalArguments& cards = arguments.CardArguments;
    _heard += ":" + (cards.InciterCard ? cards.InciterCard->GetCardName() : "-");
    if (cards.EventTargetCard)
        _heard += "," + cards.EventTargetCard->GetCardName();
    // A value of 0 is left out, so an event without "=" had none or zero.
    if (arguments.TriggerArguments.TriggerValue != 0)
        _heard += "=" + std::to_string(arguments.TriggerArguments.TriggerValue);
}
