#pragma once

#include <functional>

#include "config/cards/Card.h"
#include "rules/effects/ActionArguments.h"

class TestMatch;

// Effects that a test writes itself, in place of the actions of content.
using TestEffect = std::function<void(const ActionArguments& arguments)>;

Ptr<::Effect> MakeEffect(TestEffect run);
// What answers the event, for a card, a lane or a scenario to have.
Ptr<TriggeredEffect> MakeTriggeredEffect(EffectTriggerType type, TestEffect run);
// Adds it to the card's text. Cards that lie there already don't have it.
TriggeredEffect& AddTriggeredEffect(Card& card, EffectTriggerType type, TestEffect run);

// Hears the events that effects may answer, with whom they are about: "TakesDamage:Wolf,Bear=3".
class EventListener {
public:
    EventListener(TestMatch& match, std::initializer_list<EffectTriggerType> types);

    // Since the last call.
    std::string Heard() { return std::exchange(_heard, ""); }
    // Hears, too, what only this card would answer, such as its last gasp.
    void ListenAt(Card& card, EffectTriggerType type);

private:
    void Hear(EffectTriggerType type, const ActionArguments& arguments);

    std::string _heard;
};
